#pragma once

#include <zen/actor_class.h>

#include <array>
#include <optional>

// The base of everything in a 3D world: an actor with a transformation of its own, whose drawing is recorded once and
// then only played. A class of your own overrides bbox3d(), draw3d() and, to be hit exactly, contains3d(), and calls
// takeAPicture() after each change of what draw3d() draws.
class Zen3dActor : public ZenActorClass<Zen3dActor, ZenActor> {
public:
    Zen3dActor(ZenDirector* director, ZenMakeUp* makeUp);
    Zen3dActor(const Zen3dActor& other);
    explicit Zen3dActor(ZenIStream& in);
    ~Zen3dActor() override;

    void write(ZenOStream& out) const override;
    void notifyOnMakeUpChanged() override;
    void drawStructure(const ZenScene* scene) override;
    void immediate(unsigned long immediate) override;
    void takeAPicture() override;

    // The transformation from the actor's coordinates to the world. With compose 0 a new transformation replaces the
    // present one, with 1 it follows the present one.
    const Zen3dMatrix* to3dWorld() const override { return m_toWorld ? &*m_toWorld : nullptr; }
    void to3dWorld(const Zen3dMatrix* matrix) override;
    void rotateX(const double& degrees, unsigned long compose) override;
    void rotateY(const double& degrees, unsigned long compose) override;
    void rotateZ(const double& degrees, unsigned long compose) override;
    void rotate(const Zen3dPoint& from, const Zen3dPoint& to, const double& degrees, unsigned long compose) override;
    void translate(const float& x, const float& y, const float& z, unsigned long compose) override;
    void scale(const float& x, const float& y, const float& z, unsigned long compose) override;
    void build3dMatrix(const Zen3dPoint& centre, const Zen3dVector& translation, const double& ax, const double& ay,
                       const double& az, const Zen3dVector& scale) override;

protected:
    Zen3dVolume inWorld(Zen3dVolume box, unsigned long inWorld) const; // maps a box of the actor, for bbox3d()
    const ZenMakeUp* makeUpIn(const ZenScene* scene) const;            // the scene's, while the actor is highlighted
    void dropPictures();                                               // like takeAPicture(), but without a redraw

private:
    template<class Change>
    void transform(Change change);

    // One picture for each way in which a scene may draw the actor: with and without light, with and without textures.
    std::array<unsigned int, 4> m_pictures{};
    std::optional<Zen3dMatrix> m_toWorld;
    bool m_changesGl = false;    // draw3d() leaves OpenGL in another state, which has to be restored
    unsigned int m_examined = 0; // the settings of scenes in which this was examined
};

using zeninitZen3dActor = ZenClassRegistration<Zen3dActor>;

// While this is not 0, actors are drawn without their recorded pictures.
void ZenForceImmediateMode(unsigned long force);
unsigned long ZenForceImmediateMode();

// Whether actors take a new picture when their makeup changes; 1 at first.
void ZenUpdateDisplayListOnMakeUpChanged(unsigned long update);
unsigned long ZenUpdateDisplayListOnMakeUpChanged();
