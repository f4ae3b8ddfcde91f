/*
 * Lets the user change the attachments of actors on a stage, either by dragging an arrow head or
 * through a popup menu. input() hands button events to press(), drag() and release(). press()
 * decides between the two ways and stores the actor and, for a drag, its side; drag() and choose()
 * work on these until abort() clears them. A choice in the menu comes back through the callback to
 * choose(). Both ways end in activate2d(), the one place where an attachment is set.
 */
#include "editing/gesture.h"
#include "menus/pop_stage.h"
#include "stage/attachments.h"

#include <zen/attach_hook.h>
#include <zen/attach_producer.h>
#include <zen/director.h>
#include <zen/makeup.h>
#include <zen/popup_menu.h>

#include <algorithm>
#include <initializer_list>

// The callback of the whole menu, for any chosen item.
class _ZenItemCallback : public ZenCallback {
public:
    explicit _ZenItemCallback(ZenAttachmentProducer* producer) : m_producer(producer) {}
    // The argument is not needed, since choose() asks the menu itself for the selected items.
    unsigned long activate(ZenActor*) override
    {
        m_producer->choose();
        return 1;
    }

private:
    // Not owned. The producer holds the menu that has this callback.
    ZenAttachmentProducer* m_producer;
};

namespace {

constexpr const char* kFont = "%helvetica-14-IB";
// The most that the menu sets for a fixed and elastic attachment. A drag can go further, up to
// m_longest.
constexpr long kUsualDistance = 25;

struct Entry {
    const char* text = nullptr; // null for a separator; the character after \027 is underlined
    const char* icon = nullptr;
};

// Each side has an item, which opens a menu with the kinds of attachment.
constexpr struct {
    // The numbers are places in the list of makeMenu(), where separators count too: 4 and 7 are
    // separators, and 8 is kNoAttachment. A change to that list must be made here as well.
    ZenPosition side;
    unsigned short item;
} kSides[] = {{ZenLeft, 0}, {ZenRight, 1}, {ZenTop, 2}, {ZenBottom, 3}, {ZenHorizontal, 5}, {ZenVertical, 6}};
constexpr unsigned short kNoAttachment = 8;

bool isSize(ZenPosition side)
{
    return side == ZenHorizontal || side == ZenVertical;
}

ZenActorAttachment kindOf(ZenPosition side, int item) // a size is either elastic or not attached
{
    // Relies on the values of ZenActorAttachment having the order of the items in the menu for
    // sides. The menu for sizes has two items, so its item 1 becomes 2, the same kind as item 2
    // for a side.
    return static_cast<ZenActorAttachment>(isSize(side) ? 2 * item : item);
}

ZenPopupMenu* makeMenuOf(ZenDirector* director, std::initializer_list<Entry> entries)
{
    ZenRasterFont* const font = director->font(kFont);
    auto* const items = new ZenMenuItem[entries.size()];
    ZenMenuItem* item = items;
    for (const Entry& entry : entries) {
        if (entry.text) {
            ZenBitmap* const icon = director->readBitmap(director->rootCanvas(), entry.icon);
            auto* const label = new ZenReliefLabel(director, Zen2dPoint(), entry.text, icon, ZenRight, 0, 10, nullptr);
            label->showBackground(0);
            label->attach(0);
            label->setFont(font);
            label->fitToContents();
            item->setActor(label);
        }
        // A separator remains an item without an actor, and still takes up a number.
        ++item;
    }
    return new ZenPopupMenu(director, static_cast<unsigned short>(entries.size()), items, 2,
                            director->makeUpFont(director->defaultMakeUp(), font));
}

} // namespace

ZenAttachmentProducer::ZenAttachmentProducer(ZenStage* stage, ZenProducer* previous) : ZenProducer(stage, previous) {}

ZenAttachmentProducer::~ZenAttachmentProducer()
{
    // on() sets m_on only when there is a stage, so stage() is not null past the first test. The
    // hook belongs to this producer and must leave the stage before it is destroyed.
    if (!m_on || stage()->isDying())
        return;
    stage()->remove(m_hook.get());
    stage()->setCursor(nullptr);
    stage()->erase(1); // draws later, so that hooks meet no half-destroyed producer
}

const char* ZenAttachmentProducer::className() const
{
    return "Attachment";
}

unsigned long ZenAttachmentProducer::on(unsigned long on)
{
    // Compares truth values, so 1 and 2 both mean on, and a repeated call does not install the
    // hook twice.
    if (!on == !m_on)
        return m_on;
    // Without a stage the mode stays off, and the result tells the caller so.
    if (!stage())
        return 0;
    if (!m_hook)
        m_hook = std::make_unique<ZenAttachHook>();
    if (on) {
        stage()->install(m_hook.get());
    } else {
        // Ends a drag or an open menu first, as neither may outlast the mode.
        abort();
        stage()->remove(m_hook.get());
        stage()->setCursor(nullptr); // the cursor may be that of an arrow head
    }
    m_on = on;
    stage()->drawAll(nullptr, 1);
    return on;
}

