/*
 * Writes each log line to the sink or standard error, then passes it to the listeners. Listeners
 * are told on the main thread: a line from another thread is delivered through the frame loop. The
 * table of listeners has no lock, so adding and removing belong on the main thread too.
 */
#include "engine/base/log.h"

#include <array>
#include <atomic>
#include <cstdio>
#include <map>
#include <string>
#include <thread>
#include <utility>

#include "engine/base/guard.h"
#include "engine/base/log_listeners.h"
#include "engine/base/reset.h"
#include "engine/text/one_line.h"
#include "engine/time/loop.h"

namespace engine {
namespace {

// Indexed by LogLevel, so the order must follow that enum.
constexpr std::array<std::string_view, 3> prefixes{"", "warning: ", "error: "};

LogSink& TheSink() {
    static LogSink sink;
    return sink;
}

const std::thread::id s_mainThread = std::this_thread::get_id();
// Lets a thread see that nobody listens without touching the unlocked map. It must change along
// with the map.
std::atomic<int> s_listenerCount = 0;  // for any thread

struct Listeners {
    std::map<int, LogListener> all;
    int lastNumber = 0;
    bool areTold = false;
};

Listeners& TheListeners() {
    // Never deleted, so it still works while other statics are destroyed at exit. The reset step
    // is registered once, on first use.
    static Listeners& listeners = [&]() -> Listeners& {
        static Listeners& made = *new Listeners;
        OnReset([] {
            made = {};
            s_listenerCount = 0;
        });
        return made;
    }();
    return listeners;
}

void TellListeners(const LogLine& line) {
    Listeners& listeners = TheListeners();
    // A listener that logs, or whose error Guarded logs, comes back here and is turned away, which
    // prevents endless recursion.
    if (std::exchange(listeners.areTold, true)) return;
    const std::map<int, LogListener> all = listeners.all;  // one may remove itself
    for (const auto& [number, hear] : all) Guarded(nullptr, "a listener of the log", [&] { hear(line); });
    listeners.areTold = false;
}

void Write(LogLevel level, std::string_view message) {
    if (TheSink()) {
        const LogSink sink = TheSink();  // it may set another one
        sink(level, message);
        return;
    }
    std::string line(prefixes[static_cast<std::size_t>(level)]);
    line += message;
    line += '\n';
    // One call for the whole line, so that lines of several threads do not mix.
    std::fwrite(line.data(), 1, line.size(), stderr);
}

void WriteAndTell(LogLevel level, std::string_view message, bool isException) {
    const LogLine line{level, OneMessage(message), isException};
    Write(level, line.text);
    if (s_listenerCount == 0) return;
    if (std::this_thread::get_id() == s_mainThread) return TellListeners(line);
    // The line is captured by value, because the caller's message may be gone when the frame
    // comes.
    Loop::Deliver([line] { TellListeners(line); });
}

}  // namespace

void Log(LogLevel level, std::string_view message) {
    WriteAndTell(level, message, false);
}

void LogException(std::string_view message) {
    WriteAndTell(LogLevel::Error, message, true);
}

int AddLogListener(LogListener listener) {
    Listeners& listeners = TheListeners();
    listeners.all[++listeners.lastNumber] = std::move(listener);
    ++s_listenerCount;
    return listeners.lastNumber;
}

void RemoveLogListener(int number) {
    // An unknown number erases nothing and must not lower the count.
    if (TheListeners().all.erase(number)) --s_listenerCount;
}

LogSink SetLogSink(LogSink sink) {
    return std::exchange(TheSink(), std::move(sink));
}

}  // namespace engine
