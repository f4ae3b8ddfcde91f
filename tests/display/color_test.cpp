/*
 * Checks how the director turns names, numbers and files into colours, materials and icons, and
 * that equal requests give the same object. ColorTest covers names, colour models, relief colours
 * and the search for the nearest colour. MaterialTest writes small files into a folder of its own,
 * puts that folder on the search path and asks for their contents by name. Input that cannot be
 * read must lead to a usual substitute: the foreground, the default material or the bitmap for
 * unknown icons.
 */
#include "display/fixture.h"

#include <support/folder.h>

#include <zen/canvas.h>
#include <zen/color.h>
#include <zen/stream.h>

#include <gmock/gmock.h>

#include <cstdlib>
#include <sstream>

namespace {

class ColorTest : public DisplayTest {};

TEST_F(ColorTest, OneColourHasManyNames)
{
    ZenColor* red = director->color("#F00", 0);
    EXPECT_EQ(red->rgb(), ZenRGB(1, 0, 0));
    for (const char* name : {"#FF0000", "#FFFF00000000", "red"})
        EXPECT_EQ(director->color(name, 0), red) << name;
    EXPECT_EQ(director->color(1, 0, 0, 0), red);
    // A difference of 0.00005 in a component still finds the same colour, while 0.001 makes
    // another one.
    EXPECT_EQ(director->color(0.99995f, 0.00005f, 0, 0), red);
    EXPECT_NE(director->color(0.999f, 0, 0, 0), red);
}

TEST_F(ColorTest, AnUnknownNameIsTheForeground)
{
    // The cast gives the null pointer the type of the other names; without it the type of the list
    // could not be deduced.
    for (const char* name : {"no such colour", "#ABCDE", "#XYZ", "", static_cast<const char*>(nullptr)})
        EXPECT_EQ(director->color(name, 0), director->defaultForeground());
}

TEST_F(ColorTest, ARenamedColourIsFoundNoMoreOnceItIsGone)
{
    ZenColor* sky = director->color("#8AF", 0);
    sky->setName("sky");
    // Lists the colour under its new name as well. Deleting it has to remove both entries, or the
    // lookups below would return a pointer to a deleted colour.
    director->addColor(sky, 0);
    EXPECT_EQ(director->color("sky", 0), sky);
    delete sky;
    EXPECT_EQ(director->color("#8AF", 0)->rgb(), ZenRGB(8 / 15.0f, 10 / 15.0f, 1));
    EXPECT_EQ(director->color("sky", 0), director->defaultForeground());
}

TEST_F(ColorTest, ColourModelsConvertThereAndBack)
{
    const struct {
        ZenRGB rgb;
        float hue, saturation, value, lightness;
    } colors[] = {{{1, 0, 0}, 0, 1, 1, 0.5f},
                  {{0, 0, 1}, 240, 1, 1, 0.5f},
                  {{0, 1, 0}, 120, 1, 1, 0.5f},
                  {{0.5f, 0.5f, 0.5f}, 0, 0, 0.5f, 0.5f},
                  {{0.25f, 0.5f, 0.5f}, 180, 0.5f, 0.5f, 0.375f}};
    for (const auto& color : colors) {
        float h, s, v, l;
        color.rgb.getHSV(h, s, v);
        EXPECT_NEAR(h, color.hue, 1e-3);
        EXPECT_NEAR(s, color.saturation, 1e-6);
        EXPECT_NEAR(v, color.value, 1e-6);
        ZenRGB back;
        // Two full turns less must give the same colour, so the angle has to be brought back into
        // range.
        back.setHSV(h - 720, s, v);
        EXPECT_NEAR(back.red, color.rgb.red, 1e-5);
        EXPECT_NEAR(back.blue, color.rgb.blue, 1e-5);
        color.rgb.getHLS(h, l, s);
        // HLS takes the hue as a fraction of a turn, unlike the degrees of HSV: blue is 240 there
        // and 2 / 3 here. Its saturation is calculated differently too, so s is only used for the
        // way back.
        EXPECT_NEAR(h, color.hue / 360, 1e-5);
        EXPECT_NEAR(l, color.lightness, 1e-6);
        back.setHLS(h, l, s);
        EXPECT_NEAR(back.green, color.rgb.green, 1e-5);
    }
    ZenRGB huge;
    huge.setHSV(3e38f, 1, 2); // a huge angle must not take forever either
    EXPECT_LE(huge.red, 1);
    ZenRGB turned;
    turned.setHLS(-5 / 3.0f, 0.5f, 1); // two turns before green
    EXPECT_NEAR(turned.green, 1, 1e-4);
    EXPECT_NEAR(turned.blue, 0, 1e-4);
    ZenRGB tooBright;
    tooBright.setHLS(0, 1.5f, 2);
    EXPECT_EQ(tooBright, ZenRGB(1, 1, 1));
    float hue, lightness, saturation;
    // With red held to 1, the usual formula gives a saturation of 0.5 / (2 - 1.5) = 1. With 1.5 as
    // it stands it would divide by 2 - 2 = 0.
    ZenRGB(1.5f, 0.5f, 0.5f).getHLS(hue, lightness, saturation);
    EXPECT_FLOAT_EQ(saturation, 1);
    EXPECT_EQ(director->colorHLS(2 / 3.0f, 0.5f, 1, 0), director->color("blue", 0));
}

TEST_F(ColorTest, ReliefColoursLieAroundTheirBase)
{
    // The sunken colour is the base divided by 1.15 in both rows, as in 0.8 / 1.15 = 0.6957. Light
    // and dark follow no single factor: 0.8 / 1.4 gives the first dark red, but the second is 0.25
    // and not 0.4 / 1.4.
    const struct {
        ZenRGB base, light, dark, sunken;
    } cases[] = {{{0.8f, 0.4f, 0.4f}, {1, 0.65f, 0.65f}, {0.5714f, 0.2857f, 0.2857f}, {0.6957f, 0.3478f, 0.3478f}},
                 {{0.4f, 0.2f, 0.2f}, {0.64f, 0.32f, 0.32f}, {0.25f, 0.0725f, 0.0725f}, {0.3478f, 0.1739f, 0.1739f}}};
    for (const auto& c : cases) {
        ZenColor *light, *dark, *sunken;
        ZenComputeReliefColors(director->color(c.base.red, c.base.green, c.base.blue, 0), light, dark, sunken);
        for (const auto& [found, expected] : {std::pair(light, c.light), {dark, c.dark}, {sunken, c.sunken}}) {
            EXPECT_NEAR(found->red(), expected.red, 1e-4);
            EXPECT_NEAR(found->green(), expected.green, 1e-4);
            EXPECT_NEAR(found->blue(), expected.blue, 1e-4);
        }
    }
}

TEST_F(ColorTest, TheNearestColourFollowsTheColoursThereAre)
{
    unsigned int distance;
    ZenColor* grey = director->nearestColor(0x1000, 0x1000, 0x1000, &distance);
    EXPECT_EQ(grey, director->defaultForeground());
    ZenColor* nearer = director->color("#111111", 0);
    EXPECT_EQ(director->nearestColor(0x1000, 0x1000, 0x1000, &distance), nearer);
    // The colour found has 0x1111 in each component, 0x111 = 273 away from 0x1000. Each square is
    // halved as an integer before the sum: 3 * 37264 = 111792.
    EXPECT_EQ(distance, 3 * (0x111u * 0x111u / 2));
    // A deleted colour must leave the search too, so the next call falls back to the one found at
    // first.
    delete nearer;
    EXPECT_EQ(director->nearestColor(0x1000, 0x1000, 0x1000, &distance), grey);
}

class MaterialTest : public DisplayTest {
protected:
    // The body may use block and folder, although they are declared further down, because members
    // are initialised before it runs. A file starts with the number of its items. Three files are
    // wrong on purpose: one promises seven items and has one, one lacks its diffuseColor, and one
    // ends inside a colour.
    MaterialTest()
    {
        folder.write("brass.mat", "% two of them\n2\ncolor 1 0 0\n" + block + "\n");
        folder.write("twice.mat", "3\n" + block + block + "colorName \"blue\"\n");
        folder.write("short.mat", "7\n" + block);
        folder.write("broken.mat", "1\nmaterial { ambientColor 1 1 1 shininess 3 }");
        folder.write("cut.mat", "1\ncolor 1 0");
        director->prependToPath(folder.path().c_str());
    }

