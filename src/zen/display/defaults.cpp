// The resources that a director has from the start.

#include "display/state.h"
#include "foundation/pattern_data.h"

#include <zen/canvas.h>
#include <zen/color.h>
#include <zen/cursor.h>
#include <zen/font.h>
#include <zen/light.h>
#include <zen/line_style.h>
#include <zen/makeup.h>
#include <zen/report.h>

namespace {

// Patterns of 16 x 16 pixels, the leftmost pixel in the highest bit. Fewer than 16 rows are repeated.
constexpr struct {
    const char* name;
    std::size_t rowCount;
    // Entries past rowCount are zeros that only fill up the array, so code that reads the table
    // must stop at rowCount.
    unsigned short rows[16];
} kPatterns[] = {
    {"solid", 1, {0xFFFF}},
    {"clear", 1, {0x0000}},
    {"dark4", 8, {0x7F7F, 0xFFFF, 0xFFFF, 0xFFFF, 0xF7F7, 0xFFFF, 0xFFFF, 0xFFFF}},
    {"light4", 8, {0x8080, 0x0000, 0x0000, 0x0000, 0x0808, 0x0000, 0x0000, 0x0000}},
    {"dark3", 4, {0x7777, 0xFFFF, 0xDDDD, 0xFFFF}},
    {"light3", 4, {0x8888, 0x0000, 0x2222, 0x0000}},
    {"dark2", 4, {0xAAAA, 0xFFFF, 0x5555, 0xFFFF}},
    {"light2", 4, {0x5555, 0x0000, 0xAAAA, 0x0000}},
    {"dark1",
     16,
     {0xFAAA, 0x57D5, 0xAABE, 0xF555, 0xAFAA, 0x557D, 0xEAAB, 0x5F55, 0xAAFA, 0xD557, 0xBEAA, 0x55F5, 0xAAAF, 0x7D55,
      0xABEA, 0x555F}},
    {"light1",
     16,
     {0x0555, 0xA82A, 0x5541, 0x0AAA, 0x5055, 0xAA82, 0x1554, 0xA0AA, 0x5505, 0x2AA8, 0x4155, 0xAA0A, 0x5550, 0x82AA,
      0x5415, 0xAAA0}},
    {"gray", 2, {0xAAAA, 0x5555}},
    {"diaglr", 4, {0x8888, 0x4444, 0x2222, 0x1111}},
    {"diagrl", 4, {0x1111, 0x2222, 0x4444, 0x8888}},
    {"horiz", 2, {0xFFFF, 0x0000}},
    {"vert", 1, {0x5555}},
    {"cross", 4, {0xFFFF, 0x8888, 0x8888, 0x8888}},
};

// Stipples of 32 x 32 pixels for 3D scenes. A row consists of the same byte four times: `even` or `odd`.
constexpr struct {
    const char* name;
    unsigned char even, odd;
} kScenePatterns[] = {
    {"3d_grey1", 0xAA, 0x55},
    {"3d_grey2", 0x33, 0xCC},
    {"3d_light1", 0x88, 0x22},
    {"3d_light2", 0x80, 0x08},
};

constexpr struct {
    const char* name;
    unsigned short dashCount;
    // Only the first dashCount entries count. An entry with more than five dashes needs a larger
    // array here.
    unsigned char dashes[5];
    unsigned short mask; // for 3D scenes
} kLineStyles[] = {
    {"solid", 2, {4, 4}, 0xFFFF},
    {"dot", 2, {4, 4}, 0xAAAA},
    {"dash", 2, {8, 8}, 0xCCCC},
    {"dashdot", 4, {8, 4, 4, 4}, 0xACAC},
    {"dashdoubledot", 5, {8, 4, 4, 4, 4}, 0xACCA},
    {"alternate", 2, {1, 1}, 0x9999},
    {"doubledot", 4, {4, 4, 4, 12}, 0x5555},
    {"longdash", 2, {12, 4}, 0x7777},
};

} // namespace

// Factories return defaults when they fail, but here the defaults are still being made: only in these functions can
// colours and fonts be null.

void ZenDirector::initDefaultFonts()
{
    // A name that cannot be found leads font() to defaultFont(), which is still null at this
    // point, so the loop goes on to the next name. A null name, from a resource that is not set,
    // is skipped.
    ZenRasterFont* found = nullptr;
    for (const char* name : {resource("font", nullptr), "%courier-12-", "fixed"})
        if (!found && name)
            found = font(name);
    if (!found) {
        ZenError("## Can't find a default found !.\n");
        ZenExit(1);
    }
    found->use();
    remove(found);
    // The name is about to become "default", which says nothing to the X server. So a font without
    // a server name first gets its present name as one.
    if (!found->xFontName())
        found->setXFontName(found->name());
    found->setName("default");
    // The table finds fonts by name, so the font is entered again under its new name. From then on
    // font("default") returns it.
    m_state->fonts.put(found->name(), found);
    m_state->defaultFont = found;

    // A missing vectorial font does not end the program, unlike a missing raster font: vfont()
    // gives null, and no default is set.
    if (ZenVectorialFont* vectorial = vfont(resource("vfont", "SimpRoma.her"))) {
        vectorial->use();
        remove(vectorial);
        vectorial->setName("default");
        m_state->vectorialFonts.put(vectorial->name(), vectorial);
        m_state->defaultVectorialFont = vectorial;
    }
}

