/*
 * Draws with OpenGL into small windows and reads the pixels back, to check markers, lights,
 * textures and the handling of the context. The helpers turn pixels into text or a brightness, so
 * that expected pictures can stand in tables. They draw in whatever context is current, which is
 * why a test calls drawIn first. Pass plays a scene that holds the context and counts how often it
 * is made to let go. The last test runs without a usable visual, where 3D windows must work as
 * plain ones.
 */
#include "silent.h"

#include "display/state.h"

#include <zen/light.h>
#include <zen/scene.h>
#include <zen/shape3d.h>
#include <zen/shapes.h>
#include <zen/stage.h>
#include <zen/theater.h>
#include <zen/view.h>
#include <zen/watch.h>

#include <support/screen.h>

#include <gmock/gmock.h>

#include <GL/glx.h>

#include <cmath>
#include <string>
#include <vector>

namespace {

class OpenGlTest : public SilentDisplayTest {
protected:
    // Override-redirect keeps window managers out, so the window is not moved or framed while its
    // pixels are read.
    ZenView* open(const Zen2dRect& rect = {100, 50, 64, 64})
    {
        return new ZenView(director.get(), rect, "Scene", ZenOverrideRedirect | Zen3dView, 1);
    }
    // The origin is the lower left corner of the window, and a unit is a pixel.
    void drawIn(const ZenView* view, ZenGlPass* pass = nullptr)
    {
        // A failed assertion leaves only this method, and the calling test goes on.
        ASSERT_TRUE(director->state().gl.makeCurrent(view->drawable(), view->glContext(), pass));
        glMatrixMode(GL_PROJECTION);
        glLoadIdentity();
        glOrtho(0, double(view->width()), 0, double(view->height()), -100, 100);
        glMatrixMode(GL_MODELVIEW);
        glClear(GL_COLOR_BUFFER_BIT);
    }
};

// Stands for a scene that draws, and counts how often its drawing ends.
struct Pass final : ZenGlPass {
    // Called from outside, when something else takes the context or the window goes away.
    void end() override { ++ends; }
    const ZenEnvironment* environment() const override { return own; }

