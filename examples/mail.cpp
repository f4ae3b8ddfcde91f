// A mail reader. Tabs and a list of senders select which letters its folder shows. A click on a letter shows it in the
// frame on the desk, which can be moved, resized, scrolled, enlarged and iconified. A double click opens the letter in
// a window of its own. The menus of the window, of the frame and of the right mouse button open, move, save and delete
// it.

#include <zen/zen.h>

#include <algorithm>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <functional>
#include <string>
#include <vector>

namespace {

// Turns a fixed set of letters into a list, a frame that shows the selected one, and windows for
// single letters. The main window owns the letters by value, and the list keeps a parallel vector
// of pointers to those that match the tab and the sender. A change of either rebuilds rows and
// pointers together, selects the first row and refills the frame. Actions on a letter start from
// the selected row and look up its pointer, so the pointers must be rebuilt whenever a letter is
// moved or erased. Small adapter classes let the toolkit's callbacks and roles call plain
// functions.
constexpr int kWidth = 920, kHeight = 590;
constexpr int kBar = 28; // the height of the menu bar
constexpr int kMargin = 10;
constexpr int kLeft = 370; // where the desk begins
// Leaves room for the sender box, which starts at 28 + 10 = 38 and is 24 high: it ends at 62, ten
// pixels above the folder at 72.
constexpr int kTop = kBar + 44;
// The step from one line of a letter to the next. The wheel scrolls by multiples of it.
constexpr int kLine = 18;
// Also a key: list() compares the text of the sender box with it, so a sender of this very name
// could not be chosen alone.
constexpr const char* kAll = "Everybody";

// Envelopes of 16 x 10 pixels.
constexpr unsigned char kClosed[] = {0xff, 0xff, 0x03, 0xc0, 0x0d, 0xb0, 0x31, 0x8c, 0xc1, 0x83,
                                     0x01, 0x80, 0x01, 0x80, 0x01, 0x80, 0x01, 0x80, 0xff, 0xff};
// Two bytes for each of the 10 rows make 20, the number that envelope() passes on for either
// table.
constexpr unsigned char kOpen[] = {0x80, 0x01, 0x60, 0x06, 0x18, 0x18, 0x06, 0x60, 0x03, 0xc0,
                                   0x0d, 0xb0, 0x31, 0x8c, 0xc1, 0x83, 0x01, 0x80, 0xff, 0xff};

// Holds pointers to text that it does not own. All letters here point to string constants, so
// copies are cheap and stay valid after the original is erased.
struct Letter {
    int tab;
    const char *from, *subject, *text;
};

// The position of a name is the value of Letter::tab. The "Move to" menu repeats this order with
// the numbers 0 to 2, and setLabels() gets the count 3, so all of these have to change together.
constexpr const char* kTabs[] = {"In", "Out", "Old"};
// Only the state at the start. The window works on a copy, so what is moved or deleted is back at
// the next run.
constexpr Letter kLetters[] = {
    {0, "Anna", "Lunch on Friday?",
     "Hello,\n\nthe place by the river has a new cook.\nShall we try it at noon?\n\nAnna"},
    {0, "Ben", "The bridge",
     "Dear all,\n\nthe drawings of the bridge are done. What is left:\n\n  - the railings, which the town wants in "
     "green\n"
     "  - the lamps: one for every second post, or one for each?\n  - a name\n\nI have asked three firms what the "
     "railings would cost,\nand one of them has even answered.\nTheir man comes on Tuesday. Bring a ruler.\n\n"
     "The old one closes on the first of the month, so until the new one opens\nwe all have to take the ferry. "
     "It leaves at every full hour,\nand at every half hour if the ferryman feels like it.\n\nBest wishes\nBen"},
    {0, "Clara", "Keys", "They were in the other coat.\n\nClara"},
    {0, "Anna", "Re: Keys", "Told you."},
    {0, "Dora", "Choir", "We sing on Thursday at seven.\nPlease bring the blue books.\n\nDora"},
    {0, "Ben", "Ruler", "The long one!\n\nBen"},
    {0, "Emil", "Your bicycle", "It is ready, and it has a bell again.\n\nEmil"},
    {1, "Anna", "Re: Lunch on Friday?", "With pleasure. I shall be there at noon."},
    {1, "Emil", "A bell for my bicycle", "Dear Emil,\n\ncan you give it one that wakes the ducks?"},
    {2, "Clara", "Photographs", "Here they are at last.\n\nClara"},
};
// Stands in when no row is selected, so that display() can fill the title and the frame without a
// special case.
constexpr Letter kNothing = {0, "Nobody", "No letters", ""};
// Shown through openAlone() like any letter, which is why the help needs no window class. It is in
// no list, so its tab is not used.
constexpr Letter kHelp = {0, "The postman", "How to read letters",
                          "A click shows a letter on the desk, a double click in a window of its own.\n"
                          "A click with the right button shows what can be done with it.\n\n"
                          "The tabs at the right of the folder turn its pages."};

// Lets a toolkit callback run any function. The functions given to it here capture the main
// window, so that window has to outlive the items that hold them.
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

// An entry of a menu. One without a label is a line between the others.
struct Entry {
    const char* label = nullptr;
    std::function<void()> action = nullptr;
    // An entry can hold entries because std::vector accepts a type that is still incomplete here,
    // since C++17.
    std::vector<Entry> menu = {}; // opens beside the entry
};

// Builds a menu from the inside out: an entry with a menu of its own calls this again before the
// outer menu is made. For the letter menu, the three entries under "Move to" become a menu first,
// which is then hung on the second of four items.
ZenPopupMenu* makeMenu(ZenMakeUp* look, const std::vector<Entry>& entries)
{
    struct Choice : ZenMenuItemCallback {
        explicit Choice(std::function<void()> action) : action(std::move(action)) {}
        unsigned long activate(ZenPopupMenu*, ZenMenuItem*) override
        {
            action();
            return 1;
        }
        // A copy, because the entries are local to the constructor of the window and are gone when
        // the user chooses something.
        std::function<void()> action;
    };
    auto* const items = new ZenMenuItem[entries.size()];
    for (std::size_t i = 0; i < entries.size(); ++i) {
        // An entry without a label, an action or a menu leaves its item as it was constructed,
        // which gives the dividing line.
        if (entries[i].label)
            items[i].setLabel(entries[i].label);
        if (entries[i].action)
            items[i].callback = new Choice(entries[i].action);
        // An empty vector means that nothing opens beside the entry. This also ends the recursion.
        if (!entries[i].menu.empty())
            items[i].setMenu(makeMenu(look, entries[i].menu), 0);
    }
    return new ZenPopupMenu(look->director(), static_cast<unsigned short>(entries.size()), items, 2, look);
}

// Calls a function, which opens a menu, when the right button is released on an item: a menu that opens at the press
// closes at the release.
class LettersRole : public ZenListRole {
public:
    using Call = std::function<void(unsigned short item, const Zen2dPoint& place)>;
    explicit LettersRole(Call call) : m_call(std::move(call)) {}

