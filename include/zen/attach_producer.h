#pragma once

#include <zen/actor.h>
#include <zen/event.h>
#include <zen/geometry2d.h>
#include <zen/producer.h>
#include <zen/watch.h>

#include <memory>

class ZenAttachHook;
class ZenPopupMenu;

// An editing mode for attachments. While the mode is on, the window shows how the selected actors follow a resize. The
// user changes this in a menu of the actor, or drags the arrow head of a side that is fixed and elastic.
class ZenAttachmentProducer : public ZenProducer {
public:
    explicit ZenAttachmentProducer(ZenStage* stage, ZenProducer* previous = nullptr); // off
    ~ZenAttachmentProducer() override;

    unsigned long on(unsigned long on); // returns the new state
    unsigned long isOn() const { return m_on; }

    void abort() override;
    const char* className() const override;
    void setStage(ZenStage* stage) override;

    virtual void activate2d(ZenActor* actor, ZenPosition side, ZenActorAttachment kind, unsigned long distance);
    virtual void initMenu(ZenActor* actor); // makes the menu, and checks what holds for the actor

    ZenPopupMenu* menu() const { return m_menu.get(); } // null until it is needed

    unsigned short menuButtons = ZenButton2 | ZenButton3; // bits of ZenModifier

private:
    friend class _ZenItemCallback;

    unsigned long input(const ZenEvent& event) override;
    void makeMenu();
    void choose(); // does what the selected item says
    void detach(ZenActor* actor);
    bool isMenuShown() const;
    unsigned long press(const ZenEvent& event);
    unsigned long drag(const ZenEvent& event);
    unsigned long release(const ZenEvent& event);

    unsigned long m_on = 0;
    std::unique_ptr<ZenAttachHook> m_hook;
    std::unique_ptr<ZenPopupMenu> m_menu;
    ZenWatch<ZenActor> m_actor;      // whose menu is open, or whose arrow head is dragged
    ZenPosition m_side = ZenNowhere; // whose arrow head is dragged
    long m_longest = 0;              // the largest distance that is possible
    Zen2dPoint m_previous;           // where the pointer was, in the actors' coordinates
};
