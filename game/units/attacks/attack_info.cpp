/*
 * Gives the hit enums their names as text and builds the record of a single hit. The numbers in
 * each table must follow the order of the enumerators in the header.
 */
#include "game/units/attacks/attack_info.h"

#include "game/units/spawning/battle_host.h"

const engine::EnumTable& EnumTableOf(KnockbackStrength) {
    static constexpr engine::EnumMember members[] = {
        {"None", 0}, {"Low", 1}, {"Medium", 2}, {"High", 3}, {"Extreme", 4}};
    static constexpr engine::EnumTable table{"KnockbackStrength", members};
    return table;
}

const engine::EnumTable& EnumTableOf(HitFXStyle) {
    static constexpr engine::EnumMember members[] = {
        {"None", 0}, {"Rapid", 1}, {"Normal", 2}, {"Heavy", 3}, {"LightRapid", 4}};
    static constexpr engine::EnumTable table{"HitFXStyle", members};
    return table;
}

const engine::EnumTable& EnumTableOf(KnockbackVectorType) {
    static constexpr engine::EnumMember members[] = {{"Source", 0}, {"Direction", 1}};
    static constexpr engine::EnumTable table{"KnockbackVectorType", members};
    return table;
}

// The global multiplier is applied here, so callers must pass the amount without it: 50 at a
// multiplier of 2 is stored as 100. Healing, a negative amount, is scaled as well.
AttackInfo::AttackInfo(LockstepEntity* sourceEntity, Fixed damageAmount, HitFXStyle hitFx)
    : m_sourceEntity(sourceEntity),
      m_damageAmount(damageAmount * BattleHost::Get().GetGlobalDamageMultiplier()),
      m_hitFXStyle(hitFx) {}
