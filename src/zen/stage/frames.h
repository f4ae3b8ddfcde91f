#pragma once

class ZenStage;

// Frames stand above stages, and have windows and files of their own to look after. Defined with them.
void ZenSaveFrames(ZenStage* stage);
void ZenReadFrames(ZenStage* stage);  // those that have just come from a file
void ZenPlaceFrames(ZenStage* stage); // after the stage shows another part of its contents
