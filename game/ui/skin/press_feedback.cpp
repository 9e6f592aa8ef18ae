#include "game/ui/skin/press_feedback.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/button.h"
#include "engine/canvas/rect_transform.h"
#include "engine/time/clock.h"
#include "game/audio/playback/audio_controller.h"

namespace {

constexpr float c_growingSeconds = 0.08f;
constexpr float c_mostGrowth = 0.2f;
constexpr float c_mostGrowthInUnits = 16;

}  // namespace

void PressFeedback::Describe(engine::TypeBuilder<PressFeedback>& type) {
    type.Class<engine::Component>("PressFeedback");
    ENGINE_FIELDS(m_face, m_sound);
}

bool PressFeedback::IsUsable() const {
    const auto* const control = GetComponent<engine::Control>();
    return !control || control->IsInteractable();
}

void PressFeedback::OnPointerDown(engine::PointerEvent& event) {
    if (event.button == engine::MouseButton::Left && IsUsable()) MoveTo(1);
}

void PressFeedback::OnPointerClick(engine::PointerEvent& event) {
    if (event.button == engine::MouseButton::Left && Sounds()) AudioController::Play(IsUsable() ? m_sound : "UI_Dud");
}

void PressFeedback::OnDisabled() {
    StopRoutine(m_movement);
    if (m_grown != 0) Show(0);
}

void PressFeedback::MoveTo(float grown) {
    StopRoutine(m_movement);
    m_movement = StartRoutine(Move(grown));
}

engine::Routine PressFeedback::Move(float grown) {
    while (m_grown != grown) {
        const float step = engine::Clock::UnscaledDeltaTime() / c_growingSeconds;
        Show(std::clamp(grown, m_grown - step, m_grown + step));
        co_await engine::NextFrame{};
    }
}

void PressFeedback::Show(float grown) {
    engine::RectTransform& face = m_face ? *m_face : *engine::RectTransform::Of(sceneObject());
    // A tween may scale it meanwhile: that has the last word.
    if (m_grown == 0 || face.LocalScale() != m_shownScale) m_restingScale = face.LocalScale();
    const float meanSide = std::sqrt(std::max(face.GetRect().width * face.GetRect().height, 1.0f));
    m_grown = grown;
    m_shownScale = m_restingScale * (1 + grown * std::min(c_mostGrowth, c_mostGrowthInUnits / meanSide));
    face.SetLocalScale(m_shownScale);
}
