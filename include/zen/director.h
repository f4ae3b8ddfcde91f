#pragma once

#include <zen/attributes.h>
#include <zen/color.h>
#include <zen/event.h>
#include <zen/geometry2d.h>
#include <zen/geometry3d.h>
#include <zen/image.h>
#include <zen/texture.h>

#include <memory>

class ZenActor;
class ZenBitmap;
class ZenCanvas;
class ZenCursor;
class ZenEnvironment;
class ZenKey;
class ZenLineStyle;
class ZenList;
class ZenMakeUp;
class ZenMessageDatabase;
class ZenPattern;
class ZenPolygon;
class ZenRasterFont;
class ZenRole;
class ZenScene;
class ZenStage;
class ZenTheater;
class ZenTimer;
class ZenVectorialFont;
class ZenView;
class ZenWorkProcedure;
struct ZenDirectorState;
struct __GLXcontextRec;
struct _XDisplay;
struct _XGC;

enum ZenPickType { ZenPickNothing = 0, ZenPickVertex = 1, ZenPickEdge = 2, ZenPickFace = 3, ZenPickBox = 4 };

// The last hit in a 3D scene, not counting handles. `first` is the number of the face that was hit, or of the line or
// letter where an actor has several. `second` is the corner that was hit, or the one where the edge ends; inside a face
// it is the number of corners. Where there is no such number, it is -1. The point is in the world.
struct ZenPick3d {
    const ZenActor* actor = nullptr;
    const ZenPolygon* polygon = nullptr;
    ZenPickType type = ZenPickNothing;
    long first = -1, second = -1;
    Zen3dPoint point;
};

// The root object, one for each X display. A director hands out colours, fonts, makeups and all other named resources,
// and returns the same object for equal ones. To keep a resource, hold it in a ZenUse. Deleting the director deletes
// everything that it has, windows included.
class ZenDirector {
public:
    // Without a display name the variable DISPLAY decides. The process ends when the display cannot be opened. The
    // arguments of main() are not looked at.
    explicit ZenDirector(const char* applicationName = "Zen", const char* displayName = nullptr, int argc = 0,
                         char** argv = nullptr);
    ZenDirector(void* display, const char* applicationName); // the application keeps the connection
    virtual ~ZenDirector();
    ZenDirector(const ZenDirector&) = delete;
    ZenDirector& operator=(const ZenDirector&) = delete;
    void close(); // what the destructor does; the object stays, for those who still ask isClosed()

    // Colours by name ("red", "#F00") or by channels from 0 to 1; the last argument has no effect. Never null: an
    // unknown name gives the default foreground.
    virtual ZenColor* color(const char* name, unsigned long);
    virtual ZenColor* color(const float& red, const float& green, const float& blue, unsigned long index);
    virtual ZenColor* colorHSV(const float& hue, const float& saturation, const float& value, unsigned long index);
    virtual ZenColor* colorHLS(const float& hue, const float& lightness, const float& saturation, unsigned long index);
    virtual ZenColor* material(const ZenRGB& ambient, const ZenRGB& diffuse, const ZenRGB& specular,
                               const ZenRGB& emissive, const float shininess, const float transparency);
    virtual ZenColor* material(const char* name); // "metal00" is gold, the first one in metal.mat
    virtual ZenEnvironment* environment(const ZenRGB& ambient, const float alpha, const float constant,
                                        const float linear, const float quadratic, unsigned long localViewer,
                                        unsigned long twoSided); // always a new environment

    // "%helvetica-12-BI" is a family, a size in pixels and a style; other names are the X server's own. There are only
    // the sizes that fontSizes() lists: for others you get the default font.
    virtual ZenRasterFont* font(const char* name);
    virtual ZenVectorialFont* vfont(const char* file); // such as "Stencil.bez"
    virtual ZenRasterFont* systemFont(const char* name);
    virtual ZenRasterFont* font(const char* family, unsigned short size, ZenFontStyle style, const char* foundry);

