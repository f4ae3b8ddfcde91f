/*
 * Lets the user build menus with the mouse. press() notes the actor under the pointer, drag() the
 * bar or popup menu aimed at and the index there, and release() hands both to the validate() that
 * fits their types: a popup menu becomes a submenu, another actor gives its label or a copy of
 * itself. A multiple click takes the other way and pulls a submenu out into the stage. The arrow
 * and the boxes are drawn in XOR mode, so expose() has to run with the old fields before they
 * change and with the new ones after.
 */
#include "editing/gesture.h"

#include <zen/director.h>
#include <zen/makeup.h>
#include <zen/menu_bar.h>
#include <zen/menu_producer.h>
#include <zen/outline.h>
#include <zen/rounding.h>

#include <cmath>

namespace {

Zen2dPoint rightOf(const Zen2dRect& box)
{
    return {box.right(), box.y};
}

Zen2dPoint below(const Zen2dRect& box)
{
    return {box.x, box.bottom()};
}

constexpr int kDot = 5, kHeadLength = 20, kHeadHalfWidth = 16; // of the arrow that follows the pointer

template<class Menu> // whether a menu bar or a popup menu has this label or item
bool has(const Menu* menu, short index)
{
    return index >= 0 && index < menu->count();
}

} // namespace

ZenMenuProducer::ZenMenuProducer(ZenStage* stage, ZenProducer* previous) : ZenProducer(stage, previous) {}

const char* ZenMenuProducer::className() const
{
    return "MakeMenu";
}

ZenActor* ZenMenuProducer::actorUnder(const Zen2dPoint& point) const
{
    return stage()->contains(point, toStage(), 0, nullptr);
}

unsigned long ZenMenuProducer::input2d(const ZenEvent& event)
{
    const ZenFeedbackScope scope;
    const Zen2dPoint point(event.x, event.y);
    const bool isOurs = event.code == ZenButton1;
    switch (event.type) {
    case ZenButtonDown:
        return isOurs ? press(point) : 0;
    case ZenButtonDragged:
        return isOurs ? drag(point) : 1;
    case ZenButtonUp:
        return isOurs && m_dragging ? release() : 1;
    case ZenMultiClick:
        return isOurs ? pullOutAt(point) : 0;
    default:
        return 0;
    }
}

unsigned long ZenMenuProducer::press(const Zen2dPoint& point)
{
    // Also clears the fields, so a press on the empty background leaves nothing to drag.
    abort(); // in case the last release was lost
    ZenActor* const actor = actorUnder(point);
    if (!actor)
        return 0;
    m_dragging = true;
    m_source = actor;
    m_sourceBox = actor->bbox2d(toStage()).grown(2);
    // While both points are equal, expose2d() draws nothing; a plain click thus shows no arrow.
    m_start = m_current = point;
    return 1;
}

unsigned long ZenMenuProducer::drag(const Zen2dPoint& point)
{
    // Erases the old arrow by drawing the same figure again, which works only while the fields are
    // unchanged.
    expose();
    m_current = point;
    m_target = nullptr;
    m_targetBox = {};
    m_index = -1;
    ZenActor* const actor = actorUnder(point);
    // The target is set even where the menu has no item; release() then changes nothing, as
    // validate() tests the index. Only a real item of another actor gets an outline.
    const auto aimAt = [&](const auto* menu) {
        m_target = actor;
        m_index = menu->pointToPosition(point, toStage());
        if (has(menu, m_index) && actor != m_source.get())
            m_targetBox = menu->itemBBox(static_cast<unsigned short>(m_index), toStage());
    };
    // A popup menu cannot be its own target, as it would become its own submenu.
    if (const auto* bar = dynamic_cast<ZenMenuBar*>(actor))
        aimAt(bar);
    else if (const auto* menu = dynamic_cast<ZenPopupMenu*>(actor); menu && actor != m_source.get())
        aimAt(menu);
    expose();
    return m_target ? 1 : 0;
}

