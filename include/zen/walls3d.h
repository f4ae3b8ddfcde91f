#pragma once

#include <zen/solids3d.h>

#include <array>

enum ZenWallAxis : unsigned int { ZenWallXY = 0, ZenWallXZ = 1, ZenWallYZ = 2 };

// A square grid that lies in one of the three planes. Files keep the look and the place of a wall, but not the grid.
class Zen3dWall : public ZenActorClass<Zen3dWall, Zen3dActor> {
public:
    Zen3dWall(ZenDirector* director, const Zen3dPoint& origin, unsigned int cells, const float& step, ZenWallAxis axis,
              ZenMakeUp* makeUp);
    Zen3dWall(const Zen3dWall& other);
    explicit Zen3dWall(ZenIStream& in) : ZenActorClass(in) {}
    ~Zen3dWall() override;

    void draw3d(const ZenScene* scene) const override;
    Zen3dVolume bbox3d(unsigned long inWorld) const override;

private:
    std::unique_ptr<ZenSeries> m_grid;
};

// A room: a cube of side 0.5 at the origin, seen from outside through the near walls, with a coloured floor, ceiling
// and sides behind their grids. Files keep no more of the room than of a wall.
class Zen3dWalls : public ZenActorClass<Zen3dWalls, Zen3dActor> {
public:
    Zen3dWalls(ZenDirector* director, unsigned int cells, ZenMakeUp* makeUp);
    Zen3dWalls(const Zen3dWalls& other);
    explicit Zen3dWalls(ZenIStream& in) : ZenActorClass(in) {}
    ~Zen3dWalls() override;

    void draw3d(const ZenScene* scene) const override;
    Zen3dVolume bbox3d(unsigned long inWorld) const override;

private:
    std::unique_ptr<Zen3dColoredBox> m_box; // null after reading from a file, like the walls
    std::array<std::unique_ptr<Zen3dWall>, 6> m_walls;
};

using zeninitZen3dWall = ZenClassRegistration<Zen3dWall>;
using zeninitZen3dWalls = ZenClassRegistration<Zen3dWalls>;
