#pragma once

#include "gl/scene_gl.h"

// Restores the state of OpenGL at the end of its scope, whatever an application has changed.
class ZenKeptGl {
public:
    explicit ZenKeptGl(ZenSceneGl& gl);
    ~ZenKeptGl();
    ZenKeptGl(const ZenKeptGl&) = delete;
    ZenKeptGl& operator=(const ZenKeptGl&) = delete;

private:
    ZenGlPen& m_pen;
    const ZenGlPen::Known m_known;
    const bool m_records, m_fits;
};

// Whether a display list leaves OpenGL in another state than before. This runs the list without a visible result.
bool ZenChangesGl(ZenSceneGl& gl, unsigned int list);
