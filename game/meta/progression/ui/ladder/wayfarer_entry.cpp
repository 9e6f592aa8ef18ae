/*
 * Shows the closing stage of the ladder as locked or unlocked, and plays a reveal when it has just
 * been reached. SetUnlockedState sets the colours and glows at once, then either sets the button
 * and overlay itself or leaves them to the Reveal routine.
 */
#include "game/meta/progression/ui/ladder/wayfarer_entry.h"

#include "game/appflow/screens/general_purpose.h"
#include "game/audio/playback/audio_controller.h"
#include "game/meta/progression/ui/dialogs/definitions.h"
#include "game/player/model/player_manager.h"
#include "game/widgets/parts.h"

void WayfarerEntry::Describe(engine::TypeBuilder<WayfarerEntry>& type) {
    type.Class<engine::Component>("WayfarerEntry");
    ENGINE_FIELDS(m_layoutElement, m_overlay, m_tierView, m_particles, m_alphaTweens, m_recursiveSaturation,
                  m_glowOverlays, m_cometInfoButton, m_audioToPlay);
    type.Operation("ShowTierCometInfo", &WayfarerEntry::ShowTierCometInfo);
}

void WayfarerEntry::OnStarted() {
    m_tierView->SetTier(CurrentLadder().NumTiers());
}

void WayfarerEntry::SetUnlockedState(bool unlocked, bool isNewTier) {
    m_recursiveSaturation->SetSaturation(unlocked ? 1 : 0);
    m_recursiveSaturation->ForceApply();
    for (const engine::Ref<engine::SceneObject>& glow : m_glowOverlays) ShowPart(glow, unlocked);
    if (unlocked && isNewTier) {
        // Reveal enables the button only after its effects, so the lines below must not run as
        // well.
        StartRoutine(Reveal());
        return;
    }
    m_cometInfoButton->SetInteractable(unlocked);
    ShowOverlay(unlocked);
}

void WayfarerEntry::ShowOverlay(bool unlocked) {
    // While the player's own new-tier flag is set, the overlay stays as it is.
    if (!PlayerManager::Player().IsNewTier()) ShowPart(m_overlay, !unlocked);
}

engine::Routine WayfarerEntry::Reveal() {
    // Under the loading screen the particles and the sound would be spent unseen.
    co_await engine::Until(&LoadingScreenGeneralPurpose::HasGone);
    for (const engine::Ref<engine::ParticleSystem>& particles : m_particles) {
        if (particles) particles->Play();
    }
    AudioController::Play(m_audioToPlay);
    // Only the first particle system is waited for. An empty list, or a system that goes away
    // meanwhile, ends the wait.
    while (!m_particles.empty() && m_particles.front() && m_particles.front()->IsPlaying())
        co_await engine::NextFrame{};
    for (const engine::Ref<TweenAlpha>& tween : m_alphaTweens) tween->Play(ITweenable::Direction::Forward);
    m_cometInfoButton->SetInteractable(true);
    ShowOverlay(true);
    PlayerManager::Player().SetIsNewTier(false);
}

void WayfarerEntry::ShowTierCometInfo() {
    DialogDefinition_TierGachaDetails(CurrentLadder().NumTiers()).EnqueueNow();
}
