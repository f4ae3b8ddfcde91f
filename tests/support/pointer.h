#pragma once

#include <set>

namespace test {

// The mouse: what the application gets are real events of the X server.
class Pointer {
public:
    Pointer() = default;
    ~Pointer(); // releases what a failed test left pressed
    Pointer(const Pointer&) = delete;
    Pointer& operator=(const Pointer&) = delete;

    void move(int x, int y); // on the screen
    void move(unsigned long window, int x, int y);

    void press(int button = 1);
    void release(int button = 1);
    void click(int button = 1); // buttons 4 and 5 are the wheel

private:
    std::set<int> m_pressed;
};

} // namespace test
