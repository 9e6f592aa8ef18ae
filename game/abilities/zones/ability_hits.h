#pragma once

#include <span>

#include "game/units/attacks/attack_component_base.h"

// Generals and towers: hurt by what sweeps over the field, but never drained or moved by it.
bool IsGeneralOrTower(LockstepEntity& entity);

// Hits through the attack of whoever cast it. Once the caster has left, what it began deals the same damage itself.
void HitFor(const EntityHandle& caster, LockstepEntity& begun, std::span<LockstepEntity* const> victims, Fixed damage,
            HitOptions hit);
