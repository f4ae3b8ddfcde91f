#include "foundation/scratch_array.h"
#include "foundation/tiny3d.h"
#include "foundation/unit3d.h"
#include "geometry3d/face_walk.h"
#include "geometry3d/nearby.h"

#include <zen/face_set.h>
#include <zen/report.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>
#include <numeric>
#include <span>
#include <unordered_map>

namespace {

constexpr unsigned int kNone = UINT32_MAX;

// All calls use one array, since they are never nested.
Zen3dVector* _ZenAllocVectors(unsigned int count)
{
    static constinit ZenScratchArray<Zen3dVector> vectors;
    return vectors.get(count);
}

// A list of normals without repetitions, in the order in which they were first found.
class NormalTable {
public:
    explicit NormalTable(unsigned int most) : m_normals(_ZenAllocVectors(most)), m_nearby(m_normals, most) {}

    unsigned int find(const Zen3dVector& normal) // the number of an equal normal, which is added if there is none
    {
        const unsigned int found = m_nearby.first(normal, m_count);
        if (found == m_count) {
            m_normals[m_count] = normal;
            m_nearby.add(m_count++);
        }
        return found;
    }
    std::span<const Zen3dVector> normals() const { return {m_normals, m_count}; }

private:
    Zen3dVector* m_normals;
    ZenNearby<Zen3dVector> m_nearby;
    unsigned int m_count = 0;
};

struct Corner {
    unsigned int point, face;
};

// The mean normal of the faces that form at most the crease angle with one of them. `limit` is the cosine of this
// angle.
template<class ForEach>
Zen3dVector smoothMean(const Zen3dVector& own, float limit, ForEach forEachFace)
{
    Zen3dVector sum;
    unsigned int count = 0;
    forEachFace([&](const Zen3dVector& normal) {
        if (limit <= own.dot(normal)) {
            sum = sum + normal;
            ++count;
        }
    });
    return count == 0 ? own : ZenUnitVector(sum * (1 / static_cast<float>(count)));
}

// Many faces that meet at one point: there may be thousands, as at the top of a dome. Only a few are compared with all
// others. Faces that lie nearly alike have the same mean, unless the angle to some other face is close to the limit.
class Crowd {
public:
    void add(const Zen3dVector& normal)
    {
        m_faces.push_back(normal);
        m_longest = std::max(m_longest, normal.dot(normal));
    }
    bool isEmpty() const { return m_faces.empty(); }

    Zen3dVector meanFor(const Zen3dVector& own, float limit)
    {
        constexpr std::size_t most = 8; // the latest ones, for a few directions that take turns
        const auto latest = m_known.rbegin(), end = latest + std::min(m_known.size(), most);
        const auto same = std::find_if(latest, end, [&](const Known& known) {
            return own == known.face || (own - known.face).length() < known.room;
        });
        if (same != end)
            return same->mean;
        constexpr float rounding = 1e-5f;
        float room = limit <= own.dot(own) ? std::numeric_limits<float>::max() : 0;
        const Zen3dVector mean = smoothMean(own, limit, [&](auto visit) {
            for (const Zen3dVector& normal : m_faces) {
                room = std::min(room, std::fabs(own.dot(normal) - limit));
                visit(normal);
            }
        });
        m_known.push_back({own, mean, room / m_longest - rounding});
        return mean;
    }

private:
    struct Known {
        Zen3dVector face, mean;
        float room; // another face whose normal is nearer than this has the same mean
    };

