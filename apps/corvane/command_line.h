#pragma once

#include <functional>

// What the arguments ask for; it answers the program's exit code. Help and wrong arguments are told at once.
std::function<int()> ReadCommandLine(int argc, char** argv);
