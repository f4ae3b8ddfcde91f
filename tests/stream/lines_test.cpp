/*
 * Writes one value of each field type as a tagged line, compares the exact text and reads it back.
 * The helper written makes the text one level deep, and expectLine sends it through a reader and
 * writes the result again, so one expected line checks both directions. The later tests cover what
 * a plain round trip can't show: the number of digits, null and broken texts, and a field of the
 * wrong type.
 */
#include <zen/color.h>
#include <zen/stream.h>

#include <gtest/gtest.h>

#include <limits>
#include <sstream>

namespace {

template<class Value>
std::string written(const Value& value)
{
    std::ostringstream text;
    ZenOStream out(text);
    // One level deeper gives the tab that starts each expected line.
    out.deeper();
    out << value;
    return text.str();
}

template<class Value>
void expectLine(const Value& value, const std::string& line)
{
    EXPECT_EQ(written(value), line);
    std::istringstream text("% a comment\n" + line);
    ZenIStream in(nullptr, text);
    Value back{};
    in >> back;
    // Comparing the rewritten text needs no equality operator for Value, and it tolerates digits
    // lost in writing, such as 1234567 becoming 1.23457e+06.
    EXPECT_EQ(written(back), line);
    // The newline at the end of each line stops the reader before the end of the text, so the
    // stream must still be good here.
    EXPECT_TRUE(text.good()) << line;
}

TEST(Fields, AreLinesThatNameTheirTypes)
{
    expectLine(static_cast<short>(-1), "\tsData\t-1\n");
    expectLine(static_cast<unsigned short>(65535), "\tusData\t65535\n");
    expectLine(std::numeric_limits<int>::min(), "\tiData\t-2147483648\n");
    expectLine(7u, "\tuiData\t7\n");
    expectLine(-8l, "\tlData\t-8\n");
    expectLine(std::numeric_limits<unsigned long>::max(), "\tulData\t18446744073709551615\n");
    expectLine(1234567.0f, "\tfData\t1.23457e+06\n");
    expectLine(2.718281828, "\tdData\t2.71828\n");
    expectLine(ZenPosition(ZenTop | ZenLeft), "\tposition 5\n");
    expectLine(Zen2dPoint(3, -4), "\tpoint2d\t3 -4 \n");
    expectLine(Zen2dRect(10, 20, 300, 200), "\trect2d\t10 20  300 200 \n");
    expectLine(Zen3dPoint(1, 0.5f, -2), "\tpoint3d\t1 0.5 -2\n");
    expectLine(Zen4dPoint(1, 2, 3, 4), "\tpoint4d\t1 2 3 4\n");
    expectLine(Zen3dVector(0, 1, 0), "\tvector3d\t0 1 0\n");
    expectLine(Zen3dRect(0, 0, 1, 0.25f), "\trect3d\t0 0 1 0.25 \n");
    expectLine(Zen3dVolume({1, 2, 3}, {4, 5, 6}), "\tvolume3d\t1 2 3 4 5 6 \n");
    expectLine(ZenRGB(1, 0.5f, 0), "\tfaceColor\t1 0.5 0\n");
    expectLine(Zen3dMatrix(1ul), "\tmatrix3d \n\t\t1 0 0 0 \n\t\t0 1 0 0 \n\t\t0 0 1 0 \n\t\t0 0 0 1 \n");
}

TEST(Fields, HaveAsManyDigitsAsTheStreamAndAtLeastSix)
{
    constexpr struct {
        std::streamsize precision;
        std::ios::fmtflags style;
        // Precision 2 is raised to six digits and 8 is taken as it is. At 400 a float stops at 9
        // digits and a double at 17. The fixed and scientific styles have no effect on the result.
        const char* lines;
    } cases[] = {{2, std::ios::fixed, "\tdData\t1.23457e+06\n\tfData\t0.1\n"},
                 {8, {}, "\tdData\t1234567.9\n\tfData\t0.1\n"},
                 {9, {}, "\tdData\t1234567.89\n\tfData\t0.100000001\n"},
                 {17, std::ios::scientific, "\tdData\t1234567.8899999999\n\tfData\t0.100000001\n"},
                 {400, std::ios::fixed, "\tdData\t1234567.8899999999\n\tfData\t0.100000001\n"}};
    for (const auto& [precision, style, lines] : cases) {
        SCOPED_TRACE(precision);
        std::stringstream text;
        text.precision(precision);
        text.setf(style);
        ZenOStream out(text);
        out.deeper();
        out << 1234567.89 << 0.1f;
        EXPECT_EQ(text.str(), lines);
    }
}

TEST(Fields, TextsStayOnTheirLine)
{
    // Null is written like an empty text, so it comes back as an empty text and not as null.
    const char* const none = nullptr;
    EXPECT_EQ(written(none), "\tlabel\t\"\"\n");
    const char* const label = "Two\nlines";
    EXPECT_EQ(written(label), "\tlabel\t\"Two\\nlines\"\n");
    std::istringstream text(written(label) + written(none));
    ZenIStream in(nullptr, text);
    char *first = nullptr, *second = nullptr;
    in >> first >> second;
    EXPECT_STREQ(first, label);
    EXPECT_STREQ(second, "");
    // The reader allocates each text as an array, which the caller has to delete.
    delete[] first;
    delete[] second;
}

TEST(Fields, OfAnotherTypeAreReportedAndLeaveTheValueAlone)
{
    // The reader takes the wrong tag but leaves the number, so the plain read further down still
    // finds 12.
    std::istringstream text("uiData 12");
    ZenIStream in(nullptr, text);
    unsigned long value = 5;
    testing::internal::CaptureStdout();
    in >> value;
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "ZenIStream : Bad data. (ulData uiData)\n");
    EXPECT_EQ(value, 5u);
    text >> value;
    EXPECT_EQ(value, 12u);
}

} // namespace
