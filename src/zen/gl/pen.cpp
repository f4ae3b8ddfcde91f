#include "gl/pen.h"

#include "display/shown_faces.h"
#include "gl/short_forms.h"

#include <zen/director.h>
#include <zen/line_style.h>
#include <zen/makeup.h>
#include <zen/pattern.h>
#include <zen/view.h>

#include <algorithm>
#include <utility>

#include <GL/gl.h>

namespace {

constexpr unsigned short kSolidLine = 0xFFFF;
constexpr unsigned long kStippleSize = 128; // bytes: 32 x 32 bits
constexpr float kShininess = 128;           // OpenGL's value for a shininess of 1
constexpr float kPlainShininess = 0.2f;

constexpr GLenum kParts[] = {GL_DIFFUSE, GL_AMBIENT, GL_SPECULAR, GL_EMISSION, GL_SHININESS};
constexpr std::size_t kDiffuse = 0, kEmission = 3;
constexpr std::size_t kOwnParts = 2; // the first two parts, which differ in every material

constexpr GLenum kCulled[] = {0, GL_BACK, GL_FRONT, GL_FRONT_AND_BACK}; // by ZenCullingMode

constexpr ZenRGB kPlainAmbient(0.2f, 0.2f, 0.2f);

constexpr std::array<float, 4> channels(const ZenRGB& color, float alpha = 1)
{
    return {color.red, color.green, color.blue, alpha};
}

using Parts = std::array<std::array<float, 4>, std::size(kParts)>;
constexpr Parts kPlain = {channels({}), channels(kPlainAmbient), channels({}), channels({}),
                          std::array<float, 4>{kPlainShininess * kShininess}};
constexpr std::array<float, 4> kNone = {-1, -1, -1, -1}; // differs from all values that are ever sent
constexpr Parts kUnknown = {kNone, kNone, kNone, kNone, kNone};

GLenum modeOf(ZenFaceStyle style)
{
    return style == ZenFacePoints ? GL_POINT : style == ZenFaceLines ? GL_LINE : GL_FILL;
}

} // namespace

void ZenGlPen::forget()
{
    m_look = {};
    m_known.hasLight = m_known.hasSurface = false;
    forgetMaterial();
}

// Keeps a makeup alive while the pen uses it. A makeup that had no user before stays alive afterwards, too, as when a
// window draws with it.
void ZenGlPen::hold(ZenMakeUp* makeUp)
{
    if (makeUp == m_makeUp)
        return;
    ZenMakeUp* const before = std::exchange(m_makeUp, makeUp);
    const bool wasUsed = std::exchange(m_makeUpWasUsed, makeUp && makeUp->uses() > 0);
    if (makeUp)
        makeUp->use();
    if (before)
        wasUsed ? before->release() : before->releaseKeeping();
}

void ZenGlPen::setLit(bool lit)
{
    if (m_known.hasLight && lit == m_known.lit)
        return;
    ZenEnable(GL_LIGHTING, lit);
    m_known.lit = lit;
    m_known.hasLight = true;
}

void ZenGlPen::wear(const ZenMakeUp* makeUp, bool unlit)
{
    const ZenMakeUp& now = *worn(makeUp);
    const bool lit = lighting && !unlit;
    setLit(lit);
    const Look look(&now, lit, texturing, wireFrame);
    if (look != m_look) {
        m_look = look;
        hold(const_cast<ZenMakeUp*>(&now));
        setSurface(surfaceOf(now));
        m_color = now.foreground()->diffuse();
        m_glows = lit && !now.foreground()->isMaterial();
        m_front = materialOf(*now.foreground());
        m_back = now.distinguish() ? materialOf(*now.background()) : m_front;
        if (lit)
            restore();
    }
    if (!lit)
        restore();
    if (unlit && needsNormals()) // lines have no normals of their own
        glNormal3f(0, 0, 1);
}

// Diffuse and ambient colours are sent even when they seem to be set already. Most actors that call OpenGL themselves
// set their own, and sending these two again takes less time than restoring everything after each such actor.
void ZenGlPen::undress()
{
    m_look = {};
    setLit(lighting);
    setSurface({});
    for (Material* const sent : {&m_known.materials.front, &m_known.materials.back})
        std::copy_n(kUnknown.begin(), kOwnParts, sent->begin());
    send(kPlain, kPlain);
}

bool ZenGlPen::needsNormals() const
{
    return m_known.lit || (m_known.surface.texture && m_known.surface.texture->generation() == ZenTextureSphereMap);
}

ZenGlPen::Surface ZenGlPen::surfaceOf(const ZenMakeUp& makeUp) const
{
    const auto shown = [this](ZenFaceStyle style) {
        return wireFrame ? ZenFaceLines : style == ZenFaceHidden ? ZenFaceFilled : style;
    };
    Surface surface;
    surface.front = shown(makeUp.frontStyle());
    surface.back = makeUp.distinguish() ? shown(makeUp.backStyle()) : surface.front;
    surface.dashes = makeUp.lineStyle()->mask();
    surface.lineWidth = std::max<unsigned short>(makeUp.lineWidth(), 1);
    surface.smooth = makeUp.smooth() != 0;
    surface.hidden = wireFrame ? makeUp.cull() : ZenShownFaces(makeUp).hidden;
    const ZenPattern* const pattern = makeUp.pattern();
    if (pattern && pattern->width() * pattern->height() == kStippleSize)
        surface.pattern = pattern;
    surface.texture = texturing ? makeUp.texture() : nullptr;
    return surface;
}

