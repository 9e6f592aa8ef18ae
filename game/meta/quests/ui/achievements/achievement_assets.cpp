/*
 * Finds the sprite name for an achievement or tier id in the settings and loads the picture of
 * that name. Achievement icons come out of one shared atlas, while each tier picture is loaded by
 * itself. Both go through SpriteNameOf, which searches the maps that ById makes from the listed
 * sets.
 */
#include "game/meta/quests/ui/achievements/achievement_assets.h"

#include "game/core/services/named_asset.h"

namespace {

constexpr const char* c_achievementPicturesBundle = "ui/generic_ui";
constexpr const char* c_achievementIcons = "sa_achievement_icons";

template <class T>
T* AchievementPicture(const std::string& name) {
    return QM::LoadByName<T>(c_achievementPicturesBundle, "ui/generic/", name);
}

const std::string& SpriteNameOf(const std::string& id, const AchievementAssets::SetsById& known,
                                const std::string& placeholder) {
    const auto found = known.find(id);
    // Gives a reference into the map or to the placeholder, so both must outlive its use; here
    // they belong to the settings.
    return found == known.end() ? placeholder : found->second.UISpriteName;
}

}  // namespace

void AchievementAssets::Describe(engine::TypeBuilder<AchievementAssets>& type) {
    type.Class<SingletonSettingsAsset>("AchievementAssets");
    ENGINE_FIELDS(m_achievementAssets, m_tierAssets, m_placeholderAchievementSpriteName, m_placeholderTierSpriteName);
}

void AchievementAssets::AchievementAssetSet::Describe(engine::TypeBuilder<AchievementAssetSet>& type) {
    type.Record("AchievementAssetSet");
    ENGINE_FIELDS(NameId, UISpriteName);
}

const AchievementAssets::SetsById& AchievementAssets::ById(SetsById& byId,
                                                           const std::vector<AchievementAssetSet>& sets) {
    // Empty means not made yet, so sets that change after the first use aren't seen.
    if (byId.empty()) {
        for (const AchievementAssetSet& set : sets) byId.emplace(set.NameId, set);
    }
    return byId;
}

engine::Ref<engine::Sprite> AchievementAssets::GetAchievementSpriteById(const std::string& achievementId) {
    const AchievementAssets* const assets = Instance();
    const auto* const icons = AchievementPicture<engine::SpriteAtlas>(c_achievementIcons);
    // Null means that the settings or the atlas are missing; an unlisted id still gets as far as
    // the placeholder's name.
    if (!assets || !icons) return nullptr;
    return icons->Find(
        SpriteNameOf(achievementId, assets->ByAchievementName(), assets->m_placeholderAchievementSpriteName));
}

engine::Ref<engine::Sprite> AchievementAssets::GetTierSpriteById(const std::string& tierId) {
    const AchievementAssets* const assets = Instance();
    if (!assets) return nullptr;
    return AchievementPicture<engine::Sprite>(
        SpriteNameOf(tierId, assets->ByTierName(), assets->m_placeholderTierSpriteName));
}
