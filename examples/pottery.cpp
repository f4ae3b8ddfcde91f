// A potter's shelf: solids, turned and swept surfaces and curves in one 3D world. Drag to turn the view; it goes on
// turning when the button is released in mid-drag.

#include <zen/zen.h>

#include <algorithm>
#include <vector>

namespace {

// The constructor does the whole job, and its order matters: the scene is connected to the theater
// before lights, mouse handling and solids are added, and the window is shown last, when the view
// is complete. fill() then puts everything on the board through put(), with make-up from look().
class Shelf {
public:
    explicit Shelf(ZenDirector* director) :
        m_director(director), m_stage(new ZenStage(director, {100, 100, 900, 600}, "Pottery", 0, 0)),
        m_theater(new ZenTheater(director)), m_scene(new ZenScene(director, {0, 0, 900, 600}, 1, nullptr))
    {
        // The four edges are fixed at distance 0 while width and height are elastic, so the scene
        // goes on filling the window when its size changes.
        for (const ZenPosition side : {ZenLeft, ZenRight, ZenTop, ZenBottom})
            m_scene->setAttachment(side, ZenFixed, 0);
        m_scene->setAttachment(ZenHorizontal, ZenElastic, 0);
        m_scene->setAttachment(ZenVertical, ZenElastic, 0);
        m_scene->setBackground(director->color(0.80f, 0.84f, 0.88f, 0));
        m_theater->connect(m_scene, m_stage, 0);
        m_scene->add(new ZenDirectionalLight({1, 0.97f, 0.9f}, 1, {0.4f, 1, 0.7f}));
        m_scene->add(new ZenDirectionalLight({0.55f, 0.6f, 0.75f}, 1, {-1, 0.4f, 0.3f}));
        m_theater->installAccelerators(1);
        for (const ZenEventType turn : {ZenButtonDown, ZenMultiClick}) { // the wheel, also when it turns quickly
            // The two factors are not exact inverses: 0.9 times 1.1 is 0.99, so one step each way
            // does not end at quite the same zoom.
            m_theater->add(new ZenZoomAccelerator(turn, ZenButton4, ZenAnyModifiers, 0.9f));
            m_theater->add(new ZenZoomAccelerator(turn, 0, ZenAnyModifiers, 1.1f));
        }
        auto* const turning = new ZenTrackBallProducer(m_scene, nullptr);
        turning->buttonMask = ZenButton1;
        m_theater->setProducer(turning);
        turning->spin(1, director);
        fill();
        ZenCamera* const camera = m_scene->currentCamera();
        camera->perspective(35, 1, 1, 100);
        camera->keepRatio(1);
        // The eye is about 18.5 units from the point it looks at, well between the limits 1 and
        // 100 set above. The board reaches less than 6 units from its middle, so nothing on it
        // comes near either limit.
        camera->lookAt({2.5f, 6, 17.5f}, {-0.25f, 0.6f, 0}, {0, 1, 0});
        m_stage->show();
    }

    ZenStage* stage() const { return m_stage; }

private:
    // Builds on the default make-up: first the material, then the picture if there is one. The
    // early return keeps a null name from being loaded as an image.
    ZenMakeUp* look(const char* material, const char* image = nullptr) const
    {
        ZenMakeUp* const makeUp =
            m_director->makeUpForeground(m_director->defaultMakeUp(), m_director->material(material));
        if (!image)
            return makeUp;
        return m_director->makeUpTexture(
            makeUp, m_director->textureImage(m_director->defaultTexture(), m_director->image(image, 1)));
    }

    // A template, so that the caller gets back the type it passed in and can go on with it, as the
    // vase does with setCull. Turn and scale an actor before calling this, while it still stands
    // at the origin.
    template<class Actor>
    Actor* put(Actor* actor, float x, float y, float z)
    {
        actor->translate(x, y, z, 1);
        m_theater->append(actor, 0);
        return actor;
    }

    // The points are copied to the heap because the vector may be a temporary that is gone after
    // the call, while the polygon keeps using them.
    static ZenPolygon* line(const std::vector<Zen3dPoint>& points)
    {
        auto* const polygon = new ZenPolygon;
        auto* const array = new Zen3dPoint[points.size()];
        std::copy(points.begin(), points.end(), array);
        polygon->setNonIndexed(new ZenShare(static_cast<unsigned int>(points.size()), array, 1, 1), nullptr, nullptr,
                               nullptr, nullptr);
        return polygon;
    }

