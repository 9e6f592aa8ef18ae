#pragma once

#include "engine/canvas/image.h"
#include "engine/time/routine.h"
#include "game/online/matchmaking/matchmaking_manager.h"

class UIText;

// The battle button, and what takes its place while a match is searched for.
class UIPanel_Matchmaking : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<UIPanel_Matchmaking>& type);
    static constexpr float c_enterBattlePanelDelayValue = 0.75f;  // seconds for which "cancelling" stays

    static void SetPanelEnabled(bool enabled);  // switched off, a grey button stands in its place
    engine::RectTransform* GetButtonCentre() const { return engine::RectTransform::Of(*m_idlePanel); }

    // For its buttons.
    void FindRankedMatch();
    void CancelSearch();

    void OnCreated() override;
    void OnEnabled() override;
    void OnUpdate() override;

private:
    void OnMatchmakingStateUpdate(MatchmakingState newState);
    engine::Routine UpdateState(MatchmakingState newState);
    void ShowViewOf(MatchmakingState state);
    void AnimateSearchingLabel();
    void OnLogout() { SetPanelEnabled(true); }

    engine::Ref<engine::SceneObject> m_entirePanel;
    engine::Ref<engine::SceneObject> m_idlePanel, m_searchingPanel, m_connectingPanel, m_cancelingPanel;
    engine::Ref<engine::SceneObject> m_disabledPanel;  // optional, like the three below
    engine::Ref<engine::Image> m_disabledButtonImage, m_disabledButtonBattlePointsIcon;
    engine::Ref<UIText> m_searchingLabel;

    float m_timeSearching = 0;
    MatchmakingState m_previousMatchmakingState = MatchmakingState::Idle;
    engine::RoutineHandle m_updateStateRoutine;
};
