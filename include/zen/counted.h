#pragma once

#include <utility>

// An object that several holders share. Each holder takes a use, and whoever gives back the last use deletes the
// object. A new object has no uses: if nobody takes one, its maker deletes it.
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

// One use of a counted object, or null.
template<class T>
class ZenUse {
public:
    ZenUse(T* object = nullptr) : m_object(object)
    {
        if (m_object)
            m_object->use();
    }
    ZenUse(const ZenUse& other) : ZenUse(other.m_object) {}
    ~ZenUse()
    {
        if (m_object)
            m_object->release();
    }
    ZenUse& operator=(ZenUse other) // uses the new object first: only the old one may keep it alive
    {
        std::swap(m_object, other.m_object);
        return *this;
    }

    operator T*() const { return m_object; }
    T* operator->() const { return m_object; }

private:
    T* m_object;
};
