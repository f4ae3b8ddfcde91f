/*
 * Shows relief labels in a real window and judges them by the colours of single pixels, by whole
 * pictures and by their rectangles. The labels made by addLabel stand at 20, 20 with a fixed
 * bevel, and the helpers that read a bevel or the face rely on that place. The tests take a label
 * through its raised, pressed and highlighted states, copy it, save it and read it back, resize it
 * and delete it. The last one clicks on it with the mouse.
 */
#include "stage/fixture.h"

#include "display/state.h"

#include <zen/font.h>
#include <zen/messages.h>
#include <zen/outline.h>
#include <zen/relief.h>

#include <support/pointer.h>

#include <sstream>

namespace {

class ReliefLabelTest : public StageTest {
protected:
    // The pixel helpers and the expected sizes are derived from these two values. The bevels must
    // stay at least 3 wide, or topLeft() and bottomRight() would read the face.
    static constexpr unsigned short thickness = 3, space = 4;

    ZenMakeUp* paint(const char* background)
    {
        return director->makeUpBackground(director->defaultMakeUp(), director->color(background, 0));
    }

    // Adds a label at 20, 20. It has no outline, so that its bevels can be seen whole.
    ZenReliefLabel* addLabel(const char* text, ZenBitmap* bitmap = nullptr, ZenPosition position = ZenCentre)
    {
        auto* const label = new ZenReliefLabel(director.get(), Zen2dPoint(20, 20), text, bitmap, position, thickness,
                                               space, paint("#C08040"));
        label->border(0);
        stage->append(label, 0);
        return label;
    }

    ZenBitmap* picture(unsigned int width, unsigned int height)
    {
        return new ZenBitmap(director->rootCanvas(), width, height, director->depth());
    }

    // One column and two rows into the label, which is still within the bevel of 3.
    test::Rgb topLeft() { return colourAt(21, 22); }
    // right() and bottom() lie just behind the last pixel, so this reads the second last column
    // and the third last row, both within the bevel.
    test::Rgb bottomRight(const ZenReliefLabel* label)
    {
        return colourAt(label->rect().right() - 2, label->rect().bottom() - 3);
    }
    // The first pixel inside the bevels, at 23, 23. A label is 4 * thickness larger than its
    // contents and the bevels take only half of that, so no text is expected here.
    test::Rgb face() { return colourAt(20 + thickness, 20 + thickness); }
    test::Rgb shown(const ZenColor* color) const
    {
        const unsigned long pixel = color->index(stage); // each channel has eight bits
        // The red channel is in the highest of the three bytes: the pixel 0xC08040 becomes 192,
        // 128, 64.
        return {int(pixel >> 16 & 0xFF), int(pixel >> 8 & 0xFF), int(pixel & 0xFF)};
    }

    int textWidth(const char* text) { return int(director->defaultFont()->bbox(text, 0, 0).w); }
    int lineHeight() { return int(director->defaultFont()->extents().h); }

    test::Pointer pointer;
};

} // namespace

TEST_F(ReliefLabelTest, StatesAreToldByTheirColours)
{
    ZenReliefLabel* const label = addLabel("Open");
    ZenColor *light, *dark, *sunken;
    // Derives the three shades from the background, so the expected colours follow if the
    // background of addLabel changes.
    ZenComputeReliefColors(label->makeUp()->background(), light, dark, sunken);
    const test::Rgb background = shown(label->makeUp()->background());
    EXPECT_EQ(face(), background);
    // A raised label has the light shade at the top left and the dark one at the bottom right.
    EXPECT_EQ(topLeft(), shown(light));
    EXPECT_EQ(bottomRight(label), shown(dark));

    EXPECT_TRUE(label->setHighlighted(1, {}, 1));
    EXPECT_EQ(face(), shown(light));
    // The result tells whether anything changed, and the label is lit already.
    EXPECT_FALSE(label->setHighlighted(1, {}, 1));

    // The label is pressed while it is lit. Its bevels change sides, and the face becomes dark
    // instead of sunken, which is the face of a pressed label without highlight.
    label->invert();
    EXPECT_EQ(face(), shown(dark));
    EXPECT_EQ(topLeft(), shown(dark));
    EXPECT_EQ(bottomRight(label), shown(light));
    // The highlight goes out while drawing is being collected. The new face has to be on the
    // screen after the flush.
    stage->beginDrawing();
    EXPECT_TRUE(label->setHighlighted(0, {}, 1));
    stage->flushDrawing(1);
    EXPECT_EQ(face(), shown(sunken));

    label->invert();
    EXPECT_EQ(face(), background);
    EXPECT_EQ(topLeft(), shown(light));
}

