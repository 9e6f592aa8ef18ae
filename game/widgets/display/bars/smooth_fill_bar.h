#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "engine/canvas/graphic.h"
#include "engine/canvas/rect_transform.h"
#include "engine/shown/motion/curve.h"
#include "engine/types/enum_table.h"
#include "engine/types/type_info.h"
#include "game/core/components/cached_component.h"
#include "game/core/utilities/ranges.h"

// The fill of a bar, which glides to each new value in the same real time. Its parent is the full bar.
class SmoothFillBar : public QM::CachedComponent {
public:
    static void Describe(engine::TypeBuilder<SmoothFillBar>& type);

    enum class Orientation { Horizontal, Vertical };
    enum class Technique { Scale, Resize };
    friend const engine::EnumTable& EnumTableOf(Orientation);
    friend const engine::EnumTable& EnumTableOf(Technique);

    // The callback of a change that is still under way is dropped.
    void FillToTargetValue(float target, bool instant = false, std::function<void()> onFinished = {});
    float CurrentValue() const { return m_currentValue; }
    float CurrentTarget() const { return m_currentTarget; }
    float TransitionTime() const { return TransitionTimeTo(m_currentTarget); }

    void OnUpdate() override;

private:
    float TransitionTimeTo(float target) const {
        return m_currentValue < target ? m_forwardTransitionTime : m_backwardTransitionTime;
    }
    float NextValue() const;
    bool TryApplyValue(float value);
    void ShowImages(bool visible);

    float m_forwardTransitionTime = 1;
    float m_backwardTransitionTime = 1;
    std::optional<QM::MinMaxRange> m_fillExtents;  // without them it is always full
    Orientation m_orientation = Orientation::Horizontal;
    Technique m_fillTechnique = Technique::Scale;
    std::vector<engine::Ref<engine::Graphic>> m_graphicsToFade;
    engine::Curve m_fadeCurve = engine::Curve::Linear(0, 0, 1, 1);

    float m_currentValue = 0;
    float m_currentTarget = 0;
    float m_currentFillSpeed = 0;
    std::function<void()> m_completionAction;
    bool m_imagesVisible = true;
    engine::Ref<engine::RectTransform> m_parentRectTrans;
};
