#pragma once

#include <gtest/gtest.h>

#include "game/appflow/bundles/asset_bundle_manager.h"
#include "game/client/game_types.h"
#include "game/core/data/data_file.h"
#include "game/match/arena/spawn_point.h"
#include "game/match/flow/game_manager.h"
#include "game/match/players/player_deck.h"
#include "game/match/surroundings/match_units.h"
#include "game/units/health/status_effects.h"
#include "game/units/movement/lockstep_collider.h"
#include "tests/game/units/test_battle.h"

// Where a test wants one of the match's first units.
class ChosenSpawnPoint : public SpawnPoint {
public:
    static void Describe(engine::TypeBuilder<ChosenSpawnPoint>& type) { type.Class<SpawnPoint>("ChosenSpawnPoint"); }
    void Choose(const std::string& unitId, int playerIdx) {
        m_unitId = unitId;
        m_playerIndex = playerIdx;
    }
};

// Two players with decks of the project on flat ground. Cards cost nothing; the generals stand far off to the right.
class CardField : public TestMatch, public BattleHost {
public:
    // The level is that of a deck given as a general and its cards.
    explicit CardField(const std::string& ownDeck, int level = 1) : TestMatch(c_halfField) {
        RegisterGameTypes();
        engine::Content::Open();
        GameManager::Instance();
        MatchHost::Set(this);
        BattleHost::Set(this);
        m_statusEffects = dynamic_cast<StatusEffectCollection*>(engine::Content::Load("match/status_effects"));

        engine::SceneObject& ground = engine::SceneObject::New("ground");
        ground.SetActive(false);
        m_field = &ground.AddComponent<TestField>().Cover(c_halfField);
        ground.SetActive(true);
        Start();
        Prepare({DeckNamed(ownDeck, level), DeckNamed("3", 1)});
    }
    ~CardField() override { BattleHost::Set(nullptr); }

    static FixedVec3 At(int x, int z) { return {Fixed::CreateFromInt(x), Fixed(), Fixed::CreateFromInt(z)}; }

    // Plays the card as a player does, and answers its unit once it stands.
    LockstepEntity& Play(const std::string& card, int x, int z) {
        auto& action = dynamic_cast<LockstepAction_Spawn&>(ActionFor(card));
        action.QueueCommand(At(x, z));
        RunRecorded(9);
        return *action.SpawnedUnit().Get();
    }
    UnitBase& PlayUnit(const std::string& card, int x, int z) { return *Play(card, x, z).AsUnit(); }
    UnitBase& PlayHero(const std::string& card, int x, int z) {
        UnitBase& hero = PlayUnit(card, x, z);
        Until([&] { return !hero.IsSpawning(); });
        return hero;
    }
    static void UseAbility(LockstepEntity& user, int x, int z) {
        user.Actions()->FindAction(NetMessageLockstepCommand::HeroAbilityActionId)->QueueCommand(At(x, z));
    }
    UnitBase& Friend(const std::string& unitId, int x, int z) { return Place(0, unitId, x, z); }
    UnitBase& Foe(int x, int z) { return Place(1, "uFootman", x, z); }
    // A foe who bears a lot, and neither moves nor strikes back.
    UnitBase& Dummy(int x, int z) {
        UnitBase& foe = Foe(x, z);
        Until([&] { return !foe.IsSpawning(); });
        foe.Attackable()->m_currentHP = foe.Attackable()->m_initialHP = Fixed(2000);
        LockstepCollider::Of(foe)->Immoveable = true;
        foe.Freeze(FreezeStyle::Stun);
        return foe;
    }
    UnitBase& Any(const std::string& unitId) {
        return *(*std::ranges::find(Entities().GetEntities(), unitId, &LockstepEntity::UnitId))->AsUnit();
    }
    UnitBase& General() { return *sides[0]->GetGeneralUnit(); }

