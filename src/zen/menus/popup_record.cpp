/*
 * Saves a popup menu to a text stream and builds it again from one. For each item write() puts
 * down a row of five flags, then the content, then the callback name and the submenu if there are
 * any. readItem() learns from the flags whether those last two parts follow, so writer and reader
 * must keep the same order. Actors and submenus are nested records in braces, and a submenu may
 * therefore hold further submenus. The stream constructor reads item after item and gives the
 * finished menu its window at the end.
 */
#include "menus/nested_record.h"
#include "menus/pop_stage.h"
#include "stream/items.h"

#include <zen/canvas.h>
#include <zen/color.h>
#include <zen/director.h>
#include <zen/makeup.h>
#include <zen/popup_menu.h>
#include <zen/report.h>
#include <zen/table.h>

#include <algorithm>
#include <ostream>

namespace {

const char* const kProperties = "itemProperties";
// The order is the order of the digits after itemProperties, and write() fills its array in the
// same order. An unchecked, sensitive item with a callback and no submenu gives 00010.
enum Property { IsChecked, IsInsensitive, IsBlocking, HasCallback, HasMenu, kPropertyCount };

// `actor` is null if nothing could be read. Returns false if the braces around the record are wrong.
bool readNested(ZenIStream& in, std::unique_ptr<ZenActor>& actor)
{
    const char begin = ZenReadSeparator(in.in());
    if (begin != '{')
        return ZenError("ZenPopupMenu :Bad begin separator (%c %c)\n", begin, '{');
    return ZenReadNested(in, "ZenPopupMenu", actor);
}

bool readKey(ZenIStream& in, const char* key)
{
    in.nextItem();
    const std::string word = ZenReadWord(in.in());
    // ZenError yields false here, so a wrong word is reported and refused in one expression.
    return word == key || ZenError("ZenPopupMenu : ZenStream bad key (%s %s)\n", word.c_str(), key);
}

} // namespace

void ZenPopupMenu::write(ZenOStream& out) const
{
    ZenReliefRectangle::write(out);
    out.writeComments("ZenPopupMenu class", 1);
    out << m_markMakeUp << count();
    std::ostream& text = out.out();
    for (std::size_t i = 0; i < m_items.size(); ++i) {
        const ZenMenuItem& item = m_items[i];
        // The second flag is stored the other way round, so that a missing digit, read as 0, means
        // a sensitive item.
        const bool properties[] = {item.checked != 0, !item.sensitive, item.blocking != 0, item.callbackName != nullptr,
                                   item.menu() != nullptr};
        text << out.tabulation() << kProperties << '\t';
        for (const bool property : properties)
            text << (property ? '1' : '0');
        text << ' ';
        out.writeComments(("item " + std::to_string(i) + ' ').c_str(), 0);
        text << '\n' << out.tabulation();
        if (const char* const label = item.label()) {
            text << "labelItem\t";
            ZenWriteString(text, label, 0, 0);
        } else if (item.bitmap()) {
            // Only the name of the bitmap is written, and readItem() looks the bitmap up by that
            // name.
            text << "bitmapItem\t";
            ZenWriteString(text, std::get<ZenMenuItem::Bitmap>(item.m_content).name(), 0, 0);
        } else if (const ZenActor* const actor = item.actor()) {
            text << "actorItem ";
            ZenWriteNested(out, actor);
        } else {
            text << "separatorItem";
        }
        text << '\n';
        if (item.callbackName) {
            text << out.tabulation() << "itemCallback\t";
            ZenWriteString(text, item.callbackName->name, 0, 0);
            text << '\n';
        }
        if (item.menu()) {
            text << out.tabulation() << "itemSubMenu ";
            ZenWriteNested(out, item.menu());
            text << '\n';
        }
    }
}

ZenPopupMenu::ZenPopupMenu(ZenIStream& in) : ZenActorClass(in)
{
    unsigned short count = 0;
    in >> m_markMakeUp >> count;
    if (!m_markMakeUp)
        m_markMakeUp = director()->makeUpForeground(makeUp(), director()->color("blue", 0));
    while (m_items.size() < count) {
        ZenMenuItem item;
        // One bad item drops those read before it as well, so the menu is either complete or
        // empty. It gets its window in both cases.
        if (!readItem(in, item)) {
            m_items.clear();
            break;
        }
        m_items.push_back(std::move(item));
    }
    ZenInitPopupMenu(this);
}

bool ZenPopupMenu::readItem(ZenIStream& in, ZenMenuItem& item)
{
    std::string properties;
    if (!_ZenReadItem_(in, kProperties, properties))
        return false;
    // A short row is filled up with zeros and a long one is cut, so each flag can be indexed
    // below. The row 01 becomes 01000, an insensitive item without callback or submenu.
    properties.resize(kPropertyCount, '0');

    if (ZenIsLacking(in)) // although the menu has announced more items
        return ZenError("ZenPopupMenu : ZenStream bad key (%s %s)\n", "}", kProperties);
    const std::string kind = ZenReadWord(in.in());
    // A word that matches none of these kinds, such as separatorItem, leaves the content of the
    // new item as it was.
    if (kind == "labelItem") {
        item.setLabel(ZenReadString(in.in()));
    } else if (kind == "bitmapItem") {
        const std::string name = ZenReadString(in.in());
        if (name.empty())
            item.setLabel("");
        else
            item.m_content.emplace<ZenMenuItem::Bitmap>().read(director(), name.c_str(), "");
    } else if (kind == "actorItem") {
        std::unique_ptr<ZenActor> actor;
        if (!readNested(in, actor))
            return false;
        // If the braces held nothing readable, the item stays in the menu with its kind,
        // actorItem, as its label.
        actor ? item.setActor(actor.release()) : item.setLabel(kind.c_str());
    }
    if (properties[HasCallback] == '1') {
        if (!readKey(in, "itemCallback"))
            return false;
        item.callbackName = ZenGetKey(ZenReadString(in.in()), 1);
    }
    item.checked = properties[IsChecked] == '1';
    item.sensitive = properties[IsInsensitive] != '1';
    item.blocking = properties[IsBlocking] == '1';
    if (properties[HasMenu] == '1') {
        std::unique_ptr<ZenActor> menu;
        if (!readKey(in, "itemSubMenu") || !readNested(in, menu))
            return false;
        if (menu && menu->isSubtypeOf("ZenPopupMenu")) // any other actor is deleted
            item.setMenu(static_cast<ZenPopupMenu*>(menu.release()), 0);
    }
    return true;
}
