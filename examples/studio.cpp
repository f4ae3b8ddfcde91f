// A small modeller: solids in one 3D world that four views show at once. They are selected, moved, stretched and turned
// in each of them, coloured on a wheel and given textures in the library's panel. The other mouse buttons turn a view,
// and a button brings all views back.

#include <zen/zen.h>

#include <algorithm>
#include <functional>
#include <memory>
#include <vector>

namespace {

// From these follow the columns: the large view starts at 130 + 20 = 150 and the small ones at 940
// - 10 - 200 = 730, which leaves 730 - 10 - 150 = 570 for the width of the large one.
constexpr int kWidth = 940, kHeight = 640, kMargin = 10;
constexpr int kTools = 130, kViews = 200; // the columns beside the large view
constexpr const char* kFile = "studio.zen";
constexpr const char* kFace = "#dcdcd6";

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

// Closing the texture panel must put it away and no more: the program goes on, and the Texture
// button uses the same panel again. The cast holds as long as this callback is given to a texture
// inspector alone.
class PanelExit : public ZenExitCallback {
    void exit(ZenStage* panel) override { static_cast<ZenTextureInspector*>(panel)->dismiss(); }
};

// One theater, m_world, is connected to four scenes, so a solid is added or selected once and
// shows in each of them. The colour wheel has a theater of its own, which keeps it out of the
// world's selection, its object list and its file. m_colour links the two: the wheel sets it
// through paint(), and add() uses it for new solids.
class Studio : public ZenStage {
public:
    explicit Studio(ZenDirector* director) :
        ZenStage(director, Zen2dRect(60, 60, kWidth, kHeight), "Studio", 0, 0), m_world(new ZenTheater(director)),
        m_palette(new ZenTheater(director)), m_texture(new ZenTextureInspector(director, "Texture", 0))
    {
        onExit(new ZenExitCallback);
        m_texture->onExit(new PanelExit);
        setBackground(director->color(kFace, 0));
        makeViews();
        m_world->installAccelerators(0);
        for (const ZenEventType turn : {ZenButtonDown, ZenMultiClick}) { // the wheel, also when it turns quickly
            m_world->add(new ZenZoomAccelerator(turn, ZenButton4, ZenAnyModifiers, 0.9f));
            m_world->add(new ZenZoomAccelerator(turn, 0, ZenAnyModifiers, 1.1f));
        }
        // Comes before the tools because it changes m_colour, and the wheel takes its first
        // position from that.
        furnish();
        makeTools();
        show();
    }

private:
    void makeViews()
    {
        const int height = kHeight - 2 * kMargin, right = kWidth - kMargin - kViews, left = kTools + 2 * kMargin;
        ZenScene* const large = addView({left, kMargin, right - kMargin - left, height});
        // The left edge stays at 150, the right one 2 * 10 + 200 = 220 from the border, and the
        // others at 10. With elastic width and height the large view takes up what a resize adds.
        for (const ZenPosition side : {ZenLeft, ZenRight, ZenTop, ZenBottom})
            large->setAttachment(side, ZenFixed,
                                 side == ZenLeft    ? left
                                 : side == ZenRight ? 2 * kMargin + kViews
                                                    : kMargin);
        large->setAttachment(ZenHorizontal, ZenElastic, 0);
        large->setAttachment(ZenVertical, ZenElastic, 0);

        const int each = (height - 2 * kMargin) / 3;
        // addView() adds to m_views, and that ends the loop. Each small view is (620 - 20) / 3 =
        // 200 high, so they start at 10, 220 and 430 and the last ends at 630, one margin above
        // the bottom.
        for (int y = kMargin; m_views.size() < 4; y += each + kMargin) {
            ZenScene* const view = addView({right, y, kViews, each});
            view->setAttachment(ZenRight, ZenFixed, kMargin);
        }
        resetViews();
    }

    // The rows are in the order of m_views: the large view, then from the front, from the side and
    // from above. Used for the start and again by the First view button, so it sets the projection
    // as well as the position.
    void resetViews()
    {
        constexpr struct {
            Zen3dPoint eye, at;
            Zen3dVector up;
        } sides[] = {{{6.8f, 6.4f, 13}, {-0.25f, 0.1f, 0}, {0, 1, 0}},
                     {{0, 1, 10}, {0, 1, 0}, {0, 1, 0}},
                     {{10, 1, 0}, {0, 1, 0}, {0, 1, 0}},
                     {{0, 10, 0}, {0, 0, 0}, {0, 0, -1}}};
        // The view from above looks along y, so y cannot be its upward direction as well; the last
        // row takes -z instead.
        for (std::size_t i = 0; const auto& side : sides) {
            ZenCamera* const camera = m_views[i]->currentCamera();
            camera->lookAt(side.eye, side.at, side.up);
            // The count goes up inside the test, so m_views[i] must be used before this line. The
            // first view gets perspective; the other three show 6.8 units across, a little more
            // than the floor's 6.
            if (i++ == 0)
                camera->perspective(35, 1, 1, 100);
            else
                camera->orthographic({-3.4f, -3.4f, 6.8f, 6.8f}, 0, 20);
        }
    }

