#pragma once

#include <zen/cast.h>
#include <zen/geometry3d.h>
#include <zen/watch.h>

#include <iosfwd>
#include <unordered_map>
#include <vector>

class ZenIStream;
class ZenProducer;
class ZenScene;
class ZenStage;
class ZenTheaterLayer;
class ZenView;

// A 3D world: the actors that one or more scenes show, each from its own side. Operations on actors are declared in
// cast.h.
class ZenTheater : public ZenCast {
public:
    explicit ZenTheater(ZenDirector* director);
    ~ZenTheater() override;

    virtual const char* className() const;
    ZenDirector* director() const final { return m_director; }

    // Shows the theater in a scene, once the scene is in a stage. The longer form also puts the scene there.
    void connect(ZenScene* scene);
    void connect(ZenScene* scene, ZenStage* stage, unsigned int stageLayer);
    void disconnect(ZenScene* scene);

    ZenTheaterLayer* layer(unsigned int number, unsigned long create);
    ZenTheaterLayer* getLayer(const ZenActor* actor) const;
    std::vector<ZenScene*> scenes() const override { return m_scenes; }
    void setVisible(ZenScene* scene, unsigned long on);    // all layers; does not redraw
    void setSelectable(ZenScene* scene, unsigned long on); // a mark, see theater_layer.h
    unsigned long isVisible(ZenScene* scene) const;
    unsigned long isSelectable(ZenScene* scene) const;
    unsigned long isVisible(ZenActor* actor) const override; // in every scene

    // Drawing. Damage is redrawn in each scene that shows it.
    void beginDrawing() override;
    void flushDrawing(unsigned long erase) override;
    void abortDrawing() override;
    unsigned int isDrawing() const final { return m_drawing; }
    void invalidate(const ZenActor* actor, unsigned long links) override;
    void invalidate(const Zen2dRect& rect);
    void invalidate(const Zen2dRegion& region);
    virtual void drawAll(ZenScene* scene, const Zen2dRegion* region, unsigned long erase);
    void drawAll(const Zen2dRegion* region, unsigned long erase) override;
    void draw(ZenActor* actor, unsigned long erase) override;
    virtual void drawFocus(ZenScene* scene);
    void setZBuffer(unsigned long on);

    // What the windows of the scenes call.
    virtual void handleExpose(ZenView* view, const Zen2dRegion* region);
    virtual void handleResize(ZenView* view, const Zen2dRect& from, const Zen2dRect& to);
    virtual void handleInput(ZenView* view, const ZenEvent& event);
    virtual unsigned long dispatchToActors(ZenScene* scene, const ZenEvent& event);
    virtual unsigned long dispatchToAccelerators(ZenScene* scene, const ZenEvent& event);

    // The actor that is seen at a point of the scene's window, or the selected one with a handle there.
    ZenActor* contains(const Zen2dPoint& point, const ZenScene* scene, unsigned long withRole, const char* className,
                       unsigned long highlights) const;
    ZenActor* containsDragger(const Zen2dPoint& point, const ZenScene* scene, unsigned long withRole,
                              const char* className) const;
    Zen3dPoint snapToGrid(const long& x, const long& y, const ZenScene* scene,
                          unsigned long invariant) const; // with the depth of the last hit

    // Boxes around all actors that are invariant, or around all others; around the contents as a scene shows them; and
    // around the selection.
    Zen3dVolume contentsBBox(unsigned long invariant) const;
    Zen2dRect contentsBBoxMapped(const ZenScene* scene) const;
    Zen2dRect bboxSelections(const ZenScene* scene) const;

    // Files. Actors go to the layer given, or with -1 to their own. A scene may be saved with the actors. When it is
    // read, the scene belongs to the caller, and shows nothing yet. Reading may end early: ZenIStream says how to
    // notice this.
    void save(std::ostream& out);
    // Only prints that it failed, and leaves the old file. To tell the user, compare the file with what the stream
    // gets, except for the date in the first line: see examples/notes.cpp.
    void save(const char* file);
    virtual void save(const char* file, const ZenScene* scene);
    virtual void save(std::ostream& out, const ZenScene* scene);
    unsigned long read(std::istream& in, int layer);
    unsigned long read(const char* file, int layer); // along the search path
    virtual unsigned long read(const char* file, ZenScene*& scene, int layer);
    virtual unsigned long read(std::istream& in, ZenScene*& scene, int layer);
    virtual void paste(const Zen3dPoint& point, unsigned long select); // the least corner comes to the point

