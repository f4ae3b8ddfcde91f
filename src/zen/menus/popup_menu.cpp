// What a popup menu is: its items, where they are and how they look.

#include "display/clip_scope.h"
#include "foundation/place.h"
#include "menus/item_queries.h"
#include "menus/pop_stage.h"

#include <zen/canvas.h>
#include <zen/color.h>
#include <zen/director.h>
#include <zen/makeup.h>
#include <zen/outline.h>
#include <zen/popup_menu.h>

#include <algorithm>
#include <cstring>
#include <utility>

static const zeninitZenPopupMenu registration("ZenPopupMenu", "ZenReliefRectangle");

namespace {

constexpr int kMargin = 4;
constexpr unsigned int kCheckColumn = 16, kArrowColumn = 10;

// Each label is turned into an item by the constructor of ZenMenuItem, which makes an empty text
// of a null label.
std::vector<ZenMenuItem> labelled(unsigned short count, const char* const* labels)
{
    return {labels, labels + count};
}

ZenBitmap* checkBitmap(const ZenCanvas* canvas)
{
    static constexpr unsigned char rows[] = {0x00, 0x00, 0x00, 0x02, 0x00, 0x0C, 0x00, 0x18, 0x00, 0x30, 0x00,
                                             0x60, 0x18, 0xE0, 0x3D, 0xC0, 0x7F, 0xC0, 0x3F, 0x80, 0x1F, 0x80,
                                             0x0F, 0x00, 0x07, 0x00, 0x02, 0x00, 0x00, 0x00, 0x00, 0x00};
    // The director keeps one check mark under this name, so it is made at the first drawing that
    // needs it and found by later ones.
    if (ZenBitmap* const known = canvas->director()->bitmap("check"))
        return known;
    auto* const check = new ZenBitmap(canvas, 16, 16, 1);
    check->setBits({0, 0, 16, 16}, rows, sizeof rows, 16, 0);
    check->setName("check");
    check->lock(); // keeps the bitmap for the next menu
    return check;
}

// The area of the items: a menu of 100 by 50 at (10, 20) gives 92 by 42 at (14, 24). The sizes are
// unsigned, so one that is smaller than both margins becomes 0 instead of wrapping round.
Zen2dRect inside(Zen2dRect menu)
{
    const Zen2dPoint origin = ZenPlace(long(menu.x) + kMargin, long(menu.y) + kMargin);
    return {origin.x, origin.y, menu.w > 2 * kMargin ? menu.w - 2 * kMargin : 0,
            menu.h > 2 * kMargin ? menu.h - 2 * kMargin : 0};
}

} // namespace

ZenPopupMenu::ZenPopupMenu(ZenDirector* director, unsigned short count, const char* const* labels,
                           unsigned short thickness, ZenMakeUp* makeUp) :
    ZenActorClass(director, thickness, makeUp),
    m_items(labelled(count, labels)),
    m_markMakeUp(director->makeUpForeground(this->makeUp(), director->color("blue", 0)))
{
    computeBBox();
    ZenInitPopupMenu(this);
}

// Takes over the array, which must come from new[]: the items are moved out and the array is
// deleted. The box is computed again, because the first constructor saw no items.
ZenPopupMenu::ZenPopupMenu(ZenDirector* director, unsigned short count, ZenMenuItem* items, unsigned short thickness,
                           ZenMakeUp* makeUp) :
    ZenPopupMenu(director, 0, static_cast<const char* const*>(nullptr), thickness, makeUp)
{
    m_items.assign(std::move_iterator(items), std::move_iterator(items + count));
    delete[] items;
    computeBBox();
}

ZenPopupMenu::ZenPopupMenu(const ZenPopupMenu& other) :
    ZenActorClass(other), m_items(other.m_items), m_markMakeUp(other.m_markMakeUp)
{
    // A copy keeps the callback names of its items but not their callbacks. The window, the
    // carriers and the selection are not taken over either.
    for (ZenMenuItem& item : m_items)
        item.callback = nullptr;
    ZenInitPopupMenu(this);
}