    const std::string block = "material { ambientColor 0.1 0.1 0.1 diffuseColor 0.5 0.4 0.1 specularColor 1 1 1\n"
                              "emissiveColor 0 0 0 shininess 0.5 transparency 0.75 }\n";
    test::Folder folder;
};

TEST_F(MaterialTest, ANameIsAFileAndANumber)
{
    // The last two digits count the items of the file from 0, so brass01 is the material behind
    // the plain red of brass00.
    ZenColor* brass = director->material("brass01");
    EXPECT_EQ(brass->isMaterial(), 1u);
    EXPECT_EQ(brass->diffuse(), ZenRGB(0.5f, 0.4f, 0.1f));
    EXPECT_EQ(brass->transparency(), 0.75f);
    EXPECT_EQ(director->material("brass01"), brass);
    EXPECT_EQ(director->material("brass00"), director->color("red", 0));
}

TEST_F(MaterialTest, EqualMaterialsOfAFileCanBothBeUsed)
{
    ZenColor* second = director->material("twice01");
    EXPECT_EQ(second->shininess(), 0.5f);
    EXPECT_EQ(director->material("twice02"), director->color("blue", 0));
}

TEST_F(MaterialTest, ReadingAnotherMaterialOfAFileKeepsTheFirst)
{
    const ZenColor* first = director->material("twice00");
    const ZenColor* third = director->material("twice02");
    // The pointer from the first call is used after another item was read, so reading must not
    // replace or delete what it gave out before.
    EXPECT_EQ(first->shininess(), 0.5f);
    EXPECT_EQ(director->material("twice00"), first);
    EXPECT_EQ(third->rgb(), ZenRGB(0, 0, 1));
}

TEST_F(MaterialTest, ADamagedItemDoesNoHarmToTheOthers)
{
    // The last brace is missing, which does no harm either.
    folder.write("odd.mat", "2\nNone\n" + block.substr(0, block.rfind('}')));
    testing::internal::CaptureStdout();
    const ZenColor* second = director->material("odd01");
    EXPECT_EQ(second->shininess(), 0.5f);
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "ZenIStream: Definition error (ColorMaterial None)\n"
                                                      "ZenIStream : ZenMaterial, bad end separator.\n");
}

