/*
 * Checks quoted text, words and numbers by reading them from string streams. Quoted text also
 * makes the round trip through ZenWriteString. Words and numbers are followed by a second read of
 * the same stream, which fixes where the first one stopped.
 */
#include "foundation/lexis.h"

#include <gmock/gmock.h>

#include <cmath>
#include <sstream>

namespace {

TEST(QuotedText, SurvivesWithWhatItHolds)
{
    // The literal is split after \x17 because a hex escape takes every hex digit that follows, and
    // the F of File is one.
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

TEST(Words, HaveAnyLengthUpToTheLimit)
{
    // A word of kLongestWord characters is already too long: it reads as empty, and so does the
    // read after it.
    for (const std::size_t length :
         {std::size_t(1), std::size_t(15), std::size_t(16), std::size_t(1000), kLongestWord}) {
        std::string word(length, 'w');
        word.back() = '!';
        std::istringstream file(word + " next");
        EXPECT_EQ(ZenReadWord(file), length < kLongestWord ? word : "");
        EXPECT_EQ(ZenReadWord(file), length < kLongestWord ? "next" : "");
    }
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
        // The preset 7 shows a refusal: 1e50 overflows and leaves it as it was, while 1e-50 is
        // accepted as 0.
        float number = 7;
        ZenReadNumber(file, number);
        EXPECT_FLOAT_EQ(number, c.number) << c.file;
        EXPECT_EQ(ZenReadWord(file), c.rest) << c.file;
    }
}

} // namespace
