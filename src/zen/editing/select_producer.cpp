/*
 * Combines several producers into the usual selection tool: each press is given to the part that
 * suits what lies under the pointer, and this part, m_current, gets the drags and the release.
 * m_pressed holds the button that began the gesture. The attachment producer sees events first
 * when it is on, and pointer moves and keys go to the reshape producer. Parts may run the
 * application's code, which can delete this producer, so after such calls members are used only if
 * the watch still holds.
 */
#include "editing/gesture.h"

#include <zen/attach_producer.h>
#include <zen/dragger.h>
#include <zen/polyline_producers.h>
#include <zen/trackball_producer.h>

#include <utility>

ZenSelectProducer::ZenSelectProducer(ZenStage* stage, ZenProducer* previous, unsigned short buttons,
                                     unsigned short otherButtons) :
    ZenProducer(stage, previous),
    m_move(std::make_unique<ZenMoveProducer>(stage)), m_reshape(std::make_unique<ZenReshapeProducer>(stage)),
    m_selectRectangle(std::make_unique<ZenSelectRectangleProducer>(stage)),
    m_attachment(std::make_unique<ZenAttachmentProducer>(stage))
{
    share(buttons, otherButtons);
    m_attachment->menuButtons = otherButtons;
}

void ZenSelectProducer::share(unsigned short buttons, unsigned short otherButtons)
{
    m_buttons = buttons;
    m_otherButtons = otherButtons;
    // The parts test the buttons themselves, so they need the same ones as this producer, or they
    // would refuse a press that was passed on to them.
    m_move->buttons = m_reshape->buttons = m_selectRectangle->buttons = buttons;
    m_reshape->editPolyline()->moveButtons = buttons;
    m_reshape->editPolyline()->cutButtons = otherButtons;
    m_reshape->editPolyline()->live = 1;
}

ZenSelectProducer::~ZenSelectProducer() = default;

unsigned long ZenSelectProducer::input(const ZenEvent& event)
{
    const ZenWatch<ZenProducer> exists(this);
    if (m_attachment && m_attachment->isOn() && m_attachment->input2d(event)) {
        // std::exchange() clears m_current before abort() runs, so nothing has to be written here
        // afterwards, when this object may be gone.
        if (exists && m_current)
            std::exchange(m_current, nullptr)->abort();
        return 1;
    }
    switch (event.type) {
    case ZenButtonDown: {
        // If m_pressed is still among the held buttons, the gesture is alive and the new press is
        // ignored. If it is not, its release never arrived and the old gesture is aborted below.
        if (!(event.code & (m_buttons | m_otherButtons)) ||
            (m_current && event.modifiers & m_pressed)) // other buttons do not end a gesture
            return 0;
        if (m_current) // the last release was lost
            std::exchange(m_current, nullptr)->abort();
        if (!exists || !cast()) // abort() may have run the application's code
            return 1;
        m_current = producerFor(event);
        m_pressed = event.code;
        const unsigned long isUsed = m_current ? ZenPass(m_current, event) : 0;
        if (!isUsed && exists) // without a gesture, other buttons are free to begin one
            m_current = nullptr;
        return isUsed;
    }
    case ZenButtonUp:
        // The release of another button leaves the gesture running. m_current is cleared before
        // the part gets the event, since the part may delete this producer.
        return m_current && event.code == m_pressed ? ZenPass(std::exchange(m_current, nullptr), event) : 0;
    case ZenPointerMoved:
    case ZenKeyDown:
        return ZenPass(m_reshape.get(), event);
    case ZenButtonDragged: {
        ZenEvent drag = event;
        drag.code = m_pressed; // the event may name a button that was pressed later
        return m_current ? ZenPass(m_current, drag) : 0;
    }
    default:
        return 0;
    }
}

ZenProducer* ZenSelectProducer::producerFor(const ZenEvent& press) const
{
    if (scene())
        return producerInSpaceFor(press);
    const ZenActor* const actor = actorUnder(press);
    if (!actor)
        return m_selectRectangle.get();
    // The cut button reaches a polyline anywhere on it, while other reshaping needs a handle under
    // the pointer. An actor that is not resizeable goes to the move producer in both cases.
    const bool cuts = press.code & m_reshape->editPolyline()->cutButtons && actor->isSubtypeOf("Zen2dPolyline");
    if (actor->isResizeable() && (cuts || actor->dragger2d({press.x, press.y}, toStage())))
        return m_reshape.get();
    return m_move.get();
}

void ZenSelectProducer::expose2d(const Zen2dRegion* region)
{
    if (m_current)
        m_current->expose2d(region);
}

void ZenSelectProducer::abort()
{
    const ZenWatch<ZenProducer> exists(this);
    // Cleared before the first part runs, as this object may not survive the loop. parts() returns
    // a separate list, so the loop itself does not depend on the object.
    m_current = nullptr;
    for (ZenProducer* part : parts())
        if (exists) // abort() may run the application's code
            part->abort();
}

void ZenSelectProducer::init()
{
    for (ZenProducer* part : parts())
        part->init();
    m_current = nullptr;
}

const char* ZenSelectProducer::className() const
{
    return "Select";
}

void ZenSelectProducer::setStage(ZenStage* stage)
{
    ZenProducer::setStage(stage);
    // The parts keep their own stage pointers and would go on working in the old stage without
    // this.
    for (ZenProducer* part : parts())
        part->setStage(stage);
}

std::vector<ZenProducer*> ZenSelectProducer::parts() const
{
    std::vector<ZenProducer*> parts = {m_move.get(),       m_reshape.get(),   m_selectRectangle.get(),
                                       m_attachment.get(), m_trackBall.get(), m_rotate.get()};
    std::erase(parts, nullptr); // some parts exist for stages only, others for scenes only
    return parts;
}
