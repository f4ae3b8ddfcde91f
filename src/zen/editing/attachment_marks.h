#pragma once

#include <zen/attributes.h>
#include <zen/geometry2d.h>

#include <string>
#include <vector>

class ZenActor;
class ZenCanvas;
class ZenMakeUp;
class ZenStage;

// What shows how an actor follows its window, in the coordinates of the window. Equal marks look the same.
struct ZenMark {
    enum Kind { Line, Area, Text };

    void draw(const ZenCanvas* canvas) const;
    Zen2dRect box() const; // around all that it covers
    friend bool operator==(const ZenMark&, const ZenMark&) = default;

    Kind kind;
    const ZenMakeUp* makeUp;
    std::vector<Zen2dPoint> points; // of a text, where its baseline starts
    std::string text;
};

struct ZenMarkMakeUps {
    const ZenMakeUp *marker, *spring, *line;
};

using ZenMarks = std::vector<ZenMark>;

void ZenAddFrameMarks(ZenMarks& marks, const ZenStage* stage, const ZenMakeUp* makeUp);
void ZenAddAttachmentMarks(ZenMarks& marks, const ZenStage* stage, const ZenActor* actor,
                           const ZenMarkMakeUps& makeUps);

// The side of the actor whose arrow head, where its fixed part ends, holds a point of the window; ZenNowhere for none.
ZenPosition ZenArrowHeadUnder(const Zen2dPoint& point, const ZenStage* stage, const ZenActor* actor);
