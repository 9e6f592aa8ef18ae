/*
 * Sets up the developers' tools in two steps: Register makes their classes known to the type
 * registry, and Start sets them going with the options of the launch. Some objects can't be made
 * that early, so Start leaves a listener behind that makes them on each boot message. A function
 * joined to the update step looks after the speed keys from then on.
 */
#include "game/devtools/dev_tools.h"

#include "engine/base/process_state.h"
#include "engine/canvas/text_input.h"
#include "engine/content/developer_files.h"
#include "engine/device/device.h"
#include "engine/objects/scene.h"
#include "engine/time/loop.h"
#include "engine/types/type_info.h"
#include "game/core/messages/application_messages.h"
#include "game/core/services/time_manager.h"
#include "game/devtools/bots/bot_logger.h"
#include "game/devtools/bots/ftue_skip_listener.h"
#include "game/devtools/bots/launch_data.h"
#include "game/devtools/console/battle_commands.h"
#include "game/devtools/console/debug_console.h"
#include "game/devtools/console/global_commands.h"
#include "game/devtools/console/library_commands.h"
#include "game/devtools/menu/debug_events.h"
#include "game/devtools/menu/dev_menu_entry.h"
#include "game/devtools/menu/dev_menu_screen.h"
#include "game/devtools/menu/test_dialogs.h"
#include "game/devtools/overlays/on_screen_debug.h"
#include "game/devtools/overlays/overlays.h"
#include "game/devtools/performance/device_performance_tests.h"
#include "game/devtools/performance/performance_settings_popup.h"
#include "game/devtools/scenery/editor_marks.h"
#include "game/devtools/scenery/gizmos.h"
#include "game/devtools/soak/dsync_test_manager.h"
#include "game/devtools/soak/soak_tasks.h"
#include "game/devtools/stand_ins/stand_ins.h"
#include "game/devtools/traffic/cloud_disruptor.h"
#include "game/devtools/traffic/traffic_log.h"
#include "game/devtools/traffic/traffic_panel.h"
#include "game/match/flow/game_manager.h"
#include "game/meta/chests/model/claims/developer_awards.h"
#include "game/social/model/boards/tournament_helper.h"
#include "game/ui/skin/root.h"

namespace {

// The keys that hurry and slow a battle against the computer, unless somebody types.
void FollowSpeedKeys() {
    if (engine::TextInput::TookKeys()) return;
    // This runs at each update, in menus too, so the game manager's validity is checked before its
    // instance is used, and the lockstep manager is asked only once a game is on.
    if (GameManager::IsInstanceValid() && GameManager::Instance()->IsInGame() &&
        LockstepManager::Instance()->IsSingleplayer())
        QM::TimeManager::Instance()->DEBUG_ValidateTimeScale();
}

// Makes what stands on the interface or asks the application, at the start and at each reload.
class BootFollower : public QM::MessageTarget {
public:
    void Begin() {
        // The listener is registered by its address, so it has to outlive Start; that is why Start
        // takes it from the process state and doesn't make it a local variable.
        QM::Messaging::AddListener(Messages::OnBootStart, this, &BootFollower::OnBootStart);
        QM::Messaging::AddListener(Messages::OnTournamentSpedUp, this, &BootFollower::ForgetTournament);
    }

private:
    void ForgetTournament() { QM::MemoryDatabase::DevClearRecord<LeaderboardData>(TournamentHelper::Context()); }
    void OnBootStart() {
        QM::OnScreenDebug::Init();
        // The manager is made only where the scene has an interface root; a boot without one goes
        // on without it.
        if (engine::Scenes::FindFirst<UIRoot>()) DsyncTestManager::CreateInstance();
        // No scenario and scenario 0 count as the same: an empty value becomes 0 and no runner is
        // made, while 3 stays 3 and makes one.
        if (IntentLaunchReceiever::Scenario().value_or(0) != 0) BotActionRunner::CreateInstance();
    }
};

}  // namespace

void DevTools::Register() {
    // Set before the registrations, so that whatever reads the flag while they run already finds a
    // development build.
    engine::Device::Current().developmentBuild = true;  // tests and benchmarks have the tools in every build
    engine::DeveloperFiles::Find();
    engine::TypeRegistry::Add<DebugConsole, QM::DebugConsoleCommands_QM>();
    engine::TypeRegistry::Add<PerformanceSettingsPopup, PerformanceSettingsSelector, PerformanceSettingsDeviceInfo,
                              PerformanceSettingsDeviceInfoToggle, DevicePerformanceTests>();
    StandIns::Register();
    Overlays::Register();
    SoakTasks::Register();
    engine::TypeRegistry::Add<GizmoDrawer, QM::EditorOnly, QM::EditTimeRaycaster, EditorGetRawFromPos,
                              SceneObjectActiveValidator, VideoScrubber, TestOrientationScript>();
    engine::TypeRegistry::Add<DevMenuScreen, DevMenuEntry, QM::Automation::FTUESkipListener, BotLogger, BotActionRunner,
                              BotActionSequence, BotActionSequenceConfiguration>();
    engine::TypeRegistry::Add<DebugEventsUI, DebugUITimedEventInstance, UITimedEventParticipation, UIDialog_EventsDebug,
                              ViewReplayButtonController, QM::DEV_GachaTestDropdown, CustomBuildEvents>();
    engine::TypeRegistry::Add<UIDialog_DEV_GachaTester, UIDialog_GuildsTest, UIDialog_ServerList, UIServerItem,
                              GameCenterAuthTest>();
    engine::TypeRegistry::Add<DsyncTestManager, CloudDisruptor, TrafficPanel, TrafficLine>();
}

bool DevTools::HasScenarioFailed() {
    return IntentLaunchReceiever::HasFailed();
}

void DevTools::Start(const Launch& launch) {
    StandIns::HandIn();
    Overlays::Start();
    // Has to be listening before the boot message is sent, or the overlay and the managers of that
    // boot aren't made.
    engine::ProcessState<BootFollower>().Begin();
    TrafficLog::Instance().Follow();
    DisruptedLine::Begin();
    DevMenuEntry::AddToHome();
    ViewReplayButtonController::RememberMatches();
    // A server of the client's own follows the device's date, so hasOwnServer is handed in as
    // serverFollowsClock.
    OnDeviceConsoleCommands_Global::Register(launch.hasOwnServer);
    OnDeviceConsoleCommands_InGame::Follow();
    DebugConsole::BeginReadingKeys();
    engine::Loop::Join(engine::FrameStep::Update, FollowSpeedKeys);
    // Tests whether a time was given, not whether it is above zero: 0 seconds is still passed on,
    // and only an empty value leaves the lessons alone.
    if (launch.secondsToSkipLessons)
        QM::Automation::FTUESkipListener::SkipAfterTimeExpires(*launch.secondsToSkipLessons);
    // OnBootStart asks the same receiver for its scenario, so the launch belongs here, before the
    // boot, and not after it.
    if (launch.scenario != 0) IntentLaunchReceiever::Launch(launch.scenario, launch.logTo);
}