    std::vector<Zen3dVector> m_faces;
    std::vector<Known> m_known;
    float m_longest = 1; // the largest square of a length
};

// For each corner of a face, finds the mean normal of the faces that meet at its point, without those that form an
// angle of more than `creaseAngle` with the face. Returns the numbers of these normals in the table.
std::vector<unsigned int> smoothUpToCreases(std::span<const Corner> corners, unsigned int points,
                                            const Zen3dVector* faceNormals, double creaseAngle, NormalTable& table)
{
    // For each point, a chain of the corners there, in the order of their faces.
    constexpr unsigned char many = 16;
    std::vector<unsigned int> first(points, kNone), next(corners.size());
    std::vector<unsigned char> count(points); // of these corners, up to `many`
    for (std::size_t i = corners.size(); i-- > 0;) {
        const unsigned int point = corners[i].point;
        next[i] = std::exchange(first[point], static_cast<unsigned int>(i));
        if (count[point] < many)
            ++count[point];
    }

    const auto limit = static_cast<float>(std::cos(std::min(creaseAngle, 180.0) * (std::numbers::pi / 180)));
    std::unordered_map<unsigned int, Crowd> crowds;
    std::vector<unsigned int> result;
    result.reserve(corners.size());
    for (const Corner& corner : corners) {
        const Zen3dVector& own = faceNormals[corner.face];
        const auto forEachFace = [&](auto visit) {
            for (unsigned int other = first[corner.point]; other != kNone; other = next[other])
                visit(faceNormals[corners[other].face]);
        };
        if (count[corner.point] < many) {
            result.push_back(table.find(smoothMean(own, limit, forEachFace)));
            continue;
        }
        Crowd& crowd = crowds[corner.point];
        if (crowd.isEmpty())
            forEachFace([&](const Zen3dVector& normal) { crowd.add(normal); });
        result.push_back(table.find(crowd.meanFor(own, limit)));
    }
    return result;
}

struct VertexNormals {
    std::vector<Zen3dVector> normals;
    std::vector<unsigned int> elements; // the number of the normal that each vertex uses
};

// Calls visit() for each corner, with its vertex and the normal of its face. False when the series has too few
// vertices.
template<class Visit>
bool visitCorners(const ZenSeries& series, const Zen3dVector* faceNormal, Visit visit)
{
    const unsigned int corners = series.vertexPerFace();
    for (ZenFaceWalk face(series); face; face.next(), ++faceNormal)
        for (unsigned int corner = 0; corner < corners; ++corner) {
            const long vertex = face.vertex(corner);
            if (vertex < 0)
                return false;
            visit(static_cast<unsigned int>(vertex), *faceNormal);
        }
    return true;
}

// Whether two vertices are at the same place, except for rounding, which grows with the coordinates.
bool isSamePlace(const ZenSeries& series, unsigned int vertex, unsigned int other)
{
    Zen3dPoint a, b;
    series.point(vertex, a);
    series.point(other, b);
    const float size = std::max(1.f, static_cast<Zen3dVector>(a).length());
    return (a - b).length() < static_cast<float>(kTiny) * size;
}

// For each vertex, finds the mean normal of the faces around it. Where two opposite edges of the mesh meet, as in a
// tube, the faces at both edges count.
VertexNormals smoothMesh(const ZenSeries& mesh, const Zen3dVector* faceNormals)
{
    VertexNormals result{std::vector<Zen3dVector>(mesh.vertexCardinal()), {}};
    std::vector<Zen3dVector>& sums = result.normals;
    if (!visitCorners(mesh, faceNormals,
                      [&](unsigned int vertex, const Zen3dVector& normal) { sums[vertex] = sums[vertex] + normal; }))
        return {};
    const auto join = [&](unsigned int vertex, unsigned int opposite) {
        if (isSamePlace(mesh, vertex, opposite))
            sums[vertex] = sums[opposite] = sums[vertex] + sums[opposite];
    };
    const unsigned int columns = mesh.columns(), lastRow = mesh.rows() * (columns + 1);
    for (unsigned int first = 0; first <= lastRow; first += columns + 1)
        join(first, first + columns);
    for (unsigned int column = 0; column <= columns; ++column)
        join(column, lastRow + column);
    std::ranges::transform(result.normals, result.normals.begin(), ZenUnitVector);
    result.elements.resize(result.normals.size());
    std::iota(result.elements.begin(), result.elements.end(), 0U);
    return result;
}

// For each vertex, finds the mean normal of all faces that have a corner at its place: strips often end where they
// began.
template<class Point>
VertexNormals smoothStrips(const ZenSeries& strips, const Point* points, const Zen3dVector* faceNormals)
{
    const unsigned int count = strips.vertexPointsCardinal();
    ZenNearby<Point> places(points, count);
    std::vector<unsigned int> placeOf(count); // the number of the first point that equals this one
    for (unsigned int i = 0; i < count; ++i) {
        placeOf[i] = i;
        places.visit(points[i], [&](unsigned int other) {
            if (points[other] == points[i])
                placeOf[i] = other;
        });
        if (placeOf[i] == i)
            places.add(i);
    }

    const unsigned int* const index = strips.vertexPointsIndex();
    const auto pointOf = [&](unsigned int vertex) { return index ? index[vertex] : vertex; };
    std::vector<Zen3dVector> sums(count);
    if (!visitCorners(strips, faceNormals, [&](unsigned int vertex, const Zen3dVector& normal) {
            places.visit(points[pointOf(vertex)], [&](unsigned int place) { sums[place] = sums[place] + normal; });
        }))
        return {};

    VertexNormals result;
    for (unsigned int vertex = 0; vertex < strips.vertexCardinal(); ++vertex) {
        result.elements.push_back(vertex);
        result.normals.push_back(ZenUnitVector(sums[placeOf[pointOf(vertex)]]));
    }
    return result;
}

VertexNormals smoothUpToCreases(const ZenSeries& series, const Zen3dVector* faceNormals, double creaseAngle)
{
    const unsigned int cornersOfFace = series.vertexPerFace();
    std::vector<Corner> corners(std::size_t(series.faceCardinal()) * cornersOfFace);
    for (unsigned int i = 0; i < corners.size(); ++i) {
        series.point(i, corners[i].point);
        corners[i].face = i / cornersOfFace;
    }
    NormalTable table(static_cast<unsigned int>(corners.size()));
    VertexNormals result;
    result.elements = smoothUpToCreases(corners, series.vertexPointsCardinal(), faceNormals, creaseAngle, table);
    result.elements.resize(series.vertexCardinal()); // the last vertices may belong to no face
    result.normals.assign(table.normals().begin(), table.normals().end());
    return result;
}

VertexNormals smooth(const ZenSeries& series, const Zen3dVector* faceNormals, double creaseAngle)
{
    if (series.seriesType() == Faces)
        return smoothUpToCreases(series, faceNormals, creaseAngle);
    if (series.seriesType() == QuadMesh)
        return smoothMesh(series, faceNormals);
    return series.isRationalPoint() ? smoothStrips(series, series.vertexPoints4d(), faceNormals)
                                    : smoothStrips(series, series.vertexPoints(), faceNormals);
}

// Indexed vertices share the normals; without an index, the array has one element for each vertex.
ZenShare* makeArray(const ZenVertexData& vertices, std::span<const Zen3dVector> normals,
                    std::span<const unsigned int> elements)
{
    const bool isIndexed = vertices.isIndexed();
    const std::size_t count = isIndexed ? normals.size() : elements.size();
    auto* const array = new Zen3dVector[count];
    for (std::size_t i = 0; i < count; ++i)
        array[i] = normals[isIndexed ? i : elements[i]];
    return new ZenShare(static_cast<unsigned int>(count), array, vertices.vertexSharedPoints()->isReadOnly(), 1);
}

} // namespace

