#pragma once

#include <optional>

#include "game/core/messages/listening.h"
#include "game/core/services/provider.h"
#include "game/frontend/player/info_overlay.h"
#include "game/meta/quests/match_rewards.h"

// Stages what the last match earned, which the player owns already: the old values first, then victory points, rank
// points, gold and chests. It runs only while home is seen and connected, and otherwise ends with the right numbers.
class FrontEndRewardFSM : public QM::Provider<FrontEndRewardFSM> {
public:
    static void Describe(engine::TypeBuilder<FrontEndRewardFSM>& type);

    enum class RewardRevealStates {
        NoRewards = 0,
        EnteredFrontEnd = 10,
        CheckConnection = 20,  // never entered
        ShowOldValues = 30,
        BlockOtherSystems = 40,
        WaitingForHomeScreen = 50,
        CheckForDialogs = 60,
        WaitForDailyLogin = 70,
        VictoryChest = 80,
        RankPoints = 90,
        RewardItems = 100,
        Comets = 110,
        UnblockOtherSystems = 120,
    };

    RewardRevealStates State() const { return m_rewardRevealState; }
    void HasEnteredFrontEnd();  // while the loading screen still covers it
    void IsShowingDailyReward() { m_dailyLoginCompleted = false; }
    void DailyLoginRewardsComplete() { m_dailyLoginCompleted = true; }

    bool ShouldRun() const override;
    void BeginPerformOperation() override;
    void PerformOperation() override;
    void EndPerformOperation() override;

private:
    // Seconds.
    static constexpr float m_rewardSpawnInitialDelay = 1;
    static constexpr float m_rewardVictoryPointToRankPointDelay = 1.5f;
    static constexpr float m_rewardSpawnRankToCurrencyDelay = 0;
    static constexpr float m_rewardSpawnCurrencyToCometDelay = 1.8f;
    static constexpr float m_rewardGachaAppearDelay = 1.5f;
    static constexpr float m_delayUntilAllowToastNotifications = 2;

    void SetDisplaysBack();
    void ShowOldValues();
    void RevealNothing();
    void RevealVictoryPoints(bool entering);
    void RevealRankPoints(bool entering);
    void RevealItems();
    void RevealChests(bool entering);

    void GoTo(RewardRevealStates state);
    bool PauseThen(float seconds, RewardRevealStates state);  // true when it is over
    bool ShowsRankPoints() const;
    void OnShowHomeScreen();

    RewardRevealStates m_rewardRevealState = RewardRevealStates::NoRewards;
    RewardRevealStates m_previousState = RewardRevealStates::NoRewards;
    MatchRewardsContainer m_earned;
    engine::Ref<PlayerInfoOverlay> m_playerInfoOverlay;
    std::optional<double> m_pauseEnd;  // in game time
    bool m_refreshRewardPanels = false;
    bool m_victoryPointsCome = false;  // there is something to show
    bool m_dailyLoginCompleted = true;
    QM::Listening m_listening;
};