void ZenDirector::initDefaultColors()
{
    std::string background = resource("zenBackground", "grey");
    std::string foreground = resource("zenForeground", "black");
    // Compares only the spelling: "black" on "black" becomes black on gray. Two names for the same
    // colour pass this test and are caught by the comparison of pixels below.
    if (background == foreground) {
        background = "gray";
        foreground = "black";
    }
    // Takes a reference on the result, so that the caller can either keep the colour or release
    // it.
    const auto take = [this](const char* name, const char* otherwise) {
        ZenColor* found = color(name, 0);
        if (!found)
            found = color(otherwise, 0);
        found->use();
        return found;
    };
    ZenColor* under = take(background.c_str(), "white");
    ZenColor* over = take(foreground.c_str(), "black");
    if (under->index(rootCanvas()) == over->index(rootCanvas())) { // text would be invisible
        // The references from take() are given back before the replacements are fetched, otherwise
        // the rejected colours would stay in use.
        under->release();
        over->release();
        under = take("white", "white");
        over = take("black", "black");
    }
    m_state->defaultBackground = under;
    m_state->defaultForeground = over;
}

void ZenDirector::initDefaultPatterns()
{
    for (const auto& [name, rowCount, rows] : kPatterns) {
        ZenPatternData data{};
        // The span ends at rowCount, which keeps the zeros behind it out of the pattern. "horiz"
        // has the rows 0xFFFF and 0x0000, which then alternate through all 16 rows.
        ZenFillPattern(data, std::span(rows, rowCount));
        pattern(name, 16, 16, reinterpret_cast<const unsigned char*>(data.data()));
    }
    for (const auto& [name, even, odd] : kScenePatterns) {
        unsigned char bits[8 * 16];
        for (int i = 0; i < 8 * 16; ++i)
            bits[i] = i / 4 % 2 ? odd : even;
        pattern(name, 8, 16, bits);
    }
    // This call only looks the name up, so it has to follow the loop that enters "solid".
    m_state->defaultPattern = pattern("solid");
}

void ZenDirector::initDefaultLineStyles()
{
    for (const auto& [name, dashCount, dashes, mask] : kLineStyles) {
        // Made directly and entered here by hand, since the factory lineStyle() does not put its
        // result into the table that is searched by name.
        ZenLineStyle* style = new ZenLineStyle(this, dashCount, dashes, 0, mask);
        style->use();
        style->setName(name);
        m_state->lineStyles.insert(style);
    }
    m_state->defaultLineStyle = lineStyle("solid");
}

void ZenDirector::initDefaultCursors()
{
    for (const char* name : {"default", "clock", "cross", "sizing"})
        if (ZenCursor* made = cursor(name))
            made->use();
    m_state->defaultCursor = cursor("default");
    // The cursor has to be requested as "clock" first, because cursor() makes a new one from the
    // name it is given. Only then can it be renamed.
    if (ZenCursor* clock = cursor("clock"))
        clock->setName("wait");
}

void ZenDirector::initDefaultMakeUps()
{
    // Takes the director's reference and passes the make-up on, so that the call fits into an
    // assignment.
    const auto keep = [](ZenMakeUp* makeUp) {
        makeUp->use();
        return makeUp;
    };
    ZenMakeUp* plain =
        makeUp(nullptr, nullptr, nullptr, 0, nullptr, nullptr, nullptr, ZenFillSolid, ZenArcPieSlice, ZenFillEvenOdd,
               nullptr, 0, 1, ZenCullBack, ZenFaceFilled, ZenFaceFilled, ZenMarkerDisc, 2, nullptr);
    m_state->defaultMakeUp = keep(plain);
    m_state->defaultEnvironment = environment(defaultAmbientColor(), 1, 1, 0, 0, 0, 0);
    // The factory environment() returns its result without a reference, so the director takes one
    // here.
    m_state->defaultEnvironment->use();
    copyMakeUp(plain);

    // The other two make-ups are derived from the plain one, so it must exist before them. The one
    // with the wheat background is only a step on the way: the reference is taken on the final
    // make-up, which has the font as well.
    m_state->wideMakeUp = keep(makeUpLineWidth(plain, 4));
    m_state->wideMakeUp->internal(rootCanvas());
    ZenMakeUp* wheat = makeUpBackground(plain, color("wheat", 0));
    m_state->balloonMakeUp = keep(makeUpFont(wheat, font("%helvetica-10-")));
}
