/*
 * Gives tests a client on a server that teaches new players. AwaitBattle brings the player into a
 * battle, starting the client if needed, and FightToTheEnd plays it out. The rest reads the
 * server's requests and the running lessons.
 */
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/time/clock.h"
#include "game/match/flow/game_manager.h"
#include "game/player/model/player_manager.h"
#include "game/tutorial/model/tutorials_manager.h"
#include "tests/game/client/application/real_client.h"
#include "tests/game/client/journeys/card_player.h"

// A new player who is taught: he comes from the sign-in straight into the first battle.
class Learner : public testing::Test, public RealClient {
protected:
    Learner() {
        changeServerSettings = [](server::HostSettings& settings) { settings.server.teachesNewPlayers = true; };
    }
    // A test fails if the client gathered errors, even when its own checks passed.
    void TearDown() override { EXPECT_THAT(errors, testing::IsEmpty()); }

    void AwaitBattle() {
        // Starts only once, so a test can call this again for the next battle.
        if (!IsRunning()) Start();
        Await("the battle", [] {
            GoOn();
            return GameManager::Instance()->IsInGameplayState();
        });
    }
    // Plays cards as they come until the match is over. Answers how long that took, in seconds.
    static double FightToTheEnd(double mostSeconds = 300) {
        // Lessons can slow or stop game time, and a scaled clock would then never reach the limit.
        const double begun = engine::Clock::SinceStartUnscaled();
        CardPlayer player;
        while (GameManager::Instance()->IsInGameplayState()) {
            if (engine::Clock::SinceStartUnscaled() > begun + mostSeconds) throw WaitedInVain("the battle doesn't end");
            GoOn();
            player.TakeATurn();
        }
        return engine::Clock::SinceStartUnscaled() - begun;
    }

    int RequestsSeen(const std::string& key) {
        return static_cast<int>(std::ranges::count(Levers().RequestsSeen(), key, &server::Levers::SeenRequest::key));
    }
    static TutorialsManager_QM& Lessons() { return *TutorialsManager_QM::Instance(); }
    // Needs a running client. An unknown name throws, so callers never get a null.
    static TutorialSet& Set(const std::string& name) {
        for (TutorialSet* const set : Lessons().Data()->TutorialSets()) {
            if (set->ShortName() == name) return *set;
        }
        throw engine::Error("no set " + name);
    }
};
