#pragma once

#include <zen/actor3d.h>
#include <zen/series.h>

#include <memory>
#include <vector>

// Several series that move as one, each with a makeup of its own.
class Zen3dShapeSet : public ZenActorClass<Zen3dShapeSet, Zen3dActor> {
public:
    Zen3dShapeSet(ZenDirector* director, ZenMakeUp* makeUp);
    Zen3dShapeSet(const Zen3dShapeSet& other);
    explicit Zen3dShapeSet(ZenIStream& in);
    ~Zen3dShapeSet() override;

    void write(ZenOStream& out) const override;
    void draw3d(const ZenScene* scene) const override;
    Zen3dVolume bbox3d(unsigned long inWorld) const override;
    unsigned long contains3d(const Zen2dPoint& point, const ZenScene* scene) const override;

    // A series without a makeup gets that of the set.
    void addSeries(ZenSeries* series, ZenMakeUp* makeUp); // the set then owns the series
    void removeSeries(unsigned int number);
    void empty();
    void setSeriesMakeUp(unsigned int number, ZenMakeUp* makeUp); // does not redraw
    ZenMakeUp* getSeriesMakeUp(unsigned int number) const;
    unsigned int seriesCardinal() const { return static_cast<unsigned int>(m_parts.size()); }

private:
    struct Part {
        std::unique_ptr<ZenSeries> series;
        ZenUse<ZenMakeUp> makeUp;
    };
    std::vector<Part> m_parts;
};

using zeninitZen3dShapeSet = ZenClassRegistration<Zen3dShapeSet>;
