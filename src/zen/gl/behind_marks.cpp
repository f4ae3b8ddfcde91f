/*
 * Sets the slope factor of the polygon offset; the destructor sets 1 and 1, not the earlier
 * values.
 */
#include "gl/behind_marks.h"

#include <GL/gl.h>

ZenBehindMarks::ZenBehindMarks(unsigned int pixels)
{
    glPolygonOffset(static_cast<float>(pixels), 1);
}

ZenBehindMarks::~ZenBehindMarks()
{
    glPolygonOffset(1, 1);
}
