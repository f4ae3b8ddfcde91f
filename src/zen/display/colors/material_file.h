#pragma once

class ZenColor;
class ZenDirector;

// The material of this number in a file, or null. It is a record like any other: stream/ reads it.
ZenColor* ZenReadMaterialFile(ZenDirector* director, const char* path, unsigned long index);
