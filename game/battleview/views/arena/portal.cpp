/*
 * Drives the portal's timelines and colour from the match's messages, and opens gates. A capture
 * or a new owner picks a timeline by the side's shown colour; the PortalColorController beside
 * each timeline supplies a colour and a weight, which OnUpdate blends over the neutral colour and
 * writes to the renderers. The gate component is separate: it plays its clip at the start of
 * gameplay, at a tutorial event, or at either.
 */
#include "game/battleview/views/arena/portal.h"

#include <algorithm>

#include "game/ar/session/ar_view.h"
#include "game/match/arena/capture_point.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_messages.h"
#include "game/match/players/player.h"
#include "game/match/surroundings/match_services.h"
#include "game/sim/host/battle_presentation.h"

namespace {

// At one table a side has the same colour on both devices.
bool IsShownAsFriend(const Player* player) {
    const GameManager& match = *GameManager::Instance();
    const bool isOtherDevice = match.IsBluetoothArMatch() && !match.IsArHost();
    // The comparison is turned round only on the device that isn't the host of a Bluetooth match:
    // there the local player gives true != true, so false, and the opponent gives true. Everywhere
    // else the local player is the friend.
    return (player == match.GetLocalPlayer()) != isOtherDevice;
}

}  // namespace

void PortalColorController::Describe(engine::TypeBuilder<PortalColorController>& type) {
    type.Class<engine::Component>("PortalColorController");
    ENGINE_FIELDS(m_targetColor, m_weight);
}

void PortalRuneVisualManager::Describe(engine::TypeBuilder<PortalRuneVisualManager>& type) {
    type.Class<engine::Component>("PortalRuneVisualManager");
    ENGINE_FIELDS(m_colorThemedMeshRenderers, m_neutralPortalColor, m_portalTimelineForFriendlyRuneActivation,
                  m_portalTimelineForFriendlyFullActivation, m_portalTimelineForEnemyRuneActivation,
                  m_portalTimelineForEnemyFullActivation, m_fullActivationSharedAnimationVFX, m_pointLightsToDisable);
}

void PortalRuneVisualManager::OnStarted() {
    using Self = PortalRuneVisualManager;
    m_listening.To(Messages::OnPointCaptureProgressChange, this, &Self::OnCaptureProgress);
    m_listening.To(Messages::OnPointOwnershipChange, this, &Self::OnOwnershipChange);
    m_listening.To(Messages::OnARFullEnvironmentToggle, this, &Self::DisablePointLights);
    // The callback holds this object, so the token is kept for OnDestroyed to remove it by.
    m_arModeListener = ARView::Instance().OnARModeChanged.Add([this](bool) { DisablePointLights(); });
}

void PortalRuneVisualManager::OnDestroyed() {
    m_listening.Stop();
    ARView::Instance().OnARModeChanged.Remove(m_arModeListener);
}

void PortalRuneVisualManager::OnCaptureProgress(int playerIdx, CapturePoint* point) {
    // The lambda refers to this call's own parameters, so it must have run by the time the call
    // returns.
    Present([&] {
        const float progress = point->GetCurrentCaptureProgressAbsPercent(playerIdx);
        // Both ends are left out: at 0 nothing has been captured, and a full capture belongs to
        // OnOwnershipChange. A progress of 0.5 plays the rune timeline, 1 doesn't.
        if (progress <= 0 || progress >= 1) return;
        const bool friendly = IsShownAsFriend(GameManager::Instance()->GetPlayer(playerIdx));
        const auto& timeline =
            friendly ? m_portalTimelineForFriendlyRuneActivation : m_portalTimelineForEnemyRuneActivation;
        if (timeline) timeline->Play();
    });
}

void PortalRuneVisualManager::OnOwnershipChange(Player* owner) {
    // A point that has lost its owner and gained none plays nothing.
    if (!owner) return;
    Present([&] {
        const bool friendly = IsShownAsFriend(owner);
        const auto& timeline =
            friendly ? m_portalTimelineForFriendlyFullActivation : m_portalTimelineForEnemyFullActivation;
        if (timeline) timeline->Play();
        if (m_fullActivationSharedAnimationVFX) m_fullActivationSharedAnimationVFX->Play();
    });
}

void PortalRuneVisualManager::DisablePointLights() {
    for (const auto& light : m_pointLightsToDisable) {
        if (light) light->SetEnabled(false);
    }
}

void PortalRuneVisualManager::OnUpdate() {
    engine::Color color = m_neutralPortalColor;
    // The order ranks the timelines, as each blend starts from the result of the one before. A
    // full activation at weight 1 covers both rune colours, and at 0.5 it lets half of them
    // through. Of two equal kinds the friendly one comes later and wins.
    for (const auto& timeline : {m_portalTimelineForEnemyRuneActivation, m_portalTimelineForFriendlyRuneActivation,
                                 m_portalTimelineForEnemyFullActivation, m_portalTimelineForFriendlyFullActivation}) {
        const auto* const controller = timeline ? timeline->GetComponent<PortalColorController>() : nullptr;
        if (controller) color = Lerp(color, controller->TargetColor(), std::clamp(controller->Weight(), 0.0f, 1.0f));
    }
    // Still empty at the first update, so the materials are written then, and after that only when
    // the blend has moved.
    if (std::exchange(m_colorThemedMeshColor, color) == color) return;
    for (const auto& renderer : m_colorThemedMeshRenderers) {
        if (engine::Material* const material = renderer ? renderer->OwnMaterial() : nullptr)
            material->SetMainColor(color);
    }
}

void PlayGateOpeningAnimationOnEvent::Describe(engine::TypeBuilder<PlayGateOpeningAnimationOnEvent>& type) {
    type.Class<engine::Component>("PlayGateOpeningAnimationOnEvent");
    ENGINE_FIELDS(m_messageId);
}

void PlayGateOpeningAnimationOnEvent::OnEnabled() {
    using Self = PlayGateOpeningAnimationOnEvent;
    // Decides once per enabling whether the start of gameplay opens this gate. If not, a tutorial
    // event with the right id is the only way left.
    m_opensWithGameplay =
        TutorialProgress::Get().IsLastSetComplete() || !GameManager::Instance()->MatchConfig().m_isFtueMatch;
    if (m_opensWithGameplay) m_listening.To(Messages::OnGameplayStart, this, &Self::Open);
    // Independent of the line above: a gate with an id hears tutorial events even if it also opens
    // with gameplay.
    if (!m_messageId.empty()) m_listening.To(Messages::OnTutorialDrivenEvent, this, &Self::OnTutorialEvent);
}

void PlayGateOpeningAnimationOnEvent::OnDisabled() {
    // Pairs with OnEnabled, which would otherwise subscribe a second time when the gate is enabled
    // again.
    m_listening.Stop();
}

void PlayGateOpeningAnimationOnEvent::Open() {
    if (auto* const clips = GetComponent<engine::ClipPlayer>()) clips->Play();
}

void PlayGateOpeningAnimationOnEvent::OnTutorialEvent(const std::string& id) {
    if (id == m_messageId) Open();
}
