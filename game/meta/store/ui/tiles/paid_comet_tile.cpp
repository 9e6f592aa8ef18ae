/*
 * Extends the comet tile with a second price in shards and a lock by tier. The shard methods all
 * start from ShardCost, so an item without such a price yields no progress, label or icon and
 * can't be claimed that way. Set-up runs the base first and then applies the lock, which needs the
 * item in place. The text and progress members are worked out whenever they are asked for, not
 * stored.
 */
#include "game/meta/store/ui/tiles/paid_comet_tile.h"

#include <algorithm>
#include <cmath>

#include "engine/objects/scene_object.h"
#include "game/core/text/text.h"
#include "game/player/model/player_manager.h"
#include "game/ui/text/label_format.h"
#include "game/widgets/currency/currency_assets.h"
#include "game/widgets/parts.h"

void JaggedListTile_PaidComet::Describe(engine::TypeBuilder<JaggedListTile_PaidComet>& type) {
    using Tile = JaggedListTile_PaidComet;
    type.Class<JaggedListTile_Comet>("JaggedListTile_PaidComet");
    ENGINE_FIELDS(m_tierLockedRoot, m_tierLockedText);
    // Kept from set-up, unlike the members below, which ask the item each time.
    type.Member("HasShardCost", [](const Tile& tile) { return tile.m_hasShardCost; });
    type.Member("ShardProgress", &Tile::ShardProgress);
    type.Member("ShardProgressAnchor", &Tile::ShardProgressAnchor);
    type.Member("ClaimableWithShards", &Tile::ClaimableWithShards);
    type.Member("ShardProgressLabel", &Tile::ShardProgressLabel);
    type.Member("ShardIcon", &Tile::ShardIcon);
    type.Member("HasShardCostNotClaimable",
                [](const Tile& tile) { return tile.m_hasShardCost && !tile.ClaimableWithShards(); });
    type.Member("ShowWhenOfferActiveButNotClaimable",
                [](const Tile& tile) { return tile.HasDiscount() && !tile.ClaimableWithShards(); });
    type.Member("PreviousCost", &Tile::PreviousCost);
    type.Operation("OnShardClaimClicked", &Tile::OnShardClaimClicked);
}

void JaggedListTile_PaidComet::ManuallyInitStoreTile(engine::Sprite* itemPromoArt, StoreItemContext context,
                                                     StoreItemPtr storeItem) {
    const SettingUp silently(*this);
    // Taken from the argument, so it can't reflect an item the tile held before.
    m_hasShardCost = storeItem && storeItem->HasOptionalShardCost();
    JaggedListTile_Comet::ManuallyInitStoreTile(itemPromoArt, context, storeItem);
    // The lock reads the item without checking it, hence the condition here.
    if (storeItem) RefreshTierLockedState();
}

// Without cards nobody knows yet what is in it.
bool JaggedListTile_PaidComet::ShouldHide() const {
    // A tile that has no carousel at all is not hidden on that account; only an empty carousel
    // hides it.
    return JaggedListTile_Comet::ShouldHide() ||
           (m_cardRewardsCarousel && m_cardRewardsCarousel->FeaturedRewards().empty());
}

void JaggedListTile_PaidComet::OnOffersRefreshed() {
    JaggedListTile_Comet::OnOffersRefreshed();
    if (!GetStoreItem() || !GetStoreItem()->IsOfferVirtualGood()) return;
    // The carousel must be filled before the hidden state is refreshed, because ShouldHide looks
    // at its rewards. In the other order the tile would be judged by the old cards.
    FillCarousel();
    RefreshHiddenState();
}

// --- Its lock

void JaggedListTile_PaidComet::RefreshTierLockedState() {
    if (!m_tierLockedRoot) return;
    const int tier = GetStoreItem()->GetUnlockingTier();
    // Tiers below 2 never lock. An item that unlocks at tier 3 is locked for a player whose
    // highest tier is 2 and open from 3 on. It is the highest tier that counts, so dropping back
    // doesn't lock it again.
    const bool isLocked = tier >= 2 && PlayerManager::Player().HighestTier() < tier;
    ShowPart(m_tierLockedRoot, isLocked);
    if (isLocked && m_tierLockedText)
        m_tierLockedText->SetText(FormatLabel(QM::Text::Get("STR_COMET_UNLOCKS_IN_REALM"), tier));
    // The button stays in view and merely stops taking presses, while the hit area, the info and
    // the tier text are switched off.
    if (PurchaseButton()) PurchaseButton()->SetInteractable(!isLocked);
    if (HitArea()) HitArea()->SetActive(!isLocked);
    if (MoreInfoRoot()) MoreInfoRoot()->SetActive(!isLocked);
    if (TierText()) TierText()->sceneObject().SetActive(!isLocked);
}

// --- Shards

UICostPtr JaggedListTile_PaidComet::ShardCost() const {
    return GetStoreItem() ? GetStoreItem()->TryGetOptionalShardCost(false) : nullptr;
}

float JaggedListTile_PaidComet::ShardProgress() const {
    const UICostPtr cost = ShardCost();
    // A missing, zero or negative amount counts as no progress, which also keeps the division
    // below from dividing by zero.
    if (!cost || cost->CurrencyAmount().value_or(0) <= 0) return 0;
    // Not capped: 30 shards at a price of 40 give 0.75, and 100 give 2.5. Those who need a limit
    // apply it themselves.
    return static_cast<float>(GetStoreItem()->GetPlayerShardsAmount()) / static_cast<float>(*cost->CurrencyAmount());
}

std::string JaggedListTile_PaidComet::ShardProgressLabel() const {
    return ShardCost() ? GetStoreItem()->GetPlayerShardsAmountString() : std::string();
}

engine::Ref<engine::Sprite> JaggedListTile_PaidComet::ShardIcon() const {
    const UICostPtr cost = ShardCost();
    return cost ? CurrencyAssets::GetAssets(cost->CurrencyType()).UISprite : engine::Ref<engine::Sprite>();
}

void JaggedListTile_PaidComet::OnShardClaimClicked() {
    const UICostPtr cost = ShardCost();
    // The price is checked again here, so a tap that comes when the shards don't suffice does
    // nothing.
    if (InputDisabled() || !cost || cost->CurrencyAmount().value_or(0) <= 0 || !cost->PlayerCanAffordThis()) return;
    Buy(cost, {});
}

int JaggedListTile_PaidComet::GetNotificationCount() const {
    // An offer of this kind counts as one, however many shards there are.
    if (GetStoreItem() && GetStoreItem()->IsOfferVirtualGood()) return 1;
    // One for each whole comet the shards would pay for: progress of 2.5 gives 2, and 0.75 gives
    // 0.
    return static_cast<int>(std::floor(std::max(ShardProgress(), 0.0f)));
}

// --- Its price in gems

std::string JaggedListTile_PaidComet::PreviousCost() const {
    // Empty unless there is a discount, since only then is there an earlier price to show.
    const UICostPtr primary = HasDiscount() && GetStoreItem() ? GetStoreItem()->GetPrimaryCost() : nullptr;
    return primary && primary->CurrencyAmount() ? FormatLabel("{0:N0}", *primary->CurrencyAmount()) : std::string();
}
