#pragma once

#include <optional>

#include "game/core/messages/messaging.h"
#include "game/meta/chests/opening/gacha_opening.h"
#include "game/player/catalogue/currency_type.h"

// What chests tell. "OnMatchWinGachaBoxesChanged" and "OnPeriodicGachaBoxesChanged" lie beside the player's inventory,
// which sends them.
namespace Messages {

// --- Slots and claims
inline constexpr QM::Message<int> OnCometUnlockRegular{"OnCometUnlockRegular"};  // the slot: its unlocking began
inline constexpr QM::Message<int> OnAdvertReduceCometTimer{"OnAdvertReduceCometTimer"};  // the slot
inline constexpr QM::Message<> OnCometUnlockFailed{"OnCometUnlockFailed"};               // a claim failed for good
inline constexpr QM::Message<> OnCometUnlockSucceeded{"OnCometUnlockSucceeded"};         // its comet gives way

// --- The opening, in this order
inline constexpr QM::Message<const Gacha3DOpeningSetup*> OnGachaSequenceStarted{"OnGachaSequenceStarted"};
inline constexpr QM::Message<> OnGachaSequenceTapComet{"OnGachaSequenceTapComet"};  // before each reward but the last
inline constexpr QM::Message<> OnGachaSequenceCometExplode{"OnGachaSequenceCometExplode"};  // before the last
// A reward shows; with None it hides again.
inline constexpr QM::Message<GachaRewardStepType, std::optional<CurrencyType>> OnGachaSequenceStep{
    "OnGachaSequenceStep"};
inline constexpr QM::Message<> OnGachaSequenceIntroSkipped{"OnGachaSequenceIntroSkipped"};
inline constexpr QM::Message<> OnGachaSequenceHideSkipped{"OnGachaSequenceHideSkipped"};
inline constexpr QM::Message<> OnGachaSequenceEnded{"OnGachaSequenceEnded"};
inline constexpr QM::Message<> OnCometAnimationFinished{"OnCometAnimationFinished"};

// --- The summary
inline constexpr QM::Message<> OnPeriodicAdvertClicked{"OnPeriodicAdvertClicked"};

}  // namespace Messages