TEST_F(MaterialTest, WhatCannotBeReadIsTheDefaultMaterial)
{
    testing::internal::CaptureStdout();
    ZenColor* usual = director->material("default");
    // In turn: no such file, a number past the last item, a negative number, an item that is
    // promised but absent, two damaged items, a name no longer than the number alone, and no name.
    for (const char* name : {"missing00", "brass02", "brass-1", "short03", "broken00", "cut00", "ab", ""})
        EXPECT_EQ(director->material(name), usual) << name;
    EXPECT_THAT(testing::internal::GetCapturedStdout(), testing::HasSubstr("ZenIStream : Bad data. (diffuseColor"));
}

TEST_F(MaterialTest, TheLibrarysOwnMaterialsLoad)
{
    for (const char* file : {"metal", "plastic", "stone"})
        for (const char* number : {"00", "01", "02", "03", "04", "05"})
            EXPECT_EQ(director->material((std::string(file) + number).c_str())->isMaterial(), 1u) << file << number;
}

TEST_F(MaterialTest, ColoursAreWrittenTheWayTheyAreFoundAgain)
{
    std::ostringstream text;
    {
        ZenOStream out(text);
        out << director->color("red", 0) << director->color(0.5f, 0, 0, 0) << director->material("brass01");
    }
    // The first two lines take 16 and 14 characters, so 33 reaches just three letters into the
    // material.
    EXPECT_EQ(text.str().substr(0, 33), "colorName\t\"red\"\ncolor\t0.5 0 0\nmat");
    std::istringstream again(text.str());
    ZenIStream in(director.get(), again);
    for (const ZenColor* expected :
         {director->color("red", 0), director->color(0.5f, 0, 0, 0), director->material("brass01")}) {
        ZenColor* read;
        in >> read;
        EXPECT_EQ(read, expected);
    }
}

