#pragma once

#include <concepts>
#include <memory>
#include <utility>

#include "game/online/requests/request_tracker.h"
#include "game/player/model/player_manager.h"

// A request's callback that also gets the player who asked, or none when that one has logged out since. Such an answer
// still ends the waiting, but gives and changes nothing.
//
//     GSRequestTracker::Send(Gifts_OpenRequest(2), ForAsker(WhileAlive(this, &Gifts::OnOpened)));
//     void Gifts::OnOpened(const PlayerDataPtr& asker, const services::BackendAnswer& answer) {
//         m_spinner.Clear();
//         if (asker) ...
template <std::invocable<const PlayerDataPtr&, const services::BackendAnswer&> OnAnswer>
GSRequestTracker::Callback ForAsker(OnAnswer onAnswer) {
    return [asker = std::weak_ptr(PlayerManager::Instance()->PlayerData()),
            onAnswer = std::move(onAnswer)](const services::BackendAnswer& answer) {
        onAnswer(PlayerManager::IsCurrent(asker) ? asker.lock() : nullptr, answer);
    };
}