TEST_F(ReliefLabelTest, APressedLabelKeepsItsColoursWhereverItGoes)
{
    const char* const ways[] = {"copied", "painted"};
    for (const char* way : ways) {
        stage->empty(1);
        ZenReliefLabel* label = addLabel("On");
        label->invert();
        // This compares pointers, not texts. It works because way was taken from the same array.
        if (way == ways[0]) {
            // The copy has to be made before the stage is emptied, since the original is not
            // available afterwards.
            label = static_cast<ZenReliefLabel*>(label->copy());
            stage->empty(1);
            stage->append(label, 0);
        } else {
            // The setters mean the colours of the raised label, even while it is pressed: the blue
            // given as background is found below as the foreground of the makeup, and it becomes
            // the face once the label is raised again.
            label->setForeground(director->color("yellow", 0));
            label->setBackground(director->color("blue", 0));
        }
        const ZenColor* const background = label->makeUp()->foreground(); // a pressed label exchanges its colours
        ZenColor *light, *dark, *sunken;
        ZenComputeReliefColors(background, light, dark, sunken);
        EXPECT_EQ(face(), shown(sunken)) << way;
        label->invert();
        EXPECT_EQ(label->makeUp()->background(), background) << way;
        EXPECT_EQ(face(), shown(background)) << way;
    }
    // The label painted in the last round is still on the stage, raised, with the blue it was
    // given while it was pressed.
    EXPECT_EQ(face(), blue);
}

TEST_F(ReliefLabelTest, AFileKeepsTheColoursOfEachState)
{
    // invert() changes the state and exchanges the colours, while setInverted() changes only the
    // state. Together they give combinations in which the colours do not follow from the state, so
    // a file has to keep both.
    const struct {
        const char* what;
        void (*change)(ZenReliefLabel*);
    } states[] = {{"pressed", [](ZenReliefLabel* label) { label->invert(); }},
                  {"sunken, in its own colours", [](ZenReliefLabel* label) { label->setInverted(1); }},
                  {"raised, in exchanged colours", [](ZenReliefLabel* label) {
                       label->invert();
                       label->setInverted(0);
                   }}};
    for (const auto& state : states) {
        ZenReliefLabel* const label = addLabel("On");
        // The rectangle is kept by value, because the picture is taken again after the label has
        // left the stage.
        const Zen2dRect rect = label->rect();
        state.change(label);
        const auto seen = [&] {
            stage->isViewable();
            return test::Screen().picture(stage->drawable(), 20, 20, int(rect.w), int(rect.h)).pixels;
        };
        const std::vector<test::Rgb> before = seen();
        std::stringstream file;
        stage->save(file);
        stage->empty(1);
        ASSERT_TRUE(stage->read(file, -1));
        stage->drawAll(nullptr, 1);
        // EXPECT_TRUE with the name of the state keeps a failure from printing every pixel.
        EXPECT_TRUE(seen() == before) << state.what;
        stage->empty(1);
    }
}

TEST_F(ReliefLabelTest, ABoxWithoutTextIsCopiedAndSavedAsItLooks)
{
    auto* const box = new ZenReliefRectangle(director.get(), {20, 20, 60, 40}, thickness, paint("#C08040"));
    stage->append(box, 0);
    const auto seen = [this] {
        stage->isViewable();
        return test::Screen().picture(stage->drawable()).pixels;
    };
    const std::vector<test::Rgb> narrow = seen();
    // The new thickness must show at once, without a call to redraw. Like the missing border it
    // differs from what the box was built with, so the copy and the file cannot pass with the
    // first values.
    box->setThickness(8);
    EXPECT_NE(seen(), narrow);
    box->border(0);
    const std::vector<test::Rgb> before = seen();

    ZenActor* const copy = box->copy();
    stage->empty(1);
    stage->append(copy, 0);
    EXPECT_EQ(seen(), before);

    std::stringstream file;
    stage->save(file);
    stage->empty(1);
    ASSERT_TRUE(stage->read(file, -1));
    stage->drawAll(nullptr, 1);
    EXPECT_EQ(seen(), before);
}

