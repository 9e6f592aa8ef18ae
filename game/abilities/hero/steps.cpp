/*
 * Gives hero abilities their common steps as free functions that keep no state between calls.
 * Those that need the hero's health, movement or collider look it up on each call, and do nothing
 * or answer 0 where it is missing. Area damage is one search followed by one hit on all that it
 * found. What is shown or heard goes to the presentation, apart from the simulation's fixed-point
 * numbers.
 */
#include "game/abilities/hero/steps.h"

#include "game/abilities/zones/ability_hits.h"
#include "game/sim/entities/entity_manager.h"
#include "game/sim/host/battle_presentation.h"
#include "game/units/animation/unit_effects_manager.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/hero_unit.h"
#include "game/units/movement/air.h"
#include "game/units/movement/lockstep_collider.h"
#include "game/units/stats/unit_stats.h"
#include "game/units/targeting/targeting_component.h"

namespace HeroAbilitySteps {

void SetInvincible(HeroUnit& hero, bool invincible) {
    if (LockstepAttackable* health = LockstepAttackable::Of(hero)) health->SetInvincible(invincible);
}

void SetAllowedToMove(HeroUnit& hero, bool allowed) {
    if (MoveComponentBase* movement = hero.MoveComponent()) movement->SetAllowedToMove(allowed);
}

void SetCollisions(HeroUnit& hero, bool on) {
    LockstepCollider* collider = LockstepCollider::Of(hero);
    if (!collider) return;
    // Both switches go together, so a hero that had just one of them off gets both back.
    collider->SetEnableArenaEdgeCollisions(on);
    collider->SetEnableUnitCollisions(on);
}

void SetInPlay(HeroUnit& hero, bool inPlay) {
    // Being in play is the opposite of being invincible, hence the negation. Collisions stay as
    // they are; an ability that wants them changed calls SetCollisions too.
    SetInvincible(hero, !inPlay);
    SetAllowedToMove(hero, inPlay);
    hero.SetIsTargetable(inPlay);
}

Fixed Progress(Fixed time, Fixed duration) {
    // With a duration of 4, a time of 1 gives 0.25 and a time of 5 gives 1. The test also keeps a
    // duration of 0 from becoming the divisor.
    return duration > 0 ? Fixed::Clamp01(time / duration) : Fixed::One;
}

Fixed FlyingHeight(const HeroUnit& hero) {
    // The cast answers null for a hero without a movement component as well as for one that moves
    // in another way, so both count as 0.
    const auto* wings = dynamic_cast<const MoveComponentAir*>(hero.MoveComponent());
    return wings ? wings->FlyingHeight() : Fixed::Zero;
}

Fixed Turn(Fixed from, Fixed to, Fixed progress) {
    // Progress is eased before the angles are mixed, so equal steps of time turn less near the
    // start and the end than in the middle.
    return Fixed::LerpAngle(from, to, Fixed::SmoothStep(progress));
}

std::vector<LockstepEntity*> StrikeArea(HeroUnit& hero, FixedVec3 centre, Fixed radius, Fixed damage,
                                        const TargetingComponent& targets, KnockbackStrength knockback) {
    // The victims are gathered before the damage and aren't sifted here afterwards, so a caller
    // must expect units in the answer that this very strike has killed.
    std::vector<LockstepEntity*> victims = FindAround(hero, centre, radius, targets);
    // The blow comes from the centre of the area, which needn't be where the hero stands.
    HitFor(hero, hero, victims, damage, {.knockback = knockback, .damageOriginPos = centre});
    return victims;
}

std::vector<LockstepEntity*> FindAround(const HeroUnit& hero, FixedVec3 centre, Fixed radius,
                                        const TargetingComponent& targets) {
    std::vector<LockstepEntity*> found;
    hero.EntityManager()->GetAllAttackablesInsideRadius({.pos = centre,
                                                         .searchRangeOuter = radius,
                                                         .factions = targets.GetTargetFactionSet(),
                                                         .affectedSubtypes = targets.GetTargetSubTypes(),
                                                         .sourceEntity = &hero},
                                                        found);
    return found;
}

void HealHero(HeroUnit& hero, Fixed amount) {
    if (LockstepAttackable* health = LockstepAttackable::Of(hero)) health->ApplyHeal(&hero, amount);
}

std::string UnitIdToSpawn(const HeroUnit& hero) {
    const QM::QMDataObjectPtr definition = hero.HeroAbilityDef();
    return definition ? definition->GetString("unitId") : std::string();
}

Fixed DefinedNumber(const HeroUnit& hero, std::string_view key, Fixed absent) {
    const QM::QMDataObjectPtr definition = hero.HeroAbilityDef();
    // The caller's default serves both for a missing definition and for a missing key.
    return definition ? definition->GetFixed(key, absent) : absent;
}

LockstepEntity* SpawnWithHeroStats(HeroUnit& hero, const std::string& unitId, FixedVec3 place, EntitySpawnType type,
                                   UnitStatsInfoPtr overrideStats) {
    // If the hero's stats are of another kind, no container is handed over and the unit has none
    // of the hero's stats to fall back on.
    const auto* stats = dynamic_cast<const UnitStats*>(hero.Stats());
    return hero.EntityManager()->SpawnUnit(unitId, &hero, place, type, std::move(overrideStats),
                                           stats ? stats->StatsDataContainer() : nullptr);
}

void PlayEffectGroup(const HeroUnit& hero, std::string_view groupId, FixedVec3 place) {
    if (!groupId.empty() && hero.UnitFX()) hero.UnitFX()->PlayEffectGroup(groupId, place.ToVector3());
}

void ShowEffect(const engine::Ref<engine::SceneObject>& effect, FixedVec3 place) {
    if (!effect) return;
    Present([&](BattleLooks& looks) { looks.ShowEffect(*effect, place.ToVector3()); });
}

void PlaySound(std::string_view soundId, FixedVec3 place) {
    if (soundId.empty()) return;
    Present([&](BattleSound& sound) { sound.PlaySound(soundId, place.ToVector3()); });
}

}  // namespace HeroAbilitySteps
