// A form with every gadget in use: text fields, toggles in clusters, a slider, a scroll bar, a thumb wheel and buttons
// with pictures. It follows the size of its window, and Save and Open bring it back as it was.

#include <zen/zen.h>

#include <functional>
#include <initializer_list>
#include <memory>
#include <string>

namespace {

constexpr int kWidth = 600, kHeight = 440, kBar = 56; // of the window, and of the bar above the form
constexpr int kMargin = 16, kLine = 26;
constexpr const char* kFile = "form.zen";
constexpr const char* kDesk = "#e6e4de";
constexpr const char* kPaper = "#fbfaf6";
constexpr const char* kInk = "#2f3a40";
constexpr const char* kAccent = "#3f7c85";

// 16 x 16 pixels below an empty line: an arrow out of a tray, and one into it.
constexpr unsigned char kOut[] = {0,    0,    0x80, 0x01, 0xc0, 0x03, 0xe0, 0x07, 0xf0, 0x0f, 0xf8, 0x1f,
                                  0x80, 0x01, 0x80, 0x01, 0x80, 0x01, 0x80, 0x01, 0x80, 0x01, 0x82, 0x41,
                                  0x02, 0x40, 0x02, 0x40, 0x02, 0x40, 0xfe, 0x7f, 0,    0};
constexpr unsigned char kInto[] = {0,    0,    0x80, 0x01, 0x80, 0x01, 0x80, 0x01, 0x80, 0x01, 0x80, 0x01,
                                   0x80, 0x01, 0xf8, 0x1f, 0xf0, 0x0f, 0xe0, 0x07, 0xc0, 0x03, 0x82, 0x41,
                                   0x02, 0x40, 0x02, 0x40, 0x02, 0x40, 0xfe, 0x7f, 0,    0};

class Action : public ZenCallback {
public:
    explicit Action(std::function<void(ZenActor*)> action) : m_action(std::move(action)) {}
    unsigned long activate(ZenActor* actor) override
    {
        m_action(actor);
        return 1;
    }

private:
    std::function<void(ZenActor*)> m_action;
};

ZenMakeUp* look(ZenDirector* all, const char* foreground, const char* background, const char* font = "%helvetica-12")
{
    ZenMakeUp* const ink = all->makeUpForeground(all->defaultMakeUp(), all->color(foreground, 1));
    return all->makeUpFont(all->makeUpBackground(ink, all->color(background, 1)), all->font(font));
}

class Form : public ZenStage {
public:
    Form(ZenView* window, const Zen2dRect& rect) : ZenStage(window, rect, 1)
    {
        ZenDirector* const all = director();
        setBackground(all->color(kDesk, 1));
        useDoubleBuffer(1);
        // What calls the application does so by name: a name comes back from the file, a pointer would not.
        registerCallback("light", new Action([this](ZenActor* toggle) { choose(toggle); }));

        addCluster("Deliver to", {kMargin, 4, 568, 110}, {ZenLeft, ZenRight, ZenTop});
        addField("Name", 30, "Anna Moor");
        addField("Street", 30 + kLine, "12 Ferry Lane");
        addField("Town", 30 + 2 * kLine, "Westhaven");

        addCluster("Light", {kMargin, 126, 218, 110}, {ZenLeft, ZenTop});
        int y = 150;
        for (const char* light : {"Warm white", "Cold white", "Amber"}) {
            ZenToggle* const toggle = addToggle(light, {kMargin + 12, y});
            toggle->useDiamond(1);
            toggle->setCallbackName(ZenGetKey("light", 1));
            if (y == 150)
                toggle->invert();
            y += kLine;
        }
        addCluster("With it", {246, 126, 218, 110}, {ZenLeft, ZenRight, ZenTop});
        addToggle("A dimmer", {258, 150})->invert();
        addToggle("A timer", {258, 150 + kLine});
        addToggle("A spare bulb", {258, 150 + 2 * kLine});

        addCluster("Fit it to its place", {kMargin, 248, 448, 120}, {ZenLeft, ZenRight, ZenTop, ZenBottom});
        const auto row = [](int line) { return Zen2dRect(112, 274 + line * 28, 274, 18); };
        addTitle("Brightness", row(0));
        auto* const brightness = new ZenSlider(all, row(0), ZenHorizontal, 1, look(all, kInk, kDesk));
        brightness->setValue(70);
        addDial(brightness, "Brightness", " %", {396, 274, 56, 18}, {ZenLeft, ZenRight, ZenTop});
        addTitle("Cable", row(1));
        auto* const cable = new ZenScrollBar(all, row(1), ZenHorizontal, 1, look(all, kInk, kDesk));
        cable->setValues(1, 25, 4, 5);
        addDial(cable, "Cable", " m", {396, 302, 56, 18}, {ZenLeft, ZenRight, ZenTop});
        addTitle("Turned by", row(2));
        auto* const turn = new ZenThumbWheel(all, row(2), ZenHorizontal, 1, look(all, kInk, kDesk));
        turn->setValue(45);
        addDial(turn, "Turn", "\260", {396, 330, 56, 18}, {ZenLeft, ZenRight, ZenTop});

        addCluster("Post", {476, 126, 108, 242}, {ZenRight, ZenTop, ZenBottom});
        auto* const post = new ZenSlider(all, {521, 152, 18, 176}, ZenVertical, 1, look(all, kInk, kDesk));
        post->setValues(400, 50, 220);
        addDial(post, "Post", " cm", {490, 338, 80, 18}, {ZenRight, ZenTop, ZenBottom});
    }

