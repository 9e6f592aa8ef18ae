#include "game/meta/quests/ui/quest_looks_check.h"

#include "engine/objects/scene_object.h"
#include "game/meta/quests/ui/achievements/achievement_assets.h"
#include "game/online/requests/served_data.h"
#include "game/ui/text/ui_text.h"

namespace {

void CheckPictures(std::vector<std::string>& faults) {
    const AchievementAssets& pictures = *AchievementAssets::Instance();
    const auto require = [&](const std::string& id, const AchievementAssets::SetsById& known, bool exists) {
        if (!known.contains(id) || !exists)
            faults.push_back("content/resources/Data/AchievementAssets.json: no picture for " + id);
    };
    const services::Json served = ServedData("achievements");
    for (const services::Json& chapter : served["chapters"].Items()) {
        const std::string chapterId = chapter["id"].AsString();
        require(chapterId, pictures.ByTierName(), static_cast<bool>(AchievementAssets::GetTierSpriteById(chapterId)));
        for (const services::Json& achievement : chapter["achievements"].Items()) {
            const std::string id = achievement["id"].AsString();
            require(id, pictures.ByAchievementName(),
                    static_cast<bool>(AchievementAssets::GetAchievementSpriteById(id)));
        }
    }
}

void CheckFactors(std::vector<std::string>& faults) {
    constexpr const char* c_dialog = "resources/Dialogs/DLG_DailyLoginRewardsBonus";
    std::vector<std::string> told, meant;
    if (const auto* const dialog = dynamic_cast<const engine::SceneObject*>(engine::Content::Load(c_dialog))) {
        for (const UIText* label : dialog->GetComponentsBelow<UIText>(engine::Inactive::Include)) {
            if (label->Name() == "Factor") told.push_back(label->Text());
        }
    }
    const services::Json properties = ServedData("properties");
    for (const services::Json& factor : properties["DailyLoginRewards"]["streakMultipliers"].Items())
        meant.push_back("x" + factor.AsString());
    if (told != meant)
        faults.push_back("content/" + std::string(c_dialog) +
                         ".json: its factors are not \"streakMultipliers\" of server/properties.json");
}

}  // namespace

std::vector<std::string> CheckQuestLooks() {
    std::vector<std::string> faults;
    CheckPictures(faults);
    CheckFactors(faults);
    return faults;
}
