/*
 * Holds two masks, one for unit kinds and one for sides, and answers whether a given kind or side
 * is among them. The questions about air and ground come from the TargetingPriority interface and
 * are passed on to the mask test for kinds.
 */
#pragma once

#include "engine/content/content.h"
#include "game/player/catalogue/stat_sources.h"
#include "game/sim/entities/entity.h"

// Whom an entity may affect: which kinds of unit, on which side.
class BaseTargetingPriority : public engine::Asset, public TargetingPriority {
public:
    enum class TargetFactionsEnum { None = 0, Enemy = 1, Friendly = 2 };  // flags

    static void Describe(engine::TypeBuilder<BaseTargetingPriority>& type);

    bool TargetsAir() const override { return Targets(UnitSubTypes::Air); }
    bool TargetsGround() const override { return Targets(UnitSubTypes::Ground); }
    // True when at least one of the given kinds is in the mask.
    bool Targets(UnitSubTypes any) const;
    bool Targets(TargetFactionsEnum side) const;

    UnitSubTypes TargetUnitSubTypes = UnitSubTypes::None;
    TargetFactionsEnum TargetFactions = TargetFactionsEnum::Enemy;
};
const engine::EnumTable& EnumTableOf(BaseTargetingPriority::TargetFactionsEnum);
