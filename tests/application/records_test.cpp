/*
 * Checks that actors written out as text come back from it unchanged. New actors go one at a time
 * through save, read and a second save, and the two texts must agree. Stored files are read and
 * saved again, compared line by line, and then read once more for each last field that can be cut
 * out. The cast is emptied between a save and the read after it, so that counts and texts come
 * from what was read alone. Dates differ between saves, so comparisons leave out the first line.
 */
#include "scene3d/world.h"

#include <zen/zen.h>

#include <cstdlib>
#include <fstream>
#include <functional>
#include <sstream>

namespace {

// Returns the text after the first line, which has the date.
std::string withoutDate(const std::string& text)
{
    // Without a line break, find gives npos, and npos + 1 wraps to 0, so the whole text comes
    // back.
    return text.substr(text.find('\n') + 1);
}

class RecordsTest : public WorldTest {
protected:
    // Saves the actors, reads them, and saves them again.
    void expectComeBack(ZenCast* cast, const std::vector<ZenActor*>& actors, const std::function<std::string()>& save,
                        const std::function<void(const std::string&)>& read)
    {
        for (ZenActor* actor : actors) {
            const std::string name = actor->className();
            SCOPED_TRACE(name);
            cast->append(actor, 0);
            // The copy never joins the cast, so the unique_ptr has to delete it.
            const std::unique_ptr<ZenActor> copy(actor->copy());
            EXPECT_EQ(copy->className(), name);
            const std::string text = save();
            // Emptied first, so that the count of 1 below can only be the actor made from the
            // text.
            cast->empty(1);
            read(text);
            EXPECT_EQ(cast->cardinal(), 1u);
            EXPECT_EQ(withoutDate(save()), withoutDate(text));
            cast->empty(1);
        }
    }

    // Users have files like these, so they are never saved anew. When such a file is saved again, it has the same
    // lines. Only blocks such as makeups and cameras may get more at their ends: behind the fields of an actor stand
    // those of the class that an application has derived.
    static void expectLinesOf(const std::string& older, const std::string& newer)
    {
        std::istringstream expected(withoutDate(older)), saved(withoutDate(newer));
        // Works as a stack: an opening line pushes, a closing line pops. The braces of the older
        // text must balance, since back() and pop_back() need an entry.
        std::vector<bool> mayGrow; // for each block around the line
        std::string line, next;
        for (int number = 2; std::getline(expected, line); ++number) {
            const bool isEnd = line.ends_with('}');
            // Normally takes one saved line for each expected one. Only at the closing line of a
            // block that may grow does it skip saved lines until the closing line turns up. If the
            // older block is "a 1", "}" and the newer one "a 1", "b 2", "}", then "b 2" is passed
            // over; in the block of an actor it would fail the test.
            do
                ASSERT_TRUE(std::getline(saved, next)) << "Line " << number << " is missing: " << line;
            while (next != line && isEnd && mayGrow.back());
            ASSERT_EQ(next, line) << "Line " << number;
            if (isEnd)
                mayGrow.pop_back();
            else if (line.ends_with('{'))
                mayGrow.push_back(line.find("Zen") == std::string::npos); // the class of an actor
        }
    }
    static std::string savedFile(const char* name)
    {
        // ZENHOME must be set, since getenv otherwise gives null, which cannot be added to a
        // string. A file that does not open gives an empty text.
        std::ifstream file(std::getenv("ZENHOME") + std::string("/tests/application/saved/") + name);
        return {std::istreambuf_iterator<char>(file), {}};
    }
    // Calls `read` with texts that lack the last line of one record or block each.
    static void readWithoutLastFields(const std::string& text, const std::function<void(const std::string&)>& read)
    {
        for (std::size_t end = text.find("}\n"); end != std::string::npos; end = text.find("}\n", end + 1)) {
            // Both ends are line breaks, so the cut takes the break before the line and leaves the
            // one after it. In "A {\n x 1\n y 2\n}\n" the brace is at 14, lineEnd is 13 and
            // lineStart 8; without "\n y 2" the text is "A {\n x 1\n}\n".
            const std::size_t lineEnd = text.rfind('\n', end), lineStart = text.rfind('\n', lineEnd - 1);
            const std::string line = text.substr(lineStart, lineEnd - lineStart);
            SCOPED_TRACE(line);
            // A bracket or brace here means that the block is empty or ends with a nested one.
            // Cutting that line would unbalance the text instead of leaving out a field.
            if (line.find_first_of("[]{}") == std::string::npos)
                read(std::string(text).erase(lineStart, lineEnd - lineStart));
        }
    }

