/*
 * Shows a series of faces, a set of triangle strips or a face set as an actor. The first two share
 * a base that owns the series, keeps optional colours and materials for its faces, and holds the
 * common code for drawing, picking, copying, writing and reading. Materials are counted against
 * the series at the moment materials() runs, so a new series must be in place before its materials
 * are set. The face set actor stands apart: it owns its faces and hands drawing, picking and
 * measuring on to them.
 */
#include "foundation/middle3d.h"
#include "geometry3d/face_walk.h"
#include "scene3d/nearest_hit.h"
#include "scene3d/seen.h"

#include <zen/report.h>
#include <zen/scene.h>
#include <zen/shape3d.h>
#include <zen/stream.h>
#include <zen/table.h>

#include <algorithm>

static const zeninitZen3dShape shapeRegistration("Zen3dShape", "Zen3dActor");
static const zeninitZen3dTriangleStripSet stripsRegistration("Zen3dTriangleStripSet", "Zen3dActor");
static const zeninitZen3dActorFaceSet facesRegistration("Zen3dActorFaceSet", "Zen3dActor");

// A series with colours and materials for its faces.

Zen3dSeriesActor::Zen3dSeriesActor(ZenDirector* director, ZenSeries* series, ZenMakeUp* makeUp) :
    Zen3dActor(director, makeUp), m_series(series)
{
}

// The series is duplicated, while the colours stay the same share as in the other actor. Materials
// are set last through materials(), so the copy owns an array of its own.
Zen3dSeriesActor::Zen3dSeriesActor(const Zen3dSeriesActor& other) :
    Zen3dActor(other), m_series(other.m_series ? other.m_series->copy() : nullptr), m_colors(other.m_colors)
{
    if (!other.m_materials)
        return;
    // The copy of a sphere may have another number of faces: new spheres follow ZenSphereUseTriangleStrips().
    const std::size_t count = m_series->faceCardinal();
    auto* const materials = new ZenColor*[count]();
    // With 100 old and 120 new faces, 100 entries are copied and the last 20 stay null; with 80
    // new faces, only the first 80 are taken. write() puts the preceding colour in place of a null
    // entry.
    std::copy_n(other.m_materials.get(), std::min(count, other.m_materialUses.size()), materials);
    Zen3dSeriesActor::materials(materials);
}

// Subclass destructors call leaveContainer() as well. Virtual calls made there still reach the
// overrides of the subclass, and its members still exist; neither holds any more once this
// destructor runs.
Zen3dSeriesActor::~Zen3dSeriesActor()
{
    leaveContainer();
}

const char* Zen3dSeriesActor::kind() const
{
    return isSubtypeOf(Zen3dTriangleStripSet::_classInfo) ? "Zen3dTriangleStripSet" : "Zen3dShape";
}

void Zen3dSeriesActor::dropMaterials()
{
    m_materials.reset();
    m_materialUses.clear();
}

void Zen3dSeriesActor::colors(ZenShare* colors)
{
    m_colors = colors;
    dropPictures();
}

// Takes ownership of the array, which must come from new[] and have an entry for each face of the
// current series, because that many are read. Null removes the materials. Entries may be null.
void Zen3dSeriesActor::materials(ZenColor** materials)
{
    if (!m_series) {
        ZenError("%s::materials : 'Series' not initialized.\n", kind());
        return;
    }
    const unsigned int count = materials ? m_series->faceCardinal() : 0;
    m_materialUses = std::vector<ZenUse<ZenColor>>(materials, materials + count);
    // Passing the array that is already held refreshes the uses after its entries have changed.
    // Resetting to the same pointer would delete the array and leave it dangling.
    if (materials != m_materials.get())
        m_materials.reset(materials);
    dropPictures();
}

