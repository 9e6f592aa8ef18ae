/*
 * Works out in each update how strongly the view is covered, and applies that to a quad and a
 * canvas group. NextFade tells apart an eye below the ground, one outside the allowed area in a
 * replay, and one that may look freely; the previous amount is where its gradual changes start.
 * For the first two, Say shows the reason.
 */
#include "game/ar/model/looks/ar_mode_fade_to_black.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "engine/time/clock.h"
#include "game/ar/model/ar_mode_manager.h"
#include "game/camera/looks/environment_modifier.h"
#include "game/core/text/text.h"
#include "game/match/flow/game_manager.h"
#include "game/match/surroundings/match_surroundings.h"

void ARModeFadeToBlack::Describe(engine::TypeBuilder<ARModeFadeToBlack>& type) {
    type.Class<engine::Component>("ARModeFadeToBlack");
    ENGINE_FIELDS(m_fadeQuad, m_canvasGroup, m_fadeColliders, m_camPosMsg, m_underArenaString,
                  m_outsideAllowedAreaString, m_fadeDistance, m_farFadeDistance, m_maxFade, m_maxFadeUnderArena);
}

void ARModeFadeToBlack::SetFreeCameraFadeSettings(const std::vector<engine::Collider*>& colliders, float maxFade) {
    m_fadeColliders.assign(colliders.begin(), colliders.end());
    m_maxFade = maxFade;
}

void ARModeFadeToBlack::OnStarted() {
    // Grey serves where no arena gives a fog color.
    engine::Color color{0.5f, 0.5f, 0.5f, 1};
    if (const EnvironmentModifier* const arena = EnvironmentModifier::Instance()) {
        color = arena->m_fogColor;
        // The color itself stays opaque; how much shows through is left to the canvas group's
        // alpha.
        color.a = 1;
        engine::Camera* const camera = ARView::Instance().arCamera.Get();
        if (camera) camera->background = color;
    }
    if (m_fadeQuad) m_fadeQuad->SetColor(color);
}

void ARModeFadeToBlack::OnUpdate() {
    m_fadeAmount = NextFade();
    if (m_fadeQuad) m_fadeQuad->sceneObject().SetActive(m_fadeAmount > 0);
    if (m_canvasGroup && m_fadeAmount > 0) m_canvasGroup->SetAlpha(m_fadeAmount);
}

float ARModeFadeToBlack::NextFade() {
    using enum ARModeManager::ARState;
    constexpr float c_fadeRate = 4;  // a second
    const engine::Camera* const camera = BattleCameras::Get().GetMainCamera();
    // Outside a placed battle the cover goes at once instead of fading out.
    if (!ARView::IsOn() || !ARModeManager::IsInstanceCreated() || !camera) return 0;
    const ARModeManager& mode = *ARModeManager::Instance();
    const auto state = mode.PlacementState();
    if (state != ItemPlaced && state != WorldScanComplete && state != WorldMatchComplete) return 0;

    // Unscaled time keeps the fade moving while the game is slowed or paused. A frame of 0.02
    // seconds changes it by 0.08, so full cover under the arena (0.95) takes 12 frames.
    const float step = c_fadeRate * engine::Clock::UnscaledDeltaTime();
    const engine::Vec3 eye = camera->transform().Position();
    // Tested before the replay rules, so it holds in a live match as well.
    if (eye.y < 0) {
        Say(m_underArenaString);
        return std::min(m_fadeAmount + step, m_maxFadeUnderArena);
    }
    const bool isFree = !GameManager::IsInstanceValid() || !GameManager::Instance()->IsReplayMode() ||
                        mode.IsShowingNormalAREnvironment();
    // A free view counts as distance 0 and so takes the same path as one inside the area, fading
    // out step by step.
    const float distance = isFree ? 0 : DistanceToAllowedArea(eye);
    if (distance <= 0) return std::clamp(m_fadeAmount - step, 0.0f, m_maxFade);
    Say(m_outsideAllowedAreaString);
    if (distance > m_farFadeDistance) return 1;
    // Here the cover follows the distance and not time. With the default values, 15 away gives
    // 0.5, from 27 on it stays at 0.9, and beyond 250 the line above makes it 1. A fade distance
    // of zero would divide by zero, hence the fixed maximum.
    return m_fadeDistance > 0 ? std::clamp(distance / m_fadeDistance, 0.0f, m_maxFade) : m_maxFade;
}

void ARModeFadeToBlack::Say(const std::string& stringId) {
    // NextFade calls this in every covered frame; the remembered id limits the text lookup to a
    // change of message.
    if (m_camPosMsg && std::exchange(m_said, stringId) != stringId) m_camPosMsg->SetText(QM::Text::Get(stringId));
}

float ARModeFadeToBlack::DistanceToAllowedArea(engine::Vec3 point) const {
    // Stays infinite if no area is set, which is beyond the far distance, so a replay is then
    // covered completely.
    float nearest = std::numeric_limits<float>::infinity();
    for (const engine::Ref<engine::Collider>& area : m_fadeColliders) {
        if (area) nearest = std::min(nearest, engine::Length(area->ClosestPoint(point) - point));
    }
    return nearest;
}
