#pragma once

#include <cstdint>
#include <optional>

#include "game/core/text/date_time_helper.h"

class PlayerInventory;

// When the next free chest falls due: an interval after the last one.
QM::DateTime NextFreeChestTime(const PlayerInventory& inventory);

// How many free chests wait, as far as the client can tell without asking. The server's list always wins.
class FreeChestForecast {
public:
    // What the player's inventory says now. When one fell due before that, the server is asked, once.
    void ReadInventory();
    // True: the next one has fallen due.
    bool CountIfDue();

    int PendingBoxCount() const { return m_inventoryPendingCount + m_expectedAdditionalPendingCount; }
    bool IsFull() const;  // nothing counts down then
    QM::DateTime NextAwardTime() const { return m_nextAwardTime; }

private:
    bool IsNextDue() const;

    QM::DateTime m_nextAwardTime = QM::DateTime::max();  // until the inventory was read
    int m_inventoryPendingCount = 0;
    int m_expectedAdditionalPendingCount = 0;  // due since the inventory was read
    std::optional<std::int64_t> m_askedAfterAward;
};
