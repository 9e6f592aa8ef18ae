/*
 * Hits each victim in the zone with damage and then knockback, and in the life drain version heals
 * the caster for them. Each frame LockstepSimulate checks the spell's phase, takes the zone's
 * targets, drops those in m_alreadyHitEnts, records the rest and hands them to ApplyBlast. That
 * list is the shared state: InitEffect and ResetSpell empty it, and in between nobody is hit
 * twice.
 */
#include "game/abilities/effects/blast.h"

#include <algorithm>

#include "game/abilities/spells/aoe_with_transitions.h"
#include "game/abilities/zones/box_travelling_rectangle.h"
#include "game/sim/host/battle_presentation.h"
#include "game/sim/host/match_player.h"
#include "game/units/attacks/attack_component_base.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/spawning/gameplay_space.h"

void SpellEffect_Blast::Describe(engine::TypeBuilder<SpellEffect_Blast>& type) {
    type.Class<SpellEffect>("SpellEffect_Blast");
    ENGINE_FIELDS(m_knockbackStrength, m_damageStatSource, m_knockbackDirectionType, m_alternateDamageHitFXStyle,
                  m_limitToSpellTransitionIn, m_limitToSpellActive, m_impactTemplate);
}

void SpellEffect_Blast::InitEffect(LockstepEntity& entity, const UnitDefinition* unitDef) {
    SpellEffect::InitEffect(entity, unitDef);
    m_spell = GetComponent<SpellAOEWithTransitions>();
    m_alternateDamageAmount = DamageStat(m_damageStatSource);
    m_alreadyHitEnts.clear();
}

void SpellEffect_Blast::LockstepSimulate(Fixed /*timeStep*/) {
    if (!MayActNow()) return;
    std::vector<LockstepEntity*> victims = TargetsInZone();
    std::erase_if(victims, [&](const LockstepEntity* entity) {
        return std::find(m_alreadyHitEnts.begin(), m_alreadyHitEnts.end(), entity) != m_alreadyHitEnts.end();
    });
    m_alreadyHitEnts.insert(m_alreadyHitEnts.end(), victims.begin(), victims.end());
    ApplyBlast(victims);
}

// Without a SpellAOEWithTransitions the phase limits are ignored and only m_effectEnabled counts.
// With one, each limit that is set must hold, and the spell is in just one state at a time, so set
// at most one of them.
bool SpellEffect_Blast::MayActNow() const {
    using State = SpellWithTransitions::SpellState;
    if (!m_effectEnabled) return false;
    if (!m_spell) return true;
    if (m_limitToSpellTransitionIn && m_spell->GetSpellState() != State::TransitionIn) return false;
    return !m_limitToSpellActive || m_spell->GetSpellState() == State::Active;
}

void SpellEffect_Blast::ApplyBlast(const std::vector<LockstepEntity*>& victims) {
    if (victims.empty()) return;
    const FixedVec3 knockback = KnockbackVector();
    HitOptions hit{.knockback = m_knockbackStrength, .damageOriginPos = knockback};
    // Above 0 the effect brings its own damage, and only then its own hit style; otherwise both
    // stay at the defaults of HitOptions.
    if (m_alternateDamageAmount > 0) {
        hit.customDamageAmount = m_alternateDamageAmount;
        hit.hitFXStyle = m_alternateDamageHitFXStyle;
    }
    for (LockstepEntity* const victim : victims) {
        // The hit takes its vector for a place. Whoever survives it is then thrown as configured.
        m_attackComponent->ApplyDamageTo(victim, hit);
        ShowImpactOn(*victim);
        m_attackComponent->ApplyKnockbackTo(victim, m_knockbackStrength, knockback, m_knockbackDirectionType);
    }
}

// The meaning of the result depends on the type: a place for Source, otherwise a direction. A
// strip heading (0, 0, 1) gives (0, 0, -1) for player index 1, and stays as it is for index 0 or
// without a player. No strip or no phased spell gives a default FixedVec3.
FixedVec3 SpellEffect_Blast::KnockbackVector() const {
    if (m_knockbackDirectionType == KnockbackVectorType::Source) return m_targetZone->ActiveAreaPosition();
    const auto* const strip = dynamic_cast<const TargetZone_Box_TravellingRectangle*>(m_targetZone);
    if (!m_spell || !strip) return FixedVec3();
    const bool fromFarSide = m_player && m_player->PlayerIdx() != 0;
    return fromFarSide ? strip->Direction() * -1 : strip->Direction();
}

void SpellEffect_Blast::ShowImpactOn(const LockstepEntity& victim) const {
    const engine::SceneObject* const impact = m_impactTemplate.Get();
    if (!impact || !victim.IsAttackable()) return;
    Present([&](BattleLooks& looks) {
        const engine::Vec3 blast = GameplaySpaceToWorldSpace(m_targetZone->ActiveAreaPosition().ToVector3());
        const engine::Vec3 place = LockstepAttackable::Of(victim)->GetImpactWorldPositionClosestTo(blast);
        looks.ShowEffect(*impact, WorldSpaceToGameplaySpace(place));
    });
}

// --- Life drain

void SpellEffect_Lifedrain::Describe(engine::TypeBuilder<SpellEffect_Lifedrain>& type) {
    type.Class<SpellEffect_Blast>("SpellEffect_Lifedrain");
}

void SpellEffect_Lifedrain::InitEffect(LockstepEntity& entity, const UnitDefinition* unitDef) {
    SpellEffect_Blast::InitEffect(entity, unitDef);
    m_lifedrainAmount = DamageStat(UnitStatType::AbilityLifedrain);
}

// An empty list comes here too, on frames without a new victim; the base then returns at once and
// HealCaster gets a count of 0.
void SpellEffect_Lifedrain::ApplyBlast(const std::vector<LockstepEntity*>& victims) {
    SpellEffect_Blast::ApplyBlast(victims);
    HealCaster(m_lifedrainAmount, victims.size());
}
