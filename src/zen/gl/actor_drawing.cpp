// How actors are drawn in a scene: at once, or as pictures that OpenGL keeps.

#include "display/state.h"
#include "gl/scene_gl.h"

#include <zen/actor3d.h>
#include <zen/makeup.h>
#include <zen/report.h>
#include <zen/scene.h>
#include <zen/theater.h>

#include <utility>

#include <GL/gl.h>

namespace {

constexpr int kMostMatrices = 31; // that every OpenGL can keep, beside the camera's

int matrices = 0;

void multiply(const Zen3dMatrix& matrix)
{
    float columns[16];
    matrix.transpose(columns);
    glMultMatrixf(columns);
}

void pushInvariantProjection()
{
    float columns[16];
    ZenScene::_invariantProjection.transpose(columns);
    glMatrixMode(GL_PROJECTION);
    glPushMatrix();
    glLoadMatrixf(columns);
    glMatrixMode(GL_MODELVIEW);
}

void popProjection()
{
    glMatrixMode(GL_PROJECTION);
    glPopMatrix();
    glMatrixMode(GL_MODELVIEW);
}

template<class T>
class Changed { // until the end of the scope
public:
    Changed(T& variable, T value) : m_variable(variable), m_before(std::exchange(variable, value)) {}
    ~Changed() { m_variable = m_before; }
    Changed(const Changed&) = delete;
    Changed& operator=(const Changed&) = delete;

private:
    T& m_variable;
    const T m_before;
};

// Its handles lie over what is behind them, in their own colours.
void drawSelection(const ZenScene* scene, const ZenActor* actor)
{
    if (!actor->isSelected())
        return;
    const bool blends = scene->transparencyType() != ZenTransparencyOff;
    if (blends)
        glDisable(GL_BLEND);
    {
        const Changed<bool> unlit(scene->gl().pen.lighting, false);
        actor->draggerDraw3d(scene);
    }
    if (blends)
        glEnable(GL_BLEND);
}

} // namespace

ZenActorDrawing::ZenActorDrawing(const ZenScene* scene, const ZenActor* actor, bool hides) :
    m_gl(scene->gl()), m_hiding(m_gl.hiding), m_lighting(m_gl.pen.lighting), m_texturing(m_gl.pen.texturing)
{
    if (matrices == kMostMatrices) {
        ZenError("## ModelView stack : internal error (stack overflow).");
        m_fits = false;
        return;
    }
    const Zen3dMatrix* const toWorld = actor->to3dWorld();
    m_gl.hiding = {hides && !m_gl.records, actor->isInvariant() != 0, toWorld};
    m_gl.pen.lighting = scene->isLightAllowed() && actor->isLightOn();
    m_gl.pen.texturing = scene->isTextureAllowed() && actor->isTextureOn();
    m_throughDepth = scene->hasDepthTest() && !actor->hasZBuffer();
    if (m_throughDepth)
        glDisable(GL_DEPTH_TEST);

    m_invariant = actor->isInvariant();
    m_moved = m_invariant || toWorld;
    if (m_moved) {
        ++matrices;
        glPushMatrix();
    }
    if (m_invariant) {
        glLoadIdentity();
        pushInvariantProjection();
    }
    if (toWorld)
        multiply(*toWorld);
}

ZenActorDrawing::~ZenActorDrawing()
{
    if (!m_fits)
        return;
    if (m_invariant)
        popProjection();
    if (m_moved) {
        glPopMatrix();
        --matrices;
    }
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
        scene->interactiveMode() & ZenDrawWireFrame)
        drawImmediate(scene);
    else
        drawStructure(scene);
}

void ZenActor::drawImmediate(const ZenScene* scene)
{
    const ZenActorDrawing drawing(scene, this, true);
    if (!drawing || drawInteractive(scene))
        return;
    drawSelection(scene, this);
    draw3d(scene);
}

void ZenActor::drawStructure(const ZenScene* scene)
{
    drawImmediate(scene);
}

unsigned long ZenActor::drawInteractive(const ZenScene* scene)
{
    const unsigned int mode = scene->interactiveMode();
    if (mode & (ZenDrawDepth | ZenDrawNormally) || !(mode & (isInvariant() ? ZenDrawInvariantBoxes : ZenDrawBoxes)))
        return 0;
    scene->box(scene->makeUp(), bbox3d(0));
    return 1;
}

// A picture holds what light and textures did when it was taken, and is for every side.
void Zen3dActor::drawStructure(const ZenScene* scene)
{
    ZenSceneGl& gl = scene->gl();
    const ZenActorDrawing drawing(scene, this, false);
    if (!drawing || drawInteractive(scene))
        return;
    unsigned int& picture = m_pictures[(gl.pen.lighting ? 1 : 0) + (gl.pen.texturing ? 2 : 0)];
    if (!picture && (picture = glGenLists(1))) {
        director()->createTextureDisplayLists(scene); // none can be made while another one is
        gl.pen.forget();
        const Changed<bool> recording(gl.records, true);
        const unsigned long forced = ZenForceImmediateMode();
        ZenForceImmediateMode(1); // of the actors that it is made of
        glNewList(picture, GL_COMPILE);
        draw3d(scene);
        glEndList();
        ZenForceImmediateMode(forced);
    }
    drawSelection(scene, this);
    if (picture)
        glCallList(picture);
    gl.pen.forget();
}

void Zen3dActor::dropPictures()
{
    for (unsigned int& picture : m_pictures)
        if (const unsigned int list = std::exchange(picture, 0u))
            director()->state().gl.deleteLists(list, 1);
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
    if (along < 0) // light from the other side means the same, but a negative w would be clipped
        for (auto& row : flat.m)
            for (float& value : row)
                value = -value;

    glPushMatrix();
    if (actor->isInvariant()) {
        glLoadIdentity();
        pushInvariantProjection();
    }
    multiply(actor->to3dWorld() ? flat * *actor->to3dWorld() : flat);
    {
        const Changed<const ZenMakeUp*> shadow(m_gl->pen.shadow, makeUp);
        actor->draw3d(this);
    }
    if (actor->isInvariant())
        popProjection();
    glPopMatrix();
}

void ZenTheater::drawFocus(ZenScene* scene)
{
    ZenActor* const focus = getFocus();
    if (!focus || getProducer(scene) || !scene->gl().renders)
        return;
    const Changed<bool> unlit(scene->gl().pen.lighting, false);
    if (focus->isInvariant()) {
        pushInvariantProjection();
        glPushMatrix();
        glLoadIdentity();
    }
    focus->drawFocus3d(scene, scene->focusMakeUp());
    if (focus->isInvariant()) {
        glPopMatrix();
        popProjection();
    }
}
