#include <zen/zen.h>

int main()
{
    ZenList list;
    list.append(ZenGetKey("installed", 1));
    ZenPrint("%s\n", static_cast<ZenKey*>(list[0])->name);
}
