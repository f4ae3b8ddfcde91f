/*
 * Combines a text field with a list of choices that opens in a window of its own. The list is made
 * once, inside that window, and stays there while closed, so the choices can be read and changed
 * at any time. Font, mode and the like are set on both the field and the list to keep them alike.
 * selectText() and unselectOther() adapt the selection in the list to the text in the field. While
 * the list is open the box holds the input of its stage, which close() gives back.
 */
#include "menus/combo_stage.h"
#include "menus/list_item.h"
#include "stage/fit_actor.h"

#include <zen/canvas.h>
#include <zen/director.h>
#include <zen/makeup.h>
#include <zen/report.h>

#include <algorithm>
#include <ostream>

static const zeninitZenComboBox registration("ZenComboBox", "ZenTextField");

namespace {

// The button and the gap are taken from the right end of the field, 17 in all, and m_taken tells
// the text field about it.
constexpr unsigned int kButton = 16, kGap = 1;

} // namespace

// With override-redirect, the window manager neither decorates nor places the window.
ZenComboStage::ZenComboStage(ZenComboBox* box, const Zen2dRect& rect) :
    ZenStage(box->director(), rect, "Combo", ZenOverrideRedirect, 0), m_box(box)
{
    if (ZenCursor* const arrow = director()->cursor("right_ptr"))
        setCursor(arrow);
    handleFocus(0);
}

unsigned long ZenComboStage::isAMenu() const
{
    return 1;
}

// Another program has closed the window.
void ZenComboStage::handleQuit()
{
    m_box->close();
}

// Without a window manager, keys go to the window under the pointer, which may be this window.
void ZenComboStage::handleInput(const ZenEvent& event)
{
    ZenStage* const stage = m_box->getStage();
    ZenRole* const role = m_box->getRole();
    if ((event.type != ZenKeyDown && event.type != ZenKeyUp) || !stage || !role)
        return ZenStage::handleInput(event);
    // The box expects places relative to its own stage, not to the list's window. With the stage
    // at x = 100, a pointer at rootX = 130 becomes x = 30.
    const Zen2dRect window = stage->globalBBox();
    ZenEvent passed = event;
    passed.x = event.rootX - window.x;
    passed.y = event.rootY - window.y;
    role->input2d(m_box, passed, stage);
}

ZenComboBox::ZenComboBox(ZenDirector* director, const Zen2dRect& rect, const char* text, unsigned short count,
                         const char* const* labels, const ZenBitmap* const* bitmaps, ZenPosition position,
                         unsigned short space, unsigned short thickness, ZenMakeUp* makeUp) :
    ZenActorClass(director, rect, text, thickness, makeUp)
{
    allowHighlight(1);
    makeList(count, labels, bitmaps, position, space);
}

ZenComboBox::ZenComboBox(ZenDirector* director, const Zen2dPoint& origin, const char* text, unsigned short count,
                         const char* const* labels, const ZenBitmap* const* bitmaps, ZenPosition position,
                         unsigned short space, unsigned short thickness, ZenMakeUp* makeUp) :
    ZenActorClass(director, origin, text, thickness, makeUp)
{
    allowHighlight(1);
    makeList(count, labels, bitmaps, position, space);
    fitToContents(); // again, now with room for the button
}

ZenComboBox::ZenComboBox(const ZenComboBox& other) : ZenActorClass(other), m_visibleItems(other.m_visibleItems)
{
    unsigned short count, ignored;
    char** const labels = other.getLabels(count);
    makeList(count, labels, other.getBitmaps(ignored), other.m_list->labelBitmapPosition(),
             other.m_list->labelBitmapSpace());
    // getBitmaps() gives plain bitmaps, whereas the items also keep file names, which write()
    // needs.
    for (unsigned short i = 0; i < count; ++i)
        m_list->m_items[i].bitmap = other.m_list->m_items[i].bitmap;
}

ZenComboBox::ZenComboBox(ZenIStream& in) : ZenActorClass(in)
{
    // The order of these values must be the same as in write().
    ZenPosition position = ZenLeft;
    unsigned short space = 0, count = 0;
    in >> position >> space >> m_visibleItems >> count;
    makeList(0, nullptr, nullptr, position, space);
    ZenText label;
    ZenFileBitmap bitmap;
    // Ends early at the first damaged item and keeps the choices read so far.
    while (cardinal() < count && ZenReadListItem(in, "ZenComboBox", label, bitmap)) {
        m_list->addLabel(label, bitmap);
        m_list->m_items.back().bitmap = bitmap; // keeps the file names of a missing bitmap
    }
}