    // "solid", "clear", "gray", "cross", "horiz", "vert", "diaglr", "diagrl", from dense to thin "dark4" to "dark1" and
    // "light1" to "light4", and for surfaces in 3D scenes "3d_grey1", "3d_grey2", "3d_light1" and "3d_light2". Null
    // when no pattern has this name; the longer form makes a pattern.
    virtual ZenPattern* pattern(const char* name) const;
    virtual ZenPattern* pattern(const char* name, unsigned long width, unsigned long height, const unsigned char* bits);
    virtual ZenCursor* cursor(const char* name);

    // The makeup with these attributes. Null stands for the default, or for none.
    virtual ZenMakeUp* makeUp(ZenColor* background, ZenColor* foreground, ZenLineStyle* lineStyle,
                              unsigned short lineWidth, ZenPattern* pattern, ZenRasterFont* font,
                              ZenBitmap* colorPattern, ZenFillStyle fillStyle, ZenArcMode arcMode, ZenFillRule fillRule,
                              ZenVectorialFont* vfont, unsigned long distinguish, unsigned long smooth,
                              ZenCullingMode cull, ZenFaceStyle frontStyle, ZenFaceStyle backStyle,
                              ZenMarkerType markerType, unsigned short markerScale, ZenTexture* texture);

    // The makeup that differs from another in one attribute.
    virtual ZenMakeUp* makeUpBackground(const ZenMakeUp* makeUp, ZenColor* color);
    virtual ZenMakeUp* makeUpForeground(const ZenMakeUp* makeUp, ZenColor* color);
    virtual ZenMakeUp* makeUpPattern(const ZenMakeUp* makeUp, ZenPattern* pattern);
    virtual ZenMakeUp* makeUpLineStyle(const ZenMakeUp* makeUp, ZenLineStyle* style);
    virtual ZenMakeUp* makeUpLineWidth(const ZenMakeUp* makeUp, unsigned short width);
    virtual ZenMakeUp* makeUpFont(const ZenMakeUp* makeUp, ZenRasterFont* font);
    virtual ZenMakeUp* makeUpColorPattern(const ZenMakeUp* makeUp, ZenBitmap* pattern);
    virtual ZenMakeUp* makeUpFillStyle(const ZenMakeUp* makeUp, ZenFillStyle style);
    virtual ZenMakeUp* makeUpArcMode(const ZenMakeUp* makeUp, ZenArcMode mode);
    virtual ZenMakeUp* makeUpFillRule(const ZenMakeUp* makeUp, ZenFillRule rule);
    virtual ZenMakeUp* makeUpSmooth(const ZenMakeUp* makeUp, unsigned long smooth);
    virtual ZenMakeUp* makeUpDistinguish(const ZenMakeUp* makeUp, unsigned long distinguish);
    virtual ZenMakeUp* makeUpCull(const ZenMakeUp* makeUp, ZenCullingMode mode);
    virtual ZenMakeUp* makeUpFrontStyle(const ZenMakeUp* makeUp, ZenFaceStyle style);
    virtual ZenMakeUp* makeUpBackStyle(const ZenMakeUp* makeUp, ZenFaceStyle style);
    virtual ZenMakeUp* makeUpMarkerType(const ZenMakeUp* makeUp, ZenMarkerType type);
    virtual ZenMakeUp* makeUpMarkerScale(const ZenMakeUp* makeUp, const unsigned short& scale);
    virtual ZenMakeUp* makeUpVectorialFont(const ZenMakeUp* makeUp, ZenVectorialFont* font);
    virtual ZenMakeUp* makeUpTexture(const ZenMakeUp* makeUp, ZenTexture* texture);

