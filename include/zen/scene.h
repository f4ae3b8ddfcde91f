#pragma once

#include <zen/actor_class.h>
#include <zen/camera.h>
#include <zen/frame.h>
#include <zen/light.h>
#include <zen/makeup.h>

#include <memory>
#include <vector>

class Zen3dLabel;
class ZenFaceSet;
class ZenPolygon;
class ZenProducer;
class ZenSeries;
class ZenTheater;
struct ZenSceneGl;
struct __GLXcontextRec;

// How transparent actors are drawn. Through a transparent actor, only what was drawn before it is seen.
enum ZenTransparencyType : unsigned int {
    ZenTransparencyOff = 0,
    ZenTransparencyInOrder = 1,
    ZenTransparencyInLayers = 2, // after the opaque ones of their layer
    ZenTransparencyByDepth = 3   // after all others, the farthest first
};

// Bits that say how a scene draws, which may be simpler while the user turns it. Boxes stand for the actors only when
// neither of the first two bits is set.
enum ZenInteractiveMode : unsigned int {
    ZenDrawDepth = 1, // with hidden surfaces removed
    ZenDrawNormally = 2,
    ZenDrawWireFrame = 4,
    ZenDrawInvariantBoxes = 16, // for invariant actors
    ZenDrawBoxes = 32           // for all others
};

// A 3D view in a stage. It shows the actors of a theater through its current camera, in its own light:
//
//     auto* const scene = new ZenScene(director, {10, 10, 400, 300}, 1, nullptr);
//     stage->append(scene, 0);
//     theater->connect(scene);
//     scene->add(new ZenDirectionalLight({1, 1, 1}, 1, {1, 2, 3}));
//     scene->currentCamera()->lookAt({4, 3, 5}, {0, 0, 0}, {0, 1, 0});
class ZenScene : public ZenActorClass<ZenScene, ZenFrame>, public ZenCameraOwner {
public:
    ZenScene(ZenDirector* director, const Zen2dRect& rect, unsigned long interiorShown, ZenMakeUp* makeUp);
    ZenScene(const ZenScene& other); // with its cameras and lights, in no theater
    explicit ZenScene(ZenIStream& in);
    ~ZenScene() override;

    void notifyOnMakeUpChanged() override;
    void flushDrawing(unsigned long links) override;
    void write(ZenOStream& out) const override;
    void setDefaultAttachments(long distance) override;
    ZenTheater* getTheater() const override { return m_theater; } // the theater that the scene shows
    void useDoubleBuffer(unsigned long on) override;
    void make(ZenStage* stage, const Zen2dMatrix* matrix) override;
    unsigned long showScrollBars(unsigned long horizontal, unsigned long vertical, ZenPosition horizontalSide,
                                 ZenPosition verticalSide, unsigned short width) override;
    void adjustScrollBars() override;
    void adjust() override;

    void adjustScrollBars(ZenTheater* theater, const ZenScene* scene);
    void adjustStage(ZenTheater* theater, const ZenScene* scene); // does nothing: bars do not move the contents

    // Drawing for the draw3d() of actors, in the actors' coordinates. An index picks points out of the array; without
    // an index, all points are taken in order.
    virtual void points(const ZenMakeUp* makeUp, const unsigned int count, const Zen3dPoint* points,
                        const unsigned int* index) const;
    virtual void markers(const ZenMakeUp* makeUp, const unsigned int count, const Zen3dPoint* points,
                         const unsigned int* index) const;
    virtual void line(const ZenMakeUp* makeUp, const Zen3dPoint& from, const Zen3dPoint& to) const;
    virtual void polyLine(const ZenMakeUp* makeUp, const unsigned int count, const Zen3dPoint* points,
                          const unsigned int indexCount, const unsigned int* index) const;
    virtual void box(const ZenMakeUp* makeUp, const Zen3dVolume& volume) const; // its edges
    virtual void rectangle(const ZenMakeUp* makeUp, const Zen3dPoint& a, const Zen3dPoint& b, const Zen3dPoint& c,
                           const Zen3dPoint& d, unsigned long fill) const;
    virtual void polygon(const ZenMakeUp* makeUp, const ZenPolygon* polygon, const ZenRGB* color,
                         const Zen3dVector* normal, unsigned long face) const; // with face 0 an open line
    virtual void polygon(const ZenMakeUp* makeUp, const ZenFaceSet* faces, unsigned long face) const;
    virtual void series(const ZenMakeUp* makeUp, const ZenSeries* series, const ZenRGB* faceColors,
                        const ZenColor* const* faceMaterials) const;
    virtual void string(const ZenMakeUp* makeUp, const ZenMakeUp* selection, const Zen3dLabel* label) const;
    virtual void bitblit(const ZenMakeUp* makeUp, const ZenCanvas* canvas, const Zen2dRect& rect,
                         const Zen2dPoint& point) const; // not supported: only sets the makeup
    virtual void shadow(const ZenMakeUp* makeUp, const ZenActor* actor, const Zen3dPlane& plane,
                        const Zen3dVector& light) const; // of the actor, on the plane

