/*
 * Reads named items and bare numbers from text and checks how far each reader goes and what it
 * leaves for the next one.
 */
#include "stream/items.h"

#include <support/locale.h>

#include <gmock/gmock.h>

#include <locale>
#include <sstream>

namespace {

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
    // The bare word None comes back as an empty text, and the "?" set above shows that the reader
    // really stored it.
    EXPECT_EQ(_ZenReadItem_(in, "name", name), 1u);
    EXPECT_EQ(name, "");
    testing::internal::CaptureStdout();
    EXPECT_EQ(_ZenReadItem_(in, "layer", count), 0u);
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "ZenIStream: Definition error. (layer rest)\n");
}

TEST(Numbers, AreTheSameInEveryProgram)
{
    std::stringstream file;
    const std::locale own = test::ownLocale();
    file.imbue(own);
    // If this flag reached the record, 1000 would appear as 3e8.
    file.setf(std::ios::hex, std::ios::basefield);
    {
        // The block ends the writer before the stream's own locale is compared.
        ZenOStream out(file);
        out.out() << Zen2dRect(1000, -20, 300, 200) << 0.5f;
    }
    EXPECT_EQ(file.str(), "1000 -20  300 200 0.5");
    EXPECT_EQ(file.getloc(), own);
    Zen2dRect rect;
    file >> rect;
    EXPECT_EQ(rect, Zen2dRect(1000, -20, 300, 200));
    float number = 0;
    ZenIStream(nullptr, file).in() >> number; // an application's own record may read in this way
    EXPECT_EQ(number, 0.5f);
    EXPECT_EQ(file.getloc(), own);
}

} // namespace
