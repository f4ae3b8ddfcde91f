#pragma once

#include <X11/Xlib.h>

// Until the end of the scope, errors of one kind of request are only noted. All others reach the error handler, which
// may be the application's. There is one such scope at a time, and the last request in it has to wait for the server.
class ZenExpectedError {
public:
    explicit ZenExpectedError(int request) // a number of <X11/Xproto.h>
    {
        s_request = request;
        s_hasOccurred = false;
        s_usualHandler = XSetErrorHandler(note);
    }
    ~ZenExpectedError() { XSetErrorHandler(s_usualHandler); }
    ZenExpectedError(const ZenExpectedError&) = delete;
    ZenExpectedError& operator=(const ZenExpectedError&) = delete;

    bool hasOccurred() const { return s_hasOccurred; }

private:
    static int note(Display* display, XErrorEvent* error)
    {
        if (error->request_code != s_request)
            return s_usualHandler(display, error);
        s_hasOccurred = true;
        return 0;
    }

    inline static int s_request;
    inline static bool s_hasOccurred;
    inline static XErrorHandler s_usualHandler;
};
