/*
 * Puts a question that is answered with yes or no. apply() and cancel() store 1 or 0 in m_result
 * and hide the dialog, which get() then returns. The text or bitmap sits in the actor named title,
 * and the dialog is fitted to it after each change.
 */
#include "menus/dialog_callback.h"
#include "menus/dialog_layout.h"

#include <zen/dialog.h>
#include <zen/relief.h>

ZenQuestionDialog::ZenQuestionDialog(ZenDirector* director, const char* question) :
    ZenDialog(director, {0, 0, 240, 140}, "Question")
{
    readLayout("question.zen");
    if (question)
        setString(question);
    applyResize(1.0f, 1.0f);
}

void ZenQuestionDialog::show()
{
    if (!isShown())
        m_result = 0; // hiding the dialog without an answer must not repeat the last answer
    ZenDialog::show();
}

void ZenQuestionDialog::apply()
{
    // Stored before hiding, so that code which runs while the dialog closes already finds the
    // answer.
    m_result = 1;
    hide();
}

void ZenQuestionDialog::cancel()
{
    m_result = 0;
    hide();
}

void ZenQuestionDialog::setString(const char* question)
{
    if (auto* const title = ZenFindActor<ZenReliefLabel>(this, "title")) {
        title->setLabel(question ? question : "");
        _ZenFitToLabel_(this, title);
    }
}

void ZenQuestionDialog::setBitmap(ZenBitmap* bitmap)
{
    if (auto* const title = ZenFindActor<ZenReliefLabel>(this, "title")) {
        title->setBitmap(bitmap);
        _ZenFitToLabel_(this, title);
    }
}

unsigned long ZenQuestionDialog::get(unsigned long grab, unsigned long atPointer)
{
    m_result = 0; // an application's own show() may leave out the one above
    // If ask() fails, the answer counts as no, whatever m_result holds.
    return ask(grab, atPointer) ? m_result : 0;
}
