// What the developers' menu shows before its time, and what it does with the device.

#include <array>
#include <filesystem>
#include <memory>
#include <utility>
#include <vector>

#include "engine/content/palette.h"
#include "engine/device/data_folder.h"
#include "engine/device/stored_settings.h"
#include "engine/objects/scene.h"
#include "engine/shown/pictures/picture_edits.h"
#include "engine/shown/pictures/texture.h"
#include "engine/window/clipboard.h"
#include "game/appflow/downloads/bundled_content_manager.h"
#include "game/appflow/states/bundles_check_progress.h"
#include "game/audio/mix/audio_director_qm.h"
#include "game/core/pools/pool_manager.h"
#include "game/core/settings/debug_values.h"
#include "game/core/text/text.h"
#include "game/devtools/menu/dev_menu_screen.h"
#include "game/devtools/menu/test_dialogs.h"
#include "game/devtools/overlays/on_screen_debug.h"
#include "game/meta/progression/ui/ladder/tier_progression_screen.h"
#include "game/meta/quests/model/quests/quest_requests.h"
#include "game/online/requests/request_tracker.h"
#include "game/online/session/game_server_backend.h"
#include "game/platform/model/adverts/advertising_provider.h"
#include "game/platform/model/notifications/notification.h"
#include "game/platform/model/sharing/attribution_provider.h"
#include "game/platform/model/sharing/share_sheet.h"
#include "game/platform/performance/performance_manager.h"
#include "game/player/model/cards/upgrade_dialog_definition.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/screens/screen_manager.h"
#include "game/widgets/dialogs/page_dialogs.h"
#include "services/crash_reporting.h"

namespace {

void ShowDownloads() {
    // Loaded additively, so the scenes already open stay loaded beneath it.
    engine::Scenes::Load(Bundles_CheckProgress::c_bundleLoadSceneName, engine::LoadSceneMode::Additive);
}
void HideDownloads() {
    // Asks whether the scene is loaded first, since the download callback also runs this when
    // ShowDownloads was never called.
    if (engine::Scenes::Find(Bundles_CheckProgress::c_bundleLoadSceneName))
        engine::Scenes::UnloadAsync(Bundles_CheckProgress::c_bundleLoadSceneName);
}

void ColorBy(engine::TextLabel& label, bool holds) {
    label.SetColor(engine::Palette::Get(holds ? "Leaf" : "Ember"));
}

std::filesystem::path SaveForInvite(const engine::Texture& picture) {
    // One fixed name, so each invite overwrites the picture of the one before and the folder does
    // not fill up.
    const std::filesystem::path file = engine::DataFolder::Path() / "cache" / "UserInviteImage.jpg";
    engine::WriteFileSafely(file, engine::ToJpeg(engine::PictureOf(picture)));
    return file;
}

}  // namespace

// --- What is rare to see

void DevMenuScreen::PreviewLevelUp() {
    // The numbers are samples for the dialog alone: level 8 to 9 with 200 hardCurrency. Nothing
    // here awards them or changes the player.
    const auto levelUp = std::make_shared<LevelUpInfo>();
    levelUp->previousLevel = 8;
    levelUp->newLevel = 9;
    levelUp->currencyReward.hardCurrency = 200;
    // Leaves the menu before the dialog is queued, so that the dialog appears over the screen
    // beneath.
    m_screenManager->GoBack();
    DialogDefinition_UpgradeUnit(engine::Ref<UIStyle_Dialog>(), levelUp).EnqueueNow();
}

