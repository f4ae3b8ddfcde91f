/*
 * Checks the database that gives the texts of labels in several languages: its file format,
 * merging, replacement, damaged input and the lookup through a director. Most tests fill a
 * database in memory, write it to a stream or file and read it into a second one, then compare
 * single texts and the number of messages. The lookup test depends on the ZENLANG variable, which
 * has to be set before the director starts. The last test goes through the library's own database
 * below ZENHOME.
 */
#include "fixture.h"

#include <zen/messages.h>

#include <support/folder.h>
#include <support/locale.h>

#include <gmock/gmock.h>

#include <fstream>
#include <sstream>
#include <unistd.h>

namespace {

ZenKey* language(const char* name)
{
    return ZenGetKey(name, 1);
}

// Starts at the first line break and keeps it, so that a test can put a first line of its own in
// front and get a complete file.
std::string contents(const ZenMessageDatabase& database)
{
    std::ostringstream out;
    database.write(out);
    return out.str().substr(out.str().find('\n')); // the first line has the date
}

unsigned long read(ZenMessageDatabase& database, const std::string& text)
{
    std::istringstream in(text);
    return database.read(in);
}

} // namespace

TEST(Messages, ADatabaseIsReadAsItWasWritten)
{
    ZenMessageDatabase database(11);
    database.putMessage("Cancel", language("french"), "Annuler", 1);
    // Quotes, a backslash, a line break and a control character must all survive being written
    // between quotes and read back.
    database.putMessage("say \"\\\"\nto\027it", language("french"), "dis \"\\\"\n\027", 1);
    database.putMessage("Cancel", language("german"), "Abbruch", 1);
    // A second text for the same label and language replaces the first.
    database.putMessage("Cancel", language("german"), "Abbrechen", 1);
    database.makeMessage("No translation yet");

    // Made with another number than the original, which must not matter for what is read.
    ZenMessageDatabase copy(3);
    ASSERT_TRUE(read(copy, "// ZenMessageDatabase 0.9 some day" + contents(database)));
    // Cancel counts once for its two languages, and the message without any translation is kept
    // too.
    EXPECT_EQ(copy.count(), 3u);
    EXPECT_STREQ(copy.getMessage("Cancel", language("german")), "Abbrechen");
    EXPECT_STREQ(copy.getMessage("say \"\\\"\nto\027it", language("french")), "dis \"\\\"\n\027");
    EXPECT_EQ(copy.getMessage("No translation yet", language("french")), nullptr);
}

TEST(Messages, ADatabaseIsSavedInAFile)
{
    const test::Folder folder;
    const std::string file = folder.path() + "/own.dbm";
    ZenMessageDatabase database(11), copy(11);
    database.putMessage("Cancel", language("french"), "Annuler", 1);
    database.write(file.c_str());
    ASSERT_TRUE(copy.read(file.c_str()));
    EXPECT_STREQ(copy.getMessage("Cancel", language("french")), "Annuler");
}

TEST(Messages, ADatabaseIsTheSameInEveryProgram)
{
    const std::locale own = test::ownLocale();
    ZenMessageDatabase database(11), copy(11);
    // With 1000 messages the total reaches four digits. A locale that groups thousands would write
    // it as 1.000 or 1,000, which another program could not read.
    for (int i = 0; i < 1000; ++i)
        database.putMessage(std::to_string(i).c_str(), language("french"), "?", 1);
    std::stringstream file;
    file.imbue(own);
    database.write(file);
    EXPECT_TRUE(read(copy, file.str()));
    EXPECT_EQ(copy.count(), 1000u);

    // A later version must be refused under this locale too, where the point need not be the
    // decimal sign.
    std::istringstream later("// ZenMessageDatabase 1.5 now\nTotal 0\n");
    later.imbue(own);
    testing::internal::CaptureStdout();
    EXPECT_FALSE(copy.read(later));
    EXPECT_NE(testing::internal::GetCapturedStdout(), "");
}

TEST(Messages, ADatabaseTakesOverTheTextsOfAnother)
{
    ZenMessageDatabase database(11), other(11);
    database.putMessage("Yes", language("french"), "Ouais", 1);
    database.putMessage("No", language("french"), "Non", 1);
    other.putMessage("Yes", language("french"), "Oui", 1);
    other.putMessage("Yes", language("german"), "Ja", 1);
    other.putMessage("Apply", language("german"), "Anwenden", 1);
    // Where both have a text, the added one wins: Ouais becomes Oui. Texts that only one of them
    // has are kept.
    database.add(&other);
    EXPECT_STREQ(database.getMessage("Yes", language("french")), "Oui");
    EXPECT_STREQ(database.getMessage("No", language("french")), "Non");
    EXPECT_STREQ(database.getMessage("Apply", language("german")), "Anwenden");
    database.remove(language("german"));
    EXPECT_EQ(database.getMessage("Apply", language("german")), nullptr);
    // Removing the language from one database must not touch the other, so the two may not share
    // their messages after the adding.
    EXPECT_STREQ(other.getMessage("Apply", language("german")), "Anwenden");
}

