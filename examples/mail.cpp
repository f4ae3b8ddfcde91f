// A mail reader: a folder of letters by tabs and by sender. A click on a letter shows it in the frame on the desk,
// which can be moved, resized, scrolled and iconified there, and a double click in a window of its own.

#include <zen/zen.h>

#include <algorithm>
#include <cstring>
#include <functional>
#include <string>
#include <vector>

namespace {

constexpr int kMargin = 10;
constexpr int kLeft = 370; // where the desk begins
constexpr int kTop = 44;
constexpr int kLine = 18;
constexpr const char* kAll = "Everybody";

struct Letter {
    int tab;
    const char *from, *subject, *text;
};

constexpr const char* kTabs[] = {"In", "Out", "Old"};
constexpr Letter kLetters[] = {
    {0, "Anna", "Lunch on Friday?",
     "Hello,\n\nthe place by the river has a new cook.\nShall we try it at noon?\n\nAnna"},
    {0, "Ben", "The bridge",
     "Dear all,\n\nthe drawings of the bridge are done. What is left:\n\n  - the railings, which the town wants in "
     "green\n"
     "  - the lamps: one for every second post, or one for each?\n  - a name\n\nI have asked three firms what the "
     "railings would cost, and one of them has even answered.\nTheir man comes on Tuesday. Bring a ruler.\n\n"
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

// Shows a letter line by line.
void fill(ZenStage* page, const Letter& letter)
{
    page->beginDrawing();
    page->empty(1);
    page->toStage(nullptr); // back to the top
    ZenDirector* const all = page->director();
    ZenMakeUp* const paper = all->makeUpBackground(all->defaultMakeUp(), page->background());
    ZenMakeUp* const plain = all->makeUpFont(paper, all->font("%helvetica-12"));
    ZenMakeUp* const bold = all->makeUpFont(paper, all->font("%helvetica-14-B"));
    int y = kMargin;
    const auto write = [&](const char* line, ZenMakeUp* makeUp) {
        if (*line) {
            auto* const label = new ZenReliefLabel(all, Zen2dPoint(kMargin, y), line, nullptr, ZenLeft, 0, 0, makeUp);
            page->append(label, 0);
            label->setRole(nullptr);
        }
        y += kLine;
    };
    write((std::string(letter.subject) + ", from " + letter.from).c_str(), bold);
    y += kMargin;
    unsigned int count;
    char** const lines = ZenTextToLabels(letter.text, count);
    for (unsigned int i = 0; i < count; ++i)
        write(lines[i], plain);
    page->flushDrawing(1);
    page->contentsChanged();
}

void openAlone(ZenDirector* director, const Letter& letter)
{
    struct Close : ZenExitCallback {
        void exit(ZenStage* window) override { delete window; }
    };
    auto* const window = new ZenStage(director, {200, 200, 480, 320}, letter.subject, 0, 0);
    window->setBackground(director->color("ivory", 1));
    window->followSize(0);
    window->installAccelerators(1);
    window->onExit(new Close);
    fill(window, letter);
    window->show();
}

class Window : public ZenStage {
public:
    explicit Window(ZenDirector* director) :
        ZenStage(director, {100, 100, 920, 560}, "Mail", 0, 0), m_desk(new ZenStage(this, deskIn(920, 560), 1))
    {
        setBackground(director->color("grey85", 1));
        m_desk->setBackground(director->color("steel blue", 1));
        m_desk->followSize(0);
        ZenMakeUp* const look =
            director->makeUpFont(director->makeUpBackground(director->defaultMakeUp(), director->color("grey85", 1)),
                                 director->font("%helvetica-12"));

        std::vector<const char*> senders{kAll};
        for (const Letter& letter : kLetters)
            if (std::none_of(senders.begin(), senders.end(),
                             [&](const char* name) { return std::strcmp(name, letter.from) == 0; }))
                senders.push_back(letter.from);
        m_sender =
            new ZenComboBox(director, {kMargin, kMargin, 220, 24}, kAll, static_cast<unsigned short>(senders.size()),
                            senders.data(), nullptr, ZenLeft, 8, 2, look);
        m_sender->setLabel("From");
        m_sender->setFont(look->font()); // of its list, too
        m_sender->setCallback(new Action([this] { list(); }));
        append(m_sender, 0);

        m_folder = new ZenFolder(director, {kMargin, kTop, kLeft - 2 * kMargin, 560 - kTop - kMargin}, look);
        m_folder->maxIndexChar(3);
        m_folder->setLabels(3, kTabs);
        m_folder->setCallback(new Action([this] { list(); }));
        append(m_folder, 0);

        m_list = new ZenStringList(director, m_folder->workArea(nullptr), 0, nullptr, nullptr, ZenRight, 2, 6, look);
        m_list->exclusive(1);
        m_list->showScrollBar(ZenVertical);
        m_list->setSecondaryCallback(new Action([this] {
            if (const Letter* const letter = selected())
                display(*letter);
        }));
        m_list->setCallback(new Action([this] {
            if (const Letter* const letter = selected())
                openAlone(this->director(), *letter);
        }));
        append(m_list, 1);
        for (ZenActor* const actor : {static_cast<ZenActor*>(m_folder), static_cast<ZenActor*>(m_list)}) {
            const Zen2dRect box = actor->bbox2d(nullptr); // grows with the window, downwards
            actor->setAttachment(ZenTop, ZenFixed, static_cast<unsigned long>(box.y));
            actor->setAttachment(ZenBottom, ZenFixed, static_cast<unsigned long>(560 - box.bottom()));
            actor->setAttachment(ZenVertical, ZenElastic, 0);
        }
        list();

        ZenMakeUp* const paper = director->makeUpBackground(director->defaultMakeUp(), director->color("ivory", 1));
        m_frame = new ZenFrame(director, {20, 20, 420, 300}, 1, paper);
        m_frame->setName("Letter"); // on its icon
        m_frame->showDecoration(7);
        m_frame->showScrollBars(1, 1, ZenBottom, ZenLeft, 16);
        m_desk->append(m_frame, 0);
        m_frame->getInteriorStage()->followSize(0);
        display(kLetters[1]);
        show();
    }

    void handleResize(const Zen2dRect& from, const Zen2dRect& to) override
    {
        ZenStage::handleResize(from, to);
        m_desk->moveResize(deskIn(int(to.w), int(to.h)));
    }

private:
    static Zen2dRect deskIn(int width, int height)
    {
        return {kLeft, kMargin, unsigned(std::max(width - kLeft - kMargin, 1)),
                unsigned(std::max(height - 2 * kMargin, 1))};
    }

    void list() // the letters of this tab and sender
    {
        const char* const from = m_sender->getText();
        m_list->beginDrawing(1);
        m_list->empty();
        m_listed.clear();
        for (const Letter& letter : kLetters)
            if (letter.tab == m_folder->selectedIndex() &&
                (std::strcmp(from, kAll) == 0 || std::strcmp(from, letter.from) == 0)) {
                m_listed.push_back(&letter);
                m_list->addLabel((std::string(letter.from) + ":  " + letter.subject).c_str(), nullptr);
            }
        m_list->flushDrawing(1);
    }

    void display(const Letter& letter)
    {
        m_frame->showTitleBar(letter.subject, 22);
        fill(m_frame->getInteriorStage(), letter);
    }

    const Letter* selected() const
    {
        const long item = m_list->getFirstSelectedItem();
        return item < 0 ? nullptr : m_listed[static_cast<std::size_t>(item)];
    }

    ZenStage* const m_desk; // a window deletes its children
    ZenComboBox* m_sender;
    ZenFolder* m_folder;
    ZenStringList* m_list;
    ZenFrame* m_frame; // for the letter that is selected
    std::vector<const Letter*> m_listed;
};

} // namespace

int main()
{
    // Closing the window deletes the director, which takes everything along.
    auto* const window = new Window(new ZenDirector("Mail"));
    window->onExit(new ZenExitCallback);
    ZenPlay();
}
