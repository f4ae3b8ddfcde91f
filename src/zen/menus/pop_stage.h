#pragma once

#include <zen/stage.h>

class ZenPopupMenu;

// The window of a popup menu. All its input goes to the menu, wherever the pointer is.
class ZenPopStage : public ZenStage {
public:
    ZenPopStage(ZenDirector* director, ZenPopupMenu* menu);
    ~ZenPopStage() override;

    const char* className() const override;
    unsigned long isAMenu() const override; // a closing director leaves it to its menu
    void handleInput(const ZenEvent& event) override;
    void handleQuit() override;
    unsigned long grab(ZenCursor* cursor) override;
    void unGrab() override; // what it holds, not what a menu bar does

    ZenPopupMenu* menu() const { return m_menu; }

private:
    ZenPopupMenu* m_menu;
    bool m_holdsPointer = false;
};

void ZenPassToMenu(ZenPopupMenu* menu, const ZenEvent& event); // which came to another window

// Of the menus that an actor has opened in a row.
bool ZenIsOverOpenMenu(const ZenActor* carrier, const ZenEvent& event);

// A press may open a menu under the pointer: the hand that trembles then chooses nothing.
bool ZenIsStillAtPress(const ZenEvent& event, const ZenDirector* director);
