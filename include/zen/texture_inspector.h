#pragma once

#include <zen/file_selector.h>
#include <zen/loop.h>
#include <zen/stage.h>
#include <zen/texture.h>
#include <zen/watch.h>

#include <memory>

class Zen3dShape;
class ZenColorWheel;
class ZenComboBox;
class ZenSlider;
class ZenThumbWheel;
class ZenTrackBallProducer;

// A panel in which the user changes the texture of a 3D actor. The panel works on a copy, which can be looked at from
// all sides. apply() gives the actor the texture of the copy:
//
//     auto* const panel = new ZenTextureInspector(director, "Texture", 0);
//     panel->inspect(actor);
//     panel->show();
//
// The layout comes from the file "edttex.zen". Without this file the panel stays empty, and does nothing.
class ZenTextureInspector : public ZenStage {
public:
    ZenTextureInspector(ZenDirector* director, const char* title, unsigned long show);
    ~ZenTextureInspector() override;

    virtual void update(); // of the copy, after a change of the values
    virtual void dismiss();
    virtual void apply();
    virtual unsigned long inspect(ZenActor* actor); // null: nothing, and returns 0

    // What the gadgets of the layout call when the user changes them.
    void initCallbacks();
    void cbColorWheel(ZenColorWheel* wheel);
    void cbBlendColor(ZenThumbWheel* wheel);
    void cbModelModulate(ZenActor* toggle);
    void cbModelBlend(ZenActor* toggle);
    void cbModelDecal(ZenActor* toggle);
    void cbGenerationDefault(ZenActor* toggle);
    void cbGenerationPlane(ZenActor* toggle);
    void cbGenerationSpherical(ZenActor* toggle);
    void cbGenerationEye(ZenActor* toggle);
    void cbWrapU(ZenActor* toggle);
    void cbWrapV(ZenActor* toggle);
    void cbPlaneDirection();
    void cbQuality(ZenThumbWheel* wheel);
    void cbTransformer();
    void cbTransformerRotation(ZenThumbWheel* wheel);
    void cbTransformerScaleX(ZenSlider* slider);
    void cbTransformerScaleY(ZenSlider* slider);
    void cbNoTexture(ZenActor* toggle);
    void cbFileName(ZenComboBox* name);
    void cbLoadImage();

    ZenActor* shown() const { return m_shown.get(); } // the copy

private:
    struct Values {
        ZenTextureGeneration generation = ZenTextureFromGeometry;
        ZenUse<ZenImage> image;
        unsigned long repeatU = 0, repeatV = 0;
        ZenTextureModel model = ZenTextureModulate;
        ZenRGB blendColor;
        float quality = 0;
        Zen3dVector directionU, directionV;
        float translationU = 0, translationV = 0;
        double rotation = 0;
        float scaleU = 0, scaleV = 0, centerU = 0, centerV = 0;
    };

    void makeWheel();
    void makeScene();
    void makePreview();
    void showCopyOf(ZenActor* actor);
    void take(const ZenTexture* texture);
    void showValues();
    void showDirections();
    void showTransformation();
    void showImageName();
    void previewImage();
    void scaleBySlider(ZenSlider* slider, float base, float& scale, const char* field);
    void tell(const char* message); // in a dialog, until the user has read it
    template<class Value>
    void choose(ZenActor* toggle, Value& value, Value chosen, std::initializer_list<const char*> group);

    std::unique_ptr<ZenTheater> m_sceneTheater, m_imageTheater, m_wheelTheater;
    ZenColorWheel* m_wheel = nullptr;
    Zen3dShape* m_preview = nullptr;
    ZenTrackBallProducer* m_trackBall = nullptr;
    ZenWatch<ZenActor> m_inspected, m_shown;
    Values m_values;
    float m_baseScaleU = 0, m_baseScaleV = 0; // around which the sliders vary
    ZenWatch<ZenFileSelector> m_fileSelector; // made when it is first needed
};

// Calls a function of the panel for the gadget that the user has changed.
class _CbInspector : public ZenCallback {
public:
    using Function = void (*)(ZenActor* actor, ZenTextureInspector* panel);

    _CbInspector(ZenTextureInspector* panel, Function function) : m_panel(panel), m_function(function) {}
    unsigned long activate(ZenActor* actor) override;

private:
    ZenTextureInspector* m_panel;
    Function m_function;
};
