// A drawing program: lines, areas and boxes that are moved, stretched, linked and coloured with the mouse. Each tool is
// a producer of the library's, or one derived from it, and the window says what the chosen one does.

#include <zen/zen.h>

#include <algorithm>
#include <cmath>
#include <functional>
#include <memory>
#include <numbers>
#include <vector>

namespace {

// The layout is computed from these four numbers. The palette's 48 is a swatch of 32 with a margin
// of 8 on both sides, and the bar's 44 leaves 44 - 16 = 28 for the height of a button.
constexpr int kMargin = 8;
constexpr int kBar = 44; // the tools above the sheet
constexpr int kPalette = 48;
constexpr int kHint = 28;
constexpr const char* kFile = "sketch.zen";
constexpr const char* kDesk = "#e6e4de";
// The position in this list is the number that inkAt, addInk and chooseInk work with. The first
// entry is also the sheet's ink at the start, which is why the mark begins around swatch 0.
constexpr const char* kInks[] = {"grey20",       "white",      "firebrick",  "DarkOrange", "gold",
                                 "forest green", "steel blue", "light blue", "orchid"};

// Lets a lambda serve as a callback of the library. The actor that was clicked is ignored, so
// whatever the action needs must be captured in it.
class Action : public ZenCallback {
public:
    explicit Action(std::function<void()> action) : m_action(std::move(action)) {}
    unsigned long activate(ZenActor*) override
    {
        m_action();
        return 1;
    }

private:
    std::function<void()> m_action;
};

// The drawing itself, and the keeper of the current ink. Shapes made by the tools and by draw()
// both get their colour from paint(), so there is one place that decides how ink is applied.
class Sheet : public ZenStage {
public:
    Sheet(ZenView* window, const Zen2dRect& rect) : ZenStage(window, rect, 1), m_ink(director()->color(kInks[0], 1))
    {
        setBackground(director()->color("ivory", 1));
        ZenMakeUp* const dots =
            director()->makeUpForeground(director()->defaultMakeUp(), director()->color("grey80", 1));
        setGrid(new ZenStageGrid(dots, {}, 10, 10, 1, 1, 2, 2));
        useDoubleBuffer(1);
        followSize(0);
        installAccelerators(0);
    }

    void use(ZenColor* ink) // for new shapes, and for those that are selected
    {
        m_ink = ink;
        beginDrawing();
        for (ZenActor* actor : selectionList())
            paint(actor);
        flushDrawing(1);
    }

    // A box shows its colour as the background of its relief, while lines, areas and links are
    // drawn in the foreground. A new kind of shape that is filled by its background needs a case
    // here.
    void paint(ZenActor* actor) const
    {
        if (actor->isSubtypeOf("ZenReliefRectangle"))
            actor->setBackground(m_ink);
        else
            actor->setForeground(m_ink);
    }

    ZenActor* addBox(const Zen2dRect& rect)
    {
        auto* const box = new ZenReliefRectangle(director(), rect, 3, nullptr);
        paint(box);
        append(box, 1);
        return box;
    }

    // A line and an area are the same polyline and differ in filled alone. The width of 3 is the
    // one that Pen gives to lines drawn by hand.
    void addLine(std::vector<Zen2dPoint> points, unsigned long filled)
    {
        auto* const line = new Zen2dPolyline(director(), unsigned(points.size()), points.data(), 1, filled, nullptr);
        paint(line);
        line->setLineWidth(3);
        append(line, 0);
    }

    void arrange() // as a tree that begins with the first selected box
    {
        // With nothing selected there is no root, and the drawing stays as it is.
        if (ZenActor* const root = selection(0))
            pretty(root, 50, 20);
    }

    void open()
    {
        unsigned int count;
        // The old objects must be listed before the file is read, since afterwards they could not
        // be told from the new ones. They go only if reading succeeds, so a missing file leaves
        // the drawing alone. The pointer frees the array, not the actors in it.
        const std::unique_ptr<ZenActor*[]> before(objects(count));
        beginDrawing();
        if (read(kFile, -1))
            remove(before.get(), count, 1);
        flushDrawing(1);
    }

private:
    ZenColor* m_ink;
};

// Draws lines and areas in the chosen colour.
class Pen : public ZenMakePolylineProducer {
public:
    Pen(Sheet* sheet, unsigned long filled) : ZenMakePolylineProducer(sheet, nullptr, filled), m_sheet(sheet) {}

    using ZenMakePolylineProducer::addPoint;
    // The line does not exist until the base class has taken the first point, so whether it is new
    // has to be asked before that call and its looks set after it. Drawing is held back meanwhile,
    // so that the line does not appear first in another colour. Later points find the line there
    // and leave its colour alone.
    void addPoint(const Zen2dPoint& point, int position) override
    {
        m_sheet->beginDrawing();
        const bool isNew = !line();
        ZenMakePolylineProducer::addPoint(point, position);
        if (isNew) {
            m_sheet->paint(line());
            line()->setLineWidth(3);
        }
        m_sheet->flushDrawing(1);
    }

private:
    Sheet* m_sheet;
};

class BoxTool : public ZenRectangleProducer {
public:
    explicit BoxTool(Sheet* sheet) : ZenRectangleProducer(sheet), m_sheet(sheet) {}

