#pragma once

#include <functional>
#include <string_view>

namespace engine {

enum class LogLevel { Info, Warning, Error };

// To standard error, until SetLogSink says otherwise. It may quote strangers: see OneMessage in text/one_line.h.
void Log(LogLevel level, std::string_view message);

using LogSink = std::function<void(LogLevel, std::string_view)>;

// Hands every further line to `sink`; an empty one restores standard error. Returns the sink it replaces.
LogSink SetLogSink(LogSink sink);

}  // namespace engine
