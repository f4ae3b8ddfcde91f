#pragma once

#include <zen/ghost.h>

class ZenDirector;

// The window of a ghost that leaves the window of its actor. Desktops that put the screen together from pictures of the
// windows lose what is drawn across them.
class ZenFloatingPicture {
public:
    explicit ZenFloatingPicture(ZenDirector* director);
    ~ZenFloatingPicture();
    ZenFloatingPicture(const ZenFloatingPicture&) = delete;
    ZenFloatingPicture& operator=(const ZenFloatingPicture&) = delete;

    // With its origin at this place of the screen. Draws the picture only if its area is new, or the number of changes
    // that there have been.
    void show(const ZenGhost::Picture& picture, const Zen2dPoint& place, unsigned long changes);

private:
    ZenUse<ZenBitmap> draw(); // null: nothing is to be seen

    ZenWatch<ZenDirector> m_director;
    ZenGhost::Picture m_picture{};
    unsigned long m_changes = 0;
    Zen2dRect m_part; // that the window holds: a picture may be far larger than the screen
    int m_screenWidth, m_screenHeight;
    unsigned long m_window;
};
