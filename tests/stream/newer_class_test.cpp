/*
 * Checks that a class which reads more fields than an older file contains gets defaults without
 * disturbing what follows. The fixture saves two lamps and a box once, then empties the stage. For
 * each field type a test puts a reader into the static hook of Lamp and reads the saved text
 * again, so that the hook runs at the end of each lamp, where the file has nothing for it. The
 * helpers then check the value, the absence of messages and the actors behind.
 */
#include <stage/fixture.h>

#include <zen/camera.h>
#include <zen/engine.h>
#include <zen/face_set.h>
#include <zen/file_bitmap.h>
#include <zen/image.h>
#include <zen/light.h>
#include <zen/series.h>
#include <zen/text.h>
#include <zen/texture.h>

#include <functional>
#include <sstream>

namespace {

// An application's actor. Its next version reads more fields than this one has written.
class Lamp : public ZenActorClass<Lamp, ZenActor> {
public:
    Lamp(ZenDirector* director, unsigned long watts) : ZenActorClass(director, nullptr), watts(watts) {}
    Lamp(const Lamp&) = default;
    // The order must be that of write: first the part of ZenActor, then the watts. The hook comes
    // last because it stands for fields added at the end.
    explicit Lamp(ZenIStream& in) : ZenActorClass(in)
    {
        in >> watts;
        readMore(in);
    }
    ~Lamp() override { leaveContainer(); }

    void write(ZenOStream& out) const override
    {
        ZenActor::write(out);
        out.writeComments("Lamp class", 1);
        out << watts;
    }

    unsigned long watts = 0;

    // Must be set before a lamp is read, since calling an empty std::function throws.
    static inline std::function<void(ZenIStream&)> readMore;
};

const ZenClassRegistration<Lamp> registration("Lamp", "ZenActor");

class NewerClassTest : public StageTest {
protected:
    NewerClassTest()
    {
        // One lamp is followed by another lamp and the other by a box, so the missing field is
        // tried before both kinds of neighbour.
        for (const unsigned long watts : {40, 60})
            stage->append(new Lamp(director.get(), watts), 0);
        addBox({1, 2, 30, 40});
        std::ostringstream text;
        stage->save(text);
        m_text = text.str();
        // The tests start with an empty stage and have just the text.
        stage->empty(1);
    }

    void read(const std::string& text)
    {
        std::istringstream file(text);
        stage->read(file, -1);
    }

    // The field has its default after reading, without a message, and the actors behind the lamp are there.
    template<class Value>
    void expectDefault(const char* what, const Value& value, const std::function<void(ZenIStream&, Value&)>& readField)
    {
        SCOPED_TRACE(what);
        int isDefault = 0;
        // The hook refers to locals of this call and stays set after it returns, so each further
        // reading has to install its own hook first.
        Lamp::readMore = [&](ZenIStream& in) {
            Value field = value;
            readField(in, field);
            // The comparison goes through text, because not every type used here needs an equality
            // operator. Both lamps add one, hence the 2 expected below.
            isDefault += textOf(field) == textOf(value);
        };
        read(m_text);
        EXPECT_EQ(messages(), "");
        EXPECT_EQ(isDefault, 2);
        unsigned int count;
        // The array belongs to the caller, while the actors in it stay with the stage.
        const std::unique_ptr<ZenActor*[]> actors(stage->objects(count));
        ASSERT_EQ(count, 3u);
        // The watts of the second lamp would be wrong if the first one had read too far.
        EXPECT_EQ(static_cast<Lamp*>(actors[1])->watts, 60u);
        EXPECT_EQ(static_cast<TestActor*>(actors[2])->rect, Zen2dRect(1, 2, 30, 40));
        stage->empty(1);
    }
    template<class Value>
    void expectDefault(const char* what, const Value& value)
    {
        expectDefault<Value>(what, value, [](ZenIStream& in, Value& field) { in >> field; });
    }
    template<class Object> // a pointer that nobody has set is null afterwards
    void expectNone(const char* what)
    {
        expectDefault<Object*>(what, nullptr, [](ZenIStream& in, Object*& field) {
            // An address that is not null and points to nothing shows whether the reader really
            // stores null or leaves the pointer alone. It must not be followed.
            field = reinterpret_cast<Object*>(8);
            in >> field;
        });
    }

    template<class ReadField> // which returns something that converts to false
    void expectNothing(const char* what, ReadField readField)
    {
        // The double negation turns pointers, references and sizes into 0 or 1, and 0 is the
        // default to be found.
        expectDefault<unsigned long>(what, 0, [=](ZenIStream& in, unsigned long& field) { field = !!readField(in); });
    }
    // The result is used without a check, so a missing shape has to arrive as an object without
    // vertices and not as null. The unique_ptr then deletes it.
    template<class Shape>
    static unsigned int verticesOf(ZenIStream& in)
    {
        Shape* shape;
        in >> shape;
        return std::unique_ptr<Shape>(shape)->vertexCardinal();
    }

