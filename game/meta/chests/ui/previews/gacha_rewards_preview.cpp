#include "game/meta/chests/ui/previews/gacha_rewards_preview.h"

void GachaRewardsPreview::Describe(engine::TypeBuilder<GachaRewardsPreview>& type) {
    type.Class<engine::Component>("GachaRewardsPreview");
}

void GachaRewardsPreview::Populate(const GachaPotentialRewards& gachaPotentialRewards) {
    m_gachaTier = gachaPotentialRewards.GachaTier;
}

void GachaRewardsPreview::SetItem(const RewardItem* item) {
    if (item) Populate(item->GetGachaGuaranteedContents());
}

void GachaRewardsPreview_Simple::Describe(engine::TypeBuilder<GachaRewardsPreview_Simple>& type) {
    type.Class<engine::Component>("GachaRewardsPreview_Simple");
}

void GachaRewardsPreview_Simple::Populate(const GachaPotentialRewards& gachaPotentialRewards) {
    m_gachaTier = gachaPotentialRewards.GachaTier;
}

void GachaRewardsPreview_Simple::SetItem(const RewardItem* item) {
    if (item) Populate(item->GetGachaGuaranteedContents());
}
