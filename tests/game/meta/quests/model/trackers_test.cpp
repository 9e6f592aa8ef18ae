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
    for (const auto& [key, tracker] : trackers) {
        const auto& counts = tracker->TrackerData();
        if (key == "wonWithGeneral") EXPECT_EQ(counts.contains(own.GeneralUnitId()), match.GetResult().winnerIdx == 0);
        if (key == "quickWin") EXPECT_TRUE(counts.empty()) << "nothing counted is told, too";
        tracker->Shutdown();
    }
    const int won = trackers["wonWithGeneral"]->TrackerData().contains(own.GeneralUnitId());
    QM::Messaging::Dispatch(Messages::OnMatchEnded, GameManager::Instance()->GetLocalPlayer());
    EXPECT_EQ(trackers["wonWithGeneral"]->TrackerData().size(), static_cast<std::size_t>(won)) << "it has stopped";
}

}  // namespace