    void open() // what there is stays when there is no file
    {
        Zen2dRect size;
        unsigned int count;
        const std::unique_ptr<ZenActor*[]> before(objects(count));
        beginDrawing();
        if (read(kFile, size, -1)) {
            remove(before.get(), count, 1);
            growFrom(size);
        }
        flushDrawing(1);
    }

    void growFrom(const Zen2dRect& size)
    {
        applyResize(float(width()) / float(size.w), float(height()) / float(size.h));
    }

private:
    // Sides that the window's edges take along. Between two of them the actor grows.
    void add(ZenActor* actor, std::initializer_list<ZenPosition> sides)
    {
        const Zen2dRect box = actor->bbox2d(nullptr);
        int held = 0;
        for (const ZenPosition side : sides) {
            const int distance = side == ZenLeft    ? box.x
                                 : side == ZenTop   ? box.y
                                 : side == ZenRight ? kWidth - box.right()
                                                    : kHeight - kBar - box.bottom();
            actor->setAttachment(side, ZenFixed, static_cast<unsigned long>(distance));
            held |= side;
        }
        if ((held & ZenLeft) && (held & ZenRight))
            actor->setAttachment(ZenHorizontal, ZenElastic, 0);
        if ((held & ZenTop) && (held & ZenBottom))
            actor->setAttachment(ZenVertical, ZenElastic, 0);
        append(actor, 0);
    }

    void addCluster(const char* title, const Zen2dRect& rect, std::initializer_list<ZenPosition> sides)
    {
        add(new ZenCluster(director(), rect, title, nullptr, ZenLeft, 1, 0,
                           look(director(), kAccent, kDesk, "%helvetica-12-B")),
            sides);
    }

    ZenReliefLabel* addLabel(const char* text, const Zen2dRect& rect, ZenPosition side,
                             std::initializer_list<ZenPosition> sides)
    {
        auto* const label =
            new ZenReliefLabel(director(), rect, text, nullptr, side, 0, 0, look(director(), kInk, kDesk));
        label->showBackground(0);
        add(label, sides);
        label->setRole(nullptr);
        return label;
    }

    void addTitle(const char* text, const Zen2dRect& of)
    {
        addLabel(text, {kMargin + 12, of.y, 76, of.h}, ZenLeft, {ZenLeft, ZenTop});
    }

    void addField(const char* title, int y, const char* text)
    {
        const Zen2dRect rect(112, y - 2, 460, 22);
        addTitle(title, rect);
        add(new ZenTextField(director(), rect, text, 1, look(director(), kInk, kPaper)), {ZenLeft, ZenRight, ZenTop});
    }

