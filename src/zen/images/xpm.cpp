// Pictures as text, with one or more characters for each pixel. There are two forms: in XPM2 each line is a string; in
// the other form, which is C source code, strings stand in quotes.

#include "display/picture_file.h"
#include "display/pixels.h"
#include "display/whole.h"
#include "images/bitmap_colors.h"

#include <zen/bitmap_file.h>
#include <zen/canvas.h>
#include <zen/color.h>
#include <zen/director.h>
#include <zen/report.h>

#include <algorithm>
#include <array>
#include <cctype>
#include <charconv>
#include <cstdio>
#include <iterator>
#include <string>
#include <unordered_map>

namespace {

// Turns XPM text into bitmaps and writes bitmaps back as XPM2. The reader moves one cursor through
// the text, forwards only, so the order of calls is fixed: the four header numbers, then one
// string for each colour, then one for each row of pixels. The colour strings fill a table from
// codes to pixel values, which the rows then look up. The writer counts the pixel values first,
// because the codes and the colour table must be known before the first row goes out.
constexpr std::size_t kLongestWord = 64;

// A cursor over the strings of the text. A string ends at a quote in C source and at a newline in
// XPM2, and no reading method goes past that mark; only nextString() and skipLine() do. m_next can
// be one more than the size of the text, so tests against the size use >= or <, never ==.
class Strings {
public:
    Strings(std::string text, bool isC) : m_text(std::move(text)), m_isC(isC), m_end(isC ? '"' : '\n') {}

    void skipLine() { skipPast("\n", m_next); }

    void nextString(bool leave) // `leave`: the present string must be left first
    {
        if (leave)
            skipPast(std::string_view(&m_end, 1), m_next);
        if (!m_isC) {
            while (m_next < m_text.size() && m_text[m_next] == '!')
                skipLine();
            return;
        }
        // Comments are skipped whole, since a quote inside one would otherwise pass for the start
        // of a string.
        while (m_next < m_text.size() && m_text[m_next] != '"') {
            if (m_text.compare(m_next, 2, "/*") == 0)
                skipPast("*/", m_next + 2);
            else
                ++m_next;
        }
        // Steps over the opening quote. When no quote is left, this puts m_next one behind the end
        // of the text, where atEnd() is true.
        ++m_next;
    }

    bool atEnd() const { return m_next >= m_text.size() || m_text[m_next] == m_end; }

    // Takes spaces like other characters, because a space can be a code or part of one.
    std::string characters(std::size_t count) // fewer where the string ends
    {
        const std::size_t start = m_next;
        while (m_next - start < count && !atEnd())
            ++m_next;
        // substr() throws when the start lies behind the end of the text, so that case gives an
        // empty string instead.
        return start < m_text.size() ? m_text.substr(start, m_next - start) : std::string();
    }

    // Empty only at the end of the string. A longer word than kLongestWord comes in pieces: 70
    // characters give one word of 64 and then one of 6.
    std::string word()
    {
        while (!atEnd() && isSpace())
            ++m_next;
        std::string word;
        while (!atEnd() && !isSpace() && word.size() < kLongestWord)
            word += m_text[m_next++];
        return word;
    }

    // The whole word must be a number that is not negative: "16x" fails because digits are left
    // over, "-1" because of its sign, and an empty word because from_chars() finds nothing.
    bool number(long& value)
    {
        const std::string digits = word();
        const char* const last = digits.data() + digits.size();
        const auto [end, error] = std::from_chars(digits.data(), last, value);
        return error == std::errc() && end == last && value >= 0;
    }

private:
    // Without the mark, the cursor goes to the end of the text, so that loops over a damaged file
    // still end.
    void skipPast(std::string_view mark, std::size_t from)
    {
        const std::size_t place = m_text.find(mark, from);
        m_next = place == m_text.npos ? m_text.size() : place + mark.size();
    }
    // Needs m_next inside the text, so callers ask atEnd() first. The cast is there because
    // isspace() is undefined for negative characters.
    bool isSpace() const { return std::isspace(static_cast<unsigned char>(m_text[m_next])); }

    std::string m_text;
    const bool m_isC;
    const char m_end;
    std::size_t m_next = 0;
};

// The colours of a picture, by the characters that stand for them. The colours are kept until the bitmap uses them.
class ColorCodes {
public:
    explicit ColorCodes(ZenCanvas& canvas) : m_canvas(canvas) {}

