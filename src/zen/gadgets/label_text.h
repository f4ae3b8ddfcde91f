#pragma once

#include <zen/attributes.h>
#include <zen/geometry2d.h>

#include <string_view>

class ZenBitmap;
class ZenMakeUp;
class ZenRasterFont;

// Like ZenLabelBitmapSizes(), for a text that needs no translation.
Zen2dRect ZenShownSizes(const ZenMakeUp* makeUp, const char* shown, const ZenBitmap* bitmap, ZenPosition position,
                        unsigned short space);

const Zen2dRect& ZenExtentsOf(const ZenRasterFont* font); // loads the font first, which has no extents before

// The lines of a label, and the room that they need.
class ZenLabelText {
public:
    // A length above 0 shortens a text of one line; several lines are shown whole. With `mnemonics`, their markers take
    // no room.
    ZenLabelText(const ZenRasterFont* font, const char* text, int length, unsigned long mnemonics);

    long count() const { return m_count; }
    long width() const { return m_width; } // of the widest line
    long height() const { return m_count * m_lineHeight; }
    long lineHeight() const { return m_lineHeight; }
    long descent() const { return m_descent; }

    template<class Action>
    void forEachLine(Action action) const
    {
        std::string_view rest = m_text;
        for (std::size_t end; (end = rest.find('\n')) != rest.npos; rest.remove_prefix(end + 1))
            action(rest.substr(0, end));
        action(rest);
    }

private:
    std::string_view m_text;
    long m_count = 0;
    long m_width = 0;
    long m_lineHeight, m_descent;
};
