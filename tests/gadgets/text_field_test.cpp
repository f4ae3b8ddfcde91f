/*
 * Types, clicks and drags in a real window to check how text fields edit, select, draw and pass on
 * the focus. addField puts a field at 20, 20 and gives it the focus, so that the next keys go to
 * it, and placeOf turns a position in the text into a place for the mouse. Results are read from
 * the field or compared as pictures, where a partial redraw must equal a complete one. Some tests
 * change, move or delete a field while it or its stage is still at work.
 */
#include "controls.h"

#include <zen/accelerator.h>
#include <zen/font.h>
#include <zen/text_field.h>

#include <utility>

namespace {

class TextFieldTest : public ControlTest {
protected:
    ZenTextField* addField(const char* text = "", unsigned int width = 200)
    {
        ZenTextField* const field = add(new ZenTextField(director.get(), {20, 20, width, 24}, text, 2, nullptr));
        stage->setFocus(field);
        return field;
    }
    // The key sequences are written down before their field exists, so they select through this
    // function, which each round binds to its own field.
    std::function<void(int, int)> select;
    // Returns a place in the window, a little to the right of the position.
    int placeOf(const ZenTextField* field, int position)
    {
        // A length of 0 would measure the whole text, so position 0 needs its own case.
        const int before =
            position ? static_cast<int>(field->makeUp()->font()->bbox(field->getText(), position, 0).w) : 0;
        // The field begins at 20 and its text 3 further right, by its bevel of 2 and one more
        // pixel. If the letters before the position are 12 wide, the place is 36.
        return 20 + 3 + before + 1;
    }
};

} // namespace

TEST_F(TextFieldTest, KeysEditTheText)
{
    // Each case starts with "one two" and the cursor at the end. An arrow key ends a selection at
    // the edge it points to: with 4 to 7 selected, Left goes to 4, so that x gives "one xtwo" with
    // the cursor at 5.
    const struct {
        const char* what;
        std::function<void()> keys;
        const char* text;
        int cursor;
    } cases[] = {
        {"typing", [&] { type("!"); }, "one two!", 8},
        {"backspace", [&] { type(XK_BackSpace); }, "one tw", 6},
        {"in the middle", [&] { type(XK_Home), type(XK_Right), type("x"); }, "oxne two", 2},
        {"to the end", [&] { type(XK_Home), type(XK_e, {XK_Control_L}), type("x"); }, "one twox", 8},
        {"to the end by its key", [&] { type(XK_Home), type(XK_End), type("x"); }, "one twox", 8},
        {"the rest", [&] { type(XK_Home), type(XK_Right), type(XK_k, {XK_Control_L}); }, "o", 1},
        {"what was before", [&] { type(XK_Left), type(XK_u, {XK_Control_L}); }, "o", 0},
        {"the next one", [&] { type(XK_Home), type(XK_d, {XK_Control_L}); }, "ne two", 0},
        {"nothing before the start", [&] { type(XK_Home), type(XK_BackSpace); }, "one two", 0},
        {"a selection", [&] { select(0, 4), type("x"); }, "xtwo", 1},
        {"a selection goes", [&] { select(0, 4), type(XK_Delete); }, "two", 0},
        {"before a selection", [&] { select(4, 7), type(XK_Left), type("x"); }, "one xtwo", 5},
        {"behind a selection", [&] { select(0, 3), type(XK_Right), type("x"); }, "onex two", 4},
        {"no selection at the start", [&] { select(0, 7), type(XK_Home), type("x"); }, "xone two", 1},
        {"no selection at the end", [&] { select(0, 7), type(XK_End), type("x"); }, "one twox", 8},
    };
    for (const auto& c : cases) {
        ZenTextField* const field = addField("one two");
        select = [=](int start, int end) { field->setSelection(start, end); };
        c.keys();
        EXPECT_STREQ(field->getText(), c.text) << c.what;
        EXPECT_EQ(field->cursorPosition(), c.cursor) << c.what;
        // The field has to go, because the next one is put at the same place.
        stage->remove(field, 1);
    }
}

