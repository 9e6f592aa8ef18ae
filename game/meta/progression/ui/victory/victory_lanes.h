#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/frontend/rewards/content_info.h"
#include "game/player/model/rewards/victory_rewards_slot.h"
#include "game/ui/input/buttons/button_new.h"
#include "game/widgets/currency/timers/front_end_timer.h"

// One reward of a lane: free, or of the pass. The latter has a lock.
class VictoryRewardLaneSegment : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<VictoryRewardLaneSegment>& type);

    void SetBackgroundFaded(bool faded);
    void SetClaimed();
    void SetUnclaimed(bool claimButtonEnabled, bool claimButtonInteractive);
    void SetContents(const std::optional<RewardItem>& reward);
    void DisplayTooltip();

private:
    engine::Sprite* SpriteOf(const std::string& chestId) const;

    engine::Ref<UIButton_Cor_New> m_claimButton;
    engine::Ref<engine::Image> m_background;
    engine::Color m_backgroundUnavailableColor{1, 1, 1, 1};
    engine::Ref<engine::SceneObject> m_tickIcon, m_lockIcon;
    engine::Ref<ContentInfoCurrency> m_currencyContent;
    engine::Ref<ContentInfoUnit> m_unitContent;
    engine::Ref<engine::Image> m_victoryChestImage;
    engine::Ref<engine::Sprite> m_victoryChestSpriteStandard, m_victoryChestSpritesVipCommon,
        m_victoryChestSpritesVipRare, m_victoryChestSpritesVipEpic, m_victoryChestSpritesVipLegendary,
        m_victoryChestSpritesVipGeneral;

    RewardItem m_reward;
};

struct LaneNumberToBackground {
    static void Describe(engine::TypeBuilder<LaneNumberToBackground>& type);

    std::string textureName;
    int startIndex = 0;
    int endIndex = 0;
};

// One slot of the row, with its two rewards.
class VictoryRewardLaneSegmentGroup : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<VictoryRewardLaneSegmentGroup>& type);
    using ClaimHandler = std::function<void(int slotIndex, bool vip)>;

    VictoryRewardLaneSegment& FreeSegment() const { return *m_freeSegment; }
    VictoryRewardLaneSegment& PaidSegment() const { return *m_paidSegment; }
    void SetIndex(int index);
    void ShowSlot(const VictoryRewardsSlot& slot, bool isCompleted, bool isLeadingEdge, bool isCoolingDown);
    void OnClaimButtonClicked(bool vip);

    void OnCreated() override;

    ClaimHandler OnClaimClicked;
    std::function<void()> OnCooldownOver;

private:
    engine::Ref<UIText> m_indexText;
    engine::Ref<engine::SceneObject> m_indexIcon;
    engine::Ref<engine::Image> m_indexBackgroundIcon;
    engine::Ref<VictoryRewardLaneSegment> m_freeSegment, m_paidSegment;
    engine::Ref<FrontEndTimer> m_unlockTimer;  // its parent is what is shown
    engine::Ref<engine::SceneObject> m_leadingEdge;
    std::vector<LaneNumberToBackground> m_laneBackgrounds;

    int m_index = 0;
};

class VictoryRewardLanes : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<VictoryRewardLanes>& type);

    // Lanes that are there are filled anew.
    void InitializeSwimLanes(const std::vector<VictoryRewardsSlot>& slots, int completedCount,
                             const VictoryRewardLaneSegmentGroup::ClaimHandler& onClickCallback,
                             const std::function<void()>& onCooldownOver);
    const std::vector<engine::Ref<VictoryRewardLaneSegmentGroup>>& Lanes() const { return m_instancedGroups; }

private:
    VictoryRewardLaneSegmentGroup& LaneAt(std::size_t index);

    engine::Ref<VictoryRewardLaneSegmentGroup> m_segmentGroupTemplate;
    std::vector<engine::Ref<VictoryRewardLaneSegmentGroup>> m_instancedGroups;
};
