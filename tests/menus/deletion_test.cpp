/*
 * Deletes gadgets, their window or the whole display from inside a redraw and checks that the
 * change that caused the redraw still comes to its end. A hook on a stage counts redraws down and
 * then deletes. deleteDuring() builds a fresh gadget for each round, arms the hook, makes the
 * change and cleans up, going one redraw further each time. Events go straight to the gadget's
 * role and not through the server, so they are handled before the change returns. The last test
 * deletes the display before its gadgets.
 */
#include "gadgets/controls.h"

#include <zen/combo_box.h>
#include <zen/decor_roles.h>
#include <zen/folder.h>
#include <zen/frame.h>
#include <zen/menu_bar.h>
#include <zen/outline.h>
#include <zen/popup_menu.h>
#include <zen/scroll_bar.h>
#include <zen/string_list.h>

namespace {

// Deletes something when a stage was drawn for the nth time.
struct Deletion : ZenStageHook {
    // The count reaches 0 before the action runs, so redraws that the deletion itself causes
    // cannot start it a second time.
    void afterDraw(const ZenCanvas*, const Zen2dMatrix*, const Zen2dRegion*) override
    {
        if (left > 0 && --left == 0)
            action();
    }
    // The hooks are local variables of the functions that install them, so the stage must not
    // delete them.
    unsigned long deletedByStage() const override { return 0; }

    int left = 0;
    std::function<void()> action;
};

// Each change is tried again and again: a hook deletes the gadget or its window at the first redraw that it brings,
// then at the second, and so on until it brings no more.
class DeletionTest : public ControlTest {
protected:
    template<class Gadget>
    struct Change {
        const char* what;
        // Runs with the hook armed, so the gadget may be gone before it returns; a change of
        // several steps has to watch for that.
        std::function<void(Gadget*)> make;
    };

    // The last argument names the stage whose redraws count, which need not be the one that is
    // deleted. A change that brings two redraws takes three rounds: the hook deletes at the first,
    // then at the second, and in the third it waits in vain, which ends the loop.
    template<class Gadget>
    void deleteDuring(const std::vector<Change<Gadget>>& changes, const std::function<Gadget*()>& build,
                      const std::function<ZenStage*(Gadget*)>& drawn)
    {
        for (const Change<Gadget>& change : changes)
            for (const bool takesWindow : {false, true})
                for (int redraw = 1;; ++redraw) {
                    SCOPED_TRACE(std::string(change.what) + (takesWindow ? ", window, redraw " : ", gadget, redraw ") +
                                 std::to_string(redraw));
                    Gadget* const gadget = build();
                    Deletion hook;
                    hook.action = [&] {
                        // The pointer is cleared before the destructor runs, and a null stage
                        // tells the clean-up below to open another window.
                        if (takesWindow)
                            delete std::exchange(stage, nullptr);
                        else
                            delete gadget;
                    };
                    drawn(gadget)->install(&hook);
                    // Armed only now, so that the redraws of building do not count.
                    hook.left = redraw;
                    change.make(gadget);
                    const bool happened = hook.left == 0;
                    // In the last round the count is still above 0, and a redraw during the
                    // clean-up could set off the action there.
                    hook.left = 0;
                    if (!stage)
                        stage = openStage({100, 100, 300, 200});
                    stage->empty(1);
                    stage->toStage(nullptr);
                    // A redraw that was cut short must not leave the stage believing that it is
                    // still drawing.
                    EXPECT_FALSE(stage->isDrawing());
                    if (!happened)
                        break;
                }
    }

