#pragma once

#include <string>
#include <vector>

#include "game/core/messages/bound_callback.h"
#include "game/sim/entities/entity.h"
#include "game/sim/grid/env_grid.h"

class StatusEffectApply_Base;

// Stands where the card of a group was placed, brings the group's units into the arena one after another, in formation
// or at random, and leaves.
class UnitGroupSpawner : public LockstepEntity {
public:
    enum class State { PreSpawning, Spawning, FinishedSpawning };
    // A unit's place in the formation.
    struct SpawnOffset {
        static void Describe(engine::TypeBuilder<SpawnOffset>& type);

        Fixed AngleInDegrees;
        Fixed RadiusScale = Fixed::One;  // of the spawner's radius
        Fixed RandomOffsetAmount;        // how far off it may stand
    };
    using OnSpawnerSpawnDelegate = QM::BoundCallback<UnitBase&>;

    static void Describe(engine::TypeBuilder<UnitGroupSpawner>& type);

    void Init(LockstepEntity* parent, FixedVec3 target) override;
    void DeInit() override;
    void LockstepSimulate(Fixed timeStep) override;
    void ApplyUnitDefinition(const UnitDefinition* definition) override;
    engine::Asset* AdditionalBarConfig() const override { return m_additionalBarConfig.Get(); }

    // Called for each unit once it stands. Forgotten when the spawner leaves.
    void OnSpawnerSpawn_AddListener(OnSpawnerSpawnDelegate listener) {
        m_onSpawnerSpawn.push_back(std::move(listener));
    }

    int AmountToSpawn() const { return m_amountToSpawn; }
    const std::vector<SpawnOffset>& SpawnOffsets() const { return m_spawnOffsets; }
    const std::string& UnitIDToSpawn() const { return m_unitIDToSpawn; }
    bool RandomPointInCircle() const { return m_spawnAtRandomPoint; }

    void OnUpdate() override;

private:
    struct Placement {
        FixedVec2 offset;      // from the spawner
        FixedVec2 pathOffset;  // of its way from the group's
        bool isSafe = true;
    };

    void PreSpawn(Fixed timeStep);
    void SpawnGroup(Fixed timeStep);
    void SpawnAt(const Placement& placement, LockstepEntity& spawnParent);
    LockstepEntity& SpawnParent();
    const std::string& NextUnitId();
    EntitySpawnType SpawnTypeOfUnits() const;

    Placement FindPlacement(const LockstepEntity& spawnParent);
    FixedVec2 GetSpawnOffset(int idx, bool mirrored);
    FixedVec2 GetRandomSpawnOffset(FixedVec2 centre, Fixed radius);
    FixedVec2 DoRandomSpawning(bool& safePosition);
    bool IsPositionSafe(FixedVec2 offset);

    std::vector<std::string> m_unitIdOverride;  // taken in turn instead of the definition's unit
    Fixed m_preSpawningTime;
    int m_amountToSpawn = 0;
    Fixed m_delayBetweenSpawns;
    Fixed m_postSpawningTime;
    bool m_spawnedUnitsNeedActivation = false;
    bool m_randomOrientations = false;
    Fixed m_spawnRadius;
    std::vector<SpawnOffset> m_spawnOffsets;
    bool m_spawnAtRandomPoint = false;
    Fixed m_minDistanceFromArenaEdge;
    Fixed m_minDistanceFromPrev;
    engine::Ref<engine::SceneObject> m_spawnVFX;
    engine::Ref<engine::Asset> m_additionalBarConfig;

    std::string m_unitIDToSpawn;
    State m_state = State::PreSpawning;
    Fixed m_currentSpawnTimer;
    Fixed m_currentPostSpawningTimer;
    int m_currentAmountSpawned = 0;  // with those that found no room
    FixedVec2 m_prevSpawnOffset;
    int m_unitIdOverrideListIndex = -1;
    EnvGrid::Sampler m_gridSampler{nullptr};
    std::vector<OnSpawnerSpawnDelegate> m_onSpawnerSpawn;
    StatusEffectApply_Base* m_statusEffectApplier = nullptr;
};
