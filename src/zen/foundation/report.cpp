#include <zen/report.h>

#include <cstdarg>
#include <cstdio>
#include <cstring>
#include <ctime>

namespace {

// Flushes each message, even into a file: the last message counts most when a signal ends the program.
int print(const char* format, va_list arguments)
{
    const int written = std::vprintf(format, arguments);
    std::fflush(stdout);
    return written;
}

} // namespace

int ZenVersion()
{
    return 1;
}

int ZenPrint(const char* format, ...)
{
    va_list arguments;
    va_start(arguments, format);
    const int written = print(format, arguments);
    va_end(arguments);
    return written;
}

int ZenError(const char* format, ...)
{
    va_list arguments;
    va_start(arguments, format);
    print(format, arguments);
    va_end(arguments);
    return 0;
}

char* ZenDate()
{
    static char date[25];
    const std::time_t now = std::time(nullptr);
    if (const char* text = std::ctime(&now)) // follows a change of TZ, which ctime_r() does not
        std::memcpy(date, text, 24);
    return date;
}
