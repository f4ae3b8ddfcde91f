#pragma once

#include <zen/attributes.h>
#include <zen/geometry2d.h>

#include <string>
#include <vector>

class ZenActor;
class ZenCanvas;
class ZenMakeUp;
class ZenStage;

// A line, an area or a text that shows how an actor follows its window, in window coordinates. Equal marks look the
// same.
struct ZenMark {
    enum Kind { Line, Area, Text };

    void draw(const ZenCanvas* canvas) const;
    Zen2dRect box() const; // contains everything that draw() paints
    friend bool operator==(const ZenMark&, const ZenMark&) = default;

    Kind kind;
    const ZenMakeUp* makeUp;
    std::vector<Zen2dPoint> points; // a text has one, where its baseline starts
    std::string text;
};

struct ZenMarkMakeUps {
    const ZenMakeUp *marker, *spring, *line;
};

using ZenMarks = std::vector<ZenMark>;

void ZenAddFrameMarks(ZenMarks& marks, const ZenStage* stage, const ZenMakeUp* makeUp);
void ZenAddAttachmentMarks(ZenMarks& marks, const ZenStage* stage, const ZenActor* actor,
                           const ZenMarkMakeUps& makeUps);

// An arrow head marks the end of the fixed part of an attachment. Returns the side of the actor whose arrow head is at
// a point of the window, or ZenNowhere.
ZenPosition ZenArrowHeadUnder(const Zen2dPoint& point, const ZenStage* stage, const ZenActor* actor);
