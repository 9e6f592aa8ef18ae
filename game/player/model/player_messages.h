#pragma once

#include <cstdint>
#include <string>

#include "game/core/messages/messaging.h"
#include "game/player/catalogue/currency_type.h"

// How the player's model tells what changed. "OnDeckChanged" lies beside DeckData.
namespace Messages {
inline constexpr QM::Message<> OnPlayerDataRefreshed{"OnPlayerDataRefreshed"};
inline constexpr QM::Message<> OnPlayerLeveledUp{"OnPlayerLeveledUp"};                     // and the player sees it
inline constexpr QM::Message<int> OnFTUEBattlePointsChanged{"OnFTUEBattlePointsChanged"};  // by so many
inline constexpr QM::Message<int> OnPlayerTierChangeInFrontEnd{"OnPlayerTierChangeInFrontEnd"};  // the tier
inline constexpr QM::Message<CurrencyType, std::int64_t> OnCurrencyDeltaApplied{"OnCurrencyDeltaApplied"};

inline constexpr QM::Message<> OnInventoryChanged{"OnInventoryChanged"};  // cards, decks, balances or victory slots
inline constexpr QM::Message<> OnEntireInventoryChanged{"OnEntireInventoryChanged"};
inline constexpr QM::Message<bool> OnMatchWinGachaBoxesChanged{"OnMatchWinGachaBoxesChanged"};  // show new ones?
inline constexpr QM::Message<> OnPeriodicGachaBoxesChanged{"OnPeriodicGachaBoxesChanged"};
inline constexpr QM::Message<> OnAllCardsMarkedAsSeen{"OnAllCardsMarkedAsSeen"};
// The class name of the screen whose badge is to be counted again.
inline constexpr QM::Message<std::string> OnFENotificationCountChange{"OnFENotificationCountChange"};

inline constexpr QM::Message<> OnGetDecksRequestComplete{"OnGetDecksRequestComplete"};
inline constexpr QM::Message<bool> OnSetDecksRequestComplete{"OnSetDecksRequestComplete"};  // with an error?
}  // namespace Messages
