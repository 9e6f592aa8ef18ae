/*
 * Draws a spendable resource as filling segments, a whole number and an overlay, and flies pooled
 * markers across the screen. HUDResourceBar reads the resource in each update, spreads it over its
 * segments and sends messages when the whole number changes. Each segment compares the new fill
 * with its last one to start a pulse at the moment it becomes full. SetResourceBar has to supply a
 * resource first, since OnUpdate does nothing without one.
 */
#include "game/battleview/hand/resource_bar.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "engine/time/clock.h"
#include "game/battleview/hud_parts.h"
#include "game/core/pools/pool_manager.h"
#include "game/match/flow/match_messages.h"
#include "game/widgets/display/effects/mesh_effects.h"
#include "game/widgets/parts.h"

namespace {

constexpr float c_pulseScaleAmount = 0.3f;
constexpr float c_pulseSpeed = 3;

}  // namespace

void HUDResourceBarSegment::Describe(engine::TypeBuilder<HUDResourceBarSegment>& type) {
    type.Class<engine::Component>("HUDResourceBarSegment");
    ENGINE_FIELDS(m_bgImg, m_segmentImgFull, m_segmentImgMasked, m_glowImg, m_outlineImg, m_outlineFTUE,
                  m_maskUOfsEmpty, m_maskUOfsFull);
}

void HUDResourceBarSegment::UpdateSegment(int segmentIdx, float deltaTime, float fillPercent) {
    const float previous = std::exchange(m_prevFillPercent, fillPercent);
    const bool full = fillPercent >= 1;
    const bool filling = fillPercent > 0 && !full;
    // The outline and the background fade in over the first quarter: a fill of 0.1 gives 0.4, and
    // from 0.25 on it is 1.
    const float begun = Clamp01(fillPercent * 4);
    m_segmentImgFull->SetEnabled(full);
    m_segmentImgMasked->SetEnabled(filling);
    m_outlineImg->SetEnabled(filling || (segmentIdx == 0 && !full));
    m_bgImg->SetColor(engine::Lerp(engine::Color{}, engine::Color{0, 0, 0, 1}, begun));
    // An emptied segment drops a running pulse, and ApplyPulse with a timer of 0 hides the glow
    // and puts the scale back to 1.
    if (fillPercent <= 0) {
        m_pulseTimer = 0;
        return ApplyPulse();
    }

    SetAlphaOf(*m_outlineImg, begun);
    // The image has to be marked after the offset changes, so that its vertices are built again
    // with the new value.
    if (auto* const mask = filling ? m_segmentImgMasked->GetComponent<ImageMaskUsingUV1>() : nullptr) {
        mask->SetUOffset(engine::Lerp(m_maskUOfsEmpty, m_maskUOfsFull, fillPercent));
        m_segmentImgMasked->MarkVertices();
    }
    // The scale grows with the fill, 1.15 at one half, and reaches 1.3 when full. The pulse starts
    // from that same 1.3, so there is no jump between the two.
    if (previous < 1 && m_pulseTimer <= 0)
        m_segmentImgFull->transform().SetLocalScale(Uniform(1 + c_pulseScaleAmount * fillPercent));
    if (previous < 1 && full) m_pulseTimer = 1;
    if (m_pulseTimer <= 0) return;
    // With a speed of 3 the pulse lasts a third of a second.
    m_pulseTimer = std::max(0.0f, m_pulseTimer - deltaTime * c_pulseSpeed);
    ApplyPulse();
}

void HUDResourceBarSegment::ApplyPulse() {
    ShowPart(m_glowImg, m_pulseTimer > 0);
    // A quarter of a sine wave: the glow is opaque at 1, still about 0.71 at 0.5, and gone at 0.
    m_glowImg->SetColor({1, 1, 1, std::sin(m_pulseTimer * std::numbers::pi_v<float> / 2)});
    m_segmentImgFull->transform().SetLocalScale(Uniform(1 + c_pulseScaleAmount * m_pulseTimer));
}

void HUDResourceBar::Describe(engine::TypeBuilder<HUDResourceBar>& type) {
    type.Class<engine::Component>("HUDResourceBar");
    ENGINE_FIELDS(m_segments, m_resourceCount, m_boostedOverlay, m_counterBounce, m_ftueEnergyBarAnimation);
}

void HUDResourceBar::OnCreated() {
    if (m_ftueEnergyBarAnimation) m_ftueEnergyBarAnimation->SetEnabled(false);
    m_listening.To(Messages::OnExtraPowerGranted, this, &HUDResourceBar::OnExtraPowerGranted);
    if (MatchConfig().m_isFtueMatch) {
        m_listening.To(Messages::OnRequestEnergyBarFTUEAnimation, this, &HUDResourceBar::PlayEnergyBarFTUEAnimation);
    }
}

void HUDResourceBar::OnDestroyed() {
    // The subscriptions were made with this object's pointer, so they must end before it goes.
    m_listening.Stop();
}

