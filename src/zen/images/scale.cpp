/*
 * Resamples pixel arrays to another size and writes the levels of an image as PPM text files. For
 * scaling, an Axis works out once for the columns and once for the rows which source samples
 * belong to each target sample. Each pair of a row span and a column span then goes to one
 * function, average() or blend(), chosen for the whole picture. The writer walks through
 * ZenImageLevels and makes one numbered file for each level.
 */
#include "images/levels.h"

#include <zen/bitmap_file.h>
#include <zen/report.h>

#include <algorithm>
#include <charconv>
#include <fstream>
#include <string>
#include <vector>

namespace {

// The source samples that lie under each target sample along one axis.
struct Axis {
    // `first` and `last` are both included. Shrinking 5 samples to 2 gives the spans 0 to 2 and 2
    // to 4, so sample 2 counts in both.
    struct Span {
        unsigned long first, last;
        float weight; // of the last sample, for enlarging
    };

    Axis(unsigned long from, unsigned long to) : ratio(static_cast<float>(from) / static_cast<float>(to)), spans(to)
    {
        for (unsigned long i = 0; i < to; ++i) {
            const float start = static_cast<float>(i) * ratio;
            const auto first = static_cast<unsigned long>(start);
            // Without the small subtraction, a span that ends on a whole number would take in one
            // sample too many: for 4 to 2, the first span ends at 2 and must stop at sample 1. The
            // constant is a double, so large positions do not swallow it as a float would.
            const auto last = static_cast<unsigned long>(static_cast<float>(i + 1) * ratio - 0.000001);
            spans[i] = {std::min(first, from - 1), std::min(std::max(first, last), from - 1),
                        start - static_cast<float>(first)};
        }
    }

    float ratio;
    std::vector<Span> spans;
};

struct Source {
    const unsigned char* pixels;
    unsigned long width;
    int channels;

    const unsigned char* at(unsigned long row, unsigned long column) const
    {
        return pixels + (row * width + column) * static_cast<unsigned long>(channels);
    }
};

void average(const Source& source, const Axis::Span& rows, const Axis::Span& columns, unsigned char* to)
{
    // There is room for four channels, so `channels` must not exceed 4.
    unsigned long sums[4] = {};
    for (unsigned long row = rows.first; row <= rows.last; ++row) {
        const unsigned char* from = source.at(row, columns.first);
        for (unsigned long column = columns.first; column <= columns.last; ++column)
            for (int channel = 0; channel < source.channels; ++channel)
                sums[channel] += *from++;
    }
    const auto count = static_cast<float>((rows.last - rows.first + 1) * (columns.last - columns.first + 1));
    for (int channel = 0; channel < source.channels; ++channel)
        to[channel] = static_cast<unsigned char>(static_cast<float>(sums[channel]) / count);
}

// Mixes along the columns first, then between the two rows. Where a span has `first` equal to
// `last`, both corners are the same sample and the weight has no effect.
void blend(const Source& source, const Axis::Span& rows, const Axis::Span& columns, unsigned char* to)
{
    const unsigned char* corners[] = {source.at(rows.first, columns.first), source.at(rows.first, columns.last),
                                      source.at(rows.last, columns.first), source.at(rows.last, columns.last)};
    const float x = columns.weight, y = rows.weight;
    for (int c = 0; c < source.channels; ++c) {
        const float top = static_cast<float>(corners[0][c]) * (1 - x) + static_cast<float>(corners[1][c]) * x;
        const float bottom = static_cast<float>(corners[2][c]) * (1 - x) + static_cast<float>(corners[3][c]) * x;
        to[c] = static_cast<unsigned char>(top * (1 - y) + bottom * y);
    }
}

bool writeLevel(const std::string& file, const ZenImageLevels& level)
{
    std::string text = "P3\n" + std::to_string(level.width()) + ' ' + std::to_string(level.height()) + "\n255\n";
    // Sixteen numbers of at most three digits and a space make lines of up to 64 characters,
    // within the 70 that PPM recommends.
    for (unsigned long i = 0, count = level.width() * level.height() * 3; i < count; ++i) {
        if (i && i % 16 == 0)
            text += '\n';
        char digits[4];
        text.append(digits, std::to_chars(digits, std::end(digits), level.pixels()[i]).ptr);
        text += ' ';
    }
    text += "\n\n";
    std::ofstream out(file);
    out << text;
    // Closing writes out what is still buffered, so good() must be asked afterwards to notice a
    // full disk.
    out.close();
    return out.good();
}

} // namespace

unsigned char* ZenScaleImage(ZenImageType type, unsigned long fromWidth, unsigned long fromHeight,
                             const unsigned char* from, unsigned long toWidth, unsigned long toHeight,
                             unsigned char* to)
{
    if (!to)
        to = new unsigned char[toWidth * toHeight * type];
    // Axis cannot work with a size of 0: it divides by `to` and computes `from - 1` without a
    // sign. The target is returned with its contents not set here.
    if (!fromWidth || !fromHeight || !toWidth || !toHeight)
        return to;
    const Source source{from, fromWidth, type};
    const Axis columns(fromWidth, toWidth), rows(fromHeight, toHeight);
    // One axis that shrinks or keeps its size is enough for averaging on both. At equal sizes each
    // span is a single sample, so the picture is copied.
    const auto resample = columns.ratio >= 1 || rows.ratio >= 1 ? average : blend;
    unsigned char* next = to;
    for (const Axis::Span& row : rows.spans) {
        for (const Axis::Span& column : columns.spans) {
            resample(source, row, column, next);
            next += type;
        }
    }
    return to;
}

// Returns 1 if all levels were written. A failed level turns the result to 0, but the later ones
// are still tried.
unsigned long ZenWriteMipmapsPPM(const ZenImage* image, const char* baseName)
{
    if (image->type() != ZenColorImage)
        return ZenError("ZenWriteMipmapsPPM : Sorry, not implemented. (just RGB)\n");
    if (!baseName || !image->width() || !image->height())
        return 0;
    ZenImageLevels level(*image);
    unsigned long written = 1;
    do
        written &= writeLevel(baseName + std::to_string(level.number()) + ".ppm", level);
    while (level.next());
    return written;
}
