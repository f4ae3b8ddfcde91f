#pragma once

#include <zen/attributes.h>
#include <zen/class_info.h>
#include <zen/counted.h>
#include <zen/geometry3d.h>
#include <zen/list.h>

#include <cstddef>
#include <type_traits>

class Zen2dDragger;
class Zen3dDragger;
class Zen3dLineDragger;
class Zen3dPlaneDragger;
class Zen3dTrackBallDragger;
class ZenBitmap;
class ZenCallback;
class ZenCanvas;
class ZenCast;
class ZenColor;
class ZenDirector;
class ZenEngine;
class ZenKey;
class ZenLineStyle;
class ZenMakeUp;
class ZenOStream;
class ZenPattern;
class ZenRasterFont;
class ZenRole;
class ZenScene;
class ZenStage;
class ZenTexture;
class ZenTheater;
class ZenVectorialFont;

// How a side of an actor follows the window's size. ZenFixed keeps the side's distance in pixels from the same side of
// the window, and ZenElastic changes the distance in proportion. With both, only the part beyond a fixed distance
// changes.
enum ZenActorAttachment { ZenNotAttached = 0, ZenFixed = 1, ZenElastic = 2, ZenFixedAndElastic = 3 };

// The bits of an actor's state.
enum ZenActorFlag : unsigned char {
    ZenWatchedFlag = 0, // never written to a file
    ZenVisibleFlag = 1,
    ZenSelectedFlag = 2,
    ZenSelectableFlag = 3,
    ZenMoveableFlag = 4,
    ZenResizeableFlag = 5,
    ZenSensitiveFlag = 6,
    ZenLinkFlag = 7, // the actor is a link between two others
    ZenVisitedFlag = 8,
    ZenNamedFlag = 9,
    ZenRoleFlag = 10,
    ZenCallbackNameFlag = 11,
    ZenSecondaryCallbackNameFlag = 12,
    ZenEngineFlag = 13,
    ZenFocusFlag = 14,
    ZenInvertedFlag = 15,
    ZenImmediateFlag = 16,
    ZenHighlightedFlag = 17,
    ZenAttachmentsFollowFlag = 18, // in files only
    ZenZBufferFlag = 19,
    ZenLightFlag = 20,
    ZenTrackBallFlag = 21,
    ZenHighlightAllowedFlag = 22,
    ZenInvariantFlag = 23,
    ZenFastFacesFlag = 24,
    ZenTextureFlag = 25,
    ZenBalloonFollowsFlag = 26, // in files only
    ZenOddColorsFlag = 27       // in files only: the colours are exchanged or the actor is inverted, not both
};

// The base of everything that windows and 3D scenes show. An actor belongs to one stage or one theater. Its look, a
// ZenMakeUp, and its behaviour, a ZenRole, are shared with all actors that look or behave alike.
//
// A class of your own overrides bbox2d(), draw2d() and apply2d(), calls leaveContainer() first in its destructor, and
// puts beginDrawing() and flushDrawing() around every visible change. If it overrides contains2d(), too, this also
// returns 1 where dragger2d() finds a handle: users could not drag handles beside the shape otherwise. For objects that
// can be copied, pasted and saved, write the class as actor_class.h shows: without this, a bare ZenActor comes back,
// which shows nothing.
class ZenActor {
public:
    ZenActor(ZenDirector* director, ZenMakeUp* makeUp); // a null makeup: the director's default, pink in text fields
    ZenActor(const ZenActor& other);                    // the same look and settings, but no name, role or callbacks
    explicit ZenActor(ZenIStream& in);
    ZenActor& operator=(const ZenActor&) = delete;
    virtual ~ZenActor();

