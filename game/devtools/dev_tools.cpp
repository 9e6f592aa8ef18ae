#include "game/devtools/dev_tools.h"

#include "engine/content/developer_files.h"
#include "engine/time/loop.h"
#include "engine/types/type_info.h"
#include "game/core/services/time_manager.h"
#include "game/devtools/console/battle_commands.h"
#include "game/devtools/console/debug_console.h"
#include "game/devtools/console/global_commands.h"
#include "game/devtools/console/library_commands.h"
#include "game/devtools/overlays/overlays.h"
#include "game/devtools/performance/device_performance_tests.h"
#include "game/devtools/performance/performance_settings_popup.h"
#include "game/devtools/soak/dsync_test_manager.h"
#include "game/devtools/soak/soak_tasks.h"
#include "game/devtools/stand_ins/stand_ins.h"
#include "game/devtools/traffic/cloud_disruptor.h"
#include "game/devtools/traffic/traffic_log.h"
#include "game/devtools/traffic/traffic_panel.h"
#include "game/match/flow/game_manager.h"

namespace {

// The keys that hurry and slow a battle against the computer.
void FollowSpeedKeys() {
    if (GameManager::IsInstanceValid() && GameManager::Instance()->IsInGame() &&
        LockstepManager::Instance()->IsSingleplayer())
        QM::TimeManager::Instance()->DEBUG_ValidateTimeScale();
}

}  // namespace

void DevTools::Register() {
    engine::DeveloperFiles::Find();
    engine::TypeRegistry::Add<DebugConsole, QM::DebugConsoleCommands_QM>();
    engine::TypeRegistry::Add<PerformanceSettingsPopup, PerformanceSettingsSelector, PerformanceSettingsDeviceInfo,
                              PerformanceSettingsDeviceInfoToggle, DevicePerformanceTests>();
    StandIns::Register();
    Overlays::Register();
    SoakTasks::Register();
    engine::TypeRegistry::Add<DsyncTestManager, CloudDisruptor, TrafficPanel, TrafficLine>();
}

void DevTools::Start(bool hasOwnServer) {
    StandIns::HandIn();
    Overlays::Start();
    TrafficLog::Instance().Follow();
    DisruptedLine::Begin();
    OnDeviceConsoleCommands_Global::Register(hasOwnServer);
    OnDeviceConsoleCommands_InGame::Follow();
    DebugConsole::BeginReadingKeys();
    engine::Loop::Join(engine::FrameStep::Update, FollowSpeedKeys);
}
