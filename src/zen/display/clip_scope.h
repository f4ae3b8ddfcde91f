#pragma once

#include <zen/canvas.h>

// While it lives, a canvas draws inside an area only. False when nothing of that can be seen: then it has no such clip,
// and nothing is to be drawn.
class ZenClipScope {
public:
    ZenClipScope(ZenCanvas* canvas, const Zen2dRect& area) : m_canvas(canvas)
    {
        canvas->getClip(m_before);
        Zen2dRegion clip = m_before.count ? m_before : Zen2dRegion(area);
        clip.intersection(area);
        m_isSet = clip.count && clip.box.w && clip.box.h;
        if (m_isSet)
            canvas->setClip(&clip);
    }
    ~ZenClipScope()
    {
        if (m_isSet)
            m_canvas->setClip(&m_before);
    }
    ZenClipScope(const ZenClipScope&) = delete;
    ZenClipScope& operator=(const ZenClipScope&) = delete;

    explicit operator bool() const { return m_isSet; }
    const Zen2dRegion& clip() const { return *m_canvas->getClip(); }

private:
    ZenCanvas* m_canvas;
    Zen2dRegion m_before;
    bool m_isSet;
};
