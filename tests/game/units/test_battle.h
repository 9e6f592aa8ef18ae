/*
 * Sets up a small battle for tests: a walled field, two players with decks, and content read from
 * a test folder. TestBattle registers itself as the global UnitSource and BattleHost, so code that
 * spawns units, looks up cards or asks for the grid or the winner is answered by it. Its
 * constructor opens the content, builds the field, starts the match and places the decks, in that
 * order; tests then place units or queue commands and run frames. A second battle needs the first
 * to be gone, as both would register in the same place.
 */
#pragma once

#include <fstream>
#include <map>
#include <sstream>

#include "engine/base/reset.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "game/core/data/json.h"
#include "game/sim/commands/action.h"
#include "game/sim/grid/env_grid.h"
#include "game/units/attacks/attack_component_base.h"
#include "game/units/attacks/hero_ability_component_base.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/general_unit.h"
#include "game/units/spawning/battle_host.h"
#include "game/units/stats/unit_stats.h"
#include "game/units/units_types.h"
#include "tests/game/sim/test_match.h"

// Flat ground, walled in on all sides. Each player's units are led to the other's general.
class TestField : public EnvGrid {
public:
    static void Describe(engine::TypeBuilder<TestField>& type) { type.Class<EnvGrid>("TestField"); }
    static constexpr int c_generalFromEdge = 5;

    TestField& Cover(int halfArena) {
        // For a half of 20 this gives 40 by 40 tiles of size 1 with the corner at (-20, -20), so
        // that the world's origin is the middle of the field.
        m_width = m_height = halfArena * 2;
        m_cellSize = Fixed::One;
        m_origin = FixedVec2(Fixed::CreateFromInt(-halfArena), Fixed::CreateFromInt(-halfArena));
        return *this;
    }

protected:
    EnvGridTile ConstructTileAtCoords(int tx, int ty) const override {
        struct Wall {
            int tilesAway;
            int normalX, normalY;
        };
        // Tiles to the wall on each side, with the normal that leads back into the field. In a
        // corner two are equally near, and min_element keeps the first, so the x side wins over
        // the z side.
        const Wall walls[] = {{tx, 1, 0}, {m_width - 1 - tx, -1, 0}, {ty, 0, 1}, {m_height - 1 - ty, 0, -1}};
        const Wall& nearest = *std::min_element(std::begin(walls), std::end(walls),
                                                [](const Wall& a, const Wall& b) { return a.tilesAway < b.tilesAway; });
        EnvGridTile tile;
        tile.m_tileDefIdx = 1;
        // The flow leads from the tile's middle to the far general's place: with 40 tiles to (20,
        // 35), in the world (0, 15). Middles lie on halves and the goal on whole numbers, so the
        // vector is not zero when it is normalized.
        const FixedVec2 middle(Fixed::CreateFromInt(tx) + Fixed::Half, Fixed::CreateFromInt(ty) + Fixed::Half);
        const Fixed general = Fixed::CreateFromInt(m_height - c_generalFromEdge);
        tile.m_flowVec = (FixedVec2(Fixed::CreateFromInt(m_width / 2), general) - middle).Normalized();
        // The outermost tiles are the wall: their middle gets 0 - 0.5 = -0.5, inside it, and the
        // next ones 1 - 0.5 = 0.5.
        tile.m_sdfDistance = tile.m_sdfAirDistance = Fixed::CreateFromInt(nearest.tilesAway) - Fixed::Half;
        tile.m_sdfNormal = tile.m_sdfAirNormal =
            FixedVec2(Fixed::CreateFromInt(nearest.normalX), Fixed::CreateFromInt(nearest.normalY));
        return tile;
    }
};

// Hits everybody near the hero at the animation's impact, and throws them.
class Shockwave : public HeroAbilityComponentBase {
public:
    static void Describe(engine::TypeBuilder<Shockwave>& type) { type.Class<HeroAbilityComponentBase>("Shockwave"); }
    void OnImpactEvent() override {
        FlagAbilityEffectStarted();
        AttackComponentBase& attack = *m_hero->AttackComponent();
        std::vector<LockstepEntity*> victims;
        LockstepEntityManager::RadiusQuery around;
        around.pos = m_hero->Position.Current();
        around.searchRangeOuter = Fixed::CreateFromInt(5);
        around.factions = m_hero->TargetFactions();
        around.sourceEntity = m_hero;
        m_hero->EntityManager()->GetAllAttackablesInsideRadius(around, victims);
        HitOptions hit;
        hit.knockback = KnockbackStrength::Low;
        hit.damageOriginPos = m_hero->Position.Current();
        attack.ApplyDamageToList(victims, hit);
        // The blow is the whole ability, so it is over at once.
        m_completed = true;
    }
};

