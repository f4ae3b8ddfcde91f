#pragma once

constexpr double kTiny = 1e-6; // smaller 3D lengths count as 0