TEST(Messages, ANewMessageReplacesTheOneWhoseLabelItIsGiven)
{
    ZenMessageDatabase database(11);
    database.putMessage("Yes", language("french"), "Oui", 1);
    // The label passed in belongs to the very message that is replaced. It must still be readable
    // while the new message is made, so the old one may go only after that. The removal further
    // down passes such a label as well.
    const ZenMessage* made = database.makeMessage(database.find("Yes")->label());
    EXPECT_EQ(database.find("Yes"), made);
    EXPECT_EQ(made->getValue(language("french")), nullptr);
    EXPECT_EQ(database.count(), 1u);
    EXPECT_TRUE(database.removeMessage(made->label()));
    EXPECT_FALSE(database.removeMessage("Yes"));
}

TEST(Messages, ADamagedFileFailsAndLeavesWhatCameBefore)
{
    // Almost a whole file: the last message promises two translations and none follow. The cases
    // below cut it shorter or add to it, and each still ends too early.
    const std::string whole = "// ZenMessageDatabase 1 now\nTotal 2\n\"Yes\" 1\n\"french\" \"Oui\"\n\"No\" 2\n";
    const struct {
        const char* what;
        std::string text;
        unsigned long count; // how many messages are read
        bool isMessageFile = true;
    } files[] = {
        {"empty", "", 0, false},
        {"another format", "// ZenEvents 1 now\n", 0, false},
        {"a later version", "// ZenMessageDatabase 1.5 now\nTotal 0\n", 0, false},
        {"no count", "// ZenMessageDatabase 1 now\nTotal few\n", 0},
        {"no second message", whole.substr(0, whole.find("\"No\"")), 1},
        {"no translations", whole, 2},
        {"no last translation", whole + "\"french\" \"Non\"\n", 2},
        {"a text without end", whole + "\"french\" \"Non\"\n\"german\" \"Ne", 2},
    };
    for (const auto& [what, text, count, isMessageFile] : files) {
        ZenMessageDatabase database(11);
        testing::internal::CaptureStdout();
        EXPECT_FALSE(read(database, text)) << what;
        const std::string said = testing::internal::GetCapturedStdout();
        EXPECT_EQ(database.count(), count) << what;
        // Yes comes first in the file, so it must be there with its text whenever anything was
        // read.
        EXPECT_STREQ(database.getMessage("Yes", language("french")), count ? "Oui" : nullptr) << what;
        // Only a wrong first line is reported. Damage further down makes the reading fail without
        // a word.
        EXPECT_EQ(said, isMessageFile ? "" : "## Not a valid Zentor message database file.\n") << what;
    }
}

TEST_F(DisplayTest, LabelsAreShownInTheLanguageOfTheUser)
{
    const char* unknown = "Not in the database";
    EXPECT_STREQ(ZenGetMessage(director.get(), "Cancel"), "Cancel");
    setenv("ZENLANG", "german", 1);
    // Starts the director again, because the language is not looked up anew for each label.
    start();
    EXPECT_STREQ(ZenGetMessage(director.get(), "Cancel"), "Abbrechen");
    // Compares the pointers: an unknown label comes back itself, not as a copy.
    EXPECT_EQ(ZenGetMessage(director.get(), unknown), unknown);
    // The variable belongs to the whole process and would otherwise reach later tests.
    unsetenv("ZENLANG");
    director->close();
    EXPECT_STREQ(ZenGetMessage(director.get(), "Cancel"), "Cancel");
}

TEST(Messages, EveryLabelOfTheLibraryHasAllLanguages)
{
    ZenMessageDatabase database(11);
    ASSERT_TRUE(database.read((std::string(std::getenv("ZENHOME")) + "/data/zen/zn.dbm").c_str()));
    ASSERT_GT(database.count(), 0u);
    // Walks through the table bucket by bucket, as the aim is to find labels that nobody lists
    // here. An empty bucket may be null and is skipped.
    for (unsigned long i = 0; i < database.bucketCount(); ++i)
        for (const ZenAListItem* item = database.bucket(i) ? database.bucket(i)->first : nullptr; item;
             item = item->next)
            for (const char* name : {"english", "french", "german", "spanish"}) {
                const ZenMessage* message = static_cast<ZenMessage*>(item->value);
                EXPECT_TRUE(message->getValue(language(name))) << message->label() << ' ' << name;
            }
}
