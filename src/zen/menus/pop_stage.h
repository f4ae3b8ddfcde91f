#pragma once

#include <zen/stage.h>

class ZenPopupMenu;

// The window of a popup menu. All its input goes to the menu, or to the menu that has opened it, wherever the pointer
// is.
class ZenPopStage : public ZenStage {
public:
    ZenPopStage(ZenDirector* director, ZenPopupMenu* menu);
    ~ZenPopStage() override;

    const char* className() const override;
    unsigned long isAMenu() const override; // a closing director leaves the window to its menu
    void handleInput(const ZenEvent& event) override;
    void handleQuit() override;
    void unGrab() override; // releases the pointer only if this window holds it

    void giveToMenu(const ZenEvent& event);
    ZenPopupMenu* menu() const { return m_menu; }
    static ZenPopupMenu* firstOf(ZenPopupMenu* menu); // of the menus that have opened each other up to this one

private:
    ZenPopupMenu* m_menu;
};

void ZenPassToMenu(ZenPopupMenu* menu, const ZenEvent& event); // for an event of another window

bool ZenHasOpenMenu(const ZenActor* carrier);

// Whether the event is over a menu that the actor has opened, or over a menu that was opened from there.
bool ZenIsOverOpenMenu(const ZenActor* carrier, const ZenEvent& event);

// Whether the pointer is still close to the last press. A press may open a menu under the pointer, where a trembling
// hand must not choose an item.
bool ZenIsStillAtPress(const ZenEvent& event, const ZenDirector* director);
