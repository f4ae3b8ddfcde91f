/*
 * Puts off redraws that are asked for while feedback is drawn. During a ZenFeedbackDrawing,
 * delays() notes the cast, and the end of the outermost scope flushes what was noted.
 */
#include "stage/feedback.h"

#include <zen/cast.h>
#include <zen/watch.h>

#include <utility>
#include <vector>

namespace {

bool isInScope = false, isDrawing = false;

// Never deleted, because modes may exist after the end of main().
std::vector<ZenWatch<ZenCast>>& delayed()
{
    static std::vector<ZenWatch<ZenCast>>* const all = new std::vector<ZenWatch<ZenCast>>;
    return *all;
}

} // namespace

ZenFeedbackScope::ZenFeedbackScope() : m_isInner(std::exchange(isInScope, true)) {}

ZenFeedbackScope::~ZenFeedbackScope()
{
    if (!m_isInner)
        redraw();
    isInScope = m_isInner;
}

void ZenFeedbackScope::redraw()
{
    // Cleared first, so that a scope opened by a hook during the redraw counts as outermost and
    // flushes its own casts.
    isInScope = false;
    // Emptied before the loop, because flushing may note further casts.
    const std::vector<ZenWatch<ZenCast>> casts = std::exchange(delayed(), {});
    for (const ZenWatch<ZenCast>& cast : casts)
        if (cast && cast->isDrawing()) // nobody has aborted it
            cast->flushAtOnce();
}

bool ZenFeedbackScope::delays(ZenCast* cast)
{
    if (isDrawing)
        delayed().emplace_back(cast);
    return isDrawing;
}

ZenFeedbackDrawing::ZenFeedbackDrawing() : m_isInner(std::exchange(isDrawing, true)) {}

ZenFeedbackDrawing::~ZenFeedbackDrawing()
{
    isDrawing = m_isInner;
}
