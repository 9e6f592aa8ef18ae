/*
 * Makes the chest screens' types known to the engine's type registry and adds a check of the
 * chests' looks to the content checks. It is one function without state of its own, and it
 * registers the types in groups: previews, opening, home, summary and ladder. A new type for these
 * screens needs its header included above and its name in one of the lists.
 */
#include "game/meta/chests/ui/chests_ui_types.h"

#include "engine/content/content_checks.h"
#include "engine/types/type_info.h"
#include "game/meta/chests/ui/home/chest_looks_check.h"
#include "game/meta/chests/ui/home/comet_advert_timer_reduction.h"
#include "game/meta/chests/ui/home/comet_cage.h"
#include "game/meta/chests/ui/home/comet_details_panel.h"
#include "game/meta/chests/ui/home/match_win_gacha_list.h"
#include "game/meta/chests/ui/home/periodic_gacha_panel.h"
#include "game/meta/chests/ui/home/promo_code_entry.h"
#include "game/meta/chests/ui/ladder/step_up_comet_ladder.h"
#include "game/meta/chests/ui/opening/opening_types.h"
#include "game/meta/chests/ui/previews/comet_definition_view.h"
#include "game/meta/chests/ui/previews/gacha_details_tooltip.h"
#include "game/meta/chests/ui/previews/gacha_rewards_preview.h"
#include "game/meta/chests/ui/previews/tier_gacha_contents_preview.h"
#include "game/meta/chests/ui/summary/comet_summary_panel.h"

void RegisterChestsUITypes() {
    engine::TypeRegistry::Add<CometDefinitionView, GachaRewardsPreview, GachaRewardsPreviewPage,
                              GachaRewardsPreview_Simple, TierGachaContentsPreview, GachaDetailsTooltip>();
    // The types of the opening screen are registered by their own function, so they are added
    // there and not here.
    RegisterChestOpeningTypes();
    engine::TypeRegistry::Add<MatchWinGachaList, MatchWinGachaPanel, CometDetailsPanel, CometAdvertTimerReduction,
                              CometCage>();
    engine::TypeRegistry::Add<PeriodicGachaPanel, UIPromoCodeEntry>();
    engine::TypeRegistry::Add<CometSummaryPanel, CometSummaryCardView, CometSummaryCard, CometSummaryCurrencyRewards,
                              CometSummaryCurrencyCard, CometSummaryNavigationButtons, CometSummaryAdvertHandler>();
    engine::TypeRegistry::Add<StepUpCometLadder, StepUpCometRewardPip, StepUpCometRenderGroupToggler>();
    // Only the function is handed over here. The check isn't run by this call.
    engine::ContentChecks::Add(CheckChestLooks);
}
