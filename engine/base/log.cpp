#include "engine/base/log.h"

#include <array>
#include <cstdio>
#include <string>
#include <utility>

namespace engine {
namespace {

constexpr std::array<std::string_view, 3> prefixes{"", "warning: ", "error: "};

LogSink& TheSink() {
    static LogSink sink;
    return sink;
}

}  // namespace

void Log(LogLevel level, std::string_view message) {
    if (TheSink()) {
        const LogSink sink = TheSink();  // it may set another one
        sink(level, message);
        return;
    }
    std::string line(prefixes[static_cast<std::size_t>(level)]);
    line += message;
    line += '\n';
    std::fwrite(line.data(), 1, line.size(), stderr);
}

LogSink SetLogSink(LogSink sink) {
    return std::exchange(TheSink(), std::move(sink));
}

}  // namespace engine
