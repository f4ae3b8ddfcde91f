#include "world.h"

#include <zen/makeup.h>
#include <zen/off_scene.h>
#include <zen/texture.h>

#include <algorithm>

namespace {

using RenderingTest = WorldTest;

// A square of 2 x 2 that draws whatever it is told.
class Sketch : public ZenActorClass<Sketch, Zen3dActor> {
public:
    Sketch(ZenDirector* director, std::function<void(const ZenScene*)> draw) :
        ZenActorClass(director, nullptr), m_draw(std::move(draw))
    {
        immediate(1);
    }
    Sketch(const Sketch& other) = default;
    explicit Sketch(ZenIStream& in) : ZenActorClass(in) {}
    ~Sketch() override { leaveContainer(); }

    Zen3dVolume bbox3d(unsigned long world) const override
    {
        return inWorld(Zen3dVolume({-1, -1, -1}, {2, 2, 2}), world);
    }
    void draw3d(const ZenScene* scene) const override { m_draw(scene); }

private:
    std::function<void(const ZenScene*)> m_draw;
};

// An application's own, which counts how often it is set.
class OwnMakeUp : public ZenMakeUp {
public:
    OwnMakeUp(ZenDirector* director, int& renders) :
        ZenMakeUp(director, nullptr, director->color("green", 0), nullptr, 9, nullptr), m_renders(renders)
    {
    }
    ~OwnMakeUp() override { m_renders = -1; }
    void render(const ZenScene* scene, unsigned long unlit) const override
    {
        ++m_renders;
        ZenMakeUp::render(scene, unlit);
    }

private:
    int& m_renders;
};

} // namespace

TEST_F(RenderingTest, AMakeUpThatNobodyHoldsServesAsLongAsItsOwnerLikes)
{
    int renders = 0;
    auto* const own = new OwnMakeUp(director.get(), renders);
    theater->append(new Sketch(director.get(),
                               [&](const ZenScene* view) {
                                   view->line(own, {-1, 0.5f, 0}, {1, 0.5f, 0});
                                   view->line(view->makeUp(), {-1, 0.2f, 0}, {1, 0.2f, 0});
                                   ASSERT_GT(renders, 0);
                                   view->line(own, {-1, 0, 0}, {1, 0, 0});
                               }),
                    0);
    EXPECT_EQ(colourIn(scene, 100, 100), green);
    EXPECT_EQ(colourIn(scene, 100, 50), green);
    EXPECT_EQ(renders, 2);
    theater->empty(1);
    addTile("red");
    EXPECT_EQ(renders, 2) << "it went with the actor";
    delete own;
}

TEST_F(RenderingTest, NearActorsHideOthersAgainAfterBoxes)
{
    addTile("red", 0.5f)->translate(0, 0, 0.5f, 1);
    addTile("blue", 0.5f);
    ZenScene* const second = openScene({0, 0, 50, 50});
    scene->setInteractiveMode(ZenDrawBoxes);
    theater->drawAll(scene, nullptr, 1);
    EXPECT_EQ(colourIn(scene, 120, 110), black);
    scene->setInteractiveMode(ZenInteractiveMode(ZenDrawDepth | ZenDrawNormally));
    theater->drawAll(scene, nullptr, 1);
    EXPECT_EQ(colourIn(scene, 120, 110), red);
    EXPECT_EQ(colourIn(second, 25, 25), red);
}

TEST_F(RenderingTest, WhatAnActorIsMadeOfShowsTheSidesThatFaceTheViewer)
{
    Tile part(director.get(), "red");
    part.rotateY(180, 0);
    const ZenMakeUp* const shade = director->makeUpForeground(director->defaultMakeUp(), director->color("blue", 0));
    const struct {
        const char* what;
        std::function<void(const ZenScene*)> draw;
        test::Rgb colour;
    } cases[] = {
        {"a part", [&](const ZenScene* view) { part.render3d(view); }, red},
        {"its shadow",
         [&](const ZenScene* view) {
             view->shadow(shade, &part, {{0, 0, 1}, 0}, {0, 0, 1});
         },
         blue},
    };
    for (const auto& c : cases) {
        auto* const whole = new Sketch(director.get(), c.draw);
        whole->lightOn(0);
        whole->rotateY(180, 0);
        theater->append(whole, 0);
        EXPECT_EQ(colourIn(scene, 100, 100), c.colour) << c.what;
        delete whole;
    }
}

