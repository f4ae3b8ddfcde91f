/*
 * Draws a ring-bound folder with labelled tabs down its right side and lets a mouse button select
 * one of them. The tabs share one size, which computeMaxWidthHeight() derives from the font and
 * the permitted number of characters. indexBBox() turns this size into places, on which drawing,
 * hit testing, the work area and the fitting of the box build. A change of font, make-up or
 * character limit must therefore recompute the size before flushDrawing(). A button event passes
 * from the role's input2d() through pointToPosition() to selectIndex(), and then to the callback.
 */
#include "display/dispatch.h"
#include "display/key_codes.h"
#include "foundation/lexis.h"
#include "foundation/place.h"
#include "gadgets/label_text.h"
#include "menus/item_queries.h"
#include "stage/outlive.h"
#include "stream/named_files.h"

#include <zen/canvas.h>
#include <zen/director.h>
#include <zen/folder.h>
#include <zen/font.h>
#include <zen/makeup.h>
#include <zen/report.h>
#include <zen/stage.h>
#include <zen/stream.h>

#include <algorithm>
#include <ostream>

static const zeninitZenFolder registration("ZenFolder", "ZenReliefRectangle");
static const zeninitZenFolderRole roleRegistration;

namespace {

// A tab widens towards the page by kSlope at its upper and lower edge, where it overlaps its neighbours. Its outer
// corners are cut off by kCorner.
constexpr int kSlope = 8, kCorner = 5;
// The text begins kSlope from the page's side and ends kCorner before the right edge: 8 + 5 = 13.
// Vertically, slope and corner occur both above and below the text, hence 26.
constexpr unsigned int kTabEdge = kSlope + kCorner; // beyond its text: once in width, twice in height

constexpr int kStrip = 9, kPage = 13; // where the strip under the rings and the page begin, from the left
constexpr unsigned int kLeast = 19;   // what a page needs beyond a tab, in width and in height

} // namespace

ZenFolder::ZenFolder(ZenDirector* director, const Zen2dRect& rect, ZenMakeUp* makeUp) :
    ZenActorClass(director, rect, 0, makeUp), m_spiral(ZenFindBitmap(*director, "spiral.xpm", "spiral.xbm"))
{
    allowHighlight(1);
    border(0);
    computeMaxWidthHeight();
}

// Which tab is lit is not copied, because m_highlighted is left out here. The size of the tabs is
// copied rather than computed again.
ZenFolder::ZenFolder(const ZenFolder& other) :
    ZenActorClass(other), m_spiral(other.m_spiral), m_labels(other.m_labels), m_selected(other.m_selected),
    m_maxIndexChar(other.m_maxIndexChar), m_indexVisible(other.m_indexVisible), m_indexWidth(other.m_indexWidth),
    m_indexHeight(other.m_indexHeight)
{
}

ZenFolder::ZenFolder(ZenIStream& in) : ZenActorClass(in)
{
    unsigned short count = 0;
    in >> m_spiral >> count >> m_selected >> m_maxIndexChar >> m_indexVisible;
    // A bad key ends the loop but keeps the labels read so far. There may then be fewer labels
    // than `count` says, and m_selected may lie beyond them.
    while (m_labels.size() < count) {
        in.nextItem();
        const std::string key = ZenReadWord(in.in());
        if (key != "item") {
            ZenError("ZenFolder::ZenFolder : Bad key (%s %s).\n", key.c_str(), "item");
            break;
        }
        m_labels.emplace_back(ZenReadString(in.in()));
    }
    // The stream does not hold the size of the tabs. It depends on m_maxIndexChar, which must have
    // been read by now.
    computeMaxWidthHeight();
}

ZenFolder::~ZenFolder()
{
    leaveContainer();
}

void ZenFolder::write(ZenOStream& out) const
{
    ZenReliefRectangle::write(out);
    out.writeComments("ZenFolder class", 1);
    // The constructor that takes a ZenIStream reads these values in the same order, and the count
    // tells it how many items follow.
    out << m_spiral << count() << m_selected << m_maxIndexChar << m_indexVisible;
    for (const ZenText& label : m_labels) {
        out.out() << out.tabulation() << "item\t";
        ZenWriteString(out.out(), label.orEmpty(), 0, 0);
        out.out() << '\n';
    }
}

const char* ZenFolder::defaultRole() const
{
    return "Folder";
}

void ZenFolder::setFont(ZenRasterFont* font)
{
    beginDrawing(0);
    ZenReliefRectangle::setFont(font);
    computeMaxWidthHeight();
    flushDrawing(0);
}