// A player that remembers its deck and general without owning them. Until a general has been set
// it counts as not alive.
class TestCommander : public TestPlayer {
public:
    using TestPlayer::TestPlayer;
    LockstepEntity* DeckEntity() const override { return deck; }
    void SetGeneralUnit(GeneralUnit* unit) override { general = unit; }
    bool IsGeneralAlive() const override { return general && !general->IsDead(); }

    LockstepEntity* deck = nullptr;
    GeneralUnit* general = nullptr;
};

// Two players with decks on a walled field, and the units of tests/game/units/battle to fight for them.
class TestBattle : public TestMatch, public UnitSource, public BattleHost {
public:
    explicit TestBattle(int halfArena = 20, const std::filesystem::path& content = Units()) : TestMatch(halfArena) {
        // Registered first, so that whatever is asked while the field and the decks are made finds
        // this battle.
        UnitSource::Set(this);
        BattleHost::Set(this);
        players = {&near, &far};
        OpenContent(content);
        engine::SceneObject& ground = engine::SceneObject::New("ground");
        // Inactive until Cover has set size and origin, so that nothing run on activation meets a
        // field without them.
        ground.SetActive(false);
        m_field = &ground.AddComponent<TestField>().Cover(halfArena);
        ground.SetActive(true);
        Start();
        // The decks stand two units in from the edge, at z -18 and 18 for a half of 20, and the
        // far one is turned half round to face the near one.
        near.deck = &PlaceDeck(near, -halfArena + 2, Fixed::Zero);
        far.deck = &PlaceDeck(far, halfArena - 2, Fixed::Half);
    }
    ~TestBattle() override {
        BattleHost::Set(nullptr);
        UnitSource::Set(nullptr);
    }

    // The unit gets the player's deck as its parent. The cast is unchecked, so Unit must fit the
    // class in the content, and the id must name content that exists.
    template <class Unit = UnitBase>
    Unit& Place(const std::string& unitId, TestCommander& player, int x, int z,
                EntitySpawnType type = EntitySpawnType::Default) {
        return static_cast<Unit&>(*SpawnUnit(unitId, player.deck, At(x, z), type, -1, nullptr, nullptr));
    }
    static FixedVec3 At(int x, int z) { return {Fixed::CreateFromInt(x), Fixed(), Fixed::CreateFromInt(z)}; }

    static std::filesystem::path Units() {
        return engine::Content::DefaultFolder().parent_path() / "tests/game/units/battle";
    }

    // As a player does it: 8 frames later, the card's unit stands there.
    void Play(const std::string& card, TestCommander& player, int x, int z) {
        player.deck->Actions()->FindAction(card)->QueueCommand(At(x, z));
    }
    static void UseAbility(LockstepEntity& hero, int x, int z) {
        hero.Actions()->FindAction(NetMessageLockstepCommand::HeroAbilityActionId)->QueueCommand(At(x, z));
    }

    // The state of everything after each frame.
    std::vector<std::int32_t> RecordFrames(int count) {
        std::vector<std::int32_t> hashes;
        LockStepEntityHashBufferFast buffer;
        for (int i = 0; i < count; ++i) {
            // The hash is taken after the frame has run, so entry 0 is the state after the first
            // frame, not the starting one.
            RunFrames(1);
            buffer.Capture(Entities(), Manager().CurrentFrame());
            hashes.push_back(buffer.FrameHash());
        }
        return hashes;
    }

    // --- UnitSource
    const UnitDefinition* GetUnitDefinition(const std::string& unitId) const override {
        const auto found = m_cards.find(unitId);
        return found == m_cards.end() ? nullptr : &found->second;
    }
    LockstepEntity* SpawnUnit(const std::string& unitId, LockstepEntity* parent, FixedVec3 place, EntitySpawnType type,
                              int, UnitStatsInfoPtr, const StatsData_Container*) override {
        auto* original = dynamic_cast<engine::SceneObject*>(engine::Content::Load(unitId));
        if (!original) return nullptr;
        const UnitDefinition* card = GetUnitDefinition(unitId);
        return &Entities().SpawnInternal(*original, parent, place, type, [&](LockstepEntity& entity) {
            if (card) entity.ApplyUnitDefinition(card);
        });
    }
    std::unique_ptr<EntityStats> CreateStats(LockstepEntity& entity, UnitStatsInfoPtr) const override {
        // Whatever record the caller passes, a unit gets a new one under its own id, so a summoned
        // unit does not share its parent's.
        auto stats = std::make_unique<UnitStats>(std::make_shared<UnitStatsInfo>(UnitStatsInfo{entity.UnitId(), 1}));
        stats->SetUnitStatsData(&m_stats);
        return stats;
    }

