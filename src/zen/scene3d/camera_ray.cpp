/*
 * Turns a window pixel into a ray, either in device coordinates or, through the camera's axes and
 * viewport, in the scene.
 */
#include <zen/camera.h>
#include <zen/report.h>

#include "foundation/unit3d.h"

void ZenCamera::spawnRay(long x, long y, Zen3dPoint& origin, Zen3dVector& direction, unsigned long canonical) const
{
    if (!m_owner) {
        ZenError("ZenCamera::spawnRay: The camera must be connected to a scene.\n");
        return;
    }
    Zen3dPoint pixel(static_cast<float>(x), static_cast<float>(y), 0);
    m_owner->windowToDevice().apply(pixel);
    if (canonical) {
        origin = {pixel.x, pixel.y, 0};
        direction = {0, 0, -1};
        return;
    }

    const Zen3dVector ahead = lookAt(), right = ZenUnitVector(ahead.cross(lookUp()));
    const Zen3dVector up = ZenUnitVector(right.cross(ahead));
    // Device places from -1 to 1 spread over the viewport.
    const Zen3dVector across = right * (m_viewport.x + m_viewport.w * (pixel.x + 1) / 2) +
                               up * (m_viewport.y + m_viewport.h * (pixel.y + 1) / 2);
    // Perspective rays start at the eye, orthographic ones side by side. A perspective direction
    // reaches to the near plane, so its length is not 1.
    origin = m_perspective ? position() : position() + across;
    direction = m_perspective ? ZenUnitVector(ahead) * m_nearDistance + across : ahead;
}