    // The usual keys. Arrows move the view; Control with Z, U and F zooms in, out and to all, O returns to the default
    // camera, whatever the application had set up; 1 to 6 look from the front, the back, above, below, the left and the
    // right, at a distance of 1 from the contents. With Control: A selects all and B nothing; C copies, V pastes at the
    // origin of the world and selects nothing, D duplicates; T has handles that turn. The third mouse button turns the
    // view. Unless withoutDeletion, Delete removes what is selected and Control with X cuts it.
    void installAccelerators(unsigned long withoutDeletion);

    // Editing modes, one for each scene.
    ZenProducer* getProducer(const ZenScene* scene) const;
    void setProducer(ZenProducer* producer);
    void pushProducer(ZenProducer* producer); // without init(); the present one becomes its previous one
    void remove(ZenProducer* producer);
    virtual void producerChanged(ZenProducer* now, ZenProducer* before);

    void install(ZenTheaterHook* hook);
    void remove(ZenTheaterHook* hook);
    using ZenCast::remove;
    virtual void orientationChanged(const ZenScene* scene); // tells the hooks, like the next one
    virtual void mappingChanged(const ZenScene* scene);

private:
    ZenScene* sceneIn(const ZenView* view) const;
    template<class Draw>
    void redraw(Draw draw);
    template<class Action>
    void forEachScene(Action action);
    void follow(ZenScene* scene); // the events of its window
    void tellWhileDrawing(void (ZenTheaterHook::*notice)(const ZenScene*, const Zen2dRegion*), ZenScene* scene,
                          const Zen2dRegion& region);
    void drawScene(ZenScene* scene, const Zen2dRegion& region, unsigned long erase);
    void includeDamage(ZenScene* scene, const Zen2dRegion& region, unsigned long erase);
    void drawDamage(ZenScene* scene, unsigned long erase);
    void drawHookChanges();
    bool mustWait(const ZenScene* scene) const;
    void drawLayers(ZenScene* scene, const Zen2dRegion& region);
    void exposeProducer(ZenScene* scene, const Zen2dRegion& region);
    void drawByDepth(ZenScene* scene, const std::vector<ZenActor*>& actors) const;
    bool wantsWholeRedraws(const ZenScene* scene) const;
    template<class Tell>
    void tellHooks(Tell tell);
    template<class Tell>
    void tellHooks(const ZenScene* scene, Tell tell);
    bool replace(ZenProducer* installed, ZenProducer* producer);
    void tellProducer(ZenProducer* now, ZenProducer* before);
    unsigned long readContents(std::istream& in, ZenScene** scene, int layer);
    friend class ZenProducer;
    friend class ZenScene;
    friend bool ZenOfferToFocus(ZenView* view, const ZenView* pointed, const ZenEvent& key);

    // The theater's side of ZenCast.
    ZenLayer* newLayer(unsigned short number) override;
    void setHome(ZenActor* actor, bool here) override;
    void invalidateAll() override;
    void invalidateFocus(const ZenActor* actor) override { invalidate(actor, 1); }
    bool isBusy() const override { return m_drawing || m_redraws; }
    void tellContentsChanged() override;
    std::vector<ZenView*> views() const override;
    ZenActor* actorAt(const ZenEvent& event, ZenScene* scene, unsigned long withRole) const override;
    unsigned long offer(ZenRole* role, ZenActor* actor, const ZenEvent& event, ZenScene* scene) override;
    void offer(ZenAccelerator* accelerator, const ZenEvent& event, ZenScene* scene) override;
    ReadingPlace readingPlace(const ZenActor* actor) const override;
    ZenCast* highlighted() const override;
    void recordHighlight(bool here) override;

    ZenDirector* m_director;
    std::vector<ZenScene*> m_scenes;

    // What was last set for all layers of a scene also holds for layers that are made later.
    struct SetForAll {
        unsigned long on = 1;
        unsigned int end = 0; // the first layer for which this does not hold
    };
    struct SceneLayers {
        SetForAll visible, selectable;
    };
    void rememberForAll(const ZenScene* scene, SetForAll SceneLayers::*what, unsigned long on);
    std::unordered_map<const ZenScene*, SceneLayers> m_sceneLayers;

    unsigned int m_drawing = 0;                // how many brackets are open
    unsigned int m_redraws = 0;                // of its scenes, under way: a hook may draw, too
    std::vector<const ZenScene*> m_beingDrawn; // the scenes whose hooks are being called
    bool m_asked = false;                      // a hook has called drawAll() for a scene that has to wait
    ZenList m_hooks;
    std::unordered_map<const ZenScene*, ZenProducer*> m_producers;
};
