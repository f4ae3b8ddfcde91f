// Settings for the leak checker, which would fail because of Mesa's software driver.

#include <dlfcn.h>

extern "C" {

// The driver never frees some of its memory. The leak checker ignores that memory by the names of the driver's files,
// which it only knows while they are loaded. So test programs never unload anything.
int dlclose(void*)
{
    return 0;
}

const char* __lsan_default_suppressions();
const char* __lsan_default_suppressions()
{
    return "leak:swrast_dri\nleak:libgallium\nleak:libGLX_mesa\nleak:ld-linux\nleak:_dlerror_run\n";
}

// The driver has thread-local variables. The leak checker guesses their size from their address, sometimes wrongly, and
// then crashes while it looks for pointers in them. So the checker does not search them, and takes all memory that only
// they point to for a leak. That is memory of the dynamic loader, which is ignored above.
const char* __lsan_default_options();
const char* __lsan_default_options()
{
    return "use_tls=0";
}
}

namespace {

// The loader's report of the last library that it could not load is also in such a variable. Asking for the report
// frees it.
struct DropLastError {
    ~DropLastError()
    {
        dlerror();
        dlerror();
    }
} dropLastError;

} // namespace
