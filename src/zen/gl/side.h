#pragma once

#include <vector>

class ZenDirector;
class ZenMakeUp;

// What a director keeps for OpenGL. Display lists can only be deleted while one of the director's own contexts is
// current, yet the objects that made them die at any time: their lists wait here.
class ZenGlSide {
public:
    explicit ZenGlSide(ZenDirector* director) : m_director(director) {}

    void deleteLists(unsigned int first, int count);
    void contextIsCurrent(); // one of the director's: deletes what waits

    // Scenes remember which makeup they rendered last, by address. Counts up whenever a makeup died, so that they know
    // when such an address no longer means anything.
    void forget(const ZenMakeUp* makeUp);
    unsigned long makeUpsForgotten() const { return m_makeUpsForgotten; }

private:
    struct Lists {
        unsigned int first;
        int count;
    };

    ZenDirector* m_director;
    std::vector<Lists> m_waiting;
    unsigned long m_makeUpsForgotten = 0;
};