    static ZenPolygon* square()
    {
        auto* const polygon = new ZenPolygon;
        polygon->setNonIndexed(new ZenShare(4, new Zen3dPoint[4]{{0, 0, 0}, {1, 0, 0}, {1, 1, 0}, {0, 1, 0}}, 0, 1),
                               nullptr, nullptr, nullptr, nullptr);
        return polygon;
    }
};

} // namespace

TEST_F(RecordsTest, ActorsOfWindowsComeBackAsTheyWere)
{
    ZenDirector* const d = director.get();
    // Otherwise the scene would be saved along with the first actor, and the count after reading
    // would not be 1.
    stage->remove(scene, 1);
    // Four different numbers, so that coordinates read in the wrong order change the saved text.
    const Zen2dRect box(10, 20, 120, 80);
    // The comma, the quotes and the empty label check that texts are written so that they can be
    // told apart again when read.
    constexpr const char* labels[] = {"One", "Two, and \"more\"", ""};
    Zen2dPoint points[] = {{10, 10}, {50, 20}, {30, 60}};
    auto* const slider = new ZenSlider(d, box, ZenVertical, 2, nullptr);
    slider->setValues(-10, 30, 7);
    auto* const toggle = new ZenToggle(d, box, "On", nullptr, ZenRight, 2, 4, nullptr);
    toggle->setInverted(1);
    // The text holds both quotes and a single backslash, the characters most likely to be mixed up
    // with the marks around it.
    auto* const field = new ZenTextField(d, box, "A \"text\" \\ with marks", 2, nullptr);
    field->setBalloonData("What it is for", nullptr, ZenRight, 3);
    field->setAttachment(ZenLeft, ZenFixed, 7);
    auto* const bar = new ZenMenuBar(d, box, 3, labels, 2, nullptr);
    bar->setSubMenu(1, new ZenPopupMenu(d, 3, labels, 2, nullptr));
    auto* const folder = new ZenFolder(d, box, nullptr);
    folder->setLabels(3, labels);
    auto* const frame = new ZenFrame(d, box, 1, nullptr);
    frame->showDecoration(7);
    frame->showTitleBar("Title", 20);
    frame->showScrollBars(1, 1, ZenBottom, ZenRight, 16);
    auto* const view = new ZenScene(d, box, 1, nullptr);
    view->add(new ZenDirectionalLight({1, 0.5f, 0}, 1, {1, 2, 3}));
    view->currentCamera()->lookAt({5, 0, 0}, {0, 0, 0}, {0, 1, 0});
    expectComeBack(
        stage,
        {new ZenReliefRectangle(d, box, 3, nullptr),
         new ZenReliefLabel(d, box, "Label", nullptr, ZenCentre, 2, 4, nullptr),
         new ZenCluster(d, box, "Title", nullptr, ZenRight, 2, 4, nullptr), toggle, field, slider,
         new ZenComboBox(d, box, "One", 3, labels, nullptr, ZenRight, 4, 2, nullptr),
         new ZenIconStates(d, box, "Icon", nullptr, nullptr, nullptr, nullptr, ZenBottom, 2, 4, nullptr),
         new ZenScrollBar(d, box, ZenVertical, 2, nullptr), new ZenThumbWheel(d, box, ZenHorizontal, 2, nullptr),
         new ZenStringList(d, box, 3, labels, nullptr, ZenRight, 2, 4, nullptr), bar,
         new ZenPopupMenu(d, 3, labels, 2, nullptr), folder, frame, view,
         new Zen2dPolyline(d, 3, points, 1, 1, nullptr)},
        [this] {
            // A new stream for each save, so that the text holds this one save and nothing from
            // earlier actors.
            std::ostringstream out;
            stage->save(out);
            return out.str();
        },
        [this](const std::string& text) {
            std::istringstream in(text);
            EXPECT_TRUE(stage->read(in, -1));
        });
}

