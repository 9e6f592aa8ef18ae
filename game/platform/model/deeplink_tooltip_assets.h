#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/canvas/sprite.h"
#include "game/core/settings/settings_asset.h"

// The pictures beside what a link tells on its arrival.
class DeeplinkTooltipAssets : public QM::SingletonSettingsAsset<DeeplinkTooltipAssets> {
public:
    static void Describe(engine::TypeBuilder<DeeplinkTooltipAssets>& type);

    struct DeeplinkTooltipAssetSet {
        static void Describe(engine::TypeBuilder<DeeplinkTooltipAssetSet>& type);

        std::string NameId;
        std::string UISpriteName;
    };

    using Dictionary = std::map<std::string, DeeplinkTooltipAssetSet>;
    static const Dictionary& ByTooltipIconName();  // the first of each name counts
    static engine::Ref<engine::Sprite> GetTooltipSpriteById(const std::string& tooltipIconId);  // or none

private:
    std::vector<DeeplinkTooltipAssetSet> m_deeplinkTooltipAssets;
};
