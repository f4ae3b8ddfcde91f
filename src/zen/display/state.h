#pragma once

#include "display/colors/color_aliases.h"
#include "display/colors/color_index.h"
#include "display/gl_side.h"
#include "display/image_table.h"
#include "display/makeup_table.h"
#include "display/members.h"
#include "display/name_table.h"
#include "display/pointer_holds.h"
#include "display/relief_looks.h"
#include "display/texture_table.h"

#include <zen/canvas.h>
#include <zen/director.h>
#include <zen/list.h>
#include <zen/messages.h>
#include <zen/table.h>
#include <zen/view.h>
#include <zen/watch.h>

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

class ZenBalloonStage;
class ZenBalloonTimer;
struct _XIC;

// Everything that a director holds. Most of the library reads these values through the operations of ZenDirector.
struct ZenDirectorState {
    explicit ZenDirectorState(ZenDirector* director) : gl(director) {}

    // The connection to the X server.
    _XDisplay* display = nullptr;
    bool ownsDisplay = false;
    bool closed = false;
    int descriptor = -1;
    unsigned long nextRequest = 0; // the number of the next X request when the loop last exchanged data with the server
    Zen2dRect lastScreen;          // the size of the screen when the director was closed
    unsigned short depth = 0;      // depth, visual and colormap are those of 2D windows
    void* visual = nullptr;
    unsigned long colormap = 0;
    std::unique_ptr<ZenCanvas> rootCanvas;
    std::unique_ptr<ZenCanvas> screenCanvas; // only where 2D windows differ from the screen in depth
    std::string applicationName;
    std::optional<std::string> path = ".";

    _XGC* depth1Context = nullptr; // X graphics contexts for bitmaps of these depths, made when first needed
    _XGC* depth8Context = nullptr;

    // Resources by name or by content. The tables do not own the resources, but all resources die with the director.
    ZenNameTable<ZenColor> colors{1000};
    ZenColorAliases colorAliases;
    ZenColorIndex colorIndex; // also has colours whose name now finds another one, such as a material of the same tint
    struct NearestColor {
        ZenColor* color = nullptr;
        unsigned int distance = 0;
    };
    std::unordered_map<std::uint64_t, NearestColor> nearestColors; // cleared when a colour comes or goes
    ZenNameTable<ZenRasterFont> fonts{1000};
    std::set<std::string> unmatchedFonts; // patterns for which the server has no font
    ZenNameTable<ZenVectorialFont> vectorialFonts{1000};
    ZenMakeUpHashTable makeUps{2000};
    ZenReliefLooks reliefLooks;
    ZenTextureHashTable textures{100};
    std::unordered_map<const ZenTexture*, ZenMissingImage> missingImages;
    ZenImageTable images;
    ZenMembers<ZenBitmap> bitmaps;
    ZenMembers<ZenCursor> cursors;
    ZenMembers<ZenPattern> patterns;
    ZenMembers<ZenLineStyle> lineStyles;
    ZenMembers<ZenEnvironment> environments;

    // The defaults. The director has a use of each.
    ZenMakeUp* defaultMakeUp = nullptr;
    ZenMakeUp* wideMakeUp = nullptr;
    ZenRasterFont* defaultFont = nullptr;
    ZenVectorialFont* defaultVectorialFont = nullptr;
    ZenColor* defaultBackground = nullptr;
    ZenColor* defaultForeground = nullptr;
    ZenPattern* defaultPattern = nullptr;
    ZenCursor* defaultCursor = nullptr;
    ZenLineStyle* defaultLineStyle = nullptr;
    ZenEnvironment* defaultEnvironment = nullptr;
    ZenImage* defaultImage = nullptr;
    ZenTexture* defaultTexture = nullptr;

    ZenMakeUpAttributes scratchMakeUp; // the attributes that a derivation starts from; holds no uses
    ZenTextureParameters scratchTexture{};

    // Events.
    ZenHashTable views{1000}; // by window
    ZenEvent lastPress;
    unsigned short doubleClickPeriod = 200;
    _XIC* composer = nullptr;                   // composes letters that take several keys
    ZenList grabs;                              // views that take all input; the first one gets it
    std::vector<ZenWatch<ZenView>> usedWindows; // all, in the order in which the user last typed or clicked there
    std::unordered_set<ZenTimer*> timers;
    ZenMembers<ZenWorkProcedure> workProcedures;
    ZenMembers<ZenRole> roles;
    ZenMembers<ZenTheater> theaters;

    // Who gets a press: x11/presses.cpp says how these play together.
    std::function<bool(const ZenEvent& press)> closesBeside; // from an open list or menu bar; returns whether it closed
    struct Pressed {
        ZenWatch<ZenView> view; // gets the drag and the release, since the server had sent the press elsewhere
        bool isHolding = false; // the pointer, which it lets go with the release
    } pressed;
    ZenPointerHolds holds;

    // Who gets a key: x11/typing.cpp says how these play together.
    std::unordered_map<unsigned short, ZenWatch<ZenView>> keysDown; // by code: the view that got the press, or null
    struct HeldKey {                                                // Tab or Return, which act when they are released
        unsigned int keycode = 0;                                   // 0: none is held, or it has acted
        ZenEvent press;
    } heldKey;
    ZenWatch<ZenView> opening; // a dialog that gets the keys before it is on the screen
    struct {                   // the window that has taken the keyboard for a click which the server had sent elsewhere
        ZenWatch<ZenView> window;
        unsigned long request = 0; // keys that the server has sent before this one are meant for the window, too
    } tookKeys;
    ZenWatch<ZenView> typedBefore; // where the keys of the window that was clicked last went before that click
    bool inputWasUsed = false; // the last event in a stage or a scene, by an actor, an editing mode or an accelerator

    std::unique_ptr<ZenMessageDatabase> messages;
    ZenKey* language = nullptr;

    ZenBitmap* screenBuffer = nullptr;
    ZenBitmap* otherBuffer = nullptr; // for windows of another depth
    bool drawingBuffered = false;
    struct {
        const ZenCanvas* canvas = nullptr;
        Zen2dPoint origin;
    } drawnPart; // the part of a window that is being drawn in a bitmap; patterns must continue those around it

    // Balloons.
    ZenMakeUp* balloonMakeUp = nullptr;
    bool balloonsEnabled = true;
    unsigned int balloonShowDelay = 1000, balloonHideDelay = 5000; // milliseconds
    ZenBalloonStage* balloon = nullptr;
    ZenBalloonTimer* balloonTimer = nullptr;

    // 3D.
    ZenPick3d pick;
    ZenStage* highlightedStage = nullptr;
    ZenTheater* highlightedTheater = nullptr;
    bool redrawsWhole = false;
    ZenGlSide gl;
    __GLXcontextRec* glContext = nullptr; // null until first needed
    bool glVisualIsMissing = false;       // set when the context was needed
    unsigned short glVersion = 10;
    unsigned int markerLists = 0; // the first of forty display lists
    bool texturesPending = true;
};

// The director's buffer for canvases like this one, enlarged to this size if necessary.
ZenBitmap* ZenScreenBuffer(const ZenCanvas& canvas, unsigned long width, unsigned long height);
