#pragma once

// Messages of the library. Text from outside goes in as an argument, never as the format.

int ZenVersion();

int ZenPrint(const char* format, ...) __attribute__((format(printf, 1, 2))); // to standard output; printf's result

// Prints in the same way and returns 0, so that a failed operation can say `return ZenError(...)`.
int ZenError(const char* format, ...) __attribute__((format(printf, 1, 2)));

char* ZenDate(); // "Tue Dec 22 10:15:00 2026": now, in a buffer that the next call overwrites
