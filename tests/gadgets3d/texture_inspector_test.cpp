/*
 * Checks the panel that edits the texture of an actor. The panel works on an actor of its own,
 * which shown() returns: changes reach its texture at once, and the inspected actor gets them when
 * apply is called. The tests find gadgets by their names in the layout, set a value and then run
 * the callback, in this order, because the callback works with the new value. What follows is read
 * from both actors, from the gadgets or from the texture written as text. An actor has to be
 * inspected before the texture of the panel can be read.
 */
#include "scene3d/world.h"

#include <zen/color_wheel.h>
#include <zen/combo_box.h>
#include <zen/dialog.h>
#include <zen/shape3d.h>
#include <zen/shape_set3d.h>
#include <zen/shapes.h>
#include <zen/slider.h>
#include <zen/stream.h>
#include <zen/texture_inspector.h>
#include <zen/thumb_wheel.h>

#include <gmock/gmock.h>

#include <regex>

namespace {

class TextureInspectorTest : public WorldTest {
protected:
    TextureInspectorTest() { theater->append(actor, 0); }

    template<class Gadget>
    Gadget* gadget(const char* name)
    {
        // A wrong name or type gives null and is reported with the name.
        auto* const found = dynamic_cast<Gadget*>(panel->object(name));
        EXPECT_TRUE(found) << name;
        return found;
    }

    // Calls the gadget's callback, as a change by the user does.
    void change(ZenActor* gadget) { gadget->getCallback()->activate(gadget); }
    // This and type hide the functions of the base class that send events. Here they work on a
    // gadget by its name, with no pointer or key involved.
    void click(const char* toggle)
    {
        panel->object(toggle)->invert();
        change(panel->object(toggle));
    }
    void type(const char* field, const char* text)
    {
        gadget<ZenTextField>(field)->setText(text);
        change(panel->object(field));
    }

    // The texture being edited, not that of the inspected actor, which may differ until apply.
    const ZenTexture* texture() { return panel->shown()->makeUp()->texture(); }

    Zen3dShape* actor = new Zen3dShape(director.get(), new ZenCube({{0, 0, 0}, {4, 2, 1}}), nullptr);
    ZenTextureInspector* panel = new ZenTextureInspector(director.get(), "Texture", 1);
};

} // namespace

TEST_F(TextureInspectorTest, EachGadgetOfItsLayoutWorksAndHasARole)
{
    for (const char* const name :
         {"name",       "texopen", "notexture", "mmodulate",     "mblend",     "mdecal",     "gdefault", "gplane",
          "gspherical", "geye",    "wrapu",     "wrapv",         "pux",        "puy",        "puz",      "pvx",
          "pvy",        "pvz",     "bcslider",  "qualityslider", "2dtx",       "2dty",       "2dcx",     "2dcy",
          "2dsxtfd",    "2dsytfd", "2drtfd",    "2drslider",     "2dsxslider", "2dsyslider", "dismiss",  "apply"}) {
        const ZenActor* const found = panel->object(name);
        // The first test stops at a name that the layout does not have, so it is reported instead
        // of being used as a null pointer.
        EXPECT_TRUE(found && found->getCallback() && found->getRole()) << name;
    }
}

