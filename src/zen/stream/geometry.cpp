// Polygons and shapes: their numbers in a file, and the items that hold one of them.

#include "stream/items.h"
#include "stream/line.h"
#include "stream/numbers.h"

#include <zen/face_set.h>
#include <zen/report.h>
#include <zen/shapes.h>
#include <zen/swept_surfaces.h>

namespace {

// Gives the readers of all classes one signature, so that the table below can hold them as plain
// function pointers.
template<class Series>
ZenSeries* readSeries(ZenIStream& in)
{
    return in.readBehindTag<Series>();
}

// The record of a shape is a block that begins with the name of its class.
constexpr struct {
    const char* className;
    ZenSeries* (*read)(ZenIStream&);
} kShapes[] = {
    {"Shape", readSeries<ZenShape>},         {"Sphere", readSeries<ZenSphere>},
    {"Torus", readSeries<ZenTorus>},         {"Cylinder", readSeries<ZenCylinder>},
    {"Cone", readSeries<ZenCone>},           {"Cube", readSeries<ZenCube>},
    {"Extrusion", readSeries<ZenExtrusion>}, {"Revolution", readSeries<ZenRevolution>},
};

// Gives the end of the table when no shape has this name, and callers must test for that before
// they use the result. The comparison with a string view goes by characters, not by addresses.
const auto* findShape(std::string_view className)
{
    return std::ranges::find(kShapes, className, [](const auto& shape) { return shape.className; });
}

// With a wrong tag, `polygon` keeps the value it had before the call.
template<class Polygon>
void readPolygon(ZenIStream& in, Polygon*& polygon)
{
    if (ZenReadTag(in, "polygon", "ZenIStream : Polygon expected."))
        polygon = in.readBehindTag<Polygon>();
}

} // namespace

unsigned long ZenOStream::similarVertex(unsigned int& number, const ZenPolygon* polygon)
{
    // Polygons count as similar when they share the very same arrays, not when their numbers are
    // equal. The serial 0 stands for an array the polygon does not have.
    const auto serial = [](const ZenShare* share) { return share ? share->serial() : 0; };
    const ZenOStreamNumbers::Arrays arrays = {
        serial(polygon->vertexSharedPoints()), serial(polygon->vertexSharedColors()),
        serial(polygon->vertexSharedNormals()), serial(polygon->vertexSharedTextures()),
        serial(polygon->vertexSharedEdges())};
    return m_numbers->find(m_numbers->polygons, arrays, number);
}

unsigned long ZenOStream::similarIndex(unsigned int& number, const ZenVertexData* vertex)
{
    // A vertex without an index gets the number 0 and the answer 0, and no search takes place.
    number = 0;
    return vertex->vertexIndex() ? find(number, vertex->vertexSharedIndex()) : 0;
}

// This method has two uses. Without a polygon it looks the number up. With one it stores a copy
// under that number and returns null, whether or not the number was new. The copies belong to the
// stream, and clean() destroys them, so a result must not be kept beyond that.
const ZenPolygon* ZenIStream::findPolygon(unsigned int number, const ZenPolygon* polygon)
{
    auto& polygons = m_numbers->polygons;
    const auto found = polygons.find(number);
    if (!polygon)
        return found == polygons.end() ? nullptr : found->second.get();
    if (found == polygons.end()) // if a number comes twice, the first polygon counts
        polygons.emplace(number, std::make_unique<ZenPolygon>(*polygon));
    return nullptr;
}

ZenOStream& ZenOStream::operator<<(const ZenPolygon& polygon)
{
    // Only classes in the table get a block with their name, since only those can be found by it
    // on reading. Others write their fields alone.
    if (findShape(polygon.className()) == std::end(kShapes)) {
        polygon.write(*this);
        return *this;
    }
    ZenLine(*this) << polygon.className() << " {\n";
    deeper();
    polygon.write(*this);
    shallower();
    ZenLine(*this) << "}\n";
    return *this;
}

ZenOStream& ZenOStream::operator<<(const ZenFaceSet& faces)
{
    faces.write(*this);
    return *this;
}

ZenIStream& ZenIStream::operator>>(ZenPolygon*& polygon)
{
    readPolygon(*this, polygon);
    return *this;
}

ZenIStream& ZenIStream::operator>>(ZenFace*& face)
{
    readPolygon(*this, face);
    return *this;
}

ZenIStream& ZenIStream::operator>>(ZenSeries*& series)
{
    if (ZenIsLacking(*this)) {
        // Where the item is lacking, the caller still gets a new series and not null.
        series = new ZenSeries(Faces, 4, 0);
        return *this;
    }
    // The word is used up even when it names no shape, so either reader starts behind it.
    const auto* const shape = findShape(ZenReadWord(m_in));
    series = shape == std::end(kShapes) ? readBehindTag<ZenSeries>() : shape->read(*this);
    return *this;
}

ZenIStream& ZenIStream::operator>>(ZenTriangleStripSet*& strips)
{
    strips = new ZenTriangleStripSet(*this);
    return *this;
}

ZenIStream& ZenIStream::operator>>(ZenFaceSet*& faces)
{
    faces = new ZenFaceSet(*this);
    return *this;
}
