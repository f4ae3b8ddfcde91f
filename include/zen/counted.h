#pragma once

// An object that several holders share. Each takes a use; the one that gives back the last use deletes it. A new
// object has no uses: whoever makes one and hands it to nobody deletes it.
class ZenCounted {
public:
    ZenCounted() = default;
    virtual ~ZenCounted() = default;
    ZenCounted(const ZenCounted&) = delete;
    ZenCounted& operator=(const ZenCounted&) = delete;

    void use() { ++m_uses; }
    void release()
    {
        if (--m_uses < 1)
            delete this;
    }
    void releaseKeeping() { --m_uses; } // leaves the object alive, for whoever gets it next
    long uses() const { return m_uses; }

private:
    long m_uses = 0;
};
