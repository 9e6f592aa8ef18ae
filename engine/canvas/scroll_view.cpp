/*
 * Moves the content by writing its anchored position: for drags and the wheel as they come, and by
 * its own velocity once a frame in OnLateUpdate(). Both ask BackInside() how far a movement would
 * go beyond the limits. During a drag OnLateUpdate() measures the velocity with which Glide()
 * carries on afterwards, and m_stoppedAtSize, while it is set, keeps Glide() from running.
 * Listeners are told after a comparison with m_lastContentPosition, so moves made by other code
 * count as well.
 */
#include "engine/canvas/scroll_view.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/time/clock.h"

namespace engine {
namespace {

constexpr float c_tolerance = 0.01f;  // canvas units that rounding may cost
constexpr float c_restDistance = 0.1f;
constexpr float c_restSpeed = 1;  // units a second

// Beyond its limits the content follows the finger less and less, and never by more than the view is long.
float Stretched(float beyond, float viewSize) {
    if (viewSize <= 0) return 0;
    // In a view of 100, a finger 100 beyond the limit moves the content by (1 - 1 / 1.55) * 100,
    // about 35. However far it goes, the result stays below 100.
    const float stretch = (1 - 1 / (std::abs(beyond) * 0.55f / viewSize + 1)) * viewSize;
    return std::copysign(stretch, beyond);
}

}  // namespace

const EnumTable& EnumTableOf(ScrollLimits) {
    // The numbers are those of ScrollLimits in its order, so the two have to change together.
    static constexpr EnumMember members[] = {{"Unrestricted", 0}, {"Elastic", 1}, {"Clamped", 2}};
    static constexpr EnumTable table{"ScrollLimits", members};
    return table;
}

void ScrollView::Describe(TypeBuilder<ScrollView>& type) {
    type.Class<CanvasComponent>("ScrollView");
    type.Field("content", &ScrollView::m_content);
    type.Field("viewport", &ScrollView::m_viewport);
    type.Field("horizontal", &ScrollView::m_horizontal);
    type.Field("vertical", &ScrollView::m_vertical);
    type.Field("limits", &ScrollView::m_limits);
    type.Field("elasticity", &ScrollView::m_elasticity);
    type.Field("inertia", &ScrollView::m_inertia);
    type.Field("decelerationRate", &ScrollView::m_decelerationRate);
    type.Field("scrollSensitivity", &ScrollView::m_scrollSensitivity);
    type.Field("onValueChanged", &ScrollView::m_onValueChanged);
}

RectTransform& ScrollView::Viewport() const {
    return m_viewport ? *m_viewport : rectTransform();
}

// --- Where the content lies, along one axis and seen from the viewport

struct ScrollView::Extent {
    float low, high;
    float Size() const { return high - low; }
};

ScrollView::Extent ScrollView::ViewExtent(Axis axis) const {
    const Rect rect = Viewport().GetRect();
    return axis == Axis::Horizontal ? Extent{rect.x, rect.XMax()} : Extent{rect.y, rect.YMax()};
}

// Content that is smaller than the view counts as large as that: its pivot says where it rests.
ScrollView::Extent ScrollView::ContentExtent(Axis axis) const {
    const Rect rect = m_content->GetRect();
    const auto inView = [&](Vec2 corner) {
        // Goes through the world, so that the scale and place of everything between content and
        // viewport count.
        const Vec3 point = Viewport().InverseTransformPoint(m_content->TransformPoint({corner.x, corner.y, 0}));
        return Along(axis, Vec2{point.x, point.y});
    };
    const Extent content{inView({rect.x, rect.y}), inView({rect.XMax(), rect.YMax()})};
    // A view of 100 and content of 60 leave 40 missing. With a pivot of 1 all of it is added at
    // the low end, so the content rests at the top or the right.
    const float missing = std::max(0.0f, ViewExtent(axis).Size() - content.Size());
    const float pivot = Along(axis, m_content->Pivot());
    return {content.low - missing * pivot, content.high + missing * (1 - pivot)};
}

float ScrollView::BackInside(Axis axis, float movement) const {
    if (m_limits == ScrollLimits::Unrestricted) return 0;
    const Extent view = ViewExtent(axis), content = ContentExtent(axis);
    // For a view from 0 to 100 and content from -50 to 150, a movement of 80 leaves a gap of 30
    // below, so the answer is -30. Since ContentExtent() is no shorter than the view, there can't
    // be a real gap at both ends.
    const float gapBelow = content.low + movement - view.low, gapAbove = view.high - content.high - movement;
    if (gapAbove > c_tolerance) return gapAbove;
    return gapBelow > c_tolerance ? -gapBelow : 0;
}

Vec2 ScrollView::NormalizedPosition() const {
    return {NormalizedPosition(Axis::Horizontal), NormalizedPosition(Axis::Vertical)};
}

float ScrollView::NormalizedPosition(Axis axis) const {
    const float atRest = axis == Axis::Horizontal ? 0 : 1;
    if (!m_content) return atRest;
    const Extent view = ViewExtent(axis), content = ContentExtent(axis);
    const float hidden = content.Size() - view.Size();
    // With a view from 0 to 100 and content from -50 to 150, 100 units are hidden and the position
    // is 0.5. Content that fits hides nothing, and there would be nothing to divide by.
    return hidden > c_tolerance ? (view.low - content.low) / hidden : atRest;
}

void ScrollView::SetNormalizedPosition(Vec2 position) {
    SetNormalizedPosition(Axis::Horizontal, position.x);
    SetNormalizedPosition(Axis::Vertical, position.y);
}

void ScrollView::SetNormalizedPosition(Axis axis, float position) {
    if (!m_content) return;
    const Extent view = ViewExtent(axis), content = ContentExtent(axis);
    Vec2 place = m_content->AnchoredPosition();
    // Solves NormalizedPosition() for the place of the content. In the same example position 1
    // moves it by 50 - 100 = -50, and its high end meets the view's. Values outside 0 to 1 aren't
    // limited here.
    Along(axis, place) += view.low - content.low - position * (content.Size() - view.Size());
    m_content->SetAnchoredPosition(place);
    // What is left of a glide would carry the content away from the place just set.
    Along(axis, m_velocity) = 0;
}

// --- Stopping

void ScrollView::SetVelocity(Vec2 velocity) {
    if (velocity == Vec2{}) return StopMovement();
    m_velocity = velocity;
    m_stoppedAtSize.reset();
}

void ScrollView::StopMovement() {
    m_velocity = {};
    if (m_content) m_stoppedAtSize = SizesSeen();
}

// Needs content: callers check for it first.
Vec4 ScrollView::SizesSeen() const {
    const Rect content = m_content->GetRect(), view = Viewport().GetRect();
    return {content.width, content.height, view.width, view.height};
}

// --- The player's hand

void ScrollView::OnInitializePotentialDrag(PointerEvent& event) {
    // A press catches gliding content even if no drag follows.
    if (event.button == MouseButton::Left) m_velocity = {};
}

void ScrollView::OnBeginDrag(PointerEvent& event) {
    if (event.button != MouseButton::Left || !m_content) return;
    const std::optional<Vec2> point = Viewport().ScreenToLocal(event.position, event.PressCamera());
    // Without a starting point m_dragging stays false, and OnDrag() ignores the rest of the
    // gesture.
    if (!point) return;
    m_dragging = true;
    m_dragStart = *point;
    m_contentStart = m_content->AnchoredPosition();
}

void ScrollView::OnDrag(PointerEvent& event) {
    if (event.button != MouseButton::Left || !m_dragging || !m_content) return;
    const std::optional<Vec2> point = Viewport().ScreenToLocal(event.position, event.PressCamera());
    if (!point) return;
    m_stoppedAtSize.reset();
    const Vec2 now = m_content->AnchoredPosition();
    Vec2 place = now;
    for (const Axis axis : {Axis::Horizontal, Axis::Vertical}) {
        if (!Scrolls(axis)) continue;
        // Reckoned from the start of the drag and not from the last event, so that what the limits
        // held back doesn't add up.
        const float wanted = Along(axis, m_contentStart) + Along(axis, *point) - Along(axis, m_dragStart);
        const float back = BackInside(axis, wanted - Along(axis, now));
        Along(axis, place) = wanted + back;
        // For 30 beyond the limit in a view of 100, back is -30. The sum above lies on the limit,
        // and this puts about 14 of the 30 back on.
        if (m_limits == ScrollLimits::Elastic) Along(axis, place) -= Stretched(back, ViewExtent(axis).Size());
    }
    m_content->SetAnchoredPosition(place);
}

void ScrollView::OnEndDrag(PointerEvent& event) {
    if (event.button == MouseButton::Left) m_dragging = false;
}

void ScrollView::OnScroll(PointerEvent& event) {
    if (!m_content) return;
    m_velocity = {};
    m_stoppedAtSize.reset();
    // A view that scrolls sideways only takes the usual wheel, too.
    const float sideways = m_vertical || event.scrollDelta.x != 0 ? -event.scrollDelta.x : event.scrollDelta.y;
    const Vec2 movement = Vec2{sideways, -event.scrollDelta.y} * m_scrollSensitivity;
    Vec2 place = m_content->AnchoredPosition();
    for (const Axis axis : {Axis::Horizontal, Axis::Vertical}) {
        if (!Scrolls(axis)) continue;
        // Elastic limits are as hard as clamped ones here: the wheel doesn't push the content
        // beyond them.
        Along(axis, place) += Along(axis, movement) + BackInside(axis, Along(axis, movement));
    }
    m_content->SetAnchoredPosition(place);
}

// --- Its own movement

void ScrollView::OnLateUpdate() {
    if (!m_content) return;
    if (m_stoppedAtSize && *m_stoppedAtSize != SizesSeen()) m_stoppedAtSize.reset();
    const float seconds = Clock::UnscaledDeltaTime();
    // MeasureVelocity() divides by this. A move made by code is still told below when no time
    // passes.
    if (seconds > 0) {
        if (m_dragging) {
            // Needs the position of the last frame, so it has to come before the exchange below.
            MeasureVelocity(seconds);
        } else if (!m_stoppedAtSize) {
            Vec2 place = m_content->AnchoredPosition();
            for (const Axis axis : {Axis::Horizontal, Axis::Vertical}) {
                if (Scrolls(axis)) Along(axis, place) += Glide(axis, seconds);
            }
            m_content->SetAnchoredPosition(place);
        }
    }
    const Vec2 place = m_content->AnchoredPosition();
    // The new position is stored before the listeners run, so if one of them moves the content,
    // that is told in the next frame.
    if (place == std::exchange(m_lastContentPosition, place)) return;
    m_onValueChanged.Raise(NormalizedPosition());
}

void ScrollView::MeasureVelocity(float seconds) {
    const Vec2 measured = (m_content->AnchoredPosition() - m_lastContentPosition) / seconds;
    // A frame of 0.02 seconds takes on a fifth of the difference, one of 0.1 or more all of it.
    const float share = std::min(1.0f, seconds * 10);  // a finger's speed is uneven
    m_velocity = m_inertia ? m_velocity + (measured - m_velocity) * share : Vec2{};
}

// How far it moves by itself in this frame: back inside its limits like on a spring, else ever slower.
float ScrollView::Glide(Axis axis, float seconds) {
    float& velocity = Along(axis, m_velocity);
    const float back = BackInside(axis, 0);
    const bool springs = m_limits == ScrollLimits::Elastic && m_elasticity > 0;
    if (back != 0 && springs) {
        // The exact solution of a critically damped spring, so the path doesn't depend on the
        // frame rate. With elasticity 0.1 the stiffness is 20: 10 units outside and at rest, about
        // 7.4 are left after 0.05 seconds.
        const float stiffness = 2 / m_elasticity, pull = velocity - stiffness * back,
                    fade = std::exp(-stiffness * seconds);
        const float left = (-back + pull * seconds) * fade;
        velocity = (velocity - stiffness * pull * seconds) * fade;
        // Both have to be small: content that rushes through the limit isn't at rest there. Then
        // it lands exactly on the limit.
        if (std::abs(left) > c_restDistance || std::abs(velocity) > c_restSpeed) return back + left;
        velocity = 0;
        return back;
    }
    // The power makes the loss over a second the same for any frame length.
    velocity = m_inertia ? velocity * std::pow(m_decelerationRate, seconds) : 0;
    if (std::abs(velocity) < c_restSpeed) velocity = 0;
    const float movement = velocity * seconds;
    // With a spring the content may glide past the limit and is pulled back from the next frame
    // on. Without one, also at elasticity 0, the movement is cut off there.
    return springs ? movement : movement + BackInside(axis, movement);
}

void ScrollView::OnEnabled() {
    // Moves made while the view was disabled are not told later.
    if (m_content) m_lastContentPosition = m_content->AnchoredPosition();
}

void ScrollView::OnDisabled() {
    m_dragging = false;
    m_velocity = {};
}

}  // namespace engine
