#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/fixed/fixed_vector.h"
#include "engine/objects/scene_object.h"
#include "game/player/catalogue/unit_stats_info.h"

class HeroUnit;
class LockstepEntity;
class TargetingComponent;
enum class EntitySpawnType;
enum class KnockbackStrength;

// Steps that several hero abilities share.
namespace HeroAbilitySteps {

// --- Out of play and back. Abilities that move their hero protect it meanwhile, and give back what they took one by
// one: a hero that dies on the way never gets it back.
void SetInvincible(HeroUnit& hero, bool invincible);
void SetAllowedToMove(HeroUnit& hero, bool allowed);  // by itself
void SetCollisions(HeroUnit& hero, bool on);          // with units and the arena's edge
void SetInPlay(HeroUnit& hero, bool inPlay);          // can be hurt and targeted, and moves by itself

// --- Movement
// How much of a duration has passed, 0 to 1. One of 0 seconds is over at once.
Fixed Progress(Fixed time, Fixed duration);
Fixed FlyingHeight(const HeroUnit& hero);  // 0 on the ground
// A heading on the way from one to another, slow at both ends.
Fixed Turn(Fixed from, Fixed to, Fixed progress);

// --- Damage
// Hurts those around a point whom the filter lets through, but never the hero itself. Answers them.
std::vector<LockstepEntity*> StrikeArea(HeroUnit& hero, FixedVec3 centre, Fixed radius, Fixed damage,
                                        const TargetingComponent& targets, KnockbackStrength knockback);
std::vector<LockstepEntity*> FindAround(const HeroUnit& hero, FixedVec3 centre, Fixed radius,
                                        const TargetingComponent& targets);

void HealHero(HeroUnit& hero, Fixed amount);

// --- What the ability's definition says, and the units that it names
std::string UnitIdToSpawn(const HeroUnit& hero);  // empty without one
Fixed DefinedNumber(const HeroUnit& hero, std::string_view key, Fixed absent);
// A unit that reads the hero's stats where it has none of its own. None when it was not prepared.
LockstepEntity* SpawnWithHeroStats(HeroUnit& hero, const std::string& unitId, FixedVec3 place, EntitySpawnType type,
                                   UnitStatsInfoPtr overrideStats = nullptr);

// --- Shown and heard. Nothing happens for what is not set.
void PlayEffectGroup(const HeroUnit& hero, std::string_view groupId, FixedVec3 place);
void ShowEffect(const engine::Ref<engine::SceneObject>& effect, FixedVec3 place);
void PlaySound(std::string_view soundId, FixedVec3 place);

}  // namespace HeroAbilitySteps
