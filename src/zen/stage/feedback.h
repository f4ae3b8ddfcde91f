#pragma once

class ZenCast;

// The feedback of an editing mode may change actors, such as a label that shows a measure. Hooks of their redraw may
// delete anything, the mode included. So the windows of these actors are redrawn when the outermost of these objects
// ends, and the mode can finish its own change first.
class ZenFeedbackScope {
public:
    ZenFeedbackScope();
    ~ZenFeedbackScope();
    ZenFeedbackScope(const ZenFeedbackScope&) = delete;
    ZenFeedbackScope& operator=(const ZenFeedbackScope&) = delete;

    static void redraw();              // at once, also within such objects
    static bool delays(ZenCast* cast); // asked when a bracket ends; if so, the bracket stays open until the redraw

private:
    const bool m_isInner;
};

// Stands around each call of expose2d() and expose3d().
class ZenFeedbackDrawing {
public:
    ZenFeedbackDrawing();
    ~ZenFeedbackDrawing();
    ZenFeedbackDrawing(const ZenFeedbackDrawing&) = delete;
    ZenFeedbackDrawing& operator=(const ZenFeedbackDrawing&) = delete;

private:
    const ZenFeedbackScope m_scope;
    const bool m_isInner;
};