    // The texture with these parameters, and the texture that differs from another in one of them.
    virtual ZenTexture* texture(ZenTextureGeneration generation, ZenImage* image, ZenTextureModel model,
                                const ZenRGB& blendColor, unsigned long repeatU, unsigned long repeatV,
                                const float& quality, const Zen3dVector& directionU, const Zen3dVector& directionV,
                                const float& translationU, const float& translationV, const double& rotation,
                                const float& scaleU, const float& scaleV, const float& centerU, const float& centerV);
    virtual ZenTexture* textureGeneration(const ZenTexture* texture, ZenTextureGeneration generation);
    virtual ZenTexture* textureImage(const ZenTexture* texture, ZenImage* image);
    virtual ZenTexture* textureModel(const ZenTexture* texture, ZenTextureModel model);
    virtual ZenTexture* textureBlendColor(const ZenTexture* texture, const ZenRGB& color);
    virtual ZenTexture* textureRepeatUV(const ZenTexture* texture, unsigned long u, unsigned long v);
    virtual ZenTexture* textureQuality(const ZenTexture* texture, const float& quality);
    virtual ZenTexture* textureDirectionUV(const ZenTexture* texture, const Zen3dVector& u, const Zen3dVector& v);
    virtual ZenTexture* textureTranslation(const ZenTexture* texture, const float& u, const float& v);
    virtual ZenTexture* textureRotation(const ZenTexture* texture, const double& degrees);
    virtual ZenTexture* textureScaleFactor(const ZenTexture* texture, const float& u, const float& v);
    virtual ZenTexture* textureCenter(const ZenTexture* texture, const float& u, const float& v);
    virtual ZenTexture* textureMatrix2d(const ZenTexture* texture, const float& translationU, const float& translationV,
                                        const double& rotation, const float& scaleU, const float& scaleV,
                                        const float& centerU, const float& centerV);
    virtual ZenTexture* textureIdentity(const ZenTexture* texture);
    // Writes a PNM file, in which transparency is lost and luminance becomes black or white. With pnm 0 transparency is
    // kept, in a format that only this library reads.
    virtual unsigned long writeImage(const char* file, const ZenImage* image, unsigned long raw,
                                     unsigned long pnm) const;

    virtual ZenLineStyle* lineStyle(unsigned short count, const unsigned char* dashes, unsigned short offset,
                                    unsigned short mask); // a new style, which belongs to the caller
    // "solid", as for any unknown name, "dot", "doubledot", "dash", "longdash", "dashdot", "dashdoubledot",
    // "alternate".
    virtual ZenLineStyle* lineStyle(const char* name) const;
    virtual ZenCursor* positionToCursor(ZenPosition position);

    virtual ZenBitmap* bitmap(const char* name) const;
    // XBM, XPM, GIF, and BMP of up to 256 colours. Never null: what cannot be read gives a question mark.
    virtual ZenBitmap* readBitmap(ZenCanvas* canvas, const char* name);
    virtual ZenBitmap* readAsciiBitmap(ZenCanvas* canvas, const char* name);

    virtual int* get3dRendererConfig() const; // what an OpenGL visual must have
    virtual unsigned long initializeVisual(); // returns the drawable on which resources are realised

    ZenRasterFont* font(const char* family, unsigned short size, const char* resolution, ZenFontStyle style,
                        const char* foundry);
    int* fontSizes(const char* family, ZenFontStyle style, int& count, const char* foundry) const;
    ZenColor* nearestColor(unsigned short red, unsigned short green, unsigned short blue, unsigned int* distance) const;
    ZenRGB defaultAmbientColor() const { return {0.2f, 0.2f, 0.2f}; }
    ZenRGB defaultDiffuseColor() const { return {0.8f, 0.8f, 0.8f}; }
    ZenRGB defaultSpecularColor() const { return {}; }
    ZenRGB defaultEmissiveColor() const { return {}; }

    ZenImage* image(const char* file, unsigned long mipmap) const; // such as "wood.ppm"; never null
    ZenImage* image(ZenImageType type, unsigned long width, unsigned long height, const unsigned char* pixels,
                    const char* name, unsigned long mipmap) const;
    ZenImage* defaultImage() const;
    ZenTexture* defaultTexture() const;