    bool Until(const std::function<bool()>& happened, int frames = 400) {
        for (int i = 0; i < frames; ++i) {
            RunRecorded(1);
            if (happened()) return true;
        }
        return false;
    }
    void RunRecorded(int frames) {
        LockStepEntityHashBufferFast buffer;
        for (int i = 0; i < frames; ++i) {
            RunFrames(1);
            buffer.Capture(Entities(), Manager().CurrentFrame());
            hashes.push_back(buffer.FrameHash());
        }
    }
    int Count(const std::string& unitId) {
        return static_cast<int>(std::ranges::count_if(
            Entities().GetEntities(), [&](const LockstepEntity* entity) { return entity->UnitId() == unitId; }));
    }

    EnvGrid* GetEnvGrid() const override { return m_field; }
    StatusEffectCollection* GetStatusEffectCollection() const override { return m_statusEffects; }

    void LoadUnits() {
        while (!loader->AreUnitsLoaded()) {
            ASSERT_EQ(loader->LoadingFailure(), "");
            AssetBundles::AssetBundleManager::Instance()->OnUpdate();
        }
    }

    std::unique_ptr<MatchUnits> loader;
    Player* sides[2] = {};
    std::vector<std::int32_t> hashes;

private:
    static constexpr int c_halfField = 24;

    void Prepare(const std::array<QM::DataValue, 2>& decks) {
        loader = MatchUnits::Create();
        const auto list = std::make_shared<QM::DataList>();
        players.clear();
        for (int i = 0; i < 2; ++i) {
            sides[i] = &engine::SceneObject::New("player").AddComponent<Player>();
            sides[i]->Init(i, i + 1, EntityFactionSet::FactionFromPlayerIndex(i), nullptr, i == 0);
            players.push_back(sides[i]);
            QM::QMDataObject participant("peerId", std::int64_t{i + 1});
            participant.SetValue("deck", decks[i]);
            list->push_back(std::make_shared<QM::DataMap>(participant));
        }
        QM::QMDataObject participants("players", list);
        ASSERT_TRUE(loader->InitOnlineGame(participants));
        LoadUnits();

        std::vector<SpawnPoint*> points{&PointFor("logicBulletManager", 0, {})};
        for (int i = 0; i < 2; ++i) points.push_back(&PointFor("playerDeck", i, {0, 0, i == 0 ? -22.0f : 22.0f}));
        for (int i = 0; i < 2; ++i) {
            const std::string general = loader->GetDeckData(i + 1)->GeneralUnitId();
            points.push_back(&PointFor(general, i, {20, 0, i == 0 ? -20.0f : 20.0f}));
        }
        loader->SpawnStartingUnits(points);
        for (Player* player : sides) player->Deck()->ResourceBar()->SetNoResourceCost(true);
    }
    // One of the project's, or a general and its cards.
    static QM::DataValue DeckNamed(const std::string& name, int level) {
        if (const auto* file = engine::Resources::Load<QM::DataFile>("decks/" + name)) return file->data;
        std::istringstream words(name);
        std::string general, card, cards;
        words >> general;
        const auto entry = [level](const std::string& id) {
            return R"({"unitId": ")" + id + R"(", "unitLevel": )" + std::to_string(level) + "}";
        };
        while (words >> card) cards += (cards.empty() ? "" : ",") + entry(card);
        return QM::Json::Deserialize(R"({"general": )" + entry(general) + R"(, "units": [)" + cards + "]}", true);
    }
    static SpawnPoint& PointFor(const std::string& unitId, int side, engine::Vec3 place) {
        engine::SceneObject& object = engine::SceneObject::New("spawn point");
        object.transform().SetPosition(place);
        if (side == 1) object.transform().SetRotation(engine::Quat::Euler({0, 180, 0}));
        auto& point = object.AddComponent<ChosenSpawnPoint>();
        point.Choose(unitId, side);
        return point;
    }

    LockstepAction& ActionFor(const std::string& card) {
        for (LockstepAction* action : sides[0]->Deck()->Actions()->ActionList()) {
            if (action->UnitId() == card) return *action;
        }
        throw engine::Error("the deck has no " + card);
    }
    UnitBase& Place(int side, const std::string& unitId, int x, int z) {
        LockstepEntity* unit =
            loader->SpawnUnit(unitId, sides[side]->Deck(), At(x, z), EntitySpawnType::Default, -1, nullptr, nullptr);
        return *unit->AsUnit();
    }

    TestField* m_field = nullptr;
    StatusEffectCollection* m_statusEffects = nullptr;
};
