#pragma once

#include <zen/engine.h>

// Gives an engine that is read the period that it was saved with: 0 keeps its own. Its run() might pass the period on,
// as that of a set does to all its engines, so only the timer's is called.
inline void ZenSetPeriod(ZenEngine& engine, int milliseconds)
{
    engine.ZenTimer::run(0, milliseconds);
    engine.ZenTimer::suspend();
}
