/*
 * Checks how a director turns font names into fonts, how it reports names it can't serve, and how
 * raster and vector fonts measure text. Most tests ask the fixture's director for a font and
 * compare its name, its metrics or what was printed to standard output. The expected sizes, widths
 * and server names are literal, so they hold only for the fonts that the test's X server offers. A
 * lookup can end in three ways, which the tests keep apart: the font asked for, the default font,
 * or a null pointer.
 */
#include "fixture.h"

#include <zen/font.h>
#include <zen/view.h>

#include <support/folder.h>

#include <gmock/gmock.h>

#include <clocale>
#include <fnmatch.h>

#include <X11/Xlib.h>

class FontTest : public DisplayTest {};

TEST_F(FontTest, NamesSayWhatTheyWereMadeOf)
{
    // A name is put together as %family-size-styles-foundry. Spaces in the family become
    // asterisks, and the style letters come in the order B, I, U, whatever the order of the flags.
    // The foundry is the whole rest of the name, so "b&h-too" keeps its hyphen. A server name is
    // taken as it is and has neither family nor foundry.
    const struct {
        const char* family;
        int style;
        const char *foundry, *name, *readFamily, *readFoundry;
    } cases[] = {
        {"times", ZenFontPlain, nullptr, "%times-12-", "times", nullptr},
        {"new century", ZenFontBold | ZenFontItalic, "adobe", "%new*century-12-BI-adobe", "new*century", "adobe"},
        {"times", ZenFontUnderlined | ZenFontBold, "b&h-too", "%times-12-BU-b&h-too", "times", "b&h-too"},
        {"a-fixed-name-of-the-server", ZenFontServerName, nullptr, "a-fixed-name-of-the-server", nullptr, nullptr},
    };
    for (const auto& [family, style, foundry, name, readFamily, readFoundry] : cases) {
        const ZenRasterFont font(director.get(), family, 12, ZenFontStyle(style), foundry);
        EXPECT_STREQ(font.name(), name);
        EXPECT_STREQ(font.family(), readFamily);
        EXPECT_STREQ(font.foundary(), readFoundry);
    }
}

TEST_F(FontTest, ARenamedFontIsFoundNoMoreOnceItIsGone)
{
    // The director hands out shared fonts by name. After the renaming and the deletion, the old
    // name must lead to a new font and not to the deleted object.
    ZenRasterFont* titles = director->font("%helvetica-14-B");
    titles->setName("titles");
    delete titles;
    EXPECT_STREQ(director->font("%helvetica-14-B")->name(), "%helvetica-14-B");
}

TEST_F(FontTest, FontsAreFoundByTheirNames)
{
    // A null "found" means that the name can't be read as a font name, while "default" means that
    // it can but nothing on the server fits. Sizes from 1 to 200 are readable: 200 falls back to
    // the default font, 0 and 201 give null. Style letters may be in either case and order, and
    // unknown ones are dropped, so "iB" becomes "BI" and "bX" becomes "B". "onServer" is a shell
    // pattern, and null leaves the server's name unchecked.
    const struct {
        const char *asked, *found, *onServer;
    } cases[] = {
        {"%courier-14-", "%courier-14-", "-adobe-courier-medium-r-normal--14-*-75-75-*-iso8859-1"},
        {"%courier-14", "%courier-14-", nullptr},
        {"%helvetica-10-bX", "%helvetica-10-B", "-adobe-helvetica-bold-r-normal--10-*-75-75-*-iso8859-1"},
        {"%helvetica-12--adobe", "%helvetica-12--adobe", "-adobe-helvetica-medium-r-*"},
        {"%times-14-iB", "%times-14-BI", "-adobe-times-bold-i-*"},
        {"%new*century*schoolbook-12-", "%new*century*schoolbook-12-", "-adobe-new century schoolbook-medium-r-*"},
        {"%newcentury-12-", "%newcentury-12-", "-adobe-new century schoolbook-medium-r-*"},
        {"%lucida-12-", "%lucida-12-", "-b&h-lucida*"},
        {"%helvetica-17-", "%helvetica-17-", "-adobe-helvetica-medium-r-normal--17-*-100-100-*-iso8859-1"},
        {"fixed", "fixed", nullptr},
        {"%helvetica-13-", "default", nullptr},
        {"%no*such*family-12-", "default", nullptr},
        {"%courier", nullptr, nullptr},
        {"%courier-0-", nullptr, nullptr},
        {"%courier-201-", nullptr, nullptr},
        {"%courier--12-", nullptr, nullptr},
        {"%courier-200-", "default", nullptr},
        {"%courier-100-", "default", nullptr}, // in tenths of a point, that is 10 pixels
    };
    for (const auto& [asked, found, onServer] : cases) {
        SCOPED_TRACE(asked);
        const ZenRasterFont* font = director->font(asked);
        EXPECT_STREQ(font ? font->name() : nullptr, found);
        // Asking again must give the same pointer, for the fallback and for unreadable names too.
        EXPECT_EQ(director->font(asked), font);
        if (onServer) {
            EXPECT_EQ(fnmatch(onServer, font->xFontName(), 0), 0) << font->xFontName();
        }
    }
}

