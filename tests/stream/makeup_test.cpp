/*
 * Writes colours, makeups, textures, images and bitmaps as text, reads them back and mostly
 * compares addresses, because equal attributes should lead to the object that already exists. The
 * fixture's write, read and copy do the round trip, each with a stream of its own. Other tests
 * change the written text or spell their own, to check that missing or damaged input ends in null,
 * a default or an empty object. Several tests depend on their order of steps, since objects that
 * are still held and files that appear later change what a read finds.
 */
#include <display/silent.h>

#include <support/folder.h>

#include <zen/canvas.h>
#include <zen/color.h>
#include <zen/font.h>
#include <zen/makeup.h>
#include <zen/pattern.h>
#include <zen/stream.h>

#include <gmock/gmock.h>

#include <cstring>
#include <sstream>

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// Joins the display and director of the base class with a folder for image files. Resource is
// deduced in write and copy, but read needs it spelled out, as do calls that pass a bare nullptr.
class SharedTest : public SilentDisplayTest {
protected:
    // With the folder on the path, a file in it is found by its bare name, such as "leaf".
    SharedTest() { director->prependToPath(folder.path().c_str()); }

    template<class Resource>
    std::string write(const Resource* resource)
    {
        std::ostringstream text;
        ZenOStream(text) << resource;
        return text.str();
    }
    // The stream is gone when this returns, so the result must not depend on it. The pointer
    // starts unset, which means that the reader has to store something even when it fails.
    template<class Resource>
    Resource* read(const std::string& text)
    {
        std::istringstream file(text);
        ZenIStream in(director.get(), file);
        Resource* resource;
        in >> resource;
        return resource;
    }
    // Returns the address that reading the resource's own text gives. A test expects the same
    // address where the object should be found again.
    template<class Resource>
    Resource* copy(const Resource* resource)
    {
        return read<Resource>(write(resource));
    }

    test::Folder folder;
};

TEST_F(SharedTest, AMakeUpWithEveryAttributeIsTheSameObjectAgain)
{
    const unsigned char bits[128] = {0x55, 0xAA};
    ZenPattern* const pattern = director->pattern("two words", 8, 16, bits);
    auto* const tile = new ZenBitmap(director->rootCanvas(), 4, 4, director->depth());
    // The name is the same as the word that stands for no object, so it has to be quoted in the
    // file to be told apart.
    tile->setName("None");
    ZenTexture* const texture = director->textureRotation(director->defaultTexture(), 30);
    ZenMakeUp* const makeUp =
        director->makeUp(director->color("red", 0), director->color(0.25f, 0.5f, 1, 0), director->lineStyle("dash"), 3,
                         pattern, director->font("%helvetica-18-B"), tile, ZenFillTiled, ZenArcChord, ZenFillWinding,
                         nullptr, 1, 0, ZenCullFront, ZenFaceLines, ZenFaceHidden, ZenMarkerCross, 5, texture);
    EXPECT_EQ(copy(makeUp), makeUp);
    const std::string text = write(makeUp);
    EXPECT_THAT(text, HasSubstr("pattern\t\t\"two words\"\n"));
    EXPECT_THAT(text, HasSubstr("colorPattern\t\"None\"\n"));
    // This colour was made from values and is saved by them, while "red" was made from a name.
    EXPECT_THAT(text, HasSubstr("color\t0.25 0.5 1\n"));
    EXPECT_THAT(text, HasSubstr("makeUp 0 {\n")); // makeups have numbers only within a file
    EXPECT_EQ(copy(director->defaultMakeUp()), director->defaultMakeUp());
    ZenMakeUp* const lettered =
        director->makeUpVectorialFont(director->defaultMakeUp(), director->vfont("Stencil.bez"));
    EXPECT_EQ(copy(lettered), lettered);
}

