#pragma once

#include "engine/objects/component.h"
#include "engine/time/routine.h"
#include "engine/types/type_info.h"
#include "game/core/messages/listening.h"
#include "game/platform/model/adverts/advertising_provider.h"

struct MatchWinGachaBox;

// Whoever has just begun to unlock a comet is offered an advert that makes it faster. One offer runs at a time.
class CometAdvertTimerReduction : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<CometAdvertTimerReduction>& type);

    void OnCreated() override;

private:
    const MatchWinGachaBox* GachaBox() const;
    bool MayStillBeReduced() const;

    void OnCometUnlockRegular(int slotIndex);
    void OnOfferAnswered(bool accepted);
    void OnAdvertShown(AdvertisingProvider::ShowResult result);
    static engine::Routine ReduceOnceOnline(engine::Ref<CometAdvertTimerReduction> offer);
    void EndOffer() { m_requestPending = false; }

    int m_slotIndex = -1;
    bool m_requestPending = false;  // an offer is in progress
    bool m_advertShowing = false;
    QM::Listening m_listening;
};
