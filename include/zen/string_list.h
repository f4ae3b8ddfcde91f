#pragma once

#include <zen/loop.h>
#include <zen/scroll_bar.h>
#include <zen/timer.h>
#include <zen/watch.h>

#include <vector>

class ZenListTimer;

// A list of labels, with or without bitmaps, of which the user sees a part and selects some. In an exclusive list, only
// one label can be selected. The height is always that of whole rows. Labels are translated where they are shown.
class ZenStringList : public ZenActorClass<ZenStringList, ZenReliefRectangle> {
public:
    // The position says on which side of its bitmap a label stands. `bitmaps` may be null, and so may each of them.
    ZenStringList(ZenDirector* director, const Zen2dRect& rect, unsigned short count, const char* const* labels,
                  const ZenBitmap* const* bitmaps, ZenPosition position, unsigned short thickness, unsigned short space,
                  ZenMakeUp* makeUp);
    ZenStringList(ZenDirector* director, const Zen2dPoint& origin, unsigned short count, const char* const* labels,
                  const ZenBitmap* const* bitmaps, ZenPosition position, unsigned short thickness, unsigned short space,
                  ZenMakeUp* makeUp);          // as large as its contents
    ZenStringList(const ZenStringList& other); // with nothing selected
    explicit ZenStringList(ZenIStream& in);
    ~ZenStringList() override;

    void setBackground(ZenColor* color) override;
    void setFont(ZenRasterFont* font) override;
    void setOverwrite(unsigned long overwrite) override;
    void setMode(ZenDrawMode mode) override;
    void setMakeUp(ZenMakeUp* makeUp) override;
    const char* defaultRole() const override;
    unsigned long setHighlighted(unsigned long on, const Zen2dPoint& pointer, unsigned long redraw) override;
    void write(ZenOStream& out) const override;
    void draw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const override;
    void apply2d(const Zen2dMatrix& matrix) override;
    Zen2dRect bbox2d(const Zen2dMatrix* matrix) const override;
    void setStage(ZenStage* stage) override;
    void setThickness(unsigned short thickness) override;

    virtual void fitToContents();

    // Items. The labels and bitmaps that are returned are valid until an item changes.
    virtual void setLabels(unsigned short count, const char* const* labels, const ZenBitmap* const* bitmaps);
    virtual void empty();
    virtual void addLabel(const char* label, ZenBitmap* bitmap);
    virtual void insertLabel(unsigned short index, const char* label, ZenBitmap* bitmap);
    virtual void removeLabel(unsigned short index);
    virtual void setLabel(unsigned short index, const char* label, ZenBitmap* bitmap); // cannot add a missing bitmap
    virtual void removeSelections();
    void translates(unsigned long on) { m_translates = on; } // 0: shows later labels as they are, such as file names
    unsigned short count() const { return static_cast<unsigned short>(m_items.size()); }
    char* getLabel(unsigned short index) const;
    ZenBitmap* getBitmap(unsigned short index) const;
    char** getLabels(unsigned short& count) const;           // valid until the next call, like the next one
    ZenBitmap** getBitmaps(unsigned short& count) const;     // null when no item ever had one
    short getPosition(const char* label, short start) const; // from `start` on; -1 when there is none

    // Selection.
    void setSelectedItem(unsigned short index, unsigned long on);
    unsigned long isSelected(unsigned short index) const;
    long getFirstSelectedItem() const;                 // -1 when nothing is
    char* getSelection() const;                        // the first selected label, or null
    char** getSelections(unsigned short& count) const; // the caller's, from new[]; the labels are not
    void exclusive(unsigned long on) { m_exclusive = on; }
    unsigned long exclusive() const { return m_exclusive; }

    // Scrolling: up and down by rows, to the sides by pixels.
    virtual void setFirstItem(unsigned short index); // adjustScrollbar() shows it on the bar
    virtual void bufferedDraw(unsigned short part);  // at once: 0 all, 2 the vertical bar, 3 the other, else the items
    virtual void itemBufferedDraw(unsigned short index);
    unsigned short firstItem() const { return m_firstItem; } // as it was set, perhaps when there were more
    unsigned short topRow() const;                           // the item that is shown at the top
    void setOffset(unsigned long pixels);
    unsigned long offset() const { return m_offset; }
    void ensureVisible(unsigned short index);
    unsigned short getLastVisibleItem() const;
    void showScrollBar(ZenPosition orientation);
    void hideScrollBar(ZenPosition orientation);
    ZenScrollBar* verticalScrollBar() const { return m_vertical.get(); } // null while it is hidden
    ZenScrollBar* horizontalScrollBar() const { return m_horizontal.get(); }
    void adjustScrollbar();

