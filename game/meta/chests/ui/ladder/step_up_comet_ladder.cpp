#include "game/meta/chests/ui/ladder/step_up_comet_ladder.h"

void StepUpCometLadder::Describe(engine::TypeBuilder<StepUpCometLadder>& type) {
    type.Class<engine::Component>("StepUpCometLadder");
}

void StepUpCometLadder::SetRewardsAndProgress(const Offer& /*offer*/,
                                              const OffersProvider::PlayerOfferRecord* /*record*/, int /*rewardsTier*/,
                                              bool /*unlockingPip*/) {}

void StepUpCometRenderGroupToggler::Describe(engine::TypeBuilder<StepUpCometRenderGroupToggler>& type) {
    type.Class<engine::Component>("StepUpCometRenderGroupToggler");
}
