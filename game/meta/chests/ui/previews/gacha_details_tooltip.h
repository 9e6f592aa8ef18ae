#pragma once

#include <string>

#include "engine/canvas/canvas.h"
#include "engine/canvas/rect_transform.h"
#include "engine/time/routine.h"
#include "game/core/services/singleton.h"
#include "game/meta/chests/ui/previews/tier_gacha_contents_preview.h"
#include "game/ui/tweens/tweener.h"
#include "game/widgets/display/tooltips/corvane_tooltip.h"
#include "game/widgets/display/tooltips/tooltip_target.h"

// Shows what a kind of chest can contain at the player's tier, beside whatever was tapped. The next press closes it,
// and so does any change around it.
class GachaDetailsTooltip : public QM::SceneSingleton<GachaDetailsTooltip> {
public:
    static void Describe(engine::TypeBuilder<GachaDetailsTooltip>& type);
    using TooltipPlacement = CorvaneTooltip::TooltipPlacement;

    // Ignored while it shows that kind, while it comes or goes, and for an unknown kind.
    void ShowGacha(const std::string& gachaBoxType, engine::RectTransform* target, TooltipPlacement preferredPlacement,
                   TooltipPlacement fallbackPlacement);
    bool IsVisible() const { return m_isVisible; }

    void OnCreated() override;
    void OnUpdate() override;

private:
    // Its contents are laid out a frame before it is placed and seen.
    static engine::Routine Place(engine::Ref<GachaDetailsTooltip> tooltip, TooltipPlacement preferredPlacement,
                                 TooltipPlacement fallbackPlacement);
    void PlaceBesideTarget(TooltipPlacement preferredPlacement, TooltipPlacement fallbackPlacement);
    void PlaceArrow(TooltipPlacement side) const;
    void Hide();

    engine::Ref<TierGachaContentsPreview> m_tierGachaPreview;
    engine::Ref<UIText> m_tooltipTitle;
    engine::Ref<Tweener> m_rootTween;  // its object is what is placed and seen
    engine::Ref<engine::RectTransform> m_arrow;
    engine::Ref<engine::Canvas> m_canvas;
    float m_arrowTopBottomAnchorOffset = 27;
    float m_arrowLeftRightAnchorOffset = 23.3f;

    TooltipTarget m_target;
    std::string m_displayType;
    bool m_isVisible = false;
};
