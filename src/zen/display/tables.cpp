// Adds objects to what a director holds, and removes them.

#include "display/colors/channels.h"
#include "display/state.h"

#include <zen/canvas.h>
#include <zen/color.h>
#include <zen/cursor.h>
#include <zen/font.h>
#include <zen/line_style.h>
#include <zen/loop.h>
#include <zen/messages.h>
#include <zen/pattern.h>
#include <zen/timer.h>

#include <algorithm>
#include <cstring>

namespace {

// The new colour may be nearer to some tint than the one remembered for it, so the remembered
// answers go.
void fileColor(ZenDirectorState& state, const char* name, ZenColor* color)
{
    state.colors.put(name, color);
    state.nearestColors.clear();
}

} // namespace

unsigned long ZenDirector::addColor(ZenColor* color, long)
{
    fileColor(*m_state, color->name(), color);
    m_state->colorIndex.add(color);
    return 1;
}

// The colour must disappear under every name it may be filed by: that of its channels, its present
// name and its aliases. removeColorNames also clears the nearest colours, which could otherwise
// still point to it.
void ZenDirector::remove(ZenColor* color)
{
    m_state->colors.remove(ZenChannelName(color->red(), color->green(), color->blue()).c_str(), color);
    m_state->colors.remove(color->name(), color); // the colour may have been renamed since it was added
    m_state->colorIndex.remove(color);
    removeColorNames(color);
}

void ZenDirector::addColorName(ZenColor* color, const char* name)
{
    // A colour's own name is not an alias, as addColor files it. Other names enter the table only
    // if the aliases accept them, so that removeColorNames can find them again.
    if (color && name && color->name() && std::strcmp(name, color->name()) != 0 &&
        m_state->colorAliases.add(name, color))
        fileColor(*m_state, name, color);
}

void ZenDirector::removeColorNames(ZenColor* color)
{
    // The aliases are the only record of these table entries, so they are walked before they are
    // dropped.
    for (const std::string& alias : m_state->colorAliases.of(color))
        m_state->colors.remove(alias.c_str(), color);
    m_state->colorAliases.removeAll(color);
    m_state->nearestColors.clear();
}

unsigned long ZenDirector::numberOfColors() const
{
    return m_state->colors.bucketCount();
}

// Each array needs room for 256 numbers. Entries without a colour stay at 255, so they are white.
void ZenDirector::colorTable(unsigned short* red, unsigned short* green, unsigned short* blue,
                             const ZenCanvas* canvas) const
{
    for (unsigned short* table : {red, green, blue})
        std::fill_n(table, 256, 255);
    for (const ZenColor* color : m_state->colors.objects()) {
        // Without a canvas, the indices are those of the root canvas.
        const unsigned long index = color->index(canvas ? canvas : rootCanvas());
        // On deep visuals an index can lie far beyond the arrays.
        if (index >= 256)
            continue;
        // Channels from 0 to 1 become 0 to 255, and the fraction is cut: 0.5 gives 127.
        red[index] = static_cast<unsigned short>(color->red() * 255);
        green[index] = static_cast<unsigned short>(color->green() * 255);
        blue[index] = static_cast<unsigned short>(color->blue() * 255);
    }
}

unsigned long ZenDirector::addMakeUp(ZenMakeUp* makeUp)
{
    m_state->makeUps.put(makeUp);
    return 1;
}

void ZenDirector::remove(ZenMakeUp* makeUp)
{
    m_state->makeUps.remove(makeUp);
    // The cache compares bare addresses. A new makeup at the same address would otherwise find the
    // look of the dead one.
    m_state->reliefLooks.forget(makeUp);
}

unsigned long ZenDirector::addFont(ZenRasterFont* font, const char* xFontName)
{
    // A font that the root canvas already has counts as added and is not filed again.
    if (font->hasInternal(rootCanvas()))
        return 1;
    if (!rootCanvas()->makeFont(font, xFontName))
        return 0;
    // Filed only after the canvas has made it, so a font that failed is never found by name.
    m_state->fonts.put(font->name(), font);
    return 1;
}

void ZenDirector::remove(ZenRasterFont* font)
{
    m_state->fonts.remove(font); // the font may have been renamed since it was added
}

unsigned long ZenDirector::addVectorialFont(ZenVectorialFont* font, const char* name)
{
    if (font->hasInternal(rootCanvas()))
        return 1;
    // The order is that of addFont: a failure leaves the table as it was.
    if (!rootCanvas()->makeVectorialFont(font, name))
        return 0;
    m_state->vectorialFonts.put(font->name(), font);
    return 1;
}

void ZenDirector::remove(ZenVectorialFont* font)
{
    m_state->vectorialFonts.remove(font);
}

// Makes the style for the root canvas if needed, but does not enter it in lineStyles.
unsigned long ZenDirector::addLineStyle(ZenLineStyle* style)
{
    if (!style->hasInternal(rootCanvas()))
        rootCanvas()->makeLineStyle(style);
    return 1;
}

