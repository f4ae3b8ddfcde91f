// What of a piece of geometry lies under a point of a scene's window. Faces are hit as they are drawn: as points, lines
// or filled, and only from the side that can be seen.

#include "foundation/mapping3d.h"
#include "geometry3d/face_walk.h"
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

// The process has one tolerance for lines, which is the application's.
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

// Behind the viewer, places turn up mirrored in the window. OpenGL cuts them off, and what is too near or too far.
bool isDrawn(float depth)
{
    return depth >= 0 && depth <= 1;
}

// The nearest place on an edge of the screen, with its depth.
Zen3dPoint footOn(const Zen2dPoint& point, const Zen3dPoint& a, const Zen3dPoint& b)
{
    const Zen3dVector way = b - a;
    const float square = way.x * way.x + way.y * way.y;
    if (ZenPixelOf(a) == ZenPixelOf(b) || square < 1e-6f) // it runs straight at the viewer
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

// What searches need room for. It stays: meshes are asked about each of their faces, wherever the pointer goes.
struct Room {
    std::vector<Zen3dPoint> corners;  // on the screen
    std::vector<unsigned char> sides; // of the point on which each lies, one bit for each
    std::vector<Zen2dPoint> window;   // those of one face
    std::vector<unsigned int> face;   // and their numbers
    std::vector<Zen3dPoint> shared;
} room;

// One search, in one scene and for one actor. Only one is under way at a time.
class Search {
public:
    Search(const Zen2dPoint& point, const ZenScene* scene, const ZenActor* actor, const Zen3dMatrix* toWorld) :
        m_point(point), m_scene(scene), m_toWorld(toWorld), m_invariant(actor && actor->isInvariant()),
        m_toScreen(m_invariant ? scene->invariantToScreen() : scene->worldToScreen()),
        m_fromScreen(m_invariant ? scene->screenToInvariant() : scene->screenToWorld())
    {
    }

    // Each corner once, however many faces meet there.
    void project(const ZenVertexData& data)
    {
        const unsigned int count = data.vertexCardinal();
        m_corners.resize(count);
        const Zen3dMatrix all = m_toWorld ? m_toScreen * *m_toWorld : m_toScreen;
        const unsigned int* const index = data.vertexPointsIndex();
        if (const Zen3dPoint* const points = data.vertexPoints()) {
            const unsigned int cardinal = data.vertexPointsCardinal();
            if (!index) {
                ZenMapPoints(all, points, m_corners.data(), count);
            } else if (cardinal <= count) {
                room.shared.resize(cardinal);
                ZenMapPoints(all, points, room.shared.data(), cardinal);
                for (unsigned int i = 0; i < count; ++i)
                    m_corners[i] = room.shared[index[i]];
            } else { // others use the array, too
                for (unsigned int i = 0; i < count; ++i)
                    all.apply(m_corners[i] = points[index[i]]);
            }
        } else if (data.vertexPoints4d()) {
            for (unsigned int i = 0; i < count; ++i) {
                Zen4dPoint corner = data.vertexPoints4d()[index ? index[i] : i];
                all.apply(corner);
                m_corners[i] = corner.to3dPoint();
            }
        }

        m_sides.resize(count);
        constexpr int margin = static_cast<int>(kTolerance) + 1;
        for (unsigned int i = 0; i < count; ++i) {
            const Zen2dPoint place = ZenPixelOf(m_corners[i]);
            m_sides[i] =
                static_cast<unsigned char>((place.x < m_point.x - margin) | (place.x > m_point.x + margin) << 1 |
                                           (place.y < m_point.y - margin) << 2 | (place.y > m_point.y + margin) << 3);
        }
    }

    unsigned int count() const { return static_cast<unsigned int>(m_corners.size()); }

    // Any of the corners, without regard to faces.
    std::optional<Hit> corner(const ZenVertexData& data, long face) const
    {
        for (unsigned int i = 0; i < count(); ++i)
            if (isAt(m_point, ZenPixelOf(m_corners[i])) && isDrawn(m_corners[i].z))
                return Hit{ZenPickVertex, worldPoint(data, i), face, i, m_corners[i].z};
        return {};
    }

    // The face with these corners.
    std::optional<Hit> face(const ZenVertexData& data, long number, const std::vector<unsigned int>& corners,
                            ZenCullingMode cull, ZenFaceStyle front, ZenFaceStyle back)
    {
        unsigned int side = 15;
        for (const unsigned int corner : corners)
            side &= m_sides[corner];
        if (side) // all of it lies there
            return {};
        m_window.clear();
        for (const unsigned int corner : corners)
            m_window.push_back(ZenPixelOf(m_corners[corner]));
        const auto cross = [this](int i, int j) {
            return static_cast<double>(m_window[i].x) * m_window[j].y -
                   static_cast<double>(m_window[j].x) * m_window[i].y;
        };
        const double area = cross(0, 1) + cross(1, 2) + cross(2, 0);
        if ((cull == ZenCullBack && area >= 0) || (cull == ZenCullFront && area <= 0))
            return {};
        const ZenFaceStyle style = cull == ZenCullFront || (cull == ZenCullNone && area > 0) ? back : front;

        const auto size = static_cast<unsigned int>(corners.size());
        if (style == ZenFacePoints) {
            for (unsigned int i = 0; i < size; ++i)
                if (isAt(m_point, m_window[i]) && isDrawn(m_corners[corners[i]].z))
                    return Hit{ZenPickVertex, worldPoint(data, corners[i]), number, i, m_corners[corners[i]].z};
        } else if (style == ZenFaceLines) {
            for (unsigned int i = 0; i < size; ++i) {
                const unsigned int next = (i + 1) % size;
                if (!ZenPointInLine(m_point, m_window[i], m_window[next]))
                    continue;
                const Zen3dPoint foot = footOn(m_point, m_corners[corners[i]], m_corners[corners[next]]);
                if (!isDrawn(foot.z))
                    continue;
                return Hit{ZenPickEdge, fromScreen(foot), number, next, foot.z};
            }
        } else if (style == ZenFaceFilled) {
            const int where = ZenPointInPolygon(m_point, size, m_window.data());
            if (where != -1)
                return inside(data, number, corners, where);
        }
        return {};
    }

    Zen3dPoint fromScreen(Zen3dPoint place) const
    {
        m_fromScreen.apply(place);
        return place;
    }

private:
    Zen3dPoint worldPoint(const ZenVertexData& data, unsigned int vertex) const
    {
        Zen3dPoint place;
        data.point(vertex, place);
        if (m_toWorld)
            m_toWorld->apply(place);
        return place;
    }

    // Where the line of sight meets the plane of the face.
    std::optional<Hit> inside(const ZenVertexData& data, long number, const std::vector<unsigned int>& corners,
                              int where)
    {
        Zen3dPoint plane[3];
        for (int i = 0; i < 3; ++i)
            plane[i] = worldPoint(data, corners[i]);
        const Zen3dVector across = (plane[1] - plane[0]).cross(plane[2] - plane[0]);
        const float length = across.length();
        if (length <= 0)
            return {};
        const Zen3dVector normal = across * (1 / length);
        if (!m_hasRay)
            m_scene->currentCamera()->spawnRay(m_point.x, m_point.y, m_origin, m_direction, m_invariant);
        m_hasRay = true;
        const float slope = normal.dot(m_direction);
        if (std::fabs(slope) < 1e-6f)
            return {};
        const Zen3dPoint place = m_origin + m_direction * (normal.dot(plane[0] - m_origin) / slope);
        Zen3dPoint seen = place;
        m_toScreen.apply(seen);
        if (!isDrawn(seen.z))
            return {};
        return Hit{ZenPickFace, place, number, where, seen.z};
    }

    const Zen2dPoint m_point;
    const ZenScene* const m_scene;
    const Zen3dMatrix* const m_toWorld;
    const bool m_invariant;
    const Zen3dMatrix &m_toScreen, &m_fromScreen;
    std::vector<Zen3dPoint>& m_corners = room.corners;
    std::vector<unsigned char>& m_sides = room.sides;
    std::vector<Zen2dPoint>& m_window = room.window;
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

// The look that an actor gives its faces.
template<class Geometry>
unsigned long pickAs(const Geometry& geometry, const Zen2dPoint& point, const ZenScene* scene, const ZenActor* actor)
{
    const ZenMakeUp& look = *actor->makeUp();
    const ZenEnvironment* const light = scene ? scene->environment() : nullptr;
    const bool twoSided = look.distinguish() && light && light->twoSided();
    return geometry.pick2(point, scene, actor, actor->to3dWorld(), look.cull(), look.frontStyle(),
                          twoSided ? look.backStyle() : look.frontStyle());
}

} // namespace

unsigned long ZenPolygon::pick(const Zen2dPoint& point, const ZenScene* scene, const ZenActor* actor) const
{
    return pickAs(*this, point, scene, actor);
}

unsigned long ZenFaceSet::pick(const Zen2dPoint& point, const ZenScene* scene, const ZenActor* actor) const
{
    return pickAs(*this, point, scene, actor);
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
            std::vector<unsigned int>& corners = room.face;
            corners.resize(search.count());
            std::iota(corners.begin(), corners.end(), 0u);
            hit = search.face(*this, 0, corners, cull, front, back);
        }
    }
    return record(scene, actor, this, hit);
}

