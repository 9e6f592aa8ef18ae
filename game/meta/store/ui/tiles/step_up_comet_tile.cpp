/*
 * Adds a reward ladder to a comet tile and keeps it in line with the player's record for the
 * offer. A refreshed record only sets a flag; the drawing waits until the store screen is shown,
 * so that the progress can be animated in view. That same moment enrols the player if there is no
 * record yet.
 */
#include "game/meta/store/ui/tiles/step_up_comet_tile.h"

#include "game/meta/store/model/store_messages.h"
#include "game/player/model/player_manager.h"
#include "game/ui/screens/base_screen.h"

void JaggedListTile_StepUpComet::Describe(engine::TypeBuilder<JaggedListTile_StepUpComet>& type) {
    type.Class<JaggedListTile_Comet>("JaggedListTile_StepUpComet");
    ENGINE_FIELDS(m_rewardLadder);
}

void JaggedListTile_StepUpComet::OnCreated() {
    using Tile = JaggedListTile_StepUpComet;
    JaggedListTile_Comet::OnCreated();
    Heard().To(Messages::OnPlayerOfferRecordRefreshed, this, &Tile::OnPlayerOfferRecordRefreshed);
    Heard().To(Messages::OnScrnShowCompl, this, &Tile::OnScreenShown);
}

void JaggedListTile_StepUpComet::ManuallyInitStoreTile(engine::Sprite* itemPromoArt, StoreItemContext context,
                                                       StoreItemPtr storeItem) {
    const SettingUp silently(*this);
    JaggedListTile_Comet::ManuallyInitStoreTile(itemPromoArt, context, storeItem);
    // Set-up shows the ladder as it stands, without animation.
    UpdateOfferLadder(false);
}

// --- The ladder

const OffersProvider::PlayerOfferRecord* JaggedListTile_StepUpComet::OwnRecord() const {
    // None without an offer, so whoever gets a record can rely on the offer being there too.
    return ProductOffer() ? OffersProvider::Instance()->GetOfferRecord(ProductOffer()->offerInstanceId) : nullptr;
}

void JaggedListTile_StepUpComet::UpdateOfferLadder(bool showProgressAnimation) {
    if (!GetStoreItem() || !m_rewardLadder || !ProductOffer()) return;
    const OffersProvider::PlayerOfferRecord* const record = OwnRecord();
    // A tier locked into the record wins over the player's own. Locked at 3, a player at tier 5
    // gets index 2; with no lock, 4. The ladder counts tiers from 0.
    const int tier = record && record->state.tierLock >= 1 ? record->state.tierLock : PlayerManager::Player().Tier();
    m_rewardLadder->SetRewardsAndProgress(*ProductOffer(), record, tier - 1, showProgressAnimation);
}

void JaggedListTile_StepUpComet::OnPlayerOfferRecordRefreshed() {
    const OffersProvider::PlayerOfferRecord* const record = OwnRecord();
    // A record without progress has no step to animate.
    if (record && record->state.progression > 0) m_updatePending = true;
}

void JaggedListTile_StepUpComet::OnScreenShown(BaseScreen* screen) {
    // The message comes for other screens as well.
    if (screen->Type().ShortName() != "StoreScreen") return;
    if (ProductOffer() && !OwnRecord()) OffersProvider::Instance()->EnrollInOffer(ProductOffer()->offerInstanceId);
    // Reads and clears the flag in one go, so that each change is animated once.
    if (std::exchange(m_updatePending, false)) {
        FillCarousel();
        return UpdateOfferLadder(true);
    }
    // The tile may be newer than the purchase that earned a reward.
    if (m_rewardLadder && OwnRecord()) m_rewardLadder->ClaimWhatIsDue(*ProductOffer(), *OwnRecord());
}
