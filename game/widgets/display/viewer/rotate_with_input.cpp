#include "game/widgets/display/viewer/rotate_with_input.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

#include "engine/device/input.h"
#include "engine/time/clock.h"

void RotateWithInput::Describe(engine::TypeBuilder<RotateWithInput>& type) {
    type.Class<engine::CanvasComponent>("RotateWithInput");
    ENGINE_FIELDS(m_Target, m_Inertia, m_DecelerationRate, m_VelocityCap, m_Viewport, m_OnValueChanged);
    type.Operation("StopMovement", &RotateWithInput::StopMovement);
}

void RotateWithInput::SetViewport(engine::Ref<engine::RectTransform> viewport) {
    m_Viewport = viewport;
    if (IsActive()) engine::CanvasUpdate::MarkLayout(sceneObject());
}

void RotateWithInput::OnEnabled() {
    engine::CanvasUpdate::JoinLayout(this);
}

void RotateWithInput::OnLayoutRebuilt() {
    m_PrevPosition = m_Target ? m_Target->GetRotation() : 0;
    m_HasRebuiltLayout = IsActiveAndEnabled();
}

void RotateWithInput::OnDisabled() {
    m_HasRebuiltLayout = m_Dragging = false;
    m_Velocity = 0;
    engine::CanvasUpdate::MarkLayout(sceneObject());
}

void RotateWithInput::OnInitializePotentialDrag(engine::PointerEvent& event) {
    if (event.button != engine::MouseButton::Left) return;
    m_Velocity = 0;
    if (m_Target) m_Target->ResetRotation();
}

void RotateWithInput::OnBeginDrag(engine::PointerEvent& event) {
    if (event.button != engine::MouseButton::Left || !IsActive()) return;
    m_PointerStartLocalCursor = viewRect().ScreenToLocal(event.position, event.PressCamera()).value_or(engine::Vec2{});
    m_ContentStartPosition = m_DraggedTo = m_DraggedBefore = m_Target->GetRotation();
    m_Dragging = true;
}

void RotateWithInput::OnDrag(engine::PointerEvent& event) {
    if (event.button != engine::MouseButton::Left || !IsActive()) return;
    const std::optional<engine::Vec2> cursor = viewRect().ScreenToLocal(event.position, event.PressCamera());
    if (!cursor) return;
    m_DraggedTo = m_ContentStartPosition + cursor->x - m_PointerStartLocalCursor.x;
    SetContentAnchoredPosition(m_DraggedTo);
}

void RotateWithInput::OnEndDrag(engine::PointerEvent& event) {
    if (event.button == engine::MouseButton::Left) m_Dragging = false;
}

void RotateWithInput::SetContentAnchoredPosition(float rotation) {
    if (m_Target->GetRotation() != rotation) m_Target->SetRotation(rotation);
}

void RotateWithInput::OnLateUpdate() {
    if (!m_Target) return;
    if (!m_HasRebuiltLayout && !engine::CanvasUpdate::IsRebuildingLayout()) engine::CanvasUpdate::UpdateNow();

    const float seconds = engine::Clock::UnscaledDeltaTime();
    if (m_Dragging && m_Inertia && seconds > 0) {
        const float measured = (m_DraggedTo - std::exchange(m_DraggedBefore, m_DraggedTo)) / seconds;
        m_Velocity = engine::Lerp(m_Velocity, measured, std::min(seconds * 10, 1.0f));
    }
    if (!m_Dragging && m_Velocity != 0) Coast(seconds);
    if (m_Target->GetRotation() == m_PrevPosition) return;
    m_PrevPosition = m_Target->GetRotation();
    m_OnValueChanged.Raise(0);
}

void RotateWithInput::Coast(float seconds) {
    if (!m_Inertia) return StopMovement();
    m_Velocity = std::clamp(m_Velocity, -m_VelocityCap, m_VelocityCap) * std::pow(m_DecelerationRate, seconds);
    if (std::abs(m_Velocity) >= 1) return SetContentAnchoredPosition(m_Target->GetRotation() + seconds * m_Velocity);
    m_Velocity = 0;
    m_Target->ResetRotation();
}