TEST_F(FontTest, ANameWithoutASizeIsReported)
{
    testing::internal::CaptureStdout();
    EXPECT_EQ(director->font("%helvetica"), nullptr);
    EXPECT_THAT(testing::internal::GetCapturedStdout(), testing::HasSubstr("%helvetica"));
}

TEST_F(FontTest, AnUnknownServerFontIsReportedAndReplaced)
{
    // White space is neither trimmed nor skipped: the message repeats the name exactly. For the
    // empty name, two spaces follow "Font".
    for (const std::string name : {"no-such-font", "", " \t\n", "\f", "\v", "\r"}) {
        testing::internal::CaptureStdout();
        EXPECT_EQ(director->systemFont(name.c_str()), director->defaultFont());
        EXPECT_EQ(testing::internal::GetCapturedStdout(), "Creating Font: Invalid Font " + name + " \n");
    }
}

TEST_F(FontTest, AMissingNameIsAnUnknownOne)
{
    EXPECT_EQ(director->font(nullptr), director->defaultFont());
    EXPECT_EQ(director->vfont(nullptr), nullptr);
    // A font made from a server name has no family, so this yields null, which the next calls pass
    // on as the family. No pointer into the temporary font is kept.
    const char* const family = ZenRasterFont(director.get(), "fixed", 0, ZenFontServerName, nullptr).family();
    EXPECT_EQ(director->font(family, 12, ZenFontPlain, nullptr), director->defaultFont());
    int count;
    director->fontSizes(family, ZenFontPlain, count, nullptr);
    EXPECT_EQ(count, 0);
}

