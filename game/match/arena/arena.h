#pragma once

#include <array>
#include <vector>

#include "engine/objects/scene_object.h"
#include "game/match/arena/spawn_zone.h"
#include "game/match/territory/territory_grid.h"
#include "game/match/territory/territory_manager.h"
#include "game/sim/grid/env_grid.h"
#include "game/sim/grid/spatial_hash_grid.h"

class CapturePoint;
class SpawnPoint;

// The root of a loaded arena: hands its ground and its places to the match, turns the field so that the local player
// always plays from the same side of the screen, and drives the clock of the environment's effects.
class Arena : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<Arena>& type);

    enum class FlipMode { Rotate, MirrorZ };

    void OnStarted() override;
    void OnUpdate() override;
    void OnDestroyed() override;

    void Init();  // once a match, before its first units
    void SetFlipped(bool flipped);
    void ToggleFlipped() { SetFlipped(!m_isFlipped); }
    void EnableIntroOutroObjects(bool enable);

    bool IsFlipped() const { return m_isFlipped; }
    bool IsMirrored() const { return m_isMirrored; }
    engine::Vec3 GetMirrorScale() const { return m_mirrorScale; }
    engine::Transform* GameplayViewTransform() const { return m_gameplayViewTransform.Get(); }
    std::vector<SpawnPoint*> GetInitSpawnPoints() const;  // in the order in which they are used
    std::vector<SpawnZone*> GetSpawnZones() const;
    CapturePoint* GetRiftdoorCapturePoint() const { return m_riftdoorCapturePoint; }
    EnvGrid* GetEnvGrid() const { return m_envGrid.Get(); }
    SpatialHashGrid* GetSpatialGrid() const { return m_spatialGrid.Get(); }
    TerritoryManager* GetTerritoryManager() const { return m_territoryManager.Get(); }
    TerritoryGrid* GetTerritoryGrid() const { return m_territoryGrid.Get(); }
    CollisionPolyManager* GetCollisionPolyManager() const { return m_collisionPolyManager.Get(); }
    // Of classes above the match, which know what they are.
    engine::Component* GetAIAppealMap() const { return m_appealMap.Get(); }
    engine::Component* GetWaypointContainer() const { return m_waypointContainer.Get(); }
    engine::Component* GetDecalPlane() const { return m_decalPlane.Get(); }

    // Every component of a class below the parent: depth first, each child before its own children.
    template <class T>
    static void FindComponentsRecursive(const engine::SceneObject& parent, std::vector<T*>& components) {
        for (int i = 0; i < parent.ChildCount(); ++i) {
            const engine::SceneObject& child = parent.Child(i);
            if (T* component = child.template GetComponent<T>()) components.push_back(component);
            FindComponentsRecursive(child, components);
        }
    }

private:
    void RegisterSpawnZones();

    FlipMode m_flipMode = FlipMode::Rotate;
    engine::Ref<engine::Transform> m_gameplayViewTransform;
    engine::Ref<EnvGrid> m_envGrid;
    engine::Ref<SpatialHashGrid> m_spatialGrid;
    engine::Ref<engine::Component> m_appealMap;
    engine::Ref<TerritoryGrid> m_territoryGrid;
    engine::Ref<TerritoryManager> m_territoryManager;
    engine::Ref<engine::Component> m_waypointContainer;
    engine::Ref<CollisionPolyManager> m_collisionPolyManager;
    std::vector<engine::Ref<engine::SceneObject>> m_parentsToStaticBatch;
    std::vector<engine::Ref<engine::SceneObject>> m_enableOnlyForIntroAndOutro;
    engine::Ref<engine::Component> m_decalPlane;
    std::vector<engine::Ref<SpawnPoint>> m_spawnPointsSpawnedOnInit;
    std::vector<engine::Ref<SpawnZone>> m_spawnZones;

    CapturePoint* m_riftdoorCapturePoint = nullptr;  // the last one on a spawn zone
    bool m_isFlipped = false;
    bool m_isMirrored = false;
    engine::Vec3 m_mirrorScale = {1, 1, 1};
    std::array<float, 4> m_envEffectTimer{};  // each wraps at a full turn
};
const engine::EnumTable& EnumTableOf(Arena::FlipMode);
