#pragma once

#include <string>

namespace engine {

// The calls that led here, the latest first: a line each, with the program and the place in it, as addr2line reads
// them.
std::string StackTrace();

}  // namespace engine
