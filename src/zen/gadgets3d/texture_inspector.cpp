/*
 * A panel that edits the texture of an actor on a copy of it and changes the actor itself only on
 * apply. The gadgets come from a layout file, and initCallbacks ties them to the cb methods.
 * inspect puts a copy into the scene, and take reads its texture into m_values, which showValues
 * displays. Most cb methods change m_values and call update, which gives the copy a new texture
 * made from them; apply then hands that texture to the inspected actor.
 */
#include "display/state.h"
#include "foundation/middle3d.h"
#include "menus/dialog_callback.h"
#include "menus/dialog_layout.h"

#include <zen/color_wheel.h>
#include <zen/combo_box.h>
#include <zen/director.h>
#include <zen/file_selector.h>
#include <zen/image.h>
#include <zen/makeup.h>
#include <zen/scene.h>
#include <zen/shape3d.h>
#include <zen/shape_set3d.h>
#include <zen/shapes.h>
#include <zen/slider.h>
#include <zen/string_list.h>
#include <zen/texture_inspector.h>
#include <zen/theater.h>
#include <zen/thumb_wheel.h>
#include <zen/trackball_producer.h>

#include <algorithm>
#include <cstring>

namespace {

constexpr auto kModels = {"mmodulate", "mdecal", "mblend"};                 // in the order of ZenTextureModel
constexpr auto kGenerations = {"gdefault", "gplane", "gspherical", "geye"}; // in the order of ZenTextureGeneration
// In the order of the values in showDirections.
constexpr auto kDirections = {"pux", "puy", "puz", "pvx", "pvy", "pvz"};

// A panel without such a field is left alone, as in the helpers below, so a layout may leave
// gadgets out.
void showNumber(const ZenStage* panel, const char* name, float value, const char* format)
{
    if (auto* const field = ZenFindActor<ZenTextField>(panel, name))
        field->setValue(value, format);
}

float numberIn(const ZenStage* panel, const char* name)
{
    const auto* const field = ZenFindActor<ZenTextField>(panel, name);
    // A missing field reads as 0.
    return field ? field->getFloatValue() : 0;
}

void turnOn(const ZenStage* panel, const char* name, bool on)
{
    if (ZenActor* const toggle = panel->object(name))
        toggle->setInverted(on);
}

void turnTo(const ZenStage* panel, const char* name, float angle)
{
    if (auto* const wheel = ZenFindActor<ZenThumbWheel>(panel, name))
        wheel->setValue(static_cast<long>(angle));
}

void centreSlider(const ZenStage* panel, const char* name)
{
    auto* const slider = ZenFindActor<ZenSlider>(panel, name);
    if (!slider)
        return;
    int min, max, value;
    unsigned long halfKnob;
    slider->getValues(min, max, value, halfKnob);
    // With a range of 0 to 100 this gives 50, which scaleBySlider turns into exactly the base
    // scale: base + 2 * 50 / 100 - 1.
    slider->setValue((max - min) / 2);
}

void showMarkOf(ZenColorWheel* wheel) // in a colour that differs from the disc, whether bright or dark
{
    wheel->setForeground(wheel->director()->color(wheel->intensity() >= 0.5f ? "black" : "yellow", 0));
}

ZenDirectionalLight* light(float brightness, const Zen3dVector& direction)
{
    return new ZenDirectionalLight({brightness, brightness, brightness}, 1, direction);
}

// Actors of other classes make their texture coordinates when they are drawn, or never have any: they count as
// complete.
bool hasTextureCoordinates(const ZenActor* actor)
{
    // A missing polygon counts as one without coordinates.
    const auto are = [](const ZenPolygon* polygon) { return polygon && polygon->vertexTextures(); };
    if (const auto* const shape = dynamic_cast<const Zen3dShape*>(actor))
        return are(shape->series());
    if (const auto* const strips = dynamic_cast<const Zen3dTriangleStripSet*>(actor))
        return are(strips->series());
    const auto* const set = dynamic_cast<const Zen3dActorFaceSet*>(actor);
    // A set without faces counts as complete, and so does an empty list, for which all_of is true.
    return !set || !set->faces() ||
           std::all_of(set->faces()->faces().begin(), set->faces()->faces().end(),
                       [&](const auto& face) { return are(face.get()); });
}

// Null without a texture. The parts of a set have makeups of their own: the first texture stands for all.
const ZenTexture* textureOf(const ZenActor* actor)
{
    const ZenTexture* texture = actor->makeUp()->texture();
    const auto* const set = dynamic_cast<const Zen3dShapeSet*>(actor);
    // The loop runs only for a set whose own makeup has no texture, and it ends at the first part
    // that has one.
    for (unsigned int i = 0; set && !texture && i < set->seriesCardinal(); ++i)
        texture = set->getSeriesMakeUp(i)->texture();
    return texture;
}

} // namespace

