#pragma once

#include "game/player/model/player_manager.h"

// The signed-in player's. Every answer may replace it: remember the slot, not the chest. None for an empty slot.
inline const MatchWinGachaBox* ChestInSlot(int slotIndex) {
    const PlayerInventory* const inventory = PlayerManager::Player().Inventory();
    return inventory ? inventory->GetCometForMatchWinSlot(slotIndex) : nullptr;
}
