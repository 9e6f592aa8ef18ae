#pragma once

#include <optional>

#include "engine/canvas/dispatch.h"
#include "engine/types/event.h"

namespace engine {

enum class ScrollLimits { Unrestricted, Elastic, Clamped };
const EnumTable& EnumTableOf(ScrollLimits);

// Moves its content under a viewport, by the player's drags or by code. Normalised positions go from 0 at the left and
// the bottom to 1 at the right and the top.
class ScrollView : public CanvasComponent,
                   public InitializePotentialDragHandler,
                   public BeginDragHandler,
                   public DragHandler,
                   public EndDragHandler,
                   public ScrollHandler {
public:
    static void Describe(TypeBuilder<ScrollView>& type);

    RectTransform* Content() const { return m_content.Get(); }
    void SetContent(Ref<RectTransform> content) { m_content = content; }
    RectTransform& Viewport() const;  // its own rectangle unless another is set
    void SetViewport(Ref<RectTransform> viewport) { m_viewport = viewport; }
    bool ScrollsHorizontally() const { return m_horizontal; }
    void SetScrollsHorizontally(bool scrolls) { m_horizontal = scrolls; }
    bool ScrollsVertically() const { return m_vertical; }
    void SetScrollsVertically(bool scrolls) { m_vertical = scrolls; }
    ScrollLimits Limits() const { return m_limits; }
    void SetLimits(ScrollLimits limits) { m_limits = limits; }
    void SetInertia(bool inertia) { m_inertia = inertia; }

    Vec2 NormalizedPosition() const;
    float NormalizedPosition(Axis axis) const;  // content that fits stands at the left and the top
    void SetNormalizedPosition(Vec2 position);
    void SetNormalizedPosition(Axis axis, float position);

    void SetVelocity(Vec2 velocity);
    // Holds at once: the view moves the content no more, not even back inside its limits, until the player moves it or
    // the content or the view gets another size. A velocity of 0 means the same.
    void StopMovement();

    Event<Vec2>& OnValueChanged() { return m_onValueChanged; }  // the normalised position, whenever the content moved

    void OnInitializePotentialDrag(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnScroll(PointerEvent& event) override;
    void OnEnabled() override;
    void OnLateUpdate() override;
    void OnDisabled() override;

private:
    struct Extent;
    Extent ViewExtent(Axis axis) const;
    Extent ContentExtent(Axis axis) const;
    float BackInside(Axis axis, float movement) const;  // what brings it inside its limits after that movement
    bool Scrolls(Axis axis) const { return axis == Axis::Horizontal ? m_horizontal : m_vertical; }
    Vec4 SizesSeen() const;
    void MeasureVelocity(float seconds);
    float Glide(Axis axis, float seconds);

    Ref<RectTransform> m_content;
    Ref<RectTransform> m_viewport;
    bool m_horizontal = true;
    bool m_vertical = true;
    ScrollLimits m_limits = ScrollLimits::Elastic;
    float m_elasticity = 0.1f;  // seconds that it takes to spring back
    bool m_inertia = true;
    float m_decelerationRate = 0.135f;  // of the velocity left after a second
    float m_scrollSensitivity = 60;     // units for one notch of a mouse wheel
    Event<Vec2> m_onValueChanged;

    Vec2 m_velocity;
    Vec2 m_dragStart;
    Vec2 m_contentStart;
    Vec2 m_lastContentPosition;
    bool m_dragging = false;
    std::optional<Vec4> m_stoppedAtSize;  // of content and view
};

}  // namespace engine
