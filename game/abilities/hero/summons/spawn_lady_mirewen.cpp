/*
 * Runs a summon whose units are held in m_linkedUnits beside the base class's own list of spawned
 * units. DoSpawning first clears the passive's troop, AddSpawnedUnit links each newcomer, and
 * LockstepPassiveSimulate then runs the clock, trades dead links for units of the
 * SpawnPassiveComponent and kills what is left at the end. OnUpdate shows the links and changes no
 * state here. Once the list is empty, both the clock and the display rest.
 */
#include "game/abilities/hero/summons/spawn_lady_mirewen.h"

#include <utility>

#include "game/abilities/hero/steps.h"
#include "game/abilities/passives/spawn_passive_component.h"
#include "game/sim/commands/lockstep_manager.h"
#include "game/sim/host/battle_presentation.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/hero_unit.h"
#include "game/units/movement/ground_locked_position.h"
#include "game/units/targeting/unit_activatable.h"

using namespace HeroAbilitySteps;

void HeroAbilityCompSpawnLadyMirewen::Describe(engine::TypeBuilder<HeroAbilityCompSpawnLadyMirewen>& type) {
    type.Class<HeroAbilityCompSpawn>("HeroAbilityCompSpawnLadyMirewen");
    ENGINE_FIELDS(m_abilityDurationPadding, m_effectIdOnMinionRespawn, m_audioOnRespawn);
}

void HeroAbilityCompSpawnLadyMirewen::Init(HeroUnit& hero) {
    m_linkedUnits.clear();
    m_abilityDuration = hero.GetStatValueAsFixed(UnitStatType::AbilityDuration, Fixed::Zero) + m_abilityDurationPadding;
    m_abilityTimer = Fixed::Zero;
    m_respawnEffectPlayed = false;
    HeroAbilityCompSpawn::Init(hero);
}

void HeroAbilityCompSpawnLadyMirewen::DoSpawning() {
    if (auto* passive = GetComponent<SpawnPassiveComponent>()) passive->KillSpawnedUnits();
    HeroAbilityCompSpawn::DoSpawning();
}

void HeroAbilityCompSpawnLadyMirewen::AddSpawnedUnit(UnitBase& unit) {
    HeroAbilityCompSpawn::AddSpawnedUnit(unit);
    if (UnitActivatable* sleeper = unit.AsActivatable()) {
        sleeper->OnStopBeingInactive();
        auto* movement = dynamic_cast<MoveComponentGroundLockedPosition*>(unit.MoveComponent());
        if (movement) movement->SetIsLocked(false);
    }
    // Each unit draws one number from the match's random generator, so all peers must add units in
    // the same order. A draw of 0.25 gives 1.25.
    m_linkedUnits.push_back({unit, Fixed::One + LockstepManager::Instance()->GameRNG().Range01()});
}

bool HeroAbilityCompSpawnLadyMirewen::LockstepPassiveSimulate(Fixed timeStep) {
    if (!HasAbilityEffectStarted() || m_linkedUnits.empty()) return false;
    m_abilityTimer = m_abilityTimer + timeStep;
    // Replacing comes before killing. Units killed because time ran out are therefore found dead
    // in a later step and traded for the passive's units, which empties the list. A dead hero gets
    // no replacements.
    if (!m_hero->IsDead()) ReplaceTheDead();
    if (m_hero->IsDead() || m_abilityTimer >= m_abilityDuration) KillSpawnedUnits();
    return false;
}

void HeroAbilityCompSpawnLadyMirewen::ReplaceTheDead() {
    auto* passive = GetComponent<SpawnPassiveComponent>();
    // Runs from the back, so erasing entry i doesn't shift the entries still to be visited.
    for (std::size_t i = m_linkedUnits.size(); i-- > 0;) {
        const LockstepEntity* linked = m_linkedUnits[i].m_entityRef.Get();
        if (linked && !linked->AsUnit()->IsDead()) continue;
        if (linked) {  // else it left the arena alive
            if (passive) passive->SpawnUnitFromUnitId(linked->UnitId());
            ShowReplacement();
        }
        m_linkedUnits.erase(m_linkedUnits.begin() + static_cast<std::ptrdiff_t>(i));
    }
}

void HeroAbilityCompSpawnLadyMirewen::ShowReplacement() {
    const FixedVec3 place = m_hero->Position.Current();
    // The exchange lets the effect play once per Init, while the sound plays for each replacement.
    if (!std::exchange(m_respawnEffectPlayed, true)) PlayEffectGroup(*m_hero, m_effectIdOnMinionRespawn, place);
    PlaySound(m_audioOnRespawn, place);
}

void HeroAbilityCompSpawnLadyMirewen::KillSpawnedUnits() {
    for (const EntityHandle& unit : SpawnedUnits()) {
        if (unit && unit->IsAttackable()) LockstepAttackable::Of(*unit.Get())->ForceKill(true);
    }
}

void HeroAbilityCompSpawnLadyMirewen::OnUpdate() {
    if (m_linkedUnits.empty() || m_hero->IsDead()) return;
    auto* view = GetComponent<VesperineLifeDrain_View>();
    if (view) Present([&] { view->ProcessVictims(*m_hero, nullptr, m_linkedUnits); });
}
