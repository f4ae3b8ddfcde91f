// The parts of a decoration, and where they are.

#include "foundation/place.h"
#include "stage/bracket.h"
#include "stage/fit_actor.h"
#include "stage/quiet.h"

#include <zen/color.h>
#include <zen/decor_roles.h>
#include <zen/director.h>
#include <zen/makeup.h>
#include <zen/scroll_bar.h>
#include <zen/stage.h>
#include <zen/table.h>

#include <algorithm>
#include <cstring>

namespace {

constexpr unsigned short kBevel = 2;

// Made at first use and then shared. Under this key each bar from makeBar() carries its
// decoration.
ZenKey* decorKey()
{
    if (!ZenDecor::_inDecor)
        ZenDecor::_inDecor = ZenGetKey("ScrollBarInDecor", 1);
    return ZenDecor::_inDecor;
}

// The sizes are unsigned, so twice the margin must not exceed the width or height, or they wrap
// around. A rectangle of 100 x 60 with a margin of 5 becomes 90 x 50.
Zen2dRect inset(Zen2dRect rect, unsigned int margin)
{
    return {rect.x + static_cast<int>(margin), rect.y + static_cast<int>(margin), rect.w - 2 * margin,
            rect.h - 2 * margin};
}

void dressTitle(ZenDecorTitleBar* title, ZenMakeUp* makeUp)
{
    title->setMakeUp(makeUp);
    title->computeMakeUps();
}

} // namespace

ZenDecor::ZenDecor(ZenDirector* director, const Zen2dRect& rect, ZenMakeUp* makeUp) :
    ZenActorClass(director, makeUp), m_rect(rect)
{
    decorKey();
    allowHighlight(1);
}

// The bars, reliefs and title are made anew by the same methods that show them, not copied,
// because bars and title role refer to their own decoration.
ZenDecor::ZenDecor(const ZenDecor& other) : ZenActorClass(other), m_rect(other.m_rect), m_iconified(other.m_iconified)
{
    decorKey();
    if (other.m_verticalBar || other.m_horizontalBar)
        ZenDecor::showScrollBars(other.m_horizontalBar != nullptr, other.m_verticalBar != nullptr,
                                 other.m_horizontalAtBottom ? ZenBottom : ZenTop,
                                 other.m_verticalAtRight ? ZenLeft : ZenRight, other.m_barWidth);
    if (other.m_innerRelief)
        showDecoration(other.m_borderWidth);
    if (other.m_title) {
        showTitleBar(other.m_title->label(), other.m_titleHeight);
        dressTitle(m_title.get(), other.m_title->makeUp());
    }
    // The colour comes last, when the parts that it applies to exist. If there is a title, its
    // colour is used for the reliefs as well.
    if (const ZenReliefRectangle* const part = other.m_title ? other.m_title.get() : other.m_outerRelief.get())
        setDecorationColor(part->makeUp()->background());
    if (other.m_icon)
        m_icon.reset(other.m_icon->copy());
}

ZenDecor::~ZenDecor()
{
    // The members are destroyed only after this body, so the parts still exist while the
    // decoration leaves its container.
    leaveContainer();
}

const char* ZenDecor::defaultRole() const
{
    return "Decor";
}

void ZenDecor::setStage(ZenStage* stage)
{
    ZenActor::setStage(stage);
    // Parts made later get the same property in makeBar() and showTitleBar().
    for (ZenActor* part : std::initializer_list<ZenActor*>{m_verticalBar.get(), m_horizontalBar.get(), m_title.get()})
        if (part)
            part->setUserProperty(_inVirtualStage, stage);
}

// Showing and hiding parts.

std::unique_ptr<ZenScrollBar> ZenDecor::makeBar(ZenPosition orientation)
{
    // The rectangle stays empty until layOut() gives the bar its place.
    auto bar = std::make_unique<ZenScrollBar>(director(), Zen2dRect(), orientation, kBevel, nullptr);
    bar->border(0);
    bar->setUserProperty(decorKey(), this);
    bar->setUserProperty(_inVirtualStage, getStage());
    if (const char* const role = bar->defaultRole())
        bar->setRole(ZenGetRole(role));
    return bar;
}