    // Places: points are those of the window.
    long pointToPosition(const Zen2dPoint& point) const; // may be behind the last item; -1 outside
    void itemBBox(unsigned short index, Zen2dRect& box) const;
    void computeBBox(Zen2dRect& items, Zen2dRect& vertical, Zen2dRect& horizontal) const;
    void computeMaxWidthHeight();
    void internalUpdate(); // lays out the bars

    void labelBitmapPosition(ZenPosition position);
    void labelBitmapSpace(unsigned short space);
    ZenPosition labelBitmapPosition() const { return m_position; }
    unsigned short labelBitmapSpace() const { return m_space; }
    unsigned int rowHeight() const { return m_itemHeight + 2; }
    void drawButton(ZenCanvas* canvas, const Zen2dRect& rect, bool lit) const; // the arrow that drops the list down

private:
    friend class ZenComboBox;

    struct Item {
        ZenText label;
        ZenFileBitmap bitmap;
        unsigned long selected = 0;
        Zen2dRect size = {}; // measured once
    };

    const char* shownText(const Item& item) const;
    void measure(Item& item) const;
    void itemsHaveChanged();
    void rowsHaveChanged();
    Zen2dRect withWholeRows(Zen2dRect rect) const;
    void place(const Zen2dRect& rect);
    void followZoom();
    unsigned short rowsShown() const;                                          // as many as there is room for
    Zen2dRect partsOnWindow(Zen2dRect& vertical, Zen2dRect& horizontal) const; // the bars; returns the items
    Zen2dRect rowOnWindow(unsigned short index) const;
    std::unique_ptr<ZenScrollBar> makeBar(ZenPosition orientation);
    void makeBars(bool vertical, bool horizontal);
    void drawItems(ZenCanvas* canvas, const Zen2dRect& area, const Zen2dRegion& clip) const;

    std::vector<Item> m_items;
    bool m_hasBitmaps = false;
    unsigned short m_firstItem = 0;
    bool m_fillsRows = false; // since items went away: no row stays empty while there are items for it
    unsigned long m_exclusive = 0;
    unsigned long m_translates = 1;
    unsigned long m_offset = 0;
    ZenPosition m_position;
    unsigned short m_space;
    std::unique_ptr<ZenScrollBar> m_vertical, m_horizontal;
    unsigned int m_maxWidth = 0, m_itemHeight = 0;
    Zen2dRect m_shown; // the items on the window, when the bars were adjusted
    long m_highlightedItem = -1;
    Zen2dMatrix m_transformer; // has all moves and resizes: the rectangle stays
};

// The roles of a list's scroll bars.
class ZenVSBListRole : public ZenSBRole {
public:
    void valueChanged(ZenStage* stage, ZenScrollBar* bar) override;

    ZenWatch<ZenActor> list;
};

class ZenHSBListRole : public ZenSBRole {
public:
    void valueChanged(ZenStage* stage, ZenScrollBar* bar) override;

    ZenWatch<ZenActor> list;
};

// "StringList": the mouse selects, and scrolls while it is dragged beyond the items; keys step and find by first
// letter. A double click or return calls the callback. In an exclusive list, the secondary callback comes with each key
// that chooses and each release of a button, also when nothing is selected or the choice is as before.
class ZenListRole : public ZenRole {
public:
    ZenListRole();
    ~ZenListRole() override;

    unsigned long input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage) override;
    const char* className() const override;

    virtual unsigned long listInput(ZenActor* actor, const ZenEvent& event, ZenStage* stage);
    virtual unsigned long handleExclusive(ZenStringList* list, const ZenEvent& event, ZenStage* stage);
    virtual void select(ZenStage* stage, ZenStringList* list, unsigned short index);
    virtual void unSelect(ZenStage* stage, ZenStringList* list, unsigned short index);
    virtual void doIt(ZenStage* stage, ZenStringList* list);     // the callback
    virtual void doSelect(ZenStage* stage, ZenStringList* list); // the secondary one

private:
    friend class ZenListTimer;

    enum class Part { Items, VerticalBar, HorizontalBar };

    unsigned long handle(ZenStringList* list, const ZenEvent& event, ZenStage* stage);
    unsigned long scrollWhileBeyond(ZenStringList* list, const ZenEvent& event, ZenStage* stage);
    void stopScrolling();
    bool isStillOnUnselected(long position);
    bool choose(ZenStage* stage, ZenStringList* list, unsigned short index);
    bool dragOver(ZenStage* stage, ZenStringList* list, unsigned short index, unsigned short button);

    ZenVSBListRole m_verticalRole;
    ZenHSBListRole m_horizontalRole;
    Part m_pressed = Part::Items;
    long m_unselected = -1;     // by the press, until the pointer leaves it
    ZenWatch<ZenTimer> m_timer; // while the pointer is beyond the items
};

using zeninitZenStringList = ZenClassRegistration<ZenStringList>;
using zeninitZenListRole = ZenRoleRegistration<ZenListRole>;
