/*
 * Brings the process up in three layers, each calling the one below it first: the offline process,
 * the client with its online services, and the application with its first scene. Work that needs a
 * scene is only handed to Scenes::BeforeFirstScene here, and Scenes::Load comes last, when all of
 * it has been handed over.
 */
#include "game/client/start_up.h"

#include "engine/base/free_memory.h"
#include "engine/content/content.h"
#include "engine/objects/scene.h"
#include "game/appflow/downloads/download_types.h"
#include "game/appflow/root/content_on_device.h"
#include "game/appflow/root/preloader.h"
#include "game/client/game_types.h"
#include "game/core/services/core.h"
#include "game/core/services/module_log.h"
#include "game/core/services/provider.h"
#include "game/meta/progression/ui/progression_ui_types.h"
#include "game/meta/quests/model/battle/in_game_quest_manager.h"
#include "game/online/matchmaking/matchmaking_types.h"
#include "game/online/screens/screen_types.h"
#include "game/platform/device_info.h"
#include "game/platform/model/notifications/notification.h"
#include "game/social/model/boards/leaderboard_data_adapter.h"

void StartOfflineClientProcess() {
    // The classes must be named before the content is opened, because content refers to them.
    RegisterGameTypes();
    engine::Content::Open();
    QM::ModuleLogConfigApplier::Init();
    HandInBundles();
    engine::Scenes::BeforeFirstScene(&QM::Provider<>::OnGameLoaded);
}

void StartClientProcess() {
    StartOfflineClientProcess();
    // What follows is left out of an offline process, which calls only the function above.
    QM::LanguageHooks::Set(&DeviceInfo_QM::Instance());
    QM::Core::Services().initNotifications = QM::Notification::InitForDevice;
    InstallRecoveredRewards();
    InstallTierLadder();
    LeaderboardDataAdapter::Install();
    engine::Scenes::BeforeFirstScene(StartOnlineServices);
    engine::Scenes::BeforeFirstScene([] { InGameQuestManager::CreateInstance(); });
}

void StartApplication() {
    engine::GiveBackLargeBlocks();
    StartClientProcess();
    ContentOnDevice::HandIn();
    engine::Scenes::Load(QM::Preloader::c_sceneName);
}