    template<class Value>
    static std::string textOf(const Value& value)
    {
        std::ostringstream text;
        ZenOStream out(text);
        // Pointers are printed directly, as addresses except for text, because the object behind
        // one may not exist.
        if constexpr (std::is_pointer_v<Value>)
            text << value;
        else
            out << value;
        return text.str();
    }

    std::string m_text;
};

TEST_F(NewerClassTest, FindsDefaultsInOlderFiles)
{
    ZenDirector* const d = director.get();
    expectDefault<short>("short", -7);
    expectDefault<unsigned short>("unsigned short", 7);
    expectDefault("int", -7);
    expectDefault("unsigned int", 7u);
    expectDefault("long", -7l);
    expectDefault("unsigned long", 7ul);
    expectDefault("float", 0.5f);
    expectDefault("double", 0.25);
    expectDefault<const char*>("text", "lit");
    expectDefault("position", ZenPosition(ZenTop | ZenLeft));
    expectDefault("point", Zen2dPoint(1, 2));
    expectDefault("rectangle", Zen2dRect(1, 2, 3, 4));
    expectDefault("point in space", Zen3dPoint(1, 2, 3));
    expectDefault("rational point", Zen4dPoint(1, 2, 3, 4));
    expectDefault("vector", Zen3dVector(1, 2, 3));
    expectDefault("area", Zen3dRect(1, 2, 3, 4));
    expectDefault("volume", Zen3dVolume({1, 2, 3}, {4, 5, 6}));
    expectDefault("matrix", Zen3dMatrix(1ul));
    expectDefault("colour values", ZenRGB(1, 0.5f, 0));
    expectDefault("camera", ZenCamera());
    expectDefault("colour", ZenUse<ZenColor>(d->color("red", 0)));
    expectDefault("makeup", ZenUse<ZenMakeUp>(d->makeUpLineWidth(d->defaultMakeUp(), 7)));
    expectDefault("texture", ZenUse<ZenTexture>(d->defaultTexture()));
    expectDefault("image", ZenUse<ZenImage>(d->defaultImage()));
    expectDefault("array", ZenUse<ZenShare>(new ZenShare(2, new unsigned int[2]{1, 3}, 0, 1)));
    auto* const icon = new ZenBitmap(d->rootCanvas(), 8, 8, 1);
    icon->setName("icon");
    expectDefault("bitmap", ZenFileBitmap(icon));
    expectNone<char>("own text");
    expectNone<ZenColor>("any colour");
    expectNone<ZenMakeUp>("any makeup");
    expectNone<ZenTexture>("any texture");
    expectNone<ZenImage>("any image");
    expectNone<ZenBitmap>("any bitmap");
    expectNone<ZenShare>("any array");
    expectNone<ZenLight>("light");
    expectNone<ZenEnvironment>("environment");
    expectNothing("actor", [](ZenIStream& in) { return in.read(); });
    expectNothing("reference", [](ZenIStream& in) { return in.readIndex(); });
    expectNothing("quoted text", [](ZenIStream& in) {
        in.nextItem();
        // Following the pointer means that a missing text has to be an empty string: its first
        // character is the terminating zero, which converts to false.
        return *ZenReadString(in.in());
    });
    expectNothing("polygon", [](ZenIStream& in) {
        ZenPolygon* polygon = nullptr;
        in >> polygon;
        return polygon;
    });
    expectNothing("series", verticesOf<ZenSeries>);
    expectNothing("strips", verticesOf<ZenTriangleStripSet>);
    expectNothing("faces", [](ZenIStream& in) {
        ZenFaceSet* faces;
        in >> faces;
        return std::unique_ptr<ZenFaceSet>(faces)->faces().size();
    });
    // There is no value to compare, so this only checks that the constructor leaves no message and
    // does not disturb the actors behind.
    expectNothing("engines", [](ZenIStream& in) {
        const ZenSetOfEngine engines(in);
        return 0;
    });
}

// Readers of lists go on until the stream fails.
TEST_F(NewerClassTest, MayReadADamagedCount)
{
    std::vector<Zen2dPoint> points;
    Lamp::readMore = [&](ZenIStream& in) {
        // The count is the largest 32-bit number, so the state of the stream has to end the loop.
        // If each missing point gave a default and left the stream good, this would go on for
        // 4294967295 rounds.
        for (unsigned int i = 0, count = 4294967295; i < count && in.in(); ++i)
            in >> points.emplace_back();
    };
    read(m_text);
    EXPECT_NE(messages(), "");
    // The exact number of points does not matter, only that it stays far below the count.
    EXPECT_LT(points.size(), 1u << 20);
}

} // namespace
