/*
 * Draws the victory rewards as lanes, one per slot, with a free and a paid reward in each.
 * InitializeSwimLanes takes the slots, reuses or creates the lanes through LaneAt and has ShowSlot
 * pass the state on to the two segments. Clicks on a claim button and the end of a cooldown go
 * back to the owner through the two callbacks, which are set again on every call. The lanes change
 * no slot themselves, so the owner has to call InitializeSwimLanes again to show a new state.
 */
#include "game/meta/progression/ui/victory/victory_lanes.h"

#include <algorithm>

#include "game/appflow/bundles/rules/bundle_names.h"
#include "game/core/services/bundle_delivery.h"
#include "game/core/services/season_pass.h"
#include "game/meta/chests/ui/previews/gacha_details_tooltip.h"
#include "game/player/model/player_manager.h"
#include "game/widgets/parts.h"

namespace {

// Used for a slot without an attached reward. SpriteOf doesn't list it, so it gets the standard
// sprite.
constexpr const char* c_standardChest = "VictoryChest";

}  // namespace

// --- One reward

void VictoryRewardLaneSegment::Describe(engine::TypeBuilder<VictoryRewardLaneSegment>& type) {
    type.Class<engine::Component>("VictoryRewardLaneSegment");
    ENGINE_FIELDS(m_claimButton, m_background, m_backgroundUnavailableColor, m_tickIcon, m_lockIcon, m_currencyContent,
                  m_unitContent, m_victoryChestImage, m_victoryChestSpriteStandard, m_victoryChestSpritesVipCommon,
                  m_victoryChestSpritesVipRare, m_victoryChestSpritesVipEpic, m_victoryChestSpritesVipLegendary,
                  m_victoryChestSpritesVipGeneral);
    type.Operation("DisplayTooltip", &VictoryRewardLaneSegment::DisplayTooltip);
}

void VictoryRewardLaneSegment::SetBackgroundFaded(bool faded) {
    m_background->SetColor(faded ? m_backgroundUnavailableColor : engine::Color{1, 1, 1, 1});
}

void VictoryRewardLaneSegment::SetClaimed() {
    ShowPart(m_claimButton, false);
    // A segment without a lock icon shows the tick to anyone. One with a lock shows the tick to
    // VIP players and the lock to the others, never both.
    ShowPart(m_tickIcon, !m_lockIcon || SeasonPass::IsVip());
    ShowPart(m_lockIcon, !SeasonPass::IsVip());
}

// The two flags are separate: a completed slot whose reward isn't ready shows a button that can't
// be pressed.
void VictoryRewardLaneSegment::SetUnclaimed(bool claimButtonEnabled, bool claimButtonInteractive) {
    ShowPart(m_claimButton, claimButtonEnabled);
    m_claimButton->SetInteractable(claimButtonInteractive);
    ShowPart(m_tickIcon, false);
    ShowPart(m_lockIcon, !SeasonPass::IsVip());
}

engine::Sprite* VictoryRewardLaneSegment::SpriteOf(const std::string& chestId) const {
    const std::pair<const char*, const engine::Ref<engine::Sprite>*> sprites[] = {
        {"VictoryChestVIPCommon", &m_victoryChestSpritesVipCommon},
        {"VictoryChestVIPRare", &m_victoryChestSpritesVipRare},
        {"VictoryChestVIPEpic", &m_victoryChestSpritesVipEpic},
        {"VictoryChestVIPLegendary", &m_victoryChestSpritesVipLegendary},
        {"VictoryChestVIPGeneral", &m_victoryChestSpritesVipGeneral}};
    // Ids must match exactly; an unknown one falls through to the standard chest.
    for (const auto& [id, sprite] : sprites) {
        if (chestId == id) return sprite->Get();
    }
    return m_victoryChestSpriteStandard.Get();
}

