#pragma once

class ZenColor;
class ZenDirector;

// Reads one of the materials in a file; null when there is no such material. Defined in stream/, which reads all
// records.
ZenColor* ZenReadMaterialFile(ZenDirector* director, const char* path, unsigned long index);
