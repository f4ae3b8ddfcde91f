/*
 * Checks that the toolkit survives when an application deletes an actor, a mode, a view, a window
 * or the whole display from inside a call that the toolkit makes to it. Each row of a table fills
 * a Place and then either receives mouse and key events or applies a change of its own. The
 * fixture installs hooks and a callback that share one countdown, and the call that brings it to
 * zero carries out the deletion. Place holds its objects by watches, which turn null when an
 * object dies, so that later steps and the final clean-up can tell what is left. Few results are
 * compared; a fault shows itself as a crash.
 */
#include "display/silent.h"

#include <zen/zen.h>

#include <sstream>
#include <utility>

// Each row is done many times. Its steps call the application through hooks and callbacks. In the first round the first
// of these calls deletes something, in the second round the second call does, and so on until there are no more calls.

namespace {

// A window, the actor that is in use there, and perhaps a view of a 3D world.
struct Place {
    // A plain pointer, unlike the watches below: make() sets it again for each round, and it must
    // not be used after the display has been deleted.
    ZenDirector* director;
    ZenWatch<ZenView> window;
    ZenWatch<ZenActor> actor, view;
    ZenWatch<ZenCast> world;
    ZenWatch<ZenActor> orphan; // an actor on no stage, as a link is once one of its ends is deleted
    // Stays true when the world has been deleted, so it tells the kind of row and not whether a
    // theater exists.
    bool is3d = false;