    unsigned long input2d(ZenActor* actor, const ZenEvent& event, ZenStage* window) override
    {
        // Everything but the release of the third button goes on to the usual role, so selecting
        // and double clicks work as before.
        if (event.type != ZenButtonUp || event.code != ZenButton3)
            return ZenListRole::input2d(actor, event, window);
        // Holds because this role is only ever given to the string list.
        const auto* const list = static_cast<ZenStringList*>(actor);
        const long item = list->pointToPosition({event.x, event.y});
        // Drops a release that hits no row; with an empty list, nothing passes. The check has to
        // come before the cast, which would turn -1 into 65535. The row is found with coordinates
        // in the window, while the menu gets the place on the screen.
        if (item >= 0 && item < list->count())
            m_call(static_cast<unsigned short>(item), {event.rootX, event.rootY});
        return 1;
    }

    void unSelect(ZenStage*, ZenStringList*, unsigned short) override {} // a second click leaves the letter selected

private:
    Call m_call;
};

// Gives an action to the third button of a frame's title, which has none.
class TitleRole : public ZenDecorTitleBarRole {
public:
    TitleRole(ZenDecor* frame, std::function<void()> action) : ZenDecorTitleBarRole(frame), m_action(std::move(action))
    {
    }

    unsigned long input2d(ZenActor* title, const ZenEvent& event, ZenStage* window) override
    {
        // Noted before the usual role handles the event, because handling a release can lead to
        // validate(), when the title may no longer tell which of its buttons was down.
        m_wasPressed = static_cast<ZenDecorTitleBar*>(title)->pressed() == ZenDecorTitleBar::RightButton;
        return ZenDecorTitleBarRole::input2d(title, event, window);
    }

