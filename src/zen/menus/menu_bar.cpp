#include "display/clip_scope.h"
#include "display/state.h"
#include "foundation/place.h"
#include "gadgets/label_text.h"
#include "menus/item_queries.h"
#include "menus/nested_record.h"
#include "menus/pop_stage.h"
#include "stream/items.h"

#include <zen/canvas.h>
#include <zen/color.h>
#include <zen/director.h>
#include <zen/font.h>
#include <zen/makeup.h>
#include <zen/menu_bar.h>
#include <zen/messages.h>
#include <zen/report.h>
#include <zen/role.h>
#include <zen/table.h>

#include <algorithm>
#include <cstring>
#include <ostream>
#include <utility>

static const zeninitZenMenuBar registration("ZenMenuBar", "ZenReliefRectangle");

namespace {

ZenMakeUp* markMakeUp(ZenMakeUp* own)
{
    return own->director()->makeUpForeground(own, own->director()->color("blue", 0));
}

// Whether a press lies beside the open bar and its menus, and closes them as the loss of the focus does.
bool closesBeside(ZenMenuBar* bar, const ZenEvent& press)
{
    ZenStage* const stage = bar && bar->hasInput() ? bar->getStage() : nullptr;
    if (!stage || stage->director()->grabView() != stage || ZenIsOverOpenMenu(bar, press))
        return false; // also when the program has opened another menu since
    const Zen2dRect window = stage->globalBBox();
    if (bar->bbox2d(stage->transformer()).contains(Zen2dPoint(press.rootX - window.x, press.rootY - window.y)))
        return false;
    const ZenWatch<ZenActor> exists(bar);
    ZenEvent leaves;
    leaves.type = ZenFocusOut;
    if (ZenRole* const role = bar->getRole())
        role->input2d(bar, leaves, stage);
    return !exists || !bar->hasInput();
}

} // namespace

ZenMenuBar::ZenMenuBar(ZenDirector* director, const Zen2dRect& rect, unsigned short count, const char* const* labels,
                       unsigned short thickness, ZenMakeUp* makeUp) :
    ZenActorClass(director, rect, thickness, makeUp),
    m_markMakeUp(markMakeUp(this->makeUp()))
{
    allowHighlight(1);
    setLabels(count, labels);
}

ZenMenuBar::ZenMenuBar(ZenDirector* director, const Zen2dPoint& origin, unsigned short count, const char* const* labels,
                       unsigned short thickness, ZenMakeUp* makeUp) :
    ZenMenuBar(director, Zen2dRect(origin.x, origin.y, 0, 0), count, labels, thickness, makeUp)
{
    fitToContents();
}

ZenMenuBar::ZenMenuBar(const ZenMenuBar& other) : ZenActorClass(other), m_markMakeUp(other.m_markMakeUp)
{
    for (const Item& item : other.m_items)
        m_items.push_back({item.label, std::unique_ptr<ZenPopupMenu>(
                                           item.menu ? static_cast<ZenPopupMenu*>(item.menu->copy()) : nullptr)});
}

ZenMenuBar::~ZenMenuBar()
{
    leaveContainer();
}

// A menu bar with an open menu gets all input of its stage, so it gives the input back before it leaves the stage.
void ZenMenuBar::setStage(ZenStage* stage)
{
    if (stage != getStage()) {
        giveInputBack();
        m_selected = -1;
    }
    ZenReliefRectangle::setStage(stage);
}

void ZenMenuBar::write(ZenOStream& out) const
{
    ZenReliefRectangle::write(out);
    out.writeComments("ZenMenuBar class", 1);
    out << m_markMakeUp << count();
    std::ostream& text = out.out();
    for (std::size_t i = 0; i < m_items.size(); ++i) {
        text << out.tabulation() << "labelItem\t";
        ZenWriteString(text, m_items[i].label.orEmpty(), 0, 0);
        out.writeComments(("mb " + std::to_string(i) + ' ').c_str(), 0);
        text << '\n' << out.tabulation() << "itemSubMenu\t";
        if (m_items[i].menu) {
            ZenWriteNested(out, m_items[i].menu.get());
            text << '\n';
        } else {
            text << "no\n";
        }
    }
}

ZenMenuBar::ZenMenuBar(ZenIStream& in) : ZenActorClass(in)
{
    unsigned short count = 0;
    in >> m_markMakeUp >> count;
    if (!m_markMakeUp)
        m_markMakeUp = markMakeUp(makeUp());
    while (m_items.size() < count) {
        in.nextItem();
        const std::string key = ZenReadWord(in.in());
        if (key != "labelItem") {
            ZenError("ZenMenuBar :Bad key (%s %s)\n", key.c_str(), "labelItem");
            return;
        }
        Item item{ZenReadString(in.in()), nullptr};
        std::string menu = "no";
        if (!_ZenReadItem_(in, "itemSubMenu", menu))
            return;
        if (menu != "no") {
            if (!menu.starts_with('{')) {
                ZenError("ZenMenuBar :Bad begin separator (%s %c) \n", menu.c_str(), '{');
                return;
            }
            std::unique_ptr<ZenActor> read;
            if (!ZenReadNested(in, "ZenMenuBar", read))
                return;
            if (read && read->isSubtypeOf("ZenPopupMenu")) { // any other actor is deleted
                item.menu.reset(static_cast<ZenPopupMenu*>(read.release()));
                item.menu->computeBBox();
            }
        }
        m_items.push_back(std::move(item));
    }
}