    // The watches hold base classes. The casts in these three are right because make() and
    // addSolid() store just these types, and a null watch gives a null pointer.
    ZenStage* stage() const { return static_cast<ZenStage*>(window.get()); }
    ZenScene* scene() const { return static_cast<ZenScene*>(view.get()); }
    ZenTheater* theater() const { return static_cast<ZenTheater*>(world.get()); }
    // The theater's mode for the view comes first, then the stage's. Once the view or the theater
    // is gone, a 3D row therefore falls back to the stage, and without a window the result is
    // null, which may be deleted without effect.
    ZenProducer* mode() const
    {
        return theater() && scene() ? theater()->getProducer(scene()) : stage() ? stage()->producer() : nullptr;
    }
};

using Step = std::function<void(Place&)>;

// If change is set, points is not used. A row without a change needs at least one point, because
// the keys are sent at points[0].
struct Row {
    const char* what;
    Step make;
    std::vector<Zen2dPoint> points = {}; // where the user presses, drags and types
    Step change = nullptr;               // or what the application does
};

// GoogleTest finds this by the argument's type and prints the row's name instead of its bytes.
void PrintTo(const Row& row, std::ostream* out)
{
    *out << row.what;
}

// Callers pass a count along with this array; it must not exceed the ten names.
constexpr const char* kLabels[] = {"Anna", "Ben", "Clara", "Dora", "Emil", "Fritz", "Gerd", "Hanna", "Ida", "Jan"};
constexpr Zen2dRect kBox(20, 20, 120, 60), kBar(20, 20, 120, 16);

// The actor added last becomes the one that the row is about. addLinkInFrame() uses this to move
// on from the frame to a label.
void add(Place& p, ZenActor* actor)
{
    p.actor = actor;
    p.stage()->append(actor, 0);
}

// The arguments are captured by value, as the step runs long after this call returns and once in
// each round, with a new gadget each time.
template<class Gadget, class... Arguments>
Step gadget(Arguments... arguments)
{
    return [=](Place& p) { add(p, new Gadget(p.director, arguments...)); };
}

// The label is on no stage yet; the caller decides where it goes.
ZenActor* newLabel(const Place& p, const Zen2dRect& rect)
{
    return new ZenReliefLabel(p.director, rect, "Label", nullptr, ZenCentre, 2, 2, nullptr);
}

// Adds an actor with a role that no other actor has, so that the director deletes the role.
template<class Role>
Role* addWithRole(Place& p)
{
    auto* const role = new Role;
    add(p, newLabel(p, kBox));
    p.actor->setRole(role);
    return role;
}

// The step discards the role that addWithRole() returns. A row that must alter the role, such as
// MovedOutline, calls that function itself.
template<class Role>
Step withRole()
{
    return addWithRole<Role>;
}

ZenPopupMenu* newMenu(const Place& p)
{
    auto* const menu = new ZenPopupMenu(p.director, 5, kLabels, 2, nullptr);
    // Item 1 opens a second menu, so that a deletion can also strike while a submenu is involved.
    menu->getItem(1)->setMenu(new ZenPopupMenu(p.director, 3, kLabels, 2, nullptr), 0);
    return menu;
}

void addMenu(Place& p)
{
    add(p, newMenu(p));
}

void addMenuBar(Place& p)
{
    auto* const bar = new ZenMenuBar(p.director, kBox, 3, kLabels, 2, nullptr);
    bar->setSubMenu(0, newMenu(p));
    add(p, bar);
}

// An application's own selection, which calls it each time.
template<class Role, class Menu>
struct Telling : Role {
    void select(ZenStage* stage, Menu* menu, unsigned short index) override
    {
        // The base class may already call the application, which may delete the menu. The watch
        // tells whether there is still a menu to hand to the callback.
        const ZenWatch<ZenActor> exists(menu);
        Role::select(stage, menu, index);
        if (exists)
            stage->callCallback(menu);
    }
    void unSelect(ZenStage* stage, Menu* menu, unsigned short index) override
    {
        Role::unSelect(stage, menu, index);
        stage->callCallback(menu);
    }
};

void addTellingMenu(Place& p)
{
    addMenu(p);
    p.actor->setRole(new Telling<ZenPopupMenuRole, ZenPopupMenu>);
}

void addTellingMenuBar(Place& p)
{
    addMenuBar(p);
    p.actor->setRole(new Telling<ZenMenuBarRole, ZenMenuBar>);
}

// The menu belongs to the label's role and is not put on the stage, so p.actor is the label and
// not the menu.
void addMenuButton(Place& p)
{
    add(p, newLabel(p, kBox));
    p.actor->setRole(new ZenButtonMenuRole(newMenu(p)));
}

void addFolder(Place& p)
{
    auto* const folder = new ZenFolder(p.director, {20, 10, 240, 170}, nullptr);
    folder->setLabels(3, kLabels);
    add(p, folder);
}

void addList(Place& p)
{
    auto* const list = new ZenStringList(p.director, {20, 20, 120, 90}, 10, kLabels, nullptr, ZenRight, 2, 4, nullptr);
    list->showScrollBar(ZenVertical);
    list->showScrollBar(ZenHorizontal);
    list->exclusive(1);
    // One item is selected from the start, so that a later choice has an earlier one to replace.
    list->setSelectedItem(1, 1);
    add(p, list);
}

void addFrame(Place& p)
{
    auto* const frame = new ZenFrame(p.director, {10, 10, 200, 150}, 1, nullptr);
    frame->showDecoration(7);
    frame->showTitleBar("Title", 22);
    frame->showScrollBars(1, 1, ZenBottom, ZenLeft, 16);
    add(p, frame);
    // At 400 by 400 the label is larger than the frame of 200 by 150, which gives the scroll bars
    // something to scroll.
    frame->getInteriorStage()->append(newLabel(p, {0, 0, 400, 400}), 0);
}

void addFrameForOutlines(Place& p)
{
    auto* const role = new ZenDecorReshapeRole;
    role->live = 0;
    addFrame(p);
    p.actor->setRole(role);
}

// Both ends are the same actor. The stage is a parameter because the link may stand on another
// stage than its end, and then the two can be deleted apart.
void addLink(Place& p, ZenStage* stage, ZenActor* end)
{
    p.orphan = new ZenLinkImage(p.director, end, end, 1, 0.5f, nullptr);
    stage->append(p.orphan.get(), 0);
}

void addLinkInFrame(Place& p)
{
    addFrame(p);
    ZenStage* const inside = static_cast<ZenFrame*>(p.actor.get())->getInteriorStage();
    // Replaces the frame as p.actor, so the row removes the label on the outer stage while the
    // link to it stands inside the frame.
    add(p, newLabel(p, kBox));
    addLink(p, inside, p.actor.get());
}

void addLinkOutOfFrame(Place& p)
{
    addFrame(p);
    // The opposite case: the end is inside the frame and the link outside. p.actor remains the
    // frame, whose interior the row deletes.
    ZenActor* const end = newLabel(p, kBox);
    static_cast<ZenFrame*>(p.actor.get())->getInteriorStage()->append(end, 0);
    addLink(p, p.stage(), end);
}

// Adds two labels with a link between them, and a line, and selects all.
void addDrawing(Place& p)
{
    add(p, newLabel(p, kBox));
    ZenActor* const other = newLabel(p, {200, 20, 60, 30});
    p.stage()->append(other, 0);
    p.orphan = new ZenLinkImage(p.director, p.actor.get(), other, 1, 0.5f, nullptr);
    p.stage()->append(p.orphan.get(), 0);
    // Rows aim at these places: (100, 110) is the middle corner, (80, 110) lies on the first
    // segment, (60, 40) and (210, 30) are in the two labels, and (250, 150) is empty ground.
    Zen2dPoint points[] = {{60, 110}, {100, 110}, {100, 160}};
    p.stage()->append(new Zen2dPolyline(p.director, 3, points, 1, 0, nullptr), 0);
    p.actor->setAttachment(ZenLeft, ZenFixedAndElastic, 10);
    p.stage()->apply([](ZenActor* actor, void*) { actor->setSelected(1); }, nullptr);
}

template<class Mode>
void addMode(Place& p)
{
    addDrawing(p);
    p.stage()->setProducer(new Mode(p.stage(), nullptr));
}

// Its feedback also changes actors, in its own window and in others.
template<class Mode>
struct Measuring : Mode {
    using Mode::Mode;
    // The base class draws first and the actors change afterwards, so the changes happen while the
    // library is still busy with the exposure.
    void expose2d(const Zen2dRegion* region) override
    {
        Mode::expose2d(region);
        measure();
    }
    void expose3d(const Zen2dRegion* region) override
    {
        Mode::expose3d(region);
        measure();
    }
    void measure() const
    {
        const auto change = [](ZenActor* actor, void*) {
            if (!actor->isSubtypeOf("ZenScene"))
                actor->invert();
        };
        for (ZenCast* const cast : ZenCast::all())
            cast->apply(change, nullptr);
    }
};

template<class Mode>
void addMeasuringMode(Place& p)
{
    // Gives the feedback an actor on a second stage to change, besides those of the drawing.
    auto* const frame = new ZenFrame(p.director, {200, 100, 80, 60}, 1, nullptr);
    p.stage()->append(frame, 0);
    frame->getInteriorStage()->append(newLabel(p, {0, 0, 60, 30}), 0);
    addMode<Measuring<Mode>>(p);
}

void addAttachments(Place& p)
{
    addMode<ZenAttachmentProducer>(p);
    // The cast holds because addMode() has just set this mode and there is no theater, so mode()
    // returns the stage's.
    static_cast<ZenAttachmentProducer*>(p.mode())->on(1);
}

void addMenuMode(Place& p)
{
    addMenu(p);
    p.stage()->setProducer(new ZenMenuProducer(p.stage(), nullptr));
}

// Adds an actor in the middle of a view of 200 x 200.
void addSolid(Place& p, ZenActor* solid)
{
    // Set for the whole row. The theater stands on no stage, so it does not go with the window and
    // doUntil() deletes it separately.
    p.is3d = true;
    auto* const theater = new ZenTheater(p.director);
    auto* const scene = new ZenScene(p.director, {0, 0, 200, 200}, 1, nullptr);
    p.world = theater;
    p.view = scene;
    theater->connect(scene, p.stage(), 0);
    p.actor = solid;
    theater->append(solid, 0);
    solid->setSelected(1);
    solid->trackBallSelection(1);
}

void addField3d(Place& p)
{
    auto* const field = new Zen3dTextField(p.director, {-0.5f, 0, 0}, "Text", nullptr);
    // Behind the last letter of "Text", so that a backspace has something to delete.
    field->setCursorPosition(4);
    addSolid(p, field);
}

void addCube(Place& p)
{
    // The cube is centred on the origin, so a press at (100, 100) meets it in the middle of the
    // view. Where -1 to 1 spans the 200 pixels, its edge at -0.4 falls at 60, the point that
    // ReshapeRole3d presses.
    addSolid(p, new Zen3dShape(p.director, new ZenCube({{-0.4f, -0.4f, -0.4f}, {0.8f, 0.8f, 0.8f}}), nullptr));
}

template<class Role>
void addCubeWithRole(Place& p)
{
    addCube(p);
    p.actor->setRole(new Role);
}

template<class Mode>
void addMode3d(Place& p)
{
    addCube(p);
    p.theater()->setProducer(new Mode(p.scene(), nullptr));
}

void dragHandle(Place& p, ZenEventType type, int x)
{
    ZenEvent event;
    event.type = type;
    event.code = ZenButton1;
    event.x = x;
    event.y = 100;
    // Goes straight to the mode and not through the theater's input, so one call is exactly one
    // event.
    p.mode()->input3d(event);
}

// A cube that is held by a handle, and a label beside the view that says how far the cube is turned.
void addMeasuredRotation(Place& p)
{
    addMode3d<Measuring<ZenRotateProducer>>(p);
    p.stage()->append(newLabel(p, {210, 20, 60, 30}), 0);
    // The press belongs to the preparation, before the hooks are installed. Only the calls made by
    // the drag from 169 to 150, in the row's change, are counted.
    dragHandle(p, ZenButtonDown, 169);
}

// Makes one change after another, as long as the actor exists.
template<class Actor>
Step changes(std::vector<void (*)(Actor*)> all)
{
    // The actor is looked up again before each change, because a hook called by the one before may
    // have deleted it.
    return [=](Place& p) {
        for (const auto change : all)
            if (p.actor)
                change(static_cast<Actor*>(p.actor.get()));
    };
}

// Holds what stage hooks and theater hooks have in common. Every override only passes the call on
// to the countdown, so each kind of notification can become the moment of deletion.
template<class Hook>
struct Calling : Hook {
    explicit Calling(std::function<void()> call) : call(std::move(call)) {}
    void producer(ZenProducer*, ZenProducer*) override { call(); }
    void contents() override { call(); }
    const std::function<void()> call;
};

struct StageHook : Calling<ZenStageHook> {
    using Calling::Calling;
    void beforeDraw(const ZenCanvas*, const Zen2dMatrix*, const Zen2dRegion*) override { call(); }
    void afterDraw(const ZenCanvas*, const Zen2dMatrix*, const Zen2dRegion*) override { call(); }
    void afterCopy(const ZenCanvas*, const Zen2dMatrix*, const Zen2dRegion*) override { call(); }
    void transformer(const Zen2dMatrix*, const Zen2dMatrix*) override { call(); }
    void stageResized() override { call(); }
};

struct TheaterHook : Calling<ZenTheaterHook> {
    using Calling::Calling;
    void beforeDraw(const ZenScene*, const Zen2dRegion*) override { call(); }
    void afterDraw(const ZenScene*, const Zen2dRegion*) override { call(); }
    void afterCopy(const ZenScene*, const Zen2dRegion*) override { call(); }
    void orientation(const ZenCamera*) override { call(); }
    void mapping(const ZenCamera*) override { call(); }
};

struct Callback : ZenCallback {
    explicit Callback(std::function<void()> call) : call(std::move(call)) {}
    // Touches no member after call(), because that call may delete the actor, and this object
    // along with it.
    unsigned long activate(ZenActor*) override { return call(), 1; }
    const std::function<void()> call;
};

class DeletionTest : public SilentDisplayTest, public testing::WithParamInterface<Row> {
protected:
    Place place;