ZenComboBox::~ZenComboBox()
{
    // Comes first, because close() needs the stage, and the box may lose it on leaving its
    // container.
    close();
    leaveContainer();
}

// An open combo box gets all input of its stage, so it closes before it leaves the stage.
void ZenComboBox::setStage(ZenStage* stage)
{
    // Setting the same stage again leaves an open list open.
    if (stage != getStage())
        close();
    ZenTextField::setStage(stage);
}

void ZenComboBox::write(ZenOStream& out) const
{
    ZenTextField::write(out);
    out.writeComments("ZenComboBox class", 1);
    out << m_list->labelBitmapPosition() << m_list->labelBitmapSpace() << m_visibleItems << cardinal();
    for (const ZenStringList::Item& item : m_list->m_items) {
        ZenWriteListItem(out, item.label, item.bitmap);
        out.out() << '\n';
    }
}

const char* ZenComboBox::defaultRole() const
{
    return "ComboBox";
}

// Each constructor calls this once, after the base class has set m_rect and m_thickness, which the
// list takes over.
void ZenComboBox::makeList(unsigned short count, const char* const* labels, const ZenBitmap* const* bitmaps,
                           ZenPosition position, unsigned short space)
{
    m_taken = kButton + kGap;
    // The height of 100 is provisional; stageSize() computes the real one from the rows.
    const Zen2dRect below(m_rect.x, m_rect.bottom(), std::max(m_rect.w, kButton), 100);
    m_list = new ZenStringList(director(), below, count, labels, bitmaps, position, m_thickness, space, nullptr);
    m_list->exclusive(1);
    m_list->showScrollBar(ZenVertical);
    // The list has to exist by now, since the window gets its size.
    m_window = std::make_unique<ZenComboStage>(this, m_list->bbox2d(nullptr));
    m_window->append(m_list, 0);
}

// The choices.

unsigned short ZenComboBox::cardinal() const
{
    return m_list->count();
}

char* ZenComboBox::getLabel(unsigned short index) const
{
    return m_list->getLabel(index);
}

ZenBitmap* ZenComboBox::getBitmap(unsigned short index) const
{
    return m_list->getBitmap(index);
}

char** ZenComboBox::getLabels(unsigned short& count) const
{
    return m_list->getLabels(count);
}

ZenBitmap** ZenComboBox::getBitmaps(unsigned short& count) const
{
    return m_list->getBitmaps(count);
}

void ZenComboBox::setLabels(unsigned short count, const char* const* labels, const ZenBitmap* const* bitmaps)
{
    m_list->setLabels(count, labels, bitmaps);
}

void ZenComboBox::setFont(ZenRasterFont* font)
{
    beginDrawing(0);
    ZenTextField::setFont(font);
    m_list->setFont(font);
    const Zen2dRect list = m_list->bbox2d(nullptr); // the height of the rows has changed
    m_window->resize(list.w, list.h);
    flushDrawing(0);
}

void ZenComboBox::setMode(ZenDrawMode mode)
{
    ZenTextField::setMode(mode);
    m_list->setMode(mode);
}

void ZenComboBox::setOverwrite(unsigned long overwrite)
{
    ZenTextField::setOverwrite(overwrite);
    m_list->setOverwrite(overwrite);
}

// The window of the list.

ZenStage* ZenComboBox::listStage() const
{
    return m_window.get();
}

unsigned long ZenComboBox::isOpen() const
{
    // There is no window until makeList() has run.
    return m_window && m_window->isShown();
}

// Fits the list to the box and returns the place for its window, right below the field. Five
// visible rows of height 18 and a thickness of 2 give 5 * 18 + 2 * 2 = 94. At least one row is
// counted, even if m_visibleItems is 0.
Zen2dRect ZenComboBox::stageSize(const Zen2dMatrix* matrix)
{
    Zen2dRect title, field, text;
    itemBBox(title, field, text, matrix);
    const unsigned int rows = std::max<unsigned int>(m_visibleItems, 1);
    const unsigned int height = m_list->rowHeight() * rows + 2u * m_list->thickness();
    ZenFitActor(m_list, {0, 0, std::max(field.w, kButton), height});
    // Read back after fitting, as the list may not have taken exactly the requested size.
    const Zen2dRect list = m_list->bbox2d(nullptr);
    return {field.x, field.bottom(), list.w, list.h};
}

