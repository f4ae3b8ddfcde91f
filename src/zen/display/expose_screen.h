#pragma once

class ZenDirector;

// Has all programs draw their windows anew: for what was drawn over them and cannot be taken back.
void ZenExposeScreen(const ZenDirector* director);