unsigned long ZenMenuProducer::release()
{
    // Taken before ZenFinish(), so that the rest needs no field of this producer. The watches tell
    // whether the two actors are still there.
    const ZenWatch<ZenActor> watchedSource(m_source), watchedTarget(m_target);
    const short index = m_index;
    if (!ZenFinish(this))
        return 1;
    ZenActor *const source = watchedSource.get(), *const target = watchedTarget.get();
    if (!isHere(source) || !isHere(target))
        return 0;
    auto* const menu = dynamic_cast<ZenPopupMenu*>(source);
    if (auto* const bar = dynamic_cast<ZenMenuBar*>(target))
        menu ? validate(bar, menu, index) : validate(bar, source, index);
    else if (auto* const other = dynamic_cast<ZenPopupMenu*>(target))
        menu ? validate(other, menu, index) : validate(other, source, index);
    return 1;
}

// The menu itself goes into the bar, without a copy. In the stage it had given up its own window,
// see ZenPopupMenu::setStage(), so ZenInitPopupMenu() prepares it again once it has been removed.
void ZenMenuProducer::validate(ZenMenuBar* bar, ZenPopupMenu* menu, short index)
{
    if (!has(bar, index))
        return;
    ZenStage* const stage = this->stage();
    stage->beginDrawing();
    menu->setSelected(0);
    stage->remove(menu, 0);
    ZenInitPopupMenu(menu);
    bar->setSubMenu(static_cast<unsigned short>(index), menu);
    stage->flushDrawing(1);
}

void ZenMenuProducer::validate(ZenPopupMenu* target, ZenPopupMenu* menu, short index)
{
    if (!has(target, index))
        return;
    ZenStage* const stage = this->stage();
    stage->beginDrawing();
    target->hide(); // also hides the menu that it has opened
    // The item gets a copy, which must be made before the menu leaves the stage. A first submenu
    // also widens the target by the arrow column, hence computeBBox().
    target->getItem(static_cast<unsigned short>(index))->setMenu(menu, 1);
    stage->remove(menu, 1);
    target->computeBBox();
    stage->flushDrawing(1);
}

void ZenMenuProducer::validate(ZenMenuBar* bar, ZenActor* actor, short index)
{
    if (!has(bar, index))
        return;
    // Only the text can go into a bar; the actor stays in the stage. Other types are refused with
    // a bell.
    if (!actor->isSubtypeOf("ZenReliefLabel"))
        return director()->bell(0);
    ZenStage* const stage = this->stage();
    stage->beginDrawing();
    bar->setLabel(static_cast<unsigned short>(index), static_cast<ZenReliefLabel*>(actor)->label());
    bar->fitToContents();
    stage->flushDrawing(1);
}

void ZenMenuProducer::validate(ZenPopupMenu* target, ZenActor* actor, short index)
{
    if (!has(target, index))
        return;
    target->beginDrawing(1);
    // A copy, because the item owns its actor while the dragged one stays in the stage.
    target->getItem(static_cast<unsigned short>(index))->setActor(actor->copy());
    target->computeBBox();
    target->flushDrawing(1);
}