void ZenDirector::remove(ZenLineStyle* style)
{
    m_state->lineStyles.remove(style);
}

unsigned long ZenDirector::addCursor(ZenCursor* cursor)
{
    if (m_state->cursors.contains(cursor))
        return 1;
    m_state->cursors.insert(cursor);
    // A cursor that the root canvas already has is not made twice.
    return cursor->hasInternal(rootCanvas()) || rootCanvas()->makeCursor(cursor);
}

void ZenDirector::remove(ZenCursor* cursor)
{
    m_state->cursors.remove(cursor);
}

void ZenDirector::remove(ZenPattern* pattern)
{
    m_state->patterns.remove(pattern);
}

void ZenDirector::remove(ZenEnvironment* environment)
{
    m_state->environments.remove(environment);
}

unsigned long ZenDirector::addImage(ZenImage* image)
{
    m_state->images.append(image);
    return 1;
}

void ZenDirector::remove(ZenImage* image)
{
    m_state->images.remove(image);
}

void ZenDirector::add(ZenBitmap* bitmap)
{
    m_state->bitmaps.insert(bitmap);
}

void ZenDirector::remove(ZenBitmap* bitmap)
{
    m_state->bitmaps.remove(bitmap);
    // ZenScreenBuffer relies on this: when it deletes a buffer, the director's pointer must become
    // null here, or it would go on using the dead bitmap.
    for (ZenBitmap** const buffer : {&m_state->screenBuffer, &m_state->otherBuffer})
        if (bitmap == *buffer)
            *buffer = nullptr;
}

void ZenDirector::add(ZenTimer* timer)
{
    m_state->timers.insert(timer);
}

void ZenDirector::remove(ZenTimer* timer)
{
    // Erasing a timer that is not in the set does nothing.
    m_state->timers.erase(timer);
}

void ZenDirector::add(ZenTheater* theater)
{
    m_state->theaters.insert(theater);
}

void ZenDirector::remove(ZenTheater* theater)
{
    m_state->theaters.remove(theater);
}

void ZenDirector::add(ZenRole* role)
{
    m_state->roles.insert(role);
}

void ZenDirector::remove(ZenRole* role)
{
    m_state->roles.remove(role);
}

void ZenDirector::add(ZenWorkProcedure* procedure)
{
    // The director takes one use of a procedure however often it is added, so that the single
    // release in remove() balances it.
    if (m_state->workProcedures.contains(procedure))
        return;
    m_state->workProcedures.append(procedure);
    procedure->use();
}

unsigned long ZenDirector::remove(ZenWorkProcedure* procedure)
{
    // Only a procedure that was in the list had a use from the director, so for others nothing is
    // released.
    if (!m_state->workProcedures.remove(procedure))
        return 0;
    // This comes last, as the procedure may not outlive the release.
    procedure->release();
    return 1;
}

void ZenDirector::grab(ZenView* view)
{
    m_state->grabs.insert(view);
}

void ZenDirector::unGrab(ZenView* view)
{
    m_state->grabs.remove(view);
}

unsigned long ZenDirector::isGrabbed(ZenView* view) const
{
    return m_state->grabs.find(view) != nullptr;
}

ZenView* ZenDirector::grabView() const
{
    // The head of the list is the view that gets the input.
    return static_cast<ZenView*>(m_state->grabs[0]);
}

// A buffer that is too narrow or too low is replaced by one of exactly the requested size.
ZenBitmap* ZenScreenBuffer(const ZenCanvas& canvas, unsigned long width, unsigned long height)
{
    ZenDirectorState& state = canvas.director()->state();
    // Canvases of the director's depth share one buffer, made for the root canvas. All others
    // share the second, which must also match their colormap, so alternating between two colormaps
    // makes it anew each time.
    const bool isUsual = canvas.depth() == canvas.director()->depth();
    // A reference to the director's own pointer, so that the change made by the deletion is seen
    // here and the new buffer is stored there.
    ZenBitmap*& buffer = isUsual ? state.screenBuffer : state.otherBuffer;
    // Both sides must suffice. If 1000 by 400 is wanted and the buffer is 800 by 600, it is
    // replaced by one of 1000 by 400, which in turn is too low for the next request of 800 by 600.
    const bool fits = buffer && buffer->width() >= width && buffer->height() >= height &&
                      (isUsual || buffer->colormap() == canvas.colormap());
    if (buffer && !fits)
        delete buffer; // this sets `buffer` to null
    if (!buffer)
        buffer = new ZenBitmap(isUsual ? canvas.director()->rootCanvas() : &canvas, width, height, canvas.depth());
    return buffer;
}

ZenBitmap* ZenDirector::screenBuffer(unsigned long width, unsigned long height)
{
    return ZenScreenBuffer(*rootCanvas(), width, height);
}
