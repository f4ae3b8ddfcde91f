/*
 * Lets the user open the list of a combo box, move through it and choose an item by mouse or
 * keyboard. input2d() sorts the events: presses go to press(), while drags, releases and keys
 * mostly go to passOn(), which hands them to the list through SendEvent() and calls take() once an
 * event ends the choice. The flags m_onArrow, m_justOpened, m_usesBar and m_keysSelect carry the
 * effect of one event over to later ones, so a press has to arrive before its drag and release.
 * After a call wrapped in ZenOutlive, the box is touched again only if the result was true.
 */
#include "display/dispatch.h"
#include "display/key_codes.h"
#include "display/state.h"
#include "menus/combo_stage.h"
#include "stage/outlive.h"

#include <zen/director.h>
#include <zen/watch.h>

static const zeninitZenComboRole registration;

namespace {

// The list has a window of its own, so event.x and event.y, which belong to the stage of the box,
// are of no use here. Root position 350, 420 with the window at 300, 400 gives 50, 20.
Zen2dPoint inList(const ZenComboBox* box, const ZenEvent& event)
{
    const Zen2dRect window = box->listStage()->bbox();
    return {event.rootX - window.x, event.rootY - window.y};
}

bool isOverItem(const ZenComboBox* box, const ZenEvent& event)
{
    return box->list()->pointToPosition(inList(box, event)) != -1;
}

// A bar with a width of zero counts as absent.
bool isOverBar(const ZenComboBox* box, const ZenEvent& event)
{
    Zen2dRect items, vertical, horizontal;
    box->list()->computeBBox(items, vertical, horizontal);
    const Zen2dPoint point = inList(box, event);
    return (vertical.w && vertical.contains(point)) || (horizontal.w && horizontal.contains(point));
}

Zen2dRect arrowOf(const ZenComboBox* box, const ZenStage* stage)
{
    Zen2dRect text, button, title;
    box->itemsBBox(text, button, title, stage->transformer());
    return button;
}

// A closed list gives a null stage and so false. The arrow is excluded because press() closes the
// list there itself; a press on the text of the box does count as beside.
bool isBesideOpenList(const ZenComboBox* box, const ZenEvent& press)
{
    const ZenStage* const stage = box->isOpen() ? box->getStage() : nullptr;
    if (!stage || box->listStage()->bbox().contains(Zen2dPoint(press.rootX, press.rootY)))
        return false;
    if (const ZenView* const taking = stage->director()->grabView(); taking && taking != stage)
        return false; // such as a menu that the program has opened since
    const Zen2dRect window = stage->globalBBox();
    return !arrowOf(box, stage).contains(Zen2dPoint(press.rootX - window.x, press.rootY - window.y));
}

} // namespace

void SendEvent(ZenComboBox* box, const ZenEvent& event)
{
    ZenStage* const window = box->listStage();
    if (event.type == ZenButtonDown)
        window->raise();
    ZenEvent passed = event;
    const Zen2dPoint point = inList(box, event);
    passed.x = point.x;
    passed.y = point.y;
    // Highlighting can cost the box its life, so the list is reached through it again only while
    // the watch holds.
    const ZenWatch<ZenActor> exists(box);
    window->setHighlighted(point, box->list());
    if (exists && box->list()->getRole())
        box->list()->getRole()->input2d(box->list(), passed, window);
}

const char* ZenComboRole::className() const
{
    return "ComboBox";
}

void ZenComboRole::show(ZenComboBox* box, ZenStage* stage, const Zen2dMatrix* matrix)
{
    if (box->isOpen())
        return;
    ZenStage* const list = box->listStage();
    const Zen2dRect size = box->stageSize(matrix), window = stage->globalBBox();
    const int screen = stage->director()->screenHeight(), height = static_cast<int>(size.h);
    // The list goes below the box if it fits on the screen. With a top of 700, a height of 200 and
    // a screen of 800 it does not; a box 30 high then gives 700 - 230 = 470, and the list ends at
    // 670, just above the box.
    int top = window.y + size.y;
    if (top + height > screen)
        top -= static_cast<int>(box->bbox2d(matrix).h) + height;
    list->moveResize({window.x + size.x, top, size.w, size.h});
    box->selectText();
    list->show();
    list->raise();
    // Keys used during an earlier opening must not count as a choice in this one.
    m_keysSelect = false;
    stage->takeInput(box);
    stage->grab(nullptr);
    // The function is kept after this call returns, so it holds a watch instead of a bare pointer:
    // the box may be deleted in the meantime.
    stage->director()->state().closesBeside = [watched = ZenWatch<ZenActor>(box)](const ZenEvent& press) {
        auto* const open = static_cast<ZenComboBox*>(watched.get());
        if (!open || !isBesideOpenList(open, press))
            return false;
        open->close();
        return true;
    };
}

void ZenComboRole::hide(ZenComboBox* box, ZenStage*, const Zen2dMatrix*)
{
    box->close();
}

