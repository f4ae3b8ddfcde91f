/*
 * Cuts rectangular holes into a view's window by setting its bounding shape through the X Shape
 * extension. Each call starts from a full rectangle and replaces the earlier shape, so the caller
 * passes all holes every time. Without the extension, the window stays as it is.
 */
#include "display/window_shape.h"
#include "display/x11/range.h"

#include <zen/director.h>
#include <zen/view.h>

#include <limits>
#include <memory>

#include <X11/Xutil.h>
#include <X11/extensions/shape.h>

void ZenCutOut(const ZenView* view, const std::vector<Zen2dRect>& parts)
{
    Display* const display = view->director()->display();
    int firstEvent, firstError;
    if (!XShapeQueryExtension(display, &firstEvent, &firstError))
        return;
    if (parts.empty()) {
        // A mask of None removes the shape, which makes the window a plain rectangle again.
        XShapeCombineMask(display, view->drawable(), ShapeBounding, 0, 0, None, ShapeSet);
        return;
    }
    struct Destroy {
        void operator()(Region region) const { XDestroyRegion(region); }
    };
    using RegionPtr = std::unique_ptr<std::remove_pointer_t<Region>, Destroy>;
    const auto regionOf = [](XRectangle rect) {
        RegionPtr region(XCreateRegion());
        XUnionRectWithRegion(&rect, region.get(), region.get());
        return region;
    };
    constexpr unsigned short most = std::numeric_limits<short>::max(); // the window may grow until the next call
    const RegionPtr rest = regionOf({0, 0, most, most});
    const ZenXRange range(*view);
    // Parts may overlap, since subtracting an area twice changes nothing.
    for (const Zen2dRect& part : parts)
        XSubtractRegion(rest.get(), regionOf(ZenToX(range.cut(part))).get(), rest.get());
    XShapeCombineRegion(display, view->drawable(), ShapeBounding, 0, 0, rest.get(), ShapeSet);
}
