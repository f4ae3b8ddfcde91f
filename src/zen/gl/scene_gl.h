#pragma once

#include "display/gl_side.h"
#include "gl/markers.h"
#include "gl/pen.h"

#include <zen/geometry3d.h>
#include <zen/makeup.h>

class ZenActor;
class ZenScene;

// What a scene keeps for OpenGL.
struct ZenSceneGl final : ZenGlPass {
    explicit ZenSceneGl(const ZenScene* scene) : scene(scene) {}

    // Every primitive sets its makeup so, which may be of a class of the application.
    void wear(const ZenMakeUp* makeUp, bool unlit) const { pen.worn(makeUp)->render(scene, unlit); }

    void end() override;
    const ZenEnvironment* environment() const override;

    const ZenScene* const scene;
    ZenGlPen pen;
    bool renders = false;   // the scene has the context, and all is set
    bool drawsPart = false; // and no more than that is shown afterwards
    bool viewportIsOld = true;
    Zen3dRect scissors;
    Zen2dRect drawn;                    // in this redraw
    unsigned int width = 0, height = 0; // of the window when its buffers last met it
    unsigned long triangles = 0;

    // For ZenScene::renderFace(). A recorded picture is for every side, and has all faces.
    struct Hiding {
        bool on = true;
        const Zen3dMatrix* toScreen = nullptr; // of what is drawn; null: as the world is seen
    } hiding;
    bool records = false;
    bool keeps = true; // what actors do to OpenGL is undone

    // Those of selected actors lie over everything. There may be thousands: they are drawn together, after the actors.
    ZenMarkerBatch handles;
    bool collectsHandles = false;
    void drawHandles();
};

// The frame around the drawing of one actor: its transformation, and how it uses depth, light and textures.
class ZenActorDrawing {
public:
    ZenActorDrawing(const ZenScene* scene, const ZenActor* actor, bool hides);
    ~ZenActorDrawing();
    ZenActorDrawing(const ZenActorDrawing&) = delete;
    ZenActorDrawing& operator=(const ZenActorDrawing&) = delete;

    explicit operator bool() const { return m_fits; } // not deeper in each other than OpenGL's matrices

private:
    ZenSceneGl& m_gl;
    const ZenSceneGl::Hiding m_hiding;
    const bool m_lighting, m_texturing;
    bool m_throughDepth = false;
    bool m_fits = true;
    bool m_invariant = false;
    Zen3dMatrix m_toScreen;
};
