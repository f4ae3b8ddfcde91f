#pragma once

#include <zen/actor.h>
#include <zen/event.h>
#include <zen/hooks.h>

#include <compare>
#include <functional>
#include <list>
#include <map>
#include <unordered_map>
#include <unordered_set>
#include <vector>

class ZenAccelerator;
class ZenLayer;
class ZenLinkImage;
class ZenView;

// What a stage and a theater have in common. They own actors in layers, know which actors are selected, linked, in
// focus or under the pointer, and hold accelerators and named callbacks.
class ZenCast {
public:
    ZenCast(const ZenCast&) = delete;
    ZenCast& operator=(const ZenCast&) = delete;

    // Actors. An actor that is added without a role gets its default role; to have none, call setRole(nullptr)
    // afterwards. The links of an actor are removed with it. With del 1, what is removed is also deleted. To bring an
    // actor to the front, append it again: it keeps its links. pop() and push() exchange two actors. makeLayer() is
    // ZenActor::setLayer() without a redraw.
    void append(ZenActor* actor, unsigned int layer); // on top of the layer
    void insert(ZenActor* actor, unsigned int layer); // at its bottom
    unsigned long remove(ZenActor* actor, unsigned long del);
    unsigned long remove(ZenActor** actors, unsigned int count, unsigned long del); // sets the entries of links to null
    void empty(unsigned long del);
    unsigned long pop(ZenActor* actor);  // changes places with the top actor of its layer
    unsigned long push(ZenActor* actor); // changes places with the bottom actor
    unsigned long makeLayer(ZenActor* actor, unsigned short layer);
    virtual unsigned long isVisible(ZenActor* actor) const = 0; // both the actor and its layer are
    unsigned int cardinal() const;
    ZenActor** objects(unsigned int& count) const; // all, bottom first; the caller's, from new[]; or null
    ZenActor* object(const char* name) const;
    void apply(void (*function)(ZenActor*, void*), void* data);

    // Selected actors, in the order in which they were selected.
    void makeSelected(ZenActor* actor); // after its selected flag has changed
    void deSelect();
    ZenActor* selection(unsigned int index) const;
    ZenActor** selections(unsigned int& count) const; // the caller's, from new[]; null when nothing is selected
    const std::list<ZenActor*>& selectionList() const { return m_selection; }
    void applyToSelections(void (*function)(ZenActor*, void*), void* data);
    // To the clipboard, with the actors at both ends of a selected link. A selection that is too large for the X server
    // leaves the clipboard as it was, and is not cut.
    virtual void cut();
    virtual void copy();

    // Links between actors.
    unsigned long isLink(ZenActor* actor) const { return actor->getProperty(ZenLinkFlag); }
    void addLink(ZenLinkImage* link);
    void removeLink(ZenLinkImage* link);
    void removeLinks(ZenActor* actor, unsigned long del);
    unsigned int fromLinksCardinal(ZenActor* actor) const;
    unsigned int toLinksCardinal(ZenActor* actor) const;
    ZenLinkImage* linkFrom(ZenActor* actor, unsigned int index) const;
    ZenLinkImage* linkTo(ZenActor* actor, unsigned int index) const;
    ZenKey* fromKey() const { return m_fromKey; } // under which an actor has the links that start there
    ZenKey* toKey() const { return m_toKey; }

    // Focus and highlight. Each stage and each theater has a focus of its own. A click in another one does not end it:
    // setFocus(nullptr) does.
    virtual ZenActor* getFocus() const;
    virtual void setFocus(ZenActor* actor); // if it is visible and sensitive; give it its role before
    virtual void moveFocusAfter();          // in reading order over the whole window, unless overridden
    virtual void moveFocusBefore();
    // 0: the focus stays as it is. While there is none, keys go to the actor under the pointer.
    void handleFocus(unsigned long on) { m_handlesFocus = on; }
    unsigned long handlesFocus() const { return m_handlesFocus; }
    virtual ZenActor* getHighlighted() const;
    virtual void setHighlighted(const Zen2dPoint& pointer, ZenActor* actor);
    void handleHighlight(unsigned long on) { m_handlesHighlight = on; }
    void takeInput(ZenActor* actor) { m_inputActor = actor; } // the actor's role gets every event, until null is given
    ZenActor* inputActor() const { return m_inputActor; }