void ZenFolder::setMakeUp(ZenMakeUp* makeUp)
{
    beginDrawing(1);
    ZenReliefRectangle::setMakeUp(makeUp);
    computeMaxWidthHeight();
    flushDrawing(1);
}

// Labels.

void ZenFolder::setLabels(unsigned short count, const char* const* labels)
{
    // With a count of 0, this makes an empty vector even from a null pointer, which empty() relies
    // on.
    std::vector<ZenText> next(labels, labels + count);
    beginDrawing(1);
    m_labels.swap(next); // the old labels go last, because `labels` may point to them
    m_selected = 0;
    m_highlighted = -1;
    flushDrawing(1);
}

void ZenFolder::empty()
{
    setLabels(0, nullptr);
}

void ZenFolder::addLabel(const char* label)
{
    // Made before the vector grows, because `label` may point to the text of a label that is
    // already in it, and growing moves the elements.
    const ZenText added(label);
    beginDrawing(1);
    m_labels.push_back(added);
    flushDrawing(1);
}

void ZenFolder::removeLabel(unsigned short index)
{
    if (index >= count())
        return;
    beginDrawing(1);
    m_labels.erase(m_labels.begin() + index);
    flushDrawing(1);
}

void ZenFolder::setLabel(unsigned short index, const char* label)
{
    if (index >= count())
        return;
    beginDrawing(1);
    m_labels[index] = label;
    flushDrawing(1);
}

char* ZenFolder::getLabel(unsigned short index) const
{
    return index < count() ? m_labels[index].get() : nullptr;
}

char** ZenFolder::getLabels(unsigned short& count) const
{
    // The parameter hides the method of the same name, hence `this->`.
    count = this->count();
    return ZenArrayOf(m_labels, [](const ZenText& label) { return label.get(); });
}

void ZenFolder::selectIndex(unsigned short index)
{
    if (index < count())
        change(m_selected, index);
}

void ZenFolder::maxIndexChar(unsigned short characters)
{
    if (characters == m_maxIndexChar)
        return;
    beginDrawing(1);
    m_maxIndexChar = characters;
    computeMaxWidthHeight();
    flushDrawing(1);
}

// Places.

void ZenFolder::computeMaxWidthHeight()
{
    ZenRasterFont* const font = makeUp()->font();
    // Takes the wider of two broad letters for each character, so the size does not depend on the
    // labels and changing them needs no new computation. If "m" is 9 wide and "W" 11, ten
    // characters reserve 110.
    m_indexWidth = std::max(font->bbox("m", 0, 1).w, font->bbox("W", 0, 1).w) * m_maxIndexChar;
    m_indexHeight = ZenExtentsOf(font).h;
}

Zen2dRect ZenFolder::indexBBox(unsigned short index, const Zen2dMatrix* matrix) const
{
    const Zen2dRect all = bbox2d(matrix);
    const unsigned int width = m_indexWidth + kTabEdge, height = m_indexHeight + 2 * kTabEdge;
    // Tabs are one kSlope closer together than they are high, so neighbours share that overlap. A
    // text area of 110 by 14 gives tabs of 123 by 40 that begin 32 apart: tab 2 starts 64 below
    // the top of the folder.
    const Zen2dPoint corner = ZenPlace(long(all.x) + all.w - width - 1, all.y + long(index) * (long(height) - kSlope));
    return {corner.x, corner.y, width, height};
}

long ZenFolder::pointToPosition(const Zen2dPoint& point) const
{
    const ZenStage* const stage = getStage();
    // The first hit counts, so the upper of two tabs wins where they overlap. With tabs 40 high
    // and 32 apart, a point 35 below the top lies in tabs 0 and 1 and yields 0.
    for (unsigned short i = 0; hasTabs() && i < count(); ++i)
        if (indexBBox(i, stage ? stage->transformer() : nullptr).contains(point))
            return i;
    return -1;
}

Zen2dRect ZenFolder::workArea(const Zen2dMatrix* matrix) const
{
    const Zen2dRect all = bbox2d(matrix);
    const auto spiral = static_cast<unsigned int>(m_spiral ? m_spiral->width() : 0);
    // The margins take 10 in both directions besides the spiral. Smaller boxes must leave here,
    // because the unsigned subtractions below would wrap around.
    if (all.w < spiral + 11 || all.h < 11)
        return {};
    Zen2dRect area(all.x + static_cast<int>(spiral) + 5, all.y + 5, all.w - spiral - 10, all.h - 10);
    if (!hasTabs())
        return area;
    const unsigned int tabs = indexBBox(0, nullptr).w;
    // Compared before subtracting, for the same reason: tabs that take the whole width leave no
    // area.
    if (tabs >= area.w)
        return {};
    area.w -= tabs;
    return area;
}