TEST_F(SharedTest, AllDigitsComeBackIfTheStreamAsksForThem)
{
    // With the usual six digits this would be saved as 0.333333, which is a different float, and
    // the makeup read back would not be the same one.
    constexpr float third = 1 / 3.0f;
    ZenMakeUp* const makeUp =
        director->makeUpTexture(director->makeUpForeground(director->defaultMakeUp(),
                                                           new ZenMaterial(director.get(), {third, 0, 0}, {0, third, 0},
                                                                           {0, 0, third}, {0, 0, 0}, third, third)),
                                director->textureRotation(director->defaultTexture(), 100 * third));
    std::ostringstream text;
    // 17 asks for more digits than a float needs, so the shininess gets nine: 0.333333343.
    text.precision(17);
    ZenOStream(text) << makeUp;
    EXPECT_EQ(read<ZenMakeUp>(text.str()), makeUp);
    EXPECT_THAT(text.str(), HasSubstr("shininess\t0.333333343\n"));
}

TEST_F(SharedTest, ATextureTurnedByAFloatIsTheSameObjectAgain)
{
    // The file says 45.6, and 45.6 as a double differs from 45.6f. The angles match only if the
    // number is brought to float before the texture is looked up.
    constexpr float angle = 45.6f;
    ZenMakeUp* const makeUp = director->makeUpTexture(director->defaultMakeUp(),
                                                      director->textureRotation(director->defaultTexture(), angle));
    EXPECT_EQ(copy(makeUp), makeUp);
}

TEST_F(SharedTest, NumbersThatNoAttributeHasLeaveTheUsualOne)
{
    std::string text = write(director->defaultMakeUp());
    // Each tag includes its tabs, so adding its length to its position gives the place of the
    // value. Only one character is replaced, which relies on the defaults being single digits.
    for (const char* tag : {"fillStyle\t", "arcMode\t\t", "cull\t\t", "frontStyle\t", "markerType\t"}) {
        const std::size_t value = text.find(tag) + std::strlen(tag);
        text.replace(value, 1, "77");
    }
    EXPECT_EQ(read<ZenMakeUp>(text), director->defaultMakeUp());
    // 65539 is 65536 + 3, and only the low 16 bits remain, so the width becomes 3. The 11
    // characters replaced are the tag, its tab and the old digit.
    text.replace(text.find("lineWidth\t0"), 11, "lineWidth\t65539");
    EXPECT_EQ(read<ZenMakeUp>(text)->lineWidth(), 3);
}

TEST_F(SharedTest, PlainColoursAndMaterialsDoNotStandForEachOther)
{
    constexpr const char *byName = "colorName\t\"red\"\n", *byValue = "color\t0.8 0.7 0.6\n";
    // Its diffuse colour is 1 0 0, the same as plain red, so a search by that value alone would
    // mix up the two.
    const std::string shiny = "material {\n\tambientColor\t0.2 0.2 0.2\n\tdiffuseColor\t1 0 0\n"
                              "\tspecularColor\t1 1 1\n\temissiveColor\t0 0 0\n\tshininess\t0.5\n"
                              "\ttransparency\t1\n}\n";
    // This material has the light of a plain colour.
    std::string dull = shiny;
    // Each replacement changes the first match, so these depend on the order of the items above:
    // "1 0 0" is the diffuse colour and "1 1 1" the specular one. The diffuse colour becomes that
    // of byValue.
    dull.replace(dull.find("1 0 0"), 5, "0.8 0.7 0.6");
    dull.replace(dull.find("1 1 1"), 5, "0 0 0");
    dull.replace(dull.find("0.5"), 3, "0.2");
    // Holding a use of every result keeps the earlier objects alive, so that later reads have the
    // chance to find them, rightly or wrongly.
    std::vector<ZenUse<ZenColor>> held;
    // Each material comes before the plain colour that resembles it, and both materials come again
    // at the end. Entries 4 and 5 must therefore be entries 0 and 2.
    for (const std::string& text : {shiny, std::string(byName), dull, std::string(byValue), shiny, dull}) {
        held.emplace_back(read<ZenColor>(text));
        EXPECT_EQ(held.back()->isMaterial() != 0, text.starts_with("material")) << text;
    }
    EXPECT_EQ(write<ZenColor>(held[2]), dull);
    EXPECT_EQ(held[4], held[0]);
    EXPECT_EQ(held[5], held[2]);
}

