#pragma once

#include <zen/stage.h>

class ZenStringList;

// A window that asks for something. It is hidden until show() or wait(), and hides again once one of its actors calls
// the callback "apply" or "cancel", or the user closes it, which cancels. It belongs to whoever made it, on the stack
// for example. A director that closes cancels those that are open, and deletes what is in them.
class ZenDialog : public ZenStage {
public:
    ZenDialog(ZenDirector* director, const Zen2dRect& rect, const char* title);
    ~ZenDialog() override;

    void show() override; // on the screen, and in front
    void handleQuit() override;
    unsigned long isAMenu() const override; // 1: a closing director leaves it to its owner

    virtual void apply();
    virtual void cancel();

    // Until it is hidden. With grab, like get() in the classes below, it holds the pointer: nothing else can be
    // clicked, but the window manager does not get it either, so the dialog stays where it is. For one that the user
    // can move, pass 0, and have the other windows ignore their input meanwhile with setSensitive(0).
    virtual void wait(unsigned long grab);

protected:
    void readLayout(const char* file); // with the size that it was saved with
    // Shows it and waits, at the pointer if wanted. False when it was deleted meanwhile.
    bool ask(unsigned long grab, unsigned long atPointer);

private:
    friend void ZenReleaseDialogs(const ZenDirector* director);
};

// A question with two answers.
class ZenQuestionDialog : public ZenDialog {
public:
    ZenQuestionDialog(ZenDirector* director, const char* question);

    void apply() override;
    void cancel() override;

    void setString(const char* question);
    void setBitmap(ZenBitmap* bitmap);
    unsigned long getResult() const { return m_result; } // of the last run: 1 is yes
    unsigned long get(unsigned long grab, unsigned long atPointer);

private:
    unsigned long m_result = 0;
};

// Asks for a line of text. Choices, if there are any, stand in a list and fill the line when they are selected.
class ZenPromptString : public ZenDialog {
public:
    ZenPromptString(ZenDirector* director, const char* prompt, unsigned short count, const char* const* labels,
                    const ZenBitmap* const* bitmaps);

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
};