    void send(ZenActor* actor, ZenEventType type, int x, int y, unsigned short code = ZenButton1)
    {
        ZenEvent event;
        event.type = type;
        event.code = code;
        event.x = x;
        event.y = y;
        event.rootX = x + 100;
        event.rootY = y + 100;
        if (ZenRole* const role = actor->getRole())
            role->input2d(actor, event, stage);
    }
    void send(ZenActor* actor, std::initializer_list<ZenEventType> types, Zen2dPoint at) // while it is there
    {
        const ZenWatch<ZenActor> exists(actor);
        for (const ZenEventType type : types) {
            // Each event of the sequence may delete the actor, so the watch is asked before the
            // next one is sent.
            if (exists)
                send(actor, type, at.x, at.y);
            // A sequence moves to the right: (100, 25) is followed by (103, 25) and (106, 25), so
            // that a drag has some way to go.
            at.x += 3;
        }
    }
};

constexpr const char* kRows[] = {"Anna", "Ben", "Clara", "Dora", "Emil", "Fritz", "Gerd", "Hanna", "Ida", "Jan"};

} // namespace

TEST_F(DeletionTest, OfAListInTheMiddleOfItsRedraws)
{
    const auto build = [this] {
        auto* const list =
            new ZenStringList(director.get(), {20, 20, 120, 90}, 10, kRows, nullptr, ZenRight, 2, 4, nullptr);
        list->showScrollBar(ZenVertical);
        list->showScrollBar(ZenHorizontal);
        list->exclusive(1);
        list->setSelectedItem(1, 1);
        stage->append(list, 0);
        return list;
    };
    deleteDuring<ZenStringList>(
        {{"another choice", [](ZenStringList* list) { list->setSelectedItem(0, 1); }},
         {"out of sight", [](ZenStringList* list) { list->ensureVisible(9); }},
         {"other rows", [](ZenStringList* list) { list->setLabels(3, kRows, nullptr); }},
         {"bars", [](ZenStringList* list) { list->adjustScrollbar(); }},
         {"under the pointer",
          [](ZenStringList* list) {
              list->setHighlighted(1, {60, 30}, 1);
          }},
         {"click", [this](ZenStringList* list) { send(list, ZenButtonDown, 60, 30); }},
         {"double click", [this](ZenStringList* list) { send(list, ZenMultiClick, 60, 30); }},
         {"key", [this](ZenStringList* list) { send(list, ZenKeyDown, 60, 30, ZenKeyDownArrow); }},
         {"letter", [this](ZenStringList* list) { send(list, ZenKeyDown, 60, 30, 'H'); }},
         {"bar", [this](ZenStringList* list) { send(list, ZenButtonDown, 132, 58); }}},
        build, [](ZenStringList* list) { return list->getStage(); });
}

TEST_F(DeletionTest, OfAComboBoxWhileSomethingIsChosen)
{
    const auto build = [this] {
        auto* const box =
            add(new ZenComboBox(director.get(), {20, 20, 140, 24}, "Ben", 10, kRows, nullptr, ZenRight, 4, 2, nullptr));
        // Opens the list, whose window the second run below watches.
        send(box, ZenButtonDown, 152, 32);
        stage->setHighlighted({152, 32}, box);
        return box;
    };
    // The point (60, 80) lies 36 pixels below the box, over the open list, yet it is the box's own
    // role that receives these events.
    const std::vector<Change<ZenComboBox>> changes = {
        {"pointing", [this](ZenComboBox* box) { send(box, ZenPointerMoved, 60, 80, 0); }},
        {"a press", [this](ZenComboBox* box) { send(box, ZenButtonDown, 60, 80); }},
        {"a double click", [this](ZenComboBox* box) { send(box, ZenMultiClick, 60, 80); }},
        {"the arrow", [this](ZenComboBox* box) { send(box, ZenButtonDown, 152, 32); }},
        {"a key", [this](ZenComboBox* box) { send(box, ZenKeyDown, 60, 80, ZenKeyDownArrow); }},
        {"return", [this](ZenComboBox* box) { send(box, ZenKeyUp, 60, 80, '\r'); }}};
    deleteDuring<ZenComboBox>(changes, build, [](ZenComboBox* box) { return box->getStage(); });
    // The same changes again, with the hook on the list's own window; the action still deletes the
    // box or the stage that holds it.
    deleteDuring<ZenComboBox>(changes, build, [](ZenComboBox* box) { return box->listStage(); });
}

