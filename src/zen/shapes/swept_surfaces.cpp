#include "shapes/merger.h"
#include "stream/items.h"

#include <zen/report.h>
#include <zen/swept_surfaces.h>

#include <numbers>
#include <ostream>

namespace {

constexpr double kDegrees = 180 / std::numbers::pi;
constexpr unsigned int kNone = UINT32_MAX;

using Outline = std::vector<Zen3dPoint>;

Outline outlineOf(const ZenPolygon& polygon)
{
    Outline outline(polygon.vertexCardinal());
    for (unsigned int i = 0; i < outline.size(); ++i)
        polygon.point(i, outline[i]);
    return outline;
}

// The values of ZenRevolutionType and of ZenExtrusionType.
enum Layout : unsigned int { Mesh, Strips, Triangles, Quads };

struct Quad {
    unsigned int corners[4];
    Zen3dVector normal;
};

// A surface between rings of points. Revolutions and extrusions add its faces in different orders.
struct Surface {
    ZenVertexMerger vertices;
    std::vector<std::vector<unsigned int>> numbers; // of the vertices, ring by ring; kNone at first
    std::vector<Quad> quads;
    std::vector<unsigned int> index;
    std::vector<Zen3dVector> normals; // of the faces

    explicit Surface(const std::vector<Outline>& rings) :
        vertices(rings.size() * rings[0].size()),
        numbers(rings.size(), std::vector<unsigned int>(rings[0].size(), kNone))
    {
    }

    // A place is the number of a ring, and of a point in this ring. With the winding 0, the corners come in the
    // opposite order; their normal is still that of the same three corners.
    void addQuad(const std::vector<Outline>& rings, const std::pair<unsigned int, unsigned int> (&places)[4],
                 unsigned long winding)
    {
        Zen3dPoint corners[4];
        for (int i = 0; i < 4; ++i)
            corners[i] = rings[places[i].first][places[i].second];
        const Zen3dVector normal = winding ? ZenVertexMerger::normalOf(corners[0], corners[1], corners[2], corners[3])
                                           : ZenVertexMerger::normalOf(corners[3], corners[0], corners[1], corners[2]);
        Quad quad{{}, normal};
        for (int i = 0; i < 4; ++i) {
            unsigned int& number = numbers[places[i].first][places[i].second];
            if (number == kNone)
                number = vertices.find(corners[i]);
            vertices.normals[number] = vertices.normals[number] + normal;
            quad.corners[i] = number;
        }
        quads.push_back(quad);
    }

    void addSingleFaces(unsigned int layout)
    {
        for (const Quad& quad : quads) {
            const auto [a, b, c, d] = quad.corners;
            if (layout == Triangles)
                index.insert(index.end(), {a, b, c, a, c, d});
            else
                index.insert(index.end(), {a, b, c, d});
            normals.insert(normals.end(), layout == Triangles ? 2 : 1, quad.normal);
        }
    }

    void giveVertices(ZenPolygon& surface) const
    {
        std::vector<Zen3dVector> means;
        for (const Zen3dVector& sum : vertices.normals)
            means.push_back(ZenUnitVector(sum));
        surface.setIndexed(ZenNewShare(vertices.points, 1), nullptr, ZenNewShare(means, 1), nullptr, nullptr);
    }

