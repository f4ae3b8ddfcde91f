/*
 * Chooses the part that handles a press: moving, reshaping, rotating, turning the view or
 * selecting by rectangle. producerInSpaceFor() decides by button, Shift and what lies under the
 * pointer, and expose3d() draws for the part in m_current alone. Theater and scene are passed on
 * to the parts, which this producer owns.
 */
#include "editing3d/gesture3d.h"

#include <zen/attach_producer.h>
#include <zen/polyline_producers.h>
#include <zen/trackball_producer.h>

ZenSelectProducer::ZenSelectProducer(ZenScene* scene, ZenProducer* previous, unsigned short buttons,
                                     unsigned short otherButtons) :
    ZenProducer(scene, previous),
    m_move(std::make_unique<ZenMoveProducer>(scene)), m_reshape(std::make_unique<ZenReshapeProducer>(scene)),
    m_selectRectangle(std::make_unique<ZenSelectRectangleProducer>(scene)),
    m_trackBall(std::make_unique<ZenTrackBallProducer>(scene, nullptr)),
    m_rotate(std::make_unique<ZenRotateProducer>(scene))
{
    share(buttons, otherButtons);
    m_trackBall->buttonMask = otherButtons;
    m_rotate->buttons = buttons;
}

void ZenSelectProducer::setTheater(ZenTheater* theater)
{
    ZenProducer::setTheater(theater);
    // Without a scene, or if the base class ends up with another theater, the parts keep the one
    // they have.
    if (this->theater() != theater || !scene())
        return;
    for (ZenProducer* part : parts())
        part->setTheater(theater);
}

void ZenSelectProducer::setScene(ZenScene* scene)
{
    ZenProducer::setScene(scene);
    for (ZenProducer* part : parts())
        part->setScene(scene);
}

ZenProducer* ZenSelectProducer::producerInSpaceFor(const ZenEvent& press) const
{
    const Zen2dPoint pointer(press.x, press.y);
    const bool isOther = press.code & m_otherButtons, isShifted = press.modifiers & ZenShiftModifier;
    const auto hasHandle = [&](ZenActor* actor) {
        return actor->dragger3d(pointer, &scene()->toScreen(actor), &scene()->fromScreen(actor)) != nullptr;
    };
    ZenActor* const actor = actorUnder(press, isOther ? "Zen3dPolyline" : nullptr);
    // These buttons either edit a selected polyline or turn the view. With Shift and nothing to
    // cut, the result is null, and no part takes the press.
    if (isOther) {
        const bool cuts = actor && actor->isSelected() && press.code & m_reshape->editPolyline()->cutButtons;
        if (cuts && (isShifted || !hasHandle(actor)))
            return m_reshape.get();
        return isShifted ? nullptr : m_trackBall.get(); // the other modes do not take these buttons
    }
    ZenActor* const grabbed = theater()->containsDragger(pointer, scene(), 0, nullptr);
    // Rotation is tested before resizing, so an actor in track ball mode turns even if it is
    // resizeable.
    if (grabbed && grabbed->trackBallSelection() && hasHandle(grabbed))
        return m_rotate.get();
    // A handle of an actor that can be neither turned nor resized falls through: the press moves
    // the actor under the pointer, or opens a rectangle if there is none.
    if (grabbed && grabbed->isResizeable() && hasHandle(grabbed))
        return m_reshape.get();
    return actor ? static_cast<ZenProducer*>(m_move.get()) : m_selectRectangle.get();
}

void ZenSelectProducer::expose3d(const Zen2dRegion* region)
{
    if (m_current)
        m_current->expose3d(region);
}