void VictoryRewardLaneSegment::SetContents(const std::optional<RewardItem>& reward) {
    // Kept for DisplayTooltip, which runs later and has only this to go by.
    m_reward = reward.value_or(RewardItem());
    if (!reward) m_reward.SetInstantGachaBoxId(c_standardChest);
    const RewardItem::RewardType kind = m_reward.GetRewardType();
    const std::optional<CurrencyType> currency = CurrencyHelper::Find(m_reward.CurrencyType());
    const bool isCurrency = kind == RewardItem::RewardType::Currency && currency;
    const bool isUnit = kind == RewardItem::RewardType::Unit;
    const bool isChest = kind == RewardItem::RewardType::GachaImmediate;
    // Other kinds of reward, and a currency that Find doesn't know, leave the parts as they were.
    if (!isCurrency && !isUnit && !isChest) return;
    ShowPart(m_currencyContent, isCurrency);
    ShowPart(m_unitContent, isUnit);
    ShowPart(m_victoryChestImage, isChest);
    if (isChest) m_victoryChestImage->SetSprite(SpriteOf(m_reward.InstantGachaBoxId()));
    if (isCurrency) {
        m_currencyContent->Init(*currency, m_reward.AmountToGive(), ContentInfoCurrency::NumberFormat::NumberOnly,
                                ContentInfoWidget::XFormat::SmallX, ContentInfoCurrency::SubtitleMode::NoSubtitle,
                                false);
    }
    if (isUnit) {
        m_unitContent->Init(m_reward.UnitId(), m_reward.AmountToGive(), ContentInfoUnit::NumberFormat::NumberOnly,
                            ContentInfoWidget::XFormat::SmallX, ContentInfoUnit::SubtitleMode::NoSubtitle);
    }
}

void VictoryRewardLaneSegment::DisplayTooltip() {
    using enum CorvaneTooltip::TooltipPlacement;
    if (m_reward.GetRewardType() == RewardItem::RewardType::Currency) return m_currencyContent->OnClicked();
    // Units have no tooltip here.
    if (m_reward.GetRewardType() != RewardItem::RewardType::GachaImmediate) return;
    if (const auto tooltip = GachaDetailsTooltip::Instance())
        tooltip->ShowGacha(m_reward.InstantGachaBoxId(), engine::RectTransform::Of(sceneObject()), Right, Left);
}

// --- One lane

void LaneNumberToBackground::Describe(engine::TypeBuilder<LaneNumberToBackground>& type) {
    type.Record("LaneNumberToBackground");
    ENGINE_FIELDS(textureName, startIndex, endIndex);
}

void VictoryRewardLaneSegmentGroup::Describe(engine::TypeBuilder<VictoryRewardLaneSegmentGroup>& type) {
    type.Class<engine::Component>("VictoryRewardLaneSegmentGroup");
    ENGINE_FIELDS(m_indexText, m_indexIcon, m_indexBackgroundIcon, m_freeSegment, m_paidSegment, m_unlockTimer,
                  m_leadingEdge, m_laneBackgrounds);
    type.Operation("OnClaimButtonClicked", &VictoryRewardLaneSegmentGroup::OnClaimButtonClicked);
}

void VictoryRewardLaneSegmentGroup::OnCreated() {
    // The timer may fire after the lane has gone, hence the checked reference. The callback is
    // looked up when the timer fires, so a later InitializeSwimLanes can replace it, and an empty
    // one is skipped because calling it would throw.
    m_unlockTimer->OnTimerFinished.Add([self = engine::Ref(this)] {
        if (self && self->OnCooldownOver) self->OnCooldownOver();
    });
}

void VictoryRewardLaneSegmentGroup::SetIndex(int index) {
    m_index = index;
    ShowPart(m_indexIcon, index == 0);
    ShowPart(m_indexText, index != 0);
    m_indexText->SetText(std::to_string(index));
    // Both ends belong to the range, and the first match wins. With ranges 1 to 10 and 11 to 20,
    // lane 10 takes the first. Lane 0 shows an icon in place of its number and keeps its
    // background, as does a lane outside the ranges.
    const auto background = std::ranges::find_if(m_laneBackgrounds, [index](const LaneNumberToBackground& range) {
        return range.startIndex <= index && index <= range.endIndex;
    });
    if (index == 0 || background == m_laneBackgrounds.end()) return;
    // The load blocks, but LaneAt sets the index only when it creates a lane, so a refresh doesn't
    // repeat it.
    m_indexBackgroundIcon->SetSprite(dynamic_cast<engine::Sprite*>(
        QM::BundleDelivery::Get().LoadAssetSync(BundleNames::UIGenericUI, background->textureName)));
}