const char* ZenMenuBar::defaultRole() const
{
    return "MenuBar";
}

void ZenMenuBar::setFont(ZenRasterFont* font)
{
    beginDrawing(0);
    ZenReliefRectangle::setFont(font);
    m_markMakeUp = director()->makeUpFont(m_markMakeUp, font);
    flushDrawing(0);
}

void ZenMenuBar::setMakeUp(ZenMakeUp* makeUp)
{
    beginDrawing(0);
    ZenReliefRectangle::setMakeUp(makeUp);
    m_markMakeUp = director()->makeUpForeground(this->makeUp(), m_markMakeUp->foreground());
    flushDrawing(0);
}

void ZenMenuBar::setOverwrite(unsigned long overwrite)
{
    ZenReliefRectangle::setOverwrite(overwrite);
    m_markMakeUp->setOverwrite(overwrite);
}

void ZenMenuBar::setMode(ZenDrawMode mode)
{
    ZenReliefRectangle::setMode(mode);
    m_markMakeUp->setMode(mode);
}

// Labels and their menus. Open menus close before a menu is deleted.

void ZenMenuBar::setLabels(unsigned short count, const char* const* labels)
{
    std::vector<Item> items;
    for (unsigned short i = 0; i < count; ++i)
        items.push_back({labels[i], nullptr});
    beginDrawing(1);
    closeMenus();
    m_items.swap(items);
    items.clear(); // now, because a hook may close the director
    flushDrawing(1);
}

void ZenMenuBar::setLabel(unsigned short index, const char* label)
{
    if (index >= m_items.size())
        return;
    beginDrawing(1);
    m_items[index].label = label;
    flushDrawing(1);
}

unsigned short ZenMenuBar::insertItem(unsigned short position, const char* label, ZenPopupMenu* menu)
{
    position = std::min(position, count());
    Item item{label, std::unique_ptr<ZenPopupMenu>(menu)};
    beginDrawing(1);
    m_items.insert(m_items.begin() + position, std::move(item));
    flushDrawing(1);
    return position;
}

void ZenMenuBar::removeItem(unsigned short index)
{
    if (index >= m_items.size())
        return;
    beginDrawing(1);
    closeMenus();
    m_items.erase(m_items.begin() + index);
    flushDrawing(1);
}

void ZenMenuBar::setSubMenu(unsigned short index, ZenPopupMenu* menu)
{
    if (index >= m_items.size())
        return;
    beginDrawing(0);
    // Menus stay as they are unless this one is open: its label may be about to open the new menu.
    if (ZenPopupMenu* const before = subMenu(index); before && before->isShown())
        closeMenus();
    m_items[index].menu.reset(menu);
    flushDrawing(0);
}

ZenPopupMenu* ZenMenuBar::subMenu(unsigned short index) const
{
    return index < m_items.size() ? m_items[index].menu.get() : nullptr;
}

short ZenMenuBar::position(const char* label) const
{
    const auto found = std::find_if(m_items.begin(), m_items.end(),
                                    [=](const Item& item) { return std::strcmp(item.label.orEmpty(), label) == 0; });
    return found == m_items.end() ? -1 : static_cast<short>(found - m_items.begin());
}

char** ZenMenuBar::getLabels(unsigned short& count) const
{
    count = this->count();
    return ZenArrayOf(m_items, [](const Item& item) { return item.label.get(); });
}

// The director counts grabs, so the menu bar takes one only.
void ZenMenuBar::takeInput()
{
    ZenStage* const stage = getStage();
    if (!stage)
        return;
    stage->director()->state().closesBeside = [watched = ZenWatch<ZenActor>(this)](const ZenEvent& press) {
        return closesBeside(static_cast<ZenMenuBar*>(watched.get()), press);
    };
    if (m_hasInput)
        return;
    m_hasInput = true;
    stage->director()->grab(stage);
    stage->grab(stage->cursor()); // also closes the menus after a press in another program
    stage->takeInput(this);
}

void ZenMenuBar::giveInputBack()
{
    if (ZenPopupMenu* const open = ZenGetMenu(this)) {
        ZenSetMenu(this, nullptr);
        open->hide();
    }
    if (!m_hasInput)
        return;
    m_hasInput = false;
    ZenStage* const stage = getStage();
    stage->takeInput(nullptr);
    stage->unGrab();
    stage->director()->unGrab(stage);
}

void ZenMenuBar::closeMenus()
{
    giveInputBack();
    setSelectedItem(-1);
}

ZenPopupMenu* ZenMenuBar::chosenMenu() const
{
    return static_cast<ZenPopupMenu*>(m_chosenMenu.get());
}

