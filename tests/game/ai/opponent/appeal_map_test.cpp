#include "game/ai/opponent/appeal_map.h"

#include "game/ai/opponent/ai_definition.h"
#include "game/units/health/lockstep_attackable.h"
#include "tests/game/ai/skirmish.h"

namespace {

using enum AICategory;

float Appeal(AppealMap& map, int tx, int ty, AICategory category = Melee) {
    return map.GetTileAt(tx, ty)->GetAppealForCategory(category);
}

float AppealAt(FixedVec3 place, AICategory category) {
    AppealMap& map = AppealMap::OfCurrentArena();
    int tx, ty;
    map.WorldToTileCoords(place.x.FloatValue(), place.z.FloatValue(), tx, ty);
    return Appeal(map, tx, ty, category);
}

}  // namespace

TEST(AppealMap, AppealFadesWithEveryStep) {
    Skirmish match({Definition(1)});
    match.Start();
    AppealMap& map = AppealMap::OfCurrentArena();
    struct Row {
        float score, scale;
        std::array<float, 4> atDistance;
    };
    for (const Row& row : {Row{0.5f, 1, {0.5f, 0, 0, 0}}, Row{2, 1, {2, 1.3513f, 0.2817f, 0}},
                           Row{-2, 1, {-2, -1.3513f, -0.2817f, 0}}, Row{2, 0.4f, {0.8f, 0.1513f, 0, 0}}}) {
        map.InitMap();
        const UnitAIData::AppealSetting setting{Melee, row.score};
        map.PropagateAppealInfluence(9, 17, {&setting, 1}, row.scale);
        for (int distance = 0; distance < 4; ++distance) {
            const float expected = row.atDistance[static_cast<std::size_t>(distance)];
            EXPECT_NEAR(Appeal(map, 9 + distance, 17), expected, 1e-3f) << row.score << " at " << distance;
            EXPECT_NEAR(Appeal(map, 9 - distance / 2, 17 + (distance + 1) / 2), expected, 1e-3f);
        }
    }
}

TEST(AppealMap, TilesMayBringAnAppealOfTheirOwn) {
    Skirmish match({Skirmish::File{"painted", R"({"components": [{"class": "AppealMap", "m_width": 2, "m_height": 1,
        "m_internalGridSerialised": [[], [{"category": "Ranged", "appeal": 2.5}]]}]})"}});
    auto& painted = dynamic_cast<engine::SceneObject&>(*engine::Content::Load("painted"));
    AppealMap& map = *engine::Instantiate(painted).GetComponent<AppealMap>();
    EXPECT_EQ(Appeal(map, 1, 0, Ranged), 2.5f);
    EXPECT_EQ(Appeal(map, 0, 0, Ranged), 0);
    EXPECT_EQ(Appeal(map, 1, 0, Melee), 0);
}

TEST(AppealMap, FromOutsideItReachesInAndOverlapsAmplify) {
    const Skirmish::File categories{"ai/categories", R"({ "asset": "AICategoryConfig", "m_settingsEditorMappings": [
        { "m_category": "AoE", "m_settings": { "m_overlapAmplification": 0.5 } }] })"};
    Skirmish match({categories});
    match.Start();
    AppealMap& map = AppealMap::OfCurrentArena();
    map.InitMap();
    const UnitAIData::AppealSetting settings[] = {{Melee, 2}, {AoE, 1}};
    map.PropagateAppealInfluence(-1, 5, settings, 1);
    EXPECT_NEAR(Appeal(map, 0, 5), 1.3513f, 1e-3f);
    map.PropagateAppealInfluence(9, 17, settings, 1);
    map.PropagateAppealInfluence(9, 17, settings, 1);
    EXPECT_FLOAT_EQ(Appeal(map, 9, 17), 4);
    EXPECT_FLOAT_EQ(Appeal(map, 9, 17, AoE), 1 * 1.5f + 1);
}

TEST(AppealMap, TheBestPlaceCanBeWalkedOnAndEqualsTakeTurns) {
    Skirmish match({});
    match.Start();
    AppealMap& map = AppealMap::OfCurrentArena();
    map.InitMap();
    map.GetTileAt(0, 17)->SetAppealForCategory(Melee, 9);  // in the cliff
    map.GetTileAt(14, 10)->SetAppealForCategory(Melee, 3);
    map.GetTileAt(14, 20)->SetAppealForCategory(Ranged, 3);
    const AICategory wanted[] = {Melee, Ranged};
    std::map<int, int> chosen;  // by z
    for (int i = 0; i < 100; ++i) {
        const std::optional<AppealMap::BestTile> best = map.FindBestTileForCategories(wanted);
        EXPECT_EQ(best->appeal, 3);
        EXPECT_EQ(best->position.x, Fixed(11));
        ++chosen[best->position.z.IntValue()];
    }
    EXPECT_EQ(chosen.size(), 2u);
    EXPECT_GT(chosen[-13], 25);
    EXPECT_GT(chosen[7], 25);
}

TEST(AppealMap, EnemiesSpreadByHealthAndOwnUnitsNever) {
    Skirmish match({Knows("uFootman", R"("m_appealSettings": [{ "m_category": "Ranged", "m_appealScore": 1 }])")});
    match.Start();
    UnitBase& wounded = match.Place(match.Human(), "uFootman", 7, 0);
    match.Place(match.Human(), "uFootman", 15, 0);
    match.Place(match.Bot(), "uFootman", 11, 8);
    LockstepAttackable& health = *LockstepAttackable::Of(wounded);
    health.SetCurrentHealth(health.m_initialHP / 2);
    AppealMap::OfCurrentArena().Rebuild(AIDefinition::Named("standard"), match.Bot());
    EXPECT_NEAR(AppealAt(match.At(7, 0), Ranged), 0.7f, 1e-3f);
    EXPECT_FLOAT_EQ(AppealAt(match.At(15, 0), Ranged), 1);
    EXPECT_EQ(AppealAt(match.At(11, 8), Ranged), 0);
}

TEST(AppealMap, WhoeverWalksSpreadsFromWhereItWillBe) {
    Skirmish match({Knows("uFootman", R"("m_appealSettings": [{ "m_category": "Ranged", "m_appealScore": 1 }])")});
    match.Start();
    const UnitBase& walker = match.Place(match.Human(), "uFootman", 11, -12);
    match.RunFrames(30);
    AppealMap::OfCurrentArena().Rebuild(AIDefinition::Named("standard"), match.Bot());
    const FixedVec3 ahead = walker.Position.Current() + match.At(0, 3 * 3);  // 3 s at its speed
    EXPECT_FLOAT_EQ(AppealAt(ahead, Ranged), 1);
    EXPECT_EQ(AppealAt(walker.Position.Current(), Ranged), 0);
}

TEST(AppealMap, TheGateDrawsEachSideToItsOwnEndOfTheLane) {
    Skirmish match(
        {Definition(1, 0, R"(, "m_capturePointAppeal": [{ "m_category": "GateLane", "m_appealScore": 2 }])")});
    match.Start();
    AppealMap& map = AppealMap::OfCurrentArena();
    const AICategory gate[] = {GateLane};
    for (Player* bot : {&match.Human(), &match.Bot()}) {
        map.Rebuild(AIDefinition::Named("standard"), *bot);
        const AppealMap::BestTile best = *map.FindBestTileForCategories(gate);
        EXPECT_FLOAT_EQ(best.appeal, 2 * 0.4f);
        EXPECT_GT(best.position.z * -bot->PlayDirection(), Fixed(5)) << "player " << bot->PlayerIdx();
        EXPECT_LT(best.position.x, Fixed(2));
    }
}
