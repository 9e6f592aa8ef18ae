/*
 * Finds a section's picture by a name made from its id and state, first in the store's generic
 * bundle and then, under the same name, in the atlas of link icons.
 */
#include "game/meta/store/ui/page/section_icons.h"

#include "game/appflow/bundles/rules/bundle_contents.h"
#include "game/appflow/bundles/rules/bundle_names.h"
#include "game/core/services/bundle_delivery.h"

engine::Ref<engine::Sprite> SectionIcon(const std::string& sectionId, bool enabled) {
    // The id "comets", enabled, gives "comets_sectionIcon_enabled".
    const std::string name = sectionId + (enabled ? "_sectionIcon_enabled" : "_sectionIcon_disabled");
    // An asset that is absent or no sprite casts to null, and the atlas gets its turn.
    if (auto* const icon = dynamic_cast<engine::Sprite*>(
            QM::BundleDelivery::Get().LoadAssetSync("shop/generic", name, &engine::TypeInfo::Of<engine::Sprite>())))
        return icon;
    const BundleContents* const contents = BundleContents::Instance();
    return contents ? contents->GetSpriteFromAtlasInBundle(SpriteAtlasNames::DeeplinkIcons, name) : nullptr;
}
