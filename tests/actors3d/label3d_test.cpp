/*
 * Tests a text label of a 3D world through the values it reports and the pixels it leaves on the
 * screen. The base fixture brings the director, the theater and the scene; this one adds two
 * make-ups, one for strokes and one built on it with a font of outlines. Tests that count or
 * compare pixels take the outlines, while those that measure, pick or edit take the strokes. The
 * helper appends a label to the theater, and a test then changes it and looks again.
 */
#include "scene3d/world.h"

#include <zen/font.h>
#include <zen/label3d.h>

#include <sstream>

namespace {

class Label3dTest : public WorldTest {
protected:
    Label3dTest() :
        strokes(director->makeUpForeground(director->defaultMakeUp(), director->color("white", 0))),
        outlines(director->makeUpVectorialFont(strokes, director->vfont("Stencil.bez")))
    {
    }

    Zen3dLabel* add(const Zen3dPoint& origin, const char* text, ZenMakeUp* makeUp)
    {
        auto* const label = new Zen3dLabel(director.get(), origin, text, makeUp);
        // pixels() counts exact matches of a colour, so letters shaded by a light would drop out
        // of the count.
        label->lightOn(0);
        theater->append(label, 0);
        return label;
    }

    int pixels(const test::Rgb& colour) const
    {
        scene->window()->isViewable(); // the server answers when it has drawn all
        const std::vector<test::Rgb> all = test::Screen().picture(scene->window()->drawable()).pixels;
        return static_cast<int>(std::ranges::count(all, colour));
    }

    // Must stay declared before outlines: members are initialised in the order of their
    // declaration, and outlines is built from this one.
    ZenMakeUp* const strokes;
    ZenMakeUp* const outlines;
};

} // namespace

TEST_F(Label3dTest, LettersAreFilledAtOneHeightOnly)
{
    Zen3dLabel* const label = add({-0.5f, 0, 0}, "HH", outlines);
    const int filled = pixels({255, 255, 255});
    // A blank picture would pass the EXPECT_NEAR below, as 0 is near 0 with a tolerance of 0,
    // hence this floor.
    EXPECT_GT(filled, 30);
    label->setHeight(0.101f);
    // Letters of another height are outlines, with both sides of each stroke.
    EXPECT_GT(pixels({255, 255, 255}), filled);
    label->setHeight(0.1f);
    label->setBaseVector({0, 1, 0}); // after a quarter turn, the letters have as much ink
    label->setUpVector({-1, 0, 0});
    EXPECT_NEAR(pixels({255, 255, 255}), filled, filled / 4);
    // The range takes in both letters, so no white may be left, and about the same ink must turn
    // up in the colour of the selection.
    label->setSelection(0, 2);
    EXPECT_EQ(pixels({255, 255, 255}), 0);
    EXPECT_NEAR(pixels({255, 0, 255}), filled, filled / 4);
}

TEST_F(Label3dTest, LargeLettersAreFilledAsSmallOnes)
{
    Zen3dLabel* const label = add({0, 0, 0}, "be", outlines);
    // Six times the height of 0.1 is 0.6, the height set directly below. The origin at zero keeps
    // the label in place under the scale.
    label->scale(6, 6, 1, 0);
    const std::vector<test::Rgb> enlarged = picture();
    label->scale(1, 1, 1, 0);
    _ZenFilledBezierHeight_ = 0.6f;
    label->setHeight(_ZenFilledBezierHeight_);
    // EXPECT rather than ASSERT, because the test must go on to put the global height back; other
    // tests count on letters filled at 0.1.
    EXPECT_TRUE(picture() == enlarged);
    _ZenFilledBezierHeight_ = 0.1f;
}

TEST_F(Label3dTest, FilledLettersLieOverTheFaceThatTheyAreWrittenOn)
{
    Zen3dLabel* const label = add({-0.2f, 0, 0}, "HH", outlines);
    // Label and tile get the same scale and rotation, so the letters keep their place relative to
    // the face.
    const auto turn = [](ZenActor* actor) {
        actor->scale(3, 3, 1, 0);
        actor->rotate({0, 0, 0}, {1, 1, 0}, 50, 1);
    };
    turn(label);
    const int alone = pixels({255, 255, 255});
    EXPECT_GT(alone, 100);
    turn(addTile("blue"));
    // The count is exact: one white pixel lost behind the tile fails the test.
    EXPECT_EQ(pixels({255, 255, 255}), alone);
}

