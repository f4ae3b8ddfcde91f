#include "foundation/copy_text.h"

#include <zen/table.h>

#include <string_view>
#include <unordered_map>

namespace {

// Made at its first use and never destroyed, because static initialisers define names and static finalisers delete
// keys. The table refers to the texts inside the keys.
std::unordered_map<std::string_view, ZenKey*>& keyTable()
{
    static auto* table = new std::unordered_map<std::string_view, ZenKey*>;
    return *table;
}

} // namespace

ZenKey::ZenKey(const char* text) : name(ZenCopyText(text)) {}

ZenKey::~ZenKey()
{
    keyTable().erase(name);
    delete[] name;
}

ZenKey* ZenGetKey(const char* name, unsigned long create)
{
    if (!name)
        return nullptr;
    const auto known = keyTable().find(name);
    if (known != keyTable().end())
        return known->second;
    if (!create)
        return nullptr;
    ZenKey* key = new ZenKey(name);
    keyTable().emplace(key->name, key);
    return key;
}
