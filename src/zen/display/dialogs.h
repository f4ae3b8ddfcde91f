#pragma once

class ZenDirector;
class ZenView;

// The application owns its dialogs and popup menus, which may outlive their director. A director that closes first
// cancels all open dialogs, while the resources still exist. In the end, dialogs and menus release what belongs to the
// director.
void ZenCancelDialogs(const ZenDirector* director);
void ZenReleaseDialogs(const ZenDirector* director);
void ZenReleaseMenus(const ZenDirector* director);

// The open dialog that holds the pointer, or null: other windows get no clicks. Menus and dialogs that were opened from
// there give the pointer back to this dialog.
ZenView* ZenModalDialog(const ZenDirector* director);
