#include "game/meta/progression/ui/victory/victory_panel.h"

#include <algorithm>
#include <utility>

#include "engine/canvas/canvas.h"
#include "engine/time/clock.h"
#include "game/audio/playback/audio_controller.h"
#include "game/audio/playback/audio_object.h"
#include "game/core/services/season_pass.h"
#include "game/core/services/tutorial_progress.h"
#include "game/frontend/pages/messages.h"
#include "game/meta/progression/model/messages.h"
#include "game/meta/progression/model/seasons/seasons_provider.h"
#include "game/meta/progression/ui/victory/victory_screen.h"
#include "game/meta/store/model/store_messages.h"
#include "game/player/model/player_manager.h"
#include "game/ui/screens/screen_manager.h"
#include "game/widgets/parts.h"

namespace {

constexpr float c_delayFromTimelineToPips = 1, c_delayBetweenPips = 0.2f;  // seconds
constexpr const char* c_audioOnShowPips = "VictoryPipsOnEntry";
constexpr const char* c_audioVictoryRewardsPip = "VictoryChest_Pip";
constexpr const char* c_audioVictoryRewardsReady = "VictoryChest_Ready";

}  // namespace

void VictoryRewardsPanel::Describe(engine::TypeBuilder<VictoryRewardsPanel>& type) {
    type.Class<VictoryRewardsProgressCounter>("VictoryRewardsPanel");
    ENGINE_FIELDS(m_nextIndexObjectPending, m_nextIndexTextPending, m_victoryPointParent, m_victoryPointDirector,
                  m_victoryPoints, m_victoryPointIconHolder, m_victoryPointEndPosition, m_victoryPipsSpawnPauseDuration,
                  m_victoryPipsToChestDuration, m_screenAccessButton, m_activeAlphaGroup, m_claimableAlphaGroup,
                  m_pendingAlphaGroup, m_nextAvailableTimer);
    type.Operation("EnterVictoryChestProgressionScreen", &VictoryRewardsPanel::EnterVictoryChestProgressionScreen);
}

// --- Its life

void VictoryRewardsPanel::OnCreated() {
    VictoryRewardsProgressCounter::OnCreated();
    m_heardAlways.To(Messages::OnGotNewActiveSeason, this, &VictoryRewardsPanel::OnGotNewActiveSeason);
    m_heardAlways.To(Messages::OnFTUE_Completed, this, &VictoryRewardsPanel::OnFTUECompleted);
    m_heardAlways.To(Messages::OnVictoryChestResponseReceived, this, &VictoryRewardsPanel::PerformFullRefresh);
    m_heardAlways.To(Messages::OnRequestStoreRefresh, this, &VictoryRewardsPanel::OnRequestStoreRefresh);
    ShowPart(m_victoryPointParent, false);
    if (!m_nextAvailableTimer) return;
    m_nextAvailableTimer->OnTimerFinished.Add([self = engine::Ref(this)] {
        if (self) self->PerformFullRefresh();
    });
}

void VictoryRewardsPanel::OnEnabled() {
    RefreshUI();
}

void VictoryRewardsPanel::OnDisabled() {
    StopAnimations();
    m_displayState.reset();
}

void VictoryRewardsPanel::StopAnimations() {
    m_animateVictoryPips = false;
    StopRoutine(m_vpAnimationRoutine);
    m_vpAnimationRoutine = {};
    ShowPart(m_victoryPointParent, false);
}

void VictoryRewardsPanel::OnFTUECompleted(const std::string& /*set*/) {
    m_ftueCompletedDuringSession = true;
    PerformFullRefresh();
}

void VictoryRewardsPanel::OnRequestStoreRefresh() {
    if (SeasonPass::IsVip()) PerformFullRefresh();
}

void VictoryRewardsPanel::PerformFullRefresh() {
    m_displayState.reset();
    // A row that comes only now shows a panel that hid without one.
    if (sceneObject().IsActiveInHierarchy() || !sceneObject().IsActive()) RefreshUI();
}

void VictoryRewardsPanel::EnterVictoryChestProgressionScreen(bool immediateClaim) {
    if (IsAnimating() || !TutorialProgress::Get().IsLastSetComplete()) return;
    ScreenManager::Instance()->Show<VictoryRewardProgressionScreen>(
        VictoryRewardProgressionScreenPayload{immediateClaim});
}

// --- What it shows. The first refresh decides that and shows the old values; the next lets the new points come.

VictoryRewardsPanel::DisplayState VictoryRewardsPanel::StateFor(const Progress& progress) {
    const PlayerData& player = PlayerManager::Player();
    if (progress.slotThresholdCrossed) return DisplayState::Active;
    if (player.TotalClaimableSlots() > 0) return DisplayState::Claimable;
    return player.EarliestTimerSlotIndex() ? DisplayState::Pending : DisplayState::Active;
}

