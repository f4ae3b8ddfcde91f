#pragma once

#include <zen/view.h>

// Whether a window is hidden or minimised, as far as events have been read. The user may have opened it again since.
inline bool ZenSeemsHidden(const ZenView* view)
{
    while (view && view->isMapped())
        view = view->parent();
    return view;
}

// Whether drawing in a window is in vain: the server keeps no picture of a hidden or minimised window, and asks for a
// complete redraw when the window is shown.
bool ZenIsHidden(const ZenView* view);

// The same for a window inside that of another program, which does not tell when it hides its own. Asks the server.
bool ZenIsHiddenByOthers(const ZenView* view);
