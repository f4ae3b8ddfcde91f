/*
 * Sends lights and the environment to OpenGL's fixed lighting, and reads that state back. Each
 * kind of light first runs ZenLight::render3d(), which sets colours, attenuation and cone and
 * enables the light, and then adds the position that tells the kinds apart. OpenGL transforms
 * positions and spot directions by the modelview matrix of the moment, so the camera's matrix must
 * be in place before. ZenLightsOfGl() takes a snapshot that can be compared with another one.
 */
#include "display/gl_side.h"
#include "gl/light_state.h"

#include <zen/light.h>
#include <zen/report.h>

#include <algorithm>

#include <GL/gl.h>

namespace {

// What is set here, and what applications may set in calls of their own.
// clang-format off
constexpr GLenum kOfLights[] = {
    GL_POSITION, GL_SPOT_DIRECTION, GL_AMBIENT, GL_DIFFUSE, GL_SPECULAR, GL_SPOT_EXPONENT, GL_SPOT_CUTOFF,
    GL_CONSTANT_ATTENUATION, GL_LINEAR_ATTENUATION, GL_QUADRATIC_ATTENUATION};
constexpr GLenum kOfEnvironment[] = {GL_LIGHT_MODEL_AMBIENT, GL_LIGHT_MODEL_LOCAL_VIEWER, GL_LIGHT_MODEL_TWO_SIDE};
// clang-format on

void place(unsigned short number, const Zen3dPoint& position)
{
    // The last value, 1, makes this a point in space, so that attenuation applies.
    const float values[] = {position.x, position.y, position.z, 1};
    glLightfv(GL_LIGHT0 + number, GL_POSITION, values);
}

} // namespace

unsigned long ZenLight::render3d(const unsigned short& number, const ZenScene*)
{
    // Returns before any OpenGL call, since GL_LIGHT0 + 8 may not name a light. The valid numbers
    // are 0 to 7.
    if (number >= kLights)
        return static_cast<unsigned long>(
            ZenError("ZenLight::render3d : Number of lights can't exceed %d \n", kLights));

    const GLenum light = GL_LIGHT0 + number;
    const ZenRGB rgb = color();
    const float values[] = {rgb.red, rgb.green, rgb.blue, intensity()};
    glLightfv(light, GL_DIFFUSE, values);
    glLightfv(light, GL_SPECULAR, values);

    // Values are limited: OpenGL would refuse one that is out of range, and keep that of the previous light.
    if (const ZenEnvironment* environment = ZenGlSide::environment()) {
        glLightf(light, GL_CONSTANT_ATTENUATION, std::max(environment->constantAttenuation(), 0.f));
        glLightf(light, GL_LINEAR_ATTENUATION, std::max(environment->linearAttenuation(), 0.f));
        glLightf(light, GL_QUADRATIC_ATTENUATION, std::max(environment->quadraticAttenuation(), 0.f));
    }
    const Zen3dVector towards = direction();
    const float spot[] = {towards.x, towards.y, towards.z};
    glLightfv(light, GL_SPOT_DIRECTION, spot);
    // OpenGL accepts 0 to 90, or exactly 180 for light in all directions. So 120 becomes 90, and
    // 200 becomes 180.
    glLightf(light, GL_SPOT_CUTOFF, cutOff() >= 180 ? 180 : std::clamp(static_cast<float>(cutOff()), 0.f, 90.f));
    glLightf(light, GL_SPOT_EXPONENT, std::clamp(concentration(), 0.f, 128.f));
    glEnable(light);
    return 1;
}

unsigned long ZenPointLight::render3d(const unsigned short& number, const ZenScene* scene)
{
    if (!ZenLight::render3d(number, scene))
        return 0;
    place(number, position());
    return 1;
}

unsigned long ZenDirectionalLight::render3d(const unsigned short& number, const ZenScene* scene)
{
    if (!ZenLight::render3d(number, scene))
        return 0;
    const Zen3dVector from = direction();
    // With 0 as the last value, OpenGL takes the vector as the direction to an infinitely distant
    // light and ignores attenuation.
    const float infinitelyFar[] = {from.x, from.y, from.z, 0};
    glLightfv(GL_LIGHT0 + number, GL_POSITION, infinitelyFar);
    return 1;
}

unsigned long ZenSpotLight::render3d(const unsigned short& number, const ZenScene* scene)
{
    if (!ZenLight::render3d(number, scene))
        return 0;
    place(number, position());
    return 1;
}

unsigned long ZenEnvironment::render3d(const ZenScene*)
{
    const float ambient[] = {m_ambient.red, m_ambient.green, m_ambient.blue, m_alpha};
    glLightModelfv(GL_LIGHT_MODEL_AMBIENT, ambient);
    glLightModeli(GL_LIGHT_MODEL_LOCAL_VIEWER, m_localViewer != 0);
    glLightModeli(GL_LIGHT_MODEL_TWO_SIDE, m_twoSided != 0);
    return 1;
}

ZenLightState ZenLightsOfGl()
{
    static_assert(std::tuple_size_v<ZenLightState> == kLights * (std::size(kOfLights) + 1) + std::size(kOfEnvironment));
    // Starts with zeros, because many settings fill fewer than four floats. Otherwise two
    // snapshots of the same state could differ.
    ZenLightState state{};
    auto next = state.begin();
    // The eight lights follow each other within each setting: GL_DIFFUSE, at index 3 of the list,
    // is stored for light 2 at 3 * 8 + 2 = 26.
    for (const GLenum setting : kOfLights)
        for (GLenum light = 0; light < kLights; ++light)
            glGetLightfv(GL_LIGHT0 + light, setting, next++->data());
    // Here the name of a light asks whether it is enabled.
    for (GLenum light = 0; light < kLights; ++light)
        glGetFloatv(GL_LIGHT0 + light, next++->data());
    for (const GLenum setting : kOfEnvironment)
        glGetFloatv(setting, next++->data());
    return state;
}

void ZenSwitchOffLights()
{
    for (GLenum light = 0; light < kLights; ++light)
        glDisable(GL_LIGHT0 + light);
}
