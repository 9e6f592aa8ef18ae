#include "game/appflow/offline/offline_match.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "engine/base/reset.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "game/client/game_types.h"
#include "game/client/start_up.h"
#include "game/core/data/json.h"
#include "game/core/services/module_log.h"
#include "game/core/services/provider.h"
#include "game/core/utilities/reflection_helper.h"
#include "game/match/flow/game_manager.h"
#include "game/match/players/player_deck.h"
#include "game/sim/entities/entity_manager.h"
#include "game/sim/replay/replay.h"
#include "game/units/health/status_effects.h"
#include "game/units/kinds/unit_base.h"

namespace {

// With the project's own content.
class OfflineMatchTest : public testing::Test {
protected:
    OfflineMatchTest() {
        RegisterGameTypes();
        QM::ModuleLog::Get("ArtificialIntelligenceBase").SetIsEnabled(false);
    }
    ~OfflineMatchTest() override { engine::ResetProcess(); }

    static OfflineMatch::Result Play(int seed) {
        engine::Content::Open();
        return OfflineMatch({seed, {*OfflineMatch::LoadDeck("A"), *OfflineMatch::LoadDeck("B")}}).Run();
    }
    static OfflineMatch::Result Replay(const OfflineMatch::Result& played) {
        engine::Content::Open();
        return OfflineMatch(std::make_shared<GameReplay>(played.recording)).Run();
    }
};

class FrameCounter : public QM::Provider<FrameCounter> {
public:
    static void Describe(engine::TypeBuilder<FrameCounter>& type) {
        type.Class<Provider<FrameCounter>>("FrameCounter");
    }
    bool ShouldRun() const override { return true; }
    void BeginPerformOperation() override {}
    void PerformOperation() override { ++frames; }
    void EndPerformOperation() override {}
    int frames = 0;
};

}  // namespace

TEST_F(OfflineMatchTest, TheSameSeedGivesTheSameMatch) {
    const OfflineMatch::Result first = Play(7);
    const OfflineMatch::Result again = Play(7);
    EXPECT_GT(first.frames, 60 * 30);
    EXPECT_EQ(again.frames, first.frames);
    EXPECT_EQ(again.stateHash, first.stateHash);
    EXPECT_NE(Play(8).stateHash, first.stateHash);
}

TEST_F(OfflineMatchTest, AReplayRunsAsItsMatchDid) {
    const OfflineMatch::Result played = Play(3);
    const OfflineMatch::Result replayed = Replay(played);
    EXPECT_EQ(replayed.divergence, "");
    EXPECT_EQ(replayed.frames, played.frames);
    EXPECT_EQ(replayed.stateHash, played.stateHash);
    EXPECT_EQ(replayed.winnerIdx, played.winnerIdx);
}

// What a device decides by who plays on it must not reach the simulation.
TEST_F(OfflineMatchTest, ItIsTheSameMatchFromTheFarSide) {
    const OfflineMatch::Result played = Play(3);
    const QM::QMDataObjectPtr recorded = played.recording->GetQMDataObject("playerData");
    const auto players = std::make_shared<QM::DataList>();
    const auto asPlayed = recorded->GetQMDataObjectList("players");
    for (const QM::QMDataObjectPtr& player : asPlayed.value()) {
        const bool isFar = player->GetInt("peerId") == 2;
        player->SetValue("playerId", isFar ? ClientIdentity::Get().BackendUserId() : "somebody else");
        players->push_back(std::make_shared<QM::DataMap>(*player));
    }
    recorded->SetValue("players", players);
    ASSERT_EQ(GameReplay(played.recording).GetLeftPlayerIdx(), 1);
    const OfflineMatch::Result replayed = Replay(played);
    EXPECT_EQ(replayed.divergence, "");
    EXPECT_EQ(replayed.stateHash, played.stateHash);
}

TEST_F(OfflineMatchTest, AReplayEndsWhereOneHadLeft) {
    const OfflineMatch::Result played = Play(3);
    played.recording->SetValue("numSimulatedFrames", 1000);
    for (const int winnerIdx : {0, 1, -1}) {
        played.recording->SetValue("winnerPeerId", winnerIdx < 0 ? -1 : winnerIdx + 1);
        const OfflineMatch::Result replayed = Replay(played);
        EXPECT_EQ(replayed.frames, 1000);
        EXPECT_EQ(replayed.winnerIdx, winnerIdx);
    }
}

TEST_F(OfflineMatchTest, AReplayOfAnotherMatchIsFoundOut) {
    const OfflineMatch::Result played = Play(3);
    played.recording->GetQMDataObject("gameSettings")->SetValue("rngSeed", 4);
    const OfflineMatch::Result replayed = Replay(played);
    EXPECT_NE(replayed.divergence.find("between frames"), std::string::npos) << replayed.divergence;
}

