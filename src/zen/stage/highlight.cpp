/*
 * Moves the highlight between actors of a stage through ZenMoveHighlight(), and tells the
 * director, whose highlighted theater stays the same.
 */
#include "stage/highlight.h"

#include <zen/director.h>
#include <zen/stage.h>

ZenActor* ZenStage::getHighlighted() const
{
    return m_highlightedActor;
}

void ZenStage::setHighlighted(const Zen2dPoint& pointer, ZenActor* actor)
{
    ZenMoveHighlight(this, director()->highlightedStage(), m_handlesHighlight, m_highlightedActor, pointer, actor,
                     [this](ZenStage* stage) { director()->setHighlighted(stage, director()->highlightedTheater()); });
}
