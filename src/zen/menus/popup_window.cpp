// How a popup menu appears on the screen and gets its events.

#include "display/dispatch.h"
#include "menus/pop_stage.h"

#include <zen/director.h>
#include <zen/makeup.h>
#include <zen/popup_menu.h>
#include <zen/table.h>
#include <zen/watch.h>

#include <algorithm>
#include <cstdlib>
#include <utility>

namespace {

// The key is looked up at the first call, not while static objects of other files are still being
// set up.
const ZenKey* menuKey()
{
    static const ZenKey* const key = ZenGetKey("G_menu", 1);
    return key;
}

int onScreen(int position, int screen, unsigned int size)
{
    // The lower bound is applied first, so the right or bottom edge wins. Position 1900 on a
    // screen of 1920 with size 100 gives 1820; a size of 2000 gives -80.
    return std::min(std::max(position, 0), screen - static_cast<int>(size));
}

} // namespace

ZenPopStage::ZenPopStage(ZenDirector* director, ZenPopupMenu* menu) :
    ZenStage(director, menu->bbox2d(nullptr), "Menu", ZenOverrideRedirect, 0), m_menu(menu)
{
    if (ZenCursor* const arrow = director->cursor("right_ptr"))
        setCursor(arrow);
}

// Hooks may delete the window. The menu gets a new window when it is shown again.
ZenPopStage::~ZenPopStage()
{
    // This is true only if something other than ZenReleasePopupMenu() deletes the window. The menu
    // must then give up its pointer, or it would delete the window a second time.
    if (m_menu->m_window.get() == this) {
        static_cast<void>(m_menu->m_window.release());
        m_menu->m_grabbed = m_menu->m_shown = 0;
        m_menu->m_selected = -1;
    }
    empty(0);
}

// Another program has closed the window.
void ZenPopStage::handleQuit()
{
    // With the selection gone before the menu hides, a waiting get() returns -1.
    m_menu->m_selected = -1;
    m_menu->hide();
}

const char* ZenPopStage::className() const
{
    return "ZenPopStage";
}

unsigned long ZenPopStage::isAMenu() const
{
    return 1;
}

void ZenPopStage::unGrab()
{
    // Without this test a menu could end a pointer grab that has passed to another window.
    if (ZenPointerHolder(director()) == this)
        ZenStage::unGrab();
}

// Climbs from a submenu to the menu that began the chain: if A has opened B and B has opened C,
// the result for C is A. A carrier may be out of date, so it counts only if it is shown and still
// refers to this menu.
ZenPopupMenu* ZenPopStage::firstOf(ZenPopupMenu* menu)
{
    for (const ZenWatch<ZenActor>& carrier : menu->m_carriers)
        if (auto* const opener = dynamic_cast<ZenPopupMenu*>(carrier.get());
            opener && opener->m_shown && ZenGetMenu(opener) == menu)
            return firstOf(opener);
    return menu;
}

// A choice closes all menus that have opened each other, so the first one gets what the mouse does in any of them.
void ZenPopStage::handleInput(const ZenEvent& event)
{
    // Keys stay with the menu whose window got them. Other events start at the first menu, whose
    // role passes them down again with ZenSendMenuEvent().
    ZenPopupMenu* const first = ZenIsKey(event.type) ? m_menu : firstOf(m_menu);
    if (first == m_menu)
        giveToMenu(event);
    else
        ZenPassToMenu(first, event);
}

// A menu with the grab also hears that the pointer leaves the gadget that has opened it.
void ZenPopStage::giveToMenu(const ZenEvent& event)
{
    // The role may run an application's action, and that may close the director, so it is watched
    // until the highlight has been dealt with.
    const ZenWatch<ZenDirector> director(this->director());
    if (ZenRole* const role = m_menu->getRole())
        role->input2d(m_menu, event, this);
    if (director)
        ZenEndHighlight(director.get(), event);
}

// May be called repeatedly: the window is made only once, and the menu is appended only if it is
// not in that window yet.
ZenStage* ZenInitPopupMenu(ZenPopupMenu* menu)
{
    if (!menu->m_window)
        menu->m_window = std::make_unique<ZenPopStage>(menu->director(), menu);
    ZenPopStage* const window = menu->m_window.get();
    if (menu->getStage() != window)
        window->append(menu, menu->layer());
    return window;
}

void ZenReleasePopupMenu(ZenPopupMenu* menu)
{
    if (!menu->m_window)
        return;
    if (menu->m_grabbed)
        menu->director()->unGrab(menu->m_window.get());
    menu->m_grabbed = menu->m_shown = 0;
    // The pointer leaves the menu first, so the destructor of the window finds nothing to reset.
    // The window is deleted at the end of this function, after the menu has been taken out of it.
    const std::unique_ptr<ZenPopStage> window = std::move(menu->m_window);
    if (menu->getStage() == window.get())
        window->remove(menu, 0);
}