TEST_F(TextFieldTest, TheMouseSelectsAndTheMiddleButtonInserts)
{
    ZenTextField* const field = addField("one two three");
    const auto selected = [&] {
        return std::string(field->getText())
            .substr(field->selectionStart(), field->selectionEnd() - field->selectionStart());
    };
    // From position 1 to 6 this covers "ne tw", the letters 1 to 5, and the selection reaches the
    // clipboard without a further key.
    press(placeOf(field, 1), 32);
    drag(placeOf(field, 6), 32);
    release();
    EXPECT_EQ(selected(), "ne tw");
    int length;
    const char* const clipboard = director->getClipboard(length);
    EXPECT_EQ(std::string(clipboard, length), "ne tw");

    click(placeOf(field, 3), 32);
    // The clipboard holds a zero in the middle, and only the part before it is inserted.
    director->setClipboard("a\0b", 3);
    // The text goes in at the cursor, which the click before left at 3, and not where the middle
    // button is pressed. The cursor stays in front of it.
    click(placeOf(field, 8), 32, 2);
    EXPECT_STREQ(field->getText(), "onea two three");
    EXPECT_EQ(field->cursorPosition(), 3);
}

TEST_F(TextFieldTest, ADoubleClickSelectsWordByWord)
{
    const ZenTextField* const field = addField("one two three");
    const auto selected = [&] {
        return std::string(field->getText())
            .substr(field->selectionStart(), field->selectionEnd() - field->selectionStart());
    };
    // The period is long so that even a slow run counts the clicks as belonging together.
    director->setDoubleClickPeriod(30000);
    click(placeOf(field, 5), 32);
    press(placeOf(field, 5), 32);
    EXPECT_EQ(selected(), "two");
    // After a double click the selection grows by whole words, and the word first clicked stays in
    // it whichever way the mouse goes.
    drag(placeOf(field, 9), 32);
    EXPECT_EQ(selected(), "two three");
    drag(placeOf(field, 1), 32);
    EXPECT_EQ(selected(), "one two");
    release();
    // The third press in a row takes the whole text.
    press(placeOf(field, 5), 32);
    EXPECT_EQ(selected(), "one two three");
    drag(placeOf(field, 5) + 1, 32); // the hand moves a little between two clicks
    EXPECT_EQ(selected(), "one two three");
    release();
}

TEST_F(TextFieldTest, ReturnMovesOnAndCalls)
{
    ZenTextField* const field = addField("one");
    ZenTextField* const next = add(new ZenTextField(director.get(), {20, 60, 200, 24}, "", 2, nullptr));
    type(XK_Return);
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(stage->getFocus(), next);
    EXPECT_FALSE(field->isCursorShown());
    EXPECT_TRUE(next->isCursorShown());
    // A field that is read only can still get the focus, but typing must leave its text alone.
    next->readOnly(1);
    type("x");
    EXPECT_STREQ(next->getText(), "");

    // The callback deletes the field that is calling it, so the field must not touch itself
    // afterwards. Only the second field is left.
    onCall = [](ZenActor* actor) { delete actor; };
    stage->setFocus(field);
    type(XK_Return);
    EXPECT_EQ(stage->cardinal(), 1u);
}

TEST_F(TextFieldTest, WhatIsTypedWhileTheFocusMovesIsForTheNextOne)
{
    ZenTextField* const field = addField();
    ZenTextField* const next = add(new ZenTextField(director.get(), {20, 60, 200, 24}, "", 2, nullptr));
    // In each round the first field gets "a" and the second "Bc", which makes "aa" and "BcBc"
    // after both keys.
    for (const unsigned long key : {XK_Tab, XK_Return}) {
        stage->setFocus(field);
        type("a");
        keyboard.press(key); // quick typists press the next key before they release the last one
        // The key that moves the focus is still down here, yet this letter already belongs to the
        // next field.
        type("B");
        keyboard.release(key);
        type("c");
        EXPECT_EQ(stage->getFocus(), next) << key;
        keyboard.press(key); // gives the focus to the first field
        // The click moves the focus by hand while the key is down. The release that follows must
        // not move it again.
        click(200, 72);
        keyboard.release(key);
        dispatch();
        EXPECT_EQ(stage->getFocus(), next) << key;
    }
    EXPECT_STREQ(field->getText(), "aa");
    EXPECT_STREQ(next->getText(), "BcBc");
}

