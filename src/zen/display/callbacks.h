#pragma once

#include <memory>

// Functions of the application with the data that each wants back, the one added last first. While they are called,
// they may add and remove others, call the list again and destroy it.
template<class... Arguments>
class ZenCallbackList {
public:
    using Function = void (*)(Arguments..., void* data);

    ZenCallbackList() = default;
    ~ZenCallbackList() { clear(); }
    ZenCallbackList(const ZenCallbackList&) = delete;
    ZenCallbackList& operator=(const ZenCallbackList&) = delete;

    void add(Function function, void* data) { m_first = std::make_shared<Entry>(Entry{function, data, m_first}); }

    void remove(Function function) // the one added last, if there are several
    {
        for (std::shared_ptr<Entry>* link = &m_first; *link; link = &(*link)->next)
            if ((*link)->function == function)
                return unlink(*link);
    }

    void clear()
    {
        while (m_first)
            unlink(m_first);
    }

    void call(Arguments... arguments)
    {
        for (std::shared_ptr<Entry> entry = m_first; entry; entry = entry->next)
            if (entry->function)
                entry->function(arguments..., entry->data);
    }

private:
    struct Entry {
        Function function; // null once it was removed
        void* data;
        std::shared_ptr<Entry> next;
    };

    // A call that is at the entry still finds its way on from there.
    static void unlink(std::shared_ptr<Entry>& link)
    {
        const std::shared_ptr<Entry> entry = link;
        entry->function = nullptr;
        link = entry->next;
    }

    std::shared_ptr<Entry> m_first;
};
