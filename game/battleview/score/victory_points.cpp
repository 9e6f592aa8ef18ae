/*
 * Shows a side's victory points: a change of score sends a point flying from the damaged unit's
 * health bar to its slot, and the slots fill when it has landed. OnScoreChanged picks out the
 * side's own messages, ShowScore takes a point from the pool, and a routine waits for it before
 * UpdateVictoryPointCount sets the sprites. The flying point counts down its own life and goes
 * back to the pool by itself. Init has to run first, since it sets the faction and starts the
 * listening.
 */
#include "game/battleview/score/victory_points.h"

#include <algorithm>
#include <utility>
#include "game/sim/host/battle_presentation.h"

#include "engine/canvas/canvas.h"
#include "engine/shown/motion/animator.h"
#include "engine/time/clock.h"
#include "game/audio/playback/audio_controller.h"
#include "game/battleview/bars/health_bar.h"
#include "game/battleview/hud/hud.h"
#include "game/battleview/hud_parts.h"
#include "game/core/messages/messaging.h"
#include "game/core/pools/pool_manager.h"
#include "game/match/flow/match_messages.h"
#include "game/match/surroundings/match_services.h"
#include "game/sim/entities/entity.h"
#include "game/widgets/parts.h"

// m_positionLerp is registered beside the settings so that the animation can drive it. The methods
// here only ever set it back to 0.
void HUDAnimatedVictoryPoint::Describe(engine::TypeBuilder<HUDAnimatedVictoryPoint>& type) {
    type.Class<QM::Poolable>("HUDAnimatedVictoryPoint");
    ENGINE_FIELDS(m_positionLerp, m_extraHighlighting, m_animClip, m_audioOnStart, m_audioForBar,
                  m_timeBetweenBarAudioAndEnd);
}

void HUDAnimatedVictoryPoint::Play(const engine::Transform* startTransform, engine::Transform* endTransform,
                                   int newScore, bool extraHighlighting) {
    // Of the canvas corners, 0 is the bottom left and 2 the top right.
    const auto corners =
        engine::RectTransform::Of(sceneObject().GetComponentAbove<engine::CanvasScaler>()->sceneObject())
            ->WorldCorners();
    m_startPos = startTransform ? startTransform->Position() : corners[0];
    m_midPos = CalcMiddlePos(corners[0], corners[2], m_startPos);
    // Only the fallback. While there is an end transform, UpdatePosition reads its place anew each
    // time, so the point still meets a slot that moves during the flight.
    m_endPos = corners[2];
    m_endPosTransform = endTransform;
    // A pooled point still stands where its last flight ended. It is put at the new start at once,
    // which needs the three positions above, or it could be seen at the old place until
    // OnLateUpdate.
    m_positionLerp = 0;
    UpdatePosition();
    SetExtraHighlightingActive(extraHighlighting);
    // From here on IsPlaying is true. The clip has to be set, but the animator below is optional:
    // without one the time still runs out and the point still returns to the pool.
    m_timeLeft = m_animClip->Length();
    m_score = newScore;
    m_barAudioPlayed = false;
    if (auto* const animator = GetComponent<engine::Animator>()) animator->SetTrigger("Activate");
    AudioController::Play(m_audioOnStart);
}

void HUDAnimatedVictoryPoint::SetExtraHighlightingActive(bool active) {
    for (const engine::Ref<engine::SceneObject>& highlight : m_extraHighlighting) ShowPart(highlight, active);
}

// Works in fractions of the screen, so the bend looks alike at any resolution. The middle keeps
// the start's x, held 7.5% away from the sides, and lies 10% higher, held between 30% and 70%. A
// start at (0.5, 0.45) gives (0.5, 0.55), and the bottom left corner gives (0.075, 0.3). A start
// at a height of 0.9 is moved down to 0.8 and then held at 0.7.
engine::Vec3 HUDAnimatedVictoryPoint::CalcMiddlePos(engine::Vec3 botLeft, engine::Vec3 topRight,
                                                    engine::Vec3 startPos) {
    const float x = std::clamp(Fraction(startPos.x - botLeft.x, topRight.x - botLeft.x), 0.075f, 0.925f);
    const float height = Fraction(startPos.y - botLeft.y, topRight.y - botLeft.y);
    const float y = std::clamp(height + (height < 0.8f ? 0.1f : -0.1f), 0.3f, 0.7f);
    return {engine::Lerp(botLeft.x, topRight.x, x), engine::Lerp(botLeft.y, topRight.y, y), botLeft.z};
}

// Two straight legs that share the range evenly: 0.25 is halfway to the middle, 0.5 is the middle,
// and 0.75 is halfway from there to the end. The clamp keeps a clip that overshoots from carrying
// the point past either end.
void HUDAnimatedVictoryPoint::UpdatePosition() {
    const engine::Vec3 end = m_endPosTransform ? m_endPosTransform->Position() : m_endPos;
    const float halves = 2 * Clamp01(m_positionLerp);
    transform().SetPosition(halves <= 1 ? engine::Lerp(m_startPos, m_midPos, halves)
                                        : engine::Lerp(m_midPos, end, halves - 1));
}

void HUDAnimatedVictoryPoint::OnUpdate() {
    // Stops a point whose time is up from being returned to the pool a second time.
    if (!IsPlaying()) return;
    m_timeLeft -= engine::Clock::DeltaTime();
    // The flag is only exchanged once the time condition holds, so the sound plays once per
    // flight. With a clip of 2 seconds and a lead of 0.5 it comes after 1.5 seconds. A long frame
    // that jumps straight to the end still plays it, because the return to the pool comes after.
    if (m_timeLeft <= m_timeBetweenBarAudioAndEnd && !std::exchange(m_barAudioPlayed, true))
        PlayPitched(m_audioForBar, m_score);
    if (!IsPlaying()) QM::PoolManager::ReturnToPool(&sceneObject());
}