    void make()
    {
        // The director lives on from round to round, and a new one is started only after a round
        // that deleted the display.
        if (!director)
            start();
        place.director = director.get();
        place.window = new ZenStage(director.get(), Zen2dRect(100, 100, 300, 200), "Test", ZenOverrideRedirect, 1);
        GetParam().make(place);
        // Lets the opening of the window be handled before the hooks are there, so that these
        // calls are not counted.
        dispatch();
    }

    // Returns whether there were as many calls.
    bool doUntil(std::size_t call, const std::function<void()>& end)
    {
        make();
        // Shared with the hooks, so that one which outlives this function still has a valid
        // counter.
        const auto left = std::make_shared<std::size_t>(0); // some hooks are there longer than this call
        // Runs end() on the call that takes the counter from 1 to 0, and ignores all calls at 0.
        // end() comes last because it may delete the hook that holds this very function with its
        // captures.
        const auto count = [left, &end] {
            if (*left > 0 && --*left == 0)
                end();
        };
        // Covers the interior stages of frames as well as the window. Theaters fail the cast; the
        // one of the row gets its own kind of hook below.
        for (ZenCast* const cast : std::vector(ZenCast::all()))
            if (auto* const stage = dynamic_cast<ZenStage*>(cast))
                stage->install(new StageHook(count));
        if (place.world)
            place.theater()->install(new TheaterHook(count));
        place.actor->setCallback(new Callback(count));
        *left = call;
        // The counter is armed just before this, so calls made while the hooks were being
        // installed do not count.
        GetParam().change ? GetParam().change(place) : use();
        // With call at 3 and only two calls made, the counter stops at 1 and the result is false,
        // which ends the loop of the test. Clearing it afterwards matters: the deletions below
        // call hooks too, and end must not be used once this function has returned.
        const bool happened = *left == 0;
        *left = 0;
        // Whatever the round has already deleted is null here, and deleting null does nothing. The
        // orphan comes last, since a link that was still on a stage has gone with it.
        delete place.theater();
        delete place.window.get();
        delete place.orphan.get();
        return happened;
    }

private:
    void use()
    {
        for (const Zen2dPoint& at : GetParam().points) {
            // The drag goes 15 right and 12 down, so a press at (60, 40) is released at (75, 52).
            const Zen2dPoint next(at.x + 15, at.y + 12);
            send(ZenPointerMoved, at, 0);
            send(ZenButtonDown, at);
            send(ZenButtonDragged, next);
            send(ZenButtonUp, next);
            send(ZenMultiClick, at);
            send(ZenButtonDown, at, ZenButton2);
            send(ZenButtonDragged, next, ZenButton2);
            send(ZenButtonDown, at); // as if the release of the other button were lost
            send(ZenButtonUp, at);
        }
        // The keys go to the first point only, after all the mouse events.
        for (const unsigned short key : {int(ZenKeyDownArrow), int('a'), int('\r')}) {
            send(ZenKeyDown, GetParam().points[0], key);
            send(ZenKeyUp, GetParam().points[0], key);
        }
    }

