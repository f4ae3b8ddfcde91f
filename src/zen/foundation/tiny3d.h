#pragma once

constexpr double kTiny = 1e-6; // lengths on the 3D side that are smaller count as 0
