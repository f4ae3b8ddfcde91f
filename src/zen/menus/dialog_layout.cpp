/*
 * Sizes and places dialogs, and prepares their text fields and lists for an answer. The functions
 * that fit a dialog to a label or a prompt measure the actor after it has taken the size of its
 * text, then resize the dialog through fit(). They do so between beginDrawing() and
 * flushDrawing(), so the steps are drawn together. Layouts may lack a field or a list, and the
 * functions for answers accept null for these.
 */
#include "menus/dialog_layout.h"

#include "stage/bracket.h"
#include "stage/fit_actor.h"

#include <zen/dialog.h>
#include <zen/director.h>
#include <zen/report.h>
#include <zen/string_list.h>
#include <zen/text_field.h>

#include <algorithm>
#include <cstring>

namespace {

constexpr int kMargin = 20;
constexpr unsigned int kSmallestWidth = 240, kButtonsHeight = 80;
constexpr unsigned int kMoreWidth = 180; // behind an answer; an empty field has room of its own

// Shifts the actor by the difference of the corners: from (50, 30) to (20, 20) is a shift of (-30,
// -10).
void moveTo(ZenActor* actor, const Zen2dPoint& corner)
{
    const Zen2dRect box = actor->bbox2d(nullptr);
    actor->apply2d(Zen2dMatrix(Zen2dPoint(corner.x - box.x, corner.y - box.y)));
}

void fit(ZenDialog* dialog, unsigned int width, unsigned int height)
{
    // The minimum comes before the comparison, so a dialog 240 wide is left alone when 200 is
    // asked for and the height is right.
    width = std::max(width, kSmallestWidth);
    if (width == dialog->width() && height == dialog->height())
        return;
    dialog->resize(width, height);
    dialog->applyResize(1.0f, 1.0f); // the buttons follow
}

} // namespace

bool _ZenReadLayout_(ZenStage* window, const char* file)
{
    Zen2dRect size(0, 0, 0, 0);
    if (!window->read(file, size, -1)) {
        ZenError("## Can't find file '%s' !.\n", file);
        ZenError("## Check your ZENHOME (or ZenPATH) variable.\n");
        return false;
    }
    // A layout without a size leaves the window as large as it was.
    if (size.w && size.h)
        window->moveResize(size);
    return true;
}

void _ZenPlaceAtPointer_(ZenDialog* dialog)
{
    const ZenDirector* const director = dialog->director();
    const Zen2dPoint pointer = director->queryPointer();
    const Zen2dRect box = dialog->bbox();
    // With a size of 300, a pointer at 400 puts the edge at 250. At 100 the middle would need -50,
    // so the window starts at the pointer instead. ZenDialog::show() takes care of the far edges.
    const auto place = [](int at, int size) { return at < size / 2 ? at : at - size / 2; };
    dialog->move({place(pointer.x, static_cast<int>(box.w)), place(pointer.y, static_cast<int>(box.h))});
}

void _ZenFitToLabel_(ZenDialog* dialog, ZenReliefLabel* question)
{
    dialog->beginDrawing();
    question->fitToContents();
    const Zen2dRect box = question->bbox2d(nullptr);
    moveTo(question, {kMargin, kMargin});
    // Of the box only the size counts, so it may be measured before the move. A label of 200 by 40
    // asks for a dialog of 240 by 120.
    fit(dialog, box.w + 2 * kMargin, box.h + kButtonsHeight);
    dialog->flushDrawing(1);
}

void _ZenSetPromptText_(ZenDialog* dialog, ZenTextField* field, ZenStringList* list, const char* prompt)
{
    if (!field)
        return;
    dialog->beginDrawing();
    field->setLabel(prompt ? prompt : "");
    field->fitToContents();
    const Zen2dRect box = field->bbox2d(nullptr);
    // A field of 100 by 30 with text asks for 100 + 180 + 40 = 320 by 110. Without text it asks
    // for 140, which fit() raises to 240.
    unsigned int width = box.w + (*field->getText() ? kMoreWidth : 0) + 2 * kMargin, height = box.h + kButtonsHeight;
    if (list) {
        const Zen2dRect choices = list->bbox2d(nullptr);
        width = std::max(width, choices.w);
        // The field moves below the list, so the height of the list is added, while the width is
        // that of the wider one.
        height += choices.h;
        moveTo(field, {kMargin, static_cast<int>(choices.h) + kMargin});
    }
    fit(dialog, width, height);
    // Measured again because the resize in fit() can change the field. It then gets the whole
    // width of the dialog except for the margins.
    const Zen2dRect fitted = field->bbox2d(nullptr);
    ZenFitActor(field, {fitted.x, fitted.y, static_cast<unsigned int>(dialog->width()) - 2 * kMargin, fitted.h});
    dialog->flushDrawing(1);
}

bool _ZenWasLeft_(const ZenDialog* dialog)
{
    return !dialog->isShown() && !dynamic_cast<ZenTextField*>(dialog->getFocus());
}

void _ZenOfferAnswer_(ZenDialog* dialog, ZenTextField* field, int start)
{
    const ZenBracket bracket(dialog);
    if (field) {
        // The selection ends and the cursor stands at the end of the text, so a long path shows
        // its last part, where the name is.
        const int end = static_cast<int>(std::strlen(field->getText()));
        field->setSelection(start, end);
        field->setCursorPosition(end);
        field->ensureVisible(end);
    }
    dialog->setFocus(field);
}

void _ZenClearAnswer_(ZenDialog* dialog, ZenTextField* field, ZenStringList* list)
{
    const ZenBracket bracket(dialog);
    if (field)
        field->setText("");
    // A missing list counts as one without a selection, and -1 never reaches the cast to unsigned
    // short.
    if (const long selected = list ? list->getFirstSelectedItem() : -1; selected >= 0)
        list->setSelectedItem(static_cast<unsigned short>(selected), 0);
}
