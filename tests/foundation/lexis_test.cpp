#include "foundation/lexis.h"

#include <zen/stream.h>

#include <support/locale.h>

#include <gmock/gmock.h>

#include <cmath>
#include <locale>
#include <sstream>

namespace {

TEST(QuotedText, SurvivesWithWhatItHolds)
{
    for (const std::string text : {"", "plain", "a \"word\" and a \\", "two\nlines\r",
                                   "\x17"
                                   "File",
                                   "na\xEFve \t%"}) {
        std::stringstream file;
        ZenWriteString(file, text.c_str(), 0, 0);
        EXPECT_EQ(file.str().find('\n'), std::string::npos);
        EXPECT_EQ(ZenReadString(file), text);
    }
    std::ostringstream out;
    ZenWriteString(out, nullptr, 0, 0);
    EXPECT_EQ(out.str(), "\"\"");
}

TEST(QuotedText, OddEscapesAndEndsAreRead)
{
    const struct {
        const char* file;
        const char* text;
    } cases[] = {{"\"a\\tb\"", "a\\tb"},
                 {"\"\\0a\"", "\\a"},
                 {"  \n\"over\nlines\"", "over\nlines"},
                 {"\"cut", "cut"},
                 {"", ""}};
    for (const auto& c : cases) {
        std::istringstream file(c.file);
        EXPECT_STREQ(ZenReadString(file), c.text);
    }
}

TEST(Items, StandBetweenBlanksAndComments)
{
    std::istringstream file("% one\n  % two\n\tcount 12,% three\nvisible no\nname None rest");
    ZenIStream in(nullptr, file);
    unsigned long count = 0, visible = 1;
    std::string name = "?";
    EXPECT_EQ(_ZenReadItem_(in, "count", count), 1u);
    EXPECT_EQ(count, 12u);
    EXPECT_EQ(ZenReadSeparator(file), ',');
    EXPECT_EQ(_ZenReadItemBoolean_(in, "visible", visible), 1u);
    EXPECT_EQ(visible, 0u);
    EXPECT_EQ(_ZenReadItem_(in, "name", name), 1u);
    EXPECT_EQ(name, "");
    testing::internal::CaptureStdout();
    EXPECT_EQ(_ZenReadItem_(in, "layer", count), 0u);
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "ZenIStream: Definition error. (layer rest)\n");
}

TEST(Numbers, EndWhereTheyAreNoLongerNumbers)
{
    const struct {
        const char* file;
        float number;
        const char* rest;
    } cases[] = {{"0.5else", 7, ""},        {"0.5fast", 0.5f, "fast"}, {"12-3", 12, "-3"}, {" +1.5e-3}", 0.0015f, "}"},
                 {"-inf,", -INFINITY, ","}, {"1e-50 2", 0, "2"},       {"1e50 2", 7, ""},  {"transparency", 7, ""}};
    for (const auto& c : cases) {
        std::istringstream file(c.file);
        float number = 7;
        ZenReadNumber(file, number);
        EXPECT_FLOAT_EQ(number, c.number) << c.file;
        EXPECT_EQ(ZenReadWord(file), c.rest) << c.file;
    }
}

TEST(Numbers, AreTheSameInEveryProgram)
{
    std::stringstream file;
    const std::locale own = test::ownLocale();
    file.imbue(own);
    file.setf(std::ios::hex, std::ios::basefield);
    {
        ZenOStream out(file);
        out.out() << Zen2dRect(1000, -20, 300, 200) << 0.5f;
    }
    EXPECT_EQ(file.str(), "1000 -20  300 200 0.5");
    EXPECT_EQ(file.getloc(), own);
    Zen2dRect rect;
    file >> rect;
    EXPECT_EQ(rect, Zen2dRect(1000, -20, 300, 200));
    float number = 0;
    ZenIStream(nullptr, file).in() >> number; // as a record of the application's own may do
    EXPECT_EQ(number, 0.5f);
    EXPECT_EQ(file.getloc(), own);
}

} // namespace