TEST_F(FontTest, NamesThatNoFontCanHaveAreNotSent) // some servers hang when they get 1,024 letters
{
    // Tells whether a lookup talked to the server. Xlib numbers its requests, so the next number
    // stays the same if none was issued. On the way it checks that the default font comes back,
    // and that only names without a percent sign are reported.
    const auto isSent = [this](const std::string& name) {
        const unsigned long before = XNextRequest(director->display());
        testing::internal::CaptureStdout();
        EXPECT_EQ(director->font(name.c_str()), director->defaultFont());
        const std::string message = testing::internal::GetCapturedStdout();
        EXPECT_EQ(message, name.starts_with('%') ? "" : "Creating Font: Invalid Font " + name + " \n");
        return XNextRequest(director->display()) > before;
    };
    // The limit lies between 255 letters, which still go out, and 256, which don't.
    EXPECT_TRUE(isSent(std::string(255, 'a')));
    for (const std::size_t length : {256, 1023, 1024, 1025}) {
        const std::string name(length, 'a');
        ASSERT_FALSE(isSent(name)) << length;
        // One name that is too long keeps the whole comma-separated list from being sent, even
        // though "fixed" alone would be found.
        ASSERT_FALSE(isSent("fixed," + name)) << length;
    }
    EXPECT_TRUE(isSent("%" + std::string(200, 'a') + "-12-"));
    for (std::size_t length = 250; length <= 1025; ++length) { // the pattern has some letters more
        const std::string family(length, 'a');
        ASSERT_FALSE(isSent("%" + family + "-12-")) << length;
        // Starting from -1 shows that the call itself writes the 0.
        int count = -1;
        director->fontSizes(family.c_str(), ZenFontPlain, count, nullptr);
        ASSERT_EQ(count, 0) << length;
    }

    // The limit counts for each name in a list and not for the list: this one has 5 + 300 * 6 =
    // 1805 letters and is still found.
    std::string names = "fixed";
    for (int i = 0; i < 300; ++i)
        names += ",fixed";
    EXPECT_STREQ(director->font(names.c_str())->name(), names.c_str()) << "each name is short";
}

TEST_F(FontTest, SizesAreListedOnceAndInOrder)
{
    const struct {
        const char* family;
        int style;
        std::vector<int> sizes;
    } cases[] = {
        {"helvetica", ZenFontPlain, {0, 8, 10, 11, 12, 14, 17, 18, 20, 24, 25, 34}},
        {"times", ZenFontItalic, {0, 8, 10, 11, 12, 14, 17, 18, 20, 24, 25, 34}},
        {"lucidatypewriter", ZenFontBold, {0, 8, 10, 11, 12, 14, 17, 18, 19, 20, 24, 25, 26, 34}},
        {"no such family", ZenFontPlain, {}},
    };
    for (const auto& [family, style, sizes] : cases) {
        int count = -1;
        const int* found = director->fontSizes(family, ZenFontStyle(style), count, nullptr);
        // For the unknown family the count is 0, so the range is empty; even a null pointer would
        // do.
        EXPECT_EQ(std::vector<int>(found, found + count), sizes) << family;
    }
}

TEST_F(FontTest, MnemonicsAreMarkedInLabels)
{
    // The character \27 marks the letter after it. The position is that letter's index in the
    // label with the mark counted, so "Sa\27ve" gives 3, and it doesn't depend on the length. The
    // length counts the mark too: 4 leaves "Sav". A length of 0 or -1 means the whole label. Only
    // the first mark is taken out, and a label without one has position -1.
    const struct {
        const char* label;
        int length, position;
        const char* shown;
    } cases[] = {
        {"\27File", 0, 1, "File"},    {"Sa\27ve", 0, 3, "Save"}, {"Sa\27ve", 4, 3, "Sav"}, {"Sa\27ve", 2, 3, "Sa"},
        {"\27A\27B", -1, 1, "A\27B"}, {"Save", 0, -1, "Save"},   {"", 0, -1, ""},
    };
    const ZenRasterFont* font = director->defaultFont();
    for (const auto& [label, length, position, shown] : cases) {
        EXPECT_EQ(font->mnemonicPosition(label, length), position) << label;
        EXPECT_STREQ(font->mnemonicString(label, length), shown);
        // With 1 as the last argument the mark takes no room, so the label is as large as the text
        // shown.
        EXPECT_EQ(font->bbox(label, length, 1), font->bbox(shown, 0, 0)) << label;
    }
}