ZenPopupMenu::~ZenPopupMenu()
{
    hide();
    // A carrier may be gone or have opened another menu since; only one that still refers to this
    // menu is cleared, so that it keeps no dangling pointer.
    for (const ZenWatch<ZenActor>& carrier : m_carriers)
        if (carrier && ZenGetMenu(carrier.get()) == this)
            ZenSetMenu(carrier.get(), nullptr);
    leaveContainer();
    ZenReleasePopupMenu(this);
}

void ZenPopupMenu::leaveDirector()
{
    hide();
    ZenReleasePopupMenu(this);
    m_items.clear();
    // The index would point into an empty list.
    m_selected = -1;
}

// Inside another window, the menu needs no window of its own.
void ZenPopupMenu::setStage(ZenStage* stage)
{
    ZenReliefRectangle::setStage(stage);
    // The menu's own window is exempt, since it is needed to show the menu.
    if (stage && stage != m_window.get())
        ZenReleasePopupMenu(this);
}

void ZenPopupMenu::setOverwrite(unsigned long overwrite)
{
    ZenReliefRectangle::setOverwrite(overwrite);
    m_markMakeUp->setOverwrite(overwrite);
    // The actors and submenus of the items have to follow, or they would be drawn in another way
    // than the menu around them.
    for (const ZenMenuItem& item : m_items)
        for (ZenActor* part : {item.actor(), static_cast<ZenActor*>(item.menu())})
            if (part)
                part->setOverwrite(overwrite);
}

void ZenPopupMenu::setMode(ZenDrawMode mode)
{
    ZenReliefRectangle::setMode(mode);
    m_markMakeUp->setMode(mode);
    for (const ZenMenuItem& item : m_items)
        for (ZenActor* part : {item.actor(), static_cast<ZenActor*>(item.menu())})
            if (part)
                part->setMode(mode);
}

const char* ZenPopupMenu::defaultRole() const
{
    return "Popup";
}

// Items.

ZenMenuItem* ZenPopupMenu::getItem(unsigned short index)
{
    return index < m_items.size() ? &m_items[index] : nullptr;
}

const ZenMenuItem* ZenPopupMenu::getItem(unsigned short index) const
{
    return index < m_items.size() ? &m_items[index] : nullptr;
}

// Compares the label as it was set, not its translation. Among equal labels the first one is
// found; a null label gives -1, as does an unknown one.
short ZenPopupMenu::getPosition(const char* label) const
{
    const auto found = std::find_if(m_items.begin(), m_items.end(), [=](const ZenMenuItem& item) {
        return item.label() && label && std::strcmp(item.label(), label) == 0;
    });
    return found == m_items.end() ? -1 : static_cast<short>(found - m_items.begin());
}

void ZenPopupMenu::addItem(const ZenMenuItem& item, short position)
{
    ZenMenuItem added(item); // a copy: `item` may be one of m_items
    // A negative position becomes a large number here. In a menu of three items, -1 and 3 append,
    // while 7 or -2 insert at 2, before the last item.
    auto place = static_cast<unsigned short>(position);
    if (position == -1)
        place = count();
    else if (place > count())
        place = count() ? count() - 1 : 0;
    beginDrawing(1);
    m_items.insert(m_items.begin() + place, std::move(added));
    computeBBox();
    flushDrawing(1);
}

void ZenPopupMenu::removeItem(short position)
{
    if (position < 0 || position >= count())
        return;
    beginDrawing(1);
    // If the selected item goes, the one before it is selected. At position 0 the index stays, and
    // so means the item that moves up; the last remaining item leaves no selection.
    if (count() == 1)
        m_selected = -1;
    else if (position == m_selected && position > 0)
        m_selected = static_cast<short>(position - 1);
    m_items.erase(m_items.begin() + position);
    if (m_selected >= count())
        m_selected = -1;
    computeBBox();
    flushDrawing(1);
}

void ZenPopupMenu::replaceItems(std::vector<ZenMenuItem> items)
{
    beginDrawing(1);
    // After the swap, `items` holds the old items, which are destroyed before the redraw.
    m_items.swap(items);
    items.clear(); // now, because a hook may close the director
    m_selected = -1;
    computeBBox();
    flushDrawing(1);
}

// Copies the items; unlike with the constructor, the array stays with the caller.
void ZenPopupMenu::setItems(ZenMenuItem* items, unsigned short count)
{
    replaceItems({items, items + count});
}