    void giveFaces(ZenSeries& surface) const
    {
        std::vector<unsigned int> blocks = index; // of points and, the same again, of normals
        blocks.insert(blocks.end(), index.begin(), index.end());
        surface.setIndex(ZenNewShare(blocks, 1));
        surface.normals(ZenNewShare(normals, 1));
    }
};

void writeBlock(ZenOStream& out, const char* comment, unsigned long type, unsigned long winding)
{
    out.writeComments(comment, 1);
    out << type << winding;
}

void readEnd(ZenIStream& in, const char* name)
{
    in.nextItem();
    if (const char separator = ZenReadEnd(in.in()); separator != '}')
        ZenError("%s  : ZenIStream : Bad end separator (%c %c).\n", name, separator, '}');
}

// A surface without a profile has an empty record: this returns false for it, too.
bool readBegin(ZenIStream& in, const char* name)
{
    in.nextItem();
    if (const char separator = ZenReadSeparator(in.in()); separator != '{')
        return ZenError("%s : ZenIStream : Bad separator (%c %c).\n", name, separator, '{');
    if (ZenSkipToItem(in.in()) != '}')
        return true;
    readEnd(in, name);
    return false;
}

std::unique_ptr<ZenPolygon> readOutline(ZenIStream& in)
{
    ZenPolygon* polygon = nullptr;
    in >> polygon;
    return std::unique_ptr<ZenPolygon>(polygon);
}

// A surface with too many faces gets none, but keeps its profile and the other parameters.
bool mayHaveFaces(const ZenIStream& in, unsigned int rows, unsigned int columns, const char* name)
{
    return ZenMayHaveFaces(in.in(), std::uint64_t(rows) * columns) ||
           ZenError("%s : ZenIStream : Too many faces.\n", name);
}

std::unique_ptr<ZenPolygon> copyOf(const std::unique_ptr<ZenPolygon>& polygon)
{
    return std::unique_ptr<ZenPolygon>(polygon ? polygon->copy() : nullptr);
}

} // namespace

// Revolutions.

ZenRevolution::ZenRevolution(ZenPolygon* profile, const double degrees, ZenRevolutionType type, unsigned int steps) :
    ZenSeries(Faces, 4, 0), m_angle(static_cast<float>(degrees / kDegrees)), m_profile(profile), m_revolution(type),
    m_steps(std::max(steps, 2u))
{
    ZenRevolution::revolve(type, 1);
}

ZenRevolution::ZenRevolution(const ZenRevolution& other) :
    ZenSeries(other), m_angle(other.m_angle), m_profile(copyOf(other.m_profile)), m_revolution(other.m_revolution),
    m_winding(other.m_winding), m_steps(other.m_steps)
{
    computeBBox();
}

const char* ZenRevolution::className() const
{
    return "Revolution";
}

ZenRevolution* ZenRevolution::copy() const
{
    return new ZenRevolution(*this);
}

void ZenRevolution::write(ZenOStream& out) const
{
    if (!m_profile) {
        out.writeComments("ZenRevolution description", 1);
        ZenError("ZenRevolution::write : Bad profil slot. \n");
        return;
    }
    writeBlock(out, "ZenRevolution description", m_revolution, m_winding);
    out << m_steps;
    out.out() << out.tabulation() << "angle\t\t" << std::lround(static_cast<double>(m_angle) * kDegrees) << '\n';
    out << *m_profile;
}

ZenRevolution::ZenRevolution(ZenIStream& in) : ZenSeries(Faces, 4, 0)
{
    if (!readBegin(in, "ZenRevolution"))
        return;
    unsigned long type = ZenRevolutionStrips;
    in >> type >> m_winding >> m_steps;
    m_steps = std::max(m_steps, 2u);
    m_revolution = ZenRevolutionType(type);
    long degrees = 0;
    if (!_ZenReadItem_(in, "angle", degrees))
        return;
    m_angle = static_cast<float>(static_cast<double>(degrees) / kDegrees);
    m_profile = readOutline(in);
    if (m_profile && mayHaveFaces(in, m_profile->vertexCardinal(), m_steps, "ZenRevolution"))
        ZenRevolution::revolve(m_revolution, m_winding);
    readEnd(in, "ZenRevolution");
}

