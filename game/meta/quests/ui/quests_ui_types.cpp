/*
 * Makes the types of the quest pages, goal progress, achievements and login gifts known to the
 * engine's type registry, and hands the engine one content check. It is all one function without
 * state or branches: four registry calls, grouped by the folder the types come from, and then the
 * check.
 */
#include "game/meta/quests/ui/quests_ui_types.h"

#include "engine/content/content_checks.h"
#include "game/meta/quests/ui/achievements/achievement_assets.h"
#include "game/meta/quests/ui/achievements/achievement_tiers_list.h"
#include "game/meta/quests/ui/gifts/bonus_dialog.h"
#include "game/meta/quests/ui/gifts/daily_login_rewards_screen.h"
#include "game/meta/quests/ui/gifts/daily_reward_button.h"
#include "game/meta/quests/ui/gifts/pending_rewards_provider.h"
#include "game/meta/quests/ui/page/daily_quest_panel.h"
#include "game/meta/quests/ui/page/quest_comet_panel.h"
#include "game/meta/quests/ui/page/quests_dev_options_panel.h"
#include "game/meta/quests/ui/page/quests_screen.h"
#include "game/meta/quests/ui/page/quests_ui.h"
#include "game/meta/quests/ui/page/reroll_payment_dialog.h"
#include "game/meta/quests/ui/progress/choosable_quest_reward.h"
#include "game/meta/quests/ui/progress/goal_panel_base.h"
#include "game/meta/quests/ui/progress/quest_progress_dropdown.h"
#include "game/meta/quests/ui/progress/quests_progress_cta_panel.h"
#include "game/meta/quests/ui/quest_looks_check.h"

// This call registers only what it names, so a type added to it needs its header above as well as
// its name in a list.
void RegisterQuestsUITypes() {
    engine::TypeRegistry::Add<GoalPanelBase, QuestProgressDropdown, QuestsProgressCTAPanel, ChoosableQuestReward>();
    engine::TypeRegistry::Add<QuestsScreen, QuestsUI, QuestCometPanel, DailyQuestPanel,
                              UIDialog_DailyQuestRerollPayment, QuestsDevOptionsPanel>();
    engine::TypeRegistry::Add<AchievementAssets, AchievementTiersList, AchievementsTierPanel, AchievementPanel,
                              AchievementRuneSlot>();
    engine::TypeRegistry::Add<DailyLoginRewardsScreen, DailyLoginRewardsEntry, DailyLoginRewardsActiveEntry,
                              DailyLoginRewardsFutureEntry, DailyLoginRewardsPastEntry, DailyRewardButton,
                              DailyLoginRewardsStreakBinding, UIDialog_DailyLoginRewardsBonus,
                              PendingRewardsProvider>();
    // Passes the function itself rather than a result, so running the check is left to the engine.
    engine::ContentChecks::Add(CheckQuestLooks);
}
