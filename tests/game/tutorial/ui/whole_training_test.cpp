#include <random>

#include "game/online/session/game_server_backend.h"
#include "tests/game/client/journeys/belongings.h"
#include "tests/game/tutorial/ui/obedient.h"

namespace {

TEST_F(Obedient, GetsThroughTheWholeTrainingByDoingOnlyWhatTheScreenSays) {
    constexpr int c_mostTurns = 300;
    AwaitBattle();
    for (int turns = 0; turns < c_mostTurns && !Lessons().IsLastSetComplete(); ++turns) TakeATurn();
    Step("end");
    EXPECT_TRUE(Lessons().IsLastSetComplete()) << Lessons().EarliestIncompleteSet() << ": " << Whereabouts();
    EXPECT_EQ(PlayerManager::Player().DisplayName(), "Robin");
}

// Meanwhile the client is killed, requests and answers are lost, the session ends, the server rests, battles are lost.
class HardTraining : public Obedient, public testing::WithParamInterface<int> {
protected:
    struct Killed {};

    HardTraining() {
        Seed(static_cast<std::uint32_t>(GetParam()));
        runFrame = [this](double seconds) {
            engine::Loop::RunFrame(seconds);
            if (++m_frame < m_nextMishap) return;
            m_nextMishap = m_frame + 300 + Below(900);
            Strike();
        };
        beforeFirstFrame = [this] { SetResting(false); };
    }

    void Live() {
        try {
            if (!IsRunning()) Start();
            if (Below(6) == 0) TouchTheWrongThings();
            TakeATurn();
        } catch (const Killed&) {
        }
    }
    void EndMishaps() {
        m_nextMishap = std::numeric_limits<int>::max();
        SetResting(false);
    }

private:
    // And finds back to what the lesson points at.
    void TouchTheWrongThings() {
        Tell("touches the wrong things");
        for (int count = 4; count > 0; --count) {
            TapAt({static_cast<float>(Below(1280)), static_cast<float>(Below(720))});
            Wait(0.3);
        }
        if (State() == GameStates::FrontEnd && !Shown() && DialogName() != "DLG_RenamePlayer") GoHome();
    }
    void Strike() {
        const std::string player = GameServerBackend::Instance()->UserId();
        const char* const key = "FTUE_SetProgress";
        switch (SetResting(false) ? -1 : Below(8)) {
            case 0:
                Tell("killed");
                Kill();
                throw Killed();
            case 1:
                Tell("a request is lost");
                return Levers().LoseNextRequest(key);
            case 2:
                Tell("an answer is lost");
                return Levers().LoseNextAnswer(key);
            case 3:
                Tell("an answer is late");
                return Levers().DelayNext(key, 4000);
            case 4:
                Tell("the session is ended");
                return Levers().EndSessions(player);
            case 5:
                Tell("maintenance");
                SetResting(true);
                return Levers().Push(player, "ServerUnderMaintenance", services::Json::Object());
            case 6:
                Tell("the general is nearly dead");
                if (GameManager::Instance()->IsInGameplayState())
                    GameManager::Instance()->GetLocalPlayer()->OverrideGeneralUnitCurrentHealth(Fixed(1));
                return;
            default:
                return;
        }
    }
    // Whether that changes anything.
    bool SetResting(bool resting) {
        constexpr const char* c_statusFile = "corvane/live/config/config.json";
        if (!IsRunning()) return false;
        Own().GetFiles().Restore(c_statusFile);
        if (resting) Own().GetFiles().Replace(c_statusFile, R"({"ServerState": 0, "PullRate": 2})");
        return std::exchange(m_isResting, resting) != resting;
    }
    void Tell(const char* mishap) {
        if (std::getenv("CORVANE_LOG")) std::printf("*** %s: %s\n", mishap, Whereabouts().c_str());
    }
    int Below(int limit) { return static_cast<int>(m_random() % static_cast<unsigned>(limit)); }

    std::mt19937 m_random{static_cast<std::uint32_t>(GetParam())};
    int m_frame = 0;
    int m_nextMishap = 600;
    bool m_isResting = false;
};

TEST_P(HardTraining, LeadsHomeAllTheSameAndGivesEachThingOnce) {
    constexpr int c_mostTurns = 1500;
    for (int turns = 0; turns < c_mostTurns && !(IsRunning() && TutorialProgress::Get().IsLastSetComplete() &&
                                                 TutorialProgress::Get().IsRunning());
         ++turns)
        Live();
    EndMishaps();
    if (!IsRunning()) Start();
    EXPECT_TRUE(Lessons().IsLastSetComplete()) << Lessons().EarliestIncompleteSet() << ": " << Whereabouts();
    GoHome();
    Wait(10);
    EXPECT_FALSE(PointerInputModule_QM::IsInputRestricted());
    const std::string player = GameServerBackend::Instance()->UserId();
    const std::string belongings = BelongingsInTheClient();
    Stop();
    EXPECT_EQ(belongings, BelongingsOnTheServer(ServerDatabase(), player));
}

std::vector<int> HardSeeds() {
    if (const char* const seed = std::getenv("CORVANE_HARD_TRAINING_SEED")) return {std::stoi(seed)};
    return {1, 9};
}
INSTANTIATE_TEST_SUITE_P(Seed, HardTraining, testing::ValuesIn(HardSeeds()), testing::PrintToStringParamName());

}  // namespace
