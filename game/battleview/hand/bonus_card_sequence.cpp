#include "game/battleview/hand/bonus_card_sequence.h"

#include <algorithm>
#include <utility>

#include "game/audio/playback/audio_controller.h"
#include "game/battleview/hud_parts.h"

void HUDBonusCardSequence::Describe(engine::TypeBuilder<HUDBonusCardSequence>& type) {
    type.Class<engine::Component>("HUDBonusCardSequence");
    ENGINE_FIELDS(m_playableDirector, m_animatedCardRoot, m_card, m_bezierCurve, m_progressCurve, m_audioOnPlay);
}

void HUDBonusCardSequence::Play(PlayerDeck& deck, const std::string& unitId) {
    m_deck = deck;
    m_cardShown = false;
    m_startTimer.reset();
    m_animatedCardRoot->SetActive(true);
    m_playableDirector->SetEnabled(true);
    Scrub(*m_playableDirector, 0);
    m_bezierCurve->SetSingleObjectProgress(0);
    m_bezierCurve->SetEnabledState(true);
    m_card->ShowUnit(unitId);
    m_card->SetCost(0);
    m_unitAudioAbilityVO = unitId + "_VO_Riftdoor";
    AudioController::Play(m_audioOnPlay);
}

void HUDBonusCardSequence::OnUpdate() {
    if (!IsPlaying()) return;
    const float timer = EntityAs<PlayerDeck>(m_deck)->BonusCardActivationTimer();
    if (!m_startTimer) m_startTimer = std::max(0.1f, timer);
    const float progress = Clamp01(1 - timer / *m_startTimer);
    Scrub(*m_playableDirector, progress);
    m_bezierCurve->SetSingleObjectProgress(m_progressCurve.Evaluate(progress));
    if (progress >= 0.5f && !std::exchange(m_cardShown, true)) {
        Messaging::Dispatch(Messages::OnRiftdoorCardShown, "");
        AudioController::Play(m_unitAudioAbilityVO);
    }
    if (progress >= 1) Stop();
}

void HUDBonusCardSequence::Stop() {
    m_deck.Clear();
    m_playableDirector->SetEnabled(false);
    m_playableDirector->SetTime(0);
    m_animatedCardRoot->SetActive(false);
}

void HUDBurnCard::Describe(engine::TypeBuilder<HUDBurnCard>& type) {
    type.Class<engine::Component>("HUDBurnCard");
    ENGINE_FIELDS(m_animator, m_cardSprite);
}

void HUDBurnCard::Show(engine::Ref<engine::Sprite> sprite) {
    m_cardSprite->SetSprite(sprite);
    sceneObject().IsActiveInHierarchy() ? m_animator->SetTrigger("Restart") : sceneObject().SetActive(true);
}