void HUDVictoryPoints::Describe(engine::TypeBuilder<HUDVictoryPoints>& type) {
    type.Class<engine::Component>("HUDVictoryPoints");
    ENGINE_FIELDS(m_nameLabel, m_guildLabel, m_victoryPointSlots, m_filledSprite, m_emptySprite,
                  m_animatedVictoryPointTemplate);
}

void HUDVictoryPoints::Init(Player& player) {
    m_faction = player.Faction();
    SetPlainText(*m_nameLabel, player.DisplayName());
    SetPlainText(*m_guildLabel, player.GuildName());
    ShowPart(m_animatedVictoryPointTemplate, false);
    m_listening.To(Messages::OnScoreChanged, this, &HUDVictoryPoints::OnScoreChanged);
    // Paints the slots for the first time. The count never falls, so this cannot take away points
    // that are already shown.
    UpdateVictoryPointCount(0);
}

void HUDVictoryPoints::ExchangeColors(HUDVictoryPoints& other) {
    ExchangeSideColors(sceneObject(), other.sceneObject());
    // The sprites have to change hands too, because UpdateVictoryPointCount paints from them and
    // would bring back the old look at the next point.
    std::swap(m_filledSprite, other.m_filledSprite);
    std::swap(m_emptySprite, other.m_emptySprite);
}

void HUDVictoryPoints::OnDestroyed() {
    // The handler is bound to this component, so no message may reach it after its end.
    m_listening.Stop();
}

void HUDVictoryPoints::UpdateVictoryPointCount(int points) {
    // Flights can overlap and land out of order. If 3 is already shown when the flight for 2
    // lands, 3 stays. A count beyond the number of slots simply fills them all.
    m_shownPoints = std::max(m_shownPoints, points);
    for (int i = 0; i < std::ssize(m_victoryPointSlots); ++i)
        m_victoryPointSlots[i]->SetSprite(i < m_shownPoints ? m_filledSprite : m_emptySprite);
}

void HUDVictoryPoints::OnScoreChanged(EntityFaction faction, int newScore, LockstepEntityReference* entityDamaged) {
    // The message carries the faction because each side listens to the same one. ShowScore uses
    // the HUD without a check, so its absence has to end the matter here.
    if (faction != m_faction || !HUD::Instance()) return;
    // The lambda borrows the parameters by reference, so it must not run after this method has
    // returned.
    Present([&] {
        const LockstepEntity* const damaged =
            entityDamaged && entityDamaged->IsValid() ? entityDamaged->Entity() : nullptr;
        HUDHealthBar* const bar = HUD::Instance()->HealthBarManager().HealthBarOf(damaged);
        // Without a health bar the marker is null, and the point then starts from the bottom left.
        ShowScore(newScore, bar ? bar->TurnOffCurrentVictoryPoint() : nullptr);
    });
}

void HUDVictoryPoints::ShowScore(int newScore, const engine::Transform* marker) {
    // Without a template, during the cinematic or while this object is inactive there is no
    // flight, and the slots are set at once so that the score is not lost.
    const bool inCinematic = HUD::Instance()->CurrentState() == HUDState::GeneralAbilityCinematic;
    if (!m_animatedVictoryPointTemplate || inCinematic || !sceneObject().IsActiveInHierarchy())
        return UpdateVictoryPointCount(newScore);
    // Score 1 belongs to slot 0. With three slots, a score of 0 or 4 has none, and its point flies
    // to the top right.
    const bool hasSlot = newScore >= 1 && newScore <= std::ssize(m_victoryPointSlots);
    HUDAnimatedVictoryPoint& point = TakeFromPool(*m_animatedVictoryPointTemplate, sceneObject());
    point.transform().SetLocalRotation({});
    // The exchange spends the highlighting on this one flight, and the next goes without it unless
    // it is asked for again.
    point.Play(marker, hasSlot ? &m_victoryPointSlots[newScore - 1]->transform() : nullptr, newScore,
               std::exchange(m_useExtraHighlighting, false));
    m_cachedAnimatedVictoryPoint = point;
    StartRoutine(ShowWhenLanded(point, newScore));
}

// Looks once per frame. The wait also ends if the reference becomes empty, so the score is shown
// even when the point is gone before it lands.
engine::Routine HUDVictoryPoints::ShowWhenLanded(engine::Ref<HUDAnimatedVictoryPoint> point, int score) {
    while (point && point->IsPlaying()) co_await engine::NextFrame{};
    UpdateVictoryPointCount(score);
}

void HUDVictoryPoints::OnVictoryPointExtraHighlighting(bool active) {
    m_useExtraHighlighting = true;
    if (!active && m_cachedAnimatedVictoryPoint) m_cachedAnimatedVictoryPoint->SetExtraHighlightingActive(false);
}

// In the order of the slots, so index 0 is the place of the first point. The pointers are borrowed
// and are valid only as long as the slots are.
std::vector<engine::RectTransform*> HUDVictoryPoints::GetVictoryPointTransforms() const {
    std::vector<engine::RectTransform*> places;
    for (const engine::Ref<engine::Image>& slot : m_victoryPointSlots)
        places.push_back(engine::RectTransform::Of(slot->sceneObject()));
    return places;
}

void HUDVictoryPoints::ToggleVictoryPointSlots(bool slotsActive) {
    for (const engine::Ref<engine::Image>& slot : m_victoryPointSlots) ShowPart(slot, slotsActive);
}

void HUDVictoryPoints::ToggleNamesVisisble(bool isActive) {
    ShowPart(m_nameLabel, isActive);
    ShowPart(m_guildLabel, isActive);
}
