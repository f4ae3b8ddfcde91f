/*
 * Checks text fields, a colour wheel, dragged actors and an inspector in 3D scenes. The fixtures
 * add a gadget to the theater, send pointer and key events through the window system, and then
 * read the gadget, count callbacks or compare pixels. Pointer places are pixels of the view, while
 * the sizes of actors are in units of the world: 100 pixels make one unit, and the origin lies at
 * pixel (100, 100). Events have to be dispatched before their effect can be read. Roles are shared
 * by name, so a test that changes one has to set it back.
 */
#include "scene3d/world.h"

#include <zen/accelerator.h>
#include <zen/color_wheel.h>
#include <zen/drag_drop3d.h>
#include <zen/inspector3d.h>
#include <zen/select_producers.h>
#include <zen/shape3d.h>
#include <zen/shapes.h>
#include <zen/text_field.h>
#include <zen/text_field3d.h>

#include <X11/keysym.h>

#include <algorithm>
#include <sstream>

namespace {

// Counts how often a gadget calls back. The tests keep the pointer after setCallback and read or
// reset the count between events.
struct Calls : ZenCallback {
    unsigned long activate(ZenActor*) override { return ++count; }
    unsigned long count = 0;
};

class TextField3dTest : public WorldTest {
protected:
    // Adds a text field that is 20 pixels high and begins at the left edge of the scene.
    Zen3dTextField* addField(const char* text)
    {
        // The text begins at pixel (10, 100) and reaches 20 pixels upwards, which is why the tests
        // look for characters in row 90 and click an empty field at (11, 90).
        auto* const field = new Zen3dTextField(director.get(), {-0.9f, 0, 0}, text, nullptr);
        field->setHeight(0.2f);
        field->setForeground(director->color("white", 0));
        theater->append(field, 0);
        return field;
    }

    // Returns a place in the middle of a character.
    Zen2dPoint placeOf(const Zen3dTextField* field, short character)
    {
        // Finds the first pixel of the character in row 90, then the first one behind it, and
        // takes the middle: a character from 20 to 29 has its end at 30 and gives 25. The test for
        // 200 comes first, so no pixel beyond the scene is asked for. A character that is not
        // found gives (-1, -1).
        for (int x = 0; x < 200; ++x)
            if (field->positionAt({x, 90}, scene) == character)
                for (int end = x + 1;; ++end)
                    if (end == 200 || field->positionAt({end, 90}, scene) != character)
                        return {(x + end) / 2, 90};
        return {-1, -1};
    }
};

class ColorWheelTest : public WorldTest {
protected:
    ColorWheelTest()
    {
        // The initialisers of wheel and calls below run before this body, so both pointers are
        // already set.
        theater->append(wheel, 0);
        wheel->setCallback(calls);
    }

    static void expectColor(const ZenRGB& color, const ZenRGB& wanted)
    {
        EXPECT_NEAR(color.red, wanted.red, 0.01f);
        EXPECT_NEAR(color.green, wanted.green, 0.01f);
        EXPECT_NEAR(color.blue, wanted.blue, 0.01f);
    }

    ZenColorWheel* wheel = new ZenColorWheel(director.get(), nullptr);
    Calls* calls = new Calls;
};

// Takes drops without acting on them and records the arguments of doIt, so that a test sees how
// many there were and where they went. The pointers are kept for comparison and not owned.
struct Catcher : Zen3dDragDropRole {
    const char* className() const override { return "Catcher"; }
    void doIt(ZenTheater* theater, const ZenScene* scene, ZenActor* actor, const Zen2dPoint& position) override
    {
        drops.push_back({theater, scene, actor, position});
    }

    struct Drop {
        ZenTheater* theater;
        const ZenScene* scene;
        ZenActor* actor;
        Zen2dPoint position;
    };
    std::vector<Drop> drops;
};

} // namespace

TEST_F(TextField3dTest, TextIsTypedAndErased)
{
    Zen3dTextField* const field = addField("abc");
    auto* const calls = new Calls;
    field->setCallback(calls);
    const Zen2dPoint second = placeOf(field, 1);
    click(second.x, second.y);
    EXPECT_EQ(theater->getFocus(), field);
    EXPECT_EQ(field->cursorPosition(), 1);
    // With the cursor at 1, "abc" becomes "aXYbc", and BackSpace takes the Y. The cursor is then
    // at 2, from where Control-K erases the rest.
    keyboard.type("XY");
    type(XK_BackSpace);
    EXPECT_STREQ(field->getLabel(), "aXbc");
    type(XK_k, {XK_Control_L});
    EXPECT_STREQ(field->getLabel(), "aX");
    // The count of 1 shows that Return runs the callback and that typing and erasing did not.
    type(XK_Return);
    EXPECT_EQ(calls->count, 1u);
}