void ZenDecor::partsHaveChanged()
{
    const ZenBracket bracket(this);
    // The layout may end in the deletion of this object, so the hook is called only if it still
    // exists.
    const ZenWatch<ZenActor> exists(this);
    internalUpdate();
    if (exists)
        fitToContents();
}

unsigned long ZenDecor::showScrollBars(unsigned long horizontal, unsigned long vertical, ZenPosition horizontalSide,
                                       ZenPosition verticalSide, unsigned short width)
{
    // ZenLeft puts the vertical bar at the right of the interior, while ZenBottom puts the
    // horizontal one at the bottom. The copy and stream constructors translate back in the same
    // way.
    const unsigned long atRight = verticalSide == ZenLeft, atBottom = horizontalSide == ZenBottom;
    // The negations reduce pointers and flags to yes or no, so any nonzero argument equals a
    // present bar. The result is 0 if nothing changes. A bar that stays is kept and only placed
    // anew.
    if (!m_horizontalBar == !horizontal && !m_verticalBar == !vertical && width == m_barWidth &&
        atRight == m_verticalAtRight && atBottom == m_horizontalAtBottom)
        return 0;
    m_barWidth = width;
    m_verticalAtRight = atRight;
    m_horizontalAtBottom = atBottom;
    if (!vertical)
        m_verticalBar.reset();
    else if (!m_verticalBar)
        m_verticalBar = makeBar(ZenVertical);
    if (!horizontal)
        m_horizontalBar.reset();
    else if (!m_horizontalBar)
        m_horizontalBar = makeBar(ZenHorizontal);
    partsHaveChanged();
    return 1;
}

// Nonzero arguments name the bars to remove. If none of them is there, the layout is left alone
// and the result is 0.
unsigned long ZenDecor::hideScrollBars(unsigned long horizontal, unsigned long vertical)
{
    if (!(vertical && m_verticalBar) && !(horizontal && m_horizontalBar))
        return 0;
    if (vertical)
        m_verticalBar.reset();
    if (horizontal)
        m_horizontalBar.reset();
    const ZenBracket bracket(this);
    fitToContents();
    internalUpdate();
    return 1;
}

void ZenDecor::showDecoration(unsigned short width)
{
    // Equal width alone is not enough to return: the stream constructor has already read
    // m_borderWidth when it calls this, and the reliefs still have to be made.
    if (m_innerRelief && width == m_borderWidth)
        return;
    m_borderWidth = width;
    // Both reliefs come and go together, so a test of one of them stands for the border. Present
    // ones keep their colour, and new ones take that of the title.
    for (std::unique_ptr<ZenReliefRectangle>* relief : {&m_outerRelief, &m_innerRelief}) {
        if (*relief)
            continue;
        *relief = std::make_unique<ZenReliefRectangle>(director(), Zen2dRect(), kBevel, nullptr);
        if (m_title)
            (*relief)->setBackground(m_title->makeUp()->background());
        (*relief)->border(0);
        if (relief == &m_innerRelief)
            (*relief)->invert();
        (*relief)->allowHighlight(1);
    }
    partsHaveChanged();
}

void ZenDecor::hideDecoration()
{
    if (!m_outerRelief)
        return;
    m_outerRelief.reset();
    m_innerRelief.reset();
    partsHaveChanged();
}

void ZenDecor::showTitleBar(const char* label, unsigned short height)
{
    if (!label)
        label = "";
    // A missing label counts as an empty one, on both sides of the comparison.
    if (m_title && height == m_titleHeight && std::strcmp(m_title->label() ? m_title->label() : "", label) == 0)
        return;
    const ZenText text(label); // a copy: `label` may belong to the present title
    m_titleHeight = height;
    // A changed title is replaced as a whole. The old one lives until the new one has taken over
    // its make-up.
    std::unique_ptr<ZenDecorTitleBar> title(createTitle(text, m_titleHeight, {}));
    if (m_title)
        dressTitle(title.get(), m_title->makeUp());
    m_title = std::move(title);
    m_title->setUserProperty(_inVirtualStage, getStage());
    // The colour of the border goes before the one inherited from the old title.
    if (m_outerRelief)
        m_title->setBackground(m_outerRelief->makeUp()->background());
    partsHaveChanged();
}

