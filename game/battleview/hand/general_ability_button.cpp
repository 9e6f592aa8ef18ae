#include "game/battleview/hand/general_ability_button.h"

#include <algorithm>
#include <array>
#include <string>
#include <utility>

#include "engine/canvas/button.h"
#include "engine/shown/materials/material.h"
#include "game/audio/playback/audio_controller.h"
#include "game/battleview/hud/hud.h"
#include "game/core/messages/messaging.h"
#include "game/core/services/tutorial_progress.h"
#include "game/match/flow/game_manager.h"
#include "game/match/players/player.h"
#include "game/match/players/player_deck.h"
#include "game/match/surroundings/match_services.h"
#include "game/sim/entities/resource_bar.h"
#include "game/units/kinds/general_unit.h"

namespace {

HUDGeneralAbilityButton::GeneralNames NameOfGeneral(const std::string& unitId) {
    constexpr std::array c_ids{"generalLordArgentor", "generalBrugnarr", "generalDuskAugur", "generalVesperine"};
    const auto found = std::ranges::find(c_ids, unitId);
    return static_cast<HUDGeneralAbilityButton::GeneralNames>(found == c_ids.end() ? -1 : found - c_ids.begin());
}

}  // namespace

void GeneralAbilityButtonMaterialController::Describe(
    engine::TypeBuilder<GeneralAbilityButtonMaterialController>& type) {
    type.Class<engine::Component>("GeneralAbilityButtonMaterialController");
    ENGINE_FIELDS(CooldownReveal, ResourceReveal, m_img, m_startCooldownTweeners, m_startResourceChargeTweeners,
                  m_startReadyTweeners, m_stopCooldownTweeners, m_stopResourceChargeTweeners, m_stopReadyTweeners);
}

void GeneralAbilityButtonMaterialController::OnUpdate() {
    engine::Material& material = m_img->OwnMaterial();
    material.SetFloat("_CooldownFill", CooldownReveal);
    material.SetFloat("_ResourceChargeUpFill", ResourceReveal);
}

void HUDGeneralAbilityButton::Describe(engine::TypeBuilder<HUDGeneralAbilityButton>& type) {
    type.Class<engine::Component>("HUDGeneralAbilityButton");
    ENGINE_FIELDS(m_generalAbilityButtonTemplates, m_readyButtonTweens, m_resourcesReadyTweens, m_abilityActiveTweens,
                  m_abilityTriggeredTweens, m_abilityAudioFadeOutLength);
}

void HUDGeneralAbilityButton::Init(Player& player) {
    m_player = player;
    m_audioReference = AudioReference(m_abilityAudioFadeOutLength);
    if (General()) MakeLook(*General());
    SetCountdownReady(false);
}

void HUDGeneralAbilityButton::MakeLook(const GeneralUnit& general) {
    const int index = static_cast<int>(NameOfGeneral(general.UnitId()));
    if (index < 0 || index >= std::ssize(m_generalAbilityButtonTemplates)) return;
    engine::SceneObject& look = engine::Instantiate(*m_generalAbilityButtonTemplates[index], &sceneObject());
    m_buttonStateAnimator = look.GetComponent<engine::Animator>();
    m_buttonMaterialController =
        look.GetComponentBelow<GeneralAbilityButtonMaterialController>(engine::Inactive::Include);
    if (auto* const button = look.GetComponentBelow<engine::Button>(engine::Inactive::Include))
        button->OnClick().Add([this] { AttemptTriggerGeneralAbility(); });
    if (auto* const cost = look.GetComponentBelow<engine::TextLabel>(engine::Inactive::Include))
        cost->SetText(std::to_string(general.AbilityCost().IntValue()));
}

GeneralUnit* HUDGeneralAbilityButton::General() const {
    return m_player && m_player->Deck() ? m_player->GetGeneralUnit() : nullptr;
}

bool HUDGeneralAbilityButton::CanPay() const {
    return General() && m_player->Deck()->ResourceBar()->Available() >= General()->AbilityCost();
}

void HUDGeneralAbilityButton::SetButtonFrozenState(bool frozen) {
    m_isFrozen = frozen;
    PlayAll(m_resourcesReadyTweens, !frozen && m_countdownReady && CanPay());
}

void HUDGeneralAbilityButton::AttemptTriggerGeneralAbility() {
    GeneralUnit* const general = General();
    if (!general || GameManager::Instance()->IsReplayMode()) return;
    m_player->Deck()->DeselectAll();
    if (HUD::IsIn(HUDState::GeneralAbilityCinematic) || GameManager::Instance()->IsPlayerInteractionBlocked()) return;
    if (general->AbilityTriggered() || general->IsHeroAbilityInProgress() || !general->OnAbilityTriggerAttempted())
        return;
    SetAbilityActive(true);
    Messaging::Dispatch(Messages::OnRequestTriggerTutorial, "GeneralAbilityTriggered");
    for (const auto& tween : m_abilityTriggeredTweens) {
        if (tween) tween->Reset();
    }
    PlayAll(m_abilityTriggeredTweens, true);
}

