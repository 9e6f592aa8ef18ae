/*
 * Checks which record and level a unit's stats are read from, and what a read gives when there is
 * nothing to read. Cards acts as the global UnitSource with a small catalogue and deck, so it has
 * to be registered before the first spawn. Spawning through the fixture gives an entity its
 * player, parent and definition, and the tests then read record, level and values back from its
 * UnitStats.
 */
#include "game/units/stats/unit_stats.h"

#include <gtest/gtest.h>

#include "engine/base/reset.h"
#include "game/player/catalogue/stat_sources.h"
#include "tests/game/sim/test_match.h"

namespace {

// Some cards, one of which lies in the local player's deck.
class Cards : public UnitSource {
public:
    Cards() {
        UnitSource::Set(this);
        // The single stat row reads attackable.health, so other stat types find no row.
        UnitStatData health;
        health.StatType = UnitStatType::Health;
        health.DefinitionMapping = StatPath("attackable.health");
        health.UpgradeMode = StatUpgradeMode::StandardPercentage;
        m_stats.SetStatsData({health});

        Add(R"({"unitId": "general", "category": "general", "attackable": {"health": 2000}})");
        Add(R"({"unitId": "hero", "playerSpawnable": {}, "attackable": {"health": 500}})");
        Add(R"({"unitId": "wolf", "attackable": {"health": 100}})");
        Add(R"({"unitId": "bear", "statsUnitId": "bearCard", "attackable": {"health": 300}})");
        Add(R"({"unitId": "bearCard", "playerSpawnable": {}})");
        Add(R"({"unitId": "ghost", "playerSpawnable": {}})");
        Add(R"({"unitId": "gate", "category": "structure", "attackable": {"health": 1000}})");
    }
    ~Cards() override { UnitSource::Set(nullptr); }

    // An unknown id throws here instead of giving null.
    const UnitDefinition* GetUnitDefinition(const std::string& unitId) const override { return &m_units.at(unitId); }
    std::unique_ptr<EntityStats> CreateStats(LockstepEntity& entity, UnitStatsInfoPtr) const override {
        auto stats = std::make_unique<UnitStats>(entity, entity.Player());
        stats->SetUnitStatsData(&m_stats);
        return stats;
    }
    bool HasUnitInPlayerDeck(int, const std::string& unitId) const override { return m_deck.contains(unitId); }
    UnitStatsInfoPtr GetStatsForUnit(int peerId, const std::string& unitId, int notInDeck) const override {
        const auto card = m_deck.find(unitId);
        // A card in the deck brings its own level, such as 4 for the hero; for others the caller's
        // notInDeck is passed on.
        return UnitSource::GetStatsForUnit(peerId, unitId, card == m_deck.end() ? notInDeck : card->second);
    }

private:
    void Add(std::string_view json) {
        const UnitDefinition unit(std::make_shared<QM::QMDataObject>(json));
        m_units.emplace(unit.UnitId(), unit);
    }

    StatsData_Container m_stats;
    std::map<std::string, UnitDefinition> m_units;
    std::map<std::string, int> m_deck{{"general", 6}, {"hero", 4}};
};

class UnitStatsTest : public testing::Test {
protected:
    UnitStatsTest() { match.Start(); }
    ~UnitStatsTest() override { engine::ResetProcess(); }

    LockstepEntity& Spawn(const std::string& unitId, MatchPlayer* player, LockstepEntity* parent = nullptr) {
        return match.Entities().SpawnInternal(*match.idlerTemplate, parent, FixedVec3(), EntitySpawnType::Default,
                                              [&](LockstepEntity& entity) {
                                                  // CreateStats reads the entity's player, so it must
                                                  // be set before the stats are made.
                                                  entity.SetPlayer(player);
                                                  entity.ApplyUnitDefinition(cards.GetUnitDefinition(unitId));
                                              });
    }
    static UnitStats& StatsOf(LockstepEntity& entity) { return static_cast<UnitStats&>(*entity.Stats()); }

