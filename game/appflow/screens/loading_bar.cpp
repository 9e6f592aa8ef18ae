/*
 * Lights the bar's segments by the opponent's loading progress, and reveals the bar once a
 * multiplayer wait has lasted c_revealTime. Init has to supply both players first; until then
 * OnUpdate returns at once.
 */
#include "game/appflow/screens/loading_bar.h"

#include "engine/time/clock.h"
#include "game/match/flow/game_manager.h"

void LoadingBar::Describe(engine::TypeBuilder<LoadingBar>& type) {
    type.Class<engine::Component>("LoadingBar");
    ENGINE_FIELDS(m_segments, m_emptySegment, m_litSegment, m_showTweener, m_rootObject);
}

void LoadingBar::Init() {
    m_player = GameManager::Instance()->GetLocalPlayer();
    m_opponent = GameManager::Instance()->GetRemotePlayer();
    m_revealTimer = c_revealTime;
    LightSegments();
}

void LoadingBar::OnUpdate() {
    if (!m_player || !m_opponent || !LockstepManager::Instance()->IsMultiplayer()) return;
    if (m_player->LoadingProgress() <= static_cast<int>(GameManager::LoadingProgress::InitDone)) return;

    LightSegments();
    // At or below zero the bar has already been revealed, so the tween starts once for each Init.
    if (m_revealTimer <= 0) return;
    m_revealTimer -= engine::Clock::UnscaledDeltaTime();
    if (m_revealTimer > 0) return;
    m_rootObject->SetActive(true);
    m_showTweener->Play(Tweener::Direction::Forward);
}

void LoadingBar::LightSegments() {
    // With a progress of 2 and four segments, toLight is compared as 2, 1, 0, -1: two are lit, two
    // stay empty.
    int toLight = m_opponent ? m_opponent->LoadingProgress() : 0;
    for (const engine::Ref<engine::Image>& segment : m_segments) {
        segment->SetSprite(toLight-- > 0 ? m_litSegment : m_emptySegment);
    }
}