    // The top of the board is y = 0, as its cube starts at -0.2 and is 0.2 high. A solid is
    // therefore raised by as much as it reaches below its own origin: 0.7 for the ball, and 0.7 +
    // 0.25 = 0.95 for the upright ring.
    void fill()
    {
        // The shelf.
        put(new Zen3dShape(m_director, new ZenCube({{-5, -0.2f, -3}, {10, 0.2f, 6}}), look("stone03", "wood.ppm")), 0,
            0, 0);

        auto* const pot = new Zen3dTeapot(m_director, 24, 0, look("stone07"));
        for (const auto& row : pot->rows()) // one glaze in place of its many colours
            std::fill_n(row->vertexColors(), row->vertexColorsCardinal(), ZenRGB(0.93f, 0.87f, 0.75f));
        pot->rotateX(-90, 1);
        pot->scale(0.6f, 0.6f, 0.6f, 1);
        put(pot, -3.2f, 0, 1);

        // A vase, turned on the wheel.
        const std::vector<Zen3dPoint> profile = {{0.42f, 2.4f, 0}, {0.3f, 2.2f, 0}, {0.28f, 1.9f, 0}, {0.6f, 1.5f, 0},
                                                 {0.75f, 1, 0},    {0.6f, 0.4f, 0}, {0.4f, 0.1f, 0},  {0.45f, 0, 0}};
        // The profile runs from the rim at y = 2.4 down to the foot at y = 0, with x as the
        // distance from the axis. A full turn in 40 steps closes the wall.
        auto* const vase = new ZenRevolution(line(profile), 360, ZenRevolutionStrips, 40);
        // The wall has no thickness and the mouth is open, so the inner side can be seen and must
        // not be culled.
        put(new Zen3dShape(m_director, vase, look("stone07")), -0.6f, 0, 1.3f)->setCull(ZenCullNone);

        put(new Zen3dShape(m_director, new ZenSphere({0, 0, 0}, 0.7f, 32), look("stone01", "marble.ppm")), 1.6f, 0.7f,
            1.2f);
        put(new Zen3dShape(m_director, new ZenTorus(0.7f, 0.25f, 32, 16), look("metal00")), 3.6f, 0.95f, 0.6f);
        put(new Zen3dCylinder(m_director, {0, 0, 0}, {0, 1.6f, 0}, 1, 0.5f, 32, look("stone05", "brick.ppm")), -3.8f, 0,
            -1.8f);
        put(new Zen3dCone(m_director, {0, 0, 0}, {0, 1.8f, 0}, 1, 0.6f, 32, look("plastic02")), -1.9f, 0, -1.4f);
        auto* const box = new Zen3dColoredBox(m_director, {{-0.5f, 0, -0.5f}, {1, 1, 1}}, nullptr);
        box->rotateY(30, 1);
        // One colour for each of the six sides. The loop below numbers the sides by counting
        // tiles, so the length of this list has to stay six.
        constexpr ZenRGB tiles[] = {{0.86f, 0.73f, 0.52f}, {0.55f, 0.67f, 0.62f}, {0.78f, 0.45f, 0.33f},
                                    {0.42f, 0.53f, 0.60f}, {0.93f, 0.88f, 0.78f}, {0.35f, 0.32f, 0.30f}};
        for (unsigned short side = 0; const ZenRGB& tile : tiles)
            box->color(side++, tile);
        box->lightOn(0);
        put(box, 0.2f, 0, -1.6f);

        // A tube that is bent twice.
        const std::vector<Zen3dPoint> ring = {{0.15f, 0, 0},    {0.1f, 0.1f, 0},  {0, 0.15f, 0},
                                              {-0.1f, 0.1f, 0}, {-0.15f, 0, 0},   {-0.1f, -0.1f, 0},
                                              {0, -0.15f, 0},   {0.1f, -0.1f, 0}, {0.15f, 0, 0}};
        // The ring repeats its first point at the end to close the section. The path goes up 1.5,
        // across 1.2 and down again, so both ends stand on the board.
        auto* const tube = new ZenExtrusion(line(ring), line({{0, 0, 0}, {0, 1.5f, 0}, {1.2f, 1.5f, 0}, {1.2f, 0, 0}}),
                                            ZenExtrusionStrips);
        put(new Zen3dShape(m_director, tube, look("metal02")), 1.8f, 0, -1.6f);

        // Beads on a curve, at equal distances.
        std::vector<Zen3dPoint> string = {{-2, 0.12f, 2.2f}, {-1, 0.12f, 2.7f}, {0, 0.12f, 2.3f},
                                          {1, 0.12f, 2.7f},  {2, 0.12f, 2.3f},  {3, 0.12f, 2.6f}};
        const Zen3dSplinePath path(m_director, 6, string.data(), 1, nullptr);
        constexpr int count = 24;
        // Dividing by count - 1 puts the first bead at 0 and the last at 23 / 23 = 1, the two ends
        // of the curve. Without the float, integer division would give 0 for all but the last. The
        // centres are already in world coordinates, so put() moves nothing, and their height of
        // 0.12 equals the radius.
        for (int i = 0; i < count; ++i)
            put(new Zen3dShape(m_director, new ZenSphere(path.position(float(i) / (count - 1)), 0.12f, 16),
                               look(i % 3 ? "stone07" : "metal00")),
                0, 0, 0);
    }

    ZenDirector* const m_director;
    ZenStage* const m_stage;
    ZenTheater* const m_theater;
    ZenScene* const m_scene;
};

} // namespace

int main()
{
    const Shelf shelf(new ZenDirector("Pottery"));
    shelf.stage()->onExit(new ZenExitCallback);
    ZenPlay();
}
