/*
 * Binds keys to actions on a stage: an accelerator pairs an event with an input2d() that works on
 * the view, the selection or the contents. installAccelerators() makes a standard set and hands it
 * to the stage. Resetting and turning the view go through changeTransformer(), which redraws
 * everything afterwards; the other actions call the stage or a helper directly. Only pasting looks
 * at the event itself.
 */
#include "display/key_codes.h"
#include "foundation/place.h"
#include "stage/cast_actions.h"

#include <zen/accelerator.h>
#include <zen/stage.h>
#include <zen/watch.h>

#include <algorithm>

namespace {

// Hooks that are told of the new transformer may close the stage.
template<class Change>
void changeTransformer(ZenStage* stage, Change change)
{
    // While a bracket is open, drawAll() only marks the window as damaged, and the redraw comes
    // when the bracket ends.
    const ZenWatch<ZenView> exists(stage);
    change();
    if (exists)
        stage->drawAll(nullptr, 1);
}

} // namespace

ZenZoomAccelerator::ZenZoomAccelerator(ZenEventType type, unsigned short code, unsigned short modifiers, float factor) :
    ZenAccelerator(type, code, modifiers), m_factor(factor)
{
}

void ZenZoomAccelerator::input2d(ZenStage* stage, const ZenEvent&)
{
    stage->zoom(ZenCentreOf(stage->bboxVisible()), m_factor, m_factor);
}

// The step is a divisor, not a distance: 8 moves by an eighth of the visible part, and 0 is
// replaced by 8.
ZenTranslateAccelerator::ZenTranslateAccelerator(ZenEventType type, unsigned short code, unsigned short modifiers,
                                                 ZenPosition side, float step) :
    ZenAccelerator(type, code, modifiers),
    m_side(side), m_step(step == 0 ? 8 : step)
{
}

void ZenTranslateAccelerator::input2d(ZenStage* stage, const ZenEvent&)
{
    // At least 1, so that nothing below is divided by zero. Fractions are cut off: 2.9 counts as
    // 2.
    const auto parts = static_cast<unsigned int>(std::max(m_step, 1.f));
    const Zen2dRect visible = stage->bboxVisible();
    // A visible part of 800 by 600 in 8 parts gives steps of 100 and 75. A side shorter than the
    // number of parts gives 0, and no move. The unsigned quotients become long, so that they can
    // be negated below.
    const long dx = visible.w / parts, dy = visible.h / parts;
    switch (m_side) {
    case ZenLeft:
        return stage->translate(-dx, 0);
    case ZenRight:
        return stage->translate(dx, 0);
    case ZenTop:
        return stage->translate(0, -dy);
    case ZenBottom:
        return stage->translate(0, dy);
    default:
        return;
    }
}

void ZenIdentityAccelerator::input2d(ZenStage* stage, const ZenEvent&)
{
    changeTransformer(stage, [&] { stage->toStage(nullptr); });
}

void ZenFitTransformerAccelerator::input2d(ZenStage* stage, const ZenEvent&)
{
    stage->fitTransformerToContents();
}

void ZenRotateAccelerator::input2d(ZenStage* stage, const ZenEvent&)
{
    const Zen2dPoint c = ZenCentreOf(stage->bboxVisible());
    // A quarter turn, x' = y + c.x - c.y and y' = c.x + c.y - x, which leaves c where it is: c =
    // (100, 60) gives the shifts 40 and 160, hence 60 + 40 = 100 and 160 - 100 = 60.
    const Zen2dMatrix turn(0, 1, -1, 0, static_cast<float>(c.x - c.y), static_cast<float>(c.x + c.y));
    changeTransformer(stage, [&] { stage->addTransformer(turn); });
}

ZenSelectAccelerator::ZenSelectAccelerator(ZenEventType type, unsigned short code, unsigned short modifiers,
                                           unsigned long select) :
    ZenAccelerator(type, code, modifiers),
    m_select(select)
{
}

void ZenSelectAccelerator::input2d(ZenStage* stage, const ZenEvent&)
{
    if (m_select)
        ZenSelectThose(stage, [=](ZenActor* actor) { return stage->isVisible(actor) != 0; });
    else
        stage->deSelect();
}

void ZenDuplicateAccelerator::input2d(ZenStage* stage, const ZenEvent&)
{
    // The shift by 10 each way keeps a copy from covering its original exactly.
    ZenDuplicateSelection(stage, [](ZenActor* copy) { copy->apply2d(Zen2dMatrix(Zen2dPoint(10, 10))); });
}

void ZenDeleteAccelerator::input2d(ZenStage* stage, const ZenEvent&)
{
    ZenDeleteSelection(stage);
}

void ZenCutAccelerator::input2d(ZenStage* stage, const ZenEvent&)
{
    stage->cut();
}

void ZenCopyAccelerator::input2d(ZenStage* stage, const ZenEvent&)
{
    stage->copy();
}

void ZenPasteAccelerator::input2d(ZenStage* stage, const ZenEvent& event)
{
    stage->paste({event.x, event.y}, 0);
}

void ZenCountAccelerator::input2d(ZenStage* stage, const ZenEvent&)
{
    ZenReport(stage, "stage");
}

// The accelerators are made with new and handed to add(); nothing here keeps or deletes them.
// ZenWithControl() puts the control key into the code, so the modifiers stay 0.
void ZenStage::installAccelerators(unsigned long withoutDeletion)
{
    add(new ZenZoomAccelerator(ZenKeyDown, ZenWithControl('Z'), 0, 2));
    add(new ZenZoomAccelerator(ZenKeyDown, ZenWithControl('U'), 0, 0.5f));
    add(new ZenTranslateAccelerator(ZenKeyDown, ZenKeyLeftArrow, 0, ZenLeft, 8));
    add(new ZenTranslateAccelerator(ZenKeyDown, ZenKeyUpArrow, 0, ZenTop, 8));
    add(new ZenTranslateAccelerator(ZenKeyDown, ZenKeyRightArrow, 0, ZenRight, 8));
    add(new ZenTranslateAccelerator(ZenKeyDown, ZenKeyDownArrow, 0, ZenBottom, 8));
    add(new ZenIdentityAccelerator(ZenKeyDown, ZenWithControl('O'), 0));
    add(new ZenDuplicateAccelerator(ZenKeyDown, ZenWithControl('D'), 0));
    add(new ZenFitTransformerAccelerator(ZenKeyDown, ZenWithControl('F'), 0));
    add(new ZenRotateAccelerator(ZenKeyDown, ZenWithControl('R'), 0));
    add(new ZenSelectAccelerator(ZenKeyDown, ZenWithControl('A'), 0, 1));
    add(new ZenSelectAccelerator(ZenKeyDown, ZenWithControl('B'), 0, 0));
    // The two keys that remove actors are left out together; copying and pasting stay.
    if (!withoutDeletion) {
        add(new ZenDeleteAccelerator(ZenKeyDown, ZenDeleteKey, 0));
        add(new ZenCutAccelerator(ZenKeyDown, ZenWithControl('X'), 0));
    }
    add(new ZenCopyAccelerator(ZenKeyDown, ZenWithControl('C'), 0));
    add(new ZenPasteAccelerator(ZenKeyDown, ZenWithControl('V'), 0));
    add(new ZenCountAccelerator(ZenKeyDown, ZenWithControl('N'), 0));
}