    void add(const std::string& code, ZenColor* color)
    {
        m_colors.emplace_back(color);
        const unsigned long pixel = ZenPixelOf(*color, m_canvas);
        // Must come before emplace(), while the table is still empty for the first colour. When a
        // code occurs twice, emplace() keeps the earlier colour.
        if (m_codes.empty())
            m_first = pixel;
        m_codes.emplace(code, pixel);
    }
    unsigned long pixel(const std::string& code) const // unknown codes have the first colour
    {
        const auto known = m_codes.find(code);
        return known == m_codes.end() ? m_first : known->second;
    }
    void keepOn(ZenBitmap& bitmap) const
    {
        for (ZenColor* color : m_colors)
            bitmap.useColor(color);
    }

private:
    ZenCanvas& m_canvas;
    std::vector<ZenUse<ZenColor>> m_colors;
    std::unordered_map<std::string, unsigned long> m_codes;
    unsigned long m_first = 0;
};

// Reads the names of a colour for several kinds of display, and picks one. Null when the line is damaged.
ZenColor* readColor(Strings& in, const ZenCanvas& canvas)
{
    std::string symbolic, monochrome, four, grey, colored;
    const std::pair<const char*, std::string*> keys[] = {
        {"s", &symbolic}, {"m", &monochrome}, {"g4", &four}, {"g", &grey}, {"c", &colored}};
    // Keys and values alternate, one word each, until the string ends. A repeated key replaces the
    // earlier value.
    for (std::string word = in.word(); !word.empty(); word = in.word()) {
        const auto key = std::find_if(std::begin(keys), std::end(keys), [&](const auto& k) { return word == k.first; });
        if (key == std::end(keys)) {
            ZenError("XPM: Bad image colors description. (%s)\n", word.c_str());
            return nullptr;
        }
        *key->second = in.word();
    }
    // A symbolic name goes before the coloured one: "s None c #FF0000" gives None on a canvas with
    // more than one bit per pixel.
    const std::string& name = canvas.depth() == 1 && !monochrome.empty() ? monochrome
                              : !symbolic.empty()                        ? symbolic
                                                                         : colored;
    ZenDirector* director = canvas.director();
    return name.empty() ? director->defaultBackground() : director->color(name.c_str(), 0);
}

} // namespace

ZenBitmap* ZenReadXPM2Bitmap(ZenCanvas* canvas, const char* name)
{
    ZenPictureFile file(*canvas->director(), name);
    if (!file.isFound())
        return nullptr;
    constexpr std::size_t longestFirstLine = 256;
    std::string text;
    if (!file.read(text, longestFirstLine)) {
        ZenError("XPM: couldn't open %s.\n", file.path.c_str());
        return nullptr;
    }
    Strings firstLine(text.substr(0, text.find('\n')), false);
    if (firstLine.word().empty() || !firstLine.word().starts_with("XPM")) {
        ZenError("XPM: Not a XPM format (%s).\n", file.name.c_str());
        return nullptr;
    }
    // A short file may already have been read to its end, and seekg() does nothing while the
    // stream is in a failed state.
    file.in.clear();
    file.in.seekg(0);
    file.read(text, 4 * kMaxPixels); // enough for nearly all pictures, which have one character for each pixel

    const std::size_t size = text.size();
    const bool isC = !text.starts_with('!');
    Strings in(std::move(text), isC);
    in.skipLine();
    // No string is open yet. All later calls pass true, as they start inside the string before.
    in.nextString(false);
    long width, height, colorCount, codeSize;
    // The product of the sides is only formed once ZenIsBitmapSize() has accepted them.
    if (!in.number(width) || !in.number(height) || !in.number(colorCount) || !in.number(codeSize) ||
        !ZenIsBitmapSize(width, height) || colorCount < 1 ||
        !ZenHasEnoughData(size, static_cast<std::size_t>(width * height))) {
        ZenError("XPM: Bad image description header.\n");
        return nullptr;
    }
    ColorCodes colors(*canvas);
    for (long i = 0; i < colorCount; ++i) {
        in.nextString(true);
        // Also ends the loop soon when the header promises far more colours than the text has.
        if (in.atEnd())
            break;
        // The code is cut off by length before words are read. With one character per code, "  c
        // None" gives the code " ", the key "c" and the name "None".
        const std::string code = in.characters(static_cast<std::size_t>(codeSize));
        ZenColor* color = readColor(in, *canvas);
        if (!color)
            return nullptr;
        colors.add(code, color);
    }

    const auto columns = static_cast<unsigned long>(width), rows = static_cast<unsigned long>(height);
    // Ignores the row number and takes the next string, so it relies on being called once for each
    // row, from the top down. In a row that is too short, the missing pixels get the first colour.
    const auto fill = [&](unsigned long, unsigned long* pixels) {
        in.nextString(true);
        for (unsigned long column = 0; column < columns; ++column)
            pixels[column] = colors.pixel(in.characters(static_cast<std::size_t>(codeSize)));
    };
    ZenBitmap* bitmap = ZenMakeBitmap(canvas, columns, rows, ZenColorDepth(*canvas), fill);
    colors.keepOn(*bitmap);
    bitmap->setName(file.name.c_str());
    return bitmap;
}

