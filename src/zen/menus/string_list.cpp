// What a list holds: its items, its selection and its record.

#include "gadgets/label_text.h"
#include "menus/item_queries.h"
#include "menus/list_item.h"
#include "stage/bracket.h"
#include "stream/items.h"

#include <zen/canvas.h>
#include <zen/director.h>
#include <zen/makeup.h>
#include <zen/messages.h>
#include <zen/report.h>
#include <zen/stage.h>
#include <zen/string_list.h>

#include <algorithm>
#include <cstring>
#include <limits>
#include <ostream>
#include <utility>

static const zeninitZenStringList registration("ZenStringList", "ZenReliefRectangle");

namespace {

// Counts and indices are unsigned short, so 65535 items are the most that count() can tell.
constexpr std::size_t kMostItems = std::numeric_limits<unsigned short>::max();

} // namespace

ZenStringList::ZenStringList(ZenDirector* director, const Zen2dRect& rect, unsigned short count,
                             const char* const* labels, const ZenBitmap* const* bitmaps, ZenPosition position,
                             unsigned short thickness, unsigned short space, ZenMakeUp* makeUp) :
    ZenActorClass(director, rect, thickness, makeUp),
    m_position(position), m_space(space)
{
    allowHighlight(1);
    setLabels(count, labels, bitmaps);
}

ZenStringList::ZenStringList(ZenDirector* director, const Zen2dPoint& origin, unsigned short count,
                             const char* const* labels, const ZenBitmap* const* bitmaps, ZenPosition position,
                             unsigned short thickness, unsigned short space, ZenMakeUp* makeUp) :
    ZenActorClass(director, Zen2dRect(origin.x, origin.y, 0, 0), thickness, makeUp),
    m_position(position), m_space(space)
{
    allowHighlight(1);
    setLabels(count, labels, bitmaps);
    // The list starts with no size and takes it from its items, so they must have been measured by
    // setLabels() before.
    fitToContents();
}

ZenStringList::ZenStringList(const ZenStringList& other) :
    ZenActorClass(other), m_items(other.m_items), m_hasBitmaps(other.m_hasBitmaps), m_firstItem(other.m_firstItem),
    m_fillsRows(other.m_fillsRows), m_exclusive(other.m_exclusive), m_translates(other.m_translates),
    m_offset(other.m_offset), m_position(other.m_position), m_space(other.m_space), m_maxWidth(other.m_maxWidth),
    m_itemHeight(other.m_itemHeight), m_transformer(other.m_transformer)
{
    // A copy has the same items but starts without a selection.
    for (Item& item : m_items)
        item.selected = 0;
    // Scroll bars belong to one list, so the copy gets its own wherever the other list has one.
    makeBars(other.m_vertical != nullptr, other.m_horizontal != nullptr);
}

ZenStringList::~ZenStringList()
{
    // Done here because the items and scroll bars are already destroyed when the base destructor
    // runs.
    leaveContainer();
}

void ZenStringList::write(ZenOStream& out) const
{
    ZenReliefRectangle::write(out);
    out.writeComments("ZenStringList class", 1);
    // The stream constructor reads these values in the same order. An empty list has no top row to
    // ask for, so its stored first item is written.
    out << bbox2d(nullptr) << (m_items.empty() ? m_firstItem : topRow()) << m_exclusive << m_space << m_offset
        << m_position;
    std::ostream& text = out.out();
    text << out.tabulation() << "hScrollBar\t" << (m_horizontal ? "yes" : "no") << '\n'
         << out.tabulation() << "vScrollBar\t" << (m_vertical ? "yes" : "no") << '\n';
    out << count();
    for (const Item& item : m_items) {
        ZenWriteListItem(out, item.label, item.bitmap);
        text << ' ' << item.selected << '\n';
    }
}