    void validate(ZenActor*, ZenStage*) override // after the release
    {
        // The other buttons of the title come through here as well and must not enlarge the frame.
        if (m_wasPressed)
            m_action();
    }

private:
    std::function<void()> m_action;
    bool m_wasPressed = false;
};

// Scrolls the contents of a frame with the mouse wheel.
class Wheel : public ZenAccelerator {
public:
    explicit Wheel(ZenFrame* frame) : ZenAccelerator(ZenButtonDown, 0, ZenAnyModifiers), m_frame(frame) {}

    unsigned long match(const ZenEvent& event) const override // in both directions, also when it turns quickly
    {
        // A wheel that turns quickly sends multiple clicks instead of single presses, so both
        // types count. The codes 0 and ZenButton4 stand for the two directions.
        return (event.type == ZenButtonDown || event.type == ZenMultiClick) &&
               (event.code == 0 || event.code == ZenButton4);
    }

    void input2d(ZenStage*, const ZenEvent& event) override
    {
        ZenScrollBar* const bar = m_frame->verticalScrollBar();
        // ZenButton4 goes back by two lines, 2 * 18 = 36 pixels, and code 0 goes forward by as
        // much.
        bar->setValue(bar->value() + (event.code == ZenButton4 ? -2 : 2) * kLine);
        m_frame->adjust();
    }

private:
    ZenFrame* m_frame;
};

// A frame that scrolls a letter.
ZenFrame* addPage(ZenStage* window, const Zen2dRect& rect)
{
    ZenDirector* const director = window->director();
    auto* const frame = new ZenFrame(
        director, rect, 1, director->makeUpBackground(director->defaultMakeUp(), director->color("ivory", 1)));
    frame->showScrollBars(0, 1, ZenBottom, ZenLeft, 16);
    window->append(frame, 0);
    frame->getInteriorStage()->followSize(0);
    // Sits on the inner stage, where the letter lies, but moves the scroll bar of the frame around
    // it.
    frame->getInteriorStage()->add(new Wheel(frame));
    return frame;
}

// Writes a letter line by line.
void fill(const ZenFrame* frame, const Letter& letter)
{
    // Serves both the frame on the desk and the windows of single letters. The old labels go
    // before the new ones come, all within one drawing, so that no half-filled page is seen.
    ZenStage* const page = frame->getInteriorStage();
    ZenDirector* const director = page->director();
    page->beginDrawing();
    page->empty(1);
    page->toStage(nullptr); // back to the top
    int y = kMargin;
    const auto write = [&](const char* line, const char* font) {
        // An empty line gets no label but still moves y on, so the gaps between paragraphs stay.
        if (*line) {
            auto* const label = new ZenReliefLabel(director, Zen2dPoint(kMargin, y), line, nullptr, ZenLeft, 0, 0,
                                                   director->makeUpFont(frame->makeUp(), director->font(font)));
            page->append(label, 0);
            label->setRole(nullptr); // labels act as buttons otherwise
        }
        y += kLine;
    };
    write((std::string(letter.from) + ": " + letter.subject).c_str(), "%helvetica-14-B");
    // Sets the heading apart: it stands at y = 10, the next line would follow at 28, and with this
    // margin the text begins at 38 and goes on at 56.
    y += kMargin;
    unsigned int count;
    char** const lines = ZenTextToLabels(letter.text, count);
    for (unsigned int i = 0; i < count; ++i)
        write(lines[i], "%helvetica-12");
    page->flushDrawing(1);
    // The new labels may need more or less height than the old, so this is told once all of them
    // are in place.
    page->contentsChanged();
}

// The new window takes only the texts, not the letter itself, so it can stay open while the letter
// is moved or deleted in the main window.
void openAlone(ZenDirector* director, const Letter& letter)
{
    // Nothing keeps a pointer to such a window, so it has to delete itself when it is closed.
    struct Close : ZenExitCallback {
        void exit(ZenStage* window) override { delete window; }
    };
    constexpr int width = 500, height = 320;
    static int opened = 0; // each lies a little beside the last
    // Runs through 0, 24 and so on up to 168, then starts again: the eighth window opens at 328,
    // the ninth at 160 like the first.
    const int shift = 24 * (opened++ % 8);
    auto* const window = new ZenStage(director, {160 + shift, 160 + shift, width, height}, letter.subject, 0, 0);
    window->onExit(new Close);
    ZenFrame* const page = addPage(window, {0, 0, width, height});
    // Fixed distances of 0 on all sides and elastic lengths make the page fill the window at any
    // size.
    for (const ZenPosition side : {ZenLeft, ZenRight, ZenTop, ZenBottom})
        page->setAttachment(side, ZenFixed, 0);
    for (const ZenPosition length : {ZenHorizontal, ZenVertical})
        page->setAttachment(length, ZenElastic, 0);
    fill(page, letter);
    window->show();
}

// Tries in a second file whether there is room for the letter. On a full disk, the old file would be lost otherwise.
bool store(const std::filesystem::path& file, const char* text)
{
    const auto write = [=](const std::filesystem::path& name) {
        // Opening a file this way empties it at once, before a single character is written. That
        // is why the trial comes first.
        std::ofstream out(name);
        out << text << '\n';
        out.close(); // only now is it known whether all of it was written
        return out.good();
    };
    std::error_code error;
    std::filesystem::path trial = file;
    // For "a.txt" this tries "a.txt~", then "a.txt~~", until a name is free. If the check itself
    // fails, exists() returns false and the loop ends.
    do
        trial += '~';
    while (std::filesystem::exists(trial, error)); // leaves other files alone
    const bool fits = write(trial);
    // Removed whether or not the trial succeeded, and before the real file is written, so that the
    // two do not need room at the same time.
    std::filesystem::remove(trial, error);
    // When the trial has failed, the second write is not even begun and the old file keeps its
    // contents.
    return fits && write(file);
}

class Window : public ZenStage {
public:
    explicit Window(ZenDirector* director) :
        ZenStage(director, {100, 100, kWidth, kHeight}, "Mail", 0, 0),
        m_desk(new ZenStage(this, deskIn(kWidth, kHeight), 1))
    {
        setBackground(director->color("grey85", 1));
        m_desk->setBackground(director->color("steel blue", 1));
        // handleResize() sets the size of the desk instead.
        m_desk->followSize(0);
        ZenMakeUp* const look =
            director->makeUpFont(director->makeUpBackground(director->defaultMakeUp(), director->color("grey85", 1)),
                                 director->font("%helvetica-12"));

        // Used for three menus: in the bar, on the right button and in the frame. Each gets its
        // own items from makeMenu(), so a new entry here appears in all of them.
        const std::vector<Entry> forLetter = {{"Open in a window", [this] { openLetter(); }},
                                              {"Move to",
                                               nullptr,
                                               {{"In", [this] { moveLetter(0); }},
                                                {"Out", [this] { moveLetter(1); }},
                                                {"Old", [this] { moveLetter(2); }}}},
                                              {"Save as...", [this] { saveLetter(); }},
                                              {"Delete...", [this] { deleteLetter(); }}};
        std::vector<Entry> forBar = forLetter;
        // The empty entry becomes a line between the actions for a letter and "Quit".
        forBar.insert(forBar.end(), {{}, {"Quit", [this] { handleQuit(); }}});
        const char* const menus[] = {"Letter", "Help"};
        auto* const bar = new ZenMenuBar(director, Zen2dRect(0, 0, kWidth, kBar), 2, menus, 2, look);
        bar->setSubMenu(0, makeMenu(look, forBar));
        bar->setSubMenu(1, makeMenu(look, {{"How to read letters", [=] { openAlone(director, kHelp); }}}));
        for (const ZenPosition side : {ZenLeft, ZenRight})
            bar->setAttachment(side, ZenFixed, 0);
        bar->setAttachment(ZenHorizontal, ZenElastic, 0);
        append(bar, 0);
        m_menu.reset(makeMenu(look, forLetter));

        ZenMakeUp* const page = director->makeUpBackground(look, director->color("white", 1)); // as in the folder
        std::vector<const char*> senders{kAll};
        // Adds each name at its first letter: Everybody, Anna, Ben, Clara, Dora, Emil. The names
        // come from the letters at the start, so a sender stays in the box even when all his
        // letters have been deleted. The texts are compared, since equal names need not have equal
        // pointers.
        for (const Letter& letter : kLetters)
            if (std::none_of(senders.begin(), senders.end(),
                             [&](const char* name) { return std::strcmp(name, letter.from) == 0; }))
                senders.push_back(letter.from);
        m_sender =
            new ZenComboBox(director, {kMargin, kBar + kMargin, 220, 24}, kAll,
                            static_cast<unsigned short>(senders.size()), senders.data(), nullptr, ZenLeft, 8, 2, look);
        m_sender->setLabel("From");
        m_sender->setFont(look->font()); // also for its list
        m_sender->setCallback(new Action([this] { list(); }));
        append(m_sender, 0);

        m_folder = new ZenFolder(director, {kMargin, kTop, kLeft - 2 * kMargin, kHeight - kTop - kMargin}, look);
        m_folder->maxIndexChar(3);
        m_folder->setLabels(3, kTabs);
        m_folder->setCallback(new Action([this] { list(); }));
        append(m_folder, 0);

        m_list = new ZenStringList(director, m_folder->workArea(nullptr), 0, nullptr, nullptr, ZenRight, 2, 6, page);
        m_list->exclusive(1);
        m_list->showScrollBar(ZenVertical);
        m_list->verticalScrollBar()->setBackground(background());
        // Selects first, because the entries of the menu act on the selected letter and would
        // otherwise hit another than the one under the pointer.
        m_list->setRole(new LettersRole([this](unsigned short item, const Zen2dPoint& place) {
            select(item);
            m_menu->show(place, 1);
        }));
        // The secondary callback belongs to the single click, the main one below to the double
        // click.
        m_list->setSecondaryCallback(new Action([this] { display(); }));
        m_list->setCallback(new Action([this] { openLetter(); }));
        m_closed = envelope(kClosed);
        m_open = envelope(kOpen);
        // The list is no child of the folder. It lies over the folder's page in a higher layer,
        // and one list serves all tabs: turning the page only changes its rows.
        append(m_list, 1);
        for (ZenActor* const actor : {static_cast<ZenActor*>(m_folder), static_cast<ZenActor*>(m_list)}) {
            const Zen2dRect box = actor->bbox2d(nullptr); // grows with the window, downwards
            actor->setAttachment(ZenTop, ZenFixed, static_cast<unsigned long>(box.y));
            // The folder ends at 72 + 508 = 580 in a window 590 high, so 10 pixels stay free below
            // it at any height.
            actor->setAttachment(ZenBottom, ZenFixed, static_cast<unsigned long>(kHeight - box.bottom()));
            actor->setAttachment(ZenVertical, ZenElastic, 0);
        }

        m_frame = addPage(m_desk, {20, 20, 480, 360});
        m_frame->setName("Letter"); // the text of its icon
        m_frame->showDecoration(7);
        m_frame->showTitleBar("", 22);
        m_frame->titleBar()->setFont(look->font());
        // Keeps the old role until the constructor ends, when the title has long had its new one,
        // and then deletes it.
        const std::unique_ptr<ZenRole> before(m_frame->titleBar()->getRole()); // each title has its own
        m_frame->titleBar()->setRole(new TitleRole(m_frame, [this] { enlarge(); }));
        auto* const role = new ZenDecorRole;
        role->menuRole()->setMenu(makeMenu(look, forLetter));
        m_frame->setRole(role);
        // Comes after everything is built, since it reads the sender box and the folder and writes
        // to the list and the frame.
        list();
        // The second row, which is "The bridge" when the tab "In" is open. It is long enough to
        // scroll.
        select(1);
        show();
    }