void ZenPopupMenu::setLabels(unsigned short count, const char* const* labels)
{
    replaceItems(labelled(count, labels));
}

void ZenPopupMenu::setLabel(unsigned short index, const char* label)
{
    if (index >= m_items.size())
        return;
    beginDrawing(1);
    m_items[index].setLabel(label);
    computeBBox();
    flushDrawing(1);
}

char** ZenPopupMenu::getLabels(unsigned short& count) const
{
    count = this->count();
    // The strings still belong to the items and live no longer than these labels. An item without
    // a label gives null.
    return ZenArrayOf(m_items, [](const ZenMenuItem& item) { return const_cast<char*>(item.label()); });
}

// Selection.

void ZenPopupMenu::setSelectedItem(short index)
{
    if (index == m_selected)
        return;
    // The new index is stored before the redraw, which then shows the old item plain and the new
    // one raised.
    redrawItems(std::exchange(m_selected, index), index);
}

// Selects the next item in this direction that can be selected, going round at the ends. Of four
// items, from 3 forwards comes (3 + 1 + 4) % 4 = 0; without a selection, backwards starts at 4 and
// comes to 3. Each item is tried once, the current one last, so the loop ends even if none can be
// selected; the selection is then removed.
short ZenPopupMenu::step(int direction)
{
    const int all = count();
    int next = m_selected >= 0 && m_selected < all ? m_selected : direction > 0 ? -1 : all;
    for (int steps = 0; steps < all; ++steps) {
        next = (next + direction + all) % all;
        if (m_items[static_cast<std::size_t>(next)].isSelectable()) {
            setSelectedItem(static_cast<short>(next));
            return static_cast<short>(next);
        }
    }
    setSelectedItem(-1);
    return -1;
}

short ZenPopupMenu::selectNext()
{
    return step(1);
}

short ZenPopupMenu::selectPrevious()
{
    return step(-1);
}

void ZenPopupMenu::bufferedDraw(short item)
{
    redrawItems(item, -1);
}

// Redraws both at once, because a hook may delete the menu.
void ZenPopupMenu::redrawItems(short one, short other)
{
    // An index without an item adds nothing to the box; if neither has one, there is nothing to
    // redraw.
    if (const Zen2dRect box = ZenBoxAround(this, one, other); box.w)
        redrawNow(box);
}

// Places.

unsigned int ZenPopupMenu::heightOf(const ZenMenuItem& item) const
{
    unsigned long width, height;
    item.sizes(makeUp(), width, height);
    return static_cast<unsigned int>(height) + 2u * m_thickness;
}

// A column takes room only if some item needs it, so checking the first item or adding the first
// submenu changes the width, and computeBBox() has to follow.
ZenPopupMenu::Columns ZenPopupMenu::columns() const
{
    const auto any = [this](auto has) { return std::any_of(m_items.begin(), m_items.end(), has); };
    return {any([](const ZenMenuItem& item) { return item.checked; }) ? kCheckColumn : 0,
            any([](const ZenMenuItem& item) { return item.menu(); }) ? kArrowColumn : 0};
}

// Leaves out the columns, which computeBBox() adds. With a thickness of 2 and items of 50 by 12
// and 80 by 12, the frame is 12, the width 80 + 12 = 92 and the height 12 + 2 * 16 = 44.
void ZenPopupMenu::sizes(unsigned long& width, unsigned long& height) const
{
    const unsigned long frame = 2ul * m_thickness + 2 * kMargin;
    width = 0;
    height = frame;
    for (const ZenMenuItem& item : m_items) {
        unsigned long w, h;
        item.sizes(makeUp(), w, h);
        width = std::max(width, w);
        height += h + 2ul * m_thickness;
    }
    width += frame;
}

void ZenPopupMenu::computeBBox()
{
    unsigned long width, height;
    sizes(width, height);
    const auto [checks, arrows] = columns();
    beginDrawing(1);
    m_rect.w = static_cast<unsigned int>(width) + checks + arrows;
    m_rect.h = static_cast<unsigned int>(height);
    // A menu that is on the screen needs its window to grow or shrink with it.
    if (m_shown && m_window)
        m_window->resize(m_rect.w, m_rect.h);
    flushDrawing(1);
}

