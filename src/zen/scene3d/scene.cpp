// How scenes are made and deleted, their windows and their cameras.

#include "gl/scene_gl.h"

#include <zen/director.h>
#include <zen/makeup.h>
#include <zen/producer.h>
#include <zen/scene.h>
#include <zen/stage.h>
#include <zen/theater.h>
#include <zen/watch.h>

#include <algorithm>
#include <cstring>
#include <utility>

// Builds a scene with its makeups and one default camera, gives it a view when it is made, and
// takes it apart again. Changes to the current camera lead to cameraHasChanged(), which computes
// the matrix to the screen, tells the theater and decides whether to redraw. Cameras are known by
// their place in m_cameras. A removed one can leave an empty place, but m_currentCamera must
// always name a filled one.
static const zeninitZenScene registration("ZenScene", "ZenFrame");

ZenScene::ZenScene(ZenDirector* director, const Zen2dRect& rect, unsigned long interiorShown, ZenMakeUp* makeUp) :
    ZenActorClass(director, rect, interiorShown, makeUp)
{
    init();
    addDefaultCamera();
}

void ZenScene::init()
{
    m_gl = std::make_unique<ZenSceneGl>(this);
    // Calls the version of the base class, so that no rendering is ended for a scene that is only
    // being set up.
    ZenFrame::useDoubleBuffer(1);
    ZenDirector* const director = this->director();
    if (director->redrawsWhole())
        m_redrawThreshold = 0;
    ZenMakeUp* const white = director->makeUpForeground(makeUp(), director->color("white", 0));
    m_focus = director->makeUpLineStyle(white, director->lineStyle("dot"));
    highlightMakeUp(director->makeUpLineStyle(director->makeUpBackground(white, director->color("lightgrey", 0)),
                                              director->lineStyle("dot")));
}

ZenScene::~ZenScene()
{
    m_dying = 1;
    if (ZenDirector* const director = this->director()) // null when the director was deleted first
        director->suspendBalloonTimer();
    deleteProducers();
    disconnect();
    ZenProducer::forget(this);
    leaveContainer();
}

void ZenScene::disconnect()
{
    endRendering();
    if (m_theater)
        m_theater->disconnect(this);
}

// The window.

void ZenScene::make(ZenStage* stage, const Zen2dMatrix*)
{
    // A scene that already has its view keeps it, so a repeated call changes nothing.
    if (interior())
        return;
    Zen2dRect inside, horizontalBar, verticalBar, border, full, title;
    itemsSize(inside, horizontalBar, verticalBar, border, full, title);
    auto* const view = new ZenView(stage, inside, Zen3dView, isInteriorVisible());
    setInterior(view);
    view->setBackground(makeUp()->background());
    porthole(inside);
    if (!isInteriorVisible() || !isVisible() || isIconified())
        view->hide();
    if (m_theater)
        m_theater->follow(this);
}

// Handles, and the boxes that replace actors during a fast interaction, are drawn with the makeup of the scene.
void ZenScene::notifyOnMakeUpChanged()
{
    m_hasNewLook = true;
}

void ZenScene::flushDrawing(unsigned long links)
{
    // The base class may cause the scene to be deleted. The watch is tested first, so that
    // m_hasNewLook is not read from a deleted object. The flag is cleared before redrawing, and
    // several changes of makeup lead to one redraw.
    const ZenWatch<ZenActor> exists(this);
    ZenFrame::flushDrawing(links);
    if (exists && std::exchange(m_hasNewLook, false))
        redraw();
}

void ZenScene::setDefaultAttachments(long distance)
{
    for (const ZenPosition side : {ZenLeft, ZenRight, ZenTop, ZenBottom})
        setAttachment(side, ZenFixed, static_cast<unsigned long>(distance));
    for (const ZenPosition size : {ZenVertical, ZenHorizontal})
        setAttachment(size, ZenElastic, 0);
}

void ZenScene::useDoubleBuffer(unsigned long on)
{
    if (on == doubleBuffer())
        return;
    // Rendering has to end while the old buffer mode still holds.
    endRendering();
    ZenFrame::useDoubleBuffer(on);
}

void ZenScene::onQuit(void (*)(ZenView*, void*), void*) {}

// Cameras.

void ZenScene::addDefaultCamera()
{
    // Needs an empty m_cameras: only then does add() use place 0, which becomes the current one.
    add(ZenCamera());
    m_currentCamera = 0;
}

