/*
 * Writes and reads, as text, the vertex arrays and index blocks that records of geometry have in
 * common. The head comes first: ZenWriteArrayHead() puts down the lengths in the order of
 * kVertexArrays, and readHead() keeps them for read(), which hands them to the static readers of
 * ZenVertexData. An array that the stream already knows is written as a reference to its number.
 * Failures go up as false or null, so that a caller can stop at the first one.
 */
#include "geometry3d/vertex_record.h"
#include "stream/arrays.h"

namespace {

constexpr unsigned int kIndicesPerLine = 8;

template<class Element>
void writeArray(ZenOStream& out, const char* name, const ZenShare* share, const Element* elements)
{
    // Points are either plain or rational, and null elements let the writer for the other type
    // pass without output.
    if (!elements || share->cardinal() == 0)
        return;
    // Both branches below use the number, so find() has to set it for a new share as well as for a
    // known one.
    unsigned int number;
    if (out.find(number, share)) {
        ZenLine(out) << name << "\t\t.USE " << number << '\n';
        return;
    }
    ZenLine(out) << name << ' ' << number << " [\n";
    ZenWriteElements(out, elements, share->cardinal());
}

// The template argument selects the array within ZenShare, so one body serves all types of
// elements. Null means that the item could not be read.
template<auto array>
ZenShare* readArray(ZenIStream& in, const char* name, unsigned int count, unsigned long readOnly, const char* origin)
{
    std::string word;
    return !ZenIsLacking(in) && _ZenReadItem_(in, name, word) ? ZenReadArray<array>(in, word, count, readOnly, origin)
                                                              : nullptr;
}

} // namespace

bool ZenReadBlockBegin(ZenIStream& in, const char* word, const char* origin)
{
    if (ZenIsLacking(in))
        return false;
    // The separator is taken from the stream before the word is compared, so a wrong word is not
    // left there for another attempt.
    const std::string found = ZenReadWord(in.in());
    const char separator = ZenReadSeparator(in.in());
    if (found != word)
        return ZenError("%s : Bad item  (%s %s)\n", origin, word, found.c_str());
    return separator == '{' || ZenError("%s : Bad begin separator.\n", origin);
}

bool ZenReadBlockEnd(ZenIStream& in, const char* origin)
{
    in.nextItem();
    return ZenReadEnd(in.in()) == '}' || ZenError("%s : Bad end separator.\n", origin);
}

void ZenVertexData::writePoints(ZenOStream& out) const
{
    writeArray(out, "point", vertexSharedPoints(), vertexPoints());
}

// Rational points have the same word as plain ones. Only the "rational" line in the head tells a
// reader which of the two follows.
void ZenVertexData::writePoints4d(ZenOStream& out) const
{
    writeArray(out, "point", vertexSharedPoints(), vertexPoints4d());
}

void ZenVertexData::writeColors(ZenOStream& out) const
{
    writeArray(out, "color", vertexSharedColors(), vertexColors());
}

void ZenVertexData::writeNormals(ZenOStream& out) const
{
    writeArray(out, "normal", vertexSharedNormals(), vertexNormals());
}

void ZenVertexData::writeTextures(ZenOStream& out) const
{
    writeArray(out, "texture", vertexSharedTextures(), vertexTextures());
}

void ZenVertexData::writeEdges(ZenOStream& out) const
{
    writeArray(out, "edge", vertexSharedEdges(), vertexEdges());
}

ZenShare* ZenVertexData::readPoints(ZenIStream& in, unsigned int count, unsigned long readOnly)
{
    return readArray<&ZenShare::points>(in, "point", count, readOnly, "ZenVertexData::readPoints");
}

ZenShare* ZenVertexData::readPoints4d(ZenIStream& in, unsigned int count, unsigned long readOnly)
{
    return readArray<&ZenShare::points4d>(in, "point", count, readOnly, "ZenVertexData::readPoints4d");
}

ZenShare* ZenVertexData::readColors(ZenIStream& in, unsigned int count, unsigned long readOnly)
{
    return readArray<&ZenShare::colors>(in, "color", count, readOnly, "ZenVertexData::readColors");
}

ZenShare* ZenVertexData::readNormals(ZenIStream& in, unsigned int count, unsigned long readOnly)
{
    return readArray<&ZenShare::normals>(in, "normal", count, readOnly, "ZenVertexData::readNormals");
}

ZenShare* ZenVertexData::readTextures(ZenIStream& in, unsigned int count, unsigned long readOnly)
{
    return readArray<&ZenShare::textures>(in, "texture", count, readOnly, "ZenVertexData::readTextures");
}

ZenShare* ZenVertexData::readEdges(ZenIStream& in, unsigned int count, unsigned long readOnly)
{
    return readArray<&ZenShare::edges>(in, "edge", count, readOnly, "ZenVertexData::readEdges");
}

void ZenVertexData::writeIndex(ZenOStream& out, const unsigned int* block, const char* name) const
{
    if (!block)
        return;
    if (std::string_view(name) != "pointIndex") // the caller wrote the first line of this block, with a number
        ZenLine(out) << name << "  [\n";
    ZenWriteNumbers(out, block, vertexCardinal(), kIndicesPerLine);
}