TEST_F(DeletionTest, OfAFolderThatTurnsToAnotherPage)
{
    const auto build = [this] {
        auto* const folder = add(new ZenFolder(director.get(), {20, 10, 240, 170}, nullptr));
        folder->setLabels(3, kRows);
        return folder;
    };
    const auto turn = [this](ZenFolder* folder) {
        const Zen2dRect tab = folder->indexBBox(1, nullptr);
        // A release alone turns the page; the point is counted from the corner of the second tab,
        // wherever that tab lies.
        send(folder, ZenButtonUp, tab.x + 12, tab.y + 20);
    };
    deleteDuring<ZenFolder>({{"a click", turn}}, build, [](ZenFolder* folder) { return folder->getStage(); });
}

TEST_F(DeletionTest, OfAFrameInTheMiddleOfItsRedraws)
{
    const auto build = [this] {
        auto* const frame = new ZenFrame(director.get(), {10, 10, 200, 150}, 1, nullptr);
        frame->showDecoration(7);
        frame->showTitleBar("Title", 22);
        frame->showScrollBars(1, 1, ZenBottom, ZenLeft, 16);
        stage->append(frame, 0);
        frame->getInteriorStage()->append(new TestActor(director.get(), {0, 0, 400, 400}, "red"), 0);
        return frame;
    };
    const std::vector<Change<ZenFrame>> changes = {
        {"under the pointer",
         [](ZenFrame* frame) {
             frame->setHighlighted(1, {13, 13}, 1);
         }},
        {"hidden", [](ZenFrame* frame) { frame->setVisible(0); }},
        {"colour", [this](ZenFrame* frame) { frame->setBackground(director->color("blue", 0)); }},
        {"icon", [](ZenFrame* frame) { frame->iconify(1); }},
        {"size",
         [](ZenFrame* frame) {
             frame->apply2d(ZenCompute2dMatrix({10, 10, 200, 150}, {10, 10, 250, 180}));
         }},
        {"no bars", [](ZenFrame* frame) { frame->hideScrollBars(1, 1); }},
        {"wider bars", [](ZenFrame* frame) { frame->showScrollBars(1, 1, ZenBottom, ZenLeft, 20); }},
        {"no title", [](ZenFrame* frame) { frame->hideTitleBar(); }},
        {"scrolled", [](ZenFrame* frame) { frame->getInteriorStage()->translate(-50, -50); }},
        {"emptied", [](ZenFrame* frame) { frame->getInteriorStage()->empty(1); }},
        {"zoomed",
         [this](ZenFrame*) {
             stage->zoom({0, 0}, 1.5f, 1.5f);
         }},
        {"bar", [this](ZenFrame* frame) { send(frame, ZenButtonDown, 194, 100); }},
        {"title",
         [this](ZenFrame* frame) {
             send(frame, {ZenButtonDown, ZenButtonDragged, ZenButtonUp}, {100, 25});
         }},
        {"border whose release is lost",
         [this](ZenFrame* frame) {
             // The second press comes without a release before it; by then the pointer has gone
             // from x 12 to 18.
             send(frame, {ZenButtonDown, ZenButtonDragged, ZenButtonDown, ZenButtonDragged, ZenButtonUp}, {12, 12});
         }},
        {"border without a live view",
         [this](ZenFrame* frame) {
             auto* const role = static_cast<ZenDecorReshapeRole*>(ZenGetRole("DecorReshape"));
             frame->setRole(role);
             role->live = 0;
             send(frame, {ZenButtonDown, ZenButtonDragged, ZenButtonUp}, {12, 12});
             // The role does not go with the frame, so the switch must be set back even when the
             // frame was deleted on the way, or the later changes would run without the live view.
             role->live = 1;
         }},
        {"with its window",
         [this](ZenFrame* frame) {
             // Lets the frame's size follow the window in both directions, so that the resize
             // reported below reaches it.
             for (const ZenPosition size : {ZenHorizontal, ZenVertical})
                 frame->setAttachment(size, ZenElastic, 0);
             stage->handleResize(stage->bbox(), {100, 100, 500, 400});
         }},
        {"into a zoomed window", [this](ZenFrame* frame) {
             const ZenWatch<ZenActor> exists(frame);
             const std::unique_ptr<ZenStage> other(openStage({500, 100, 300, 200}));
             other->zoom({0, 0}, 1.5f, 1.5f);
             // append() takes the frame over from the window where it still stands, which can
             // redraw and so delete it; hence the same question again before it is removed.
             if (exists)
                 other->append(frame, 0);
             if (exists)
                 other->remove(frame, 1);
         }}};
    deleteDuring<ZenFrame>(changes, build, [](ZenFrame* frame) { return frame->getStage(); });
    deleteDuring<ZenFrame>(changes, build, [](ZenFrame* frame) { return frame->getInteriorStage(); });
}

