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