    ZenScene* addView(const Zen2dRect& rect)
    {
        auto* const view = new ZenScene(director(), rect, 1, nullptr);
        view->setBackground(director()->color("#d4d9de", 0));
        m_world->connect(view, this, 0);
        view->environment(director()->environment({0.5f, 0.5f, 0.55f}, 1, 1, 0, 0, 0, 0));
        // The first pair is written out so that the type of the list can be deduced; the second
        // one follows it.
        for (const auto& [colour, from] : {std::pair(ZenRGB(0.8f, 0.78f, 0.75f), Zen3dVector(0.4f, 1, 0.7f)),
                                           {ZenRGB(0.25f, 0.28f, 0.35f), Zen3dVector(-1, 0.4f, 0.3f)}}) {
            auto* const light = new ZenDirectionalLight(colour, 1, from);
            light->fixed(0); // stands in the world, and does not move with the viewer
            view->add(light);
        }
        // A producer is tied to one scene, so each view needs its own for selecting and dragging
        // to work there.
        m_world->setProducer(new ZenSelectProducer(view));
        m_views.push_back(view);
        return view;
    }

    void makeTools()
    {
        constexpr struct {
            const char* name;
            ZenActor* (Studio::*make)() const;
        } solids[] = {{"Ball", &Studio::ball},
                      {"Box", &Studio::box},
                      {"Ring", &Studio::ring},
                      {"Column", &Studio::column},
                      {"Cone", &Studio::cone}};
        int y = kMargin;
        for (const auto& solid : solids)
            addButton(solid.name, y, [this, make = solid.make] { add((this->*make)()); });
        y += kMargin;
        addButton("Turn", y, [this] { // changes between handles that stretch and handles that turn
            // Each solid is switched by itself, so a mixed selection swaps its two kinds of
            // handles and does not become uniform.
            for (ZenActor* actor : m_world->selectionList())
                actor->trackBallSelection(!actor->trackBallSelection());
        });
        ZenActor* const texture = addButton("Texture...", y, [this] {
            ZenActor* const solid = m_world->selection(0);
            // The panel opens for a solid that it accepts. Otherwise the message appears, unless
            // the panel is already open; then it is just brought to the front.
            if (solid && m_texture->inspect(solid))
                m_texture->show();
            else if (!m_texture->isShown())
                tell("Click a solid first.");
            m_texture->raise(); // it may be open behind this window
        });
        texture->setBalloonData("Covers the selected solid with a picture", nullptr, ZenCentre, 0);
        addButton("Delete", y, [this] {
            unsigned int count;
            // The selection is copied to an array first, so that removing solids cannot disturb a
            // list that is being walked.
            const std::unique_ptr<ZenActor*[]> selected(m_world->selections(count));
            m_world->remove(selected.get(), count, 1);
        });
        y += kMargin;

        auto* const colours = new ZenScene(director(), Zen2dRect(kMargin, y, kTools, kTools), 1, nullptr);
        colours->setBackground(director()->color(kFace, 0));
        m_palette->connect(colours, this, 0);
        auto* const wheel = new ZenColorWheel(director(), nullptr);
        wheel->setMarkerScale(4);
        wheel->scale(0.95f, 0.95f, 1, 0);
        // Set before the callback is installed, so that the starting colour repaints nothing.
        wheel->setColorWheel(m_colour);
        wheel->setBalloonData("Drag the dot to another colour", nullptr, ZenCentre, 0);
        wheel->setCallback(new Action([this, wheel] { paint(wheel->getColorWheel()); }));
        m_palette->append(wheel, 0);
        y += kTools + 2 * kMargin;

        addButton("First view", y, [this] { resetViews(); });
        y += kMargin;
        addButton("Save", y, [this] { m_world->save(kFile); });
        addButton("Open", y, [this] {
            unsigned int count;
            // Listed before reading, to tell old from new. If reading fails, the present world
            // stays.
            const std::unique_ptr<ZenActor*[]> before(m_world->objects(count));
            if (m_world->read(kFile, -1))
                m_world->remove(before.get(), count, 1);
            m_world->drawAll(nullptr, 1);
        });
    }

    // y is both input and output: it is moved on by 28 + 4 = 32, so the calls in makeTools() stack
    // the buttons in the order they are written.
    ZenActor* addButton(const char* label, int& y, std::function<void()> action)
    {
        constexpr int height = 28;
        auto* const button = new ZenReliefLabel(director(), Zen2dRect(kMargin, y, kTools, height), label, nullptr,
                                                ZenCentre, 2, 0, nullptr);
        button->setFont(director()->font("%helvetica-12"));
        button->setBackground(director()->color(kFace, 0));
        button->setCallback(new Action(std::move(action)));
        append(button, 0);
        y += height + 4;
        return button;
    }

