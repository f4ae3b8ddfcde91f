#pragma once

#include <vector>

class ZenStage;

std::vector<ZenStage*> ZenEveryStage(); // of every director
