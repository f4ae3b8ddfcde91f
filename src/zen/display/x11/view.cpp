#include "display/dialogs.h"
#include "display/dispatch.h"
#include "display/manager.h"
#include "display/state.h"
#include "display/view_handlers.h"
#include "display/whole.h"
#include "display/x11/route.h"

#include <zen/cursor.h>
#include <zen/font.h>
#include <zen/line_style.h>
#include <zen/loop.h>
#include <zen/makeup.h>
#include <zen/pattern.h>
#include <zen/watch.h>

#include <algorithm>
#include <string>
#include <utility>

#include <X11/Xlib.h>
#include <X11/Xutil.h>

unsigned long _Zen_ViewCounter_ = 0;

namespace {

constexpr long kEvents = KeyPressMask | KeyReleaseMask | ButtonPressMask | ButtonReleaseMask | EnterWindowMask |
                         LeaveWindowMask | PointerMotionMask | ButtonMotionMask | ExposureMask | StructureNotifyMask;

} // namespace

ZenView::ZenView(ZenDirector* director, const Zen2dRect& rect, unsigned int properties, unsigned long shown) :
    ZenCanvas(director, rect.w, rect.h, nullptr), m_position(rect), m_shown(shown),
    m_handlers(std::make_unique<ZenViewHandlers>()), m_mapped(shown)
{
    m_properties = properties;
}

ZenView::ZenView(ZenDirector* director, const Zen2dRect& rect, const char* title, unsigned int properties,
                 unsigned long shown) :
    ZenView(director, rect, properties, shown)
{
    if (properties & Zen3dView)
        init3d(title);
    else
        init2d(title);
}

ZenView::ZenView(ZenView* parent, const Zen2dRect& rect, unsigned int properties, unsigned long shown) :
    ZenView(parent->director(), rect, properties, shown)
{
    if (properties & Zen3dView)
        init3d(parent, nullptr);
    else
        init2d(parent, nullptr);
}

ZenView::ZenView(ZenDirector* director, void* parentWindow, const Zen2dRect& rect, unsigned int properties,
                 unsigned long shown) :
    ZenView(director, rect, properties, shown)
{
    if (properties & Zen3dView)
        init3d(nullptr, parentWindow);
    else
        init2d(nullptr, parentWindow);
}

ZenView::ZenView(ZenDirector* director, void* window) : ZenView(director, Zen2dRect(), 0, 1)
{
    m_ownsWindow = 0;
    Display* const display = director->display();
    const auto adopted = reinterpret_cast<Window>(window);
    XWindowAttributes attributes;
    if (!XGetWindowAttributes(display, adopted, &attributes))
        return;
    long events = kEvents | attributes.your_event_mask; // another toolkit on this connection may need its events
    if (attributes.all_event_masks & ~attributes.your_event_mask & ButtonPressMask)
        events &= ~ButtonPressMask; // only one program can get presses, and the other one has asked first
    XSelectInput(display, adopted, events);
    // Asks for the size again, because the window may have changed before XSelectInput().
    if (!XGetWindowAttributes(display, adopted, &attributes))
        return;
    m_drawable = adopted;
    m_windowExists = true;
    m_position = Zen2dPoint(attributes.x, attributes.y);
    m_width = static_cast<unsigned long>(attributes.width);
    m_height = static_cast<unsigned long>(attributes.height);
    if (attributes.visual != m_visual) { // the resources of 2D windows do not fit this window
        m_visual = attributes.visual;
        m_depth = static_cast<unsigned short>(attributes.depth);
        m_colormap = attributes.colormap;
        m_sharesRootResources = 0;
    }
    m_topLevel = isManaged();
    if (m_topLevel) // so far, m_position was the place inside the frame
        m_position = globalBBox();
    enterDirector();
}

void ZenView::init2d(const char* title)
{
    m_topLevel = true;
    Display* const display = m_director->display();
    const Window root = DefaultRootWindow(display);
    const bool managed = !(m_properties & ZenOverrideRedirect);
    m_borderWidth = managed ? 1 : 0;
    openWindow(root);
    setColormapWindows(root);
    if (!managed)
        XRaiseWindow(display, m_drawable);
    introduceToManager(title);
    if (m_shown) {
        m_changedAt = ZenGetTime();
        m_openRequest = XNextRequest(display);
        m_isOpening = true;
        XMapWindow(display, m_drawable);
    }
    enterDirector();
}

