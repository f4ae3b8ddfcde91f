/*
 * Writes cameras to text, reads them back and compares the texts, then damages one word at a time
 * and expects a message and an untouched camera. Both tests compare cameras through recordOf, so
 * two cameras count as equal when their records are equal.
 */
#include "geometry3d/records.h"

#include <zen/camera.h>

namespace {

std::string recordOf(const ZenCamera& camera)
{
    std::ostringstream text;
    ZenOStream out(text);
    out.deeper();
    out << camera;
    return text.str();
}

const std::string kDefault = "\tcamera {\n"
                             "\t\tperspective\tno\n"
                             "\t\tratio\t\tyes\n"
                             "\t\tposition\t0 0 1\n"
                             "\t\tlookAt\t\t0 0 -1\n"
                             "\t\tlookUp\t\t0 1 0\n"
                             "\t\tviewport\t-1 -1 2 2 \n"
                             "\t\tnearDistance\t-10\n"
                             "\t\tfarDistance\t10\n"
                             "\t}\n";

TEST(CameraRecord, ComesBackAsItWas)
{
    ZenCamera camera, read;
    EXPECT_EQ(recordOf(camera), kDefault);
    camera.lookAt({4, 0, 0}, {1, 0, 0}, {0, 0, 1});
    camera.keepRatio(0);
    camera.perspective({-1, 0, 3, 2}, 0.5f, 8);
    // A comment line, two records and a plain word follow each other, so each read has to stop
    // right after its closing brace for the next one to find its beginning.
    Reading text("% cameras\n" + recordOf(camera) + kDefault + "end");
    text.in() >> read;
    EXPECT_EQ(recordOf(read), recordOf(camera));
    text.in() >> read;
    EXPECT_EQ(recordOf(read), kDefault);
    EXPECT_EQ(text.rest(), "end");
}

TEST(CameraRecord, LeavesTheCameraAloneWhenItIsDamaged)
{
    const struct {
        const char *word, *damage, *message;
    } cases[] = {
        {"camera", "light", "ZenIStream : Not a camera object. (camera light)\n"},
        {"{", "[", "ZenIStream : Camera, bad begin separator.\n"},
        {"yes", "perhaps", "## ZenIStream: Definition error (bool).\n"},
        {"lookAt", "lookUp", "ZenIStream : Bad data. (lookAt lookUp)\n"},
        {"-1 -1", "-1 x", "ZenIStream : Bad data. (nearDistance )\n"},
        {"}", "", "## ZenIStream: Bad end separator (ZenCamera).\n"},
    };
    for (const auto& c : cases) {
        std::string text = kDefault;
        // Replaces the first match. "-1 -1" is found in the viewport, since the -1 of lookAt is
        // followed by a line break.
        text.replace(text.find(c.word), std::string(c.word).size(), c.damage);
        ZenCamera camera;
        // Unlike the default camera, so that a reset or a half-finished read shows in the
        // comparison.
        camera.lookAt(5, 10, 20, 30);
        const std::string before = recordOf(camera);
        EXPECT_EQ(printedBy([&] { Reading(text).in() >> camera; }), c.message);
        EXPECT_EQ(recordOf(camera), before) << c.message;
    }
}

} // namespace
