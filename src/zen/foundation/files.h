#pragma once

// The name joined to a folder, given as the first `length` characters of a text, when such a file can be read; else
// null. Valid until the next call.
char* ZenFileInDirectory(const char* folder, unsigned int length, const char* name);