// Stores a copy in the first empty place, so other cameras keep their numbers. With places {A,
// empty, C} the result is 1, with {A, B} it is 2.
unsigned int ZenScene::add(const ZenCamera& camera)
{
    auto own = std::make_unique<ZenCamera>(camera);
    own->setOwner(this);
    auto place = std::find(m_cameras.begin(), m_cameras.end(), nullptr);
    if (place == m_cameras.end())
        place = m_cameras.emplace(place);
    *place = std::move(own);
    return static_cast<unsigned int>(place - m_cameras.begin());
}

// Falls back to the current camera for an unknown number or an empty place, so a result does not
// prove that the number is in use.
ZenCamera* ZenScene::getCamera(unsigned int number) const
{
    ZenCamera* const camera = number < m_cameras.size() ? m_cameras[number].get() : nullptr;
    return camera ? camera : currentCamera();
}

void ZenScene::useCamera(unsigned int number)
{
    if (number >= m_cameras.size() || !m_cameras[number] || number == m_currentCamera)
        return;
    m_currentCamera = number;
    cameraHasChanged(true, true);
}

void ZenScene::removeCamera(unsigned int number)
{
    if (number >= m_cameras.size() || !m_cameras[number])
        return;
    // The place is emptied, not erased, since erasing would shift the numbers of later cameras.
    if (number != m_currentCamera)
        return m_cameras[number].reset();
    const auto isOther = [&](const std::unique_ptr<ZenCamera>& camera) {
        return camera && camera != m_cameras[number];
    };
    const auto next = std::find_if(m_cameras.begin(), m_cameras.end(), isOther);
    // The last camera is replaced by a default one, so that a current camera remains.
    if (next == m_cameras.end())
        return removeAllCameras();
    const std::unique_ptr<ZenCamera> removed = std::move(m_cameras[number]); // kept until another camera is in use
    useCamera(static_cast<unsigned int>(next - m_cameras.begin()));
}

void ZenScene::removeAllCameras()
{
    m_cameras.clear();
    addDefaultCamera();
    cameraHasChanged(true, true);
}

// Hooks that link views set cameras at each redraw. Those that stay as they were cause no further one.
void ZenScene::cameraHasChanged(bool orientation, bool mapping)
{
    const Zen3dMatrix before = m_worldToScreen;
    computeWorldScene();
    // Compares bits: 0 and -0 count as different, which at worst costs one more redraw.
    const bool isSame = std::memcmp(before.m, m_worldToScreen.m, sizeof before.m) == 0;
    const ZenWatch<ZenActor> exists(this);
    if (m_theater && orientation)
        m_theater->orientationChanged(this);
    // Tested again because the first call to the theater may have deleted the scene or changed
    // m_theater.
    if (exists && m_theater && mapping)
        m_theater->mappingChanged(this);
    if (exists && !(isSame && m_theater && m_theater->mustWait(this)))
        redraw();
}

void ZenScene::updateSceneOrientation(const ZenCamera* camera)
{
    // Changes to other cameras need no work now, as useCamera() computes the matrix when it
    // switches.
    if (camera == currentCamera())
        cameraHasChanged(true, false);
}

void ZenScene::updateSceneMapping(const ZenCamera* camera)
{
    if (camera == currentCamera())
        cameraHasChanged(false, true);
}

void ZenScene::updateSceneRatio(const ZenCamera* camera)
{
    updateSceneMapping(camera);
}

unsigned long ZenScene::cameraContents(Zen3dVolume& contents) const
{
    if (!m_theater)
        return 0;
    contents = m_theater->contentsBBox(0);
    return 1;
}

unsigned long ZenScene::beginCameraChange()
{
    // With 0, nothing was begun here. The caller must then not call endCameraChange(), which would
    // flush a drawing that someone else began.
    if (m_theaterDrawing || !m_theater)
        return 0;
    beginDrawingTheater();
    return 1;
}

void ZenScene::endCameraChange()
{
    if (m_theaterDrawing) // 0 when the scene has left its theater meanwhile
        flushDrawingTheater(m_theater, 1);
}

void ZenScene::focusMakeUp(ZenMakeUp* makeUp)
{
    m_focus = makeUp;
    redraw();
}

void ZenScene::highlightMakeUp(ZenMakeUp* makeUp)
{
    m_highlight = makeUp;
    ZenDirector* const director = this->director();
    // Swaps the two colours: white on light grey, as set by init(), becomes light grey on white.
    // The makeup must not be null, since its colours are read here.
    m_inverseHighlight =
        director->makeUpBackground(director->makeUpForeground(makeUp, makeUp->background()), makeUp->foreground());
    redraw();
}
