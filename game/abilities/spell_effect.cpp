/*
 * Holds the on/off state that spell effects share, and the sound that goes with it. Init finds the
 * zone on the same object and ends with InitEffect, so derived effects can already use m_entity
 * and m_targetZone there.
 */
#include "game/abilities/spell_effect.h"

#include "game/abilities/target_zone.h"
#include "game/sim/battle_presentation.h"

void SpellEffect::Describe(engine::TypeBuilder<SpellEffect>& type) {
    type.Class<ComponentBase>("SpellEffect");
    type.Field("m_audioOnEnable", &SpellEffect::m_audioOnEnable);
    type.Field("m_audioFadeOutLength", &SpellEffect::m_audioFadeOutLength);
}

void SpellEffect::Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
                       LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) {
    m_effectEnabled = false;
    ComponentBase::Init(entity, parentEntityRef, target, entityMgr, player, speedModifier);
    m_targetZone = GetComponent<TargetZone>();
    InitEffect(*entity, entity->GetUnitDefinition());
}

void SpellEffect::DeInit() {
    ComponentBase::DeInit();
    DeInitEffect();
}

void SpellEffect::EnableEffect(bool enabled, std::optional<Fixed> /*duration*/) {
    // Must be read before the state is overwritten. Only a change from on to off fades the sound;
    // switching off an effect that is already off fades nothing.
    const bool endsSound = m_effectEnabled && !enabled;
    m_effectEnabled = enabled;
    if (m_audioOnEnable.empty()) return;
    Present([&](BattlePresentation& view) {
        if (enabled) view.PlaySoundOn(m_audioOnEnable, *m_entity);
        if (endsSound) view.FadeOutSoundsOn(*m_entity, m_audioFadeOutLength);
    });
}
