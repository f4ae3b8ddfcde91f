#pragma once

#include <zen/actor.h>
#include <zen/hooks.h>
#include <zen/loop.h>
#include <zen/view.h>

#include <array>
#include <list>
#include <map>
#include <unordered_map>
#include <unordered_set>
#include <vector>

class ZenAccelerator;
class ZenExitCallback;
class ZenLinkImage;
class ZenProducer;
class ZenStageGrid;
class ZenStageLayer;

// A window of actors. It owns the actors in its layers, redraws what changes, and leads events to the producer, if one
// is installed, or else to the roles of the actors, and last to its accelerators.
class ZenStage : public ZenView {
public:
    ZenStage(ZenDirector* director, const Zen2dRect& rect, const char* title, unsigned int properties,
             unsigned long shown);
    ZenStage(ZenView* parent, const Zen2dRect& rect, unsigned long shown);
    ZenStage(ZenDirector* director, void* parentWindow, const Zen2dRect& rect, unsigned long shown);
    ZenStage(ZenDirector* director, void* window);
    ~ZenStage() override;

    const char* className() const override;
    void setBackground(ZenColor* color) override; // does not redraw
    void handleExpose(const Zen2dRegion* region) override;
    void handleInput(const ZenEvent& event) override;
    void handleResize(const Zen2dRect& from, const Zen2dRect& to) override;
    void handleQuit() override;

    virtual void drawAll(const Zen2dRegion* region, unsigned long erase); // null: all that can be seen
    virtual void draw(ZenActor* actor, unsigned long erase);
    virtual void fitToContents(); // the window to the actors

    // Files. Sizes are those of the saved window. Actors go to the layer given, or with -1 to their own. Reading does
    // not redraw.
    virtual void save(std::ostream& out);
    virtual void save(const char* file);
    virtual unsigned long read(const char* file, Zen2dRect& size, int layer); // along the search path
    virtual unsigned long read(std::istream& in, Zen2dRect& size, int layer);
    unsigned long read(const char* file, int layer);
    unsigned long read(std::istream& in, int layer);

    virtual void applyResize(float sx, float sy); // the actors follow the window by their attachments

    virtual ZenActor* getFocus() const;
    virtual void setFocus(ZenActor* actor); // only a visible and sensitive one; null for none
    virtual void moveFocusAfter();
    virtual void moveFocusBefore();
    virtual void drawFocus(ZenCanvas* canvas, const Zen2dMatrix* matrix);

    virtual unsigned long callCallback(ZenActor* actor) const;

    // The selected actors and the clipboard.
    virtual void cut();
    virtual void copy();
    virtual void paste(const Zen2dPoint& point, unsigned long select); // a point of the window

    virtual unsigned long dispatchToAccelerators(const ZenEvent& event);
    virtual unsigned long dispatchToActors(const ZenEvent& event);

    virtual ZenActor* getHighlighted() const;
    virtual void setHighlighted(const Zen2dPoint& pointer, ZenActor* actor);

    // Actors. One that is added without a role gets its default one: for none, take that away afterwards. The links of
    // an actor leave with it. With del, what is taken off is deleted.
    void append(ZenActor* actor, unsigned int layer); // on top of the layer
    void insert(ZenActor* actor, unsigned int layer); // at its bottom
    unsigned long remove(ZenActor* actor, unsigned long del);
    unsigned long remove(ZenActor** actors, unsigned int count, unsigned long del); // links leave null behind
    void empty(unsigned long del);
    unsigned long pop(ZenActor* actor);  // to the top of its layer
    unsigned long push(ZenActor* actor); // to the bottom
    unsigned long makeLayer(ZenActor* actor, unsigned short layer);
    ZenStageLayer* layer(unsigned int number, unsigned long create);
    ZenStageLayer* getLayer(ZenActor* actor) const;
    unsigned long isVisible(ZenActor* actor) const; // with its layer
    unsigned int cardinal() const;
    ZenActor** objects(unsigned int& count) const; // all, bottom first; the caller's, from new[]; null when empty
    ZenActor* object(const char* name) const;
    void apply(void (*function)(ZenActor*, void*), void* data);

    // The topmost actor under a point of the window. A null matrix is the transformer.
    ZenActor* contains(const Zen2dPoint& point, const Zen2dMatrix* matrix, unsigned long withRole,
                       const char* className) const;
    ZenActor* containsDragger(const Zen2dPoint& point, const Zen2dMatrix* matrix, unsigned long withRole,
                              const char* className) const;

    // Selection, in the order in which it grew.
    void makeSelected(ZenActor* actor); // after a change of its selected flag
    void deSelect();
    ZenActor* selection(unsigned int index) const;
    ZenActor** selections(unsigned int& count) const; // the caller's, from new[]; null when nothing is selected
    const std::list<ZenActor*>& selectionList() const { return m_selection; }
    Zen2dRect bboxSelections(const Zen2dMatrix* matrix) const;
    void applyToSelections(void (*function)(ZenActor*, void*), void* data);

