#pragma once

#include <zen/polygon.h>

#include <GL/gl.h>

// The arrays of vertex data, ready to be sent to OpenGL. Vertices without edge flags or texture coordinates rely on the
// usual values: reset() sets these again.
class ZenGlVertices {
public:
    ZenGlVertices(const ZenVertexData& data, bool textured) :
        points(data.vertexPoints()), points4d(data.vertexPoints4d()), colors(data.vertexColors()),
        normals(data.vertexNormals()), pointIndex(data.vertexPointsIndex()), m_edges(data.vertexEdges()),
        m_textures(textured ? data.vertexTextures() : nullptr), m_colorIndex(data.vertexColorsIndex()),
        m_normalIndex(data.vertexNormalsIndex()), m_edgeIndex(data.vertexEdgesIndex()),
        m_textureIndex(data.vertexTexturesIndex())
    {
    }

    void send(unsigned int i) const
    {
        if (colors)
            glColor3fv(&colors[at(m_colorIndex, i)].red);
        if (normals)
            glNormal3fv(&normals[at(m_normalIndex, i)].x);
        if (m_edges)
            glEdgeFlag(m_edges[at(m_edgeIndex, i)].flag != 0);
        if (m_textures)
            glTexCoord2fv(&m_textures[at(m_textureIndex, i)].u);
        if (points)
            glVertex3fv(&points[at(pointIndex, i)].x);
        else
            glVertex4fv(&points4d[at(pointIndex, i)].x);
    }

    // Call this after glEnd(): display lists lose what comes between the last vertex and glEnd().
    void reset() const
    {
        if (m_edges)
            glEdgeFlag(GL_TRUE);
        if (m_textures)
            resetTexture();
    }
    static void resetTexture() { glTexCoord2f(0, 0); }

    bool hasPoints() const { return points || points4d; }

    const Zen3dPoint* const points;
    const Zen4dPoint* const points4d;
    const ZenRGB* const colors;
    const Zen3dVector* const normals;
    const unsigned int* const pointIndex;

private:
    static unsigned int at(const unsigned int* index, unsigned int i) { return index ? index[i] : i; }

    const ZenEdge* const m_edges;
    const ZenTextureUV* const m_textures;
    const unsigned int *const m_colorIndex, *const m_normalIndex, *const m_edgeIndex, *const m_textureIndex;
};
