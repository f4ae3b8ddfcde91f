#pragma once

#include <zen/actor3d.h>
#include <zen/series.h>

#include <memory>
#include <vector>

// The teapot, which stands on z = 0 with its spout towards +X, in random colours.
class Zen3dTeapot : public ZenActorClass<Zen3dTeapot, Zen3dActor> {
public:
    // The grid is the number of cells along each side of a patch. With meshes 1 the rows of cells are meshes, else
    // strips.
    Zen3dTeapot(ZenDirector* director, unsigned int grid, unsigned long meshes, ZenMakeUp* makeUp);
    Zen3dTeapot(const Zen3dTeapot& other);
    explicit Zen3dTeapot(ZenIStream& in);
    ~Zen3dTeapot() override;

    void write(ZenOStream& out) const override;
    void draw3d(const ZenScene* scene) const override;
    Zen3dVolume bbox3d(unsigned long inWorld) const override;
    unsigned long contains3d(const Zen2dPoint& point, const ZenScene* scene) const override;

    const std::vector<std::unique_ptr<ZenSeries>>& rows() const { return m_rows; }

private:
    void init();

    unsigned int m_grid = 0;
    unsigned long m_meshes = 0;
    std::vector<std::unique_ptr<ZenSeries>> m_rows;
};

using zeninitZen3dTeapot = ZenClassRegistration<Zen3dTeapot>;