// Up to the last realm and back again; every second promotion is into a tier that is new.
void DevMenuScreen::PreviewTierUp() {
    // The two arrays are read at the same place and must stay equally long, as the wrap uses the
    // length of the second. Place 0 goes from tier 0 to 1, place 5 from 5 to 6, place 6 back from
    // 6 to 5, and place 10 from 2 to 1, after which it begins again.
    constexpr std::array c_previousTier = {0, 1, 2, 3, 4, 5, 6, 5, 4, 3, 2};
    constexpr std::array c_currentTier = {1, 2, 3, 4, 5, 6, 5, 4, 3, 2, 1};
    const auto place = static_cast<std::size_t>(m_tierUpCycle);
    // Takes the old value and stores its opposite, so the flag changes with each press. As a round
    // has 11 places, an odd number, a promotion shown as new in one round is shown as not new in
    // the next.
    const bool wasNewTierCycle = std::exchange(m_newTierCycle, !m_newTierCycle);
    // A demotion is never new, whatever the flag says: at place 6 the current tier 5 is not above
    // the previous 6.
    const bool isNewTier = wasNewTierCycle && c_currentTier[place] > c_previousTier[place];
    m_tierUpCycle = (m_tierUpCycle + 1) % static_cast<int>(c_currentTier.size());
    TierProgressionScreen::ShowTierChange(c_previousTier[place], c_currentTier[place], isNewTier,
                                          StackInteraction::PushOnto);
}

void DevMenuScreen::ShowWhatsNewDialog() {
    DialogDefinition_WhatsNew(false).EnqueueNow();
}

void DevMenuScreen::ShowComets() {
    DialogDefinition_DEV_GachaTester().EnqueueNow();
}

void DevMenuScreen::ShowGuild() {
    DialogDefinition_GuildsTest().EnqueueNow();
}

void DevMenuScreen::ShowServers() {
    DialogDefinition_ServerList().EnqueueNow();
}

// --- Switches

void DevMenuScreen::ShowPerformanceDebugPopup() {
    PerformanceManager::Instance()->ToggleDebugPopup();
}

// As with the other two switches below, the display is refreshed after the change; before it, the
// menu would show the old state.
void DevMenuScreen::ToggleDamageNumbers() {
    DebugValues::Set(&DebugValues::EnableDamageNumbers, !DebugValues::Get().EnableDamageNumbers);
    RefreshDisplay();
}

void DevMenuScreen::ToggleCounters() {
    QM::OnScreenDebug::ToggleCounters();
    RefreshDisplay();
}

void DevMenuScreen::ToggleObjectPooling() {
    QM::PoolManager::SetPoolingEnabled(!QM::PoolManager::PoolingEnabled());
    RefreshDisplay();
}

void DevMenuScreen::PlaySFX() {
    AudioDirector_QM::PlayUIAudio(UIAudioType::UI_Click);
}

// --- Errors

void DevMenuScreen::CrashTest() {
    services::CrashReporting::GenerateTestCrash();
}

void DevMenuScreen::ExceptionTest() {
    // The vector is empty, so at(1) throws std::out_of_range, and nothing here catches it. The []
    // operator would not do, as it does not check the index and need not throw.
    static_cast<void>(std::vector<int>().at(1));
}

// --- Notifications and adverts

void DevMenuScreen::RegisterPushNotificationToken() {
    QM::Notification::Instance()->EnableRemoteNotifications();
}

void DevMenuScreen::UploadPushTokenToServer() {
    const QM::Notification& notifications = *QM::Notification::Instance();
    // Without a valid token nothing is sent, so a press before the device has one has no effect.
    if (notifications.HasValidRemoteToken())
        GameServerBackend::Instance()->OnRemoteNotifTokenReceived(notifications.GetRemoteNotifToken());
}

// The colours show the state at this call. Registering or allowing notifications later does not
// repaint them from here, so it has to be called again.
void DevMenuScreen::CheckNotificationStatus() {
    const QM::Notification& notifications = *QM::Notification::Instance();
    ColorBy(*m_localNotificationsEnabled, notifications.IsLocalNotificationsEnabled());
    ColorBy(*m_RemoteNotificationsEnabled, notifications.IsRemoteNotificationsEnabled());
    ColorBy(*m_NotificationTokenValid, notifications.HasValidRemoteToken());
    ColorBy(*m_OSAllowedNotifications, notifications.NotificationsAllowed());
}

void DevMenuScreen::ShowAdvert() {
    if (AdvertisingProvider::HasInstance()) AdvertisingProvider::Instance()->ShowAdvert("debugrewardedadvert", {});
}

