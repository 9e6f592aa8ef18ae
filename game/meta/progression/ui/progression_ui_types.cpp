/*
 * Adds the ladder's components, the season and tier dialogs and the victory reward views to the
 * engine's type registry in a single call.
 */
#include "game/meta/progression/ui/progression_ui_types.h"

#include "game/meta/progression/ui/dialogs/season_dialogs.h"
#include "game/meta/progression/ui/dialogs/tier_dialogs.h"
#include "game/meta/progression/ui/ladder/tier_progression_button.h"
#include "game/meta/progression/ui/ladder/tier_progression_screen.h"
#include "game/meta/progression/ui/ladder/wayfarer_entry.h"
#include "game/meta/progression/ui/victory/victory_panel.h"
#include "game/meta/progression/ui/victory/victory_screen.h"

// InstallTierLadder, declared beside this, is a separate step that is not run from here.
void RegisterProgressionUITypes() {
    using engine::TypeRegistry;
    TypeRegistry::Add<TierPip, TierRewardPip, TierProgressBarSegment, TierRewardsProgressBar, TierProgressionEntry,
                      TierProgressionScreen, TierProgressionButton, WayfarerEntry>();
    TypeRegistry::Add<SeasonProgressView, UIDialog_NewSeasonTransition, UIDialog_SeasonsFirstTimeEntry,
                      UIDialog_SeasonsInfo, UIDialog_TierGachaDetails, UIDialog_TierDetail,
                      UIDialog_VictoryRewardsVipPassInfo, UIDialog_WayfarerEnd>();
    // LaneNumberToBackground is missing from this list because it is described as a record, held
    // as data by VictoryRewardLaneSegmentGroup, and not as a component class.
    TypeRegistry::Add<VictoryRewardsProgressCounter, VictoryRewardsPanel, VictoryRewardLaneSegment,
                      VictoryRewardLaneSegmentGroup, VictoryRewardLanes, VictoryRewardProgressionScreen>();
}
