/*
 * Writes and reads what a series adds to the polygon record: a block with type, sizes and normals
 * of the faces, and for strip sets another block with the lengths of the strips. Writers and
 * constructors both let the base class go first, which keeps the blocks in the same order. Sizes
 * from a record are compared with the vertices before faces are counted with them. The normals are
 * checked last, since the number of faces depends on everything else.
 */
#include "geometry3d/face_walk.h"
#include "geometry3d/vertex_record.h"
#include "stream/arrays.h"

#include <zen/report.h>

#include <numeric>

namespace {

constexpr const char* kSeries = "ZenSeries::ZenSeries";
constexpr const char* kStripSet = "ZenTriangleStripSet::ZenTriangleStripSet";

// Reads the list up to its closing bracket.
bool readFaceNormals(ZenIStream& in, ZenSeries& series)
{
    // The lengths of strips may follow later in the record. Until then the number of faces is not known, but there are
    // always fewer faces than vertices.
    const unsigned int most = series.seriesType() == RowsTriStrip ? series.vertexCardinal() : series.faceCardinal();
    std::vector<Zen3dVector> normals;
    char separator = ',';
    // Stops at the highest possible number even if a comma promises more: with room for 2, the
    // list [a, b, c] ends after the second comma and is reported below. The vector grows with what
    // is really read, not with the number announced.
    while (separator == ',' && normals.size() < most) {
        in.in() >> normals.emplace_back();
        separator = ZenReadSeparator(in.in());
        if (separator != ',' && separator != ']')
            return ZenError("%s : Bad data end separator (1).\n", kSeries);
    }
    series.normals(ZenNewShare(normals, 1));
    return separator == ']' || ZenError("%s : Bad data end separator (2).\n", kSeries);
}

// The type of the start value makes the sum 64 bits wide. In 32 bits, the lengths 4294967295 and 2
// would add up to 1 and pass. Lengths that leave some vertices unused are accepted.
bool mayDivide(unsigned int vertices, const ZenShare& lengths)
{
    const unsigned int* const first = lengths.index();
    return first && std::accumulate(first, first + lengths.cardinal(), std::uint64_t(0)) <= vertices;
}

} // namespace

void ZenSeries::write(ZenOStream& out) const
{
    ZenPolygon::write(out);
    out.writeComments("... ZenSeries description", 1);
    ZenLine(out) << "series {\n";
    out.deeper();
    out.writeComments("... (0 : QuadMesh, 1 : TriStrip, 2 : RowsTriStrip, ", 1);
    out.writeComments("     3 : TriFan, 4 : Faces)", 1);
    // The number of the type is part of the file format, so the order of the enumeration must not
    // change.
    ZenLine(out) << "ulData\t\t" << static_cast<unsigned int>(m_type) << '\n';
    ZenLine(out) << "seriesData1\t" << m_data1 << '\n';
    ZenLine(out) << "seriesData2\t" << m_data2 << '\n';

    const unsigned int faces = faceCardinal();
    // Normals are written only if there is one for each face. Otherwise the record says None,
    // because checkNormals() would reject a shorter list on reading.
    const Zen3dVector* const normals = m_normals && m_normals->cardinal() >= faces ? m_normals->normals() : nullptr;
    if (normals && faces > 0) {
        ZenLine(out) << "faceNormal [\n";
        ZenWriteElements(out, normals, faces);
    } else {
        ZenLine(out) << "faceNormal\tNone\n";
    }
    out.shallower();
    ZenLine(out) << "}\n";
}

// Only meshes and RowsTriStrip can fail the test: the other types have no rows, and their faces
// are counted from the vertices that exist.
ZenSeries::ZenSeries(ZenIStream& in) : ZenSeries(in, Unchecked())
{
    // Going through the billions of strips or faces that a damaged file may announce would take minutes.
    if (m_type == QuadMesh ? !ZenHasAllVertices(*this) : rows() > vertexCardinal()) {
        ZenError("ZenVertexData: Read : Bad file definition.\n");
        m_type = Faces; // with no vertices for each face, which means no faces
        m_data1 = m_data2 = 0;
    }
    checkNormals();
}

// Starts as separate faces without corners, which means no faces, so that a record that ends
// before a valid type leaves an empty series. Leaves the checks to the calling constructor,
// because a strip set doesn't know its strips yet.
ZenSeries::ZenSeries(ZenIStream& in, Unchecked) : ZenPolygon(in), m_type(Faces), m_data1(0), m_data2(0)
{
    if (!ZenReadBlockBegin(in, "series", kSeries))
        return;
    unsigned long type = Faces;
    in >> type;
    // Must come before the cast, and relies on Faces having the highest number of all types.
    if (type > Faces) {
        ZenError("%s : Bad item  (%s %lu)\n", kSeries, "ulData", type);
        return;
    }
    m_type = static_cast<ZenSeriesType>(type);
    unsigned int data1 = 0, data2 = 0;
    constexpr const char* message = "ZenIStream: Definition error.";
    if (!ZenReadField(in, "seriesData1", message, data1) || !ZenReadField(in, "seriesData2", message, data2))
        return;
    // Strips and fans consist of triangles, so a different number in the record is ignored for
    // them.
    m_data1 = m_type == QuadMesh || m_type == Faces ? data1 : 3;
    m_data2 = data2;

    std::string word;
    if (!_ZenReadItem_(in, "faceNormal", word))
        return;
    if (!word.empty() && !word.starts_with('[')) {
        ZenError("%s : Bad data separator (normals).\n", kSeries);
        return;
    }
    // An empty word means that no list follows. After a bad list the rest of the block is skipped,
    // which keeps its remains from being taken for the next record.
    if (word.empty() || readFaceNormals(in, *this))
        ZenReadBlockEnd(in, kSeries);
    else
        ZenSkipEnd(in);
}

// Drops the whole list if it is too short, so that normals, where present, can be looked up with
// any valid face number. Surplus normals do no harm and stay.
void ZenSeries::checkNormals()
{
    if (!m_normals || m_normals->cardinal() >= faceCardinal())
        return;
    ZenError("%s : Bad data end separator (1).\n", kSeries);
    m_normals = nullptr;
}

void ZenTriangleStripSet::write(ZenOStream& out) const
{
    ZenSeries::write(out);
    out.writeComments("... ZenTriangleStripSet description", 1);
    ZenLine(out) << "triangleStripSet {\n";
    out.deeper();
    if (m_lengths)
        out << m_lengths;
    out.shallower();
    ZenLine(out) << "}\n";
}

ZenTriangleStripSet::ZenTriangleStripSet(ZenIStream& in) : ZenSeries(in, Unchecked())
{
    // Overrides whatever type the series block had, as the strip lengths make sense for this one
    // only.
    m_type = RowsTriStrip;
    m_data1 = 3;
    if (ZenReadBlockBegin(in, "triangleStripSet", kStripSet)) {
        ZenShare* lengths = nullptr;
        // The writer leaves the block empty when there are no lengths, so the closing brace may
        // come at once.
        if (ZenSkipToItem(in.in()) != '}')
            in >> lengths;
        if (lengths && !mayDivide(vertexCardinal(), *lengths)) {
            ZenError("ZenTriangleStripSet::vertexInTriangleStrip: Bad definition of ZenTriangleStripSet.\n");
            lengths = nullptr;
        }
        m_lengths = lengths;
        ZenReadBlockEnd(in, kStripSet);
    }
    // The list decides about the number of strips, not the field in the series block. Without a
    // valid list there are no strips and therefore no faces.
    m_data2 = m_lengths ? m_lengths->cardinal() : 0;
    checkNormals();
}
