#pragma once

#include <zen/attributes.h>
#include <zen/color.h>

#include <array>
#include <tuple>

class ZenMakeUp;
class ZenPattern;
class ZenTexture;
class ZenView;

// Sets OpenGL to the makeups of a scene. The pen remembers what is set, and sends only what changes. After faces with
// colours of their own, it can restore those of the makeup.
class ZenGlPen {
public:
    ZenGlPen() = default;
    ~ZenGlPen() { hold(nullptr); }
    ZenGlPen(const ZenGlPen&) = delete;
    ZenGlPen& operator=(const ZenGlPen&) = delete;

    // The settings of the scene, and of the actor that is being drawn.
    const ZenView* window = nullptr;   // the window whose display lists hold the textures; null off the screen
    const ZenMakeUp* shadow = nullptr; // replaces all makeups while a shadow is drawn, otherwise null
    bool lighting = true;
    bool texturing = true;
    bool wireFrame = false;

    void forget();                                  // somebody else may have changed OpenGL
    void wear(const ZenMakeUp* makeUp, bool unlit); // lines and text are unlit: they have a plain colour

    // Sets the state in which every recorded picture begins and ends, so that pictures hold only what differs from it.
    void undress();

    const ZenMakeUp* worn(const ZenMakeUp* makeUp) const { return shadow ? shadow : makeUp; }
    bool needsNormals() const;
    void setLit(bool lit);

    // Colours of single faces and vertices. Under light, a surface emits the plain colour of its makeup, which would
    // cover the colours of vertices: dim() stops this.
    void color(const ZenRGB& color) const;      // of a face
    void material(const ZenColor& color) const; // the same, with all that lighting needs
    void beginVertexColors() const;
    void endVertexColors() const; // restores the colours from before
    void restore() const;         // sets the colours of the makeup again
    void dim() const;             // stops the makeup from emitting its colour
    void forgetMaterial() const;  // all of the next material is sent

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

    // The present settings of OpenGL. While hasLight or hasSurface is false, others may have changed the light or the
    // surface.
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
    ZenMakeUp* m_makeUp = nullptr; // kept alive, since a new makeup could get the same address
    bool m_makeUpWasUsed = false;
    bool m_glows = false;
    ZenRGB m_color;
    Material m_front{}, m_back{};

    mutable Known m_known;
    mutable Materials m_uncolored; // those before beginVertexColors()
};