    // Checks anew for each event what still exists, as the one before may have deleted it. Events
    // go to the theater while it has a view with a window, else to the stage, and are dropped when
    // there is no stage either.
    void send(ZenEventType type, const Zen2dPoint& point, unsigned short code = ZenButton1)
    {
        ZenEvent event;
        event.type = type;
        event.code = code;
        event.x = point.x;
        event.y = point.y;
        // The window stands at (100, 100) on the screen, hence the offset.
        event.rootX = point.x + 100;
        event.rootY = point.y + 100;
        if (place.world && place.view && place.scene()->window())
            place.theater()->handleInput(place.scene()->window(), event);
        else if (place.window)
            place.stage()->handleInput(event);
    }
};

// Points are chosen for the shapes made above. kBar reaches from 20 to 140 across and from 20 to
// 36 down, so y = 28 is its middle, x = 130 is close to its right end, and a drag to y = 40 leaves
// it.
const Row kRows[] = {
    // Gadgets, roles and frames.
    {"ScrollBar", gadget<ZenScrollBar>(kBar, ZenHorizontal, 2, nullptr), {{130, 28}, {60, 28}}},
    {"Slider", gadget<ZenSlider>(kBar, ZenHorizontal, 2, nullptr), {{100, 28}}},
    {"ThumbWheel", gadget<ZenThumbWheel>(kBar, ZenHorizontal, 2, nullptr), {{60, 28}}},
    {"TextField", gadget<ZenTextField>(kBar, "Some text", 2, nullptr), {{60, 28}}},
    {"Toggle", gadget<ZenToggle>(kBar, "On", nullptr, ZenRight, 2, 4, nullptr), {{60, 28}}},
    {"ComboBox",
     gadget<ZenComboBox>(kBox, "Ben", 10, kLabels, nullptr, ZenRight, 4, 2, nullptr),
     {{125, 50}, {60, 95}, {60, 40}}},
    {"List", addList, {{60, 30}, {132, 58}}},
    {"Folder", addFolder, {{90, 30}}},
    {"Frame", addFrame, {{100, 25}, {12, 12}, {194, 100}}},
    {"FrameOutline", addFrameForOutlines, {{12, 12}}},
    {"MenuBar", addMenuBar, {{40, 30}, {45, 62}}},
    {"Menu", addMenu, {{20, 10}, {20, 30}}},
    {"TellingMenuBar", addTellingMenuBar, {{40, 30}, {45, 62}}},
    {"TellingMenu", addTellingMenu, {{20, 10}, {20, 30}}},
    {"ButtonMenu", addMenuButton, {{60, 40}, {60, 90}}},
    {"ButtonRole", withRole<ZenButtonRole>(), {{60, 40}}},
    {"ToggleRole", withRole<ZenToggleRole>(), {{60, 40}}},
    {"MoveRole", withRole<ZenMoveRole>(), {{60, 40}}},
    {"MovedOutline", [](Place& p) { addWithRole<ZenMoveRole>(p)->direct = 0; }, {{60, 40}}},
    {"ReshapeRole", withRole<ZenReshapeRole>(), {{22, 22}}},
    {"DragDropRole", withRole<Zen2dDragDropRole>(), {{60, 40}}},

    // Editing modes.
    {"Select", addMode<ZenSelectProducer>, {{60, 40}, {250, 150}}},
    {"Move", addMode<ZenMoveProducer>, {{60, 40}}},
    {"Reshape", addMode<ZenReshapeProducer>, {{20, 20}}},
    {"Link", addMode<ZenMakeLinkProducer>, {{60, 40}, {210, 30}}},
    {"MakeLine", addMode<ZenMakePolylineProducer>, {{250, 150}, {200, 100}}},
    {"EditLine", addMode<ZenEditPolylineProducer>, {{100, 110}, {80, 110}}},
    {"Attachments", addAttachments, {{60, 40}, {10, 50}}},
    {"EditMenu", addMenuMode, {{20, 10}, {20, 30}}},
    {"MeasuredMove", addMeasuringMode<ZenMoveProducer>, {{60, 40}}},
    {"MeasuredLink", addMeasuringMode<ZenMakeLinkProducer>, {{60, 40}}},
    {"MeasuredEdit", addMeasuringMode<ZenEditPolylineProducer>, {{100, 110}}},

    // Changes.
    {"ChangedFrame",
     addFrame,
     {},
     changes<ZenFrame>({
         [](ZenFrame* frame) {
             frame->setHighlighted(1, {13, 13}, 1);
         },
         [](ZenFrame* frame) { frame->setVisible(0); },
         [](ZenFrame* frame) { frame->setVisible(1); },
         [](ZenFrame* frame) { frame->iconify(1); },
         [](ZenFrame* frame) { frame->iconify(0); },
         [](ZenFrame* frame) { frame->hideScrollBars(1, 1); },
         [](ZenFrame* frame) { frame->showScrollBars(1, 1, ZenBottom, ZenLeft, 20); },
         [](ZenFrame* frame) { frame->hideTitleBar(); },
         [](ZenFrame* frame) { frame->getInteriorStage()->translate(-50, -50); },
         [](ZenFrame* frame) {
             frame->apply2d(ZenCompute2dMatrix({10, 10, 200, 150}, {10, 10, 250, 180}));
         },
         [](ZenFrame* frame) { frame->setAttachment(ZenHorizontal, ZenElastic, 0); },
         [](ZenFrame* frame) {
             // Reports a window grown from 300 by 200 to 500 by 400. The elastic attachment set
             // just before lets the frame take part in it.
             frame->getStage()->handleResize({100, 100, 300, 200}, {100, 100, 500, 400});
         },
         [](ZenFrame* frame) {
             frame->getStage()->zoom({0, 0}, 1.5f, 1.5f);
         },
         [](ZenFrame* frame) { frame->getInteriorStage()->empty(1); },
     })},
    {"PrintedFrame",
     addFrame,
     {},
     [](Place& p) {
         static_cast<ZenFrame*>(p.actor.get())->getView()->resize(60, 50); // drawing gives it its own size again
         ZenPSCanvas paper(p.director, 0, 0);
         paper.init(new std::ostringstream, nullptr);
         p.stage()->layer(0, 0)->draw(&paper, nullptr, nullptr);
         paper.finished();
         p.stage()->drawAll(nullptr, 1);
     }},
    {"ChangedList",
     addList,
     {},
     changes<ZenStringList>({
         [](ZenStringList* list) { list->setSelectedItem(0, 1); },
         [](ZenStringList* list) { list->ensureVisible(9); },
         [](ZenStringList* list) { list->setLabels(3, kLabels, nullptr); },
     })},
    {"ChangedMenuBar", addMenuBar, {}, changes<ZenMenuBar>({[](ZenMenuBar* bar) { bar->setLabels(2, kLabels); }})},
    {"ChangedMenu", addMenu, {}, changes<ZenPopupMenu>({[](ZenPopupMenu* menu) { menu->setLabels(2, kLabels); }})},
    {"Pasted",
     addDrawing,
     {},
     [](Place& p) {
         p.stage()->copy();
         p.stage()->paste({50, 50}, 1);
     }},
    {"WithALinkInAFrame", addLinkInFrame, {}, [](Place& p) { p.stage()->remove(p.actor.get(), 1); }},
    {"WindowWithALinkOutside", addLinkOutOfFrame, {}, changes<ZenFrame>({[](ZenFrame* frame) {
         // Deletes the interior directly and not by way of its frame, while a link outside still
         // refers to a label in it.
         delete frame->getInteriorStage();
     }})},
    {"HiddenWhileNothingIsDamaged",
     addDrawing,
     {},
     [](Place& p) {
         // This switch names no window, so it has to be set back to 0 below or later rounds would
         // run with it on.
         ZenForgetUpdateDrawing(1);
         p.actor->setVisible(0);
         ZenForgetUpdateDrawing(0);
     }},
    {"Emptied", addDrawing, {}, [](Place& p) { p.stage()->empty(1); }},

    // In 3D.
    {"ButtonRole3d", addCubeWithRole<ZenButtonRole>, {{100, 100}}},
    {"MoveRole3d", addCubeWithRole<ZenMoveRole>, {{100, 100}}},
    {"ReshapeRole3d", addCubeWithRole<ZenReshapeRole>, {{60, 60}}},
    {"DragDropRole3d", addCubeWithRole<Zen3dDragDropRole>, {{100, 100}}},
    {"TextField3d", addField3d, {{60, 98}}},
    {"ResizedLabel3d", addField3d, {}, changes<Zen3dLabel>({[](Zen3dLabel* label) { label->setLabel("A name"); }})},
    {"Backspace3d", addField3d, {}, changes<Zen3dTextField>({[](Zen3dTextField* field) {
         // 8 is the control code of the backspace, given to the role without a key event.
         static_cast<Zen3dTextFieldRole*>(field->getRole())->handleControl(field, 8);
     }})},
    {"Select3d", addMode3d<ZenSelectProducer>, {{100, 100}, {20, 20}}},
    {"TrackBall", addMode3d<ZenTrackBallProducer>, {{100, 100}}},
    {"Rotate3d", addMeasuredRotation, {}, [](Place& p) { dragHandle(p, ZenButtonDragged, 150); }},
    {"MakeLine3d", addMode3d<ZenMakePolylineProducer>, {{20, 20}, {100, 100}}},
    {"MeasuredMove3d", addMode3d<Measuring<ZenMoveProducer>>, {{100, 100}}},
    {"ReadWorld",
     addCube,
     {},
     [](Place& p) {
         std::stringstream file;
         p.theater()->save(file, p.scene());
         // Filled in by read(). The scene that was read stands on no stage, so it is kept as the
         // orphan for doUntil() to delete.
         ZenScene* scene = nullptr;
         p.theater()->read(file, scene, -1);
         p.orphan = scene;
     }},
    {"DisconnectedView", addMode3d<ZenSelectProducer>, {}, [](Place& p) { p.theater()->disconnect(p.scene()); }},
};

} // namespace

