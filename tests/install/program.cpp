#include <zen/zen.h>

int main()
{
    const ZenDirector director("Program");
    ZenPrint("%s\n", director.findInPath("SimpRoma.her") ? "installed" : "without its data");
}