void DevMenuScreen::ResetAdvertCaps() {
    // Either the provider or its data may be missing; both cases end in a null pointer and leave
    // the caps alone.
    AdvertisingData* const data =
        AdvertisingProvider::HasInstance() ? AdvertisingProvider::Instance()->AdvertisingData() : nullptr;
    if (data) data->ResetData();
}

void DevMenuScreen::SendInGameUserInvite(const std::string& inviteCampaign) {
    // The link comes later by callback, so the picture is captured and not the menu, which may be
    // closed by then. The picture is written to disk only once the link is there; without one, the
    // path stays empty.
    const auto onLink = [picture = m_ImageToAttachToUserInvite](const std::string& link) {
        ShareSheet::Open({.title = "Cinder Fall",
                          .subject = QM::Text::Get("STR_BASIC_USER_INVITE_SUBJECT"),
                          .text = QM::Text::Get("STR_BASIC_USER_INVITE_BODY") + " " + link,
                          .file = picture ? SaveForInvite(*picture) : std::filesystem::path()});
    };
    AttributionProvider::GenerateUserInviteLink(inviteCampaign, onLink);
    // Counts one invite at the press, without waiting for the link or for the player to share it.
    const auto invited = Quests_SignalProgressRequestHelper::CreateProgressMapping("inviteFriendToGame", "count", 1);
    GSRequestTracker::Send(Quests_SignalProgressRequest(invited, "", 0));
}

// --- Content

void DevMenuScreen::DownloadAllbundles() {
    // Success is not looked at: the progress scene closes after a failed download as well.
    const auto onDownloaded = [](bool /*success*/, const std::string& /*phase*/) { HideDownloads(); };
    const bool isHere = BundledContentManager::Instance()->RequestToDownloadPhase(
        Bundles_CheckProgress::c_allBundlesPhase, onDownloaded, true);
    // When the phase is already on the device there is nothing to wait for, and no progress scene
    // is opened.
    if (!isHere) ShowDownloads();
}

void DevMenuScreen::DownloadBundlesToTier() {
    std::vector<std::string> phases;
    // The call fills phases with the stages to wait for. A true result ends it here, with no watch
    // set and no scene shown.
    if (Bundles_CheckProgress::DownloadStagesToTier(phases, false, true)) return;
    BundledContentManager::Instance()->WatchForMultiplePhases(phases, HideDownloads);
    ShowDownloads();
}

// --- The player on this device

void DevMenuScreen::CopyPlayerID() {
    // While nobody is signed in, the clipboard keeps what it had.
    if (GameServerBackend::IsSignedIn()) engine::Clipboard::SetText(GameServerBackend::Instance()->UserId());
}

void DevMenuScreen::ResetStoredSettings() {
    // Deletes every setting, the id of the last replay among them, so ViewReplayButtonController
    // finds none at its next enabling.
    engine::StoredSettings::DeleteAll();
}

void DevMenuScreen::LogOut() {
    const auto onAnswer = [](const DialogChoice& choice) {
        // The first button, STR_YES, answers as "button0"; any other answer leaves the player
        // signed in.
        if (choice != "button0") return;
        // The sign-out comes before the reload is requested, so that the game does not start again
        // with the old session.
        GameServerBackend::Instance()->LogOut();
        Messaging::Dispatch(Messages::OnRequestReloadGame, std::string("dev_menu_logout"));
        if (QM::OnScreenDebug::IsInstanceValid()) QM::OnScreenDebug::Instance()->DismissAll();
    };
    UIDialogManager::Instance()->EnqueueGeneralDialog(false, "STR_LOG_OUT_CONFIRM_TITLE", "",
                                                      "STR_LOG_OUT_CONFIRM_BODY", "STR_YES", "STR_NO", onAnswer, false);
}

// Reloads with the player still signed in, unlike LogOut; the text names the source of the
// request.
void DevMenuScreen::TriggerReloadGame() {
    Messaging::Dispatch(Messages::OnRequestReloadGame, std::string("dev_menu_triggered"));
}
