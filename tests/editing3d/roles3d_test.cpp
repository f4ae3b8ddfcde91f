#include "scene3d/world.h"

#include "display/state.h"

#include <zen/balloon.h>
#include <zen/label3d.h>
#include <zen/link_image3d.h>
#include <zen/link_producers.h>
#include <zen/menu_bar.h>
#include <zen/role.h>

#include <support/place.h>

#include <X11/keysym.h>

#include <sstream>

namespace {

class Roles3dTest : public WorldTest {
protected:
    struct Count : ZenCallback {
        unsigned long activate(ZenActor*) override
        {
            ++calls;
            return 1;
        }
        int calls = 0;
    };

    Tile* addPlayer(const char* role)
    {
        Tile* const tile = addTile("red", 0.3f);
        tile->setRole(role);
        calls = new Count;
        tile->setCallback(calls);
        return tile;
    }

    Count* calls = nullptr;
};

class Links3dTest : public WorldTest {
protected:
    Tile* addTileAt(float x, float y)
    {
        Tile* const tile = addTile("red", 0.1f);
        tile->translate(x, y, 0, 1);
        return tile;
    }
};

} // namespace

TEST_F(Roles3dTest, AButtonIsPressedByMouseAndKeys)
{
    Tile* const button = addPlayer("Button");
    press(100, 100);
    EXPECT_TRUE(button->isInverted());
    move(10, 10);
    EXPECT_FALSE(button->isInverted());
    release();
    EXPECT_EQ(calls->calls, 0);
    click(100, 100);
    EXPECT_EQ(calls->calls, 1);
    theater->setFocus(button);
    type(XK_space);
    EXPECT_EQ(calls->calls, 2);
    EXPECT_FALSE(button->isInverted());
}

TEST_F(Roles3dTest, AButtonOpensAMenu)
{
    Tile* const button = addPlayer("Button");
    const char* const labels[] = {"One"};
    auto* const role = new ZenButtonMenuRole(new ZenPopupMenu(director.get(), 1, labels, 2, nullptr));
    role->inverts = 1;
    button->setRole(role);
    press(100, 100);
    EXPECT_TRUE(role->menu()->isShown());
    EXPECT_TRUE(button->isInverted());
    release();
    EXPECT_FALSE(role->menu()->isShown());
    EXPECT_FALSE(button->isInverted());
    EXPECT_EQ(calls->calls, 1);
}

TEST_F(Roles3dTest, AToggleStaysInverted)
{
    Tile* const toggle = addPlayer("Toggle");
    click(100, 100);
    EXPECT_TRUE(toggle->isInverted());
    drag({{100, 100}, {10, 10}});
    EXPECT_TRUE(toggle->isInverted());
    click(100, 100);
    EXPECT_FALSE(toggle->isInverted());
    EXPECT_EQ(calls->calls, 2);
}

TEST_F(Roles3dTest, AnActorIsMovedAtItsDepth)
{
    Tile* const tile = addPlayer("Move");
    drag({{100, 100}, {120, 90}, {150, 100}});
    expectNear(tile->bbox3d(1).origin, {0.2f, -0.3f, 0});
    tile->setMoveable(0);
    drag({{150, 100}, {100, 100}});
    expectNear(tile->bbox3d(1).origin, {0.2f, -0.3f, 0});
}

TEST_F(Roles3dTest, AnActorThatNoCameraMovesFollowsThePointerToo)
{
    Tile* const tile = addPlayer("Move");
    tile->setInvariant(1);
    scene->currentCamera()->lookAt({5, 0, 0}, {0, 0, 0}, {0, 1, 0});
    const auto middle = [=, this] {
        Zen3dPoint place = tile->bbox3d(1).origin + tile->bbox3d(1).size * 0.5f;
        scene->toScreen(tile).apply(place);
        return place;
    };
    const Zen2dPoint start = middle().to2dPoint();
    drag({start, {start.x + 20, start.y + 10}});
    EXPECT_NEAR(middle().x, start.x + 20, 1.5f);
    EXPECT_NEAR(middle().y, start.y + 10, 1.5f);
}

TEST_F(Roles3dTest, AnOutlineMovesAndLeavesNothingBehindWhateverIsRedrawn)
{
    Tile* const tile = addPlayer("Move");
    Tile* const other = addTile("blue", 0.1f);
    auto* const role = static_cast<ZenMoveRole*>(ZenGetRole("Move"));
    role->direct = 0;
    other->translate(0.6f, 0, 0, 1);
    theater->setFocus(tile); // a press does this, too
    const std::vector<test::Rgb> before = picture();
    press(100, 100);
    move(150, 110);
    other->translate(0, 0.1f, 0, 1); // this redraws a tile below the outline
    other->translate(0, -0.1f, 0, 1);
    move(100, 100);
    EXPECT_EQ(picture(), before);
    move(50, 100);
    release();
    role->direct = 1;
    expectNear(tile->bbox3d(1).origin, {-0.8f, -0.3f, 0});
}

