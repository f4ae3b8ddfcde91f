#pragma once

#include <zen/decor.h>
#include <zen/menu_bar.h>
#include <zen/role.h>

#include <optional>

// Moves and iconifies a decoration by its title. The title of each decoration has a role object of its own. The
// registered role, "DecorTitleBar", is for titles without a decoration, and only shows pressed buttons.
class ZenDecorTitleBarRole : public ZenRole {
public:
    explicit ZenDecorTitleBarRole(ZenDecor* decor = nullptr);

    unsigned long input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage) override;
    const char* className() const override;

    virtual void validate(ZenActor* title, ZenStage* stage); // called after each release that does not iconify

private:
    void show(ZenDecorTitleBar* title, ZenDecorTitleBar::Part pressed, ZenStage* stage);

    ZenWatch<ZenActor> m_decor;
    ZenMoveRole m_move;
    bool m_isMoving = false;
};

// "DecorReshape": drags the border. Meanwhile the title shows the size of the interior.
class ZenDecorReshapeRole : public ZenRole {
public:
    unsigned long input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage) override;
    const char* className() const override;
    unsigned long allowPointerMoved() const override;

    virtual void validate2d(ZenActor* actor, ZenStage* stage, const Zen2dRect& rect); // resizes it
    virtual void ghost2d(ZenActor* actor, ZenStage* stage);                           // draws or erases the outline

    Zen2dRect compute2d(const ZenActor* actor, const Zen2dMatrix* matrix) const; // where the pointer is now
    void showSizes(ZenDecor* decor);
    void saveTitle(ZenDecor* decor);
    void restoreTitle(ZenDecor* decor);

    bool isReshaping() const { return m_reshaping.get() != nullptr; }
    void stop(); // the decoration stays as it is

    unsigned long live = 1; // 0: an outline follows the pointer until the release

private:
    unsigned long press(ZenDecor* decor, const Zen2dPoint& point, ZenStage* stage);
    void relabel(ZenDecor* decor, const char* title);

    ZenWatch<ZenActor> m_reshaping;
    std::optional<ZenText> m_title;      // the title's own text, while it shows the size
    Zen2dPoint m_current;                // in the stage's coordinates
    ZenPosition m_position = ZenNowhere; // the sides of the decoration that are dragged
    ZenGhost m_ghost;
};

// "Decor": passes each event to the part of the decoration that it is for.
class ZenDecorRole : public ZenRole {
public:
    unsigned long input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage) override;
    const char* className() const override;
    unsigned long allowPointerMoved() const override;

    ZenButtonMenuRole* menuRole() { return &m_menu; } // with setMenu(), the left button of all titles has a menu

private:
    ZenScrollBar* barFor(ZenDecor* decor, const ZenEvent& event, ZenStage* stage);

    ZenDecorReshapeRole m_reshape;
    ZenMoveRole m_move;
    ZenButtonMenuRole m_menu;
    ZenWatch<ZenActor> m_pressedBar; // which also gets the drag and the release, wherever they are
};

// Whether a press is on the menu button of a title, and the role has a menu for it.
unsigned long _ZenInMenuOfTitleBar(ZenActor* title, const ZenEvent& event, ZenStage* stage, ZenButtonMenuRole* menu);

using zeninitZenDecorTitleBarRole = ZenRoleRegistration<ZenDecorTitleBarRole>;
using zeninitZenDecorReshapeRole = ZenRoleRegistration<ZenDecorReshapeRole>;
using zeninitZenDecorRole = ZenRoleRegistration<ZenDecorRole>;
