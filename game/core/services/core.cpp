/*
 * Runs the start-up a single time per process state: frame rate and time scale first, then the
 * hooks found in Services(), with the languages between the second and the third. A hook must be
 * set before Init() runs, which does not come back for later ones.
 */
#include "game/core/services/core.h"

#include "engine/base/process_state.h"
#include "engine/time/clock.h"
#include "game/core/services/time_manager.h"
#include "game/core/text/languages.h"

namespace QM {

namespace {

struct CoreState {
    bool initialised = false;
    CoreServices services;
};

CoreState& StateOfCore() {
    return engine::ProcessState<CoreState>();
}

void Run(const std::function<void()>& init) {
    // Calling an empty std::function would throw.
    if (init) init();
}

}  // namespace

CoreServices& Core::Services() {
    return StateOfCore().services;
}

void Core::Init() {
    if (StateOfCore().initialised) return;
    constexpr int c_framesPerSecond = 60;
    engine::Clock::SetTargetFrameRate(c_framesPerSecond);
    TimeManager::timeScale(1);
    Run(StateOfCore().services.initOnScreenDebug);
    Run(StateOfCore().services.initScreenFade);
    Languages::Initialise(false);
    Run(StateOfCore().services.initNotifications);
    StateOfCore().initialised = true;
}

}  // namespace QM
