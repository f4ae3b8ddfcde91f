#include <display/fixture.h>

#include <zen/actor.h>
#include <zen/canvas.h>
#include <zen/engine.h>
#include <zen/makeup.h>
#include <zen/role.h>
#include <zen/stream.h>
#include <zen/table.h>

#include <gmock/gmock.h>

#include <sstream>

using testing::HasSubstr;

namespace {

// With a record that looks as if the engine ended earlier than it does.
class TrickyEngine : public ZenEngine {
public:
    using ZenEngine::ZenEngine;
    const char* className() const override { return "Tricky"; }
    void write(ZenOStream& out) const override
    {
        out.writeComments("not the end: }", 1);
        out << "neither }\\" << 3.5;
        out.out() << "{ inner }\n";
    }
};

} // namespace

class ActorRecordTest : public DisplayTest {
protected:
    static std::string save(const ZenActor& actor)
    {
        std::ostringstream text;
        ZenOStream out(text);
        actor.write(out);
        return text.str();
    }

    std::unique_ptr<ZenActor> load(const std::string& text)
    {
        std::istringstream stream(text);
        ZenIStream in(director.get(), stream);
        auto actor = std::make_unique<ZenActor>(in);
        rest.clear();
        in.nextItem();
        std::getline(stream, rest);
        return actor;
    }

    // What it prints belongs to the test.
    std::unique_ptr<ZenActor> loadDamaged(const std::string& text)
    {
        testing::internal::CaptureStdout();
        auto actor = load(text);
        messages = testing::internal::GetCapturedStdout();
        return actor;
    }

    void furnish(ZenActor& actor)
    {
        actor.setForeground(director->color("red", 0));
        actor.setLayer(4);
        actor.setSensitive(0);
        actor.setName("a \"quoted\" name");
        actor.setRole("Toggle");
        actor.setCallbackName(ZenGetKey("ok", 1));
        actor.setSecondaryCallbackName(ZenGetKey("help", 1));
        actor.setEngine(new TrickyEngine(&actor));
        actor.setAttachment(ZenRight, ZenFixed, 12);
        actor.setBalloonData("What it does", nullptr, ZenTop, 5);
    }

    std::string rest; // the line after the record
    std::string messages;
};

TEST_F(ActorRecordTest, APlainActorHasNoFurtherItems)
{
    const std::string text = save(ZenActor(director.get(), nullptr));
    EXPECT_THAT(text, testing::StartsWith("% ZenActor class\n"));
    EXPECT_THAT(text, testing::EndsWith("layer\t\t0\nproperties\t1011110000000000001100011000000\n"));
}

TEST_F(ActorRecordTest, EverythingComesBack)
{
    ZenRegisterEngine("Tricky", []() -> ZenEngine* { return new TrickyEngine(nullptr); });
    ZenActor actor(director.get(), nullptr);
    furnish(actor);
    actor.setSelected(1);
    actor.setFocus(1);

    const auto read = load(save(actor) + "next\n");
    EXPECT_EQ(rest, "next");
    EXPECT_EQ(read->makeUp(), actor.makeUp());
    EXPECT_EQ(read->layer(), 4);
    EXPECT_FALSE(read->isSensitive());
    EXPECT_FALSE(read->isSelected());
    EXPECT_TRUE(read->isFocus());
    EXPECT_STREQ(read->getName(), "a \"quoted\" name");
    EXPECT_EQ(read->getRole(), ZenGetRole("Toggle"));
    EXPECT_EQ(read->getCallbackName(), ZenGetKey("ok", 0));
    EXPECT_EQ(read->getSecondaryCallbackName(), ZenGetKey("help", 0));
    EXPECT_EQ(read->getAttachmentDistance(ZenRight), 12u);
    EXPECT_STREQ(read->getBalloonLabel(), "What it does");
    EXPECT_EQ(read->getBalloonLabelBitmapPosition(), ZenTop);
    EXPECT_EQ(read->getBalloonLabelBitmapSpace(), 5);
    ASSERT_NE(read->getEngine(), nullptr);
    EXPECT_EQ(read->getEngine()->target(), read.get());
}

// Its record is passed over, whatever it looks like.
TEST_F(ActorRecordTest, AnEngineThatNobodyKnowsIsLeftOut)
{
    class Unknown : public TrickyEngine {
    public:
        using TrickyEngine::TrickyEngine;
        const char* className() const override { return "Unknown"; }
    };
    ZenActor actor(director.get(), nullptr);
    furnish(actor);
    delete actor.getEngine();
    actor.setEngine(new Unknown(&actor));

    const auto read = loadDamaged(save(actor) + "next\n");
    EXPECT_EQ(messages, "Engine (Unknown) not found ...\n");
    EXPECT_EQ(read->getEngine(), nullptr);
    EXPECT_STREQ(read->getBalloonLabel(), "What it does");
    EXPECT_EQ(rest, "next");
}

TEST_F(ActorRecordTest, WhatWasTakenAwayIsNotAnnounced)
{
    ZenActor actor(director.get(), nullptr);
    const std::string plain = save(actor);
    furnish(actor);
    actor.setForeground(director->defaultForeground());
    actor.setLayer(0);
    actor.setSensitive(1);
    actor.setName(nullptr);
    actor.setRole("");
    actor.setCallbackName(nullptr);
    actor.setSecondaryCallbackName(nullptr);
    delete actor.getEngine();
    actor.setEngine(nullptr);
    actor.removeAttachments();
    actor.setBalloonData(nullptr, nullptr, ZenRight, 2);
    EXPECT_EQ(save(actor), plain);
}

TEST_F(ActorRecordTest, AFileCannotMakeALinkOfIt)
{
    std::string text = save(ZenActor(director.get(), nullptr));
    text.replace(text.find("101111"), 7, "1011111");
    EXPECT_FALSE(load(text)->getProperty(ZenLinkFlag));
}

// Cut short at any byte, or with any byte changed, it gives an actor that can be saved and read again.
TEST_F(ActorRecordTest, DamageAnywhereLeavesAnActorThatCanBeSaved)
{
    ZenActor actor(director.get(), nullptr);
    furnish(actor);
    const std::string text = save(actor);
    for (std::size_t at = 0; at < text.size(); ++at) {
        std::string changed = text;
        for (const char byte : {'1', '"', '{', ' '}) {
            changed[at] = byte;
            loadDamaged(changed);
        }
        const auto read = loadDamaged(text.substr(0, at));
        const auto again = load(save(*read) + "next\n");
        ASSERT_EQ(rest, "next") << "cut at " << at << ":\n" << save(*read);
    }
}
