#pragma once

#include <zen/geometry2d.h>
#include <zen/layer.h>

#include <unordered_map>
#include <vector>

class ZenScene;
class ZenTheater;

// A layer of a theater. Each scene may hide it.
class ZenTheaterLayer : public ZenLayer {
public:
    ZenTheaterLayer(ZenTheater* theater, unsigned short number);
    ~ZenTheaterLayer() override; // deletes its actors

    // The flags of a scene: 2 when it shows the layer, 4 when the application has marked it as selectable there. The
    // library does not use this mark: whether an actor is hit depends on its own isSelectable().
    void append(const ZenScene* scene, unsigned long flags);
    void remove(const ZenScene* scene);
    void setVisible(const ZenScene* scene, unsigned long on);
    void setSelectable(const ZenScene* scene, unsigned long on);
    unsigned long isVisible(const ZenScene* scene) const { return flagsOf(scene) & Visible; }
    unsigned long isSelectable(const ZenScene* scene) const { return flagsOf(scene) & Selectable; }
    using ZenLayer::append;
    using ZenLayer::remove;

    ZenActor* object(unsigned int index) const { return index < count() ? actor(index) : nullptr; }

    void draw(ZenScene* scene, const Zen2dRegion* region) const; // null: all of them
    // Draws the opaque actors, or with opaque 0 the transparent ones, which are also added to the list, if there is
    // one.
    void drawTransparency(ZenScene* scene, const Zen2dRegion* region, unsigned long opaque,
                          std::vector<ZenActor*>* transparent) const;

    // The actor that is seen at the point. The other arguments restrict the search to actors with a role, of a class,
    // and with isHighlightAllowed().
    ZenActor* contains(const Zen2dPoint& point, const ZenScene* scene, unsigned long withRole, const char* className,
                       unsigned long highlights) const;
    ZenActor* containsDragger(const Zen2dPoint& point, const ZenScene* scene, unsigned long withRole,
                              const char* className, unsigned long highlights) const;

private:
    enum Flag : unsigned long { Visible = 2, Selectable = 4 };

    unsigned long flagsOf(const ZenScene* scene) const;
    void setFlag(const ZenScene* scene, Flag flag, unsigned long on);
    template<class Draw>
    void forEachSeen(const ZenScene* scene, const Zen2dRegion* region, Draw draw) const;

    std::unordered_map<const ZenScene*, unsigned long> m_scenes;
};
