// How actors are drawn in a scene: directly, or as pictures, which are display lists of OpenGL.

#include "display/state.h"
#include "gl/own_calls.h"
#include "gl/scene_gl.h"
#include "gl/short_forms.h"

#include <zen/actor3d.h>
#include <zen/makeup.h>
#include <zen/report.h>
#include <zen/scene.h>
#include <zen/theater.h>
#include <zen/theater_layer.h>

#include <optional>
#include <utility>

#include <GL/gl.h>

namespace {

// The number of matrices that every OpenGL can stack besides that of the camera and one for textures. Only one more
// projection can be stacked: an invariant actor inside another one uses the projection that is already set.
constexpr int kMostMatrices = 30;
int matrices = 0, invariants = 0;

void multiply(const Zen3dMatrix& matrix)
{
    float columns[16];
    matrix.transpose(columns);
    glMultMatrixf(columns);
}

bool pushMatrices(bool invariant)
{
    if (matrices == kMostMatrices) {
        ZenError("## ModelView stack : internal error (stack overflow).");
        return false;
    }
    ++matrices;
    glPushMatrix();
    if (!invariant)
        return true;
    glLoadIdentity();
    if (invariants++ > 0)
        return true;
    glMatrixMode(GL_PROJECTION);
    glPushMatrix();
    ZenLoadMatrix(GL_PROJECTION, ZenScene::_invariantProjection);
    glMatrixMode(GL_MODELVIEW);
    return true;
}

void popMatrices(bool invariant)
{
    if (invariant && --invariants == 0) {
        glMatrixMode(GL_PROJECTION);
        glPopMatrix();
    }
    glMatrixMode(GL_MODELVIEW); // an application may have set another mode
    glPopMatrix();
    --matrices;
}

template<class T>
class Changed { // changes a variable until the end of the scope
public:
    Changed(T& variable, T value) : m_variable(variable), m_before(std::exchange(variable, value)) {}
    ~Changed() { m_variable = m_before; }
    Changed(const Changed&) = delete;
    Changed& operator=(const Changed&) = delete;

private:
    T& m_variable;
    const T m_before;
};

// Calls draw(), and undoes what it changes in OpenGL.
template<class Draw>
void drawAndRestore(ZenSceneGl& gl, Draw draw)
{
    const ZenKeptGl kept(gl);
    gl.pen.setLit(gl.pen.lighting); // an application that calls OpenGL relies on this
    draw();
}

// Draws the lines around a selected actor, in the colours of the scene and without light. The handles are only
// collected, and drawn over all actors at the end.
void drawSelection(const ZenScene* scene, const ZenActor* actor)
{
    if (!actor->isSelected())
        return;
    const ZenKeptGl kept(scene->gl()); // an application may have its own draggerDraw3d()
    const bool blends = scene->transparencyType() != ZenTransparencyOff;
    if (blends)
        glDisable(GL_BLEND);
    {
        const Changed<bool> unlit(scene->gl().pen.lighting, false);
        const Changed<bool> collects(scene->gl().collectsHandles, !scene->gl().records);
        actor->draggerDraw3d(scene);
    }
    if (blends)
        glEnable(GL_BLEND);
}

} // namespace

void ZenSceneGl::drawHandles()
{
    if (handles.isEmpty())
        return;
    const Changed<bool> unlit(pen.lighting, false);
    pen.undress();
    const bool tests = scene->hasDepthTest() != 0;
    if (tests)
        glDisable(GL_DEPTH_TEST);
    handles.draw();
    if (tests)
        glEnable(GL_DEPTH_TEST);
}

ZenActorDrawing::ZenActorDrawing(const ZenScene* scene, const ZenActor* actor, bool hides) :
    m_gl(scene->gl()), m_hiding(m_gl.hiding), m_lighting(m_gl.pen.lighting), m_texturing(m_gl.pen.texturing)
{
    const Zen3dMatrix* const toWorld = actor->to3dWorld();
    m_invariant = actor->isInvariant();
    m_fits = pushMatrices(m_invariant);
    if (!m_fits)
        return;
    if (toWorld)
        multiply(*toWorld);

    m_gl.hiding.on = hides && !m_gl.records && m_hiding.on;
    if (m_gl.hiding.on) {
        m_toScreen = m_invariant         ? scene->invariantToScreen()
                     : m_hiding.toScreen ? *m_hiding.toScreen
                                         : scene->worldToScreen();
        if (toWorld)
            m_toScreen = m_toScreen * *toWorld;
        m_gl.hiding.toScreen = &m_toScreen;
    }
    m_gl.pen.lighting = m_lighting && actor->isLightOn();
    m_gl.pen.texturing = scene->isTextureAllowed() && actor->isTextureOn();
    m_throughDepth = scene->hasDepthTest() && !actor->hasZBuffer();
    if (m_throughDepth)
        glDisable(GL_DEPTH_TEST);
}

ZenActorDrawing::~ZenActorDrawing()
{
    if (!m_fits)
        return;
    popMatrices(m_invariant);
    if (m_throughDepth)
        glEnable(GL_DEPTH_TEST);
    m_gl.pen.lighting = m_lighting;
    m_gl.pen.texturing = m_texturing;
    m_gl.hiding = m_hiding;
}

