// Images and textures as display lists. All 3D windows of a director share their lists: each list is made once, for the
// first window that needs it. The list of an image binds the texture object that has the pixels. A null canvas stands
// for an off-screen scene, whose context shares nothing: there the pixels are sent each time.

#include "display/state.h"
#include "gl/unpacking.h"
#include "images/levels.h"

#include <zen/report.h>
#include <zen/scene.h>
#include <zen/texture.h>
#include <zen/view.h>

#include <cstring>

#include <GL/glx.h>

namespace {

// The window behind a canvas, or null when it can have no display lists. A plain ZenView can have some: an application
// may have made its window for OpenGL.
const ZenView* windowWithLists(const ZenCanvas* canvas)
{
    const auto* view = dynamic_cast<const ZenView*>(canvas);
    return view && (view->glContext() || std::strcmp(view->className(), "ZenView") == 0) ? view : nullptr;
}

// No list can be made while another one is being recorded, as when an actor chooses its texture while it is drawn.
// Until the end of the scope, this then makes the director's own context current, in which no list is ever recorded.
class Unrecorded {
public:
    explicit Unrecorded(const ZenDirector& director) : m_display(director.display())
    {
        int recorded = 0;
        glGetIntegerv(GL_LIST_INDEX, &recorded);
        if (!recorded)
            return;
        m_context = glXGetCurrentContext();
        glXMakeCurrent(m_display, glXGetCurrentDrawable(), director.glContext());
    }
    ~Unrecorded()
    {
        if (m_context)
            glXMakeCurrent(m_display, glXGetCurrentDrawable(), m_context);
    }
    Unrecorded(const Unrecorded&) = delete;
    Unrecorded& operator=(const Unrecorded&) = delete;

private:
    _XDisplay* const m_display;
    GLXContext m_context = nullptr;
};

// Makes a display list, has send() fill it, and stores it in the resource. Null without a context or a free list.
template<class Send>
void* makeList(const ZenResource& resource, const ZenView& window, const char* failure, Send send)
{
    ZenDirectorState& state = window.director()->state();
    __GLXcontextRec* const context = window.glContext() ? window.glContext() : window.director()->glContext();
    const bool hadContext = state.gl.hasLists();
    const bool hasContext = hadContext || (context && state.gl.makeCurrent(window.drawable(), context));
    const unsigned int list = hasContext ? glGenLists(1) : 0;
    void* const handle = reinterpret_cast<void*>(static_cast<unsigned long>(list));
    if (list) {
        const Unrecorded unrecorded(*window.director());
        send(list);
        const_cast<ZenResource&>(resource).add(&window, handle);
    } else {
        ZenError("%s", failure);
    }
    if (!hadContext)
        ZenGlSide::release();
    return handle;
}

bool isEmpty(const ZenImage& image) // a damaged file may have any size and type
{
    return image.width() == 0 || image.height() == 0 || image.type() < ZenLuminance || image.type() > ZenColorAlpha;
}

void setGeneration(ZenTextureGeneration generation, const Zen3dVector& u, const Zen3dVector& v)
{
    constexpr int modes[] = {0, GL_OBJECT_LINEAR, GL_SPHERE_MAP, GL_EYE_LINEAR};
    const struct {
        GLenum coordinate, generated;
        const float plane[4];
    } axes[] = {{GL_S, GL_TEXTURE_GEN_S, {u.x, u.y, u.z, 0}}, {GL_T, GL_TEXTURE_GEN_T, {v.x, v.y, v.z, 0}}};
    for (const auto& axis : axes) {
        if (generation == ZenTextureFromGeometry) {
            glDisable(axis.generated);
            continue;
        }
        glEnable(axis.generated);
        glTexGeni(axis.coordinate, GL_TEXTURE_GEN_MODE, modes[generation]);
        if (generation == ZenTextureObjectLinear)
            glTexGenfv(axis.coordinate, GL_OBJECT_PLANE, axis.plane);
        else if (generation == ZenTextureEyeLinear) {
            glPushMatrix(); // OpenGL would transform the plane by the matrix of the present actor
            glLoadIdentity();
            glTexGenfv(axis.coordinate, GL_EYE_PLANE, axis.plane);
            glPopMatrix();
        }
    }
}

void setModel(ZenTextureModel model, const ZenRGB& blendColor)
{
    constexpr int modes[] = {GL_MODULATE, GL_DECAL, GL_BLEND};
    if (model >= std::size(modes))
        return;
    const ZenRGB rgb = model == ZenTextureBlend ? blendColor : ZenRGB();
    const float color[] = {rgb.red, rgb.green, rgb.blue, 1};
    glTexEnvfv(GL_TEXTURE_ENV, GL_TEXTURE_ENV_COLOR, color);
    glTexEnvi(GL_TEXTURE_ENV, GL_TEXTURE_ENV_MODE, modes[model]);
}

int smallFilter(float quality, unsigned long mipmap)
{
    if (!mipmap)
        return quality >= 0.5f ? GL_LINEAR : GL_NEAREST;
    if (quality <= 0.25f)
        return GL_NEAREST;
    return quality <= 0.75f ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR_MIPMAP_LINEAR;
}

} // namespace

