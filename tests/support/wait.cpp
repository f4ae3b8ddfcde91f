/*
 * Alternates passes and checks of the condition, a millisecond apart, until it holds or time runs
 * out. Even a limit of zero gets one pass and one check.
 */
#include <support/wait.h>

#include <thread>

namespace test {

bool waitUntil(const std::function<bool()>& condition, const std::function<void()>& pass, std::chrono::seconds limit)
{
    const auto end = std::chrono::steady_clock::now() + limit;
    while (true) {
        pass();
        if (condition())
            return true;
        if (std::chrono::steady_clock::now() > end)
            return false;
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
}

} // namespace test
