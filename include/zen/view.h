#pragma once

#include <zen/canvas.h>
#include <zen/counted.h>
#include <zen/event.h>
#include <zen/list.h>
#include <zen/watch.h>

#include <memory>
#include <optional>
#include <string>

struct ZenViewHandlers;
struct __GLXcontextRec;

// How a window is made: bits that combine.
enum ZenViewProperty {
    ZenOverrideRedirect = 1, // the window manager neither decorates nor places it
    ZenTransient = 2,
    ZenSaveUnder = 4,
    Zen3dView = 8 // for OpenGL
};

// A window. The event loop calls the handlers of the window. These call the callbacks of the application, beginning
// with the one that was registered last. Callbacks may register and remove others, and delete the view. A view owns its
// child views.
class ZenView : public ZenCanvas {
public:
    using ExposeCallback = void (*)(ZenView*, const Zen2dRegion*, void* data);
    using ResizeCallback = void (*)(ZenView*, const Zen2dRect& from, const Zen2dRect& to, void* data);
    using InputCallback = void (*)(ZenView*, const ZenEvent&, void* data);
    using QuitCallback = void (*)(ZenView*, void* data);
    using DestroyCallback = void (*)(ZenView*, void* data);

    ZenView(ZenDirector* director, const Zen2dRect& rect, const char* title, unsigned int properties,
            unsigned long shown);
    ZenView(ZenView* parent, const Zen2dRect& rect, unsigned int properties, unsigned long shown);
    // Inside a window of another program, or of another toolkit in this one.
    ZenView(ZenDirector* director, void* parentWindow, const Zen2dRect& rect, unsigned int properties,
            unsigned long shown);
    ZenView(ZenDirector* director, void* window); // uses a window that exists, which stays when the view is deleted
    ~ZenView() override;

    const char* className() const override;

    virtual Zen2dPoint position() const; // in its parent, or on the screen
    // Position and size. To bring a window back to where it was when the program ended, make it hidden, move() it
    // there, even if it was made there, and show() it. Without move(), most window managers place it lower, by the
    // height of its title bar. They do so with dialogs, too.
    virtual Zen2dRect bbox() const;
    virtual Zen2dRect globalBBox() const;  // on the screen
    virtual Zen2dRect bboxVisible() const; // the part inside its parent, in its own coordinates

    // 0 when there is nothing to change. Sizes below 1 become 1.
    virtual unsigned long move(const Zen2dPoint& position);
    virtual unsigned long resize(unsigned long width, unsigned long height);
    virtual unsigned long moveResize(const Zen2dRect& rect);

    void reparent(ZenView* parent, const Zen2dPoint& position); // of the same display

    virtual void setBackground(ZenColor* color);
    virtual void setCursor(ZenCursor* cursor); // null: that of its parent
    virtual void show();
    virtual void hide();
    virtual void iconify();
    virtual unsigned long isViewable() const;
    virtual void raise();
    void raiseAbove(const ZenView* sibling); // and no higher
    virtual void lower();
    virtual unsigned long isAMenu() const; // menus delete their own windows

    virtual void handleExpose(const Zen2dRegion* region); // null: all of it
    // The keys of a window go first to one view in it: the one that was clicked last, or where an actor with a role was
    // last given the focus. After a key that only the view under the pointer has a use for, keys follow the pointer.
    virtual void handleInput(const ZenEvent& event);
    // Called after the window has moved or has another size. If the program itself called resize() or moveResize(),
    // both rectangles are the new one.
    virtual void handleResize(const Zen2dRect& from, const Zen2dRect& to);
    virtual void handleQuit();
    virtual void handleDestroy();

    // Clear to the background; with a non-zero flag the cleared part is exposed.
    virtual void erase(const Zen2dRect& rect, unsigned long expose);
    virtual void erase(const Zen2dRegion& region, unsigned long expose);
    virtual void erase(unsigned long expose);

    virtual void childNotifyAdd(ZenView* child);
    virtual void childNotifyRemove(ZenView* child);

    // Takes all events of the pointer; 0 when another program has them.
    virtual unsigned long grab(ZenCursor* cursor);
    virtual void unGrab();

    void onExpose(ExposeCallback function, void* data);
    void onResize(ResizeCallback function, void* data);
    void onInput(InputCallback function, void* data);
    void onQuit(QuitCallback function, void* data);
    void onDestroy(DestroyCallback function, void* data);
    void removeExpose(ExposeCallback function); // the one registered last, if there are several
    void removeResize(ResizeCallback function);
    void removeInput(InputCallback function);
    void removeQuit(QuitCallback function);
    void removeDestroy(DestroyCallback function);

    void callExpose(const Zen2dRegion* region);
    void callResize(const Zen2dRect& from, const Zen2dRect& to);
    void callInput(const ZenEvent& event);
    void callQuit();
    void callDestroy();