void ZenSeries::computeVerticeNormals(const double creaseAngle)
{
    if (vertexPointsCardinal() == 0 || vertexPerFace() < 3)
        return;
    const unsigned int faces = faceCardinal();
    const auto normalsOfFaces = [&] {
        return m_normals && faces > 0 && m_normals->cardinal() >= faces ? m_normals->normals() : nullptr;
    };
    const bool hadNormals = m_normals;
    if (!normalsOfFaces())
        computeFacesNormals();
    const Zen3dVector* const faceNormals = normalsOfFaces();
    if (!faceNormals) {
        ZenError("ZenSeries::computeVerticeNormals : Can't compute faces normals.\n");
        return;
    }

    const VertexNormals found = smooth(*this, faceNormals, creaseAngle);
    if (!hadNormals)
        m_normals = nullptr;
    if (found.normals.empty())
        ZenError("ZenSeries::computeVerticeNormals: Internal error. (%d)\n", isRationalPoint() ? 2 : 1);
    else
        replaceArray(makeArray(*this, found.normals, found.elements), found.elements.data());
}

void ZenFaceSet::computeVerticeNormals(const double creaseAngle)
{
    if (m_faces.empty())
        return;
    if (m_faces.front()->vertexNormals())
        ZenError("ZenFaceSet::computeVerticeNormals : Vertice normals\n"
                 "   are already computed (for at least one face).\n");
    computeFacesNormals();

    std::vector<Zen3dVector> faceNormals;
    std::vector<Corner> corners;
    // The points of all arrays are numbered together: for each array, the number of its first point.
    std::unordered_map<const ZenShare*, unsigned int> firstPoints;
    unsigned int points = 0;
    for (const auto& face : m_faces) {
        if (!face->normal()) {
            ZenError("ZenFaceSet::computeVerticeNormals: Internal error.\n");
            return;
        }
        const auto [array, isNew] = firstPoints.try_emplace(face->vertexSharedPoints(), points);
        if (isNew)
            points += face->vertexPointsCardinal();
        unsigned int element;
        for (unsigned int i = 0; face->point(i, element); ++i)
            corners.push_back({array->second + element, static_cast<unsigned int>(faceNormals.size())});
        faceNormals.push_back(*face->normal());
    }
    if (corners.empty())
        return;

    NormalTable table(static_cast<unsigned int>(corners.size()));
    const std::vector<unsigned int> elements =
        smoothUpToCreases(corners, points, faceNormals.data(), creaseAngle, table);
    ZenUse<ZenShare> shared; // the normals of all faces with an index
    std::span<const unsigned int> left(elements);
    for (const auto& face : m_faces) {
        const auto own = left.first(face->vertexCardinal());
        left = left.subspan(own.size());
        if (own.empty())
            continue;
        ZenUse<ZenShare> array = face->isIndexed() ? shared : nullptr;
        if (!array)
            array = makeArray(*face, table.normals(), own);
        if (face->isIndexed())
            shared = array;
        face->replaceArray(array, own.data());
    }
}