// Ties a gadget to a panel: the plain function stored here gets both, so one class serves all the
// gadgets.
unsigned long _CbInspector::activate(ZenActor* actor)
{
    m_function(actor, m_panel);
    return 1;
}

ZenTextureInspector::ZenTextureInspector(ZenDirector* director, const char* title, unsigned long show) :
    ZenStage(director, {0, 0, 100, 100}, title, 0, 0)
{
    handleFocus(0);
    // If the layout cannot be read, no theater is made, and inspect later returns 0. initCallbacks
    // must come after makeWheel, because it also sets the callback of the wheel.
    if (_ZenReadLayout_(this, "edttex.zen")) {
        applyResize(1, 1);
        makeWheel();
        makeScene();
        makePreview();
        if (const auto* const name = ZenFindActor<ZenComboBox>(this, "name")) {
            name->list()->setBackground(director->color("lightgrey", 0));
            name->list()->setFont(name->makeUp()->font());
        }
        initCallbacks();
    }
    // The parameter hides the method of the same name, hence the qualified call.
    if (show)
        ZenStage::show();
}

ZenTextureInspector::~ZenTextureInspector()
{
    // Without a call of cbLoadImage there is no selector, and deleting null does nothing.
    delete m_fileSelector.get();
}

void ZenTextureInspector::makeWheel()
{
    auto* const scene = ZenFindActor<ZenScene>(this, "bcolor");
    if (!scene)
        return;
    m_wheelTheater = std::make_unique<ZenTheater>(director());
    m_wheelTheater->connect(scene);
    m_wheelTheater->handleFocus(0);
    m_wheel = new ZenColorWheel(director(), nullptr);
    m_wheel->immediate(1);
    m_wheel->setMarkerScale(4); // large enough to be grabbed with the pointer
    m_wheel->scale(0.9f, 0.9f, 0.9f, 1);
    m_wheelTheater->append(m_wheel, 0);
}

void ZenTextureInspector::makeScene()
{
    auto* const scene = ZenFindActor<ZenScene>(this, "scene");
    if (!scene)
        return;
    m_sceneTheater = std::make_unique<ZenTheater>(director());
    m_sceneTheater->connect(scene);
    m_sceneTheater->installAccelerators(1); // without the keys that would delete the copy
    m_trackBall = new ZenTrackBallProducer(scene, nullptr);
    m_trackBall->buttonMask = ZenButton1 | ZenButton2 | ZenButton3;
    // The copy may go on spinning after a drag; inspect switches this off while it exchanges the
    // copy.
    m_trackBall->spin(1, director());
    m_sceneTheater->setProducer(m_trackBall);
    scene->add(light(1, {0.1f, 0.25f, 1}));
    scene->allowLighting(1);
    scene->allowTexture(1);
}

