#pragma once

#include <zen/color.h>

#include <tuple>

class ZenMakeUp;
class ZenView;

// Dresses OpenGL in the makeups of a scene. It knows what is set, so that the same one costs nothing the next time, and
// can be put back after faces had colours of their own.
class ZenGlPen {
public:
    ZenGlPen() = default;
    ~ZenGlPen() { hold(nullptr); }
    ZenGlPen(const ZenGlPen&) = delete;
    ZenGlPen& operator=(const ZenGlPen&) = delete;

    // How the scene and the actor that is being drawn want it.
    const ZenView* window = nullptr;   // whose textures are display lists; null off the screen
    const ZenMakeUp* shadow = nullptr; // worn by everything while a shadow is drawn
    bool lighting = true;
    bool texturing = true;
    bool wireFrame = false;

    void forget();                                  // OpenGL was set by somebody else
    void wear(const ZenMakeUp* makeUp, bool unlit); // unlit: in the plain colour of lines and text

    const ZenMakeUp* worn(const ZenMakeUp* makeUp) const { return shadow ? shadow : makeUp; }
    bool isLit() const { return m_lit; }

    // Colours of single faces and vertices. A plain colour that is lit glows, which would drown them.
    void color(const ZenRGB& color) const;      // of a face
    void material(const ZenColor& color) const; // the same, with all that lighting needs
    void beginVertexColors() const;
    void endVertexColors() const;
    void restore() const; // what the makeup has
    void dim() const;     // takes its glow away

private:
    struct Material {
        ZenRGB diffuse, ambient, specular, emissive;
        float shininess = 0, alpha = 1;
    };

    void hold(ZenMakeUp* makeUp);
    static Material materialOf(const ZenColor& color);
    static void send(unsigned int faces, const Material& material);
    void setLit(bool lit);
    void setSurface(const ZenMakeUp& makeUp) const;
    void setTexture(const ZenMakeUp& makeUp) const;

    using Look = std::tuple<const ZenMakeUp*, bool, bool, bool>;
    Look m_look{};
    ZenMakeUp* m_makeUp = nullptr; // held: another one may come to the same address
    bool m_makeUpWasUsed = false;
    bool m_lit = false;
    bool m_knowsLit = false;
    bool m_twoMaterials = false;
    bool m_glows = false;
    ZenRGB m_color;
    Material m_front, m_back;
};
