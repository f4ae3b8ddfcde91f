#pragma once

struct _XDisplay;

namespace test {

// An X server for this test program alone, with OpenGL and a screen of 1280 x 1024 that nobody sees.
class XServer {
public:
    // Names the server in DISPLAY, for the directors to come. The first call for a depth starts one, which runs until
    // the program ends. The default visual has 24 bits of true colour, or 8 bits and a colormap that can be written.
    static void use(int depth = 24);

    // The test's own connection to the server in use, apart from the application's.
    static _XDisplay* connection();
};

} // namespace test
