/*
 * Answers whether the field meets a condition: a fixed flag, a number of attackable entities, a
 * change in that number, a number near a general, or a sum of health. Apart from the flag, they
 * all ask the entity manager about the inspected faction set, so that set has to be in place
 * before a trigger is reset or asked. Two of them also need Init first, one for its general's
 * player and the other for its general's level.
 */
#include "game/units/targeting/ai_triggers.h"

#include "engine/time/clock.h"
#include "game/sim/commands/lockstep_manager.h"
#include "game/sim/entities/entity_manager.h"
#include "game/sim/host/match_host.h"
#include "game/units/kinds/general_unit.h"
#include "game/units/kinds/unit_tower.h"

namespace {

std::vector<LockstepEntity*> AttackablesOf(EntityFactionSet factions) {
    return LockstepManager::Instance()->EntityManager()->GetAllAttackables(factions);
}

int CountOf(EntityFactionSet factions) {
    return static_cast<int>(AttackablesOf(factions).size());
}

}  // namespace

void AITrigger_Bool::Describe(engine::TypeBuilder<AITrigger_Bool>& type) {
    type.Class<AITrigger>("AITrigger_Bool");
    ENGINE_FIELDS(m_isSatisfied);
}

// --- How many

void AITrigger_UnitCount::Describe(engine::TypeBuilder<AITrigger_UnitCount>& type) {
    type.Class<AITrigger>("AITrigger_UnitCount");
    ENGINE_FIELDS(m_requiredUnitCount);
}

bool AITrigger_UnitCount::IsTriggerSatisfied() {
    return CountOf(m_inspectedFactionSet) >= m_requiredUnitCount;
}

void AITrigger_UnitCountDelta::Describe(engine::TypeBuilder<AITrigger_UnitCountDelta>& type) {
    type.Class<AITrigger>("AITrigger_UnitCountDelta");
    ENGINE_FIELDS(m_requiredUnitDelta, m_minReassessInterval);
}

void AITrigger_UnitCountDelta::ResetTrigger() {
    // A time of 0 lets the next question through without a wait, provided the clock itself has
    // already run for one interval.
    m_lastAssessTime = 0;
    m_lastUnitCount = CountOf(m_inspectedFactionSet);
}

bool AITrigger_UnitCountDelta::IsTriggerSatisfied() {
    const float now = engine::Clock::SinceStart();
    if (now < m_lastAssessTime + m_minReassessInterval) return false;
    m_lastAssessTime = now;
    const int count = CountOf(m_inspectedFactionSet);
    // The exchange yields the old count while it stores the new one, so each assessment becomes
    // the next baseline, whether it was met or not. With 5 before and a delta of 3, 8 or more are
    // wanted now; with a delta of -2, 3 or fewer.
    const int wanted = std::exchange(m_lastUnitCount, count) + m_requiredUnitDelta;
    return m_requiredUnitDelta > 0 ? count >= wanted : count <= wanted;
}

// --- How many near a general

void AITrigger_UnitCountGeneralRadius::Describe(engine::TypeBuilder<AITrigger_UnitCountGeneralRadius>& type) {
    type.Class<AITrigger>("AITrigger_UnitCountGeneralRadius");
    ENGINE_FIELDS(m_requiredUnitCount, m_nearFriendlyGeneral, m_radius);
}

void AITrigger_UnitCountGeneralRadius::Init(GeneralUnit& unit) {
    m_unit = &unit;
}

const GeneralUnit* AITrigger_UnitCountGeneralRadius::FindGeneral() const {
    const MatchPlayer* own = m_unit->Player();
    if (m_nearFriendlyGeneral) return own->GetGeneralUnit();
    // Settles on the first listed player of another faction and looks no further, even if that one
    // has no general.
    for (const MatchPlayer* player : MatchHost::Get().Players()) {
        if (player->Faction() != own->Faction()) return player->GetGeneralUnit();
    }
    return nullptr;
}

bool AITrigger_UnitCountGeneralRadius::IsTriggerSatisfied() {
    // The search is repeated on each call until there is a general. From then on the origin is
    // fixed and does not follow the general.
    if (!m_generalFound) {
        if (const GeneralUnit* general = FindGeneral()) {
            m_origin = general->Position.CurrentClamped();
            m_generalFound = true;
        }
    }
    LockstepEntityManager::RadiusQuery around;
    around.pos = m_origin;
    around.searchRangeOuter = m_radius;
    around.factions = m_inspectedFactionSet;
    std::vector<LockstepEntity*> found;
    LockstepManager::Instance()->EntityManager()->GetAllAttackablesInsideRadius(around, found);
    return static_cast<int>(found.size()) >= m_requiredUnitCount;
}

// --- How strong

void AITrigger_CombinedEnemyHealthOnBattlefieldOverThreshold::Describe(
    engine::TypeBuilder<AITrigger_CombinedEnemyHealthOnBattlefieldOverThreshold>& type) {
    type.Class<AITrigger>("AITrigger_CombinedEnemyHealthOnBattlefieldOverThreshold");
    ENGINE_FIELDS(m_minimumCombinedHealthThreshold, m_thresholdPerLevelScalingFactor, m_ignoreGeneral, m_ignoreTower);
}

void AITrigger_CombinedEnemyHealthOnBattlefieldOverThreshold::Init(GeneralUnit& unit) {
    const UnitStatsInfoPtr stats = unit.Stats() ? unit.Stats()->GetStatsInfo() : nullptr;
    const float levelsAboveFirst = static_cast<float>(stats ? stats->unitLevel - 1 : 0);
    const float threshold = static_cast<float>(m_minimumCombinedHealthThreshold);
    // A threshold of 1000 with a factor of 0.1 gives 0.1 * 2 * 1000 + 1000 = 1200 at level 3.
    // Without stats the level counts as 1, which leaves the plain 1000.
    m_minimumCombinedHealthThresholdScaledToLevel =
        m_thresholdPerLevelScalingFactor * levelsAboveFirst * threshold + threshold;
}

bool AITrigger_CombinedEnemyHealthOnBattlefieldOverThreshold::Counts(const LockstepEntity& entity) const {
    if (m_ignoreTower && dynamic_cast<const UnitTower*>(&entity)) return false;
    if (m_ignoreGeneral && dynamic_cast<const GeneralUnit*>(&entity)) return false;
    // IsTriggerSatisfied reads the health through Attackable() without a check of its own, so a
    // null one has to be ruled out here.
    return entity.Attackable() && !entity.Attackable()->IsDead;
}

bool AITrigger_CombinedEnemyHealthOnBattlefieldOverThreshold::IsTriggerSatisfied() {
    Fixed health;
    for (const LockstepEntity* entity : AttackablesOf(m_inspectedFactionSet)) {
        if (Counts(*entity)) health += entity->Attackable()->m_currentHP;
    }
    // The sum is made in fixed point, and only the finished total becomes a float.
    return health.FloatValue() >= m_minimumCombinedHealthThresholdScaledToLevel;
}