ZenStringList::ZenStringList(ZenIStream& in) : ZenActorClass(in), m_position(ZenLeft), m_space(0)
{
    in >> m_rect >> m_firstItem >> m_exclusive >> m_space >> m_offset >> m_position;
    std::string horizontal, vertical;
    // If either line is missing, the list stays without items and scroll bars.
    if (!_ZenReadItem_(in, "hScrollBar", horizontal) || !_ZenReadItem_(in, "vScrollBar", vertical))
        return;
    unsigned short count = 0;
    in >> count;
    // Ends at the announced count or at the first item that cannot be read; the items before it
    // are kept.
    for (Item item; m_items.size() < count && ZenReadListItem(in, "ZenStringList", item.label, item.bitmap);) {
        ZenReadNumber(in.in(), item.selected);
        m_hasBitmaps |= item.bitmap != nullptr;
        m_items.push_back(item);
    }
    // Sizes are not in the record. They must be measured before the offset is limited: an offset
    // of 300 with a widest item of 120 becomes 120.
    computeMaxWidthHeight();
    m_offset = std::min<unsigned long>(m_offset, m_maxWidth);
    makeBars(vertical == "yes", horizontal == "yes");
}

const char* ZenStringList::defaultRole() const
{
    return "StringList";
}

// Items. Each item is measured once, when it is added.

const char* ZenStringList::shownText(const Item& item) const
{
    // Translation happens only for display and measuring. getLabel() and getPosition() work with
    // the label as it was set.
    const char* const label = item.label.orEmpty();
    return m_translates ? ZenGetMessage(director(), label) : label;
}

void ZenStringList::measure(Item& item) const
{
    // The size depends on the makeup, the position and the space, so whoever changes one of them
    // must call rowsHaveChanged().
    item.size = ZenShownSizes(makeUp(), shownText(item), item.bitmap, m_position, m_space);
}

void ZenStringList::itemsHaveChanged()
{
    // Works from the stored sizes and does not measure again, so new or changed items must have
    // been measured before. Items 14 and 18 high give rows of 18.
    const unsigned int before = std::exchange(m_itemHeight, 0u);
    m_maxWidth = 0;
    for (const Item& item : m_items) {
        m_maxWidth = std::max(m_maxWidth, item.size.w);
        m_itemHeight = std::max(m_itemHeight, item.size.h);
    }
    // A former height of 0 means that there were no rows yet, so the list is first placed to show
    // whole rows. Otherwise its place stays and only the scroll bars follow.
    before ? adjustScrollbar() : place(withWholeRows(bbox2d(nullptr)));
}

// Unlike itemsHaveChanged(), this measures each item again, for changes that affect all sizes at
// once.
void ZenStringList::computeMaxWidthHeight()
{
    m_maxWidth = m_itemHeight = 0;
    for (Item& item : m_items) {
        measure(item);
        m_maxWidth = std::max(m_maxWidth, item.size.w);
        m_itemHeight = std::max(m_itemHeight, item.size.h);
    }
}

void ZenStringList::setLabels(unsigned short count, const char* const* labels, const ZenBitmap* const* bitmaps)
{
    // The new items are complete before the old ones are touched, so labels and bitmaps that
    // belong to this list can still be read here.
    std::vector<Item> items;
    for (unsigned short i = 0; i < count; ++i) {
        items.push_back({labels[i], bitmaps ? const_cast<ZenBitmap*>(bitmaps[i]) : nullptr});
        measure(items.back());
    }
    beginDrawing(1);
    // The mark is set only where items go away, and a longer list does not clear it.
    m_fillsRows |= count < m_items.size();
    m_items.swap(items);
    items.clear(); // now, because a hook may close the director
    // Any array counts, even one that holds only null pointers.
    m_hasBitmaps = bitmaps;
    if (count)
        itemsHaveChanged();
    flushDrawing(1);
}

void ZenStringList::empty()
{
    setLabels(0, nullptr, nullptr);
}

