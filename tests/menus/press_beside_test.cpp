#include "menus/menus.h"

#include <zen/combo_box.h>

namespace {

// Windows that note which presses and releases they hear, and a list and a menu bar to open.
class PressBesideTest : public MenuTest {
protected:
    PressBesideTest() : inner(new ZenStage(stage, {170, 100, 100, 80}, 1)), other(openStage({500, 100, 100, 100}))
    {
        (new ZenStage(stage, {170, 30, 100, 60}, 1))->setSensitive(0);
        static const char* const labels[] = {"File", "Edit"};
        bar = new ZenMenuBar(director.get(), Zen2dRect(0, 0, 300, 24), 2, labels, 2, nullptr);
        stage->append(bar, 0);
        bar->setSubMenu(0, makeMenu());
        stage->append(
            new ZenComboBox(director.get(), {10, 40, 100, 24}, "File", 2, labels, nullptr, ZenRight, 4, 2, nullptr), 0);
        stage->setName("stage");
        inner->setName("inner");
        other->setName("other");
        for (ZenStage* const window : {stage, inner, other})
            window->onInput(listen, &heard);
        dispatch();
    }

    static void listen(ZenView* view, const ZenEvent& event, void* heard)
    {
        const char* const what = event.type == ZenButtonDown   ? " press;"
                                 : event.type == ZenMultiClick ? " double;"
                                 : event.type == ZenButtonUp   ? " release;"
                                                               : nullptr;
        if (what)
            *static_cast<std::string*>(heard) += view->name() + std::string(what);
    }

    ZenStage *const inner, *const other;
    ZenMenuBar* bar;
    std::string heard;
};

} // namespace

TEST_F(PressBesideTest, IsHeardOnceByTheWindowUnderThePointer)
{
    const Zen2dPoint arrow(102, 52), label(15, 12);
    const struct {
        const char* what;
        Zen2dPoint opens, place; // in the stage, and on the screen
        const char* window;      // empty: none that answers
    } cases[] = {{"a list, in its own window", arrow, {390, 150}, "stage"},
                 {"a list, in a window inside", arrow, {320, 250}, "inner"},
                 {"a list, in another window", arrow, {550, 150}, "other"},
                 {"a list, in an insensitive window", arrow, {320, 160}, ""},
                 {"a list, beside all windows", arrow, {900, 700}, ""},
                 {"a menu bar, in its own window", label, {390, 150}, "stage"},
                 {"a menu bar, in a window inside", label, {320, 250}, "inner"},
                 {"a menu bar, in another window", label, {550, 150}, "other"},
                 {"a menu bar, beside all windows", label, {900, 700}, ""}};
    for (const bool isQuick : {false, true}) // a quick user clicks again before the program has answered
        for (const auto& c : cases) {
            click(c.opens.x, c.opens.y);
            pointer.move(c.place.x, c.place.y);
            dispatch();
            heard.clear();
            director->setDoubleClickPeriod(30000);
            for (int i = 0; i < 2; ++i) {
                pointer.click();
                if (!isQuick)
                    dispatch();
            }
            dispatch();
            director->setDoubleClickPeriod(0);
            std::string expected;
            for (const char* const what : {" press;", " release;", " double;", " release;"})
                expected += *c.window ? c.window + std::string(what) : "";
            EXPECT_EQ(heard, expected) << c.what << (isQuick ? ", quickly" : "");
        }
}

TEST_F(PressBesideTest, OnTheArrowOfTheListIsFollowedByItsRelease)
{
    click(102, 52);
    heard.clear();
    press(102, 52); // closes the list
    pointer.move(other->drawable(), 50, 50);
    release();
    EXPECT_EQ(heard, "stage press;stage release;");
}

TEST_F(PressBesideTest, IsHeardAlsoWhenItsMenuBarIsDeletedMeanwhile)
{
    struct Deleting : ZenMenuBarRole {
        void unSelect(ZenStage*, ZenMenuBar* bar, unsigned short) override { delete bar; }
    };
    bar->setRole(new Deleting); // belongs to the director from now on
    click(15, 12);
    heard.clear();
    pointer.move(inner->drawable(), 50, 50);
    pointer.click();
    dispatch();
    EXPECT_EQ(heard, "inner press;inner release;");
    EXPECT_FALSE(director->grabView());
}
