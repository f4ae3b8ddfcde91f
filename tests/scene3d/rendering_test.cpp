/*
 * Draws actors in a window, and in scenes without one, and checks the pixels that come out. The
 * window is 200 x 200 pixels for coordinates from -1 to 1, so x = -0.5 is pixel 50. A Sketch takes
 * its drawing from the test as a function, so that one actor can draw others as its parts, call
 * OpenGL itself, and be drawn at once or recorded. Many tests compare a whole picture with one
 * made under plainer conditions, so anything an actor leaves behind in the OpenGL state shows as a
 * difference. Sketches that live in a test's own scope are removed from the theater before what
 * they refer to ends.
 */
#include "world.h"

#include <zen/face_set.h>
#include <zen/light.h>
#include <zen/link_image3d.h>
#include <zen/makeup.h>
#include <zen/off_scene.h>
#include <zen/texture.h>

#include <algorithm>

#include <GL/gl.h>

namespace {

class RenderingTest : public WorldTest {
protected:
    // Draws all views and one off the screen, and returns the red, green and blue of the latter's middle row.
    std::unique_ptr<unsigned char[]> rowOffTheScreen()
    {
        ZenOffScene unseen(director.get(), {0, 0, 200, 200}, nullptr);
        theater->connect(&unseen);
        unseen.on();
        theater->drawAll(nullptr, 1);
        Zen2dRect row(0, 100, 200, 1);
        std::unique_ptr<unsigned char[]> pixels(unseen.pixels(row, ZenColorImage, nullptr));
        // The scene is a local variable, so the theater has to let go of it before it is
        // destroyed.
        theater->disconnect(&unseen);
        return pixels;
    }

    ZenMakeUp* surface(const ZenRGB& colour) // a surface that is black without light
    {
        return director->makeUpForeground(director->defaultMakeUp(), director->material({}, colour, {}, {}, 0, 1));
    }

    // Makes a texture of these texels, side by side.
    ZenMakeUp* textured(ZenMakeUp* makeUp, ZenTextureGeneration generation, std::vector<unsigned char> texels)
    {
        ZenTexture* const plain = director->textureGeneration(director->defaultTexture(), generation);
        // Three bytes make a texel, so six bytes give an image of 2 x 1.
        ZenImage* const image = director->image(ZenColorImage, texels.size() / 3, 1, texels.data(), nullptr, 0);
        return director->makeUpTexture(makeUp, director->textureQuality(director->textureImage(plain, image), 0));
    }
};

// A square of 2 x 2, drawn by a function that the test gives.
class Sketch : public ZenActorClass<Sketch, Zen3dActor> {
public:
    Sketch(ZenDirector* director, std::function<void(const ZenScene*)> draw) :
        ZenActorClass(director, nullptr), m_draw(std::move(draw))
    {
        // The function is called at each drawing. A test that wants the result recorded and
        // replayed has to call immediate(0) itself.
        immediate(1);
    }
    Sketch(const Sketch& other) = default;
    explicit Sketch(ZenIStream& in) : ZenActorClass(in) {}
    // Lets a test delete a sketch while it is still in the theater, as some tests below do.
    ~Sketch() override { leaveContainer(); }

    Zen3dVolume bbox3d(unsigned long world) const override
    {
        // A cube and not a flat square, so that drawings a little before or behind z = 0 lie
        // within the box too.
        return inWorld(Zen3dVolume({-1, -1, -1}, {2, 2, 2}), world);
    }
    void draw3d(const ZenScene* scene) const override { m_draw(scene); }
    void draggerDraw3d(const ZenScene* scene) const override
    {
        handles ? handles(scene) : ZenActorClass::draggerDraw3d(scene);
    }