TEST_F(RenderingTest, TheShadowOfWhatAnActorIsMadeOfHasOneColour)
{
    Tile part(director.get(), "red");
    Sketch whole(director.get(), [&](const ZenScene* view) { part.render3d(view); });
    const ZenMakeUp* const shade = director->makeUpForeground(director->defaultMakeUp(), director->color("blue", 0));
    auto* const thrower = new Sketch(director.get(), [&](const ZenScene* view) {
        view->shadow(shade, &whole, {{0, 0, 1}, 0}, {0, 0, 1});
    });
    thrower->lightOn(0);
    theater->append(thrower, 0);
    EXPECT_EQ(colourIn(scene, 100, 100), blue);
    delete thrower;
    theater->append(new Sketch(director.get(), [&](const ZenScene* view) { part.render3d(view); }), 0);
    EXPECT_EQ(colourIn(scene, 100, 100), red);
    theater->empty(1);
}

TEST_F(RenderingTest, AnActorIsNotRecordedAsABox)
{
    Tile part(director.get(), "red");
    auto* const whole = new Sketch(director.get(), [&](const ZenScene* view) { part.render3d(view); });
    whole->immediate(0);
    whole->setInvariant(1);
    scene->setInteractiveMode(ZenDrawBoxes);
    theater->append(whole, 0);
    scene->setInteractiveMode(ZenInteractiveMode(ZenDrawDepth | ZenDrawNormally));
    theater->drawAll(nullptr, 1);
    EXPECT_EQ(colourIn(scene, 120, 110), red);
    theater->empty(1);
}

TEST_F(RenderingTest, HandlesAreDrawnInTheirOwnColourWhenTheirActorChanges)
{
    scene->setForeground(director->color("green", 0));
    addTile("red")->lightOn(1);
    auto* const line = new Sketch(director.get(), [&](const ZenScene* view) {
        view->line(view->makeUp(), {-1, -1, 0}, {1, 1, 0});
    });
    line->immediate(0);
    line->scale(0.5f, 0.5f, 0.5f, 0);
    theater->append(line, 0);
    line->setSelected(1);
    line->takeAPicture();
    EXPECT_EQ(colourIn(scene, 151, 50), green);
}

TEST_F(RenderingTest, AroundASmallerPortholeThereIsBackground)
{
    addTile("red", 2);
    ASSERT_EQ(colourIn(scene, 190, 190), red);
    ASSERT_TRUE(scene->porthole({0, 0, 100, 100}));
    theater->drawAll(nullptr, 1);
    EXPECT_EQ(colourIn(scene, 50, 50), red);
    EXPECT_EQ(colourIn(scene, 190, 190), black);
    scene->setBackground(director->color("blue", 0));
    const Zen2dRegion part(Zen2dRect(90, 90, 20, 20));
    theater->drawAll(&part, 1);
    EXPECT_EQ(colourIn(scene, 95, 95), red);
    EXPECT_EQ(colourIn(scene, 105, 105), blue);
}

TEST_F(RenderingTest, ThePictureKeepsToTheCameraWhenTheRatioChanges)
{
    ZenScene* const wide = openScene({0, 0, 300, 200});
    addTile("red", 0.5f);
    wide->currentCamera()->keepRatio(0);
    EXPECT_EQ(colourIn(wide, 150, 40), black);
    wide->currentCamera()->defaultCamera();
    EXPECT_EQ(colourIn(wide, 150, 40), red); // a square again, as large as the longer side asks
}

