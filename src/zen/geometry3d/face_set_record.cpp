/*
 * Writes a face set as text and reads it back, in one of two forms. If the faces are indexed and
 * share their arrays, writeOptimizeIndex() writes the arrays once, then the index lists, colours
 * and normals; otherwise each face writes its own record. The word behind "optimized" tells the
 * constructor whether to call readIndexedFaces() or readWholeFaces(). The readers take the items
 * in the order of the writers, so a change to one side needs the same change on the other.
 */
#include "geometry3d/vertex_record.h"
#include "stream/arrays.h"

#include <zen/face_set.h>

#include <climits>

namespace {

using Faces = std::deque<std::unique_ptr<ZenFace>>;

constexpr const char* kOrigin = "ZenFaceSet::ZenFaceSet";
// ReadIndexSet() reads signed numbers, and converting -1 to unsigned gives this value.
constexpr unsigned int kEndOfFace = UINT_MAX; // -1 in the text

// Whether all faces are indexed and share their arrays: then the record holds the arrays once, and the index of each
// face.
bool useOneIndexedSetOfArrays(const Faces& faces)
{
    // An empty set is turned down first, as front() needs a face.
    return !faces.empty() && std::ranges::all_of(faces, [&first = *faces.front()](const auto& face) {
        return face->vertexIndex() && std::ranges::all_of(kVertexArrays, [&](const auto& array) {
                   return (*face.*array.share)() == (first.*array.share)();
               });
    });
}

void WriteIndexSet(const Faces& faces, ZenOStream& out, unsigned int* (ZenVertexData::*block)() const, const char* name)
{
    constexpr unsigned int perLine = 5;
    ZenLine(out) << name << "FIndex  [ \n";
    out.deeper();
    {
        ZenLine line(out);
        unsigned int written = 0;
        for (const auto& face : faces) {
            const unsigned int* const indices = (*face.*block)();
            for (unsigned int i = 0; i < face->vertexCardinal(); ++i, ++written) {
                // The count runs on across faces and leaves out the -1 marks. Faces 0 1 2 and 2 3
                // 0 give "0, 1, 2, -1, 2, 3," on the first line and "0, -1" on the second.
                if (written > 0 && written % perLine == 0)
                    line << '\n' << out.tabulation();
                line << indices[i] << ", ";
            }
            line << (face == faces.back() ? "-1\n" : "-1, ");
        }
    }
    out.shallower();
    ZenLine(out) << "]\n";
}

// The colours or the normals of the faces, with -1 for those that have none.
template<class Value>
void writeFaceValues(const Faces& faces, ZenOStream& out, const Value* (ZenFace::*value)() const, const char* tag)
{
    constexpr int room = 5;
    ZenLine(out) << tag << " [\n";
    out.deeper();
    {
        ZenLine line(out);
        int left = room;
        for (const auto& face : faces) {
            // A value costs 3 and a -1 costs 1, and the line breaks once the room is below 0:
            // after two values (5, 2, -1) or after six times -1.
            if (left < 0) {
                line << '\n' << out.tabulation();
                left = room;
            }
            if (const Value* const own = (*face.*value)()) {
                ZenPrintPlain(line, *own);
                left -= 3;
            } else {
                line << "-1";
                left -= 1;
            }
            line << (face == faces.back() ? "\n" : ", ");
        }
    }
    out.shallower();
    ZenLine(out) << "]\n";
}

bool ReadIndexSet(ZenIStream& in, unsigned long count, std::vector<unsigned int>& indices, const char* name)
{
    constexpr const char* origin = "## ZenIStream : ReadIndexSet";
    std::string word;
    if (!_ZenReadItem_(in, (std::string(name) + "FIndex").c_str(), word))
        return false;
    if (!word.starts_with('['))
        return ZenError("%s : Bad data begin separator.\n", origin);
    std::vector<int> numbers;
    if (!ZenReadElements(in.in(), count, numbers, origin))
        return false;
    indices.assign(numbers.begin(), numbers.end());
    return true;
}

template<class Value>
bool readFaceValues(ZenIStream& in, const Faces& faces, void (ZenFace::*value)(const Value*), const char* tag)
{
    std::string word;
    if (ZenIsLacking(in))
        return true;
    if (!_ZenReadItem_(in, tag, word))
        return false;
    if (!word.starts_with('['))
        return ZenError("%s : Bad data begin separator.\n", kOrigin);
    char separator = ',';
    for (const auto& face : faces) {
        float numbers[3] = {};
        ZenReadNumber(in.in(), numbers[0]);
        const char next = ZenSkipToItem(in.in());
        // A normal such as -1 0 0 also begins with -1. Only when a separator follows at once does
        // the number stand for no value; otherwise two more numbers are read.
        const bool isNone = numbers[0] == -1 && (next == ',' || next == ']');
        if (!isNone)
            ZenReadValues(in.in(), numbers[1], numbers[2]);
        separator = ZenReadSeparator(in.in());
        if (separator != ',' && separator != ']')
            break;
        const Value own(numbers[0], numbers[1], numbers[2]);
        (*face.*value)(isNone ? nullptr : &own);
    }
    return separator == ']' || ZenError("%s : Bad data end separator.\n", kOrigin);
}

// Each face has a record of its own, with its arrays or references to them.
bool readWholeFaces(ZenIStream& in, unsigned int count, ZenFaceSet& set)
{
    for (unsigned int i = 0; i < count; ++i) {
        in.nextItem();
        const std::string word = ZenReadWord(in.in());
        // The record of a face starts with the part of its base class, hence this key. The word is
        // already consumed, so the face is read from behind it.
        if (word != "polygon")
            return ZenError("ZenFaceSet : ZenIStream : Bad key (%s %s).\n", word.c_str(), "polygon");
        set.add(in.readBehindTag<ZenFace>());
    }
    return true;
}

// All faces use the same arrays.
bool readIndexedFaces(ZenIStream& in, unsigned int count, ZenFaceSet& set)
{
    unsigned int indexCount = 0;
    ZenVertexArrays arrays;
    if (!ZenReadField(in, "indexCardinal", "ZenIStream: Definition error.", indexCount) || !arrays.readHead(in))
        return false;
    unsigned long isIndexed[kVertexArrayCount] = {};
    for (unsigned int i = 0; i < kVertexArrayCount; ++i)
        if (!_ZenReadItemBoolean_(in, (std::string(kVertexArrays[i].name) + "Index").c_str(), isIndexed[i]))
            return false;
    if (arrays.announced(0) == 0)
        return ZenError("%s : Points array is not defined.\n", kOrigin);
    if (!isIndexed[0])
        return ZenError("%s : Index array is not defined.\n", kOrigin);
    for (unsigned int i = 0; i < kVertexArrayCount; ++i)
        if (!arrays.read(in, i))
            return false;

    std::vector<unsigned int> indices[kVertexArrayCount];
    // Each face adds one -1 to its indices: two triangles have an indexCardinal of 6 but 8 numbers
    // in the list. The sum is formed in 64 bits, since two large counts from the text could
    // overflow 32.
    for (unsigned int i = 0; i < kVertexArrayCount; ++i)
        if (isIndexed[i] && !ReadIndexSet(in, std::uint64_t(indexCount) + count, indices[i], kVertexArrays[i].name))
            return false;
    const std::vector<unsigned int>& points = indices[0];
    // The lists must have their -1 at the same places, because one offset serves them all below. A
    // list that was not announced is empty and passes.
    const auto hasSameFaces = [&points](const std::vector<unsigned int>& others) {
        return others.empty() || std::ranges::equal(points, others, [](unsigned int a, unsigned int b) {
                   return (a == kEndOfFace) == (b == kEndOfFace);
               });
    };
    // The list must end with -1, or the search below would stop at points.end() and end + 1 would
    // go past it. The number of marks has to match faceCardinal.
    if (points.empty() || points.back() != kEndOfFace || std::ranges::count(points, kEndOfFace) != count ||
        !std::ranges::all_of(indices, hasSameFaces))
        return ZenError("%s: Index size not equal.\n", kOrigin);

    // The faces are gathered here first, so that an error in one of them leaves the set without
    // any.
    std::vector<std::unique_ptr<ZenFace>> faces;
    for (auto first = points.begin(); first != points.end();) {
        const auto end = std::find(first, points.end(), kEndOfFace);
        const auto block = [&](unsigned int i) {
            // In the list 0 1 2 -1 2 3 0 -1 the second face has first at offset 4 and end at 7.
            // That makes 3 indices, and each block starts 4 elements into its own list.
            return indices[i].empty() ? nullptr : indices[i].data() + (first - points.begin());
        };
        ZenFace& face = *faces.emplace_back(std::make_unique<ZenFace>());
        face.setIndexed(arrays[0], arrays[1], arrays[2], arrays[3], arrays[4]);
        if (!face.setIndex(1, static_cast<unsigned int>(end - first), block(0), block(1), block(2), block(4), block(3)))
            return false;
        first = end + 1;
    }
    for (auto& face : faces)
        set.add(face.release());
    // Values are matched to faces by position, so the faces have to be in the set, in the order of
    // the index lists, before this.
    return readFaceValues<ZenRGB>(in, set.faces(), &ZenFace::color, "faceColor") &&
           readFaceValues<Zen3dVector>(in, set.faces(), &ZenFace::normal, "faceNormal");
}

} // namespace

