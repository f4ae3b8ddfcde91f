// The usual keys of a theater.

#include "display/key_codes.h"
#include "scene3d/painted.h"
#include "stage/cast_actions.h"

#include <zen/accelerator.h>
#include <zen/scene.h>
#include <zen/theater.h>
#include <zen/trackball_producer.h>
#include <zen/watch.h>

// Turns keyboard and mouse events into actions on a theater or on the scene where the event
// arrived. Camera moves and the double buffer switch touch only that scene, while selecting,
// editing and pasting work on the theater that its scenes share. Changes to several selected
// actors sit between beginDrawing() and flushDrawing(), so that they show in one redraw. The track
// ball differs from the rest: it follows a whole mouse gesture and borrows scene and theater for
// one event at a time. installAccelerators() binds the usual set.
void ZenZoomAccelerator::input3d(ZenTheater*, ZenScene* scene, const ZenEvent&)
{
    scene->currentCamera()->zoom(m_factor);
}

void ZenTranslateAccelerator::input3d(ZenTheater*, ZenScene* scene, const ZenEvent&)
{
    // The step divides, so a larger m_step gives a shorter move.
    const float way = 2 / m_step;
    ZenCamera& camera = *scene->currentCamera();
    // Left and top go in the negative direction, right and bottom in the positive one. With
    // another side, such as ZenFront, the camera stays where it is.
    if (m_side == ZenLeft || m_side == ZenRight)
        camera.translate(m_side == ZenLeft ? -way : way, 0, 0);
    else if (m_side == ZenTop || m_side == ZenBottom)
        camera.translate(0, m_side == ZenTop ? -way : way, 0);
}

void ZenIdentityAccelerator::input3d(ZenTheater*, ZenScene* scene, const ZenEvent&)
{
    scene->currentCamera()->defaultCamera();
}

void ZenFitTransformerAccelerator::input3d(ZenTheater*, ZenScene* scene, const ZenEvent&)
{
    scene->currentCamera()->viewAll(1);
}

void ZenDuplicateAccelerator::input3d(ZenTheater* theater, ZenScene*, const ZenEvent&)
{
    // The move has zero length, so each copy lies exactly on its original.
    ZenDuplicateSelection(theater, [](ZenActor* copy) { copy->translate(0, 0, 0, 1); });
}

void ZenSelectAccelerator::input3d(ZenTheater* theater, ZenScene* scene, const ZenEvent&)
{
    // Selecting depends on the scene of the event, since only actors shown there qualify.
    // Deselecting ignores the scene.
    if (m_select)
        ZenSelectThose(theater, [=](const ZenActor* actor) { return ZenIsShownIn(*scene, *actor); });
    else
        theater->deSelect();
}

void ZenDeleteAccelerator::input3d(ZenTheater* theater, ZenScene*, const ZenEvent&)
{
    ZenDeleteSelection(theater);
}

void ZenCutAccelerator::input3d(ZenTheater* theater, ZenScene*, const ZenEvent&)
{
    theater->cut();
}

void ZenCopyAccelerator::input3d(ZenTheater* theater, ZenScene*, const ZenEvent&)
{
    theater->copy();
}

void ZenPasteAccelerator::input3d(ZenTheater* theater, ZenScene*, const ZenEvent&)
{
    // The least corner of the actors' common box lands on the origin, and their arrangement is
    // kept: with that corner at (3, -2, 5), all move by (-3, 2, -5).
    theater->paste({0, 0, 0}, 0);
}

void ZenCountAccelerator::input3d(ZenTheater* theater, ZenScene*, const ZenEvent&)
{
    ZenReport(theater, "theater");
}

void ZenUseDoubleBufferingAccelerator::input3d(ZenTheater*, ZenScene* scene, const ZenEvent&)
{
    scene->useDoubleBuffer(!scene->doubleBuffer());
}

ZenLooakAtAccelerator::ZenLooakAtAccelerator(ZenEventType type, unsigned short code, unsigned short modifiers,
                                             ZenPosition side) :
    ZenAccelerator(type, code, modifiers),
    m_side(side)
{
}

void ZenLooakAtAccelerator::input3d(ZenTheater*, ZenScene* scene, const ZenEvent&)
{
    scene->currentCamera()->lookAt(m_side, 1);
}

void ZenTrackBallAccelerator::input3d(ZenTheater* theater, ZenScene*, const ZenEvent&)
{
    theater->beginDrawing();
    // Each actor is toggled by itself, so a mixed selection stays mixed, with the roles swapped.
    for (ZenActor* actor : theater->selectionList())
        actor->trackBallSelection(!actor->trackBallSelection());
    theater->flushDrawing(1);
}

