#pragma once

#include <initializer_list>
#include <vector>

class ZenActor;
class ZenStage;
class ZenView;

// Frames stand above stages, and have windows and files of their own to look after. Defined with them.
bool ZenIsInFrame(const ZenView* window, const ZenActor* frame); // at any depth
void ZenSaveFrames(ZenStage* stage);
void ZenReadFrames(const std::vector<ZenActor*>& actors); // those among them
void ZenPlaceFrames(ZenStage* stage);                     // after the stage shows another part of its contents

// Their windows hear of new sizes when all else is done, since hooks run then. False when these closed the stage.
bool ZenTellFrames(ZenStage* stage);

// Their windows are shown with their layers, and in the order of the actors. Those given have changed their places.
void ZenArrangeFrames(ZenStage* stage, std::initializer_list<const ZenActor*> moved);
