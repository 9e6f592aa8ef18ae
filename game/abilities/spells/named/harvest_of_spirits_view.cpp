/*
 * Starts life drain beams from a source to its victims, with a pause between them. ProcessVictims
 * can be called at any rate, since it does nothing until the timer has run out; OnUpdate counts
 * that timer down by frame time.
 */
#include "game/abilities/spells/named/harvest_of_spirits_view.h"

#include <algorithm>

#include "engine/time/clock.h"
#include "game/sim/host/battle_presentation.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/haldor_unit.h"

void HarvestOfSpirits_View::Describe(engine::TypeBuilder<HarvestOfSpirits_View>& type) {
    type.Class<QM::Poolable>("HarvestOfSpirits_View");
    ENGINE_FIELDS(m_lifeDrainTemplates, m_lifeDrainTemplateLengthThresholds, m_minTimeBetweenBeams);
}

void HarvestOfSpirits_View::OnAllocFromPool() {
    m_beamTimer = 0;
    m_targets.Clear();
}

void HarvestOfSpirits_View::OnUpdate() {
    m_beamTimer = std::max(m_beamTimer - engine::Clock::DeltaTime(), 0.0f);
}

void HarvestOfSpirits_View::ProcessVictims(LockstepEntity* parent, const std::vector<EntityHandle>& victims) {
    // The next victim is asked for only when a beam may start, so calls during the pause don't use
    // up a turn.
    LockstepEntity* const victim = parent && m_beamTimer <= 0 ? m_targets.Next(victims) : nullptr;
    if (!victim) return;
    m_beamTimer = m_minTimeBetweenBeams;
    SpawnBeam(*parent, *victim);
}

void HarvestOfSpirits_View::SpawnBeam(LockstepEntity& source, LockstepEntity& victim) {
    if (!IsBattleWatched()) return;
    auto* const haldor = dynamic_cast<HaldorUnit*>(&source);
    // Only a HaldorUnit gives a sword to start from; other sources pass null. The last value is
    // half the victim's height, 1.5 for a height of 3.
    SpawnLifeDrainBeam(BeamTemplateFor(source, victim, m_lifeDrainTemplates, m_lifeDrainTemplateLengthThresholds),
                       source, haldor ? haldor->SwordTransform() : nullptr, victim,
                       LockstepAttackable::Of(victim)->CollisionHeight.FloatValue() / 2);
}
