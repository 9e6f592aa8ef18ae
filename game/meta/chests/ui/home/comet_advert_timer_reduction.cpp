#include "game/meta/chests/ui/home/comet_advert_timer_reduction.h"

#include "game/meta/chests/model/slots/chest_in_slot.h"
#include "game/meta/chests/model/slots/slot_prices.h"
#include "game/meta/chests/opening/chest_messages.h"
#include "game/meta/chests/ui/home/advert_offer.h"

void CometAdvertTimerReduction::Describe(engine::TypeBuilder<CometAdvertTimerReduction>& type) {
    type.Class<engine::Component>("CometAdvertTimerReduction");
}

void CometAdvertTimerReduction::OnCreated() {
    m_listening.To(Messages::OnCometUnlockRegular, this, &CometAdvertTimerReduction::OnCometUnlockRegular);
}

void CometAdvertTimerReduction::OnCometUnlockRegular(int slotIndex) {
    const MatchWinGachaBox* const chest = ChestInSlot(slotIndex);
    if (m_requestPending || !chest || !AdvertValid(*chest)) return;
    m_requestPending = true;
    OfferAdvertFor(slotIndex, [self = engine::Ref(this), slotIndex](std::optional<SlotAnswer> answer) {
        if (self) self->m_requestPending = false;
        if (!answer) return;
        if (answer == SlotAnswer::Done) return Messaging::Dispatch(Messages::OnAdvertReduceCometTimer, slotIndex);
        TellOfSlotFailure(*answer, "STR_COMET_DIALOG_CLAIMINGFAIL");
    });
}
