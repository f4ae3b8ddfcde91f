#pragma once

#include <optional>
#include <unordered_map>
#include <vector>

class Zen2dRect;
class ZenCanvas;
class ZenDirector;
class ZenEnvironment;
struct __GLXcontextRec;
struct _XDisplay;

// A scene that draws. Its context may stay current from one redraw to the next, until another context is needed.
class ZenGlPass {
public:
    virtual void end() = 0;                                // the scene has lost the context
    virtual const ZenEnvironment* environment() const = 0; // null for the director's default environment

protected:
    ~ZenGlPass(); // does not call end()
};

// What a director keeps for OpenGL.
class ZenGlSide {
public:
    explicit ZenGlSide(ZenDirector* director) : m_director(director) {}

    // Windows share their display lists and textures. An off-screen context has its own.
    enum class Objects { Shared, Own };

    // A process has one current context. Making another context current ends the pass that used the old one.
    bool makeCurrent(unsigned long window, __GLXcontextRec* context, ZenGlPass* pass = nullptr,
                     Objects objects = Objects::Shared);
    static void endPass();
    static void release();   // leaves no context current
    bool hasContext() const; // whether one of the director's contexts is current
    bool hasLists() const;   // whether that context has the display lists of the windows
    void destroyContext(__GLXcontextRec* context);

    // Shows a part of the back buffer and leaves the rest of the window alone. Not every server can do this.
    bool canShowParts();
    void showPart(const ZenCanvas& window, const Zen2dRect& part);

    static const ZenEnvironment* environment(); // whose lights are set; null when no context is current

    // Display lists can only be deleted while a context that has them is current. The objects that made the lists may
    // die at any time, so their lists wait here.
    void deleteLists(unsigned long first, int count);
    void deleteWithList(unsigned int list, unsigned int texture) { m_textures[list] = texture; }

private:
    struct Lists {
        unsigned int first;
        int count;
    };

    void destroy(const Lists& lists);

    ZenDirector* m_director;
    std::vector<Lists> m_waiting;
    std::unordered_map<unsigned int, unsigned int> m_textures; // textures by the lists that bind them
    using ShowPart = void (*)(_XDisplay*, unsigned long window, int x, int y, int width, int height);
    std::optional<ShowPart> m_showPart; // null when the server has no such operation
    std::optional<bool> m_showsAll;     // whether this operation shows all; not known until it was seen
};