    void handleResize(const Zen2dRect& from, const Zen2dRect& to) override
    {
        ZenStage::handleResize(from, to);
        // Asked before the desk changes: afterwards the frame would still have the old size,
        // differ from desk() and never count as enlarged.
        const bool isEnlarged = m_frame->bbox2d(nullptr) == desk();
        m_desk->moveResize(deskIn(int(to.w), int(to.h)));
        if (isEnlarged)
            place(desk());
    }

private:
    static Zen2dRect deskIn(int width, int height)
    {
        // At 920 x 590 this gives 540 x 542. A window 300 wide would give 300 - 370 - 10 = -80, a
        // huge number once unsigned, so neither length falls below 1.
        return {kLeft, kBar + kMargin, unsigned(std::max(width - kLeft - kMargin, 1)),
                unsigned(std::max(height - kBar - 2 * kMargin, 1))};
    }

    // In the desk's own coordinates, which start at 0, so that it can be compared with the box of
    // the frame.
    Zen2dRect desk() const { return {0, 0, m_desk->width(), m_desk->height()}; }

    ZenBitmap* envelope(const unsigned char* bits)
    {
        auto* const bitmap = new ZenBitmap(this, 16, 10, 1);
        bitmap->setBits({0, 0, 16, 10}, bits, 20, 8, 1);
        return bitmap;
    }

