#include "game/meta/chests/ui/previews/gacha_details_tooltip.h"

void GachaDetailsTooltip::Describe(engine::TypeBuilder<GachaDetailsTooltip>& type) {
    type.Class<SceneSingleton>("GachaDetailsTooltip");
}

void GachaDetailsTooltip::ShowGacha(const std::string& /*gachaBoxType*/, engine::RectTransform* /*target*/,
                                    TooltipPlacement /*preferredPlacement*/, TooltipPlacement /*fallbackPlacement*/) {}