void ZenView::init2d(ZenView* parent, void* parentWindow)
{
    m_parent = parent;
    if (parent)
        parent->m_children.append(this);
    const Window window = parent ? parent->drawable() : reinterpret_cast<Window>(parentWindow);
    openWindow(window);
    const ZenView* top = parent;
    while (top && top->parent())
        top = top->parent();
    setColormapWindows(top ? top->drawable() : window);
    if (m_shown)
        XMapWindow(m_director->display(), m_drawable);
    enterDirector();
    if (parent)
        parent->childNotifyAdd(this);
}

void ZenView::init3d(const char* title)
{
    initVisual3d();
    init2d(title);
    initContext();
}

void ZenView::init3d(ZenView* parent, void* parentWindow)
{
    initVisual3d();
    init2d(parent, parentWindow);
    initContext();
}

// Without OpenGL, the window gets the visual of 2D windows.
void ZenView::initVisual3d()
{
    m_sharesRootResources = 0;
    chooseGlVisual();
    Display* const display = m_director->display();
    if (m_glContext)
        m_colormap = XCreateColormap(display, DefaultRootWindow(display), static_cast<Visual*>(m_visual), AllocNone);
    else
        m_properties &= ~static_cast<unsigned int>(Zen3dView); // only the server draws in this window
}

void ZenView::openWindow(unsigned long parentWindow)
{
    setName(std::string("v").append(std::to_string(_Zen_ViewCounter_++)).c_str());

    XSetWindowAttributes attributes{};
    unsigned long given = CWBorderPixel | CWBitGravity | CWWinGravity | CWEventMask | CWColormap;
    attributes.bit_gravity = NorthWestGravity;
    attributes.win_gravity = NorthWestGravity;
    attributes.event_mask = kEvents;
    attributes.colormap = m_colormap;
    if (!(m_properties & Zen3dView)) { // with a background, the server would erase what OpenGL draws
        attributes.background_pixel = m_director->defaultBackground()->index(this);
        given |= CWBackPixel;
    }
    if (m_topLevel && m_properties & ZenOverrideRedirect) {
        attributes.override_redirect = True;
        given |= CWOverrideRedirect;
    }
    if (m_topLevel && m_properties & ZenSaveUnder) {
        attributes.save_under = True;
        given |= CWSaveUnder;
    }
    m_drawable = XCreateWindow(m_director->display(), parentWindow, m_position.x, m_position.y,
                               static_cast<unsigned int>(m_width), static_cast<unsigned int>(m_height), m_borderWidth,
                               m_depth, InputOutput, static_cast<Visual*>(m_visual), given, &attributes);
    m_windowExists = true;
}

void ZenView::enterDirector()
{
    m_director->addView(this);
    if (!m_parent)
        ZenAddUnusedWindow(this);
    setBackground(m_director->defaultBackground());
    makeGhost();
}

ZenView::~ZenView()
{
    // Destroy callbacks may do anything. While they run, m_dying keeps this view from being deleted a second time: by
    // events, by its parent or by its director.
    m_dying = true;
    m_sensitive = 0;
    m_handlers->quit.clear();
    handleDestroy();
    m_handlers = std::make_unique<ZenViewHandlers>(); // the data of the other callbacks may be gone now

    if (m_parent) {
        m_parent->childNotifyRemove(this);
        m_parent->m_children.remove(this);
    }
    closeWindow();
    if (m_watched)
        ZenWatchLink::died(this);
}

void ZenView::beginToDie()
{
    m_dying = true;
    if (m_watched)
        ZenWatchLink::died(this);
}

void ZenView::windowDestroyed()
{
    m_windowExists = false;
    if (m_dying)
        return;
    if (!isAMenu()) {
        delete this;
        return;
    }
    // The owner of a menu deletes the menu later, and needs a working window until then.
    const ZenUse<ZenColor> background = std::exchange(m_background, nullptr);
    const ZenUse<ZenCursor> cursor = std::exchange(m_cursor, nullptr);
    m_director->removeView(this);
    deleteGhost();
    m_movedInFrame = m_ownerIsChosen = false;
    init2d(std::string(m_title).c_str());
    ZenView::setBackground(background);
    ZenView::setCursor(cursor);
    if (m_iconBitmap)
        iconBitmap(m_iconBitmap, m_iconMask);
    handleQuit();
}

