#include "gl/pen.h"

#include <zen/director.h>
#include <zen/line_style.h>
#include <zen/makeup.h>
#include <zen/pattern.h>
#include <zen/view.h>

#include <utility>

#include <GL/gl.h>

namespace {

constexpr unsigned short kSolidLine = 0xFFFF;
constexpr unsigned long kStippleSize = 128; // bytes: 32 x 32 bits
constexpr float kShininess = 128;           // OpenGL's for 1
constexpr float kPlainShininess = 0.2f;

void enable(GLenum capability, bool on)
{
    on ? glEnable(capability) : glDisable(capability);
}

void setStyle(GLenum faces, ZenFaceStyle style)
{
    if (style == ZenFacePoints)
        glPolygonMode(faces, GL_POINT);
    else if (style == ZenFaceLines)
        glPolygonMode(faces, GL_LINE);
    else if (style == ZenFaceFilled)
        glPolygonMode(faces, GL_FILL);
}

// With the faces that are not drawn at all.
unsigned int hiddenFaces(const ZenMakeUp& makeUp)
{
    unsigned int hidden = makeUp.cull();
    if (makeUp.frontStyle() == ZenFaceHidden)
        hidden |= makeUp.distinguish() ? ZenCullFront : ZenCullBoth;
    if (makeUp.distinguish() && makeUp.backStyle() == ZenFaceHidden)
        hidden |= ZenCullBack;
    return hidden;
}

} // namespace

void ZenGlPen::forget()
{
    m_look = {};
    m_knowsLit = false;
}

// A makeup that nobody used before stays alive, as it does when a window draws with it.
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
    if (m_knowsLit && lit == m_lit)
        return;
    enable(GL_LIGHTING, lit);
    m_lit = lit;
    m_knowsLit = true;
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
        setSurface(now);
        setTexture(now);
        m_color = now.foreground()->diffuse();
        m_glows = lit && !now.foreground()->isMaterial();
        m_twoMaterials = now.distinguish() != 0;
        m_front = materialOf(*now.foreground());
        m_back = materialOf(*now.background());
        if (lit)
            restore();
    }
    if (!lit)
        restore();
}

void ZenGlPen::setSurface(const ZenMakeUp& makeUp) const
{
    const bool distinguishes = makeUp.distinguish() != 0;
    setStyle(distinguishes ? GL_FRONT : GL_FRONT_AND_BACK, wireFrame ? ZenFaceLines : makeUp.frontStyle());
    if (distinguishes)
        setStyle(GL_BACK, wireFrame ? ZenFaceLines : makeUp.backStyle());

    const unsigned short dashes = makeUp.lineStyle()->mask();
    if (dashes != kSolidLine)
        glLineStipple(1, dashes);
    enable(GL_LINE_STIPPLE, dashes != kSolidLine);
    glLineWidth(makeUp.lineWidth() ? makeUp.lineWidth() : 1);
    glShadeModel(makeUp.smooth() ? GL_SMOOTH : GL_FLAT);

    constexpr GLenum culled[] = {0, GL_BACK, GL_FRONT, GL_FRONT_AND_BACK};
    const unsigned int hidden = wireFrame ? static_cast<unsigned int>(makeUp.cull()) : hiddenFaces(makeUp);
    if (hidden)
        glCullFace(culled[hidden & ZenCullBoth]);
    enable(GL_CULL_FACE, hidden != 0);

    const ZenPattern* const pattern = makeUp.pattern();
    const bool stipples = pattern && pattern->width() * pattern->height() == kStippleSize;
    if (stipples)
        glPolygonStipple(pattern->bits());
    enable(GL_POLYGON_STIPPLE, stipples);
}

void ZenGlPen::setTexture(const ZenMakeUp& makeUp) const
{
    const ZenTexture* const texture = texturing ? makeUp.texture() : nullptr;
    enable(GL_TEXTURE_2D, texture);
    if (!texture)
        return;
    glMatrixMode(GL_TEXTURE);
    if (texture->isIdentity()) {
        glLoadIdentity();
    } else {
        float columns[16];
        texture->matrix().transpose(columns);
        glLoadMatrixf(columns);
    }
    glMatrixMode(GL_MODELVIEW);
    if (window) {
        if (const void* const list = texture->internal(window))
            glCallList(static_cast<GLuint>(reinterpret_cast<unsigned long>(list)));
    } else {
        texture->image()->internal(nullptr);
        texture->internal(nullptr);
    }
}

// A plain colour shines by itself, so that it looks the same in every light.
ZenGlPen::Material ZenGlPen::materialOf(const ZenColor& color)
{
    if (color.isMaterial())
        return {color.diffuse(),  color.ambient(),   color.specular(),
                color.emissive(), color.shininess(), color.transparency()};
    const ZenDirector* const director = color.director();
    return {color.diffuse(),
            director->defaultAmbientColor(),
            director->defaultSpecularColor(),
            color.diffuse(),
            kPlainShininess,
            1};
}

void ZenGlPen::send(unsigned int faces, const Material& material)
{
    const std::pair<GLenum, const ZenRGB&> parts[] = {{GL_DIFFUSE, material.diffuse},
                                                      {GL_AMBIENT, material.ambient},
                                                      {GL_SPECULAR, material.specular},
                                                      {GL_EMISSION, material.emissive}};
    for (const auto& [part, rgb] : parts) {
        const float values[] = {rgb.red, rgb.green, rgb.blue, material.alpha};
        glMaterialfv(faces, part, values);
    }
    glMaterialf(faces, GL_SHININESS, material.shininess * kShininess);
}

void ZenGlPen::restore() const
{
    if (!m_lit)
        return glColor3fv(&m_color.red);
    send(m_twoMaterials ? GL_FRONT : GL_FRONT_AND_BACK, m_front);
    if (m_twoMaterials)
        send(GL_BACK, m_back);
}

void ZenGlPen::color(const ZenRGB& color) const
{
    if (!m_lit)
        return glColor3fv(&color.red);
    const ZenDirector* const director = m_makeUp->director();
    send(GL_FRONT_AND_BACK, {color, director->defaultAmbientColor(), director->defaultSpecularColor(),
                             director->defaultEmissiveColor(), kPlainShininess, 1});
}

void ZenGlPen::material(const ZenColor& color) const
{
    if (color.isMaterial())
        return send(GL_FRONT_AND_BACK, materialOf(color));
    const ZenRGB rgb = color.rgb();
    glColor3fv(&rgb.red);
}

void ZenGlPen::dim() const
{
    if (!m_glows)
        return;
    const float dark[] = {0, 0, 0, m_front.alpha};
    glMaterialfv(GL_FRONT_AND_BACK, GL_EMISSION, dark);
}

void ZenGlPen::beginVertexColors() const
{
    if (!m_lit)
        return;
    glColorMaterial(GL_FRONT_AND_BACK, GL_DIFFUSE);
    dim();
    glEnable(GL_COLOR_MATERIAL);
}

void ZenGlPen::endVertexColors() const
{
    if (m_lit)
        glDisable(GL_COLOR_MATERIAL);
}
