#pragma once

// The name joined to a folder, given as the first `length` characters of a text, when such a file can be read; else
// null. Valid until the next file is found.
char* ZenFileInDirectory(const char* folder, unsigned int length, const char* name);
