/*
 * Writes polygons as text records and reads them back. Vertex arrays and indices that were written
 * before are not repeated: the record has .USE and their number instead, and the reader looks them
 * up in the stream. Arrays and index are numbered separately, so one may be referred to while the
 * other is written in full. The reader expects the fields in the order in which the writer puts
 * them, so both must change together.
 */
#include "geometry3d/vertex_kind.h"
#include "geometry3d/vertex_record.h"
#include "stream/line.h"

#include <zen/report.h>

// Serves for indexed data, too: writeIndexed() calls it for the common part and then adds the
// index. A reference ends the record's common part before the arrays, but the index size is still
// written, because it may differ from that of the polygon referred to.
void ZenVertexData::writeNonIndexed(ZenOStream& out, unsigned long reference) const
{
    if (!checkValidity()) {
        ZenError("ZenVertexData::writeNonIndexed : Invalid vertex data.\n");
        return;
    }
    ZenLine(out) << "indexed\t\t" << (isIndexed() ? "yes\n" : "no\n");
    if (isIndexed())
        ZenWriteCardinal(out, "index", vertexCardinal(), vertexSharedIndex());
    if (reference)
        return;
    ZenWriteArrayHead(out, *this);
    ZenWriteArrays(out, *this);
}

void ZenVertexData::writeIndexed(ZenOStream& out, unsigned long reference) const
{
    if (!checkValidity()) {
        ZenError("ZenVertexData::writeIndexed : Invalid vertex data.\n");
        return;
    }
    if (!isIndexed()) {
        ZenError("ZenVertexData::writeIndexed : Non indexed vertex data.\n");
        return;
    }
    writeNonIndexed(out, reference);
    if (vertexCardinal() == 0) // readers expect no index then
        return;
    unsigned int number;
    // Asked even if the arrays were new, as the same index may go with different arrays.
    if (out.similarIndex(number, this)) {
        ZenLine(out) << "pointIndex\t.USE " << number << '\n';
        return;
    }
    ZenLine(out) << "pointIndex " << number << " [\n";
    for (const auto& array : kVertexArrays)
        writeIndex(out, (this->*array.block)(), (std::string(array.name) + "Index").c_str());
}

void ZenPolygon::write(ZenOStream& out) const
{
    // Only valid data get a number: later polygons refer to the number to use the same arrays.
    unsigned int number = 0;
    const unsigned long reference = checkValidity() ? out.similarVertex(number, this) : 0;
    ZenLine(out) << (reference ? "polygon\t\t.USE " : "polygon\t") << number << " {\n";
    out.deeper();
    if (isIndexed())
        writeIndexed(out, reference);
    else
        writeNonIndexed(out, reference);
    out.shallower();
    ZenLine(out) << "}\n";
}

ZenPolygon::ZenPolygon(ZenIStream& in)
{
    // A failure can come after the vertex data were created, for example in the index. Dropping
    // them leaves a polygon without vertices instead of a half-read one.
    if (!read(in))
        m_kind.reset();
    ZenPolygon::computeBBox();
}

