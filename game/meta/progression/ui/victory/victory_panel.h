#pragma once

#include <optional>

#include "engine/shown/motion/timeline.h"
#include "game/meta/progression/ui/victory/victory_counter.h"
#include "game/ui/input/buttons/button.h"
#include "game/ui/tweens/kinds/color.h"
#include "game/widgets/currency/timers/front_end_timer.h"

struct Season;

// The present victory reward at home. After a match the new points fly into it.
class VictoryRewardsPanel : public VictoryRewardsProgressCounter {
public:
    static void Describe(engine::TypeBuilder<VictoryRewardsPanel>& type);

    enum class DisplayState { Active, Claimable, Pending };

    void EnterVictoryChestProgressionScreen(bool immediateClaim);
    void PerformFullRefresh();
    std::optional<DisplayState> State() const { return m_displayState; }

    void OnCreated() override;
    void OnEnabled() override;
    void OnUpdate() override;
    void OnDisabled() override;

protected:
    using VictoryRewardsProgressCounter::RefreshUI;
    void RefreshUI(const Progress& progress) override;

private:
    enum class VPPipsAnimState { PauseOnSpawn, ToWidget };

    void OnGotNewActiveSeason(const Season* /*season*/) { PerformFullRefresh(); }
    void OnFTUECompleted(const std::string& set);
    void OnRequestStoreRefresh();
    static DisplayState StateFor(const Progress& progress);
    void SetDisplayState(DisplayState state, bool crossFade);
    void Fade(DisplayState state, bool in, bool crossFade) const;
    bool IsAnimating() const { return m_animateVictoryPips || !m_vpAnimationRoutine.IsDone(); }
    engine::Routine AnimateNewPipsOverTime(int initialShownProgress, int totalPipsToAdd);
    void ShowWhatWaits();
    void StartVPPipAnimation();
    engine::Vec3 MiddleOfScreen() const;
    void StopAnimations();

    engine::Ref<engine::SceneObject> m_nextIndexObjectPending;
    engine::Ref<UIText> m_nextIndexTextPending;
    engine::Ref<engine::SceneObject> m_victoryPointParent;
    engine::Ref<engine::TimelinePlayer> m_victoryPointDirector;
    engine::Ref<engine::Transform> m_victoryPoints;
    engine::Ref<engine::SceneObject> m_victoryPointIconHolder;
    engine::Ref<engine::Transform> m_victoryPointEndPosition;
    float m_victoryPipsSpawnPauseDuration = 0;  // both in seconds
    float m_victoryPipsToChestDuration = 0;
    engine::Ref<engine::SceneObject> m_screenAccessButton;
    engine::Ref<TweenAlpha> m_activeAlphaGroup, m_claimableAlphaGroup, m_pendingAlphaGroup;
    engine::Ref<FrontEndTimer> m_nextAvailableTimer;

    bool m_ftueCompletedDuringSession = false;
    bool m_animateVictoryPips = false;
    float m_animateVictoryTimer = 0;
    VPPipsAnimState m_vpPipsAnimState = VPPipsAnimState::PauseOnSpawn;
    engine::RoutineHandle m_vpAnimationRoutine;
    std::optional<DisplayState> m_displayState;
};
