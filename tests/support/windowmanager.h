#pragma once

#include <sys/types.h>

namespace test {

// Openbox with its usual settings, from here until the end of the scope.
class WindowManager {
public:
    WindowManager();
    ~WindowManager();
    WindowManager(const WindowManager&) = delete;
    WindowManager& operator=(const WindowManager&) = delete;

private:
    pid_t m_process;
};

// Minimises a window as some other window managers do, which keep it mapped to show previews.
void minimiseMapped(unsigned long window);

} // namespace test
