/*
 * Writes a decoration to a stream and builds it again from one. write() and the stream constructor
 * go through the same items in the same order: rectangle and iconified state, scroll bars, border,
 * title, colour and icon. Bars, border and title each start with a yes or no, and their details
 * follow only after a yes, so a change on one side needs its counterpart on the other. The
 * constructor makes these parts through the methods that show them, while the icon is a nested
 * record.
 */
#include "menus/nested_record.h"
#include "stream/items.h"

#include <zen/color.h>
#include <zen/decor.h>
#include <zen/director.h>
#include <zen/font.h>
#include <zen/makeup.h>
#include <zen/report.h>
#include <zen/scroll_bar.h>

#include <algorithm>
#include <ostream>
#include <string_view>

static const zeninitZenDecor registration("ZenDecor", "ZenActor");

namespace {

void writeAnswer(ZenOStream& out, const char* key, bool yes)
{
    out.out() << out.tabulation() << key << '\t' << (yes ? "yes" : "no") << '\n';
}

// If the title has a font of its own, the name of the font follows the key of the label. Any reader accepts this,
// because readers do not check this key. The key must not contain blanks: "?" replaces them, and stands for any
// character in the name of a font.
constexpr std::string_view kTitleKey = "decorTitleLabel";

// A title in the default font gets the plain key. A font named "a b" gives "decorTitleLabel:a?b".
std::string titleKey(const ZenReliefLabel& title)
{
    std::string key(kTitleKey);
    const ZenRasterFont* const font = title.makeUp()->font();
    if (font != title.director()->defaultFont() && font->name())
        key.append(":").append(font->name());
    std::ranges::replace(key, ' ', '?');
    return key;
}

// The name starts after the 15 characters of the key and the colon, so a key of 16 characters or
// fewer names no font and gives null.
ZenRasterFont* fontIn(const std::string& titleKey, ZenDirector* director)
{
    return titleKey.size() > kTitleKey.size() + 1 ? director->font(titleKey.c_str() + kTitleKey.size() + 1) : nullptr;
}

} // namespace

void ZenDecor::write(ZenOStream& out) const
{
    ZenActor::write(out);
    out.writeComments("ZenDecor class ...", 1);
    // The rectangle is written with the matrix already applied, since the reader takes just a
    // rectangle and no matrix of its own.
    Zen2dRect rect = m_rect;
    m_matrix.apply(rect);
    out << rect << m_iconified;
    writeAnswer(out, "hScrollBar", m_horizontalBar != nullptr);
    if (m_horizontalBar)
        out << m_horizontalAtBottom;
    writeAnswer(out, "vScrollBar", m_verticalBar != nullptr);
    if (m_verticalBar)
        out << m_verticalAtRight;
    // One width serves both bars and follows the second answer, not the first.
    if (m_horizontalBar || m_verticalBar)
        out << m_barWidth;
    writeAnswer(out, "decorBorder", m_innerRelief != nullptr);
    if (m_innerRelief)
        out << m_borderWidth << m_gripSize;
    writeAnswer(out, "decorTitle", m_title != nullptr);
    if (m_title) {
        out << m_titleHeight;
        out.out() << out.tabulation() << titleKey(*m_title) << '\t';
        ZenWriteString(out.out(), m_title->label() ? m_title->label() : "", 0, 0);
        out.out() << '\n';
    }
    // The colour has no answer before it. The reader expects it under the same condition, a title
    // or a border.
    if (const ZenReliefRectangle* const part = m_title ? m_title.get() : m_outerRelief.get()) {
        const ZenColor* const color = part->makeUp()->background();
        out << color;
    }
    if (!m_icon)
        return writeAnswer(out, "decorIcon", false);
    out.out() << out.tabulation() << "decorIcon\t ";
    ZenWriteNested(out, m_icon.get());
    out.out() << '\n';
}

// If an answer is missing, reading stops there and the remaining parts keep their defaults.
ZenDecor::ZenDecor(ZenIStream& in) : ZenActorClass(in)
{
    in >> m_rect >> m_iconified;
    unsigned long horizontal = 0, vertical = 0, border = 0, title = 0;
    if (!_ZenReadItemBoolean_(in, "hScrollBar", horizontal))
        return;
    if (horizontal)
        in >> m_horizontalAtBottom;
    if (!_ZenReadItemBoolean_(in, "vScrollBar", vertical))
        return;
    if (vertical)
        in >> m_verticalAtRight;
    if (horizontal || vertical)
        in >> m_barWidth;
    if (!_ZenReadItemBoolean_(in, "decorBorder", border))
        return;
    if (border) {
        in >> m_borderWidth >> m_gripSize;
        showDecoration(m_borderWidth);
    }
    // The members already hold these values, but the bars do not exist yet, so showScrollBars()
    // still sees a difference and makes them.
    if (horizontal || vertical)
        ZenDecor::showScrollBars(horizontal, vertical, m_horizontalAtBottom ? ZenBottom : ZenTop,
                                 m_verticalAtRight ? ZenLeft : ZenRight, m_barWidth);
    if (!_ZenReadItemBoolean_(in, "decorTitle", title))
        return;
    if (title) {
        in >> m_titleHeight;
        in.nextItem();
        // The word is read first, because the font can be set only once showTitleBar() has made
        // the title.
        const std::string key = ZenReadWord(in.in());
        showTitleBar(ZenReadString(in.in()), m_titleHeight);
        if (ZenRasterFont* const font = fontIn(key, in.director()))
            m_title->setFont(font);
    }
    if (m_title || m_innerRelief) {
        ZenColor* color = nullptr;
        in >> color;
        if (color)
            setDecorationColor(color);
    }

    std::string icon = "no";
    if (!_ZenReadItem_(in, "decorIcon", icon) || icon == "no")
        return;
    // Anything but "no" has to open a nested record with a brace; otherwise an error is reported
    // and the decoration stays without an icon.
    if (!icon.starts_with('{')) {
        ZenError("ZenDecor :Bad begin separator (%s %c) \n", icon.c_str(), '{');
        return;
    }
    ZenReadNested(in, "ZenDecor", m_icon);
}