void ZenView::leaveDirector()
{
    closeWindow();
    m_director = nullptr;
    if (m_watched) // for example by a redraw that has closed the director
        ZenWatchLink::died(this);
}

void ZenView::closeWindow()
{
    if (!m_director)
        return;
    while (m_director->isGrabbed(this))
        m_director->unGrab(this);
    deleteChildren();
    if (!m_director) // a child's callback has closed the director, and this window
        return;

    if (m_drawable) {
        ZenLosePointer(this, NextRequest(m_director->display()));
        m_director->removeView(this);
    }
    m_background = nullptr;
    m_cursor = nullptr;
    m_iconBitmap = nullptr;
    m_iconMask = nullptr;
    delete m_backBuffer;
    m_backBuffer = nullptr;
    m_backgroundMakeUp = nullptr;

    if (!m_sharesRootResources) { // colours must be freed before their colormap
        // A hook may close this window while another one is being drawn into the buffer.
        if (!m_director->isDrawingBuffered())
            delete m_director->state().otherBuffer;
        for (const auto& [cell, color] : m_director->state().colorIndex.all())
            color->remove(this);
    }
    if (m_glContext) {
        closeContext();
        XFreeColormap(m_director->display(), m_colormap);
        m_colormap = 0;
    }
    deleteGhost();
    if (m_drawable && m_ownsWindow && m_windowExists)
        XDestroyWindow(m_director->display(), m_drawable);
    m_drawable = 0;
}

void ZenView::deleteChildren()
{
    while (m_children.first) {
        ZenView* const child = static_cast<ZenView*>(m_children.first->value);
        if (!child->m_dying) {
            delete child; // the child removes itself from the list
            continue;
        }
        m_children.remove(child);
        child->m_parent = nullptr;
        child->m_windowExists = false; // the server destroys it together with ours
    }
}

const char* ZenView::className() const
{
    return "ZenView";
}

// The director deletes all views except menus, which belong to others. A view that is being deleted counts as a menu,
// since its deletion is already under way.
unsigned long ZenView::isAMenu() const
{
    return m_dying;
}

void ZenView::childNotifyAdd(ZenView*) {}

void ZenView::childNotifyRemove(ZenView*) {}

Zen2dPoint ZenView::position() const
{
    return m_position;
}

Zen2dRect ZenView::bbox() const
{
    return {m_position.x, m_position.y, static_cast<unsigned int>(m_width), static_cast<unsigned int>(m_height)};
}

Zen2dRect ZenView::globalBBox() const
{
    Zen2dRect rect = bbox();
    // Only the program moves a window that has no frame.
    if ((m_topLevel && m_properties & ZenOverrideRedirect) || waitsForFrame())
        return rect;
    Display* const display = m_director->display();
    Window child;
    XTranslateCoordinates(display, m_drawable, DefaultRootWindow(display), 0, 0, &rect.x, &rect.y, &child);
    return rect;
}

Zen2dRect ZenView::bboxVisible() const
{
    Zen2dRect rect = ZenWholeOf(*this);
    if (m_parent)
        rect.intersection({-m_position.x, -m_position.y, static_cast<unsigned int>(m_parent->width()),
                           static_cast<unsigned int>(m_parent->height())});
    return rect;
}

unsigned long ZenView::move(const Zen2dPoint& position)
{
    const bool moves = position != m_position;
    if (moves || waitsForFrame()) { // of a window that was made there, only the frame would open there
        choosePlace();
        configure({position.x, position.y, static_cast<unsigned int>(m_width), static_cast<unsigned int>(m_height)});
    }
    return moves;
}

unsigned long ZenView::resize(unsigned long width, unsigned long height)
{
    if (width == m_width && height == m_height)
        return 0;
    configure({m_position.x, m_position.y, static_cast<unsigned int>(width), static_cast<unsigned int>(height)});
    return 1;
}

