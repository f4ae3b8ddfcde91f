#pragma once

class ZenView;

// Stands around requests that move, raise, show or hide a window. Meanwhile, no ghost is drawn there: a window that
// moves would take a part of it along, and one that vanishes would leave a gap, which erasing the ghost fills. The
// ghosts are further down, in stage/ghost.cpp.
class ZenGhostPause {
public:
    explicit ZenGhostPause(const ZenView* changed);
    ZenGhostPause(); // while a view draws that is no stage; it may vanish meanwhile
    ~ZenGhostPause();
    ZenGhostPause(const ZenGhostPause&) = delete;
    ZenGhostPause& operator=(const ZenGhostPause&) = delete;

    // How many requests went to the window manager. It answers them later, when the ghost is there again. So after a
    // drag with such requests, the whole screen is redrawn.
    static unsigned long late();
};