TEST_F(SharedTest, AMakeUpStaysWhileItsFileIsRead)
{
    // The second record only refers to makeup 0 of the same text, so one stream has to read both.
    std::istringstream text(write(director->makeUpLineWidth(director->defaultMakeUp(), 77)) + "makeUp .USE 0\n");
    ZenIStream in(director.get(), text);
    ZenMakeUp *first, *again;
    in >> first;
    // Taking a use and giving it back would delete a makeup that nobody else holds. The stream has
    // to hold it until the reference below has been read.
    first->use();
    first->release(); // a damaged actor releases its makeup in this way
    in >> again;
    EXPECT_EQ(again->lineWidth(), 77);
}

TEST_F(SharedTest, DamagedMakeUpsAreNone)
{
    const std::string good = write(director->defaultMakeUp());
    // Gives the good text up to the named item, without it. Everything before the damage is then
    // valid, and the message must come from what is added behind.
    const auto cut = [&](const char* where) { return good.substr(0, good.find(where)); };
    const struct {
        std::string text, message;
    } cases[] = {
        {"makeup 1 {", "ZenIStream : Not a makeup object. (makeUp makeup)\n"},
        {"makeUp .USE 9", "ZenIStream : MakeUp not found (.USE 9)\n"},
        {"makeUp 1 [", "ZenIStream : Makeup, bad begin separator.\n"},
        {cut("lineStyle") + "linestyle x", "ZenIStream: Definition error (lineStyle linestyle)\n"},
        {cut("smooth") + "smooth maybe", "## ZenIStream: Definition error (bool).\n"},
        {cut("texture") + "texture None ]", "## ZenIStream: Bad end separator.\n"},
        {cut("texture") + "texture 1 { generation Cube",
         "ZenIStream : Bad texture generation (Cube)\n## ZenIStream: Bad end separator.\n"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(read<ZenMakeUp>(c.text), nullptr) << c.message;
        EXPECT_EQ(messages(), c.message);
    }
}

TEST_F(SharedTest, TexturesAreTheSameObjectsAgain)
{
    ZenTexture* const plain = director->defaultTexture();
    // The directions, the blend colour and the transformation are left out here, because the
    // default texture has none of them.
    EXPECT_EQ(write(plain),
              "texture 0 {\n\tgeneration\tDefault\n\tModel\t\tModulate\n\trepeatU\t\tyes\n\trepeatV\t\tyes\n"
              "\tquality\t\t0\n\timage  {\n\t\tname\t\"defaultZentorImage\"\n\t\tulData\t1\n\t}\n}\n");
    // The last seven arguments appear in the file as translation 0.5 0, rotation 30, scale 2 3 and
    // center 0.25 0.
    ZenTexture* const turned = director->textureMatrix2d(
        director->textureBlendColor(
            director->textureModel(director->textureDirectionUV(director->textureGeneration(plain, ZenTextureEyeLinear),
                                                                {0, 0, 1}, {1, 0, 0}),
                                   ZenTextureBlend),
            {1, 0.5f, 0}),
        0.5f, 0, 30, 2, 3, 0.25f, 0);
    EXPECT_THAT(write(turned), HasSubstr("\tdirectionU\t0 0 1\n\tdirectionV\t1 0 0\n\tModel\t\tBlend\n"
                                         "\tblendColor\t1 0.5 0\n\trepeatU\t\tyes\n\trepeatV\t\tyes\n"
                                         "\ttranslation\t0.5 0\n\trotation\t30\n\tscale\t\t2 3\n\tcenter\t\t0.25 0\n"));
    for (ZenTexture* texture : {plain, turned})
        EXPECT_EQ(copy(texture), texture);
    EXPECT_EQ(write<ZenTexture>(nullptr), "texture\t\tNone\n");
    EXPECT_EQ(copy<ZenTexture>(nullptr), nullptr);
}

TEST_F(SharedTest, ImagesOfFilesAreSavedByName)
{
    // A plain text picture of one pixel with the colour 1 2 3.
    folder.write("leaf", "P3 1 1 255 1 2 3 ");
    ZenImage* const leaf = director->image("leaf", 1);
    // The name of the file is enough, so no pixels are saved.
    EXPECT_EQ(write(leaf), "image  {\n\tfileName\t\"leaf\"\n\tulData\t1\n}\n");
    EXPECT_EQ(copy(leaf), leaf);
    EXPECT_EQ(read<ZenImage>("image { fileName \"missing\" ulData 0 }"), director->defaultImage());
    // This file has no end.
    EXPECT_EQ(read<ZenImage>("image { fileName \"/dev/zero\" ulData 0 }"), director->defaultImage());
}

TEST_F(SharedTest, WhatIsMissingKeepsItsNames)
{
    std::string leaf = write(director->textureRotation(director->defaultTexture(), 30));
    // This must match the written text with its line break and tabs, or find would fail. Replacing
    // it turns the built-in image into a file that does not exist yet.
    const std::string own = "name\t\"defaultZentorImage\"\n\t\tulData\t1";
    leaf.replace(leaf.find(own), own.size(), "fileName\t\"leaf\"\n\t\tulData\t0");
    ZenTexture* const texture = read<ZenTexture>(leaf);
    EXPECT_EQ(texture->image(), director->defaultImage());
    // The texture shows the default image but remembers the name it was asked for, so saving it
    // again does not lose the reference.
    EXPECT_EQ(write(texture), leaf);
    EXPECT_EQ(read<ZenTexture>(leaf), texture);
    // A texture derived by turning keeps the remembered name, whereas choosing an image
    // explicitly, even the same default one, drops it.
    EXPECT_THAT(write(director->textureRotation(texture, 60)), HasSubstr("\"leaf\""));
    EXPECT_THAT(write(director->textureImage(texture, director->defaultImage())), Not(HasSubstr("\"leaf\"")));
    // Now the file exists, and the same text must give the real image of width 1 instead of the
    // earlier substitute.
    folder.write("leaf", "P3 1 1 255 1 2 3 ");
    EXPECT_EQ(read<ZenTexture>(leaf)->image()->width(), 1u);
}

TEST_F(SharedTest, OtherImagesAreSavedWithTheirPixels)
{
    unsigned char pixels[32];
    for (unsigned char i = 0; i < 32; ++i)
        pixels[i] = static_cast<unsigned char>(i * 9);
    ZenImage* const image = director->image(ZenLuminanceAlpha, 8, 2, pixels, "leaf", 0);
    // The three numbers are width, height and bytes per pixel, so 8 * 2 * 2 covers the 32 bytes.
    // Each group is one pixel, and the 16 pixels fill lines of six, six and four.
    EXPECT_EQ(write(image), "image  {\n\tname\t\"leaf\"\n\tulData\t0\n\timageData\t8 2 2\n"
                            "\t\t0x0009 0x121b 0x242d 0x363f 0x4851 0x5a63 \n"
                            "\t\t0x6c75 0x7e87 0x9099 0xa2ab 0xb4bd 0xc6cf \n"
                            "\t\t0xd8e1 0xeaf3 0xfc05 0x0e17 \n}\n");
    const std::string text = write(image);
    EXPECT_NE(read<ZenImage>(text), image); // whoever used it first would delete it, though the program still has it
    // With a use held, the image can be shared, so the same text now leads to it.
    const ZenUse<ZenImage> use(image);
    EXPECT_EQ(read<ZenImage>(text), image);
    // The name counts in the comparison. After this change the pixels still match, but the text
    // asks for "leaf" and gets a new image.
    image->setName("tree");
    const ZenImage* const again = read<ZenImage>(text);
    EXPECT_NE(again, image);
    EXPECT_STREQ(again->name(), "leaf");
    EXPECT_EQ(again->type(), ZenLuminanceAlpha);
    EXPECT_EQ(again->width(), 8u);
    EXPECT_TRUE(std::equal(pixels, pixels + 32, again->pixels()));

    // The same value in decimal, octal and hexadecimal, and then 0x1ff, of which only the low byte
    // 255 is kept. The empty name is stored as null.
    const ZenImage* const spelled = read<ZenImage>("image { name \"\" ulData 1 imageData 4 1 1 255 0377 0xff 0x1ff }");
    EXPECT_EQ(spelled->name(), nullptr);
    EXPECT_THAT(std::vector<int>(spelled->pixels(), spelled->pixels() + 4), ElementsAre(255, 255, 255, 255));
    // Each text differs from the one above in a single respect: the shape, the last pixel or the
    // number after ulData.
    for (const char* other : {"image { name \"\" ulData 1 imageData 2 2 1 255 255 255 255 }",
                              "image { name \"\" ulData 1 imageData 4 1 1 255 255 255 254 }",
                              "image { name \"\" ulData 0 imageData 4 1 1 255 255 255 255 }"})
        EXPECT_NE(read<ZenImage>(other), spelled) << other;
}

TEST_F(SharedTest, DamagedImagesAreEmptyOrNone)
{
    const struct {
        const char* text;
        // Damage before the pixel part gives null. Once a name and number have been read, damage
        // leaves an image without size.
        bool isNull;
        const char* message;
    } cases[] = {
        {"picture {", true, "ZenIStream: Definition error (Image picture)\n"},
        {"image [", true, "ZenIStream : ZenImage : bad begin separator.\n"},
        {"image { title", true, "ZenIStream: ZenImage : Bad format (name title)\n"},
        {"image { fileName \"\"", true, "ZenIStream: ZenImage : Bad image file name.\n"},
        {"image { name \"a\" ulData 0 imageDat }", false, "ZenImage::ZenImage : Bad key (imageDat imageData).\n"},
        {"image { name \"a\" ulData 0 imageData 8000 8000 4 0x1", false,
         "## ZenIStream: ZenImage :  Bad end separator.\n"},
        {"image { name \"a\" ulData 0 imageData 1 2 9 0x1 0x2 }", false, ""},
    };
    for (const auto& c : cases) {
        const ZenImage* const image = read<ZenImage>(c.text);
        EXPECT_EQ(messages(), c.message);
        EXPECT_EQ(!image, c.isNull) << c.text;
        EXPECT_EQ(image ? image->width() : 0, 0u) << c.text;
    }
}

TEST_F(SharedTest, BitmapsAreSavedByNameWithTheirMasks)
{
    const auto make = [&](const char* name) {
        auto* const bitmap = new ZenBitmap(director->rootCanvas(), 8, 8, 1);
        bitmap->setName(name);
        return bitmap;
    };
    ZenBitmap *const face = make("face"), *const mask = make("mask"), *const plain = make("plain");
    EXPECT_EQ(write(plain), "bitmap\t\"plain\"\nmask\t\"\"\n");
    // Null is written as two empty names, and reading those gives null again.
    EXPECT_EQ(write<ZenBitmap>(nullptr), "bitmap\t\"\"\nmask\t\"\"\n");
    EXPECT_EQ(copy<ZenBitmap>(nullptr), nullptr);

    // Reading finds the existing bitmap by its name and also gives it the mask, so this changes
    // face for the checks below.
    EXPECT_EQ(read<ZenBitmap>("bitmap \"face\" mask \"mask\""), face);
    EXPECT_EQ(face->mask(), mask);
    EXPECT_EQ(copy(face), face);
    // A directory with the bitmap's name now lies on the search path, and it must not be taken for
    // the picture's file.
    std::filesystem::create_directory(folder.path() + "/face");
    EXPECT_EQ(copy(face), face);
    EXPECT_STREQ(read<ZenBitmap>("bitmap \"/dev/zero\" mask \"\"")->name(), "ZenUnknownBitmap"); // this file has no end
    // A chain of masks might never end, and a missing mask must not hide the picture.
    for (const char* text : {"bitmap \"mask\" mask \"face\"", "bitmap \"mask\" mask \"mask\"",
                             "bitmap \"plain\" mask \"missing\"", "bitmap \"missing\" mask \"mask\""})
        EXPECT_EQ(read<ZenBitmap>(text)->mask(), nullptr) << text;
}

} // namespace
