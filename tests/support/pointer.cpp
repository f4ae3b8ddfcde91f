/*
 * Moves the mouse and works its buttons through XTest on the test's own connection, and waits
 * after each event until the server has handled it. Held buttons are remembered, so that the
 * destructor can release them.
 */
#include <gtest/gtest.h>

#include <support/place.h>
#include <support/pointer.h>
#include <support/xserver.h>

#include <X11/extensions/XTest.h>

namespace test {
namespace {

void sendButton(int button, Bool pressed)
{
    Display* display = XServer::connection();
    XTestFakeButtonEvent(display, unsigned(button), pressed, CurrentTime);
    XSync(display, False);
}

} // namespace

Pointer::~Pointer()
{
    for (const int button : m_pressed)
        sendButton(button, False);
}

void Pointer::move(int x, int y)
{
    Display* display = XServer::connection();
    // Screen -1 means the one that the pointer is on.
    XTestFakeMotionEvent(display, -1, x, y, CurrentTime);
    XSync(display, False);
}

void Pointer::move(unsigned long window, int x, int y)
{
    const std::optional<Place> place = placeOf(window);
    // A failed assertion returns from this method alone: the test goes on, with the pointer where
    // it was.
    ASSERT_TRUE(place) << "The pointer cannot go to a window that the server does not have yet.";
    move(place->x + x, place->y + y);
}

void Pointer::press(int button)
{
    sendButton(button, True);
    m_pressed.insert(button);
}

void Pointer::release(int button)
{
    sendButton(button, False);
    m_pressed.erase(button);
}

void Pointer::click(int button)
{
    press(button);
    release(button);
}

} // namespace test
