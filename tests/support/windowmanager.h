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

} // namespace test
