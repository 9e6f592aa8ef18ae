/*
 * Declares the developers' menu as one screen whose methods are grouped by subject, with the
 * bodies of each group in a source of its own. Most public methods are operations that take a tap:
 * they change a manager or send a request, and the private Refresh methods then bring the labels
 * in line. The short getters serve bindings by name. What the developer has picked, such as an AI
 * definition or victory points, is kept in plain members and lasts as long as the screen does.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/canvas/scroll_view.h"
#include "engine/canvas/text_label.h"
#include "engine/shown/pictures/texture.h"
#include "game/devtools/menu/unit_filter.h"
#include "game/ui/input/buttons/button.h"
#include "game/ui/screens/base_screen.h"

// A declaration is enough here, as the class is held by reference. Sources that call its methods
// include its header.
class AIDefinition;

// All that a developer changes by a tap: the account, the next match, the device; and looks at what is rare to see.
class DevMenuScreen : public BaseScreen {
public:
    static void Describe(engine::TypeBuilder<DevMenuScreen>& type);

    // --- The account: dev_menu_account.cpp
    void AwardCurrency(const std::string& name);  // of a currency; another awards nothing
    void AwardXP(int xp);
    void AwardRankPoints(int rankPoints);
    void AwardRankPointsAlmostToNextTier();
    void AwardNextMatchWinBox();
    void SpeedUpComets();
    void ToggleAllAchievements(bool completeAll);
    void GrantSeasonVIPAccess();
    void SkipTraining();

    void CycleCategoryFilter();
    void CycleSubcategoryFilter();
    void EditCustomAmountToAward(int difference);
    void CustomAwardUnits();
    void EditCustomLevelUpUnit(int difference);
    void CustomLevelUpUnits();
    void EditCustomLevelSetupUnit(int difference);
    void CustomSetupUnitLevels();

    // --- The next match, and results without one: dev_menu_match.cpp
    void CyclePreferredArena();
    void ToggleAI();
    void CycleAIDefinition();
    void ToggleAICopyPlayersDeck();
    // True turns it on whatever it was, false flips it.
    void ToggleDevMatchmaking(bool forceEnable);
    // This and the next go through EditInstantWinVps, which keeps the points between 0 and 3. A
    // tap at either end changes nothing.
    void InstantBotMatchResult_AddVp() { EditInstantWinVps(1); }
    void InstantBotMatchResult_SubtractVp() { EditInstantWinVps(-1); }
    void InstantBotMatchResult(int simulatedWinnerIdx);  // 0: the player, 1: the computer, else a tie
    void DsyncTest();
    void DsyncTestWithoutRandomDeck();

    // --- What is rare to see, and the device: dev_menu_device.cpp
    void PreviewLevelUp();
    void PreviewTierUp();
    void ShowWhatsNewDialog();
    void ShowComets();
    void ShowGuild();
    void ShowServers();
    void ShowPerformanceDebugPopup();
    void ToggleDamageNumbers();
    void ToggleCounters();
    void ToggleObjectPooling();
    void PlaySFX();
    void CrashTest();
    void ExceptionTest();
    // Just sets a flag. The exception comes from Process on a later pass, so it leaves through the
    // screen's frame step and not through the handling of the tap.
    void ThrowException() { m_throwException = true; }
    void RegisterPushNotificationToken();
    void UploadPushTokenToServer();
    void CheckNotificationStatus();
    void ShowAdvert();
    void ResetAdvertCaps();
    void SendInGameUserInvite(const std::string& inviteCampaign);
    void DownloadAllbundles();
    void DownloadBundlesToTier();
    void CopyPlayerID();
    void ResetStoredSettings();
    void LogOut();
    void TriggerReloadGame();
    void DoNothing() {}  // what a template may still name

    // --- For its bindings
    std::string SelectedCardCategory() const { return m_filter.CategoryName(); }
    std::string SelectedCardCategorySubtype() const { return m_filter.SubcategoryName(); }
    // Not a plain getter like its neighbours: the member behind it is an index, not the amount.
    int CustomAmountToAward() const;
    int CustomLevelIncrease() const { return m_customLevelIncrease; }
    int CustomLevelSetup() const { return m_customLevelSetup; }

    void OnLoaded(ScreenManager& screenManager) override;
    void Process(float timeStep) override;
    void OnShowStarted(const ScreenPayload& payload, StackInteraction stackInteraction) override;
    void OnDestroyed() override;

private:
    // One below the first index, so that a single increment leads from none to the first
    // definition. CycleAIDefinition depends on this.
    static constexpr int c_noAiDefinitionSelected = -1;  // the server assigns one

    // Refer and Offer are the two long parts of Describe: the fields, and the operations.
    static void Refer(engine::TypeBuilder<DevMenuScreen>& type);
    static void Offer(engine::TypeBuilder<DevMenuScreen>& type);

    static const char* OnOrOff(bool on) { return on ? "On" : "Off"; }
    void AddCurrencyButtons();
    void RefreshDisplay();
    void RefreshMatch();
    void RefreshDevice();
    void RefreshRankPoints();
    // Answers later. The flag and its label change when the server replies, not when this returns.
    void AskForDevMatchmaking();
    void UpgradeUnits(UIButton_Cor& button, int levelIncrease, int setupLevel);
    // Takes a step, not a new value; 0 just rewrites the label.
    void EditInstantWinVps(int difference);
    void ShowOutcome(const char* color, const char* outcome);
    // Ends the test instead if one is running, and then does not look at its argument.
    void BeginSoakTest(bool randomizesDeck);
    std::string ForcedAiDefinition() const;  // empty for none

    engine::Ref<engine::TextLabel> m_matchMakingVersion, m_buildTimeStamp, m_serverName, m_deviceName;
    engine::Ref<engine::TextLabel> m_rankPointsTotals;
    engine::Ref<engine::TextLabel> m_preferredArenaNameLabel, m_aiToggleLabel, m_aiDefLabel, m_aiCopiesPlayerDeckLabel;
    engine::Ref<engine::TextLabel> m_damageNumbersLabel, m_countersLabel, m_poolingLabel, m_devMatchmakingLabel;
    engine::Ref<engine::TextLabel> m_instantMatchResultVictoryPoints, m_instantMatchResultOutcome;
    engine::Ref<engine::TextLabel> m_notificationButtonText, m_pushTokenText;
    engine::Ref<engine::TextLabel> m_localNotificationsEnabled, m_RemoteNotificationsEnabled, m_NotificationTokenValid,
        m_OSAllowedNotifications;
    engine::Ref<engine::SceneObject> m_genericButtonTemplate, m_currencyButtonParent;
    engine::Ref<engine::ScrollView> m_scrollRect;
    engine::Ref<UIButton_Cor> m_subcategoryFilterButton, m_levelUpButton, m_levelSetupButton;
    engine::Ref<engine::Texture> m_ImageToAttachToUserInvite;  // or none
    // The order matters, since m_selectedAiDefinition is an index into it. If the list is ever
    // replaced while the screen lives, the selection has to be reset with it.
    std::vector<engine::Ref<AIDefinition>> m_usableAiDefs;

    // Either c_noAiDefinitionSelected or a valid index into m_usableAiDefs. ForcedAiDefinition
    // relies on this and does not check the upper end.
    int m_selectedAiDefinition = c_noAiDefinitionSelected;
    // Set by ThrowException, and taken back by Process as it throws.
    bool m_throwException = false;
    // Kept between 0 and 3 by EditInstantWinVps. It is read when a bot match has started, not when
    // the button is tapped.
    int m_instantWinVps = 0;
    int m_tierUpCycle = 0;
    bool m_newTierCycle = false;
    UnitFilter m_filter;
    int m_customAmountToAwardIndex = 0;
    int m_customLevelIncrease = 1;
    int m_customLevelSetup = 1;
    // A copy of what the server holds for this player. It is false until the first answer or
    // toggle, and an unforced toggle flips this copy before sending it.
    bool m_devMatchmaking = false;
};