    // State.
    virtual void setSelected(unsigned long selected);
    virtual void setLayer(unsigned short layer);
    virtual void setVisible(unsigned long visible);
    virtual void setFocus(unsigned long focus); // only a mark: ZenStage::setFocus() gives the keyboard to the actor
    virtual void setSensitive(unsigned long sensitive);
    virtual void setInverted(unsigned long inverted);
    virtual void setName(const char* name);
    virtual void setRole(ZenRole* role);
    virtual void setEngine(ZenEngine* engine); // now belongs to the actor; the previous engine is not deleted

    // Looks.
    virtual void setBackground(ZenColor* color);
    virtual void setForeground(ZenColor* color);
    virtual void setFont(ZenRasterFont* font);
    virtual void setColorPattern(ZenBitmap* pattern);
    virtual void setPattern(ZenPattern* pattern);
    virtual void setOverwrite(unsigned long overwrite); // like setMode(), for all actors that share the makeup
    virtual void setMode(ZenDrawMode mode);
    virtual void setFillStyle(ZenFillStyle style);
    virtual void setLineStyle(ZenLineStyle* style);
    virtual void setLineWidth(unsigned short width);
    virtual void setPlaneMask(unsigned int mask); // for all actors that share the makeup
    virtual void setArcMode(ZenArcMode mode);
    virtual void setFillRule(ZenFillRule rule);
    virtual void setMakeUp(ZenMakeUp* makeUp);
    virtual void setSmooth(unsigned long smooth);
    virtual void setDistinguish(unsigned long distinguish);
    virtual void setCull(ZenCullingMode mode);
    virtual void setFrontStyle(ZenFaceStyle style);
    virtual void setBackStyle(ZenFaceStyle style);
    virtual void setMarkerType(ZenMarkerType type);
    virtual void setMarkerScale(const float& scale);
    virtual void setVectorialFont(ZenVectorialFont* font);
    virtual void setTexture(ZenTexture* texture);
    virtual void notifyOnMakeUpChanged();
    virtual void invert(); // background and foreground change places

    // Apply a function to the actors that this one consists of, and to the others that must be saved with it.
    virtual void map(void (*function)(ZenActor*, void*), void* data);
    virtual void mapReferences(void (*function)(ZenActor*, void*), void* data);

    virtual const char* defaultRole() const; // given to an actor that is added without a role; may be null
    virtual unsigned long setHighlighted(unsigned long on, const Zen2dPoint& pointer, unsigned long redraw);
    virtual void allowHighlight(unsigned long allow); // gadgets allow it, 3D shapes only after allowHighlight(1)

    // Go around every visible change. With links 1, the links of the actor are redrawn as well.
    virtual void beginDrawing(unsigned long links);
    virtual void flushDrawing(unsigned long links);

    virtual ZenActor* copy() const;
    virtual ZenClassInfo* classInfo() const;
    virtual void write(ZenOStream& out) const;
    virtual Zen2dPoint beforeMappingBalloon(const Zen2dPoint& pointer); // the balloon's offset from the pointer

    // The handles of a selected actor, in the window. Returned arrays are valid until the next call.
    virtual Zen2dPoint* draggerVertex2d(unsigned int& count, const Zen2dMatrix* matrix) const;
    virtual void draggerDraw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const;
    virtual void draggerRegions2d(Zen2dRegion& region, const Zen2dMatrix* matrix) const;
    virtual Zen2dDragger* dragger2d(const Zen2dPoint& point, const Zen2dMatrix* matrix) const;

    // The matrix is the stage's transformer, which maps the actor's coordinates to the window. Null is the identity.
    virtual Zen2dRect bbox2dToStage(const Zen2dMatrix* matrix) const; // with the handles
    virtual Zen2dRect paintedBox(const Zen2dMatrix* matrix) const;    // the same with all that wide lines cover
    virtual unsigned long intersects2d(const Zen2dRegion& region, const Zen2dMatrix* matrix) const;
    virtual unsigned long inside2d(const Zen2dRegion& region, const Zen2dMatrix* matrix) const;
    virtual void drawFocus2d(ZenCanvas* canvas, const ZenMakeUp* makeUp, const Zen2dMatrix* matrix) const;
    virtual void computeFocusRegion2d(Zen2dRegion& region, const Zen2dMatrix* matrix) const;
    virtual void draw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const;
    virtual void apply2d(const Zen2dMatrix& matrix); // moves and scales the actor
    virtual Zen2dRect bbox2d(const Zen2dMatrix* matrix) const;
    virtual unsigned long contains2d(const Zen2dPoint& point, const Zen2dMatrix* matrix) const;

