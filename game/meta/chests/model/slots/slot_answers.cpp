/*
 * Writes the slots and the cost found in server answers into the signed-in player's data.
 */
#include "game/meta/chests/model/slots/slot_answers.h"

#include "game/player/model/player_manager.h"

bool UpdateInventoryIfIncludedInResponse(const services::BackendAnswer& answer) {
    const services::Json& slots = answer.ScriptData()["matchWinGachaBoxList"];
    const auto received = slots.IsArray() ? TryReadRecord<MatchWinGachaSlots>(slots) : std::nullopt;
    // Called even if no slots could be read, then with nullopt.
    PlayerManager::Player().UpdateInventoryWithMatchWinBoxes(received);
    return received.has_value();
}

void HandleResponse(const RushedGacha& rushed) {
    PlayerData& player = PlayerManager::Player();
    player.UpdateInventoryWithMatchWinBoxes(rushed.matchWinGachaBoxList);
    // The cost comes as a positive number: 50 consumed changes the balance by -50.
    if (rushed.currencyConsumed > 0) player.ApplyCurrencyDelta(rushed.currencyShortCode, -rushed.currencyConsumed);
}
