// Picture files, and a printed page. Needs an X server: xvfb-run -a build/bench/bench/images_bench

#include <zen/zen.h>

#include <benchmark/benchmark.h>

#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <sstream>
#include <string>
#include <vector>

namespace {

constexpr unsigned long kSide = 2048;

// One director serves the benchmarks here. It is never deleted, so its destructor does not run at
// exit.
ZenDirector& director()
{
    static ZenDirector& only = *new ZenDirector("Bench");
    return only;
}

std::vector<unsigned char> pixels()
{
    std::vector<unsigned char> made(kSide * kSide * 3);
    // Rises by 7 every 32 bytes and wraps: byte 1170 is 255, byte 1171 is 0 again.
    for (std::size_t i = 0; i < made.size(); ++i)
        made[i] = static_cast<unsigned char>(i * 7 >> 5);
    return made;
}

// Made at the first call and kept for the later benchmarks. The array from pixels() is freed as
// soon as that first call is done.
ZenImage* largeImage()
{
    static ZenImage* image = director().image(ZenColorImage, kSide, kSide, pixels().data(), "large", 0);
    return image;
}

std::string temporary(const char* name)
{
    return std::string("/tmp/zentor-bench-") + name;
}

void savePicture(benchmark::State& state)
{
    const std::string file = temporary("large.ppm");
    for (auto _ : state)
        if (!director().writeImage(file.c_str(), largeImage(), 1, 1))
            state.SkipWithError("not written");
    std::remove(file.c_str());
}
BENCHMARK(savePicture)->Unit(benchmark::kMillisecond);

void loadPicture(benchmark::State& state)
{
    const std::string file = temporary("loaded.ppm");
    // Written once before the loop, so that only reading is timed.
    director().writeImage(file.c_str(), largeImage(), 1, 1);
    for (auto _ : state) {
        ZenImage* image = director().image(file.c_str(), 0);
        if (image->width() != kSide)
            state.SkipWithError("not read");
        // Part of the timed work, but without it the images of all rounds would pile up.
        delete image;
    }
    std::remove(file.c_str());
}
BENCHMARK(loadPicture)->Unit(benchmark::kMillisecond);

void scalePicture(benchmark::State& state)
{
    // The source is 2048 wide, so 1024 halves it and 3000 enlarges it.
    const auto to = static_cast<unsigned long>(state.range(0));
    std::vector<unsigned char> result(to * to * 3);
    for (auto _ : state)
        ZenScaleImage(ZenColorImage, kSide, kSide, largeImage()->pixels(), to, to, result.data());
}
BENCHMARK(scalePicture)->Arg(1024)->Arg(3000)->Unit(benchmark::kMillisecond);

void readBmp(benchmark::State& state)
{
    constexpr unsigned int side = 1000;
    // Four bytes, lowest first, as BMP files want them: 1078 is 0x436 and becomes 36 04 00 00.
    const auto number = [](unsigned int value) {
        return std::string{static_cast<char>(value), static_cast<char>(value >> 8), static_cast<char>(value >> 16),
                           static_cast<char>(value >> 24)};
    };
    // A file header of 14 bytes, an info header of 40 and 256 colours of 4 bytes put the pixels at
    // 1078. The length 4 is given since the literal holds zero bytes, which would end it early.
    // Rows of 1000 bytes are a multiple of 4 and need no padding.
    std::string text = "BM" + number(0) + number(0) + number(1078) + number(40) + number(side) + number(side) +
                       std::string("\1\0\x8\0", 4) + number(0) + number(0) + number(0) + number(0) + number(0) +
                       number(0);
    for (unsigned int i = 0; i < 256; ++i)
        text += number(i * 0x010203);
    for (unsigned int i = 0; i < side * side; ++i)
        text += static_cast<char>(i * 3 >> 2);
    const std::string file = temporary("picture.bmp");
    // The unnamed stream closes at the end of this statement, so the file is complete before it is
    // read.
    std::ofstream(file, std::ios::binary) << text;
    for (auto _ : state) {
        ZenBitmap* bitmap = ZenReadDIBBitmap(director().rootCanvas(), file.c_str());
        if (!bitmap || bitmap->width() != side)
            state.SkipWithError("not read");
        delete bitmap;
    }
    std::remove(file.c_str());
}
BENCHMARK(readBmp)->Unit(benchmark::kMillisecond);

void printPage(benchmark::State& state)
{
    // Taken in turn below, so the makeup changes with each step.
    ZenMakeUp* looks[] = {director().defaultMakeUp(), director().wideMakeUp()};
    for (auto _ : state) {
        ZenPSCanvas canvas(&director(), 0, 0);
        canvas.init(new std::ostringstream, nullptr);
        for (int i = 0; i < 10000; ++i) {
            // 10,000 steps keep x and y both between 0 and 499.
            canvas.rectangle(looks[i % 2], {i % 500, i / 20, 20, 10}, 1, nullptr);
            canvas.string(looks[i % 2], {i % 500, i / 20}, "Label", 0, ZenLeft, -1, nullptr);
        }
        canvas.finished();
    }
}
BENCHMARK(printPage)->Unit(benchmark::kMillisecond);

} // namespace
