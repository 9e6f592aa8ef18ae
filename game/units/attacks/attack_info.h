#pragma once

#include "engine/fixed/fixed_vector.h"
#include "engine/types/enum_table.h"
#include "game/sim/entities/entity_handle.h"

enum class KnockbackStrength { None, Low, Medium, High, Extreme };
const engine::EnumTable& EnumTableOf(KnockbackStrength);

// The flash that a victim shows.
enum class HitFXStyle { None, Rapid, Normal, Heavy, LightRapid };
const engine::EnumTable& EnumTableOf(HitFXStyle);

// How to read a knockback's vector: a point to be pushed away from, or the way to be pushed.
enum class KnockbackVectorType { Source, Direction };
const engine::EnumTable& EnumTableOf(KnockbackVectorType);

// One hit, as the victim's health takes it. A shot carries it until it lands.
struct AttackInfo {
    AttackInfo(LockstepEntity* sourceEntity, Fixed damageAmount, HitFXStyle hitFx);

    void SetKnockBack(KnockbackStrength strength, FixedVec3 source, KnockbackVectorType knockbackVectorType) {
        m_knockBackStrength = strength;
        m_knockBackVector = source;
        m_knockbackVectorType = knockbackVectorType;
    }

    EntityHandle m_sourceEntity;  // who is credited with it
    Fixed m_damageAmount;         // negative heals
    KnockbackStrength m_knockBackStrength = KnockbackStrength::None;
    FixedVec3 m_knockBackVector;
    KnockbackVectorType m_knockbackVectorType = KnockbackVectorType::Source;
    HitFXStyle m_hitFXStyle;
};
