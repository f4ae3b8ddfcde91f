#pragma once

#include <optional>
#include <unordered_map>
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

    // Windows share their display lists and textures. A context off the screen has its own.
    enum class Objects { Shared, Own };

    // The whole process has one current context. Whoever takes it ends the pass that holds it.
    bool makeCurrent(unsigned long window, __GLXcontextRec* context, ZenGlPass* pass = nullptr,
                     Objects objects = Objects::Shared);
    static void endPass();
    static void release();   // no context is current
    bool hasContext() const; // one of the director's own is current
    bool hasLists() const;   // and knows the display lists that windows share
    void destroyContext(__GLXcontextRec* context);

    // A part of the back buffer, from the bottom, without touching the rest of the window. Not every server has it.
    bool canShowParts();
    void showPart(unsigned long window, int x, int y, int width, int height);

    static const ZenEnvironment* environment(); // of the lights now; null when no context is current

    // Display lists can only be deleted while one of the contexts that share them is current, yet the objects that made
    // them die at any time: their lists wait here.
    void deleteLists(unsigned long first, int count);
    void goesWith(unsigned int list, unsigned int texture) { m_textures[list] = texture; } // which the list binds

private:
    struct Lists {
        unsigned int first;
        int count;
    };

    void destroy(const Lists& lists);

    ZenDirector* m_director;
    std::vector<Lists> m_waiting;
    std::unordered_map<unsigned int, unsigned int> m_textures; // by their lists
    using ShowPart = void (*)(_XDisplay*, unsigned long window, int x, int y, int width, int height);
    std::optional<ShowPart> m_showPart; // null when there is none
};