// Changes the series, colours and materials in one drawing step. The series is set before
// materials() is called, since that method takes its count from m_series.
void Zen3dSeriesActor::replace(ZenSeries* series, ZenShare* colors, ZenColor** materials)
{
    beginDrawing(1);
    // A unique pointer reset to the object it already owns would delete it, so a caller may pass
    // the current series again.
    if (series != m_series.get())
        m_series.reset(series);
    m_colors = colors;
    // The old materials were counted for the old series, so they are dropped unless the call
    // brings new ones.
    if (!series || !materials)
        dropMaterials();
    if (materials)
        Zen3dSeriesActor::materials(materials);
    takeAPicture();
    flushDrawing(1);
}

Zen3dVolume Zen3dSeriesActor::bbox3d(unsigned long inWorld) const
{
    return m_series ? Zen3dActor::inWorld(m_series->bbox3d(), inWorld) : Zen3dVolume();
}

void Zen3dSeriesActor::drawAll(const ZenScene* scene, const ZenMakeUp* makeUp,
                               std::initializer_list<const ZenSeries*> parts) const
{
    if (!m_series)
        return;
    for (const ZenSeries* const part : parts) {
        if (!part)
            continue;
        const unsigned int faces = part->faceCardinal(); // an end of a solid may have more faces than its sides
        // Materials exclude colours, even where they are too few for this part. With 20 materials,
        // a part of 20 faces gets them, while a part of 24 faces gets neither materials nor
        // colours and is drawn with the make-up alone.
        const bool hasColors = !m_materials && m_colors && m_colors->cardinal() >= faces;
        scene->series(makeUp, part, hasColors ? m_colors->colors() : nullptr,
                      m_materialUses.size() >= faces ? m_materials.get() : nullptr);
    }
}

unsigned long Zen3dSeriesActor::contains3d(const Zen2dPoint& point, const ZenScene* scene) const
{
    return containsAny(point, scene, {m_series.get()});
}

// The general test of ZenActor comes first and spares the parts when it fails. After that the loop
// does not stop at the first hit, because a later part may lie nearer to the viewer.
unsigned long Zen3dSeriesActor::containsAny(const Zen2dPoint& point, const ZenScene* scene,
                                            std::initializer_list<const ZenSeries*> parts) const
{
    if (!m_series || !ZenActor::contains3d(point, scene))
        return 0;
    ZenNearestHit nearest(scene);
    for (const ZenSeries* const part : parts)
        if (part && part->pick(point, scene, this))
            nearest.take(this);
    return nearest ? 1 : 0;
}

void Zen3dSeriesActor::write(ZenOStream& out) const
{
    Zen3dActor::write(out);
    out.writeComments((std::string(kind()) + " class ...").c_str(), 1);
    // An actor without a series writes an empty one of the matching type, because the reading
    // constructors expect a series ahead of the two flags.
    const ZenSeries noFaces(Faces, 4, 0);
    const ZenTriangleStripSet noStrips(nullptr);
    const ZenSeries& none = isSubtypeOf(Zen3dTriangleStripSet::_classInfo) ? noStrips : noFaces;
    out << (m_series ? *m_series : none);
    out << static_cast<unsigned long>(m_colors != nullptr) << static_cast<unsigned long>(m_materials != nullptr);
    if (m_colors)
        out << m_colors;
    // A null material is written as the last colour before it, starting from the foreground of the
    // make-up. Thus null, red, null, blue becomes foreground, red, red, blue, and the file has an
    // entry for each face.
    const ZenColor* color = makeUp()->foreground();
    for (std::size_t i = 0; i < m_materialUses.size(); ++i) {
        if (m_materials[i])
            color = m_materials[i];
        out << color;
    }
}

