#include "game/abilities/spells/named/harvest_of_spirits_view.h"

#include <algorithm>

#include "engine/time/clock.h"
#include "game/abilities/general/life_drain_beam.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/haldor_unit.h"

void HarvestOfSpirits_View::Describe(engine::TypeBuilder<HarvestOfSpirits_View>& type) {
    using Self = HarvestOfSpirits_View;
    type.Class<QM::Poolable>("HarvestOfSpirits_View");
    type.Field("m_lifeDrainTemplates", &Self::m_lifeDrainTemplates);
    type.Field("m_lifeDrainTemplateLengthThresholds", &Self::m_lifeDrainTemplateLengthThresholds);
    type.Field("m_minTimeBetweenBeams", &Self::m_minTimeBetweenBeams);
}

void HarvestOfSpirits_View::OnAllocFromPool() {
    m_beamTimer = 0;
    m_targetsHit.clear();
}

void HarvestOfSpirits_View::OnUpdate() {
    m_beamTimer = std::max(m_beamTimer - engine::Clock::DeltaTime(), 0.0f);
}

void HarvestOfSpirits_View::ProcessVictims(LockstepEntity* parent, const std::vector<EntityHandle>& victims) {
    if (m_beamTimer > 0) return;
    LockstepEntity* best = nullptr;
    float bestScore = 0;
    for (const EntityHandle& victim : victims) {
        if (!victim) continue;
        const float score = Score(*victim.Get());
        if (best && score <= bestScore) continue;
        best = victim.Get();
        bestScore = score;
    }
    if (!best || !parent || !best->AsUnit() || !best->IsAttackable()) return;
    m_targetsHit.emplace_back(best);
    m_beamTimer = m_minTimeBetweenBeams;
    SpawnBeam(*parent, *best);
}

// Lower for those that the last five beams went to, the latest most, and for whoever is near them.
float HarvestOfSpirits_View::Score(const LockstepEntity& victim) const {
    constexpr std::size_t c_remembered = 5;
    constexpr float c_nearby = 10;
    float score = 0;
    for (std::size_t age = 1; age <= std::min(c_remembered, m_targetsHit.size()); ++age) {
        const LockstepEntity* const earlier = m_targetsHit[m_targetsHit.size() - age].Get();
        if (earlier == &victim) {
            score -= static_cast<float>(7 - age) * 100;
        } else if (earlier) {
            const engine::Vec3 way = (victim.Position.Current() - earlier->Position.Current()).ToVector3();
            score -= std::max(0.0f, c_nearby - engine::Length(way));
        }
    }
    return score;
}

void HarvestOfSpirits_View::SpawnBeam(LockstepEntity& source, LockstepEntity& victim) {
    if (m_lifeDrainTemplates.empty()) return;
    const float length = engine::Length(victim.transform().LocalPosition() - source.transform().LocalPosition());
    std::size_t chosen = 0;
    for (std::size_t i = 0; i < m_lifeDrainTemplateLengthThresholds.size(); ++i) {
        if (m_lifeDrainTemplateLengthThresholds[i] < length) chosen = i;
    }
    auto* const haldor = dynamic_cast<HaldorUnit*>(&source);
    engine::Transform* const start = haldor ? haldor->SwordTransform() : nullptr;
    engine::SceneObject& beam =
        QM::PoolManager::AllocFromPool(*m_lifeDrainTemplates.at(chosen), QM::PoolManager::Group::FX);
    const float height = LockstepAttackable::Of(victim)->CollisionHeight.FloatValue() / 2;
    if (auto* const drain = beam.GetComponent<LifeDrainBeam>()) {
        drain->Init(source.Ref(), start ? start : &source.transform(), victim.Ref(), height);
    }
}
