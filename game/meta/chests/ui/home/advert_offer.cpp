#include "game/meta/chests/ui/home/advert_offer.h"

#include <cmath>

#include "engine/time/routine.h"
#include "game/core/services/internet.h"
#include "game/core/text/text.h"
#include "game/meta/chests/model/slots/chest_in_slot.h"
#include "game/meta/chests/records/comet_definition.h"
#include "game/meta/chests/records/gacha_requests.h"
#include "game/online/providers/client_compatibility_provider.h"
#include "game/online/requests/request_tracker.h"
#include "game/online/requests/server_time.h"
#include "game/platform/model/adverts/advertising_provider.h"
#include "game/widgets/dialogs/advert_dialogs.h"

namespace {

using OnAdvertEnded = std::function<void(std::optional<SlotAnswer>)>;

const MatchWinGachaBox* ReducibleIn(int slotIndex) {
    const MatchWinGachaBox* const chest = ChestInSlot(slotIndex);
    const bool isReducible =
        chest && (chest->IsActivelyUnlocking() || chest->isQueued) && chest->AboveMinimumTimeForAdverts();
    return isReducible ? chest : nullptr;
}

engine::Routine ReduceOnceOnline(int slotIndex, OnAdvertEnded onEnded) {
    while (!QM::Internet::IsConnected() || !ClientCompatibilityProvider::IsAuthenticatedAndCompatible() ||
           !ServerTime::IsServerTimeValid()) {
        co_await engine::NextFrame{};
    }
    ReducibleIn(slotIndex) ? ReduceMatchWinBoxByAdvert(slotIndex, onEnded) : onEnded(std::nullopt);
}

void ShowAdvertFor(int slotIndex, const OnAdvertEnded& onEnded) {
    const MatchWinGachaBox* const chest = ReducibleIn(slotIndex);
    const auto onShown = [=](AdvertisingProvider::ShowResult result) {
        if (result != AdvertisingProvider::ShowResult::Finished) return onEnded(std::nullopt);
        engine::Routines::Start(ReduceOnceOnline(slotIndex, onEnded));
    };
    if (!chest || !AdvertisingProvider::Instance()->ShowAdvert(chest->AdvertPlacementType(), onShown))
        onEnded(std::nullopt);
}

}  // namespace

void OfferAdvertFor(int slotIndex, OnAdvertEnded onEnded) {
    const MatchWinGachaBox* const chest = ChestInSlot(slotIndex);
    if (!chest) return onEnded(std::nullopt);
    GSRequestTracker::Send(Advert_MatchWinBoxHasAskedRequest(slotIndex));
    const int percent = static_cast<int>(std::lround(chest->AdvertReductionPercent() * 100));
    DialogDefinition_WatchAdvert(true, QM::Text::Get("STR_DIALOG_COMET_REDUCE_TITLE"),
                                 QM::Text::GetFormatted("STR_DIALOG_COMET_REDUCE_BODY",
                                                        CometDefinition::Get(chest->gachaBoxType).LocalizedName()),
                                 QM::Text::GetFormatted("STR_PERCENTAGE", percent), chest->GetVisualDisplayId())
        .EnqueueNow([=, onEnded = std::move(onEnded)](const DialogChoice& choice) {
            choice == "yes" ? ShowAdvertFor(slotIndex, onEnded) : onEnded(std::nullopt);
        });
}