void ZenFolder::fitToContents()
{
    if (!hasTabs())
        return;
    const Zen2dRect last = indexBBox(count() - 1, nullptr);
    // Twice the width of a tab plus 18 exceeds the width of a tab plus kLeast, which draw2d() asks
    // for, because a tab is at least 13 wide.
    const Zen2dRect needed(m_rect.x, m_rect.y, 2 * (m_indexWidth + kTabEdge) + 18,
                           static_cast<unsigned int>(last.bottom() - m_rect.y) + 2);
    if (!m_rect.contains(needed))
        change(m_rect, needed);
}

// Looks.

void ZenFolder::drawFocus2d(ZenCanvas*, const ZenMakeUp*, const Zen2dMatrix*) const {}

void ZenFolder::bufferedDraw(unsigned short index)
{
    const ZenStage* const stage = visibleStage();
    if (hasTabs() && index < count() && stage)
        redrawNow(indexBBox(index, stage->transformer()));
}

unsigned long ZenFolder::setHighlighted(unsigned long on, const Zen2dPoint& pointer, unsigned long redraw)
{
    // The base class is told not to redraw, because a moving pointer affects at most two tabs: the
    // one it has left and the one it has entered. These are redrawn below.
    ZenActor::setHighlighted(on, pointer, 0);
    const long index = on ? pointToPosition(pointer) : -1;
    if (index == m_highlighted)
        return 0;
    // m_highlighted must change before the redrawing, because drawIndex() reads it to choose the
    // colour.
    const long before = std::exchange(m_highlighted, index);
    if (redraw)
        for (const long tab : {index, before})
            if (tab >= 0)
                bufferedDraw(static_cast<unsigned short>(tab));
    return 1;
}

// The strip at the left covers the lower edge of the box, and the tip of the strip reaches beyond the upper edge.
Zen2dRect ZenFolder::paintedBox(const Zen2dMatrix* matrix) const
{
    return ZenWithFarEdges(ZenReliefRectangle::paintedBox(matrix)).grown(makeUp()->lineWidth());
}

void ZenFolder::draw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const
{
    const Zen2dRect all = bbox2d(matrix);
    const Zen2dRect tab = indexBBox(0, matrix);
    const bool showsTabs = hasTabs() && all.h >= tab.h + kLeast;
    // The order of the tests matters: once the width is known to be at least kLeast, the
    // subtraction cannot wrap around. With tabs of 123 by 40, a box needs a height of 59 to show
    // tabs at all, and then a width of 143, or else it becomes a plain rectangle.
    if (all.h < 10 || all.w < kLeast || (showsTabs && all.w - kLeast <= tab.w)) {
        canvas->rectangle(m_relief[Light], all, 1, nullptr);
        return;
    }
    const int x = all.x, y = all.y, h = static_cast<int>(all.h), w = static_cast<int>(all.w - (showsTabs ? tab.w : 0));
    const int left = x + kStrip, edge = x + kPage;
    const Zen2dPoint strip[] = {{left, y + 5}, {edge, y}, {edge, y + h}, {left, y + h}, {left, y + 5}};
    canvas->polyLine(m_relief[Sunken], 5, strip, 1, nullptr);
    canvas->polyLine(makeUp(), 5, strip, 0, nullptr);
    canvas->line(makeUp(), {left, y + h - 1}, {edge, y + h - 1}, nullptr);

    const auto pageWidth = static_cast<unsigned int>(w - kPage);
    const Zen2dRect page(edge, y, pageWidth, all.h - 1);
    canvas->rectangle(m_relief[Light], page, 1, nullptr);
    canvas->rectangle(makeUp(), page, 0, nullptr);
    canvas->line(m_relief[Dark], {edge, y + h - 1}, {x + w, y + h - 1}, nullptr);
    canvas->rectangle(makeUp(), {edge, y, pageWidth, all.h + 1}, 0, nullptr);

    if (m_spiral && m_spiral->height())
        drawSpiral(canvas, all);
    if (!showsTabs)
        return;
    // From the last tab to the first, so that an upper tab covers the edge of the one below it.
    // The selected tab follows at the end and lies in front of both its neighbours.
    for (unsigned short i = count(); i-- > 0;)
        if (i != m_selected)
            drawIndex(canvas, all, i, matrix);
    // The selection may lie beyond the labels, for instance in an empty folder or after labels
    // were removed.
    if (m_selected < count())
        drawIndex(canvas, all, m_selected, matrix);
}

