// Finds the part of a geometry that lies under a point of a scene's window. Faces are hit as they are drawn: at their
// corners, their edges or anywhere, and only on the side that can be seen.

#include "display/shown_faces.h"
#include "foundation/mapping3d.h"
#include "foundation/unit3d.h"
#include "geometry3d/face_walk.h"
#include "scene3d/nearest_hit.h"
#include "scene3d/seen.h"

#include <zen/director.h>
#include <zen/face_set.h>
#include <zen/outline.h>
#include <zen/pick.h>
#include <zen/report.h>
#include <zen/scene.h>

#include <algorithm>
#include <cmath>
#include <numeric>
#include <optional>

namespace {

constexpr float kTolerance = 3; // pixels around a corner

// Sets the tolerance for lines during a search. The process has only one tolerance: afterwards, that of the application
// is set again.
class Tolerance {
public:
    Tolerance() { ZenSetDeltaLine(kTolerance); }
    ~Tolerance() { ZenSetDeltaLine(m_before); }
    Tolerance(const Tolerance&) = delete;
    Tolerance& operator=(const Tolerance&) = delete;

private:
    const float m_before = ZenGetDeltaLine();
};

bool isAt(const Zen2dPoint& point, const Zen2dPoint& corner)
{
    const int d = static_cast<int>(ZenGetDeltaLine());
    return std::abs(point.x - corner.x) <= d && std::abs(point.y - corner.y) <= d;
}

// OpenGL draws only depths from 0 to 1. This also leaves out places behind the viewer, which the matrix mirrors into
// the window.
bool isDrawn(float depth)
{
    return depth >= 0 && depth <= 1;
}

// The place on an edge that is nearest to the point on the screen, with its depth.
Zen3dPoint footOn(const Zen2dPoint& point, const Zen3dPoint& a, const Zen3dPoint& b)
{
    const Zen3dVector way = b - a;
    const float square = way.x * way.x + way.y * way.y;
    if (ZenPixelOf(a) == ZenPixelOf(b) || square < 1e-6f) // the edge points at the viewer
        return a.z < b.z ? a : b;
    const float t =
        ((static_cast<float>(point.x) - a.x) * way.x + (static_cast<float>(point.y) - a.y) * way.y) / square;
    return a + way * std::clamp(t, 0.f, 1.f);
}

struct Hit {
    ZenPickType type = ZenPickNothing;
    Zen3dPoint place; // in the world
    long face = -1, index = -1;
    float depth = 0;
};

// A corner before the division by w, which would mirror places behind the viewer.
struct Corner {
    double x, y, z, w;
    long edge; // the number of the edge that begins here, or -1 for an edge that was made by cutting

    Zen3dPoint seen() const
    {
        return {static_cast<float>(x / w), static_cast<float>(y / w), static_cast<float>(z / w)};
    }
};

// The arrays of a search. They are kept for the next one, since each movement of the pointer searches all faces again.
struct Buffers {
    std::vector<Zen3dPoint> corners, shared; // on the screen
    std::vector<unsigned char> sides;        // on which sides of the point each corner lies, with a bit for each side
    std::vector<unsigned int> face;          // the numbers of the corners of one face
    std::vector<Corner> outline, rest;       // these corners, and room for cutting the face
    std::vector<Zen2dPoint> window;
} buffers;

// The part of a face or of a line that is in front of the viewer and not far beside the pointer: far away, coordinates
// are not exact enough to find a pixel.
class Outline {
public:
    Outline() { m_corners.clear(); }

    void add(Zen4dPoint corner, const Zen3dMatrix& toScreen, long edge)
    {
        toScreen.apply(corner);
        m_corners.push_back({corner.x, corner.y, corner.z, corner.w, edge});
    }