    // How an object looks unless it is given something else.
    ZenMakeUp* defaultMakeUp() const;
    ZenMakeUp* wideMakeUp() const;
    ZenMakeUp* balloonMakeUp() const;
    ZenRasterFont* defaultFont() const;
    ZenVectorialFont* defaultVectorialFont() const; // may be null
    ZenColor* defaultBackground() const;
    ZenColor* defaultForeground() const;
    ZenPattern* defaultPattern() const;
    ZenCursor* defaultCursor() const;
    ZenLineStyle* defaultLineStyle() const;
    ZenEnvironment* defaultEnvironment() const;

    // Events. A loop of your own that waits for something calls waitAndDispatchEvents() again and again.
    void readAndDispatchEvents() const;
    void waitAndDispatchEvents() const;
    void grab(ZenView* view); // all input goes to the view that grabbed last
    void unGrab(ZenView* view);
    unsigned long isGrabbed(ZenView* view) const;
    ZenView* grabView() const;
    void setDoubleClickPeriod(unsigned short milliseconds); // 200 at first; 0: every press is a ZenButtonDown
    unsigned short getDoubleClickPeriod() const;
    ZenEvent* lastEvent() const; // the last button press
    void add(ZenWorkProcedure* procedure);
    unsigned long remove(ZenWorkProcedure* procedure);

    // Data files are found along the search path, folders separated by ':'.
    void setPath(const char* path);
    void appendToPath(const char* path);
    void prependToPath(const char* path);
    const char* path() const;
    char* findInPath(const char* name) const; // valid until the next call; null when there is no such file

    // An X resource of the application. The library itself reads font, vfont, zenBackground, zenForeground and ZenPath.
    const char* resource(const char* name, const char* fallback) const;
    // The clipboard is the X server's cut buffer, which few other programs read. Length 0 means the whole text. Returns
    // 0 when the text is too long for the server, and leaves the clipboard as it was. Where the server lets the program
    // change nothing, as over `ssh -X`, the text reaches no other program.
    unsigned long setClipboard(const char* text, int length) const;
    char* getClipboard(int& length) const; // valid until the next call
    void movePointer(Zen2dPoint& position) const;
    void translatePointer(Zen2dPoint& displacement) const;
    void queryPointer(long& x, long& y, unsigned short& modifiers) const;
    Zen2dPoint queryPointer() const;
    void bell(int percent) const;
    void flush();
    void synchronize(int on);
    int hasEvents() const;

    ZenView* view(const char* name) const;
    ZenView* view(const Zen2dPoint& screenPosition) const;
    unsigned long findView(ZenView* view) const;
    const char* systemName() const;
    ZenBitmap* screenBuffer(unsigned long width, unsigned long height); // shared by all: draw and copy without a break
    unsigned long isDrawingBuffered() const;
    void setDrawingBuffered(unsigned long buffered);

    _XDisplay* display() const;
    ZenCanvas* rootCanvas() const; // what 2D windows and bitmaps share is realised on it
    ZenCanvas* screenCanvas();     // the screen itself: a makeup that overwrites draws over all windows
    int screenWidth() const;
    int screenHeight() const;
    unsigned short depth() const; // of 2D windows
    unsigned long isClosed() const;
    unsigned long redrawsWhole() const; // 1: 3D scenes always redraw everything

    void indexToRGB(unsigned int index, float& red, float& green, float& blue) const; // asks the server each time
    unsigned long defaultColormap(unsigned int& size) const;
    void* defaultVisual() const;
    void colorTable(unsigned short* red, unsigned short* green, unsigned short* blue, const ZenCanvas* canvas) const;
    unsigned long numberOfColors() const;
    _XGC* defaultDepth1MakeUp(const ZenCanvas* canvas); // X graphics contexts for bitmaps of these depths
    _XGC* defaultDepth8MakeUp(const ZenCanvas* canvas);

