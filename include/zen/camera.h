#pragma once

#include <zen/attributes.h>
#include <zen/geometry3d.h>

class ZenCamera;

// The full angle, in degrees, under which something of this size is seen from this distance.
double ZenCalculateAngle(const float& size, const float& distance);

// The owner of a camera, such as a scene. The owner hears of each change, and knows what there is to look at.
class ZenCameraOwner {
public:
    virtual void updateSceneOrientation(const ZenCamera* camera) = 0;
    virtual void updateSceneMapping(const ZenCamera* camera) = 0;
    virtual void updateSceneRatio(const ZenCamera* camera) = 0;

    virtual unsigned long cameraContents(Zen3dVolume& contents) const = 0; // 0 when there is no world
    virtual const Zen3dMatrix& windowToDevice() const = 0; // from pixels to the cube of -1 to 1 that the camera maps to

    // Go around several changes, which are then drawn once.
    virtual unsigned long beginCameraChange() = 0; // 0 when a change is going on already
    virtual void endCameraChange() = 0;

protected:
    ~ZenCameraOwner() = default;
};

// The point from which a scene is seen, and how it is projected.
class ZenCamera {
public:
    ZenCamera();                       // see defaultCamera()
    ZenCamera(const ZenCamera& other); // the copy has no owner
    ZenCamera& operator=(const ZenCamera&) = delete;
    virtual ~ZenCamera();

    virtual void defaultCamera(); // from (0, 0, 1) to the origin, parallel, 2 wide and high

    virtual void lookAt(const Zen3dPoint& eye, const Zen3dPoint& at, const Zen3dVector& up);
    virtual void lookAt(const float& distance, const double& azimuth, const double& incidence,
                        const double& twist);                    // at the origin
    virtual void lookAt(ZenPosition side, const float distance); // at the centre of the world's contents
    virtual void orientation(const Zen3dMatrix& matrix);         // from the world to the eye, which looks along -z

    // What is seen: an angle of view in degrees and the ratio of width to height, or a viewport on the plane at the
    // near distance. The viewport fits the longer side of the scene's window, and along the shorter side only a part of
    // it is seen: an aspect of 1 is right for every window. After keepRatio(0), the viewport is stretched over the
    // whole window.
    virtual void perspective(const double& fovy, const float& aspect, const float& nearDistance,
                             const float& farDistance);
    virtual void perspective(const Zen3dRect& viewport, const float& nearDistance, const float& farDistance);
    virtual void orthographic(const Zen3dRect& viewport, const float nearDistance, const float farDistance);
    virtual void mapping(const Zen3dMatrix& matrix); // from the eye to the cube of -1 to 1

    virtual void viewAll(const float margin);    // the whole world, from the front
    virtual void keepRatio(unsigned long ratio); // 1 at first: a square stays a square in every window
    virtual void zoom(const float& factor);      // below 1 things grow
    virtual void translate(const float& dx, const float& dy, const float& dz); // moves the world before the eye

    Zen3dPoint position() const;
    Zen3dVector lookAt() const; // a direction of length 1
    Zen3dVector lookUp() const;
    const Zen3dMatrix& orientation() const { return m_orientation; }
    const Zen3dMatrix& mapping() const { return m_mapping; }
    unsigned long perspective() const { return m_perspective; }
    unsigned long ratio() const { return m_ratio; }
    const Zen3dRect& viewport() const { return m_viewport; }
    float nearDistance() const { return m_nearDistance; }
    float farDistance() const { return m_farDistance; }

    // The line of sight through a pixel of the scene. With canonical 1 it runs along -z, whatever the pixel.
    void spawnRay(long x, long y, Zen3dPoint& origin, Zen3dVector& direction, unsigned long canonical) const;

    void print() const;

    ZenCameraOwner* owner() const { return m_owner; }
    void setOwner(ZenCameraOwner* owner) { m_owner = owner; } // the scene calls this

    void markWatched() { m_watched = true; }

private:
    enum class Projection { Orthographic, Perspective };

    void project(Projection projection, const Zen3dRect& viewport, float nearDistance, float farDistance);
    void decomposeOrientation() const;

    unsigned long m_perspective = 0, m_ratio = 0;
    Zen3dRect m_viewport;
    float m_nearDistance = 0, m_farDistance = 0;
    ZenCameraOwner* m_owner = nullptr;
    bool m_watched = false;
    Zen3dMatrix m_orientation, m_mapping;

    // Computed from the orientation when they are needed.
    mutable Zen3dPoint m_position;
    mutable Zen3dVector m_lookAt, m_lookUp;
    mutable unsigned long m_orientationDirty = 0;
};