void ZenTextureInspector::makePreview()
{
    auto* const scene = ZenFindActor<ZenScene>(this, "image");
    if (!scene)
        return;
    // From -0.95 with a size of 1.9, the cube reaches to 0.95 on each axis.
    m_preview = new Zen3dShape(director(), new ZenCube({{-0.95f, -0.95f, -0.95f}, {1.9f, 1.9f, 1.9f}}), nullptr);
    m_preview->immediate(1);
    m_preview->setForeground(director()->color("grey", 0));
    m_preview->setSmooth(1);
    m_imageTheater = std::make_unique<ZenTheater>(director());
    scene->add(light(0.8f, {0, 0, 2}));
    m_imageTheater->connect(scene);
    m_imageTheater->append(m_preview, 0);
}

void ZenTextureInspector::initCallbacks()
{
    using Panel = ZenTextureInspector;
    // One callback serves a whole group of fields, as it reads all of them at once.
    constexpr auto directions = [](ZenActor*, Panel* panel) { panel->cbPlaneDirection(); };
    constexpr auto transformer = [](ZenActor*, Panel* panel) { panel->cbTransformer(); };
    // The functions capture nothing, so they convert to plain function pointers and the table can
    // be a constant. The class name beside each one is what the gadget must be for the static_cast
    // in it to hold.
    static constexpr struct {
        const char *name, *className;
        _CbInspector::Function function;
    } widgets[] = {
        {"name", "ZenComboBox", [](ZenActor* a, Panel* p) { p->cbFileName(static_cast<ZenComboBox*>(a)); }},
        {"texopen", "ZenActor", [](ZenActor*, Panel* p) { p->cbLoadImage(); }},
        {"notexture", "ZenActor", [](ZenActor* a, Panel* p) { p->cbNoTexture(a); }},
        {"mmodulate", "ZenActor", [](ZenActor* a, Panel* p) { p->cbModelModulate(a); }},
        {"mblend", "ZenActor", [](ZenActor* a, Panel* p) { p->cbModelBlend(a); }},
        {"mdecal", "ZenActor", [](ZenActor* a, Panel* p) { p->cbModelDecal(a); }},
        {"gdefault", "ZenActor", [](ZenActor* a, Panel* p) { p->cbGenerationDefault(a); }},
        {"gplane", "ZenActor", [](ZenActor* a, Panel* p) { p->cbGenerationPlane(a); }},
        {"gspherical", "ZenActor", [](ZenActor* a, Panel* p) { p->cbGenerationSpherical(a); }},
        {"geye", "ZenActor", [](ZenActor* a, Panel* p) { p->cbGenerationEye(a); }},
        {"wrapu", "ZenActor", [](ZenActor* a, Panel* p) { p->cbWrapU(a); }},
        {"wrapv", "ZenActor", [](ZenActor* a, Panel* p) { p->cbWrapV(a); }},
        {"pux", "ZenTextField", directions},
        {"puy", "ZenTextField", directions},
        {"puz", "ZenTextField", directions},
        {"pvx", "ZenTextField", directions},
        {"pvy", "ZenTextField", directions},
        {"pvz", "ZenTextField", directions},
        {"bcslider", "ZenThumbWheel", [](ZenActor* a, Panel* p) { p->cbBlendColor(static_cast<ZenThumbWheel*>(a)); }},
        {"qualityslider", "ZenThumbWheel", [](ZenActor* a, Panel* p) { p->cbQuality(static_cast<ZenThumbWheel*>(a)); }},
        {"2dtx", "ZenTextField", transformer},
        {"2dty", "ZenTextField", transformer},
        {"2dcx", "ZenTextField", transformer},
        {"2dcy", "ZenTextField", transformer},
        {"2dsxtfd", "ZenTextField", transformer},
        {"2dsytfd", "ZenTextField", transformer},
        {"2drtfd", "ZenTextField", transformer},
        {"2drslider", "ZenThumbWheel",
         [](ZenActor* a, Panel* p) { p->cbTransformerRotation(static_cast<ZenThumbWheel*>(a)); }},
        {"2dsxslider", "ZenSlider", [](ZenActor* a, Panel* p) { p->cbTransformerScaleX(static_cast<ZenSlider*>(a)); }},
        {"2dsyslider", "ZenSlider", [](ZenActor* a, Panel* p) { p->cbTransformerScaleY(static_cast<ZenSlider*>(a)); }},
        {"dismiss", "ZenActor", [](ZenActor*, Panel* p) { p->dismiss(); }},
        {"apply", "ZenActor", [](ZenActor*, Panel* p) { p->apply(); }},
    };
    for (const auto& widget : widgets)
        if (ZenActor* const actor = object(widget.name); actor && actor->isSubtypeOf(widget.className))
            actor->setCallback(new _CbInspector(this, widget.function));
    // The wheel is made by makeWheel and not by the layout, so it is not in the table.
    if (m_wheel)
        m_wheel->setCallback(
            new _CbInspector(this, [](ZenActor* a, Panel* p) { p->cbColorWheel(static_cast<ZenColorWheel*>(a)); }));
}