void ZenRevolution::revolve(ZenRevolutionType type, unsigned long winding)
{
    if (!m_profile)
        return;
    if (vertexPoints()) {
        ZenError("ZenRevolution::revolve : Can't be called twice. \n");
        return;
    }
    const Outline profile = outlineOf(*m_profile);
    if (profile.size() < 2) {
        ZenError("ZenRevolution::revolve : Profil must be defined by at leasttwo points. \n");
        return;
    }
    const auto last = static_cast<unsigned int>(profile.size() - 1);
    if (std::uint64_t(last) * m_steps > kMostFaces) {
        ZenError("ZenRevolution::revolve : Internal error.\n");
        return;
    }
    std::vector<Outline> rings(m_steps + 1, profile);
    double angle = 0;
    for (Outline& ring : rings) {
        const auto c = static_cast<float>(std::cos(angle)), s = static_cast<float>(std::sin(angle));
        for (Zen3dPoint& p : ring)
            p = {p.x * c + p.z * s, p.y, p.z * c - p.x * s};
        angle += static_cast<double>(m_angle) / m_steps;
    }
    if (std::fabs(m_angle) == static_cast<float>(2 * std::numbers::pi))
        rings.back() = profile; // a full turn ends where it began: rounding would leave a seam

    Surface surface(rings);
    for (unsigned int k = 0; k < m_steps; ++k)
        for (unsigned int i = last; i-- > 0;)
            if (winding)
                surface.addQuad(rings, {{k, i + 1}, {k + 1, i + 1}, {k + 1, i}, {k, i}}, winding);
            else
                surface.addQuad(rings, {{k + 1, i + 1}, {k, i + 1}, {k, i}, {k + 1, i}}, winding);
    surface.giveVertices(*this);

    const auto normalOf = [&](unsigned int band, unsigned int row) { return surface.quads[band * last + row].normal; };
    switch (static_cast<unsigned int>(type)) {
    case Mesh: // the order of the rows puts the front of the faces on the side of their normals
        m_type = QuadMesh;
        m_data1 = last;
        m_data2 = m_steps;
        for (unsigned int row = 0; row <= last; ++row)
            for (unsigned int k = 0; k <= m_steps; ++k)
                surface.index.push_back(surface.numbers[k][winding ? last - row : row]);
        for (unsigned int row = 0; row < last; ++row)
            for (unsigned int k = 0; k < m_steps; ++k)
                surface.normals.push_back(normalOf(k, winding ? row : last - 1 - row));
        break;
    case Strips:
        m_type = RowsTriStrip;
        m_data1 = 3;
        m_data2 = last;
        for (unsigned int row = 0; row < last; ++row)
            for (unsigned int k = 0; k <= m_steps; ++k) {
                const unsigned int upper = surface.numbers[k][last - row], lower = surface.numbers[k][last - row - 1];
                surface.index.push_back(winding ? lower : upper);
                surface.index.push_back(winding ? upper : lower);
                if (k < m_steps)
                    surface.normals.insert(surface.normals.end(), 2, normalOf(k, row));
            }
        break;
    case Triangles:
    case Quads:
        m_data1 = type == ZenRevolutionTriangles ? 3 : 4;
        surface.addSingleFaces(type);
        break;
    default:
        return;
    }
    surface.giveFaces(*this);
}

// Extrusions.

ZenExtrusion::ZenExtrusion(ZenPolygon* profile, ZenPolygon* path, ZenExtrusionType type) :
    ZenSeries(Faces, 4, 0), m_profile(profile), m_path(path), m_extrusion(type)
{
    ZenExtrusion::extrude(type, 1);
}

ZenExtrusion::ZenExtrusion(ZenPolygon* profile, const Zen3dPoint& from, const Zen3dPoint& to, ZenExtrusionType type) :
    ZenSeries(Faces, 4, 0), m_profile(profile), m_path(std::make_unique<ZenPolygon>()), m_extrusion(type)
{
    m_path->setNonIndexed(new ZenShare(2, new Zen3dPoint[2]{from, to}, 1, 1), nullptr, nullptr, nullptr, nullptr);
    ZenExtrusion::extrude(type, 1);
}

ZenExtrusion::ZenExtrusion(const ZenExtrusion& other) :
    ZenSeries(other), m_profile(copyOf(other.m_profile)), m_path(copyOf(other.m_path)), m_extrusion(other.m_extrusion),
    m_winding(other.m_winding)
{
    computeBBox();
}

