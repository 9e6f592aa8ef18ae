#pragma once

#include <string>

#include "engine/canvas/canvas.h"
#include "engine/canvas/rect_transform.h"
#include "engine/time/routine.h"
#include "engine/types/type_info.h"
#include "game/core/services/singleton.h"
#include "game/ui/text/ui_text.h"
#include "game/ui/tweens/tweener.h"
#include "game/widgets/display/tooltips/corvane_tooltip.h"
#include "game/widgets/display/tooltips/tooltip_target.h"

// A bubble of text with an arrow towards its target: above that, where there is room. The next press closes it.
class SimplifiedTooltip : public QM::SceneSingleton<SimplifiedTooltip> {
public:
    static void Describe(engine::TypeBuilder<SimplifiedTooltip>& type);

    // A final text, no id. The one that is up already is ignored.
    void ShowTextTooltip(const std::string& tooltipText, engine::RectTransform& targetRectTransform,
                         bool preferTopAligned = true);
    bool IsVisible() const { return Enabled() && m_target.Get(); }

    void OnCreated() override { OnAwake(this); }
    void OnUpdate() override;

private:
    static constexpr int c_sortingOrder = 6000;

    engine::Routine ConstructTooltip(std::string tooltipText, engine::Ref<engine::RectTransform> target,
                                     CorvaneTooltip::TooltipPlacement preferred);
    void PointArrow(CorvaneTooltip::TooltipPlacement side);

    engine::Ref<Tweener> m_rootTween;            // its object is the bubble
    engine::Ref<engine::RectTransform> m_arrow;  // points left as it is drawn
    engine::Ref<engine::Canvas> m_canvas;
    engine::Ref<UIText> m_tooltipText;
    float m_arrowTopBottomAnchorOffset = 27;
    float m_arrowLeftRightAnchorOffset = 23.3f;

    TooltipTarget m_target;
    std::string m_displayedText;
    engine::RoutineHandle m_construction;
};