// Returns 1 on each bar and popup menu, even if there is no submenu to pull out, and 0 elsewhere.
unsigned long ZenMenuProducer::pullOutAt(const Zen2dPoint& point)
{
    abort();
    ZenActor* const actor = actorUnder(point);
    ZenStage* const stage = this->stage();
    if (auto* const bar = dynamic_cast<ZenMenuBar*>(actor)) {
        const short index = bar->pointToPosition(point, toStage());
        // Meaningless for an index of -1, and therefore used only after has() has accepted the
        // index.
        const auto label = static_cast<unsigned short>(index);
        if (const ZenPopupMenu* const menu = has(bar, index) ? bar->subMenu(label) : nullptr) {
            stage->beginDrawing();
            // Copied out before the bar lets go of the submenu, which may not exist afterwards.
            // The popup menu below keeps the same order.
            pullOut(menu, below(bar->itemBBox(label, toStage())), menu->getCallbackName());
            bar->setSubMenu(label, nullptr);
            stage->flushDrawing(1);
        }
        return 1;
    }
    if (auto* const from = dynamic_cast<ZenPopupMenu*>(actor)) {
        const short index = from->pointToPosition(point, toStage());
        ZenMenuItem* const item = has(from, index) ? from->getItem(static_cast<unsigned short>(index)) : nullptr;
        if (item && item->menu()) {
            stage->beginDrawing();
            pullOut(item->menu(), rightOf(from->itemBBox(static_cast<unsigned short>(index), toStage())), nullptr);
            from->hide();
            item->setMenu(nullptr, 0);
            from->computeBBox();
            stage->flushDrawing(1);
        }
        return 1;
    }
    return 0;
}

// Puts a copy of the menu into the stage, with its corner at a point of the window.
void ZenMenuProducer::pullOut(const ZenPopupMenu* menu, const Zen2dPoint& place, ZenKey* callbackName)
{
    auto* const copy = static_cast<ZenPopupMenu*>(menu->copy());
    if (callbackName)
        copy->setCallbackName(callbackName);
    copy->computeBBox(); // the items may have changed since the menu was shown
    // The place is in window coordinates, the box in those of the stage, so the place is
    // transformed back before the distance is taken.
    const Zen2dPoint from = copy->bbox2d(nullptr), to = ZenTransformedBack(place, toStage());
    copy->apply2d(Zen2dMatrix(ZenBetween(from, to)));
    stage()->deSelect();
    stage()->append(copy, 0);
}

void ZenMenuProducer::expose2d(const Zen2dRegion* region)
{
    // Also keeps the way below from being 0, by which along() would divide.
    if (!m_dragging || m_current == m_start)
        return;
    Zen2dPoint head[3];
    // The size of arrow heads is global, so it is changed for this one head and put back at once.
    const int length = Zenarrow_deltax, halfWidth = Zenarrow_deltay;
    ZenSetArrowDelta(kHeadLength, kHeadHalfWidth);
    ZenComputeArrow(m_start, m_current, 1, head);
    Zenarrow_deltax = length;
    Zenarrow_deltay = halfWidth;

    const ZenCanvas* const canvas = stage();
    ZenMakeUp* const makeUp = director()->wideMakeUp();
    const ZenDrawingScope drawing(stage(), region);
    makeUp->setMode(ZenDrawXor);
    canvas->arc(makeUp, {m_start.x - kDot, m_start.y - kDot, 2 * kDot, 2 * kDot}, 0, 360, 1, nullptr);
    canvas->polyLine(makeUp, 3, head, 1, nullptr);
    const double dx = m_current.x - m_start.x, dy = m_current.y - m_start.y, way = std::hypot(dx, dy);
    const auto along = [&](double distance) {
        return Zen2dPoint(ZenRound(m_start.x + dx * distance / way), ZenRound(m_start.y + dy * distance / way));
    };
    // The line runs between the dot and the head only, because a part that is drawn twice vanishes.
    if (way > kDot + kHeadLength)
        canvas->line(makeUp, along(kDot), along(way - kHeadLength), nullptr);
    for (const Zen2dRect& box : {m_sourceBox, m_targetBox})
        if (box.w)
            canvas->rectangle(makeUp, box, 0, nullptr);
    // The makeup belongs to the director and is used by others, so it must not stay in XOR mode.
    makeUp->setMode(ZenDrawCopy);
}

void ZenMenuProducer::abort()
{
    const ZenFeedbackScope scope;
    // Has to come before init(), which clears the points and boxes needed to erase the arrow.
    expose();
    init();
}

void ZenMenuProducer::init()
{
    m_dragging = false;
    m_source = m_target = nullptr;
    m_index = -1;
    m_start = m_current = {};
    m_sourceBox = m_targetBox = {};
}
