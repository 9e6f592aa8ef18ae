/*
 * Hands a wish to skip the training from static callers to a component, which can run a routine.
 * Wish and action lie in per-process state, so both may be set before a listener exists.
 */
#include "game/devtools/bots/ftue_skip_listener.h"

#include <utility>

#include "engine/base/log.h"
#include "engine/base/process_state.h"

namespace QM::Automation {

namespace {

struct Wish {
    bool skip = false;
    int skipTime = 0;
    std::function<void()> skipFTUE;
};
Wish& Wished() {
    return engine::ProcessState<Wish>();
}

}  // namespace

void FTUESkipListener::Describe(engine::TypeBuilder<FTUESkipListener>& type) {
    type.Class<Component>("QM.Automation.FTUESkipListener");
}

void FTUESkipListener::SkipAfterTimeExpires(int skipTime) {
    Wished().skip = true;
    Wished().skipTime = skipTime;
}

void FTUESkipListener::SetSkipFTUE(std::function<void()> skipFTUE) {
    Wished().skipFTUE = std::move(skipFTUE);
}

void FTUESkipListener::OnUpdate() {
    // Clearing the flag as it is read starts one routine per wish, not one per frame.
    if (std::exchange(Wished().skip, false)) StartRoutine(WaitAndSkip(Wished().skipTime));
}

engine::Routine FTUESkipListener::WaitAndSkip(int seconds) {
    co_await engine::RealSeconds{static_cast<float>(seconds)};
    // Read after the wait, so the action may still be set or replaced until then.
    if (const std::function<void()> skip = Wished().skipFTUE) {
        skip();
    } else {
        engine::Log(engine::LogLevel::Info, "No skip ftue action assigned!");
    }
}

}  // namespace QM::Automation
