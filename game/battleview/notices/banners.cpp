/*
 * Runs the notices for a general's ability and for extra power. For an ability, the list picks the
 * panel of the side concerned, and that panel fills its texts, plays its timeline and hides itself
 * at the end. For extra power, a message starts the animator and the sound, an animation event
 * brings in the effect, and the notice closes once the animator's flag is down. The lightning is
 * placed anew on every update in between.
 */
#include "game/battleview/notices/banners.h"

#include <numbers>
#include "game/sim/host/battle_presentation.h"

#include "engine/base/math.h"
#include "game/audio/playback/audio_controller.h"
#include "game/battleview/hud_parts.h"
#include "game/core/messages/messaging.h"
#include "game/core/text/text.h"
#include "game/match/flow/match_messages.h"
#include "game/player/catalogue/unit_definition.h"
#include "game/units/kinds/general_unit.h"
#include "game/widgets/parts.h"

void HUDAbilityWarning::Describe(engine::TypeBuilder<HUDAbilityWarning>& type) {
    type.Class<engine::Component>("HUDAbilityWarning");
    ENGINE_FIELDS(m_playableDirector, m_unitUsesText, m_abilityText);
}

void HUDAbilityWarning::Trigger(const Player& plr) {
    const GeneralUnit* const general = plr.GetGeneralUnit();
    const UnitDefinition* const definition = general ? general->GetUnitDefinition() : nullptr;
    // Without a general or its definition there is nothing to name, so the panel is left as it
    // was.
    if (!definition) return;
    // Init leaves the panel hidden, and a hidden object gets no updates, so it must be active for
    // OnUpdate to find the end of the timeline.
    sceneObject().SetActive(true);
    m_unitUsesText->SetText(QM::Text::GetFormatted("STR_GENERAL_USES", definition->UnitName()));
    m_abilityText->SetText(definition->AbilityName() + "!");  // its style is in capitals
    PlayFromStart(*m_playableDirector);
}

void HUDAbilityWarning::OnUpdate() {
    // Relies on the timeline keeping its time at the end; one that jumps back to 0 would leave the
    // notice up.
    if (m_playableDirector->Time() >= m_playableDirector->Duration()) sceneObject().SetActive(false);
}

void HUDAbilityWarnings::Describe(engine::TypeBuilder<HUDAbilityWarnings>& type) {
    type.Class<engine::Component>("HUDAbilityWarnings");
    ENGINE_FIELDS(m_playerWarnings);
}

void HUDAbilityWarnings::Init() {
    for (const auto& warning : m_playerWarnings) ShowPart(warning, false);
}

void HUDAbilityWarnings::Trigger(const Player& plr) {
    // Slot 0 is the local player's on an ordinary device (true != false). On the mirrored one the
    // local player gets slot 1 (true != true) and the opponent slot 0.
    const std::size_t side = plr.IsLocalPlayer() != IsMirroredDevice() ? 0 : 1;
    if (side < m_playerWarnings.size()) m_playerWarnings[side]->Trigger(plr);
}

void HUDExtraPowerController::Describe(engine::TypeBuilder<HUDExtraPowerController>& type) {
    type.Class<engine::Component>("HUDExtraPowerController");
    ENGINE_FIELDS(m_extraPowerMessage, m_extraPowerEffect, m_extraPowerAnimator, m_extraPowerEventDispatcher,
                  m_extraPowerEventDispatcherKey, m_extraPowerEffectAnimation, m_lightning, m_lightningStartPoint,
                  m_lightningEndPoint, m_audioToPlay);
}

void HUDExtraPowerController::OnCreated() {
    // Listening starts at creation, so a grant can arrive before OnStarted has run. It stops in
    // OnDestroyed, so no message reaches a destroyed object.
    m_listening.To(Messages::OnExtraPowerGranted, this, &HUDExtraPowerController::OnExtraPowerGranted);
}

void HUDExtraPowerController::OnDestroyed() {
    m_listening.Stop();
}

void HUDExtraPowerController::OnStarted() {
    // A notice that has already been triggered must not be hidden by the late start.
    if (!m_triggered) ShowMessage(false);
    m_extraPowerEffect->SetActive(false);
    m_extraPowerEventDispatcher->AddEventListener(
        AnimationEventDispatcher::Callback(this, &HUDExtraPowerController::OnLightningEffectFinished),
        m_extraPowerEventDispatcherKey);
}

void HUDExtraPowerController::OnExtraPowerGranted() {
    // The closure keeps a bare pointer to this controller, which must still exist when the closure
    // runs.
    Present([this] {
        ShowMessage(true);
        PlaceLightning();
        // Nothing in this class lowers the flag again; OnUpdate takes its fall as the end of the
        // animation.
        m_extraPowerAnimator->SetBool("AnimRunning", true);
        AudioController::Play(m_audioToPlay);
    });
}

void HUDExtraPowerController::ShowMessage(bool shown) {
    m_triggered = shown;
    m_extraPowerMessage->SetActive(shown);
    m_extraPowerAnimator->SetEnabled(shown);
}

void HUDExtraPowerController::OnLightningEffectFinished() {
    m_extraPowerEffect->SetActive(true);
    m_extraPowerEffectAnimation->Play();
}

void HUDExtraPowerController::OnUpdate() {
    if (!m_triggered) return;
    // Repeated on every update, so the lightning follows if its end points move.
    PlaceLightning();
    if (!m_extraPowerAnimator->GetBool("AnimRunning")) ShowMessage(false);
}

void HUDExtraPowerController::PlaceLightning() {
    const engine::Vec3 start = m_lightningStartPoint->Position();
    const engine::Vec3 way = m_lightningEndPoint->Position() - start;
    const engine::Vec3 place = m_lightning->Position();
    // Only x moves, to the middle: a start of 100 and a way of -40 give 80. Height and depth stay
    // as they were.
    m_lightning->SetPosition({start.x + way.x / 2, place.y, place.z});
    // Turns the upward axis towards the end point. A way straight up gives 0 degrees, (-3, 3)
    // gives 45 and (3, 0) gives -90.
    m_lightning->SetRotation(engine::Quat::Euler({0, 0, std::atan2(-way.x, way.y) * 180 / std::numbers::pi_v<float>}));
}
