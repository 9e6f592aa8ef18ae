#include "game/match/players/battle_cheat.h"

#include <gtest/gtest.h>

#include <map>

#include "engine/base/reset.h"
#include "engine/content/content.h"
#include "game/appflow/offline/offline_match.h"
#include "game/client/game_types.h"
#include "game/core/services/module_log.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_controller.h"
#include "game/match/flow/match_messages.h"
#include "game/match/players/player_deck.h"
#include "game/sim/replay/replay.h"

namespace {

using Cheat = LockstepAction_BattleCheat;

class BattleCheat : public testing::Test {
protected:
    BattleCheat() {
        RegisterGameTypes();
        QM::ModuleLog::Get("ArtificialIntelligenceBase").SetIsEnabled(false);
    }
    ~BattleCheat() override { engine::ResetProcess(); }

    // What the backend is told, in the very frame in which the match ends.
    struct ToldScore : QM::MessageTarget {
        ToldScore() { QM::Messaging::AddListener(Messages::OnMatchEnded, this, &ToldScore::OnMatchEnded); }
        void OnMatchEnded(Player* winner) { points = GameManager::Instance()->GetVictoryPointsForPlayer(*winner); }
        int points = -1;
    };

    static void Do(const char* cheat, FixedVec2 target = {}, const std::string& unitId = {},
                   const std::string& extraArg = {}) {
        LockstepActions& actions = *GameManager::Instance()->GetLocalPlayer()->Deck()->Actions();
        const LockstepAction* const action = actions.FindAction(Cheat::ActionIdOf(cheat));
        ASSERT_TRUE(action) << cheat;
        actions.QueueCommand(*action, target, unitId, extraArg);
    }
};

}  // namespace

// A developer's report comes with a recording, which must show what he saw.
TEST_F(BattleCheat, ARecordingPlaysThemAll) {
    const FixedVec2 on{Fixed::One, Fixed::Zero};
    const std::map<int, std::function<void()>> plan = {
        {300, [&] { Do(Cheat::c_infiniteResource, on); }},
        {600, [&] { Do(Cheat::c_bonusCard, {}, GameManager::Instance()->RiftdoorBonusCards().front().m_unitId); }},
        {700, [&] { Do(Cheat::c_opponentsAbility); }},
        {900, [&] { Do(Cheat::c_killAll); }},
        {1000, [&] { Do(Cheat::c_aiEnabled); }},
        {1100, [&] { Do(Cheat::c_aiEnabled, on); }},
        {1200, [&] { Do(Cheat::c_killTower); }},
        {1500, [&] { Do(Cheat::c_win, {}, {}, "2"); }},
    };
    engine::Content::Open();
    OfflineMatch match({3, {*OfflineMatch::LoadDeck("A"), *OfflineMatch::LoadDeck("B")}});
    for (int frame = 0; match.RunFrame(OfflineMatch::c_frameSeconds);) {
        if (!GameManager::Instance()->IsInGameplayState() || LockstepManager::Instance()->CurrentFrame() == frame)
            continue;
        frame = LockstepManager::Instance()->CurrentFrame();
        if (const auto step = plan.find(frame); step != plan.end()) step->second();
    }
    const OfflineMatch::Result played = match.GetResult();
    EXPECT_EQ(played.winnerIdx, 0);
    EXPECT_LT(played.frames, 1700);

    engine::Content::Open();
    const OfflineMatch::Result replayed = OfflineMatch(std::make_shared<GameReplay>(played.recording)).Run();
    EXPECT_EQ(replayed.divergence, "");
    EXPECT_EQ(replayed.stateHash, played.stateHash);
}

TEST_F(BattleCheat, AFactionIsDefeated) {
    for (const EntityFaction faction : {EntityFaction::Team1, EntityFaction::Team2}) {
        engine::Content::Open();
        OfflineMatch match({3, {*OfflineMatch::LoadDeck("A"), *OfflineMatch::LoadDeck("B")}});
        bool isDone = false;
        while (match.RunFrame(OfflineMatch::c_frameSeconds)) {
            if (!GameManager::Instance()->IsInGameplayState() || std::exchange(isDone, true)) continue;
            Do(Cheat::c_defeatFaction, {Fixed::CreateRaw(static_cast<std::int32_t>(faction)), Fixed::Zero});
        }
        EXPECT_EQ(match.GetResult().winnerIdx, faction == EntityFaction::Team1 ? 1 : 0);
    }
}

TEST_F(BattleCheat, TheLastBlowIsInTheScore) {
    struct Blow {
        const char *cheat, *winType;
        int points, winnerIdx;
    };
    for (const auto& [cheat, winType, points, winnerIdx] :
         {Blow{Cheat::c_win, "3", 3, 0}, Blow{Cheat::c_win, "2", 2, 0}, Blow{Cheat::c_lose, "1b", 1, 1}}) {
        engine::Content::Open();
        OfflineMatch match({3, {*OfflineMatch::LoadDeck("A"), *OfflineMatch::LoadDeck("B")}});
        const ToldScore told;
        bool isDone = false;
        while (match.RunFrame(OfflineMatch::c_frameSeconds)) {
            if (!GameManager::Instance()->IsInGameplayState() || std::exchange(isDone, true)) continue;
            Do(cheat, {}, {}, winType);
        }
        EXPECT_EQ(told.points, points) << winType;
        EXPECT_EQ(match.GetResult().winnerIdx, winnerIdx) << winType;
    }
}
