#include <zen/makeup.h>
#include <zen/role.h>
#include <zen/stage.h>

static zeninitZenMoveRole registration;

unsigned long ZenMoveRole::input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage)
{
    if (event.type != ZenButtonDown && event.type != ZenButtonDragged && event.type != ZenButtonUp)
        return 0;
    if (!(event.code & buttons))
        return 0;
    if (!actor->isMoveable())
        return 1;

    if (event.type == ZenButtonDown)
        m_moving = 1;
    else if (!m_moving)
        return 0;

    if (event.type == ZenButtonUp) {
        ghost2d(stage, actor);
        m_moving = 0;
        if (!direct && m_current != m_start)
            validate2d(actor, stage, {m_current.x - m_start.x, m_current.y - m_start.y});
        return 1;
    }

    Zen2dPoint point = stage->snapToGrid({event.x, event.y});
    if (const Zen2dMatrix* transformer = stage->transformer())
        transformer->inverse(point);

    if (event.type == ZenButtonDown) {
        m_start = m_current = point;
        ghost2d(stage, actor);
    } else if (direct) {
        const Zen2dPoint delta(point.x - m_start.x, point.y - m_start.y);
        m_start = m_current = point;
        validate2d(actor, stage, delta);
    } else {
        ghost2d(stage, actor);
        m_current = point;
        ghost2d(stage, actor);
    }
    return 1;
}

const char* ZenMoveRole::className() const
{
    return "Move";
}

void ZenMoveRole::validate2d(ZenActor* actor, ZenStage* stage, const Zen2dPoint& delta)
{
    actor->apply2d(Zen2dMatrix(delta));
    stage->contentsChanged();
}

// Drawn in the window by exclusive or: a second time erases it.
void ZenMoveRole::ghost2d(ZenStage* stage, ZenActor* actor)
{
    if (direct || !m_moving)
        return;
    Zen2dPoint start = m_start, current = m_current;
    Zen2dMatrix matrix;
    if (const Zen2dMatrix* transformer = stage->transformer()) {
        transformer->apply(start);
        transformer->apply(current);
        matrix = *transformer;
    }
    if (start == current)
        return;
    matrix.compose(Zen2dMatrix(Zen2dPoint(current.x - start.x, current.y - start.y)));
    stage->prepare(nullptr);
    actor->setMode(ZenDrawXor);
    actor->draw2d(stage, &matrix);
    actor->setMode(ZenDrawCopy);
    stage->end();
}