TEST_F(ReliefLabelTest, ABitmapStandsBesideTheTextOrAtItsSideOfTheBox)
{
    ZenBitmap* const bitmap = picture(10, 10);
    bitmap->rectangle(director->makeUpForeground(director->defaultMakeUp(), director->color("blue", 0)), {0, 0, 10, 10},
                      1, nullptr);
    ZenReliefLabel* const label = addLabel("On", bitmap, ZenLeft);
    // The box is stretched to 200 by 40, far wider than its contents, so that beside the text and
    // at the side of the box are different places.
    label->apply2d(ZenCompute2dMatrix(label->rect(), {20, 20, 200, 40}));
    // The inner edge of the right bevel is at 217 and the middle row at 40. The pixel two columns
    // further left belongs to the bitmap only after attach(0) has sent it to the side.
    const int right = 20 + 200 - thickness, middle = 20 + 40 / 2;
    EXPECT_NE(colourAt(right - 2, middle), blue);
    label->attach(0);
    EXPECT_EQ(colourAt(right - 2, middle), blue);
}

TEST_F(ReliefLabelTest, ItIsAsLargeAsItsContents)
{
    const int text = textWidth("Open"), line = lineHeight();
    const int bitmapWidth = 50, bitmapHeight = 40;
    // Width and height are those of the contents, without bevels. The space is added between a
    // text and a bitmap beside or above it, and also when a text stands at a side without a
    // bitmap. In the centre the two lie over each other, so the larger one counts.
    const struct {
        const char* what;
        const char* text;
        bool hasBitmap;
        ZenPosition position;
        int width, height;
    } labels[] = {
        {"text at the left, with space for a bitmap", "Open", false, ZenLeft, text + space, line},
        {"text in the centre", "Open", false, ZenCentre, text, line},
        {"text at the top", "Open", false, ZenTop, text, line + space},
        {"a mnemonic takes no room", "\27Open", false, ZenCentre, text, line},
        {"lines, the wider one marked", "a\nOp\27en", false, ZenCentre, text, 2 * line},
        {"bitmap beside the text", "Open", true, ZenRight, text + space + bitmapWidth, bitmapHeight},
        {"bitmap above the text", "Open", true, ZenBottom, std::max(text, bitmapWidth), line + space + bitmapHeight},
        {"bitmap below the text", "Open", true, ZenCentre, std::max(text, bitmapWidth), bitmapHeight},
        {"bitmap alone", "", true, ZenCentre, bitmapWidth, bitmapHeight},
        {"nothing", nullptr, false, ZenCentre, 0, 0},
    };
    for (const auto& row : labels) {
        const ZenReliefLabel* const label =
            addLabel(row.text, row.hasBitmap ? picture(bitmapWidth, bitmapHeight) : nullptr, row.position);
        const unsigned int bevels = 4 * thickness;
        EXPECT_EQ(label->rect(), Zen2dRect(20, 20, unsigned(row.width) + bevels, unsigned(row.height) + bevels))
            << row.what;
    }
}

TEST_F(ReliefLabelTest, ItShowsATranslationAndKeepsTheKey)
{
    // The translation must be known before the label is made, because the label takes its size
    // from the translated text. label() still returns the key.
    director->messages()->putMessage("Quit", director->language(), "Leave this program", 1);
    const ZenReliefLabel* const label = addLabel("Quit");
    EXPECT_EQ(label->rect().w, unsigned(textWidth("Leave this program")) + 4 * thickness);
    EXPECT_STREQ(label->label(), "Quit");
}

TEST_F(ReliefLabelTest, ALabelWithoutABoxStaysDark)
{
    ZenReliefLabel* const label = addLabel("Plain");
    label->showBackground(0);
    // Without its box the label lets the white window show through.
    EXPECT_EQ(face(), white);
    EXPECT_FALSE(label->setHighlighted(1, {}, 1));
    EXPECT_FALSE(label->isHighlighted());
    // Now the box is there but highlighting is forbidden. Either condition alone has to keep the
    // label dark.
    label->allowHighlight(0);
    label->showBackground(1);
    EXPECT_FALSE(label->setHighlighted(1, {}, 1));
}

TEST_F(ReliefLabelTest, WhatMayNoLongerLightUpGoesDark)
{
    const struct {
        const char* what;
        void (*change)(ZenReliefLabel*);
    } changes[] = {{"highlighting is forbidden", [](ZenReliefLabel* label) { label->allowHighlight(0); }},
                   {"the box comes back", [](ZenReliefLabel* label) {
                        label->showBackground(0);
                        label->showBackground(1);
                    }}};
    ZenReliefLabel* const label = addLabel("Open");
    const test::Rgb dark = face();
    for (const auto& row : changes) {
        // Undoes the prohibition of the first row, or the second could not light the label.
        label->allowHighlight(1);
        // It returns true only if the label was dark, so in the second round it also shows that
        // the first change cleared the state and not just the picture.
        ASSERT_TRUE(label->setHighlighted(1, {}, 1));
        EXPECT_NE(face(), dark);
        row.change(label);
        EXPECT_EQ(face(), dark) << row.what;
    }
}

