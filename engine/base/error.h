#pragma once

#include <stdexcept>

namespace engine {

// What a failed operation raises to its caller. The frame loop catches it at every boundary: see guard.h.
class Error : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// Raised by using a reference whose target is destroyed or was never set.
class AbsentReference : public Error {
public:
    using Error::Error;
};

}  // namespace engine