// What is inspected.

unsigned long ZenTextureInspector::inspect(ZenActor* actor)
{
    if (!m_sceneTheater)
        return 0;
    // Paired with the flushDrawing below, which is reached with and without an actor; the early
    // return for null must stay behind it.
    m_sceneTheater->beginDrawing();
    m_sceneTheater->empty(1); // the previous copy, and what the user made from it
    m_inspected = actor;
    if (actor) {
        m_trackBall->spin(0, director());
        showCopyOf(actor);
        const ZenTexture* const texture = textureOf(actor);
        // An actor without a texture starts from the values of the default one, so that the
        // gadgets have something to show.
        take(texture ? texture : director()->defaultTexture());
        beginDrawing();
        showValues();
        flushDrawing(1);
        // Both are needed: a texture may be present but switched off. The toggle shows the
        // opposite, so it is on when no texture is seen.
        const bool isOn = texture && actor->isTextureOn();
        turnOn(this, "notexture", !isOn);
        if (m_preview)
            m_preview->textureOn(isOn);
        if (!isOn)
            m_shown->textureOn(0);
    }
    m_sceneTheater->flushDrawing(1);
    if (!actor)
        return 0;
    m_trackBall->spin(1, director());
    return 1;
}

// Shows a copy in the middle of the scene, as large as possible.
void ZenTextureInspector::showCopyOf(ZenActor* actor)
{
    constexpr float size = 1.8f;
    ZenActor* const copy = actor->copy();
    m_shown = copy;
    copy->immediate(1);
    const Zen3dVolume box = copy->bbox3d(0);
    const Zen3dPoint centre = ZenMiddleOf(box);
    // The longest side decides. A box of 4 by 2 by 1 gets a scale of 0.45 and becomes 1.8 by 0.9
    // by 0.45. A box without extent keeps the scale 1, which avoids a division by zero.
    const float longest = std::max({box.size.x, box.size.y, box.size.z}), scale = longest > 0 ? size / longest : 1;
    // Scales about the centre of the box and moves that centre to the origin.
    copy->build3dMatrix(centre, {-centre.x, -centre.y, -centre.z}, 0, 0, 0, {scale, scale, scale});
    m_sceneTheater->append(copy, 0);
}

// Copies the parameters one by one into m_values, so later changes in the gadgets leave the
// texture they came from untouched.
void ZenTextureInspector::take(const ZenTexture* texture)
{
    m_values.generation = texture->generation();
    m_values.image = texture->image();
    m_values.repeatU = texture->repeatU();
    m_values.repeatV = texture->repeatV();
    m_values.model = texture->model();
    m_values.blendColor = texture->blendColor();
    m_values.quality = texture->quality();
    m_values.directionU = texture->directionU();
    m_values.directionV = texture->directionV();
    m_values.translationU = texture->translationU();
    m_values.translationV = texture->translationV();
    m_values.rotation = texture->rotation();
    // The base is the scale in the middle of the slider's range. It stays fixed while the slider
    // moves and is set anew here and when a number is typed.
    m_values.scaleU = m_baseScaleU = texture->scaleU();
    m_values.scaleV = m_baseScaleV = texture->scaleV();
    m_values.centerU = texture->centerU();
    m_values.centerV = texture->centerV();
    previewImage();
}