void ZenMenuBar::setChosenMenu(ZenPopupMenu* menu)
{
    m_chosenMenu = menu;
}

// Places. Each label has the width of an "i" free on both sides. The width of an "m" separates two labels.

unsigned int ZenMenuBar::widthOf(const char* text) const
{
    return *text ? makeUp()->font()->bbox(text, 0, 1).w : 0;
}

template<class Visit>
void ZenMenuBar::forEachPlace(const Zen2dRect& area, Visit visit) const
{
    const long side = widthOf("i"), gap = long(widthOf("m")) + 2 * side;
    long x = area.x;
    for (std::size_t i = 0; i < m_items.size(); ++i) {
        const long width = widthOf(ZenGetMessage(director(), m_items[i].label.orEmpty()));
        if (i + 1 == m_items.size())
            x = std::max(x, long(area.x) + area.w - width - 2 * side);
        if (visit(static_cast<short>(i), x, width))
            return;
        x += width + gap;
    }
}

void ZenMenuBar::fitToContents()
{
    const unsigned int side = widthOf("i"), gap = widthOf("m") + 2 * side;
    unsigned int width = 2 * side + 2u * m_thickness + 2;
    for (const Item& item : m_items)
        width += widthOf(ZenGetMessage(director(), item.label.orEmpty())) + gap;
    change(m_rect, Zen2dRect(m_rect.x, m_rect.y, width, ZenExtentsOf(makeUp()->font()).h + 4u * m_thickness + 2));
}

short ZenMenuBar::pointToPosition(const Zen2dPoint& point, const Zen2dMatrix* matrix) const
{
    const Zen2dRect all = bbox2d(matrix);
    const unsigned int frame = 2u * m_thickness + 2;
    const Zen2dRect area = all.grown(-m_thickness - 1);
    short found = -1;
    if (frame >= all.w || frame >= all.h || !area.contains(point))
        return found;
    const long gap = long(widthOf("m")) + 2 * long(widthOf("i"));
    forEachPlace(area, [&](short index, long x, long width) {
        if (x <= point.x && point.x <= x + width + gap)
            found = index;
        return found >= 0;
    });
    return found;
}

Zen2dRect ZenMenuBar::itemBBox(unsigned short index, const Zen2dMatrix* matrix) const
{
    const Zen2dRect area = bbox2d(matrix).grown(-m_thickness - 1);
    const unsigned int sides = 2 * widthOf("i");
    Zen2dRect box;
    forEachPlace(area, [&](short i, long x, long width) {
        box = {ZenPlace(x, 0).x, area.y, static_cast<unsigned int>(width) + sides, area.h};
        return i == index;
    });
    return box;
}

void ZenMenuBar::bufferedDraw(short label)
{
    redrawLabels(label, -1);
}

// Redraws both at once, because a hook may delete the bar.
void ZenMenuBar::redrawLabels(short one, short other)
{
    if (const Zen2dRect box = ZenBoxAround(this, one, other); box.w)
        redrawNow(box);
}

void ZenMenuBar::setSelectedItem(short index)
{
    if (index == m_selected)
        return;
    redrawLabels(std::exchange(m_selected, index), index);
}

unsigned long ZenMenuBar::setHighlighted(unsigned long on, const Zen2dPoint& pointer, unsigned long redraw)
{
    ZenActor::setHighlighted(on, pointer, 0);
    const ZenStage* const stage = getStage();
    const short index = on && stage ? pointToPosition(pointer, stage->transformer()) : -1;
    if (!stage || index == m_highlighted)
        return 0;
    const short before = std::exchange(m_highlighted, index);
    if (redraw)
        redrawLabels(before, index);
    return 1;
}

void ZenMenuBar::draw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const
{
    const Zen2dRect all = bbox2d(matrix);
    canvas->reliefRectangle(makeUp(), m_relief[Face], m_relief[Light], m_relief[Dark], all, m_thickness, border(),
                            nullptr);
    const Zen2dRect area = all.grown(-m_thickness - 1);
    if (2u * m_thickness + 2 >= std::min(all.w, all.h))
        return;
    const ZenClipScope inner(canvas, area);
    if (!inner)
        return;
    const Zen2dRect seen = inner.clip().box;
    const unsigned int sides = 2 * widthOf("i");
    forEachPlace(area, [&](short index, long x, long width) {
        Zen2dRect box(ZenPlace(x, 0).x, area.y, static_cast<unsigned int>(width) + sides, area.h);
        if (box.intersects(seen)) {
            if (index == m_selected)
                canvas->reliefRectangle(makeUp(), m_relief[Face], m_relief[Light], m_relief[Dark], box, m_thickness, 1,
                                        nullptr);
            box.intersection(area);
            const bool isMarked = isHighlighted() && index == m_highlighted;
            canvas->clipString(isMarked ? static_cast<ZenMakeUp*>(m_markMakeUp) : makeUp(), box,
                               ZenGetMessage(director(), m_items[index].label.orEmpty()), 0, ZenCentre, 1, nullptr);
        }
        return x > seen.right();
    });
}
