/*
 * Puts gadgets and a 3D view together as an application would, then saves and reads the whole,
 * prints it, and takes the window away during a drag. The constructor replaces the base fixture's
 * scene with one inside a frame and waits until it can be drawn. Window and world are separate:
 * the stage holds the gadgets, the theater holds the tile, and connecting the view joins the two.
 */
#include "scene3d/world.h"

#include <zen/folder.h>
#include <zen/frame.h>
#include <zen/menu_bar.h>
#include <zen/off_scene.h>
#include <zen/postscript.h>
#include <zen/select_producers.h>

#include <support/folder.h>

namespace {

// A 3D view stands in a framed window, on a page of a folder below a menu bar.
class ApplicationTest : public WorldTest {
protected:
    ApplicationTest()
    {
        constexpr const char* menus[] = {"File", "Help"};
        constexpr const char* pages[] = {"World"};
        // The member scene is stale from here until the new view is assigned below, so nothing in
        // between may use it.
        stage->remove(scene, 1);
        stage->append(new ZenMenuBar(director.get(), Zen2dRect(0, 0, 300, 24), 2, menus, 2, nullptr), 0);
        auto* const folder = new ZenFolder(director.get(), {0, 24, 300, 176}, nullptr);
        folder->setLabels(1, pages);
        stage->append(folder, 0);
        auto* const frame = new ZenFrame(director.get(), {40, 40, 200, 140}, 1, nullptr);
        // Names outlive a save while pointers do not; the reading test finds the frame and the
        // view by them.
        frame->setName("frame");
        frame->showTitleBar("Window", 20);
        stage->append(frame, 1);
        scene = new ZenScene(director.get(), {5, 5, 100, 100}, 1, nullptr);
        scene->setName("view");
        scene->setBackground(director->color("black", 0));
        theater->connect(scene, frame->getInteriorStage(), 0);
        addTile("red", 0.5f);
        waitForView(scene);
    }

    void waitForView(ZenScene* view)
    {
        // The window may not exist at first, so it is tested before it is asked whether it can be
        // seen.
        EXPECT_TRUE(waitUntil([=] { return view->window() && view->window()->isViewable(); }));
        dispatch();
        theater->drawAll(nullptr, 1);
    }

    static constexpr test::Rgb red{255, 0, 0};
};

} // namespace

TEST_F(ApplicationTest, IsSavedAndReadByAnother)
{
    const test::Folder files;
    const std::string window = files.path() + "/window.zen", inside = files.path() + "/inside.zen",
                      world = files.path() + "/world.zen";
    static_cast<ZenFrame*>(stage->object("frame"))->file(inside.c_str());
    stage->save(window.c_str());
    theater->save(world.c_str());

    // The theater goes while its director still exists. After start() the stage, the theater and
    // the scene must all be set anew, as the old ones belong to the former director.
    theater.reset();
    start();
    stage = openStage({100, 100, 300, 200});
    theater = std::make_unique<ZenTheater>(director.get());
    ASSERT_TRUE(stage->read(window.c_str(), -1));
    stage->drawAll(nullptr, 1);
    auto* const frame = dynamic_cast<ZenFrame*>(stage->object("frame"));
    ASSERT_TRUE(frame && frame->getInteriorStage());
    scene = dynamic_cast<ZenScene*>(frame->getInteriorStage()->object("view"));
    ASSERT_TRUE(scene);
    // The two files are read separately, so the view has to be joined to the new theater here.
    theater->connect(scene);
    ASSERT_TRUE(theater->read(world.c_str(), -1));
    waitForView(scene);
    // The tile covers the middle of the view but not its corner, so one pixel shows the world and
    // the other the background.
    EXPECT_EQ(colourIn(scene, 50, 50), red);
    EXPECT_EQ(colourIn(scene, 5, 5), black);
}

TEST_F(ApplicationTest, IsPrinted)
{
    const test::Folder files;
    ZenPSCanvas page(director.get(), 300, 200);
    const Zen2dRect all(0, 0, 300, 200);
    page.init((files.path() + "/window.ps").c_str(), &all);
    unsigned int count;
    // The caller owns the array but not the actors in it, so only the array is freed.
    const std::unique_ptr<ZenActor*[]> actors(stage->objects(count));
    for (unsigned int i = 0; i < count; ++i)
        actors[i]->draw2d(&page, nullptr);
    page.finished();
    // PostScript writes strings in parentheses; this one is the frame's title.
    EXPECT_NE(files.read("window.ps").find("(Window)"), std::string::npos);

    ZenOffScene picture(*scene);
    theater->connect(&picture);
    picture.on();
    theater->drawAll(&picture, nullptr, 1);
    EXPECT_TRUE(picture.savePPM((files.path() + "/world.ppm").c_str(), 1, 1));
    // P6 is the mark of a binary PPM file.
    EXPECT_EQ(files.read("world.ppm").substr(0, 2), "P6");
}

TEST_F(ApplicationTest, IsClosedInTheMiddleOfADrag)
{
    theater->setProducer(new ZenSelectProducer(scene));
    press(50, 50);
    move(60, 60);
    stage->remove(stage->object("frame"), 1);
    // The view has gone with its frame, so the pointer moves over the stage instead. The test has
    // no expectation of its own: the late events must simply be survived.
    pointer.move(stage->drawable(), 100, 100);
    dispatch();
    pointer.release();
    dispatch();
}
