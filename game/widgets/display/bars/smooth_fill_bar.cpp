/*
 * Moves the fill of a bar towards a target at a steady speed and draws it by scaling or resizing.
 * FillToTargetValue either sets a speed, which OnUpdate then follows frame by frame through
 * NextValue, or draws the target at once. Both ways draw through TryApplyValue, which also hides
 * the images at zero and fades the listed graphics. The value moves on only when drawing succeeds,
 * so a bar whose parent has no size yet waits for one.
 */
#include "game/widgets/display/bars/smooth_fill_bar.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/base/approximately.h"
#include "engine/base/math.h"
#include "engine/canvas/image.h"
#include "engine/objects/scene_object.h"
#include "engine/time/clock.h"
#include "game/core/utilities/extension_methods.h"
#include "game/widgets/parts.h"

const engine::EnumTable& EnumTableOf(SmoothFillBar::Orientation) {
    static constexpr engine::EnumMember members[] = {{"Horizontal", 0}, {"Vertical", 1}};
    static constexpr engine::EnumTable table{"SmoothFillBar.Orientation", members};
    return table;
}

const engine::EnumTable& EnumTableOf(SmoothFillBar::Technique) {
    static constexpr engine::EnumMember members[] = {{"Scale", 0}, {"Resize", 1}};
    static constexpr engine::EnumTable table{"SmoothFillBar.Technique", members};
    return table;
}

void SmoothFillBar::Describe(engine::TypeBuilder<SmoothFillBar>& type) {
    type.Class<QM::CachedComponent>("SmoothFillBar");
    ENGINE_FIELDS(m_currentValue, m_currentTarget, m_forwardTransitionTime, m_backwardTransitionTime, m_fillExtents,
                  m_orientation, m_fillTechnique, m_graphicsToFade, m_fadeCurve);
}

void SmoothFillBar::FillToTargetValue(float target, bool instant, std::function<void()> onFinished) {
    if (!m_parentRectTrans && sceneObject().Parent())
        m_parentRectTrans = engine::RectTransform::Of(*sceneObject().Parent());
    // A NaN target would never compare equal to the value, so the fill could not finish.
    m_currentTarget = std::isfinite(target) ? target : 0;
    // Read after the new target is stored, because the target decides between the forward and the
    // backward time.
    const float seconds = TransitionTime();
    if (seconds > 0 && !instant && !engine::Approximately(m_currentTarget, m_currentValue)) {
        m_completionAction = std::move(onFinished);
        // The speed is fixed here for the whole change: from 0.2 to 0.8 in 2 seconds it is 0.3 a
        // second.
        m_currentFillSpeed = (m_currentTarget - m_currentValue) / seconds;
        return;
    }
    m_currentFillSpeed = 0;
    // Drops the callback of an interrupted change; the new one is called below, within this call.
    m_completionAction = nullptr;
    // m_currentValue is not set here. The next OnUpdate brings it to the target, since NextValue
    // returns the target at zero speed.
    TryApplyValue(m_currentTarget);
    if (onFinished) onFinished();
}

void SmoothFillBar::OnUpdate() {
    if (!m_parentRectTrans) return;
    const float next = NextValue();
    // Resize fails while the parent has no area. The value and the callback then stay as they are
    // until a later frame.
    if (!TryApplyValue(next)) return;
    m_currentValue = next;
    if (next != m_currentTarget) return;
    // The speed is cleared before the callback runs, so a callback that starts another fill keeps
    // the speed it sets.
    m_currentFillSpeed = 0;
    CallOnce(m_completionAction);
}

float SmoothFillBar::NextValue() const {
    // A bar at rest is still redrawn at its target each frame, and so follows a parent that
    // changes size.
    if (m_currentFillSpeed == 0) return m_currentTarget;
    const float next = m_currentValue + engine::Clock::UnscaledDeltaTime() * m_currentFillSpeed;
    // Past the target depends on the direction: rising to 0.8, a step from 0.79 to 0.81 has passed
    // it, and the result is 0.8.
    const bool passed = m_currentFillSpeed > 0 ? next > m_currentTarget : next < m_currentTarget;
    // A step too small to change the number would never arrive.
    const bool stuck = next == m_currentValue && engine::Clock::UnscaledDeltaTime() > 0;
    // Returns the exact target on arrival, because OnUpdate compares the two without tolerance.
    return passed || stuck || engine::Approximately(next, m_currentTarget) ? m_currentTarget : next;
}

bool SmoothFillBar::TryApplyValue(float value) {
    ShowImages(value > 0);
    // Maps the value onto the part of the bar it may cover: with extents 0.2 to 1, a value of 0.5
    // gives a fill of 0.6.
    const float fill = m_fillExtents ? engine::Lerp(m_fillExtents->rangeStart, m_fillExtents->rangeEnd, value) : 1;
    const bool horizontal = m_orientation == Orientation::Horizontal;
    if (m_fillTechnique == Technique::Resize) {
        const engine::Rect full = m_parentRectTrans ? m_parentRectTrans->GetRect() : engine::Rect{};
        if (full.width <= 0 || full.height <= 0) return false;
        // The size delta is the missing part as a negative length: a parent 200 wide and a fill of
        // 0.25 give -150. The other axis keeps its size.
        engine::Vec2 size = cachedRectTrans()->SizeDelta();
        (horizontal ? size.x : size.y) =
            engine::Lerp(-(horizontal ? full.width : full.height), 0, std::clamp(fill, 0.0f, 1.0f));
        cachedRectTrans()->SetSizeDelta(size);
    } else {
        transform().SetLocalScale({horizontal ? fill : 1, horizontal ? 1 : fill, 1});
    }
    for (const engine::Ref<engine::Graphic>& graphic : m_graphicsToFade) {
        // The curve reads the value itself, not the fill, so the extents don't affect the fade.
        if (graphic) QM::ExtensionMethods::SetAlpha(*graphic, std::clamp(m_fadeCurve.Evaluate(value), 0.0f, 1.0f));
    }
    return true;
}

void SmoothFillBar::ShowImages(bool visible) {
    // The images are touched only when visibility flips, which spares a search of the children in
    // each frame.
    if (std::exchange(m_imagesVisible, visible) == visible) return;
    for (engine::Image* image : sceneObject().GetComponentsBelow<engine::Image>(engine::Inactive::Include))
        image->SetEnabled(visible);
}