TEST_F(TextField3dTest, KeysGoToTheFocusOfTheViewThatWasClickedLast)
{
    const auto addToStage = [&](auto* actor) {
        stage->append(actor, 0);
        return actor;
    };
    // Takes places in the stage, while click and move take places in the scene. The scene begins
    // at x 50 of the stage, so the two gadgets of width 45 lie beside it.
    const auto clickOnStage = [&](int x, int y) {
        pointer.move(stage->drawable(), x, y);
        pointer.click();
        dispatch();
    };
    auto* const name = addToStage(new ZenTextField(director.get(), Zen2dRect(0, 0, 45, 30), "", 2, nullptr));
    auto* const button = addToStage(new ZenReliefRectangle(director.get(), Zen2dRect(0, 40, 45, 30), 2, nullptr));
    button->setRole(ZenGetRole("Button"));
    Zen3dTextField* const sign = addField("");
    Tile* const tile = addTile("red", 0.1f);
    theater->installAccelerators(0);
    // Would delete the tile if the release of 'b' went to the view.
    theater->add(new ZenDeleteAccelerator(ZenKeyUp, 'b', 0));
    // The comma sets the flag of the tile before the theater is told about it. Delete needs a
    // selected actor, or it would have nothing to remove further down.
    theater->makeSelected((tile->setSelected(1), tile));

    clickOnStage(20, 15);
    move(100, 180); // the pointer is over the view of the tile
    type("ab");
    // The field uses this key itself and loses its "b". The selected tile must stay, so the
    // theater still holds two actors, the sign and the tile.
    type(XK_Delete);
    EXPECT_STREQ(name->getText(), "a");
    EXPECT_EQ(theater->cardinal(), 2u);
    tile->setRole(nullptr);
    // A focus that the program sets, without a click, must not draw the keys away from the field
    // on the stage.
    theater->setFocus(tile); // only marks it
    type("d");
    EXPECT_STREQ(name->getText(), "ad");

    auto* const calls = new Calls;
    button->setCallback(calls);
    // The click is the first call of the callback and the space below the second, though the
    // pointer has left the button by then. F5 in between must not end the button's hold on the
    // keys.
    clickOnStage(20, 55);
    move(100, 180);
    type(XK_F5); // of no use to anybody
    type(" ");
    EXPECT_EQ(calls->count, 2u);
    // As the button has no use for Delete, the key goes on to the view under the pointer and
    // removes the selected tile, which leaves the sign alone.
    type(XK_Delete); // buttons do not use this key
    EXPECT_EQ(theater->cardinal(), 1u);
    type(" ");
    EXPECT_EQ(calls->count, 2u) << "after Delete, keys follow the pointer";

    // The click gives the focus to the sign. Moving the pointer over the other field afterwards
    // must not change where the keys go.
    click(11, 90);
    pointer.move(stage->drawable(), 20, 15);
    type("c");
    EXPECT_STREQ(sign->getLabel(), "c");
    EXPECT_STREQ(name->getText(), "ad");
}

TEST_F(TextField3dTest, ItsOwnRoleMayDeleteIt)
{
    struct Role : Zen3dTextFieldRole {
        const char* className() const override { return "TextFieldThatGoes3d"; }
        const char* check(Zen3dTextField* field, unsigned short) override
        {
            // The field goes while its own key event is still being handled, so the code that
            // called check must not touch it afterwards.
            delete field;
            return nullptr;
        }
    };
    Zen3dTextField* const field = addField("abc");
    field->setRole(new Role);
    const Zen2dPoint first = placeOf(field, 0);
    click(first.x, first.y);
    type("x");
    // Drawing another actor shows that the theater still works after the field has gone.
    addTile("red", 0.5f);
    EXPECT_EQ(colourIn(scene, 100, 100), red);
}

