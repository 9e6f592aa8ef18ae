#include <gtest/gtest.h>

#include "engine/base/reset.h"
#include "engine/content/content.h"
#include "engine/time/loop.h"
#include "game/client/game_types.h"
#include "game/match/arena/arena.h"
#include "game/match/flow/game_manager.h"
#include "game/match/offline/offline_application.h"
#include "game/match/placement/rules.h"
#include "game/match/players/player_deck.h"
#include "game/match/territory/player_territory.h"
#include "game/match/territory/territory_grid.h"
#include "game/sim/host/match_host.h"
#include "tests/game/client/match/local_match.h"

namespace {

// The real arena, and two players who do nothing.
class ArenaWaysTest : public testing::TestWithParam<const char*>, public LocalProfile {
protected:
    ArenaWaysTest() {
        RegisterGameTypes();
        engine::Content::Open();
        LocalProfile::Set(this);
        m_application.emplace();
        LocalMatch::Prepare(m_deck);
        m_application->StartMatch();
    }
    ~ArenaWaysTest() override {
        m_application.reset();
        engine::ResetProcess();
    }

    bool Until(const std::function<bool()>& happened, int frames) {
        for (; frames > 0 && !happened(); --frames) {
            m_application->Poll();
            engine::Loop::RunFrame(LockstepManager::c_frameTime + 1e-6);
        }
        return happened();
    }

    const DeckData* EquippedDeck() const override { return &m_deck; }

private:
    DeckData m_deck{"generalBrugnarr", {GetParam()}};
    std::optional<OfflineApplication> m_application;
};

// Towers and generals stand on one line, along which the way leads: nothing pushes a unit on it to either side.
TEST_P(ArenaWaysTest, WhoStartsRightBehindTheOwnTowerOrGeneralGetsPast) {
    ASSERT_TRUE(Until([] { return GameManager::Instance()->IsInGameplayState(); }, 1000));
    for (const int fromMiddle : {22, 30}) {
        for (Player* player : GameManager::Instance()->GetPlayers()) {
            const int forward = player->PlayDirection();
            const FixedVec3 start(Fixed(11), Fixed(), Fixed(-fromMiddle * forward));
            LockstepEntity& unit = *UnitSource::Get().SpawnUnit(GetParam(), player->Deck(), start,
                                                                EntitySpawnType::Default, -1, nullptr, nullptr);
            EXPECT_TRUE(Until([&] { return unit.Position.Current().z * forward > -13; }, 20 * 30))
                << "from " << start.ToString() << " only to " << unit.Position.Current().ToString();
            unit.Destroy();
        }
    }
}

// Online the other client refuses troops elsewhere.
TEST_P(ArenaWaysTest, WhereverAFingerPointsTroopsLandOnOwnGround) {
    ASSERT_TRUE(Until([] { return GameManager::Instance()->IsInGameplayState(); }, 1000));
    const Arena& arena = *GameManager::Instance()->GetArena();
    const TerritoryGrid& ground = *arena.GetTerritoryGrid();
    ActionTargeting troops;
    troops.m_targetArea = LockstepActionArea::Territory;
    for (Player* player : GameManager::Instance()->GetPlayers()) {
        const PlacementRules rules(arena.GetEnvGrid(), &ground, player);
        for (int i = 0; i < 8000; ++i) {
            if (i == 4000) player->Territory()->OnTowerDestroyed();  // his own: other ground, but none that is new
            const int layer = i % 2;
            player->SetTerritory(layer);
            PlacementAim aim;
            aim.ground = {static_cast<float>(i % 61) - 20, 0, static_cast<float>(i % 89) - 44};
            const float size = 2 + static_cast<float>(i % 3);
            const engine::Vec3 place = rules.PlaceBox(troops, {size, size, 1}, aim).position;
            ASSERT_TRUE(ground.IsHeldInSimulation(FixedVec3::CreateFromFloat(place), player->PlayerIdx(), layer))
                << place.x << ", " << place.z;
        }
    }
}

INSTANTIATE_TEST_SUITE_P(LightHeavyAndFlying, ArenaWaysTest, testing::Values("uFootman", "hTrundle", "uDrake"),
                         [](const auto& unit) { return std::string(unit.param); });

}  // namespace
