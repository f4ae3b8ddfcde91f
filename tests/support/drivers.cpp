// Mesa's software driver never frees some of its memory. The leak checker is told so by the driver's name, which it
// only knows while the driver is loaded: in test programs nothing is ever unloaded.
extern "C" {

int dlclose(void*);
int dlclose(void*)
{
    return 0;
}

const char* __lsan_default_suppressions();
const char* __lsan_default_suppressions()
{
    return "leak:swrast_dri\n";
}
}
