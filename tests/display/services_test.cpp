/*
 * Checks what a director offers apart from drawing: the search path for files, the clipboard, the
 * pointer and the colour table. DisplayTest supplies the director, and tests that depend on the
 * environment or on a special display call start() for themselves. Where a second program takes
 * part in the clipboard, it is another director or a plain Xlib connection, and the writer waits
 * for the server before the other side reads.
 */
#include "fixture.h"

#include <zen/color.h>

#include <support/folder.h>
#include <support/keyboard.h>
#include <support/pointer.h>

#include <X11/Xauth.h>
#include <X11/Xlib.h>
#include <X11/extensions/security.h>
#include <X11/keysym.h>

#include <cstdlib>
#include <cstring>
#include <filesystem>

namespace {

// The expected results are relative, such as a/f, so the tests run inside the temporary folder.
// Members are initialised before the constructor's body runs, which is why m_before still holds
// the old directory.
class PathTest : public DisplayTest {
protected:
    PathTest()
    {
        for (const char* name : {"a/f", "b/f", "b/g"})
            folder.write(name, name);
        std::filesystem::current_path(folder.path());
    }
    ~PathTest() override { std::filesystem::current_path(m_before); }

    const test::Folder folder;

private:
    const std::filesystem::path m_before = std::filesystem::current_path();
};

} // namespace

TEST_F(PathTest, FilesAreFoundInTheFirstFolderThatHasThem)
{
    const std::string absolute = folder.path() + "/a/f";
    // Both folders have an f, so a::b yields a/f, while g is only in b. The slash of b/ is not
    // doubled. An empty path finds nothing, yet a null path takes the name as it stands. An
    // absolute name ignores the path.
    const struct {
        const char *path, *name, *found;
    } cases[] = {
        {"a::b", "f", "a/f"},
        {"a::b", "g", "b/g"},
        {"b/:a", "f", "b/f"},
        {"a", "g", nullptr},
        {"", "a/f", nullptr},
        {nullptr, "a/f", "a/f"},
        {nullptr, "f", nullptr},
        {"b", absolute.c_str(), absolute.c_str()},
        {"a", "/no such file", nullptr},
        {"a", "", nullptr},
        {"a", nullptr, nullptr},
    };
    for (const auto& [path, name, found] : cases) {
        director->setPath(path);
        EXPECT_STREQ(director->findInPath(name), found) << (name ? name : "null") << " in " << (path ? path : "null");
    }
}

TEST_F(DisplayTest, ThePathGrowsAtBothEnds)
{
    // The path grows from . to .:x to y:z:.:x, and a null text leaves it alone. After a null path
    // the next text gets no colon.
    director->setPath(".");
    director->appendToPath("x");
    director->prependToPath("y:z");
    director->appendToPath(nullptr); // as an environment variable that is not set
    director->prependToPath(nullptr);
    EXPECT_STREQ(director->path(), "y:z:.:x");
    director->setPath(nullptr);
    director->prependToPath("x");
    EXPECT_STREQ(director->path(), "x");
}

TEST_F(DisplayTest, ThePathStartsWithTheLibrarysFolders)
{
    // Copied into a string because setenv may invalidate what getenv returned.
    const std::string home = std::getenv("ZENHOME") ? std::getenv("ZENHOME") : "";
    setenv("ZENHOME", "/h", 1);
    setenv("ZENPATH", "/p", 1);
    start();
    EXPECT_STREQ(director->path(), "/h/data/morxzen:/h/data/texture:/h/data/material:/h/data/vfont:/h/data/icons:"
                                   "/h/data/zen:/p:.");
    unsetenv("ZENPATH");
    setenv("ZENHOME", home.c_str(), 1);
}

TEST_F(DisplayTest, TheClipboardCarriesAnyBytes)
{
    ZenDirector other("Other");
    int length;
    const auto pasted = [&] {
        const char* text = other.getClipboard(length);
        return text ? std::string(text, length) : "nothing";
    };
    const std::string megabytes(3'000'000, 'm');
    // A length of 0 takes the text up to its terminating zero, another length exactly that many
    // bytes, so zeros inside a text survive. An empty text comes back as null, which pasted()
    // reports as nothing.
    const struct {
        std::string text;
        int length;
        std::string pasted;
    } cases[] = {
        {"abc", 0, "abc"},         {"abcdef", 2, "ab"}, {{"a\0b\0", 4}, 4, {"a\0b\0", 4}},
        {megabytes, 0, megabytes}, {"", 0, "nothing"},
    };
    for (const auto& [text, given, expected] : cases) {
        director->setClipboard(text.data(), given);
        XSync(director->display(), False);
        EXPECT_EQ(pasted(), expected);
    }
}