// The press closes the window above, so that the release reaches the window below.
TEST_F(TextFieldTest, AReleaseAfterAPressElsewhereMovesNothing)
{
    const ZenTextField* const field = addField();
    add(new ZenTextField(director.get(), {20, 60, 200, 24}, "", 2, nullptr));
    // Hides its window as soon as the key goes down, which leaves the release to the window below.
    struct Close : ZenAccelerator {
        using ZenAccelerator::ZenAccelerator;
        void input2d(ZenStage* stage, const ZenEvent&) override { stage->hide(); }
    };
    for (const unsigned short key : {'\t', '\r'}) {
        ZenStage* const above = openStage({100, 100, 300, 200});
        above->add(new Close(ZenKeyDown, key, 0));
        // The key symbols of Tab and Return are their control characters plus 0xff00: 9 gives
        // 0xff09 and 13 gives 0xff0d.
        keyboard.press(0xff00u + key);
        EXPECT_TRUE(waitUntil([&] { return !above->isShown(); }));
        dispatch(); // the server removes the window before the next key
        keyboard.release(0xff00u + key);
        // The letter must arrive in the same field, which shows that the release of the key moved
        // no focus.
        type("x");
        EXPECT_EQ(stage->getFocus(), field) << key;
        EXPECT_EQ(calls, 0) << key;

        // The second way to get a release without its press: the key goes down where no window of
        // the program can notice it.
        pointer.move(1200, 900); // where this program has no window
        keyboard.press(0xff00u + key);
        move(290, 190);
        letGo(0xff00u + key);
        EXPECT_EQ(stage->getFocus(), field) << key;
        EXPECT_EQ(calls, 0) << key;
    }
    EXPECT_STREQ(field->getText(), "xx");
}

TEST_F(TextFieldTest, TheCursorStaysInSight)
{
    ZenTextField* const field = addField("", 60);
    const std::vector<test::Rgb> empty = picture();
    type("a rather long line of text");
    // The 26 letters do not fit into a width of 60, so the text must have been shifted to keep the
    // cursor visible. Home shifts it back.
    EXPECT_GT(field->textPosition(), 10);
    EXPECT_NE(picture(), empty);
    type(XK_Home);
    EXPECT_EQ(field->textPosition(), 0);
}

TEST_F(TextFieldTest, AGreyedTextHasTheNewFont)
{
    ZenTextField* const field = addField("text");
    // Without the focus no cursor gets into the pictures that are compared.
    stage->setFocus(nullptr);
    field->setSensitive(0);
    field->setFont(director->font("%courier-24"));
    const std::vector<test::Rgb> changed = picture();
    const std::unique_ptr<ZenActor> copy(field->copy());
    stage->remove(field, 1);
    stage->append(copy.get(), 0);
    EXPECT_EQ(picture(), changed);
    // The copy belongs to the unique_ptr, so it has to leave the stage before the pointer destroys
    // it.
    stage->remove(copy.get(), 0);
}

TEST_F(TextFieldTest, TheFocusLeavesNoMark)
{
    ZenTextField* const field = addField("text");
    const std::vector<test::Rgb> focused = picture();
    stage->setFocus(nullptr);
    const std::vector<test::Rgb> before = picture();
    EXPECT_NE(focused, before);
    // A complete redraw must change nothing. Otherwise some mark of the focus was still on the
    // screen.
    stage->drawAll(nullptr, 1);
    EXPECT_EQ(picture(), before);
    stage->setFocus(field);
    EXPECT_EQ(picture(), focused);
    // Each change from here on redraws only what it affects, and the check after it compares that
    // with a complete redraw. A field that shrinks, moves its title or disappears has to clear its
    // old place too.
    field->setLabel("Title");
    expectNoTraces();
    field->setTitlePosition(ZenRight);
    expectNoTraces();
    field->apply2d(Zen2dMatrix(0.5f, 0.5f));
    expectNoTraces();
    field->fitToContents();
    expectNoTraces();
    field->setVisible(0);
    expectNoTraces();
}

