/*
 * Shows the drain as beams, one at a time, at a limited rate. ProcessVictims is called from the
 * simulation but acts only when the beam timer, which OnUpdate runs down in display time, has
 * reached 0.
 */
#include "game/abilities/general/vesperine_life_drain_view.h"

#include <algorithm>

#include "engine/time/clock.h"
#include "game/battleview/effects/effect_random.h"
#include "game/sim/host/battle_presentation.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/unit_base.h"

void VesperineLifeDrain_View::Describe(engine::TypeBuilder<VesperineLifeDrain_View>& type) {
    type.Class<engine::Component>("VesperineLifeDrain_View");
    ENGINE_FIELDS(m_lifeDrainImpactTemplate, m_lifeDrainTemplates, m_lifeDrainTemplateLengthThresholds,
                  m_minTimeBetweenBeams, m_staffTransform, m_towerBeamTransform, m_beamOnGeneralChance);
}

void VesperineLifeDrain_View::Init() {
    m_beamTimer = 0;
    m_targets.Clear();
}

void VesperineLifeDrain_View::OnUpdate() {
    m_beamTimer = std::max(m_beamTimer - engine::Clock::DeltaTime(), 0.0f);
}

void VesperineLifeDrain_View::ProcessVictims(UnitBase& general, UnitTower* tower,
                                             const std::vector<LifeDrainVictim>& victims) {
    if (m_beamTimer > 0 || !IsBattleWatched()) return;
    std::vector<EntityHandle> candidates;
    for (const LifeDrainVictim& victim : victims) candidates.push_back(victim.m_entityRef);
    LockstepEntity* const victim = m_targets.Next(candidates);
    // Leaves the timer at 0, so the next call tries again at once.
    if (!victim) return;

    m_beamTimer = m_minTimeBetweenBeams;
    const float height =
        LockstepAttackable::Of(*victim)->CollisionHeight.FloatValue() / 2 + victim->transform().Position().y;
    // Without a tower the beam always starts at the staff. With one, a chance of 0.3 sends about
    // 70% of the beams from the tower. The draw avoids the game RNG, because this code runs only
    // where the battle is watched and would shift the simulation's sequence there.
    const bool fromTower = tower && DrawForEffect({0, 1}) > m_beamOnGeneralChance;
    SpawnLifeDrainBeam(BeamTemplateFor(general, *victim, m_lifeDrainTemplates, m_lifeDrainTemplateLengthThresholds),
                       general, (fromTower ? m_towerBeamTransform : m_staffTransform).Get(), *victim, height);
}

void VesperineLifeDrain_View::SpawnImpactEffect(engine::Vec3 gameplayPos) const {
    if (m_lifeDrainImpactTemplate) BattleLooks::Get().ShowEffect(*m_lifeDrainImpactTemplate, gameplayPos);
}
