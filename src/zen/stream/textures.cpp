// Textures. Makeups share them as actors share makeups: the first one describes a texture, later ones refer to its
// number.

#include "display/state.h"
#include "stream/line.h"
#include "stream/named_files.h"
#include "stream/plain.h"
#include "stream/shared.h"

#include <zen/director.h>

namespace {

constexpr const char* kBadPair = "ZenIStream : Bad data (x,y).";

// The positions have to follow the enumerations: the writer uses the value as an index, and
// readChoice() turns the position back into the value.
constexpr const char* kGenerations[] = {"Default", "Plane", "Sphere", "EyePlane"};
constexpr const char* kModels[] = {"Modulate", "Decal", "Blend"};

// Writer and reader both ask this function, so the two direction lines are expected exactly when
// they are written.
bool hasDirections(ZenTextureGeneration generation)
{
    return generation == ZenTextureObjectLinear || generation == ZenTextureEyeLinear;
}

// Reads one of the given words and stores its position. The search starts from the word of the
// present value, so a choice that the text leaves out keeps its default. An unknown word is
// reported and leaves `choice` as it was. For example, "Sphere" is found at position 2 of
// kGenerations.
template<class Choice, std::size_t count>
bool readChoice(ZenIStream& in, const char* tag, const char* const (&words)[count], Choice& choice, const char* what)
{
    std::string word = words[choice];
    if (!_ZenReadItem_(in, tag, word))
        return false;
    const auto found = std::find(std::begin(words), std::end(words), word);
    if (found == std::end(words))
        return ZenError("ZenIStream : Bad texture %s (%s)\n", what, word.c_str());
    choice = static_cast<Choice>(found - std::begin(words));
    return true;
}

// Accepts the two forms that operator<< writes. An identity has no lines from "translation" to
// "center", so "quality" comes at once; otherwise the first word must be "translation" and the
// other fields follow in fixed order. If nothing is left in the record, the defaults stay and the
// result is still true.
bool readTransformation(ZenIStream& in, ZenTextureParameters& p)
{
    if (ZenIsLacking(in))
        return true;
    const std::string word = ZenReadWord(in.in());
    if (word == "quality") {
        ZenReadValues(in.in(), p.quality);
        return true;
    }
    if (word != "translation")
        return ZenError("ZenIStream : Bad texture data (%s)\n", word.c_str());
    ZenReadValues(in.in(), p.translationU, p.translationV);
    float rotation = 0; // as the texture panel has it: the double 45.6 would be another angle, and another texture
    if (!ZenReadField(in, "rotation", kBadData, rotation))
        return false;
    p.rotation = rotation;
    return ZenReadField(in, "scale", kBadPair, p.scaleU, p.scaleV) &&
           ZenReadField(in, "center", kBadPair, p.centerU, p.centerV) &&
           ZenReadField(in, "quality", kBadData, p.quality);
}

// The fields are read in the order in which they are written. The generation has to be known
// before the directions and the model before the blend colour, since those lines are there for
// certain choices only.
bool readParameters(ZenIStream& in, ZenTextureParameters& p)
{
    if (!readChoice(in, "generation", kGenerations, p.generation, "generation"))
        return false;
    if (hasDirections(p.generation) && !(ZenReadField(in, "directionU", kBadData, p.directionU) &&
                                         ZenReadField(in, "directionV", kBadData, p.directionV)))
        return false;
    if (!readChoice(in, "Model", kModels, p.model, "model"))
        return false;
    if (p.model == ZenTextureBlend && !ZenReadField(in, "blendColor", kBadData, p.blendColor))
        return false;
    return _ZenReadItemBoolean_(in, "repeatU", p.repeatU) && _ZenReadItemBoolean_(in, "repeatV", p.repeatV) &&
           readTransformation(in, p);
}

// Reads the body of a texture; null when it is damaged.
ZenTexture* readTexture(ZenIStream& in)
{
    ZenDirector& director = *in.director();
    ZenTextureParameters p = ZenParametersOf(*director.defaultTexture()); // defaults for what the text leaves out
    if (!readParameters(in, p))
        return nullptr;
    // The image follows the parameters as the last part of the body. What is noted in
    // `missingImage` stays with the parameters and decides later how operator<< writes the image.
    p.image = ZenReadImage(in, p.missingImage);
    in.nextItem();
    // The bracket is checked before the director's state is touched, so a damaged texture leaves
    // the scratch parameters alone.
    if (ZenReadEnd(in.in()) != '}') {
        ZenError("%s\n", "## ZenIStream: Bad end separator (texture).");
        return nullptr;
    }
    // A texture without an image gets the default one, while `missingImage` keeps its value, so
    // saving can still name the file that was asked for.
    if (!p.image)
        p.image = director.defaultImage();
    // tmpTexture() takes no arguments: the parameters reach the director through `scratchTexture`,
    // so this assignment has to come first.
    director.state().scratchTexture = p;
    return director.tmpTexture();
}

} // namespace

