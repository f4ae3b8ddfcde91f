/*
 * Switches an OpenGL capability by a flag and loads a matrix in column order, leaving that matrix
 * mode selected.
 */
#pragma once

#include <zen/geometry3d.h>

#include <GL/gl.h>

// Short forms of OpenGL calls.

inline void ZenEnable(GLenum capability, bool on)
{
    on ? glEnable(capability) : glDisable(capability);
}

inline void ZenLoadMatrix(GLenum mode, const Zen3dMatrix& matrix)
{
    float columns[16];
    matrix.transpose(columns);
    glMatrixMode(mode);
    glLoadMatrixf(columns);
}
