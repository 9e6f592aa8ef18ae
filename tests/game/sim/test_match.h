#pragma once

#include <memory>
#include <vector>

#include "engine/objects/object_life.h"
#include "engine/time/loop.h"
#include "game/sim/commands/command_manager.h"
#include "game/sim/commands/lockstep_manager.h"
#include "game/sim/entities/entity_manager.h"
#include "game/sim/entities/resource_bar.h"
#include "game/sim/grid/spatial_hash_grid.h"
#include "game/sim/host/match_host.h"
#include "game/sim/sync/sync_check.h"

// A participant with nothing but a place in the match.
class TestPlayer : public MatchPlayer {
public:
    TestPlayer(int index, bool isLocal) {
        m_playerIdx = index;
        m_peerId = index + 1;
        m_isLocalPlayer = isLocal;
        m_faction = EntityFactionSet::FactionFromPlayerIndex(index);
    }
};

// Walks about at random, turns back at the arena's edge, and now and then bears another or leaves.
class Wanderer : public ComponentBase {
public:
    static void Describe(engine::TypeBuilder<Wanderer>& type) { type.Class<ComponentBase>("Wanderer"); }

    void LockstepSimulate(Fixed timeStep) override {
        QM::Random& random = LockstepManager::Instance()->GameRNG();
        const Fixed turn = random.Range(Fixed::CreateRaw(-200), Fixed::CreateRaw(200));
        m_entity->Orientation.SetCurrent(Fixed::WrapAngle(m_entity->Orientation.Current() + turn));
        const FixedVec3 step = m_entity->Orientation.Forwards2D() * (timeStep * 3);
        const FixedVec3 next = m_entity->Position.Current() + step;
        const Fixed edge = Fixed::CreateFromInt(s_halfArena - 1);
        if (Fixed::Abs(next.x) > edge || Fixed::Abs(next.z) > edge) {
            m_entity->Orientation.SetCurrent(Fixed::WrapAngle(m_entity->Orientation.Current() + Fixed::Half));
        } else {
            m_entity->Position.SetCurrent(next);
        }
        m_entity->UpdateCurrentlyOccupiedTile();
    }

    static inline int s_halfArena = 32;
};

class TestEntity : public LockstepEntity {
public:
    static void Describe(engine::TypeBuilder<TestEntity>& type) { type.Class<LockstepEntity>("TestEntity"); }

    void LockstepSimulate(Fixed timeStep) override {
        LockstepEntity::LockstepSimulate(timeStep);
        ++steps;
        if (onStep) onStep(*this);
    }
    void ExecuteCommand(const NetMessageLockstepCommand& command) override {
        if (onCommand) onCommand(command);
    }

    int steps = 0;
    static inline std::function<void(TestEntity&)> onStep;
    static inline std::function<void(const NetMessageLockstepCommand&)> onCommand;
};

// An arena of tiles around the origin, two players, and templates to spawn from.
class TestMatch : public MatchHost {
public:
    explicit TestMatch(int halfArena = 32) {
        Wanderer::s_halfArena = halfArena;
        MatchHost::Set(this);
        engine::SceneObject& arena = engine::SceneObject::New("arena");
        arena.SetActive(false);
        m_grid = &arena.AddComponent<TestGrid>().Cover(halfArena);
        arena.SetActive(true);
        wandererTemplate = &MakeTemplate("wanderer");
        engine::ObjectLife::AddTemplateComponent(*wandererTemplate, engine::TypeInfo::Of<Wanderer>());
        idlerTemplate = &MakeTemplate("idler");
    }
    ~TestMatch() override {
        MatchHost::Set(nullptr);
        TestEntity::onStep = nullptr;
        TestEntity::onCommand = nullptr;
    }

    void Start(LockstepManager::Mode mode = LockstepManager::Mode::Singleplayer, int seed = 7) {
        LockstepManager::Instance()->Init(mode, seed);
        LockstepManager::Instance()->ReadyToStart();
    }
    static LockstepManager& Manager() { return *LockstepManager::Instance(); }
    static LockstepEntityManager& Entities() { return *Manager().EntityManager(); }

    // Rendered frames that bring a little more than one simulated frame each.
    static void RunFrames(int count) {
        const int last = Manager().CurrentFrame() + count;
        while (Manager().CurrentFrame() < last) engine::Loop::RunFrame(LockstepManager::c_frameTime + 1e-6);
    }

    TestEntity& Spawn(engine::SceneObject& original, int x = 0, int z = 0, LockstepEntity* parent = nullptr) {
        const FixedVec3 place(Fixed::CreateFromInt(x), Fixed(), Fixed::CreateFromInt(z));
        return static_cast<TestEntity&>(Entities().SpawnInternal(original, parent, place, EntitySpawnType::Default));
    }
    void SpawnWanderers(int count) {
        for (int i = 0; i < count; ++i) {
            const int span = Wanderer::s_halfArena * 2 - 4;
            Spawn(*wandererTemplate, (i * 7) % span - span / 2, (i * 13) % span - span / 2);
        }
    }

    const std::vector<MatchPlayer*>& Players() const override { return players; }
    SpatialHashGrid* GetSpatialGrid() const override { return m_grid; }
    GameReplay* GetReplay() const override { return replay; }
    GameReplayRecorder* GetReplayRecorder() const override { return recorder; }

    TestPlayer local{0, true};
    TestPlayer remote{1, false};
    std::vector<MatchPlayer*> players{&local, &remote};
    GameReplay* replay = nullptr;
    GameReplayRecorder* recorder = nullptr;
    engine::SceneObject* wandererTemplate;
    engine::SceneObject* idlerTemplate;

private:
    class TestGrid : public SpatialHashGrid {
    public:
        static void Describe(engine::TypeBuilder<TestGrid>& type) { type.Class<SpatialHashGrid>("TestGrid"); }
        TestGrid& Cover(int halfArena) {
            m_cellSize = Fixed::CreateFromInt(4);
            m_width = m_height = halfArena / 2;
            m_origin = FixedVec2(Fixed::CreateFromInt(-halfArena), Fixed::CreateFromInt(-halfArena));
            return *this;
        }
    };

    static engine::SceneObject& MakeTemplate(const std::string& name) {
        engine::SceneObject& original = engine::ObjectLife::NewOwnTemplate(name);
        engine::ObjectLife::AddTemplateComponent(original, engine::TypeInfo::Of<TestEntity>());
        return original;
    }

    SpatialHashGrid* m_grid;
};
