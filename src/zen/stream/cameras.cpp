/*
 * Writes a camera as a block of tagged fields and reads it back. Both directions use the same tags
 * in the same order, so a change to one needs the same change in the other. The reader collects
 * all values in local variables and touches the camera only after the closing brace, so a damaged
 * record leaves it unchanged.
 */
#include "stream/field.h"
#include "stream/items.h"

#include <zen/camera.h>
#include <zen/report.h>

namespace {

const char* answer(unsigned long yes)
{
    return yes ? "yes" : "no";
}

} // namespace

ZenOStream& ZenOStream::operator<<(const ZenCamera& camera)
{
    ZenLine(*this) << "camera {\n";
    deeper();
    ZenWriteField(*this, "perspective", answer(camera.perspective()));
    ZenWriteField(*this, "ratio", answer(camera.ratio()), "\t\t");
    ZenWriteField(*this, "position", camera.position());
    ZenWriteField(*this, "lookAt", camera.lookAt(), "\t\t");
    ZenWriteField(*this, "lookUp", camera.lookUp(), "\t\t");
    ZenWriteField(*this, "viewport", camera.viewport());
    ZenWriteField(*this, "nearDistance", camera.nearDistance());
    ZenWriteField(*this, "farDistance", camera.farDistance());
    shallower();
    ZenLine(*this) << "}\n";
    return *this;
}

ZenIStream& ZenIStream::operator>>(ZenCamera& camera)
{
    if (!ZenReadTag(*this, "camera", "ZenIStream : Not a camera object."))
        return *this;
    if (ZenReadSeparator(m_in) != '{') {
        ZenError("%s\n", "ZenIStream : Camera, bad begin separator.");
        return *this;
    }
    // The locals start with the camera's present values, and the fields are then read over them.
    unsigned long perspective = camera.perspective(), ratio = camera.ratio();
    Zen3dPoint eye = camera.position();
    Zen3dVector ahead = camera.lookAt(), up = camera.lookUp();
    Zen3dRect viewport = camera.viewport();
    float nearDistance = camera.nearDistance(), farDistance = camera.farDistance();
    if (!_ZenReadItemBoolean_(*this, "perspective", perspective) || !_ZenReadItemBoolean_(*this, "ratio", ratio) ||
        !ZenReadField(*this, "position", kBadData, eye) || !ZenReadField(*this, "lookAt", kBadData, ahead) ||
        !ZenReadField(*this, "lookUp", kBadData, up) || !ZenReadField(*this, "viewport", kBadData, viewport) ||
        !ZenReadField(*this, "nearDistance", kBadData, nearDistance) ||
        !ZenReadField(*this, "farDistance", kBadData, farDistance))
        return *this;
    nextItem();
    if (ZenReadEnd(m_in) != '}') {
        ZenError("%s\n", "## ZenIStream: Bad end separator (ZenCamera).");
        return *this;
    }

    // The file holds a direction, but this call takes the point to look at. An eye at (0, 0, 10)
    // with the direction (0, 0, -1) gives the point (0, 0, 9).
    camera.lookAt(eye, eye + ahead, up);
    camera.keepRatio(ratio);
    // Both projections are saved with the same viewport and distances, and only the flag tells
    // them apart.
    if (perspective)
        camera.perspective(viewport, nearDistance, farDistance);
    else
        camera.orthographic(viewport, nearDistance, farDistance);
    return *this;
}
