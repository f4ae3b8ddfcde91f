#pragma once

#include <zen/decor.h>
#include <zen/hooks.h>
#include <zen/watch.h>

#include <optional>
#include <vector>

class ZenCursor;
class ZenFrame;
class ZenView;

// Tells a frame when what it shows has changed.
class ZenFrameStageHook : public ZenStageHook {
public:
    explicit ZenFrameStageHook(ZenFrame* frame) : m_frame(frame) {}

    void transformer(const Zen2dMatrix* now, const Zen2dMatrix* before) override;
    void contents() override;
    unsigned long deletedByStage() const override;

    long originX = 0, originY = 0; // of the visible part, as the bars show it

private:
    ZenFrame* m_frame;
};

// The same for a scene, which shows the contents of its theater.
class ZenFrameTheaterHook : public ZenTheaterHook {
public:
    explicit ZenFrameTheaterHook(ZenScene* scene) : m_scene(scene) {}

    void contents() override;
    void orientation(const ZenCamera* camera) override;
    void mapping(const ZenCamera* camera) override;
    unsigned long deletedByTheater() const override;

    long originX = 0, originY = 0;

private:
    ZenScene* m_scene;
};

// A decoration around a stage of its own, which the frame makes when it is first shown. The scroll bars move the
// contents of this stage. Fill it like any other stage: frame->getInteriorStage()->append(...). The stage always gets
// the frame's background. When the contents get shorter, the frame still shows the place further down, which may be
// empty now: the stage's toStage(nullptr) leads back to the top.
class ZenFrame : public ZenActorClass<ZenFrame, ZenDecor> {
public:
    ZenFrame(ZenDirector* director, const Zen2dRect& rect, unsigned long interiorShown, ZenMakeUp* makeUp);
    ZenFrame(const ZenFrame& other); // without its contents
    explicit ZenFrame(ZenIStream& in);
    ~ZenFrame() override;

    void setVisible(unsigned long visible) override;
    void setBackground(ZenColor* color) override;
    void write(ZenOStream& out) const override;
    void draw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const override;
    Zen2dRect bbox2d(const Zen2dMatrix* matrix) const override; // with the outline
    void apply2d(const Zen2dMatrix& matrix) override;
    void setStage(ZenStage* stage) override;
    // ZenBottom puts the horizontal bar at the bottom, and ZenLeft the vertical bar at the right: see decor.h.
    unsigned long showScrollBars(unsigned long horizontal, unsigned long vertical, ZenPosition horizontalSide,
                                 ZenPosition verticalSide, unsigned short width) override;
    unsigned long hideScrollBars(unsigned long horizontal, unsigned long vertical) override;
    void iconify(unsigned long on) override;
    void adjust() override;
    void adjustScrollBars() override;
    void internalUpdate() override;

    void adjustScrollBars(ZenStage* interior); // the bars follow the contents
    void adjustStage(ZenStage* interior);      // the contents follow the bars

    virtual ZenStage* getInteriorStage() const; // null while the frame is on no stage, and in scenes
    virtual void setCursor(ZenCursor* cursor);
    virtual Zen2dRect bboxVisible() const; // of the interior
    virtual void useDoubleBuffer(unsigned long on);
    virtual ZenStage* buildStage(ZenStage* parent, const Zen2dRect& rect) const;
    virtual ZenView* getView() const; // the interior, made now if need be
    virtual void make(ZenStage* stage, const Zen2dMatrix* matrix);

    virtual void show(); // the interior
    virtual void hide();
    unsigned long isInteriorVisible() const { return m_interiorVisible; }
    ZenCursor* getCursor() const;
    void outlined(unsigned long on); // draws a line around a frame that has no border
    unsigned long doubleBuffer() const { return m_doubleBuffer; }

    // A file for the contents. Saving or reading the stage around the frame does the same with this file. A name that
    // was itself read from a file is only used for reading, until the contents were read from there: so a foreign file
    // cannot make the program overwrite any other.
    void file(const char* name); // null or empty: none
    const char* file() const { return m_file; }
    void readFile();
    void saveFile() const;

protected:
    void setInterior(ZenView* view);
    void placeInterior(const Zen2dRect& rect);
    void setBars(const Zen2dRect& contents, const Zen2dRect& visible); // in the window's coordinates
    ZenView* interior() const { return m_interior.get(); }             // without making one

private:
    friend bool ZenTellFrames(ZenStage* stage);
    friend bool ZenIsInFrame(const ZenView* window, const ZenActor* frame);
    friend void ZenArrangeFrames(ZenStage* stage, std::initializer_list<const ZenActor*> moved);

    bool showsInterior() const;
    Zen2dRect findContents(const ZenStage* stage); // with the visible part; notes their place in the hook
    void cutOutCovered();
    void tellInterior(); // that its size has changed

    ZenWatch<ZenView> m_interior;         // may be deleted with the stage around the frame
    ZenWatch<ZenView> m_shelter;          // holds the interior while the frame is on no stage
    std::optional<Zen2dRect> m_knownSize; // of the interior, as it was last told
    std::vector<Zen2dRect> m_covered;     // parts of the interior that frames in front cover
    std::unique_ptr<ZenFrameStageHook> m_stageHook;
    ZenText m_file;
    bool m_ownsFile = false;
    unsigned long m_interiorVisible;
    unsigned long m_outlined = 0;
    unsigned long m_doubleBuffer = 0;
};

using zeninitZenFrame = ZenClassRegistration<ZenFrame>;