unsigned long ZenView::moveResize(const Zen2dRect& rect)
{
    if (rect.w == m_width && rect.h == m_height)
        return move(rect);
    const bool moves = rect.x != m_position.x || rect.y != m_position.y;
    if (moves || waitsForFrame())
        choosePlace();
    if (!moves)
        return resize(rect.w, rect.h);
    configure(rect);
    return 1;
}

// Whether the window is hidden and gets a frame when it is shown. Until then, its place is where the program wants it
// or where it was last seen, and not where the window manager has left it. Dialogs are placed with their frame, so that
// all of it fits on the screen.
bool ZenView::waitsForFrame() const
{
    return m_topLevel && !m_shown && !(m_properties & ZenOverrideRedirect) && !isAMenu();
}

void ZenView::choosePlace()
{
    m_movedWhileHidden = waitsForFrame();
    m_movedInFrame = m_topLevel && (m_shown || m_movedWhileHidden);
    m_frameCorner.reset();
}

void ZenView::configure(const Zen2dRect& rect)
{
    XWindowChanges changes{};
    changes.x = rect.x;
    changes.y = rect.y;
    changes.width = static_cast<int>(std::max(rect.w, 1u));
    changes.height = static_cast<int>(std::max(rect.h, 1u));
    unsigned int changed = 0;
    if (rect.x != m_position.x || rect.y != m_position.y)
        changed |= CWX | CWY;
    if (rect.w != m_width || rect.h != m_height)
        changed |= CWWidth | CWHeight;
    if (m_movedInFrame) { // window managers differ in how they count borders, and in where they put a resized window
        changed |= CWX | CWY | CWBorderWidth;
        m_borderWidth = 0;
    }
    m_position = rect;
    m_width = static_cast<unsigned long>(changes.width);
    m_height = static_cast<unsigned long>(changes.height);
    if (!m_drawable)
        return;
    if (!m_parent) // must come first: the hints tell what the new place means
        sendSizeHints();
    XConfigureWindow(m_director->display(), m_drawable, changed, &changes);
}

// Window managers take a window back that leaves its frame, or keep it hidden. So it is first withdrawn from them.
void ZenView::reparent(ZenView* parent, const Zen2dPoint& position)
{
    if (parent == m_parent)
        return;
    const bool leavesManager = m_topLevel && m_shown;
    if (leavesManager)
        ZenView::hide();
    if (m_topLevel) // the application may have hidden it a moment ago
        awaitManager(false);
    if (m_parent) {
        m_parent->childNotifyRemove(this);
        m_parent->m_children.remove(this);
    }
    m_parent = parent;
    m_parent->m_children.append(this);
    m_topLevel = false;
    choosePlace();
    m_position = position;
    XReparentWindow(m_director->display(), m_drawable, parent->drawable(), position.x, position.y);
    if (leavesManager)
        ZenView::show();
    parent->childNotifyAdd(this);
}

void ZenView::setBackground(ZenColor* color)
{
    if (color == m_background)
        return;
    if (!(m_properties & Zen3dView))
        XSetWindowBackground(m_director->display(), m_drawable, color->index(this));
    m_backgroundMakeUp = m_director->makeUpForeground(m_director->defaultMakeUp(), color);
    m_background = color;
}

void ZenView::setCursor(ZenCursor* cursor)
{
    if (cursor == m_cursor)
        return;
    Display* const display = m_director->display();
    if (cursor)
        XDefineCursor(display, m_drawable, reinterpret_cast<Cursor>(cursor->internal(this)));
    else
        XUndefineCursor(display, m_drawable);
    m_cursor = cursor;
}

void ZenView::useBitmap(unsigned long use)
{
    if (!use) {
        delete m_backBuffer;
        m_backBuffer = nullptr;
    } else if (!m_backBuffer) {
        m_backBuffer = new ZenBitmap(this, m_width, m_height, m_depth);
        m_backBuffer->rectangle(m_backgroundMakeUp, ZenWholeOf(*this), 1, nullptr);
    }
}

