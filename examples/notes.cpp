// A board of notes that arrows connect: make them, write on them, drag them, save them all to a file and open it again.
// Notes travel over the clipboard, also to another board that runs at the same time.

#include <zen/zen.h>

#include <algorithm>
#include <cstring>
#include <fstream>
#include <functional>
#include <iterator>
#include <memory>
#include <sstream>
#include <string>

namespace {

constexpr int kMargin = 8;
constexpr int kBarHeight = 44;
constexpr int kGridStep = 10;
constexpr const char* kFile = "notes.zen";
constexpr const char* kDesk = "#e6e4de";
constexpr const char* kYellow = "#fdf1bf";

void select(ZenActor* actor, bool selected = true)
{
    if (actor->isSelected() != static_cast<unsigned long>(selected))
        actor->setSelected(selected);
}

void setText(ZenReliefLabel* note, const char* text) // makes the note wider if the text needs it
{
    note->setLabel(text);
    const Zen2dRect box = note->bbox2d(nullptr);
    const unsigned width = note->getLabelBitmapSizes(nullptr).w + 2 * kMargin;
    if (width > box.w)
        note->apply2d(ZenCompute2dMatrix(box, {box.x, box.y, width, box.h}));
}

// A field in the place of a note. Return, or whatever else takes the focus from it, writes its text on the note.
class WritingRole : public ZenTextFieldRole {
public:
    explicit WritingRole(ZenActor* note) : m_note(note) {}

    unsigned long input2d(ZenActor* field, const ZenEvent& event, ZenStage* board) override
    {
        if (event.type == ZenFocusOut)
            return validate(board, static_cast<ZenTextField*>(field));
        return ZenTextFieldRole::input2d(field, event, board);
    }

    unsigned long validate(ZenStage* board, ZenTextField* field) override
    {
        board->beginDrawing();
        if (m_note)
            setText(static_cast<ZenReliefLabel*>(m_note.get()), field->getText());
        board->remove(field, 1);
        board->flushDrawing(1);
        return 1;
    }

private:
    ZenWatch<ZenActor> m_note;
};

void write(ZenReliefLabel* note, ZenStage* board)
{
    auto* const field = new ZenTextField(board->director(), note->rect(), note->label(), 1, note->makeUp());
    field->apply2d(ZenCompute2dMatrix(field->bbox2d(nullptr), note->bbox2d(nullptr)));
    field->setSelection(0, static_cast<int>(std::strlen(field->getText())));
    field->setRole(new WritingRole(note));
    board->append(field, 2);
    board->setFocus(field);
}

// How notes behave: a press selects, a drag moves all that is selected, a handle resizes, and a double click lets the
// user write.
class NoteRole : public ZenMoveRole {
public:
    const char* className() const override { return "Note"; }

    unsigned long input2d(ZenActor* note, const ZenEvent& event, ZenStage* board) override
    {
        if (event.type == ZenMultiClick && event.code == ZenButton1) {
            write(static_cast<ZenReliefLabel*>(note), board);
            return 1;
        }
        if (event.type == ZenButtonDown && event.code & buttons) {
            const Zen2dDragger* const handle = note->dragger2d({event.x, event.y}, board->transformer());
            m_sides = handle ? handle->position : ZenNowhere;
            if (event.modifiers & ZenShiftModifier)
                select(note, !note->isSelected());
            else if (!note->isSelected())
                board->deSelect();
            if (!(event.modifiers & ZenShiftModifier))
                select(note);
        }
        return ZenMoveRole::input2d(note, event, board);
    }

    void validate2d(ZenActor* note, ZenStage* board, const Zen2dPoint& delta) override
    {
        board->beginDrawing();
        if (m_sides != ZenNowhere)
            resize(note, delta);
        else
            for (ZenActor* actor : board->selectionList())
                if (actor->isMoveable())
                    actor->apply2d(Zen2dMatrix(delta));
        board->flushDrawing(1);
        board->contentsChanged();
    }

private:
    void resize(ZenActor* note, const Zen2dPoint& delta) const
    {
        constexpr int least = 20;
        const Zen2dRect box = note->bbox2d(nullptr);
        int left = box.x, top = box.y, right = box.right(), bottom = box.bottom();
        if (m_sides & ZenLeft)
            left = std::min(left + delta.x, right - least);
        if (m_sides & ZenRight)
            right = std::max(right + delta.x, left + least);
        if (m_sides & ZenTop)
            top = std::min(top + delta.y, bottom - least);
        if (m_sides & ZenBottom)
            bottom = std::max(bottom + delta.y, top + least);
        note->apply2d(ZenCompute2dMatrix(box, {left, top, unsigned(right - left), unsigned(bottom - top)}));
    }