    void cut(const Zen2dPoint& point)
    {
        constexpr double reach = 4096;
        const struct {
            double x, y, z, w;
        } planes[] = {{0, 0, 1, 0},
                      {1, 0, 0, reach - point.x},
                      {-1, 0, 0, reach + point.x},
                      {0, 1, 0, reach - point.y},
                      {0, -1, 0, reach + point.y}};
        for (const auto& plane : planes)
            cut([&](const Corner& corner) {
                return plane.x * corner.x + plane.y * corner.y + plane.z * corner.z + plane.w * corner.w;
            });
    }

    std::size_t size() const { return m_corners.size(); }
    const Corner& operator[](std::size_t i) const { return m_corners[i % m_corners.size()]; }

private:
    template<class Inside> // inside() is negative for corners that are cut off
    void cut(Inside inside)
    {
        const auto isInside = [=](const Corner& corner) { return inside(corner) >= 0; };
        if (std::all_of(m_corners.begin(), m_corners.end(), isInside))
            return;
        buffers.rest.clear();
        for (std::size_t i = 0; i < size(); ++i) {
            const Corner &a = (*this)[i], &b = (*this)[i + 1];
            const double from = inside(a), to = inside(b);
            if (from >= 0)
                buffers.rest.push_back(a);
            if ((from >= 0) == (to >= 0))
                continue;
            const double t = from / (from - to);
            buffers.rest.push_back({std::lerp(a.x, b.x, t), std::lerp(a.y, b.y, t), std::lerp(a.z, b.z, t),
                                    std::lerp(a.w, b.w, t), from >= 0 ? -1 : a.edge});
        }
        m_corners.swap(buffers.rest);
    }

    std::vector<Corner>& m_corners = buffers.outline;
};

// Where the point hits an edge, if it does.
std::optional<Zen3dPoint> placeOnEdge(const Zen2dPoint& point, const Corner& from, const Corner& to)
{
    const Zen3dPoint a = from.seen(), b = to.seen();
    if (from.edge < 0 || !ZenPointInLine(point, ZenPixelOf(a), ZenPixelOf(b)))
        return {};
    const Zen3dPoint foot = footOn(point, a, b);
    return isDrawn(foot.z) ? std::optional(foot) : std::nullopt;
}

// One search, in one scene and for one actor. Searches share their arrays, and are never nested.
class Search {
public:
    Search(const Zen2dPoint& point, const ZenScene* scene, const ZenActor* actor, const Zen3dMatrix* toWorld) :
        m_point(point), m_scene(scene), m_toWorld(toWorld), m_invariant(actor && actor->isInvariant()),
        m_toScreen(m_invariant ? scene->invariantToScreen() : scene->worldToScreen()),
        m_fromScreen(m_invariant ? scene->screenToInvariant() : scene->screenToWorld()),
        m_all(toWorld ? m_toScreen * *toWorld : m_toScreen)
    {
    }

    // Maps each corner to the screen once, however many faces meet there.
    void project(const ZenVertexData& data)
    {
        const unsigned int count = data.vertexCardinal();
        m_corners.resize(count);
        const unsigned int* const index = data.vertexPointsIndex();
        if (const Zen3dPoint* const points = data.vertexPoints()) {
            const unsigned int cardinal = data.vertexPointsCardinal();
            if (!index) {
                ZenMapPoints(m_all, points, m_corners.data(), count);
            } else if (cardinal <= count) {
                buffers.shared.resize(cardinal);
                ZenMapPoints(m_all, points, buffers.shared.data(), cardinal);
                for (unsigned int i = 0; i < count; ++i)
                    m_corners[i] = buffers.shared[index[i]];
            } else { // the array has more points than are needed here
                for (unsigned int i = 0; i < count; ++i)
                    m_all.apply(m_corners[i] = points[index[i]]);
            }
        } else if (data.vertexPoints4d()) {
            for (unsigned int i = 0; i < count; ++i) {
                Zen4dPoint corner = data.vertexPoints4d()[index ? index[i] : i];
                m_all.apply(corner);
                m_corners[i] = corner.to3dPoint();
            }
        }

        constexpr float unclear = 0.9999f; // far places have nearly the same depth as places behind the viewer
        m_sides.resize(count);
        for (unsigned int i = 0; i < count; ++i) {
            const Zen3dPoint& corner = m_corners[i];
            const bool isBefore = corner.z >= 0 && corner.z < unclear;
            m_sides[i] = isBefore ? sidesOf(corner, 1) : sidesBehind(data, i);
        }
    }

