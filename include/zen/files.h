#pragma once

unsigned long ZenFileExists(const char* path); // and may be read

// Leaves an empty file behind where there was none: callers write it next.
unsigned long ZenIsFileWritable(const char* path, unsigned long report);
