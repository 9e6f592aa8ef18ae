#include "game/meta/chests/ui/home/match_win_gacha_panel.h"

#include <algorithm>
#include <array>
#include <utility>

#include "engine/objects/scene.h"
#include "engine/time/clock.h"
#include "game/ar/session/handling_ar_click.h"
#include "game/audio/playback/audio_controller.h"
#include "game/audio/reactions/audio_director.h"
#include "game/core/services/tutorial_progress.h"
#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/meta/chests/model/slots/chest_in_slot.h"
#include "game/meta/chests/model/slots/slot_prices.h"
#include "game/meta/chests/opening/chest_messages.h"
#include "game/meta/chests/ui/home/comet_details_panel.h"
#include "game/meta/chests/ui/home/slot_texts.h"
#include "game/online/requests/request_tracker.h"
#include "game/online/requests/server_time.h"
#include "game/online/screens/matchmaking_panel.h"
#include "game/player/model/player_manager.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/screens/screen_manager.h"
#include "game/widgets/parts.h"

namespace {

constexpr std::string_view c_landing = "GachaGain_Landing";
constexpr std::string_view c_landingFromBattle = "GachaGain_Landing_FromBattle";

// Those that a lesson lets the player rush.
constexpr std::array<std::string_view, 3> s_rushableFTUECometTypes{"FTUEBox2", "FTUEBox2A", "FTUEBox3"};

bool IsRushableInLessons(const MatchWinGachaBox& chest) {
    return std::ranges::find(s_rushableFTUECometTypes, chest.gachaBoxType) != s_rushableFTUECometTypes.end();
}

}  // namespace

void MatchWinGachaPanel::Describe(engine::TypeBuilder<MatchWinGachaPanel>& type) {
    type.Class<QM::CachedComponent>("MatchWinGachaPanel");
    ENGINE_FIELDS(m_panelRoot, m_emptyRoot, m_pendingUnlockState, m_unlockingState, m_unlockedState, labels,
                  m_unlockableStateLabel, m_unlockingStateLabel, m_unlockingStateBackground, m_unlockCtaVfxParent);
    ENGINE_FIELDS(m_frontEndTimer, m_gachaCost, m_timerSubtractionEffect);
    ENGINE_FIELDS(m_unlockStateBackground, m_ctaBackgroundSprite, m_defaultBackgroundSprite, m_queuedBackgroundSprite);
    ENGINE_FIELDS(m_cometColor, m_cometImagesToRecolour, m_particleWithoutTrail, m_particleWithTrail,
                  m_cometWithoutTrailParticlesToChangeColourOf, m_cometWithTrailParticlesToChangeColourOf);
    ENGINE_FIELDS(m_cometEntryAnimation, m_cometEntryParticles, m_cometEntryPanelAnimation, m_unlockedTweenerGroup,
                  m_cometRectTransform, m_cometIdleAnchor, m_cometHeightOffset, m_cometMoveSpeed);
    ENGINE_FIELDS(m_audioOnEntry, m_audioOnUnlock, m_uiTag);
    type.Operation("OnClicked", &MatchWinGachaPanel::OnClicked);
}

void MatchWinGachaPanel::OnEnabled() {
    m_listening.To(Messages::OnAdvertReduceCometTimer, this, &MatchWinGachaPanel::OnAdvertReduceCometTimer);
    if (m_frontEndTimer) {
        m_onRefresh = m_frontEndTimer->OnTimerRequestsRefresh.Add([this] { RefreshUI(); });
        m_onFinished = m_frontEndTimer->OnTimerFinished.Add([this] { OnTimerFinished(); });
    }
    if (std::exchange(m_cometEntryAudioWaiting, false)) AudioController::Play(m_audioOnEntry);
}

void MatchWinGachaPanel::OnDisabled() {
    m_listening.Stop();
    if (!m_frontEndTimer) return;
    m_frontEndTimer->OnTimerRequestsRefresh.Remove(m_onRefresh);
    m_frontEndTimer->OnTimerFinished.Remove(m_onFinished);
}

const MatchWinGachaBox* MatchWinGachaPanel::GachaBox() const {
    return m_showsChest ? ChestInSlot(m_slotIndex) : nullptr;
}