// Draws only the visible rings, however high the folder is. No canvas shows anything farther away from its origin than
// `far`.
void ZenFolder::drawSpiral(ZenCanvas* canvas, const Zen2dRect& all) const
{
    constexpr int far = 8192;
    const Zen2dRegion* const clip = canvas->getClip();
    const Zen2dRect seen = clip && clip->count ? clip->box : Zen2dRect(-far, -far, 2 * far, 2 * far);
    const long ring = static_cast<long>(m_spiral->height()), top = all.y + 5l;
    // The caller has made sure that `ring` is not 0. With rings 12 high, a folder at y = 0 that is
    // 127 high and a clip from 29 with height 20, `first` is 24 / 12 = 2 and `end` is the lesser
    // of 10 and 44 / 12 + 1 = 4, so rings 2 and 3 are drawn.
    const long first = std::max((seen.y - top) / ring, 0l);
    const long end = std::min((all.h - 7l) / ring, (long(seen.y) + seen.h - top) / ring + 1);
    for (long i = first; i < end; ++i) {
        const Zen2dPoint place = ZenPlace(all.x, top + i * ring);
        canvas->clipBitmap(
            makeUp(), {place.x, place.y, static_cast<unsigned int>(m_spiral->width()), static_cast<unsigned int>(ring)},
            m_spiral, ZenLeft, 0, nullptr);
    }
}

void ZenFolder::drawIndex(ZenCanvas* canvas, const Zen2dRect& clip, unsigned short index,
                          const Zen2dMatrix* matrix) const
{
    const Zen2dRect tab = indexBBox(index, matrix);
    // A tab that would stick out of the folder is left out as a whole, not cut off.
    if (!clip.contains(tab))
        return;
    const bool isSelected = index == m_selected;
    const int inside = isSelected ? 0 : 1;
    const int left = tab.x + kSlope, top = tab.y + kSlope, right = tab.right(), bottom = tab.bottom() - kSlope;
    const Zen2dPoint first(tab.x + inside, tab.y + inside), last(tab.x + inside, tab.bottom() - inside);
    const Zen2dPoint outline[] = {first,
                                  {left, top},
                                  {right - kCorner, top},
                                  {right, top + kCorner},
                                  {right, bottom - kCorner},
                                  {right - kCorner, bottom},
                                  {left, bottom},
                                  last,
                                  first};
    const bool isLit = isHighlighted() && index == m_highlighted && !isSelected;
    canvas->polyLine(m_relief[isSelected ? Light : isLit ? Sunken : Face], 9, outline, 1, nullptr);
    if (!isSelected)
        canvas->line(m_relief[Dark], first, last, nullptr);
    // One point fewer than above leaves the side towards the page open, so the selected tab, which
    // has the page's colour, merges with it. The other tabs got a dark line there.
    canvas->polyLine(makeUp(), 8, outline, 0, nullptr);

    const std::string text = std::string(m_labels[index].orEmpty()).substr(0, m_maxIndexChar);
    if (!text.empty())
        canvas->clipString(makeUp(), {left, top + kCorner, m_indexWidth, m_indexHeight}, text.c_str(), 0, ZenLeft, 1,
                           nullptr);
}

const char* ZenFolderRole::className() const
{
    return "Folder";
}

void ZenFolderRole::validate(ZenActor* actor, ZenStage* stage)
{
    stage->callCallback(actor);
}

unsigned long ZenFolderRole::input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage)
{
    const bool isClick = event.type == ZenButtonUp && !ZenIsOfWheel(event);
    if (!actor->isSubtypeOf("ZenFolder") || !(isClick || ZenPressesButton(event)))
        return 0;
    auto* const folder = static_cast<ZenFolder*>(actor);
    const long index = folder->pointToPosition({event.x, event.y});
    // A press selects the tab at once, so the release over the same tab ends here and does not
    // call the callback again.
    if (index < 0 || index == folder->selectedIndex())
        return 0;
    // Selecting may have consequences that end the life of the folder or the stage, so the
    // callback depends on the result of ZenOutlive().
    if (ZenOutlive(stage, folder, [=] { folder->selectIndex(static_cast<unsigned short>(index)); }))
        validate(folder, stage);
    return 1;
}
