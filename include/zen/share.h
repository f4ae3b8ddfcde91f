#pragma once

#include <zen/color.h>
#include <zen/counted.h>
#include <zen/geometry3d.h>

// Whether the edge that starts at a vertex is drawn as a boundary.
class ZenEdge {
public:
    friend constexpr bool operator==(const ZenEdge&, const ZenEdge&) = default;

    unsigned char flag = 1;
};

class ZenTextureUV {
public:
    friend constexpr bool operator==(const ZenTextureUV&, const ZenTextureUV&) = default;

    float u = 0, v = 0;
};

// OpenGL reads arrays of them.
static_assert(sizeof(ZenRGB) == 3 * sizeof(float) && sizeof(ZenEdge) == 1 && sizeof(ZenTextureUV) == 2 * sizeof(float));

// The kinds of array that a share may hold.
enum ZenShareType : unsigned int {
    ZenSharedPoints = 0,
    ZenSharedPoints4d = 1,
    ZenSharedColors = 2,
    ZenSharedNormals = 3,
    ZenSharedEdges = 4,
    ZenSharedTextures = 5,
    ZenSharedIndex = 6
};

// An array that several geometry objects use at once. Each of them locks the share, and the last unLock() deletes it. A
// share that was never locked belongs to whoever made it. An owned array comes from new[].
class ZenShare {
public:
    ZenShare(unsigned int cardinal, Zen3dPoint* points, unsigned long readOnly, unsigned long owned);
    ZenShare(unsigned int cardinal, Zen4dPoint* points, unsigned long readOnly, unsigned long owned);
    ZenShare(unsigned int cardinal, ZenRGB* colors, unsigned long readOnly, unsigned long owned);
    ZenShare(unsigned int cardinal, Zen3dVector* normals, unsigned long readOnly, unsigned long owned);
    ZenShare(unsigned int cardinal, ZenEdge* edges, unsigned long readOnly, unsigned long owned);
    ZenShare(unsigned int cardinal, ZenTextureUV* textures, unsigned long readOnly, unsigned long owned);
    ZenShare(unsigned int cardinal, unsigned int* index, unsigned long readOnly, unsigned long owned);
    virtual ~ZenShare();
    ZenShare(const ZenShare&) = delete;
    ZenShare& operator=(const ZenShare&) = delete;

    virtual void lock();
    virtual void unLock();
    void use() { lock(); } // so that a ZenUse<ZenShare> is one lock
    void release() { unLock(); }
    int lockCount() const { return m_lockCount; }

    void setFlags(unsigned long readOnly, unsigned long owned);
    unsigned long check() const; // warns of other shares over the same memory; 1 when there are none

    unsigned long serial() const { return m_serial; } // each share has its own
    unsigned int cardinal() const { return m_cardinal; }
    ZenShareType type() const { return m_type; }
    unsigned long isReadOnly() const { return (m_flags & ReadOnly) != 0; }

    const void* data() const { return m_data; } // of any type

    // The array, or null when it is of another type.
    Zen3dPoint* points() const { return as<Zen3dPoint>(ZenSharedPoints); }
    Zen4dPoint* points4d() const { return as<Zen4dPoint>(ZenSharedPoints4d); }
    ZenRGB* colors() const { return as<ZenRGB>(ZenSharedColors); }
    Zen3dVector* normals() const { return as<Zen3dVector>(ZenSharedNormals); }
    ZenEdge* edges() const { return as<ZenEdge>(ZenSharedEdges); }
    ZenTextureUV* textures() const { return as<ZenTextureUV>(ZenSharedTextures); }
    unsigned int* index() const { return as<unsigned int>(ZenSharedIndex); }

    // The same for writing: null also when the array is read-only.
    Zen3dPoint* pointsToBeChanged() const { return isReadOnly() ? nullptr : points(); }
    Zen4dPoint* points4dToBeChanged() const { return isReadOnly() ? nullptr : points4d(); }
    ZenRGB* colorsToBeChanged() const { return isReadOnly() ? nullptr : colors(); }
    Zen3dVector* normalsToBeChanged() const { return isReadOnly() ? nullptr : normals(); }
    ZenEdge* edgesToBeChanged() const { return isReadOnly() ? nullptr : edges(); }
    ZenTextureUV* texturesToBeChanged() const { return isReadOnly() ? nullptr : textures(); }
    unsigned int* indexToBeChanged() const { return isReadOnly() ? nullptr : index(); }

private:
    enum Flag : unsigned short { Owned = 2, ReadOnly = 4 };

    ZenShare(ZenShareType type, unsigned int cardinal, void* data, unsigned long readOnly, unsigned long owned);

    template<class Element>
    Element* as(ZenShareType type) const
    {
        return m_type == type ? static_cast<Element*>(m_data) : nullptr;
    }

    ZenShareType m_type;
    void* m_data;
    int m_lockCount = 0;
    unsigned short m_flags = 0;
    unsigned int m_cardinal;
    unsigned long m_serial;
};
