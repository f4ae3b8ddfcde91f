#pragma once

#include <zen/view.h>

// Whether drawing in a window is in vain: the server keeps no picture of a hidden or minimised window, and asks for a
// complete redraw when the window is shown.
inline bool ZenIsHidden(const ZenView* view)
{
    while (view && view->isMapped())
        view = view->parent();
    return view;
}

// The same for a window inside that of another program, which does not tell when it hides its own. Asks the server.
bool ZenIsHiddenByOthers(const ZenView* view);

// How many times the server has asked for a redraw and the program has not read it yet. It may draw all through a long
// calculation, in which the user has minimised the window and opened it again.
unsigned int ZenUnreadExposures(const ZenView* view);
