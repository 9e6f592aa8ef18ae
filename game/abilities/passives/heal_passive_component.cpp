/*
 * Heals by giving nearby wounded units the Heal status effect at a fixed interval. Init reads
 * strength, interval and range from the entity's stats, LockstepSimulate counts down to the next
 * HealPulse, and MayHeal narrows the search. The aura is handled apart from the pulses and only
 * while the battle is watched.
 */
#include "game/abilities/passives/heal_passive_component.h"

#include "engine/fixed/lock_step_entity_hash.h"
#include "game/battleview/effects/unit_attached_vfx.h"
#include "game/sim/entities/entity_manager.h"
#include "game/sim/host/battle_presentation.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/unit_tower.h"

void HealPassiveComponent::Describe(engine::TypeBuilder<HealPassiveComponent>& type) {
    type.Class<HealPassiveBase>("HealPassiveComponent");
    ENGINE_FIELDS(m_ignoreSelfForHeal, m_healTower, m_healGeneral, m_auraVFX, m_healSoundID);
}

void HealPassiveComponent::Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
                                LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) {
    HealPassiveBase::Init(entity, parentEntityRef, target, entityMgr, player, speedModifier);
    // A timer of zero makes the first simulated step pulse at once.
    m_frequencyTimer = m_healRange = Fixed::Zero;
    m_heal = {};
    if (const StatusEffectData* const data = StatusEffectCollection::DataForType(StatusEffectType::Heal)) {
        // Strength and range are taken here once, so later changes to the stats don't reach the
        // pulses.
        m_heal = StatusEffectStrength::Of(*entity, *data);
        m_healRange = entity->GetStatValueAsFixed(data->m_valueData.RangeStatType, Fixed());
    }
    if (m_auraVFX && IsBattleWatched()) Present([&] { m_auraVFX->Play(); });
}

void HealPassiveComponent::LockstepSimulate(Fixed timeStep) {
    m_frequencyTimer = m_frequencyTimer - timeStep;
    if (m_frequencyTimer <= Fixed::Zero) {
        // The timer is set anew and the overshoot dropped, so the real interval is rounded up to
        // whole steps. With a rate of 1 and steps of 0.3, it runs 0.7, 0.4, 0.1, -0.2 and pulses
        // after 1.2.
        m_frequencyTimer = m_heal.tickRate;
        HealPulse();
        Present([&](BattleSound& sound) { sound.PlaySoundOn(m_healSoundID, *m_entity); });
    }
    if (m_auraVFX && IsBattleWatched()) Present([&] { UpdateAura(); });
}

void HealPassiveComponent::HealPulse() {
    StatusEffectData* const data = StatusEffectCollection::DataForType(StatusEffectType::Heal);
    if (!data) return;
    std::vector<LockstepEntity*> friends;
    m_entityMgr->GetAllAttackablesInsideRadius({.pos = m_entity->Position.Current(),
                                                .searchRangeOuter = m_healRange,
                                                .factions = EntityFactionSet(m_entity->Faction()),
                                                .sourceEntity = m_ignoreSelfForHeal ? m_entity : nullptr,
                                                .filter = [this](LockstepEntity& found) { return MayHeal(found); }},
                                               friends);
    for (LockstepEntity* const wounded : friends) {
        // Those at full health are passed over: 80 of 100 gets the effect, 100 of 100 doesn't. The
        // search returns attackables, so the health component is used without a null check.
        if (LockstepAttackable::Of(*wounded)->CurrentHP() >= Fixed(LockstepAttackable::Of(*wounded)->InitialHP()))
            continue;
        if (UnitBase* const unit = wounded->AsUnit())
            unit->GetStatusEffectManager()->AddStatusEffect(*data, m_heal, nullptr);
    }
}

bool HealPassiveComponent::MayHeal(LockstepEntity& entity) const {
    // Towers and generals have separate switches; whatever is neither of them passes.
    if (!m_healTower && dynamic_cast<UnitTower*>(&entity)) return false;
    return m_healGeneral || !entity.AsUnit() || !entity.AsUnit()->AsGeneral();
}

void HealPassiveComponent::UpdateAura() {
    const bool isShown = !m_unit->IsDead() && !m_unit->BT_IsFrozen();
    // Compares with the effect's real state instead of a stored flag, so an aura that stopped by
    // itself starts again. It hides on death or freezing, though the pulses go on.
    if (isShown == m_auraVFX->IsPlaying()) return;
    if (isShown) {
        m_auraVFX->Play();
    } else {
        m_auraVFX->Hide();
    }
}

void HealPassiveComponent::CalcHashForSyncCheck(LockStepEntityHash& hash) {
    // Peers compare this hash, so it must hold simulation values alone and nothing from the aura.
    hash.Add(m_frequencyTimer.IntValue() ^ m_healRange.RawValue ^ m_heal.damage.RawValue,
             EntitySyncHashID::ComponentHealPassiveComp);
}