void ZenPopupMenu::fitToContents()
{
    computeBBox();
}

// Looks at the height only. With items of 16 from y 24, the bottoms are 40 and 56: 40 gives item
// 0, 41 gives item 1. A point above gives the first item, one below the last, and a menu without
// items -1, so a caller must test by itself whether the point is inside.
short ZenPopupMenu::pointToPosition(const Zen2dPoint& point, const Zen2dMatrix* matrix) const
{
    long bottom = inside(bbox2d(matrix)).y;
    for (std::size_t i = 0; i < m_items.size(); ++i) {
        bottom += heightOf(m_items[i]);
        if (bottom >= point.y)
            return static_cast<short>(i);
    }
    return static_cast<short>(count() - 1);
}

// The row of the item over the whole inner width, with the columns for checks and arrows. An
// unknown index gives an empty box.
Zen2dRect ZenPopupMenu::itemBBox(unsigned short index, const Zen2dMatrix* matrix) const
{
    if (index >= m_items.size())
        return {};
    const Zen2dRect area = inside(bbox2d(matrix));
    long top = area.y;
    for (unsigned short i = 0; i < index; ++i)
        top += heightOf(m_items[i]);
    return {area.x, ZenPlace(0, top).y, area.w, heightOf(m_items[index])};
}

void ZenPopupMenu::draw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const
{
    const Zen2dRect all = bbox2d(matrix);
    canvas->reliefRectangle(makeUp(), m_relief[Face], m_relief[Light], m_relief[Dark], all, m_thickness, border(),
                            nullptr);
    Zen2dRect area = inside(all);
    const ZenClipScope inner(canvas, area);
    if (!inner)
        return;
    const Zen2dRegion clip = inner.clip();

    const auto [checks, arrows] = columns();
    // From here on, the area is what lies between the two columns: an inner width of 92 with both
    // columns leaves 66, starting 16 further right. The minimum keeps the unsigned width from
    // wrapping round in a narrow menu.
    area.x += static_cast<int>(checks);
    area.w -= std::min(area.w, checks + arrows);
    const int t = m_thickness;
    ZenMakeUp* const text = isSensitive() ? makeUp() : grayMakeUp();
    int y = area.y;
    // Items above the clip are still passed through, because their heights lead to the place of
    // the next ones; below the clip nothing is left to draw.
    for (std::size_t i = 0; i < m_items.size() && y <= clip.box.bottom(); ++i) {
        const ZenMenuItem& item = m_items[i];
        const Zen2dRect band(area.x, y, area.w, heightOf(item));
        if (static_cast<int>(i) == m_selected && band.intersects(clip.box))
            canvas->reliefRectangle(makeUp(), m_relief[Face], m_relief[Light], m_relief[Dark], band, m_thickness, 0,
                                    nullptr);
        // The height cannot fall below 0, since heightOf() has added the same thickness twice. The
        // width can be smaller than that and is limited.
        Zen2dRect place(band.x + t, band.y + t, band.w - std::min(band.w, 2u * m_thickness), band.h - 2u * m_thickness);
        place.intersection(area);
        // A menu that is not sensitive grays each item, through `text`, and an item that is not
        // sensitive is gray in any menu.
        if (place.intersects(clip.box))
            item.draw2d(canvas, item.sensitive ? text : grayMakeUp(), m_relief[Light], m_relief[Dark], place, &clip);
        if (item.checked)
            canvas->clipBitmap(m_markMakeUp, {area.x - static_cast<int>(kCheckColumn), place.y, kCheckColumn, place.h},
                               checkBitmap(canvas), ZenLeft, 1, nullptr);
        if (item.menu()) {
            const int x = area.right(), middle = band.y + t + static_cast<int>(band.h - 2u * m_thickness) / 2;
            // The first three points are the triangle; the fourth repeats the first to close the
            // outline. The reserved 10 pixels right of the area hold its 8.
            const Zen2dPoint arrow[] = {{x + 1, middle - 5}, {x + 8, middle}, {x + 1, middle + 5}, {x + 1, middle - 5}};
            canvas->polyLine(m_relief[Light], 3, arrow, 1, nullptr);
            canvas->polyLine(makeUp(), 4, arrow, 0, nullptr);
        }
        y += static_cast<int>(band.h);
    }
}
