#pragma once

#include "engine/objects/component.h"
#include "engine/types/type_info.h"
#include "game/player/model/rewards/reward_item.h"

// Shows what a chest can contain, in groups, on pages that turn by a swipe or by themselves.
class GachaRewardsPreview : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<GachaRewardsPreview>& type);

    void Populate(const GachaPotentialRewards& gachaPotentialRewards);
    void SetItem(const RewardItem* item);  // the contents of its chest, at the player's tier; none changes nothing
    int GachaTier() const { return m_gachaTier; }  // of what was shown last
    void SetGachaTier(int tier) { m_gachaTier = tier; }

private:
    int m_gachaTier = -1;
};

// The same in one list, with the newer widget for named cards.
class GachaRewardsPreview_Simple : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<GachaRewardsPreview_Simple>& type);

    void Populate(const GachaPotentialRewards& gachaPotentialRewards);
    void SetItem(const RewardItem* item);
    int GachaTier() const { return m_gachaTier; }
    void SetGachaTier(int tier) { m_gachaTier = tier; }

private:
    int m_gachaTier = -1;
};