TEST_F(ReliefLabelTest, ItKeepsItsEdgesInAZoomedWindow)
{
    stage->zoom({3, 2}, 0.5f, 0.5f);
    // One corner has an odd x, one an odd y and one both, so that the half scale meets fractions
    // in either direction. With bevels of 1, an edge that is rounded differently when the label is
    // redrawn would be visible.
    for (const Zen2dPoint corner : {Zen2dPoint(21, 40), Zen2dPoint(40, 81), Zen2dPoint(61, 121)})
        stage->append(new ZenReliefLabel(director.get(), corner, "Open", nullptr, ZenCentre, 1, space, paint("grey")),
                      0);
    const auto picture = [this] {
        stage->isViewable();
        return test::Screen().picture(stage->drawable()).pixels;
    };
    const auto before = picture();
    // Lights all labels and darkens them again, which must restore the first picture. The flag
    // travels as a void pointer, so its const is cast away, but the callback only reads it.
    for (const unsigned long on : {1, 0})
        stage->apply(
            [](ZenActor* label, void* flag) { label->setHighlighted(*static_cast<const unsigned long*>(flag), {}, 1); },
            const_cast<unsigned long*>(&on));
    EXPECT_EQ(picture(), before);
}

TEST_F(ReliefLabelTest, ABoxWithoutRoomShowsNoText)
{
    ZenReliefLabel* const label = addLabel("MMMM");
    // The height of 6 is used up by two bevels of 3. Such a box is drawn flat, so every pixel must
    // have the colour of the background.
    const Zen2dRect flat(20, 20, 60, 2 * thickness);
    label->apply2d(ZenCompute2dMatrix(label->rect(), flat));
    ASSERT_EQ(label->rect(), flat);
    stage->isViewable();
    const test::Picture seen = test::Screen().picture(stage->drawable(), 20, 20, 60, 2 * thickness);
    // An assertion stops at the first wrong pixel instead of reporting up to 360 of them.
    for (const test::Rgb pixel : seen.pixels)
        ASSERT_EQ(pixel, shown(label->makeUp()->background()));

    // A scale of zero would leave nothing, but the label keeps at least one pixel in each
    // direction.
    label->apply2d(Zen2dMatrix(0, 0));
    EXPECT_EQ(label->rect().w, 1u);
    EXPECT_EQ(label->rect().h, 1u);
}

TEST_F(ReliefLabelTest, ACopyKeepsTheBitmapAlive)
{
    ZenBitmap* const bitmap = picture(20, 10);
    ZenReliefLabel* const label = addLabel("Open", bitmap);
    const std::unique_ptr<ZenActor> copy(label->copy());
    // One lock is held for the label and one for its copy, so deleting either leaves the bitmap to
    // the other.
    EXPECT_EQ(bitmap->locks(), 2u);
    delete label;
    EXPECT_EQ(bitmap->locks(), 1u);
    // Gives back the last lock while the copy still lives. The bitmap must not be used after this
    // line.
    static_cast<ZenReliefLabel*>(copy.get())->setBitmap(nullptr);
}

TEST_F(ReliefLabelTest, MakeupsAreGivenBack)
{
    const auto makeUps = [&] { return director->state().makeUps.makeUps().size(); };
    // Counted before addLabel, because paint() already asks the director for a makeup.
    const std::size_t before = makeUps();
    ZenReliefLabel* const label = addLabel("Open");
    for (const char* color : {"blue", "green", "blue"})
        label->setBackground(director->color(color, 0));
    label->invert();
    // Shows that the count does rise, so that the equality after the deletion means something.
    EXPECT_GT(makeUps(), before);
    delete label;
    EXPECT_EQ(makeUps(), before);
}

TEST_F(ReliefLabelTest, AClickOnItCallsTheApplication)
{
    struct Count : ZenCallback {
        unsigned long activate(ZenActor*) override { return ++calls; }
        unsigned long calls = 0;
    };
    Count* const count = new Count;
    ZenReliefLabel* const label = addLabel("Open");
    label->setCallback(count);
    pointer.move(stage->drawable(), 25, 25);
    pointer.press();
    // The release has to wait until the press has been handled, or the pressed state could be
    // missed.
    EXPECT_TRUE(waitUntil([&] { return label->isInverted(); }));
    pointer.release();
    EXPECT_TRUE(waitUntil([&] { return count->calls == 1; }));
    EXPECT_FALSE(label->isInverted());
}