    // Draws a part of a letter in the makeup set last: a line, or triangles when there is an index. The matrix moves
    // the points within their plane. With a volume, the texture covers the volume.
    void stringInternal(unsigned int count, const Zen3dPoint* points, const Zen3dMatrix* matrix,
                        const unsigned short* index, const Zen3dVolume* textured) const;

    // For OpenGL calls of your own, which may change the material. The first puts back the material of the makeup set
    // last, the second takes away the glow that plain colours have in the light.
    void restoreCurrentMaterial() const;
    void restoreCurrentEmissiveMaterial() const;

    // Outlines that follow the pointer, in pixels of the window. Drawing them again erases them. With noClip 1 they are
    // also drawn over other windows. A box has the corners of one face in order, and then the opposite corners.
    virtual void lineGhost(const Zen2dPoint& from, const Zen2dPoint& to, unsigned long noClip) const;
    virtual void polyLineGhost(const unsigned int count, const Zen2dPoint* points, unsigned long filled,
                               unsigned long noClip) const;
    virtual void arcGhost(const Zen2dRect& ellipse, const float& from, const float& extent, unsigned long filled,
                          unsigned long noClip) const;
    virtual void stringGhost(const Zen2dPoint& point, const char* text, int length, ZenPosition position,
                             unsigned long noClip) const;
    virtual void bezierGhost(unsigned int count, const Zen2dPoint* control, unsigned long closed,
                             unsigned long noClip) const;
    virtual void rectangleGhost(const Zen2dRect& rect, unsigned long filled, unsigned long noClip) const;
    virtual void boxGhost(const Zen2dPoint* corners, unsigned long noClip) const;
    void boxGhost(const Zen3dPoint* corners, unsigned long noClip) const; // projected corners
    void wait() const;                                                    // until all that was drawn can be seen

    // How much of the window the actor covers, and how much of the actor can be seen.
    virtual void levelOfDetail(const ZenActor* actor, float& screenShare, float& visibleShare) const;
    virtual void setInteractiveMode(ZenInteractiveMode mode);
    virtual void installTheaterHook(ZenTheater* theater);
    virtual unsigned long isInvalidatingTheater() const { return m_theaterDrawing; }
    virtual unsigned long renderFace(ZenCullingMode cull, const Zen3dPoint* points, const Zen4dPoint* points4d,
                                     const unsigned int* index, unsigned int count) const; // 0: the face is hidden
    virtual void onQuit(void (*function)(ZenView*, void*), void* data);

    // The steps of a redraw, which the theater calls.
    virtual void beginRendering(const Zen2dRegion* region) const;
    virtual void flushRendering() const;
    virtual void endRendering() const; // the next redraw sets OpenGL up again
    virtual void renderProjectionMatrix(const Zen2dRegion* region) const;
    virtual void renderClear(const Zen2dRegion* region) const;
    virtual unsigned long bitblit(const Zen2dRegion& region, unsigned long toFront) const; // shows what was drawn
    virtual __GLXcontextRec* context() const;
    virtual unsigned long drawingCanvas() const; // its window; 0 until it is made
    virtual unsigned long renderTextureCoordinate(const ZenMakeUp* makeUp) const;
    virtual unsigned long renderTexture() const;
    virtual unsigned long isOffScreenRenderer() const { return 0; }
    unsigned long contextOk() const { return 1; }