void HUDGeneralAbilityButton::OnUpdate() {
    const GeneralUnit* const general = General();
    if (!general || !MatchConfig().m_generalAbilityEnabled) return;
    FollowUse(*general);
    if (m_countdownReady) {
        if (!m_abilityActive) UpdateReady(*general);
    } else if (general->AbilityChargePercent() >= Fixed::One) {
        PlayAll(m_resourcesReadyTweens, !m_isFrozen && CanPay(), true);
        SetCountdownReady(true);
    }
    if (m_buttonMaterialController) ShowFills(*general);
}

// Not every use has a cinematic: in a replay, or once the player knows it, the general alone tells.
void HUDGeneralAbilityButton::FollowUse(const GeneralUnit& general) {
    const bool inUse = HUD::IsIn(HUDState::GeneralAbilityCinematic) || general.AbilityTriggered() ||
                       general.BT_GeneralAbilityPending() || general.IsHeroAbilityInProgress();
    if (inUse != m_abilityActive) SetAbilityActive(inUse);
    if (!inUse && m_countdownReady && general.AbilityChargePercent() < Fixed::One) SetCountdownReady(false);
}

void HUDGeneralAbilityButton::SetAbilityActive(bool active) {
    m_abilityActive = active;
    if (active) m_audioReference.StopAudio();
    PlayAll(m_abilityActiveTweens, !active);
}

void HUDGeneralAbilityButton::SetCountdownReady(bool ready) {
    m_countdownReady = ready;
    m_useButtonTriggered = false;
    PlayAll(m_readyButtonTweens, ready, !ready);
    if (!ready) PlayAll(m_resourcesReadyTweens, false, true);
    if (!m_buttonMaterialController) return;
    if (ready) return m_buttonMaterialController->OnLeaveCooldown();
    m_buttonMaterialController->OnLeaveReady();
    m_buttonMaterialController->OnStartCooldown();
}

void HUDGeneralAbilityButton::UpdateReady(const GeneralUnit& general) {
    const bool ready = CanPay();
    if (std::exchange(m_useButtonTriggered, ready) == ready) return;
    PlayAll(m_resourcesReadyTweens, ready && !m_isFrozen);
    if (auto* const look = m_buttonMaterialController.Get()) {
        ready ? look->OnLeaveResourceChargeUp() : look->OnLeaveReady();
        ready ? look->OnStartReady() : look->OnStartResourceChargeUp();
    }
    if (!ready) {
        m_audioReference.StopAudio();
        AudioController::Play(general.AbilityLeaveReadyAudioID());
    } else if (!m_audioReference.IsPlaying()) {
        m_audioReference.Play(general.AbilityStartReadyAudioID());
    }
}

void HUDGeneralAbilityButton::ShowFills(const GeneralUnit& general) {
    const float total = general.AbilityTotalChargeTime().FloatValue();
    const float remaining = general.AbilityChargeTimeRemainingInterpolated();
    const bool charging = total > 0 && remaining > 0;
    // The fill stays a little behind, so that it jumps to full when the charge is complete.
    const float behind = 1.5f * general.AbilityChargePercent().FloatValue();
    auto& look = *m_buttonMaterialController;
    look.CooldownReveal = charging ? 1 - Fraction(behind + remaining, total) : 1;
    look.ResourceReveal = charging ? 1
                                   : Fraction(m_player->Deck()->ResourceBar()->AvailableInterpolated(),
                                              general.AbilityCost().FloatValue());
    if (!m_buttonStateAnimator) return;
    m_buttonStateAnimator->SetBool("Cooldown", charging);
    m_buttonStateAnimator->SetBool("OutOfResources", look.ResourceReveal < 1);
}

void HUDGeneralWounds::Describe(engine::TypeBuilder<HUDGeneralWounds>& type) {
    type.Class<engine::Component>("HUDGeneralWounds");
    ENGINE_FIELDS(m_tweener, m_woundsFill, m_woundsBlocks_RightToLeft, m_woundCounterGraphicsTweeners,
                  m_woundCounterText, m_woundTriggerParticles);
}

void HUDGeneralWounds::Init(Player& player) {
    m_player = player;
    RefreshText();
}

void HUDGeneralWounds::RefreshText() {
    const GeneralUnit* const general = m_player ? m_player->GetGeneralUnit() : nullptr;
    m_woundCounterText->SetText(std::to_string(general ? general->RemainingWoundsCount() : GeneralUnit::c_maxWounds));
}

void HUDGeneralWounds::TriggerWoundAnim(int woundIdx) {
    const int block = m_woundsBlocks_RightToLeft ? woundIdx - 1 : GeneralUnit::c_maxWounds - woundIdx;
    if (block >= 0 && block < std::ssize(m_tweener)) m_tweener[block]->Play(Tweener::Direction::Forward);
    if (m_woundCounterGraphicsTweeners) m_woundCounterGraphicsTweeners->Play(Tweener::Direction::Forward);
    if (m_woundTriggerParticles) m_woundTriggerParticles->Play();
    RefreshText();
}

void HUDGeneralWounds::SetHealth(float healthPercent) {
    for (int i = 0; i < GeneralUnit::c_maxWounds; ++i) {
        const int image = m_woundsBlocks_RightToLeft ? 3 - i : i;
        if (image < std::ssize(m_woundsFill))
            m_woundsFill[image]->SetFillAmount(Clamp01(healthPercent * 4 - static_cast<float>(i)));
    }
}
