/*
 * Makes textures and shares them: a request whose parameters match those of a registered texture
 * gets that same object. The operations that change a parameter leave their argument alone; they
 * copy its parameters to `scratchTexture` in the director's state, alter them there and let
 * tmpTexture() find or make the result. Textures that stand for a missing image file take a path
 * of their own, because `missingImages` holds what tells them apart. The destructor takes a
 * texture out of these tables again.
 */
#include "display/state.h"

#include <zen/texture.h>

#include <cmath>
#include <numbers>

namespace {

bool isNearly(double value, double expected)
{
    return std::fabs(value - expected) < 0.000001;
}

// Overwrites `scratchTexture`, so parameters placed there earlier by copyTexture() are lost. The
// result may be a texture that already exists, even `texture` itself if the change alters nothing.
template<class Change>
ZenTexture* derive(ZenDirector* director, const ZenTexture* texture, Change change)
{
    director->copyTexture(texture);
    change(director->state().scratchTexture);
    return director->tmpTexture();
}

} // namespace

ZenTexture::ZenTexture(ZenTextureGeneration generation, ZenImage* image, ZenTextureModel model,
                       const ZenRGB& blendColor, unsigned long repeatU, unsigned long repeatV, const float& quality,
                       const Zen3dVector& directionU, const Zen3dVector& directionV, const float& translationU,
                       const float& translationV, const double& rotation, const float& scaleU, const float& scaleV,
                       const float& centerU, const float& centerV) :
    ZenResource(image->director(), nullptr),
    m_generation(generation), m_image(image), m_repeatU(repeatU), m_repeatV(repeatV), m_model(model),
    m_blendColor(blendColor), m_quality(quality), m_directionU(directionU), m_directionV(directionV),
    m_translationU(translationU), m_translationV(translationV), m_rotation(rotation), m_scaleU(scaleU),
    m_scaleV(scaleV), m_centerU(centerU), m_centerV(centerV)
{
    // The matrix is derived from the members and so comes after them. The constructor does not
    // register the texture; that is left to addTexture().
    computeMatrix(m_matrix);
}

ZenTexture::~ZenTexture()
{
    // Unregistering comes first, so that the tables do not keep a pointer to a destroyed texture.
    director()->remove(this);
    if (const Realisation* made = firstRealisation())
        director()->state().gl.deleteLists(reinterpret_cast<unsigned long>(made->handle), 1);
}

const char* ZenTexture::className() const
{
    return "ZenTexture";
}

// The centre must be 0 too, although it has no effect without rotation and scaling. A texture that
// has just a centre of 0.5 is therefore not an identity here, yet computeMatrix() arrives at the
// same matrix for it, up to rounding.
unsigned long ZenTexture::isIdentity() const
{
    return isNearly(m_translationU, 0) && isNearly(m_translationV, 0) && isNearly(m_rotation, 0) &&
           isNearly(m_scaleU, 1) && isNearly(m_scaleV, 1) && isNearly(m_centerU, 0) && isNearly(m_centerV, 0);
}

// Moves the centre to the origin, scales, rotates, moves back and then translates; the result is 1
// for the identity and 0 otherwise. The offsets are in column 3. With 90 degrees, scale 1 and
// centre (0.5, 0.5), they are 1 and 0, up to rounding: the point (0, 0) goes to (1, 0), and the
// centre stays in place.
unsigned long ZenTexture::computeMatrix(Zen3dMatrix& matrix) const
{
    matrix = Zen3dMatrix(1ul);
    if (isIdentity())
        return 1;
    const double angle = static_cast<float>(m_rotation * std::numbers::pi / 180);
    const float c = static_cast<float>(std::cos(angle)), s = static_cast<float>(std::sin(angle));
    matrix.m[0][0] = c * m_scaleU;
    matrix.m[0][1] = -s * m_scaleV;
    matrix.m[0][3] = m_translationU + m_centerU - c * m_scaleU * m_centerU + s * m_scaleV * m_centerV;
    matrix.m[1][0] = s * m_scaleU;
    matrix.m[1][1] = c * m_scaleV;
    matrix.m[1][3] = m_translationV + m_centerV - (s * m_scaleU * m_centerU + c * m_scaleV * m_centerV);
    return 0;
}

ZenTexture* ZenDirector::texture(ZenTextureGeneration generation, ZenImage* image, ZenTextureModel model,
                                 const ZenRGB& blendColor, unsigned long repeatU, unsigned long repeatV,
                                 const float& quality, const Zen3dVector& directionU, const Zen3dVector& directionV,
                                 const float& translationU, const float& translationV, const double& rotation,
                                 const float& scaleU, const float& scaleV, const float& centerU, const float& centerV)
{
    // `missingImage` is not given here and keeps its default, so this lookup does not name a
    // missing file.
    const ZenTextureParameters asked{generation, image,      model,      blendColor,   repeatU,      repeatV,
                                     quality,    directionU, directionV, translationU, translationV, rotation,
                                     scaleU,     scaleV,     centerU,    centerV};
    if (ZenTexture* known = m_state->textures.get(asked))
        return known;
    auto* made = new ZenTexture(generation, image, model, blendColor, repeatU, repeatV, quality, directionU, directionV,
                                translationU, translationV, rotation, scaleU, scaleV, centerU, centerV);
    addTexture(made);
    return made;
}

unsigned long ZenDirector::addTexture(ZenTexture* texture)
{
    m_state->textures.put(texture);
    m_state->texturesPending = true;
    return 1;
}

// The entry in `missingImages` has the address as its key. If it stayed, a later texture at the
// same address would inherit it, as emplace() does not replace an existing entry.
void ZenDirector::remove(ZenTexture* texture)
{
    m_state->textures.remove(texture);
    m_state->missingImages.erase(texture);
}

