#pragma once

#include <initializer_list>
#include <set>

namespace test {

// The keyboard: what the application gets are real events of the X server. Keys are named by their symbols, which
// <X11/keysym.h> lists.
class Keyboard {
public:
    Keyboard() = default;
    ~Keyboard(); // releases what a failed test left pressed
    Keyboard(const Keyboard&) = delete;
    Keyboard& operator=(const Keyboard&) = delete;

    void press(unsigned long key);
    void release(unsigned long key);
    void type(unsigned long key, std::initializer_list<unsigned long> modifiers = {}); // type(XK_c, {XK_Control_L})
    void type(const char* text);                                                       // Latin-1

private:
    std::set<unsigned long> m_pressed;
};

} // namespace test