unsigned long ZenPolygon::read(ZenIStream& in)
{
    if (in.readsOwnTag()) {
        if (ZenIsLacking(in))
            return 0;
        const std::string word = ZenReadWord(in.in());
        if (word != "polygon")
            return ZenError("ZenPolygon : ZenIStream : Bad key (%s %s).\n", word.c_str(), "polygon");
    }
    unsigned int number = 0;
    const std::string word = ZenReadWord(in.in());
    const bool isReference = word == ".USE";
    // After .USE the number is a word of its own; otherwise the word just read is the number. If
    // it doesn't begin with a digit, from_chars() leaves the number at 0.
    if (isReference)
        ZenReadNumber(in.in(), number);
    else
        std::from_chars(word.data(), word.data() + word.size(), number);
    if (ZenReadSeparator(in.in()) != '{')
        return ZenError("ZenPolygon::ZenPolygon : Bad begin separator.\n");
    if (ZenIsLacking(in)) { // a polygon without vertices has an empty record
        ZenSkipEnd(in);
        return 0;
    }

    unsigned long indexed = 0, readOnly = 1;
    unsigned int count = 0;
    if (!_ZenReadItemBoolean_(in, "indexed", indexed) || (indexed && !ZenReadCardinal(in, "index", count, readOnly)))
        return 0;

    ZenVertexArrays arrays;
    if (isReference) {
        // Null only asks for the polygon of this number. The call near the end of read() passes
        // this polygon, so that later records can refer to it.
        const ZenPolygon* const known = in.findPolygon(number, nullptr);
        if (!known)
            return ZenError("ZenPolygon::ZenPolygon : Internal error.\n");
        arrays = ZenVertexArrays(*known);
    } else {
        if (!arrays.readHead(in))
            return 0;
        if (arrays.announced(0) == 0) {
            ZenSkipEnd(in);
            return ZenError("ZenPolygon::ZenPolygon : Can't find points array.\n");
        }
        for (unsigned int i = 0; i < kVertexArrayCount; ++i)
            arrays.read(in, i);
    }
    if (indexed) {
        if (!arrays[0]) {
            ZenSkipEnd(in);
            return ZenError("ZenPolygon::ZenPolygon : Can't find points array.\n");
        }
        // Must come before the index is read: readIndexShare() looks at which arrays the polygon
        // has to know which blocks follow.
        createIndexedVertex(arrays[0], arrays[1], arrays[2], arrays[3], arrays[4]);
        // A size of 0 means that the writer left out the index, so none may be looked for.
        if (count > 0 && !readIndexShare(in, count, readOnly)) {
            ZenSkipEnd(in);
            return 0;
        }
    }
    if (!ZenReadBlockEnd(in, "ZenPolygon::ZenPolygon"))
        return 0;
    // Without an index, vertex n uses element n of each array, so the arrays must match the points
    // in number. If they don't, no vertex data are created and the last line reports the error.
    if (!indexed && arrays.isOneForEachPoint())
        createNonIndexedVertex(arrays[0], arrays[1], arrays[2], arrays[3], arrays[4]);
    in.findPolygon(number, this);
    return m_kind || ZenError("ZenVertexData: Read : Bad file definition.\n");
}

unsigned long ZenPolygon::readIndexShare(ZenIStream& in, unsigned int count, unsigned long readOnly)
{
    std::string word;
    if (!_ZenReadItem_(in, "pointIndex", word))
        return 0;
    unsigned int number = 0;
    if (word == ".USE") {
        ZenReadNumber(in.in(), number);
        ZenShare* const index = in.findShared(number, nullptr);
        // The index was read for another polygon, so its size is compared with the one announced
        // here, and checkIndex() tests it against these arrays.
        if (index && index->index())
            m_kind->setIndex(index);
        if (vertexCardinal() != count)
            return ZenError("ZenPolygon::ZenPolygon : Internal error (idx).\n");
        return m_kind->checkIndex();
    }
    std::from_chars(word.data(), word.data() + word.size(), number);

    std::vector<unsigned int> blocks[kVertexArrayCount];
    for (unsigned int i = 0; i < kVertexArrayCount; ++i) {
        const auto& array = kVertexArrays[i];
        // An array that the polygon lacks has no block in the record, and its vector stays empty.
        if (!(this->*array.share)())
            continue;
        // The name of the first block was already read above, together with the number.
        if ((i > 0 && !_ZenReadItem_(in, (std::string(array.name) + "Index").c_str())) ||
            !ZenReadIndexBlock(in, count, blocks[i]))
            return 0;
    }
    const auto& [points, colors, normals, textures, edges] = blocks;
    // The blocks are read with textures before edges, but setIndex() takes edges first, hence the
    // changed order.
    if (!m_kind->setIndex(readOnly, count,
                          {points.data(), colors.data(), normals.data(), edges.data(), textures.data()}))
        return 0;
    // Enters the new index under its number, for later records with .USE.
    in.findShared(number, vertexSharedIndex());
    return 1;
}
