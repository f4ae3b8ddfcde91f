#include <zen/report.h>

#include <cstdarg>
#include <cstdio>
#include <ctime>

int ZenVersion()
{
    return 1;
}

int ZenPrint(const char* format, ...)
{
    va_list arguments;
    va_start(arguments, format);
    const int written = std::vprintf(format, arguments);
    va_end(arguments);
    return written;
}

int ZenError(const char* format, ...)
{
    va_list arguments;
    va_start(arguments, format);
    std::vprintf(format, arguments);
    va_end(arguments);
    return 0;
}

char* ZenDate()
{
    static char date[32]; // ctime_r() wants 26 characters, more in far years
    const std::time_t now = std::time(nullptr);
    if (!ctime_r(&now, date))
        date[0] = '\0';
    date[24] = '\0';
    return date;
}
