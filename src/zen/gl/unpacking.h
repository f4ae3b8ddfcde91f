#pragma once

#include <GL/gl.h>

// Until the end of the scope, OpenGL reads images whose rows follow each other without a gap.
class ZenUnpacking {
public:
    ZenUnpacking()
    {
        glPushClientAttrib(GL_CLIENT_PIXEL_STORE_BIT);
        for (GLenum parameter : {GL_UNPACK_SWAP_BYTES, GL_UNPACK_LSB_FIRST, GL_UNPACK_ROW_LENGTH, GL_UNPACK_SKIP_ROWS,
                                 GL_UNPACK_SKIP_PIXELS})
            glPixelStorei(parameter, 0);
        glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    }
    ~ZenUnpacking() { glPopClientAttrib(); }
    ZenUnpacking(const ZenUnpacking&) = delete;
    ZenUnpacking& operator=(const ZenUnpacking&) = delete;
};
