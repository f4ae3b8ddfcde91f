#pragma once

#include <vector>

class ZenActor;
class ZenStage;

// Frames stand above stages, and have windows and files of their own to look after. Defined with them.
void ZenSaveFrames(ZenStage* stage);
void ZenReadFrames(const std::vector<ZenActor*>& actors); // those among them
void ZenPlaceFrames(ZenStage* stage);                     // after the stage shows another part of its contents
