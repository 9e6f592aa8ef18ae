/*
 * Registers the developers' menu with the engine and keeps its labels up to date. Describe ties
 * fields, operations and bound values to names, through which the screen's buttons and texts reach
 * the methods. Each showing runs RefreshDisplay, which gathers the state from settings, managers
 * and providers and asks the server for the matchmaking flag. Between refreshes, Process renews
 * just the rank points every 30 frames. The screen keeps little state of its own, so a method that
 * changes something elsewhere calls RefreshDisplay afterwards to show it.
 */
#include "game/devtools/menu/dev_menu_screen.h"

#include <stdexcept>
#include <utility>

#include "engine/device/device.h"
#include "engine/time/clock.h"
#include "engine/time/loop.h"
#include "game/ai/opponent/ai_definition.h"
#include "game/core/pools/pool_manager.h"
#include "game/core/settings/debug_values.h"
#include "game/core/settings/settings.h"
#include "game/core/text/text_format.h"
#include "game/match/flow/game_manager.h"
#include "game/online/providers/client_compatibility_provider.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/online/providers/property_provider.h"
#include "game/online/session/game_server_backend.h"
#include "game/platform/model/notifications/notification.h"
#include "game/player/model/player_manager.h"
#include "services/backend/backend_client.h"

// Runs on the type and not on a screen. The class comes first, then the fields, the operations and
// the values for bindings, which are methods without arguments registered under their own names.
void DevMenuScreen::Describe(engine::TypeBuilder<DevMenuScreen>& type) {
    type.Class<BaseScreen>("DevMenuScreen");
    Refer(type);
    Offer(type);
    type.Member("SelectedCardCategory", &DevMenuScreen::SelectedCardCategory);
    type.Member("SelectedCardCategorySubtype", &DevMenuScreen::SelectedCardCategorySubtype);
    type.Member("CustomAmountToAward", &DevMenuScreen::CustomAmountToAward);
    type.Member("CustomLevelIncrease", &DevMenuScreen::CustomLevelIncrease);
    type.Member("CustomLevelSetup", &DevMenuScreen::CustomLevelSetup);
}

// Lists references to other objects, and the AI definitions. Running state such as m_instantWinVps
// or m_filter is not among them and starts from its initializers in the header.
void DevMenuScreen::Refer(engine::TypeBuilder<DevMenuScreen>& type) {
    ENGINE_FIELDS(m_matchMakingVersion, m_buildTimeStamp, m_serverName, m_deviceName, m_rankPointsTotals);
    ENGINE_FIELDS(m_preferredArenaNameLabel, m_aiToggleLabel, m_aiDefLabel, m_aiCopiesPlayerDeckLabel);
    ENGINE_FIELDS(m_damageNumbersLabel, m_countersLabel, m_poolingLabel, m_devMatchmakingLabel);
    ENGINE_FIELDS(m_instantMatchResultVictoryPoints, m_instantMatchResultOutcome);
    ENGINE_FIELDS(m_notificationButtonText, m_pushTokenText, m_localNotificationsEnabled, m_RemoteNotificationsEnabled,
                  m_NotificationTokenValid, m_OSAllowedNotifications);
    ENGINE_FIELDS(m_genericButtonTemplate, m_currencyButtonParent, m_scrollRect, m_subcategoryFilterButton,
                  m_levelUpButton, m_levelSetupButton, m_ImageToAttachToUserInvite, m_usableAiDefs);
}