    ZenToggle* addToggle(const char* label, const Zen2dPoint& origin)
    {
        auto* const toggle =
            new ZenToggle(director(), origin, label, nullptr, ZenRight, 1, 0, look(director(), kInk, kDesk));
        add(toggle, {ZenLeft, ZenTop});
        return toggle;
    }

    // A gadget with its value beside it.
    template<class Gadget>
    void addDial(Gadget* gadget, const char* name, const char* unit, const Zen2dRect& place,
                 std::initializer_list<ZenPosition> sides)
    {
        gadget->border(0);
        add(gadget, sides);
        const ZenPosition end = gadget->position() == ZenVertical ? ZenBottom : ZenTop;
        addLabel("", place, end == ZenBottom ? ZenCentre : ZenRight, {ZenRight, end})->setName(name);
        const auto show = [this, name, unit](ZenActor* moved) {
            const std::string value = std::to_string(static_cast<Gadget*>(moved)->value()) + unit;
            static_cast<ZenReliefLabel*>(object(name))->setLabel(value.c_str());
        };
        registerCallback(name, new Action(show));
        gadget->setCallbackName(ZenGetKey(name, 1));
        show(gadget);
    }

    void choose(ZenActor* chosen) // among those that call the same
    {
        unsigned int count;
        const std::unique_ptr<ZenActor*[]> actors(objects(count));
        beginDrawing();
        for (unsigned int i = 0; i < count; ++i)
            if (actors[i]->getCallbackName() == chosen->getCallbackName() &&
                actors[i]->isInverted() != (actors[i] == chosen))
                actors[i]->invert();
        flushDrawing(1);
    }
};

class Window : public ZenStage {
public:
    explicit Window(ZenDirector* director) :
        ZenStage(director, {100, 100, kWidth, kHeight}, "Form", 0, 0), m_form(new Form(this, formIn(kWidth, kHeight)))
    {
        setBackground(director->color(kDesk, 1));
        auto* const title = new ZenReliefLabel(director, Zen2dPoint(kMargin, 14), "A lamp for the garden", nullptr,
                                               ZenLeft, 0, 0, look(director, kInk, kDesk, "%helvetica-18-B"));
        append(title, 0);
        title->setRole(nullptr);
        addButton("Open", kWidth - kMargin - 180, kOut, [this] { m_form->open(); });
        addButton("Save", kWidth - kMargin - 86, kInto, [this] { m_form->save(kFile); });
        show();
    }

    void handleResize(const Zen2dRect& from, const Zen2dRect& to) override
    {
        ZenStage::handleResize(from, to);
        const Zen2dRect before = m_form->bbox();
        if (m_form->moveResize(formIn(to.w, to.h)))
            m_form->growFrom(before);
    }

private:
    static Zen2dRect formIn(unsigned int width, unsigned int height)
    {
        return {0, kBar, width, height > kBar ? height - kBar : 1};
    }

    // Pressed, the button shows its picture a pixel lower.
    void addButton(const char* label, int x, const unsigned char* picture, std::function<void()> action)
    {
        const auto bitmap = [&](const unsigned char* from) {
            auto* const made = new ZenBitmap(this, 16, 16, 1);
            made->setBits({0, 0, 16, 16}, from, 32, 8, 1);
            return made;
        };
        auto* const button = new ZenIconStates(director(), {x, 14, 86, 28}, label, bitmap(picture + 2), bitmap(picture),
                                               nullptr, nullptr, ZenRight, 1, 6, look(director(), kInk, kDesk));
        button->border(0);
        button->setRole("Button"); // it would stay pressed until the next click
        button->setAttachment(ZenRight, ZenFixed, static_cast<unsigned long>(kWidth - x - 86));
        button->setCallback(new Action([action = std::move(action)](ZenActor*) { action(); }));
        append(button, 0);
    }

    Form* const m_form; // a window deletes its children
};

} // namespace

int main()
{
    // Closing the window deletes the director, which takes everything along.
    auto* const window = new Window(new ZenDirector("Form"));
    window->onExit(new ZenExitCallback);
    ZenPlay();
}
