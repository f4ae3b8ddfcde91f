#pragma once

#include <array>

constexpr unsigned short kLights = 8; // every OpenGL has so many

// All that OpenGL holds of its lights and of the light around them. light.cpp lists the settings.
using ZenLightState = std::array<std::array<float, 4>, 11 * kLights + 3>;

ZenLightState ZenLightsOfGl();
void ZenSwitchOffLights();
