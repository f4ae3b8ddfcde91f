#include <X11/Xlib.h> // first: its macros must not break our headers

#include <zen/zen.h>

int main()
{
    const ZenDirector director("Program");
    ZenPrint("%s\n", director.findInPath("SimpRoma.her") ? "installed" : "without its data");
}
