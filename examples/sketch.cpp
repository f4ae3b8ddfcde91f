// A sheet of paper: draw with the left button, choose a colour from the palette, press Delete for a clean sheet.

#include <zen/zen.h>

#include <algorithm>
#include <array>
#include <ctime>
#include <vector>

namespace {

constexpr int kMargin = 16;
constexpr int kSwatch = 32;
constexpr int kSheetLeft = kMargin + kSwatch + kMargin;
constexpr int kClockRadius = 30;
constexpr std::array kInks = {"grey20", "firebrick", "dark orange", "gold", "forest green", "steel blue", "orchid"};

struct Line {
    ZenMakeUp* pen;
    std::vector<Zen2dPoint> points;
};

// Everything is drawn off screen, in the view's back buffer, and then shown at once: nothing flickers.
class Sketch : public ZenView {
public:
    explicit Sketch(ZenDirector* director) :
        ZenView(director, {100, 100, 720, 480}, "Sketch", 0, 1), m_paper(in("white")), m_ink(in("grey20")),
        m_soft(in("grey60")), m_hand(director->makeUpLineWidth(m_ink, 3)),
        m_hint(director->makeUpFont(m_ink, director->font("%helvetica-12")))
    {
        setBackground(director->color("grey90", 1));
        for (const char* name : kInks)
            m_pens.push_back(director->makeUpLineWidth(in(name), 4));
        m_pen = m_pens[5];
        useBitmap(1);
        redraw();
    }

    void redraw()
    {
        backBuffer()->rectangle(backgroundMakeUp(), {0, 0, unsigned(width()), unsigned(height())}, 1, nullptr);
        drawPalette();
        drawSheet();
        drawClock();
        handleExpose(nullptr);
    }

    void handleExpose(const Zen2dRegion*) override
    {
        if (backBuffer())
            bitblit(m_ink, backBuffer(), {0, 0, unsigned(width()), unsigned(height())}, {}, 0, nullptr);
    }

    void handleResize(const Zen2dRect& from, const Zen2dRect& to) override
    {
        ZenView::handleResize(from, to);
        if (from.w != to.w || from.h != to.h)
            redraw();
    }

    void handleInput(const ZenEvent& event) override
    {
        const Zen2dPoint point(event.x, event.y);
        const bool pressed =
            event.type == ZenButtonDown || event.type == ZenMultiClick; // quick presses count as clicks
        if (pressed && event.code == ZenButton1) {
            for (size_t i = 0; i < m_pens.size(); ++i)
                if (swatch(i).contains(point))
                    m_pen = m_pens[i];
            if (sheet().contains(point))
                m_lines.push_back({m_pen, {point}});
        } else if (event.type == ZenButtonDragged && event.modifiers & ZenButton1 && !m_lines.empty())
            m_lines.back().points.push_back(point);
        else if (event.type == ZenKeyDown && event.code == 127)
            m_lines.clear();
        else
            return;
        redraw();
    }

private:
    ZenMakeUp* in(const char* color) const
    {
        return director()->makeUpForeground(director()->defaultMakeUp(), director()->color(color, 1));
    }
    Zen2dRect swatch(size_t i) const { return {kMargin, kMargin + int(i) * (kSwatch + 8), kSwatch, kSwatch}; }
    Zen2dRect sheet() const
    {
        return {kSheetLeft, kMargin, unsigned(std::max(1, int(width()) - kSheetLeft - kMargin)),
                unsigned(std::max(1, int(height()) - 3 * kMargin))};
    }

    void drawPalette() const
    {
        for (size_t i = 0; i < m_pens.size(); ++i) {
            backBuffer()->rectangle(m_pens[i], swatch(i), 1, nullptr);
            if (m_pens[i] == m_pen)
                backBuffer()->rectangle(m_ink, {kMargin - 4, swatch(i).y - 4, kSwatch + 7, kSwatch + 7}, 0, nullptr);
        }
    }

    void drawSheet() const
    {
        ZenBitmap* const canvas = backBuffer();
        canvas->rectangle(m_paper, sheet(), 1, nullptr);
        const Zen2dRegion inside(sheet());
        canvas->setClip(&inside);
        for (const Line& line : m_lines)
            canvas->polyLine(line.pen, unsigned(line.points.size()), line.points.data(), 0, nullptr);
        canvas->setClip(nullptr);
        canvas->rectangle(m_soft, sheet(), 0, nullptr);
        canvas->string(m_hint, {kSheetLeft, int(height()) - kMargin + 2},
                       "Draw with the left button, choose a colour on the left. Delete gives a clean sheet.", 0,
                       ZenLeft, 0, nullptr);
    }

    void drawClock() const
    {
        const std::time_t now = std::time(nullptr);
        const std::tm* const time = std::localtime(&now);
        const Zen2dPoint centre(sheet().right() - kClockRadius - 12, sheet().y + kClockRadius + 12);
        backBuffer()->arc(m_soft,
                          {centre.x - kClockRadius, centre.y - kClockRadius, 2 * kClockRadius, 2 * kClockRadius}, 0,
                          360, 0, nullptr);
        const auto hand = [&](const ZenMakeUp* makeUp, float turn, int length) {
            const Zen2dMatrix turned(centre, 360 * turn);
            backBuffer()->line(makeUp, centre, {centre.x, centre.y - length}, &turned);
        };
        hand(m_hand, float(time->tm_hour % 12 * 60 + time->tm_min) / 720, kClockRadius - 14);
        hand(m_hand, float(time->tm_min) / 60, kClockRadius - 6);
        hand(m_ink, float(time->tm_sec) / 60, kClockRadius - 4);
    }

    ZenMakeUp *m_paper, *m_ink, *m_soft, *m_hand, *m_hint, *m_pen;
    std::vector<ZenMakeUp*> m_pens;
    std::vector<Line> m_lines;
};

class Second : public ZenTimer {
public:
    explicit Second(Sketch* sketch) : ZenTimer(sketch->director(), 1, 0), m_sketch(sketch)
    {
        setOneShot(0);
        run();
    }
    void activate() override { m_sketch->redraw(); }

private:
    Sketch* m_sketch;
};

} // namespace

int main()
{
    ZenDirector director("Sketch");
    Sketch sketch(&director);
    Second second(&sketch);
    sketch.onQuit([](ZenView*, void*) { ZenExit(0); }, nullptr);
    ZenPlay();
}
