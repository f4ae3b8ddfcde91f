/*
 * Keeps a window, the interior, inside an actor of another stage and makes it follow as the frame
 * is moved, hidden, covered, scrolled or given to another stage. make() builds the interior late,
 * when getView() first needs it. A registry of frames by stage lets a frame find those in front of
 * it, cut holes for them and stack the windows like the actors. placeInterior() moves the window
 * at once, but tellInterior() may report the new size later. Scroll bars and interior stay in step
 * through a stage hook and the origin that findContents() notes.
 */
#include "display/window_shape.h"
#include "foundation/place.h"
#include "stage/bracket.h"
#include "stage/frames.h"
#include "stage/quiet.h"
#include "stream/items.h"

#include <zen/canvas.h>
#include <zen/director.h>
#include <zen/frame.h>
#include <zen/makeup.h>
#include <zen/outline.h>
#include <zen/report.h>
#include <zen/scroll_bar.h>
#include <zen/stage_layer.h>

#include <algorithm>
#include <fstream>
#include <optional>
#include <ostream>
#include <span>
#include <unordered_set>
#include <vector>

static const zeninitZenFrame registration("ZenFrame", "ZenDecor");

namespace {

// The frames of each stage, in no order, so that each frame finds the others when it is drawn. Never deleted, because
// frames may exist after the end of main().
using FramesByStage = std::unordered_map<const ZenStage*, std::unordered_set<ZenFrame*>>;

FramesByStage& allFrames()
{
    static auto* const frames = new FramesByStage;
    return *frames;
}

// Also drops the entry of a stage that has lost its last frame, so that the map does not collect
// stages that no longer exist. A null stage is never entered and finds nothing here.
void leave(const ZenStage* stage, ZenFrame* frame)
{
    const auto place = allFrames().find(stage);
    if (place != allFrames().end() && place->second.erase(frame) && place->second.empty())
        allFrames().erase(place);
}

// The higher of two frames is drawn later.
std::pair<unsigned int, long> heightOf(ZenFrame* frame)
{
    // The frame must be on a stage. Pairs compare by layer first and by position within the layer
    // second, so (2, 0) is higher than (1, 7).
    const ZenStageLayer* const layer = frame->getStage()->getLayer(frame);
    return {frame->layer(), layer ? layer->position(frame) : -1};
}

std::vector<ZenFrame*> framesOf(const ZenStage* stage) // from the lowest to the highest
{
    const auto found = allFrames().find(stage);
    if (found == allFrames().end())
        return {};
    std::vector<ZenFrame*> frames(found->second.begin(), found->second.end());
    std::ranges::sort(frames, {}, heightOf);
    return frames;
}

} // namespace

void ZenFrameStageHook::transformer(const Zen2dMatrix*, const Zen2dMatrix*)
{
    m_frame->adjustScrollBars();
}

void ZenFrameStageHook::contents()
{
    m_frame->adjustScrollBars();
}

unsigned long ZenFrameStageHook::deletedByStage() const
{
    // The frame owns the hook through m_stageHook. The destructor of the frame deletes the
    // interior in its body, before the members go, so the hook outlives the stage that it is
    // installed in.
    return 0;
}

ZenFrame::ZenFrame(ZenDirector* director, const Zen2dRect& rect, unsigned long interiorShown, ZenMakeUp* makeUp) :
    ZenActorClass(director, rect, makeUp), m_interiorVisible(interiorShown)
{
}

// The copy gets neither the interior nor the file name. It builds a window of its own when one is
// needed.
ZenFrame::ZenFrame(const ZenFrame& other) :
    ZenActorClass(other), m_interiorVisible(other.m_interiorVisible), m_outlined(other.m_outlined),
    m_doubleBuffer(other.m_doubleBuffer)
{
}

ZenFrame::~ZenFrame()
{
    leaveContainer();
    leave(getStage(), this);
    // The interior goes before the shelter, because it may be a child window of the shelter.
    delete m_interior.get();
    delete m_shelter.get();
}

void ZenFrame::write(ZenOStream& out) const
{
    ZenDecor::write(out);
    out.writeComments("ZenFrame class ...", 1);
    out << m_interiorVisible << m_outlined;
    out.out() << out.tabulation() << "file\t";
    ZenWriteString(out.out(), m_file.orEmpty(), 0, 0);
    out.out() << '\n' << out.tabulation() << "doubleBuffer\t" << (m_doubleBuffer ? "yes" : "no") << '\n';
}

