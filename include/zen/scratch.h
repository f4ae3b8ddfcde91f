#pragma once

class Zen2dPoint;
class Zen3dPoint;

// Process-wide arrays that spare drawing code an allocation for each call. Each has room for at least the count
// asked, keeps its contents when it grows, and is valid until the next call of the same function.

Zen2dPoint* ZenAllocPoints(unsigned int count);
Zen2dPoint* ZenAllocLinkPoints(unsigned int count); // for the routes of links alone
Zen3dPoint* ZenAlloc3dPoints(unsigned int count);
Zen3dPoint* ZenAllocLink3dPoints(unsigned int count);
unsigned int* ZenAllocIndex(unsigned int count);
float* ZenAllocFloat(unsigned int count);
void** ZenAllocInternalPointers(unsigned int count);
