#pragma once

#include <string>

#include "engine/shown/motion/curve.h"
#include "game/core/messages/messaging.h"
#include "game/ui/input/drag_receiver.h"
#include "game/ui/input/draggable.h"

namespace Messages {
// "Card", and what it was let go over, or none.
inline constexpr QM::Message<std::string, UIDragReceiver*> OnFECardDropped{"OnFECardDropped"};
}  // namespace Messages

class DraggableCard : public UIDraggable {
public:
    static void Describe(engine::TypeBuilder<DraggableCard>& type) { type.Class<UIDraggable>("DraggableCard"); }

protected:
    void RespondToDrop(UIDragReceiver& receiver) override { ReportDrop(&receiver); }
    void End() override { ReportDrop(nullptr); }

private:
    static void ReportDrop(UIDragReceiver* receiver);
};

// Grows, and tilts towards the finger, while a card is held over it.
class DragReceiverCard : public UIDragReceiver {
public:
    static void Describe(engine::TypeBuilder<DragReceiverCard>& type);

    bool IsPointerActive() const { return Condition() == PointerCondition::Active; }

    void OnLateUpdate() override;
    void OnDisabled() override;

private:
    engine::Vec3 TiltTowardsFinger() const;

    engine::Ref<engine::RectTransform> m_tiltRotationContainer;
    engine::Curve m_tiltCurve = engine::Curve::Linear(0, 0, 1, 15);  // degrees, from the middle to the edge
    engine::Vec3 m_maxScale{1.15f, 1.15f, 1};
};