    virtual void setStage(ZenStage* stage); // the stage calls this
    virtual ZenStage* getStage() const;
    virtual void setDefaultAttachments(long distance);

    // In 3D scenes. No camera moves an invariant actor: its x and y go from -1 to 1 along the longer side of the
    // window, and its z from -1 at the back to 1 at the front.
    virtual void drawImmediate(const ZenScene* scene);
    virtual void drawStructure(const ZenScene* scene);
    virtual unsigned long drawInteractive(const ZenScene* scene); // 1 when it has drawn something simpler
    virtual void render3d(const ZenScene* scene);
    virtual const Zen3dMatrix* to3dWorld() const; // null is the identity
    virtual void to3dWorld(const Zen3dMatrix* matrix);
    virtual void rotateX(const double& degrees, unsigned long compose);
    virtual void rotateY(const double& degrees, unsigned long compose);
    virtual void rotateZ(const double& degrees, unsigned long compose);
    virtual void rotate(const Zen3dPoint& from, const Zen3dPoint& to, const double& degrees, unsigned long compose);
    virtual void translate(const float& x, const float& y, const float& z, unsigned long compose);
    virtual void scale(const float& x, const float& y, const float& z, unsigned long compose);
    virtual void build3dMatrix(const Zen3dPoint& centre, const Zen3dVector& translation, const double& ax,
                               const double& ay, const double& az, const Zen3dVector& scale);
    virtual void notifyOn3dMatrixChanged();
    virtual void immediate(unsigned long immediate);
    virtual void takeAPicture();
    virtual void setZBuffer(unsigned long on);
    virtual void set3dFastFaceRendering(unsigned long fast);
    virtual void setInvariant(unsigned long invariant);
    virtual void lightOn(unsigned long on);
    virtual void textureOn(unsigned long on);
    virtual void trackBallSelection(unsigned long selected);
    virtual void bboxToScene(Zen2dRegion& region, const Zen3dMatrix* matrix, unsigned long withHandles) const;
    virtual void drawFocus3d(const ZenScene* scene, const ZenMakeUp* makeUp) const;
    virtual void draw3d(const ZenScene* scene) const;
    virtual Zen3dVolume bbox3d(unsigned long inWorld) const;
    virtual unsigned long contains3d(const Zen2dPoint& point, const ZenScene* scene) const;
    virtual unsigned long intersects3d(const Zen2dRegion& region, const Zen3dMatrix* matrix) const;
    virtual unsigned long inside3d(const Zen2dRegion& region, const Zen3dMatrix* matrix) const;
    virtual Zen3dPoint* draggerVertex3d(unsigned int& count, unsigned long inWorld) const;
    virtual void draggerRegions3d(Zen2dRegion& region, const Zen3dMatrix* matrix) const;
    virtual void draggerDraw3d(const ZenScene* scene) const;
    virtual Zen3dDragger* dragger3d(const Zen2dPoint& point, const Zen3dMatrix* toScreen,
                                    const Zen3dMatrix* fromScreen);
    virtual Zen3dPoint* userDraggerVertex3d(unsigned int& count, unsigned long inWorld) const;
    virtual void userDraggerRegions3d(Zen2dRegion& region, const Zen3dMatrix* matrix) const;
    virtual void userDraggerDraw3d(const ZenScene* scene) const;
    virtual Zen3dDragger* userDragger3d(const Zen2dPoint& point, const Zen3dMatrix* toScreen,
                                        const Zen3dMatrix* fromScreen);
    virtual void setTheater(ZenTheater* theater); // the theater calls this
    virtual ZenTheater* getTheater() const;

