#pragma once

#include "engine/objects/component.h"
#include "engine/types/type_info.h"
#include "game/meta/store/model/offers/offers_provider.h"

// The ladder of a chest that the store sells by an offer: a row of pips, one for each purchase, with the rewards that
// they earn. It claims what is due, one after the other.
class StepUpCometLadder : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<StepUpCometLadder>& type);

    // The tier counts from 0. With `unlockingPip` the newest step is shown as it comes, and rewards are claimed.
    void SetRewardsAndProgress(const Offer& offer, const OffersProvider::PlayerOfferRecord* record, int rewardsTier,
                               bool unlockingPip);
};

// Shows the 3D chest of the store's tile through the camera that fits the running offer.
class StepUpCometRenderGroupToggler : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<StepUpCometRenderGroupToggler>& type);
};
