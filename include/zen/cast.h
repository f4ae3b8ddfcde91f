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

// What a stage and a theater have in common: the actors, which they own, in layers; who of them is selected, linked, in
// focus or under the pointer; and what is called for whom.
class ZenCast {
public:
    ZenCast(const ZenCast&) = delete;
    ZenCast& operator=(const ZenCast&) = delete;

    // Actors. One that is added without a role gets its default one: for none, take that away afterwards. The links of
    // an actor leave with it. With del, what is taken off is deleted.
    void append(ZenActor* actor, unsigned int layer); // on top of the layer
    void insert(ZenActor* actor, unsigned int layer); // at its bottom
    unsigned long remove(ZenActor* actor, unsigned long del);
    unsigned long remove(ZenActor** actors, unsigned int count, unsigned long del); // links leave null behind
    void empty(unsigned long del);
    unsigned long pop(ZenActor* actor);  // to the top of its layer
    unsigned long push(ZenActor* actor); // to the bottom
    unsigned long makeLayer(ZenActor* actor, unsigned short layer);
    virtual unsigned long isVisible(ZenActor* actor) const = 0; // with its layer
    unsigned int cardinal() const;
    ZenActor** objects(unsigned int& count) const; // all, bottom first; the caller's, from new[]; null when empty
    ZenActor* object(const char* name) const;
    void apply(void (*function)(ZenActor*, void*), void* data);

    // Selection, in the order in which it grew.
    void makeSelected(ZenActor* actor); // after a change of its selected flag
    void deSelect();
    ZenActor* selection(unsigned int index) const;
    ZenActor** selections(unsigned int& count) const; // the caller's, from new[]; null when nothing is selected
    const std::list<ZenActor*>& selectionList() const { return m_selection; }
    void applyToSelections(void (*function)(ZenActor*, void*), void* data);
    virtual void cut(); // to the clipboard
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
    ZenKey* fromKey() const { return m_fromKey; } // of the links that start at an actor
    ZenKey* toKey() const { return m_toKey; }

    // Focus and highlight.
    virtual ZenActor* getFocus() const;
    virtual void setFocus(ZenActor* actor); // only a visible and sensitive one; null for none
    virtual void moveFocusAfter();          // in the order of reading, over the whole window: override it for another
    virtual void moveFocusBefore();
    void handleFocus(unsigned long on) { m_handlesFocus = on; }
    unsigned long handlesFocus() const { return m_handlesFocus; }
    virtual ZenActor* getHighlighted() const;
    virtual void setHighlighted(const Zen2dPoint& pointer, ZenActor* actor);
    void handleHighlight(unsigned long on) { m_handlesHighlight = on; }
    void takeInput(ZenActor* actor) { m_inputActor = actor; } // its role gets every event; null ends it

    // What events and gadgets call.
    void add(ZenAccelerator* accelerator); // its own from now on
    unsigned long remove(ZenAccelerator* accelerator);
    void removeAccelerators(unsigned long del);
    void deleteAccelerators(ZenEventType type, unsigned short code, unsigned short modifiers); // 0: any
    void registerCallback(const char* name, ZenCallback* callback) { m_callbacks.registerCallback(name, callback); }
    ZenCallback* getCallback(const char* name) const { return m_callbacks.getCallback(name); }
    unsigned long removeCallback(const char* name) { return m_callbacks.removeCallback(name); }
    virtual unsigned long callCallback(ZenActor* actor) const;

    // Drawing. What is damaged between the outermost beginDrawing() and flushDrawing() is redrawn once.
    virtual void beginDrawing() = 0;
    virtual void flushDrawing(unsigned long erase) = 0;
    virtual void flushAtOnce() { flushDrawing(1); } // without a moment of bare background
    virtual void abortDrawing() = 0;                // forgets the damage and closes all brackets
    virtual unsigned int isDrawing() const = 0;
    virtual bool isBusy() const = 0; // something changes, or is drawn
    virtual void invalidate(const ZenActor* actor, unsigned long links) = 0;
    virtual void draw(ZenActor* actor, unsigned long erase) = 0;
    virtual void drawAll(const Zen2dRegion* region, unsigned long erase) = 0; // null: all that can be seen

    void contentsChanged(); // tells the hooks, once drawing has ended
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