// Gives the copy a texture built from m_values. Without a copy, the changed values are simply kept
// until the next take.
void ZenTextureInspector::update()
{
    if (!m_shown)
        return;
    const Values& v = m_values;
    const ZenTexture* const before = m_shown->makeUp()->texture();
    director()->copyTexture(before ? before : director()->defaultTexture()); // keeps the name of a missing image
    ZenTextureParameters& p = director()->state().scratchTexture;
    // The list on the right is complete before the assignment, so p.missingImage still has the
    // value left by copyTexture.
    p = {v.generation, v.image,      v.model,      v.blendColor,   v.repeatU,      v.repeatV,
         v.quality,    v.directionU, v.directionV, v.translationU, v.translationV, v.rotation,
         v.scaleU,     v.scaleV,     v.centerU,    v.centerV,      p.missingImage};
    m_shown->setTexture(director()->tmpTexture());
}

// Passes the texture of the copy and its on or off state to the inspected actor. The copy stays,
// so editing can go on and be applied again.
void ZenTextureInspector::apply()
{
    if (!m_shown || !m_inspected)
        return;
    const ZenWatch<ZenView> exists(this);
    m_inspected->setTexture(m_shown->makeUp()->texture());
    // The panel is tested first because m_inspected and m_shown are its members; both are tested
    // again since setTexture may have had effects elsewhere.
    if (exists && m_inspected && m_shown && textureOf(m_shown.get())) // otherwise there is nothing to switch off
        m_inspected->textureOn(m_shown->isTextureOn());
}

// Hides the panel without deleting it, and drops the copy with whatever was not applied.
void ZenTextureInspector::dismiss()
{
    hide();
    inspect(nullptr);
}

// The values in the gadgets.

void ZenTextureInspector::showValues()
{
    // The position of a name is its value: a model of 1 turns on "mdecal" and turns off the other
    // two.
    for (int i = 0; const char* const name : kModels)
        turnOn(this, name, i++ == m_values.model);
    for (int i = 0; const char* const name : kGenerations)
        turnOn(this, name, i++ == m_values.generation);
    if (m_wheel) {
        m_wheel->setColorWheel(m_values.blendColor);
        showMarkOf(m_wheel);
        // The thumb wheel runs against the intensity: 0.25 gives an angle of 270, and cbBlendColor
        // turns 270 back into 0.25.
        turnTo(this, "bcslider", 360 - 360 * m_wheel->intensity());
    }
    showDirections();
    turnOn(this, "wrapu", m_values.repeatU != 0);
    turnOn(this, "wrapv", m_values.repeatV != 0);
    showNumber(this, "qualitytfd", m_values.quality, "%1.2f");
    // A quality of 0.5 is shown as 180 degrees; cbQuality divides by 360 to get it back.
    turnTo(this, "qualityslider", m_values.quality * 360);
    showTransformation();
    showImageName();
}

void ZenTextureInspector::showDirections()
{
    const Zen3dVector &u = m_values.directionU, &v = m_values.directionV;
    const float values[] = {u.x, u.y, u.z, v.x, v.y, v.z};
    for (int i = 0; const char* const name : kDirections)
        showNumber(this, name, values[i++], "%2.3f");
}

