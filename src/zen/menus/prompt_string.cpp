/*
 * Asks the user for a line of text, with or without a list of choices. The layout supplies the
 * text field and the list, which are looked up by name at each use because setLabels() replaces
 * them. Selecting a choice copies it into the text field. m_applied tells get() whether the dialog
 * ended with apply(), and m_isNew tells show() to offer the default answer afresh.
 */
#include "menus/dialog_callback.h"
#include "menus/dialog_layout.h"

#include <zen/dialog.h>
#include <zen/string_list.h>
#include <zen/text_field.h>
#include <zen/watch.h>

#include <string>
#include <utility>

namespace {

ZenTextField* answerOf(const ZenStage* dialog)
{
    return ZenFindActor<ZenTextField>(dialog, "strtext");
}

std::string questionOf(const ZenStage* dialog)
{
    // The question is the label of the text field. A missing field or label gives an empty string,
    // as std::string must not be made from null.
    const ZenTextField* const answer = answerOf(dialog);
    return answer && answer->label() ? answer->label() : "";
}

ZenStringList* choicesOf(const ZenStage* dialog)
{
    return ZenFindActor<ZenStringList>(dialog, "strlist");
}

class _CbSelectItem : public ZenCallback {
public:
    unsigned long activate(ZenActor* actor) override
    {
        const ZenStage* const dialog = actor->getStage();
        const ZenStringList* const choices = dialog ? choicesOf(dialog) : nullptr;
        ZenTextField* const answer = dialog ? answerOf(dialog) : nullptr;
        // A click may also deselect the choice, and the text then stays as it is.
        if (choices && answer && choices->getFirstSelectedItem() >= 0)
            answer->setText(choices->getSelection());
        return 1;
    }
};

} // namespace

using _CbChooseItemAskStr = ZenDialogCallback<ZenDialog, &ZenDialog::apply>;

ZenPromptString::ZenPromptString(ZenDirector* director, const char* prompt, unsigned short count,
                                 const char* const* labels, const ZenBitmap* const* bitmaps) :
    ZenDialog(director, {0, 0, 400, 400}, "Prompt String")
{
    build(count, labels, bitmaps);
    if (prompt)
        setString(prompt);
    applyResize(1.0f, 1.0f);
    registerCallback("chooseitem", new _CbChooseItemAskStr); // a double click on a choice, or Return in the text
}

void ZenPromptString::build(unsigned short count, const char* const* labels, const ZenBitmap* const* bitmaps)
{
    readLayout(count ? "asksel.zen" : "askstr.zen");
    // Without choices the other layout is in use, so no list is looked for.
    if (ZenStringList* const choices = count ? choicesOf(this) : nullptr) {
        choices->setLabels(count, labels, bitmaps);
        choices->setSecondaryCallback(new _CbSelectItem);
    }
    setFocus(answerOf(this));
}

void ZenPromptString::show()
{
    const ZenWatch<ZenView> exists(this);
    // The exchange stands first so that the mark is always used up, and _ZenWasLeft_ is asked only
    // if there was none. A dialog that is merely shown again keeps what the user has typed.
    if (std::exchange(m_isNew, false) || _ZenWasLeft_(this)) {
        m_applied = 0;
        _ZenOfferAnswer_(this, answerOf(this), 0);
    }
    if (exists)
        ZenDialog::show();
}

void ZenPromptString::apply()
{
    hide();
    m_applied = 1;
    m_isNew = true;
}

void ZenPromptString::cancel()
{
    m_applied = 0;
    m_isNew = true;
    hide();
    _ZenClearAnswer_(this, answerOf(this), choicesOf(this));
}

void ZenPromptString::setString(const char* prompt)
{
    // The comparison must come before the new text is set. An earlier mark is kept, and a dialog
    // on the screen is never marked here.
    m_isNew |= !isShown() && questionOf(this) != (prompt ? prompt : "");
    _ZenSetPromptText_(this, answerOf(this), choicesOf(this), prompt);
}

void ZenPromptString::setLabels(unsigned short count, const char* const* labels, const ZenBitmap* const* bitmaps)
{
    // The question is kept in the text field, which empty() takes away below.
    const std::string prompt = questionOf(this);

    // These are copies, because the labels may belong to the list that is deleted below.
    std::vector<std::string> texts(labels, labels + count);
    std::vector<const char*> copies;
    for (const std::string& text : texts)
        copies.push_back(text.c_str());
    // Holds the bitmaps while the old list, perhaps their last owner, is deleted.
    std::vector<ZenUse<ZenBitmap>> held;
    for (unsigned short i = 0; bitmaps && i < count; ++i)
        held.emplace_back(const_cast<ZenBitmap*>(bitmaps[i]));

    beginDrawing();
    // The old actors must go before build() reads the layout again, or names such as strtext would
    // be found twice.
    empty(1);
    build(count, copies.data(), bitmaps);
    setString(prompt.c_str());
    applyResize(1.0f, 1.0f);
    invalidate(Zen2dRect(0, 0, static_cast<unsigned int>(width()), static_cast<unsigned int>(height())));
    flushDrawing(1);
}

void ZenPromptString::setResult(const char* text)
{
    m_isNew |= !isShown();
    if (ZenTextField* const answer = answerOf(this))
        answer->setText(text);
}

const char* ZenPromptString::getResult() const
{
    const ZenTextField* const answer = answerOf(this);
    return answer ? answer->getText() : nullptr;
}

const char* ZenPromptString::get(unsigned long grab, unsigned long atPointer)
{
    // Each call is a new question, even if the last one was left unanswered.
    m_isNew = true;
    // Null means that the dialog was not applied; an applied empty text is still a result.
    return ask(grab, atPointer) && m_applied ? getResult() : nullptr;
}
