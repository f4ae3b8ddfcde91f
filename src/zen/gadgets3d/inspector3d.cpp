/*
 * Sets up a window for looking at 3D objects: an unlit, double-buffered scene with an orthographic
 * camera, and a theater connected to it. All of it happens in init, which must run before the
 * scene or the theater is used.
 */
#include <zen/director.h>
#include <zen/inspector3d.h>
#include <zen/scene.h>
#include <zen/select_producers.h>
#include <zen/theater.h>

Zen3dInspector::~Zen3dInspector() = default;

void Zen3dInspector::init(unsigned long withProducers, unsigned int border)
{
    // The theater marks a finished set-up, so a second call adds no second scene.
    if (m_theater)
        return;
    const Zen2dRect window = bbox();
    // With a border of 2, a size of 100 leaves 96. Sizes up to twice the border give 1, as the
    // unsigned subtraction would yield 0 or wrap around.
    const auto inside = [=](unsigned int size) { return size > 2 * border ? size - 2 * border : 1; };
    const int corner = static_cast<int>(border);
    m_scene = new ZenScene(director(), {corner, corner, inside(window.w), inside(window.h)}, 1, nullptr);
    m_scene->setBackground(director()->color(0.1f, 0.1f, 0.1f, 0));
    m_scene->setForeground(director()->color("yellow", 0));
    m_scene->outlined(border > 0); // without a border, the outline would be outside the window
    m_scene->useDoubleBuffer(1);
    m_scene->environment(director()->defaultEnvironment());
    for (const ZenPosition side : {ZenLeft, ZenRight, ZenTop, ZenBottom})
        m_scene->setAttachment(side, ZenFixed, border ? border - 1 : 0); // one pixel for the outline
    m_scene->setAttachment(ZenVertical, ZenElastic, 0);
    m_scene->setAttachment(ZenHorizontal, ZenElastic, 0);
    m_scene->currentCamera()->orthographic({-1, -1, 2, 2}, -10, 10);
    m_scene->currentCamera()->lookAt({0, 0, 5}, {0, 0, 0}, {0, 1, 0});
    m_scene->allowLighting(0);
    append(m_scene, 0);

    m_theater = std::make_unique<ZenTheater>(director());
    m_theater->installAccelerators(1);
    m_theater->connect(m_scene);
    if (withProducers)
        m_theater->setProducer(m_selectProducer = new ZenSelectProducer(m_scene));
}
