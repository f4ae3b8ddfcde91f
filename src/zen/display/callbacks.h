#pragma once

// Functions of the application with the data that each wants back, the one added last first. While they are called,
// they may add and remove others, call the list again and destroy it.
template<class... Arguments>
class ZenCallbackList {
public:
    using Function = void (*)(Arguments..., void* data);

    ZenCallbackList() = default;
    ~ZenCallbackList()
    {
        clear();
        for (Walk* walk = m_walks; walk; walk = walk->outer)
            walk->listExists = false;
    }
    ZenCallbackList(const ZenCallbackList&) = delete;
    ZenCallbackList& operator=(const ZenCallbackList&) = delete;

    void add(Function function, void* data) { m_first = new Entry{function, data, m_first}; }

    void remove(Function function) // the one added last, if there are several
    {
        for (Entry** link = &m_first; *link; link = &(*link)->next)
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
        Walk walk{m_first, m_walks, true};
        m_walks = &walk;
        while (walk.next) {
            const Entry entry = *walk.next;
            walk.next = entry.next;
            entry.function(arguments..., entry.data);
        }
        if (walk.listExists)
            m_walks = walk.outer;
    }

private:
    struct Entry {
        Function function;
        void* data;
        Entry* next;
    };
    struct Walk { // one call() that is under way
        Entry* next;
        Walk* outer;
        bool listExists;
    };

    void unlink(Entry*& link)
    {
        Entry* const entry = link;
        link = entry->next;
        for (Walk* walk = m_walks; walk; walk = walk->outer)
            if (walk->next == entry)
                walk->next = entry->next;
        delete entry;
    }

    Entry* m_first = nullptr;
    Walk* m_walks = nullptr;
};
