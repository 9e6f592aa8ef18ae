#include "game/meta/chests/ui/chests_ui_types.h"

#include "engine/types/type_info.h"
#include "game/meta/chests/ui/home/free_comet_tile.h"
#include "game/meta/chests/ui/ladder/step_up_comet_ladder.h"
#include "game/meta/chests/ui/opening/opening_types.h"
#include "game/meta/chests/ui/previews/comet_definition_view.h"
#include "game/meta/chests/ui/previews/gacha_details_tooltip.h"
#include "game/meta/chests/ui/previews/gacha_rewards_preview.h"
#include "game/meta/chests/ui/previews/tier_gacha_contents_preview.h"

void RegisterChestsUITypes() {
    engine::TypeRegistry::Add<CometDefinitionView, GachaRewardsPreview, GachaRewardsPreviewPage,
                              GachaRewardsPreview_Simple, TierGachaContentsPreview, GachaDetailsTooltip>();
    engine::TypeRegistry::Add<FreeCometTile>();
    RegisterChestOpeningTypes();
    engine::TypeRegistry::Add<StepUpCometLadder, StepUpCometRenderGroupToggler>();
}
