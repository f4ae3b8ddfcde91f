// Makes the simple resources, or finds them by name.

#include "display/state.h"

#include <zen/cursor.h>
#include <zen/light.h>
#include <zen/line_style.h>
#include <zen/pattern.h>

ZenEnvironment* ZenDirector::environment(const ZenRGB& ambient, const float alpha, const float constant,
                                         const float linear, const float quadratic, unsigned long localViewer,
                                         unsigned long twoSided)
{
    // Every call makes a new environment, even for equal values. The caller gets it without a
    // reference and has to call use() to keep it.
    auto* made = new ZenEnvironment(this, ambient, alpha, constant, linear, quadratic, localViewer, twoSided);
    m_state->environments.append(made);
    return made;
}

ZenPattern* ZenDirector::pattern(const char* name) const
{
    return m_state->patterns.find(name);
}

// Does not look for a pattern that already has this name, but makes and enters another one. The
// reference taken here belongs to the director, so a caller that keeps the pattern takes its own.
ZenPattern* ZenDirector::pattern(const char* name, unsigned long width, unsigned long height, const unsigned char* bits)
{
    auto* made = new ZenPattern(rootCanvas(), width, height, bits);
    m_state->patterns.insert(made);
    made->setName(name);
    made->use();
    return made;
}

ZenCursor* ZenDirector::cursor(const char* name)
{
    if (!name)
        return nullptr;
    if (ZenCursor* known = m_state->cursors.find(name))
        return known;
    auto* made = new ZenCursor(this, name);
    // Only a cursor that addCursor() accepts is returned. Otherwise it is deleted and the caller
    // gets null, not the default cursor.
    if (addCursor(made))
        return made;
    delete made;
    return nullptr;
}

ZenCursor* ZenDirector::positionToCursor(ZenPosition position)
{
    // Positions are compared as a whole, not bit by bit: ZenTop | ZenLeft finds the corner and not
    // one of the sides. A combination that is not listed, such as ZenLeft | ZenRight, gets the
    // default cursor.
    static constexpr struct {
        int position;
        const char* name;
    } kCursors[] = {
        {ZenLeft, "left_side"},
        {ZenRight, "right_side"},
        {ZenTop, "top_side"},
        {ZenBottom, "bottom_side"},
        {ZenTop | ZenLeft, "top_left_corner"},
        {ZenBottom | ZenLeft, "bottom_left_corner"},
        {ZenTop | ZenRight, "top_right_corner"},
        {ZenBottom | ZenRight, "bottom_right_corner"},
        {ZenCross, "cross"},
        {ZenDotBox, "dotbox"},
    };
    for (const auto& side : kCursors)
        if (side.position == position)
            return cursor(side.name);
    return defaultCursor();
}

ZenLineStyle* ZenDirector::lineStyle(unsigned short count, const unsigned char* dashes, unsigned short offset,
                                     unsigned short mask)
{
    // The style has no name and is not entered in the table, so lineStyle(name) will not find it.
    return new ZenLineStyle(this, count, dashes, offset, mask);
}

ZenLineStyle* ZenDirector::lineStyle(const char* name) const
{
    ZenLineStyle* known = m_state->lineStyles.find(name);
    // An unknown name gives the default style, so callers cannot tell from the result whether the
    // name exists.
    return known ? known : defaultLineStyle();
}

ZenBitmap* ZenDirector::bitmap(const char* name) const
{
    return m_state->bitmaps.find(name);
}