void ZenAttachmentProducer::setStage(ZenStage* stage)
{
    const unsigned long wasOn = m_on;
    // Switching off redraws the stage, which may run code that deletes this producer, so no member
    // may be touched before the test.
    const ZenWatch<ZenProducer> exists(this);
    on(0);
    if (!exists)
        return;
    ZenProducer::setStage(stage);
    // The hook was removed from the old stage and is now installed on the new one. If the new
    // stage is null, the mode remains off.
    on(wasOn);
}

void ZenAttachmentProducer::abort()
{
    m_actor = nullptr;
    m_side = ZenNowhere;
    if (m_menu)
        m_menu->hide();
}

unsigned long ZenAttachmentProducer::input(const ZenEvent& event)
{
    if (!m_on)
        return 0;
    switch (event.type) {
    case ZenPointerMoved: {
        // A separate variable, because drag() would take a value in m_side for a drag in progress.
        ZenPosition side;
        return m_hook->onFixedElasticPoint(side, {event.x, event.y}) ? 1 : 0;
    }
    case ZenButtonDown:
        return press(event);
    case ZenButtonDragged:
        return drag(event);
    case ZenButtonUp:
        return release(event);
    default:
        return 0;
    }
}

unsigned long ZenAttachmentProducer::press(const ZenEvent& event)
{
    if (isMenuShown()) { // another button, or the release was lost
        ZenPassToMenu(m_menu.get(), event);
        return 1;
    }
    // Stays this way when the menu opens, so that later events are not taken for a drag.
    m_side = ZenNowhere;
    const Zen2dPoint point(event.x, event.y);
    if (event.code & menuButtons)
        if (ZenActor* const actor = stage()->contains(point, toStage(), 0, nullptr); actor && actor->isSelected()) {
            m_actor = actor;
            // Comes before show(), so that the check marks are those of this actor.
            initMenu(actor);
            m_menu->show({event.rootX, event.rootY}, 0);
            return 1;
        }

    // Also stores the side of the arrow head in m_side. A menu button gets here too if it is not
    // over a selected actor.
    ZenActor* const actor = m_hook->onFixedElasticPoint(m_side, point);
    m_actor = actor;
    if (!actor)
        return 0;
    m_longest = ZenGapBeside(actor, m_side);
    m_previous = ZenPointedOnGrid(stage(), event);
    // With no room beside the actor there is nothing to drag, but the press still counts as used.
    if (m_longest < 0)
        abort();
    return 1;
}

unsigned long ZenAttachmentProducer::drag(const ZenEvent& event)
{
    if (isMenuShown() && event.code & menuButtons) {
        ZenPassToMenu(m_menu.get(), event);
        return 1;
    }
    ZenActor* const actor = m_actor.get();
    if (!m_side || !isHere(actor))
        return 0;
    const Zen2dPoint current = ZenPointedOnGrid(stage(), event);
    const long dx = 0l + current.x - m_previous.x, dy = 0l + current.y - m_previous.y;
    // Positive when the pointer moves from the side towards the middle of the actor's
    // surroundings, which lengthens the distance. On the right, dx = -5 gives 5, so a distance of
    // 10 becomes 15, or 12 if m_longest is 12.
    const long inwards = m_side == ZenLeft ? dx : m_side == ZenRight ? -dx : m_side == ZenTop ? dy : -dy;
    // Updated even when the distance is at a limit, so that the arrow follows at once when the
    // pointer turns back.
    m_previous = current;
    const auto before = static_cast<long>(actor->getAttachmentDistance(m_side));
    const long distance = std::clamp(before + inwards, 0l, m_longest);
    // Small moves often stay on the same grid point, and then nothing needs to be set or drawn.
    if (distance != before) {
        const ZenBracket bracket(stage());
        activate2d(actor, m_side, ZenFixedAndElastic, static_cast<unsigned long>(distance));
    }
    return 1;
}

// Releasing any button ends the drag of an arrow head. Only the release of a menu button is kept from others.
unsigned long ZenAttachmentProducer::release(const ZenEvent& event)
{
    const bool isOurs = event.code & menuButtons;
    if (isMenuShown()) {
        if (!isOurs)
            return 0;
        ZenPassToMenu(m_menu.get(), event);
        return 1;
    }
    // Must be read before abort(), which clears m_side.
    const bool wasDragging = m_side;
    abort();
    return isOurs && wasDragging ? 1 : 0;
}