const char* ZenExtrusion::className() const
{
    return "Extrusion";
}

ZenExtrusion* ZenExtrusion::copy() const
{
    return new ZenExtrusion(*this);
}

void ZenExtrusion::write(ZenOStream& out) const
{
    if (!m_profile || !m_path) {
        out.writeComments("ZenExtrusion description", 1);
        ZenError("ZenExtrusion::write : Bad profil or sweep slot. \n");
        return;
    }
    writeBlock(out, "ZenExtrusion description", m_extrusion, m_winding);
    out << *m_profile << *m_path;
}

ZenExtrusion::ZenExtrusion(ZenIStream& in) : ZenSeries(Faces, 4, 0)
{
    if (!readBegin(in, "ZenExtrusion"))
        return;
    unsigned long type = ZenExtrusionStrips;
    in >> type >> m_winding;
    m_extrusion = ZenExtrusionType(type);
    m_profile = readOutline(in);
    m_path = readOutline(in);
    if (m_profile && m_path && mayHaveFaces(in, m_profile->vertexCardinal(), m_path->vertexCardinal(), "ZenExtrusion"))
        ZenExtrusion::extrude(m_extrusion, m_winding);
    readEnd(in, "ZenExtrusion");
}

namespace {

using Directions = std::vector<Zen3dVector>;

float angleBetween(const Zen3dVector& a, const Zen3dVector& b) // in radians
{
    return std::atan2(a.cross(b).length(), a.dot(b));
}

// What becomes of an axis of the profile at a corner, if the profile turns only as far as the path.
Zen3dVector carried(const Zen3dVector& axis, const Zen3dVector& before, const Zen3dVector& after)
{
    const Zen3dVector across = before.cross(after);
    if (across.length() < 1e-4f) { // straight on or back
        const Zen3dVector beside = ZenUnitVector(axis - after * after.dot(axis));
        return before.dot(after) < 0 ? beside * -1 : beside;
    }
    const Zen3dVector hinge = ZenUnitVector(across);
    return hinge * hinge.dot(axis) + hinge.cross(after) * hinge.cross(before).dot(axis);
}

// Nobody tells which axis of the world is the height, so framesAlong() tries both Y and Z, and judges by how odd the
// profile would lie. With the weights below, most roofs, stairs, fences, arches and pipes lie as they are meant,
// whichever way they lead.

bool isUpright(const Zen3dVector& way, const Zen3dVector& up)
{
    return std::fabs(up.dot(way)) > 0.917f; // steeper than 66 degrees
}

// The profile's level axis on the first segment that is not upright.
Zen3dVector firstLevelAxis(const Directions& ways, const Zen3dVector& up)
{
    const auto level = std::ranges::find_if_not(ways, [&](const Zen3dVector& way) { return isUpright(way, up); });
    const Zen3dVector axis = up.cross(level == ways.end() ? ways[0] : *level);
    if (axis.length() < 1e-5f) // a plumb post: all sides are alike
        return {up.y, up.z, 0};
    return ZenUnitVector(axis);
}

// The profile's level axis on each segment of the path. An upright segment takes over that of its neighbour.
Directions levelAxesAlong(const Directions& ways, const Zen3dVector& up)
{
    Directions axes;
    Zen3dVector axis = firstLevelAxis(ways, up);
    for (const Zen3dVector& way : ways) {
        if (!isUpright(way, up))
            axis = up.cross(way);
        axes.push_back(ZenUnitVector(axis - way * way.dot(axis)));
    }
    return axes;
}

// The most that the profile turns about the path at a corner. What goes beyond the bend of the path weighs most.
float twistOf(const Directions& axes, const Directions& ways)
{
    float most = 0;
    for (std::size_t k = 1, corner = 0; k < ways.size(); ++k) {
        const float bend = angleBetween(ways[corner], ways[k]),
                    turn = angleBetween(carried(axes[corner], ways[corner], ways[k]), axes[k]);
        most = std::max(most, turn / 5 + std::max(turn - 0.65f * bend, 0.f));
        if (bend > 0.3f) // the small bends of a curve count together, however finely it is drawn
            corner = k;
    }
    return most;
}

// How unlikely it is that this height was meant: the twist of the profile, times the range of the slopes.
float oddnessOf(const Directions& axes, const Directions& ways, const Zen3dVector& up, float oddnessOfArches)
{
    const Zen3dVector first = firstLevelAxis(ways, up);
    float lowest = 1, highest = -1, aside = 0; // aside: from a straight line, seen from above
    for (const Zen3dVector& way : ways) {
        lowest = std::min(lowest, up.dot(way));
        highest = std::max(highest, up.dot(way));
        aside = std::max(aside, up.cross(way).cross(first).length());
    }
    const float range = highest - lowest, oddness = twistOf(axes, ways) * (range + 0.01f);
    if (std::ranges::none_of(ways, [&](const Zen3dVector& way) { return isUpright(way, up); }))
        return oddness;
    const bool isArch = aside < 0.05f; // or a lamp post or a handrail, but no pipe
    return std::max(oddness, range * (isArch ? oddnessOfArches : 1));
}

// How the profile lies on each segment of the path. The height is Z, unless Y is less than half as odd. If both are
// odd, the path is a pipe, and the profile turns only as far as the path.
std::vector<Zen3dMatrix> framesAlong(const Outline& path)
{
    Directions ways;
    for (std::size_t k = 1; k < path.size(); ++k)
        ways.push_back(path[k] == path[k - 1] ? Zen3dVector(0, 0, 1) : ZenUnitVector(path[k] - path[k - 1]));
    const Zen3dVector upY(0, 1, 0), upZ(0, 0, 1);
    const Directions axesOnY = levelAxesAlong(ways, upY);
    Directions axesOnZ = levelAxesAlong(ways, upZ);
    // What could be an arch with either height has Z.
    const float oddnessOfY = oddnessOf(axesOnY, ways, upY, 0.05f), oddnessOfZ = oddnessOf(axesOnZ, ways, upZ, 0.005f);
    const bool isPipe = std::min(oddnessOfY, oddnessOfZ) > 0.45f,
               isY = !isPipe && oddnessOfY + 0.0003f < oddnessOfZ / 2; // rounding alone must not tip the profile over
    if (isPipe)
        for (std::size_t k = 1; k < ways.size(); ++k)
            axesOnZ[k] = carried(axesOnZ[k - 1], ways[k - 1], ways[k]);
    std::vector<Zen3dMatrix> frames;
    for (std::size_t k = 0; k < ways.size(); ++k) { // the profile's X is level with Y as the height, else its Y
        const Zen3dVector &z = ways[k], x = isY ? axesOnY[k] : axesOnZ[k].cross(z), y = z.cross(x);
        frames.push_back({x.x, y.x, z.x, 0, x.y, y.y, z.y, 0, x.z, y.z, z.z, 0, 0, 0, 0, 1});
    }
    return frames;
}

// Moves the profile along each segment of the path, so that each of its points draws a line there. At a corner of the
// path, the two lines of a point end where they meet.
std::vector<Outline> sectionsAlong(const Outline& path, const Outline& profile)
{
    const std::vector<Zen3dMatrix> frames = framesAlong(path);
    std::vector<Outline> rings;
    Outline ends;
    for (std::size_t k = 1; k < path.size(); ++k) {
        Outline starts = profile, next = profile;
        for (std::size_t i = 0; i < profile.size(); ++i) {
            frames[k - 1].apply(starts[i]);
            next[i] = starts[i] + static_cast<Zen3dVector>(path[k]);
            starts[i] = starts[i] + static_cast<Zen3dVector>(path[k - 1]);
            if (k == 1)
                continue;
            const Zen3dPoint before = rings.back()[i];
            const Zen3dVector along = ends[i] - before, other = starts[i] - next[i], across = along.cross(other);
            const float square = across.dot(across);
            starts[i] = square <= 1e-6f * along.dot(along) * other.dot(other)
                            ? ends[i]
                            : before + along * ((next[i] - before).cross(other).dot(across) / square);
        }
        rings.push_back(std::move(starts));
        ends = std::move(next);
    }
    rings.push_back(std::move(ends));
    return rings;
}

// The sections at all points of a path. A point that is repeated, except for rounding, has the same section again: no
// direction leads from one to the other.
std::vector<Outline> sectionsAt(const Outline& path, const Outline& profile)
{
    constexpr float rounding = 5e-7f;
    Outline corners = {path[0]};
    std::vector<std::size_t> numbers;
    for (const Zen3dPoint& point : path) {
        if (!((point - corners.back()).length() <= rounding * static_cast<Zen3dVector>(point).length()))
            corners.push_back(point);
        numbers.push_back(corners.size() - 1);
    }
    if (corners.size() == path.size() || corners.size() < 2)
        return sectionsAlong(path, profile);
    const std::vector<Outline> sections = sectionsAlong(corners, profile);
    std::vector<Outline> rings;
    for (const std::size_t number : numbers)
        rings.push_back(sections[number]);
    return rings;
}

} // namespace

