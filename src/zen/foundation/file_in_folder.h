#pragma once

// The path of a file in a folder, whose name is the first `length` characters of `folder`. Null when the file cannot be
// read. The result is valid until the next file is found.
char* ZenFileInDirectory(const char* folder, unsigned int length, const char* name);