    // Links between actors.
    unsigned long isLink(ZenActor* actor) const { return actor->getProperty(ZenLinkFlag); }
    void addLink(ZenLinkImage* link);
    void removeLink(ZenLinkImage* link);
    void removeLinks(ZenActor* actor, unsigned long del);
    unsigned int fromLinksCardinal(ZenActor* actor) const;
    unsigned int toLinksCardinal(ZenActor* actor) const;
    ZenLinkImage* linkFrom(ZenActor* actor, unsigned int index) const;
    ZenLinkImage* linkTo(ZenActor* actor, unsigned int index) const;

    // Lays out all that links lead to as a tree, which grows from its root to the right, with these gaps between a
    // parent and its children and between two neighbours.
    void pretty(ZenActor* root, unsigned long horizontalGap, unsigned long verticalGap);
    ZenKey* fromKey() const { return m_fromKey; } // of the links that start at an actor
    ZenKey* toKey() const { return m_toKey; }

    // Drawing. What is damaged between the outermost beginDrawing() and flushDrawing() is redrawn once.
    void beginDrawing();
    void flushDrawing(unsigned long erase);
    void abortDrawing(); // forgets the damage and closes all brackets
    unsigned int isDrawing() const { return m_drawing; }
    void invalidate(const Zen2dRect& rect);
    void invalidate(const Zen2dRegion& region);
    void invalidate(const ZenActor* actor, unsigned long links);
    const Zen2dRegion& damage() const { return m_damage; }
    void useDoubleBuffer(unsigned long on);
    ZenBitmap* hasDoubleBuffer() const { return backBuffer(); }
    void bufferedDraw(const Zen2dRect& rect); // at once and without flicker
    void bufferedDraw(const Zen2dRegion& region);
    void bufferedDraw(ZenBitmap* bitmap, const Zen2dPoint& origin); // a part of the stage into a bitmap

    // The transformer maps the actors' coordinates to the window; null is the identity.
    const Zen2dMatrix* transformer() const { return m_transformer.get(); }
    void toStage(const Zen2dMatrix* matrix);        // another one; does not redraw
    void addTransformer(const Zen2dMatrix& matrix); // after the present one; does not redraw
    void translate(long dx, long dy);
    void zoom(const Zen2dPoint& fixed, float sx, float sy);
    void fitTransformerToContents();
    Zen2dRect contentsBBox(const Zen2dMatrix* matrix) const;

    // Input.
    void takeInput(ZenActor* actor) { m_inputActor = actor; } // its role gets every event; null ends it
    void handleFocus(unsigned long on) { m_handlesFocus = on; }
    unsigned long handlesFocus() const { return m_handlesFocus; }
    void handleHighlight(unsigned long on) { m_handlesHighlight = on; }
    void followSize(unsigned long on) { m_followsSize = on; }
    void add(ZenAccelerator* accelerator); // the stage's from now on
    unsigned long remove(ZenAccelerator* accelerator);
    void removeAccelerators(unsigned long del);
    void deleteAccelerators(ZenEventType type, unsigned short code, unsigned short modifiers); // 0: any
    // The usual keys. Arrows scroll. With Control: Z and U zoom in and out, F fits all into the window, R turns it, O
    // goes back; A selects all and B nothing; C, V and D copy, paste and duplicate; N counts. Unless
    // withoutDeletion, Delete removes what is selected and Control with X cuts it.
    void installAccelerators(unsigned long withoutDeletion);
    void onExit(ZenExitCallback* callback); // when the window manager asks to close the window

    // Editing modes.
    ZenProducer* producer() const { return m_producer; }
    void setProducer(ZenProducer* producer);  // null: none
    void pushProducer(ZenProducer* producer); // as it is, without init(); the present one becomes its previous one
    void remove(ZenProducer* producer);
    void adopt(ZenProducer* producer); // deleted with the stage
    void disown(ZenProducer* producer);

    void install(ZenStageHook* hook);
    void remove(ZenStageHook* hook);
    void contentsChanged();
    void registerCallback(const char* name, ZenCallback* callback) { m_callbacks.registerCallback(name, callback); }
    ZenCallback* getCallback(const char* name) const { return m_callbacks.getCallback(name); }
    unsigned long removeCallback(const char* name) { return m_callbacks.removeCallback(name); }

    ZenStageGrid* grid() const { return m_grid.get(); }
    void setGrid(ZenStageGrid* grid);                     // the stage's from now on; does not redraw
    Zen2dPoint snapToGrid(const Zen2dPoint& point) const; // points of the window

    unsigned long isDying() const { return m_dying; }

private:
    friend class ZenActor;
    friend class ZenGhost;
    friend class ZenStageLayer;

    enum class End { Top, Bottom };
    enum class DefaultRole { No, Yes };

    void init();

