// Which part of its contents a stage shows, and how large.

#include "foundation/place.h"
#include "stage/frames.h"

#include <zen/makeup.h>
#include <zen/outline.h>
#include <zen/report.h>
#include <zen/stage.h>
#include <zen/watch.h>

#include <algorithm>
#include <cmath>

namespace {

// A null matrix stands for the identity, so the callers below can compose and compare without
// asking whether a transformer is set.
Zen2dMatrix valueOf(const Zen2dMatrix* matrix)
{
    return matrix ? *matrix : Zen2dMatrix();
}

// Some lines lie on the right and bottom edges of their actor's box, and half of a wide line lies outside the box.
Zen2dRect withLines(Zen2dRect box, const std::vector<ZenActor*>& actors, const Zen2dMatrix* matrix)
{
    for (const ZenActor* actor : actors) {
        Zen2dRect lines = ZenWithFarEdges(actor->bbox2dToStage(matrix)).grown(actor->makeUp()->lineWidth() / 2);
        // Growing by half the line width treats each actor as if it drew lines on all sides. The
        // intersection with the painted box takes back what the actor does not paint.
        lines.intersection(actor->paintedBox(matrix));
        box.extendBy(lines);
    }
    return box;
}

} // namespace

void ZenStage::toStage(const Zen2dMatrix* matrix)
{
    // The old matrix is copied first, because the next line replaces it. There the new copy is
    // made before the old one is released, so `matrix` may even point to the present transformer.
    const Zen2dMatrix before = valueOf(transformer());
    m_transformer = matrix ? std::make_unique<Zen2dMatrix>(*matrix) : nullptr;
    m_bufferIsBehind = true;
    transformerHasChanged(before);
}

void ZenStage::addTransformer(const Zen2dMatrix& matrix)
{
    Zen2dMatrix next = valueOf(transformer());
    next.compose(matrix);
    toStage(&next);
}

void ZenStage::transformerHasChanged(const Zen2dMatrix& before)
{
    const Zen2dMatrix now = valueOf(transformer());
    // This is the way from the new view back to the old one. From the identity to a scaling by 2
    // it is a scaling by 0.5, and with equal matrices it is the identity, so nobody is told.
    Zen2dMatrix difference; // stays the identity if there is no inverse
    now.computeInverse(difference);
    difference.compose(before);
    if (difference.isIdentity())
        return;
    // The notification may run code that deletes the stage, so the frames are placed only if the
    // stage is still there.
    const ZenWatch<ZenView> exists(this);
    transformerChanged(&now, &before);
    if (exists)
        ZenPlaceFrames(this);
}

void ZenStage::changeView(const Zen2dMatrix& matrix)
{
    const ZenWatch<ZenView> exists(this);
    addTransformer(matrix);
    if (exists)
        redrawWindow();
}

void ZenStage::translate(long dx, long dy)
{
    if (dx || dy)
        changeView(Zen2dMatrix(1, 0, 0, 1, static_cast<float>(dx), static_cast<float>(dy)));
}

void ZenStage::zoom(const Zen2dPoint& fixed, float sx, float sy)
{
    Zen2dPoint still = fixed;
    const Zen2dMatrix scaling(sx, sy, &still);
    if (m_transformer) {
        // The product is tried on a copy, so a refused zoom leaves the view as it was.
        Zen2dMatrix next = *m_transformer;
        next.compose(scaling);
        float x0, y0;
        next.getValues(x0, y0);
        if (next.isBad() || !std::isfinite(x0) || !std::isfinite(y0)) {
            ZenError("ZenStage::zoom: invalid transformer.\n");
            return;
        }
    }
    changeView(scaling);
}

void ZenStage::fitToContents()
{
    const Zen2dRect box = contentsBBox(transformer()), painted = withLines(box, contents(), transformer());
    // The size counts from the origin of the stage. A painted box at x = 10 with a width of 100
    // asks for 110, and one at x = -10 for 100. A box without width or height changes nothing.
    if (box.w && box.h)
        resize(painted.w + std::max(painted.x, 0), painted.h + std::max(painted.y, 0));
}

void ZenStage::fitTransformerToContents()
{
    const Zen2dRect box = contentsBBox(transformer()), painted = withLines(box, contents(), transformer());
    Zen2dRect window = bboxVisible();
    const unsigned int across = painted.w - box.w, down = painted.h - box.h; // the same at any zoom
    // Room for the lines is taken off the window before the contents are fitted. With a box at 0
    // of width 100, a painted box at -2 of width 104 and a window from 0 to 500, the contents get
    // 2 to 498. The test keeps the unsigned subtraction from wrapping.
    if (across < window.w && down < window.h)
        window = {window.x + box.x - painted.x, window.y + box.y - painted.y, window.w - across, window.h - down};
    // The box was measured through the present transformer, so the fitting matrix is added to it
    // and does not replace it.
    changeView(ZenCompute2dMatrix(box, window));
}

Zen2dRect ZenStage::contentsBBox(const Zen2dMatrix* matrix) const
{
    Zen2dRect box;
    for (const ZenActor* actor : contents())
        box.extendBy(actor->bbox2dToStage(matrix));
    return box;
}

Zen2dRect ZenStage::bboxSelections(const Zen2dMatrix* matrix) const
{
    // Here null means the present view, while contentsBBox() hands null on to the actors.
    if (!matrix)
        matrix = transformer();
    Zen2dRect box;
    for (const ZenActor* actor : selectionList())
        box.extendBy(actor->bbox2dToStage(matrix));
    return box;
}
