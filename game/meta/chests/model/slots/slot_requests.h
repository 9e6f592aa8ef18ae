#pragma once

#include <functional>
#include <string>

// The requests that change match-win slots. When an answer is lost they ask the server what it holds, and go on by
// that. Each callback runs once, with the player's inventory up to date; for a player who logs out meanwhile never.
enum class SlotAnswer {
    Done,
    Outdated,  // refused, with the slots as they are: they say why
    Failed,
    NotSaved  // the server had no room to write
};

// In a dialog, with this text where the answer says nothing better.
void TellOfSlotFailure(SlotAnswer answer, const std::string& usualBody);

// Or queues it while another one unlocks.
void StartMatchWinBoxUnlock(int slotIndex, std::function<void(SlotAnswer)> onAnswer);
// The next one in the queue begins, once the running one has ended.
void ProcessQueuedMatchWinBox(std::function<void(SlotAnswer)> onAnswer);

// Ends its unlocking for hard currency, which is taken from the balance.
void RushMatchWinBox(int slotIndex, int hardCurrencyProvided, std::function<void(SlotAnswer)> onAnswer);
// Shortens its unlocking for an advert that was watched.
void ReduceMatchWinBoxByAdvert(int slotIndex, std::function<void(SlotAnswer)> onAnswer);
