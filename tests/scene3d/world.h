/*
 * Gives tests of 3D scenes a simple actor to look at and a fixture to show it in. The fixture
 * makes a theater, connects a scene to it on the stage and waits for the scene's window; tests
 * then add tiles to the theater and read back pixels or compare points.
 */
#pragma once

#include "stage/gestures.h"

#include <zen/actor3d.h>
#include <zen/scene.h>
#include <zen/series.h>
#include <zen/theater.h>

// A square of 2 x 2 around the origin that faces the viewer. It is unlit: its colour is the one asked for.
class Tile : public ZenActorClass<Tile, Zen3dActor> {
public:
    Tile(ZenDirector* director, const char* colour) :
        ZenActorClass(director, director->makeUpForeground(director->defaultMakeUp(), director->color(colour, 0)))
    {
        build();
        lightOn(0);
    }
    // A copy builds its own square and counts its draws from 0.
    Tile(const Tile& other) : ZenActorClass(other) { build(); }
    explicit Tile(ZenIStream& in) : ZenActorClass(in) { build(); }
    ~Tile() override { leaveContainer(); }

    // A corner and a size, not two corners; it has to match the points in build().
    Zen3dVolume bbox3d(unsigned long world) const override
    {
        return inWorld(Zen3dVolume({-1, -1, 0}, {2, 2, 0}), world);
    }
    void draw3d(const ZenScene* scene) const override
    {
        ++draws;
        scene->series(makeUp(), &m_square, nullptr, nullptr);
    }

    mutable int draws = 0;

private:
    void build()
    {
        // The corners go round the rim; in another order the outline would cross itself.
        auto* const corners = new Zen3dPoint[4]{{-1, -1, 0}, {1, -1, 0}, {1, 1, 0}, {-1, 1, 0}};
        m_square.setNonIndexed(new ZenShare(4, corners, 0, 1), nullptr, nullptr, nullptr, nullptr);
    }

    ZenSeries m_square{Faces, 4, 0};
};

// Being inline, this is one object however many sources include the header.
inline const ZenClassRegistration<Tile> tileRegistration("Tile", "Zen3dActor");

// A black scene of 200 x 200 at (50, 0) in the stage, where the gestures go. One unit of the world is 100 pixels wide.
class WorldTest : public GestureTest {
protected:
    WorldTest() : theater(std::make_unique<ZenTheater>(director.get())), scene(openScene({50, 0, 200, 200})) {}
    ~WorldTest() override { theater.reset(); }

    ZenView* target() const override { return scene->window(); }

    ZenScene* openScene(const Zen2dRect& rect)
    {
        ZenScene* const opened = new ZenScene(director.get(), rect, 1, nullptr);
        opened->setBackground(director->color("black", 0));
        theater->connect(opened, stage, 0);
        // The window may still be null at first. EXPECT is used because ASSERT cannot stand in a
        // function that returns a value.
        EXPECT_TRUE(waitUntil([&] { return opened->window() && opened->window()->isViewable(); }));
        dispatch();
        return opened;
    }

    Tile* addTile(const char* colour, float size = 1, unsigned int layer = 0)
    {
        Tile* const tile = new Tile(director.get(), colour);
        // At size 0.5 the tile spans -0.5 to 0.5, which is 100 pixels.
        tile->scale(size, size, 1, 0);
        theater->append(tile, layer);
        return tile;
    }

    test::Rgb colourIn(ZenScene* view, int x, int y)
    {
        view->window()->isViewable(); // the server answers when it has drawn all
        return test::Screen().pixel(view->window()->drawable(), x, y);
    }

    // One bound for the straight distance: 0.02 off on two axes passes (0.028), on all three it
    // fails (0.035).
    static void expectNear(const Zen3dPoint& point, const Zen3dPoint& wanted, float distance = 0.03f)
    {
        EXPECT_LT((point - wanted).length(), distance) << point.x << ' ' << point.y << ' ' << point.z;
    }

    static constexpr test::Rgb black{0, 0, 0};

    // Must stay declared before scene, whose initialiser calls openScene() and so needs the
    // theater.
    std::unique_ptr<ZenTheater> theater;
    ZenScene* scene;
};