TEST_F(TextFieldTest, AFittedFieldShowsItsTextAndTheCursorBehindIt)
{
    for (const unsigned short thickness : {0, 2, 4}) {
        auto* const field = add(new ZenTextField(director.get(), Zen2dPoint(20, 20), "Hello WWM", thickness, nullptr));
        field->setLabel("Title");
        field->setTitleFont(director->font("12x24"));
        // The size is computed from the title and its font, so both must be set before.
        field->fitToContents();
        stage->setFocus(field);
        type(XK_Home);
        const std::vector<test::Rgb> atStart = picture();
        type(XK_End);
        // At the end of the text nothing has been shifted, so the whole text and the cursor behind
        // it fit.
        EXPECT_EQ(field->textPosition(), 0) << thickness;
        const std::vector<test::Rgb> atEnd = picture();
        field->showCursor(0);
        // The picture without a cursor must differ from both earlier ones, which proves that the
        // cursor was visible at either end.
        EXPECT_NE(picture(), atEnd) << thickness;
        EXPECT_NE(picture(), atStart) << thickness;
        stage->remove(field, 1);
    }
}

TEST_F(TextFieldTest, AnEmptyFittedFieldHasRoomToType)
{
    const auto* const field = add(new ZenTextField(director.get(), Zen2dPoint(20, 20), "", 2, nullptr));
    const auto* const filled = add(new ZenTextField(director.get(), Zen2dPoint(20, 80), "Hello", 2, nullptr));
    // An empty field takes the height of a line like a filled one, and it is even wider than
    // "Hello".
    EXPECT_EQ(field->bbox2d(nullptr).h, filled->bbox2d(nullptr).h);
    EXPECT_GT(field->bbox2d(nullptr).w, filled->bbox2d(nullptr).w);
}

TEST_F(TextFieldTest, TheCursorStaysInside)
{
    const ZenRasterFont* const font = director->defaultMakeUp()->font();
    // Just one pixel more than the text, and only 6 high, so that a cursor at the end could easily
    // stick out.
    const unsigned int width = font->bbox("text", 4, 0).w + 1;
    auto* const field = add(new ZenTextField(director.get(), {20, 20, width, 6}, "text", 0, nullptr));
    for (const char* text : {"text", "tex", ""}) {
        field->setText(text);
        // For the shorter texts this lies behind the end, and the cursor still has to be drawn and
        // removed without traces.
        field->setCursorPosition(4);
        for (const unsigned long on : {1, 0}) {
            field->showCursor(on);
            expectNoTraces();
        }
    }
}

TEST_F(TextFieldTest, AHookMayChangeItWhileAnotherPartIsDrawn)
{
    struct Hook : ZenStageHook {
        explicit Hook(ZenTextField* field) : field(field) {}
        void afterCopy(const ZenCanvas*, const Zen2dMatrix*, const Zen2dRegion*) override
        {
            // Changing the text may draw and so lead back here. The exchange clears the pointer
            // first, so that the text is changed only once.
            if (ZenTextField* const once = std::exchange(field, nullptr))
                once->setText("new");
        }
        ZenTextField* field;
    };
    stage->install(new Hook(addField("old")));
    // This part does not touch the field, which ends at 44. The new text has to appear although it
    // lies outside the area being drawn.
    stage->bufferedDraw(Zen2dRect(20, 100, 50, 50));
    EXPECT_EQ(messages(), "");
    expectNoTraces();
}