void ZenDecor::hideTitleBar()
{
    if (!m_title)
        return;
    m_title.reset();
    partsHaveChanged();
}

// The caller owns the result. The height is not used here, because layOut() sets the final place
// from m_titleHeight.
ZenDecorTitleBar* ZenDecor::createTitle(const char* label, const unsigned short&, const Zen2dRect& rect) const
{
    auto* const title = new ZenDecorTitleBar(director(), rect, label, nullptr, ZenCentre, kBevel, 4, nullptr);
    title->border(0);
    title->setRole(new ZenDecorTitleBarRole(const_cast<ZenDecor*>(this)));
    return title;
}

ZenActor* ZenDecor::createDefaultIcon() const
{
    return new ZenReliefLabel(director(), {10, 10, 100, 50}, getName() ? getName() : className(), nullptr, ZenCentre,
                              kBevel, 4, nullptr);
}

// Takes ownership of the icon. Giving the present icon again must do nothing, because resetting
// the pointer to itself would delete the icon and keep its address.
void ZenDecor::icon(ZenActor* icon)
{
    if (!icon || icon == m_icon.get())
        return;
    // Only an iconified decoration shows its icon, so only then is the exchange a visible change.
    if (m_iconified)
        beginDrawing(1);
    m_icon.reset(icon);
    if (m_iconified)
        flushDrawing(1);
}

void ZenDecor::iconify(unsigned long on)
{
    if (on == m_iconified)
        return;
    // The icon is made before the state changes, because drawing, placing and measuring use it
    // only if it exists. It is kept for the next time.
    if (on && !m_icon)
        m_icon.reset(createDefaultIcon());
    change(m_iconified, on);
}

void ZenDecor::setDecorationColor(ZenColor* color)
{
    beginDrawing(1);
    for (ZenReliefRectangle* part :
         {m_outerRelief.get(), m_innerRelief.get(), static_cast<ZenReliefRectangle*>(m_title.get())})
        if (part)
            part->setBackground(color);
    flushDrawing(1);
}

void ZenDecor::adjust() {}
void ZenDecor::adjustScrollBars() {}
void ZenDecor::fitToContents() {}

// Places.

Zen2dRect ZenDecor::itemsSize(Zen2dRect& interior, Zen2dRect& horizontalBar, Zen2dRect& verticalBar, Zen2dRect& border,
                              Zen2dRect& full, Zen2dRect& title) const
{
    // Cuts the rectangle from the outside in: border, title, bars, interior. With 300 x 200 at 0,
    // 0, a border of 6, a title of 20, bars of 15 at the right and bottom and no transformer, the
    // border is 4, 4, 292 x 192, the title 6, 6, 288 x 20, the interior 6, 26, 273 x 153, and the
    // vertical bar starts at x = 279.
    const ZenStage* const stage = getStage();
    const Zen2dMatrix* const transformer = stage ? stage->transformer() : nullptr;
    const Zen2dRect all = ZenTransformed(ZenTransformed(m_rect, &m_matrix), transformer);
    Zen2dRect rest = border = full = all;
    const unsigned int b = m_borderWidth;
    // A border below 3, or one that would use up the whole width or height, takes no room. This
    // also keeps the subtractions in inset() from wrapping around.
    if (m_innerRelief && b >= 3 && 2 * b < all.w && 2 * b < all.h) {
        border = inset(all, b - 2);
        rest = inset(all, b);
    }
    title = {};
    if (m_title) {
        // A title that would leave no height for the rest gets none at all: 20 in a rest of 20
        // gives 0.
        title = {rest.x, rest.y, rest.w, rest.h > m_titleHeight ? m_titleHeight : 0u};
        rest.y += static_cast<int>(title.h);
        rest.h -= title.h;
    }
    // Limited to the room that is left, so that the unsigned sizes of the interior cannot fall
    // below zero.
    const unsigned int across = m_verticalBar ? std::min<unsigned int>(m_barWidth, rest.w) : 0;
    const unsigned int down = m_horizontalBar ? std::min<unsigned int>(m_barWidth, rest.h) : 0;
    interior = {m_verticalAtRight ? rest.x : rest.x + static_cast<int>(across),
                m_horizontalAtBottom ? rest.y : rest.y + static_cast<int>(down), rest.w - across, rest.h - down};
    verticalBar = {m_verticalAtRight ? interior.right() : rest.x, interior.y, across, interior.h};
    horizontalBar = {interior.x, m_horizontalAtBottom ? interior.bottom() : rest.y, interior.w, down};
    // The interior and the returned rectangle stay in the coordinates of the stage; the other
    // parts are turned back into those of the decoration.
    for (Zen2dRect* part : {&horizontalBar, &verticalBar, &border, &full, &title})
        *part = ZenTransformedBack(*part, transformer);
    return all;
}