unsigned long ZenSaveXPM2Bitmap(ZenBitmap* bitmap, const char* name)
{
    constexpr std::string_view characters = // without '!', which would begin a comment
        " .XoO+@#$%&*=-;:?>,<1234567890qwertyuipasdfghjklzxcvbnQWERTYUIPASDFGHJKLZCVBNM/\\m\"^()_[]'";
    if (bitmap->depth() == 1)
        return 0;
    std::ofstream out(name);
    if (!out)
        return 0;
    out << "! XPM2  \n";
    const Zen2dRect whole = ZenWholeOf(*bitmap);
    const unsigned int width = whole.w, height = whole.h;
    const ZenPixels pixels(*bitmap, whole);
    if (!pixels)
        return 0;

    struct Use {
        unsigned long value;
        unsigned long count;
        unsigned int x, y; // the first pixel with this value
    };
    std::unordered_map<unsigned long, Use> counts;
    for (unsigned int y = 0; y < height; ++y) {
        for (unsigned int x = 0; x < width; ++x) {
            const unsigned long value = pixels.value(x, y);
            // Only the first pixel of a value inserts an entry, with its place and a count of 0;
            // the increment then applies to new and known values alike.
            ++counts.try_emplace(value, Use{value, 0, x, y}).first->second.count;
        }
    }
    std::vector<Use> uses;
    for (const auto& entry : counts)
        uses.push_back(entry.second);
    // Frequent values come first, so that the rarest lose their codes when there are too many.
    // Equal counts are ordered by value, as the order of the map is arbitrary.
    std::sort(uses.begin(), uses.end(), [](const Use& one, const Use& other) {
        return one.count != other.count ? one.count > other.count : one.value < other.value;
    });
    std::unordered_map<unsigned long, char> codes;
    const std::size_t colorCount = std::min(uses.size(), characters.size());
    for (std::size_t i = 0; i < colorCount; ++i)
        codes[uses[i].value] = characters[i];

    // to_string() keeps out the digit grouping of a locale: number() would refuse "1,024".
    out << std::to_string(width) << ' ' << std::to_string(height) << ' ' << std::to_string(colorCount) << " 1\n";
    if (uses.size() > characters.size())
        ZenError("XPM: Too many colors for ascii format\n##   Truncating to %d different colors.\n",
                 static_cast<int>(characters.size()));
    for (std::size_t i = 0; i < colorCount; ++i) {
        unsigned char rgb[3];
        pixels.rgb(uses[i].x, uses[i].y, rgb[0], rgb[1], rgb[2]);
        // Multiplying by 257 repeats the byte, so 0x80 becomes 8080 and 0xFF becomes FFFF.
        char line[32];
        std::snprintf(line, sizeof line, "%c c #%04X%04X%04X\n", characters[i], rgb[0] * 257u, rgb[1] * 257u,
                      rgb[2] * 257u);
        out << line;
    }
    // The last character is never overwritten and ends the line.
    std::string row(width + 1, '\n');
    for (unsigned int y = 0; y < height; ++y) {
        for (unsigned int x = 0; x < width; ++x) {
            const auto code = codes.find(pixels.value(x, y));
            // Values without a code are written as the most frequent colour.
            row[x] = code == codes.end() ? characters[0] : code->second;
        }
        out << row;
    }
    // Buffered output may fail only when it is written, so the flush comes before the test.
    out.flush();
    return out.good();
}
