#pragma once

#include "stream/items.h"

#include <zen/polygon.h>

#include <vector>

// What the records of geometry have in common.

// The beginning and the end of a block in braces, which follows a word. Messages begin with `origin`.
bool ZenReadBlockBegin(ZenIStream& in, const char* word, const char* origin);
bool ZenReadBlockEnd(ZenIStream& in, const char* origin);

// The arrays that vertices may have, in the order in which records have them.
inline constexpr struct {
    const char* name;
    ZenShare* (ZenVertexData::*share)() const;
    unsigned int* (ZenVertexData::*block)() const; // the part of the index for this array
} kVertexArrays[] = {
    {"point", &ZenVertexData::vertexSharedPoints, &ZenVertexData::vertexPointsIndex},
    {"color", &ZenVertexData::vertexSharedColors, &ZenVertexData::vertexColorsIndex},
    {"normal", &ZenVertexData::vertexSharedNormals, &ZenVertexData::vertexNormalsIndex},
    {"texture", &ZenVertexData::vertexSharedTextures, &ZenVertexData::vertexTexturesIndex},
    {"edge", &ZenVertexData::vertexSharedEdges, &ZenVertexData::vertexEdgesIndex},
};
inline constexpr unsigned int kVertexArrayCount = std::size(kVertexArrays);

// The length of an array and, unless it is empty, whether it is read-only.
void ZenWriteCardinal(ZenOStream& out, const char* name, unsigned int count, const ZenShare* share);
bool ZenReadCardinal(ZenIStream& in, const char* tag, unsigned int& count, unsigned long& readOnly);

// The head of a record has the type of the points and the lengths of all arrays. The arrays follow.
void ZenWriteArrayHead(ZenOStream& out, const ZenVertexData& vertices);
void ZenWriteArrays(ZenOStream& out, const ZenVertexData& vertices);

class ZenVertexArrays {
public:
    ZenVertexArrays() = default;
    explicit ZenVertexArrays(const ZenVertexData& vertices);

    bool readHead(ZenIStream& in);
    bool read(ZenIStream& in, unsigned int array); // true also for an empty array; false when the file is damaged

    unsigned int announced(unsigned int array) const { return m_counts[array]; } // the length in the head
    ZenShare* operator[](unsigned int array) const { return m_shares[array]; }   // null when there is none
    bool isOneForEachPoint() const; // whether no array has fewer elements than there are points

private:
    unsigned long m_rational = 0;
    unsigned int m_counts[kVertexArrayCount] = {};
    unsigned long m_readOnly[kVertexArrayCount] = {};
    ZenUse<ZenShare> m_shares[kVertexArrayCount];
};

// Reads one block of an index, with its brackets.
bool ZenReadIndexBlock(ZenIStream& in, unsigned int count, std::vector<unsigned int>& block);