TEST_F(DisplayTest, TheClipboardKeepsWhatItHasWhenATextIsTooLongOrMissing)
{
    // The request size counts units of four bytes, hence the factor; eight units stay free for the
    // request's own fields. One byte more is refused.
    const std::string most(4 * (XExtendedMaxRequestSize(director->display()) - 8), 'm');
    int length;
    EXPECT_TRUE(director->setClipboard(most.c_str(), 0));
    EXPECT_EQ(director->getClipboard(length), most);
    testing::internal::CaptureStdout();
    EXPECT_FALSE(director->setClipboard((most + "m").c_str(), 0));
    EXPECT_NE(testing::internal::GetCapturedStdout(), "");
    EXPECT_FALSE(director->setClipboard(nullptr, 0));
    EXPECT_EQ(director->getClipboard(length), most);
}

// Over `ssh -X`, the server lets nobody change its cut buffer.
TEST_F(DisplayTest, TheClipboardServesAProgramThatTheServerDoesNotTrust)
{
    Display* const trusted = test::XServer::connection();
    char kind[] = "MIT-MAGIC-COOKIE-1";
    Xauth wanted{};
    wanted.name = kind;
    wanted.name_length = sizeof kind - 1;
    XSecurityAuthorizationAttributes attributes{};
    attributes.trust_level = XSecurityClientUntrusted;
    XSecurityAuthorization number;
    Xauth* const key = XSecurityGenerateAuthorization(trusted, &wanted, XSecurityTrustLevel, &attributes, &number);
    ASSERT_TRUE(key);
    // The key is copied, so it can be freed at once, and it applies to connections opened from now
    // on. Only the two directors made before it is cleared again are untrusted.
    XSetAuthorization(key->name, key->name_length, key->data, key->data_length);
    XSecurityFreeXauth(key);
    const ZenDirector first("First"), second("Second");
    XSetAuthorization(nullptr, 0, nullptr, 0);

    const auto pasted = [](const ZenDirector& to) {
        int length = 0;
        const char* const text = to.getClipboard(length);
        return text ? std::string(text, length) : "nothing";
    };
    // In the second round, first still has its own text from the round before and must notice that
    // the cut buffer is newer.
    for (const char* others : {"of another program", "newer"}) {
        XStoreBytes(trusted, others, static_cast<int>(std::strlen(others)));
        XSync(trusted, False);
        EXPECT_EQ(pasted(first), others);
        EXPECT_TRUE(first.setClipboard("own", 0));
        EXPECT_EQ(pasted(first), "own");
        EXPECT_EQ(pasted(second), "own");
    }
}

TEST_F(DisplayTest, ThePointerIsMovedAndFound)
{
    Zen2dPoint place(300, 200), displacement(-20, 5);
    director->movePointer(place);
    EXPECT_EQ(director->queryPointer(), place);
    director->translatePointer(displacement);
    EXPECT_EQ(director->queryPointer(), Zen2dPoint(280, 205));

    test::Pointer pointer;
    test::Keyboard keyboard;
    pointer.press(3);
    keyboard.press(XK_Shift_L);
    keyboard.press(XK_Alt_L);
    long x, y;
    unsigned short modifiers;
    // Asks repeatedly because simulated input may take a moment to arrive. The match is exact, so
    // a further button or modifier would fail.
    EXPECT_TRUE(waitUntil([&] {
        director->queryPointer(x, y, modifiers);
        return modifiers == (ZenButton3 | ZenShiftModifier | ZenMod1Modifier);
    }));
}

TEST_F(DisplayTest, PixelValuesAreColors)
{
    start(8);
    ZenColor* orange = director->color("orange", 0);
    const unsigned long index = orange->index(director->rootCanvas());
    ASSERT_LT(index, 256u);
    float red, green, blue;
    director->indexToRGB(static_cast<unsigned int>(index), red, green, blue);
    EXPECT_NEAR(red, orange->red(), 0.01);
    EXPECT_NEAR(green, orange->green(), 0.01);
    EXPECT_NEAR(blue, orange->blue(), 0.01);

    unsigned short reds[256], greens[256], blues[256];
    director->colorTable(reds, greens, blues, nullptr);
    // The table runs from 0 to 255 and the floats above from 0 to 1, so the green of orange is 165
    // here and about 0.647 there.
    EXPECT_EQ(reds[index], 255);
    EXPECT_EQ(greens[index], 165);
    EXPECT_EQ(blues[index], 0);
    int unused = 0;
    for (int i = 0; i < 256; ++i)
        unused += reds[i] == 255 && greens[i] == 255 && blues[i] == 255;
    EXPECT_GT(unused, 200);
}
