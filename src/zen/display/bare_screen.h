#pragma once

class ZenView;

// Stands around requests that move, raise, show or hide a window. Meanwhile, nothing that is dragged is drawn there: a
// window that moves would take a part of the picture along, and one that vanishes would leave a gap, which erasing the
// picture fills.
class ZenBareScreen {
public:
    explicit ZenBareScreen(const ZenView* changed);
    ZenBareScreen(); // while a view draws that is no stage; it may vanish meanwhile
    ~ZenBareScreen();
    ZenBareScreen(const ZenBareScreen&) = delete;
    ZenBareScreen& operator=(const ZenBareScreen&) = delete;

    // How many requests went to the window manager. It answers them later, when the picture is there again. So after a
    // drag with such requests, the whole screen is redrawn.
    static unsigned long late();
};