void MatchWinGachaPanel::Set(int slotIndex, bool showsChest, CometDetailsPanel* cometDetailsPanel,
                             Callbacks callbacks) {
    m_slotIndex = slotIndex;
    m_showsChest = showsChest;
    m_cometDetailsPanel = cometDetailsPanel;
    m_callbacks = std::move(callbacks);
    m_cometEntryAudioWaiting = false;
    PlayerInventory* const inventory = PlayerManager::Player().Inventory();
    MatchWinGachaBox* const chest = showsChest && inventory ? inventory->GetCometForMatchWinSlot(slotIndex) : nullptr;
    if (m_uiTag) m_uiTag->SetTagName("MatchWinGachaPanel" + std::to_string(slotIndex + 1));
    RefreshUI();  // first: particles play only where they can be seen
    if (chest && chest->isNew) {
        Land(*chest);
    } else {
        StartRoutine(RestInPlace());
    }
    if (chest && chest->isUnlocking) Messaging::Dispatch(Messages::OnRequestTriggerTutorial, "ReadyToRushComet");
}

// --- Its arrival

void MatchWinGachaPanel::Land(MatchWinGachaBox& chest) {
    if (m_cometEntryPanelAnimation) m_cometEntryPanelAnimation->Play(ITweenable::Direction::Forward);
    GSRequestTracker::Send(Gacha_MarkNewMatchWinBoxSeenRequest(m_slotIndex));
    if (m_cometEntryAnimation) {
        m_cometEntryAnimation->SetEnabled(true);
        m_cometEntryAnimation->Play(chest.isFromMatchRewards ? c_landingFromBattle : c_landing);
    }
    if (chest.isFromMatchRewards) FlyFromBattleButton();
    chest.isNew = false;
    for (const engine::Ref<engine::ParticleSystem>& particles : m_cometEntryParticles) {
        if (particles) particles->Play();
    }
    PlayEntryAudio();
}

void MatchWinGachaPanel::PlayEntryAudio() {
    m_cometEntryAudioWaiting = !AudioDirector::Instance()->IsFrontendAudioControllerLoaded();
    if (!m_cometEntryAudioWaiting) AudioController::Play(m_audioOnEntry);
}

void MatchWinGachaPanel::FlyFromBattleButton() {
    if (!m_matchmakingButton) {
        const auto* const matchmaking = engine::Scenes::FindFirst<UIPanel_Matchmaking>();
        m_matchmakingButton = matchmaking ? matchmaking->GetButtonCentre() : nullptr;
    }
    m_animatingCometPosition = m_matchmakingButton && m_cometRectTransform && m_cometIdleAnchor;
    m_animatingCometProgress = 0;
    OnUpdate();
}

void MatchWinGachaPanel::OnUpdate() {
    if (!m_animatingCometPosition) return;
    m_animatingCometProgress += engine::Clock::DeltaTime() * m_cometMoveSpeed.Evaluate(m_animatingCometProgress);
    const engine::Vec3 place = m_cometIdleAnchor->Position();
    if (m_animatingCometProgress >= 1 || !m_matchmakingButton) {
        m_cometRectTransform->SetPosition(place);
        m_animatingCometPosition = false;
        m_animatingCometProgress = 0;
        return;
    }
    m_cometRectTransform->SetPosition(engine::Lerp(m_matchmakingButton->Position(), place, m_animatingCometProgress));
    m_cometRectTransform->SetAnchoredPosition(m_cometRectTransform->AnchoredPosition() +
                                              engine::Vec2{0, m_cometHeightOffset.Evaluate(m_animatingCometProgress)});
}

engine::Routine MatchWinGachaPanel::RestInPlace() {
    co_await engine::NextFrame{};
    if (!m_cometEntryAnimation || IsLanding()) co_return;
    m_cometEntryAnimation->SetEnabled(true);
    m_cometEntryAnimation->Play(c_landing, 0, 1);
}

bool MatchWinGachaPanel::IsLanding() const {
    if (!m_cometEntryAnimation) return false;
    const engine::AnimatorStateInfo state = m_cometEntryAnimation->CurrentState();
    return (state.hash == engine::NameHash(c_landing) || state.hash == engine::NameHash(c_landingFromBattle)) &&
           state.normalizedTime < 1;
}

// --- What it shows

void MatchWinGachaPanel::RefreshUI() {
    const MatchWinGachaBox* const chest = GachaBox();
    ShowPart(m_emptyRoot, !chest);
    ShowPart(m_panelRoot, chest != nullptr);
    if (!chest) return;
    Recolour();
    ToggleReadyToUnlockCtaVFX(false);
    for (const engine::Ref<engine::SceneObject>& label : labels) ShowPart(label, true);
    if (!chest->isUnlocking) return ShowStored(*chest);
    if (chest->TimerIncomplete()) return ShowUnlocking(*chest);
    ShowUnlocked();
}