TEST_P(DeletionTest, AtAnyCallIntoTheApplication)
{
    // The functions read the watches only when they run, so each deletes what is there at that
    // moment, or nothing if it has already gone.
    const std::pair<const char*, std::function<void()>> victims[] = {
        {"the actor", [&] { delete place.actor.get(); }}, {"the mode", [&] { delete place.mode(); }},
        {"the view", [&] { delete place.view.get(); }},   {"the window", [&] { delete place.window.get(); }},
        {"the display", [&] { director.reset(); }},
    };
    constexpr std::size_t count = std::size(victims);
    // Views open slowly, so there only some calls delete something, and each of them one victim.
    const auto isTried = [&](std::size_t call, std::size_t victim) {
        // In 2D, and for rows with a change, every victim is tried at every call. Otherwise calls
        // 4, 7, 10, 13 and 16 take the victims 4, 2, 0, 3 and 1, so fifteen calls in a row reach
        // all five.
        return !place.is3d || GetParam().change || (call % 3 == 1 && victim == call % count);
    };
    // A round that is skipped leaves this as it was, so the loop goes on to the next call. It ends
    // once the last round tried at a call number has run out of calls.
    bool happened = true;
    for (std::size_t call = 1; happened; ++call)
        for (std::size_t i = 0; i < count; ++i)
            if (isTried(call, i)) {
                // Names the victim and the call in the message of a failure, since one test runs
                // many rounds.
                SCOPED_TRACE(testing::Message() << victims[i].first << " at call " << call);
                happened = doUntil(call, victims[i].second);
            }
}

TEST_P(DeletionTest, OfTheDirectorBeforeTheActor)
{
    make();
    ZenCast* const home = place.is3d ? place.world.get() : place.stage();
    // The 0 keeps the actor alive, as it is deleted below, after its director.
    home->remove(place.actor.get(), 0);
    director.reset();
    delete place.actor.get();
    delete place.orphan.get();
    delete place.theater();
}

// The names become parts of test names, so what must be unique in the table and consist of letters
// and digits.
INSTANTIATE_TEST_SUITE_P(, DeletionTest, testing::ValuesIn(kRows),
                         [](const testing::TestParamInfo<Row>& row) { return row.param.what; });