TEST_F(RenderingTest, OnlyWhatCanBeSeenIsDrawn)
{
    Tile* const tile = addTile("red");
    tile->immediate(1);
    tile->translate(5, 0, 0, 1);
    tile->draws = 0;
    theater->drawAll(nullptr, 1);
    EXPECT_EQ(tile->draws, 0);
    scene->currentCamera()->translate(-5, 0, 0);
    EXPECT_EQ(tile->draws, 1);
    EXPECT_EQ(colourIn(scene, 100, 100), red);
}

TEST_F(RenderingTest, AnActorWithoutAnImageDoesNotShowAnother)
{
    const auto textured = [&](unsigned long side) {
        const unsigned char pixels[] = {0, 0, 255};
        ZenTexture* const texture =
            director->textureImage(director->textureGeneration(director->defaultTexture(), ZenTextureObjectLinear),
                                   director->image(ZenColorImage, side, side, pixels, nullptr, 0));
        Tile* const tile = new Tile(director.get(), "red");
        tile->setMakeUp(director->makeUpTexture(
            director->makeUpForeground(director->defaultMakeUp(), director->color("white", 0)), texture));
        tile->scale(0.4f, 0.4f, 1, 0);
        theater->append(tile, 0);
        return tile;
    };
    textured(1)->translate(-0.5f, 0, 0, 1);
    textured(0)->translate(0.5f, 0, 0, 1);
    EXPECT_EQ(messages(), "ZenTexture::internal : Internal error (image display list).\n");
    EXPECT_EQ(colourIn(scene, 50, 100), blue);
    EXPECT_EQ(colourIn(scene, 150, 100), white);

    ZenOffScene picture(director.get(), {0, 0, 200, 200}, nullptr);
    theater->connect(&picture);
    picture.on();
    theater->drawAll(&picture, nullptr, 1);
    Zen2dRect middle(50, 100, 101, 1);
    const std::unique_ptr<unsigned char[]> row(picture.pixels(middle, ZenColorImage, nullptr));
    ASSERT_TRUE(row);
    EXPECT_EQ(row[0], 0);
    EXPECT_EQ(row[300], 255);
    theater->disconnect(&picture);
}

TEST_F(RenderingTest, AWireFrameShowsEveryFace)
{
    Tile* const tile = addTile("red", 0.5f);
    tile->setMakeUp(director->makeUpFrontStyle(tile->makeUp(), ZenFaceHidden));
    const auto showsAnything = [&] {
        scene->window()->isViewable();
        const std::vector<test::Rgb> all = test::Screen().picture(scene->window()->drawable()).pixels;
        return std::find(all.begin(), all.end(), red) != all.end();
    };
    EXPECT_FALSE(showsAnything());
    scene->setInteractiveMode(ZenInteractiveMode(ZenDrawDepth | ZenDrawNormally | ZenDrawWireFrame));
    theater->drawAll(nullptr, 1);
    EXPECT_TRUE(showsAnything());
}

TEST_F(RenderingTest, AnActorMayChooseItsTextureWhileItIsDrawn)
{
    Tile left(director.get(), "red"), right(director.get(), "red");
    left.translate(-1, 0, 0, 1);
    right.translate(1, 0, 0, 1);
    auto* const both = new Sketch(director.get(), [&](const ZenScene* view) {
        const unsigned char pixels[] = {0, 0, 255};
        ZenTexture* const texture =
            director->textureImage(director->textureGeneration(director->defaultTexture(), ZenTextureObjectLinear),
                                   director->image(ZenColorImage, 1, 1, pixels, nullptr, 0));
        left.setMakeUp(director->makeUpTexture(
            director->makeUpForeground(director->defaultMakeUp(), director->color("white", 0)), texture));
        left.render3d(view);
        right.render3d(view);
    });
    both->immediate(0);
    both->scale(0.4f, 0.4f, 1, 0);
    theater->append(both, 0);
    for (const float x : {0.f, 0.1f}) {
        both->translate(x, 0, 0, 1);
        EXPECT_EQ(colourIn(scene, 60, 100), blue);
        EXPECT_EQ(colourIn(scene, 140, 100), red);
    }
    EXPECT_EQ(colourIn(scene, 191, 100), black);
    theater->empty(1);
}