    ZenCast(const char* fromKey, const char* toKey); // under which actors know their links
    virtual ~ZenCast();
    void setDying() { m_dying = 1; } // from now on nothing is drawn, and no hook told
    void close();                    // deletes what it has: for the destructors of the classes

    void add(ZenActor* actor, unsigned int layer, End end, DefaultRole role);
    ZenLayer* findLayer(unsigned int number, bool create);
    ZenLayer* findLayer(const ZenActor* actor) const;
    const std::map<unsigned int, ZenLayer*>& layers() const { return m_layers; }
    std::vector<ZenActor*> contents() const;
    std::vector<ZenLinkImage*> followersOf(const ZenActor* actor) const; // its links, and those that end at them
    void flushContents();                                                // the last step of a change of them
    void drawingEnded();                                                 // hooks hear of what changed meanwhile

    static std::vector<ZenActor*> readActors(ZenIStream& in, unsigned long withSize);
    // What is on the clipboard, where the function puts it.
    void paste(unsigned long select, const std::function<void(const std::vector<ZenActor*>&)>& place);

    bool takesInput(ZenActor* actor) const;
    ZenActor* receiverAt(const ZenEvent& event, ZenScene* scene, unsigned long withRole) const;
    unsigned long dispatch(const ZenEvent& event, ZenScene* scene); // to the actors
    unsigned long dispatchToAccelerators(const ZenEvent& event, ZenScene* scene);

    // What differs. Events come to the actors of a theater through one of its scenes, and to those of a stage through
    // none.
    virtual ZenLayer* newLayer(unsigned short number) = 0;
    virtual void setHome(ZenActor* actor, bool here) = 0; // here, or nowhere
    virtual void invalidateAll() = 0;
    virtual void invalidateFocus(const ZenActor* actor) = 0; // what shows that it has it
    virtual void tellContentsChanged() = 0;                  // to the hooks
    virtual std::vector<ZenScene*> scenes() const = 0;       // through which actors hear of the focus
    bool hears(ZenScene* scene) const;                       // whether it is one of them
    virtual ZenActor* actorAt(const ZenEvent& event, ZenScene* scene, unsigned long withRole) const = 0;
    virtual unsigned long offer(ZenRole* role, ZenActor* actor, const ZenEvent& event, ZenScene* scene) = 0;
    virtual void offer(ZenAccelerator* accelerator, const ZenEvent& event, ZenScene* scene) = 0;
    virtual ReadingPlace readingPlace(const ZenActor* actor) const = 0;
    virtual ZenCast* highlighted() const = 0; // the one whose highlight the director knows of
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
    unsigned long storeSelection() const; // on the clipboard; 0 when it is not there

    // Input.
    unsigned long offerTo(ZenActor* actor, const ZenEvent& event, ZenScene* scene);
    unsigned long dispatchPress(const ZenEvent& event, ZenScene* scene);
    unsigned long dispatchMotion(const ZenEvent& event, ZenScene* scene);
    unsigned long dispatchWithoutFocus(const ZenEvent& event, ZenScene* scene);
    void moveFocus(int step);

    std::map<unsigned int, ZenLayer*> m_layers; // those that were asked for; the others up to the last are empty
    std::vector<ZenActor*> m_leaving;           // of many that are removed together, those that are still to come
    unsigned int m_walks = 0;                   // how many functions are being applied
    std::unordered_set<const ZenActor*> m_left; // since the first of them
    std::list<ZenActor*> m_selection;
    std::unordered_map<const ZenActor*, std::list<ZenActor*>::iterator> m_selected; // where each is in there
    ZenKey* m_fromKey;
    ZenKey* m_toKey;

    ZenActor* m_inputActor = nullptr;
    ZenActor* m_focusActor = nullptr;
    ZenActor* m_pressActor = nullptr; // got the last press, when there is no focus
    ZenActor* m_pointerActor = nullptr;
    ZenActor* m_highlightedActor = nullptr;
    bool m_tabGoesBack = false; // Tab was pressed with Shift, which may be up again when Tab acts: on its release
    bool m_tabIsHeld = false;   // nothing has come since it was pressed
    unsigned long m_handlesFocus = 1;
    unsigned long m_handlesHighlight = 1;
    ZenList m_accelerators;
    ZenNamedCallbacks m_callbacks;
    bool m_contentsChanged = false; // and the hooks are still to hear of it
    unsigned long m_dying = 0;
    bool m_watched = false;
};
