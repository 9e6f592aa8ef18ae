#pragma once

#include <string>

#include "engine/canvas/rect_transform.h"
#include "game/core/services/singleton.h"
#include "game/widgets/display/tooltips/corvane_tooltip.h"

// Shows what a kind of chest can contain at the player's tier, beside whatever was tapped.
class GachaDetailsTooltip : public QM::SceneSingleton<GachaDetailsTooltip> {
public:
    static void Describe(engine::TypeBuilder<GachaDetailsTooltip>& type);
    using TooltipPlacement = CorvaneTooltip::TooltipPlacement;

    // Ignored while it shows that kind, and while it comes or goes.
    void ShowGacha(const std::string& gachaBoxType, engine::RectTransform* target, TooltipPlacement preferredPlacement,
                   TooltipPlacement fallbackPlacement);

    void OnCreated() override { OnAwake(this); }
};