void ZenView::erase(const Zen2dRect& rect, unsigned long expose)
{
    Zen2dRect inside = ZenWholeOf(*this);
    inside.intersection(rect);
    if (inside.w == 0 || inside.h == 0) // to X, a size of 0 means the rest of the window
        return;
    XClearArea(m_director->display(), m_drawable, inside.x, inside.y, inside.w, inside.h, expose != 0);
}

void ZenView::erase(const Zen2dRegion& region, unsigned long expose)
{
    for (unsigned short i = 0; i < region.count; ++i)
        erase(region.rectangle(i), expose);
}

void ZenView::erase(unsigned long expose)
{
    XClearArea(m_director->display(), m_drawable, 0, 0, 0, 0, expose != 0);
}

void ZenView::requestMapped(bool mapped)
{
    m_mapped = mapped;
    m_mapRequest = NextRequest(m_director->display());
    if (!mapped)
        ZenLosePointer(this, m_mapRequest);
}

void ZenView::noteMapped(bool mapped, unsigned long request)
{
    const bool wasOpening = m_isOpening;
    if (mapped && request >= m_openRequest) // even if it was hidden since
        m_isOpening = false;
    if (request < m_mapRequest)
        return;
    if (mapped && wasOpening && !m_shown) { // a slow window manager has lost the request to hide it
        m_changedAt = ZenGetTime();         // so that show() waits for the answer
        return ZenView::hide();
    }
    m_mapped = mapped;
    if (!mapped)
        ZenLosePointer(this, request);
    if (mapped && std::exchange(m_movedWhileHidden, false))
        bringTitleOnScreen();
}

void ZenView::raise()
{
    if (!m_drawable)
        return;
    XRaiseWindow(m_director->display(), m_drawable);
}

void ZenView::raiseAbove(const ZenView* sibling)
{
    if (!m_drawable || !sibling->drawable())
        return;
    XWindowChanges changes{};
    changes.sibling = sibling->drawable();
    changes.stack_mode = Above;
    XConfigureWindow(m_director->display(), m_drawable, CWSibling | CWStackMode, &changes);
}

void ZenView::lower()
{
    if (!m_drawable)
        return;
    XLowerWindow(m_director->display(), m_drawable);
}

unsigned long ZenView::setFocus()
{
    return 0;
}

unsigned long ZenView::grab(ZenCursor* cursor)
{
    if (!m_drawable)
        return 0;
    ZenDirectorState& state = m_director->state();
    if (!cursor)
        cursor = m_director->defaultCursor();
    const void* const shown = cursor->internal(this);
    const unsigned long request = XNextRequest(m_director->display());
    if (XGrabPointer(m_director->display(), m_drawable, False,
                     ButtonPressMask | ButtonReleaseMask | PointerMotionMask | ButtonMotionMask, GrabModeAsync,
                     GrabModeAsync, None, reinterpret_cast<Cursor>(shown), CurrentTime) != GrabSuccess)
        return 0;
    state.holds.begin(m_drawable, request);
    if (state.pressed.view) // the release belongs to the new holder, too, which may keep the pointer
        state.pressed = {ZenWatch<ZenView>(this)};
    return 1;
}

void ZenView::unGrab()
{
    if (!m_drawable)
        return;
    ZenDirectorState& state = m_director->state();
    state.holds.end(XNextRequest(m_director->display()));
    state.pressed.isHolding = false;
    XUngrabPointer(m_director->display(), CurrentTime);
    if (ZenView* const holder = ZenModalDialog(m_director))
        holder->grab(nullptr);
}

// Copies of makeups take no uses of their resources, so this function takes them.
void ZenView::makeGhost()
{
    m_ghost = new Zen2dMakeUp(m_director->defaultMakeUp());
    m_ghost->background()->use();
    m_ghost->foreground()->use();
    m_ghost->lineStyle()->use();
    m_ghost->font()->use();
    if (ZenPattern* pattern = m_ghost->pattern())
        pattern->use();
    if (ZenBitmap* pattern = m_ghost->colorPattern())
        pattern->lock();
    m_ghost->setMode(ZenDrawXor);
    ZenCanvas* const owner = m_sharesRootResources ? m_director->rootCanvas() : this;
    owner->makeMakeUp(m_ghost, 1);
}

void ZenView::deleteGhost()
{
    delete m_ghost;
    m_ghost = nullptr;
}