void MatchWinGachaPanel::Recolour() {
    for (const engine::Ref<engine::Image>& image : m_cometImagesToRecolour) {
        if (image) image->SetColor(m_cometColor);
    }
    for (const engine::Ref<engine::ParticleSystem>& particles : m_cometWithoutTrailParticlesToChangeColourOf) {
        if (particles) particles->material = m_particleWithoutTrail;
    }
    for (const engine::Ref<engine::ParticleSystem>& particles : m_cometWithTrailParticlesToChangeColourOf) {
        if (particles) particles->material = m_particleWithTrail;
    }
}

void MatchWinGachaPanel::ShowState(const engine::Ref<engine::SceneObject>& state) {
    for (const auto* const each : {&m_pendingUnlockState, &m_unlockingState, &m_unlockedState})
        ShowPart(*each, *each == state);
    ShowPart(m_frontEndTimer, state == m_unlockingState);
}

void MatchWinGachaPanel::ShowStored(const MatchWinGachaBox& chest) {
    ShowState(m_pendingUnlockState);
    if (m_unlockableStateLabel) m_unlockableStateLabel->SetText(GetUnlockDurationString(chest, "\n"));
    if (!m_unlockStateBackground) return;
    const bool isAnotherUnlocking = PlayerManager::Player().Inventory()->AnyMatchWinGachaUnlockingOrUnlocked();
    m_unlockStateBackground->SetSprite(chest.isQueued       ? m_queuedBackgroundSprite
                                       : isAnotherUnlocking ? m_defaultBackgroundSprite
                                                            : m_ctaBackgroundSprite);
}

void MatchWinGachaPanel::ShowUnlocking(const MatchWinGachaBox& chest) {
    ShowState(m_unlockingState);
    if (m_frontEndTimer) m_frontEndTimer->Start(chest.EndTime());
    if (m_gachaCost && ServerTime::IsServerTimeValid())
        m_gachaCost->SetText(std::to_string(GetNowHardCurrencyCost(chest)));
    const bool isHinted = !TutorialProgress::Get().IsLastSetComplete() && IsRushableInLessons(chest);
    ShowPart(m_unlockingStateLabel, isHinted);
    ShowPart(m_unlockingStateBackground, isHinted);
}

void MatchWinGachaPanel::ShowUnlocked() {
    ShowState(m_unlockedState);
    if (m_unlockedTweenerGroup) {
        ShowPart(m_unlockedTweenerGroup, true);
        m_unlockedTweenerGroup->Play(ITweenable::Direction::Forward);
    }
    AudioController::Play(m_audioOnUnlock);
    if (m_callbacks.unlocked) m_callbacks.unlocked();
}

void MatchWinGachaPanel::ToggleReadyToUnlockCtaVFX(bool on) {
    ShowPart(m_unlockCtaVfxParent, on);
}

void MatchWinGachaPanel::OnTimerFinished() {
    if (m_callbacks.timerFinished) m_callbacks.timerFinished();
}

void MatchWinGachaPanel::OnAdvertReduceCometTimer(int slotIndex) {
    const MatchWinGachaBox* const chest = slotIndex == m_slotIndex ? GachaBox() : nullptr;
    if (chest && m_timerSubtractionEffect) m_timerSubtractionEffect->PlayTimeDifferenceEffect(TakenOffByAdvert(*chest));
}

// --- A tap

void MatchWinGachaPanel::OnClicked() {
    const MatchWinGachaBox* const chest = GachaBox();
    if (HandlingArClick::IsActive() || !chest || !ServerTime::IsServerTimeValid() ||
        UIDialogManager::Instance()->IsDialogActive() || ScreenManager::Instance()->IsActiveTransition())
        return;
    if (!TutorialProgress::Get().IsLastSetComplete() && chest->IsActivelyUnlocking() && !IsRushableInLessons(*chest))
        return;
    if (chest->IsUnlockCompleted()) {
        const auto onAnswer = [opened = m_callbacks.opened](bool gotData) {
            if (gotData && opened) opened();
        };
        GachaManager::Instance()->ClaimAndOpen(GachaClaimType::MatchWin, m_slotIndex, onAnswer);
        return;
    }
    if (!m_cometDetailsPanel) return;
    const bool isOwn = m_cometDetailsPanel->ShownSlotIndex() == m_slotIndex;
    if (isOwn && m_cometDetailsPanel->IsStillTapped()) return;
    if (isOwn && m_cometDetailsPanel->IsShowing()) return m_cometDetailsPanel->Hide(false);
    m_cometDetailsPanel->sceneObject().SetActive(false);
    m_cometDetailsPanel->Show(m_slotIndex, sceneObject().transform().Position());
    m_cometDetailsPanel->sceneObject().SetActive(true);
}