    unsigned int count() const { return static_cast<unsigned int>(m_corners.size()); }

    // The first corner that the point hits, whichever face it belongs to.
    std::optional<Hit> corner(const ZenVertexData& data, long face) const
    {
        for (unsigned int i = 0; i < count(); ++i)
            if (isAt(m_point, ZenPixelOf(m_corners[i])) && isDrawn(m_corners[i].z))
                return Hit{ZenPickVertex, worldPoint(data, i), face, i, m_corners[i].z};
        return {};
    }

    // Where the point hits the face with these corners.
    std::optional<Hit> face(const ZenVertexData& data, long number, const std::vector<unsigned int>& corners,
                            ZenCullingMode cull, ZenFaceStyle front, ZenFaceStyle back)
    {
        unsigned int side = 0xFF;
        for (const unsigned int corner : corners)
            side &= m_sides[corner];
        if (side) // all corners are on the same side of the point
            return {};
        Outline outline;
        for (const unsigned int corner : corners)
            outline.add(pointOf(data, corner).to4dPoint(), m_all, static_cast<long>(outline.size()));
        outline.cut(m_point);
        if (outline.size() < 3)
            return {};
        const double area = areaOf(outline);
        if ((cull == ZenCullBack && area >= 0) || (cull == ZenCullFront && area <= 0))
            return {};
        const ZenFaceStyle style = cull == ZenCullFront || (cull == ZenCullNone && area > 0) ? back : front;

        const auto size = static_cast<unsigned int>(corners.size());
        if (style == ZenFacePoints) {
            for (unsigned int i = 0; i < size; ++i) {
                const Zen3dPoint& corner = m_corners[corners[i]];
                if (isAt(m_point, ZenPixelOf(corner)) && isDrawn(corner.z))
                    return Hit{ZenPickVertex, worldPoint(data, corners[i]), number, i, corner.z};
            }
        } else if (style == ZenFaceLines) {
            for (std::size_t i = 0; i < outline.size(); ++i)
                if (const auto foot = placeOnEdge(m_point, outline[i], outline[i + 1]))
                    return Hit{ZenPickEdge, fromScreen(*foot), number, (outline[i].edge + 1) % size, foot->z};
        } else if (style == ZenFaceFilled) {
            m_window.clear();
            for (std::size_t i = 0; i < outline.size(); ++i)
                m_window.push_back(ZenPixelOf(outline[i].seen()));
            const int where = ZenPointInPolygon(m_point, static_cast<unsigned int>(outline.size()), m_window.data());
            if (where == -1)
                return {};
            const long edge = where < static_cast<int>(outline.size()) ? outline[where + outline.size() - 1].edge : -1;
            return inside(data, number, corners, edge < 0 ? size : (edge + 1) % size);
        }
        return {};
    }

    Zen3dPoint fromScreen(Zen3dPoint place) const
    {
        m_fromScreen.apply(place);
        return place;
    }

private:
    // The sides of the point on which a corner lies, with a margin for the tolerance.
    template<class Place>
    unsigned char sidesOf(const Place& place, float w) const
    {
        constexpr int margin = static_cast<int>(kTolerance) + 1;
        return static_cast<unsigned char>(
            (place.x < w * (m_point.x - margin)) | (place.x > w * (m_point.x + margin)) << 1 |
            (place.y < w * (m_point.y - margin)) << 2 | (place.y > w * (m_point.y + margin)) << 3);
    }

    // The same for a corner that may be behind the viewer: it is compared without the division by w, which would mirror
    // it.
    unsigned char sidesBehind(const ZenVertexData& data, unsigned int vertex) const
    {
        Zen4dPoint corner = pointOf(data, vertex).to4dPoint();
        m_all.apply(corner);
        return static_cast<unsigned char>(sidesOf(corner, corner.w) | (corner.z < 0) << 4);
    }

