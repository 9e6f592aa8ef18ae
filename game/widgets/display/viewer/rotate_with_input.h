#pragma once

#include "engine/base/math.h"
#include "engine/canvas/canvas_component.h"
#include "engine/canvas/canvas_update.h"
#include "engine/canvas/layout_element.h"
#include "engine/canvas/pointer_event.h"
#include "engine/canvas/rect_transform.h"
#include "engine/objects/scene_object.h"
#include "engine/types/event.h"
#include "engine/types/type_info.h"
#include "game/widgets/display/viewer/rotatable.h"

// Lets a sideways drag turn a model; a flick keeps it turning for a while.
class RotateWithInput : public engine::CanvasComponent,
                        public engine::InitializePotentialDragHandler,
                        public engine::BeginDragHandler,
                        public engine::DragHandler,
                        public engine::EndDragHandler,
                        public engine::LayoutFollower,
                        public engine::LayoutSource {
public:
    static void Describe(engine::TypeBuilder<RotateWithInput>& type);

    using ScrollRectEvent = engine::Event<float>;

    DrivenRotatable* target() const { return m_Target.Get(); }
    void SetTarget(engine::Ref<DrivenRotatable> target) { m_Target = target; }
    bool inertia() const { return m_Inertia; }
    void SetInertia(bool inertia) { m_Inertia = inertia; }
    float decelerationRate() const { return m_DecelerationRate; }
    void SetDecelerationRate(float rate) { m_DecelerationRate = rate; }
    engine::RectTransform* viewport() const { return m_Viewport.Get(); }
    void SetViewport(engine::Ref<engine::RectTransform> viewport);
    engine::RectTransform& viewRect() const { return m_Viewport ? *m_Viewport : rectTransform(); }
    ScrollRectEvent& onValueChanged() { return m_OnValueChanged; }  // always with 0
    float velocity() const { return m_Velocity; }
    void SetVelocity(float velocity) { m_Velocity = velocity; }

    virtual void StopMovement() { m_Velocity = 0; }
    bool IsActive() const { return IsActiveAndEnabled() && m_Target; }

    void OnInitializePotentialDrag(engine::PointerEvent& event) override;
    void OnBeginDrag(engine::PointerEvent& event) override;
    void OnDrag(engine::PointerEvent& event) override;
    void OnEndDrag(engine::PointerEvent& event) override;
    void OnLayoutRebuilt() override;
    void OnRectSizeChanged() override { engine::CanvasUpdate::MarkLayout(sceneObject()); }
    void OnEnabled() override;
    void OnLateUpdate() override;
    void OnDisabled() override;

protected:
    virtual void SetContentAnchoredPosition(float rotation);

private:
    void Coast(float seconds);

    engine::Ref<DrivenRotatable> m_Target;
    bool m_Inertia = true;
    float m_DecelerationRate = 0.135f;  // of the speed left after a second
    float m_VelocityCap = 6000;
    engine::Ref<engine::RectTransform> m_Viewport;
    ScrollRectEvent m_OnValueChanged;

    engine::Vec2 m_PointerStartLocalCursor;
    float m_ContentStartPosition = 0;
    float m_DraggedTo = 0, m_DraggedBefore = 0;  // unlike the target's rotation, they do not begin again at its back
    float m_Velocity = 0;
    float m_PrevPosition = 0;
    bool m_Dragging = false;
    bool m_HasRebuiltLayout = false;
};