ZenFrame::ZenFrame(ZenIStream& in) : ZenActorClass(in), m_interiorVisible(0)
{
    in >> m_interiorVisible >> m_outlined;
    if (ZenIsLacking(in))
        return;
    const std::string key = ZenReadWord(in.in());
    if (key != "file") {
        ZenError("ZenFrame : ZenIStream bad key (%s %s)\n", key.c_str(), "file");
        return;
    }
    // An empty name leaves m_file null. Reading the name does not set m_ownsFile; that is left to
    // file() and to a successful readFile().
    if (const char* const name = ZenReadString(in.in()); *name)
        m_file = name;
    _ZenReadItemBoolean_(in, "doubleBuffer", m_doubleBuffer);
}

// The interior is a window over a part of the stage's window.

void ZenFrame::setInterior(ZenView* view)
{
    m_interior = view;
    // The pending size and the holes describe the previous window and mean nothing for the new
    // one.
    m_knownSize.reset();
    m_covered.clear();
}

ZenStage* ZenFrame::buildStage(ZenStage* parent, const Zen2dRect& rect) const
{
    return new ZenStage(parent, rect, m_interiorVisible);
}

void ZenFrame::make(ZenStage* stage, const Zen2dMatrix*)
{
    if (m_interior)
        return;
    Zen2dRect interior, horizontalBar, verticalBar, border, full, title;
    itemsSize(interior, horizontalBar, verticalBar, border, full, title);
    ZenStage* const built = buildStage(stage, interior);
    // Must precede adjustScrollBars(), which works on m_interior. The hook must exist by then,
    // too, because without it the bars are not set.
    setInterior(built);
    if (m_doubleBuffer)
        built->useDoubleBuffer(1);
    built->setBackground(makeUp()->background());
    if (!showsInterior())
        built->hide();
    if (verticalScrollBar() || horizontalScrollBar()) {
        m_stageHook = std::make_unique<ZenFrameStageHook>(this);
        built->install(m_stageHook.get());
        const ZenUndamaged quiet; // the bars are drawn for the first time with the frame
        adjustScrollBars();
    }
}

ZenView* ZenFrame::getView() const
{
    // Without a stage there is no parent for the window, so the result is null unless an interior
    // exists already.
    if (ZenStage* const stage = m_interior ? nullptr : getStage()) {
        const_cast<ZenFrame*>(this)->make(stage, stage->transformer());
        ZenArrangeFrames(stage, {this}); // the new window lies above all others
    }
    return m_interior.get();
}

ZenStage* ZenFrame::getInteriorStage() const
{
    // Telling the interior its size runs the handlers of its contents, and these may delete the
    // frame.
    const ZenWatch<ZenActor> exists(const_cast<ZenFrame*>(this));
    const_cast<ZenFrame*>(this)->tellInterior(); // actors that are added now belong to the present size
    if (!exists)
        return nullptr;
    // Null if there is no interior, or if the interior is a view of another kind than a stage.
    return dynamic_cast<ZenStage*>(getView());
}

bool ZenFrame::showsInterior() const
{
    const ZenStage* const stage = getStage();
    return m_interiorVisible && !isIconified() &&
           (stage ? stage->isVisible(const_cast<ZenFrame*>(this)) : isVisible()); // depends on the layer, too
}

// The interior stays with the frame and moves to the next stage. Until then it waits in a window of its own, because
// the present stage may be deleted.
void ZenFrame::setStage(ZenStage* stage)
{
    const ZenStage* const before = getStage();
    // The registry is keyed by stage, so the frame leaves the old entry while that stage is still
    // known, and joins the new one after the base class has switched.
    leave(before, this);
    ZenDecor::setStage(stage);
    if (stage)
        allFrames()[stage].insert(this);
    ZenView* const view = m_interior.get();
    if (!view)
        return;
    if (!stage) {
        view->hide();
        if (before && !before->isDying() && !m_shelter) {
            m_shelter = new ZenView(director(), {0, 0, 1, 1}, nullptr, ZenOverrideRedirect, 0);
            view->reparent(m_shelter.get(), view->position());
        }
        return;
    }
    view->reparent(stage, view->position());
    // The shelter may go only after the interior has a new parent, because a window takes its
    // child windows with it.
    delete m_shelter.get();
    // The update may run handlers that delete the stage, which is needed once more to bring the
    // windows into order.
    const ZenWatch<ZenStage> exists(stage);
    internalUpdate();
    if (exists)
        ZenArrangeFrames(stage, {this});
}