TEST_F(DeletionTest, OfTheDisplayWhileItemsGo)
{
    const std::pair<const char*, std::function<std::function<void()>()>> changes[] = {
        {"a bar",
         [this] {
             auto* const bar = new ZenMenuBar(director.get(), {10, 10, 200, 24}, 1, kRows, 2, nullptr);
             bar->setSubMenu(0, new ZenPopupMenu(director.get(), 3, kRows, 2, nullptr));
             stage->append(bar, 0);
             return [bar] { bar->setLabels(2, kRows); };
         }},
        {"a menu", [this] {
             auto* const menu = new ZenPopupMenu(director.get(), 1, kRows, 2, nullptr);
             menu->getItem(0)->setMenu(new ZenPopupMenu(director.get(), 3, kRows, 2, nullptr), 0);
             stage->append(menu, 0);
             return [menu] { menu->setLabels(2, kRows); };
         }}};
    for (const auto& [what, build] : changes) {
        SCOPED_TRACE(what);
        // build() returns the change as a function, so that the gadget is complete before the hook
        // is installed.
        const std::function<void()> change = build();
        Deletion hook;
        hook.action = [this] { director.reset(); };
        stage->install(&hook);
        hook.left = 1;
        change();
        // A director that is still there would mean that the change never redrew the stage.
        EXPECT_EQ(director, nullptr);
        // The next pass needs a new display and a new window, as the old stage cannot be used
        // without its director.
        start();
        stage = openStage({100, 100, 300, 200});
    }
}

TEST_F(DeletionTest, OfGadgetsAfterTheirDisplay)
{
    ZenDirector* const all = director.get();
    const Zen2dRect rect(10, 10, 120, 60);
    auto* const picture = new ZenBitmap(all->rootCanvas(), 16, 16, all->depth());
    auto* const frame = new ZenFrame(all, rect, 1, nullptr);
    frame->showDecoration(7);
    frame->showTitleBar("Title", 22);
    std::vector<std::unique_ptr<ZenActor>> gadgets;
    for (ZenActor* const gadget : std::initializer_list<ZenActor*>{
             new TestActor(all, rect, "red"), frame,
             new ZenReliefLabel(all, rect, "Label", picture, ZenCentre, 2, 4, nullptr),
             new ZenScrollBar(all, rect, ZenVertical, 2, nullptr), new ZenMenuBar(all, rect, 10, kRows, 2, nullptr),
             new ZenPopupMenu(all, 10, kRows, 2, nullptr),
             new ZenStringList(all, rect, 10, kRows, nullptr, ZenRight, 2, 4, nullptr),
             new ZenComboBox(all, rect, "Anna", 10, kRows, nullptr, ZenLeft, 8, 2, nullptr),
             new ZenFolder(all, rect, nullptr)}) {
        gadgets.emplace_back(gadget);
        stage->append(gadget, 0);
        // Lets the gadget appear once, so that it has used the display before it is taken off the
        // stage; the 0 below leaves it to the vector.
        dispatch();
        stage->remove(gadget, 0);
    }
    // From here on the destructors of the gadgets must manage without a display, and the plain
    // pointer taken at the start dangles.
    director.reset();
    gadgets.clear();
    EXPECT_EQ(TestActor::alive, 0);
}
