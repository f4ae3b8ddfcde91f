// Lights, and the settings of how a scene draws.

#include "gl/scene_gl.h"

#include <zen/report.h>
#include <zen/scene.h>
#include <zen/texture.h>

#include <algorithm>
#include <utility>

// Rendering under way is ended first, so that the redraw begins with the new setting. A scene
// without a theater just keeps the setting, as redraw() then does nothing.
void ZenScene::applySetting()
{
    endRendering();
    redraw();
}

template<class Value>
void ZenScene::changeSetting(Value& member, Value value)
{
    // Setting the same value again costs no redraw. Flags are compared as numbers, so 2 after 1
    // counts as a change although both mean on.
    if (value == member)
        return;
    member = value;
    applySetting();
}

void ZenScene::add(ZenLight* light)
{
    const auto isThis = [=](const std::unique_ptr<ZenLight>& other) { return other.get() == light; };
    // The scene takes ownership of the light. The same pointer held twice would be deleted twice.
    if (std::any_of(m_lights.begin(), m_lights.end(), isThis))
        return;
    m_lights.emplace_back(light);
    applySetting();
}

void ZenScene::remove(ZenLight* light)
{
    const auto isThis = [=](const std::unique_ptr<ZenLight>& other) { return other.get() == light; };
    const auto place = std::find_if(m_lights.begin(), m_lights.end(), isThis);
    if (place != m_lights.end()) {
        (void)place->release();
        // The pointer has been released just before, so erasing its place does not delete the
        // light; it belongs to the caller again.
        m_lights.erase(place);
    }
    applySetting();
}

ZenLight* ZenScene::getLight(unsigned short number) const
{
    // Numbers begin at 0. A number past the end gives null.
    return number < m_lights.size() ? m_lights[number].get() : nullptr;
}

void ZenScene::removeLights(unsigned long del)
{
    // Without del, the lights are handed back to their owners: clear() then finds only empty
    // pointers. With del, clear() deletes the lights.
    if (!del)
        for (std::unique_ptr<ZenLight>& light : m_lights)
            (void)light.release();
    m_lights.clear();
    applySetting();
}

void ZenScene::allowLighting(unsigned long on)
{
    changeSetting(m_lighting, on);
}

void ZenScene::allowTexture(unsigned long on)
{
    changeSetting(m_texturing, on);
}

void ZenScene::dither(unsigned long on)
{
    changeSetting(m_dithers, on);
}

void ZenScene::setTransparencyType(ZenTransparencyType type)
{
    changeSetting(m_transparency, type);
}

void ZenScene::environment(ZenEnvironment* environment)
{
    if (environment == m_environment)
        return;
    m_environment = environment;
    // Unlike changeSetting(), this leaves the redraw to the caller; so does useZBuffer().
    endRendering();
}

void ZenScene::useZBuffer(unsigned long on)
{
    if (on == m_zBuffer)
        return;
    m_zBuffer = on;
    endRendering();
}

void ZenScene::setInteractiveMode(ZenInteractiveMode mode)
{
    m_interactive = mode;
    // The pen gets only the wire-frame bit; the whole mode stays in m_interactive.
    m_gl->pen.wireFrame = mode & ZenDrawWireFrame;
}

void ZenScene::setActiveRotationAxis(ZenPosition axis)
{
    // The new axis is stored in any case, but the picture is drawn again only if the axis differs
    // from the old one.
    if (std::exchange(m_rotationAxis, axis) != axis)
        redraw();
}

unsigned long ZenScene::renderTexture() const
{
    return m_gl->pen.texturing;
}

unsigned long ZenScene::renderTextureCoordinate(const ZenMakeUp* makeUp) const
{
    // The answer is no when texturing is off, when there is no make-up, or when the make-up has no
    // texture.
    const ZenTexture* const texture = renderTexture() && makeUp ? makeUp->texture() : nullptr;
    return texture && texture->generation() == ZenTextureFromGeometry;
}

void ZenScene::startPerformanceMeter()
{
    m_meterStarted = m_counts = 1;
    // Counting begins at zero with each start, so the number printed at the stop covers only the
    // time between the two calls.
    m_gl->triangles = 0;
}

void ZenScene::stopPerformanceMeter()
{
    m_meterStarted = m_counts = 0;
    ZenPrint("--->>>>> Triangles : %d \n", static_cast<int>(m_gl->triangles));
}

unsigned long ZenScene::trianglesPerFrame() const
{
    return static_cast<unsigned long>(ZenError("## ZenScene::trianglesPerFrame: Not implemented yet.\n"));
}

unsigned long ZenScene::trianglesPerSecond() const
{
    return static_cast<unsigned long>(ZenError("## ZenScene::trianglesPerSecond: Not implemented yet.\n"));
}