    // Keeps the rule that row i of the list shows m_listed[i]: both are emptied together and grow
    // together. With the tab "In" and the sender Anna, two rows remain, "Lunch on Friday?" and
    // "Re: Keys"; her third letter lies under "Out".
    void list() // the letters of this tab and sender
    {
        const char* const from = m_sender->getText();
        m_list->beginDrawing(1);
        m_list->empty();
        m_listed.clear();
        for (Letter& letter : m_letters)
            if (letter.tab == m_folder->selectedIndex() &&
                (std::strcmp(from, kAll) == 0 || std::strcmp(from, letter.from) == 0)) {
                // Points into m_letters, so it holds only until a letter is erased from there.
                m_listed.push_back(&letter);
                m_list->addLabel((std::string(letter.from) + ":  " + letter.subject).c_str(), m_closed);
            }
        m_list->flushDrawing(1);
        select(0);
    }

    // Calls display() itself, so that the envelopes and the frame also follow a selection that no
    // click has made.
    void select(unsigned short item)
    {
        m_list->setSelectedItem(item, 1);
        display();
    }

    // Null when no row is selected, for instance when no letter matches; each caller checks for
    // that. The result must not be kept beyond the next deletion.
    Letter* selected() const
    {
        const long item = m_list->getFirstSelectedItem();
        return item < 0 ? nullptr : m_listed[static_cast<std::size_t>(item)];
    }