// The strings are what callers outside the code use, so renaming a method here must leave its
// string alone. An operation that takes an argument, such as AwardXP, gets it from whoever calls
// it by name.
void DevMenuScreen::Offer(engine::TypeBuilder<DevMenuScreen>& type) {
    using Self = DevMenuScreen;
    type.Operation("AwardXP", &Self::AwardXP);
    type.Operation("AwardRankPoints", &Self::AwardRankPoints);
    type.Operation("AwardRankPointsAlmostToNextTier", &Self::AwardRankPointsAlmostToNextTier);
    type.Operation("AwardNextMatchWinBox", &Self::AwardNextMatchWinBox);
    type.Operation("SpeedUpComets", &Self::SpeedUpComets);
    type.Operation("ToggleAllAchievements", &Self::ToggleAllAchievements);
    type.Operation("GrantSeasonVIPAccess", &Self::GrantSeasonVIPAccess);
    type.Operation("SkipTraining", &Self::SkipTraining);
    type.Operation("CycleCategoryFilter", &Self::CycleCategoryFilter);
    type.Operation("CycleSubcategoryFilter", &Self::CycleSubcategoryFilter);
    type.Operation("EditCustomAmountToAward", &Self::EditCustomAmountToAward);
    type.Operation("CustomAwardUnits", &Self::CustomAwardUnits);
    type.Operation("EditCustomLevelUpUnit", &Self::EditCustomLevelUpUnit);
    type.Operation("CustomLevelUpUnits", &Self::CustomLevelUpUnits);
    type.Operation("EditCustomLevelSetupUnit", &Self::EditCustomLevelSetupUnit);
    type.Operation("CustomSetupUnitLevels", &Self::CustomSetupUnitLevels);

    type.Operation("CyclePreferredArena", &Self::CyclePreferredArena);
    type.Operation("ToggleAI", &Self::ToggleAI);
    type.Operation("CycleAIDefinition", &Self::CycleAIDefinition);
    type.Operation("ToggleAICopyPlayersDeck", &Self::ToggleAICopyPlayersDeck);
    type.Operation("ToggleDevMatchmaking", &Self::ToggleDevMatchmaking);
    type.Operation("InstantBotMatchResult_AddVp", &Self::InstantBotMatchResult_AddVp);
    type.Operation("InstantBotMatchResult_SubtractVp", &Self::InstantBotMatchResult_SubtractVp);
    type.Operation("InstantBotMatchResult", &Self::InstantBotMatchResult);
    type.Operation("DsyncTest", &Self::DsyncTest);
    type.Operation("DsyncTestWithoutRandomDeck", &Self::DsyncTestWithoutRandomDeck);

    type.Operation("PreviewLevelUp", &Self::PreviewLevelUp);
    type.Operation("PreviewTierUp", &Self::PreviewTierUp);
    type.Operation("ShowWhatsNewDialog", &Self::ShowWhatsNewDialog);
    type.Operation("ShowComets", &Self::ShowComets);
    type.Operation("ShowGuild", &Self::ShowGuild);
    type.Operation("ShowServers", &Self::ShowServers);
    type.Operation("ShowPerformanceDebugPopup", &Self::ShowPerformanceDebugPopup);
    type.Operation("ToggleDamageNumbers", &Self::ToggleDamageNumbers);
    type.Operation("ToggleCounters", &Self::ToggleCounters);
    type.Operation("ToggleObjectPooling", &Self::ToggleObjectPooling);
    type.Operation("PlaySFX", &Self::PlaySFX);
    type.Operation("CrashTest", &Self::CrashTest);
    type.Operation("ExceptionTest", &Self::ExceptionTest);
    type.Operation("ThrowException", &Self::ThrowException);
    type.Operation("RegisterPushNotificationToken", &Self::RegisterPushNotificationToken);
    type.Operation("UploadPushTokenToServer", &Self::UploadPushTokenToServer);
    type.Operation("CheckNotificationStatus", &Self::CheckNotificationStatus);
    type.Operation("ShowAdvert", &Self::ShowAdvert);
    type.Operation("ResetAdvertCaps", &Self::ResetAdvertCaps);
    type.Operation("SendInGameUserInvite", &Self::SendInGameUserInvite);
    type.Operation("DownloadAllbundles", &Self::DownloadAllbundles);
    type.Operation("DownloadBundlesToTier", &Self::DownloadBundlesToTier);
    type.Operation("CopyPlayerID", &Self::CopyPlayerID);
    type.Operation("ResetStoredSettings", &Self::ResetStoredSettings);
    type.Operation("LogOut", &Self::LogOut);
    type.Operation("TriggerReloadGame", &Self::TriggerReloadGame);
    // These names have no work behind them. They are still registered, all on DoNothing, so that a
    // button which names one finds an operation.
    for (const char* const withoutEffect :
         {"ToggleStartWithFullResourceBars", "ReloadAndChangeUnitDefs", "ToggleStorageStateEmulation",
          "PreviewNotificationLog", "ScheduleLocalNotification", "LogAdvertisingData"}) {
        type.Operation(withoutEffect, &Self::DoNothing);
    }
}

// --- Coming and going

void DevMenuScreen::OnLoaded(ScreenManager& screenManager) {
    BaseScreen::OnLoaded(screenManager);
    m_scrollRect->SetNormalizedPosition(engine::Axis::Horizontal, 0);
    AddCurrencyButtons();
    m_subcategoryFilterButton->SetInteractable(false);
}

// Everything is read anew at each showing, since the account, settings or server may have changed
// while another screen was in front.
void DevMenuScreen::OnShowStarted(const ScreenPayload& payload, StackInteraction stackInteraction) {
    BaseScreen::OnShowStarted(payload, stackInteraction);
    RefreshDisplay();
}

