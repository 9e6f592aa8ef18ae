/*
 * Adds a handful of console commands for as long as the component lives, and holds the game still
 * while the console is open. OnCreated adds the commands and starts watching the console; opening
 * then sets a pause, an input block and, in a battle against the computer, a freeze. Closing
 * undoes the pause and the freeze only where the two flags say they were set from here.
 * OnDestroyed goes through the closing step first, so a console that is still open doesn't leave
 * the game halted.
 */
#include "game/devtools/console/library_commands.h"

#include <utility>

#include "game/core/messages/application_messages.h"
#include "game/core/services/time_manager.h"
#include "game/devtools/console/console_commands.h"
#include "game/devtools/overlays/counters.h"
#include "game/devtools/performance/device_performance_tests.h"
#include "game/match/flow/game_manager.h"
#include "game/ui/input/pointer_input_module.h"

namespace QM {

namespace {
// OnDestroyed removes commands by this list, so it has to hold the same names that OnCreated adds;
// a name missing here would stay in the console after the component has gone.
constexpr const char* c_commands[] = {"firemsg", "active_scene", "trueFalseExample", "perf", "fps"};
}

void DebugConsoleCommands_QM::Describe(engine::TypeBuilder<DebugConsoleCommands_QM>& type) {
    type.Class<engine::Component>("QM.DebugConsoleCommands_QM");
}

void DebugConsoleCommands_QM::OnCreated() {
    ConsoleCommands::Add("firemsg", "Trigger an In-game message", {"msg"},
                         [](const std::string& msg) { Messaging::Dispatch(msg); });
    ConsoleCommands::Add("active_scene", "Show Active Scene", {}, [] { return "Does nothing here."; });
    ConsoleCommands::Add("trueFalseExample", "Example Command",
                         {{"mode",
                           [] {
                               return std::vector<std::string>{"true", "false"};
                           }}},
                         [](const std::string& /*mode*/) { return "Does nothing here."; });
    ConsoleCommands::Add("perf", "Execute performance tests", {}, [] {
        if (const auto tests = DevicePerformanceTests::Instance()) tests->RunPerformanceTests();
    });
    ConsoleCommands::Add("fps", "Toggle Fps", {}, OnScreenDebugFPS::Toggle);
    m_listening.To(Messages::OnReloadGame, this, &DebugConsoleCommands_QM::OnReloadGame);
    DebugConsole::Watch(*this);
}

void DebugConsoleCommands_QM::OnDestroyed() {
    OnAboutToClose();
    DebugConsole::Unwatch(*this);
    for (const char* const command : c_commands) ConsoleCommands::Remove(command);
}

bool DebugConsoleCommands_QM::OnAboutToOpen() {
    // A lesson that holds time still goes on doing so: the end of a pause would let it run.
    TimeManager& time = *TimeManager::Instance();
    // With time running, IsPaused is false, so the flag becomes true and closing resumes. With
    // time held by something other than a set pause, the flag stays false and closing leaves time
    // alone.
    m_hasPaused = time.IsSetPaused() || !time.IsPaused();
    if (m_hasPaused) time.Pause(true);
    PointerInputModule_QM::SetBlockInputForDebugConsole(true, this);
    if (!GameManager::IsInstanceValid() || !LockstepManager::IsInstanceValid() ||
        LockstepManager::Instance()->IsMultiplayer())
        return true;
    // A battle that is already frozen isn't claimed, so closing the console doesn't thaw it.
    m_hasFrozen = GameManager::Instance()->IsInGame() && !GameManager::Instance()->IsFrozen();
    if (m_hasFrozen) GameManager::Instance()->FreezeGame(true);
    return true;
}

bool DebugConsoleCommands_QM::OnAboutToClose() {
    // The exchange clears each flag as it is read, so a second close, such as the one from
    // OnDestroyed, lifts nothing twice. The battle may have ended while the console was open,
    // hence the check of the manager.
    if (std::exchange(m_hasFrozen, false) && GameManager::IsInstanceValid()) GameManager::Instance()->FreezeGame(false);
    if (std::exchange(m_hasPaused, false)) TimeManager::Instance()->Pause(false);
    PointerInputModule_QM::SetBlockInputForDebugConsole(false, this);
    return true;
}

}  // namespace QM
