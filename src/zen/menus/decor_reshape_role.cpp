/*
 * Lets the user drag a border of a decoration to resize it, while the title bar shows the size of
 * the interior. A press records the border and the pointer, a drag moves the recorded pointer, and
 * compute2d() derives the new rectangle from these two whenever it is needed. With `live` set,
 * each drag resizes the decoration at once; otherwise a ghost is shown and the release applies the
 * size. m_reshaping watches the decoration between press and release, and stop() clears that state
 * and puts the title back.
 */
#include "stage/bracket.h"
#include "stage/handles.h"
#include "stage/pointed.h"

#include <zen/decor_roles.h>
#include <zen/director.h>
#include <zen/dragger.h>
#include <zen/outline.h>

#include <string>
#include <utility>

static const zeninitZenDecorReshapeRole registration;

namespace {

ZenPosition borderUnder(const ZenDecor* decor, const Zen2dPoint& point, const ZenStage* stage)
{
    const Zen2dDragger* const dragger = decor->dragger2d(point, stage->transformer());
    return dragger ? dragger->position : ZenNowhere;
}

} // namespace

const char* ZenDecorReshapeRole::className() const
{
    return "DecorReshape";
}

unsigned long ZenDecorReshapeRole::allowPointerMoved() const
{
    return 1;
}

void ZenDecorReshapeRole::validate2d(ZenActor* actor, ZenStage* stage, const Zen2dRect& rect)
{
    const ZenContentsBracket bracket(stage);
    // The matrix maps the present box, taken without the stage's transformer, onto rect. So rect
    // has to be untransformed too, as compute2d() gives it for a null matrix.
    actor->apply2d(ZenCompute2dMatrix(actor->bbox2d(nullptr), rect));
}

// Drags the side in untransformed coordinates and applies the matrix last: null gives the
// rectangle for validate2d(), the stage's transformer the one that ghost2d() draws.
Zen2dRect ZenDecorReshapeRole::compute2d(const ZenActor* actor, const Zen2dMatrix* matrix) const
{
    if (m_position == ZenNowhere)
        return {};
    return ZenTransformed(ZenDragSides(actor->bbox2d(nullptr), m_position, m_current), matrix);
}

void ZenDecorReshapeRole::ghost2d(ZenActor* actor, ZenStage* stage)
{
    if (live)
        return;
    const ZenDrawingScope drawing(stage);
    stage->rectangle(stage->ghostMakeUp(), compute2d(actor, stage->transformer()), 0, nullptr);
}

void ZenDecorReshapeRole::relabel(ZenDecor* decor, const char* text)
{
    if (ZenDecorTitleBar* const title = decor->titleBar())
        title->setLabel(text);
}

// An empty label is not saved. m_title is then still empty, because press() calls stop() first.
void ZenDecorReshapeRole::saveTitle(ZenDecor* decor)
{
    const ZenDecorTitleBar* const title = decor->titleBar();
    if (title && title->label() && *title->label())
        m_title = ZenText(title->label());
}

void ZenDecorReshapeRole::showSizes(ZenDecor* decor)
{
    // Without a saved title, restoreTitle() could not take the size away again, so none is shown.
    if (!m_title)
        return;
    Zen2dRect interior, horizontalBar, verticalBar, border, full, title;
    decor->itemsSize(interior, horizontalBar, verticalBar, border, full, title);
    // An interior of 300 by 200 is shown as "(300x200)".
    relabel(decor, ('(' + std::to_string(interior.w) + 'x' + std::to_string(interior.h) + ')').c_str());
}

void ZenDecorReshapeRole::restoreTitle(ZenDecor* decor)
{
    // The exchange empties m_title before the redraw, so a hook that gets here again finds nothing
    // to restore, and the text stays valid in the local variable.
    if (const std::optional<ZenText> title = std::exchange(m_title, std::nullopt))
        relabel(decor, *title);
}

// The title comes back last, because hooks of its redraw may delete the decoration, or this role with its director.
void ZenDecorReshapeRole::stop()
{
    m_ghost.hide();
    // m_reshaping is cleared before the title is set, so a nested stop() does not restore twice.
    // The local watch still tells whether the decoration exists.
    const ZenWatch<ZenActor> decor = std::exchange(m_reshaping, ZenWatch<ZenActor>());
    if (decor)
        restoreTitle(static_cast<ZenDecor*>(decor.get()));
    else
        m_title.reset();
}

unsigned long ZenDecorReshapeRole::press(ZenDecor* decor, const Zen2dPoint& point, ZenStage* stage)
{
    const ZenBracket bracket(stage); // delays redraws until everything is set: their hooks may delete the decoration
    // An earlier drag may have missed its release. Its title has to be back before saveTitle()
    // runs, or the size text would be saved as the title.
    stop();
    const ZenPosition border = decor->isResizeable() ? borderUnder(decor, point, stage) : ZenNowhere;
    // The border is known as the user sees it, but compute2d() works on the untransformed box, so
    // the side that is shown there is kept. The cursor below still goes by what the user sees.
    m_position = ZenSidesShownAt(border, stage->transformer());
    m_current = ZenTransformedBack(point, stage->transformer());
    if (border == ZenNowhere)
        return 0;
    stage->setCursor(stage->director()->positionToCursor(border));
    m_reshaping = decor;
    saveTitle(decor);
    showSizes(decor);
    return 1;
}

unsigned long ZenDecorReshapeRole::input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage)
{
    if (!actor->isSubtypeOf("ZenDecor"))
        return 0;
    if (event.type == ZenMultiClick)
        return input2d(actor, asPress(event), stage);
    auto* const decor = static_cast<ZenDecor*>(actor);
    const Zen2dPoint point(event.x, event.y);
    // A drag or release counts only if this role took the press on this same decoration.
    const bool isReshaping = answersTo(event) && m_reshaping.get() == decor;
    switch (event.type) {
    case ZenButtonDown:
        return answersTo(event) ? press(decor, point, stage) : 0;
    case ZenButtonDragged: {
        if (!isReshaping)
            return 0;
        const ZenWatch<ZenActor> exists(decor);
        // The ghost goes while m_current still holds the point it was drawn for, since ghost2d()
        // computes its rectangle from m_current.
        m_ghost.hide();
        m_current = ZenPointedOnGrid(stage, event);
        if (live)
            validate2d(decor, stage, compute2d(decor, nullptr));
        else
            m_ghost.show(stage, decor, [=, this] { ghost2d(decor, stage); });
        if (exists)
            showSizes(decor);
        return 1;
    }
    case ZenButtonUp: {
        // The cursor is reset even if the release belongs to no drag of this role.
        stage->setCursor(nullptr);
        if (!isReshaping)
            return 0;
        const ZenWatch<ZenActor> exists(decor);
        m_ghost.hide();
        // Applies the point of the last drag, or of the press if there was no drag; the
        // coordinates of the release are not used.
        if (!live)
            validate2d(decor, stage, compute2d(decor, nullptr));
        if (exists)
            stop();
        return 1;
    }
    case ZenPointerMoved:
    case ZenEnterActor:
    case ZenLeaveActor: {
        const ZenPosition border = borderUnder(decor, point, stage);
        stage->setCursor(border == ZenNowhere ? nullptr : stage->director()->positionToCursor(border));
        return border != ZenNowhere;
    }
    case ZenFocusOut: // the release will not come
    case ZenUnmapped:
        if (m_reshaping.get() == decor)
            stop();
        return 0;
    default:
        return 0;
    }
}