void ZenFrame::show()
{
    const ZenBracket bracket(this);
    m_interiorVisible = 1;
    if (m_interior)
        m_interior->show();
}

void ZenFrame::hide()
{
    const ZenBracket bracket(this);
    m_interiorVisible = 0;
    if (m_interior)
        m_interior->hide();
}

void ZenFrame::setVisible(unsigned long visible)
{
    if (visible == isVisible())
        return;
    const ZenBracket bracket(this);
    const ZenWatch<ZenActor> exists(this);
    ZenDecor::setVisible(visible);
    // Unlike iconify(), this builds the interior if there is none yet. The frame may be gone after
    // the call of the base class, hence the check.
    if (ZenView* const view = exists ? getView() : nullptr)
        showsInterior() ? view->show() : view->hide();
}

void ZenFrame::iconify(unsigned long on)
{
    if (on == isIconified())
        return;
    const ZenBracket bracket(this);
    ZenDecor::iconify(on);
    if (m_interior)
        showsInterior() ? m_interior->show() : m_interior->hide();
}

void ZenFrame::setBackground(ZenColor* color)
{
    // The stage is noted first and watched, because the calls before the redrawing may delete it.
    const ZenWatch<ZenStage> inside(m_interior ? getInteriorStage() : nullptr);
    if (m_interior)
        m_interior->setBackground(color);
    ZenDecor::setBackground(color);
    if (inside)
        inside->drawAll(nullptr, 1);
}

void ZenFrame::setCursor(ZenCursor* cursor)
{
    if (m_interior)
        m_interior->setCursor(cursor);
}

ZenCursor* ZenFrame::getCursor() const
{
    return m_interior ? m_interior->cursor() : nullptr;
}

void ZenFrame::useDoubleBuffer(unsigned long on)
{
    if (on == m_doubleBuffer)
        return;
    // Set before getInteriorStage(), which may build the interior and then uses this value.
    m_doubleBuffer = on;
    if (ZenStage* const stage = getInteriorStage())
        stage->useDoubleBuffer(on);
}

void ZenFrame::outlined(unsigned long on)
{
    change(m_outlined, on);
}

Zen2dRect ZenFrame::bboxVisible() const
{
    const ZenView* const view = getView();
    return view ? view->bboxVisible() : Zen2dRect();
}

void ZenFrame::placeInterior(const Zen2dRect& wanted)
{
    if (!m_interior)
        return;
    const Zen2dRect rect(wanted.x, wanted.y, std::max(wanted.w, 1u), std::max(wanted.h, 1u)); // no window is smaller
    const Zen2dRect before = m_interior->bbox();
    if (before == rect)
        return;
    // The window moves at once, but its contents hear of it later if drawing is put off or the
    // stage is busy. m_knownSize keeps the size that the contents know, so several moves make one
    // message: 200 by 100, then 300 by 100, then 250 by 120 is told as a change from the first to
    // the last.
    m_interior->moveResize(rect);
    if (!m_knownSize)
        m_knownSize = before;
    const ZenStage* const stage = getStage();
    if (!ZenForgetUpdateDrawing() && !(stage && stage->isBusy())) // otherwise, the stage tells it later
        tellInterior();
}

void ZenFrame::tellInterior()
{
    if (!m_interior || !m_knownSize)
        return;
    // Cleared before anything is told, so that a nested call finds nothing to do. A window that
    // has only moved, or is back at its old size, needs no message.
    const Zen2dRect before = *std::exchange(m_knownSize, std::nullopt), now = m_interior->bbox();
    if (before.w == now.w && before.h == now.h)
        return;
    // The frame deletes its interior when it dies, so this watch covers the frame as well.
    const ZenWatch<ZenView> exists(m_interior.get());
    {
        const ZenQuietContents quiet;
        m_interior->handleResize(before, now);
    }
    if (exists)
        adjustScrollBars();
}

void ZenFrame::internalUpdate()
{
    Zen2dRect interior;
    layOut(interior);
    placeInterior(interior);
}

