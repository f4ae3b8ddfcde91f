#pragma once

#include <zen/cast.h>
#include <zen/loop.h>
#include <zen/view.h>

#include <array>

class ZenExitCallback;
class ZenProducer;
class ZenStageGrid;
class ZenStageLayer;

// A window of actors. A stage owns the actors in its layers and redraws what changes. It passes events to its producer,
// if one is installed, or else to the roles of the actors, and last to its accelerators. Operations on actors are
// declared in cast.h.
class ZenStage : public ZenView, public ZenCast {
public:
    // These do what those of ZenView do. The properties are bits of ZenViewProperty, or 0.
    ZenStage(ZenDirector* director, const Zen2dRect& rect, const char* title, unsigned int properties,
             unsigned long shown);
    ZenStage(ZenView* parent, const Zen2dRect& rect, unsigned long shown);
    ZenStage(ZenDirector* director, void* parentWindow, const Zen2dRect& rect, unsigned long shown);
    ZenStage(ZenDirector* director, void* window);
    ~ZenStage() override;

    using ZenCast::remove;
    using ZenCast::setFocus;
    using ZenView::markWatched;
    ZenDirector* director() const final { return ZenView::director(); }

    const char* className() const override;
    void setBackground(ZenColor* color) override; // does not redraw
    void handleExpose(const Zen2dRegion* region) override;
    void handleInput(const ZenEvent& event) override;
    void handleResize(const Zen2dRect& from, const Zen2dRect& to) override;
    void handleQuit() override;

    void drawAll(const Zen2dRegion* region, unsigned long erase) override;
    void draw(ZenActor* actor, unsigned long erase) override;
    virtual void fitToContents(); // the window to the actors

    // Files. The first line, which reading needs, holds the time of saving. Actors that are read go to the given layer,
    // or with -1 to their own. Reading does not redraw, and returns 0 when there are no actors: an empty drawing still
    // has a size, a foreign file has none. The size is that of the saved window, for which the actors are laid out: fit
    // them into this window with applyResize(float(width()) / size.w, float(height()) / size.h). Reading may end early:
    // ZenIStream says how to notice this.
    virtual void save(std::ostream& out);
    // Only prints that it failed, and leaves the old file. To tell the user, compare the file with what the stream
    // gets, except for the date in the first line: see examples/notes.cpp. A frame that has a file() needs a comparison
    // of its own, between that file and getInteriorStage().
    virtual void save(const char* file);
    virtual unsigned long read(const char* file, Zen2dRect& size, int layer); // along the search path
    virtual unsigned long read(std::istream& in, Zen2dRect& size, int layer);
    unsigned long read(const char* file, int layer);
    unsigned long read(std::istream& in, int layer);

    // The actors follow the window by their attachments. This happens by itself when the user resizes the window, but
    // not after resize() or moveResize(): call it then, with the ratios of the new size to the old one.
    virtual void applyResize(float sx, float sy);

    virtual void drawFocus(ZenCanvas* canvas, const Zen2dMatrix* matrix);

    virtual void paste(const Zen2dPoint& point, unsigned long select); // from the clipboard to a point of the window

    virtual unsigned long dispatchToAccelerators(const ZenEvent& event);
    virtual unsigned long dispatchToActors(const ZenEvent& event);

    ZenStageLayer* layer(unsigned int number, unsigned long create);
    ZenStageLayer* getLayer(ZenActor* actor) const;
    unsigned long isVisible(ZenActor* actor) const override;
    Zen2dRect bboxSelections(const Zen2dMatrix* matrix) const;

    // The topmost actor under a point of the window, and the selected actor with a handle there. With withRole 1 only
    // actors with a role are found, with a class name only those of this class. A null matrix is the transformer.
    ZenActor* contains(const Zen2dPoint& point, const Zen2dMatrix* matrix, unsigned long withRole,
                       const char* className) const;
    ZenActor* containsDragger(const Zen2dPoint& point, const Zen2dMatrix* matrix, unsigned long withRole,
                              const char* className) const;

    // Lays out all actors that links lead to as a tree, which grows from its root to the right. The gaps are those
    // between a parent and its children, and between neighbours.
    void pretty(ZenActor* root, unsigned long horizontalGap, unsigned long verticalGap);

    // Drawing.
    void beginDrawing() override;
    void flushDrawing(unsigned long erase) override;
    void flushAtOnce() override;
    void abortDrawing() override;
    unsigned int isDrawing() const final { return m_drawing; }
    bool isBusy() const final { return m_drawing || m_redraws; }
    void invalidate(const Zen2dRect& rect);
    void invalidate(const Zen2dRegion& region);
    void invalidate(const ZenActor* actor, unsigned long links) override;
    const Zen2dRegion& damage() const { return m_damage; }
    void useDoubleBuffer(unsigned long on); // without it, what moves flickers unless flushAtOnce() draws it
    ZenBitmap* hasDoubleBuffer() const { return backBuffer(); }
    void bufferedDraw(const Zen2dRect& rect); // at once and without flicker
    void bufferedDraw(const Zen2dRegion& region);
    void bufferedDraw(ZenBitmap* bitmap, const Zen2dPoint& origin); // a part of the stage into a bitmap