unsigned long ZenComboRole::press(ZenComboBox* box, const ZenEvent& event, ZenStage* stage)
{
    const Zen2dPoint point(event.x, event.y);
    Zen2dRect text, button, title;
    box->itemsBBox(text, button, title, stage->transformer());
    m_onArrow = button.contains(point);
    if (m_onArrow) {
        // This must be read before show(), which changes the answer of isOpen().
        m_justOpened = !box->isOpen();
        if (m_justOpened) {
            show(box, stage, stage->transformer());
        } else {
            hide(box, stage, stage->transformer());
            ZenHoldUntilRelease(stage);
        }
    } else if (isBesideOpenList(box, event)) { // nobody was asked: the program clicks by itself
        if (ZenOutlive(stage, box, [=] { box->close(); }))
            stage->handleInput(event);
    } else if (box->isOpen()) {
        // From here on the release may choose: passOn() does not let a release end the choice
        // while m_justOpened is set.
        if (isOverItem(box, event))
            m_justOpened = false;
        // A drag that starts on a scroll bar may be released anywhere, so the release needs this
        // flag to be known as the bar's.
        m_usesBar = isOverBar(box, event);
        // A press on a selected item would unselect it.
        if (ZenOutlive(stage, box, [=] { box->unselectOther(); }))
            SendEvent(box, event);
    } else if (text.contains(point)) {
        return ZenTextFieldRole::input2d(box, event, stage);
    }
    return 1;
}

void ZenComboRole::take(ZenComboBox* box, const ZenEvent& event, ZenStage* stage)
{
    const bool isByKey = event.type == ZenKeyUp && m_keysSelect;
    // The choice is worked out before hide(), while the list is still open. After selection by
    // keys, the position of the pointer does not matter. Without a selection the list just closes.
    const bool isChosen = (isByKey || isOverItem(box, event)) && box->list()->getSelection();
    hide(box, stage, stage->transformer());
    if (event.type == ZenMultiClick)
        ZenHoldUntilRelease(stage);
    if (isChosen && ZenOutlive(stage, box, [=] { box->setText(box->list()->getSelection()); }))
        stage->callCallback(box);
}

unsigned long ZenComboRole::passOn(ZenComboBox* box, const ZenEvent& event, ZenStage* stage)
{
    const bool isArrow = event.type == ZenKeyDown && (event.code == ZenKeyUpArrow || event.code == ZenKeyDownArrow);
    if (isArrow && !box->isOpen()) {
        show(box, stage, stage->transformer());
        // The same arrow key goes on to the list below, so one key press both opens it and moves
        // in it.
        m_justOpened = true;
    }
    if (!box->isOpen())
        return ZenTextFieldRole::input2d(box, event, stage);
    const bool ends = event.type == ZenMultiClick || (event.type == ZenButtonUp && !m_justOpened) ||
                      (event.type == ZenKeyUp && event.code == ZenReturnKey);
    const bool isOfBar = event.type != ZenKeyUp && (isOverBar(box, event) || (event.type == ZenButtonUp && m_usesBar));
    if (event.type == ZenButtonUp)
        m_usesBar = false;
    // This is taken before the list sees the event, so that a moved selection can be noticed
    // afterwards.
    const long before = box->list()->getFirstSelectedItem();
    if (!ZenOutlive(stage, box, [=] { SendEvent(box, event); }))
        return 1;
    // The letter of the item that the list has opened with chooses it, too.
    const char* const selected = box->list()->getSelection();
    // Where char is signed, a letter such as 0xE9 would be -23 and never equal its key code
    // without the cast.
    const bool isItsLetter = selected && static_cast<unsigned char>(*selected) == event.code;
    const bool selects = isArrow || isItsLetter || box->list()->getFirstSelectedItem() != before;
    // The flag gathers over several keys: Down sets it, and the later release of Return makes
    // take() accept the item.
    m_keysSelect |= event.type == ZenKeyDown && selects;
    if (ends && !isOfBar)
        take(box, event, stage);
    return 1;
}

unsigned long ZenComboRole::input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage)
{
    if (!actor->isSubtypeOf("ZenComboBox") || ZenIsOfWheel(event))
        return 0;
    // Quick clicks of the other buttons count as separate presses; only the first button can
    // choose by a multiple click.
    if (event.type == ZenMultiClick && event.code != ZenButton1)
        return input2d(actor, asPress(event), stage);
    auto* const box = static_cast<ZenComboBox*>(actor);
    const bool isInBox = box->bbox2d(stage->transformer()).contains(Zen2dPoint(event.x, event.y));
    const bool hasClosed = m_onArrow && !box->isOpen(); // the list, by the press whose drag and release follow
    switch (event.type) {
    case ZenButtonDown:
        return press(box, event, stage);
    case ZenMultiClick:
        return arrowOf(box, stage).contains(Zen2dPoint(event.x, event.y)) ? press(box, asPress(event), stage)
                                                                          : passOn(box, event, stage);
    case ZenButtonDragged:
        if (hasClosed)
            return 1;
        // While the pointer is still in the box, the drag belongs to the click that opened the
        // list. Once it reaches an item, pressing, dragging and releasing choose in one movement.
        if (m_justOpened && box->isOpen()) {
            if (isInBox)
                return 1;
            if (isOverItem(box, event))
                m_justOpened = false;
        }
        return passOn(box, event, stage);
    case ZenButtonUp:
        if (hasClosed || (m_justOpened && box->isOpen() && isInBox)) // a click on the arrow leaves the list open
            return 1;
        return passOn(box, event, stage);
    case ZenKeyDown:
    case ZenKeyUp:
        return passOn(box, event, stage);
    case ZenPointerMoved:
        if (!box->isOpen())
            break;
        if (ZenOutlive(stage, box, [=] { stage->setHighlighted({0, 0}, nullptr); }))
            SendEvent(box, event);
        return 1;
    case ZenUnmapped:
    case ZenFocusOut:
        hide(box, stage, stage->transformer());
        break;
    default:
        break;
    }
    return ZenTextFieldRole::input2d(box, event, stage);
}