TEST_F(RecordsTest, PicturesThatAreMissingKeepTheirNames)
{
    ZenDirector* const d = director.get();
    stage->remove(scene, 1);
    const Zen2dRect box(10, 20, 120, 80);
    auto* const leaf = new ZenBitmap(d->rootCanvas(), 8, 8, 1);
    leaf->setName("leaf.xpm");
    auto* const edge = new ZenBitmap(d->rootCanvas(), 8, 8, 1);
    edge->setName("edge.xpm");
    // The mask is a named bitmap too, so the leaf brings a second name that has to survive.
    leaf->setMask(edge);
    // A variable, because its address is passed below as an array of one label, just as &leaf is
    // for the bitmaps.
    const char* const label = "A leaf";
    auto* const menu = new ZenPopupMenu(d, 1, &label, 2, nullptr);
    menu->getItem(0)->setBitmap(leaf);
    for (ZenActor* const actor : std::initializer_list<ZenActor*>{
             new ZenReliefLabel(d, box, label, leaf, ZenCentre, 2, 4, nullptr),
             new ZenIconStates(d, box, label, leaf, nullptr, leaf, nullptr, ZenBottom, 2, 4, nullptr),
             new ZenStringList(d, box, 1, &label, &leaf, ZenRight, 2, 4, nullptr),
             new ZenComboBox(d, box, "", 1, &label, &leaf, ZenRight, 4, 2, nullptr), menu}) {
        actor->setBalloonData(nullptr, leaf, ZenRight, 2);
        stage->append(actor, 0);
    }
    const auto save = [this] {
        std::ostringstream out;
        stage->save(out);
        return out.str();
    };
    const std::string text = save();
    stage->empty(1); // this ends the last use of the leaf, too
    // Makes sure that the read below really has to do without the picture. If the director still
    // knew the leaf, the test would show nothing about missing ones.
    ASSERT_EQ(d->bitmap("leaf.xpm"), nullptr);
    std::istringstream in(text);
    EXPECT_TRUE(stage->read(in, -1));
    unsigned int count;
    // The array comes from the call and is deleted here; the actors in it stay with the stage.
    const std::unique_ptr<ZenActor*[]> actors(stage->objects(count));
    // Index 2 is the string list, the third actor appended above, so this depends on the order of
    // that list.
    auto* const list = dynamic_cast<ZenStringList*>(actors[2]);
    // The picture is missing at this point, so whatever getBitmap(0) returns must carry the name
    // through setLabel, or the texts below differ.
    list->setLabel(0, label, list->getBitmap(0)); // an application does this to change the text alone
    EXPECT_EQ(withoutDate(save()), withoutDate(text));
}

