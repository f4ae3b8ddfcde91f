#pragma once

#include "gl/scene_gl.h"

#include <array>

// Restores the state of OpenGL at the end of its scope, whatever an application has changed.
class ZenKeptGl {
public:
    explicit ZenKeptGl(ZenSceneGl& gl);
    ~ZenKeptGl();
    ZenKeptGl(const ZenKeptGl&) = delete;
    ZenKeptGl& operator=(const ZenKeptGl&) = delete;

private:
    void restoreProjection() const;

    ZenGlPen& m_pen;
    const ZenGlPen::Known m_known;
    const bool m_records, m_fits;
    std::array<float, 16> m_projection{};
};

// Draws a display list, and tells whether that changes the state of OpenGL, which is then restored.
bool ZenDrawChangesGl(ZenSceneGl& gl, unsigned int list);
