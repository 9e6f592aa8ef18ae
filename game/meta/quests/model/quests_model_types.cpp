/*
 * Makes the providers, the in-game manager and the tracker settings of the quests model known to
 * the type registry, and adds the check of their content.
 */
#include "game/meta/quests/model/quests_model_types.h"

#include "engine/content/content_checks.h"
#include "game/meta/quests/model/achievements/achievement_claims.h"
#include "game/meta/quests/model/achievements/achievements_provider.h"
#include "game/meta/quests/model/battle/in_game_quest_manager.h"
#include "game/meta/quests/model/gifts/daily_login_rewards_provider.h"
#include "game/meta/quests/model/quests/quest_claims.h"
#include "game/meta/quests/model/quests/quests_provider.h"
#include "game/meta/quests/model/quests_check.h"

void RegisterQuestsModelTypes() {
    engine::TypeRegistry::Add<QuestsProvider, QuestClaimProvider, AchievementsProvider, AchievementClaimProvider,
                              DailyLoginRewardsProvider, InGameQuestManager, QuestTrackerConfig,
                              QuestTrackerConfig::QuestTrackerData>();
    // The function itself is passed, not its result, so no content is read during registration.
    engine::ContentChecks::Add(CheckQuestContent);
}
