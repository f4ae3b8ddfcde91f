#include "menus/list_item.h"

#include "foundation/lexis.h"
#include "stream/named_files.h"

#include <zen/canvas.h>
#include <zen/director.h>
#include <zen/report.h>

#include <ostream>

void ZenWriteListItem(ZenOStream& out, const char* label, const ZenBitmap* bitmap)
{
    const ZenBitmap* const mask = bitmap ? bitmap->mask() : nullptr;
    const char* const names[] = {label, bitmap ? bitmap->name() : nullptr, mask ? mask->name() : nullptr};
    out.out() << out.tabulation() << "item";
    for (char before = '\t'; const char* const name : names) {
        out.out() << before;
        ZenWriteString(out.out(), name ? name : "", 0, 0);
        before = ' ';
    }
}

bool ZenReadListItem(ZenIStream& in, const char* className, ZenText& label, ZenUse<ZenBitmap>& bitmap)
{
    in.nextItem();
    const std::string key = ZenReadWord(in.in());
    if (key != "item") {
        ZenError("%s::%s : Bad key (%s %s).\n", className, className, key.c_str(), "item");
        return false;
    }
    label = ZenReadString(in.in());
    const std::string name = ZenReadString(in.in()), mask = ZenReadString(in.in());
    bitmap = ZenFindBitmap(*in.director(), name, mask);
    return true;
}
