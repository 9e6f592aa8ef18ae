#pragma once

#include <exception>
#include <string_view>
#include <utility>

namespace engine {

class Object;

// Logs an error that reached a boundary of the layer, with the object's name and what it was doing.
void LogCaught(const Object* object, std::string_view doing, const std::exception& error);

// Runs one notice, routine step, event or callback: what it raises is logged, and the frame goes on.
// False when it raised.
template <class Operation>
bool Guarded(const Object* object, std::string_view doing, Operation&& operation) {
    try {
        std::forward<Operation>(operation)();
        return true;
    } catch (const std::exception& error) {
        LogCaught(object, doing, error);
        return false;
    }
}

}  // namespace engine
