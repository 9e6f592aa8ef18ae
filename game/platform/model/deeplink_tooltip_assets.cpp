#include "game/platform/model/deeplink_tooltip_assets.h"

#include "engine/types/fields.h"

void DeeplinkTooltipAssets::Describe(engine::TypeBuilder<DeeplinkTooltipAssets>& type) {
    type.Class<SingletonSettingsAsset>("DeeplinkTooltipAssets");
    ENGINE_FIELDS(m_deeplinkTooltipAssets);
}

void DeeplinkTooltipAssets::DeeplinkTooltipAssetSet::Describe(engine::TypeBuilder<DeeplinkTooltipAssetSet>& type) {
    type.Record("DeeplinkTooltipAssets.DeeplinkTooltipAssetSet");
    ENGINE_FIELDS(NameId, UISpriteName);
}

engine::Ref<engine::Sprite> DeeplinkTooltipAssets::GetTooltipSpriteById(const std::string& /*tooltipIconId*/) {
    return nullptr;
}
