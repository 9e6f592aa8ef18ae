/*
 * Works out which enemy a unit would pick before it is placed. The constructor reads speed, aggro
 * range and the air flag from the unit's content, and EvaluateTargets hands them with a trial
 * position to UnitTargetingComponent. The targeting pointer is set last and marks success, so
 * after an early return the helper reports itself invalid.
 */
#include "game/match/placement/targeting_helper.h"

#include "engine/objects/scene_object.h"
#include "game/match/flow/game_manager.h"
#include "game/match/surroundings/match_units.h"
#include "game/units/spawning/unit_group_spawner.h"

PlacementTargetingHelper::PlacementTargetingHelper(const std::string& unitId) {
    const MatchUnits* units = GameManager::Instance()->GetUnitLoader();
    if (!units) return;
    const UnitDefinition* definition = units->GetUnitDefinition(unitId);
    const engine::SceneObject* original = units->GetUnitTemplate(unitId);
    if (!original || !definition) return;

    // Of a group, the units fight that it brings.
    if (const auto* group = original->GetComponent<UnitGroupSpawner>()) {
        const QM::QMDataObjectPtr& data = definition->UnitData();
        const std::string& usual = group->UnitIDToSpawn();
        // The definition's data may name another member than the spawner does, which is only the
        // fallback. If both leave it empty, the group's own definition and template stay in use.
        const std::string member = data ? data->GetString("unitIdToSpawn", usual) : usual;
        if (!member.empty()) {
            definition = units->GetUnitDefinition(member);
            original = units->GetUnitTemplate(member);
            if (!original || !definition) return;
        }
    }
    const auto* entity = original->GetComponent<LockstepEntity>();
    const auto* targeting = original->GetComponent<UnitTargetingComponent>();
    if (!entity || !targeting || !definition->MovementDef() || !definition->TargeterDef()) return;
    // The defaults of 3 and 10 apply where the content leaves a value out.
    m_movementSpeed = definition->MovementDef()->GetFixed("movementSpeed", Fixed::CreateFromInt(3));
    m_aggroRange = definition->TargeterDef()->GetFixed("aggroRange", Fixed::CreateFromInt(10));
    m_isAirUnit = LockstepEntityManager::SubtypeContainsMask(entity->UnitSubtypes, UnitSubTypes::Air);
    m_targeting = targeting;
}

LockstepEntity* PlacementTargetingHelper::EvaluateTargets(FixedVec3 pos) const {
    const Player* opponent = GameManager::Instance()->GetRemotePlayer();
    // Validity comes first, as m_targeting is dereferenced below.
    if (!IsValid() || !opponent) return nullptr;
    UnitTargetingComponent::Attacker attacker;
    attacker.targetFactions = opponent->Factions();
    attacker.targetingPriority = m_targeting->UnitTargetingPriority();
    attacker.aggroRange = m_aggroRange;
    attacker.position = pos;
    attacker.movementSpeed = m_movementSpeed;
    attacker.isAirUnit = m_isAirUnit;
    attacker.targetsAcrossAllAggroRegions = m_targeting->CanTargetAcrossAllAggroRegions();
    return UnitTargetingComponent::EvaluateTargets(attacker);
}