void ZenGlPen::setSurface(const Surface& surface)
{
    const Surface before = std::exchange(m_known.surface, surface);
    const bool all = !std::exchange(m_known.hasSurface, true);
    const auto changes = [&](auto part) { return all || before.*part != surface.*part; };

    if (changes(&Surface::front) || changes(&Surface::back)) {
        glPolygonMode(GL_FRONT, modeOf(surface.front));
        glPolygonMode(GL_BACK, modeOf(surface.back));
    }
    if (changes(&Surface::dashes)) {
        if (surface.dashes != kSolidLine)
            glLineStipple(1, surface.dashes);
        ZenEnable(GL_LINE_STIPPLE, surface.dashes != kSolidLine);
    }
    if (changes(&Surface::lineWidth))
        glLineWidth(surface.lineWidth);
    if (changes(&Surface::smooth))
        glShadeModel(surface.smooth ? GL_SMOOTH : GL_FLAT);
    if (changes(&Surface::hidden)) {
        if (surface.hidden)
            glCullFace(kCulled[surface.hidden & ZenCullBoth]);
        ZenEnable(GL_CULL_FACE, surface.hidden != 0);
    }
    if (changes(&Surface::pattern)) {
        if (surface.pattern)
            glPolygonStipple(surface.pattern->bits());
        ZenEnable(GL_POLYGON_STIPPLE, surface.pattern);
    }
    if (changes(&Surface::texture))
        setTexture(surface.texture);
}

void ZenGlPen::setTexture(const ZenTexture* texture) const
{
    ZenEnable(GL_TEXTURE_2D, texture);
    if (!texture)
        return;
    ZenLoadMatrix(GL_TEXTURE, texture->matrix());
    glMatrixMode(GL_MODELVIEW);
    if (window) {
        if (const void* const list = texture->internal(window))
            glCallList(static_cast<GLuint>(reinterpret_cast<unsigned long>(list)));
    } else {
        texture->image()->internal(nullptr);
        texture->internal(nullptr);
    }
}

// A surface with a plain colour also emits this colour, so that it can be seen without any light.
ZenGlPen::Material ZenGlPen::materialOf(const ZenColor& color)
{
    const ZenRGB specular = color.specular();
    const bool hasHighlights = specular != ZenRGB(); // without highlights, shininess has no effect
    return {channels(color.diffuse(), color.transparency()), channels(color.ambient()), channels(specular),
            channels(color.isMaterial() ? color.emissive() : color.diffuse()),
            hasHighlights ? Channels{std::clamp(color.shininess(), 0.f, 1.f) * kShininess} : kPlain.back()};
}

void ZenGlPen::send(const Material& front, const Material& back) const
{
    for (std::size_t i = 0; i < std::size(kParts); ++i) {
        const bool changesFront = m_known.materials.front[i] != front[i],
                   changesBack = m_known.materials.back[i] != back[i];
        if (changesFront && changesBack && front[i] == back[i]) {
            glMaterialfv(GL_FRONT_AND_BACK, kParts[i], front[i].data());
            continue;
        }
        if (changesFront)
            glMaterialfv(GL_FRONT, kParts[i], front[i].data());
        if (changesBack)
            glMaterialfv(GL_BACK, kParts[i], back[i].data());
    }
    m_known.materials = {front, back};
}

void ZenGlPen::forgetMaterial() const
{
    m_known.materials = {kUnknown, kUnknown};
}

void ZenGlPen::restore() const
{
    if (m_known.lit)
        return send(m_front, m_back);
    m_known.color = m_color;
    glColor3fv(&m_color.red);
}

void ZenGlPen::color(const ZenRGB& color) const
{
    if (m_known.lit) {
        Material own = kPlain;
        own[kDiffuse] = channels(color);
        return send(own, own);
    }
    m_known.color = color;
    glColor3fv(&color.red);
}

void ZenGlPen::material(const ZenColor& color) const
{
    if (!m_known.lit)
        return this->color(color.rgb());
    const Material own = materialOf(color);
    send(own, own);
}

void ZenGlPen::dim() const
{
    if (!m_glows)
        return;
    Material front = m_known.materials.front, back = m_known.materials.back;
    front[kEmission] = back[kEmission] = kPlain[kEmission];
    m_known.materials.front[kEmission] = m_known.materials.back[kEmission] =
        kNone; // the application may have changed it
    send(front, back);
}

void ZenGlPen::beginVertexColors() const
{
    if (!m_known.lit)
        return;
    m_uncolored = m_known.materials;
    glColorMaterial(GL_FRONT_AND_BACK, GL_DIFFUSE);
    dim();
    glEnable(GL_COLOR_MATERIAL);
}

// When Mesa records a display list, it leaves out a material that was already sent, although the colours of vertices
// have replaced the material since. So the old diffuse colours are set in the same way as those of vertices.
void ZenGlPen::endVertexColors() const
{
    if (!m_known.lit)
        return glColor3fv(&m_known.color.red);
    const std::pair<GLenum, const Material&> sides[] = {{GL_FRONT, m_uncolored.front}, {GL_BACK, m_uncolored.back}};
    for (const auto& [side, material] : sides) {
        glDisable(GL_COLOR_MATERIAL);
        glColorMaterial(side, GL_DIFFUSE);
        glColor4fv(material[kDiffuse].data());
        glEnable(GL_COLOR_MATERIAL);
    }
    glDisable(GL_COLOR_MATERIAL);
    send(m_uncolored.front, m_uncolored.back);
}
