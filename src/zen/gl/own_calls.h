#pragma once

#include "gl/scene_gl.h"

// While it lives, an application may set OpenGL as it likes: afterwards all is as it was.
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

// Whether OpenGL is another one after what the display list draws. Nobody sees it drawn.
bool ZenChangesGl(ZenSceneGl& gl, unsigned int list);
