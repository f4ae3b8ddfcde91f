#pragma once

#include <unordered_map>
#include <vector>

class ZenActor;
class ZenMakeUp;
class ZenTexture;

// What a file has named so far. Both sides count alike, so that a number stands for the same object.

struct ZenOStreamNumbers {
    std::unordered_map<const ZenActor*, unsigned int> actors;
    std::unordered_map<const ZenMakeUp*, unsigned int> makeUps;
    std::unordered_map<const ZenTexture*, unsigned int> textures;
};

struct ZenIStreamNumbers {
    std::vector<ZenActor*> actors;
    std::vector<ZenMakeUp*> makeUps;
    std::vector<ZenTexture*> textures;
};
