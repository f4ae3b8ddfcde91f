// Applications may call OpenGL in draw3d(). What they change there must not affect other actors.

#include "gl/own_calls.h"

#include "gl/light_state.h"

#include <array>

#include <GL/gl.h>

namespace {

// Every OpenGL can stack 16 states. Actors that consist of others use up to 12, and the rest is for the application.
constexpr int kMostStates = 12;
int states = 0;

constexpr GLuint kNoList = ~0U;

// The state that stays the same from one actor to the next, unless an application changes it.
// clang-format off
constexpr GLenum kValues[] = {
    GL_ACTIVE_TEXTURE, GL_ALPHA_TEST, GL_BLEND, GL_BLEND_DST, GL_BLEND_EQUATION, GL_BLEND_SRC, GL_CLIP_PLANE0,
    GL_CLIP_PLANE1, GL_CLIP_PLANE2, GL_CLIP_PLANE3, GL_CLIP_PLANE4, GL_CLIP_PLANE5, GL_COLOR_LOGIC_OP,
    GL_COLOR_MATERIAL, GL_COLOR_SUM, GL_COLOR_WRITEMASK, GL_CULL_FACE, GL_CULL_FACE_MODE, GL_CURRENT_TEXTURE_COORDS,
    GL_DEPTH_CLEAR_VALUE, GL_DEPTH_FUNC, GL_DEPTH_RANGE, GL_DEPTH_TEST, GL_DEPTH_WRITEMASK, GL_DITHER, GL_DRAW_BUFFER,
    GL_EDGE_FLAG, GL_FOG, GL_FRONT_FACE, GL_LIGHTING, GL_LIGHT_MODEL_COLOR_CONTROL, GL_LINE_SMOOTH, GL_LINE_STIPPLE,
    GL_LINE_WIDTH, GL_MATRIX_MODE, GL_NORMALIZE, GL_POINT_SIZE, GL_POINT_SMOOTH, GL_POLYGON_MODE,
    GL_POLYGON_OFFSET_FACTOR, GL_POLYGON_OFFSET_FILL, GL_POLYGON_OFFSET_UNITS, GL_POLYGON_SMOOTH, GL_POLYGON_STIPPLE,
    GL_SCISSOR_BOX, GL_SCISSOR_TEST, GL_SHADE_MODEL, GL_STENCIL_TEST, GL_TEXTURE_2D, GL_VIEWPORT};
constexpr GLenum kOfMaterials[] = {GL_SPECULAR, GL_EMISSION, GL_SHININESS};
// clang-format on

constexpr std::size_t kRowsOfMatrix = 4;

struct State {
    std::array<std::array<float, 4>, std::size(kValues) + 2 * std::size(kOfMaterials) + kRowsOfMatrix> values{};
    ZenLightState lights = ZenLightsOfGl();

    bool operator==(const State&) const = default;
};

State stateOfGl()
{
    State state;
    auto next = state.values.begin();
    for (const GLenum value : kValues)
        glGetFloatv(value, next++->data());
    for (const GLenum side : {GL_FRONT, GL_BACK})
        for (const GLenum part : kOfMaterials)
            glGetMaterialfv(side, part, next++->data());
    glGetFloatv(GL_PROJECTION_MATRIX, next->data());
    return state;
}

} // namespace

ZenKeptGl::ZenKeptGl(ZenSceneGl& gl) :
    m_pen(gl.pen), m_known(gl.pen.m_known), m_records(gl.records), m_fits(states < kMostStates)
{
    if (!m_fits)
        return;
    ++states;
    glPushAttrib(GL_ALL_ATTRIB_BITS);
    if (!m_records)
        glGetFloatv(GL_PROJECTION_MATRIX, m_projection.data());
}

ZenKeptGl::~ZenKeptGl()
{
    if (m_fits) {
        --states;
        if (!m_records)
            restoreProjection();
        glPopAttrib();
        glEdgeFlag(GL_TRUE); // Mesa may forget to restore this
        m_pen.m_known = m_known;
        if (m_known.surface.texture) // its matrix is not restored, and neither are its pixels off the screen
            m_pen.m_known.hasSurface = false;
        m_pen.m_look = {};
        if (m_records) { // Mesa would leave out materials that it believes to be set; the call of a list prevents that
            glCallList(kNoList);
            m_pen.forgetMaterial();
        }
    } else {
        m_pen.forget();
    }
}

// OpenGL may have no room to stack another projection. A display list cannot load the old one, because it is used with
// other cameras, too.
void ZenKeptGl::restoreProjection() const
{
    std::array<float, 16> now{};
    glGetFloatv(GL_PROJECTION_MATRIX, now.data());
    if (now == m_projection)
        return;
    glMatrixMode(GL_PROJECTION);
    glLoadMatrixf(m_projection.data());
}

bool ZenDrawChangesGl(ZenSceneGl& gl, unsigned int list)
{
    const ZenKeptGl kept(gl);
    const State before = stateOfGl();
    glCallList(list);
    return stateOfGl() != before;
}