// The numbers are copied even when the block is damaged: `into` then has those that were read
// before the failure, and the rest of it is unchanged. It needs room for the whole block.
unsigned long ZenVertexData::readIndex(ZenIStream& in, unsigned int count, unsigned int* into) const
{
    std::vector<unsigned int> block;
    const bool isWhole = ZenReadIndexBlock(in, count, block);
    std::ranges::copy(block, into);
    return isWhole;
}

bool ZenReadIndexBlock(ZenIStream& in, unsigned int count, std::vector<unsigned int>& block)
{
    constexpr const char* origin = "ZenVertexData::readIndex";
    const char separator = ZenReadSeparator(in.in());
    if (separator == '[')
        return ZenReadElements(in.in(), count, block, origin, "Bad end separator (index).");
    // The first message names the place, the second the bracket that was expected and the
    // character that was found.
    ZenError("%s : Bad begin separator (index).\n", origin);
    return ZenError("                          --> %c %c \n", '[', separator);
}

void ZenWriteCardinal(ZenOStream& out, const char* name, unsigned int count, const ZenShare* share)
{
    ZenLine line(out);
    line << name << "Cardinal\t" << count;
    // A length of zero has no flag, so the share may be null then. With a greater count it must
    // exist.
    if (count > 0)
        line << (share->isReadOnly() ? "\treadOnly" : "\treadWrite");
    line << '\n';
}

bool ZenReadCardinal(ZenIStream& in, const char* name, unsigned int& count, unsigned long& readOnly)
{
    // Set before anything can fail, so an empty array counts as read-only too.
    readOnly = 1;
    if (!ZenReadField(in, (std::string(name) + "Cardinal").c_str(), "ZenIStream: Definition error.", count))
        return false;
    // No flag was written after a zero, and reading a word here would swallow the beginning of the
    // next item.
    if (count == 0)
        return true;
    const std::string flag = ZenReadWord(in.in());
    // A bad flag is reported but does not stop the reading: "readwrite", for example, gives a
    // message and then counts as read-only.
    if (flag != "readOnly" && flag != "readWrite")
        ZenError("ZenPolygon::ZenPolygon : Bad flag (%s or %s - %s)\n", "readOnly", "readWrite", flag.c_str());
    readOnly = flag != "readWrite";
    return true;
}

void ZenWriteArrayHead(ZenOStream& out, const ZenVertexData& vertices)
{
    ZenLine(out) << "rational\t" << (vertices.isRationalPoint() ? "yes\n" : "no\n");
    // Absent arrays are written as well, with length 0, because readHead() expects a line for
    // every entry of the table.
    for (const auto& array : kVertexArrays) {
        const ZenShare* const share = (vertices.*array.share)();
        ZenWriteCardinal(out, array.name, share ? share->cardinal() : 0, share);
    }
}

void ZenWriteArrays(ZenOStream& out, const ZenVertexData& vertices)
{
    vertices.writePoints4d(out); // points are of one type: either this call or the next writes nothing
    vertices.writePoints(out);
    vertices.writeColors(out);
    vertices.writeNormals(out);
    vertices.writeTextures(out);
    vertices.writeEdges(out);
}

// Takes over only the shares. The lengths from a head stay 0, so announced() gives 0 and read()
// has nothing to do.
ZenVertexArrays::ZenVertexArrays(const ZenVertexData& vertices)
{
    std::ranges::transform(kVertexArrays, m_shares, [&](const auto& array) { return (vertices.*array.share)(); });
}

// Must come before read(), which without these lengths takes every array for empty.
bool ZenVertexArrays::readHead(ZenIStream& in)
{
    if (!_ZenReadItemBoolean_(in, "rational", m_rational))
        return false;
    for (unsigned int i = 0; i < kVertexArrayCount; ++i)
        if (!ZenReadCardinal(in, kVertexArrays[i].name, m_counts[i], m_readOnly[i]))
            return false;
    return true;
}

bool ZenVertexArrays::read(ZenIStream& in, unsigned int array)
{
    using Reader = ZenShare* (*)(ZenIStream&, unsigned int, unsigned long);
    // In the order of kVertexArrays, since one number selects the name, the length and the reader.
    // An array added to that table needs its reader at the same place here.
    constexpr Reader readers[] = {ZenVertexData::readPoints, ZenVertexData::readColors, ZenVertexData::readNormals,
                                  ZenVertexData::readTextures, ZenVertexData::readEdges};
    if (m_counts[array] == 0)
        return true;
    // Only the points, array 0, have a rational form; the other arrays use the same reader in both
    // cases.
    const Reader read = array == 0 && m_rational ? ZenVertexData::readPoints4d : readers[array];
    m_shares[array] = read(in, m_counts[array], m_readOnly[array]);
    return m_shares[array];
}

// With 8 points, 8 or 10 colors are enough and 6 are not. Absent arrays do not matter, but without
// points the answer is false.
bool ZenVertexArrays::isOneForEachPoint() const
{
    const ZenShare* const points = m_shares[0];
    return points && std::ranges::all_of(m_shares, [points](const ZenShare* share) {
               return !share || share->cardinal() >= points->cardinal();
           });
}
