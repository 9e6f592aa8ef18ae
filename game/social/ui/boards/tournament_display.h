#pragma once

#include <string>
#include <vector>

#include "game/social/ui/boards/tournament_result.h"
#include "game/widgets/currency/timers/front_end_timer.h"

// What stands over the tournament's board: how long it still runs, and the player's place; or its result.
class LeaderboardTournamentDisplay : public QM::CachedComponent {
public:
    static void Describe(engine::TypeBuilder<LeaderboardTournamentDisplay>& type);

    void UpdateDisplay();
    static std::string GetPositionLabelText(int rank);  // "3rd place"

    void OnEnabled() override { RefreshUI(); }

private:
    using Parts = std::vector<engine::Ref<engine::SceneObject>>;

    void RefreshUI();
    void ShowTournament(const TournamentLeaderboardData& board);
    void OnResultClosed();
    void ShowNone();

    engine::Ref<FrontEndTimer> m_finishTimer;
    Parts m_enableWhenRunning, m_enableWhenEnded;
    engine::Ref<engine::SceneObject> m_notEnteredRoot;
    engine::Ref<UIText> m_titlePrefixLabel, m_positionLabel;
    engine::Ref<TournamentEndedDisplay> m_endedDisplay;
    engine::Event<>::Token m_refreshRequests;
};

// The tournament at home, for those who take part: their place and how long it still runs; then that a prize waits.
class TournamentCTAPanel : public QM::CachedComponent {
public:
    static void Describe(engine::TypeBuilder<TournamentCTAPanel>& type);

    void RefreshUI();
    void OnClicked();

    void OnEnabled() override;

private:
    void OnBoardUpdated(const LeaderboardContext& context, const std::shared_ptr<LeaderboardData>& board);

    engine::Ref<engine::SceneObject> m_inactiveState, m_activeState, m_completeState;
    engine::Ref<FrontEndTimer> m_finishTimer;
    engine::Ref<UIText> m_positionLabel;
    engine::Event<>::Token m_refreshRequests;
};
