#include "menus/list_item.h"

#include "foundation/lexis.h"

#include <zen/report.h>

#include <ostream>

void ZenWriteListItem(ZenOStream& out, const char* label, const ZenFileBitmap& bitmap)
{
    out.out() << out.tabulation() << "item";
    for (char before = '\t'; const char* const name : {label, bitmap.name(), bitmap.maskName()}) {
        out.out() << before;
        ZenWriteString(out.out(), name ? name : "", 0, 0);
        before = ' ';
    }
}

bool ZenReadListItem(ZenIStream& in, const char* className, ZenText& label, ZenFileBitmap& bitmap)
{
    in.nextItem();
    const std::string key = ZenReadWord(in.in());
    if (key != "item") {
        ZenError("%s::%s : Bad key (%s %s).\n", className, className, key.c_str(), "item");
        return false;
    }
    label = ZenReadString(in.in());
    const std::string name = ZenReadString(in.in()), mask = ZenReadString(in.in());
    bitmap.read(in.director(), name.c_str(), mask.c_str());
    return true;
}
