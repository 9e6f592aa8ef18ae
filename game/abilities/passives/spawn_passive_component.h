#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/player/catalogue/unit_stats_info.h"
#include "game/sim/entities/interpolation.h"
#include "game/units/attacks/hero_ability_component_base.h"
#include "game/units/attacks/tick_manager.h"

class DrivenInterpolatingMovementPoolableObject;

// Keeps a troop of summoned units around a hero: one more at each tick or idle impact, up to a limit.
class SpawnPassiveComponent : public HeroPassiveAbilityComponentBase {
public:
    enum class SpawnTriggerType { Timer, ImpactEvent, Manual };
    enum class SpawnPosType { ParentPosition, CycleThroughPositionList };

    static void Describe(engine::TypeBuilder<SpawnPassiveComponent>& type);

    void Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
              LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) override;
    void DeInit() override;
    void LockstepSimulate(Fixed timeStep) override;
    void CalcHashForSyncCheck(LockStepEntityHash& hash) override;
    void OnImpactEvent() override;
    void OnTimelineTriggerEvent(const AnimationEventTimeLineData& event) override;
    void OnUpdate() override;

    void SpawnUnit(int count);
    void SpawnUnitFromUnitId(const std::string& unitId);  // the next one of its list, if that id is in it at all
    void KillSpawnedUnits();
    const std::vector<EntityHandle>& SpawnedUnits() const { return m_spawnedUnits; }

private:
    void SpawnUnit();
    void Track(UnitBase& unit);
    const std::string& NextUnitId();
    FixedVec3 FindSpawnPosition();
    FixedVec3 NextSpawnPosition() const;
    void MoveObject(Fixed timeStep);
    void ReturnMovingObject();
    void ForceKillSpawnedUnits(bool showHealthBar);

    SpawnTriggerType m_spawnType = SpawnTriggerType::Timer;
    SpawnPosType m_spawnPosType = SpawnPosType::ParentPosition;
    std::vector<FixedVec3> m_spawnPosPositions;  // from the hero, taken in turn
    std::vector<std::string> m_unitIdOverride;   // taken in turn instead of the definition's unit
    std::string m_unitIDToSpawn;                 // the definition's; kept from content where there is a list
    int m_maxAliveSpawnedUnits = 20;
    bool m_spawnMaxOnInit = false;
    bool m_killSpawnedUnitsOnDeath = false;
    bool m_disableExistingUnitSpawnVFX = false;
    std::string m_vfxID;
    int m_levelModifier = 0;  // with either of these, the units' level follows the hero's
    int m_qualityModifier = 0;
    engine::Ref<DrivenInterpolatingMovementPoolableObject> m_movingObjectToTargetSpawnPosition;
    Fixed m_driventMovingObjectDuration;
    engine::Ref<engine::Transform> m_drivenMovingObjectOriginTransform;

    std::optional<TickManager::TickInstance> m_tick;
    std::vector<EntityHandle> m_spawnedUnits;
    int m_groupIdx = 0;
    int m_unitIdOverrideListIndex = -1;
    int m_spawnPositionListIndex = -1;
    UnitStatsInfoPtr m_spawnUnitStats;
    engine::Ref<DrivenInterpolatingMovementPoolableObject> m_movingObjectToTargetSpawnPosInst;
    LockstepScalar m_drivenMovingObjectProgress;
};
const engine::EnumTable& EnumTableOf(SpawnPassiveComponent::SpawnTriggerType);
const engine::EnumTable& EnumTableOf(SpawnPassiveComponent::SpawnPosType);