    void activate2d(const Zen2dRect& rect) override
    {
        // A click without a drag has no extent. A rectangle of 40 by 0 is dropped as well, since
        // it could hardly be seen or picked up again.
        if (rect.w && rect.h)
            m_sheet->addBox(rect);
    }

private:
    Sheet* m_sheet;
};

// Tools run along the top, inks down the left side and the hint along the bottom, around the
// sheet. The window turns clicks into calls on the sheet: choose() hands it a producer, and
// chooseInk() a colour.
class Window : public ZenStage {
public:
    // The size is written here and again for the sheet and the hint, so a change has to be made in
    // all these places. look() may be called in this list because it uses nothing but the base
    // class, which is already built.
    explicit Window(ZenDirector* director) :
        ZenStage(director, {100, 100, 900, 600}, "Sketch", 0, 0), sheet(new Sheet(this, sheetIn(900, 600))),
        m_hint(new ZenReliefLabel(director, {kPalette, 600 - kHint, 900 - kPalette, kHint}, "", nullptr, ZenLeft, 0, 0,
                                  look())),
        m_mark(new ZenReliefRectangle(director, inkAt(0).grown(4), 1, nullptr))
    {
        setBackground(director->color(kDesk, 1));
        addTool("Select", new ZenSelectProducer(sheet),
                "Drag things, their handles, or a rectangle around them. Shift selects more, and Delete removes. "
                "Buttons 2 and 3 insert points into a selected line.");
        addTool("Line", new Pen(sheet, 0), "Click for each point, and for the last one with another button.");
        addTool("Area", new Pen(sheet, 1), "Click for each corner, and for the last one with another button.");
        addTool("Box", new BoxTool(sheet), "Drag out a box, with Shift a square one.");
        m_next += 2 * kMargin;
        addTool("Link", new ZenMakeLinkProducer(sheet), "Drag from one thing to another.");
        addTool("Elbow", new ZenMakeOneLinkProducer(sheet), "Drag from one thing to another.");
        addTool("Steps", new ZenMakeDoubleLinkProducer(sheet), "Drag from one thing to another.");
        m_next += 2 * kMargin;
        ZenActor* const arrange = addButton("Arrange", [this] { sheet->arrange(); });
        arrange->setBalloonData("Lays out a tree: select the box where it begins", nullptr, ZenCentre, 0);
        addButton("Save", [this] { sheet->save(kFile); });
        addButton("Open", [this] { sheet->open(); });
        m_mark->setBackground(director->color("ivory", 1)); // like the chosen tool
        // The mark is appended before the inks, so that the swatches lie over it and just its rim
        // shows.
        append(m_mark, 0);
        m_mark->setRole(nullptr);
        for (int number = 0; number < int(std::size(kInks)); ++number)
            addInk(number);

        append(m_hint, 0);
        m_hint->setRole(nullptr);
        m_hint->setAttachment(ZenBottom, ZenFixed, 0);
        // Has to wait until the tools and the hint exist, as it reads the first and writes to the
        // second.
        choose(0);
        show();
    }

    // The sheet is placed by the same rule as in the constructor, after the base class has dealt
    // with the window and its other children.
    void handleResize(const Zen2dRect& from, const Zen2dRect& to) override
    {
        ZenStage::handleResize(from, to);
        sheet->moveResize(sheetIn(int(to.w), int(to.h)));
    }

    void chooseInk(int number)
    {
        // The matrix takes the mark from wherever it is now to the new swatch, so the number of
        // the last ink need not be kept.
        m_mark->apply2d(ZenCompute2dMatrix(m_mark->bbox2d(nullptr), inkAt(number).grown(4)));
        sheet->use(director()->color(kInks[number], 1));
    }

    Sheet* const sheet; // a window deletes its children

private:
    struct Tool {
        ZenActor* button;
        ZenProducer* producer; // belongs to the sheet
        const char* hint;
    };

    // At 900 by 600 this gives 900 - 48 - 8 = 844 by 600 - 44 - 28 = 528. The lower limit of 1 is
    // applied before the conversion: a window 40 wide would give -16, which as unsigned is an
    // enormous width.
    static Zen2dRect sheetIn(int width, int height)
    {
        return {kPalette, kBar, unsigned(std::max(width - kPalette - kMargin, 1)),
                unsigned(std::max(height - kBar - kHint, 1))};
    }