    // Twice the area in the window, above 0 for a face that is seen from its back.
    static double areaOf(const Outline& outline)
    {
        const Zen3dPoint start = outline[0].seen();
        double area = 0;
        for (std::size_t i = 2; i < outline.size(); ++i) {
            const Zen3dVector a = outline[i - 1].seen() - start, b = outline[i].seen() - start;
            area += static_cast<double>(a.x) * b.y - static_cast<double>(b.x) * a.y;
        }
        return area;
    }

    static Zen3dPoint pointOf(const ZenVertexData& data, unsigned int vertex)
    {
        Zen3dPoint place;
        data.point(vertex, place);
        return place;
    }

    Zen3dPoint worldPoint(const ZenVertexData& data, unsigned int vertex) const
    {
        Zen3dPoint place = pointOf(data, vertex);
        if (m_toWorld)
            m_toWorld->apply(place);
        return place;
    }

    // A hit where the line of sight meets the plane of the face.
    std::optional<Hit> inside(const ZenVertexData& data, long number, const std::vector<unsigned int>& corners,
                              long where)
    {
        const Zen3dPoint start = worldPoint(data, corners[0]);
        Zen3dVector across, before;
        for (const unsigned int corner : corners) { // all of them, since the first three may lie on a line
            const Zen3dVector next = worldPoint(data, corner) - start;
            across = across + before.cross(next);
            before = next;
        }
        if (across == Zen3dVector())
            return {};
        const Zen3dVector normal = ZenUnitVector(across);
        if (!m_hasRay) {
            m_scene->currentCamera()->spawnRay(m_point.x, m_point.y, m_origin, m_direction, m_invariant);
            m_direction = ZenUnitVector(m_direction);
        }
        m_hasRay = true;
        const float slope = normal.dot(m_direction);
        if (std::fabs(slope) < 1e-6f)
            return {};
        Zen3dPoint place = m_origin + m_direction * (normal.dot(start - m_origin) / slope), seen = place;
        m_toScreen.apply(seen);

        // Seen nearly along its plane, a face is narrower than a pixel, and the line of sight may meet the plane far
        // outside the face. The depth is therefore limited to that of the corners.
        float nearest = 1, farthest = 0;
        for (const unsigned int corner : corners) {
            nearest = std::min(nearest, m_corners[corner].z);
            farthest = std::max(farthest, m_corners[corner].z);
        }
        const float depth = seen.z;
        if (isDrawn(nearest) && isDrawn(farthest))
            seen.z = std::clamp(depth, nearest, farthest);
        if (!isDrawn(seen.z))
            return {};
        if (seen.z != depth)
            place = fromScreen(seen);
        return Hit{ZenPickFace, place, number, where, seen.z};
    }

    const Zen2dPoint m_point;
    const ZenScene* const m_scene;
    const Zen3dMatrix* const m_toWorld;
    const bool m_invariant;
    const Zen3dMatrix &m_toScreen, &m_fromScreen;
    const Zen3dMatrix m_all; // from the actor's own coordinates to the screen
    std::vector<Zen3dPoint>& m_corners = buffers.corners;
    std::vector<unsigned char>& m_sides = buffers.sides;
    std::vector<Zen2dPoint>& m_window = buffers.window;
    bool m_hasRay = false;
    Zen3dPoint m_origin;
    Zen3dVector m_direction;
};

unsigned long record(const ZenScene* scene, const ZenActor* actor, const ZenPolygon* polygon,
                     const std::optional<Hit>& hit)
{
    ZenDirector* const director = scene->director();
    if (hit)
        director->setPick3dRecord(scene, hit->type, actor, polygon, &hit->place, hit->face, hit->index);
    else
        director->setPick3dRecord(scene, ZenPickNothing, nullptr, nullptr, nullptr, -1, -1);
    return hit.has_value();
}

bool isHidden(ZenCullingMode cull, ZenFaceStyle front, ZenFaceStyle back)
{
    return cull == ZenCullBoth || (cull == ZenCullBack && front == ZenFaceHidden) ||
           (cull == ZenCullFront && back == ZenFaceHidden);
}

bool isPoints(ZenCullingMode cull, ZenFaceStyle front, ZenFaceStyle back)
{
    return cull == ZenCullNone && front == ZenFacePoints && back == ZenFacePoints;
}

template<class Geometry>
unsigned long pickAs(const Geometry& geometry, const ZenMakeUp& makeUp, const Zen2dPoint& point, const ZenScene* scene,
                     const ZenActor* actor)
{
    const ZenShownFaces shown(makeUp);
    return geometry.pick2(point, scene, actor, actor->to3dWorld(), shown.hidden, shown.front, shown.back);
}

} // namespace

