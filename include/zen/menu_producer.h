#pragma once

#include <zen/geometry2d.h>
#include <zen/producer.h>
#include <zen/watch.h>

class ZenActor;
class ZenKey;
class ZenMenuBar;
class ZenPopupMenu;

// A mode in which the user puts menus together from what lies in the window, by dragging it with the first button:
//
//     a popup menu   onto a label of a menu bar       becomes the menu of that label
//                    onto an item of another menu     becomes the menu of that item
//     a label        onto a label of a menu bar       renames it
//     any actor      onto an item of a popup menu     shows in the item
//
// A double click on a label or an item pulls its menu out into the window again.
class ZenMenuProducer : public ZenProducer {
public:
    explicit ZenMenuProducer(ZenStage* stage, ZenProducer* previous = nullptr);

    unsigned long input2d(const ZenEvent& event) override;
    void expose2d(const Zen2dRegion* region) override;
    void abort() override;
    void init() override;
    const char* className() const override;

    // What a release does. The index is that of the label or the item; with -1 nothing happens.
    virtual void validate(ZenMenuBar* bar, ZenPopupMenu* menu, short index);
    virtual void validate(ZenPopupMenu* target, ZenPopupMenu* menu, short index);
    virtual void validate(ZenMenuBar* bar, ZenActor* actor, short index);
    virtual void validate(ZenPopupMenu* target, ZenActor* actor, short index);

private:
    ZenActor* actorUnder(const Zen2dPoint& point) const;
    unsigned long press(const Zen2dPoint& point);
    unsigned long drag(const Zen2dPoint& point);
    unsigned long release();
    unsigned long pullOutAt(const Zen2dPoint& point);
    void pullOut(const ZenPopupMenu* menu, const Zen2dPoint& place, ZenKey* callbackName);

    bool m_dragging = false;
    ZenWatch<ZenActor> m_source, m_target; // the target is a menu bar or a popup menu
    short m_index = -1;                    // in the target
    Zen2dPoint m_start, m_current;         // in the window, like the next two
    Zen2dRect m_sourceBox, m_targetBox;    // around what is dragged, and the label or item: empty for none
};
