#include "game/meta/chests/ui/home/comet_advert_timer_reduction.h"

#include "game/core/services/internet.h"
#include "game/core/text/text.h"
#include "game/meta/chests/model/slots/slot_prices.h"
#include "game/meta/chests/model/slots/slot_requests.h"
#include "game/meta/chests/opening/chest_messages.h"
#include "game/meta/chests/records/comet_definition.h"
#include "game/meta/chests/records/gacha_requests.h"
#include "game/online/providers/client_compatibility_provider.h"
#include "game/online/requests/request_tracker.h"
#include "game/online/requests/server_time.h"
#include "game/player/model/player_manager.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/widgets/dialogs/advert_dialogs.h"

void CometAdvertTimerReduction::Describe(engine::TypeBuilder<CometAdvertTimerReduction>& type) {
    type.Class<engine::Component>("CometAdvertTimerReduction");
}

void CometAdvertTimerReduction::OnCreated() {
    m_listening.To(Messages::OnCometUnlockRegular, this, &CometAdvertTimerReduction::OnCometUnlockRegular);
}

const MatchWinGachaBox* CometAdvertTimerReduction::GachaBox() const {
    const PlayerInventory* const inventory = PlayerManager::Player().Inventory();
    return inventory ? inventory->GetCometForMatchWinSlot(m_slotIndex) : nullptr;
}

bool CometAdvertTimerReduction::MayStillBeReduced() const {
    const MatchWinGachaBox* const chest = GachaBox();
    return chest && (chest->IsActivelyUnlocking() || chest->isQueued) && chest->AboveMinimumTimeForAdverts();
}

void CometAdvertTimerReduction::OnCometUnlockRegular(int slotIndex) {
    if (slotIndex < 0 || m_requestPending) return;
    m_slotIndex = slotIndex;
    const MatchWinGachaBox* const chest = GachaBox();
    if (!chest || !AdvertValid(*chest)) return;
    GSRequestTracker::Send(Advert_MatchWinBoxHasAskedRequest(slotIndex));
    m_requestPending = true;
    const std::string body = QM::Text::GetFormatted("STR_DIALOG_COMET_REDUCE_BODY",
                                                    CometDefinition::Get(chest->gachaBoxType).LocalizedName());
    const std::string reduction = QM::Text::GetFormatted("STR_PERCENTAGE", chest->AdvertReductionPercent() * 100);
    DialogDefinition_WatchAdvert(true, QM::Text::Get("STR_DIALOG_COMET_REDUCE_TITLE"), body, reduction,
                                 chest->GetVisualDisplayId())
        .EnqueueNow([self = engine::Ref(this)](const DialogChoice& choice) {
            if (self) self->OnOfferAnswered(choice == "yes");
        });
}

void CometAdvertTimerReduction::OnOfferAnswered(bool accepted) {
    if (!accepted || !MayStillBeReduced()) return EndOffer();
    if (m_advertShowing) return;
    const auto onShown = [self = engine::Ref(this)](AdvertisingProvider::ShowResult result) {
        if (self) self->OnAdvertShown(result);
    };
    m_advertShowing = true;
    if (AdvertisingProvider::Instance()->ShowAdvert(GachaBox()->AdvertPlacementType(), onShown)) return;
    m_advertShowing = false;
    EndOffer();
}

void CometAdvertTimerReduction::OnAdvertShown(AdvertisingProvider::ShowResult result) {
    m_advertShowing = false;
    if (result != AdvertisingProvider::ShowResult::Finished) return EndOffer();
    engine::Routines::Start(ReduceOnceOnline(this));  // the panel on which it lies is closed by now
}

engine::Routine CometAdvertTimerReduction::ReduceOnceOnline(engine::Ref<CometAdvertTimerReduction> offer) {
    while (!QM::Internet::IsConnected() || !ClientCompatibilityProvider::IsAuthenticatedAndCompatible() ||
           !ServerTime::IsServerTimeValid()) {
        co_await engine::NextFrame{};
    }
    if (!offer) co_return;
    if (!offer->MayStillBeReduced()) {
        offer->EndOffer();
        co_return;
    }
    const auto onAnswer = [offer, slot = offer->m_slotIndex](SlotAnswer answer) {
        if (offer) offer->EndOffer();
        if (answer == SlotAnswer::Done) return Messaging::Dispatch(Messages::OnAdvertReduceCometTimer, slot);
        UIDialogManager::Instance()->EnqueueInfoDialog(false, "STR_ERROR", "STR_COMET_DIALOG_CLAIMINGFAIL");
    };
    ReduceMatchWinBoxByAdvert(offer->m_slotIndex, onAnswer);
}
