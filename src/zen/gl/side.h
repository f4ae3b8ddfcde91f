#pragma once

#include <optional>
#include <vector>

class ZenDirector;
class ZenEnvironment;
struct __GLXcontextRec;
struct _XDisplay;

// A scene that draws. It may keep its context current from one redraw to the next, until somebody else needs another.
class ZenGlPass {
public:
    virtual void end() = 0;                                // the context is no longer the scene's
    virtual const ZenEnvironment* environment() const = 0; // null: the director's default one

protected:
    ~ZenGlPass(); // without an end()
};

// What a director keeps for OpenGL.
class ZenGlSide {
public:
    explicit ZenGlSide(ZenDirector* director) : m_director(director) {}

    // The whole process has one current context. Whoever takes it ends the pass that holds it.
    bool makeCurrent(unsigned long window, __GLXcontextRec* context, ZenGlPass* pass = nullptr);
    static void endPass();
    static void release();   // no context is current
    bool hasContext() const; // one of the director's own is current
    void destroyContext(__GLXcontextRec* context);

    // A part of the back buffer, from the bottom, without touching the rest of the window. Not every server has it.
    bool canShowParts();
    void showPart(unsigned long window, int x, int y, int width, int height);

    static const ZenEnvironment* environment(); // of the lights now; null when no context is current

    // Display lists can only be deleted while one of the director's own contexts is current, yet the objects that made
    // them die at any time: their lists wait here.
    void deleteLists(unsigned long first, int count);

private:
    struct Lists {
        unsigned int first;
        int count;
    };

    ZenDirector* m_director;
    std::vector<Lists> m_waiting;
    using ShowPart = void (*)(_XDisplay*, unsigned long window, int x, int y, int width, int height);
    std::optional<ShowPart> m_showPart; // null when there is none
};
