/*
 * Checks how an actor's attachments to the sides of its window move and resize it, how distances
 * and masks are kept, and how attachments are written and read. The resizing cases share one actor
 * and call the layout function directly, so no window is needed. The other tests set attachments
 * and read them back.
 */
#include "stage/attachments.h"

#include <display/fixture.h>

#include <zen/actor.h>
#include <zen/stream.h>

#include <sstream>

namespace {

struct Attachment {
    ZenPosition side;
    ZenActorAttachment kind;
    // Elastic entries in the table leave this out.
    unsigned long distance = 0;
};

} // namespace

class AttachmentsTest : public DisplayTest {
protected:
    ZenActor actor{director.get(), nullptr};
};

// The window grows from 400 x 300 to 800 x 600.
TEST_F(AttachmentsTest, AnActorFollowsTheWindowByItsSides)
{
    const Zen2dRect old(100, 60, 50, 30);
    // The gaps at first are 100 on the left and 400 - 100 - 50 = 250 on the right. A fixed part
    // keeps its size and an elastic part doubles: 20 fixed on the left leaves 80, hence 20 + 160 =
    // 180. On the right, 50 + 2 * 200 = 450 leaves x = 800 - 450 - 50 = 300. A width never falls
    // below 1.
    struct {
        const char* what;
        std::vector<Attachment> attachments;
        Zen2dRect expected;
    } const cases[] = {
        {"free", {}, old},
        {"fixed on the left", {{ZenLeft, ZenFixed, 100}}, old},
        {"elastic on the left", {{ZenLeft, ZenElastic}}, {200, 60, 50, 30}},
        {"both on the left", {{ZenLeft, ZenFixedAndElastic, 20}}, {180, 60, 50, 30}},
        {"fixed on the right", {{ZenRight, ZenFixed, 20}}, {730, 60, 50, 30}},
        {"both on the right", {{ZenRight, ZenFixedAndElastic, 50}}, {300, 60, 50, 30}},
        {"fixed on both sides, of one width", {{ZenLeft, ZenFixed, 100}, {ZenRight, ZenFixed, 250}}, old},
        {"as wide as the window",
         {{ZenLeft, ZenFixed, 10}, {ZenRight, ZenFixed, 10}, {ZenHorizontal, ZenElastic}},
         {10, 60, 780, 30}},
        {"no room left", {{ZenRight, ZenFixed, 790}, {ZenHorizontal, ZenElastic}}, {100, 60, 1, 30}},
        {"at the bottom", {{ZenBottom, ZenFixed, 0}}, {100, 570, 50, 30}},
        {"higher", {{ZenTop, ZenElastic}, {ZenBottom, ZenElastic}, {ZenVertical, ZenElastic}}, {100, 120, 50, 60}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        // The actor is shared by the cases, so the attachments of the one before must go.
        actor.removeAttachments();
        for (const Attachment& a : c.attachments)
            actor.setAttachment(a.side, a.kind, a.distance);
        Zen2dRect rect = old;
        _ZenResizeByAttachments_(&actor, 2, 2, old, rect, {0, 0, 800, 600});
        EXPECT_EQ(rect, c.expected);
    }
}

TEST_F(AttachmentsTest, AnElasticSideRemembersItsDistance)
{
    actor.setAttachment(ZenLeft, ZenFixed, 12);
    // The 99 is ignored and 12 stays; taking the attachment away is what clears it.
    actor.setAttachment(ZenLeft, ZenElastic, 99);
    EXPECT_EQ(actor.getAttachmentDistance(ZenLeft), 12u);
    actor.setAttachment(ZenLeft, ZenNotAttached, 0);
    EXPECT_EQ(actor.getAttachmentDistance(ZenLeft), 0u);

    // Starts with a bit set to show that bits are added to the mask and those already there are
    // kept.
    unsigned short mask = 1;
    EXPECT_EQ(ZenComputeAttachs(&actor, mask), 0u);
    EXPECT_EQ(mask, 1);
    actor.setAttachment(ZenRight, ZenFixed, 0);
    actor.setAttachment(ZenVertical, ZenElastic, 0);
    EXPECT_EQ(ZenComputeAttachs(&actor, mask), 1u);
    EXPECT_EQ(mask, 1 + 8 + 64);
}

TEST_F(AttachmentsTest, AreSavedInOneLine)
{
    actor.setAttachment(ZenLeft, ZenFixed, 10);
    actor.setAttachment(ZenRight, ZenElastic, 0);
    std::stringstream text;
    ZenOStream out(text);
    actor.saveAttachments(out);
    // A distance follows the kind just for the fixed side: 1 10 is the left one, 2 the elastic
    // right one.
    EXPECT_EQ(text.str(), "attachments\t1 10, 0, 2, 0, 0, 0\n");

    ZenActor other(director.get(), nullptr);
    // Reading must also remove attachments that the line does not have.
    other.setAttachment(ZenTop, ZenFixed, 5);
    ZenIStream in(director.get(), text);
    other.readAttachments(in);
    EXPECT_EQ(other.getAttachmentDistance(ZenLeft), 10u);
    EXPECT_EQ(other.getAttachment(ZenTop), ZenNotAttached);
    EXPECT_EQ(other.getAttachment(ZenRight), ZenElastic);
}
