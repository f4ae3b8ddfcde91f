#pragma once

#include "stream/items.h"

#include <zen/polygon.h>

#include <vector>

// What the records of geometry have in common.

// A block in braces behind a word. Messages begin with the origin.
bool ZenReadBlockBegin(ZenIStream& in, const char* word, const char* origin);
bool ZenReadBlockEnd(ZenIStream& in, const char* origin);

// The arrays that vertices may have, in the order in which records have them.
inline constexpr struct {
    const char* name;
    ZenShare* (ZenVertexData::*share)() const;
    unsigned int* (ZenVertexData::*block)() const; // of the index
} kVertexArrays[] = {
    {"point", &ZenVertexData::vertexSharedPoints, &ZenVertexData::vertexPointsIndex},
    {"color", &ZenVertexData::vertexSharedColors, &ZenVertexData::vertexColorsIndex},
    {"normal", &ZenVertexData::vertexSharedNormals, &ZenVertexData::vertexNormalsIndex},
    {"texture", &ZenVertexData::vertexSharedTextures, &ZenVertexData::vertexTexturesIndex},
    {"edge", &ZenVertexData::vertexSharedEdges, &ZenVertexData::vertexEdgesIndex},
};
inline constexpr unsigned int kVertexArrayCount = std::size(kVertexArrays);

// How long an array is and, unless it is empty, whether it may be changed.
void ZenWriteCardinal(ZenOStream& out, const char* name, unsigned int count, const ZenShare* share);
bool ZenReadCardinal(ZenIStream& in, const char* tag, unsigned int& count, unsigned long& readOnly);

// The kind of the points and all cardinals stand in the head of a record, the arrays behind it.
void ZenWriteArrayHead(ZenOStream& out, const ZenVertexData& vertices);
void ZenWriteArrays(ZenOStream& out, const ZenVertexData& vertices);

class ZenVertexArrays {
public:
    ZenVertexArrays() = default;
    explicit ZenVertexArrays(const ZenVertexData& vertices);

    bool readHead(ZenIStream& in);
    bool read(ZenIStream& in, unsigned int array); // false when it is damaged, not when there is none

    unsigned int announced(unsigned int array) const { return m_counts[array]; }
    ZenShare* operator[](unsigned int array) const { return m_shares[array]; } // null when there is none
    bool isOneForEachPoint() const;                                            // each array

private:
    unsigned long m_rational = 0;
    unsigned int m_counts[kVertexArrayCount] = {};
    unsigned long m_readOnly[kVertexArrayCount] = {};
    ZenUse<ZenShare> m_shares[kVertexArrayCount];
};

// The numbers of one block of an index, with the brackets around them.
bool ZenReadIndexBlock(ZenIStream& in, unsigned int count, std::vector<unsigned int>& block);
