#pragma once

#include <algorithm>
#include <cctype>
#include <functional>
#include <random>
#include <string>
#include <utility>
#include <vector>

// What tests that read damaged texts have in common.

inline std::size_t largestBlock = 0, taken = 0; // bytes of memory

// Returns the places of the numbers, words and flags in a text.
inline std::vector<std::pair<std::size_t, std::size_t>> wordsOf(const std::string& text)
{
    std::vector<std::pair<std::size_t, std::size_t>> words;
    const auto isSpace = [](unsigned char c) { return std::isspace(c) != 0; };
    for (auto at = std::find_if_not(text.begin(), text.end(), isSpace); at != text.end();) {
        const auto end = std::find_if(at, text.end(), isSpace);
        words.emplace_back(at - text.begin(), end - at);
        at = std::find_if_not(end, text.end(), isSpace);
    }
    return words;
}

using UseText = std::function<void(const std::string&)>;

// Puts another word in the place of each word in turn. Returns the size of the largest block of memory that was taken.
inline std::size_t useWithOtherWords(const std::string& text, const UseText& use)
{
    largestBlock = 0;
    for (const auto& [start, length] : wordsOf(text))
        for (const char* other : {"0", "-1", "4294967295", "2147483647", "18446744073709551615", "-1e38", "nan", "{",
                                  "}", "\"", "None", "1111111111111111111111111111111"}) {
            std::string damaged = text;
            use(damaged.replace(start, length, other));
        }
    return largestBlock;
}

// Replaces one to four words by other words of the text. The damaged texts are the same in each run.
inline void useWithMovedWords(const std::string& text, int times, const UseText& use)
{
    std::mt19937 random(7);
    const auto words = wordsOf(text);
    for (int i = 0; i < times; ++i) {
        std::string damaged = text;
        for (unsigned int changes = 1 + random() % 4; changes--;) {
            const auto [start, length] = words[random() % words.size()];
            const auto [from, size] = words[random() % words.size()];
            damaged.replace(std::min(start, damaged.size()), length, text, from, size);
        }
        use(damaged);
    }
}