// Whoever shares a battle against the computer may have written its recording himself.
TEST_F(OfflineMatchTest, ARecordingPlaysNothingThatIsNoCard) {
    const OfflineMatch::Result played = Play(3);
    played.recording->SetValue("commands", QM::Json::Deserialize(R"([
        {"xfr": 320, "ent": 100005, "act": "bonus_uninitialised"},
        {"xfr": 330, "ent": 100005, "act": "cmd:bonusCard0", "uid": "playerDeck"},
        {"xfr": 500, "ent": 100005, "act": "b0"}])",
                                                                 false));
    played.recording->SetValue("syncChecks", QM::Json::Deserialize("[]", false));
    played.recording->SetValue("numSimulatedFrames", 600);
    EXPECT_EQ(Replay(played).frames, 600);
}

TEST_F(OfflineMatchTest, ARecordingCantCrowdTheArena) {
    const OfflineMatch::Result played = Play(3);
    const auto commands = std::make_shared<QM::DataList>();
    for (int i = 0; i < 1900; ++i) {
        commands->push_back(QM::Json::Deserialize(R"({"xfr": 320, "ent": 100005, "act": "c0"})", false));
    }
    played.recording->SetValue("commands", commands);
    played.recording->SetValue("syncChecks", QM::Json::Deserialize("[]", false));
    played.recording->SetValue("numSimulatedFrames", 330);
    engine::Content::Open();
    OfflineMatch match(std::make_shared<GameReplay>(played.recording));
    std::size_t most = 0;
    while (match.RunFrame(OfflineMatch::c_frameSeconds)) {
        if (const LockstepEntityManager* battle = LockstepManager::CurrentEntityManager()) {
            most = std::max(most, battle->GetEntities().size());
        }
    }
    EXPECT_GE(most, 500u);
    EXPECT_LT(most, 600u);
}

TEST_F(OfflineMatchTest, NobodyBeginsToWatchAfterTheFirstFrame) {
    engine::Content::Open();
    OfflineMatch match({1, {*OfflineMatch::LoadDeck("A"), *OfflineMatch::LoadDeck("B")}});
    match.RunFrame(OfflineMatch::c_frameSeconds);
    EXPECT_THROW(match.ShowArena(), engine::Error);
}

TEST_F(OfflineMatchTest, FrostAndPoisonHoldOnUnits) {
    std::set<StatusEffectType> seen;
    for (const int seed : {1, 2, 3}) {  // not every match has both
        engine::Content::Open();
        OfflineMatch match({seed, {*OfflineMatch::LoadDeck("A"), *OfflineMatch::LoadDeck("B")}});
        while (match.RunFrame(OfflineMatch::c_frameSeconds)) {
            if (!GameManager::Instance()->IsInGameplayState()) continue;
            const LockstepEntityManager& entities = *LockstepManager::Instance()->EntityManager();
            for (LockstepEntity* entity : entities.GetAllAttackables(EntityFactionSet::Everything())) {
                if (UnitBase* unit = entity->AsUnit()) {
                    for (const StatusEffectType type : unit->GetStatusEffectManager()->GetCurrentStatusEffects()) {
                        seen.insert(type);
                    }
                }
            }
        }
    }
    EXPECT_TRUE(seen.contains(StatusEffectType::Freeze));
    EXPECT_TRUE(seen.contains(StatusEffectType::Poison));
}

TEST_F(OfflineMatchTest, WhoClaimsTheGateIsGivenOneOfItsCards) {
    struct Gate : MatchView {
        void PlayBonusCardSequence(PlayerDeck& deck, const std::string& unitId) override {
            receiver = deck.Player()->PlayerIdx();
            card = unitId;
        }
        void OnRiftdoorClaimed(Player& owner) override { claimer = owner.PlayerIdx(); }
        int claimer = -1, receiver = -1;
        std::string card;
    } gate;
    for (int seed = 1; seed <= 10 && gate.claimer < 0; ++seed) {
        engine::Content::Open();
        OfflineMatch match({seed, {*OfflineMatch::LoadDeck("A"), *OfflineMatch::LoadDeck("B")}});
        MatchView::Set(&gate);
        match.Run();
    }
    ASSERT_GE(gate.claimer, 0);
    EXPECT_EQ(gate.receiver, gate.claimer);
    EXPECT_TRUE(std::set<std::string>({"uFootman", "uArcher", "uLancer"}).contains(gate.card)) << gate.card;
}

TEST_F(OfflineMatchTest, ProvidersRunOnlyInTheClientsOwnProcess) {
    engine::TypeRegistry::BeginModule(QM::ReflectionHelper::GetAssemblyName(QM::ScriptAssemblyType::Assembly_Game));
    engine::TypeRegistry::Add<FrameCounter>();
    for (const bool isClient : {false, true}) {
        engine::Content::Open();
        OfflineMatch::Setup setup{1, {*OfflineMatch::LoadDeck("A"), *OfflineMatch::LoadDeck("B")}};
        if (isClient) setup.startProcess = StartOfflineClientProcess;
        OfflineMatch match(setup);
        for (int frame = 0; frame < 30; ++frame) match.RunFrame(OfflineMatch::c_frameSeconds);
        EXPECT_EQ(FrameCounter::HasInstance() && FrameCounter::Instance()->frames > 0, isClient);
    }
}