    // There is no Direct3D on X: these return 0 or null.
    unsigned int getDirect3dCurrentDriver() const { return 0; }
    unsigned int changeDirect3dDriver(unsigned int) { return 0; }
    unsigned int direct3dDriverCardinal() const { return 0; }
    const char* direct3dDriverName(unsigned int) const { return nullptr; }
    const char* direct3dDriverAbout(unsigned int) const { return nullptr; }

    // Cameras keep their numbers when others are removed. There is always a camera.
    unsigned int add(const ZenCamera& camera);       // adds a copy; returns its number
    ZenCamera* getCamera(unsigned int number) const; // the current one when there is none with this number
    ZenCamera* currentCamera() const { return m_cameras[m_currentCamera].get(); }
    unsigned int cameraCardinal() const { return static_cast<unsigned int>(m_cameras.size()); } // with gaps
    void useCamera(unsigned int number);
    void removeCamera(unsigned int number);
    void removeAllCameras();

    // Light. The scene owns its lights; at most eight have an effect.
    void add(ZenLight* light);
    void remove(ZenLight* light); // and hands it back
    ZenLight* getLight(unsigned short number) const;
    void removeLights(unsigned long del);
    void allowLighting(unsigned long on);
    unsigned long isLightAllowed() const { return m_lighting; }
    void environment(ZenEnvironment* environment); // seen at the next redraw; null: the director's default one
    ZenEnvironment* environment() const { return m_environment; }

    void allowTexture(unsigned long on);
    unsigned long isTextureAllowed() const { return m_texturing; }
    void dither(unsigned long on);
    void setTransparencyType(ZenTransparencyType type);
    ZenTransparencyType transparencyType() const { return m_transparency; }
    ZenInteractiveMode interactiveMode() const { return m_interactive; }
    void useZBuffer(unsigned long on);
    unsigned long hasDepthTest() const { return m_zBuffer && m_interactive & ZenDrawDepth; }

    // How actors are marked in the scene. None of these is ever null. Handles have the scene's own foreground: on a
    // dark background, call setForeground().
    void focusMakeUp(ZenMakeUp* makeUp);
    void highlightMakeUp(ZenMakeUp* makeUp);
    ZenMakeUp* focusMakeUp() const { return m_focus; }
    ZenMakeUp* highlightMakeUp() const { return m_highlight; }
    ZenMakeUp* inverseHighlightMakeUp() const { return m_inverseHighlight; }

    // Matrices between the world and the screen, where x and y are pixels of the scene's window, and z goes from 0,
    // near, to 1.
    const Zen3dMatrix& worldToScreen() const { return m_worldToScreen; }
    const Zen3dMatrix& screenToWorld() const { return m_screenToWorld; }
    const Zen3dMatrix& invariantToScreen() const { return m_invariantToScreen; } // of actors that no camera moves
    const Zen3dMatrix& screenToInvariant() const { return m_screenToInvariant; }
    const Zen3dMatrix& toScreen(const ZenActor* actor) const
    {
        return actor->isInvariant() ? m_invariantToScreen : m_worldToScreen;
    }
    const Zen3dMatrix& fromScreen(const ZenActor* actor) const
    {
        return actor->isInvariant() ? m_screenToInvariant : m_screenToWorld;
    }
    unsigned long porthole(const Zen2dRect& rect); // draws only in a part of this size, at the top left
    void computeWorldScene();
    Zen2dRect viewRect() const; // all of its window
    static const Zen3dMatrix _invariantProjection;

    // Damage, between the theater's beginDrawing() and flushDrawing().
    void beginDrawingTheater();
    void flushDrawingTheater(ZenTheater* theater, unsigned long erase);
    void abortDrawingTheater();
    void invalidateTheater(const ZenActor* actor);
    void invalidateTheater(const Zen2dRect& rect);
    void invalidateTheater(const Zen2dRegion& region);
    const Zen2dRegion& damage() const { return m_damage; }
    float redrawThreshold() const { return m_redrawThreshold; } // when a larger part is damaged, all is drawn