    unsigned long isVisible() const { return getProperty(ZenVisibleFlag); }
    unsigned long isSelected() const { return getProperty(ZenSelectedFlag); }
    unsigned long isSelectable() const { return getProperty(ZenSelectableFlag); }
    unsigned long isMoveable() const { return getProperty(ZenMoveableFlag); }
    unsigned long isResizeable() const { return getProperty(ZenResizeableFlag); }
    unsigned long isSensitive() const { return getProperty(ZenSensitiveFlag); } // takes input
    unsigned long isFocus() const { return getProperty(ZenFocusFlag); }
    unsigned long isInverted() const { return getProperty(ZenInvertedFlag); }
    unsigned long isImmediate() const { return getProperty(ZenImmediateFlag); }
    unsigned long isHighlighted() const { return getProperty(ZenHighlightedFlag); }
    unsigned long hasZBuffer() const { return getProperty(ZenZBufferFlag); }
    unsigned long isLightOn() const { return getProperty(ZenLightFlag); }
    unsigned long trackBallSelection() const { return getProperty(ZenTrackBallFlag); }
    unsigned long isHighlightAllowed() const { return getProperty(ZenHighlightAllowedFlag); }
    unsigned long isInvariant() const { return getProperty(ZenInvariantFlag); }
    unsigned long is3dFastFaceRendering() const { return getProperty(ZenFastFacesFlag); }
    unsigned long isTextureOn() const { return getProperty(ZenTextureFlag); }
    void setSelectable(unsigned long selectable); // 0: clicks and balloons are those of what lies behind it
    void setMoveable(unsigned long moveable);     // to keep an actor in its place, also call setResizeable(0)
    void setResizeable(unsigned long resizeable);

    // Bits of the state by their numbers, without a redraw.
    void setProperty(unsigned char flag) { m_flags |= 1u << (flag & 31); }
    void removeProperty(unsigned char flag) { m_flags &= ~(1u << (flag & 31)); }
    unsigned long getProperty(unsigned char flag) const { return m_flags >> (flag & 31) & 1; }

    // Values that an application keeps with an actor. The actor does not own them.
    void setUserProperty(const ZenKey* key, void* value);
    void* getUserProperty(const ZenKey* key) const;
    void removeUserProperty(const ZenKey* key);
    unsigned long hasUserProperty(const ZenKey* key) const;

    // Names, behaviour and callbacks. A role calls the callback that the stage has under the actor's callback name, or
    // else the actor's own callback.
    char* getName() const;
    ZenRole* getRole() const;
    void setRole(const char* name); // no role at all, silently, if the name is not registered yet
    void setRole(std::nullptr_t) { setRole(static_cast<ZenRole*>(nullptr)); }
    ZenEngine* getEngine() const;
    void setCallback(ZenCallback* callback);
    ZenCallback* getCallback() const;
    void setSecondaryCallback(ZenCallback* callback);
    ZenCallback* getSecondaryCallback() const;
    void setCallbackName(ZenKey* name); // ZenGetKey("apply", 1) is the key of a name
    ZenKey* getCallbackName() const;
    void setSecondaryCallbackName(ZenKey* name);
    ZenKey* getSecondaryCallbackName() const;

    // How the actor follows the size of its window. The sides are left, right, top and bottom; ZenHorizontal lets the
    // width change and ZenVertical the height. To fill the window, attach the four sides with ZenFixed at a distance of
    // 0, and both directions with ZenElastic.
    void setAttachment(ZenPosition side, ZenActorAttachment kind, unsigned long distance);
    ZenActorAttachment getAttachment(ZenPosition side) const;
    unsigned long getAttachmentDistance(ZenPosition side) const;
    void removeAttachment(ZenPosition side);
    void removeAttachments();
    void saveAttachments(ZenOStream& out) const;
    void readAttachments(ZenIStream& in);

