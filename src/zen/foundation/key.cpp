#include <zen/table.h>

#include <cstring>

namespace {

// Made when it is first needed and never destroyed: static initialisers define names and static finalisers delete keys.
ZenStringHashTable& keyTable()
{
    static ZenStringHashTable* table = new ZenStringHashTable(1000);
    return *table;
}

} // namespace

ZenKey::ZenKey(const char* text) : name(std::strcpy(new char[std::strlen(text) + 1], text)) {}

ZenKey::~ZenKey()
{
    keyTable().remove(name);
    delete[] name;
}

ZenKey* ZenGetKey(const char* name, unsigned long create)
{
    if (void* known = keyTable().get(name))
        return static_cast<ZenKey*>(known);
    if (!create)
        return nullptr;
    ZenKey* key = new ZenKey(name);
    if (!keyTable().put(key->name, key)) {
        delete key;
        return nullptr;
    }
    return key;
}