void HUDResourceBar::SetResourceBar(LockstepResourceBar* bar) {
    m_resourceBar = bar;
    // The full width is measured once, before SizeOverlay narrows the overlay. Measuring again
    // later would take a narrowed width as the full one.
    if (m_boostedOverlay && !m_boostedOverlayFullWidth) m_boostedOverlayFullWidth = m_boostedOverlay->GetRect().width;
    if (bar) SetShowBoostedOverlay(false);
}

float HUDResourceBar::CurrentBarPercentage() const {
    return m_resourceBar ? Fraction(m_resourceBar->AvailableInterpolated(), m_resourceBar->MaxValue.FloatValue()) : 0;
}

void HUDResourceBar::OnExtraPowerGranted() {
    if (m_resourceBar) SetShowBoostedOverlay(true);
}

void HUDResourceBar::SetShowBoostedOverlay(bool show) {
    // The order matters: SizeOverlay skips an inactive overlay, so it has to be switched on before
    // it is sized.
    ShowPart(m_boostedOverlay, show);
    SizeOverlay();
}

void HUDResourceBar::SizeOverlay() {
    if (!m_boostedOverlay || !m_boostedOverlay->sceneObject().IsActive()) return;
    SetWidth(*m_boostedOverlay, m_boostedOverlayFullWidth.value_or(0) * CurrentBarPercentage());
}

void HUDResourceBar::PlayEnergyBarFTUEAnimation(bool shouldPlay) {
    for (const auto& segment : m_segments) segment->HideTutorialOutline();
    if (m_ftueEnergyBarAnimation) m_ftueEnergyBarAnimation->SetEnabled(shouldPlay);
}

void HUDResourceBar::OnUpdate() {
    if (!m_resourceBar) return;
    constexpr float c_rounding = 1e-5f;  // seven tenths of ten segments are seven
    const float filled = CurrentBarPercentage() * static_cast<float>(m_segments.size());
    // Ten segments at 0.7 may come out just below 7, which the cast alone would turn into 6.
    const int count = static_cast<int>(filled + c_rounding);
    for (int i = 0; i < std::ssize(m_segments); ++i) {
        // Segments below the count get exactly 1, because a segment tests for at least 1 to be
        // full. With 3.4 filled, segments 0 to 2 get 1, segment 3 gets 0.4 and the rest get 0.
        m_segments[i]->UpdateSegment(i, engine::Clock::DeltaTime(),
                                     i < count ? 1 : Clamp01(filled - static_cast<float>(i)));
    }
    SizeOverlay();
    if (count != m_prevResourceCount) ShowCount(count);
    if (m_countBounceTimer <= 0) return;
    // The bounce takes half a second, and the curve is read from 0 to 1 as the timer falls from 1
    // to 0.
    m_countBounceTimer = std::max(0.0f, m_countBounceTimer - engine::Clock::DeltaTime() * 2);
    m_resourceCount->transform().SetLocalScale(Uniform(m_counterBounce.Evaluate(1 - m_countBounceTimer)));
}

void HUDResourceBar::ShowCount(int count) {
    // The exchange stores the new count and compares with the old one, so a gain bounces while a
    // loss just changes the text.
    if (count > std::exchange(m_prevResourceCount, count)) m_countBounceTimer = 1;
    m_resourceCount->SetText(std::to_string(count));
    Messaging::Dispatch(Messages::OnResourceCountChange, count == std::ssize(m_segments));
    Messaging::Dispatch(Messages::OnResourceGained, count);
}

void HUDResource::Describe(engine::TypeBuilder<HUDResource>& type) {
    type.Class<QM::Poolable>("HUDResource");
    ENGINE_FIELDS(timeToMoveResourceBar);
}

void HUDResource::Init(engine::Vec3 originWorldPos, engine::Vec2 targetPos, engine::RectTransform& parentRectT) {
    const engine::Vec3 origin = BattleCamera() ? BattleCamera()->WorldToViewport(originWorldPos) : engine::Vec3{};
    const engine::Rect area = parentRectT.GetRect();
    m_viewportOriginPos = {origin.x, origin.y};
    // The target is kept as a fraction of the parent, so it still fits if the parent changes size
    // during the flight. With a left edge of -100 and a width of 200, x = 50 becomes 0.75.
    m_viewportTargetPos = {Fraction(targetPos.x - area.x, area.width), Fraction(targetPos.y - area.y, area.height)};
    m_parentRectT = parentRectT;
    // Pooled markers are used again, so the time of the last flight must be cleared.
    timeSpentMovingToResourceBar = 0;
}

void HUDResource::OnUpdate() {
    if (!m_parentRectT) return;
    timeSpentMovingToResourceBar += engine::Clock::DeltaTime();
    const float progress = Fraction(timeSpentMovingToResourceBar, timeToMoveResourceBar);
    cachedRectTrans()->SetAnchoredPosition(
        PointIn(*m_parentRectT, m_viewportOriginPos + (m_viewportTargetPos - m_viewportOriginPos) * progress));
    if (progress >= 1) QM::PoolManager::ReturnToPool(&sceneObject());
}
