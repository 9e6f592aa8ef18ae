/*
 * Gives a rune its sprite and the name of its sound, then lights it if it is still dark; Assign
 * has to come before Show, which plays that sound.
 */
#include "game/meta/quests/ui/achievements/achievement_rune_slot.h"

#include "game/audio/playback/audio_controller.h"

void AchievementRuneSlot::Describe(engine::TypeBuilder<AchievementRuneSlot>& type) {
    type.Class<engine::Component>("AchievementRuneSlot");
    ENGINE_FIELDS(m_iconImage, m_revealTweeners, m_revealParticleSystem);
}

void AchievementRuneSlot::Assign(engine::Ref<engine::Sprite> sprite, int suffix) {
    m_iconImage->SetSprite(sprite);
    // The suffix counts from 0 and the sounds from 1, so suffix 0 gives "Achievement_Emblem1".
    m_audioOnReveal = c_achievementAudioPrefix + std::to_string(suffix + 1);
}

void AchievementRuneSlot::Show(bool withEffects) {
    // Populating again calls this for runes already lit; leaving here keeps their effects from
    // playing twice.
    if (m_iconImage->sceneObject().IsActive()) return;
    m_iconImage->sceneObject().SetActive(true);
    if (!withEffects) return;
    if (m_revealTweeners) m_revealTweeners->Play(ITweenable::Direction::Forward);
    if (m_revealParticleSystem) m_revealParticleSystem->Play();
    AudioController::Play(m_audioOnReveal);
}