void ZenAttachmentProducer::activate2d(ZenActor* actor, ZenPosition side, ZenActorAttachment kind,
                                       unsigned long distance)
{
    actor->beginDrawing(1);
    actor->setAttachment(side, kind, distance);
    actor->flushDrawing(1);
}

// The menu opens while a button is held down. All events of this button go to the producer's window, and from there to
// the menu.

bool ZenAttachmentProducer::isMenuShown() const
{
    return m_menu && m_menu->isShown();
}

void ZenAttachmentProducer::makeMenu()
{
    ZenDirector* const director = this->director();
    m_menu.reset(makeMenuOf(director, {{"\027Left", "sleft.xpm"},
                                       {"\027Right", "sright.xpm"},
                                       {"\027Top", "sup.xpm"},
                                       {"\027Bottom", "sdown.xpm"},
                                       {},
                                       {"\027Horizontal", "shori.xpm"},
                                       {"\027Vertical", "svert.xpm"},
                                       {},
                                       {"\027No attachment", "sno.xpm"}}));
    // These two menus are destroyed when the function returns, so nothing may keep a pointer to
    // them.
    const std::unique_ptr<ZenPopupMenu> side(makeMenuOf(director, {{"\027No attachment", "anone.xpm"},
                                                                   {"\027Fixed attachment", "afix.xpm"},
                                                                   {"\027Elastic attachment", "aela.xpm"},
                                                                   {"Fi\027xed & elastic attachment", "afel.xpm"}}));
    const std::unique_ptr<ZenPopupMenu> size(
        makeMenuOf(director, {{"\027No attachment", "anone2.xpm"}, {"\027Elastic attachment", "aela2.xpm"}}));
    for (const auto& each : kSides)
        m_menu->getItem(each.item)->setMenu(isSize(each.side) ? size.get() : side.get(), 1);
    m_menu->setCallback(new _ZenItemCallback(this));
}

void ZenAttachmentProducer::initMenu(ZenActor* actor)
{
    if (!m_menu)
        makeMenu();
    bool isAttached = false;
    for (const auto& each : kSides) {
        const ZenActorAttachment kind = actor->getAttachment(each.side);
        isAttached |= kind != ZenNotAttached;
        ZenPopupMenu* const choices = m_menu->getItem(each.item)->menu();
        // Marks the present kind, which choose() later uses to ignore a choice that changes
        // nothing.
        for (unsigned short i = 0; i < choices->count(); ++i)
            choices->getItem(i)->checked = kindOf(each.side, i) == kind;
        // Clears the choice of the last time, which choose() would otherwise find again.
        choices->setSelectedItem(-1);
    }
    m_menu->getItem(kNoAttachment)->checked = !isAttached;
    m_menu->setSelectedItem(-1);
}

void ZenAttachmentProducer::choose()
{
    ZenActor* const actor = m_actor.get();
    const short selected = m_menu->selectedItem();
    // The actor may have gone while the menu was open.
    if (selected < 0 || !isHere(actor))
        return;
    if (selected == kNoAttachment) {
        if (!m_menu->getItem(kNoAttachment)->checked)
            detach(actor);
        return;
    }
    const auto* const chosen =
        std::find_if(std::begin(kSides), std::end(kSides), [=](const auto& each) { return each.item == selected; });
    if (chosen == std::end(kSides))
        return;
    const ZenPopupMenu* const choices = m_menu->getItem(chosen->item)->menu();
    const short choice = choices->selectedItem();
    if (choice < 0 || choices->getItem(static_cast<unsigned short>(choice))->checked)
        return;

    const ZenActorAttachment kind = kindOf(chosen->side, choice);
    long distance = 0;
    // A fixed side keeps the present gap, so that the actor stays where it is; a negative gap
    // counts as 0. With a gap of 80, fixed gives 80, fixed and elastic 25, and elastic alone 0.
    if (kind == ZenFixed || kind == ZenFixedAndElastic)
        distance = std::max(0l, ZenGapBeside(actor, chosen->side));
    if (kind == ZenFixedAndElastic)
        distance = std::min(distance, kUsualDistance);
    activate2d(actor, chosen->side, kind, static_cast<unsigned long>(distance));
}

void ZenAttachmentProducer::detach(ZenActor* actor)
{
    const ZenWatch<ZenProducer> exists(this); // the application's own activate2d() may delete the mode or the actor
    const ZenWatch<ZenActor> target(actor);
    const ZenBracket bracket(actor);
    // Includes both sizes, as initMenu() checks "No attachment" only when all entries of kSides
    // are unattached.
    for (const auto& each : kSides)
        if (exists && target)
            activate2d(actor, each.side, ZenNotAttached, 0);
}