    // Counts the triangles of the next redraw, and prints them in the end.
    void startPerformanceMeter();
    void stopPerformanceMeter();
    unsigned long isPerformanceMeterStarted() const { return m_meterStarted; }
    unsigned long startToCountPerformanceMeter() const { return m_counts; }
    void startToCountOffPerformanceMeter() { m_counts = 0; }
    unsigned long trianglesPerFrame() const;
    unsigned long trianglesPerSecond() const;
    float framesPerSecond() const { return 0; }

    // What the cameras call.
    void updateSceneOrientation(const ZenCamera* camera) override;
    void updateSceneMapping(const ZenCamera* camera) override;
    void updateSceneRatio(const ZenCamera* camera) override;
    unsigned long cameraContents(Zen3dVolume& contents) const override;
    const Zen3dMatrix& windowToDevice() const override { return m_screenToDevice; }
    unsigned long beginCameraChange() override;
    void endCameraChange() override;

    void adopt(ZenProducer* producer); // deleted with the scene
    void disown(ZenProducer* producer);

    // The axis that the user turns an actor about: its circle is drawn in the scene's colour.
    ZenPosition activeRotationAxis() const { return m_rotationAxis; }
    void setActiveRotationAxis(ZenPosition axis);

    ZenView* window() const { return interior(); } // without making one
    unsigned long isDying() const { return m_dying; }
    unsigned long offersRolesFirst() const { return m_rolesFirst; } // its actors get input before the producer
    ZenSceneGl& gl() const { return *m_gl; }                        // the library's own

protected:
    void disconnect(); // from its theater: first thing in every destructor

private:
    friend class ZenProducer;
    friend class ZenTheater;

    void init();
    void deleteProducers();
    template<class Draw>
    void drawGhost(unsigned long noClip, Draw draw) const;
    void addDefaultCamera();
    void readSettings(ZenIStream& in);
    void cameraHasChanged(bool orientation, bool mapping);
    void closeBracket(); // that of the theater
    void redraw();
    void applySetting(); // OpenGL is set up again, and all is drawn
    void count(unsigned long triangles) const;
    void setPartialUpdate(bool partial) const;
    bool drawsPart() const;
    void renderLights(unsigned long fixed) const;
    unsigned long showPicture(const Zen2dRect& part) const;
    template<class Value>
    void changeSetting(Value& member, Value value);

    ZenTheater* m_theater = nullptr;
    std::vector<std::unique_ptr<ZenCamera>> m_cameras; // null where one was removed
    unsigned int m_currentCamera = 0;
    std::vector<std::unique_ptr<ZenLight>> m_lights;
    ZenUse<ZenEnvironment> m_environment;
    ZenUse<ZenMakeUp> m_focus, m_highlight, m_inverseHighlight;

    Zen3dMatrix m_worldToScreen, m_screenToWorld, m_screenToDevice, m_invariantToScreen, m_screenToInvariant;
    Zen3dRect m_porthole; // in parts of the window, from the bottom

    Zen2dRegion m_damage;
    unsigned long m_theaterDrawing = 0;
    float m_redrawThreshold = 0.1f;

    unsigned long m_zBuffer = 1, m_lighting = 1, m_texturing = 1, m_dithers = 1, m_rolesFirst = 0;
    ZenTransparencyType m_transparency = ZenTransparencyOff;
    ZenInteractiveMode m_interactive = ZenInteractiveMode(ZenDrawDepth | ZenDrawNormally);
    unsigned long m_meterStarted = 0, m_counts = 0;
    unsigned long m_dying = 0;
    bool m_hasNewLook = false; // since the stage last redrew the scene
    ZenPosition m_rotationAxis = ZenNowhere;
    std::vector<ZenProducer*> m_producers;
    std::unique_ptr<ZenFrameTheaterHook> m_theaterHook;
    std::unique_ptr<ZenSceneGl> m_gl;
};

using zeninitZenScene = ZenClassRegistration<ZenScene>;
