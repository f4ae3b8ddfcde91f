#pragma once

class ZenActor;
class ZenIStream;
class ZenStringHashTable;

// What the library knows of a class of actors: its name, with which saved files say what an object is, the class that
// it derives from, and the function that builds an object from a file.
class ZenClassInfo {
public:
    using Reader = ZenActor* (*)(ZenIStream&);

    ZenClassInfo(const char* name, const char* baseName, Reader reader); // copies the names

    const char* name() const { return m_name; }
    const char* baseName() const { return m_baseName; } // null when there is none
    Reader reader() const { return m_reader; }
    int serial() const { return m_serial; }
    const ZenClassInfo* base() const; // null when there is none, or it is not registered

private:
    char* m_name;
    char* m_baseName;
    Reader m_reader;
    int m_serial;
    mutable const ZenClassInfo* m_base = nullptr; // once it was asked for: classes register in any order
};

ZenClassInfo* ZenInsertNewType(const char* name, ZenClassInfo* info);
ZenClassInfo* ZenGetClassInfo(const char* name);
ZenStringHashTable* ZenGetHashTypes(); // null before the first registration

// Keeps it in the class's `_classInfo`. A class that has none of its own would put it into that of its base, and rename
// all that is saved of it: this is reported, and the base's stays.
void ZenKeepClassInfo(ZenClassInfo*& kept, ZenClassInfo* info);

// Registers a class when the program or library that defines it is loaded: see actor_class.h.
template<class Class>
class ZenClassRegistration {
public:
    ZenClassRegistration(const char* name, const char* baseName)
    {
        if (_counter > 0)
            return;
        ++_counter;
        ZenKeepClassInfo(Class::_classInfo, ZenInsertNewType(name, new ZenClassInfo(name, baseName, &Class::read)));
    }

    static inline int _counter = 0;
};