TEST_F(RecordsTest, ActorsOfWorldsComeBackAsTheyWere)
{
    ZenDirector* const d = director.get();
    std::vector<Zen3dPoint> points = {{0, 0, 0}, {0.5f, 0.3f, 0}, {0.7f, 0, 0.2f}, {0.1f, 0.9f, 0}, {0, 0, 1}};
    const auto shape = [=](ZenSeries* series) { return new Zen3dShape(d, series, nullptr); };
    auto* const strips = new ZenSphere({0, 0, 0}, 1, 8);
    auto* const painted = shape(new ZenCube({{0, 0, 0}, {1, 1, 1}}));
    // Only the first two of the six colors are given; the other four are initialized from empty
    // braces.
    painted->colors(new ZenShare(6, new ZenRGB[6]{{1, 0, 0}, {0, 1, 0}}, 0, 1));
    auto* const set = new Zen3dShapeSet(d, nullptr);
    set->addSeries(new ZenCube({{0, 0, 0}, {1, 1, 1}}), nullptr);
    auto* const field = new Zen3dTextField(d, {0.1f, 0.2f, 0.3f}, "Text", nullptr);
    field->visibleChar(2);
    auto* const wheel = new ZenColorWheel(d, nullptr);
    wheel->setIntensity(0.25f);
    auto* const face = new ZenFace;
    // The points belong to the vector, so the last argument is 0, where arrays made with new[]
    // pass 1.
    face->setNonIndexed(new ZenShare(5, points.data(), 0, 0), nullptr, nullptr, nullptr, nullptr);
    auto* const turned = new Zen3dCone(d, {0, 0, 0}, {0, 1, 0}, 1, 0.5f, 8, nullptr);
    turned->rotateX(30, 0);
    turned->setForeground(d->material("metal00"));
    // Nothing is removed beforehand, so the theater must be empty here for the count of 1 to hold.
    expectComeBack(
        theater.get(),
        {new Zen3dLine(d, {0, 0, 0}, {1, 2, 3}, nullptr), new Zen3dPolyline(d, 5, points.data(), 1, nullptr),
         new Zen3dSplinePath(d, 5, points.data(), 1, nullptr), shape(strips), painted,
         shape(new ZenTorus(0.7f, 0.2f, 8, 8)), shape(new ZenRevolution(square(), 180, ZenRevolutionStrips, 6)),
         shape(new ZenExtrusion(square(), square(), ZenExtrusionStrips)), set, turned,
         new Zen3dActorFaceSet(d, new ZenFaceSet(1, face), nullptr),
         new Zen3dCylinder(d, {0, 0, 0}, {0, 1, 0}, 1, 0.5f, 8, nullptr),
         new Zen3dColoredBox(d, {{0, 0, 0}, {1, 1, 1}}, nullptr), new Zen3dTeapot(d, 3, 0, nullptr),
         new Zen3dWalls(d, 4, nullptr), new Zen3dLabel(d, {0, 0, 0}, "Label", nullptr), field, wheel},
        [this] {
            std::ostringstream out;
            theater->save(out);
            return out.str();
        },
        [this](const std::string& text) {
            std::istringstream in(text);
            EXPECT_TRUE(theater->read(in, -1));
        });
}

TEST_F(RecordsTest, OlderDrawingsAreReadWholeAndSavedWithAllTheirLines)
{
    // Must come before the read, which can then make an engine by this name. The cast gives the
    // lambda the base class as its return type.
    ZenRegisterEngine("Visible", [] { return static_cast<ZenEngine*>(new ZenVisibleEngine(nullptr)); });
    ZenStage* const window = openStage({100, 100, 500, 400});
    const std::string text = savedFile("drawing.zen");
    std::istringstream file(text);
    EXPECT_TRUE(window->read(file, -1));
    EXPECT_EQ(messages(), "");
    std::ostringstream out;
    window->save(out);
    expectLinesOf(text, out.str());

    // Taken from the complete file, as the measure for the shortened texts.
    const unsigned int count = window->cardinal();
    const auto empty = [window] {
        const auto emptySet = [](ZenActor* actor, void*) { // a set does not own its actors
            if (auto* const set = dynamic_cast<ZenIndexedSet*>(actor))
                set->tree()->empty(1);
        };
        // The sets must be emptied while the window still holds them; after window->empty, apply
        // would no longer reach them.
        window->apply(emptySet, nullptr);
        window->empty(1);
    };
    readWithoutLastFields(text, [&](const std::string& shorter) {
        empty();
        std::istringstream in(shorter);
        // The result is not checked, since a missing field may well be reported. What counts is
        // that no actor is lost, and the messages are shown only if one is.
        window->read(in, -1);
        const std::string printed = messages();
        EXPECT_EQ(window->cardinal(), count) << printed;
    });
    // The last shortened text has left its actors in the window, including those that sets do not
    // own.
    empty();
}

TEST_F(RecordsTest, OlderWorldsAreReadWholeAndSavedWithAllTheirLines)
{
    const std::string text = savedFile("world.zen");
    std::istringstream file(text);
    // The read may set this to a scene, which is passed to save so that its lines are compared as
    // well. The test has to delete it.
    ZenScene* view = nullptr;
    EXPECT_TRUE(theater->read(file, view, -1));
    EXPECT_EQ(messages(), "");
    std::ostringstream out;
    theater->save(out, view);
    delete view;
    expectLinesOf(text, out.str());

    const unsigned int count = theater->cardinal();
    readWithoutLastFields(text, [&](const std::string& shorter) {
        theater->empty(1);
        std::istringstream in(shorter);
        // Read without a view this time, since only the number of actors is compared.
        theater->read(in, -1);
        const std::string printed = messages();
        EXPECT_EQ(theater->cardinal(), count) << printed;
    });
}
