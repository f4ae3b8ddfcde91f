// Lays out the windows of the ready-made dialogs, and saves each as data for them.

#include <zen/zen.h>

#include <cstdlib>
#include <fstream>
#include <iostream>
#include <string>

namespace {

// In pixels. The row of buttons at the bottom takes kMargin + kRowHeight = 36 of them, which a
// dialog has to leave free when it chooses its height.
constexpr int kMargin = 10, kRowHeight = 26, kButtonWidth = 84;

// A window that is being laid out. It stays hidden.
class Layout {
public:
    // The members are initialised in the order of their declaration. The stage and m_face need the
    // director, and m_paper is derived from m_face, so m_face has to stay declared before m_paper.
    Layout(ZenDirector* director, unsigned int width, unsigned int height) :
        m_director(director), m_stage(director, {300, 200, width, height}, "", 0, 0),
        m_face(director->makeUpFont(director->defaultMakeUp(), director->font("%helvetica-12"))),
        m_paper(director->makeUpBackground(m_face, director->color("white", 1)))
    {
    }

    // The label starts empty and is found later by its name.
    ZenReliefLabel* text(const char* name, const Zen2dRect& rect)
    {
        auto* const label = new ZenReliefLabel(m_director, rect, "", nullptr, ZenBottom, 0, 10, m_face);
        label->showBackground(0);
        add(label, name, nullptr, nullptr);
        // A null role passed to add leaves the role as it is, so taking it away needs this call,
        // after add.
        label->setRole(nullptr); // a title does not answer to the mouse
        return label;
    }

