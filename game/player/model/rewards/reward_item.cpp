/*
 * Works out what a reward is and gives it to the current player. A reward is a single record or a
 * list by tier; Resolved picks the record that applies, GetRewardType derives the kind from its
 * filled fields, and RewardHelper acts on that kind. Since the tier is read at each call, the same
 * item can resolve differently after the player's tier has changed.
 */
#include "game/player/model/rewards/reward_item.h"

#include <algorithm>

#include "engine/base/letter_case.h"
#include "game/core/text/text.h"
#include "game/core/utilities/enum_utils.h"
#include "game/core/utilities/saturated.h"
#include "game/meta/chests/records/comet_definition.h"
#include "game/player/catalogue/unit_catalogue.h"
#include "game/player/model/player_manager.h"

const engine::EnumTable& EnumTableOf(RewardItem::RewardFlag) {
    static constexpr engine::EnumMember members[] = {{"Vip", 0}};
    static constexpr engine::EnumTable table{"RewardItem.RewardFlag", members};
    return table;
}

void RewardItem::RewardItemData::Fields(RecordFields& field) {
    field("currencyType", currencyType)("amountToGive", amountToGive)("unitId", unitId)("flag", flag);
    field("gachaBoxAwardedSlotIndex", gachaBoxAwardedSlotIndex)("gachaBoxType", gachaBoxType);
    field("instantGachaBoxId", instantGachaBoxId)("gachaAwarded", gachaAwarded);
    field("advertRewardSettings", advertRewardSettings);
}

void RewardItem::Fields(RecordFields& field) {
    // The single record is read from the same level as the list, so a reward without tiers needs
    // no nesting.
    m_single.Fields(field);
    field("rewardItemByTier", m_byTier);
}

const RewardItem::RewardItemData& RewardItem::Resolved() const {
    // Must come before the clamp, whose upper bound would be 0 and lie below the lower one, which
    // is undefined.
    if (m_byTier.empty()) return m_single;
    const int tier = std::clamp(PlayerManager::Player().ActualTier(), 1, static_cast<int>(m_byTier.size()));
    // Tiers count from 1. With three entries, tier 2 takes index 1, tier 5 the last one and tier 0
    // the first.
    return m_byTier[static_cast<std::size_t>(tier - 1)];
}

RewardItem::RewardItemData& RewardItem::Single() {
    // Copies before clearing, as the resolved record may lie in the list. From then on the reward
    // is fixed, and later changes of tier no longer affect it.
    m_single = Resolved();
    m_byTier.clear();
    return m_single;
}

RewardItem::RewardType RewardItem::GetRewardType() const {
    const RewardItemData& reward = Resolved();
    // The order of these tests decides when several fields are filled, and currency and unit share
    // amountToGive: a record with both a currency and a unit id and an amount of 5 is 5 of the
    // currency. With an amount of 0 neither counts, and a flag may still apply.
    if (!reward.currencyType.empty() && reward.amountToGive > 0) return RewardType::Currency;
    if (reward.gachaBoxAwardedSlotIndex != -1 && !reward.gachaBoxType.empty()) return RewardType::GachaDelayed;
    if (!reward.instantGachaBoxId.empty()) return RewardType::GachaImmediate;
    if (!reward.unitId.empty() && reward.amountToGive > 0) return RewardType::Unit;
    return reward.flag.empty() ? RewardType::Nothing : RewardType::Flag;
}

bool RewardItem::IsVip() const {
    RewardFlag flag{};
    return QM::EnumUtils<RewardFlag>::TryParse(Resolved().flag, flag, true) && flag == RewardFlag::Vip;
}

