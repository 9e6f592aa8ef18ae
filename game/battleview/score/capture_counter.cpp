/*
 * Shows a side's captures at the gate as a number on a card, with sparkles that fly from the
 * capturing unit to the counter. A progress message starts an Increment routine, which waits for
 * its sparkles and only then raises the displayed number. The counter therefore keeps two counts:
 * the game's latest and the one on show, which lags behind. Reaching the goal plays an activation,
 * after which the number starts over and the next card appears.
 */
#include "game/battleview/score/capture_counter.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <optional>
#include "game/sim/host/battle_presentation.h"

#include "engine/time/clock.h"
#include "game/battleview/hud/hud.h"
#include "game/battleview/hud_parts.h"
#include "game/core/messages/messaging.h"
#include "game/core/pools/pool_manager.h"
#include "game/core/text/text_format.h"
#include "game/match/arena/arena.h"
#include "game/match/flow/game_manager.h"
#include "game/match/players/player_deck.h"

void HUDCaptureSparkles::Describe(engine::TypeBuilder<HUDCaptureSparkles>& type) {
    type.Class<QM::Poolable>("HUDCaptureSparkles");
    ENGINE_FIELDS(m_crownImage, m_particles, m_speedLerpCurve, m_scaleLerpCurve, m_bezierComp);
}

// The object comes from a pool, so all that its last flight changed must be set back here,
// including the crown image that was switched off on arrival.
void HUDCaptureSparkles::Init(engine::Vec3 sourcePosInHUDWorldSpace, engine::Vec3 targetPosInHUDWorldSpace,
                              int playerIdx) {
    m_curvePosition = 0;
    m_lerpDuration = GameManager::Instance()->GetPlayer(playerIdx)->Deck()->BonusCardSparkleTime().FloatValue();
    transform().SetPosition(sourcePosInHUDWorldSpace);
    // Only the two ends are given; the middle point is passed as empty.
    m_bezierComp->SetPositions(
        std::array<std::optional<engine::Vec3>, 3>{sourcePosInHUDWorldSpace, std::nullopt, targetPosInHUDWorldSpace});
    m_bezierComp->SetSingleObjectProgress(0);
    m_bezierComp->SetEnabledState(true);
    m_crownImage->SetEnabled(true);
}

void HUDCaptureSparkles::OnUpdate() {
    // Each frame adds its share of the flight: 0.02 seconds of 0.5 adds 0.04. The clamp stops it
    // at 1.
    m_curvePosition = Clamp01(m_curvePosition + Fraction(engine::Clock::UnscaledDeltaTime(), m_lerpDuration));
    // On arrival the progress is set to exactly 1, whatever the speed curve ends with.
    m_bezierComp->SetSingleObjectProgress(IsComplete() ? 1 : m_speedLerpCurve.Evaluate(m_curvePosition));
    m_crownImage->transform().SetLocalScale(Uniform(m_scaleLerpCurve.Evaluate(m_curvePosition)));
    if (!IsComplete()) return;
    m_crownImage->SetEnabled(false);
    // The crown is already hidden, but the object stays out of the pool until its particles have
    // died, so the trail isn't cut off.
    if (std::ranges::none_of(m_particles, [](const auto& particles) { return particles->IsAlive(); }))
        QM::PoolManager::ReturnToPool(&sceneObject());
}

void HUDCaptureCounter::Describe(engine::TypeBuilder<HUDCaptureCounter>& type) {
    type.Class<engine::Component>("HUDCaptureCounter");
    ENGINE_FIELDS(m_player, m_card, m_captureCountText, m_textColor, m_sparklesTemplate, m_cardBrightness,
                  m_sparklesTarget, m_playableDirector, m_timelineIncrement, m_timelineActivate, m_audioOnIncrementAlly,
                  m_audioOnIncrementEnemy, m_audioOnSparkleAlly, m_audioOnSparkleEnemy, m_audioOnReachCounter);
}

void HUDCaptureCounter::OnUpdate() {
    // A negative index means that Init hasn't succeeded yet, so it is tried again each frame. In a
    // match without capture points the counter removes itself.
    if (m_playerIdx < 0) {
        if (!MatchConfig().m_capturePointsEnabled) return engine::Destroy(&sceneObject());
        Init();
    }
    // Applied every frame, so a change of m_cardBrightness shows at once, whoever makes it.
    if (m_saturation) m_saturation->SetSaturation(Clamp01(m_cardBrightness));
}

void HUDCaptureCounter::Init() {
    m_capturePoint =
        GameManager::Instance()->GetArena() ? GameManager::Instance()->GetArena()->GetRiftdoorCapturePoint() : nullptr;
    // Returns with m_playerIdx still negative, which is what brings on the next try.
    if (!m_capturePoint || !GameManager::Instance()->HasSimulationStarted()) return;
    // Must precede RefreshCardArt, which applies the saturation only if it is already known.
    m_saturation = m_card->GetComponent<RecursiveSaturation>();
    m_playerIdx = SidePlayer(m_player == Player::Local)->PlayerIdx();
    m_displayedCount = m_capturePoint->StartingCaptureCount();
    m_captureGoal = m_capturePoint->CaptureThreshold();
    RefreshCounter();
    RefreshCardArt();
    // Reached only by the try that succeeds, so the handlers are registered once.
    m_listening.To(CardMessage(), this, &HUDCaptureCounter::OnBeginCardAnim);
    m_listening.To(Messages::OnPointCaptureProgressChange, this, &HUDCaptureCounter::RiftdoorUpdated);
}

void HUDCaptureCounter::OnDestroyed() {
    // The handlers are bound to this object and must not be called once it is gone.
    m_listening.Stop();
}

