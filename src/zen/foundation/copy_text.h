/*
 * Copies a C string with its terminator; the text must not be null.
 */
#pragma once

#include <cstring>

inline char* ZenCopyText(const char* text) // the caller's, from new[]
{
    const std::size_t size = std::strlen(text) + 1;
    return static_cast<char*>(std::memcpy(new char[size], text, size));
}