void* ZenImage::internal(const ZenCanvas* canvas) const
{
    if (!canvas) {
        if (director()->state().gl.hasContext())
            createInternalImage(0);
        return nullptr;
    }
    if (isEmpty(*this))
        return nullptr;
    if (const Realisation* known = firstRealisation())
        return known->handle;
    const ZenView* const window = windowWithLists(canvas);
    if (!window)
        return nullptr;
    return makeList(*this, *window, "ZenImage::internal : Can't create image display list.\n",
                    [this](unsigned int list) { createInternalImage(list); });
}

void ZenImage::createInternalImage(unsigned int list) const
{
    constexpr GLenum formats[] = {GL_LUMINANCE, GL_LUMINANCE_ALPHA, GL_RGB, GL_RGBA};
    int before = 0;
    unsigned int texture = 0;
    if (list) {
        glGetIntegerv(GL_TEXTURE_BINDING_2D, &before);
        glGenTextures(1, &texture);
    }
    glBindTexture(GL_TEXTURE_2D, texture);
    if (isEmpty(*this)) // removes the pixels of the previous image
        return glTexImage2D(GL_TEXTURE_2D, 0, GL_RGB, 0, 0, 0, GL_RGB, GL_UNSIGNED_BYTE, nullptr);
    for (GLenum scale : {GL_RED_SCALE, GL_GREEN_SCALE, GL_BLUE_SCALE, GL_ALPHA_SCALE})
        glPixelTransferf(scale, 1);
    for (GLenum bias : {GL_RED_BIAS, GL_GREEN_BIAS, GL_BLUE_BIAS, GL_ALPHA_BIAS})
        glPixelTransferf(bias, 0);
    const ZenUnpacking unpacking;
    ZenImageLevels level(*this);
    do
        glTexImage2D(GL_TEXTURE_2D, level.number(), m_type, static_cast<int>(level.width()),
                     static_cast<int>(level.height()), 0, formats[m_type - 1], GL_UNSIGNED_BYTE, level.pixels());
    while (m_mipmap && level.next());
    if (!list)
        return;
    glBindTexture(GL_TEXTURE_2D, static_cast<unsigned int>(before));
    glNewList(list, GL_COMPILE);
    glBindTexture(GL_TEXTURE_2D, texture);
    glEndList();
    director()->state().gl.deleteWithList(list, texture);
}

void* ZenTexture::internal(const ZenCanvas* canvas) const
{
    if (!canvas) {
        if (director()->state().gl.hasContext())
            createInternalTexture(0, 0);
        return nullptr;
    }
    if (const Realisation* known = firstRealisation())
        return known->handle;
    const ZenView* const window = windowWithLists(canvas);
    if (!window)
        return nullptr;
    const auto imageList = static_cast<unsigned int>(reinterpret_cast<unsigned long>(m_image->internal(canvas)));
    if (!imageList)
        ZenError("ZenTexture::internal : Internal error (image display list).\n");
    return makeList(*this, *window, "ZenTexture::internal: Can't create texture display list.\n",
                    [&](unsigned int list) { createInternalTexture(list, imageList); });
}

void ZenTexture::createInternalTexture(unsigned int list, unsigned int imageList) const
{
    if (list)
        glNewList(list, GL_COMPILE);
    if (imageList)
        glCallList(imageList);
    else
        glBindTexture(GL_TEXTURE_2D, 0); // an image without a list has its pixels in this texture object
    setGeneration(m_generation, m_directionU, m_directionV);
    setModel(m_model, m_blendColor);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, m_repeatU ? GL_REPEAT : GL_CLAMP);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, m_repeatV ? GL_REPEAT : GL_CLAMP);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, smallFilter(m_quality, m_image->mipmap()));
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, m_quality >= 0.5f ? GL_LINEAR : GL_NEAREST);
    if (list)
        glEndList();
}

void ZenDirector::createTextureDisplayLists(const ZenScene* scene)
{
    const ZenView* const window = scene->window();
    if (!m_state->texturesPending || !window)
        return;
    for (const ZenTexture* texture : m_state->textures.textures())
        texture->internal(window);
    m_state->texturesPending = false;
}