    // The transformer maps the actors' coordinates to the window; null is the identity.
    const Zen2dMatrix* transformer() const { return m_transformer.get(); }
    void toStage(const Zen2dMatrix* matrix);        // does not redraw
    void addTransformer(const Zen2dMatrix& matrix); // follows the present one; does not redraw
    void translate(long dx, long dy);
    void zoom(const Zen2dPoint& fixed, float sx, float sy);
    void fitTransformerToContents(); // scales each axis by itself
    Zen2dRect contentsBBox(const Zen2dMatrix* matrix) const;

    void followSize(unsigned long on) { m_followsSize = on; } // 0: actors stay as they are in a resized window
    void onExit(ZenExitCallback* callback); // for the close button of the window, which does nothing without it

    // The usual keys. Arrows scroll. With Control: Z and U zoom in and out, F stretches all to the window, R turns it,
    // O goes back; A selects all and B nothing; C copies, V pastes under the pointer and selects nothing, D duplicates;
    // N counts. Unless withoutDeletion, Delete removes what is selected and Control with X cuts it.
    void installAccelerators(unsigned long withoutDeletion);

    // Editing modes.
    ZenProducer* producer() const { return m_producer; }
    void setProducer(ZenProducer* producer);  // null: none
    void pushProducer(ZenProducer* producer); // without init(); the present one becomes its previous one
    void remove(ZenProducer* producer);
    void adopt(ZenProducer* producer); // deleted with the stage
    void disown(ZenProducer* producer);

    void install(ZenStageHook* hook);
    void remove(ZenStageHook* hook);

    ZenStageGrid* grid() const { return m_grid.get(); }
    void setGrid(ZenStageGrid* grid);                     // which then belongs to the stage; does not redraw
    Zen2dPoint snapToGrid(const Zen2dPoint& point) const; // in the window; for places of actors, use grid()->snap()

private:
    friend class ZenStageLayer;

    // The stage's side of ZenCast.
    ZenLayer* newLayer(unsigned short number) override;
    void setHome(ZenActor* actor, bool here) override;
    bool isInside(const ZenActor* frame) const override;
    void invalidateAll() override;
    void invalidateFocus(const ZenActor* actor) override;
    void tellContentsChanged() override;
    std::vector<ZenScene*> scenes() const override { return {nullptr}; } // events come through no scene
    std::vector<ZenView*> views() const override { return {const_cast<ZenStage*>(this)}; }
    ZenActor* actorAt(const ZenEvent& event, ZenScene*, unsigned long withRole) const override;
    unsigned long offer(ZenRole* role, ZenActor* actor, const ZenEvent& event, ZenScene*) override;
    void offer(ZenAccelerator* accelerator, const ZenEvent& event, ZenScene*) override;
    ReadingPlace readingPlace(const ZenActor* actor) const override;
    ZenCast* highlighted() const override;
    void recordHighlight(bool here) override;

    void applyResize(ZenActor* actor, float sx, float sy);
    void useProducer(ZenProducer* producer);

    // Drawing.
    void invalidateFramed(const Zen2dRect& rect);
    Zen2dRect drawnArea() const; // as far as drawing reaches
    void drawContents(ZenCanvas* canvas, const Zen2dMatrix* matrix, const Zen2dRegion& region);
    void paint(const Zen2dRegion& area, const Zen2dRegion* clip, unsigned long erase);
    void drawInto(ZenBitmap* bitmap, const Zen2dMatrix& matrix, const Zen2dRegion& region);
    void copyBackBuffer(const Zen2dRegion& region, const Zen2dRegion* clip);
    template<class Redraw>
    void endDrawing(Redraw redraw);
    void beginRedraw();
    void endRedraw(const Zen2dRegion* clip); // null: all was drawn
    void exposeProducer(const Zen2dRegion* clip);
    void redrawWindow();
    void redrawFocus();
    void changeView(const Zen2dMatrix& matrix);
    void transformerHasChanged(const Zen2dMatrix& before);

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

    struct Follower {                 // an actor that follows the window's size
        Zen2dRect first, firstWindow; // before a row of resizes
        Zen2dRect box, window;        // after the last of these resizes
        std::array<unsigned long, 10> attachments;
    };
    std::unordered_map<const ZenActor*, Follower> m_followers;
    unsigned long m_followsSize = 1;

    Zen2dRegion m_damage;
    unsigned int m_drawing = 0; // how many brackets are open
    unsigned int m_redraws = 0; // under way: a hook may draw, too
    Zen2dRegion m_redrawn;      // by hooks, during the present redraw
    bool m_exposesProducer = false;
    bool m_bufferIsBehind = false; // something changed without a redraw: the next exposure brings it up to date
    std::unique_ptr<Zen2dMatrix> m_transformer;
    std::unique_ptr<ZenStageGrid> m_grid;

    ZenProducer* m_producer = nullptr;
    ZenList m_producers;
    ZenList m_hooks;
    ZenUse<ZenExitCallback> m_exitCallback;
};

// What happens when the window manager asks to close a stage.
class ZenExitCallback : public ZenCallback {
public:
    virtual void exit(ZenStage* stage); // deletes the director, which must come from new, and ends the process
};