void ZenDecor::layOut(Zen2dRect& interior)
{
    Zen2dRect horizontalBar, verticalBar, border, full, title;
    itemsSize(interior, horizontalBar, verticalBar, border, full, title);
    const std::pair<ZenActor*, const Zen2dRect&> parts[] = {{m_verticalBar.get(), verticalBar},
                                                            {m_horizontalBar.get(), horizontalBar},
                                                            {m_outerRelief.get(), full},
                                                            {m_innerRelief.get(), border},
                                                            {m_title.get(), title}};
    const ZenUndamaged quiet; // the parts are drawn with the decoration
    for (const auto& [part, rect] : parts)
        if (part)
            ZenFitActor(part, rect);
}

// Has to run after each change of the parts, their widths or the matrix, or m_interior and the
// parts keep their old places.
void ZenDecor::internalUpdate()
{
    layOut(m_interior);
}

void ZenDecor::fitToSize(const Zen2dRect& wanted)
{
    if (m_iconified || wanted.w == 0 || wanted.h == 0)
        return;
    const ZenStage* const stage = getStage();
    Zen2dRect target = wanted;
    // With a border or title, the wanted size is meant for the interior, so everything around it
    // is added. If the whole is 300 x 200 and the interior 273 x 153, a wish for 400 x 300 gives
    // 427 x 347. With bars alone, the wanted size is that of the whole.
    if (m_innerRelief || m_title) {
        Zen2dRect interior, horizontalBar, verticalBar, border, full, title;
        const Zen2dRect all = itemsSize(interior, horizontalBar, verticalBar, border, full, title);
        if (wanted.w == interior.w && wanted.h == interior.h)
            return;
        target.w += all.w - interior.w;
        target.h += all.h - interior.h;
    }
    target = ZenTransformedBack(target, stage ? stage->transformer() : nullptr);
    apply2d(ZenCompute2dMatrix(bbox2d(nullptr), target));
}

void ZenDecor::apply2d(const Zen2dMatrix& matrix)
{
    // Only the icon moves; the matrix of the decoration keeps its place for later.
    if (m_iconified && m_icon) {
        beginDrawing(1);
        m_icon->apply2d(matrix);
        flushDrawing(1);
        return;
    }
    Zen2dMatrix next = m_matrix;
    next.compose(matrix);
    const Zen2dRect size = ZenTransformed(m_rect, &next);
    // The corners of the border must not overlap: with grips of 20, anything narrower or lower
    // than 40 is refused. The test comes before m_matrix changes, so a refusal leaves everything
    // as it was.
    if (size.w < 2u * m_gripSize || size.h < 2u * m_gripSize)
        return;
    const ZenBracket bracket(this);
    m_matrix = next;
    internalUpdate();
}

Zen2dRect ZenDecor::bbox2d(const Zen2dMatrix* matrix) const
{
    if (m_iconified && m_icon)
        return m_icon->bbox2d(matrix);
    return ZenTransformed(ZenTransformed(m_rect, &m_matrix), matrix);
}