void VictoryRewardsPanel::RefreshUI(const Progress& progress) {
    PlayerData& player = PlayerManager::Player();
    const std::optional<int> cooling = player.EarliestTimerSlotIndex();
    const bool wasDecided = m_displayState.has_value();
    if (!wasDecided) SetDisplayState(StateFor(progress), false);
    if (cooling && m_nextAvailableTimer) {
        const VictoryRewardsSlot& slot = player.VictoryRewardsSlots()[static_cast<std::size_t>(*cooling)];
        m_nextAvailableTimer->SetEndTime(slot.AvailableAt());
    }
    VictoryRewardsProgressCounter::RefreshUI(progress);
    if (wasDecided) {
        StopRoutine(m_vpAnimationRoutine);
        m_vpAnimationRoutine = StartRoutine(AnimateNewPipsOverTime(progress.displayed, progress.added));
        player.ClearNewVictoryProgress();
    }
    ShowPart(m_nextIndexObjectPending, cooling.has_value());
    if (cooling && m_nextIndexTextPending) m_nextIndexTextPending->SetText(std::to_string(*cooling));
}

void VictoryRewardsPanel::SetDisplayState(DisplayState state, bool crossFade) {
    if (!TutorialProgress::Get().IsLastSetComplete() && !m_ftueCompletedDuringSession) state = DisplayState::Active;
    if (state == m_displayState) return;
    if (!m_displayState) {
        for (const DisplayState each : {DisplayState::Active, DisplayState::Claimable, DisplayState::Pending})
            Fade(each, false, false);
    } else {
        Fade(*m_displayState, false, crossFade);
    }
    Fade(state, true, crossFade);
    ShowPart(m_screenAccessButton, state != DisplayState::Claimable);
    m_displayState = state;
}

void VictoryRewardsPanel::Fade(DisplayState state, bool in, bool crossFade) const {
    const engine::Ref<TweenAlpha>* const groups[] = {&m_activeAlphaGroup, &m_claimableAlphaGroup, &m_pendingAlphaGroup};
    if (const engine::Ref<TweenAlpha>& group = *groups[static_cast<int>(state)]) group->PlayOrSkip(in, !crossFade);
}

// --- New points

engine::Routine VictoryRewardsPanel::AnimateNewPipsOverTime(int initialShownProgress, int totalPipsToAdd) {
    if (totalPipsToAdd <= 0) {  // they have been counted, but perhaps not all of them shown
        ShowWhatWaits();
        co_return;
    }
    for (int icon = 0; m_victoryPointIconHolder && icon < std::min(3, m_victoryPointIconHolder->ChildCount()); ++icon)
        m_victoryPointIconHolder->Child(icon).SetActive(icon < totalPipsToAdd);
    AudioController::Play(c_audioOnShowPips);
    StartVPPipAnimation();
    co_await engine::RealSeconds{c_delayFromTimelineToPips};
    const int requirement = Requirement();
    int current = initialShownProgress, highest = initialShownProgress;
    for (int added = 0; added < totalPipsToAdd; ++added) {
        current = current + 1 > requirement ? 1 : current + 1;
        highest = std::max(highest, current);
        ShowPoints(current);
        ShowPips(highest, true);
        if (AudioObject* const sound = AudioController::Play(c_audioVictoryRewardsPip))
            sound->SetPitch(1 + 0.5f * static_cast<float>(current) / static_cast<float>(std::max(1, requirement)));
        RefreshBindings();
        co_await engine::RealSeconds{c_delayBetweenPips};
    }
    ShowWhatWaits();
    if (m_displayState == DisplayState::Claimable) AudioController::Play(c_audioVictoryRewardsReady);
}

void VictoryRewardsPanel::ShowWhatWaits() {
    if (PlayerManager::Player().TotalClaimableSlots() > 0) {
        SetDisplayState(DisplayState::Claimable, true);
    } else if (PlayerManager::Player().EarliestTimerSlotIndex()) {
        SetDisplayState(DisplayState::Pending, true);
    }
    ShowPart(m_victoryPointParent, false);
}

engine::Vec3 VictoryRewardsPanel::MiddleOfScreen() const {
    const engine::Canvas* const canvas = engine::Canvas::Above(sceneObject());
    return canvas ? canvas->RootCanvas().transform().Position() : engine::Vec3();
}

void VictoryRewardsPanel::StartVPPipAnimation() {
    ShowPart(m_victoryPointParent, true);
    if (m_victoryPointDirector) {
        m_victoryPointDirector->Stop();
        m_victoryPointDirector->Play();
    }
    m_animateVictoryPips = m_victoryPoints && m_victoryPointEndPosition;
    m_animateVictoryTimer = 0;
    m_vpPipsAnimState = VPPipsAnimState::PauseOnSpawn;
    if (m_victoryPoints) m_victoryPoints->SetPosition(MiddleOfScreen());
}

void VictoryRewardsPanel::OnUpdate() {
    if (!m_animateVictoryPips) return;
    m_animateVictoryTimer += engine::Clock::DeltaTime();
    if (m_vpPipsAnimState == VPPipsAnimState::PauseOnSpawn) {
        if (m_animateVictoryTimer < m_victoryPipsSpawnPauseDuration) return;
        m_animateVictoryTimer = 0;
        m_vpPipsAnimState = VPPipsAnimState::ToWidget;
        return;
    }
    const float along =
        m_victoryPipsToChestDuration > 0 ? std::min(1.0f, m_animateVictoryTimer / m_victoryPipsToChestDuration) : 1;
    const engine::Vec3 start = MiddleOfScreen();
    m_victoryPoints->SetPosition(start + (m_victoryPointEndPosition->Position() - start) * along);
    if (along >= 1) m_animateVictoryPips = false;
}