    // Balloons, the small windows that explain actors.
    void showBalloon(unsigned long enable);
    void setBalloonMakeUp(ZenMakeUp* makeUp);
    unsigned long mapBalloon(ZenActor* actor, const Zen2dPoint& screenPosition); // 0 when the actor has none
    void hideBalloon();
    void runBalloonTimer(ZenStage* stage, const ZenEvent& event);
    void runBalloonTimer(ZenTheater* theater, ZenScene* scene, const ZenEvent& event);
    void suspendBalloonTimer();

    ZenMessageDatabase* messages() const;
    ZenKey* language() const;

    const ZenPick3d& pick3dRecord() const;
    void setPick3dRecord(const ZenScene* scene, ZenPickType type, const ZenActor* actor, const ZenPolygon* polygon,
                         const Zen3dPoint* point, const long first, const long second);
    ZenStage* highlightedStage() const;
    ZenTheater* highlightedTheater() const;
    void setHighlighted(ZenStage* stage, ZenTheater* theater);

    // OpenGL.
    __GLXcontextRec* glContext() const; // shares its display lists with every 3D window; null without 3D
    unsigned short glVersion() const;   // times ten
    void createTextureDisplayLists(const ZenScene* scene);             // makes the missing ones
    unsigned long marker(ZenMarkerType type, unsigned int size) const; // a display list
    void immediateMarker(ZenMarkerType type, unsigned int size) const;

    // Resources, timers and views call these themselves when they are made and deleted.
    unsigned long addColor(ZenColor* color, long);
    void addColorName(ZenColor* color, const char* name);
    void removeColorNames(ZenColor* color);
    unsigned long addMakeUp(ZenMakeUp* makeUp);
    unsigned long addImage(ZenImage* image);
    unsigned long addTexture(ZenTexture* texture);
    unsigned long addFont(ZenRasterFont* font, const char* xFontName);
    unsigned long addVectorialFont(ZenVectorialFont* font, const char* name);
    unsigned long addLineStyle(ZenLineStyle* style);
    unsigned long addCursor(ZenCursor* cursor);
    void addView(ZenView* view);
    void removeView(ZenView* view);
    void add(ZenBitmap* bitmap);
    void add(ZenTimer* timer);
    void add(ZenTheater* theater);
    void add(ZenRole* role);
    void remove(ZenColor* color);
    void remove(ZenMakeUp* makeUp);
    void remove(ZenImage* image);
    void remove(ZenTexture* texture);
    void remove(ZenRasterFont* font);
    void remove(ZenVectorialFont* font);
    void remove(ZenLineStyle* style);
    void remove(ZenCursor* cursor);
    void remove(ZenPattern* pattern);
    void remove(ZenEnvironment* environment);
    void remove(ZenBitmap* bitmap);
    void remove(ZenTimer* timer);
    void remove(ZenTheater* theater);
    void remove(ZenRole* role);

    void copyMakeUp(const ZenMakeUp* makeUp); // into the scratch makeup that derivations change
    ZenMakeUp* tmpMakeUp();
    void copyTexture(const ZenTexture* texture);
    ZenTexture* tmpTexture();

    ZenDirectorState& state() const { return *m_state; } // the library's own
    void markWatched() { m_watched = true; }

private:
    void awaitBalloon(ZenStage* stage, ZenTheater* theater, ZenScene* scene, const ZenEvent& event,
                      unsigned int delay); // milliseconds
    void initSlots();
    void systemInit(const char* applicationName, const char* displayName, int argc, const char* const* argv);
    void init();
    void initPath();
    void initDatabase();
    void initDefaultFonts();
    void initDefaultColors();
    void initDefaultPatterns();
    void initDefaultLineStyles();
    void initDefaultCursors();
    void initDefaultMakeUps();
    void closeContext();
    void closeResources();
    void releaseWorkProcedures();
    void systemClose();

    std::unique_ptr<ZenDirectorState> m_state;
    bool m_watched = false;
};

void ZenExit(int status);
