// Lays out the windows of the ready-made dialogs, and saves each as data for them.

#include <zen/zen.h>

#include <iostream>
#include <string>

namespace {

constexpr int kMargin = 10, kRowHeight = 26, kButtonWidth = 84;

// A window that is being laid out. It stays hidden.
class Layout {
public:
    Layout(ZenDirector* director, unsigned int width, unsigned int height) :
        m_director(director), m_stage(director, {300, 200, width, height}, "", 0, 0),
        m_face(director->makeUpFont(director->defaultMakeUp(), director->font("%helvetica-12"))),
        m_paper(director->makeUpBackground(m_face, director->color("white", 1)))
    {
    }

    ZenReliefLabel* text(const char* name, const Zen2dRect& rect)
    {
        auto* const label = new ZenReliefLabel(m_director, rect, "", nullptr, ZenBottom, 0, 10, m_face);
        label->showBackground(0);
        add(label, name, nullptr, nullptr);
        label->setRole(nullptr); // it is only looked at
        return label;
    }

    void button(const char* label, const char* callback, ZenPosition side, int place) // in the row at the bottom
    {
        const auto width = static_cast<int>(m_stage.width()), height = static_cast<int>(m_stage.height());
        const int offset = kMargin + place * (kButtonWidth + kMargin);
        auto* const button = new ZenReliefLabel(m_director,
                                                {side == ZenLeft ? offset : width - offset - kButtonWidth,
                                                 height - kMargin - kRowHeight, kButtonWidth, kRowHeight},
                                                label, nullptr, ZenCentre, 2, 0, m_face);
        add(button, callback, "Button", callback);
        button->setAttachment(side, ZenFixed, static_cast<unsigned long>(offset));
        button->setAttachment(ZenBottom, ZenFixed, kMargin);
    }

    ZenTextField* field(const char* name, const char* callback, const Zen2dRect& rect)
    {
        auto* const field = new ZenTextField(m_director, rect, "", 2, m_paper);
        add(field, name, "TextField", callback);
        return field;
    }

    ZenStringList* list(const char* name, const char* callback, const Zen2dRect& rect)
    {
        auto* const list = new ZenStringList(m_director, rect, 0, nullptr, nullptr, ZenRight, 2, 4, m_paper);
        list->exclusive(1);
        add(list, name, "StringList", callback);
        list->showScrollBar(ZenVertical);
        return list;
    }

    // Keeps its distance from these sides, and grows between two that face each other.
    void attach(ZenActor* actor, std::initializer_list<ZenPosition> sides)
    {
        const Zen2dRect box = actor->bbox2d(nullptr);
        const int right = static_cast<int>(m_stage.width()) - box.right(),
                  bottom = static_cast<int>(m_stage.height()) - box.bottom();
        unsigned int all = 0;
        for (const ZenPosition side : sides) {
            const int distance = side == ZenLeft ? box.x : side == ZenRight ? right : side == ZenTop ? box.y : bottom;
            actor->setAttachment(side, ZenFixed, static_cast<unsigned long>(distance));
            all |= side;
        }
        if ((all & ZenLeft) && (all & ZenRight))
            actor->setAttachment(ZenHorizontal, ZenFixed, 0);
        if ((all & ZenTop) && (all & ZenBottom))
            actor->setAttachment(ZenVertical, ZenFixed, 0);
    }

    void save(const std::string& file) { m_stage.save(file.c_str()); }

private:
    void add(ZenActor* actor, const char* name, const char* role, const char* callback)
    {
        actor->setName(name);
        if (callback)
            actor->setCallbackName(ZenGetKey(callback, 1));
        m_stage.append(actor, 0);
        if (role)
            actor->setRole(role);
    }

    ZenDirector* m_director;
    ZenStage m_stage;
    ZenMakeUp *m_face, *m_paper;
};

void makeFileSelector(ZenDirector* director, const std::string& file)
{
    constexpr int width = 420, height = 400, foldersWidth = 150;
    constexpr int listsTop = 2 * kMargin + kRowHeight, listsBottom = height - 3 * kMargin - 2 * kRowHeight;
    constexpr int filesLeft = 2 * kMargin + foldersWidth;
    Layout window(director, width, height);
    window.attach(window.field("dirtext", "ChangeDir", {kMargin, kMargin, width - 2 * kMargin, kRowHeight}),
                  {ZenLeft, ZenRight, ZenTop});
    window.attach(window.list("dirlist", "SelectDir", {kMargin, listsTop, foldersWidth, listsBottom - listsTop}),
                  {ZenLeft, ZenTop, ZenBottom});
    window.attach(
        window.list("filelist", "apply", {filesLeft, listsTop, width - kMargin - filesLeft, listsBottom - listsTop}),
        {ZenLeft, ZenRight, ZenTop, ZenBottom});
    window.attach(
        window.field("filetext", "InputFile", {kMargin, listsBottom + kMargin, width - 2 * kMargin, kRowHeight}),
        {ZenLeft, ZenRight, ZenBottom});
    window.button("Update", "reset", ZenLeft, 0);
    window.button("Cancel", "cancel", ZenRight, 0);
    window.button("OK", "apply", ZenRight, 1);
    window.save(file);
}

void makeQuestion(ZenDirector* director, const std::string& file)
{
    Layout window(director, 240, 140);
    window.text("title", {20, 20, 200, 20});
    window.button("Yes", "apply", ZenLeft, 0);
    window.button("No", "cancel", ZenRight, 0);
    window.save(file);
}

void makePrompt(ZenDirector* director, const std::string& file, bool withChoices)
{
    constexpr int width = 320, listHeight = 160;
    Layout window(director, width, withChoices ? 2 * kMargin + listHeight + 100 : 110);
    if (withChoices)
        window.attach(window.list("strlist", "chooseitem", {0, 0, width, listHeight}), {ZenLeft, ZenRight, ZenTop});
    window.attach(
        window.field("strtext", "chooseitem", {20, 20 + (withChoices ? listHeight : 0), width - 40, kRowHeight}),
        {ZenLeft, ZenRight, ZenTop});
    window.button("OK", "apply", ZenLeft, 0);
    window.button("Cancel", "cancel", ZenRight, 0);
    window.save(file);
}

} // namespace

int main(int argc, char** argv)
{
    if (argc != 2) {
        std::cerr << "usage: makedialogs folder\n";
        return 1;
    }
    const std::string folder = argv[1];
    ZenDirector director("makedialogs");
    makeFileSelector(&director, folder + "/filesel.zen");
    makeQuestion(&director, folder + "/question.zen");
    makePrompt(&director, folder + "/askstr.zen", false);
    makePrompt(&director, folder + "/asksel.zen", true);
}
