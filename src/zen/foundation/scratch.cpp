/*
 * Lends out arrays for short-lived results, one static array per function. Two functions with the
 * same element type do not share theirs, so points and link points can be in use side by side.
 */
#include "foundation/scratch_array.h"

#include <zen/geometry2d.h>
#include <zen/geometry3d.h>
#include <zen/scratch.h>

Zen2dPoint* ZenAllocPoints(unsigned int count)
{
    // constinit demands that the array is initialised at compile time, so it is ready even for
    // constructors of static objects that run before main().
    static constinit ZenScratchArray<Zen2dPoint> points;
    return points.get(count);
}

Zen2dPoint* ZenAllocLinkPoints(unsigned int count)
{
    static constinit ZenScratchArray<Zen2dPoint> points;
    return points.get(count);
}

Zen3dPoint* ZenAlloc3dPoints(unsigned int count)
{
    static constinit ZenScratchArray<Zen3dPoint> points;
    return points.get(count);
}

Zen3dPoint* ZenAllocLink3dPoints(unsigned int count)
{
    static constinit ZenScratchArray<Zen3dPoint> points;
    return points.get(count);
}

unsigned int* ZenAllocIndex(unsigned int count)
{
    static constinit ZenScratchArray<unsigned int> indices;
    return indices.get(count);
}

float* ZenAllocFloat(unsigned int count)
{
    static constinit ZenScratchArray<float> values;
    return values.get(count);
}

void** ZenAllocInternalPointers(unsigned int count)
{
    static constinit ZenScratchArray<void*> pointers;
    return pointers.get(count);
}
