#pragma once

class ZenActor;
class ZenIStream;
class ZenStringHashTable;

// What the library knows of a class of actors: its name, which saved files use, its base class, and the function that
// builds an object from a file.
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
    mutable const ZenClassInfo* m_base = nullptr; // found when it is first needed: classes register in any order
};

ZenClassInfo* ZenInsertNewType(const char* name, ZenClassInfo* info);
ZenClassInfo* ZenGetClassInfo(const char* name);
ZenStringHashTable* ZenGetHashTypes(); // null before the first registration

// Stores the info in the class's `_classInfo`. A class without a `_classInfo` of its own would overwrite that of its
// base class, whose objects would be saved under a wrong name: this is reported, and nothing is stored.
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