    ZenPosition m_sides = ZenNowhere; // the sides that the handle moves
};

const ZenRoleRegistration<NoteRole> roleRegistration;

// A label with that role. Copies of it, and those that are read from a file, have the role, too.
class Note : public ZenActorClass<Note, ZenReliefLabel> {
public:
    using ZenActorClass::ZenActorClass;
    const char* defaultRole() const override { return "Note"; }
};

const ZenClassRegistration<Note> classRegistration("Note", "ZenReliefLabel");

class Board : public ZenStage {
public:
    Board(ZenView* window, const Zen2dRect& rect) : ZenStage(window, rect, 1)
    {
        setBackground(director()->color("white", 1));
        ZenMakeUp* const dots =
            director()->makeUpForeground(director()->defaultMakeUp(), director()->color("grey80", 1));
        setGrid(new ZenStageGrid(dots, {}, kGridStep, kGridStep, 1, 1, 2, 2));
        useDoubleBuffer(1);

        struct Duplicate : ZenDuplicateAccelerator {
            using ZenDuplicateAccelerator::ZenDuplicateAccelerator;
            void input2d(ZenStage* board, const ZenEvent& event) override
            {
                static_cast<Board*>(board)->selectArrows();
                ZenDuplicateAccelerator::input2d(board, event);
            }
        };
        add(new Duplicate(ZenKeyDown, 'D' - '@', 0)); // Control+D. The first accelerator that matches gets the key
        installAccelerators(0);
    }

    void handleInput(const ZenEvent& event) override
    {
        if (event.type == ZenButtonDown) {
            ZenActor* const pressed = contains({event.x, event.y}, nullptr, 0, nullptr);
            if (!pressed || isLink(pressed)) { // the role of notes selects them
                if (!(event.modifiers & ZenShiftModifier))
                    deSelect();
                if (pressed)
                    select(pressed);
            }
        }
        ZenStage::handleInput(event);
    }

    ZenActor* addNote(const char* text, const Zen2dPoint& origin, const char* color)
    {
        ZenMakeUp* const ink = director()->makeUpFont(director()->defaultMakeUp(), director()->font("%helvetica-14"));
        auto* const note = new Note(director(), {origin.x, origin.y, 140, 60}, text, nullptr, ZenCentre, 1, 0,
                                    director()->makeUpBackground(ink, director()->color(color, 1)));
        append(note, 1);
        return note;
    }

    void connect(ZenActor* from, ZenActor* to)
    {
        ZenMakeUp* const ink =
            director()->makeUpForeground(director()->defaultMakeUp(), director()->color("grey35", 1));
        append(new ZenLinkImage(director(), from, to, 1, 1, director()->makeUpLineWidth(ink, 2)), 0); // below the notes
    }

    void connectSelected() // in the order in which they were selected
    {
        ZenActor* previous = nullptr;
        for (unsigned int i = 0; ZenActor* note = selection(i); ++i) {
            if (isLink(note))
                continue;
            if (previous)
                connect(previous, note);
            previous = note;
        }
    }

    void cut() override
    {
        selectArrows();
        ZenStage::cut();
    }

    void copy() override
    {
        selectArrows();
        ZenStage::copy();
    }

    bool store() // save() keeps the old file if it fails, but only prints that: so this looks what is in the file
    {
        save(kFile);
        std::stringstream board;
        save(board);
        std::ifstream file(kFile);
        std::string date; // in the first line
        std::getline(board, date);
        std::getline(file, date);
        using Text = std::istreambuf_iterator<char>;
        return std::equal(Text(board), Text(), Text(file), Text());
    }

