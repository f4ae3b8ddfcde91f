/*
 * Shrinks OpenGL's depth range while an object lives, then sets the full range.
 */
#include "gl/raised.h"

#include <GL/gl.h>

ZenRaised::ZenRaised(float depth, float by)
{
    // Depth 0.5 raised by 0.1 makes the far end 0.8, and 0.5 * 0.8 = 0.4.
    glDepthRange(0, by < depth ? 1 - by / depth : 0);
}

ZenRaised::~ZenRaised()
{
    glDepthRange(0, 1);
}