    ZenMakeUp* look() const
    {
        ZenMakeUp* const grey = director()->makeUpBackground(director()->defaultMakeUp(), director()->color(kDesk, 1));
        return director()->makeUpFont(grey, director()->font("%helvetica-12"));
    }

    // Each button moves m_next on by 68 + 8 = 76. The first stands at 48 and the second at 124;
    // after four tools m_next is 352, and the extra gap of 16 puts Link at 368.
    ZenActor* addButton(const char* label, std::function<void()> action)
    {
        auto* const button = new ZenReliefLabel(director(), {m_next, kMargin, 68, kBar - 2 * kMargin}, label, nullptr,
                                                ZenCentre, 1, 0, look());
        button->setCallback(new Action(std::move(action)));
        button->border(0);
        append(button, 0);
        m_next += 68 + kMargin;
        return button;
    }

    void addTool(const char* label, ZenProducer* producer, const char* hint)
    {
        // Read before the push, so it is the index that this tool is about to get. The button
        // captures the number and not the address of the entry, which changes when the vector
        // grows.
        const std::size_t number = m_tools.size();
        m_tools.push_back({addButton(label, [=, this] { choose(number); }), producer, hint});
    }

    void choose(std::size_t number)
    {
        sheet->deSelect(); // so that a new colour is for new shapes alone
        // Every button is coloured again, so the one chosen before returns to grey without being
        // remembered.
        for (const Tool& tool : m_tools)
            tool.button->setBackground(director()->color(&tool == &m_tools[number] ? "ivory" : kDesk, 1));
        sheet->setProducer(m_tools[number].producer);
        m_hint->setLabel(m_tools[number].hint);
    }

    // One swatch every 40 pixels: number 6 starts at 44 + 6 * 40 = 284.
    static Zen2dRect inkAt(int number) { return {kMargin, kBar + number * (32 + kMargin), 32, 32}; }

    void addInk(int number)
    {
        auto* const swatch = new ZenReliefRectangle(director(), inkAt(number), 1, nullptr);
        swatch->setBackground(director()->color(kInks[number], 1));
        swatch->setRole("Button");
        swatch->setCallback(new Action([=, this] { chooseInk(number); }));
        append(swatch, 0);
    }

    ZenReliefLabel* m_hint;
    ZenActor* m_mark; // around the chosen colour
    std::vector<Tool> m_tools;
    int m_next = kPalette; // where the next button stands
};

// Something to play with.
void draw(Sheet* sheet)
{
    // The colour goes to the sheet and is read when a shape is added, so this has to be called
    // before the shapes it is meant for.
    const auto ink = [=](const char* name) { sheet->use(sheet->director()->color(name, 1)); };
    std::vector<Zen2dPoint> sun;
    for (int ray = 0; ray < 24; ++ray) {
        // 24 points at steps of 15 degrees, with even ones at radius 46 and odd ones at 30, make a
        // star with twelve tips.
        const double angle = ray * std::numbers::pi / 12, radius = ray % 2 ? 30 : 46;
        sun.emplace_back(int(330 + radius * std::cos(angle)), int(90 + radius * std::sin(angle)));
    }
    ink("gold");
    sheet->addLine(sun, 1);
    ink("light blue");
    sheet->addLine({{150, 80}, {150, 300}, {60, 300}}, 1);
    ink("firebrick");
    sheet->addLine({{170, 60}, {170, 300}, {300, 300}}, 1);
    ink("grey20");
    sheet->addLine({{160, 40}, {160, 330}}, 0);
    sheet->addLine({{40, 330}, {320, 330}, {270, 380}, {90, 380}}, 1);
    ink("steel blue");
    std::vector<Zen2dPoint> waves;
    for (int x = 20; x <= 360; x += 20)
        waves.emplace_back(x, x % 40 ? 410 : 395);
    sheet->addLine(waves, 0);

    ZenActor* const root = sheet->addBox({440, 230, 80, 40});
    const auto grow = [=](ZenActor* parent, const char* color) {
        ink(color);
        // The place does not matter, because pretty() lays out the tree at the end, when the boxes
        // and their links are complete.
        ZenActor* const box = sheet->addBox({0, 0, 80, 40});
        sheet->append(new ZenDoubleLinkImage(sheet->director(), parent, box, 1, 1, nullptr), 0);
        return box;
    };
    ZenActor* const branch = grow(root, "DarkOrange");
    for (const char* color : {"gold", "forest green", "orchid"})
        grow(branch, color);
    grow(root, "light blue");
    sheet->pretty(root, 50, 20);
}

} // namespace

int main()
{
    // Closing the window deletes the director, which deletes everything else.
    auto* const window = new Window(new ZenDirector("Sketch"));
    window->onExit(new ZenExitCallback);
    draw(window->sheet);
    // draw() changes the sheet's ink without moving the mark and leaves it at light blue. This
    // call brings the two together again, on steel blue.
    window->chooseInk(6);
    ZenPlay();
}