void ZenSelectableAccelerator::input3d(ZenTheater* theater, ZenScene*, const ZenEvent&)
{
    // This is a copy because setSelected(0) below may change the theater's own list during the
    // loop.
    const std::list<ZenActor*> selected = theater->selectionList();
    theater->beginDrawing();
    for (ZenActor* actor : selected) {
        actor->setSelectable(0);
        actor->setSelected(0);
    }
    theater->flushDrawing(1);
}

ZenTrackBallProducerAccelerator::ZenTrackBallProducerAccelerator(ZenTrackBallProducer* producer,
                                                                 unsigned short button) :
    ZenAccelerator(ZenButtonDown, button, 0),
    m_producer(producer)
{
    producer->setScene(producer->scene()); // which no longer owns it
}

// Defined here, where the producer's header is included, so that its type is complete when
// m_producer is destroyed.
ZenTrackBallProducerAccelerator::~ZenTrackBallProducerAccelerator() = default;

// The base class gets only ZenButtonDown, but a drag needs press, moves and release to reach the
// same producer. Modifiers are not compared.
unsigned long ZenTrackBallProducerAccelerator::match(const ZenEvent& event) const
{
    const bool isPress = event.type == ZenButtonDown || event.type == ZenMultiClick;
    return event.code == code() && (isPress || event.type == ZenButtonDragged || event.type == ZenButtonUp);
}

void ZenTrackBallProducerAccelerator::input3d(ZenTheater* theater, ZenScene* scene, const ZenEvent& event)
{
    m_producer->setScene(scene);
    m_producer->setTheater(theater);
    const ZenWatch<ZenProducer> producer(m_producer.get()); // may be deleted together with this accelerator
    producer->input3d(event);
    // From here on only the local watch may be used, as this accelerator may be gone. A producer
    // without a scene has already been detached.
    if (!producer || !producer->scene())
        return;
    // Between events the producer keeps no pointers to a scene or theater that could be deleted
    // meanwhile.
    producer->setTheater(nullptr);
    producer->setScene(nullptr);
}

void ZenTheater::installAccelerators(unsigned long withoutDeletion)
{
    add(new ZenUseDoubleBufferingAccelerator(ZenKeyDown, ZenWithControl('L'), 0));
    add(new ZenZoomAccelerator(ZenKeyDown, ZenWithControl('Z'), 0, 0.9f));
    add(new ZenZoomAccelerator(ZenKeyDown, ZenWithControl('U'), 0, 1.1f));
    add(new ZenTranslateAccelerator(ZenKeyDown, ZenKeyLeftArrow, 0, ZenLeft, 8));
    add(new ZenTranslateAccelerator(ZenKeyDown, ZenKeyUpArrow, 0, ZenTop, 8));
    add(new ZenTranslateAccelerator(ZenKeyDown, ZenKeyRightArrow, 0, ZenRight, 8));
    add(new ZenTranslateAccelerator(ZenKeyDown, ZenKeyDownArrow, 0, ZenBottom, 8));
    add(new ZenIdentityAccelerator(ZenKeyDown, ZenWithControl('O'), 0));
    add(new ZenSelectAccelerator(ZenKeyDown, ZenWithControl('A'), 0, 1));
    add(new ZenSelectAccelerator(ZenKeyDown, ZenWithControl('B'), 0, 0));
    // Without deletion, both this key and the one for cutting are left out; pasting and
    // duplicating stay.
    if (!withoutDeletion)
        add(new ZenDeleteAccelerator(ZenKeyDown, ZenDeleteKey, 0));
    add(new ZenCountAccelerator(ZenKeyDown, ZenWithControl('N'), 0));
    add(new ZenFitTransformerAccelerator(ZenKeyDown, ZenWithControl('F'), 0));
    unsigned short digit = '1';
    // The order of this list decides the keys: '1' is front, '2' back, '3' top, '4' bottom, '5'
    // left and '6' right.
    for (const ZenPosition side : {ZenFront, ZenBack, ZenTop, ZenBottom, ZenLeft, ZenRight})
        add(new ZenLooakAtAccelerator(ZenKeyDown, digit++, 0, side));
    add(new ZenTrackBallAccelerator(ZenKeyDown, ZenWithControl('T'), 0));
    add(new ZenDuplicateAccelerator(ZenKeyDown, ZenWithControl('D'), 0));
    if (!withoutDeletion)
        add(new ZenCutAccelerator(ZenKeyDown, ZenWithControl('X'), 0));
    add(new ZenCopyAccelerator(ZenKeyDown, ZenWithControl('C'), 0));
    add(new ZenPasteAccelerator(ZenKeyDown, ZenWithControl('V'), 0));
    add(new ZenSelectableAccelerator(ZenKeyDown, ZenWithControl('P'), 0));
    // The producer starts with neither scene nor theater, since input3d() sets both at each event.
    add(new ZenTrackBallProducerAccelerator(new ZenTrackBallProducer(nullptr, nullptr), ZenButton3));
}
