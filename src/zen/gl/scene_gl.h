#pragma once

#include "display/gl_side.h"
#include "gl/markers.h"
#include "gl/pen.h"

#include <zen/geometry3d.h>
#include <zen/makeup.h>

class ZenActor;
class ZenScene;

// The part of a scene that deals with OpenGL.
struct ZenSceneGl final : ZenGlPass {
    explicit ZenSceneGl(const ZenScene* scene) : scene(scene) {}

    // Every primitive sets its makeup with this function, because an application may have its own ZenMakeUp::render().
    void wear(const ZenMakeUp* makeUp, bool unlit) const { pen.worn(makeUp)->render(scene, unlit); }

    void end() override;
    const ZenEnvironment* environment() const override;

    const ZenScene* const scene;
    ZenGlPen pen;
    bool renders = false;   // the scene's context is current, and ready for drawing
    bool drawsPart = false; // only a part of the window is drawn, and then shown
    bool viewportIsOld = true;
    Zen3dRect scissors;
    Zen2dRect drawn;                    // the part of the window that this redraw covers
    unsigned int width = 0, height = 0; // the size of the window's buffers
    unsigned int exposures = 0;         // not read yet, but drawn
    unsigned long triangles = 0;

    // What this redraw has set in OpenGL: one bit for each value that a setting can have. An actor that switches off
    // what is off already changes nothing here, but it does in a scene with other settings.
    unsigned int settings = 0;

    // Whether ZenScene::renderFace() leaves out hidden faces. A recorded picture can be seen from every side, and has
    // all faces.
    struct Hiding {
        bool on = true;
        const Zen3dMatrix* toScreen = nullptr; // the matrix of the present actor; null for that of the world
    } hiding;
    bool records = false; // a picture is being recorded

    // The handles of selected actors, which lie over everything. There may be thousands: they are drawn together, after
    // the actors.
    ZenMarkerBatch handles;
    bool collectsHandles = false;
    void drawHandles();
};

// Sets the transformation of one actor and its use of depth, light and textures, until the end of the scope.
class ZenActorDrawing {
public:
    ZenActorDrawing(const ZenScene* scene, const ZenActor* actor, bool hides);
    ~ZenActorDrawing();
    ZenActorDrawing(const ZenActorDrawing&) = delete;
    ZenActorDrawing& operator=(const ZenActorDrawing&) = delete;

    explicit operator bool() const { return m_fits; } // false when OpenGL can stack no more matrices

private:
    ZenSceneGl& m_gl;
    const ZenSceneGl::Hiding m_hiding;
    const bool m_lighting, m_texturing;
    bool m_throughDepth = false;
    bool m_fits = true;
    bool m_invariant = false;
    Zen3dMatrix m_toScreen;
};
