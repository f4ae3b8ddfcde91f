#pragma once

#include <zen/attributes.h>
#include <zen/color.h>

#include <array>
#include <tuple>

class ZenMakeUp;
class ZenPattern;
class ZenTexture;
class ZenView;

// Dresses OpenGL in the makeups of a scene. It knows what is set and sends only what changes, and can put the makeup's
// colours back after faces had some of their own.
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

    // As every recorded picture begins and ends, so that it has only what is special about it.
    void undress();

    const ZenMakeUp* worn(const ZenMakeUp* makeUp) const { return shadow ? shadow : makeUp; }
    bool needsNormals() const;
    void setLit(bool lit);

    // Colours of single faces and vertices. A plain colour that is lit glows, which would drown them.
    void color(const ZenRGB& color) const;      // of a face
    void material(const ZenColor& color) const; // the same, with all that lighting needs
    void beginVertexColors() const;
    void endVertexColors() const; // as it was before
    void restore() const;         // what the makeup has
    void dim() const;             // takes its glow away
    void forgetMaterial() const;  // the next one is sent whole

private:
    using Channels = std::array<float, 4>;
    using Material = std::array<Channels, 5>; // in the order of kParts
    struct Surface {
        ZenFaceStyle front = ZenFaceFilled, back = ZenFaceFilled;
        unsigned short dashes = 0xFFFF, lineWidth = 1;
        bool smooth = true;
        unsigned int hidden = ZenCullBack;
        const ZenPattern* pattern = nullptr;
        const ZenTexture* texture = nullptr;
    };

    struct Materials {
        Material front{}, back{};
    };

    // What OpenGL has. Light and surface may have been set by others.
    struct Known {
        bool hasLight = false, hasSurface = false;
        bool lit = false;
        Surface surface;
        ZenRGB color;
        Materials materials;
    };
    friend class ZenKeptGl;

    void hold(ZenMakeUp* makeUp);
    static Material materialOf(const ZenColor& color);
    void send(const Material& front, const Material& back) const;
    Surface surfaceOf(const ZenMakeUp& makeUp) const;
    void setSurface(const Surface& surface);
    void setTexture(const ZenTexture* texture) const;

    using Look = std::tuple<const ZenMakeUp*, bool, bool, bool>;
    Look m_look{};
    ZenMakeUp* m_makeUp = nullptr; // held: another one may come to the same address
    bool m_makeUpWasUsed = false;
    bool m_glows = false;
    ZenRGB m_color;
    Material m_front{}, m_back{};

    mutable Known m_known;
    mutable Materials m_uncolored;
};