// Called by the reading constructors once they have read the series, which this actor then owns.
// The order of flags, colours and materials must match write().
void Zen3dSeriesActor::readFaces(ZenIStream& in, ZenSeries* series)
{
    m_series.reset(series);
    unsigned long hasColors = 0, hasMaterials = 0;
    in >> hasColors >> hasMaterials;
    if (hasColors) {
        in >> m_colors;
        // Too few colours are discarded as a whole; the rest of the actor is still read.
        if (m_colors && m_series && m_colors->cardinal() < m_series->faceCardinal()) {
            ZenError("ZenVertexData: Read : Bad file definition.\n");
            m_colors = nullptr;
        }
    }
    if (!hasMaterials || !m_series)
        return;
    const unsigned int count = m_series->faceCardinal();
    auto* const materials = new ZenColor*[count]();
    for (unsigned int i = 0; i < count; ++i)
        in >> materials[i];
    Zen3dSeriesActor::materials(materials);
}

// Shapes.

Zen3dShape::Zen3dShape(ZenDirector* director, ZenSeries* series, ZenMakeUp* makeUp) :
    ZenActorClass(director, series, makeUp)
{
}

Zen3dShape::Zen3dShape(const Zen3dShape& other) = default;

Zen3dShape::Zen3dShape(ZenIStream& in) : ZenActorClass(in)
{
    ZenSeries* series = nullptr;
    in >> series;
    readFaces(in, series);
}

Zen3dShape::~Zen3dShape()
{
    leaveContainer();
}

void Zen3dShape::series(ZenSeries* series, ZenShare* colors, ZenColor** materials)
{
    replace(series, colors, materials);
}

namespace {

bool showsNormals(const ZenActor* actor)
{
    // The key is looked up on the first call only and kept for later ones.
    static const ZenKey* const wanted = ZenGetKey("_ZenShowFaceNormal_", 1);
    return actor->hasUserProperty(wanted);
}

// Calls tell() for each face, with its corners and the ends of a line from its middle that shows its normal.
template<class Tell>
void forEachNormal(const ZenSeries& series, Tell tell)
{
    constexpr float lengths = 2; // the line is so many times as long as the face
    const ZenShare* const share = series.normals();
    // The normals count only if there is at least one for each face, since they are indexed by
    // face number below.
    const Zen3dVector* const normals = share && share->cardinal() >= series.faceCardinal() ? share->normals() : nullptr;
    if (!series.vertexPoints() || !normals || (!series.isQuadrilateral() && !series.isTriangle()))
        return;
    const unsigned int corners = series.vertexPerFace();
    unsigned int number = 0;
    // The number advances in the loop header, so a face skipped by continue still uses up its
    // normal and the following faces keep theirs.
    for (ZenFaceWalk face(series); face; face.next(), ++number) {
        Zen3dPoint points[4];
        bool isWhole = true;
        for (unsigned int i = 0; i < corners; ++i) {
            const long vertex = face.vertex(i);
            isWhole = vertex >= 0 && series.point(static_cast<unsigned int>(vertex), points[i]) && isWhole;
        }
        if (!isWhole) {
            ZenError("Waouuuhhh ! Something wrong (Quad %d) \n", number);
            continue;
        }
        Zen3dVolume box(points[0], {});
        for (unsigned int i = 1; i < corners; ++i)
            box.extendBy(points[i]);
        // Triangles start at their centre of gravity: corners (0,0,0), (3,0,0) and (0,3,0) give
        // (1,1,0). The box is 3 wide, so the line is 3 * 2 = 6 times the normal.
        const Zen3dPoint start = corners == 4
                                     ? ZenMiddleOf(box)
                                     : points[0] + ((points[1] - points[0]) + (points[2] - points[0])) * (1 / 3.f);
        const float extent = std::max({box.size.x, box.size.y, box.size.z});
        tell(points, start, start + normals[number] * (extent * lengths));
    }
}

} // namespace