// The interior lies over everything that the stage draws, so other frames in front of this frame show through holes.
// Any change of these frames redraws this frame, too.
void ZenFrame::cutOutCovered()
{
    ZenStage* const stage = m_interior ? getStage() : nullptr;
    if (!stage)
        return;
    const Zen2dRect inside = m_interior->bbox();
    std::vector<Zen2dRect> covered;
    // Takes its box by value, because it cuts it down to the interior and then makes it relative
    // to the interior's corner. For an interior at (100, 100) of 200 by 200, a box at (250, 50) of
    // 100 by 100 becomes a hole at (150, 0) of 50 by 50.
    const auto cover = [&](Zen2dRect box) {
        if (box.intersects(inside)) {
            box.intersection(inside);
            covered.emplace_back(box.x - inside.x, box.y - inside.y, box.w, box.h);
        }
    };
    const auto height = heightOf(this);
    for (ZenFrame* const other : allFrames()[stage]) {
        // The comparison of heights also leaves out this frame itself, which is as high as itself.
        if (!other->bbox2dToStage(stage->transformer()).intersects(inside) || heightOf(other) <= height ||
            !stage->isVisible(other))
            continue;
        cover(other->bbox2d(stage->transformer()));
        Zen2dRegion handles;
        // The handles of a selected frame are covered separately, because they may reach beyond
        // its box.
        if (other->isSelected())
            other->draggerRegions2d(handles, stage->transformer());
        for (unsigned short i = 0; i < handles.count; ++i)
            cover(handles.rectangle(i));
    }
    // This runs whenever the frame is drawn, so the window gets a new shape only if the holes
    // differ from the last ones.
    if (covered == m_covered)
        return;
    ZenCutOut(m_interior.get(), covered);
    m_covered = std::move(covered);
}

// Looks.

void ZenFrame::draw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const
{
    const ZenDrawMode mode = makeUp()->mode();
    // The two inverting modes draw a passing shape, so they neither build a window nor cut holes.
    // Printing builds no window either.
    const bool isWhole = mode != ZenDrawXor && mode != ZenDrawEquivalence && !isIconified();
    if (isWhole && !canvas->isPrintDevice())
        getView(); // a new interior sets the scroll bars
    ZenDecor::draw2d(canvas, matrix);
    if (!isWhole)
        return;
    const_cast<ZenFrame*>(this)->cutOutCovered();
    if (!m_interiorVisible) {
        Zen2dRect in, horizontalBar, verticalBar, border, full, title;
        const Zen2dRect all = itemsSize(in, horizontalBar, verticalBar, border, full, title); // in window coordinates
        // Items are laid out for the window, but the canvas may be zoomed or a printer, so the
        // cross is mapped from the one box to the other.
        const Zen2dMatrix toCanvas = ZenCompute2dMatrix(all, ZenDecor::bbox2d(matrix));
        canvas->rectangle(makeUp(), in, 0, &toCanvas);
        canvas->line(makeUp(), {in.x, in.y}, {in.right(), in.bottom()}, &toCanvas);
        canvas->line(makeUp(), {in.right(), in.y}, {in.x, in.bottom()}, &toCanvas);
    }
    if (m_interior && m_outlined && !hasBorder())
        canvas->rectangle(makeUp(), ZenDecor::bbox2d(matrix).grown(1), 0, nullptr);
}

Zen2dRect ZenFrame::bbox2d(const Zen2dMatrix* matrix) const
{
    const Zen2dRect box = ZenDecor::bbox2d(matrix);
    return m_outlined && !isSelected() && !isIconified() ? box.grown(1) : box;
}

// A matrix that fits the box into another box includes the outline, which keeps its width.
void ZenFrame::apply2d(const Zen2dMatrix& matrix)
{
    const Zen2dRect inside = ZenDecor::bbox2d(nullptr);
    if (bbox2d(nullptr) == inside)
        return ZenDecor::apply2d(matrix);
    // The matrix applies to the box with its outline, and one pixel is taken off again on each
    // side afterwards. Doubling a box of 100 by 50 turns the outlined 102 by 52 into 204 by 104,
    // so the box itself becomes 202 by 102. A target of 2 or less leaves nothing inside and is
    // ignored.
    const Zen2dRect target = ZenTransformed(inside.grown(1), &matrix);
    if (target.w > 2 && target.h > 2)
        ZenDecor::apply2d(ZenCompute2dMatrix(inside, target.grown(-1)));
}

// Scroll bars show where the visible part lies in the contents.

Zen2dRect ZenFrame::findContents(const ZenStage* stage)
{
    // The visible part is joined to the contents, so the thumb stays within the trough even if the
    // view was moved past the contents. The noted origin is what adjustStage() later compares with
    // the bars.
    const Zen2dRect visible = stage->bbox();
    const Zen2dRect contents =
        stage->contentsBBox(stage->transformer()).extendBy(Zen2dRect(0, 0, visible.w, visible.h));
    m_stageHook->originX = -long(contents.x);
    m_stageHook->originY = -long(contents.y);
    return contents;
}

