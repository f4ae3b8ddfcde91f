#pragma once

#include <initializer_list>
#include <vector>

class ZenActor;
class ZenStage;
class ZenView;

// What stages ask of frames, which have windows and files of their own. The folder menus/ defines these functions.
bool ZenIsInFrame(const ZenView* window, const ZenActor* frame); // at any depth
void ZenSaveFrames(ZenStage* stage);
void ZenReadFrames(const std::vector<ZenActor*>& actors); // reads the files of the frames among these actors
void ZenPlaceFrames(ZenStage* stage);                     // after the stage shows another part of its contents

// Tells the windows of frames about their new sizes. This comes last, because it calls hooks. Returns false if a hook
// has closed the stage.
bool ZenTellFrames(ZenStage* stage);

// Shows the windows of frames if their layers are visible, and stacks them in the order of the actors. `moved` are the
// actors that have changed their places in this order.
void ZenArrangeFrames(ZenStage* stage, std::initializer_list<const ZenActor*> moved);