void Zen3dShape::draw3d(const ZenScene* scene) const
{
    drawAll(scene, makeUpIn(scene), {m_series.get()});
    if (!m_series || !showsNormals(this))
        return;
    const ZenCullingMode cull = makeUp()->cull();
    forEachNormal(*m_series, [&](const Zen3dPoint* corners, const Zen3dPoint& from, const Zen3dPoint& to) {
        // The line is drawn only where renderFace() accepts the face under the culling mode of
        // this actor.
        if (scene->renderFace(cull, corners, nullptr, nullptr, m_series->vertexPerFace()))
            scene->line(scene->makeUp(), from, to);
    });
}

// The lines of the normals may stick out of the box of the series, so the region has to grow with
// them; otherwise it would not cover what draw3d() paints.
void Zen3dShape::bboxToScene(Zen2dRegion& region, const Zen3dMatrix* matrix, unsigned long withHandles) const
{
    ZenActorClass::bboxToScene(region, matrix, withHandles);
    if (!m_series || !showsNormals(this))
        return;
    Zen3dVolume reach = m_series->bbox3d();
    // The starting points lie within the box of their face, so only the far ends can enlarge the
    // reach. Culled faces are included too, which can make the region larger than needed.
    forEachNormal(*m_series, [&](auto, auto, const Zen3dPoint& to) { reach.extendBy(to); });
    region.extendBy(ZenCovered(inWorld(reach, 1), matrix).grown(1));
}

// Triangle strips.

Zen3dTriangleStripSet::Zen3dTriangleStripSet(ZenDirector* director, ZenTriangleStripSet* strips, ZenMakeUp* makeUp) :
    ZenActorClass(director, strips, makeUp)
{
}

Zen3dTriangleStripSet::Zen3dTriangleStripSet(const Zen3dTriangleStripSet& other) = default;

Zen3dTriangleStripSet::Zen3dTriangleStripSet(ZenIStream& in) : ZenActorClass(in)
{
    ZenTriangleStripSet* strips = nullptr;
    in >> strips;
    readFaces(in, strips);
}

Zen3dTriangleStripSet::~Zen3dTriangleStripSet()
{
    leaveContainer();
}

void Zen3dTriangleStripSet::draw3d(const ZenScene* scene) const
{
    drawAll(scene, makeUp(), {m_series.get()});
}

// Face sets.

Zen3dActorFaceSet::Zen3dActorFaceSet(ZenDirector* director, ZenFaceSet* faces, ZenMakeUp* makeUp) :
    ZenActorClass(director, makeUp), m_faces(faces)
{
}

Zen3dActorFaceSet::Zen3dActorFaceSet(const Zen3dActorFaceSet& other) :
    ZenActorClass(other), m_faces(other.m_faces ? std::make_unique<ZenFaceSet>(*other.m_faces) : nullptr)
{
}

Zen3dActorFaceSet::Zen3dActorFaceSet(ZenIStream& in) : ZenActorClass(in)
{
    ZenFaceSet* faces = nullptr;
    in >> faces;
    m_faces.reset(faces);
}

Zen3dActorFaceSet::~Zen3dActorFaceSet()
{
    leaveContainer();
}

void Zen3dActorFaceSet::write(ZenOStream& out) const
{
    Zen3dActor::write(out);
    out.writeComments("Zen3dActorFaceSet class", 1);
    // An empty set is written when there are no faces, so that the reading constructor finds one
    // in either case.
    const ZenFaceSet none(0);
    out << (m_faces ? *m_faces : none);
}

void Zen3dActorFaceSet::draw3d(const ZenScene* scene) const
{
    if (m_faces)
        scene->polygon(makeUp(), m_faces.get(), 1);
}

Zen3dVolume Zen3dActorFaceSet::bbox3d(unsigned long inWorld) const
{
    return m_faces ? Zen3dActor::inWorld(m_faces->bbox3d(), inWorld) : Zen3dVolume();
}

unsigned long Zen3dActorFaceSet::contains3d(const Zen2dPoint& point, const ZenScene* scene) const
{
    return m_faces && ZenActor::contains3d(point, scene) && m_faces->pick(point, scene, this);
}