// The face that is nearest to the viewer; of equal ones the first.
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
            std::vector<unsigned int>& corners = room.face;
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
    ZenDirector* const director = scene->director();
    const Zen3dMatrix& toScreen = actor ? scene->toScreen(actor) : scene->worldToScreen();
    std::optional<ZenPick3d> best;
    float depth = 0;
    for (const std::unique_ptr<ZenFace>& face : m_faces) {
        if (!face->pick2(point, scene, actor, toWorld, cull, front, back))
            continue;
        const ZenPick3d& pick = director->pick3dRecord();
        Zen3dPoint place = pick.point;
        toScreen.apply(place);
        if (best && place.z >= depth)
            continue;
        best = pick;
        depth = place.z;
    }
    if (!best)
        return record(scene, actor, nullptr, std::nullopt);
    director->setPick3dRecord(scene, best->type, best->actor, best->polygon, &best->point, best->first, best->second);
    return 1;
}

long ZenCloseTo(Zen3dPoint& place, const Zen2dPoint& point, const Zen3dPoint& a, const Zen3dPoint& b,
                const ZenScene* scene, const Zen3dMatrix* toWorld, const ZenFaceStyle& style,
                const unsigned long& invariant)
{
    if (style == ZenFaceHidden || !scene)
        return -1;
    Zen3dPoint world[2] = {a, b}, screen[2];
    for (int i = 0; i < 2; ++i) {
        if (toWorld)
            toWorld->apply(world[i]);
        screen[i] = world[i];
        (invariant ? scene->invariantToScreen() : scene->worldToScreen()).apply(screen[i]);
    }
    if (style == ZenFacePoints) {
        for (int i = 0; i < 2; ++i) {
            if (!isAt(point, ZenPixelOf(screen[i])) || !isDrawn(screen[i].z))
                continue;
            place = world[i];
            return i;
        }
        return -1;
    }
    if (!ZenPointInLine(point, ZenPixelOf(screen[0]), ZenPixelOf(screen[1])))
        return -1;
    place = footOn(point, screen[0], screen[1]);
    if (!isDrawn(place.z))
        return -1;
    (invariant ? scene->screenToInvariant() : scene->screenToWorld()).apply(place);
    return 0;
}

unsigned long ZenPick3dLine(const Zen2dPoint& point, const Zen3dPoint& a, const Zen3dPoint& b, const ZenScene* scene,
                            const ZenActor* actor)
{
    if (!scene)
        return 0;
    ZenFaceStyle style = ZenFaceFilled;
    if (actor)
        style = actor->makeUp()->cull() == ZenCullBack ? actor->makeUp()->frontStyle() : actor->makeUp()->backStyle();
    Zen3dPoint place;
    const long index = ZenCloseTo(place, point, a, b, scene, actor ? actor->to3dWorld() : nullptr, style,
                                  actor && actor->isInvariant());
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
    for (unsigned int i = 1; i < count && !hit; ++i)
        if (ZenCloseTo(place, point, points[i - 1], points[i], scene, actor->to3dWorld(), ZenFaceLines,
                       actor->isInvariant()) != -1)
            hit = {ZenPickEdge, place, number, i, 0};
    return record(scene, actor, nullptr, hit);
}