void ZenStringList::insertLabel(unsigned short index, const char* label, ZenBitmap* bitmap)
{
    if (m_items.size() >= kMostItems) {
        ZenError("ZenStringList::insertLabel : There are %zu items already.\n", kMostItems);
        return;
    }
    Item item{label, bitmap};
    measure(item);
    // Kept aside because the item is moved into the array below.
    const Zen2dRect size = item.size;
    beginDrawing(1);
    m_hasBitmaps |= bitmap != nullptr;
    // An index past the end appends: index 9 in a list of three items inserts at 3.
    m_items.insert(m_items.begin() + std::min(index, count()), std::move(item));
    if (m_itemHeight) { // spares a look at all other items
        // One more item can only raise the two maxima, so comparing with its own size is enough.
        m_maxWidth = std::max(m_maxWidth, size.w);
        m_itemHeight = std::max(m_itemHeight, size.h);
        adjustScrollbar();
    } else {
        itemsHaveChanged();
    }
    flushDrawing(1);
}

void ZenStringList::addLabel(const char* label, ZenBitmap* bitmap)
{
    insertLabel(count(), label, bitmap);
}

void ZenStringList::removeLabel(unsigned short index)
{
    if (index >= count())
        return;
    beginDrawing(1);
    m_items.erase(m_items.begin() + index);
    m_fillsRows = true;
    // The removed item may have been the widest or highest, so both maxima are worked out anew.
    itemsHaveChanged();
    flushDrawing(1);
}

void ZenStringList::setLabel(unsigned short index, const char* label, ZenBitmap* bitmap)
{
    if (index >= count())
        return;
    beginDrawing(1);
    Item& item = m_items[index];
    item.label = label;
    if (item.bitmap && item.bitmap != bitmap) // the same bitmap may stand for a missing one, whose name is kept
        item.bitmap = bitmap;
    measure(item);
    // The new label may be smaller than the old one, so a comparison with this item alone would
    // not do.
    itemsHaveChanged();
    flushDrawing(1);
}

void ZenStringList::removeSelections()
{
    beginDrawing(1);
    // The number of erased items decides about the mark, so a call without a selection leaves it
    // as it was.
    m_fillsRows |= std::erase_if(m_items, [](const Item& item) { return item.selected; }) != 0;
    itemsHaveChanged();
    flushDrawing(1);
}

char* ZenStringList::getLabel(unsigned short index) const
{
    return index < count() ? m_items[index].label.get() : nullptr;
}

ZenBitmap* ZenStringList::getBitmap(unsigned short index) const
{
    return index < count() ? static_cast<ZenBitmap*>(m_items[index].bitmap) : nullptr;
}

char** ZenStringList::getLabels(unsigned short& count) const
{
    count = this->count();
    // The strings still belong to the items, so they must not be deleted and do not outlast a
    // change of the list.
    return ZenArrayOf(m_items, [](const Item& item) { return item.label.get(); });
}

ZenBitmap** ZenStringList::getBitmaps(unsigned short& count) const
{
    // Without bitmaps the count is 0 and not the number of items, to match the null array.
    count = m_hasBitmaps ? this->count() : 0;
    if (!m_hasBitmaps)
        return nullptr;
    return ZenArrayOf(m_items, [](const Item& item) { return static_cast<ZenBitmap*>(item.bitmap); });
}

short ZenStringList::getPosition(const char* label, short start) const
{
    if (!label || start < 0 || start >= count())
        return -1;
    const auto found = std::find_if(m_items.begin() + start, m_items.end(),
                                    [=](const Item& item) { return std::strcmp(item.label.orEmpty(), label) == 0; });
    const auto position = found - m_items.begin();
    // The result is a short, so a match beyond 32767 is reported as -1, like a label that is not
    // there.
    return found == m_items.end() || position > std::numeric_limits<short>::max() ? -1 : static_cast<short>(position);
}

// Selection.

void ZenStringList::setSelectedItem(unsigned short index, unsigned long on)
{
    if (index >= count())
        return;
    // One bracket spans all the redraws below, as an exclusive choice may redraw several rows.
    const ZenBracket bracket(visibleStage());
    if (on && m_exclusive)
        for (unsigned short i = 0; i < count(); ++i)
            if (std::exchange(m_items[i].selected, 0ul))
                itemBufferedDraw(i);
    m_items[index].selected = on;
    itemBufferedDraw(index);
}

