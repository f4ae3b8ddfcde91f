#pragma once

#include <zen/relief.h>
#include <zen/role.h>

#include <vector>

// A page in a ring binder, with a tab for each of its labels at the right. The application fills the work area with
// what belongs to the selected tab.
class ZenFolder : public ZenActorClass<ZenFolder, ZenReliefRectangle> {
public:
    ZenFolder(ZenDirector* director, const Zen2dRect& rect, ZenMakeUp* makeUp);
    ZenFolder(const ZenFolder& other);
    explicit ZenFolder(ZenIStream& in);
    ~ZenFolder() override;

    void setFont(ZenRasterFont* font) override;
    void setMakeUp(ZenMakeUp* makeUp) override;
    const char* defaultRole() const override;
    unsigned long setHighlighted(unsigned long on, const Zen2dPoint& pointer, unsigned long redraw) override;
    void write(ZenOStream& out) const override;
    void drawFocus2d(ZenCanvas* canvas, const ZenMakeUp* makeUp, const Zen2dMatrix* matrix) const override;
    void draw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const override;
    Zen2dRect paintedBox(const Zen2dMatrix* matrix) const override;

    virtual void fitToContents(); // so that all tabs can be seen
    virtual void setLabels(unsigned short count, const char* const* labels);
    virtual void addLabel(const char* label);
    virtual void removeLabel(unsigned short index);
    virtual void setLabel(unsigned short index, const char* label);
    virtual void maxIndexChar(unsigned short characters);        // how many of its label a tab shows
    virtual long pointToPosition(const Zen2dPoint& point) const; // the tab at a point of the window; -1 for none
    virtual void empty();
    virtual void bufferedDraw(unsigned short index); // at once
    virtual void drawIndex(ZenCanvas* canvas, const Zen2dRect& clip, unsigned short index,
                           const Zen2dMatrix* matrix) const;

    char* getLabel(unsigned short index) const;
    char** getLabels(unsigned short& count) const; // valid until the next call
    void selectIndex(unsigned short index);
    unsigned short selectedIndex() const { return m_selected; }
    void showIndex(unsigned long on) { change(m_indexVisible, on); } // the tabs
    Zen2dRect indexBBox(unsigned short index, const Zen2dMatrix* matrix) const;
    Zen2dRect workArea(const Zen2dMatrix* matrix) const; // without a size when there is no room
    void computeMaxWidthHeight();

private:
    bool hasTabs() const { return m_indexVisible && !m_labels.empty(); }
    void drawSpiral(ZenCanvas* canvas, const Zen2dRect& all) const;
    unsigned short count() const { return static_cast<unsigned short>(m_labels.size()); }

    ZenUse<ZenBitmap> m_spiral;
    std::vector<ZenText> m_labels;
    unsigned short m_selected = 0;
    unsigned short m_maxIndexChar = 2;
    unsigned long m_indexVisible = 1;
    long m_highlighted = -1;
    unsigned int m_indexWidth = 0, m_indexHeight = 0;
};

// "Folder": a click on a tab, or space or return over it, selects it and calls the folder's callback.
class ZenFolderRole : public ZenRole {
public:
    unsigned long input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage) override;
    const char* className() const override;

    virtual void validate(ZenActor* actor, ZenStage* stage);
};

using zeninitZenFolder = ZenClassRegistration<ZenFolder>;
using zeninitZenFolderRole = ZenRoleRegistration<ZenFolderRole>;