    void setTitle(const char* title);
    void setIconTitle(const char* title);
    void iconBitmap(ZenBitmap* icon, ZenBitmap* mask);
    unsigned long isIconified() const;
    void setTopMost(ZenView* other); // stays above the other window
    unsigned long setFocus();
    unsigned long isSensitive() const { return m_sensitive; }
    void setSensitive(unsigned long sensitive) { m_sensitive = sensitive; } // 0: its input is dropped, except closing

    void useBitmap(unsigned long use); // a back buffer of the view's size
    ZenBitmap* backBuffer() const { return m_backBuffer; }
    ZenMakeUp* backgroundMakeUp() const { return m_backgroundMakeUp; } // fills with the background colour
    ZenMakeUp* ghostMakeUp() const { return m_ghost; }                 // what is drawn twice with it leaves no trace

    ZenView* parent() const { return m_parent; }
    const ZenList& children() const { return m_children; }
    ZenColor* background() const { return m_background; }
    ZenCursor* cursor() const { return m_cursor; }
    unsigned long isShown() const { return m_shown; }
    unsigned int properties() const { return m_properties; }
    __GLXcontextRec* glContext() const { return m_glContext; } // of a 3D view

    // False for a view inside another window, which may belong to another program. position() is then the place inside
    // that window.
    bool isTopLevel() const { return m_topLevel; }
    unsigned int borderWidth() const { return m_borderWidth; } // window managers remove it, but count it still

    // False while the view is hidden or minimised. Some window managers leave minimised windows mapped, for previews.
    bool isMapped() const { return m_mapped; }
    void noteMapped(bool mapped, unsigned long request); // by an event that came after this request to the server
    bool wasShownAfter(unsigned long request) const { return m_shown && m_openRequest > request; }
    ZenView* typedIn() const { return m_typedIn.get(); } // the view in this window that keys go to first
    void typeIn(ZenView* view) { m_typedIn = view; }
    void markWatched() { m_watched = true; }
    void windowDestroyed(); // by somebody else: deletes this view
    void leaveDirector();   // when the director closes before the view is deleted

protected:
    void beginToDie();         // nobody finds this view any longer, or deletes it a second time
    void belongToUsedWindow(); // to the window that the user is in, unless setTopMost() has named another
    void makeGhost();
    void deleteGhost();

private:
    ZenView(ZenDirector* director, const Zen2dRect& rect, unsigned int properties, unsigned long shown);

    // A 3D window is a 2D one with a visual and an OpenGL context of its own.
    void init2d(const char* title);
    void init2d(ZenView* parent, void* parentWindow);
    void init3d(const char* title);
    void init3d(ZenView* parent, void* parentWindow);
    void initVisual3d();
    void chooseGlVisual();
    void initContext();
    void closeContext();

    void openWindow(unsigned long parentWindow);
    void enterDirector();
    void introduceToManager(const char* title);
    void sendSizeHints();
    void setColormapWindows(unsigned long topWindow);
    bool isManaged() const;            // by a window manager
    void awaitManager(bool hasWindow); // until it manages this one, or no longer
    void requestMapped(bool mapped);
    void endUse(); // the window is hidden, so dialogs belong to another one
    bool waitsForFrame() const;
    void choosePlace();
    void bringTitleOnScreen();
    void noteFrameCorner();
    void configure(const Zen2dRect& rect);
    void deleteChildren();
    void closeWindow();

    ZenView* m_parent = nullptr;
    Zen2dPoint m_position;
    unsigned long m_sensitive = 1;
    unsigned long m_shown;
    ZenUse<ZenCursor> m_cursor;
    ZenUse<ZenColor> m_background;
    ZenList m_children;
    std::unique_ptr<ZenViewHandlers> m_handlers;
    ZenBitmap* m_backBuffer = nullptr;
    ZenUse<ZenMakeUp> m_backgroundMakeUp;
    ZenMakeUp* m_ghost = nullptr;
    unsigned long m_ownsWindow = 1;
    ZenUse<ZenBitmap> m_iconBitmap, m_iconMask;
    unsigned int m_borderWidth = 0;
    __GLXcontextRec* m_glContext = nullptr;
    bool m_topLevel = false;
    bool m_movedInFrame = false;             // m_position is the window's own place, not that of the manager's frame
    std::optional<Zen2dPoint> m_frameCorner; // the place of this frame, from hide() until the window is seen again
    bool m_movedWhileHidden = false;         // and not on the screen since
    bool m_ownerIsChosen = false;            // by the application
    std::string m_title;
    bool m_windowExists = false;
    bool m_mapped;
    std::optional<int> m_changedAt;  // ZenGetTime() when the window was last shown or hidden
    unsigned long m_mapRequest = 0;  // the last request to show or hide the window; older events no longer count
    unsigned long m_openRequest = 0; // the one that has opened it, while it is shown
    bool m_isOpening = false;        // from then on, until an event tells that the window is open
    ZenWatch<ZenView> m_typedIn;
    bool m_dying = false; // since its destroy callbacks began to run
    bool m_watched = false;
};

extern unsigned long _Zen_ViewCounter_; // names the next view

extern void* _ZenSystem; // stands for the window system
void* ZenGetSystem();
