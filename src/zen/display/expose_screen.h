#pragma once

class ZenDirector;

// Makes all programs redraw their windows, to remove what was drawn across the screen.
void ZenExposeScreen(const ZenDirector* director);