unsigned long ZenFrame::showScrollBars(unsigned long horizontal, unsigned long vertical, ZenPosition horizontalSide,
                                       ZenPosition verticalSide, unsigned short width)
{
    const ZenWatch<ZenActor> exists(this);
    if (!ZenDecor::showScrollBars(horizontal, vertical, horizontalSide, verticalSide, width))
        return 0;
    ZenStage* const stage = exists && (horizontal || vertical) ? getInteriorStage() : nullptr;
    if (!stage)
        return 1;
    if (!m_stageHook)
        m_stageHook = std::make_unique<ZenFrameStageHook>(this);
    // The hook makes the bars follow later changes of the contents or the transformer; the call
    // below sets them for the present state.
    stage->install(m_stageHook.get());
    adjustScrollBars();
    return 1;
}

unsigned long ZenFrame::hideScrollBars(unsigned long horizontal, unsigned long vertical)
{
    // The hook serves both bars, so it is removed only if neither remains.
    const bool keepsOne = (verticalScrollBar() && !vertical) || (horizontalScrollBar() && !horizontal);
    if (ZenStage* const stage = keepsOne || !m_stageHook ? nullptr : getInteriorStage())
        stage->remove(m_stageHook.get());
    return ZenDecor::hideScrollBars(horizontal, vertical);
}

void ZenFrame::setBars(const Zen2dRect& contents, const Zen2dRect& visible)
{
    ZenStage* const stage = getStage();
    const Zen2dMatrix* const matrix = stage ? stage->transformer() : nullptr; // arrows have the same size at any zoom
    const auto set = [=](ZenScrollBar* bar, long size, long origin, long shown) {
        if (!bar)
            return;
        Zen2dRect first, trough, second, before, thumb;
        // The places of the thumb before and after are compared, so that a trough is redrawn only
        // if its thumb has changed. The setters themselves run without causing damage.
        bar->computeBBox(first, trough, second, before, matrix);
        {
            const ZenUndamaged quiet;
            bar->setValues(0, size, -origin, shown);
            // A page is half of the visible length and a step is a tenth: for 300 visible pixels,
            // 150 and 30.
            bar->setPageIncrement(shown / 2);
            bar->setIncrement(shown / 10);
        }
        bar->computeBBox(first, trough, second, thumb, matrix);
        if (stage && thumb != before)
            stage->invalidate(trough);
    };
    const ZenBracket bracket(stage);
    set(verticalScrollBar(), contents.h, contents.y, visible.h);
    set(horizontalScrollBar(), contents.w, contents.x, visible.w);
}

void ZenFrame::adjustScrollBars()
{
    if (auto* const stage = dynamic_cast<ZenStage*>(m_interior.get()))
        adjustScrollBars(stage);
}

void ZenFrame::adjust()
{
    // The opposite direction of adjustScrollBars(): here the bars lead and the interior follows.
    if (auto* const stage = dynamic_cast<ZenStage*>(m_interior.get()))
        adjustStage(stage);
}

void ZenFrame::adjustScrollBars(ZenStage* stage)
{
    if (m_stageHook)
        setBars(findContents(stage), stage->bbox());
}

void ZenFrame::adjustStage(ZenStage* stage)
{
    if (!m_stageHook)
        return;
    const ZenScrollBar *const horizontal = horizontalScrollBar(), *const vertical = verticalScrollBar();
    const ZenWatch<ZenView> exists(stage);
    // If the contents begin 50 left of the window, the origin is 50 and so is the value of the
    // bar. Dragging the bar to 80 moves the stage by 50 - 80 = -30. A direction without a bar does
    // not move.
    stage->translate(horizontal ? m_stageHook->originX - horizontal->value() : 0,
                     vertical ? m_stageHook->originY - vertical->value() : 0);
    if (exists) // no hook has noted the place if nothing had to move, or while hooks are switched off
        findContents(stage);
}

// Files.

namespace {

// Whether a stage may be saved to the file. An empty file loses nothing.
bool isStageFile(std::istream& file)
{
    const char first = ZenReadSeparator(file);
    ZenReadLine(file); // who wrote the file, and when
    ZenReadWord(file); // the class of the writer
    return !first || (first == '%' && ZenReadWord(file) == "2d");
}

} // namespace

void ZenFrame::file(const char* name)
{
    m_file = name && *name ? name : nullptr;
    // Naming a file here permits saveFile() to write it; a null or empty name withdraws this.
    m_ownsFile = m_file != nullptr;
}