    // Contents.
    void add(ZenActor* actor, unsigned int layer, End end, DefaultRole role);
    unsigned long clean(ZenActor* actor, unsigned long del);
    void forget(ZenActor* actor);
    void leaveLayers(const std::vector<ZenActor*>& actors);
    void removeAll(const std::vector<ZenActor*>& actors, unsigned long del);
    void flushContents(); // the last step of a change of them
    void emptyOf(const std::vector<ZenActor*>& actors, unsigned long del);
    unsigned long changePlaces(ZenActor* actor, End end);
    void dropFromSelection(ZenActor* actor);
    unsigned long storeSelection() const;    // on the clipboard; 0 when it is not there
    bool holds(const ZenActor* actor) const; // which may be gone: only its address counts
    std::vector<ZenActor*> contents() const;
    void apply(std::vector<ZenActor*> actors, void (*function)(ZenActor*, void*), void* data);
    void applyResize(ZenActor* actor, float sx, float sy);

    // Drawing.
    std::vector<ZenLinkImage*> followersOf(const ZenActor* actor) const; // its links, and those that end at them
    void invalidateFramed(const Zen2dRect& rect);
    void invalidateFocusFrame(const ZenActor* actor);
    Zen2dRect drawnArea() const; // as far as drawing reaches
    void drawContents(ZenCanvas* canvas, const Zen2dMatrix* matrix, const Zen2dRegion& region);
    void drawInto(ZenBitmap* bitmap, const Zen2dMatrix& matrix, const Zen2dRegion& region);
    void copyBackBuffer(const Zen2dRegion& region, const Zen2dRegion* clip);
    void beginRedraw();
    void endRedraw(const Zen2dRegion* clip); // null: all was drawn
    void redrawWindow();
    void changeView(const Zen2dMatrix& matrix);
    void transformerHasChanged(const Zen2dMatrix& before);

    // Input.
    bool takesInput(ZenActor* actor) const;
    ZenActor* receiverAt(const ZenEvent& event, unsigned long withRole) const;
    unsigned long dispatchPress(const ZenEvent& event);
    unsigned long dispatchMotion(const ZenEvent& event);
    unsigned long nofocusDispatch(const ZenEvent& event);
    void moveFocus(int step);
    void redrawFocus();
    void useProducer(ZenProducer* producer);

    // To the hooks.
    template<class Tell>
    void tellHooks(Tell tell);
    void beforeDraw(ZenCanvas* canvas, const Zen2dMatrix* matrix, const Zen2dRegion* region);
    void afterDraw(ZenCanvas* canvas, const Zen2dMatrix* matrix, const Zen2dRegion* region);
    void afterCopy(ZenCanvas* buffer, const Zen2dMatrix* matrix, const Zen2dRegion* region);
    void producerChanged(ZenProducer* now, ZenProducer* before);
    void transformerChanged(const Zen2dMatrix* now, const Zen2dMatrix* before);
    void stageResized();
    void invalidateActorCall(const ZenActor* actor);

    std::map<unsigned int, ZenStageLayer*> m_layers; // those that were asked for; the others up to the last are empty
    std::unordered_set<ZenActor*> m_leaving;         // still to be removed, of many that go together
    unsigned long m_departures = 0;                  // how many actors have left so far
    std::list<ZenActor*> m_selection;
    std::unordered_map<const ZenActor*, std::list<ZenActor*>::iterator> m_selected; // where each is in there
    ZenKey* m_fromKey = nullptr;
    ZenKey* m_toKey = nullptr;

    struct Follower {                 // an actor that follows the window's size
        Zen2dRect first, firstWindow; // where it was before a row of resizes
        Zen2dRect box, window;        // and after the last of them
        std::array<unsigned long, 10> attachments;
    };
    std::unordered_map<const ZenActor*, Follower> m_followers;
    unsigned long m_followsSize = 1;

    Zen2dRegion m_damage;
    unsigned int m_drawing = 0;    // how many brackets are open
    unsigned int m_redraws = 0;    // under way: a hook may draw, too
    Zen2dRegion m_redrawn;         // by hooks, during the one that goes on
    bool m_bufferIsBehind = false; // something changed without a redraw: the next exposure brings it up to date
    std::unique_ptr<Zen2dMatrix> m_transformer;
    std::unique_ptr<ZenStageGrid> m_grid;

    ZenProducer* m_producer = nullptr;
    ZenList m_producers;
    ZenActor* m_inputActor = nullptr;
    ZenActor* m_focusActor = nullptr;
    bool m_tabGoesBack = false;       // Tab was pressed with Shift, which may be up again when Tab acts: on its release
    ZenActor* m_pressActor = nullptr; // got the last press, when there is no focus
    ZenActor* m_pointerActor = nullptr;
    ZenActor* m_highlightedActor = nullptr;
    unsigned long m_handlesFocus = 1;
    unsigned long m_handlesHighlight = 1;
    ZenList m_accelerators;

    ZenNamedCallbacks m_callbacks;
    ZenList m_hooks;
    unsigned long m_dying = 0;
    ZenUse<ZenExitCallback> m_exitCallback;
};

// What happens when the window manager asks to close a stage.
class ZenExitCallback : public ZenCallback {
public:
    virtual void exit(ZenStage* stage); // deletes the director, which must come from new, and ends the process
};
