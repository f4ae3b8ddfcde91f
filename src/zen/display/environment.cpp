/*
 * Keeps the values of the light around a 3D scene as a resource of the director.
 */
#include <zen/director.h>
#include <zen/light.h>

ZenEnvironment::ZenEnvironment(ZenDirector* director, const ZenRGB& ambient, const float alpha, const float constant,
                               const float linear, const float quadratic, unsigned long localViewer,
                               unsigned long twoSided) :
    ZenResource(director, nullptr),
    m_ambient(ambient), m_alpha(alpha), m_constant(constant), m_linear(linear), m_quadratic(quadratic),
    m_localViewer(localViewer), m_twoSided(twoSided)
{
}

ZenEnvironment::~ZenEnvironment()
{
    // The factory has entered this object in the director's list, which must not go on naming a
    // deleted environment.
    director()->remove(this);
}

// An environment has no object in the X server: only OpenGL uses it.
void* ZenEnvironment::internal(const ZenCanvas*) const
{
    return nullptr;
}
