#include <support/child.h>
#include <support/xserver.h>

#include <X11/Xlib.h>

#include <cstdio>
#include <cstdlib>
#include <fcntl.h>
#include <map>
#include <string>
#include <unistd.h>

namespace test {
namespace {

Display* connectionInUse = nullptr;

// Returns its name for DISPLAY. The server looks for a free number itself, so any number of tests may start at once.
std::string start(int depth)
{
    int channel[2];
    if (pipe2(channel, O_CLOEXEC) != 0)
        return "";
    const std::string screen = "1280x1024x" + std::to_string(depth);
    // The server ends when its last client leaves, which is the test. A signal to end can be missed under load.
    startChild({"Xvfb", "-displayfd", "1", "-screen", "0", screen.c_str(), "-nolisten", "tcp", "-terminate"},
               channel[1]);
    close(channel[1]);
    std::string number;
    for (char digit; read(channel[0], &digit, 1) == 1 && digit != '\n';)
        number += digit;
    close(channel[0]);
    return ":" + number;
}

} // namespace

void XServer::use(int depth)
{
    // Connections stay open to the very end, because objects that are destroyed last may still draw.
    static auto& connections = *new std::map<int, Display*>;
    Display*& connection = connections[depth];
    if (!connection && !(connection = XOpenDisplay(start(depth).c_str()))) {
        std::fprintf(stderr, "No X server for the test: Xvfb does not start.\n");
        std::exit(1);
    }
    connectionInUse = connection;
    setenv("DISPLAY", DisplayString(connection), 1);
}

Display* XServer::connection()
{
    if (!connectionInUse)
        use();
    return connectionInUse;
}

} // namespace test