    void open() // without a file, the notes stay as they are
    {
        unsigned int count;
        const std::unique_ptr<ZenActor*[]> before(objects(count));
        beginDrawing();
        if (read(kFile, -1))
            remove(before.get(), count, 1);
        flushDrawing(1);
    }

private:
    void selectArrows() // between selected notes, so that they go with them
    {
        beginDrawing();
        for (unsigned int i = 0; ZenActor* note = selection(i); ++i)
            for (unsigned int j = 0; ZenLinkImage* arrow = linkFrom(note, j); ++j)
                if (arrow->to()->isSelected())
                    select(arrow);
        flushDrawing(1);
    }
};

class Action : public ZenCallback {
public:
    explicit Action(std::function<void()> action) : m_action(std::move(action)) {}
    unsigned long activate(ZenActor*) override
    {
        m_action();
        return 1;
    }

private:
    std::function<void()> m_action;
};

class Window : public ZenStage {
public:
    explicit Window(ZenDirector* director) :
        ZenStage(director, {100, 100, 760, 480}, "Notes", 0, 0),
        board(new Board(this, {0, kBarHeight, 760, 480 - kBarHeight}))
    {
        setBackground(director->color(kDesk, 1));
        addButton("New", "Puts a note on the board. Double-click a note to write on it", [this] {
            board->deSelect();
            select(board->addNote("New note", nextPlace(), kYellow));
        });
        addButton("Connect", "Draws arrows between the selected notes: select several with the Shift key",
                  [this] { board->connectSelected(); });
        m_next += 2 * kMargin;
        addButton("Cut", "Control+X", [this] { board->cut(); });
        addButton("Copy", "Control+C", [this] { board->copy(); });
        addButton("Paste", "Control+V puts the notes under the pointer", [this] { board->paste(nextPlace(), 1); });
        m_next += 2 * kMargin;
        addButton("Save", "Writes the board to notes.zen", [this] {
            if (!board->store())
                tell("The notes could not be saved.");
        });
        addButton("Open", "Brings back what was saved", [this] { board->open(); });
        show();
    }

    void handleResize(const Zen2dRect& from, const Zen2dRect& to) override
    {
        ZenStage::handleResize(from, to);
        board->resize(to.w, to.h > kBarHeight ? to.h - kBarHeight : 1);
    }

    Board* const board; // a window deletes its children

private:
    void addButton(const char* label, const char* hint, std::function<void()> action)
    {
        ZenMakeUp* const look = director()->makeUpBackground(
            director()->makeUpFont(director()->defaultMakeUp(), director()->font("%helvetica-12")), background());
        auto* const button = new ZenReliefLabel(director(), {m_next, kMargin, 72, kBarHeight - 2 * kMargin}, label,
                                                nullptr, ZenCentre, 1, 0, look);
        button->border(0);
        button->setBalloonData(hint, nullptr, ZenCentre, 0);
        button->setCallback(new Action([this, action = std::move(action)] {
            board->setFocus(nullptr); // ends the writing on a note
            action();
        }));
        append(button, 0);
        m_next += 72 + kMargin;
    }

    void tell(const char* message) // a question that has one answer
    {
        ZenQuestionDialog dialog(director(), message);
        dialog.setTitle("Notes");
        delete dialog.object("apply"); // at the left
        if (auto* const answer = static_cast<ZenReliefLabel*>(dialog.object("cancel"))) {
            answer->setLabel("OK");
            dialog.setFocus(answer); // Return answers, too
        }
        dialog.get(1, 1);
    }

    Zen2dPoint nextPlace() // a little beside the last
    {
        const int shift = 20 * (m_made++ % 8);
        return {60 + shift, 180 + shift};
    }

    int m_next = kMargin; // where the next button stands
    int m_made = 0;       // notes that came by New or Paste
};

} // namespace

int main()
{
    // Closing the window deletes the director, which deletes everything else.
    auto* const window = new Window(new ZenDirector("Notes"));
    window->onExit(new ZenExitCallback);

    Board* const board = window->board;
    ZenActor* const idea = board->addNote("Have an idea", {60, 60}, kYellow);
    ZenActor* const sketch = board->addNote("Draw it", {300, 60}, "#d3e6f0");
    ZenActor* const build = board->addNote("Build it", {300, 220}, "#d9ecd0");
    ZenActor* const show = board->addNote("Show it around", {540, 220}, "#f7dcd5");
    board->connect(idea, sketch);
    board->connect(sketch, build);
    board->connect(build, show);
    ZenPlay();
}