TEST_F(Label3dTest, CharactersFollowTheirPath)
{
    Zen3dLabel* const label = add({0, 0, 0}, "AB", strokes);
    label->setHeight(1);
    const ZenVectorialFont& font = *strokes->vfont();
    // Widths in font units, divided by the font's height, are widths at the label height of 1.
    const float a = font.width('A') / font.height(), b = font.width('B') / font.height();
    EXPECT_FLOAT_EQ(label->labelWidth(), a + b);
    label->setSpacingFactor(0.5f);
    // Two characters have one gap between them, which adds 0.5 times the height of 1.
    EXPECT_FLOAT_EQ(label->labelWidth(), a + b + 0.5f);
    EXPECT_EQ(label->getOrigin(), Zen3dPoint());
    label->setHorizontalAlignment(ZenHAlignRight);
    EXPECT_FLOAT_EQ(label->getOrigin().x, -(a + b + 0.5f));
    label->setLabelPath(ZenPathDown);
    // Downwards, each of the two characters takes the full distance from top line to bottom line,
    // again with one gap of 0.5.
    EXPECT_FLOAT_EQ(label->labelHeight(), 2 * (font.topLine() - font.bottomLine()) + 0.5f);
    EXPECT_GT(label->bbox3d(0).size.y, label->bbox3d(0).size.x);
    label->setUpVector({0, 0, 1}); // an up vector that cannot be used changes nothing
    EXPECT_GT(label->bbox3d(0).size.y, label->bbox3d(0).size.x);
}

TEST_F(Label3dTest, CharactersAreFoundUnderThePointer)
{
    Zen3dLabel* const label = add({-0.9f, 0, 0}, "I I", strokes);
    label->setHeight(0.5f);
    // Scans one row of the view from the left and returns the first x that hits the character, or
    // -1 if none of the 200 does.
    const auto at = [&](short character) {
        int x = -1; // where the stroke of the character is
        for (int i = 0; i < 200 && x < 0; ++i)
            if (label->pointToPosition({i, 85}, scene) == character)
                x = i;
        return x;
    };
    const int first = at(0), last = at(2);
    EXPECT_GE(first, 0);
    EXPECT_GT(last, first + 10);
    // Character 1 is the blank, which has no stroke to hit.
    EXPECT_EQ(at(1), -1);
    EXPECT_TRUE(label->contains3d({last, 85}, scene));
    EXPECT_EQ(director->pick3dRecord().first, 2);
    EXPECT_FALSE(label->contains3d({(first + last) / 2, 85}, scene));
    label->setTextPosition(2);
    label->visibleChar(1);
    // Positions count from the start of the whole text, so the character shown first still answers
    // as 2.
    EXPECT_EQ(label->pointToPosition({first, 85}, scene), 2); // now at the place of the first character
}

TEST_F(Label3dTest, TextIsEdited)
{
    Zen3dLabel label(director.get(), {}, "abcdef", strokes);
    // The end of the range is exclusive: 1 to 4 covers b, c and d, which leaves "aef".
    label.setSelection(1, 4);
    label.removeSelection();
    EXPECT_STREQ(label.getLabel(), "aef");
    label.removeSelection(); // nothing is selected
    EXPECT_STREQ(label.getLabel(), "aef");
    label.setLabel("");
    EXPECT_GT(label.bbox3d(0).size.y, 0); // the height of the cursor
    EXPECT_EQ(label.getOrigin(), Zen3dPoint());

    label.setLabel("abcdef");
    label.visibleChar(3);
    label.setTextPosition(6); // behind the whole text, where the cursor stands
    label.setCursorPosition(6);
    EXPECT_FLOAT_EQ(label.bbox3d(0).origin.x, 0);
}

TEST_F(Label3dTest, IsMeasuredBeforeItsTheaterHearsOfIt)
{
    struct Hook : ZenTheaterHook {
        explicit Hook(float& width) : width(width) {}
        // Measured inside the notification itself: a label that told its theater before it
        // measured the new text would give the old width here.
        void contents() override { width = theater()->contentsBBox(0).size.x; }
        float& width;
    };
    Zen3dLabel* const label = add({}, "a", strokes);
    float width = 0;
    theater->install(new Hook(width));
    label->setLabel("a longer text");
    EXPECT_GT(width, 0);
    EXPECT_EQ(width, label->bbox3d(1).size.x);

    label->beginDrawing(1); // the application gives up this batch of changes
    theater->abortDrawing();
    const float before = label->bbox3d(1).size.y;
    label->setHeight(0.5f);
    EXPECT_GT(label->bbox3d(1).size.y, before);
}

TEST_F(Label3dTest, ComesBackFromAFile)
{
    // The quotes within the text have to survive being written to the file and read again.
    Zen3dLabel* const label = add({-0.5f, 0.2f, 0}, "say \"A\"", outlines);
    label->setLabelPath(ZenPathLeft);
    label->setTextPosition(2);
    label->visibleChar(3);
    std::ostringstream file;
    theater->save(file);
    const std::string text = file.str();
    const std::unique_ptr<ZenActor> copy(label->copy());
    EXPECT_EQ(copy->bbox3d(0), label->bbox3d(0));
    theater->empty(1);
    std::istringstream in(text);
    EXPECT_TRUE(theater->read(in, -1));
    std::ostringstream again;
    theater->save(again);
    EXPECT_EQ(again.str().substr(again.str().find('\n')), text.substr(text.find('\n'))); // the first line has the date

    theater->empty(1);
    std::string damaged = text;
    // Both words have ten characters, so only the key is spoilt and the rest of the file keeps its
    // layout.
    damaged.replace(damaged.find("alignmentV"), 10, "alignmentX");
    std::istringstream rest(damaged);
    theater->read(rest, -1);
    EXPECT_NE(messages().find("Zen3dLabel : ZenIStream : Bad key (alignmentV alignmentX).\n"), std::string::npos);
}