    // Accelerators, and callbacks by name.
    void add(ZenAccelerator* accelerator); // which then belongs to the stage or theater
    unsigned long remove(ZenAccelerator* accelerator);
    void removeAccelerators(unsigned long del);
    void deleteAccelerators(ZenEventType type, unsigned short code, unsigned short modifiers); // 0: any
    void registerCallback(const char* name, ZenCallback* callback) { m_callbacks.registerCallback(name, callback); }
    ZenCallback* getCallback(const char* name) const { return m_callbacks.getCallback(name); }
    unsigned long removeCallback(const char* name) { return m_callbacks.removeCallback(name); }
    virtual unsigned long callCallback(ZenActor* actor) const;

    // Drawing. All damage between the outermost beginDrawing() and flushDrawing() is redrawn once. With erase 1, the
    // background is cleared first.
    virtual void beginDrawing() = 0;
    virtual void flushDrawing(unsigned long erase) = 0;
    virtual void flushAtOnce() { flushDrawing(1); } // without a moment of bare background
    virtual void abortDrawing() = 0;                // forgets the damage and closes all brackets
    virtual unsigned int isDrawing() const = 0;
    virtual bool isBusy() const = 0; // something changes, or is drawn
    virtual void invalidate(const ZenActor* actor, unsigned long links) = 0;
    virtual void draw(ZenActor* actor, unsigned long erase) = 0;
    virtual void drawAll(const Zen2dRegion* region, unsigned long erase) = 0; // null: all that can be seen

    void contentsChanged(); // the hooks hear of it once drawing has ended
    unsigned long isDying() const { return m_dying; }
    virtual ZenDirector* director() const = 0;

    void markWatched() { m_watched = true; }
    static const std::vector<ZenCast*>& all(); // stages and theaters of every director

protected:
    enum class End { Top, Bottom };
    enum class DefaultRole { No, Yes };
    struct ReadingPlace { // from top to bottom, and from left to right
        double y, x;
        auto operator<=>(const ReadingPlace&) const = default;
    };

    ZenCast(const char* fromKey, const char* toKey); // under which actors have their links
    virtual ~ZenCast();
    void setDying() { m_dying = 1; } // from now on nothing is drawn, and no hook is told of changes
    void close();                    // deletes the contents: called by the destructors of derived classes

    void add(ZenActor* actor, unsigned int layer, End end, DefaultRole role);
    ZenLayer* findLayer(unsigned int number, bool create);
    ZenLayer* findLayer(const ZenActor* actor) const;
    const std::map<unsigned int, ZenLayer*>& layers() const { return m_layers; }
    std::vector<ZenActor*> contents() const;
    std::vector<ZenLinkImage*> followersOf(const ZenActor* actor) const; // its links, and the links to these links
    void flushContents();                                                // the last step of each change of the contents
    void drawingEnded();                                                 // hooks hear of what changed meanwhile

    static std::vector<ZenActor*> readActors(ZenIStream& in, unsigned long withSize);
    // Adds the actors from the clipboard, after the function has moved them to their place.
    void paste(unsigned long select, const std::function<void(const std::vector<ZenActor*>&)>& place);

    bool canReceive(ZenActor* actor) const; // events: it is sensitive and visible
    ZenActor* receiverAt(const ZenEvent& event, ZenScene* scene, unsigned long withRole) const;
    unsigned long dispatch(const ZenEvent& event, ZenScene* scene); // to the actors
    unsigned long dispatchToAccelerators(const ZenEvent& event, ZenScene* scene);

