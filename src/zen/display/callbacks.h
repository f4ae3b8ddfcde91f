#pragma once

#include <memory>

// Functions of the application, each with the data that it gets back. The last function added is called first. Each of
// them may change the list, call the list again and destroy it.
template<class... Arguments>
class ZenCallbackList {
public:
    using Function = void (*)(Arguments..., void* data);

    ZenCallbackList() = default;
    ~ZenCallbackList() { clear(); }
    ZenCallbackList(const ZenCallbackList&) = delete;
    ZenCallbackList& operator=(const ZenCallbackList&) = delete;

    void add(Function function, void* data) { m_first = std::make_shared<Entry>(Entry{function, data, m_first}); }

    void remove(Function function) // its last entry, if there are several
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
        Function function; // null after removal
        void* data;
        std::shared_ptr<Entry> next;
    };

    // Keeps the entry's own link, so that a running call() can go on to the next entry.
    static void unlink(std::shared_ptr<Entry>& link)
    {
        const std::shared_ptr<Entry> entry = link;
        entry->function = nullptr;
        link = entry->next;
    }

    std::shared_ptr<Entry> m_first;
};
