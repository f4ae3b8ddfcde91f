#pragma once

#include <zen/link_image.h>

// A link for scenes. Its actors may be invariant, which no camera moves: such a link ends where each scene shows them.
class Zen3dLinkImage : public ZenActorClass<Zen3dLinkImage, ZenLinkImage> {
public:
    using ZenActorClass::ZenActorClass;
    Zen3dLinkImage(const Zen3dLinkImage& other);
    ~Zen3dLinkImage() override;

    void write(ZenOStream& out) const override;
    void bboxToScene(Zen2dRegion& region, const Zen3dMatrix* matrix, unsigned long withHandles) const override;
    void draggerDraw3d(const ZenScene* scene) const override;
    Zen3dPoint* getLink3dPoints(unsigned int& count, const ZenScene* scene) const override; // null: as last seen

private:
    mutable Zen3dPoint m_seenFrom, m_seenTo; // by the last scene that asked
};

using zeninitZen3dLinkImage = ZenClassRegistration<Zen3dLinkImage>;