    std::function<void(const ZenScene*)> handles;

private:
    std::function<void(const ZenScene*)> m_draw;
};

void drawSquare(const ZenScene* view, const ZenMakeUp* makeUp, float x)
{
    // With x = -0.8 the square reaches to -0.4, which is pixels 20 to 60 when the actor is not
    // scaled.
    view->rectangle(makeUp, {x, -0.2f, 0}, {x + 0.4f, -0.2f, 0}, {x + 0.4f, 0.2f, 0}, {x, 0.2f, 0}, 1);
}

// Fixes the light, so that the function has the same parameters as glLightModelfv and both fit in
// one table of calls.
void ofLight(GLenum setting, const float* values)
{
    glLightfv(GL_LIGHT0, setting, values);
}

// An application's own makeup, which counts how often it is set.
class OwnMakeUp : public ZenMakeUp {
public:
    OwnMakeUp(ZenDirector* director, int& renders) :
        ZenMakeUp(director, nullptr, director->color("green", 0), nullptr, 9, nullptr), m_renders(renders)
    {
    }
    // Tells the test that the makeup has been destroyed, since a count cannot become -1. The
    // counter has to live longer than the makeup.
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

TEST_F(RenderingTest, AnApplicationMayKeepAndDeleteItsOwnMakeUp)
{
    int renders = 0;
    auto* const own = new OwnMakeUp(director.get(), renders);
    theater->append(new Sketch(director.get(),
                               [&](const ZenScene* view) {
                                   view->line(own, {-1, 0.5f, 0}, {1, 0.5f, 0});
                                   view->line(view->makeUp(), {-1, 0.2f, 0}, {1, 0.2f, 0});
                                   // The makeup has to be set while the function runs, not at some
                                   // later moment.
                                   ASSERT_GT(renders, 0);
                                   view->line(own, {-1, 0, 0}, {1, 0, 0});
                               }),
                    0);
    EXPECT_EQ(colourIn(scene, 100, 100), green);
    EXPECT_EQ(colourIn(scene, 100, 50), green);
    // Once for the first line and once for the third, because the line between them has another
    // makeup. Reading pixels does not draw again.
    EXPECT_EQ(renders, 2);
    theater->empty(1);
    addTile("red");
    // Still 2 and not -1: the theater deleted the actor but left the makeup to the application,
    // which deletes it below.
    EXPECT_EQ(renders, 2) << "it went with the actor";
    delete own;
}

TEST_F(RenderingTest, NearActorsHideOthersAgainAfterBoxes)
{
    addTile("red", 0.5f)->translate(0, 0, 0.5f, 1);
    // Added after the red tile but lying behind it, so that without a working depth test blue
    // would cover red.
    addTile("blue", 0.5f);
    ZenScene* const second = openScene({0, 0, 50, 50});
    scene->setInteractiveMode(ZenDrawBoxes);
    theater->drawAll(scene, nullptr, 1);
    // As boxes the tiles are mere outlines, and this pixel lies inside both of them.
    EXPECT_EQ(colourIn(scene, 120, 110), black);
    scene->setInteractiveMode(ZenInteractiveMode(ZenDrawDepth | ZenDrawNormally));
    theater->drawAll(scene, nullptr, 1);
    EXPECT_EQ(colourIn(scene, 120, 110), red);
    EXPECT_EQ(colourIn(second, 25, 25), red);
}

TEST_F(RenderingTest, WhatAnActorIsMadeOfShowsTheSidesThatFaceTheViewer)
{
    Tile part(director.get(), "red");
    // The half turn of the part and that of the actor around it cancel each other, so the front is
    // seen. Whoever looks at one of the turns alone takes it for the back.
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
    // Not added to the theater: it is drawn through the shadow alone, and its own part has to take
    // the colour of the shadow too, not its red.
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
    // The same part drawn in the usual way has to be red again, so nothing of the shadow may be
    // kept with it.
    EXPECT_EQ(colourIn(scene, 100, 100), red);
    // The last sketch refers to part, which ends with this test, so the sketch has to go first.
    theater->empty(1);
}

TEST_F(RenderingTest, AnActorIsNotRecordedAsABox)
{
    Tile part(director.get(), "red");
    auto* const whole = new Sketch(director.get(), [&](const ZenScene* view) { part.render3d(view); });
    whole->immediate(0);
    whole->setInvariant(1);
    // Set before the actor is added, so that its first drawing, which could be recorded, happens
    // in the mode for boxes. The pixel below then shows whether that drawing is used again.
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
    // A lit red actor that is drawn first; the handles must not take over its light or colour.
    addTile("red")->lightOn(1);
    auto* const line = new Sketch(director.get(), [&](const ZenScene* view) {
        view->line(view->makeUp(), {-1, -1, 0}, {1, 1, 0});
    });
    line->immediate(0);
    line->scale(0.5f, 0.5f, 0.5f, 0);
    theater->append(line, 0);
    line->setSelected(1);
    line->takeAPicture();
    // The line ends at (0.5, 0.5), which is pixel (150, 50). One pixel further to the right there
    // is just the handle.
    EXPECT_EQ(colourIn(scene, 151, 50), green);
}

TEST_F(RenderingTest, AroundASmallerPortholeThereIsBackground)
{
    // Large enough to reach beyond the view, so that where red is missing the porthole has cut it
    // off and not the tile's own edge.
    addTile("red", 2);
    ASSERT_EQ(colourIn(scene, 190, 190), red);
    ASSERT_TRUE(scene->porthole({0, 0, 100, 100}));
    theater->drawAll(nullptr, 1);
    EXPECT_EQ(colourIn(scene, 50, 50), red);
    EXPECT_EQ(colourIn(scene, 190, 190), black);
    scene->setBackground(director->color("blue", 0));
    // Covers pixels 90 to 109 both ways, across the corner of the porthole at 100, so one partial
    // drawing has to produce both the picture and the background.
    const Zen2dRegion part(Zen2dRect(90, 90, 20, 20));
    theater->drawAll(&part, 1);
    EXPECT_EQ(colourIn(scene, 95, 95), red);
    EXPECT_EQ(colourIn(scene, 105, 105), blue);

    ASSERT_TRUE(scene->porthole({0, 0, 200, 66})); // 133.99998 pixels from the bottom, which must become 134
    theater->drawAll(nullptr, 1);
    // Rows 40 to 89. Row 65 is the last one in the porthole and row 66 the first one below, so an
    // edge that is rounded the wrong way shows in one of them.
    const Zen2dRegion acrossItsEdge(Zen2dRect(90, 40, 20, 50));
    theater->drawAll(&acrossItsEdge, 1);
    EXPECT_EQ(colourIn(scene, 100, 40), red);
    EXPECT_EQ(colourIn(scene, 100, 65), red);
    EXPECT_EQ(colourIn(scene, 100, 66), blue);
}

TEST_F(RenderingTest, ThePictureKeepsToTheCameraWhenTheRatioChanges)
{
    ZenScene* const wide = openScene({0, 0, 300, 200});
    addTile("red", 0.5f);
    wide->currentCamera()->keepRatio(0);
    // Without the ratio the height of 200 pixels stands for -1 to 1, and the tile covers rows 50
    // to 150. With it, 150 pixels make one unit as they do across, so the tile covers rows 25 to
    // 175 and row 40 turns red.
    EXPECT_EQ(colourIn(wide, 150, 40), black);
    wide->currentCamera()->defaultCamera();
    EXPECT_EQ(colourIn(wide, 150, 40), red); // a square again, as large as the longer side asks
}

TEST_F(RenderingTest, OnlyWhatCanBeSeenIsDrawn)
{
    Tile* const tile = addTile("red");
    // Drawn at once, so that each drawing is counted; a recorded picture could be shown without a
    // call.
    tile->immediate(1);
    tile->translate(5, 0, 0, 1);
    tile->draws = 0;
    theater->drawAll(nullptr, 1);
    EXPECT_EQ(tile->draws, 0);
    // Moves the world 5 to the left, which brings the tile back to the middle. The change of the
    // camera alone has to cause the one drawing that is counted.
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
    // The tile with a real image comes first, so that its texture is the one in use when the tile
    // with the empty image is drawn. That tile has to appear in plain white.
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
    // The row begins at pixel 50 with three bytes each, so byte 0 is the red of the blue tile and
    // byte 300 the red of pixel 150 in the white one.
    EXPECT_EQ(row[0], 0);
    EXPECT_EQ(row[300], 255);
    theater->disconnect(&picture);
}

TEST_F(RenderingTest, AWireFrameShowsEveryFace)
{
    Tile* const tile = addTile("red", 0.5f);
    // The viewer looks at the front of the tile, so nothing of it is seen until the wire frame
    // overrides this style.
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
    // The drawing is recorded while the left part changes its makeup in the middle of it, so the
    // recording has to hold the new texture for the left part and none for the right one.
    both->immediate(0);
    both->scale(0.4f, 0.4f, 1, 0);
    theater->append(both, 0);
    // The step of 0 and the step of 0.1 check the picture both before and after the actor has
    // moved to another place.
    for (const float x : {0.f, 0.1f}) {
        both->translate(x, 0, 0, 1);
        EXPECT_EQ(colourIn(scene, 60, 100), blue);
        EXPECT_EQ(colourIn(scene, 140, 100), red);
    }
    // After the move the right part ends at 0.1 + 0.4 + 0.4 = 0.9, which is pixel 190.
    EXPECT_EQ(colourIn(scene, 191, 100), black);
    theater->empty(1);
}

TEST_F(RenderingTest, NothingIsLeftOverFromWhatWasDrawnBefore)
{
    scene->add(new ZenDirectionalLight({1, 1, 1}, 1, {0, 0, 1}));
    Zen3dPoint corners[] = {{-1, -1, 0}, {1, -1, 0}, {1, 1, 0}, {-1, 1, 0}};
    const auto share = [](auto(&values)[4]) { return new ZenShare(4, values, 1, 0); };
    // Held here because all the shapes below share these points.
    ZenUse<ZenShare> points(share(corners));
    // With all the edges switched off, a polygon drawn as lines shows nothing. If these flags
    // outlast their polygon, "its wires" comes out without lines.
    ZenEdge noEdges[4];
    for (ZenEdge& edge : noEdges)
        edge.flag = 0;
    ZenRGB colours[] = {{0, 0, 1}, {0, 0, 1}, {0, 0, 1}, {0, 0, 1}};
    // At right angles to the light, which comes along z, so a face that wrongly keeps these
    // normals turns dark.
    Zen3dVector aside[] = {{1, 0, 0}, {1, 0, 0}, {1, 0, 0}, {1, 0, 0}};
    // All four corners point at the same place in the texture, so coordinates that are left over
    // give one colour where the picture has two.
    ZenTextureUV ends[4];
    for (ZenTextureUV& end : ends)
        end.u = end.v = 0.9f;
    ZenPolygon plain, withEdges, withColours, withNormals, withTexture;
    ASSERT_TRUE(plain.setNonIndexed(points, nullptr, nullptr, nullptr, nullptr));
    ASSERT_TRUE(withEdges.setNonIndexed(points, nullptr, nullptr, nullptr, share(noEdges)));
    ASSERT_TRUE(withColours.setNonIndexed(points, share(colours), nullptr, nullptr, nullptr));
    ASSERT_TRUE(withNormals.setNonIndexed(points, nullptr, share(aside), nullptr, nullptr));
    ASSERT_TRUE(withTexture.setNonIndexed(points, nullptr, nullptr, share(ends), nullptr));
    ZenSeries series(TriFan, 0, 0);
    ASSERT_TRUE(series.setNonIndexed(points, nullptr, nullptr, nullptr, nullptr));

    // The makeups differ in one thing each, wires in the style and picture in the texture, so a
    // difference in the result can be traced to what was drawn before.
    const ZenUse<ZenMakeUp> white(surface({0.5f, 0.5f, 0.5f})), wires(director->makeUpFrontStyle(white, ZenFaceLines)),
        picture(textured(white, ZenTextureFromGeometry, {255, 0, 0, 0, 255, 0}));
    const ZenRGB yellow(1, 1, 0);
    const ZenUse<ZenColor> shining(director->material({}, {0, 1, 0}, {1, 1, 1}, {}, 0, 1)),
        glowing(director->color("navy", 0));
    const ZenUse<ZenMakeUp> glossy(director->makeUpForeground(white, shining));
    const ZenColor* const materials[] = {shining, glowing};
    using Draw = std::function<void(const ZenScene*)>;
    // Each of these gives something for its corners or faces that the cases below do not give:
    // edge flags, colours, normals, texture coordinates or materials.
    const Draw before[] = {
        [&](const ZenScene* view) { view->polygon(white, &withEdges, nullptr, nullptr, 1); },
        [&](const ZenScene* view) { view->polygon(white, &withColours, nullptr, nullptr, 1); },
        [&](const ZenScene* view) { view->polygon(white, &withNormals, nullptr, nullptr, 1); },
        [&](const ZenScene* view) { view->polygon(picture, &withTexture, nullptr, nullptr, 1); },
        [&](const ZenScene* view) { view->series(glossy, &series, nullptr, materials); },
    };
    const struct {
        const char* what;
        Draw draw;
    } cases[] = {
        {"a polygon", [&](const ZenScene* view) { view->polygon(white, &plain, nullptr, nullptr, 1); }},
        {"a yellow one", [&](const ZenScene* view) { view->polygon(white, &plain, &yellow, nullptr, 1); }},
        {"its wires", [&](const ZenScene* view) { view->polygon(wires, &plain, nullptr, nullptr, 1); }},
        {"a series", [&](const ZenScene* view) { view->series(white, &series, nullptr, nullptr); }},
        {"a textured rectangle",
         [&](const ZenScene* view) { view->rectangle(picture, corners[0], corners[1], corners[2], corners[3], 1); }},
        {"a textured box",
         [&](const ZenScene* view) {
             view->box(picture, Zen3dVolume({-1, -1, 0}, {2, 2, 0}));
         }},
    };
    // Draws one thing in the left half and another in the right, and returns the picture with the
    // left half painted black. Pictures with different things on the left can thus be compared for
    // what they did to the right.
    const auto half = [&](const Draw& left, const Draw& right, bool together) {
        Sketch one(director.get(), left), other(director.get(), right);
        for (Sketch* const part : {&one, &other}) {
            // Scaled to 0.4 and moved by 0.5, a part covers 0.1 to 0.9, so it stays in its own
            // half.
            part->scale(0.4f, 0.4f, 1, 0);
            part->translate(part == &one ? -0.5f : 0.5f, 0, 0, 1);
            // The parts are recorded in each case; what changes is whether the actor around them
            // is recorded as well.
            part->immediate(0);
        }
        Sketch both(director.get(), [&](const ZenScene* view) {
            one.render3d(view);
            other.render3d(view);
        });
        both.immediate(!together); // otherwise both are recorded as one picture
        theater->append(&both, 0);
        std::vector<test::Rgb> all = this->picture();
        theater->remove(&both, 0);
        // The pixels run row by row with 200 in each, so the remainder is the column.
        for (std::size_t i = 0; i < all.size(); ++i)
            if (i % 200 < 100)
                all[i] = black;
        return all;
    };
    for (const auto& c : cases) {
        const std::vector<test::Rgb> alone = half([](const ZenScene*) {}, c.draw, true);
        // 40000 is the number of pixels, 200 x 200. A picture that is black all over would make
        // the comparisons below meaningless.
        EXPECT_NE(std::count(alone.begin(), alone.end(), black), 40000) << c.what;
        for (std::size_t i = 0; i < std::size(before); ++i)
            for (const bool together : {true, false})
                EXPECT_TRUE(half(before[i], c.draw, together) == alone) << c.what << " after " << i << together;
    }
}

TEST_F(RenderingTest, OpenGlCallsOfAnApplicationChangeOnlyWhatItDrawsItself)
{
    scene->add(new ZenDirectionalLight({1, 1, 1}, 1, {0, 0, 1}));
    const ZenUse<ZenMakeUp> look(surface({1, 0, 0}));
    const ZenUse<ZenMakeUp> dark(director->makeUpForeground(
        look, director->material({0.2f, 0.2f, 0.2f}, {}, {}, {}, 0, 1))); // as dark as OpenGL without a makeup
    const Zen3dPoint point(-0.5f, 0.5f, 0);
    // Faces, a line and a point in two makeups, so that a changed line width or point size is seen
    // as well as changed light, depth or colour.
    const auto drawOther = [&](const ZenScene* view) {
        view->rectangle(dark, {-0.9f, -0.9f, 0}, {-0.5f, -0.9f, 0}, {-0.5f, -0.5f, 0}, {-0.9f, -0.5f, 0}, 1);
        view->rectangle(look, {0.2f, 0.2f, 0}, {0.9f, 0.2f, 0}, {0.9f, 0.9f, 0}, {0.2f, 0.9f, 0}, 1);
        view->rectangle(look, {0.5f, 0.1f, -0.5f}, {0.9f, 0.1f, -0.5f}, {0.9f, 0.9f, -0.5f}, {0.5f, 0.9f, -0.5f}, 1);
        view->line(look, {0.2f, -0.5f, 0}, {0.9f, -0.5f, 0});
        view->points(look, 1, &point, nullptr);
    };
    constexpr float blue[] = {0, 0, 1, 1};
    // This plane keeps what has an x of 0.5 or more. Were it still in force for the other actor,
    // much of that one would be cut away.
    constexpr double side[] = {1, 0, 0, -0.5};
    const struct {
        std::function<void()> call;
        bool isForHooks = false;     // whether the call is also tried in a hook; the others may be meant to last there
        bool lastsInPicture = false; // whether parts of one recorded actor still affect each other
    } cases[] = {
        {[] { glLineWidth(9); }, true},
        {[] { glShadeModel(GL_FLAT), glPolygonMode(GL_FRONT_AND_BACK, GL_LINE); }, true},
        {[] { glEnable(GL_CULL_FACE), glCullFace(GL_FRONT); }, true},
        {[] { glLineStipple(1, 0x1111), glEnable(GL_LINE_STIPPLE), glDisable(GL_LIGHTING); }, true},
        {[&] { glMaterialfv(GL_FRONT_AND_BACK, GL_EMISSION, blue); }, true},
        {[&] { glMaterialfv(GL_FRONT_AND_BACK, GL_AMBIENT_AND_DIFFUSE, blue); }, true},
        {[] { glPointSize(20); }},
        {[] { glDepthMask(GL_FALSE), glDepthFunc(GL_ALWAYS); }},
        {[] { glFrontFace(GL_CW); }},
        {[] { glDrawBuffer(GL_NONE), glClearDepth(0); }},
        {[&] { glClipPlane(GL_CLIP_PLANE0, side), glEnable(GL_CLIP_PLANE0); }},
        {[] { glColorMask(GL_FALSE, GL_TRUE, GL_TRUE, GL_TRUE); }},
        {[&] { glEnable(GL_COLOR_MATERIAL), glColor4fv(blue); }},
        {[&] { glLightfv(GL_LIGHT0, GL_DIFFUSE, blue); }},
        {[] { glTranslatef(0.3f, 0, 0), glMatrixMode(GL_TEXTURE); }},
        {[] { glMatrixMode(GL_PROJECTION), glScalef(0.5f, 0.5f, 1); }, false, true},
    };
    // Makes the call of a case before the drawing of a view begins, which is another way for an
    // application to disturb the state.
    struct Hook : ZenTheaterHook {
        void beforeDraw(const ZenScene*, const Zen2dRegion*) override { call(); }
        std::function<void()> call = [] {};
    };
    auto* const hook = new Hook;
    theater->install(hook);
    Sketch other(director.get(), drawOther);
    theater->append(&other, 0);
    for (const unsigned long immediate : {0, 1}) {
        other.immediate(immediate);
        const std::vector<test::Rgb> alone = picture();
        // Row 50, column 150 lies in the red square at (0.5, 0.5). This makes sure that the
        // picture to compare with shows something.
        ASSERT_EQ(alone[50 * 200 + 150], red);
        for (const auto& c : cases) {
            // The cases have no names, so the message gives their number in the table.
            SCOPED_TRACE(testing::Message() << "call " << &c - cases << (immediate ? ", drawn at once" : ""));
            if (c.isForHooks) {
                hook->call = c.call;
                theater->drawAll(nullptr, 1);
                EXPECT_TRUE(picture() == alone) << "after a hook";
                hook->call = [] {};
            }
            // Taken out and added again after the other one, because actors are drawn in the order
            // in which they were added and the call has to come first.
            theater->remove(&other, 0);
            Sketch own(director.get(), [&](const ZenScene*) { c.call(); });
            own.immediate(immediate);
            theater->append(&own, 0);
            theater->append(&other, 0);
            // The first round sees the drawing that adding the actors caused, the second a
            // complete redraw, in which recorded pictures are used again.
            for (int redraw = 0; redraw < 2; ++redraw) {
                EXPECT_TRUE(picture() == alone) << "after an actor " << redraw;
                theater->drawAll(nullptr, 1);
            }
            theater->remove(&own, 0);
            theater->remove(&other, 0);
            // Now both are parts of one actor, so the state has to be put right between two parts
            // and not just between actors.
            Sketch both(director.get(), [&](const ZenScene* view) { own.render3d(view), other.render3d(view); });
            both.immediate(immediate);
            theater->append(&both, 0);
            EXPECT_TRUE(picture() == alone || (c.lastsInPicture && !immediate)) << "in an actor that is made of both";
            theater->remove(&both, 0);
            theater->append(&other, 0);
        }
    }
    theater->remove(&other, 0);
}

// Each case makes a call that fits the state of the moment, such as switching off blending that is
// off already, so the first picture looks right. The scene then changes so that this setting
// matters. The result has to equal that of a run without the call.
TEST_F(RenderingTest, OpenGlCallsThatChangeNothingAtFirstDoNotAffectOthersLater)
{
    scene->add(new ZenPointLight({0.4f, 0.4f, 0.4f}, 1, {0, 0, 3}));
    const ZenUse<ZenMakeUp> look(surface({1, 0.5f, 0.2f}));
    const ZenUse<ZenColor> half(director->material({}, {0, 1, 0}, {}, {}, 0, 0.5f));
    const ZenUse<ZenMakeUp> glass(director->makeUpForeground(director->defaultMakeUp(), half));
    // Two separate areas for drawing in pieces, each of which needs its own clipping rectangle.
    const Zen2dRegion corner({0, 0, 20, 20}), middle({70, 70, 60, 60});
    const auto nothing = [] {};
    using Draw = std::function<void(const ZenScene*)>;
    const struct {
        const char* what;
        // The application's OpenGL call, the later change that makes it matter, and what undoes
        // that change for the next run.
        std::function<void()> call, change, takeBack;
    } cases[] = {
        {"blending", [] { glDisable(GL_BLEND); }, [&] { scene->setTransparencyType(ZenTransparencyInOrder); },
         [&] { scene->setTransparencyType(ZenTransparencyOff); }},
        {"the way of blending", [] { glBlendEquation(GL_FUNC_REVERSE_SUBTRACT); },
         [&] { scene->setTransparencyType(ZenTransparencyInOrder); },
         [&] { scene->setTransparencyType(ZenTransparencyOff); }},
        {"another light", [] { glDisable(GL_LIGHT1); },
         [&] {
             scene->add(new ZenDirectionalLight({0.5f, 0.5f, 0.5f}, 1, {0, 0, 1}));
         },
         [&] {
             // The point light that the test began with has number 0, so number 1 is the light
             // that the change added. Once removed, it belongs to the test and is deleted here.
             ZenLight* const light = scene->getLight(1);
             scene->remove(light);
             delete light;
         }},
        {"no depth", [] { glEnable(GL_DEPTH_TEST); }, [&] { theater->setZBuffer(0); }, [&] { theater->setZBuffer(1); }},
        {"a part", [] { glScissor(0, 0, 100, 100); },
         [&] { theater->drawAll(scene, &corner, 1), theater->drawAll(scene, &middle, 1); }, nothing},
        {"wires", [] { glEdgeFlag(GL_FALSE); },
         [&] {
             scene->setInteractiveMode(ZenDrawWireFrame);
             theater->drawAll(nullptr, 1);
         },
         [&] { scene->setInteractiveMode(ZenInteractiveMode(ZenDrawDepth | ZenDrawNormally)); }},
        {"a weaker light", [] { glLightf(GL_LIGHT0, GL_CONSTANT_ATTENUATION, 3); }, nothing, nothing},
        {"no light", [] { glDisable(GL_LIGHTING); }, nothing, nothing},
    };
    enum Place { InItsPicture, InItsHandles, InAPart };
    for (const auto& c : cases)
        for (const Place place : {InItsPicture, InItsHandles, InAPart}) {
            std::vector<test::Rgb> seen[2];
            // The first run leaves the call out and gives the picture that the second run, with
            // the call, has to match.
            for (const bool calls : {false, true}) {
                const auto call = [&](const ZenScene*) {
                    if (calls)
                        c.call();
                };
                // When the handles are tested, the drawing itself does nothing, so that the call
                // reaches OpenGL through the handles alone.
                Sketch own(director.get(), place == InItsHandles ? Draw([](const ZenScene*) {}) : call);
                own.handles = call;
                own.setSelected(place == InItsHandles);
                Sketch other(director.get(), [&](const ZenScene* view) {
                    view->rectangle(look, {-1, -1, 0}, {1, -1, 0}, {1, 1, 0}, {-1, 1, 0}, 1);
                    // One pane lies behind the face at z = 0 and the next one before it. The first
                    // is drawn after the face and shows only without a depth test; the other shows
                    // whether blending is at work.
                    view->rectangle(glass, {0, 0, -0.1f}, {1, 0, -0.1f}, {1, 1, -0.1f}, {0, 1, -0.1f}, 1);
                    view->rectangle(glass, {-1, 0, 0.1f}, {0, 0, 0.1f}, {0, 1, 0.1f}, {-1, 1, 0.1f}, 1);
                    view->line(look, {-0.9f, -0.5f, 0}, {0.9f, -0.5f, 0});
                });
                Sketch both(director.get(), [&](const ZenScene* view) { own.render3d(view), other.render3d(view); });
                for (Sketch* const sketch : {&own, &other, &both})
                    sketch->immediate(0);
                // As a part, the sketch is drawn by the actor that contains it, so just that one
                // is added. In the other places the two stand side by side, with the calling one
                // first.
                const std::vector<Sketch*> shown = place == InAPart ? std::vector{&both} : std::vector{&own, &other};
                for (Sketch* const sketch : shown)
                    theater->append(sketch, 0);
                // A complete drawing before the change, so that the recordings already exist and
                // the change meets pictures that were made under the old settings.
                theater->drawAll(nullptr, 1);
                c.change();
                seen[calls] = picture();
                for (Sketch* const sketch : shown)
                    theater->remove(sketch, 0);
                // Undone in both runs, so that the second one and the cases after it start from
                // the same scene.
                c.takeBack();
            }
            EXPECT_TRUE(seen[0] == seen[1]) << c.what << ' ' << place;
        }
}

TEST_F(RenderingTest, LightsShineAsTheSceneSaysAfterOpenGlCallsOfAnApplication)
{
    scene->add(new ZenSpotLight({0.9f, 0.9f, 0.9f}, 1, {0, 0, 1.5f}, {0.1f, 0, -1}, 5, 40));
    const ZenUse<ZenEnvironment> around(director->environment({0.1f, 0.1f, 0.1f}, 1, 1, 0.1f, 0.1f, 1, 1));
    scene->environment(around);
    const struct {
        void (*set)(GLenum name, const float* values);
        GLenum name;
        // Entries that are left out are 0, and OpenGL reads as many numbers as the setting has:
        // one for a cutoff, three for a direction, four for a colour.
        float values[4];
    } calls[] = {
        {ofLight, GL_AMBIENT, {0, 0.2f, 0, 1}},
        {ofLight, GL_DIFFUSE, {0, 0.5f, 0, 1}},
        {ofLight, GL_SPECULAR, {0, 0.5f, 0, 1}},
        {ofLight, GL_POSITION, {1, 1, 1, 1}},
        {ofLight, GL_SPOT_DIRECTION, {0.2f, 0, -1}},
        {ofLight, GL_SPOT_EXPONENT, {1}},
        {ofLight, GL_SPOT_CUTOFF, {25}},
        {ofLight, GL_CONSTANT_ATTENUATION, {2}},
        {ofLight, GL_LINEAR_ATTENUATION, {0.5f}},
        {ofLight, GL_QUADRATIC_ATTENUATION, {0.25f}},
        {glLightModelfv, GL_LIGHT_MODEL_AMBIENT, {0.3f, 0.3f, 0.3f, 1}},
        {glLightModelfv, GL_LIGHT_MODEL_LOCAL_VIEWER, {0}},
    };
    const ZenUse<ZenColor> shining(
        director->material({0.3f, 0.3f, 0.3f}, {0.6f, 0.6f, 0.6f}, {0.5f, 0.5f, 0.5f}, {}, 0.1f, 1));
    const ZenUse<ZenMakeUp> look(director->makeUpForeground(director->defaultMakeUp(), shining));
    Sketch other(director.get(), [&](const ZenScene* view) {
        // OpenGL computes light at corners, so the surface is cut into 8 x 8 squares to show the
        // cone of the lamp. Square 10 is in column 2 and row 1, at x = -0.5 and y = -0.75.
        for (int i = 0; i < 64; ++i) {
            const float x = static_cast<float>(i % 8) / 4 - 1, y = static_cast<float>(i / 8) / 4 - 1, size = 0.25f;
            view->rectangle(look, {x, y, 0}, {x + size, y, 0}, {x + size, y + size, 0}, {x, y + size, 0}, 1);
        }
    });
    other.immediate(0);
    theater->append(&other, 0);
    // The picture without any calls; each call below is recorded in an actor that is drawn before
    // the surface, and must leave this picture as it is.
    const std::vector<test::Rgb> alone = picture();
    for (const auto& call : calls) {
        theater->remove(&other, 0);
        Sketch own(director.get(), [&](const ZenScene*) { call.set(call.name, call.values); });
        own.immediate(0);
        theater->append(&own, 0);
        theater->append(&other, 0);
        EXPECT_TRUE(picture() == alone) << &call - calls;
        theater->remove(&own, 0);
    }
    theater->remove(&other, 0);
}

TEST_F(RenderingTest, FacesOfAStripHaveTheirOwnMaterialAndLight)
{
    scene->add(new ZenDirectionalLight({1, 1, 1}, 1, {0, 0, 1}));
    // Two squares in one strip, joined by triangles without an area.
    Zen3dPoint corners[] = {{-1, 1, 0},   {-1, -1, 0},  {-0.2f, 1, 0}, {-0.2f, -1, 0}, {-0.2f, -1, 0},
                            {0.2f, 1, 0}, {0.2f, 1, 0}, {0.2f, -1, 0}, {1, 1, 0},      {1, -1, 0}};
    ZenSeries strip(TriStrip, 0, 0);
    ASSERT_TRUE(strip.setNonIndexed(new ZenShare(10, corners, 1, 0), nullptr, nullptr, nullptr, nullptr));
    const ZenUse<ZenMakeUp> look(director->makeUpSmooth(surface({1, 0, 0}), 0));
    const ZenUse<ZenColor> shining(director->material({}, {0, 1, 0}, {}, {}, 0, 1)), plain(director->color("blue", 0));
    // Ten corners make eight triangles: 0 and 1 are the left square, 2 to 5 have no area, and 6
    // and 7 are the right square. The empty ones count too, so the two materials stand at the end.
    const ZenColor* const materials[] = {nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, shining, plain};
    // The sketch refers to this variable, so the same actor is drawn first without materials and
    // later with them.
    const ZenColor* const* given = nullptr;
    Sketch* const sketch =
        new Sketch(director.get(), [&](const ZenScene* view) { view->series(look, &strip, nullptr, given); });
    sketch->immediate(0);
    theater->append(sketch, 0);
    for (const int x : {5, 75, 125, 195})
        EXPECT_EQ(colourIn(scene, x, 100), red) << x;
    given = materials;
    // The actor cannot know that the variable has changed, so its recording has to be asked for
    // again.
    sketch->takeAPicture();
    for (const int x : {5, 75})
        EXPECT_EQ(colourIn(scene, x, 100), red) << x;
    // Triangle 6 holds the upper left half of the right square and triangle 7 the lower right one.
    // This pixel is (0.25, 0.8), the next one (0.95, -0.8).
    EXPECT_EQ(colourIn(scene, 125, 20), green);
    EXPECT_GT(colourIn(scene, 195, 180).b, 250);
    // The gap between the squares, from pixel 80 to 120, where the triangles without an area must
    // not leave a trace.
    EXPECT_EQ(colourIn(scene, 100, 100), black);
    theater->empty(1);
}

TEST_F(RenderingTest, DrawnAtOnceFacesLookAsTheyDoWhenRecorded)
{
    scene->add(new ZenDirectionalLight({1, 1, 1}, 1, {0, 0, 1}));
    // The last face has no colour of its own, and takes that of the face before it, which is turned away.
    Zen3dPoint corners[] = {{-1, -1, 0}, {1, -1, 0}, {1, 1, 0}, {-1, 1, 0}};
    // The first two faces go round the other way and are culled, so the third is the one that is
    // seen.
    unsigned int index[3][4] = {{3, 2, 1, 0}, {3, 2, 1, 0}, {0, 1, 2, 3}};
    const ZenRGB colours[] = {{0, 0, 1}, {0, 1, 0}};
    const ZenUse<ZenColor> shining[] = {director->material({}, colours[0], {}, {}, 0, 1),
                                        director->material({}, colours[1], {}, {}, 0, 1)};
    // The last face follows a green one, so it has to be green: neither blue, the colour of the
    // first, nor red, that of the makeup. This holds although the green face itself is not
    // visible.
    const ZenColor* const materials[] = {shining[0], shining[1], nullptr};
    const ZenUse<ZenShare> points(new ZenShare(4, corners, 1, 0));
    ZenSeries series(Faces, 4, 0);
    series.setIndexed(points, nullptr, nullptr, nullptr, nullptr);
    ASSERT_TRUE(series.setIndex(new ZenShare(12, index[0], 1, 0)));
    ZenFaceSet faces(0);
    for (int i = 0; i < 3; ++i) {
        auto* const face = new ZenFace;
        face->setIndexed(points, nullptr, nullptr, nullptr, nullptr);
        ASSERT_TRUE(face->setIndex(new ZenShare(4, index[i], 1, 0)));
        face->color(i < 2 ? &colours[i] : nullptr);
        faces.add(face);
    }
    // Without culling, the three faces would lie on top of each other at the same depth, and the
    // pixel would not tell which of them was seen.
    const ZenUse<ZenMakeUp> look(director->makeUpCull(surface({1, 0, 0}), ZenCullBack));
    const std::function<void(const ZenScene*)> kinds[] = {
        [&](const ZenScene* view) { view->series(look, &series, nullptr, materials); },
        [&](const ZenScene* view) { view->polygon(look, &faces, 1); },
    };
    for (const auto& draw : kinds)
        for (const unsigned long immediate : {0, 1}) {
            Sketch sketch(director.get(), draw);
            sketch.immediate(immediate);
            theater->append(&sketch, 0);
            EXPECT_GT(colourIn(scene, 100, 100).g, 200) << &draw - kinds << immediate;
            theater->remove(&sketch, 0);
        }
}

TEST_F(RenderingTest, LinesOnFacesAreSeenWhole)
{
    const ZenUse<ZenMakeUp> face(director->makeUpForeground(director->defaultMakeUp(), director->color("blue", 0)));
    ZenMakeUp* const thin = director->makeUpForeground(director->defaultMakeUp(), director->color("red", 0));
    const ZenUse<ZenMakeUp> line(director->makeUpLineWidth(thin, 3));
    // The face and the lines lie in one plane, where small differences of depth decide what is
    // seen. Slight and steep tilts are both tried, as those differences depend on the angle.
    for (const double angle : {0.0, 0.1, 1.0, 10.0, 60.0}) {
        // The sketch looks at this variable at each drawing, so one actor serves for all three
        // pictures.
        enum { NoFace, FaceFirst, FaceLast } order = NoFace;
        Sketch sketch(director.get(), [&](const ZenScene* view) {
            const auto drawFace = [&] { view->rectangle(face, {-1, -1, 0}, {1, -1, 0}, {1, 1, 0}, {-1, 1, 0}, 1); };
            if (order == FaceFirst)
                drawFace();
            view->line(line, {-0.9f, -0.9f, 0}, {0.9f, 0.5f, 0});
            view->line(line, {-0.2f, -0.9f, 0}, {0.1f, 0.9f, 0});
            if (order == FaceLast)
                drawFace();
        });
        sketch.lightOn(0);
        sketch.rotate({0, 0, 0}, {1, 1, 0}, angle, 1);
        theater->append(&sketch, 0);
        const auto pixels = [&] {
            const std::vector<test::Rgb> seen = picture();
            return std::count(seen.begin(), seen.end(), red);
        };
        // Counted without a face, this is the number of red pixels that has to remain, whether the
        // face is drawn before the lines or after them.
        const auto whole = pixels();
        EXPECT_GT(whole, 0);
        for (const auto each : {FaceFirst, FaceLast}) {
            order = each;
            theater->drawAll(nullptr, 1);
            EXPECT_EQ(pixels(), whole) << angle << ' ' << each;
        }
        theater->remove(&sketch, 0);
    }
}

TEST_F(RenderingTest, AChangedLightIsSeenInTheNextRedraw)
{
    const ZenUse<ZenMakeUp> white(surface({1, 1, 1}));
    theater->append(
        new Sketch(director.get(),
                   [&](const ZenScene* view) {
                       for (float x = -1; x < 1; x += 0.1f) // light is computed at corners, so the surface needs many
                           view->rectangle(white, {x, -1, 0}, {x + 0.1f, -1, 0}, {x + 0.1f, 1, 0}, {x, 1, 0}, 1);
                   }),
        0);
    auto* const spot = new ZenSpotLight({1, 0, 0}, 1, {0, 0, 0.5f}, {0, 0, -1}, 0, 10);
    scene->add(spot);
    // The cone reaches 0.5 * tan 10 = 0.09 from the middle, while the corners of the surface lie
    // at y = -1 and y = 1. No corner is lit, so the middle stays dark too.
    EXPECT_EQ(colourIn(scene, 100, 100).r, 0);
    for (const unsigned long fixed : {1, 0}) {
        spot->fixed(fixed);
        spot->color({0, 1, 0});
        // From a distance of 100 the same cone is about 17.6 wide on each side and takes in the
        // whole surface.
        spot->position({0, 0, 100});
        theater->drawAll(nullptr, 1);
        EXPECT_GT(colourIn(scene, 100, 100).g, 200);
        // The cone shrinks to 100 * tan 0.1 = 0.17, which again reaches none of the corners.
        spot->cutOff(0.1);
        theater->drawAll(nullptr, 1);
        EXPECT_EQ(colourIn(scene, 30, 100), black);
        spot->cutOff(120); // OpenGL does not accept such an angle
        theater->drawAll(nullptr, 1);
        EXPECT_GT(colourIn(scene, 30, 100).g, 200);
    }
    theater->empty(1);
}

TEST_F(RenderingTest, ATextureAsTheViewerSeesItStaysWhereItIs)
{
    ZenMakeUp* const white = director->makeUpForeground(director->defaultMakeUp(), director->color("white", 0));
    const ZenUse<ZenMakeUp> look(textured(white, ZenTextureEyeLinear, {255, 0, 0, 0, 0, 255}));
    // The tiles cover -1.2 to -0.2 and -0.2 to 0.8, so they meet at pixel 80.
    for (const float x : {-0.7f, 0.3f}) {
        Tile* const tile = new Tile(director.get(), "white");
        tile->setMakeUp(look);
        tile->scale(0.5f, 0.5f, 1, 0);
        tile->translate(x, 0, 0, 1);
        theater->append(tile, 0);
    }
    const std::unique_ptr<unsigned char[]> pixels = rowOffTheScreen();
    ASSERT_TRUE(pixels);
    for (const int x : {20, 70, 90, 110, 130, 170}) {
        const test::Rgb seen = colourIn(scene, x, 100);
        // The stripes belong to the view and not to the tiles: 50 pixels of red and 50 of blue,
        // again and again. Pixels 90 and 110 are on the same tile but differ in colour.
        EXPECT_EQ(seen, x % 100 < 50 ? red : blue) << x;
        // The scene without a window has to place the texture in the same way as the one on the
        // screen.
        EXPECT_EQ(seen.b, pixels[3 * x + 2]) << x;
    }
}

TEST_F(RenderingTest, HandlesLookLikeMarkers)
{
    scene->setForeground(director->color("green", 0));
    // In the middle, at places between whole pixels, at the edge, and outside the view, since
    // rounding and clipping could treat a handle differently from a marker.
    const Zen3dPoint places[] = {{0, 0, 0}, {0.333f, 0.5f, 0.2f}, {-0.755f, 0.128f, 0}, {0.999f, 0.2f, 0}, {2, 0, 0}};
    for (unsigned int type = ZenMarkerRing; type <= ZenMarkerCross; ++type)
        for (unsigned short size = 0; size < 8; ++size) {
            const ZenUse<ZenMakeUp> look(
                director->makeUpMarkerScale(director->makeUpMarkerType(scene->makeUp(), ZenMarkerType(type)), size));
            const auto draw = [&](const ZenScene* view) { view->markers(look, 5, places, nullptr); };
            // One sketch draws the markers as its picture, the other draws nothing and has them as
            // handles, so the two pictures must be equal pixel by pixel.
            Sketch marked(director.get(), draw), selected(director.get(), [](const ZenScene*) {});
            selected.handles = draw;
            selected.setSelected(1);
            theater->append(&marked, 0);
            const std::vector<test::Rgb> wanted = picture();
            theater->remove(&marked, 0);
            theater->append(&selected, 0);
            EXPECT_TRUE(picture() == wanted) << type << ' ' << size;
            // Two empty pictures would be equal as well, so at least one marker has to be visible.
            EXPECT_NE(std::count(wanted.begin(), wanted.end(), black), 40000);
            theater->remove(&selected, 0);
        }
}

TEST_F(RenderingTest, AnActorKeepsItsTextureBesideItsParts)
{
    const auto look = [&](std::vector<unsigned char> texel) {
        return textured(director->makeUpForeground(director->defaultMakeUp(), director->color("white", 0)),
                        ZenTextureObjectLinear, std::move(texel));
    };
    const ZenUse<ZenMakeUp> own(look({255, 0, 0})), other(look({0, 0, 255}));
    Sketch part(director.get(), [&](const ZenScene* view) { drawSquare(view, other, -0.2f); });
    Sketch whole(director.get(), [&](const ZenScene* view) {
        drawSquare(view, own, -0.8f);
        part.render3d(view);
        // Drawn after the part, which has set its own texture in the meantime. The first texture
        // has to be set again here, or this square turns blue.
        drawSquare(view, own, 0.4f);
    });
    whole.lightOn(0);
    theater->append(&whole, 0);
    const std::unique_ptr<unsigned char[]> pixels = rowOffTheScreen();
    ASSERT_TRUE(pixels);
    // The middles of the three squares: -0.6, 0 and 0.6 are pixels 40, 100 and 160.
    const std::pair<int, test::Rgb> places[] = {{40, red}, {100, blue}, {160, red}};
    for (const auto& [x, colour] : places) {
        EXPECT_EQ(colourIn(scene, x, 100), colour) << x;
        const unsigned char* const pixel = &pixels[3 * x];
        EXPECT_EQ((test::Rgb{pixel[0], pixel[1], pixel[2]}), colour) << x << " without a window";
    }
    theater->remove(&whole, 0);
}

TEST_F(RenderingTest, PartsWithTheSameImageKeepTheirOwnScale)
{
    const ZenUse<ZenMakeUp> plain(
        textured(director->makeUpForeground(director->defaultMakeUp(), director->color("white", 0)),
                 ZenTextureObjectLinear, {255, 0, 0, 0, 0, 255}));
    // Both makeups come from the same texture and differ in the factor alone, so a check that
    // looks just at the image would take them for equal.
    const auto scaled = [&](float by) {
        return director->makeUpTexture(plain, director->textureScaleFactor(plain->texture(), by, by));
    };
    const ZenUse<ZenMakeUp> wide(scaled(5)), narrow(scaled(20));
    Sketch part(director.get(), [&](const ZenScene* view) { drawSquare(view, narrow, -0.2f); });
    Sketch whole(director.get(), [&](const ZenScene* view) {
        drawSquare(view, wide, -0.8f);
        part.render3d(view);
        drawSquare(view, wide, 0.4f);
    });
    whole.lightOn(0);
    theater->append(&whole, 0);
    for (const unsigned long immediate : {0, 1}) {
        whole.immediate(immediate);
        theater->drawAll(nullptr, 1);
        const std::vector<test::Rgb> seen = picture();
        // Counts the stripes in the middle row of a square 40 pixels wide, as one more than the
        // changes of colour. It begins one pixel inside, so the edge of the square does not count.
        const auto stripes = [&](int from) {
            int count = 1;
            for (int x = from + 1; x < from + 39; ++x)
                count += seen[100ul * 200 + x] != seen[100ul * 200 + x + 1];
            return count;
        };
        // The square is 0.4 wide: times 5 that is 2 repeats of two texels, or 4 stripes. In the
        // narrow one, times 20 gives 8 repeats and 16 stripes, of which more than 12 have to be
        // told apart.
        EXPECT_EQ(stripes(20), 4) << immediate;
        EXPECT_GT(stripes(80), 12) << immediate;
        EXPECT_EQ(stripes(140), 4) << immediate;
    }
    theater->remove(&whole, 0);
}

TEST_F(RenderingTest, TexturedMarkersAreDrawnWithoutAWindow)
{
    const ZenUse<ZenMakeUp> look(textured(scene->makeUp(), ZenTextureFromGeometry, {255, 0, 0}));
    const Zen3dPoint middle;
    theater->append(new Sketch(director.get(),
                               [&](const ZenScene* view) {
                                   view->markers(look, 1, &middle, nullptr);
                                   // A line after the markers, so that the drawing has to go on
                                   // normally once the textured marker is done.
                                   view->line(view->makeUp(), {-1, 0.5f, 0}, {1, 0.5f, 0});
                               }),
                    0);
    ZenOffScene unseen(director.get(), {0, 0, 200, 200}, nullptr);
    theater->connect(&unseen);
    unseen.on();
    theater->drawAll(&unseen, nullptr, 1);
    Zen2dRect row(100, 150, 1, 1);
    // Asks whether pixels come back at all, not which colour they have.
    EXPECT_TRUE(std::unique_ptr<unsigned char[]>(unseen.pixels(row, ZenColorImage, nullptr)));
    theater->disconnect(&unseen);
    theater->empty(1);
}

TEST_F(RenderingTest, WideFramesOfTheFocusAreDrawnAndErasedWhole)
{
    ZenMakeUp* const wide = director->makeUpLineWidth(scene->focusMakeUp(), 9);
    scene->focusMakeUp(wide);
    scene->highlightMakeUp(wide);
    Tile* const tile = addTile("red", 0.1f);
    tile->setRole("Button");
    // Declared first because the function below asks the frame itself whether it is highlighted,
    // and so needs the variable before the object exists.
    Sketch* frame = nullptr;
    frame = new Sketch(director.get(), [&](const ZenScene* view) {
        view->box(frame->isHighlighted() ? view->highlightMakeUp() : view->makeUp(), {{-1, -1, 0}, {2, 2, 0}});
    });
    frame->scale(0.1f, 0.1f, 1, 0);
    frame->translate(0.5f, 0, 0, 1);
    theater->append(frame, 0);
    // Compares the picture after a partial update with the one after a complete redraw. If they
    // differ, the update missed a piece or left an old one.
    const auto isWhole = [&] {
        const std::vector<test::Rgb> seen = picture();
        theater->drawAll(nullptr, 1);
        return seen == picture();
    };
    // The order counts, as each step starts from the last: the focus comes, moves with its tile
    // and goes, and then the highlight does the same.
    const std::function<void()> steps[] = {
        [&] { theater->setFocus(tile); },         [&] { tile->translate(0, 0.1f, 0, 1); },
        [&] { theater->setFocus(nullptr); },      [&] { frame->setHighlighted(1, {}, 1); },
        [&] { frame->translate(0, 0.1f, 0, 1); }, [&] { frame->setHighlighted(0, {}, 1); },
    };
    for (std::size_t i = 0; i < std::size(steps); ++i) {
        steps[i]();
        EXPECT_TRUE(isWhole()) << i;
    }
}

TEST_F(RenderingTest, ABackgroundThatChangesAmongOtherThingsFillsTheView)
{
    Tile* const tile = addTile("red", 0.1f);
    // The changes are gathered until flushDrawing. The tile asks for a small area and the
    // background for the whole view, and the larger one has to win.
    theater->beginDrawing();
    tile->translate(0.1f, 0, 0, 1);
    scene->setBackground(director->color("blue", 0));
    theater->flushDrawing(1);
    // Far from the tile, where a redraw of its surroundings alone would have left the old
    // background.
    EXPECT_EQ(colourIn(scene, 10, 10), blue);
    EXPECT_EQ(colourIn(scene, 110, 100), red);
}

TEST_F(RenderingTest, GlassThatNoCameraMovesLetsOthersShineThrough)
{
    const auto glass = [&](const ZenRGB& colour) {
        Tile* const tile = new Tile(director.get(), "white");
        ZenMakeUp* const look =
            director->makeUpForeground(tile->makeUp(), director->material({}, {}, {}, colour, 0, 0.5f));
        // The camera looks from behind, so the tiles have to show their backs too.
        tile->setMakeUp(director->makeUpCull(look, ZenCullNone));
        tile->lightOn(1);
        return tile;
    };
    scene->setTransparencyType(ZenTransparencyByDepth);
    scene->currentCamera()->lookAt({0, 0, -1}, {0, 0, 0}, {0, 1, 0}); // looks from behind
    theater->append(glass({1, 0, 0}), 0);
    Tile* const still = glass({0, 0, 1});
    still->setInvariant(1);
    still->translate(0, 0, 0.5f, 1);
    theater->append(still, 0);
    // Both colours have to show, which they do when the farther glass is drawn before the nearer
    // one. The limit of 20 asks for a visible share of each, whichever is in front.
    EXPECT_GT(colourIn(scene, 100, 100).r, 20);
    EXPECT_GT(colourIn(scene, 100, 100).b, 20);
}

TEST_F(RenderingTest, TheLinkOfAHiddenActorFollowsIt)
{
    Tile *const hidden = addTile("red", 0.1f), *const other = addTile("green", 0.1f);
    other->translate(0, -0.8f, 0, 1);
    theater->append(new Zen3dLinkImage(director.get(), hidden, other, 0, 0, nullptr), 0);
    // Hidden before it moves, so its own redraw cannot cover the places where the link was and
    // will be. The link has to see to that itself.
    hidden->setVisible(0);
    hidden->translate(0.5f, 0.5f, 0, 1);
    const std::vector<test::Rgb> seen = picture();
    theater->drawAll(nullptr, 1);
    // A link that stayed at the old place, or was drawn just in part, would differ from the
    // complete redraw.
    EXPECT_TRUE(seen == picture());
}