void ZenMakeUp::render(const ZenScene* scene, unsigned long unlit) const
{
    scene->gl().pen.wear(this, unlit != 0);
}

void ZenActor::render3d(const ZenScene* scene)
{
    if (!scene->gl().renders) {
        ZenError("Zen3dActor::render3d : Bad current context.\n");
        return;
    }
    if (scene->isOffScreenRenderer() || isHighlighted() || isImmediate() || ZenForceImmediateMode() ||
        scene->interactiveMode() & ZenDrawWireFrame || scene->gl().pen.shadow)
        drawImmediate(scene);
    else
        drawStructure(scene);
}

void ZenActor::drawImmediate(const ZenScene* scene)
{
    const ZenActorDrawing drawing(scene, this, true);
    if (!drawing || drawInteractive(scene))
        return;
    drawAndRestore(scene->gl(), [&] {
        drawSelection(scene, this);
        draw3d(scene);
    });
}

void ZenActor::drawStructure(const ZenScene* scene)
{
    drawImmediate(scene);
}

unsigned long ZenActor::drawInteractive(const ZenScene* scene)
{
    const unsigned int mode = scene->interactiveMode();
    if (scene->gl().records) // a picture is still used when this mode has ended
        return 0;
    if (mode & (ZenDrawDepth | ZenDrawNormally) || !(mode & (isInvariant() ? ZenDrawInvariantBoxes : ZenDrawBoxes)))
        return 0;
    scene->box(scene->makeUp(), bbox3d(0));
    return 1;
}

// An actor has one picture for each combination of light and textures. A picture has all faces, since it is drawn from
// any side.
void Zen3dActor::drawStructure(const ZenScene* scene)
{
    ZenSceneGl& gl = scene->gl();
    const ZenActorDrawing drawing(scene, this, false);
    if (!drawing || drawInteractive(scene))
        return;
    unsigned int& picture = m_pictures[(gl.pen.lighting ? 1 : 0) + (gl.pen.texturing ? 2 : 0)];
    const bool isNew = !picture && (picture = glGenLists(1));
    if (isNew) {
        director()->createTextureDisplayLists(scene); // no list can be made while another one is recorded
        gl.pen.undress();
        const Changed<bool> recording(gl.records, true);
        const unsigned long forced = ZenForceImmediateMode();
        ZenForceImmediateMode(1); // the actors that this one consists of go into the same picture
        glNewList(picture, GL_COMPILE);
        draw3d(scene);
        gl.pen.undress();
        glEndList();
        ZenForceImmediateMode(forced);
    }
    drawSelection(scene, this);
    if (!picture)
        return;
    gl.pen.undress();
    // The first drawing in a scene with such settings shows whether others need the state restored.
    if (!m_changesGl && (isNew || gl.settings & ~m_examined)) {
        m_examined |= gl.settings;
        m_changesGl = ZenDrawChangesGl(gl, picture);
        return;
    }
    std::optional<ZenKeptGl> kept;
    if (m_changesGl) // only the few actors that need it take the time
        kept.emplace(gl);
    glCallList(picture);
}

void Zen3dActor::dropPictures()
{
    m_changesGl = false;
    m_examined = 0;
    ZenDirector* const director = this->director(); // null when the director, and all pictures with it, went first
    for (unsigned int& picture : m_pictures)
        if (const unsigned int list = std::exchange(picture, 0u); list && director)
            director->state().gl.deleteLists(list, 1);
}

void ZenScene::shadow(const ZenMakeUp* makeUp, const ZenActor* actor, const Zen3dPlane& plane,
                      const Zen3dVector& light) const
{
    const auto [a, b, c] = plane.normal;
    const auto [x, y, z] = light;
    const float d = plane.d, along = a * x + b * y + c * z;
    Zen3dMatrix flat(along - x * a, -x * b, -x * c, -x * d, //
                     -y * a, along - y * b, -y * c, -y * d, //
                     -z * a, -z * b, along - z * c, -z * d, //
                     0, 0, 0, along);
    if (along < 0) // light from the other side gives the same shadow, but a negative w would be clipped
        for (auto& row : flat.m)
            for (float& value : row)
                value = -value;

    const bool invariant = actor->isInvariant();
    if (!pushMatrices(invariant))
        return;
    multiply(actor->to3dWorld() ? flat * *actor->to3dWorld() : flat);
    {
        const Changed<const ZenMakeUp*> shadow(m_gl->pen.shadow, makeUp);
        const Changed<ZenSceneGl::Hiding> all(m_gl->hiding, {false}); // a shadow has other visible faces than its actor
        drawAndRestore(*m_gl, [&] { actor->draw3d(this); });
    }
    popMatrices(invariant);
}

void ZenTheater::drawFocus(ZenScene* scene)
{
    ZenActor* const focus = getFocus();
    const ZenTheaterLayer* const layer = focus && focus->isVisible() ? getLayer(focus) : nullptr;
    if (!layer || !layer->isVisible(scene) || getProducer(scene) || !scene->gl().renders)
        return;
    const bool invariant = focus->isInvariant();
    if (invariant && !pushMatrices(invariant))
        return;
    const Changed<bool> unlit(scene->gl().pen.lighting, false);
    drawAndRestore(scene->gl(), [&] { focus->drawFocus3d(scene, scene->focusMakeUp()); });
    if (invariant)
        popMatrices(invariant);
}
