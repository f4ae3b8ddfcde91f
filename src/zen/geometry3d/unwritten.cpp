/*
 * Supplies do-nothing versions of the normal computations as weak symbols, so the program links
 * without full ones; a strong definition in another object file wins over the one here.
 */
#include <zen/face_set.h>
#include <zen/series.h>

// Whoever defines one of these for good takes its place.
#define ZEN_UNWRITTEN __attribute__((weak))

ZEN_UNWRITTEN unsigned long ZenVertexData::computeNormal(unsigned int, const Zen3dPoint*, const Zen4dPoint*,
                                                         const unsigned int*, Zen3dVector&)
{
    return 0;
}
ZEN_UNWRITTEN void ZenSeries::computeFacesNormals() {}
ZEN_UNWRITTEN void ZenSeries::computeVerticeNormals(const double) {}
ZEN_UNWRITTEN void ZenFaceSet::computeFacesNormals() {}
ZEN_UNWRITTEN void ZenFaceSet::computeVerticeNormals(const double) {}