void ZenTextureInspector::showTransformation()
{
    const struct {
        const char* name;
        float value;
    } fields[] = {{"2dtx", m_values.translationU}, {"2dty", m_values.translationV}, {"2dcx", m_values.centerU},
                  {"2dcy", m_values.centerV},      {"2dsxtfd", m_values.scaleU},    {"2dsytfd", m_values.scaleV}};
    for (const auto& field : fields)
        showNumber(this, field.name, field.value, "%2.2f");
    // Field and wheel show whole degrees: 45.7 appears as 45, while m_values keeps the fraction.
    const auto rotation = static_cast<int>(m_values.rotation);
    if (auto* const field = ZenFindActor<ZenTextField>(this, "2drtfd"))
        field->setValue(rotation);
    turnTo(this, "2drslider", static_cast<float>(rotation));
    // The middle stands for the base scale, so the sliders return there whenever the base may be
    // new.
    centreSlider(this, "2dsxslider");
    centreSlider(this, "2dsyslider");
}

void ZenTextureInspector::showImageName()
{
    const char* const name = m_values.image ? m_values.image->name() : nullptr;
    // A null name and an empty one are shown alike.
    if (auto* const field = ZenFindActor<ZenComboBox>(this, "name"))
        field->setText(name && *name ? name : "Unknown");
}

void ZenTextureInspector::previewImage()
{
    // The cube shows the image with the other parameters of the default texture, so it doesn't
    // follow the choices made for the copy. Without an image it keeps the one it had.
    if (m_preview && m_values.image)
        m_preview->setTexture(director()->textureImage(director()->defaultTexture(), m_values.image));
}

// What the user changes.

template<class Value>
void ZenTextureInspector::choose(ZenActor* toggle, Value& value, Value chosen, std::initializer_list<const char*> group)
{
    std::vector<ZenActor*> others;
    for (const char* const name : group)
        if (ZenActor* const other = object(name); other && other != toggle)
            others.push_back(other);
    const auto isOn = [](const ZenActor* other) { return other->isInverted() != 0; };
    // The click has already changed the toggle when the callback runs, so one that is not inverted
    // now was on before.
    const bool wasOn = !toggle->isInverted(); // a click on the only toggle that is on leaves it on
    toggle->setInverted(1);
    // A click on a toggle that was on normally ends here, with no new texture made. If the others
    // were all on as well, the click still makes a choice and turns them off. The test of the size
    // is needed because all_of is true for an empty list.
    if (wasOn && !(others.size() && std::all_of(others.begin(), others.end(), isOn)))
        return;
    for (ZenActor* const other : others)
        other->setInverted(0);
    value = chosen;
    update();
}

void ZenTextureInspector::cbModelModulate(ZenActor* toggle)
{
    choose(toggle, m_values.model, ZenTextureModulate, kModels);
}

void ZenTextureInspector::cbModelBlend(ZenActor* toggle)
{
    choose(toggle, m_values.model, ZenTextureBlend, kModels);
}

void ZenTextureInspector::cbModelDecal(ZenActor* toggle)
{
    choose(toggle, m_values.model, ZenTextureDecal, kModels);
}

void ZenTextureInspector::cbGenerationDefault(ZenActor* toggle)
{
    choose(toggle, m_values.generation, ZenTextureFromGeometry, kGenerations);
}

void ZenTextureInspector::cbGenerationPlane(ZenActor* toggle)
{
    choose(toggle, m_values.generation, ZenTextureObjectLinear, kGenerations);
}

void ZenTextureInspector::cbGenerationSpherical(ZenActor* toggle)
{
    choose(toggle, m_values.generation, ZenTextureSphereMap, kGenerations);
}

void ZenTextureInspector::cbGenerationEye(ZenActor* toggle)
{
    choose(toggle, m_values.generation, ZenTextureEyeLinear, kGenerations);
}

void ZenTextureInspector::cbWrapU(ZenActor* toggle)
{
    // The two wrap toggles are independent of each other, so they store their state directly
    // instead of going through choose.
    m_values.repeatU = toggle->isInverted();
    update();
}

void ZenTextureInspector::cbWrapV(ZenActor* toggle)
{
    m_values.repeatV = toggle->isInverted();
    update();
}

