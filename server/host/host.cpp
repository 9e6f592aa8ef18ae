/*
 * Assembles the backend from one set of settings: the relay, the server that uses it, and the
 * files. A transport builds a Host and calls Tick regularly, which drives the server and then the
 * relay. The settings made here choose between the machine's clocks and those of the frame loop.
 */
#include "server/host/host.h"

#include <chrono>
#include <cmath>

#include "engine/base/log.h"
#include "engine/content/content.h"
#include "engine/time/clock.h"

namespace server {
namespace {

template <class TimePoint>
std::int64_t MillisecondsOf(TimePoint time) {
    return std::chrono::duration_cast<std::chrono::milliseconds>(time.time_since_epoch()).count();
}

std::int64_t SteadyMilliseconds() {
    return MillisecondsOf(std::chrono::steady_clock::now());
}

// The clock given for the host replaces the one in the server's settings, even when it is empty.
// The relay gets the machine's clock in that case.
Settings WithClock(Settings settings, const std::function<std::int64_t()>& steadyClock) {
    settings.steadyClock = steadyClock;
    return settings;
}

// A client whose server lacks them ends in "No connection", which tells nobody why.
void NameMissing(const std::vector<std::filesystem::path>& folders) {
    for (const std::filesystem::path& folder : folders) {
        if (std::filesystem::is_directory(folder)) continue;
        // The host starts nevertheless; requests for files in that folder just find nothing there.
        engine::Log(engine::LogLevel::Error,
                    "the server has no files for its clients: no folder " + folder.lexically_normal().string());
    }
}

}  // namespace

HostSettings HostSettings::Default() {
    HostSettings settings;
    settings.server.contentFolder = engine::Content::DefaultFolder();
    settings.fileFolders = {settings.server.contentFolder / "../server/files"};
    return settings;
}

HostSettings HostSettings::ForTests() {
    HostSettings settings = Default();
    settings.server.passwordCost = 4;
    settings.server.development = true;
    settings.server.teachesNewPlayers = false;
    settings.server.givesGifts = false;  // their dialog would come in between
    settings.UseEngineClock();
    return settings;
}

void HostSettings::UseEngineClock() {
    server.clock = [] { return MillisecondsOf(engine::Clock::UtcNow()); };
    // The engine counts in seconds: 1.25 becomes 1250.
    steadyClock = [] { return std::llround(engine::Clock::SinceStartUnscaled() * 1000); };
}

// The relay is built first because the server takes it by reference. Its second clock asks the
// server for the time, so the relay must not call it before the server is complete. That clock
// holds this very address, so a Host has to stay where it was built.
Host::Host(const HostSettings& settings)
    : relay({settings.steadyClock ? settings.steadyClock : SteadyMilliseconds, [this] { return server.Now(); }}),
      server(WithClock(settings.server, settings.steadyClock), relay),
      files(settings.fileFolders) {
    NameMissing(settings.fileFolders);
}

void Host::Tick() {
    server.Tick();
    relay.Tick();
}

}  // namespace server