// Outside a file nothing is looked up: the result is 0 and `number` stays untouched. Each texture
// is then described in full, because there may be no earlier record to refer to.
unsigned long ZenOStream::find(unsigned int& number, const ZenTexture* texture)
{
    return m_numbers->inFile && m_numbers->find(m_numbers->textures, texture, number);
}

ZenOStream& ZenOStream::operator<<(const ZenTexture* texture)
{
    // Has to start at 0, since find() does not set it outside a file and the description prints it
    // all the same.
    unsigned int number = 0;
    if (!texture) {
        // The reader takes "None" as a null texture without a report.
        ZenLine(*this) << "texture\t\tNone\n";
        return *this;
    }
    if (find(number, texture)) {
        ZenLine(*this) << "texture\t.USE " << number << '\n';
        return *this;
    }
    ZenLine(*this) << "texture " << number << " {\n";
    deeper();
    // Generic because it serves the direction vectors as well as the blend colour; ZenPrintPlain
    // picks the format by type.
    const auto writeVector = [this](const char* tag, const auto& vector) {
        ZenLine line(*this);
        line << tag;
        ZenPrintPlain(line, vector) << '\n';
    };
    const auto writePair = [this](const char* tag, float u, float v) {
        ZenLine(*this) << tag << u << ' ' << v << '\n';
    };
    const auto word = [](unsigned long yes) { return yes ? "yes\n" : "no\n"; };
    ZenLine(*this) << "generation\t" << kGenerations[texture->generation()] << '\n';
    if (hasDirections(texture->generation())) {
        writeVector("directionU\t", texture->directionU());
        writeVector("directionV\t", texture->directionV());
    }
    ZenLine(*this) << "Model\t\t" << kModels[texture->model()] << '\n';
    if (texture->model() == ZenTextureBlend)
        writeVector("blendColor\t", texture->blendColor());
    ZenLine(*this) << "repeatU\t\t" << word(texture->repeatU());
    ZenLine(*this) << "repeatV\t\t" << word(texture->repeatV());
    // Leaving out these four lines is understood by readTransformation(), which accepts "quality"
    // in place of "translation".
    if (!texture->isIdentity()) {
        writePair("translation\t", texture->translationU(), texture->translationV());
        ZenLine(*this) << "rotation\t" << texture->rotation() << '\n';
        writePair("scale\t\t", texture->scaleU(), texture->scaleV());
        writePair("center\t\t", texture->centerU(), texture->centerV());
    }
    ZenLine(*this) << "quality\t\t" << texture->quality() << '\n';
    // If the file of the image was missing, its name is written instead of the image that replaced
    // it. Otherwise loading and saving would lose the reference.
    if (const ZenMissingImage missing = ZenParametersOf(*texture).missingImage; missing.file)
        ZenWriteImageFile(*this, missing.file->name, missing.mipmap);
    else
        *this << texture->image();
    shallower();
    ZenLine(*this) << "}\n";
    return *this;
}

// The result is null for three reasons: the tag is missing, the word is "None", or ZenReadShared()
// reports a damaged or unknown texture. It is set to null first, so the caller never sees an old
// pointer.
ZenIStream& ZenIStream::operator>>(ZenTexture*& texture)
{
    texture = nullptr;
    if (!ZenReadTag(*this, "texture", "ZenIStream : Not a texture object."))
        return *this;
    const std::string word = ZenReadWord(m_in);
    if (word != "None")
        texture = ZenReadShared(*this, word, m_numbers->textures, "ZenIStream : Texture not found",
                                "ZenIStream : Texture, bad begin separator.", readTexture);
    return *this;
}