    int ends = 0;
    // Null means that the scene has no environment of its own, and the lights then follow the one
    // that was rendered last.
    const ZenEnvironment* own = nullptr;
};

// Returns what is drawn, row by row from the top.
std::string figureAt(int x, int y, int width, int height)
{
    std::string figure;
    // OpenGL counts rows from the bottom, so the topmost row has to be read first.
    for (int row = y + height - 1; row >= y; --row) {
        // Four bytes for each pixel make every row a multiple of four, so OpenGL adds no padding
        // between rows.
        std::vector<unsigned char> pixels(static_cast<size_t>(4 * width));
        glReadPixels(x, row, width, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
        // Red alone decides, which is enough for white markers on black.
        for (size_t i = 0; i < pixels.size(); i += 4)
            figure += pixels[i] ? '#' : '.';
        figure += '\n';
    }
    return figure;
}

// Returns the picture of a square with this texture, row by row from the top. Each pixel is the first letter of its
// colour, and black is a dot.
std::string squareUnder(const ZenTexture& texture, const ZenCanvas* canvas, int side)
{
    glClear(GL_COLOR_BUFFER_BIT);
    glEnable(GL_TEXTURE_2D);
    // Without a canvas there is no list to call, so the image has to be sent to the current
    // context before the texture that refers to it.
    if (!canvas)
        texture.image()->internal(nullptr);
    // The number of the display list travels as a pointer and is turned back here.
    glCallList(static_cast<GLuint>(reinterpret_cast<unsigned long>(texture.internal(canvas))));
    glBegin(GL_QUADS);
    // The corners serve as texture coordinates as well, so the texture covers the square exactly
    // once unless it generates its own coordinates.
    for (const auto& [u, v] : {std::pair(0, 0), {1, 0}, {1, 1}, {0, 1}}) {
        glTexCoord2i(u, v);
        glVertex2i(side * u, side * v);
    }
    glEnd();
    glDisable(GL_TEXTURE_2D);
    std::string picture;
    for (int row = side - 1; row >= 0; --row) {
        for (int column = 0; column < side; ++column) {
            unsigned char rgba[4];
            glReadPixels(column, row, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, rgba);
            // Red counts 4, green 2 and blue 1, and any value above zero counts as lit. Red and
            // green together give 6, the letter y.
            picture += ".bgcrmyw"[(rgba[0] ? 4 : 0) + (rgba[1] ? 2 : 0) + (rgba[2] ? 1 : 0)];
        }
        picture += '\n';
    }
    return picture;
}

// Returns the red of a surface that faces the viewer under this light alone. The surface is white in the given
// reflection, and black in the others.
int brightnessUnder(ZenLight& light, GLenum reflection = GL_DIFFUSE)
{
    glClear(GL_COLOR_BUFFER_BIT);
    glEnable(GL_LIGHTING);
    // Puts the light into the first slot. The result is the number of slots it took, so 1 means
    // that it was accepted.
    EXPECT_EQ(light.render3d(0, nullptr), 1u);
    const float black[] = {0, 0, 0, 1}, white[] = {1, 1, 1, 1};
    for (const GLenum each : {GL_AMBIENT, GL_DIFFUSE, GL_SPECULAR})
        glMaterialfv(GL_FRONT_AND_BACK, each, each == reflection ? white : black);
    // One large point has a single vertex, so its whole area has the brightness computed at 20, 20
    // and nothing is interpolated.
    glPointSize(9);
    glBegin(GL_POINTS);
    glNormal3f(0, 0, 1);
    glVertex3f(20, 20, 0);
    glEnd();
    glDisable(GL_LIGHTING);
    unsigned char pixel[4];
    glReadPixels(20, 20, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixel);
    return pixel[0];
}

} // namespace

TEST_F(OpenGlTest, MarkersAreTheSameInEveryWindow)
{
    static const struct {
        ZenMarkerType type;
        unsigned int size;
        const char* figure;
    } kMarkers[] = {
        {ZenMarkerRing, 0, "...\n.#.\n...\n"},
        {ZenMarkerAsterisk, 1, ".#.\n###\n.#.\n"},
        {ZenMarkerAsterisk, 2, "#.#.#\n.###.\n#####\n.###.\n#.#.#\n"},
        {ZenMarkerRing, 3, "..###..\n.#...#.\n#.....#\n#.....#\n#.....#\n.#...#.\n..###..\n"},
        {ZenMarkerDisc, 3, "..###..\n.#####.\n#######\n#######\n#######\n.#####.\n..###..\n"},
        {ZenMarkerDiagonalCross, 2, "#...#\n.#.#.\n..#..\n.#.#.\n#...#\n"},
        {ZenMarkerCross, 2, "..#..\n..#..\n#####\n..#..\n..#..\n"},
    };
    // The first window is there so that the markers are drawn in the context of a second one.
    open();
    drawIn(open());
    // Not the default. The marker bitmaps must come out right in spite of it, and the setting must
    // still be there at the end.
    glPixelStorei(GL_UNPACK_LSB_FIRST, 1);
    for (const auto& marker : kMarkers) {
        for (const bool immediate : {false, true}) {
            SCOPED_TRACE(testing::Message() << "type " << marker.type << ", size " << marker.size << immediate);
            glClear(GL_COLOR_BUFFER_BIT);
            glRasterPos2i(30, 30);
            if (immediate)
                director->immediateMarker(marker.type, marker.size);
            else
                glCallList(unsigned(director->marker(marker.type, marker.size)));
            // A marker of size n covers 2n + 1 pixels each way. Size 0 is a single pixel, and is
            // read with a rim around it to show that nothing else was drawn.
            const int middle = int(std::max(marker.size, 1u)), side = 2 * middle + 1;
            // The middle of a marker lies one pixel to the left of the raster position: at column
            // 29 for position 30, but in row 30.
            EXPECT_EQ(figureAt(29 - middle, 30 - middle, side, side), marker.figure);
        }
    }
    int leastFirst = 0;
    glGetIntegerv(GL_UNPACK_LSB_FIRST, &leastFirst);
    EXPECT_EQ(leastFirst, 1);
    // A size far beyond the usual ones must still give a list that exists, not a number past the
    // end.
    EXPECT_EQ(director->marker(ZenMarkerCross, 100), director->marker(ZenMarkerRing, 0) + 39);
    // An unknown type gives list 0, which OpenGL ignores when it is called.
    EXPECT_EQ(director->marker(ZenMarkerType(5), 0), 0u);
}

TEST_F(OpenGlTest, LightsReachWhatTheyShineOn)
{
    Pass pass;
    ZenView* view = open();
    drawIn(view, &pass);
    // No ambient light, and no loss over distance, so each light below is measured alone.
    director->environment({0, 0, 0}, 1, 1, 0, 0, 0, 0)->render3d(nullptr);
    const ZenRGB white(1, 1, 1);
    // The vector of a directional light points towards the light: positive z is on the viewer's
    // side. That of a spot light points the other way, from the light along its beam, so negative
    // z hits the surface.
    ZenDirectionalLight behindTheViewer(white, 1, {0, 0, 1}), behindTheSurface(white, 1, {0, 0, -1});
    ZenPointLight lamp({0.5f, 0, 0}, 1, {20, 20, 3});
    ZenSpotLight on(white, 1, {20, 20, 3}, {0, 0, -1}, 0, 30), off(white, 1, {20, 20, 3}, {0, 0, 1}, 0, 30);
    EXPECT_EQ(brightnessUnder(behindTheViewer), 255);
    EXPECT_EQ(brightnessUnder(behindTheSurface), 0);
    EXPECT_NEAR(brightnessUnder(lamp), 128, 1);
    EXPECT_EQ(brightnessUnder(on), 255);
    EXPECT_EQ(brightnessUnder(off), 0);
    EXPECT_NEAR(brightnessUnder(lamp, GL_SPECULAR), 128, 1);
    // The spot shines on the surface at 45 degrees, which halves its beam.
    ZenSpotLight aside(white, 1, {23, 20, 3}, {0, 0, -1}, 2, 60);
    // The light stands 3 to the right and 3 in front, so the surface gets the cosine of 45
    // degrees, about 0.71. The exponent 2 squares the same cosine for the beam, which gives 0.5.
    // Together that is 255 * 0.35, about 90.
    EXPECT_NEAR(brightnessUnder(aside), 255 * 0.5 * std::sqrt(0.5), 1);
    director->environment({0.5f, 0, 0}, 1, 1, 0, 0, 0, 0)->render3d(nullptr);
    // The light itself is behind the surface. What is seen comes from the ambient red of the
    // environment, 0.5 of 255.
    EXPECT_NEAR(brightnessUnder(behindTheSurface, GL_AMBIENT), 128, 1);

    pass.own = director->environment({0, 0, 0}, 1, 0, 1, 0, 0, 0);
    // The pass has an environment in which light fades in proportion to the distance, so 255 / 3 =
    // 85. It must win over the one rendered before.
    EXPECT_NEAR(brightnessUnder(on), 85, 1) << "three units away in the scene's own environment";

    // Slots count from 0, so 7 is the last of eight. The next one is refused with a message and
    // takes no slot.
    EXPECT_EQ(on.render3d(7, nullptr), 1u);
    EXPECT_EQ(messages(), "");
    EXPECT_EQ(on.render3d(8, nullptr), 0u);
    EXPECT_EQ(messages(), "ZenLight::render3d : Number of lights can't exceed 8 \n");
}

TEST_F(OpenGlTest, WhoeverTakesTheContextEndsThePassThatHoldsIt)
{
    ZenView* view = open();
    Pass pass;
    drawIn(view, &pass);
    EXPECT_EQ(pass.ends, 0);
    // Opening a 3D window needs the context for itself, so the pass has to end although nobody
    // draws.
    open();
    EXPECT_EQ(pass.ends, 1);
    drawIn(view, &pass);
    {
        // A second director must also end the pass of the first, and its own end must not end the
        // pass twice.
        ZenDirector second("Second");
        new ZenView(&second, {0, 0, 50, 50}, "Other", Zen3dView, 1);
    }
    EXPECT_EQ(pass.ends, 2);
    drawIn(view, &pass);
    delete view;
    // The window goes while its pass is still running. The pass ends once more, and no context
    // stays current.
    EXPECT_EQ(pass.ends, 3);
    EXPECT_FALSE(glXGetCurrentContext());
}

TEST_F(OpenGlTest, ListsOfDeadObjectsGoWhenAContextIsThere)
{
    ZenView* view = open();
    drawIn(view);
    const unsigned int first = glGenLists(2);
    for (const unsigned int list : {first, first + 1}) {
        glNewList(list, GL_COMPILE);
        glEndList();
    }
    // A context is current, so the list goes at once.
    director->state().gl.deleteLists(first, 1);
    EXPECT_FALSE(glIsList(first));
    // Now no context is current, and the next list can only be noted down. It goes when drawIn
    // makes a context current again.
    ZenGlSide::release();
    director->state().gl.deleteLists(first + 1, 1);
    drawIn(view);
    EXPECT_FALSE(glIsList(first + 1));
}

TEST_F(OpenGlTest, AContextWithListsOfItsOwnLeavesTheOthersAlone)
{
    ZenView* view = open();
    drawIn(view);
    const unsigned int list = glGenLists(1);
    glNewList(list, GL_COMPILE);
    glEndList();
    const auto takeAside = [&] { // as when drawing a scene off the screen
        director->state().gl.makeCurrent(view->drawable(), view->glContext(), nullptr, ZenGlSide::Objects::Own);
    };
    takeAside();
    // A list number means something only in the context that made it. With one current that has
    // its own objects, the deletion must wait, even if that context is taken again, until drawIn
    // brings back the shared one.
    director->state().gl.deleteLists(list, 1);
    takeAside();
    EXPECT_TRUE(glIsList(list));
    drawIn(view);
    EXPECT_FALSE(glIsList(list));
}

TEST_F(OpenGlTest, SurfacesShowTheImagesOfTheirTextures)
{
    // As colours these bytes are red, green, blue and white, beginning at the lower left. As grey
    // values each byte is a pixel, so the first four give one white and three black ones.
    constexpr unsigned char redToWhite[] = {255, 0, 0, 0, 255, 0, 0, 0, 255, 255, 255, 255};
    static const struct {
        const char* what;
        ZenImageType type;
        unsigned long width, height, mipmap;
        int side; // the sides of the square, in pixels
        const char* picture;
    } kCases[] = {
        {"as large as the square", ZenColorImage, 2, 2, 0, 2, "bw\nrg\n"},
        {"one pixel wide", ZenColorImage, 1, 4, 0, 4, "wwww\nbbbb\ngggg\nrrrr\n"},
        {"brought to a power of two", ZenColorImage, 1, 3, 0, 4, "bbbb\ncccc\nyyyy\nrrrr\n"},
        {"with smaller levels", ZenColorImage, 4, 1, 1, 4, "rgbw\nrgbw\nrgbw\nrgbw\n"},
        {"grey", ZenLuminance, 4, 1, 0, 4, "w...\nw...\nw...\nw...\n"},
    };
    ZenView* view = open();
    ZenView* other = open();
    drawIn(view);
    for (const auto& c : kCases) {
        SCOPED_TRACE(c.what);
        ZenImage* image = director->image(c.type, c.width, c.height, redToWhite, nullptr, c.mipmap);
        ZenTexture* texture = director->textureImage(director->defaultTexture(), image);
        EXPECT_EQ(squareUnder(*texture, view, c.side), c.picture);
        EXPECT_EQ(squareUnder(*texture, nullptr, c.side), c.picture) << "sent without a list";
        // Windows of one director share their lists, so the texture is not sent again for the
        // other window.
        EXPECT_EQ(texture->internal(other), texture->internal(view));
        const auto list = static_cast<GLuint>(reinterpret_cast<unsigned long>(image->internal(other)));
        EXPECT_TRUE(glIsList(list));
        // Taking hold of the texture and letting go again drops the last hold on it. The image
        // goes with it, and so must the list.
        texture->use();
        texture->release();
        EXPECT_FALSE(glIsList(list));
    }
}

TEST_F(OpenGlTest, ATextureSaysHowItsImageLies)
{
    constexpr unsigned char redToWhite[] = {255, 0, 0, 0, 255, 0, 0, 0, 255, 255, 255, 255};
    const Zen3dVector right(0.5f, 0, 0), up(0, 0.5f, 0); // the texture repeats every two units
    ZenView* view = open();
    drawIn(view);
    ZenTexture* const plain = director->textureImage(director->defaultTexture(),
                                                     director->image(ZenColorImage, 2, 2, redToWhite, nullptr, 0));
    // The first vector gives the direction of u and the second that of v. Exchanging them mirrors
    // the picture along its diagonal.
    const auto along = [&](ZenTextureGeneration generation, const Zen3dVector& u, const Zen3dVector& v) {
        return director->textureDirectionUV(director->textureGeneration(plain, generation), u, v);
    };
    // At half a texture for each pixel, a square of side 2 shows the picture once and one of side
    // 4 shows it twice each way. Blending between white and black turns the colours into their
    // opposites: red becomes cyan and white becomes black.
    const struct {
        const char* what;
        ZenTexture* texture;
        int side; // the sides of the square, in pixels
        const char* picture;
    } cases[] = {
        {"along the square", along(ZenTextureObjectLinear, right, up), 2, "bw\nrg\n"},
        {"across it", along(ZenTextureObjectLinear, up, right), 2, "gw\nrb\n"},
        {"as the viewer sees it", along(ZenTextureEyeLinear, up, right), 2, "gw\nrb\n"},
        {"again and again", along(ZenTextureObjectLinear, right, up), 4, "bwbw\nrgrg\nbwbw\nrgrg\n"},
        {"once", director->textureRepeatUV(along(ZenTextureObjectLinear, right, up), 0, 0), 4,
         "bwww\nbwww\nbwww\nrggg\n"},
        {"between white and black",
         director->textureBlendColor(director->textureModel(plain, ZenTextureBlend), {0, 0, 0}), 2, "y.\ncm\n"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(squareUnder(*c.texture, view, c.side), c.picture) << c.what;
        // The plain texture follows each of the others, as generated coordinates, clamping or
        // blending that stayed switched on would spoil it.
        EXPECT_EQ(squareUnder(*plain, view, 2), "bw\nrg\n") << "after the one that lies " << c.what;
    }
}

TEST_F(OpenGlTest, ATextureIsReadyBeforeAnybodyDraws)
{
    ZenView* view = open();
    ZenTexture* texture = director->defaultTexture();
    EXPECT_EQ(texture->internal(director->rootCanvas()), nullptr);
    // The list is made though no context was current, and making it must not leave one current
    // either.
    EXPECT_NE(texture->internal(view), nullptr);
    EXPECT_FALSE(glXGetCurrentContext());
    // The texture was prepared for this window but has to outlive it and work in the next one.
    delete view;
    view = open();
    drawIn(view);
    // A row has 16 letters and a line break, so this cuts out the fourth row from the top.
    EXPECT_EQ(squareUnder(*texture, view, 16).substr(3 * 17, 17), "www.ww..ww..wwww\n");
}

TEST_F(OpenGlTest, A3dWindowDrawsIn2dToo)
{
    ZenView* view = open();
    view->setBackground(director->color("red", 0));
    const test::Screen screen;
    view->rectangle(view->backgroundMakeUp(), {0, 0, 20, 20}, 1, nullptr);
    EXPECT_TRUE(waitUntil([&] { return screen.pixel(view->drawable(), 10, 10) == test::Rgb{255, 0, 0}; }));
}

TEST_F(OpenGlTest, AWindowMayVanishUnderItsContext)
{
    ZenView* parent = new ZenView(director.get(), {100, 50, 200, 200}, "Parent", 0, 1);
    ZenView* child = new ZenView(parent, {10, 10, 64, 64}, Zen3dView, 1);
    Pass pass;
    drawIn(child, &pass);
    // Turns null when the view is deleted, so the test can tell without touching the dead view.
    const ZenWatch<ZenView> watch(child);
    // The server must know the window before another connection can destroy it.
    XSync(director->display(), False);
    XDestroyWindow(test::XServer::connection(), child->drawable());
    XFlush(test::XServer::connection());
    EXPECT_TRUE(waitUntil([&] { return !watch; }));
    // The pass must end exactly once, although its window was gone before the library heard of it.
    EXPECT_EQ(pass.ends, 1);
    EXPECT_EQ(parent->children().length(), 0u);
}

class NoOpenGlTest : public DisplayTest {};

TEST_F(NoOpenGlTest, A3dWindowOpensAsAPlainOne)
{
    testing::internal::CaptureStdout();
    // Starts the director again, on a display where it finds no visual for OpenGL. The complaint
    // about that is captured and compared at the end.
    start(8);
    ZenView* view = new ZenView(director.get(), {100, 50, 64, 64}, "Scene", Zen3dView, 1);
    EXPECT_TRUE(waitUntil([&] { return view->isViewable(); }));
    EXPECT_FALSE(view->glContext());
    EXPECT_EQ(director->marker(ZenMarkerDisc, 2), 0u);

    auto* const stage = new ZenStage(director.get(), {0, 0, 200, 200}, "Stage", ZenOverrideRedirect, 1);
    auto theater = std::make_unique<ZenTheater>(director.get());
    auto* const scene = new ZenScene(director.get(), {0, 0, 200, 200}, 1, nullptr);
    theater->connect(scene, stage, 0);
    theater->append(new Zen3dShape(director.get(), new ZenSphere({0, 0, 0}, 1, 8), nullptr), 0);
    EXPECT_TRUE(waitUntil([&] { return scene->window()->isViewable(); }));
    // The scene contains a shape, so without the missing context there would be something to draw.
    theater->drawAll(nullptr, 1); // draws nothing, and prints no message
    for (const char* const colour : {"red", "blue"}) {
        scene->setBackground(director->color(colour, 0));
        scene->window()->isViewable(); // the server answers when it has drawn all
        const test::Rgb seen = test::Screen().pixel(scene->window()->drawable(), 20, 20);
        EXPECT_EQ(seen, *colour == 'r' ? (test::Rgb{255, 0, 0}) : (test::Rgb{0, 0, 255}));
    }
    // The theater goes before the director that it was made with. The output is read only after
    // both, so a message from their clean-up would fail the test too.
    theater.reset();
    director.reset();
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "ZenDirector::initContext : Can't find a visual.\n");
}
