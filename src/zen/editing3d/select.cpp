/*
 * Gives each gesture to one of five parts: moving, reshaping, rotating, turning the view or
 * selecting by rectangle. A press makes producerIn3dFor() choose the part, which m_current holds
 * until the button in m_pressed is released. Between gestures, pointer moves and keys go to the
 * reshaping part. The parts follow this producer's theater and scene.
 */
#include "editing3d/gesture3d.h"

#include <zen/attach_producer.h>
#include <zen/polyline_producers.h>
#include <zen/trackball_producer.h>

#include <utility>

ZenSelectProducer::ZenSelectProducer(ZenScene* scene, ZenProducer* previous, unsigned short buttons,
                                     unsigned short otherButtons) :
    ZenProducer(scene, previous),
    m_move(std::make_unique<ZenMoveProducer>(scene)), m_reshape(std::make_unique<ZenReshapeProducer>(scene)),
    m_selectRectangle(std::make_unique<ZenSelectRectangleProducer>(scene)),
    m_trackBall(std::make_unique<ZenTrackBallProducer>(scene, nullptr)),
    m_rotate(std::make_unique<ZenRotateProducer>(scene))
{
    share(buttons, otherButtons);
    // The view turns with the other buttons, while rotating an actor takes the main ones.
    m_trackBall->buttonMask = otherButtons;
    m_rotate->buttons = buttons;
}

void ZenSelectProducer::setTheater(ZenTheater* theater)
{
    ZenProducer::setTheater(theater);
    // The parts follow only if the base class has really taken the theater and there is a scene.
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

unsigned long ZenSelectProducer::input3d(const ZenEvent& event)
{
    if (!theater())
        return 0;
    const bool isOurs = event.code & (m_buttons | m_otherButtons);
    switch (event.type) {
    case ZenButtonDown:
    case ZenMultiClick:
        // The modifiers also tell which buttons are held. If the gesture's button is still among
        // them, the new press is refused; if not, the gesture is over and a new one may start.
        if (!isOurs || (m_current && event.modifiers & m_pressed)) // a gesture goes on whatever else is pressed
            return 0;
        if (m_trackBall)
            m_trackBall->pauseSpinning(); // which abort() undoes: the view goes on turning
        abort();                          // in case the last release was lost
        m_current = producerIn3dFor(event);
        m_pressed = event.code;
        return m_current ? m_current->input3d(event) : 0;
    case ZenButtonUp: {
        // Releasing a button that did not start the gesture does not end it.
        if (!m_current || event.code != m_pressed)
            return 0;
        if (m_trackBall)
            m_trackBall->pauseSpinning();
        const ZenWatch<ZenProducer> exists(this);
        // m_current is cleared before the part runs, so a nested call finds no gesture. The part
        // may also destroy this producer, hence the watch before abort().
        const unsigned long isUsed = std::exchange(m_current, nullptr)->input3d(event);
        if (exists)
            abort();
        return isUsed;
    }
    case ZenPointerMoved:
    case ZenKeyDown:
        return m_current ? 0 : m_reshape->input3d(event);
    default:
        return m_current ? m_current->input3d(event) : 0;
    }
}

ZenProducer* ZenSelectProducer::producerIn3dFor(const ZenEvent& press) const
{
    const Zen2dPoint pointer(press.x, press.y);
    const bool isOther = press.code & m_otherButtons, isShifted = press.modifiers & ZenShiftModifier;
    // containsDragger() names an actor; this asks whether one of its handles lies under the
    // pointer.
    const auto hasHandle = [&](ZenActor* actor) {
        return actor->dragger3d(pointer, &scene()->toScreen(actor), &scene()->fromScreen(actor)) != nullptr;
    };
    // With the other buttons, the search is limited to polylines, the only actors they can edit
    // here.
    ZenActor* const actor = theater()->contains(pointer, scene(), 0, isOther ? "Zen3dPolyline" : nullptr, 0);
    if (isOther) {
        const bool cuts = actor && actor->isSelected() && press.code & m_reshape->editPolyline()->cutButtons;
        // On a handle of a selected polyline, Shift decides between cutting and turning the view.
        if (cuts && (isShifted || !hasHandle(actor)))
            return m_reshape.get();
        return isShifted ? nullptr : m_trackBall.get(); // the other modes do not take these buttons
    }
    ZenActor* const grabbed = theater()->containsDragger(pointer, scene(), 0, nullptr);
    // Handles go before bodies: a press on a handle does not move the actor, even if the actor
    // lies under the pointer as well.
    if (grabbed && hasHandle(grabbed))
        return grabbed->trackBallSelection() ? static_cast<ZenProducer*>(m_rotate.get()) : m_reshape.get();
    return actor ? static_cast<ZenProducer*>(m_move.get()) : m_selectRectangle.get();
}

void ZenSelectProducer::expose3d(const Zen2dRegion* region)
{
    if (m_current)
        m_current->expose3d(region);
}