void ZenTextureInspector::cbPlaneDirection()
{
    // Whichever of the six fields called, both vectors are read again as a whole.
    m_values.directionU = {numberIn(this, "pux"), numberIn(this, "puy"), numberIn(this, "puz")};
    m_values.directionV = {numberIn(this, "pvx"), numberIn(this, "pvy"), numberIn(this, "pvz")};
    beginDrawing();
    // Writes the numbers back in one format: 0.5 becomes 0.500.
    showDirections();
    flushDrawing(1);
    update();
}

void ZenTextureInspector::cbQuality(ZenThumbWheel* wheel)
{
    m_values.quality = wheel->angle() / 360;
    showNumber(this, "qualitytfd", m_values.quality, "%1.2f");
    update();
}

void ZenTextureInspector::cbTransformer()
{
    m_values.translationU = numberIn(this, "2dtx");
    m_values.translationV = numberIn(this, "2dty");
    m_values.centerU = numberIn(this, "2dcx");
    m_values.centerV = numberIn(this, "2dcy");
    // A typed scale also becomes the new base, and showTransformation then centres the sliders
    // around it.
    m_values.scaleU = m_baseScaleU = numberIn(this, "2dsxtfd");
    m_values.scaleV = m_baseScaleV = numberIn(this, "2dsytfd");
    const float rotation = numberIn(this, "2drtfd");
    // Angles outside 0 to 360 are not wrapped but replaced: 400 gives 0, while 360 is kept.
    m_values.rotation = rotation >= 0 && rotation <= 360 ? static_cast<double>(rotation) : 0;
    beginDrawing();
    showTransformation();
    flushDrawing(1);
    update();
}

void ZenTextureInspector::cbTransformerRotation(ZenThumbWheel* wheel)
{
    m_values.rotation = static_cast<double>(wheel->angle());
    // Only the field is brought up to date, as the wheel itself is the source of the angle.
    if (auto* const field = ZenFindActor<ZenTextField>(this, "2drtfd"))
        field->setValue(static_cast<int>(m_values.rotation));
    update();
}

void ZenTextureInspector::cbTransformerScaleX(ZenSlider* slider)
{
    // Passes the fixed base and not the current scale; otherwise each step of the slider would
    // shift its own range.
    scaleBySlider(slider, m_baseScaleU, m_values.scaleU, "2dsxtfd");
}

void ZenTextureInspector::cbTransformerScaleY(ZenSlider* slider)
{
    scaleBySlider(slider, m_baseScaleV, m_values.scaleV, "2dsytfd");
}

// The slider covers the range from `base` - 1 to `base` + 1.
void ZenTextureInspector::scaleBySlider(ZenSlider* slider, float base, float& scale, const char* field)
{
    int min, max, value;
    unsigned long halfKnob;
    slider->getValues(min, max, value, halfKnob);
    // With a base of 1 and a range of 0 to 100, a value of 75 gives 1 + 1.5 - 1 = 1.5. The casts
    // keep the fraction. An empty range leaves the scale as it is and avoids a division by zero.
    if (max > min)
        scale = base + 2 * static_cast<float>(value) / static_cast<float>(max - min) - 1;
    showNumber(this, field, scale, "%2.2f");
    update();
}

void ZenTextureInspector::cbColorWheel(ZenColorWheel* wheel)
{
    m_values.blendColor = wheel->getColorWheel();
    update();
}

void ZenTextureInspector::cbBlendColor(ZenThumbWheel* wheel)
{
    if (!m_wheel)
        return;
    m_wheel->beginDrawing(1);
    m_wheel->setIntensity((360 - wheel->angle()) / 360);
    // The new intensity may cross the limit at which the colour of the mark changes.
    showMarkOf(m_wheel);
    m_wheel->flushDrawing(1);
    // The blend colour is read back from the wheel, so that it takes up the new intensity together
    // with the chosen colour.
    cbColorWheel(m_wheel);
}