void VictoryRewardLaneSegmentGroup::ShowSlot(const VictoryRewardsSlot& slot, bool isCompleted, bool isLeadingEdge,
                                             bool isCoolingDown) {
    // Both rewards follow the same rules and differ only in their own claimed and ready states.
    // The fading depends on the slot's progress, so it is the same for the two.
    const auto show = [&](VictoryRewardLaneSegment& segment, bool claimed, bool ready,
                          const std::optional<RewardItem>& reward) {
        segment.SetBackgroundFaded(!slot.ProgressIsFull());
        if (claimed) {
            segment.SetClaimed();
        } else {
            segment.SetUnclaimed(isCompleted, ready);
        }
        segment.SetContents(reward);
    };
    show(*m_freeSegment, slot.attachedFreeRewardClaimed, slot.FreeRewardReadyToClaim(), slot.attachedFreeReward);
    show(*m_paidSegment, slot.attachedVipRewardClaimed, slot.VipRewardReadyToClaim(), slot.attachedVipReward);
    ShowPart(m_leadingEdge, isLeadingEdge);
    // The parent is switched, so whatever surrounds the timer goes with it.
    m_unlockTimer->sceneObject().Parent()->SetActive(isCoolingDown);
    if (isCoolingDown) m_unlockTimer->SetEndTime(slot.AvailableAt());
}

void VictoryRewardLaneSegmentGroup::OnClaimButtonClicked(bool vip) {
    if (OnClaimClicked) OnClaimClicked(m_index, vip);
}

// --- All of them

void VictoryRewardLanes::Describe(engine::TypeBuilder<VictoryRewardLanes>& type) {
    type.Class<engine::Component>("VictoryRewardLanes");
    ENGINE_FIELDS(m_segmentGroupTemplate);
}

// Lanes are created one at a time, so the index may be at most the number of lanes there are;
// InitializeSwimLanes keeps to this by counting up from zero. A lane's place in the list is also
// its number, which stays the same when the lane is reused.
VictoryRewardLaneSegmentGroup& VictoryRewardLanes::LaneAt(std::size_t index) {
    if (index == m_instancedGroups.size()) {
        // The template itself must not show up as a lane, and its copies are switched on one by
        // one.
        m_segmentGroupTemplate->sceneObject().SetActive(false);
        VictoryRewardLaneSegmentGroup& lane =
            engine::Instantiate(*m_segmentGroupTemplate, m_segmentGroupTemplate->sceneObject().Parent());
        lane.sceneObject().SetActive(true);
        lane.SetIndex(static_cast<int>(index));
        m_instancedGroups.emplace_back(&lane);
    }
    return *m_instancedGroups[index];
}

void VictoryRewardLanes::InitializeSwimLanes(const std::vector<VictoryRewardsSlot>& slots, int completedCount,
                                             const VictoryRewardLaneSegmentGroup::ClaimHandler& onClickCallback,
                                             const std::function<void()>& onCooldownOver) {
    const std::optional<int> cooling = PlayerManager::Player().EarliestTimerSlotIndex();
    for (std::size_t index = 0; index < slots.size(); ++index) {
        VictoryRewardLaneSegmentGroup& lane = LaneAt(index);
        lane.OnClaimClicked = onClickCallback;
        lane.OnCooldownOver = onCooldownOver;
        // The edge lies on a full slot followed by one that isn't. With four slots of which the
        // first two are full, that is lane 1. The last slot has no follower and gets no edge.
        const bool isLeadingEdge =
            index + 1 < slots.size() && slots[index].ProgressIsFull() && !slots[index + 1].ProgressIsFull();
        const int place = static_cast<int>(index);
        // At most one lane shows the timer. If no slot is cooling down, the empty optional equals
        // no place.
        lane.ShowSlot(slots[index], place < completedCount, isLeadingEdge, cooling == place);
        lane.sceneObject().SetActive(true);
    }
    // Lanes left over from a longer list are hidden and kept for later: with five lanes and three
    // slots, 3 and 4 are switched off.
    for (std::size_t index = slots.size(); index < m_instancedGroups.size(); ++index)
        m_instancedGroups[index]->sceneObject().SetActive(false);
}
