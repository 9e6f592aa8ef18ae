#pragma once

#include "game/meta/chests/ui/ladder/step_up_comet_ladder.h"
#include "game/meta/store/ui/tiles/comet_tile.h"

// A tile for the comet of an offer, each purchase of which is a step on the ladder beside it.
class JaggedListTile_StepUpComet : public JaggedListTile_Comet {
public:
    static void Describe(engine::TypeBuilder<JaggedListTile_StepUpComet>& type);

    void ManuallyInitStoreTile(engine::Sprite* itemPromoArt, StoreItemContext context, StoreItemPtr storeItem) override;

    void OnCreated() override;

private:
    const OffersProvider::PlayerOfferRecord* OwnRecord() const;
    void UpdateOfferLadder(bool showProgressAnimation);
    void OnPlayerOfferRecordRefreshed();
    void OnScreenShown(BaseScreen* screen);

    engine::Ref<StepUpCometLadder> m_rewardLadder;

    bool m_updatePending = false;
};