// Switches the texture of the cube and of the copy on or off. The inspected actor gets this state
// in apply.
void ZenTextureInspector::cbNoTexture(ZenActor* toggle)
{
    // The click has already changed the toggle: if it is off now, the user wants to see a texture.
    const bool wanted = !toggle->isInverted();
    if (m_preview)
        m_preview->textureOn(wanted);
    if (!m_shown)
        return;
    m_shown->textureOn(wanted);
    if (!wanted)
        return;
    // A copy that never had a texture takes that of the cube, as there would be nothing to switch
    // on.
    if (!m_shown->makeUp()->texture() && m_preview)
        m_shown->setTexture(m_preview->makeUp()->texture());
    // The texture stays on after the warning; the message just explains why it may not look right.
    if (!hasTextureCoordinates(m_shown.get()))
        tell("Warning :\nTexture coordinates aren't computed\nfor this object.");
}

// Shows a message with a single button and waits for the answer. Callers must expect that the
// panel itself may be gone afterwards.
void ZenTextureInspector::tell(const char* message)
{
    auto* const dialog = new ZenQuestionDialog(director(), message);
    const ZenWatch<ZenView> exists(dialog); // the director may be closed meanwhile, and deletes the dialog
    if (auto* const yes = ZenFindActor<ZenReliefLabel>(dialog, "apply"))
        yes->setLabel("OK");
    // A message offers no choice, so the second button of the question goes away.
    delete dialog->object("cancel");
    dialog->setTopMost(this);
    dialog->get(0, 1);
    // Null if the dialog was deleted in the meantime, so it is not deleted twice.
    delete exists.get();
}

void ZenTextureInspector::cbFileName(ZenComboBox* name)
{
    ZenImage* const none = director()->defaultImage();
    const char* const text = name->getText();
    // The name of the default image may be null, which strcmp must not get.
    const bool wantsNone = std::strcmp(text, "default") == 0 || (none->name() && std::strcmp(text, none->name()) == 0);
    ZenImage* const image = wantsNone ? none : director()->image(text, 1);
    // The default image is also the answer for a name that gives no image, so it counts as a
    // success only if the user asked for it.
    if (image != none || wantsNone) {
        m_values.image = image;
        previewImage();
        // Comes before update, which takes the name of a missing image from the texture that the
        // copy has at that moment.
        if (const ZenTexture* const texture = m_shown ? m_shown->makeUp()->texture() : nullptr)
            m_shown->setTexture(director()->textureImage(texture, image));
        update();
        ZenActor* const without = object("notexture");
        if (without && without->isInverted()) { // a user who chooses an image wants to see it
            // The toggle has to be off before the call, because cbNoTexture reads the wish of the
            // user from it.
            without->setInverted(0);
            cbNoTexture(without);
        }
        return;
    }
    const ZenWatch<ZenView> exists(this);
    tell("Cant' find image definition.");
    if (exists)
        showImageName();
}

void ZenTextureInspector::cbLoadImage()
{
    if (!object("name"))
        return;
    // The selector is made at the first use and kept for later ones; the destructor deletes it.
    if (!m_fileSelector) {
        m_fileSelector = new ZenFileSelector(director(), nullptr, nullptr);
        m_fileSelector->setTopMost(this);
        m_fileSelector->setFilter("*.*", 1);
    }
    // The user may take any time to choose a file, and the panel may be deleted meanwhile; in that
    // case no member may be used.
    const ZenWatch<ZenView> exists(this);
    const char* const file = m_fileSelector->get(0, 1);
    if (!exists)
        return;
    // Looked up after the wait, and as a combo box this time: the test above accepts an actor of
    // another class.
    auto* const name = ZenFindActor<ZenComboBox>(this, "name");
    if (!file || !name)
        return director()->bell(0);
    name->setText(file);
    // A chosen file takes the same path as a name entered in the field, including the message when
    // it gives no image.
    cbFileName(name);
}
