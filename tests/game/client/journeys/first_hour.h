#pragma once

#include <span>
#include <string>

#include "game/match/flow/game_manager.h"
#include "game/match/flow/quit_type.h"
#include "tests/game/client/application/real_client.h"

// What a new player does in the first hour, all of it with fingers and keys (but for the gems that he spends). Whatever
// doesn't turn out as that player expects raises an error. What is worth seeing on the way is told to
// `RealClient::Step`.
//
//     RealClient client;
//     client.Seed(1);
//     FirstHour(client).Play();
class FirstHour {
public:
    class Disappointed : public engine::Error {
        using Error::Error;
    };

    // Each ends at home, and but for the first begins there. One that was cut short can be played again.
    struct Chapter {
        const char* name;
        void (FirstHour::*play)();
    };
    static std::span<const Chapter> Chapters();

    explicit FirstHour(RealClient& client) : m_client(client) {}
    void Play();

    void Arrive();
    void OpenTheFreeComet();
    void TakeTheGiftOfTheDay();
    void ChangeTheDeck();
    void UpgradeToTheNextLevel();
    void ClaimAQuest();
    void TakeAName();
    void SwitchTheMusicOff();
    void WinAMatch();
    void StartTheWonComet();
    void LoseAMatch();
    void GoShopping();
    void ComeBack();

    void TakeTheName(const std::string& name);
    // A ranked match, from home to home; how it ended for the player.
    QuitType Fight(int mostCards = 1000);

private:
    void Show(const std::string& step, const std::string& onceInReach);
    void AwaitHome();
    void PassOverOffers();
    void SeeWhatACometHolds();
    void OpenTheDeckPage();
    void Upgrade(const std::string& unitId);
    void FightUntil(QuitType result, int mostCards);

    RealClient& m_client;
};
