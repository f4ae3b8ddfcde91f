#pragma once

#include <zen/stage.h>

class ZenStringList;

// A window that asks for something. A dialog is hidden until show() or wait(). It hides again when one of its actors
// calls the callback "apply" or "cancel", or when the user closes the window, which cancels. An "OK" button needs no
// more than button->setCallbackName(ZenGetKey("apply", 1)).
//
// A dialog belongs to whoever made it, and may be on the stack. A closing director cancels its open dialogs, and
// deletes what is in them.
class ZenDialog : public ZenStage {
public:
    ZenDialog(ZenDirector* director, const Zen2dRect& rect, const char* title);
    ~ZenDialog() override;

    void show() override; // on the screen, and in front
    void handleQuit() override;
    unsigned long isAMenu() const override; // 1: a closing director leaves it to its owner

    virtual void apply(); // not the one for all actors: that is dialog.ZenCast::apply(function, data)
    virtual void cancel();

    // Shows the dialog where its rectangle says, and waits until it is hidden. Meanwhile the program's windows work,
    // but its timers, work procedures and registered descriptors stand still. A program that must go on calls show()
    // instead, and overrides apply() and cancel(). With grab 1, as in get() of the classes below, the dialog holds the
    // pointer: nothing else can be clicked, and the user cannot move the dialog. With 0 the user can; call
    // setSensitive(0) for the other windows if they shall ignore their input meanwhile, except that the user can still
    // close them.
    virtual void wait(unsigned long grab);

protected:
    // With the window's place and size that were saved. If the file isn't found, and the dialog stays empty, wait()
    // only cancels.
    void readLayout(const char* file);
    // Like wait(), but at the pointer if wanted. False when the dialog was deleted meanwhile, and when the director is
    // closed.
    bool ask(unsigned long grab, unsigned long atPointer);

private:
    friend void ZenReleaseDialogs(const ZenDirector* director);

    bool m_lacksLayout = false;
};

// A question with two answers. After dialog.setFocus(dialog.object("apply")), Return says yes, until Tab leads to the
// other answer or the user clicks beside both. A ZenAccelerator for Return that calls apply() answers even then.
//
// The second half of a double click on the button that asks may be such a click. Unless the dialog opens at the
// pointer, it may well hit an answer.
class ZenQuestionDialog : public ZenDialog {
public:
    ZenQuestionDialog(ZenDirector* director, const char* question);

    void show() override;
    void apply() override;
    void cancel() override;

    void setString(const char* question);
    void setBitmap(ZenBitmap* bitmap);
    unsigned long getResult() const { return m_result; } // of the last run: 1 is yes
    unsigned long get(unsigned long grab, unsigned long atPointer);

private:
    unsigned long m_result = 0;
};

// Asks for a line of text. Choices, if there are any, stand in a list. Selecting a choice puts it into the line.
class ZenPromptString : public ZenDialog {
public:
    ZenPromptString(ZenDirector* director, const char* prompt, unsigned short count, const char* const* labels,
                    const ZenBitmap* const* bitmaps);

    // With a new answer, or the last one, selected: typing replaces it. Shown again with the same question, before it
    // is answered, the dialog is as the user left it.
    void show() override;
    void apply() override;
    void cancel() override;

    void setString(const char* prompt);
    void setLabels(unsigned short count, const char* const* labels, const ZenBitmap* const* bitmaps);
    void setResult(const char* text);
    const char* getResult() const;                                // valid until the text changes
    const char* get(unsigned long grab, unsigned long atPointer); // null when it was cancelled

private:
    void build(unsigned short count, const char* const* labels, const ZenBitmap* const* bitmaps);

    unsigned long m_applied = 0;
    bool m_isNew = true; // the answer: show() selects it
};
