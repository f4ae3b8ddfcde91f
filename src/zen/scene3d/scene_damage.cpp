// The damaged parts of a scene's picture, and how they are drawn again.

#include "scene3d/painted.h"
#include "stage/damage.h"

#include <zen/report.h>
#include <zen/scene.h>
#include <zen/theater.h>

void ZenScene::beginDrawingTheater()
{
    ++m_theaterDrawing;
}

void ZenScene::closeBracket()
{
    if (m_theaterDrawing == 0)
        ZenError("ZenScene::flushDrawing : 'beginDrawing' must be call before'flushDrawing'.\n");
    else
        --m_theaterDrawing;
}

void ZenScene::flushDrawingTheater(ZenTheater* theater, unsigned long erase)
{
    closeBracket();
    if (theater)
        theater->drawDamage(this, erase);
}

void ZenScene::abortDrawingTheater()
{
    m_damage.count = 0;
    m_theaterDrawing = 0;
}

void ZenScene::invalidateTheater(const ZenActor* actor)
{
    if (drawingCanvas())
        invalidateTheater(ZenPaintedIn(*this, *actor));
}

void ZenScene::invalidateTheater(const Zen2dRect& rect)
{
    if (drawingCanvas() && rect.intersects(bboxVisible()))
        ZenAddDamage(m_damage, rect);
}

void ZenScene::invalidateTheater(const Zen2dRegion& region)
{
    for (unsigned short i = 0; i < region.count; ++i)
        invalidateTheater(region.rectangle(i));
}

void ZenScene::redraw()
{
    if (m_theater && m_theater->mustWait(this)) // a hook has changed a setting or the camera, maybe at each redraw
        invalidateTheater(bboxVisible());
    else if (m_theater)
        m_theater->drawAll(this, nullptr, 1);
}