ZenTexture* ZenDirector::defaultTexture() const
{
    // A reference to the pointer in the state, so that the assignment below is remembered and
    // later calls return the same texture.
    ZenTexture*& texture = m_state->defaultTexture;
    if (!texture) {
        texture = new ZenTexture(ZenTextureFromGeometry, defaultImage(), ZenTextureModulate, ZenRGB(), 1, 1, 0,
                                 Zen3dVector(1, 0, 0), Zen3dVector(0, 1, 0), 0, 0, 0, 1, 1, 0, 0);
        texture->use();
        const_cast<ZenDirector*>(this)->addTexture(texture);
    }
    return texture;
}

void ZenDirector::copyTexture(const ZenTexture* texture)
{
    m_state->scratchTexture = ZenParametersOf(*texture);
}

ZenTexture* ZenDirector::tmpTexture()
{
    // A copy, because texture() and the constructor take many parameters by reference; these then
    // refer to `p` and not to the shared scratch parameters.
    const ZenTextureParameters p = m_state->scratchTexture;
    if (p.missingImage.file) { // texture() would return that of any other missing file
        if (ZenTexture* const known = m_state->textures.get(p))
            return known;
        auto* const made = new ZenTexture(p.generation, p.image, p.model, p.blendColor, p.repeatU, p.repeatV, p.quality,
                                          p.directionU, p.directionV, p.translationU, p.translationV, p.rotation,
                                          p.scaleU, p.scaleV, p.centerU, p.centerV);
        // The constructor has no parameter for the missing file, so it is noted here, before the
        // texture is registered.
        m_state->missingImages.emplace(made, p.missingImage);
        addTexture(made);
        return made;
    }
    return texture(p.generation, p.image, p.model, p.blendColor, p.repeatU, p.repeatV, p.quality, p.directionU,
                   p.directionV, p.translationU, p.translationV, p.rotation, p.scaleU, p.scaleV, p.centerU, p.centerV);
}

// Each of these operations returns the texture that differs from `texture` in some parameters only.

ZenTexture* ZenDirector::textureGeneration(const ZenTexture* texture, ZenTextureGeneration generation)
{
    return derive(this, texture, [&](ZenTextureParameters& p) { p.generation = generation; });
}

ZenTexture* ZenDirector::textureImage(const ZenTexture* texture, ZenImage* image)
{
    // The missing file belongs to the old image. If it were kept, tmpTexture() would take its path
    // for missing files and tie the new image to that file.
    return derive(this, texture, [&](ZenTextureParameters& p) { p.image = image, p.missingImage = {}; });
}

ZenTexture* ZenDirector::textureModel(const ZenTexture* texture, ZenTextureModel model)
{
    return derive(this, texture, [&](ZenTextureParameters& p) { p.model = model; });
}

ZenTexture* ZenDirector::textureBlendColor(const ZenTexture* texture, const ZenRGB& color)
{
    return derive(this, texture, [&](ZenTextureParameters& p) { p.blendColor = color; });
}

ZenTexture* ZenDirector::textureRepeatUV(const ZenTexture* texture, unsigned long u, unsigned long v)
{
    return derive(this, texture, [&](ZenTextureParameters& p) { p.repeatU = u, p.repeatV = v; });
}

ZenTexture* ZenDirector::textureQuality(const ZenTexture* texture, const float& quality)
{
    return derive(this, texture, [&](ZenTextureParameters& p) { p.quality = quality; });
}

ZenTexture* ZenDirector::textureDirectionUV(const ZenTexture* texture, const Zen3dVector& u, const Zen3dVector& v)
{
    return derive(this, texture, [&](ZenTextureParameters& p) { p.directionU = u, p.directionV = v; });
}

ZenTexture* ZenDirector::textureTranslation(const ZenTexture* texture, const float& u, const float& v)
{
    return derive(this, texture, [&](ZenTextureParameters& p) { p.translationU = u, p.translationV = v; });
}

// The angle stays in degrees, as computeMatrix() converts it to radians.
ZenTexture* ZenDirector::textureRotation(const ZenTexture* texture, const double& degrees)
{
    return derive(this, texture, [&](ZenTextureParameters& p) { p.rotation = degrees; });
}

ZenTexture* ZenDirector::textureScaleFactor(const ZenTexture* texture, const float& u, const float& v)
{
    return derive(this, texture, [&](ZenTextureParameters& p) { p.scaleU = u, p.scaleV = v; });
}

ZenTexture* ZenDirector::textureCenter(const ZenTexture* texture, const float& u, const float& v)
{
    return derive(this, texture, [&](ZenTextureParameters& p) { p.centerU = u, p.centerV = v; });
}

ZenTexture* ZenDirector::textureMatrix2d(const ZenTexture* texture, const float& translationU,
                                         const float& translationV, const double& rotation, const float& scaleU,
                                         const float& scaleV, const float& centerU, const float& centerV)
{
    // All seven values change in one step. A chain of the single operations could register a
    // texture for each intermediate state.
    return derive(this, texture, [&](ZenTextureParameters& p) {
        p.translationU = translationU, p.translationV = translationV;
        p.rotation = rotation;
        p.scaleU = scaleU, p.scaleV = scaleV;
        p.centerU = centerU, p.centerV = centerV;
    });
}

ZenTexture* ZenDirector::textureIdentity(const ZenTexture* texture)
{
    // These are the values that isIdentity() tests for, so computeMatrix() returns early for the
    // result. Image, model and the other parameters are kept.
    return textureMatrix2d(texture, 0, 0, 0, 1, 1, 0, 0);
}
