#pragma once

#include <array>
#include <optional>
#include <string_view>

#include "server/play/player.h"
#include "server/rules/chests.h"
#include "server/rules/chests/contents.h"

namespace server {

// The places for chests that matches bring, as they are at this moment: one chest unlocks at a time, and each queued
// one began when the one before it ended. What doesn't fit is refused, and the refusal tells the slots.
class ChestSlots {
public:
    static constexpr int kCount = 4;

    ChestSlots(Turn& turn, const Player& player);
    Json ToJson() const;

    std::optional<int> PutIntoFree(const Chest& chest);
    void PutIntoFirst(const Chest& chest, ChestState state);
    Chest TakeUnlocked(int64_t slot);

    void StartUnlocking(int64_t slot);             // a VIP's is queued while another one unlocks
    int64_t Rush(int64_t slot, int64_t mostGems);  // ends its unlocking, and tells the price, which is still to be paid
    void ShortenByAdvert(int64_t slot);
    void EndRunning();
    void MarkSeen(int64_t slot);
    void MarkAskedForAdvert(int64_t slot);

private:
    // Clients reckon the end from `startedAt` and the kind's duration: whatever shortens the wait moves the start.
    struct SlottedChest {
        Chest chest;
        bool isNew = true;
        int64_t startedAt = 0;  // 0: it isn't unlocking
        int64_t queuedAt = 0;   // 0: it isn't queued
        int64_t advertsWatched = 0;
        bool askedForAdvert = false;
    };

    SlottedChest& At(int64_t slot);
    SlottedChest* Running();
    void StartQueued();
    void End(SlottedChest& chest);
    void Save();

    const Json& KindOf(const SlottedChest& chest) const { return KindOfChest(m_turn.data, chest.chest.kind); }
    int64_t Duration(const SlottedChest& chest) const { return KindOf(chest)["unlockDuration"].AsInt() * 1000; }
    int64_t TimeLeft(const SlottedChest& chest) const;
    int64_t PriceOf(const SlottedChest& chest) const;
    int64_t SavedByAdverts(const SlottedChest& chest, int64_t adverts) const;
    Refusal No(std::string_view code) const;

    Turn& m_turn;
    const Player& m_player;
    std::array<std::optional<SlottedChest>, kCount> m_slots;
};

}  // namespace server
