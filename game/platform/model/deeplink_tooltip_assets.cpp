/*
 * Finds the picture for a tooltip by its icon id. The settings asset maps the id to a sprite name,
 * through a dictionary built on first use. That name is looked up in the atlas of deeplink icons,
 * and failing that in the shop art bundle that contains it. Both loads are synchronous, so the
 * caller waits for them.
 */
#include "game/platform/model/deeplink_tooltip_assets.h"

#include "engine/base/process_state.h"
#include "engine/canvas/sprite.h"
#include "game/appflow/bundles/rules/bundle_contents.h"
#include "game/appflow/bundles/rules/bundle_names.h"

void DeeplinkTooltipAssets::Describe(engine::TypeBuilder<DeeplinkTooltipAssets>& type) {
    type.Class<SingletonSettingsAsset>("DeeplinkTooltipAssets");
    ENGINE_FIELDS(m_deeplinkTooltipAssets);
}

void DeeplinkTooltipAssets::DeeplinkTooltipAssetSet::Describe(engine::TypeBuilder<DeeplinkTooltipAssetSet>& type) {
    type.Record("DeeplinkTooltipAssets.DeeplinkTooltipAssetSet");
    ENGINE_FIELDS(NameId, UISpriteName);
}

const DeeplinkTooltipAssets::Dictionary& DeeplinkTooltipAssets::ByTooltipIconName() {
    struct Runtime {
        std::optional<Dictionary> sets;
    };
    std::optional<Dictionary>& sets = engine::ProcessState<Runtime>().sets;
    const DeeplinkTooltipAssets* const asset = sets ? nullptr : Instance();
    // Without the asset nothing is remembered, so the next call tries again and this one gets the
    // empty dictionary. Once built, it is not refreshed from the asset.
    if (asset) {
        sets.emplace();
        for (const DeeplinkTooltipAssetSet& set : asset->m_deeplinkTooltipAssets) sets->emplace(set.NameId, set);
    }
    // Static because the caller receives a reference.
    static const Dictionary none;
    return sets ? *sets : none;
}

engine::Ref<engine::Sprite> DeeplinkTooltipAssets::GetTooltipSpriteById(const std::string& tooltipIconId) {
    const auto found = ByTooltipIconName().find(tooltipIconId);
    if (found == ByTooltipIconName().end()) return nullptr;
    const std::string& name = found->second.UISpriteName;
    QM::BundleDelivery& bundles = QM::BundleDelivery::Get();
    const auto* const atlas = dynamic_cast<engine::SpriteAtlas*>(bundles.LoadAssetSync(
        BundleNames::UIGenericUI, "sa_deeplink_icons", &engine::TypeInfo::Of<engine::SpriteAtlas>()));
    // An atlas that didn't load, or is of another type, is treated like one without the icon: the
    // search goes on in the shop art.
    if (engine::Sprite* const icon = atlas ? atlas->Find(name) : nullptr) return icon;
    const BundleContents* const contents = BundleContents::Instance();
    const std::string shopArt = contents ? contents->GetShopArtBundleFromAsset(name) : "";
    if (shopArt.empty()) return nullptr;
    return dynamic_cast<engine::Sprite*>(bundles.LoadAssetSync(shopArt, name, &engine::TypeInfo::Of<engine::Sprite>()));
}
