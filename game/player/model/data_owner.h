#pragma once

#include <memory>

#include "game/player/model/player_manager.h"

// Whose data somebody holds who lives as long as the process.
//
//     void Gifts::BeginPerformOperation() {
//         if (m_owner.HasChanged()) m_gifts.clear();
//         Fetch();
//     }
class DataOwner {
public:
    // True once for each player: the data is another one's. From then on it is that of whoever is signed in.
    bool HasChanged() {
        if (PlayerManager::IsCurrent(m_player)) return false;
        m_player = PlayerManager::Instance()->PlayerData();
        return true;
    }

private:
    std::weak_ptr<PlayerData> m_player;
};
