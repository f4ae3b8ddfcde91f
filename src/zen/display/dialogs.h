#pragma once

class ZenDirector;
class ZenView;

// Dialogs and popup menus belong to whoever made them, on the stack for example, and may outlive their director. When
// it closes, dialogs that are open end as cancelled, while all that they may look at is there, and in the end each
// dialog and menu lets go of what is the director's.
void ZenCancelDialogs(const ZenDirector* director);
void ZenReleaseDialogs(const ZenDirector* director);
void ZenReleaseMenus(const ZenDirector* director);

// The dialog that holds the pointer while it waits, and gets it back from menus and dialogs that it opens. Null for
// none.
ZenView* ZenPointerHolder(const ZenDirector* director);
