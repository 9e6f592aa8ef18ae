#include "engine/device/quit_signals.h"

#include <unistd.h>

#include <atomic>
#include <csignal>

#include "engine/time/loop.h"

namespace engine {
namespace {

std::atomic<bool> s_wasSignalled = false;

void OnQuitSignal(int) {
    constexpr unsigned c_secondsToLeave = 5;
    if (!s_wasSignalled.exchange(true)) ::alarm(c_secondsToLeave);
}

}  // namespace

void QuitOnSignals() {
    for (const int signal : {SIGINT, SIGTERM, SIGHUP}) {
        // Ignored by whoever started the process (nohup, a script's "&"): it stays so.
        if (std::signal(signal, OnQuitSignal) == SIG_IGN) std::signal(signal, SIG_IGN);
    }
    Loop::Join(FrameStep::Input, [] {
        if (s_wasSignalled) Loop::Quit();
    });
}

}  // namespace engine