TEST_F(MaterialTest, APlainColourIsNotWrittenUnderTheNameOfAMaterial)
{
    folder.write("plain.mat", "1 color 0.25 0.5 0.75");
    const ZenColor* grey = director->color(0.8f, 0.8f, 0.8f, 0); // this colour serves as the default material
    EXPECT_EQ(director->material("default"), grey);
    std::ostringstream text;
    // The temporary stream is gone at the end of this statement, so the text is complete when it
    // is compared.
    ZenOStream(text) << grey << director->material("plain00");
    EXPECT_EQ(text.str(), "color\t0.8 0.8 0.8\ncolor\t0.25 0.5 0.75\n");
}

TEST_F(MaterialTest, IconsAreReadOnceAndAnUnknownOneHasAPictureToo)
{
    // Nine pixels need two bytes a row, so two rows would take four. The file has three and is
    // still accepted.
    folder.write("dot.xbm", "#define dot_width 9\n#define dot_height 2\nstatic char dot[] = {\n0x01, 0x01, 0x80 };\n");
    // The negative width makes the file unusable, and the bitmap for unknown icons takes its
    // place.
    folder.write("huge.xbm", "#define w -7\n#define h 5\nx\n");
    ZenBitmap* dot = director->readBitmap(director->rootCanvas(), "dot.xbm");
    EXPECT_EQ(dot->width(), 9u);
    EXPECT_EQ(dot->height(), 2u);
    EXPECT_EQ(director->readBitmap(director->rootCanvas(), "dot.xbm"), dot);
    ZenBitmap* unknown = director->readBitmap(director->rootCanvas(), "huge.xbm");
    EXPECT_STREQ(unknown->name(), "ZenUnknownBitmap");
    unsigned long size = 0;
    unsigned char* const bits = unknown->getBits(size, {0, 0, 20, 20});
    EXPECT_GT(std::count_if(bits, bits + size, [](unsigned char byte) { return byte != 0; }), 20);
    std::free(bits);
    EXPECT_EQ(director->readBitmap(director->rootCanvas(), "nowhere"), unknown);
}

TEST_F(MaterialTest, IconsLookTheSameHoweverTheirFileIsLaidOut)
{
    const std::string sides = "#define w 16\n#define h 3\n";
    folder.write("plain.xbm", sides + "static char bits[] = {\n 0x01, 0x80, 0xf0,\n 0x0f, 0xAA, 0x55 };\n");
    folder.write("dense.xbm", sides + "static char bits[] = {\n0x01,0x80,0xf0,\n0x0f,0xAA,0x55};\n");
    // The same six bytes with a hot spot, a blank line, a carriage return and bare hexadecimal
    // digits without commas.
    folder.write("pointer.xbm",
                 sides + "#define x_hot 1\n#define y_hot 2\n\nstatic char bits[] = {\r\n1 80 f0 f AA 55}");
    const auto pixels = [this](const char* name) {
        const ZenBitmap* bitmap = director->readBitmap(director->rootCanvas(), name);
        unsigned long size = 0;
        unsigned char* bits = bitmap->getBits(size, {0, 0, 16, 3});
        const std::vector<unsigned char> found(bits, bits + size);
        std::free(bits);
        return found;
    };
    const std::vector<unsigned char> plain = pixels("plain.xbm");
    // Without this check the comparisons below would also hold if every file gave an empty
    // picture.
    EXPECT_THAT(plain, testing::Contains(testing::Ne(0)));
    EXPECT_EQ(pixels("dense.xbm"), plain);
    EXPECT_EQ(pixels("pointer.xbm"), plain);
    folder.write("end.xbm", sides + "#define");
    EXPECT_THAT(pixels("end.xbm"), testing::Each(0)) << "nothing but definitions";
}

} // namespace