void ZenExtrusion::extrude(ZenExtrusionType type, unsigned long winding)
{
    if (!m_profile || !m_path)
        return;
    if (vertexPoints()) {
        ZenError("ZenExtrusion::sweep : Can't be called twice. \n");
        return;
    }
    const Outline profile = outlineOf(*m_profile), path = outlineOf(*m_path);
    if (profile.size() < 2 || path.size() < 2 || std::uint64_t(profile.size()) * path.size() > kMostFaces) {
        ZenError("ZenExtrusion::sweep : Profil or 'sweep' must be definedby at least two points. \n");
        return;
    }
    const std::vector<Outline> rings = sectionsAt(path, profile);
    const auto columns = static_cast<unsigned int>(profile.size() - 1),
               bands = static_cast<unsigned int>(path.size() - 1);
    Surface surface(rings);
    for (unsigned int i = 0; i < bands; ++i)
        for (unsigned int j = 0; j < columns; ++j)
            if (winding)
                surface.addQuad(rings, {{i + 1, j + 1}, {i + 1, j}, {i, j}, {i, j + 1}}, winding);
            else
                surface.addQuad(rings, {{i + 1, j}, {i + 1, j + 1}, {i, j + 1}, {i, j}}, winding);
    surface.giveVertices(*this);

    const auto normalOf = [&](unsigned int band, unsigned int j) { return surface.quads[band * columns + j].normal; };
    switch (static_cast<unsigned int>(type)) {
    case Mesh:
        m_type = QuadMesh;
        m_data1 = bands;
        m_data2 = columns;
        for (unsigned int row = 0; row <= bands; ++row)
            for (unsigned int j = 0; j <= columns; ++j)
                surface.index.push_back(surface.numbers[winding ? row : bands - row][j]);
        for (unsigned int row = 0; row < bands; ++row)
            for (unsigned int j = 0; j < columns; ++j)
                surface.normals.push_back(normalOf(winding ? row : bands - 1 - row, j));
        break;
    case Strips:
        m_type = RowsTriStrip;
        m_data1 = 3;
        m_data2 = bands;
        for (unsigned int i = 0; i < bands; ++i)
            for (unsigned int j = 0; j <= columns; ++j) {
                surface.index.push_back(surface.numbers[winding ? i + 1 : i][j]);
                surface.index.push_back(surface.numbers[winding ? i : i + 1][j]);
                if (j < columns)
                    surface.normals.insert(surface.normals.end(), 2, normalOf(i, j));
            }
        break;
    case Triangles:
    case Quads:
        m_data1 = type == ZenExtrusionTriangles ? 3 : 4;
        surface.addSingleFaces(type);
        break;
    default:
        return;
    }
    surface.giveFaces(*this);
}