unsigned long ZenPickAs(const ZenPolygon& polygon, const ZenMakeUp& makeUp, const Zen2dPoint& point,
                        const ZenScene* scene, const ZenActor* actor)
{
    return pickAs(polygon, makeUp, point, scene, actor);
}

unsigned long ZenPolygon::pick(const Zen2dPoint& point, const ZenScene* scene, const ZenActor* actor) const
{
    return pickAs(*this, *actor->makeUp(), point, scene, actor);
}

unsigned long ZenFaceSet::pick(const Zen2dPoint& point, const ZenScene* scene, const ZenActor* actor) const
{
    return pickAs(*this, *actor->makeUp(), point, scene, actor);
}

unsigned long ZenPolygon::pick2(const Zen2dPoint& point, const ZenScene* scene, const ZenActor* actor,
                                const Zen3dMatrix* toWorld, ZenCullingMode cull, ZenFaceStyle front,
                                ZenFaceStyle back) const
{
    if (!scene)
        return 0;
    std::optional<Hit> hit;
    if (vertexCardinal() && !isHidden(cull, front, back)) {
        const Tolerance tolerance;
        Search search(point, scene, actor, toWorld);
        search.project(*this);
        if (isPoints(cull, front, back)) {
            hit = search.corner(*this, 0);
        } else if (search.count() >= 3) {
            std::vector<unsigned int>& corners = buffers.face;
            corners.resize(search.count());
            std::iota(corners.begin(), corners.end(), 0u);
            hit = search.face(*this, 0, corners, cull, front, back);
        }
    }
    return record(scene, actor, this, hit);
}

// Finds the face that is nearest to the viewer, of equally near faces the first.
unsigned long ZenSeries::pick2(const Zen2dPoint& point, const ZenScene* scene, const ZenActor* actor,
                               const Zen3dMatrix* toWorld, ZenCullingMode cull, ZenFaceStyle front,
                               ZenFaceStyle back) const
{
    if (!scene)
        return 0;
    std::optional<Hit> best;
    if (vertexCardinal() && faceCardinal() && !isHidden(cull, front, back)) {
        const Tolerance tolerance;
        Search search(point, scene, actor, toWorld);
        search.project(*this);
        if (isPoints(cull, front, back)) {
            best = search.corner(*this, -1);
        } else if (const unsigned int size = vertexPerFace(); size >= 3) {
            std::vector<unsigned int>& corners = buffers.face;
            corners.resize(size);
            long number = 0;
            for (ZenFaceWalk face(*this); face; face.next(), ++number) {
                unsigned int known = 0;
                for (; known < size; ++known) {
                    const long vertex = face.vertex(known);
                    if (vertex < 0 || vertex >= static_cast<long>(search.count()))
                        break;
                    corners[known] = static_cast<unsigned int>(vertex);
                }
                if (known < size) {
                    ZenError("Picking error. (%d)\n", known < 3 ? 1 : 2);
                    continue;
                }
                const std::optional<Hit> hit = search.face(*this, number, corners, cull, front, back);
                if (hit && (!best || hit->depth < best->depth))
                    best = hit;
            }
        }
    }
    return record(scene, actor, this, best);
}

