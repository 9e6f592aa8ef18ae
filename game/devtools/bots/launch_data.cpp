/*
 * Holds the launch data in per-process state. Launch replaces all of it, the failure mark
 * included; the getters call Setup to fill in what is missing, so they work without a launch.
 */
#include "game/devtools/bots/launch_data.h"

#include <utility>

#include "engine/base/process_state.h"
#include "engine/time/loop.h"

namespace {

constexpr const char* c_invalidURL = "N/A";

struct LaunchData {
    std::optional<int> scenario;
    std::string url;
    bool hasFailed = false;
};
LaunchData& Given() {
    return engine::ProcessState<LaunchData>();
}

}  // namespace

void IntentLaunchReceiever::Launch(int scenario, std::string url) {
    Given() = {scenario, std::move(url), false};
}

void IntentLaunchReceiever::Setup() {
    if (!Given().scenario) Given().scenario = 0;
    // Marks the address as settled but absent; URL() turns it back into nullopt.
    if (Given().url.empty()) Given().url = c_invalidURL;
}

std::optional<int> IntentLaunchReceiever::Scenario() {
    if (!Given().scenario) Setup();
    return Given().scenario;
}

std::optional<std::string> IntentLaunchReceiever::URL() {
    if (Given().url.empty()) Setup();
    return Given().url == c_invalidURL ? std::nullopt : std::optional(Given().url);
}

void IntentLaunchReceiever::EndScenario() {
    // Without a scenario this does nothing, so a normal game isn't closed.
    if (Given().scenario.value_or(0) != 0) engine::Loop::Quit();
}

void IntentLaunchReceiever::MarkFailed() {
    Given().hasFailed = true;
}

bool IntentLaunchReceiever::HasFailed() {
    return Given().hasFailed;
}
