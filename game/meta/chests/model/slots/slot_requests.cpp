/*
 * Sends the requests about match-win slots and turns each answer into one SlotAnswer. The
 * requesting functions differ in their request and in a check on the inventory; SendForSlots does
 * the rest, applying slots and costs before it calls back. After a timeout it fetches the
 * inventory again and lets the check decide between Done and Failed.
 */
#include "game/meta/chests/model/slots/slot_requests.h"

#include "game/meta/chests/model/slots/chest_in_slot.h"
#include "game/meta/chests/records/gacha_requests.h"
#include "game/online/requests/failure_words.h"
#include "game/player/model/cards/inventory_provider.h"
#include "game/player/model/for_asker.h"
#include "game/ui/dialogs/dialog_manager.h"

namespace {

using OnSlotAnswer = std::function<void(SlotAnswer)>;

// `wasDone` looks at the inventory as the server has it now.
void SendForSlots(const BaseRequest& request, const OnSlotAnswer& onAnswer, const std::function<bool()>& wasDone) {
    const auto onSlots = [=](const PlayerDataPtr& asker, const services::BackendAnswer& answer) {
        if (!asker) return;
        // A timeout doesn't tell whether the server acted, so only the fetched inventory can.
        if (GSRequestTracker::IsTimeout(answer)) {
            return PlayerInventoryProvider::FetchAgain(
                [=] { onAnswer(wasDone() ? SlotAnswer::Done : SlotAnswer::Failed); });
        }
        // Read before the errors are looked at, because a refusal can bring slots too, and these
        // are applied as well.
        const auto received = answer.HasScriptData() ? TryReadRecord<RushedGacha>(answer.ScriptData()) : std::nullopt;
        if (received) {
            asker->UpdateInventoryWithMatchWinBoxes(received->matchWinGachaBoxList);
            if (received->currencyConsumed > 0)
                asker->ApplyCurrencyDelta(received->currencyShortCode, -received->currencyConsumed);
        }
        if (!answer.HasErrors()) return onAnswer(SlotAnswer::Done);
        // Comes before the look at the failure itself: a refusal with slots is Outdated, whatever
        // its error.
        if (received && received->matchWinGachaBoxList) return onAnswer(SlotAnswer::Outdated);
        onAnswer(FailureWords::WasNotSaved(answer) ? SlotAnswer::NotSaved : SlotAnswer::Failed);
    };
    GSRequestTracker::Send(request, ForAsker(onSlots));
}

}  // namespace

void TellOfSlotFailure(SlotAnswer answer, const std::string& usualBody) {
    const FailureWords words =
        answer == SlotAnswer::NotSaved ? FailureWords::OfNotSaved() : FailureWords{"STR_ERROR", usualBody};
    UIDialogManager::Instance()->EnqueueInfoDialog(false, words.title, words.body);
}

void StartMatchWinBoxUnlock(int slotIndex, OnSlotAnswer onAnswer) {
    SendForSlots(Gacha_StartMatchWinBoxUnlockRequest(slotIndex), onAnswer, [=] {
        const MatchWinGachaBox* const chest = ChestInSlot(slotIndex);
        // A queued chest counts as done too, since the same request queues it while another
        // unlocks.
        return chest && (chest->isUnlocking || chest->isQueued);
    });
}

void ProcessQueuedMatchWinBox(OnSlotAnswer onAnswer) {
    // No slot is named whose state could be checked, so after a timeout the fetched inventory is
    // enough for Done.
    SendForSlots(Gacha_ProcessQueuedMatchWinBoxRequest(), onAnswer, [] { return true; });
}

void RushMatchWinBox(int slotIndex, int hardCurrencyProvided, OnSlotAnswer onAnswer) {
    SendForSlots(Gacha_RushMatchWinBoxRequest(slotIndex, hardCurrencyProvided, false), onAnswer, [=] {
        const MatchWinGachaBox* const chest = ChestInSlot(slotIndex);
        return chest && chest->IsUnlockCompleted();
    });
}

void ReduceMatchWinBoxByAdvert(int slotIndex, OnSlotAnswer onAnswer) {
    const MatchWinGachaBox* const before = ChestInSlot(slotIndex);
    // Copied as a number before sending, because an answer may replace the chest. After a timeout,
    // 3 where 2 was remembered shows that the advert counted.
    const int watched = before ? before->advertsWatched : 0;
    SendForSlots(Gacha_RushMatchWinBoxRequest(slotIndex, 0, true), onAnswer, [=] {
        const MatchWinGachaBox* const chest = ChestInSlot(slotIndex);
        return chest && chest->advertsWatched > watched;
    });
}