    // What appears when the pointer rests on the actor, laid out like a ZenReliefLabel. Without label and bitmap
    // nothing does.
    void setBalloonData(const char* label, ZenBitmap* bitmap, ZenPosition position, unsigned short space);
    const char* getBalloonLabel() const;
    ZenBitmap* getBalloonBitmap() const;
    ZenPosition getBalloonLabelBitmapPosition() const;
    unsigned short getBalloonLabelBitmapSpace() const;

    ZenMakeUp* makeUp() const { return m_makeUp; }
    unsigned short layer() const { return m_layer; }
    ZenDirector* director() const; // null after the director was deleted: the actor can then only be deleted
    const char* className() const;
    unsigned long isSubtypeOf(const char* className) const;
    unsigned long isSubtypeOf(const ZenClassInfo* info) const;

    Zen3dDragger* getDefault3dDragger() const;
    Zen3dLineDragger* get3dLineDragger() const;

    void markWatched() { setProperty(ZenWatchedFlag); }

    static ZenActor* read(ZenIStream& in);
    static ZenClassInfo* _classInfo;
    static ZenKey* _inVirtualStage; // key of the stage that shows an actor as a part of another actor
    static const Zen3dMatrix _identity;
    static Zen2dDragger* _default2dDragger;
    static Zen3dDragger* _default3dDragger;
    static Zen3dLineDragger* _line3dDragger;
    static Zen3dTrackBallDragger* _trackBall3dDragger;
    static Zen3dPlaneDragger* _plane3dDragger;

protected:
    // Leaves the stage or theater while the object is still whole, so that its place is repainted.
    void leaveContainer();

    void write(ZenOStream& out, unsigned int fileFlags) const; // with the flags that only files have

    ZenCast* home() const; // the stage or the theater that shows the actor
    void setFlag(ZenActorFlag flag, unsigned long on) { on ? setProperty(flag) : removeProperty(flag); }

    // Sets a member and redraws the actor, unless the member has this value already.
    template<class Value>
    void change(Value& member, const std::type_identity_t<Value>& value)
    {
        if (value == member)
            return;
        beginDrawing(1);
        member = value;
        takeAPicture(); // or scenes would go on showing the old picture
        flushDrawing(1);
    }

private:
    friend class ZenActorBracket;
    friend class ZenCast;
    friend class ZenGhost;
    friend class ZenLayer;

    void finishDeparture() const;
    void changeFlag(ZenActorFlag flag, unsigned long on, unsigned long links); // and redraws
    void wear(ZenMakeUp* makeUp);
    template<auto attribute, auto derive, class Value>
    void changeMakeUp(Value value, unsigned long links); // one attribute of the makeup
    void storeFlagged(ZenActorFlag flag, const ZenKey* key, void* value);
    void* getFlagged(ZenActorFlag flag, const ZenKey* key) const;
    void readItems(ZenIStream& in, unsigned int flags);

    ZenAList m_properties;
    unsigned int m_flags;
    unsigned short m_layer = 0;
    unsigned int m_place = 0; // in its layer
    ZenUse<ZenMakeUp> m_makeUp;
};

using zeninitZenActor = ZenClassRegistration<ZenActor>;

// While this is 1, changes of actors damage nothing.
void ZenForgetUpdateDrawing(unsigned long forget);
unsigned long ZenForgetUpdateDrawing();

// Sets the mask to the sides that are attached: left 2, top 4, right 8, bottom 16, width 32, height 64. Returns 0 when
// there are none.
unsigned long ZenComputeAttachs(const ZenActor* actor, unsigned short& mask);
void ZenUpdateStageAttachment(ZenActor* actor); // measures the fixed distances anew, after the actor was moved
void ZenUpdateStageAttachments(ZenStage* stage);
