/*
 * Writes a scene as named text items, builds a scene from them, and copies one scene into another.
 * write() and readSettings() must keep the same order of items, because the reader takes them one
 * after the other. The reading constructor lets the base class read its part first, then sets the
 * defaults with init() and puts the recorded settings over them, so that items after a damaged
 * place keep their defaults. Both constructors make the new scene the owner of its cameras.
 */
#include "gl/scene_gl.h"
#include "stream/items.h"

#include <zen/director.h>
#include <zen/makeup.h>
#include <zen/scene.h>

#include <algorithm>
#include <ostream>

namespace {

const char* yesNo(unsigned long yes)
{
    return yes ? "yes" : "no";
}

} // namespace

void ZenScene::write(ZenOStream& out) const
{
    ZenFrame::write(out);
    const auto line = [&](const char* key, const char* gap, const auto& value) {
        out.out() << out.tabulation() << key << gap << value << '\n';
    };
    out.writeComments("ZenScene class ...", 1);
    out.writeComments("  --> Camera(s)", 1);
    const auto isThere = [](const std::unique_ptr<ZenCamera>& camera) { return camera != nullptr; };
    line("cameraCardinal", "\t", std::count_if(m_cameras.begin(), m_cameras.end(), isThere));
    // The list of cameras may have empty slots, which are not written, so the index is recounted
    // without them. With the slots A, empty, B and current slot 2, the record says two cameras and
    // current 1, which is B again after reading.
    line("currentCamera", "\t", std::count_if(m_cameras.begin(), m_cameras.begin() + m_currentCamera, isThere));
    for (const std::unique_ptr<ZenCamera>& camera : m_cameras)
        if (camera)
            out << *camera;
    out.writeComments("  --> Size of the view in unit coordinates", 1);
    out << m_porthole;
    line("zbuffer", "\t", yesNo(m_zBuffer));
    out.writeComments(" --> Focus", 1);
    out << m_focus;
    out.writeComments(" --> Highlight", 1);
    out << m_highlight << m_environment;
    line("lightCardinal", "\t", m_lights.size());
    for (const std::unique_ptr<ZenLight>& light : m_lights)
        out << static_cast<const ZenLight*>(light.get());
    line("lightOn", "\t\t", yesNo(m_lighting));
    line("textureOn", "\t", yesNo(m_texturing));
    line("dithering", "\t", yesNo(m_dithers));
    line("transparency", "\t", static_cast<unsigned int>(m_transparency));
    line("roleProducerAcc", "\t", yesNo(m_rolesFirst));
}

ZenScene::ZenScene(ZenIStream& in) : ZenActorClass(in)
{
    // The base class has already read this flag. It is kept across init() and then set again.
    const unsigned long doubleBuffered = doubleBuffer();
    init();
    ZenFrame::useDoubleBuffer(doubleBuffered);
    readSettings(in);
    // Reading may have stopped before any camera was made, but computeWorldScene() uses the
    // current camera without a check.
    if (m_cameras.empty())
        addDefaultCamera();
}

// Stops where a record is damaged so badly that the rest cannot be found.
void ZenScene::readSettings(ZenIStream& in)
{
    unsigned long cameras = 0, current = 0;
    if (!_ZenReadItem_(in, "cameraCardinal", cameras) || !_ZenReadItem_(in, "currentCamera", current))
        return;
    ZenCamera camera;
    // The number comes from the record and may be wrong, so the loop also ends when the stream
    // does or when an item is lacking.
    for (unsigned long i = 0; i < cameras && in.in() && !ZenIsLacking(in); ++i) {
        in >> camera;
        m_cameras.push_back(std::make_unique<ZenCamera>(camera));
        m_cameras.back()->setOwner(this);
    }
    if (m_cameras.empty())
        addDefaultCamera();
    // An index beyond the cameras that were really read falls back to the first: 5 with two
    // cameras gives 0.
    m_currentCamera = current < m_cameras.size() ? static_cast<unsigned int>(current) : 0;
    in >> m_porthole;
    if (!_ZenReadItemBoolean_(in, "zbuffer", m_zBuffer))
        return;

    ZenMakeUp* makeUp = nullptr;
    in >> makeUp;
    // Without a make-up in the record, the one that is already set stays.
    if (makeUp)
        m_focus = makeUp;
    makeUp = nullptr;
    in >> makeUp;
    if (makeUp)
        highlightMakeUp(makeUp);
    in >> m_environment;

    unsigned long lights = 0;
    if (!_ZenReadItem_(in, "lightCardinal", lights))
        return;
    for (unsigned long i = 0; i < lights && in.in() && !ZenIsLacking(in); ++i) {
        ZenLight* light = nullptr;
        in >> light;
        if (light)
            m_lights.emplace_back(light);
    }
    if (!_ZenReadItemBoolean_(in, "lightOn", m_lighting) || !_ZenReadItemBoolean_(in, "textureOn", m_texturing))
        return;
    // A lacking value is passed over here; unlike for the items around it, reading goes on.
    _ZenReadItemBoolean_(in, "dithering", m_dithers);
    unsigned long transparency = 0;
    if (!_ZenReadItem_(in, "transparency", transparency))
        return;
    m_transparency = ZenTransparencyType(transparency);
    _ZenReadItemBoolean_(in, "roleProducerAcc", m_rolesFirst);
}

ZenScene::ZenScene(const ZenScene& other) :
    ZenActorClass(other), m_currentCamera(other.m_currentCamera), m_environment(other.m_environment),
    m_focus(other.m_focus), m_highlight(other.m_highlight), m_inverseHighlight(other.m_inverseHighlight),
    m_redrawThreshold(other.m_redrawThreshold), m_zBuffer(other.m_zBuffer), m_lighting(other.m_lighting),
    m_texturing(other.m_texturing), m_dithers(other.m_dithers), m_rolesFirst(other.m_rolesFirst),
    m_transparency(other.m_transparency), m_gl(std::make_unique<ZenSceneGl>(this))
{
    for (const std::unique_ptr<ZenCamera>& camera : other.m_cameras) {
        // Empty slots are copied as empty slots, because m_currentCamera is an index into this
        // list and must still mean the same camera.
        m_cameras.push_back(camera ? std::make_unique<ZenCamera>(*camera) : nullptr);
        if (camera)
            m_cameras.back()->setOwner(this);
    }
    for (const std::unique_ptr<ZenLight>& light : other.m_lights)
        if (ZenLight* const own = light->copy())
            m_lights.emplace_back(own);
}
