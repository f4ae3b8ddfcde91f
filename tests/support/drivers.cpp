// What the leak checker must know of Mesa's software driver.

#include <dlfcn.h>

extern "C" {

// It never frees some of its memory. The checker is told so by the driver's name, which it only knows while the driver
// is loaded: in test programs nothing is ever unloaded.
int dlclose(void*)
{
    return 0;
}

const char* __lsan_default_suppressions();
const char* __lsan_default_suppressions()
{
    return "leak:swrast_dri\nleak:ld-linux\nleak:_dlerror_run\n";
}

// It has thread-local variables, whose size the checker guesses from their address: sometimes wrongly, and then it
// crashes where it looks for pointers in them. What the dynamic loader keeps is only known to such variables.
const char* __lsan_default_options();
const char* __lsan_default_options()
{
    return "use_tls=0";
}
}

namespace {

// The report of the last library that could not be loaded is such a variable as well. To ask for it frees it at last.
struct DropLastError {
    ~DropLastError()
    {
        dlerror();
        dlerror();
    }
} dropLastError;

} // namespace