TEST_F(FontTest, TextIsMeasuredInEveryLocale)
{
    for (const char* locale : {"C", "C.UTF-8"}) {
        SCOPED_TRACE(std::setlocale(LC_ALL, locale));
        // The fixture's director was opened under the previous locale, so each locale gets a new
        // one.
        start();
        const ZenRasterFont* font = director->font("%courier-12-"); // each character is 7 pixels wide
        // The byte E9 is a letter in Latin-1 but no valid UTF-8 by itself. It must count as one
        // character in both locales, which makes 4 * 7 = 28 pixels.
        const Zen2dRect box = font->bbox("caf\xE9", 0, 0);
        EXPECT_EQ(box.w, 4 * 7u);
        EXPECT_EQ(font->bbox("caf\xE9", 3, 0).w, 3 * 7u);
        // The box is relative to the baseline: it begins above it, at a negative y, and ends
        // below.
        EXPECT_LT(box.y, 0);
        EXPECT_GT(box.bottom(), 0);
        EXPECT_EQ(font->extents(), Zen2dRect(0, box.y, 7, box.h));
        // The first four characters are the same text as above and must give the same box. The
        // fifth lies outside Latin-1 and still takes 7 pixels.
        const unsigned short wide[] = {'c', 'a', 'f', 0xE9, 0x20AC};
        EXPECT_EQ(font->bbox(wide, 4, 0), box);
        EXPECT_EQ(font->bbox(wide, 5, 0).w, 5 * 7u);
    }
    // The locale belongs to the whole process, so later tests would inherit it.
    std::setlocale(LC_ALL, "C");
}

TEST_F(FontTest, WindowsWithOpenGLLoadTheirOwnFonts)
{
    const ZenView* scene = new ZenView(director.get(), {0, 0, 60, 60}, "Scene", Zen3dView, 0);
    for (const char* name : {"default", "%helvetica-17-", "fixed"})
        EXPECT_TRUE(director->font(name)->internal(scene)) << name;
}

TEST_F(FontTest, VectorFontsMeasureTheirLetters)
{
    const test::Folder folder;
    director->prependToPath(folder.path().c_str());
    // The font has two letters, the space with width 4 and '!' with center 5 and width 10. The
    // height is 40, and the lines are fractions of it: 30 / 40 = 0.75 for the top, 24 / 40 = 0.6
    // for the capitals and -10 / 40 = -0.25 for the bottom.
    folder.write("tiny",
                 "# Bezier Font Description :\nTiny letters\n2 0 30 24 -10 -12 0.25 40\n0 0 1 4\n0 0 5 10\n0\n");
    const ZenVectorialFont font(director.get(), "tiny");
    ASSERT_TRUE(font.isValid());
    EXPECT_STREQ(font.fontName(), "Tiny letters");
    EXPECT_TRUE(font.match("Tiny letters"));
    EXPECT_EQ(font.height(), 40);
    EXPECT_EQ(font.topLine(), 0.75f);
    EXPECT_EQ(font.capLine(), 0.6f);
    EXPECT_EQ(font.halfLine(), 0.25f);
    EXPECT_EQ(font.bottomLine(), -0.25f);
    EXPECT_EQ(font.shear(), 0.25f);
    EXPECT_EQ(font.minWidth(), 4);
    EXPECT_EQ(font.maxWidth(), 10);
    EXPECT_EQ(font.width('!'), 10);
    EXPECT_EQ(font.center('!'), 5);

    // '"' comes right after the last letter of the font and '\n' lies before the first. Both
    // measure 0, each with a message of its own.
    testing::internal::CaptureStdout();
    EXPECT_EQ(font.width('"'), 0);
    EXPECT_EQ(font.center('\n'), 0);
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "ZenVectorialFont::width : Value exceeds max. of font.\n"
                                                      "ZenVectorialFont::center : Not ascii value (\n).\n");
}

TEST_F(FontTest, VectorFontsAreReadOnce)
{
    ZenVectorialFont* font = director->vfont("SimpRoma.her");
    ASSERT_TRUE(font);
    EXPECT_EQ(director->vfont("SimpRoma.her"), font);
    testing::internal::CaptureStdout();
    EXPECT_FALSE(director->vfont("missing.her"));
    EXPECT_NE(testing::internal::GetCapturedStdout(), "");
}
