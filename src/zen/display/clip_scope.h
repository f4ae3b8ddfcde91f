#pragma once

#include <zen/canvas.h>

// Limits a canvas to an area while the scope exists. The scope is false when nothing of the area can be seen: the clip
// is then unchanged, and nothing must be drawn.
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