TEST_F(TextureInspectorTest, AnActorIsShownWithTheValuesOfItsTexture)
{
    ASSERT_TRUE(panel->inspect(actor));
    EXPECT_TRUE(panel->object("notexture")->isInverted()); // the actor has no texture
    EXPECT_TRUE(panel->object("mmodulate")->isInverted());
    EXPECT_TRUE(panel->object("gdefault")->isInverted());
    EXPECT_STREQ(gadget<ZenComboBox>("name")->getText(), director->defaultImage()->name());
    // The actor is shown centred and scaled to fit: its longest side of 4 becomes 1.8, a factor of
    // 0.45, and the sides of 2 and 1 become 0.9 and 0.45.
    const Zen3dVolume box = panel->shown()->bbox3d(1);
    expectNear(box.origin, {-0.9f, -0.45f, -0.225f}, 0.001f);
    expectNear(box.corner(), {0.9f, 0.45f, 0.225f}, 0.001f);

    // Values that belong together differ, such as 2 and 3 for the scales, so two fields that were
    // mixed up would show in the list below.
    actor->setTexture(director->texture(ZenTextureSphereMap, director->image("brick.ppm", 1), ZenTextureBlend,
                                        {0, 0.5f, 0.5f}, 1, 0, 0.5f, {1, 2, 3}, {4, 5, 6}, 0.1f, 0.2f, 30, 2, 3, 0.4f,
                                        0.5f));
    panel->inspect(actor);
    EXPECT_FALSE(panel->object("notexture")->isInverted());
    EXPECT_TRUE(panel->object("mblend")->isInverted());
    EXPECT_FALSE(panel->object("mmodulate")->isInverted());
    EXPECT_TRUE(panel->object("gspherical")->isInverted());
    EXPECT_TRUE(panel->object("wrapu")->isInverted());
    EXPECT_FALSE(panel->object("wrapv")->isInverted());
    const struct {
        const char *field, *text;
    } fields[] = {{"name", "brick.ppm"}, {"pux", "1.000"}, {"pvz", "6.000"}, {"qualitytfd", "0.50"},
                  {"2dty", "0.20"},      {"2dcx", "0.40"}, {"2drtfd", "30"}, {"2dsytfd", "3.00"}};
    for (const auto& each : fields)
        EXPECT_STREQ(gadget<ZenTextField>(each.field)->getText(), each.text) << each.field;
    // The colour {0, 0.5, 0.5} is cyan, whose hue is 180 degrees.
    EXPECT_FLOAT_EQ(gadget<ZenThumbWheel>("bcslider")->angle(), 180);
    EXPECT_FLOAT_EQ(gadget<ZenThumbWheel>("2drslider")->angle(), 30);

    EXPECT_FALSE(panel->inspect(nullptr));
    EXPECT_FALSE(panel->shown());
    panel->update(); // the panel inspects no actor
    panel->apply();
}

TEST_F(TextureInspectorTest, WhatIsChangedReachesTheActorOnlyWhenApplied)
{
    panel->inspect(actor);
    // The button is on for an actor without a texture, so this click switches the texture on.
    click("notexture");
    click("mdecal");
    EXPECT_FALSE(panel->object("mmodulate")->isInverted());
    EXPECT_EQ(texture()->model(), ZenTextureDecal);
    click("mdecal"); // one of these buttons is always on
    EXPECT_TRUE(panel->object("mdecal")->isInverted());
    click("geye");
    EXPECT_EQ(texture()->generation(), ZenTextureEyeLinear);
    type("name", "wood.ppm");
    EXPECT_EQ(texture()->image(), director->image("wood.ppm", 1));

    // A rotation of 400 is out of range. It is refused, and the field goes back to the value still
    // in force.
    type("2drtfd", "400");
    EXPECT_EQ(texture()->rotation(), 0);
    EXPECT_STREQ(gadget<ZenTextField>("2drtfd")->getText(), "0");
    // A typed scale becomes the middle of the slider, which then reaches one to either side: 0
    // gives 2, 50 gives 3 and 100 gives 4.
    type("2dsxtfd", "3");
    auto* const width = gadget<ZenSlider>("2dsxslider");
    for (const auto& [value, scale] : {std::pair(100, 4.f), {0, 2.f}, {50, 3.f}}) {
        width->setValue(value);
        change(width);
        EXPECT_FLOAT_EQ(texture()->scaleU(), scale);
    }
    auto* const quality = gadget<ZenThumbWheel>("qualityslider");
    // A full turn stands for a quality of 1, so 90 degrees give 0.25.
    quality->setValue(90);
    change(quality);
    EXPECT_FLOAT_EQ(texture()->quality(), 0.25f);

    EXPECT_FALSE(actor->makeUp()->texture());
    panel->apply();
    // Both actors now use the same texture object, not two equal ones.
    EXPECT_EQ(actor->makeUp()->texture(), texture());
    EXPECT_TRUE(actor->isTextureOn());
    // The watch turns false when the actor is deleted, which shows that dismiss does not leave the
    // shown actor behind.
    const ZenWatch<ZenActor> shown(panel->shown());
    panel->dismiss();
    EXPECT_FALSE(shown);
    EXPECT_FALSE(panel->isShown());
}

TEST_F(TextureInspectorTest, AnImageThatIsChosenIsSeen)
{
    panel->inspect(actor);
    ASSERT_TRUE(panel->object("notexture")->isInverted());
    // Choosing an image is enough to switch the texture on, without a click on the button.
    type("name", "wood.ppm");
    EXPECT_FALSE(panel->object("notexture")->isInverted());
    EXPECT_TRUE(panel->shown()->isTextureOn());
    panel->apply();
    EXPECT_TRUE(actor->isTextureOn());
    EXPECT_EQ(actor->makeUp()->texture()->image(), director->image("wood.ppm", 1));
}