// The link has two sides: a property of the actor names its menu, and m_carriers of the menu lists
// the actors. Passing null removes only the property, so the list may keep entries that no longer
// apply.
void ZenSetMenu(ZenActor* actor, ZenPopupMenu* menu)
{
    if (!menu) {
        if (actor->hasUserProperty(menuKey()))
            actor->removeUserProperty(menuKey());
        return;
    }
    if (ZenGetMenu(actor) == menu)
        return;
    std::vector<ZenWatch<ZenActor>>& carriers = menu->m_carriers;
    // Before the array grows, actors that do not carry this menu any longer are taken out.
    if (carriers.size() == carriers.capacity()) {
        // Cleaning only when the array is full keeps it from growing with every opening. With
        // three entries, one of them stale, two remain and room is made for five.
        std::erase_if(carriers, [=](const auto& carrier) { return !carrier || ZenGetMenu(carrier.get()) != menu; });
        carriers.reserve(2 * carriers.size() + 1);
    }
    carriers.emplace_back(actor);
    actor->setUserProperty(menuKey(), menu);
}

ZenPopupMenu* ZenGetMenu(const ZenActor* actor)
{
    return static_cast<ZenPopupMenu*>(actor->getUserProperty(menuKey()));
}

void ZenPassToMenu(ZenPopupMenu* menu, const ZenEvent& event)
{
    // The event may come from another window, so its place is worked out from the root
    // coordinates: rootX 500 in a window at 480 becomes x 20. The menu must have a window.
    const Zen2dRect place = menu->window()->bbox();
    ZenEvent passed = event;
    passed.x = event.rootX - place.x;
    passed.y = event.rootY - place.y;
    menu->handleEvent(passed);
}

void ZenSendMenuEvent(ZenActor* actor, const ZenEvent& event)
{
    ZenPopupMenu* const menu = ZenGetMenu(actor);
    if (!menu || !menu->isShown())
        return;
    // Ending the highlight redraws the actor and may run code that deletes the menu.
    const ZenWatch<ZenActor> exists(menu);
    if (actor->isHighlighted() && actor->getStage())
        actor->getStage()->setHighlighted({0, 0}, nullptr);
    if (exists)
        ZenPassToMenu(menu, event);
}

bool ZenHasOpenMenu(const ZenActor* carrier)
{
    const ZenPopupMenu* const open = ZenGetMenu(carrier);
    return open && open->isShown();
}

bool ZenIsOverOpenMenu(const ZenActor* carrier, const ZenEvent& event)
{
    // Follows the chain of submenus and stops at the first one that is not shown.
    for (const ZenPopupMenu* open = ZenGetMenu(carrier); open && open->isShown(); open = ZenGetMenu(open))
        if (open->window()->bbox().contains(Zen2dPoint(event.rootX, event.rootY)))
            return true;
    return false;
}

bool ZenIsStillAtPress(const ZenEvent& event, const ZenDirector* director)
{
    constexpr int kReach = 4;
    const ZenEvent& press = *director->lastEvent();
    // Both distances must be within reach: a shift of 4 pixels still counts as no movement, one of
    // 5 does not.
    return std::abs(event.rootX - press.rootX) <= kReach && std::abs(event.rootY - press.rootY) <= kReach;
}

void ZenPopupMenu::handleEvent(const ZenEvent& event)
{
    // Goes to giveToMenu() and not to handleInput(), which would send the event back to the first
    // menu without end.
    if (m_window)
        m_window->giveToMenu(event);
}

void ZenPopupMenu::show(const Zen2dPoint& point, unsigned long grab)
{
    // A menu that already stands in another stage gets no window of its own, and the next test
    // then leaves it alone.
    if (!m_window && !getStage())
        ZenInitPopupMenu(this);
    if (m_shown || m_items.empty() || !m_window)
        return;
    m_shown = 1;
    setSelectedItem(-1);
    // The menu lies at the corner of its own window. Its size must be known before the window is
    // moved, because onScreen() needs it.
    m_rect.x = m_rect.y = 0;
    computeBBox();
    m_window->move({onScreen(point.x, director()->screenWidth(), m_rect.w),
                    onScreen(point.y, director()->screenHeight(), m_rect.h)});
    m_window->show();
    m_window->raise();
    if (grab) {
        director()->grab(m_window.get());
        m_window->grab(m_window->cursor());
        m_grabbed = 1;
    }
}

void ZenPopupMenu::hide()
{
    // Comes before the test of m_shown, so that a menu without a window of its own also closes its
    // submenu. The link is cut first, and the submenu then closes its own submenus in the same
    // way.
    if (ZenPopupMenu* const open = ZenGetMenu(this)) {
        ZenSetMenu(this, nullptr);
        open->hide();
    }
    if (!m_shown || !m_window)
        return;
    m_shown = 0;
    m_window->unGrab();
    m_window->hide();
    if (m_grabbed)
        director()->unGrab(m_window.get());
    m_grabbed = 0;
}

short ZenPopupMenu::get(const Zen2dPoint& point)
{
    if (m_shown)
        return -1;
    const ZenWatch<ZenDirector> director(this->director());
    const ZenWatch<ZenActor> exists(this);
    show(point, 1);
    // Serves events until hide() clears m_shown, or until the menu or the director is gone.
    // Neither may be touched after that, hence the same test before m_selected is read.
    const auto isOpen = [&] { return exists && director && m_shown; };
    while (isOpen())
        ZenServeDisplay(director.get(), isOpen);
    return exists && director ? m_selected : -1;
}
