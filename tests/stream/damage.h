#pragma once

#include <algorithm>
#include <cctype>
#include <string>
#include <utility>
#include <vector>

// Measures and words for tests that read damaged texts.

inline std::size_t largestBlock = 0, taken = 0; // bytes of memory

// Tests put these words in the place of any other word.
inline constexpr const char* kOtherWords[] = {
    "0", "-1", "4294967295", "2147483647", "18446744073709551615",           "-1e38", "nan",
    "{", "}",  "\"",         "None",       "1111111111111111111111111111111"};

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
