#pragma once

#include <algorithm>
#include <vector>

// Which windows have held the pointer. The server sends them what the user does anywhere. The program may hear of it
// long after the hold has ended: the numbers of X requests tell what came before that.
class ZenPointerHolds {
public:
    void begin(unsigned long window, unsigned long request)
    {
        end(request);
        m_holds.push_back({window});
    }

    void end(unsigned long request)
    {
        if (!m_holds.empty())
            m_holds.back().end = std::min(m_holds.back().end, request);
    }

    unsigned long holder() const { return !m_holds.empty() && m_holds.back().end == kOpen ? m_holds.back().window : 0; }

    // Whether the window held the pointer when the server sent it an event. Later events have higher numbers.
    bool heldAt(unsigned long request, unsigned long window)
    {
        std::erase_if(m_holds, [=](const Hold& hold) { return hold.end <= request; });
        return std::any_of(m_holds.begin(), m_holds.end(), [=](const Hold& hold) { return hold.window == window; });
    }

private:
    static constexpr unsigned long kOpen = ~0ul;
    struct Hold {
        unsigned long window, end = kOpen; // the number of the X request that ended it
    };

    std::vector<Hold> m_holds;
};