    ZenActor* shape(ZenSeries* series) const { return new Zen3dShape(director(), series, nullptr); }

    // A new solid has to stand on y = 0 with its middle at x = z = 0, because add() moves it from
    // there to its place. The ball has its centre at 0.6, equal to its radius, and the ring is
    // raised by 0.6 + 0.2 = 0.8.
    ZenActor* ball() const { return shape(new ZenSphere({0, 0.6f, 0}, 0.6f, 32)); }
    ZenActor* box() const { return shape(new ZenCube({{-0.5f, 0, -0.5f}, {1, 1, 1}})); }
    ZenActor* cone() const { return new Zen3dCone(director(), {0, 0, 0}, {0, 1.4f, 0}, 1, 0.6f, 32, nullptr); }
    ZenActor* column() const { return new Zen3dCylinder(director(), {0, 0, 0}, {0, 1.5f, 0}, 1, 0.4f, 32, nullptr); }
    ZenActor* ring() const
    {
        ZenActor* const ring = shape(new ZenTorus(0.6f, 0.2f, 40, 16));
        ring->translate(0, 0.8f, 0, 0); // on the floor
        return ring;
    }

    ZenColor* material(const ZenRGB& c) const // plain colours glow by themselves
    {
        return director()->material({c.red * 0.5f, c.green * 0.5f, c.blue * 0.5f}, c, {0.25f, 0.25f, 0.25f}, {0, 0, 0},
                                    0.3f, 1);
    }

    void add(ZenActor* solid) // beside the last ones, on top of what is there
    {
        // Place 5 gives x = 1.9 * (5 % 3 - 1) = 1.9 and z = 1.9 * (5 / 3 - 1) = 0, the middle of
        // the right side. m_added never goes down, so deleting a solid does not free its place,
        // and the tenth solid comes back to place 0.
        constexpr int places[] = {0, 5, 7, 1, 3, 2, 8, 6, 4}; // in three rows, with the middle one last
        const int place = places[m_added++ % std::size(places)];
        const float x = 1.9f * float(place % 3 - 1), z = 1.9f * float(place / 3 - 1);
        float y = 0;
        unsigned int count;
        const std::unique_ptr<ZenActor*[]> others(m_world->objects(count));
        for (unsigned int i = 0; i < count; ++i) {
            const Zen3dVolume box = others[i]->bbox3d(1);
            // The point is tested at the box's own base, so height plays no part and just x and z
            // decide. The highest top wins: above a column of 1.5 the new solid starts at 1.5. The
            // floor's top is 0 and changes nothing.
            if (box.contains(Zen3dPoint(x, box.origin.y, z)))
                y = std::max(y, box.corner().y);
        }
        solid->setForeground(material(m_colour));
        solid->translate(x, y, z, 1);
        m_world->beginDrawing();
        // The new solid becomes the whole selection, so the wheel and the buttons act on it at
        // once.
        m_world->deSelect();
        m_world->append(solid, 1);
        solid->setSelected(1);
        m_world->flushDrawing(1);
    }

    void tell(const char* message) // a question that has one answer
    {
        // The dialog lives on the stack, and get() returns once it is answered. Its result is
        // ignored, as there is nothing to choose.
        ZenQuestionDialog dialog(director(), message);
        dialog.setTitle("Studio");
        delete dialog.object("apply"); // at the left
        if (auto* const answer = static_cast<ZenReliefLabel*>(dialog.object("cancel"))) {
            answer->setLabel("OK");
            dialog.setFocus(answer); // Return answers, too
        }
        dialog.get(1, 1);
    }

    void paint(const ZenRGB& colour)
    {
        // Kept even when nothing is selected, so the next solid gets this colour.
        m_colour = colour;
        m_world->beginDrawing();
        for (ZenActor* actor : m_world->selectionList())
            actor->setForeground(material(colour));
        m_world->flushDrawing(1);
    }

    void furnish()
    {
        ZenActor* const floor = shape(new ZenCube({{-3, -0.1f, -3}, {6, 0.1f, 6}}));
        floor->setForeground(material({0.75f, 0.72f, 0.68f}));
        // Added without add() and not selectable, so the floor uses up no place and cannot be
        // dragged or deleted with the mouse.
        floor->setSelectable(0);
        m_world->append(floor, 0);
        add(column());
        m_colour = {0.85f, 0.6f, 0.25f};
        add(ring());
        m_colour = {0.95f, 0.9f, 0.8f}; // light, so that textures show
        add(ball());
    }

    ZenTheater *const m_world, *const m_palette;
    ZenTextureInspector* const m_texture;
    std::vector<ZenScene*> m_views; // the large one first
    std::size_t m_added = 0;
    ZenRGB m_colour{0.8f, 0.3f, 0.25f};
};

} // namespace

int main()
{
    // No pointer is kept: the constructor has already set the exit callback and shown the window.
    new Studio(new ZenDirector("Studio"));
    ZenPlay();
}
