#pragma once

// References that go null when their object dies: for everything that keeps a view or an actor across a call into the
// application, which may delete it. An object that nobody ever watched pays one test in its destructor.

class ZenWatchLink {
public:
    static void died(const void* object); // called by the destructor of a watched object

protected:
    explicit ZenWatchLink(void* object) { watch(object); }
    ~ZenWatchLink() { watch(nullptr); }
    ZenWatchLink(const ZenWatchLink&) = delete;
    ZenWatchLink& operator=(const ZenWatchLink&) = delete;

    void watch(void* object);

    void* m_object = nullptr;

private:
    ZenWatchLink* m_next = nullptr; // in the list of an object's links; unused without an object
    ZenWatchLink** m_place = nullptr;
};

// T has an operation markWatched(), after which its destructor calls ZenWatchLink::died(this).
template<class T>
class ZenWatch : private ZenWatchLink {
public:
    explicit ZenWatch(T* object = nullptr) : ZenWatchLink(object) { mark(); }
    ZenWatch(const ZenWatch& other) : ZenWatch(other.get()) {}
    ZenWatch& operator=(const ZenWatch& other) { return *this = other.get(); }
    ZenWatch& operator=(T* object)
    {
        watch(object);
        mark();
        return *this;
    }

    T* get() const { return static_cast<T*>(m_object); }
    T* operator->() const { return get(); }
    explicit operator bool() const { return m_object != nullptr; }

private:
    void mark()
    {
        if (m_object)
            get()->markWatched();
    }
};
