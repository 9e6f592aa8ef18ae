/*
 * Deals splash damage when a ranged hit lands. Attackable entities around the struck one are
 * gathered, sorted from near to far and cut to a maximum number, then damaged in that order, the
 * struck one in full and the others by a fraction. Init takes the numbers from the unit's attack
 * definition, and ApplyRangedDamage relies on FindTargets to refill the shared m_targets list on
 * each impact.
 */
#include "game/units/attacks/attack_component_ranged_aoe.h"

#include "game/sim/entities/entity_manager.h"
#include "game/sim/host/battle_presentation.h"
#include "game/units/spawning/gameplay_space.h"

void AttackComponentRangedAOE::Describe(engine::TypeBuilder<AttackComponentRangedAOE>& type) {
    type.Class<AttackComponentBase>("AttackComponentRangedAOE");
    ENGINE_FIELDS(m_splashRange, m_maxTargets, m_secondaryTargetDamagePercent, m_secondaryImpactTemplate);
}

void AttackComponentRangedAOE::Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
                                    LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) {
    AttackComponentBase::Init(entity, parentEntityRef, target, entityMgr, player, speedModifier);
    const UnitDefinition* const definition = DamageSourceEntity().GetUnitDefinition();
    // Without a definition or attack data the values set on the component stay in force. The same
    // values serve as fallbacks for the keys read below.
    if (!definition || !definition->AttackDef()) return;
    const QM::QMDataObject& attack = *definition->AttackDef();
    m_splashRange = attack.GetFixed("splashRange", m_splashRange);
    m_maxTargets = attack.GetInt("maxTargets", m_maxTargets);
    m_secondaryTargetDamagePercent = attack.GetFixed("secondaryTargetDamagePercent", m_secondaryTargetDamagePercent);
}

void AttackComponentRangedAOE::ApplyRangedDamage(LockstepEntity* primaryTarget, KnockbackStrength strength,
                                                 FixedVec3 damageOriginPos, const AltDamageInfo* altDamage) {
    if (!primaryTarget) return;
    // The primary target gets its damage through this list like the others, so the search has to
    // find it too.
    FindTargets(*primaryTarget);
    const Fixed fullDamage = m_damagePerHit;
    for (LockstepEntity* const victim : m_targets) {
        const HitOptions hit{.knockback = strength, .damageOriginPos = damageOriginPos};
        if (victim == primaryTarget) {
            HitOptions primaryHit = hit;
            // Only the primary target gets the alternative damage; the others are hit with the
            // plain options.
            primaryHit.altDamage = altDamage;
            ApplyDamageTo(victim, primaryHit);
            continue;
        }
        // ApplyDamageTo takes no amount, so the share goes in through m_damagePerHit. With 100
        // damage and a fraction of 0.5, each other victim takes 50. The full value must be put
        // back afterwards, or the next impact would start from 50.
        m_damagePerHit = fullDamage * m_secondaryTargetDamagePercent;
        ApplyDamageTo(victim, hit);
        m_damagePerHit = fullDamage;
        if (m_secondaryImpactTemplate) ShowSecondaryImpact(*victim);
    }
}

void AttackComponentRangedAOE::FindTargets(const LockstepEntity& primaryTarget) {
    const FixedVec3 centre = primaryTarget.Position.Current();
    m_targets.clear();
    m_entityMgr->GetAllAttackablesInsideRadius({.pos = centre,
                                                .searchRangeOuter = m_splashRange,
                                                .factions = m_entity->TargetFactions(),
                                                .sourceEntity = m_entity,
                                                .checkType = RadiusCheckType::Centre},
                                               m_targets);
    // The id settles equal distances alike on every client.
    const auto nearness = [&](const LockstepEntity* entity) {
        // The pair compares the distance first and the id second. Height is ignored, and squared
        // distances sort like real ones without a root. The primary target is at distance 0, which
        // no other can undercut.
        return std::pair((entity->Position.Current() - centre).MagnitudeSquaredXZ(), entity->EntityId());
    };
    std::sort(m_targets.begin(), m_targets.end(),
              [&](const LockstepEntity* a, const LockstepEntity* b) { return nearness(a) < nearness(b); });
    // With a maximum of 3 and 7 found, the 3 nearest remain. A negative maximum is raised to 0
    // before the cast, which would otherwise make a huge size of it, and so leaves nobody.
    if (m_maxTargets != 0 && static_cast<int>(m_targets.size()) > m_maxTargets) {
        m_targets.resize(static_cast<std::size_t>(std::max(0, m_maxTargets)));
    }
}

// The caller must have checked that m_secondaryImpactTemplate is set, as it is dereferenced here
// without a test.
void AttackComponentRangedAOE::ShowSecondaryImpact(const LockstepEntity& victim) const {
    // Drawn on every client, whatever is shown.
    const FixedVec3 place = victim.GetShootPosLocal();
    Present([&](BattleLooks& looks) {
        looks.ShowEffect(*m_secondaryImpactTemplate,
                         WorldSpaceToGameplaySpace(victim.transform().TransformPoint(place.ToVector3())));
    });
}
