#pragma once

#include <functional>
#include <string>

#include "engine/base/log.h"

namespace engine {

struct LogLine {
    LogLevel level = LogLevel::Info;
    std::string text;
    bool isException = false;  // it was caught before it could end a frame
};

// Hears every line besides the log's sink, until a process reset. Lines of other threads come in the next frame. What
// is logged while listeners are told is not told to them.
using LogListener = std::function<void(const LogLine&)>;
int AddLogListener(LogListener listener);
void RemoveLogListener(int number);  // as AddLogListener answered it

// Logs what was caught.
void LogException(std::string_view message);

}  // namespace engine