TEST_F(TextFieldTest, ItsOwnRoleMayTakeItAway)
{
    struct Role : ZenTextFieldRole {
        const char* className() const override { return "TextFieldThatGoes"; }
        // Called for a typed character while the field is still handling the key. A d deletes the
        // field, and other letters move it to the second stage, so the field cannot count on its
        // stage afterwards.
        const char* check(ZenTextField* field, unsigned short character) override
        {
            character == 'd' ? delete field : other->append(field, 0);
            return nullptr;
        }
        ZenStage* other = nullptr;
    };
    auto* const role = new Role;
    role->other = openStage({500, 100, 300, 200});
    for (const char* key : {"d", "m"}) {
        addField("text")->setRole(role);
        type(key);
        // A new box must appear at once, and neither stage may still be drawing. A drawing that
        // was begun but never ended would fail here.
        addBox({20, 20, 30, 20});
        EXPECT_EQ(colourAt(25, 25), red) << key;
        EXPECT_EQ(stage->isDrawing() + role->other->isDrawing(), 0u) << key;
        stage->empty(1);
    }
    EXPECT_EQ(messages(), "");
}

TEST_F(TextFieldTest, TextsMayBeLongAndOfAnyLetters)
{
    // 40000 letters are more than a signed number of 16 bits can hold, in positions as well as in
    // pixels.
    std::string text(40000, 'w');
    text[39000] = '\xE9';
    text[39001] = 23; // marks mnemonics in labels, but is an ordinary character here
    ZenTextField* field = addField();
    field->setText(text.c_str());
    type(XK_e, {XK_Control_L});
    EXPECT_EQ(field->cursorPosition(), 40000);
    type("x");
    EXPECT_EQ(field->getText(), text + "x");
    click(200, 32);
    EXPECT_GT(field->cursorPosition(), 39900);
    // This method answers at most 32767, while the click above found the true position behind it.
    EXPECT_EQ(field->pointToPosition({200, 32}), 32767);
    ASSERT_TRUE(saveAndRead(field));
    EXPECT_EQ(field->getText(), text + "x");

    const char letters[] = "\xE9\x17w";
    field->setText(letters);
    const auto width = [&](int length) {
        return static_cast<int>(field->makeUp()->font()->bbox(letters, length, 0).w);
    };
    // The text starts at 23. The second letter, code 23, counts as a character with its own width,
    // so the place just behind it is position 2.
    EXPECT_EQ(field->positionAt({23 + width(2) + 1, 32}), 2);
}

TEST_F(TextFieldTest, WordsEndAtSpacesAndMarks)
{
    const ZenTextField* const field = addField("hello good.a\"b");
    const struct {
        // A space or a full stop is a word of its own, such as 5 to 6 and 10 to 11, but a
        // quotation mark does not end one: a"b reaches from 11 to 14. At the end of the text the
        // word is empty.
        int at, start, end;
    } cases[] = {{2, 0, 5}, {5, 5, 6}, {8, 6, 10}, {10, 10, 11}, {11, 11, 14}, {14, 14, 14}};
    for (const auto& c : cases) {
        int start, end;
        field->locateWord(c.at, start, end);
        EXPECT_EQ(std::pair(start, end), std::pair(c.start, c.end)) << c.at;
    }
}

TEST_F(TextFieldTest, ATitleStandsBesideTheField)
{
    ZenTextField* field = addField("text");
    Zen2dRect title, box, text;
    field->itemBBox(title, box, text, nullptr);
    // The bevel of 2 is taken from each side, and one more pixel at the left: 200 - 2 - 2 - 1 =
    // 195 wide and 24 - 4 = 20 high.
    EXPECT_EQ(text, Zen2dRect(23, 22, 195, 20));
    field->setLabel("Name");
    for (const ZenPosition side : {ZenLeft, ZenRight}) {
        field->setTitlePosition(side);
        field->itemBBox(title, box, text, nullptr);
        // Title and box share the width of the field with a gap of 4, so a title makes the box
        // narrower and not the field wider.
        EXPECT_EQ(title.w + 4 + box.w, 200u);
        EXPECT_EQ(side == ZenLeft ? title.x : box.x, 20);
        EXPECT_EQ(side == ZenLeft ? box.right() : title.right(), 220);
    }
    // Both pictures have to show the field without the focus. The title is now at the right, and
    // the file has to keep that side.
    stage->setFocus(nullptr);
    const std::vector<test::Rgb> before = picture();
    ASSERT_TRUE(saveAndRead(field));
    EXPECT_EQ(picture(), before);
}
