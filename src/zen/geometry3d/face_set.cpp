/*
 * Holds the faces of a set and a bounding box around them. The set owns its faces: insert() and
 * add() take over a pointer, which must not be null, and copying the set copies each face. Both
 * widen the box as a face comes in, while computeBBox() builds it anew from all faces.
 */
#include <zen/face_set.h>
#include <zen/report.h>

#include <cstdarg>

ZenFaceSet::ZenFaceSet(unsigned int count, ...)
{
    va_list faces;
    va_start(faces, count);
    for (unsigned int i = 0; i < count; ++i)
        add(va_arg(faces, ZenFace*));
    va_end(faces);
}

ZenFaceSet::ZenFaceSet(const ZenFaceSet& other)
{
    for (const auto& face : other.m_faces)
        add(new ZenFace(*face));
}

ZenFaceSet::~ZenFaceSet() = default;

const char* ZenFaceSet::className() const
{
    return "FaceSet";
}

void ZenFaceSet::insert(ZenFace* face)
{
    m_faces.emplace_front(face);
    include(*face);
}

void ZenFaceSet::add(ZenFace* face)
{
    m_faces.emplace_back(face);
    include(*face);
}

// Has to run after the face is in m_faces, since a size of 1 marks the first face.
void ZenFaceSet::include(const ZenFace& face)
{
    // The volume of an empty set is at the origin, and extending it would keep the origin inside.
    m_volume = m_faces.size() == 1 ? face.bbox3d() : m_volume.extendBy(face.bbox3d());
}

void ZenFaceSet::computeBBox()
{
    if (m_faces.empty())
        return;
    m_volume = m_faces.front()->bbox3d();
    for (std::size_t i = 1; i < m_faces.size(); ++i)
        m_volume.extendBy(m_faces[i]->bbox3d());
}

void ZenFaceSet::print() const
{
    ZenPrint("Begin ZenFaceSet (n = %d) :\n\n", static_cast<int>(m_faces.size()));
    for (const auto& face : m_faces) {
        face->print();
        ZenPrint("\n");
    }
    ZenPrint("End ZenFaceSet.\n");
}
