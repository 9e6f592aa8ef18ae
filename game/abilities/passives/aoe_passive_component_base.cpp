/*
 * Applies a status effect around a unit, either at a period taken from its stats or in each
 * simulated step. Init sets up the period and the size of the visual root, LockstepSimulate drives
 * ApplyTick, and m_targetUnits remembers who must lose the effect again. That list is filled only
 * when m_stopWhenOutOfRange is set; otherwise leaving, death and DeInit take the effect from
 * nobody.
 */
#include "game/abilities/passives/aoe_passive_component_base.h"

#include <algorithm>

#include "engine/objects/transform.h"
#include "game/abilities/status/apply_aoe.h"
#include "game/battleview/effects/unit_attached_vfx.h"
#include "game/sim/host/battle_presentation.h"
#include "game/units/kinds/unit_base.h"

void AOEPassiveComponent_Base::Describe(engine::TypeBuilder<AOEPassiveComponent_Base>& type) {
    type.Class<ComponentBase>("AOEPassiveComponent_Base");
    ENGINE_FIELDS(m_statusEffect, m_requireTickRateStat, m_scaledRoot, m_showAnim, m_hideAnim, m_affectGenerals,
                  m_soundID, m_affectSelf, m_stopWhenOutOfRange);
}

void AOEPassiveComponent_Base::Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
                                    LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) {
    ComponentBase::Init(entity, parentEntityRef, target, entityMgr, player, speedModifier);
    const StatusEffectData* const data = m_statusEffect->EffectData();
    const StatusEffectData::ValueData stats = data ? data->m_valueData : StatusEffectData::ValueData();
    if (engine::Transform* const root = m_scaledRoot.Get()) {
        const float range = entity->GetStatValueAsFixed(stats.RangeStatType, Fixed()).FloatValue();
        // Width and depth follow the range while the height stays: a range of 4 gives (4, y, 4).
        root->SetLocalScale({range, root->LocalScale().y, range});
    }
    m_tick.reset();
    if (m_requireTickRateStat) {
        const Fixed period = entity->GetStatValueAsFixed(stats.TickRateStatType, -Fixed::One);
        // The fallback of -1 marks a missing stat. It becomes a period of one, as does zero or
        // less, so the tick never gets a period that isn't positive.
        m_tick.emplace(period > Fixed::Zero ? period : Fixed::One, [this] { ApplyTick(); });
    }
    m_hidden = false;
}

void AOEPassiveComponent_Base::DeInit() {
    ComponentBase::DeInit();
    RemoveFromAll();
}

void AOEPassiveComponent_Base::LockstepSimulate(Fixed timeStep) {
    // Death ends the effect for all remembered units at once; in later steps the list is already
    // empty.
    if (m_unit->IsDead()) {
        RemoveFromAll();
        return;
    }
    if (m_tick) {
        m_tick->LockstepSimulate(timeStep);
    } else {
        ApplyTick();
    }
    UpdatePassiveAOEVisuals();
}

void AOEPassiveComponent_Base::CalcHashForSyncCheck(LockStepEntityHash& hash) {
    if (m_tick) m_tick->CalcHashForSyncCheck(hash);
}

// --- Whom it affects

void AOEPassiveComponent_Base::ApplyTick() {
    Present([&](BattleSound& sound) { sound.PlaySoundOn(m_soundID, *m_entity); });
    const std::vector<EntityHandle>& affected = m_statusEffect->ApplyStatusEffect(
        *m_entity, m_entity->Position.Current(), [this](LockstepEntity& entity) { return SearchFilter(entity); },
        m_affectSelf);
    if (!m_stopWhenOutOfRange) return;
    // Leavers are worked out against the old list, so it must be replaced afterwards.
    RemoveFromLeavers(affected);
    m_targetUnits = affected;
}

void AOEPassiveComponent_Base::RemoveFromLeavers(const std::vector<EntityHandle>& present) {
    // Strikes those still present from the old list, so that RemoveFromAll hits just the leavers.
    // If A, B and C had the effect and B, C and D are found now, A remains and loses it; ApplyTick
    // then stores B, C and D.
    std::erase_if(m_targetUnits, [&](const EntityHandle& unit) {
        return std::find(present.begin(), present.end(), unit) != present.end();
    });
    RemoveFromAll();
}

void AOEPassiveComponent_Base::RemoveFromAll() {
    m_statusEffect->RemoveStatusEffect(*m_entity, m_targetUnits);
    m_targetUnits.clear();
}

bool AOEPassiveComponent_Base::SearchFilter(LockstepEntity& entity) const {
    // Entities that aren't units pass even when generals are excluded.
    return m_affectGenerals || !entity.AsUnit() || !entity.AsUnit()->AsGeneral();
}

// --- How it looks

void AOEPassiveComponent_Base::UpdatePassiveAOEVisuals() {
    const bool hidden = m_unit->IsDead() || m_unit->BT_IsFrozen();
    // Acts on a change alone, so an animation isn't restarted in each step.
    if (hidden != m_hidden) SetHidden(hidden);
}

void AOEPassiveComponent_Base::SetHidden(bool hidden) {
    m_hidden = hidden;
    UnitAttachedVFX* const effect = hidden ? m_showAnim.Get() : m_hideAnim.Get();  // models are wired to fit
    if (effect) Present([&] { effect->Play(); });
}