void ZenFrame::readFile()
{
    ZenStage* const stage = m_file ? getInteriorStage() : nullptr;
    // After a failed read, m_ownsFile keeps its value, so a file whose name came from a stream is
    // not overwritten with an interior that never held its contents.
    if (stage && stage->read(m_file, -1))
        m_ownsFile = true;
}

void ZenFrame::saveFile() const
{
    ZenStage* const stage = m_file && m_ownsFile ? getInteriorStage() : nullptr;
    if (!stage)
        return;
    std::ifstream present(m_file.get());
    // A file that does not exist yet is simply written. One that exists must be empty or look like
    // the file of a stage.
    if (present && !isStageFile(present))
        ZenError("ZenFrame::saveFile : %s is no window's file.\n", m_file.get());
    else
        stage->save(m_file);
}

namespace {

std::vector<ZenFrame*> framesAmong(std::span<ZenActor* const> actors)
{
    std::vector<ZenFrame*> frames;
    for (ZenActor* actor : actors)
        if (actor->isSubtypeOf("ZenFrame"))
            frames.push_back(static_cast<ZenFrame*>(actor));
    return frames;
}

bool hasStageFile(const ZenFrame* frame) // a 3D view has no file
{
    // The name is tested first, because getInteriorStage() may build a window, which a frame
    // without a file does not need here.
    return frame->file() && frame->getInteriorStage();
}

} // namespace

bool ZenIsInFrame(const ZenView* window, const ZenActor* frame)
{
    if (!frame->isSubtypeOf("ZenFrame"))
        return false;
    const ZenView* const inside = static_cast<const ZenFrame*>(frame)->m_interior.get();
    // Climbs from the window through its parents. A null window, or a frame without an interior,
    // ends with null and thus false.
    while (window && window != inside)
        window = window->parent();
    return window;
}

void ZenSaveFrames(ZenStage* stage)
{
    for (const ZenFrame* frame : framesOf(stage))
        if (hasStageFile(frame))
            frame->saveFile();
}

void ZenReadFrames(const std::vector<ZenActor*>& actors)
{
    for (ZenFrame* frame : framesAmong(actors))
        if (hasStageFile(frame))
            frame->readFile();
}

void ZenPlaceFrames(ZenStage* stage)
{
    std::vector<ZenWatch<ZenActor>> frames; // redrawing one frame may delete others
    for (ZenFrame* frame : framesOf(stage))
        frames.emplace_back(frame);
    for (const ZenWatch<ZenActor>& frame : frames)
        if (frame)
            static_cast<ZenFrame*>(frame.get())->internalUpdate();
}

bool ZenTellFrames(ZenStage* stage)
{
    const auto found = allFrames().find(stage);
    if (found == allFrames().end())
        return true;
    // Collected first and watched, because telling one frame runs handlers that may delete others
    // or change the registry during the loop.
    std::vector<ZenWatch<ZenActor>> resized;
    for (ZenFrame* const frame : found->second)
        if (frame->m_knownSize)
            resized.emplace_back(frame);
    if (resized.empty())
        return true;
    const ZenWatch<ZenStage> exists(stage);
    for (const ZenWatch<ZenActor>& frame : resized)
        if (frame)
            static_cast<ZenFrame*>(frame.get())->tellInterior();
    // False means that the stage was deleted on the way, so the caller must not use it any more.
    return exists.get() != nullptr;
}

void ZenArrangeFrames(ZenStage* stage, std::initializer_list<const ZenActor*> moved)
{
    const auto isFrame = [](const ZenActor* actor) { return actor->isSubtypeOf("ZenFrame") != 0; };
    // An empty list passes: then no window is raised, but the loop still shows or hides the
    // interiors. A list without frames has nothing to arrange.
    if (moved.size() && std::none_of(moved.begin(), moved.end(), isFrame))
        return;
    bool raises = false; // true from the first frame that has moved: all frames below are in order
    const ZenView* below = nullptr;
    for (const ZenFrame* frame : framesOf(stage)) {
        raises |= std::find(moved.begin(), moved.end(), frame) != moved.end();
        ZenView* const view = frame->m_interior.get();
        if (!view)
            continue;
        if (const bool shows = frame->showsInterior(); shows != (view->isShown() != 0))
            shows ? view->show() : view->hide();
        // If B has moved among A, B, C and D, from the lowest to the highest, then B goes above A,
        // C above B and D above C. The lowest window has nothing below it and keeps its place.
        if (raises && below)
            view->raiseAbove(below); // keeps the application's own windows above the frames
        below = view;
    }
}
