/*
 * Registers roles under their class names and, when a role dies, takes it out of the table, the
 * actors and the directors, so that none of them is left with a pointer to it. Derived roles can
 * build their input on answersTo() and asPress(); the input methods here use no event.
 */
#include "foundation/table_items.h"

#include <zen/cast.h>
#include <zen/director.h>
#include <zen/loop.h>
#include <zen/role.h>

namespace {

// Never deleted, because roles register before main() begins and may be deleted after it ends.
ZenStringHashTable& roles()
{
    static ZenStringHashTable* const table = new ZenStringHashTable(1000);
    return *table;
}

// Searches by value, because this runs from ~ZenRole(), where className() no longer reaches the
// derived class.
void forget(const ZenRole* role)
{
    const auto isIts = [=](const ZenAListItem& item) { return item.value == role; };
    if (const ZenAListItem* const entry = ZenFindItem(roles(), isIts))
        roles().remove(static_cast<const char*>(entry->key), entry->value);
}

} // namespace

int ZenRegisterRoleInstance(ZenRole* role)
{
    roles().put(role->className(), role);
    return 0;
}

ZenRole* ZenGetRole(const char* name)
{
    return static_cast<ZenRole*>(roles().get(name));
}

ZenRole::ZenRole(unsigned short buttons) : buttons(buttons) {}

ZenRole::~ZenRole()
{
    forget(this);
    for (ZenCast* cast : ZenCast::all())
        cast->apply(
            [](ZenActor* actor, void* role) {
                if (actor->getRole() == role)
                    actor->setRole(nullptr);
            },
            this);
    // The list may be null, and then there is no director to tell.
    const ZenList* const directors = ZenGetAllDirectors();
    for (const ZenLink* link = directors ? directors->first : nullptr; link; link = link->next)
        static_cast<ZenDirector*>(link->value)->remove(this);
}

// The buttons are a bit mask: with 5, codes 1 and 4 pass and code 2 does not. The type is tested
// first, as the code of a key event is a key.
bool ZenRole::answersTo(const ZenEvent& event) const
{
    const bool isOfButton = event.type == ZenButtonDown || event.type == ZenButtonDragged || event.type == ZenButtonUp;
    return isOfButton && event.code & buttons;
}

// The changed type also ends the recursion in ZenReshapeRole::input2d().
ZenEvent ZenRole::asPress(const ZenEvent& multiClick)
{
    ZenEvent press = multiClick;
    press.type = ZenButtonDown;
    press.count = 0;
    return press;
}

unsigned long ZenRole::input2d(ZenActor*, const ZenEvent&, ZenStage*)
{
    return 0;
}

unsigned long ZenRole::input3d(ZenActor*, const ZenEvent&, ZenTheater*, ZenScene*)
{
    return 0;
}

unsigned long ZenRole::allowPointerMoved() const
{
    return 0;
}
