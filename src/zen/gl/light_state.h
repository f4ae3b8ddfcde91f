#pragma once

#include <array>

// All that OpenGL holds of its lights and of the light around them, listed in light.cpp and nowhere else.
using ZenLightState = std::array<std::array<float, 4>, 91>;

ZenLightState ZenLightsOfGl();
void ZenSwitchOffLights();

// Follows the lights from one redraw to the next.
class ZenLightHistory {
public:
    static constexpr int kBits = 58;

    // A bit for each value. When a value has changed since the last call, it has another bit than before.
    unsigned long settings();

private:
    ZenLightState m_last{};
    unsigned long m_odd = 0; // the values that have changed an odd number of times
};
