#include <gtest/gtest.h>

#include "game/meta/progression/model/seasons/seasons_provider.h"
#include "game/online/providers/property_provider.h"
#include "game/player/model/player_manager.h"
#include "tests/game/client/application/real_client.h"

namespace {

class TierArenas : public testing::Test, public RealClient {};

TEST_F(TierArenas, EachIsWhereItsPlayersFight) {
    Seed(1);
    GoHome();
    const ProgressionSettings ladder = *PropertyProvider::ProgressionSettings();
    for (int tier = 1; tier <= ladder.NumTiers(); ++tier) {
        const int missing = ladder.GetMinRankPointsForTier(tier) - PlayerManager::Player().RankPoints();
        if (missing > 0) PlayerManager::Instance()->DEV_AwardRankPoints(missing);
        Await("the next tier", [&] { return PlayerManager::Player().ActualTier() == tier; });
        GoHome();
        const League* const league = SeasonsProvider::Instance()->GetLeagueFromPlayerTier(tier);
        const std::string environment =
            (league ? league->tier : ArenaDefinitionData::Instance().GetTieredArena(tier)).ArenaEnvironment();

        EnterBattle();
        Wait(pictureFolder.empty() ? 0 : 20);
        Step("tier_" + std::to_string(tier));
        EXPECT_TRUE(engine::Scenes::Find("arena_crossing_" + environment)) << tier;
        WinBattle();
        GoHome();
    }
}

}  // namespace
