#pragma once

#include <chrono>
#include <functional>
#include <map>
#include <random>
#include <set>
#include <string>

#include "tests/game/client/journeys/stages.h"

// Somebody without a plan, who knows every page: taps, drags, types, resizes, shops, visits events and guilds and
// follows links, by a seed.
class RandomPlayer : public RealClient {
public:
    RandomPlayer(int seed, Stage beginning);

    const Stage stage;
    std::function<void(const std::string& deed)> onDeed;

    void PlayFor(std::chrono::minutes length);  // while now and then an answer is lost or late
    void ShopFor(int rounds);
    void DoSomething();
    void RestartIfQuit();
    int Below(int limit) { return static_cast<int>(m_random() % static_cast<unsigned>(limit)); }

private:
    void GoShopping();
    void VisitAnEvent();
    void VisitTheGuilds();
    void FollowALink();
    void TapSomething();
    void DragSomething();
    void TypeSomething();
    engine::Vec2 SomethingInReach(const std::string& deed);
    engine::Vec2 Anywhere();
    void Tell(const std::string& deed) const {
        if (onDeed) onDeed(deed);
    }

    void WatchTheLine();
    void Spoil(const std::string& key);

    std::map<std::string, int> m_touches;            // by path
    std::map<std::int64_t, std::string> m_underWay;  // requests without an answer
    std::set<std::string> m_sent;
    std::set<std::string> m_toSpoil;  // as soon as they are sent again
    std::set<std::string> m_spoilt;   // those that haven't had a good answer since
    std::mt19937 m_random;
};