void ZenComboBox::selectText()
{
    const short found = m_list->getPosition(getText(), 0);
    if (m_list->count() == 0)
        return;
    // A text that is not among the choices selects the row now at the top.
    const auto item = found < 0 ? m_list->topRow() : static_cast<unsigned short>(found);
    // Returns before scrolling, so the user's place in the list is kept.
    if (m_list->isSelected(item))
        return;
    m_list->setSelectedItem(item, 1);
    m_list->ensureVisible(item);
    m_list->adjustScrollbar();
}

void ZenComboBox::unselectOther()
{
    const long selected = m_list->getFirstSelectedItem();
    // A text that is not in the list has a negative position, which differs from any selected
    // item, so the selection goes then too.
    if (selected >= 0 && m_list->getPosition(getText(), 0) != selected)
        m_list->setSelectedItem(static_cast<unsigned short>(selected), 0);
}

void ZenComboBox::close()
{
    // A closed box must not go on, since the input and the grab of the stage may belong to
    // something else.
    if (!isOpen())
        return;
    if (ZenStage* const stage = getStage()) {
        stage->takeInput(nullptr);
        stage->unGrab();
    }
    m_window->hide();
}

// Places and looks.

void ZenComboBox::itemsBBox(Zen2dRect& text, Zen2dRect& button, Zen2dRect& title, const Zen2dMatrix* matrix) const
{
    Zen2dRect field, inside;
    itemBBox(title, field, inside, matrix);
    const unsigned int taken = hasTitle() ? getLabelBitmapSizes(titleMakeUp()).w + labelBitmapSpace() : 0;
    text = button = {};
    // When the title takes up the whole width, text and button stay empty, and draw2d() stops
    // after the title.
    if (taken && bbox2d(matrix).w <= taken)
        return;
    // The intersection cuts the button off where the field is narrower than the button.
    button = Zen2dRect(field.right() - static_cast<int>(kButton), field.y, kButton, field.h).intersection(field);
    // A field 100 wide has 83 for the text, then the gap of 1 and the button of 16. The test keeps
    // the unsigned subtraction from wrapping in a narrow field.
    text = {field.x, field.y, field.w > kButton + kGap ? field.w - kButton - kGap : 0, field.h};
}

unsigned long ZenComboBox::setHighlighted(unsigned long on, const Zen2dPoint& pointer, unsigned long redraw)
{
    // Passes 0 for the redraw, because only the button is redrawn below, and only when it has
    // changed.
    ZenActor::setHighlighted(on, pointer, 0);
    const ZenStage* const stage = getStage();
    if (!stage)
        return 0;
    Zen2dRect text, button, title;
    itemsBBox(text, button, title, stage->transformer());
    // Highlighting the box is not enough: the button lights up only with the pointer on it.
    const bool isOver = on && button.contains(pointer);
    if (isOver == m_buttonIsLit)
        return 0;
    m_buttonIsLit = isOver;
    if (redraw)
        redrawNow(button);
    return 1;
}

void ZenComboBox::draw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const
{
    Zen2dRect text, button, title;
    itemsBBox(text, button, title, matrix);
    drawTitle(canvas, title);
    if (!text.w || !button.w)
        return;
    const Zen2dRegion* const clip = canvas->getClip();
    const unsigned int t = m_thickness;
    if (!clip || clip->intersects(text)) {
        canvas->reliefRectangle(makeUp(), m_relief[Face], m_relief[Dark], m_relief[Light], text, m_thickness, 0,
                                nullptr);
        // The widths are unsigned, so a field without room inside its relief would wrap to a huge
        // size. With a thickness of 2, the text needs a width of at least 6 and a height of at
        // least 5.
        if (text.w > 2 * t + 1 && text.h > 2 * t)
            drawText(
                {text.x + static_cast<int>(t) + 1, text.y + static_cast<int>(t), text.w - 2 * t - 1, text.h - 2 * t},
                canvas, matrix, clip);
    }
    // Neither the relief nor the button covers the gap, so it is filled here.
    canvas->rectangle(m_relief[Face], {text.right(), text.y, kGap, text.h}, 1, nullptr);
    if (clip && !clip->intersects(button))
        return;
    m_list->drawButton(canvas, button, m_buttonIsLit);
}
