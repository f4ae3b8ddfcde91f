#pragma once

#include <zen/actor.h>
#include <zen/event.h>
#include <zen/geometry2d.h>
#include <zen/producer.h>
#include <zen/watch.h>

#include <memory>

class ZenAttachHook;
class ZenPopupMenu;

// While it is on, the window shows how its selected actors follow a resize. A menu on them changes that, and where a
// side is fixed and elastic, so does dragging its arrow head.
class ZenAttachmentProducer : public ZenProducer {
public:
    explicit ZenAttachmentProducer(ZenStage* stage, ZenProducer* previous = nullptr); // off
    ~ZenAttachmentProducer() override;

    unsigned long on(unsigned long on); // what it is then
    unsigned long isOn() const { return m_on; }

    void abort() override;
    const char* className() const override;
    void setStage(ZenStage* stage) override;

    virtual void activate2d(ZenActor* actor, ZenPosition side, ZenActorAttachment kind, unsigned long distance);
    virtual void initMenu(ZenActor* actor); // makes it, and checks what holds for the actor

    ZenPopupMenu* menu() const { return m_menu.get(); } // null until it is needed

    unsigned short menuButtons = ZenButton2 | ZenButton3; // bits of ZenModifier

private:
    friend class _ZenItemCallback;

    unsigned long input(const ZenEvent& event) override;
    void makeMenu();
    void choose(); // what is selected in the menu
    void detach(ZenActor* actor);
    bool isMenuShown() const;
    unsigned long press(const ZenEvent& event);
    unsigned long drag(const ZenEvent& event);
    unsigned long release(const ZenEvent& event);

    unsigned long m_on = 0;
    std::unique_ptr<ZenAttachHook> m_hook;
    std::unique_ptr<ZenPopupMenu> m_menu;
    ZenWatch<ZenActor> m_actor;      // of the menu or the arrow head
    ZenPosition m_side = ZenNowhere; // whose arrow head is dragged
    long m_longest = 0;              // distance that it may get
    Zen2dPoint m_previous;           // in the actors' coordinates
};