unsigned long ZenFaceSet::pick2(const Zen2dPoint& point, const ZenScene* scene, const ZenActor* actor,
                                const Zen3dMatrix* toWorld, ZenCullingMode cull, ZenFaceStyle front,
                                ZenFaceStyle back) const
{
    if (!scene)
        return 0;
    record(scene, actor, nullptr, std::nullopt); // the result for a set without faces
    ZenNearestHit nearest(scene);
    for (const std::unique_ptr<ZenFace>& face : m_faces)
        if (face->pick2(point, scene, actor, toWorld, cull, front, back))
            nearest.take(actor);
    return nearest ? 1 : 0;
}

long ZenCloseTo(Zen3dPoint& place, const Zen2dPoint& point, const Zen3dPoint& a, const Zen3dPoint& b,
                const ZenScene* scene, const Zen3dMatrix* toWorld, const ZenFaceStyle& style,
                const unsigned long& invariant)
{
    if (style == ZenFaceHidden || !scene)
        return -1;
    const Zen3dMatrix& toScreen = invariant ? scene->invariantToScreen() : scene->worldToScreen();
    Zen3dPoint world[2] = {a, b};
    Outline line;
    for (int i = 0; i < 2; ++i) {
        if (toWorld)
            toWorld->apply(world[i]);
        line.add(world[i].to4dPoint(), toScreen, -i); // only the first corner begins an edge
    }
    if (style == ZenFacePoints) {
        for (int i = 0; i < 2; ++i) {
            Zen3dPoint seen = world[i];
            toScreen.apply(seen);
            if (!isAt(point, ZenPixelOf(seen)) || !isDrawn(seen.z))
                continue;
            place = world[i];
            return i;
        }
        return -1;
    }
    line.cut(point);
    for (std::size_t i = 0; i < line.size(); ++i) {
        const auto foot = placeOnEdge(point, line[i], line[i + 1]);
        if (!foot)
            continue;
        place = *foot;
        (invariant ? scene->screenToInvariant() : scene->screenToWorld()).apply(place);
        return 0;
    }
    return -1;
}

unsigned long ZenPick3dLine(const Zen2dPoint& point, const Zen3dPoint& a, const Zen3dPoint& b, const ZenScene* scene,
                            const ZenActor* actor)
{
    if (!scene)
        return 0;
    Zen3dPoint place;
    const auto closeTo = [&](ZenFaceStyle style) {
        return ZenCloseTo(place, point, a, b, scene, actor ? actor->to3dWorld() : nullptr, style,
                          actor && actor->isInvariant());
    };
    long index = -1;
    if (const ZenMakeUp* const look = actor ? actor->makeUp() : nullptr;
        look && (look->cull() == ZenCullBack ? look->frontStyle() : look->backStyle()) == ZenFacePoints)
        index = closeTo(ZenFacePoints); // tells which end was hit
    if (index < 0)
        index = closeTo(ZenFaceLines); // a line is drawn whole, whatever the style of faces
    return record(scene, actor, nullptr,
                  index < 0 ? std::nullopt : std::optional<Hit>({ZenPickEdge, place, -1, index, 0}));
}

unsigned long ZenPick3dPolyline(const Zen2dPoint& point, unsigned int count, const Zen3dPoint* points,
                                const ZenScene* scene, const ZenActor* actor, long number)
{
    if (!scene)
        return 0;
    const Tolerance tolerance;
    std::optional<Hit> hit;
    Zen3dPoint place;
    for (unsigned int i = 1; i < count; ++i) {
        if (ZenCloseTo(place, point, points[i - 1], points[i], scene, actor->to3dWorld(), ZenFaceLines,
                       actor->isInvariant()) == -1)
            continue;
        Zen3dPoint seen = place;
        scene->toScreen(actor).apply(seen);
        if (!hit || seen.z < hit->depth)
            hit = {ZenPickEdge, place, number, i, seen.z};
    }
    return record(scene, actor, nullptr, hit);
}
