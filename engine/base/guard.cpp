/*
 * Joins the parts of a caught error into one line for LogException.
 */
#include "engine/base/guard.h"

#include <string>

#include "engine/base/log_listeners.h"
#include "engine/objects/object.h"

namespace engine {

void LogCaught(const Object* object, std::string_view doing, const std::exception& error) {
    std::string line;
    // Without an object the line starts with the action.
    if (object) line = object->Name() + ": ";
    line.append(doing).append(": ").append(error.what());
    LogException(line);
}

}  // namespace engine