    // Where stages and theaters differ. Events reach the actors of a theater through one of its scenes; in a stage the
    // scene is null.
    virtual ZenLayer* newLayer(unsigned short number) = 0;
    virtual void setHome(ZenActor* actor, bool here) = 0;          // tells the actor that it is here, or nowhere
    virtual bool isInside(const ZenActor*) const { return false; } // in this frame, which then cannot be added here
    virtual void invalidateAll() = 0;
    virtual void invalidateFocus(const ZenActor* actor) = 0; // the mark of the focus around the actor
    virtual void tellContentsChanged() = 0;                  // to the hooks
    virtual std::vector<ZenScene*> scenes() const = 0;       // through which actors hear of the focus
    virtual std::vector<ZenView*> views() const = 0;         // that show the actors
    bool hears(ZenScene* scene) const;                       // whether the scene is among them
    virtual ZenActor* actorAt(const ZenEvent& event, ZenScene* scene, unsigned long withRole) const = 0;
    virtual unsigned long offer(ZenRole* role, ZenActor* actor, const ZenEvent& event, ZenScene* scene) = 0;
    virtual void offer(ZenAccelerator* accelerator, const ZenEvent& event, ZenScene* scene) = 0;
    virtual ReadingPlace readingPlace(const ZenActor* actor) const = 0;
    virtual ZenCast* highlighted() const = 0; // the stage or theater whose highlight the director knows
    virtual void recordHighlight(bool here) = 0;

private:
    friend class ZenActor;
    friend class ZenGhost;
    friend class ZenLayer;

    // Contents.
    bool isHere(const ZenActor* actor) const;
    unsigned long clean(ZenActor* actor, unsigned long del);
    bool isLeaving(const ZenActor* actor) const;
    bool leaveLayer(ZenActor* actor);
    void forget(ZenActor* actor);
    void forget(ZenLayer* layer);
    void removeAll(const std::vector<ZenActor*>& actors, unsigned long del);
    void emptyOf(const std::vector<ZenActor*>& actors, unsigned long del);
    void apply(const std::vector<ZenActor*>& actors, void (*function)(ZenActor*, void*), void* data);
    unsigned long changePlaces(ZenActor* actor, End end);
    void dropFromSelection(ZenActor* actor);
    unsigned long storeSelection() const; // on the clipboard; 0 when that failed

    // Input.
    unsigned long offerTo(ZenActor* actor, const ZenEvent& event, ZenScene* scene);
    unsigned long dispatchPress(const ZenEvent& event, ZenScene* scene);
    unsigned long dispatchMotion(const ZenEvent& event, ZenScene* scene);
    unsigned long dispatchKey(const ZenEvent& event, ZenScene* scene);
    unsigned long dispatchWithoutFocus(const ZenEvent& event, ZenScene* scene);
    void moveFocus(int step);

    std::map<unsigned int, ZenLayer*> m_layers; // only those that were asked for; all others are empty
    std::vector<ZenActor*> m_leaving;           // actors still to be removed, while many are removed together
    unsigned int m_walks = 0;                   // how many calls of apply() are under way
    std::unordered_set<const ZenActor*> m_left; // actors that have left since the first of these calls began
    std::list<ZenActor*> m_selection;
    std::unordered_map<const ZenActor*, std::list<ZenActor*>::iterator> m_selected; // the place of each in the list
    ZenKey* m_fromKey;
    ZenKey* m_toKey;

    ZenActor* m_inputActor = nullptr;
    ZenActor* m_focusActor = nullptr;
    ZenActor* m_pressActor = nullptr; // got the last press, when there is no focus
    ZenActor* m_keyActor = nullptr;   // got the press of a key, and will get its release
    ZenActor* m_pointerActor = nullptr;
    ZenActor* m_highlightedActor = nullptr;
    bool m_tabGoesBack = false; // Shift was down when Tab was pressed. Tab acts on its release
    bool m_tabIsHeld = false;   // no other event has come since Tab was pressed
    unsigned long m_handlesFocus = 1;
    unsigned long m_handlesHighlight = 1;
    ZenList m_accelerators;
    ZenNamedCallbacks m_callbacks;
    bool m_contentsChanged = false; // the hooks have not heard of it yet
    unsigned long m_dying = 0;
    bool m_watched = false;
};