    // The order matters: the match is destroyed first, while the definitions and stat rows its
    // entities were given still exist.
    Cards cards;
    TestMatch match;
};

TEST_F(UnitStatsTest, LevelComesFromTheDeckOrTheParent) {
    // A summoned unit takes its parent's level: a wolf of the hero is 4, a ghost of the general 6,
    // though alone it is 1. The bear also gets the hero's 4, but under its own bearCard record. A
    // gate passes nothing on, and without a player the level stays 1 whatever the deck says.
    const struct {
        const char* unit;
        const char* parent;
        bool isNeutral;
        const char* readsStatsOf;  // null: of nobody
        int level;
    } cases[] = {
        {"hero", nullptr, false, "hero", 4},       {"ghost", nullptr, false, "ghost", 1},
        {"ghost", "general", false, "general", 6}, {"wolf", "hero", false, "hero", 4},
        {"wolf", nullptr, false, nullptr, 1},      {"wolf", "gate", false, nullptr, 1},
        {"bear", "hero", false, "bearCard", 4},    {"bear", nullptr, false, nullptr, 1},
        {"gate", nullptr, false, "gate", 1},       {"gate", nullptr, true, "gate", 1},
        {"hero", nullptr, true, "hero", 1},        {"bear", "hero", true, "bearCard", 1},
    };
    for (const auto& [unit, parent, isNeutral, readsStatsOf, level] : cases) {
        MatchPlayer* const player = isNeutral ? nullptr : &match.local;
        const UnitStats& stats = StatsOf(Spawn(unit, player, parent ? &Spawn(parent, player) : nullptr));
        const std::string place =
            std::string(unit) + " of " + (parent ? parent : "nobody") + ", neutral: " + std::to_string(isNeutral);
        EXPECT_EQ(stats.GetStatsInfo() ? stats.GetStatsInfo()->unitId : "", readsStatsOf ? readsStatsOf : "") << place;
        EXPECT_EQ(stats.Level(), level) << place;
    }
}

TEST_F(UnitStatsTest, SummonedUnitGrowsWithItsParent) {
    LockstepEntity& hero = Spawn("hero", &match.local);
    LockstepEntity& wolf = Spawn("wolf", &match.local, &hero);
    EXPECT_EQ(StatsOf(wolf).GetStatsInfo(), StatsOf(hero).GetStatsInfo()) << "the same record, not a copy";
    // The hero's level 4 is three above the first, and each of these adds 5% of the wolf's 100:
    // 115 in all.
    EXPECT_EQ(wolf.GetStatValueAsFixed(UnitStatType::Health), Fixed(100 + 3 * 5)) << "its own health at that level";
}

TEST_F(UnitStatsTest, HowFarACardCanRiseIsUpToTheRules) {
    // Registers itself as the global rules and withdraws when the test ends, so that later tests
    // don't find a dangling pointer.
    struct Rules : CardLevelRules {
        Rules() { CardLevelRules::Set(this); }
        ~Rules() override { CardLevelRules::Set(nullptr); }
        int GetMaxLevel(const UnitDefinition* unit) const override { return unit->UnitId() == "hero" ? 9 : 3; }
    } rules;
    EXPECT_EQ(cards.GetMaxLevel(*cards.GetUnitDefinition("hero")), 9);
    EXPECT_EQ(cards.GetMaxLevel(*cards.GetUnitDefinition("ghost")), 3);
}

TEST_F(UnitStatsTest, AbsentIsNotZero) {
    LockstepEntity& hero = Spawn("hero", &match.local);
    LockstepEntity& stray = Spawn("wolf", &match.local);
    LockstepEntity& ghost = Spawn("ghost", &match.local);

    // Four ways to have no value: no row for the type, the type None, no record at all, and a
    // record whose card has nothing at the path. A 7 coming back shows that the fallback was used.
    EXPECT_EQ(hero.TryGetStatValueAsFixed(UnitStatType::Aggro), std::nullopt) << "no such row";
    EXPECT_EQ(hero.GetStatValueAsFixed(UnitStatType::None, Fixed(7)), Fixed(7));
    EXPECT_EQ(stray.GetStatValueAsFixed(UnitStatType::Health, Fixed(7)), Fixed(7)) << "reads nobody's stats";
    EXPECT_EQ(ghost.GetStatValueAsFixed(UnitStatType::Health, Fixed(7)), Fixed(7)) << "nothing at the path";

    EXPECT_EQ(hero.TryGetStatValueAsFloat(UnitStatType::Aggro), std::nullopt);
    EXPECT_EQ(hero.TryGetStatValueAsInt(UnitStatType::Aggro), std::nullopt);

    // 2.5 read as a whole number gives 3, so it is not simply cut off.
    StatsOf(hero).SetStatOverride("attackable.health", Fixed::CreateFromHundredths(250));
    EXPECT_NEAR(hero.TryGetStatValueAsFloat(UnitStatType::Health).value_or(0), 2.5, 1e-3);
    EXPECT_EQ(hero.TryGetStatValueAsInt(UnitStatType::Health), 3);
    StatsOf(hero).SetStatOverride("attackable.health", Fixed::Zero);
    // A zero that has been set counts as a value, and the fallback 7 stays unused.
    EXPECT_EQ(hero.GetStatValueAsFixed(UnitStatType::Health, Fixed(7)), Fixed::Zero);
}

}  // namespace
