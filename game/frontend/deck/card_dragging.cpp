#include "game/frontend/deck/card_dragging.h"

#include <algorithm>
#include <cmath>

#include "engine/time/clock.h"
#include "game/core/components/input_qm.h"
#include "game/ui/cameras/ui_camera.h"

void DraggableCard::ReportDrop(UIDragReceiver* receiver) {
    Messaging::Dispatch(Messages::OnFECardDropped, std::string("Card"), receiver);
}

void DragReceiverCard::Describe(engine::TypeBuilder<DragReceiverCard>& type) {
    type.Class<UIDragReceiver>("DragReceiverCard");
    ENGINE_FIELDS(m_tiltRotationContainer, m_tiltCurve, m_maxScale);
}

void DragReceiverCard::OnLateUpdate() {
    UIDragReceiver::OnLateUpdate();
    if (!m_tiltRotationContainer) return;
    const engine::Vec3 scale = m_tiltRotationContainer->LocalScale();
    const engine::Vec3 way = (IsPointerActive() ? m_maxScale : engine::Vec3{1, 1, 1}) - scale;
    const float distance = engine::Length(way), step = engine::Clock::UnscaledDeltaTime();
    m_tiltRotationContainer->SetLocalScale(scale + way * (distance > step ? step / distance : 1));
    m_tiltRotationContainer->SetLocalRotation(
        engine::Quat::Euler(IsPointerActive() ? TiltTowardsFinger() : engine::Vec3{}));
}

// A drop switches it off at its largest, and no frame would follow to shrink it.
void DragReceiverCard::OnDisabled() {
    UIDragReceiver::OnDisabled();
    if (m_tiltRotationContainer) m_tiltRotationContainer->SetLocalScale({1, 1, 1});
}

engine::Vec3 DragReceiverCard::TiltTowardsFinger() const {
    const engine::Vec3 finger = QM::Input_QM::PrimaryTouchPosition();
    const auto local = m_tiltRotationContainer->ScreenToLocal({finger.x, finger.y}, UICamera::GetMainUICamera());
    const engine::Rect rect = m_tiltRotationContainer->GetRect();
    if (!local || rect.width <= 0 || rect.height <= 0) return {};
    const auto tilt = [this](float fraction) {
        const float fromMiddle = std::clamp(fraction, 0.0f, 1.0f) * 2 - 1;
        return std::copysign(m_tiltCurve.Evaluate(std::abs(fromMiddle)), fromMiddle);
    };
    return {tilt((local->y - rect.y) / rect.height), tilt((local->x - rect.x) / rect.width), 0};
}
