#pragma once

#include <zen/relief.h>

// A frame around other gadgets, with a title in its upper edge. Only the frame and the title take clicks: the gadgets
// inside get their own.
class ZenCluster : public ZenActorClass<ZenCluster, ZenReliefLabel> {
public:
    ZenCluster(ZenDirector* director, const Zen2dRect& rect, const char* label, ZenBitmap* bitmap, ZenPosition position,
               unsigned short thickness, unsigned short space, ZenMakeUp* makeUp);
    ZenCluster(ZenDirector* director, const Zen2dPoint& origin, const char* label, ZenBitmap* bitmap,
               ZenPosition position, unsigned short thickness, unsigned short space, ZenMakeUp* makeUp);
    ZenCluster(const ZenCluster& other) = default;
    explicit ZenCluster(ZenIStream& in);
    ~ZenCluster() override;

    const char* defaultRole() const override;
    void write(ZenOStream& out) const override;
    void draw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const override;
    Zen2dRect paintedBox(const Zen2dMatrix* matrix) const override;
    unsigned long contains2d(const Zen2dPoint& point, const Zen2dMatrix* matrix) const override;
    void setThickness(unsigned short thickness) override; // does nothing
    void fitToContents() override;                        // to the title

private:
    bool hasTitle() const;
    Zen2dRect titleBox(const Zen2dRect& all) const;
};

using zeninitZenCluster = ZenClassRegistration<ZenCluster>;