unsigned long ZenStringList::isSelected(unsigned short index) const
{
    return index < count() ? m_items[index].selected : 0;
}

// Gives -1 if nothing is selected. With several selected items the one nearest the top counts, and
// getSelection() relies on that.
long ZenStringList::getFirstSelectedItem() const
{
    const auto found = std::find_if(m_items.begin(), m_items.end(), [](const Item& item) { return item.selected; });
    return found == m_items.end() ? -1 : found - m_items.begin();
}

char* ZenStringList::getSelection() const
{
    const long first = getFirstSelectedItem();
    return first < 0 ? nullptr : getLabel(static_cast<unsigned short>(first));
}

char** ZenStringList::getSelections(unsigned short& count) const
{
    const auto isSelected = [](const Item& item) { return item.selected != 0; };
    // Counting first gives the array its exact size. Without a selection no array is made and the
    // result is null.
    count = static_cast<unsigned short>(std::count_if(m_items.begin(), m_items.end(), isSelected));
    if (!count)
        return nullptr;
    // The caller gets the array and has to delete it with delete[], but the strings remain those
    // of the items.
    char** const labels = new char*[count];
    char** next = labels;
    for (const Item& item : m_items)
        if (item.selected)
            *next++ = item.label.get();
    return labels;
}

// Looks. The scroll bars have the same.

void ZenStringList::setBackground(ZenColor* color)
{
    beginDrawing(0);
    ZenReliefRectangle::setBackground(color);
    // Either bar may be missing, which shows as a null pointer.
    for (ZenScrollBar* bar : {m_vertical.get(), m_horizontal.get()})
        if (bar)
            bar->setBackground(color);
    flushDrawing(0);
}

void ZenStringList::setMode(ZenDrawMode mode)
{
    ZenReliefRectangle::setMode(mode);
    for (ZenScrollBar* bar : {m_vertical.get(), m_horizontal.get()})
        if (bar)
            bar->setMode(mode);
}

void ZenStringList::setOverwrite(unsigned long overwrite)
{
    ZenReliefRectangle::setOverwrite(overwrite);
    for (ZenScrollBar* bar : {m_vertical.get(), m_horizontal.get()})
        if (bar)
            bar->setOverwrite(overwrite);
}

void ZenStringList::setFont(ZenRasterFont* font)
{
    beginDrawing(0);
    ZenReliefRectangle::setFont(font);
    // Another font changes the size of each label, so the stored sizes no longer hold.
    rowsHaveChanged();
    flushDrawing(0);
}

void ZenStringList::setMakeUp(ZenMakeUp* makeUp)
{
    beginDrawing(1);
    ZenReliefRectangle::setMakeUp(makeUp);
    rowsHaveChanged();
    flushDrawing(1);
}

void ZenStringList::setThickness(unsigned short thickness)
{
    // Spares measuring all items again when nothing changes.
    if (thickness == m_thickness)
        return;
    beginDrawing(1);
    m_thickness = thickness;
    // The bars get the new thickness before the list is laid out again, so that the layout already
    // counts with it.
    for (ZenScrollBar* bar : {m_vertical.get(), m_horizontal.get()})
        if (bar)
            bar->setThickness(thickness);
    rowsHaveChanged();
    flushDrawing(1);
}

void ZenStringList::labelBitmapPosition(ZenPosition position)
{
    if (position == m_position)
        return;
    beginDrawing(1);
    m_position = position;
    rowsHaveChanged();
    flushDrawing(1);
}

void ZenStringList::labelBitmapSpace(unsigned short space)
{
    if (space == m_space)
        return;
    beginDrawing(1);
    m_space = space;
    rowsHaveChanged();
    flushDrawing(1);
}

// Other rows may have another height, so that another number of them fits into the list.
void ZenStringList::rowsHaveChanged()
{
    // Must come first, so that apply2d() works with the new row height.
    computeMaxWidthHeight();
    apply2d(Zen2dMatrix());
}
