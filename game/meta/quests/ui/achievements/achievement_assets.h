#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/canvas/sprite.h"
#include "game/core/settings/settings_asset.h"

// The pictures of achievements and of their chapters, by id: "Data/AchievementAssets". What isn't listed gets a
// placeholder.
class AchievementAssets : public QM::SingletonSettingsAsset<AchievementAssets> {
public:
    static void Describe(engine::TypeBuilder<AchievementAssets>& type);

    struct AchievementAssetSet {
        static void Describe(engine::TypeBuilder<AchievementAssetSet>& type);

        std::string NameId;
        std::string UISpriteName;
    };
    using SetsById = std::map<std::string, AchievementAssetSet>;  // of two with one id the first

    static engine::Ref<engine::Sprite> GetAchievementSpriteById(const std::string& achievementId);
    static engine::Ref<engine::Sprite> GetTierSpriteById(const std::string& tierId);

    const SetsById& ByAchievementName() const { return ById(m_achievementsById, m_achievementAssets); }
    const SetsById& ByTierName() const { return ById(m_tiersById, m_tierAssets); }

private:
    static const SetsById& ById(SetsById& byId, const std::vector<AchievementAssetSet>& sets);

    std::vector<AchievementAssetSet> m_achievementAssets, m_tierAssets;
    std::string m_placeholderAchievementSpriteName, m_placeholderTierSpriteName;

    mutable SetsById m_achievementsById, m_tiersById;  // made on first use
};
