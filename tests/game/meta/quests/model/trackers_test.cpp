#include <gtest/gtest.h>

#include "engine/engine.h"
#include "game/appflow/offline/offline_match.h"
#include "game/client/game_types.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_messages.h"
#include "game/meta/quests/model/battle/quest_tracker_config.h"

namespace {

// A whole battle between two computer players, counted as the content says.
TEST(QuestTrackers, CountABattleForTheirSideAlone) {
    RegisterGameTypes();
    engine::Content::Open();
    OfflineMatch match({.seed = 7, .decks = {*OfflineMatch::LoadDeck("A"), *OfflineMatch::LoadDeck("B")}});
    QuestTrackers trackers = QuestTrackerConfig::Instance()->BuildQuestTrackerList();
    while (match.RunFrame(OfflineMatch::c_frameSeconds)) continue;
    const DeckData own = *OfflineMatch::LoadDeck("A");

    int cards = 0;
    for (const auto& [unitId, count] : trackers["cardPlayed"]->TrackerData()) {
        if (own.IsUnitEquipped(unitId)) cards += count;
    }
    EXPECT_GT(cards, 8);
    EXPECT_LT(cards, 40) << "each card once";
    EXPECT_GT(trackers["fighterDefeated"]->TrackerData().size(), 0u);
    EXPECT_TRUE(trackers["quickWin"]->TrackerData().empty()) << "what saw nothing is there, too";
    const std::map<std::string, int>& wins = trackers["wonWithGeneral"]->TrackerData();
    EXPECT_EQ(wins.contains(own.GeneralUnitId()), match.GetResult().winnerIdx == 0);

    const std::map<std::string, int> before = wins;
    trackers["wonWithGeneral"]->Shutdown();
    QM::Messaging::Dispatch(Messages::OnMatchEnded, GameManager::Instance()->GetLocalPlayer());
    EXPECT_EQ(wins, before);
}

}  // namespace