TEST_F(Roles3dTest, AnActorIsResizedAroundItsCentre)
{
    Tile* const tile = addPlayer("Reshape");
    theater->setFocus(tile); // a press does this, too
    const std::vector<test::Rgb> before = picture();
    press(110, 110, 2);
    const std::vector<test::Rgb> outlined = picture();
    EXPECT_NE(outlined, before);
    move(150, 140);
    EXPECT_NE(picture(), outlined); // the tile follows the pointer
    move(110, 110);
    EXPECT_EQ(picture(), outlined);
    move(150, 140);
    release(2);
    expectNear(tile->bbox3d(1).origin, {-0.5f, -0.4f, 0});
    expectNear(tile->bbox3d(1).corner(), {0.5f, 0.4f, 0});
}

TEST_F(Roles3dTest, ABalloonFollowsThePointer)
{
    ZenDirectorState& settings = director->state();
    settings.balloonShowDelay = 20;
    settings.balloonHideDelay = 60'000;
    addTile("red", 0.5f)->setBalloonData("A tile", nullptr, ZenCentre, 2);
    const auto isAt = [&](int x) {
        const auto place = settings.balloon && settings.balloon->isViewable()
                               ? test::placeOf(settings.balloon->drawable())
                               : std::nullopt;
        return place && place->x == scene->window()->globalBBox().x + x + 15;
    };
    move(80, 100);
    EXPECT_TRUE(waitUntil([&] { return isAt(80); }));
    move(110, 100);
    move(120, 100);
    EXPECT_TRUE(waitUntil([&] { return isAt(120); }));
    settings.balloonShowDelay = 60'000;
    move(10, 10); // no actor with a balloon is here
    EXPECT_TRUE(waitUntil([&] { return !settings.balloon->isViewable(); }));
}

TEST_F(Links3dTest, TwoActorsAreLinkedWithADragAndTheLinkFollowsThem)
{
    Tile *const from = addTileAt(-0.5f, 0), *const to = addTileAt(0.5f, 0);
    const std::vector<test::Rgb> before = picture();
    auto* const producer = new ZenMakeDoubleLinkProducer(scene);
    theater->setProducer(producer);
    drag({{50, 100}, {100, 50}, {100, 180}}); // ends where no actor is
    EXPECT_EQ(theater->cardinal(), 2u);
    EXPECT_EQ(picture(), before);

    drag({{50, 100}, {100, 50}, {150, 100}});
    ASSERT_EQ(theater->cardinal(), 3u);
    ZenLinkImage* const link = theater->linkFrom(from, 0);
    ASSERT_TRUE(link);
    EXPECT_EQ(link->to(), to);
    EXPECT_STREQ(link->className(), "Zen3dLinkImage");
    link->setForeground(director->color("white", 0));
    EXPECT_NE(colourIn(scene, 100, 100), black);
    EXPECT_TRUE(link->contains3d({90, 100}, scene));

    to->translate(0, 0.5f, 0, 1);
    EXPECT_EQ(colourIn(scene, 90, 100), black);
    EXPECT_TRUE(colourIn(scene, 100, 74) != black || colourIn(scene, 100, 75) != black);
    theater->remove(to, 1);
    EXPECT_EQ(theater->cardinal(), 1u);
}

TEST_F(Links3dTest, ALinkMeetsAnActorThatNoCameraMovesWhereItIsSeen)
{
    Tile *const still = addTileAt(-0.5f, 0), *const other = addTileAt(0.5f, 0);
    still->setInvariant(1);
    auto* const link = new Zen3dLinkImage(director.get(), other, still, 1, 1, nullptr);
    theater->append(link, 0);
    scene->currentCamera()->lookAt({5, 0, 0}, {0, 0, 0}, {0, 1, 0});
    unsigned int count = 0;
    const Zen3dPoint* const points = link->getLink3dPoints(count, scene);
    ASSERT_EQ(count, 2u);
    Zen3dPoint end = points[1], wanted = still->bbox3d(1).origin + still->bbox3d(1).size * 0.5f;
    scene->worldToScreen().apply(end);
    scene->invariantToScreen().apply(wanted);
    EXPECT_NEAR(end.x, wanted.x, 0.1f);
    EXPECT_NEAR(end.y, wanted.y, 0.1f);
}

TEST_F(Links3dTest, ALinkOfATextStartsWhereThatIsAnchored)
{
    auto* const text = new Zen3dLabel(director.get(), {-0.5f, 0.25f, 0}, "Here", nullptr);
    theater->append(text, 0);
    Tile* const tile = addTileAt(0.5f, 0);
    auto* const link = new Zen3dLinkImage(director.get(), text, tile, 0, 1, nullptr);
    theater->append(link, 0);

    std::stringstream file;
    theater->save(file);
    theater->empty(1);
    ASSERT_TRUE(theater->read(file, -1));
    ASSERT_EQ(theater->cardinal(), 3u);
    unsigned int count = 0;
    const std::unique_ptr<ZenActor*[]> actors(theater->objects(count));
    const auto* const read = dynamic_cast<const Zen3dLinkImage*>(actors[2]);
    ASSERT_TRUE(read);
    const Zen3dPoint* const points = read->getLink3dPoints(count, scene);
    ASSERT_EQ(count, 2u);
    expectNear(points[0], {-0.5f, 0.25f, 0});
    expectNear(points[1], {0.5f, 0, 0});
}