// Its own activate timeline sends it.
const char* HUDCaptureCounter::CardMessage() const {
    return m_player == Player::Local ? "OnTL_Riftdoor_BeginCardAnim_Local" : "OnTL_Riftdoor_BeginCardAnim_Remote";
}

void HUDCaptureCounter::RiftdoorUpdated(int playerIdx, CapturePoint* point) {
    if (!HUD::Instance()) return;
    Present([&] {
        // An award to the other side takes the card that was shown here.
        if (playerIdx != m_playerIdx) {
            // The picture stays while this card is being played or its activation runs;
            // EndActivation refreshes it later.
            if (!m_onPlayCardSequence && !m_activateTimelinePlaying) RefreshCardArt();
            return;
        }
        const int count = point->GetCurrentCaptureProgress(playerIdx);
        // A fall from a positive count to 0 is a reset and not a capture, so it only redraws the
        // text and starts no sparkles.
        const bool released = std::exchange(m_captureCount, count) > 0 && count == 0;
        // The exchange stores the new goal and compares the old one, so the card is redrawn only
        // when the goal has changed.
        if (std::exchange(m_captureGoal, point->CaptureThreshold()) != point->CaptureThreshold()) RefreshCardArt();
        if (released) return RefreshCounter();
        HUD::Instance()->StartRoutine(Increment(this));
    });
}

// On the HUD's object: it goes on while the counter is out of sight.
engine::Routine HUDCaptureCounter::Increment(engine::Ref<HUDCaptureCounter> self) {
    const bool ally = self->m_player == Player::Local;
    self->PlayAudioWithPitchChange(ally ? self->m_audioOnIncrementAlly : self->m_audioOnIncrementEnemy);
    self->PlayAudioWithPitchChange(ally ? self->m_audioOnSparkleAlly : self->m_audioOnSparkleEnemy);
    // Without a position for the capturing unit there are no sparkles, and half a second passes
    // instead.
    if (engine::Vec3 from; self->m_capturePoint->GetCaptureUnitWorldPos(from, self->m_playerIdx)) {
        const engine::Ref<HUDCaptureSparkles> sparkles =
            TakeFromPool(*self->m_sparklesTemplate, *self->sceneObject().Parent());
        sparkles->Init(from, self->m_sparklesTarget->Position(), self->m_playerIdx);
        while (sparkles && !sparkles->IsComplete()) co_await engine::NextFrame{};
    } else {
        co_await engine::Seconds{0.5f};
    }
    // The counter may have been destroyed during the wait, so the reference is tested before use.
    // Only the call that started the activation goes on to wait for its timeline and end it.
    if (!self || !self->CountOne()) co_return;
    co_await engine::Seconds{static_cast<float>(self->m_playableDirector->Duration())};
    if (self) self->EndActivation();
}

bool HUDCaptureCounter::CountOne() {
    PlayAudioWithPitchChange(m_audioOnReachCounter);
    // Wraps round when captures arrive during an activation: with a goal of 4, the count goes from
    // 4 to 5 and becomes 1.
    if (++m_displayedCount > m_captureGoal && m_captureGoal > 0) m_displayedCount %= m_captureGoal;
    m_cardBrightness = Fraction(static_cast<float>(m_displayedCount), static_cast<float>(m_captureGoal));
    // The new count is kept, but the text and the timeline are left to the running activation.
    if (m_activateTimelinePlaying) return false;
    m_activateTimelinePlaying = m_displayedCount >= m_captureGoal;
    RefreshCounter();
    PlayTimeline(m_activateTimelinePlaying ? m_timelineActivate : m_timelineIncrement);
    return m_activateTimelinePlaying;
}

void HUDCaptureCounter::EndActivation() {
    m_activateTimelinePlaying = false;
    // A count still at 4 of 4 drops to 0. One that has wrapped to 1 in the meantime is below the
    // goal and stays.
    if (m_displayedCount >= m_captureGoal) m_displayedCount -= m_captureGoal;
    m_cardBrightness = Fraction(static_cast<float>(m_displayedCount), static_cast<float>(m_captureGoal));
    RefreshCounter();
    RefreshCardArt();
}

void HUDCaptureCounter::RefreshCounter() {
    const engine::Color32 c = ToColor32(m_textColor);
    // Two hex digits for each channel: 255, 128, 0, 255 gives FF8000FF. Only the slash and the
    // goal take this colour; the count keeps the label's own.
    const std::string color = QM::Format("{0:X2}{1:X2}{2:X2}{3:X2}", int{c.r}, int{c.g}, int{c.b}, int{c.a});
    m_captureCountText->SetText(QM::Format("{0}<color=#{1}>/{2}</color>", m_displayedCount, color, m_captureGoal));
}

void HUDCaptureCounter::RefreshCardArt() {
    const GameManager::RiftdoorBonusCard* const next =
        m_capturePoint ? m_capturePoint->GetNextRiftdoorBonusCard() : nullptr;
    // With no next card the last picture stays.
    if (!next) return;
    m_card->ShowUnit(next->m_unitId);
    m_card->SetCost(0);
    if (!m_saturation) return;
    // The saturation is gathered and applied again after ShowUnit, so that it also covers the new
    // picture.
    m_saturation->Recache();
    m_saturation->ForceApply();
}

void HUDCaptureCounter::PlayTimeline(const engine::Ref<engine::Timeline>& timeline) {
    m_playableDirector->SetAsset(timeline);
    PlayFromStart(*m_playableDirector);
}

void HUDCaptureCounter::PlayAudioWithPitchChange(const std::string& audioId) const {
    // The pitch follows the game's latest count and not the displayed one, which may still be
    // behind.
    PlayPitched(audioId, std::abs(m_captureCount));
}
