#pragma once

#include <sys/types.h>

#include <vector>

namespace test {

// Starts a program that ends with the test at the latest, however the test ends. output: the descriptor it prints to.
pid_t startChild(std::vector<const char*> command, int output = -1);

void endChild(pid_t child);

} // namespace test