TEST_F(TextField3dTest, EachKeyPlacesTheCharactersOnce)
{
    struct Field : Zen3dTextField {
        using Zen3dTextField::Zen3dTextField;
        void updateLabel() override
        {
            Zen3dTextField::updateLabel();
            // Noted after the base class has done its work, so an entry holds the new text and
            // cursor. A second update for one key would show as an extra entry.
            seen += std::string(getLabel()) + std::to_string(cursorPosition()) + ' ';
        }
        std::string seen;
    };
    auto* const field = new Field(director.get(), {-0.9f, 0, 0}, "a", nullptr);
    theater->append(field, 0);
    theater->setFocus(field);
    move(100, 100);
    // Updates from before the first key do not count. The keys b, c, BackSpace and Home then give
    // "ab" at 2, "abc" at 3, "ab" at 2 and "ab" at 0.
    field->seen.clear();
    type("bc");
    type(XK_BackSpace);
    type(XK_Home);
    EXPECT_EQ(field->seen, "ab2 abc3 ab2 ab0 ");
}

TEST_F(TextField3dTest, AnEmptyFieldCanBeClicked)
{
    Zen3dTextField* const field = addField("");
    click(11, 90);
    EXPECT_EQ(theater->getFocus(), field);
    keyboard.type("a");
    dispatch();
    EXPECT_STREQ(field->getLabel(), "a");
}

TEST_F(TextField3dTest, TheCursorOfAFullFieldStaysAtItsEnd)
{
    // The largest value of a signed 16-bit number. One step further would wrap to a negative
    // position, so neither a new character nor Right may move the cursor.
    constexpr int kMost = 32767;
    Zen3dTextField* const field = addField(std::string(kMost, ' ').c_str());
    field->visibleChar(5);
    field->setCursorPosition(kMost);
    theater->setFocus(field);
    for (const unsigned long key : {XK_a, XK_Right}) {
        type(key);
        EXPECT_EQ(field->cursorPosition(), kMost);
    }
}

