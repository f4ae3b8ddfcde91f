// A form with every gadget in use: text fields, toggles in clusters, sliders, a scroll bar, a thumb wheel and buttons
// with pictures. It follows the size of its window, and Save and Open bring it back as it was.

#include <zen/zen.h>

#include <functional>
#include <memory>
#include <string>

namespace {

constexpr int kWidth = 600, kHeight = 440;
constexpr int kMargin = 16, kLine = 26;
constexpr const char* kFile = "form.zen";
constexpr const char* kDesk = "#e6e4de";
constexpr const char* kPaper = "#fbfaf6";
constexpr const char* kInk = "#2f3a40";
constexpr const char* kAccent = "#3f7c85";

// Arrows of 16 x 16 pixels: out of a tray, and into it.
constexpr unsigned char kOut[] = {0x80, 0x01, 0xc0, 0x03, 0xe0, 0x07, 0xf0, 0x0f, 0xf8, 0x1f, 0x80,
                                  0x01, 0x80, 0x01, 0x80, 0x01, 0x80, 0x01, 0x80, 0x01, 0x82, 0x41,
                                  0x02, 0x40, 0x02, 0x40, 0x02, 0x40, 0xfe, 0x7f, 0,    0};
constexpr unsigned char kInto[] = {0x80, 0x01, 0x80, 0x01, 0x80, 0x01, 0x80, 0x01, 0x80, 0x01, 0x80,
                                   0x01, 0xf8, 0x1f, 0xf0, 0x0f, 0xe0, 0x07, 0xc0, 0x03, 0x82, 0x41,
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

class Form : public ZenStage {
public:
    explicit Form(ZenDirector* director) : ZenStage(director, {100, 100, kWidth, kHeight}, "Form", 0, 0)
    {
        setBackground(director->color(kDesk, 1));
        useDoubleBuffer(1);

        addLabel("A lamp for the garden", {kMargin, 12, 340, 30}, ZenLeft, "%helvetica-18-B");
        addButton("Open", 404, kOut, [this](ZenActor*) { open(); });
        addButton("Save", 498, kInto, [this](ZenActor*) { save(kFile); });

        addCluster("Deliver to", {kMargin, 60, 568, 110});
        addField("Name", 86, "Anna Moor");
        addField("Street", 86 + kLine, "12 Ferry Lane");
        addField("Town", 86 + 2 * kLine, "Westhaven");

        addCluster("Light", {kMargin, 182, 218, 110});
        registerCallback("Light", new Action([this](ZenActor* toggle) { choose(toggle); }));
        for (int y = 206; const char* light : {"Warm white", "Cold white", "Amber"}) {
            ZenToggle* const toggle = addToggle(light, {28, y, 194, 20});
            toggle->useDiamond(1);
            toggle->setCallbackName(ZenGetKey("Light", 1));
            if (y == 206)
                toggle->invert();
            y += kLine;
        }
        addCluster("With it", {246, 182, 218, 110});
        addToggle("A dimmer", {258, 206, 194, 20})->invert();
        addToggle("A timer", {258, 206 + kLine, 194, 20});
        addToggle("A spare bulb", {258, 206 + 2 * kLine, 194, 20});

        addCluster("Fit it to its place", {kMargin, 304, 448, 120});
        const auto row = [](int line) { return Zen2dRect(112, 330 + line * 28, 274, 18); };
        auto* const brightness = new ZenSlider(director, row(0), ZenHorizontal, 1, look(kInk, kDesk));
        brightness->setValue(70);
        addDial(brightness, "Brightness", " %");
        auto* const cable = new ZenScrollBar(director, row(1), ZenHorizontal, 1, look(kInk, kDesk));
        cable->setValues(1, 25, 4, 5);
        addDial(cable, "Cable", " m");
        auto* const turn = new ZenThumbWheel(director, row(2), ZenHorizontal, 1, look(kInk, kDesk));
        turn->setValue(45);
        addDial(turn, "Turned by", "\260");

        // The least value of a vertical slider is at the top, which suits a depth.
        addCluster("Dug in", {476, 182, 108, 242});
        auto* const depth = new ZenSlider(director, {521, 232, 18, 180}, ZenVertical, 1, look(kInk, kDesk));
        depth->setValues(20, 80, 50);
        addDial(depth, "Dug in", " cm");
        show();
    }

private:
    ZenMakeUp* look(const char* foreground, const char* background, const char* font = "%helvetica-12") const
    {
        ZenMakeUp* const ink =
            director()->makeUpForeground(director()->defaultMakeUp(), director()->color(foreground, 1));
        return director()->makeUpFont(director()->makeUpBackground(ink, director()->color(background, 1)),
                                      director()->font(font));
    }

    // The columns become wider and narrower with the window, and stay side by side.
    void add(ZenActor* actor)
    {
        for (const ZenPosition part : {ZenLeft, ZenRight, ZenHorizontal})
            actor->setAttachment(part, ZenElastic, 0);
        append(actor, 0);
    }

    ZenReliefLabel* addLabel(const char* text, const Zen2dRect& rect, ZenPosition side,
                             const char* font = "%helvetica-12")
    {
        auto* const label = new ZenReliefLabel(director(), rect, text, nullptr, side, 0, 0, look(kInk, kDesk, font));
        label->showBackground(0);
        add(label);
        label->setRole(nullptr); // labels act as buttons otherwise
        return label;
    }

    // A pressed button shows its picture a pixel lower. Actors that were read from a file find their callbacks and
    // pictures by name.
    void addButton(const char* label, int x, const unsigned char* picture, std::function<void(ZenActor*)> action)
    {
        const auto bitmap = [&](const char* state, int y) {
            auto* const made = new ZenBitmap(this, 16, 17, 1);
            made->setBits({0, y, 16, 16}, picture, 32, 8, 1);
            made->setName((std::string(label) + state).c_str());
            return made;
        };
        auto* const button = new ZenIconStates(director(), {x, 14, 86, 28}, label, bitmap(" up", 0), bitmap(" down", 1),
                                               nullptr, nullptr, ZenRight, 1, 6, look(kInk, kDesk));
        button->border(0);
        button->setRole("Button"); // its own role keeps it pressed until the next click
        registerCallback(label, new Action(std::move(action)));
        button->setCallbackName(ZenGetKey(label, 1));
        add(button);
    }

    void addCluster(const char* title, const Zen2dRect& rect)
    {
        add(new ZenCluster(director(), rect, title, nullptr, ZenLeft, 1, 0, look(kAccent, kDesk, "%helvetica-12-B")));
    }

    void addField(const char* title, int y, const char* text)
    {
        addLabel(title, {28, y, 76, 18}, ZenLeft);
        add(new ZenTextField(director(), {112, y - 2, 460, 22}, text, 1, look(kInk, kPaper)));
    }

    ZenToggle* addToggle(const char* label, const Zen2dRect& rect)
    {
        auto* const toggle = new ZenToggle(director(), rect, label, nullptr, ZenLeft, 1, 0, look(kInk, kDesk));
        add(toggle);
        return toggle;
    }

    // Adds a gadget and shows its value, beside a horizontal gadget and above a vertical one.
    template<class Gadget>
    void addDial(Gadget* gadget, const char* title, const char* unit)
    {
        const Zen2dRect box = gadget->rect();
        gadget->border(0);
        add(gadget);
        if (gadget->position() == ZenHorizontal)
            addLabel(title, {28, box.y, 76, 18}, ZenLeft);
        const Zen2dRect place =
            gadget->position() == ZenHorizontal ? Zen2dRect(396, box.y, 56, 18) : Zen2dRect(490, box.y - 26, 80, 18);
        addLabel("", place, gadget->position() == ZenHorizontal ? ZenRight : ZenCentre)->setName(title);
        const auto show = [this, title, unit](ZenActor* moved) {
            const std::string value = std::to_string(static_cast<Gadget*>(moved)->value()) + unit;
            static_cast<ZenReliefLabel*>(object(title))->setLabel(value.c_str());
        };
        registerCallback(title, new Action(show));
        gadget->setCallbackName(ZenGetKey(title, 1));
        show(gadget);
    }

    void choose(ZenActor* chosen) // and switch off the others with its callback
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

    void open() // without a file, everything stays as it is
    {
        unsigned int count;
        const std::unique_ptr<ZenActor*[]> before(objects(count));
        Zen2dRect size;
        beginDrawing();
        if (read(kFile, size, -1)) {
            remove(before.get(), count, 1);
            applyResize(float(width()) / float(size.w), float(height()) / float(size.h));
        }
        flushDrawing(1);
    }
};

} // namespace

int main()
{
    // Closing the window deletes the director, which deletes everything else.
    auto* const form = new Form(new ZenDirector("Form"));
    form->onExit(new ZenExitCallback);
    ZenPlay();
}