    // Place 0 is the outermost button on its side, and higher places go inwards. The callback also
    // serves as the actor's name.
    void button(const char* label, const char* callback, ZenPosition side, int place) // in the row at the bottom
    {
        const auto width = static_cast<int>(m_stage.width()), height = static_cast<int>(m_stage.height());
        // In a window 420 wide, place 0 on the right has offset 10 and starts at 420 - 10 - 84 =
        // 326. Place 1 has offset 104 and starts at 232, which leaves a gap of 10 between them.
        const int offset = kMargin + place * (kButtonWidth + kMargin);
        auto* const button = new ZenReliefLabel(m_director,
                                                {side == ZenLeft ? offset : width - offset - kButtonWidth,
                                                 height - kMargin - kRowHeight, kButtonWidth, kRowHeight},
                                                label, nullptr, ZenCentre, 2, 0, m_face);
        add(button, callback, "Button", callback);
        // The attachments repeat the distances of the rectangle above, so the button does not jump
        // when they take effect. If one changes, the other has to follow.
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

    // The actor keeps its distance from these sides of the window. Between two opposite sides it grows with the window.
    void attach(ZenActor* actor, std::initializer_list<ZenPosition> sides)
    {
        // The distances come from where the actor is now, so it has to have its final place, in a
        // window of its final size, before it is attached.
        const Zen2dRect box = actor->bbox2d(nullptr);
        const int right = static_cast<int>(m_stage.width()) - box.right(),
                  bottom = static_cast<int>(m_stage.height()) - box.bottom();
        unsigned int all = 0;
        for (const ZenPosition side : sides) {
            const int distance = side == ZenLeft ? box.x : side == ZenRight ? right : side == ZenTop ? box.y : bottom;
            actor->setAttachment(side, ZenFixed, static_cast<unsigned long>(distance));
            // The sides are bits, collected here to find opposite pairs below. Left, top and
            // bottom together make the actor grow in height but not in width.
            all |= side;
        }
        if ((all & ZenLeft) && (all & ZenRight))
            actor->setAttachment(ZenHorizontal, ZenFixed, 0);
        if ((all & ZenTop) && (all & ZenBottom))
            actor->setAttachment(ZenVertical, ZenFixed, 0);
    }

    // Takes a corner and no size, unlike text, and gives the label no name.
    void title(const char* label, const Zen2dPoint& corner) // names the gadget beside it or below it
    {
        auto* const text = new ZenReliefLabel(m_director, corner, label, nullptr, ZenRight, 0, 0, m_face);
        text->showBackground(0);
        add(text, nullptr, nullptr, nullptr);
        text->setRole(nullptr);
    }

    void cluster(const char* label, const Zen2dRect& rect)
    {
        add(new ZenCluster(m_director, rect, label, nullptr, ZenRight, 2, 0, m_face), nullptr, nullptr, nullptr);
    }

    // oneOfSeveral changes the shape of the mark. It does not connect the toggle with its
    // neighbours.
    void toggle(const char* name, const char* label, const Zen2dPoint& corner, bool oneOfSeveral)
    {
        auto* const toggle = new ZenToggle(m_director, corner, label, nullptr, ZenRight, 2, 0, m_face);
        toggle->useDiamond(oneOfSeveral);
        add(toggle, name, "Toggle", nullptr);
    }

    ZenScene* scene(const char* name, const Zen2dRect& rect, const char* background)
    {
        auto* const scene = new ZenScene(m_director, rect, 1, m_face);
        scene->setBackground(m_director->color(background, 0));
        // The view is centred on the origin and runs from -1 to 1 in both directions, whatever the
        // shape of the rectangle. The camera looks at it along the z axis, with y upwards.
        scene->currentCamera()->orthographic({-1, -1, 2, 2}, -10, 10);
        scene->currentCamera()->lookAt({0, 0, 5}, {0, 0, 0}, {0, 1, 0});
        add(scene, name, nullptr, nullptr);
        return scene;
    }

    void wheel(const char* name, const Zen2dRect& rect)
    {
        // The longer side decides: 110 x 18 gives a horizontal wheel, 18 x 98 a vertical one. A
        // square counts as vertical.
        const ZenPosition along = rect.w > rect.h ? ZenHorizontal : ZenVertical;
        add(new ZenThumbWheel(m_director, rect, along, 2, m_face), name, "ThumbWheel", nullptr);
    }

    void slider(const char* name, const Zen2dRect& rect)
    {
        add(new ZenSlider(m_director, rect, ZenHorizontal, 2, m_face), name, "Slider", nullptr);
    }

    // Mind the order: the name comes first here and the label second, while the overload for the
    // bottom row starts with the label. This one sets no callback and no attachments.
    void button(const char* name, const char* label, const Zen2dRect& rect)
    {
        add(new ZenReliefLabel(m_director, rect, label, nullptr, ZenCentre, 2, 0, m_face), name, "Button", nullptr);
    }

    void choice(const char* name, const Zen2dRect& rect, std::initializer_list<const char*> labels)
    {
        add(new ZenComboBox(m_director, rect, "", static_cast<unsigned short>(labels.size()), labels.begin(), nullptr,
                            ZenRight, 4, 2, m_paper),
            name, "ComboBox", nullptr);
    }

    void save(const std::string& file)
    {
        std::ofstream out(file);
        m_stage.save(out);
        // Write errors may show only when the buffer is emptied, hence the flush before the test.
        // A file that could not be opened fails here as well. The program then ends at once, and
        // files saved earlier stay.
        if (!out.flush()) {
            std::cerr << "makedialogs: can't write " << file << '\n';
            std::exit(1);
        }
    }

private:
    // Null leaves out the step for that argument. The name and the callback are set before the
    // actor joins the stage, the role after it.
    void add(ZenActor* actor, const char* name, const char* role, const char* callback)
    {
        if (name)
            actor->setName(name);
        if (callback)
            actor->setCallbackName(ZenGetKey(callback, 1));
        m_stage.append(actor, 0);
        if (role)
            actor->setRole(role);
    }

    ZenDirector* m_director;
    ZenStage m_stage;
    ZenUse<ZenMakeUp> m_face, m_paper;
};

void makeFileSelector(ZenDirector* director, const std::string& file)
{
    constexpr int width = 420, foldersWidth = 150, listHeight = 16 * 16 + 4; // whole rows, and the frame
    constexpr int listsTop = 2 * kMargin + kRowHeight, listsBottom = listsTop + listHeight;
    // The lists run from 46 to 306, the field below them from 316 to 342, and the buttons from 352
    // to 378, which makes the height 388 with a margin of 10 between the rows.
    constexpr int height = listsBottom + 3 * kMargin + 2 * kRowHeight;
    constexpr int filesLeft = 2 * kMargin + foldersWidth;
    Layout window(director, width, height);
    window.attach(window.field("dirtext", "ChangeDir", {kMargin, kMargin, width - 2 * kMargin, kRowHeight}),
                  {ZenLeft, ZenRight, ZenTop});
    // Not attached on the right, so this list keeps its width, and a wider window gives the extra
    // space to the list of files. In a window 100 wider, that one grows from 240 to 340.
    window.attach(window.list("dirlist", "SelectDir", {kMargin, listsTop, foldersWidth, listHeight}),
                  {ZenLeft, ZenTop, ZenBottom});
    window.attach(window.list("filelist", "apply", {filesLeft, listsTop, width - kMargin - filesLeft, listHeight}),
                  {ZenLeft, ZenRight, ZenTop, ZenBottom});
    // Without the top side, the field keeps its height and moves down with the bottom edge, while
    // the lists above it grow.
    window.attach(
        window.field("filetext", "InputFile", {kMargin, listsBottom + kMargin, width - 2 * kMargin, kRowHeight}),
        {ZenLeft, ZenRight, ZenBottom});
    window.button("Update", "reset", ZenLeft, 0);
    window.button("Cancel", "cancel", ZenRight, 0);
    // Has the same callback name as the list of files, so both lead to the same action.
    window.button("OK", "apply", ZenRight, 1);
    window.save(file);
}

// The text leaves 20 on either side of a window 240 wide. The buttons start at 104, well below its
// end at 40.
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
    // With the list the window is 280 high, the field starts at 180 and the buttons at 244.
    // Without it these are 110, 20 and 74.
    Layout window(director, width, withChoices ? 2 * kMargin + listHeight + 100 : 110);
    if (withChoices)
        window.attach(window.list("strlist", "chooseitem", {0, 0, width, listHeight}), {ZenLeft, ZenRight, ZenTop});
    // The field has its height from the dialog, below a list of any height.
    window.attach(
        window.field("strtext", "chooseitem", {20, 20 + (withChoices ? listHeight : 0), width - 40, kRowHeight}),
        {ZenLeft, ZenRight});
    window.button("OK", "apply", ZenLeft, 0);
    window.button("Cancel", "cancel", ZenRight, 0);
    window.save(file);
}

// Only the layout is made here. ZenTextureInspector finds the gadgets by name and gives them their contents and
// actions.
void makeTexturePanel(ZenDirector* director, const std::string& file)
{
    // Here left and right are the starts of two columns of clusters. The first ends at 276 + 142 =
    // 418, the second starts 12 further on and ends at 430 + 230 = 660, which leaves the margin of
    // 12 in a window 672 wide.
    constexpr int row = 26, margin = 12, left = 276, right = 430, fieldWidth = 56, fieldHeight = 22;
    Layout window(director, 672, 474);
    // Puts a row of fields next to each other. As x is a copy, it can move on by 62 for each
    // field: the row that starts at 444 continues at 506 and 568.
    const auto numbers = [&](std::initializer_list<const char*> names, int x, int y) {
        for (const char* const name : names) {
            window.field(name, nullptr, {x, y, fieldWidth, fieldHeight});
            x += fieldWidth + 6;
        }
    };

    window.scene("scene", {margin, margin, 252, 240}, "#303438");
    window.title("Image", {margin, 268});
    window.choice("name", {56, 264, 146, 24}, {"default", "brick.ppm", "marble.ppm", "wood.ppm"});
    window.button("texopen", "Open...", {208, 264, 56, 24});
    window.scene("image", {margin, 298, 130, 130}, "#303438");
    window.toggle("notexture", "No texture", {154, 297}, false);
    window.toggle("wrapu", "Repeat across", {154, 297 + row}, false);
    window.toggle("wrapv", "Repeat up", {154, 297 + 2 * row}, false);
    window.title("Quality", {154, 304 + 3 * row});
    // The field shows its value but does not let the user type one.
    window.field("qualitytfd", nullptr, {208, 300 + 3 * row, 56, fieldHeight})->readOnly(1);
    window.wheel("qualityslider", {154, 410, 110, 18});

    // A cluster does not hold its gadgets: they are appended to the window like the cluster
    // itself, and have window coordinates. Whoever moves a cluster has to move them too.
    window.cluster("Surface", {left, 8, 142, 106});
    window.toggle("mmodulate", "Lit", {left + 14, 25}, true);
    window.toggle("mdecal", "Unlit", {left + 14, 25 + row}, true);
    window.toggle("mblend", "Blended", {left + 14, 25 + 2 * row}, true);
    window.cluster("Blend colour", {left, 122, 142, 130});
    window.scene("bcolor", {left + 10, 142, 98, 98}, "#303438");
    // The scene spans 286 to 384 and the wheel 390 to 408, so both sides of the cluster, 276 to
    // 418, keep a space of 10.
    window.wheel("bcslider", {left + 114, 142, 18, 98});

    window.cluster("Mapping", {right, 8, 230, 244});
    window.toggle("gdefault", "As the object says", {right + 14, 25}, true);
    window.toggle("gplane", "Flat, along two directions", {right + 14, 25 + row}, true);
    window.toggle("geye", "Flat, as the viewer sees them", {right + 14, 25 + 2 * row}, true);
    window.toggle("gspherical", "Like a mirror", {right + 14, 25 + 3 * row}, true);
    window.title("Across", {right + 14, 146});
    numbers({"pux", "puy", "puz"}, right + 14, 164);
    window.title("Upwards", {right + 14, 194});
    numbers({"pvx", "pvy", "pvz"}, right + 14, 212);

    // The five rows start at 282, 310, 338, 366 and 394. A single field ends at 352 + 56 = 408,
    // before the bars at 418. A second field would reach from 414 to 470, so rows with two fields
    // have no bar.
    constexpr int top = 282, step = row + 2, fields = left + 76, bars = left + 142;
    window.cluster("Place", {left, 260, 384, 168});
    constexpr const char* titles[] = {"Move", "Centre", "Width", "Height", "Turn"};
    // The bound has to match the number of titles, and their order that of the rows of fields
    // below.
    for (int i = 0; i < 5; ++i)
        window.title(titles[i], {left + 14, top + 4 + i * step});
    numbers({"2dtx", "2dty"}, fields, top);
    numbers({"2dcx", "2dcy"}, fields, top + step);
    numbers({"2dsxtfd"}, fields, top + 2 * step);
    numbers({"2dsytfd"}, fields, top + 3 * step);
    numbers({"2drtfd"}, fields, top + 4 * step);
    window.slider("2dsxslider", {bars, top + 2 + 2 * step, 228, 18});
    window.slider("2dsyslider", {bars, top + 2 + 3 * step, 228, 18});
    window.wheel("2drslider", {bars, top + 2 + 4 * step, 228, 18});

    // The pair ends at 570 + 90 = 660, in line with the clusters above. Both buttons have a name
    // but no callback name, unlike the bottom rows of the other dialogs.
    window.button("apply", "Apply", {472, 438, 90, row});
    window.button("dismiss", "Close", {570, 438, 90, row});
    window.save(file);
}

} // namespace

// Writes the five dialogs one after the other with one director, and returns 1 for a wrong number
// of arguments or a missing font.
int main(int argc, char** argv)
{
    if (argc != 2) {
        std::cerr << "usage: makedialogs folder\n";
        return 1;
    }
    // The folder has to exist: opening a file for writing does not create folders, and save would
    // end the program.
    const std::string folder = argv[1];
    ZenDirector director("makedialogs");
    // Checked before the first file is opened, so that a wrong environment leaves existing files
    // as they are.
    if (!director.defaultMakeUp()->vfont()) { // the files would lack the vector font, too
        std::cerr << "makedialogs: ZENHOME has to name the folder of the project\n";
        return 1;
    }
    makeFileSelector(&director, folder + "/filesel.zen");
    makeQuestion(&director, folder + "/question.zen");
    makePrompt(&director, folder + "/askstr.zen", false);
    makePrompt(&director, folder + "/asksel.zen", true);
    makeTexturePanel(&director, folder + "/edttex.zen");
}
