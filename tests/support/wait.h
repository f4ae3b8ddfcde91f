#pragma once

#include <chrono>
#include <functional>

namespace test {

// Runs passes of the application's event loop until the condition holds, and returns false when it never does. A pass
// must not wait for events: they may all have come.
bool waitUntil(
    const std::function<bool()>& condition, const std::function<void()>& pass = [] {},
    std::chrono::seconds limit = std::chrono::seconds(30));

} // namespace test