    // --- MatchHost and BattleHost
    EnvGrid* GetEnvGrid() const override { return m_field; }
    int WinnerPeerId() const override { return winnerPeerId; }

    TestCommander near{0, true};
    TestCommander far{1, false};
    int winnerPeerId = -1;

private:
    void OpenContent(const std::filesystem::path& folder) {
        RegisterUnitsTypes();
        // Shockwave is defined here and not among the game's types, so it is added by itself,
        // before the content that may name it is opened.
        engine::TypeRegistry::Add<Shockwave>();
        engine::Content::Open(folder);

        std::stringstream json;
        json << std::ifstream(engine::Content::Folder() / "cards.json").rdbuf();
        const QM::DataValue cards = QM::Json::Deserialize(json.str(), true);
        for (const QM::DataValue& card : *std::get<QM::DataListPtr>(cards)) {
            UnitDefinition unit(std::make_shared<QM::QMDataObject>(*std::get<QM::DataMapPtr>(card)));
            m_cards.emplace(unit.UnitId(), unit);
        }

        std::vector<UnitStatData> stats;
        // Where in a card each stat is found. A type that is missing here gets no row, so a card's
        // value for it is not read.
        const std::pair<UnitStatType, const char*> paths[] = {
            {UnitStatType::Health, "attackable.health"},
            {UnitStatType::AttackDamage, "behaviourAttack.damagePerHit"},
            {UnitStatType::AttackRange, "behaviourAttack.attackRange"},
            {UnitStatType::ChargeDamage, "behaviourAttack.chargeDamage"},
            {UnitStatType::AbilityDamage, "heroAbility.abilityDamage"},
            {UnitStatType::AbilitySplashDamage, "heroAbility.splashDamage"},
            {UnitStatType::AbilityEffectRadius, "heroAbility.effectRadius"},
            {UnitStatType::AbilityHealingAmount, "heroAbility.healing"},
            {UnitStatType::AbilityRange, "heroAbility.reach"},
            {UnitStatType::AbilityDuration, "heroAbility.duration"},
            {UnitStatType::AbilityTickRate, "heroAbility.tickRate"},
            {UnitStatType::AbilityTickDamage, "heroAbility.tickDamage"},
            {UnitStatType::AbilityUnitCount, "heroAbility.unitCount"},
            {UnitStatType::AbilityLifedrain, "heroAbility.lifedrain"},
            {UnitStatType::AbilityChargeTime, "heroAbility.chargeTime"},
            {UnitStatType::PassiveAbilityDuration, "heroAbility.passiveDuration"},
            {UnitStatType::DeathDamage, "heroAbility.deathDamage"},
            {UnitStatType::DeathDamageRange, "heroAbility.deathDamageRange"},
            {UnitStatType::HealAmount, "heroAbility.heal"},
            {UnitStatType::SelfHarm, "heroAbility.selfHarm"},
        };
        for (const auto& [type, path] : paths) {
            stats.emplace_back().StatType = type;
            stats.back().DefinitionMapping = StatPath(path);
        }
        m_stats.SetStatsData(std::move(stats));
    }

    LockstepEntity& PlaceDeck(TestCommander& player, int z, Fixed heading) {
        auto& original = dynamic_cast<engine::SceneObject&>(*engine::Content::Load("deck"));
        // Player, faction and heading are set in the callback, while the deck is being made. The
        // player's own deck pointer is still null then, as the constructor sets it from the
        // result.
        LockstepEntity& deck =
            Entities().SpawnInternal(original, nullptr, At(0, z), EntitySpawnType::Default, [&](LockstepEntity& made) {
                made.SetPlayer(&player);
                made.SetFaction(player.Faction(), true, false);
                made.Orientation.Init(heading);
            });
        for (LockstepAction* action : deck.Actions()->ActionList()) {
            // The cast expects a deck of spawn actions alone, and at() throws for a card that
            // cards.json lacks.
            auto& card = static_cast<LockstepAction_Spawn&>(*action);
            const UnitDefinition& unit = m_cards.at(card.UnitId());
            card.SetSpawnUnitType(unit.GetUnitType());
            card.InitFromUnitId(&deck, card.ActionId(), card.UnitId(), unit.HeroAbilityDef(), nullptr);
        }
        return deck;
    }

    // Pointers into the cards and the stat rows are handed out, so both should stay as OpenContent
    // filled them.
    std::map<std::string, UnitDefinition> m_cards;
    StatsData_Container m_stats;
    TestField* m_field = nullptr;
};