void ZenFaceSet::writeData(ZenOStream& out, unsigned long optimized) const
{
    ZenLine(out) << "faceCardinal\t" << m_faces.size() << '\n';
    ZenLine(out) << "optimized\t" << (optimized ? "yes\n" : "no\n");
    if (!optimized)
        return;
    // Counts the indices without the -1 marks; readIndexedFaces() adds those itself.
    std::size_t indices = 0;
    for (const auto& face : m_faces)
        indices += face->vertexCardinal();
    ZenLine(out) << "indexCardinal\t" << indices << '\n';
}

unsigned long ZenFaceSet::writeOptimizeIndex(ZenOStream& out) const
{
    // Nothing may be written before this test, as write() falls back to the other form after a 0.
    if (!useOneIndexedSetOfArrays(m_faces))
        return 0;
    const ZenFace& first = *m_faces.front();
    writeData(out, 1);
    ZenWriteArrayHead(out, first);
    for (const auto& array : kVertexArrays)
        ZenLine(out) << array.name << "Index\t" << ((first.*array.block)() ? "yes\n" : "no\n");
    ZenWriteArrays(out, first);
    for (const auto& array : kVertexArrays)
        if ((first.*array.block)())
            WriteIndexSet(m_faces, out, array.block, array.name);
    writeFaceValues<ZenRGB>(m_faces, out, &ZenFace::color, "faceColor");
    writeFaceValues<Zen3dVector>(m_faces, out, &ZenFace::normal, "faceNormal");
    return 1;
}

void ZenFaceSet::write(ZenOStream& out) const
{
    ZenLine(out) << "faceSet {\n";
    out.deeper();
    if (!writeOptimizeIndex(out)) {
        writeData(out, 0);
        for (const auto& face : m_faces)
            face->write(out);
    }
    out.shallower();
    ZenLine(out) << "}\n";
}

ZenFaceSet::ZenFaceSet(ZenIStream& in)
{
    unsigned int count = 0;
    unsigned long optimized = 0;
    // Without these items neither the form nor the number of faces is known, so the set stays
    // empty.
    if (!ZenReadBlockBegin(in, "faceSet", kOrigin) ||
        !ZenReadField(in, "faceCardinal", "ZenIStream: Definition error.", count) ||
        !_ZenReadItemBoolean_(in, "optimized", optimized))
        return;
    if (optimized ? readIndexedFaces(in, count, *this) : readWholeFaces(in, count, *this))
        ZenReadBlockEnd(in, kOrigin);
    else
        ZenSkipEnd(in);
}