    void display()
    {
        m_list->beginDrawing(1);
        for (unsigned short i = 0; i < m_list->count(); ++i)
            m_list->setLabel(i, m_list->getLabel(i), m_list->isSelected(i) ? m_open : m_closed);
        m_list->flushDrawing(1);
        const Letter& letter = selected() ? *selected() : kNothing;
        m_frame->titleBar()->setLabel(letter.subject);
        fill(m_frame, letter);
        bringBack();
    }

    void bringBack() // the frame, when it is an icon or its title has left the desk
    {
        m_desk->beginDrawing();
        // Before the box is measured, which should be that of the frame and not that of its icon.
        m_frame->iconify(0);
        const Zen2dRect box = m_frame->bbox2d(nullptr);
        // Tests the middle of the upper edge, where the title can be grasped. A frame 480 wide at
        // x = -250 has its middle at -10, off the desk, and is moved by 270 to x = 20. Its size
        // stays.
        if (!desk().contains({box.x + int(box.w) / 2, box.y}))
            m_frame->apply2d(Zen2dMatrix(Zen2dPoint(20 - box.x, 20 - box.y)));
        m_desk->flushDrawing(1);
    }

    void enlarge() // the frame to the size of the desk, or back to its own
    {
        const Zen2dRect box = m_frame->bbox2d(nullptr);
        // No flag records that the frame is enlarged: its box tells. A frame that was moved or
        // resized by hand since then is enlarged again instead of going back.
        if (box == desk())
            return place(m_place);
        // Only stored here and not in handleResize(), so the frame finds its own size again even
        // if the window has changed in between.
        m_place = box;
        place(desk());
    }