void DevMenuScreen::Process(float timeStep) {
    BaseScreen::Process(timeStep);
    // The flag is cleared before the throw. Were it cleared afterwards, the line would not be
    // reached and every later frame would throw again.
    if (std::exchange(m_throwException, false)) throw std::runtime_error("Test exception from dev menu");
    constexpr int c_framesBetween = 30;
    // At 60 frames a second this comes to twice a second, so that awarded points show up soon
    // after they arrive. A full RefreshDisplay would not do here: it sends a request and hides the
    // outcome of an instant result.
    if (engine::Clock::FrameCount() % c_framesBetween == 0) RefreshRankPoints();
}

// Whoever was made another tier's player here needs its content. Not while the game ends: nobody would wait for it.
void DevMenuScreen::OnDestroyed() {
    const bool ends = engine::Loop::QuitRequested() || GameConfigurationProvider::GameIsReloading();
    // Needs a signed-in player as well. For example, leaving the menu for another screen's sake
    // starts the download if the screen is destroyed, while a reload or a quit skips it. The base
    // class is torn down last, as the download is started by a method of this screen.
    if (!ends && GameServerBackend::IsSignedIn()) DownloadBundlesToTier();
    BaseScreen::OnDestroyed();
}

// --- What is shown

void DevMenuScreen::RefreshDisplay() {
    const std::string& server = services::BackendClient::Current().settings.serverName;
    m_matchMakingVersion->SetText(ClientCompatibilityProvider::Instance()->GetMatchmakingVersionString(true));
    m_buildTimeStamp->SetText(QM::Settings::Instance().BundleVersion);
    // The comparison is exact. "Public" is shown as "Public (LIVE!)", and any other name, even
    // "public", gets " (Preview)".
    m_serverName->SetText(server + (server == "Public" ? " (LIVE!)" : " (Preview)"));
    m_deviceName->SetText(engine::Device::Current().name);
    RefreshMatch();
    RefreshDevice();
    AskForDevMatchmaking();
    // Adds nothing; it is called for the label, which shows the points chosen so far.
    EditInstantWinVps(0);
    // Hidden and not emptied, so ShowOutcome must switch it on again before its text can be seen.
    m_instantMatchResultOutcome->sceneObject().SetActive(false);
    RefreshRankPoints();
}

// Reads the GameManager through a const reference, so this step cannot change the match it shows.
void DevMenuScreen::RefreshMatch() {
    const GameManager& match = *GameManager::Instance();
    const int copiedDeck = match.OfflineRemoteDeckCopyTarget();
    m_preferredArenaNameLabel->SetText(match.DevMenu_GetOverrideArenaFriendlyName());
    m_aiToggleLabel->SetText(OnOrOff(match.EnableAI()));
    // An empty name means that nothing is forced, and the label says so in place of a name.
    m_aiDefLabel->SetText(ForcedAiDefinition().empty() ? "<ASSIGNED BY SERVER>" : ForcedAiDefinition());
    // The GameManager counts decks from 0 and uses a negative number for none. Deck 0 is shown as
    // "Deck 1", and -1 as "Off".
    m_aiCopiesPlayerDeckLabel->SetText(copiedDeck < 0 ? "Off" : "Deck " + std::to_string(copiedDeck + 1));
}

void DevMenuScreen::RefreshDevice() {
    const QM::Notification& notifications = *QM::Notification::Instance();
    // Asked once and used for both texts below, so the button and the token line cannot contradict
    // each other.
    const bool isRegistered = notifications.IsRemoteNotificationsEnabled();
    m_damageNumbersLabel->SetText(OnOrOff(DebugValues::Get().EnableDamageNumbers));
    m_countersLabel->SetText(OnOrOff(QM::Settings::Instance().OnScreenDebugFPS()));
    m_poolingLabel->SetText(QM::PoolManager::PoolingEnabled() ? "Yes" : "No");
    m_notificationButtonText->SetText(isRegistered ? "<#33FF00>Registered!" : "<#FF3333>Register Device");
    // The parentheses matter: + binds tighter than ?:, so without them the sum would become the
    // condition and the prefix would be lost from the text. The token is fetched just when the
    // device is registered.
    m_pushTokenText->SetText("Push token = " + (isRegistered ? "<#33FF00>" + notifications.GetRemoteNotifToken()
                                                             : std::string("<#FF3333>None =(")));
}

// Called by RefreshDisplay and by Process, so it has to stay cheap and must cope with settings
// that are not there yet. Without them the next tier reads 0. With them, a player of tier 4 is
// shown the least points needed for tier 5.
void DevMenuScreen::RefreshRankPoints() {
    const ProgressionSettings* const ladder = PropertyProvider::ProgressionSettings();
    const PlayerData& player = PlayerManager::Player();
    m_rankPointsTotals->SetText(QM::Format("CURRENT: {0}\nNEXT TIER: {1}", player.RankPoints(),
                                           ladder ? ladder->GetMinRankPointsForTier(player.ActualTier() + 1) : 0));
}
