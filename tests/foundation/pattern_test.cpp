/*
 * Checks the bytes that MakeData builds from one, two or four numbers. Each result is copied at
 * once and compared with a short start repeated over 32 bytes, with zeros behind it up to 256.
 */
#include "foundation/pattern_data.h"

#include <gtest/gtest.h>

#include <string>

namespace {

// The 256 bytes that a reader takes if it expects a byte for each pixel.
std::string bytes(const char* data)
{
    // The length is given because patterns contain zero bytes, at which a C string would end.
    return std::string(data, 256);
}

} // namespace

TEST(Pattern, RowsAreBytesWithTheHighOneFirst)
{
    using Half = unsigned short;
    const struct {
        const char* what;
        std::string data;
        std::string start; // repeated through the 32 bytes
    } cases[] = {
        {"solid", bytes(MakeData(Half{0xFFFF})), "\xFF"},
        {"clear", bytes(MakeData(Half{0})), std::string(1, '\0')},
        {"weave", bytes(MakeData(Half{0x1234})), "\x31\x31\x42\x42"},
        {"two rows", bytes(MakeData(0x12345678u)), "\x12\x34\x56\x78"},
        {"eight bytes", bytes(MakeData(0x12345678u, 0x9ABCDEF0u)),
         "\x12\x12\x34\x34\x56\x56\x78\x78\x9A\x9A\xBC\xBC\xDE\xDE\xF0\xF0"},
        {"four rows", bytes(MakeData(Half{0x8000}, Half{0x4001}, Half{0x2002}, Half{0x1004})),
         std::string("\x80\0\x40\x01\x20\x02\x10\x04", 8)},
    };
    for (const auto& row : cases) {
        std::string expected;
        // Each start has a length that divides 32, so the loop ends exactly there. An empty one
        // would never end it, which is why the zero byte of the clear pattern is built with a
        // count.
        while (expected.size() < 32)
            expected += row.start;
        expected.resize(256);
        EXPECT_EQ(row.data, expected) << row.what;
    }
}