    void place(const Zen2dRect& box) // the frame
    {
        m_desk->beginDrawing();
        // Works out the change that maps the present box onto the wanted one. From 480 x 360 to
        // 540 x 542, this stretches the width by 1.125 and the height by about 1.5.
        m_frame->apply2d(ZenCompute2dMatrix(m_frame->bbox2d(nullptr), box));
        m_desk->flushDrawing(1);
    }

    void openLetter()
    {
        if (const Letter* const letter = selected())
            openAlone(director(), *letter);
    }

    void moveLetter(int tab)
    {
        if (Letter* const letter = selected()) {
            letter->tab = tab;
            // The letter usually leaves the open tab, so the rows are made anew and the first is
            // selected. The pointers stay valid, as only a field of the letter has changed.
            list();
        }
    }

    // Shows a dialog. The window ignores its input until the user has answered.
    template<class Dialog>
    auto ask(Dialog& dialog)
    {
        setSensitive(0);
        // The desk is a stage of its own and has to be switched off and on separately.
        m_desk->setSensitive(0);
        // Waits for the answer. The type is left open because a question gives yes or no, but the
        // file selector a name.
        const auto answer = dialog.get(0, 1);
        setSensitive(1);
        m_desk->setSensitive(1);
        return answer;
    }

    bool agrees(const char* question)
    {
        ZenQuestionDialog dialog(director(), question);
        return ask(dialog);
    }

    void tell(const char* message) // a question that has one answer
    {
        ZenQuestionDialog dialog(director(), message);
        dialog.setTitle("Mail");
        delete dialog.object("apply"); // at the left
        if (auto* const answer = static_cast<ZenReliefLabel*>(dialog.object("cancel"))) {
            answer->setLabel("OK");
            dialog.setFocus(answer); // Return answers, too
        }
        // The answer does not matter, as there is only one.
        ask(dialog);
    }

    void saveLetter()
    {
        // Stays valid while the dialogs are open, since ask() keeps the window from moving or
        // deleting letters meanwhile.
        const Letter* const letter = selected();
        if (!letter)
            return;
        ZenFileSelector files(director(), ".", "*.txt");
        files.setLabel("Save the letter as");
        const std::string suggested = std::string(letter->subject) + ".txt";
        files.setResult(suggested.c_str());
        const char* const chosen = ask(files);
        if (!chosen)
            return;
        std::filesystem::path file = chosen;
        // For the letter "Ruler", a choice of "letters/" becomes "letters/Ruler.txt".
        if (!file.has_filename()) // a folder alone
            file /= suggested;
        std::error_code error;
        // Asks only when the file exists. A refusal ends the whole saving, without a second choice
        // of a name.
        if (std::filesystem::exists(file, error) && !agrees("There is such a file. Replace it?"))
            return;
        if (!store(file, letter->text))
            tell("The letter could not be saved.");
    }

    void deleteLetter()
    {
        const Letter* const letter = selected();
        if (!letter || !agrees("Delete this letter?"))
            return;
        // The distance from the start of the vector is the letter's index. Erasing moves all later
        // letters down by one: without index 2, the letter at 3 is found at 2. The pointers in
        // m_listed are then wrong, so list() has to follow at once.
        m_letters.erase(m_letters.begin() + (letter - m_letters.data()));
        list();
    }

    ZenStage* const m_desk; // a window deletes its children
    ZenComboBox* m_sender;
    ZenFolder* m_folder;
    ZenStringList* m_list;
    ZenFrame* m_frame;                    // shows the selected letter
    Zen2dRect m_place;                    // where the frame was before it filled the desk
    std::unique_ptr<ZenPopupMenu> m_menu; // opens on a letter
    ZenUse<ZenBitmap> m_closed, m_open;   // envelopes: the selected letter is open
    // Changed by moving and deleting only. It never grows, so adding a letter would need a new
    // call of list(), as the vector may then move its contents.
    std::vector<Letter> m_letters{std::begin(kLetters), std::end(kLetters)};
    std::vector<Letter*> m_listed;
};

} // namespace

int main()
{
    // Closing the window deletes the director, which deletes everything else.
    auto* const window = new Window(new ZenDirector("Mail"));
    window->onExit(new ZenExitCallback);
    // From here on, the callbacks and roles set up in the constructor do all the work.
    ZenPlay();
}