TEST_F(TextField3dTest, WhatIsSelectedIsReplacedAndPasted)
{
    Zen3dTextField* const field = addField("ab cde f");
    // Places are taken before anything is selected. The characters count from 0, so b is 1, d is 4
    // and f is 7.
    const Zen2dPoint d = placeOf(field, 4), f = placeOf(field, 7), b = placeOf(field, 1);
    drag({b, d});
    EXPECT_EQ(field->selectionStart(), 1);
    EXPECT_EQ(field->selectionEnd(), 4);
    // Button 2 pastes the selected "b c", since the end of a selection is not part of it. The
    // cursor is at 4, where the drag ended, so "ab c" and "de f" close around it.
    click(f.x, f.y, 2);
    EXPECT_STREQ(field->getLabel(), "ab cb cde f"); // put in at the cursor, not under the pointer

    field->setLabel("ab cde f");
    // The long period joins the two separate clicks into a double click, which selects the word
    // "cde" from 3 to 6.
    director->setDoubleClickPeriod(10'000);
    click(d.x, d.y);
    click(d.x, d.y);
    EXPECT_EQ(field->selectionStart(), 3);
    EXPECT_EQ(field->selectionEnd(), 6);
    keyboard.type("x");
    dispatch();
    EXPECT_STREQ(field->getLabel(), "ab x f");

    field->setSelection(3, 4); // typing replaces the selection
    keyboard.type("xy");
    dispatch();
    EXPECT_STREQ(field->getLabel(), "ab xy f");

    field->setSelection(0, 7); // which ends when the cursor moves
    // Left ends the selection, so z is put in at the start instead of replacing the whole text.
    keyboard.type(XK_Left);
    keyboard.type("z");
    dispatch();
    EXPECT_STREQ(field->getLabel(), "zab xy f");
}

TEST_F(TextField3dTest, TheCursorStaysInSight)
{
    Zen3dTextField* const field = addField("abcdefghijkl");
    field->visibleChar(5);
    // The text scrolls no further than needed. With five characters in view, position 9 needs a
    // start of 4 and position 12 a start of 7, while 2 lies before the start and becomes the start
    // itself.
    field->ensureVisible(9);
    EXPECT_EQ(field->textPosition(), 4);
    field->ensureVisible(12);
    EXPECT_EQ(field->textPosition(), 7);
    field->ensureVisible(2);
    EXPECT_EQ(field->textPosition(), 2);
    field->fitToContents();
    EXPECT_EQ(field->textPosition(), 0);
    field->readOnly(1);
    field->setRole(nullptr);
    std::stringstream file;
    theater->save(file);
    // The field is taken out before reading, so the single actor found below must come from the
    // file.
    theater->empty(1);
    ASSERT_TRUE(theater->read(file, -1));
    unsigned int count = 0;
    // Frees only the list of actors, as they stay in the theater.
    const std::unique_ptr<ZenActor*[]> actors(theater->objects(count));
    ASSERT_EQ(count, 1u);
    const auto* const read = dynamic_cast<const Zen3dTextField*>(actors[0]);
    ASSERT_TRUE(read);
    EXPECT_TRUE(read->readOnly());
    EXPECT_FALSE(read->getRole());
    EXPECT_STREQ(read->getLabel(), "abcdefghijkl");
}

TEST_F(ColorWheelTest, ColoursHavePlacesOnIt)
{
    const struct {
        ZenRGB color;
        Zen3dPoint cursor;
        float intensity;
    } cases[] = {
        {{1, 0, 0}, {1, 0, 0}, 1},
        {{0, 0.5f, 0.5f}, {-1, 0, 0}, 0.5f},
        {{1, 0.75f, 0.5f}, {0.375f, 0.2165063f, 0}, 1},
        {{0.2f, 0.1f, 0.8f}, {0, 0, 0}, 0.8f}, // the place of the cursor is not compared
    };
    unsigned int count = 0;
    for (const auto& each : cases) {
        wheel->setColorWheel(each.color);
        if (each.cursor != Zen3dPoint())
            expectNear(*wheel->userDraggerVertex3d(count, 0), each.cursor, 0.001f);
        EXPECT_FLOAT_EQ(wheel->intensity(), each.intensity);
        expectColor(wheel->getColorWheel(), each.color);
    }
    wheel->setColorWheel({0.5f, 0.5f, 0.5f}); // greys have no place on the wheel, and change nothing
    // A value above 1 is refused and not cut to 1, so the colour keeps its intensity of 0.8.
    wheel->setIntensity(1.5f);
    expectColor(wheel->getColorWheel(), cases[3].color);
    wheel->setIntensity(1);
    // A cursor outside the disc is brought back to the rim, here to (1, 0, 0), which is pure red.
    wheel->setCursor({5, 0, 0});
    expectColor(wheel->getColorWheel(), {1, 0, 0});
}

TEST_F(ColorWheelTest, ItShowsItsColours)
{
    // This pixel is 0.95 units right of the centre, close to the rim, where red is nearly pure.
    EXPECT_LT(colourIn(scene, 195, 100).g, 30);
    EXPECT_GT(colourIn(scene, 195, 100).r, 220);
    const std::unique_ptr<ZenActor> copy(wheel->copy());
    // Darkening the copy must leave the original as it is, so the two may not share their colours.
    static_cast<ZenColorWheel*>(copy.get())->setIntensity(0);
    EXPECT_GT(colourIn(scene, 195, 100).r, 220);
    wheel->setIntensity(0.5f);
    EXPECT_NEAR(colourIn(scene, 195, 100).r, 125, 8);
}

TEST_F(ColorWheelTest, TheCursorIsDraggedAndStaysOnTheDisc)
{
    // The disc now has a radius of 50 pixels around (100, 100), with the cursor in its centre.
    wheel->scale(0.5f, 0.5f, 1, 1);
    wheel->setForeground(director->color("black", 0));
    drag({{130, 130}, {60, 60}}); // beside the cursor of the wheel
    // The third button does not move the cursor, so the count stays at 0 after both drags.
    drag({{100, 100}, {125, 100}}, 3);
    EXPECT_EQ(calls->count, 0u);
    // The last point is 80 pixels from the centre and off the disc, so the cursor stays where it
    // was before: 25 of 50 pixels, or 0.5. The callback also runs during the drag, hence at least
    // two calls.
    drag({{100, 100}, {125, 100}, {180, 100}});
    EXPECT_GE(calls->count, 2u);
    unsigned int count = 0;
    expectNear(*wheel->userDraggerVertex3d(count, 0), {0.5f, 0, 0});
    expectColor(wheel->getColorWheel(), {1, 0.5f, 0.5f});

    auto* const role = static_cast<ZenColorWheelRole*>(ZenGetRole("ColorWheel"));
    // Without live, the callback runs once for the whole drag, however many moves it has. The role
    // is not the wheel's own, so live is set back right after the drag.
    role->live = 0;
    calls->count = 0;
    drag({{125, 100}, {125, 80}, {100, 100}});
    role->live = 1;
    EXPECT_EQ(calls->count, 1u);
    expectColor(wheel->getColorWheel(), {1, 1, 1});
    const std::vector<test::Rgb> after = picture();
    theater->drawAll(nullptr, 1);
    EXPECT_EQ(picture(), after); // nothing of the mark stays
}

TEST_F(ColorWheelTest, TheCursorStaysUnderThePointerOnATiltedDisc)
{
    wheel->setForeground(director->color("#505050", 0));
    // The mark gets a grey of its own, so that its pixels can be counted in the picture.
    wheel->setMarkerScale(4);
    const auto mark = [&] {
        const std::vector<test::Rgb> seen = picture();
        return std::count(seen.begin(), seen.end(), test::Rgb{0x50, 0x50, 0x50});
    };
    const auto whole = mark();
    EXPECT_GT(whole, 0);
    wheel->rotateY(60, 1);
    // The mark must not get narrower with the disc or sink into it, so the number of its pixels
    // stays the same.
    EXPECT_EQ(mark(), whole);
    Tile* const behind = addTile("green", 0.5f);
    // The tile lies just behind the disc with the same tilt. It must neither cover the mark nor
    // show through the disc.
    behind->translate(0, 0, -0.02f, 1);
    behind->rotateY(60, 1);
    EXPECT_EQ(mark(), whole);
    const std::vector<test::Rgb> seen = picture();
    EXPECT_EQ(std::count(seen.begin(), seen.end(), green), 0);
    delete behind;
    drag({{100, 100}, {110, 100}, {130, 100}});
    unsigned int count = 0;
    // The 1 asks for the place in the world. The pointer is 30 pixels right of the centre, so x is
    // 0.3, though on the disc, tilted by 60 degrees, the cursor is about twice as far out.
    const Zen3dPoint cursor = *wheel->userDraggerVertex3d(count, 1);
    EXPECT_NEAR(cursor.x, 0.3f, 0.02f);
}

TEST_F(WorldTest, AnActorIsDroppedOnAnotherTheater)
{
    auto* const role = new Catcher; // belongs to the library, which never deletes registered roles
    ZenRegisterRoleInstance(role);
    ZenTheater other(director.get());
    ZenScene* const there = new ZenScene(director.get(), {255, 0, 40, 200}, 1, nullptr);
    other.connect(there, stage, 0);
    // The window server shows a new window some time later, and a drop needs one that is there.
    ASSERT_TRUE(waitUntil([&] { return there->window() && there->window()->isViewable(); }));
    dispatch();
    Tile* const tile = addTile("red", 0.2f);
    tile->setRole("Catcher");
    theater->setFocus(tile); // a press does this, too
    role->target = &other;
    move(100, 100);
    const std::vector<test::Rgb> before = picture();

    // Released over its own view, the actor meets no target: nothing is recorded, and the outline
    // has to be gone.
    drag({{100, 100}, {60, 60}, {100, 120}});
    EXPECT_TRUE(role->drops.empty());
    EXPECT_EQ(picture(), before);

    drag({{100, 100}, {150, 100}, {230, 100}}); // x is 280 in the stage
    ASSERT_EQ(role->drops.size(), 1u);
    EXPECT_EQ(role->drops[0].theater, &other);
    EXPECT_EQ(role->drops[0].scene, there);
    EXPECT_EQ(role->drops[0].actor, tile);
    EXPECT_EQ(picture(), before);

    const std::vector<test::Rgb> still = picture(stage);
    press(100, 100);
    move(230, 100);
    const std::vector<test::Rgb> outlined = picture(stage);
    EXPECT_FALSE(outlined == still);
    // Drawing this view during the drag must leave the outline alone, as it is now over the other
    // view.
    theater->beginDrawing(); // the outline is not over this view
    EXPECT_TRUE(picture(stage) == outlined);
    theater->flushDrawing(1);
    release();
    // The release above made a drop as well. Without it the list is back at one entry, which the
    // drag with the third button must not change.
    role->drops.pop_back();

    drag({{100, 100}, {230, 100}}, 3);
    EXPECT_EQ(role->drops.size(), 1u);
    tile->setRole(nullptr);
}

TEST_F(WorldTest, WhatIsDraggedOverTheScreenHasItsNameBelow)
{
    addTile("red", 0.2f)->setRole("DragDrop3d");
    press(100, 100);
    move(700, 700);
    const test::Picture screen = test::Screen().picture();
    const test::Rgb bare = screen.at(0, screen.height - 1);
    int bottom = screen.height - 1, left = 0;
    // Looks through one row for a pixel that differs from the lower left corner of the screen and
    // leaves its column in left. The loop below goes upwards from the last row, so bottom and left
    // end at the lowest row of the name's label.
    const auto findPaper = [&] {
        for (left = 0; left < screen.width; ++left)
            if (screen.at(left, bottom) != bare)
                return true;
        return false;
    };
    while (bottom > 0 && !findPaper())
        --bottom;
    int ink = 0;
    // Counts black pixels in a field of 20 by 10, which is 200 in all. Between 10 and 150 of them
    // means letters on paper, neither a blank nor a black box.
    for (int y = bottom - 9; y <= bottom; ++y)
        for (int x = left; x < left + 20; ++x)
            ink += screen.at(x, y) == test::Rgb{0, 0, 0};
    EXPECT_GT(bottom, 700);
    EXPECT_GT(ink, 10);
    EXPECT_LT(ink, 150);
    release();
}

TEST_F(WorldTest, WhatIsDraggedOverTheScreenVanishesWhereItWas)
{
    addTile("red", 0.2f)->setRole("DragDrop3d");
    const auto screen = [this] {
        stage->isViewable(); // the server answers when it has drawn all
        return test::Screen().picture().pixels;
    };
    const struct {
        const char* what;
        std::function<void()> change, back;
    } cases[] = {
        {"its window moves", [this] { stage->move(Zen2dPoint(130, 120)); },
         [this] { stage->move(Zen2dPoint(100, 100)); }},
        {"its window is scrolled", [this] { stage->translate(30, 20); }, [this] { stage->translate(-30, -20); }},
        {"its window vanishes", [this] { stage->remove(scene, 0); }, [this] { stage->append(scene, 0); }},
    };
    // The change is first made without a drag to learn how the screen should look, and undone.
    // Then it is made again in the middle of a drag, and after the release the screen must look
    // the same.
    for (const auto& c : cases) {
        c.change();
        dispatch();
        const auto after = screen();
        c.back();
        // Putting the scene back may take the server a while, and the press needs its window.
        ASSERT_TRUE(waitUntil([this] { return scene->window() && scene->window()->isViewable(); }));
        dispatch();
        press(100, 100);
        move(100, 205); // across the lower edge of the window
        c.change();
        dispatch();
        release();
        // The press gave the tile the focus, whose mark is not in the picture used for comparison.
        theater->setFocus(nullptr);
        EXPECT_TRUE(screen() == after) << c.what;
        c.back();
        dispatch();
    }
}

TEST_F(StageTest, AnInspectorFillsItsWindow)
{
    auto* const inspector =
        new Zen3dInspector(director.get(), {100, 100, 300, 200}, "Inspector", ZenOverrideRedirect, 1);
    inspector->init(1, 10);
    ASSERT_TRUE(waitUntil([&] { return inspector->scene()->window()->isViewable(); }));
    const auto box = [=] { return inspector->scene()->bbox2d(nullptr); }; // the box of the scene with its outline
    // A border of 10 leaves 280 by 180 pixels of the 300 by 200, and the outline adds one on each
    // side. After the resize to 400 by 300 the same sum gives 382 by 282.
    EXPECT_EQ(box(), Zen2dRect(9, 9, 282, 182));
    auto* const shape = new Zen3dShape(director.get(), new ZenSphere({}, 0.5f, 8), nullptr);
    inspector->theater()->append(shape, 0);
    EXPECT_EQ(inspector->theater()->getProducer(inspector->scene()), inspector->selectProducer());
    inspector->handleResize({100, 100, 300, 200}, {100, 100, 400, 300}); // as if the user had resized the window
    EXPECT_EQ(box(), Zen2dRect(9, 9, 382, 282));
    delete inspector;
}