const GachaPotentialRewards& RewardItem::GetGachaGuaranteedContents() const {
    const int tier = PlayerManager::Player().Tier();
    const std::string chest = InstantGachaBoxId();
    // The contents are kept until the player's tier differs from the one they were looked up for.
    // The returned reference points to this member, so a later call may change what it shows.
    if (m_gachaGuaranteedContents.GachaTier != tier) {
        const GachaDefinition* const definition = GachaDefinitions::Instance().GetDefinitionByType(chest);
        const GachaPotentialRewards* const drops = definition ? definition->GetDropsFromCombinedTier(tier) : nullptr;
        m_gachaGuaranteedContents = drops ? *drops : GachaPotentialRewards();
        // Set after the copy, which brings its own tier along; if that one differed, the test
        // above would look the drops up again at each call. Without drops the tier is not noted.
        if (drops) m_gachaGuaranteedContents.GachaTier = tier;
    }
    m_gachaGuaranteedContents.LazyInit("gacha|" + chest);
    return m_gachaGuaranteedContents;
}

std::string RewardItem::ToString() const {
    switch (GetRewardType()) {
        case RewardType::Unit: {
            const UnitDefinition* const unit = UnitCatalogue::Current().Find(UnitId());
            // A unit that the catalogue lacks is shown by its id.
            return std::to_string(AmountToGive()) + " " + (unit ? unit->UnitName() : UnitId());
        }
        case RewardType::Currency:
            // The text key comes from the currency's code: "gold" would give "STR_GOLD".
            return QM::Text::GetFormatted("STR_" + engine::UpperCase(CurrencyType()), AmountToGive());
        case RewardType::GachaDelayed:
            return CometDefinition::Get(GachaBoxType()).LocalizedName();
        case RewardType::GachaImmediate:
            return InstantGachaBoxId();
        case RewardType::Nothing:
            return "Nothing";
        case RewardType::Flag:
            break;
    }
    return {};
}

void RewardHelper::ProcessRewardItems(const std::vector<RewardItem>& rewardItems, bool immediate) {
    for (const RewardItem& reward : rewardItems) ProcessRewardItem(reward, immediate);
}

void RewardHelper::ProcessRewardItem(const RewardItem& rewardItem, bool immediate) {
    using Mode = PlayerData::CurrencyUpdateMode;
    PlayerData& player = PlayerManager::Player();
    switch (rewardItem.GetRewardType()) {
        case RewardItem::RewardType::Currency:
            // The currency is a code here, so this goes to the overload that looks it up; an
            // unknown code gives nothing.
            return player.ApplyCurrencyDelta(rewardItem.CurrencyType(), rewardItem.AmountToGive(),
                                             immediate ? Mode::Immediate : Mode::Normal);
        case RewardItem::RewardType::GachaDelayed:
            return player.UpdateInventoryWithMatchWinBox(rewardItem.GachaBoxAwardedSlotIndex(),
                                                         rewardItem.GachaBoxType());
        case RewardItem::RewardType::Unit:
            return AwardUnit(rewardItem.UnitId(), rewardItem.AmountToGive());
        default:
            return;  // an instant chest is opened by whoever shows it
    }
}

void RewardHelper::AwardUnit(const std::string& unitId, int amount) {
    const UnitDefinition* const unit = UnitCatalogue::Current().Find(unitId);
    // A unit that the catalogue lacks is not awarded, as its default level could not be
    // determined.
    if (!unit) return;
    PlayerData& player = PlayerManager::Player();
    // A copy, so the changes below reach the player only through UpdateInventoryItem.
    PlayerData::InventoryItem card = player.GetUnitOrDefault(unitId);
    // A first card gets its default level and is marked as new; an owned one keeps its level and
    // gains progress: 10 and an amount of 5 make 15.
    if (!player.IsUnitOwned(unitId)) {
        card.level = UnitUpgradeSettings::Current().GetDefaultLevel(unit);
        card.isNewCard = true;
    }
    card.levelProgress = QM::SaturatedSum(card.levelProgress, amount);
    player.UpdateInventoryItem(card);
    // Follows the update, so that the badge is counted with the new card included.
    Messaging::Dispatch(Messages::OnFENotificationCountChange, "DeckScreen");
}
