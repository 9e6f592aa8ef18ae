/*
 * Compares what the served store sells and lays out with what the client holds, and gathers one
 * line of text for each gap. The tiles that the page adds itself and those of the served layout
 * pass the same template check, made on the section object the client loads. The goods are then
 * checked for two texts and a picture. The checks do not stop at the first gap, so one run lists
 * them all.
 */
#include "game/meta/store/ui/page/store_check.h"

#include "engine/base/letter_case.h"
#include "engine/content/content.h"
#include "engine/objects/scene_object.h"
#include "game/appflow/bundles/rules/bundle_contents.h"
#include "game/core/text/text.h"
#include "game/meta/store/ui/page/jagged_list_section.h"
#include "game/online/requests/record.h"
#include "game/online/requests/served_data.h"

namespace {

struct SoldGood {
    void Fields(RecordFields& field) { field("shortCode", shortCode); }
    std::string shortCode;
};

struct ServedStore {
    void Fields(RecordFields& field) { field("goods", goods)("layout", layout); }
    std::vector<SoldGood> goods;
    std::vector<SectionData> layout;
};

// A record that cannot be read counts as an empty store, so then only the page's own tiles are
// checked.
ServedStore ReadServedStore() {
    return TryReadRecord<ServedStore>(ServedData("store")).value_or(ServedStore());
}

// What the page itself puts into its first sections.
struct OwnTile {
    const char* type;
    int width;
};
// Keep this in step with the sections StoreScreen builds: each entry is a template and width it
// uses, always at height 1. The comet tile stands here twice, since it is 4 wide with a ladder and
// 2 without.
constexpr OwnTile c_ownTiles[] = {{"seasonPassTile", 4},  {"starterPack", 2}, {"tierPack", 2}, {"stepUpCometTile", 2},
                                  {"stepUpCometTile", 4}, {"bannerPack", 4},  {"pack", 2},     {"featuredFiller", 2}};

// In a bundle of the store's: the page looks nowhere else.
bool HasPicture(const std::string& storeId) {
    const BundleContents* const contents = BundleContents::Instance();
    return contents && !contents->GetShopArtBundleFromAsset(storeId + "_storePromotionalArt").empty();
}

}  // namespace

std::vector<std::string> CheckStoreContent() {
    std::vector<std::string> faults;
    const ServedStore served = ReadServedStore();
    const auto* const page = dynamic_cast<const engine::SceneObject*>(engine::Content::Load("frontend/store/section"));
    const auto* const section = page ? page->GetComponent<JaggedListSection>() : nullptr;
    const auto requireTemplate = [&](int width, int height, const std::string& type) {
        // If the section object did not load, every tile asked for is reported.
        if (section && section->GetTileTemplate(width, height, type)) return;
        faults.push_back("content/frontend/store/section.json: no template for a tile \"" + type + "\" of " +
                         std::to_string(width) + " x " + std::to_string(height));
    };
    for (const OwnTile& tile : c_ownTiles) requireTemplate(tile.width, 1, tile.type);
    for (const SectionData& data : served.layout) {
        for (const SectionData::TileRowData& row : data.tileRows) {
            // The width is the tile's own, but the height comes from its row.
            for (const auto& tile : row.tiles) requireTemplate(tile.tileWidth, row.tileHeight, tile.tilePrefabType);
        }
    }
    for (const SoldGood& good : served.goods) {
        const auto require = [&](bool has, const char* what) {
            if (!has) faults.push_back("content/server/store.json: " + good.shortCode + " has no " + what);
        };
        // Text keys use the upper-case code, the picture the code as served: "gems_1" needs
        // STR_STORE_TITLE_GEMS_1 but gems_1_storePromotionalArt.
        const std::string id = engine::UpperCase(good.shortCode);
        require(QM::Text::ExistsAndHasValue("STR_STORE_TITLE_" + id), "text STR_STORE_TITLE_...");
        require(QM::Text::ExistsAndHasValue("STR_STORE_DESC_" + id), "text STR_STORE_DESC_...");
        require(HasPicture(good.shortCode), "picture ..._storePromotionalArt below shop/");
    }
    return faults;
}