TEST_F(TextureInspectorTest, WhatIsAppliedUnchangedLooksAsBefore)
{
    auto* const table = new Zen3dShapeSet(director.get(), nullptr); // its parts have textures, but not the set
    ZenTexture* const wood = director->textureImage(director->defaultTexture(), director->image("wood.ppm", 1));
    table->addSeries(new ZenCube({{0, 0, 0}, {4, 2, 1}}), director->makeUpTexture(table->makeUp(), wood));
    theater->append(table, 0);
    panel->inspect(table);
    // The panel has to find the texture in the parts, or applying it unchanged would switch off
    // what was visible before.
    EXPECT_FALSE(panel->object("notexture")->isInverted());
    panel->apply();
    EXPECT_TRUE(table->isTextureOn());
    type("2drtfd", "30");
    panel->apply();
    EXPECT_TRUE(table->isTextureOn());

    panel->inspect(actor);
    panel->apply();
    EXPECT_TRUE(actor->isTextureOn()) << "a texture that it gets later would not be seen";
    // Unlike the choice of an image, a new rotation does not switch the texture on.
    type("2drtfd", "30"); // though "No texture" is on
    EXPECT_FALSE(panel->shown()->isTextureOn());
}

TEST_F(TextureInspectorTest, AMissingImageKeepsItsNameUntilAnotherIsChosen)
{
    const auto written = [this] {
        std::ostringstream out;
        ZenOStream(out) << texture();
        return out.str();
    };
    panel->inspect(actor);
    click("notexture");
    // Puts the name of an image that cannot be found in place of the line with the name. The dot
    // does not match a line end, so the other lines stay, and the result is read back as a
    // texture.
    std::istringstream text(std::regex_replace(written(), std::regex("name.*\\n"), "fileName \"leaf.ppm\"\n"));
    ZenIStream in(director.get(), text);
    ZenTexture* leaf;
    in >> leaf;
    actor->setTexture(leaf);
    panel->inspect(actor);
    // A change of something else must keep the name, or saving the actor would lose it.
    type("2drtfd", "30");
    EXPECT_THAT(written(), testing::HasSubstr("leaf.ppm"));
    type("name", "default");
    EXPECT_THAT(written(), testing::Not(testing::HasSubstr("leaf.ppm")));
}

TEST_F(TextureInspectorTest, AnActorMayBeEmptyOrDeletedMeanwhile)
{
    auto* const empty = new Zen3dShape(director.get(), new ZenSeries(Faces, 4, 0), nullptr);
    theater->append(empty, 0);
    ASSERT_TRUE(panel->inspect(empty));
    // Without points the actor has no size to divide by, so the scale has to stay at 1.
    EXPECT_FLOAT_EQ(panel->shown()->to3dWorld()->m[0][0], 1);
    // The panel still inspects this actor when it goes, and apply must notice that it is no longer
    // there.
    theater->remove(empty, 1);
    panel->apply();
    panel->inspect(actor);
    // Deleting the panel while it inspects an actor has to work, too.
    delete panel;
}

TEST_F(TextureInspectorTest, AMessageHasOneButton)
{
    std::string answers;
    // The message waits for an answer in its own event loop, so type below would not return by
    // itself. This function is called from that loop, notes the buttons and answers.
    panel->onExpose( // inside the event loop of the message
        [](ZenView*, const Zen2dRegion*, void* data) {
            for (ZenCast* const cast : ZenCast::all())
                if (auto* const message = dynamic_cast<ZenQuestionDialog*>(cast)) {
                    // The text is emptied first, because the function may run more than once. A
                    // button that is missing adds nothing, so "OK" alone means that there is just
                    // one.
                    auto& all = *static_cast<std::string*>(data) = "";
                    for (const char* const name : {"apply", "cancel"})
                        if (const auto* const button = dynamic_cast<ZenReliefLabel*>(message->object(name)))
                            all += button->label();
                    return message->apply();
                }
        },
        &answers);
    type("name", "no such image");
    EXPECT_EQ(answers, "OK");
}

TEST_F(TextureInspectorTest, WithoutItsLayoutItStaysEmpty)
{
    delete panel;
    // The layout is looked for along this path and not found, so the new panel has no gadgets. The
    // calls below must cope with that and with having no actor.
    director->setPath("/nowhere");
    panel = new ZenTextureInspector(director.get(), "Texture", 0);
    EXPECT_EQ(messages(), "## Can't find file 'edttex.zen' !.\n## Check your ZENHOME (or ZenPATH) variable.\n");
    EXPECT_FALSE(panel->inspect(actor));
    panel->update();
    panel->apply();
    panel->cbTransformer();
    panel->cbLoadImage();
    panel->dismiss();
}
