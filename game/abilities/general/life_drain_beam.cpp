/*
 * Shows beams between two entities and chooses where they go. BeamTargets picks a victim,
 * BeamTemplateFor picks a model by distance, and SpawnLifeDrainBeam takes a beam from the pool and
 * starts it with Init. From then on OnUpdate counts down its life, places it and writes its
 * material values, until it goes back to the pool. Because beams are reused, Init has to set every
 * value that changes during a beam's life.
 */
#include "game/abilities/general/life_drain_beam.h"

#include <algorithm>

#include "engine/shown/models/renderer.h"
#include "engine/time/clock.h"
#include "game/battleview/effects/effect_random.h"
#include "game/sim/entities/entity.h"
#include "game/units/spawning/gameplay_space.h"

void LifeDrainBeam::Describe(engine::TypeBuilder<LifeDrainBeam>& type) {
    type.Class<QM::Poolable>("LifeDrainBeam");
    ENGINE_FIELDS(m_unscaledLength, m_duration, m_arcHeightFromLength, m_reverseProgress, m_intensity);
}

void LifeDrainBeam::Init(LockstepEntity& srcEntity, engine::Transform& srcTransform, LockstepEntity& dstEntity,
                         float dstHeight) {
    m_srcEntity = srcEntity;
    m_srcTransform = srcTransform;
    m_dstEntity = dstEntity;
    m_dstHeight = dstHeight;
    m_currentIntensity = m_intensity;
    m_roll = DrawForEffect({0, 360});
    m_rollRate = DrawForEffect({60, 120});
    if (DrawForEffect({0, 1}) > 0.5f) m_rollRate = -m_rollRate;
    // A blend of 1 puts the start right on the source instead of letting it trail from an earlier
    // use. This has to come before the lines below, which need the length that it measures.
    Place(0, 1);

    // Lengths from 10 to 60 map to 0 to 1. At 35 the reach is 0.5, which gives a mask scale of 0.5
    // and turns a duration of 2 seconds into 3.
    const float reach = std::clamp((m_length - 10) / (60 - 10), 0.0f, 1.0f);
    m_maskScale = engine::Lerp(0.75f, 0.25f, reach);
    // Without a duration the life starts at 0, and the first update returns the beam to the pool.
    m_lifeTimer = m_duration > 0 ? 1 : 0;
    m_lifeTimerRate = m_duration > 0 ? 1 / (m_duration * (1 + reach)) : 0;
    m_arcHeight = m_arcHeightFromLength.Evaluate(m_length);
    WriteValues();
}

void LifeDrainBeam::OnUpdate() {
    constexpr float c_blendSrcPosRate = 1.5f;
    const float seconds = engine::Clock::DeltaTime();
    m_lifeTimer -= seconds * m_lifeTimerRate;
    // The start closes only a part of its gap to the source, 3 percent in a frame of 0.02 seconds.
    // The cap at 1 keeps a long frame from carrying it past the source.
    Place(seconds, std::min(seconds * c_blendSrcPosRate, 1.0f));
    if (m_lifeTimer <= 0) return QM::PoolManager::ReturnToPool(&sceneObject());

    const auto isDead = [](const EntityHandle& end) { return end->Attackable() && end->Attackable()->IsDead; };
    // Once either end is dead, the beam also loses 1 of its intensity each second while its life
    // runs on. The handles are tested first because isDead follows them.
    if (m_srcEntity && m_dstEntity && (isDead(m_srcEntity) || isDead(m_dstEntity))) m_currentIntensity -= seconds;
    WriteValues();
}

void LifeDrainBeam::Place(float seconds, float blend) {
    m_roll += m_rollRate * seconds;
    // When an end is gone, the beam keeps its last place and length until its life is over.
    if (!m_srcEntity || !m_dstEntity || !m_srcTransform) return;
    const engine::Vec3 source = WorldSpaceToGameplaySpace(m_srcTransform->Position());
    m_srcPos = engine::Lerp(m_srcPos, source, blend);
    engine::Vec3 target = m_dstEntity->transform().LocalPosition();
    target.y = m_dstHeight;
    m_length = engine::Length(target - source);

    transform().SetLocalPosition(m_srcPos);
    // The roll stands on the right, so it turns the model about its own z axis before the model is
    // aimed at the target.
    transform().SetLocalRotation(engine::Quat::LookRotation(target - m_srcPos) *
                                 engine::Quat::AngleAxis(m_roll, {0, 0, 1}));
    // Only z is stretched: a length of 30 with a model of length 2 gives a scale of 15.
    transform().SetLocalScale({1, 1, m_unscaledLength > 0 ? m_length / m_unscaledLength : 1});
}

void LifeDrainBeam::WriteValues() const {
    auto* const renderer = sceneObject().GetComponentBelow<engine::Renderer>();
    engine::Material* const material = renderer ? renderer->OwnMaterial() : nullptr;
    if (!material) return;
    material->SetFloat("_IntensityScale", m_currentIntensity);
    material->SetFloat("_MaskProgress", m_reverseProgress ? 1 - m_lifeTimer : m_lifeTimer);
    material->SetFloat("_MaskScale", m_maskScale);
    material->SetVector("_ArcVector", {0, m_arcHeight, 0, 0});
}

// --- Where beams go

LockstepEntity* BeamTargets::Next(const std::vector<EntityHandle>& victims) {
    constexpr std::size_t c_remembered = 5;
    LockstepEntity* best = nullptr;
    float bestScore = 0;
    for (const EntityHandle& victim : victims) {
        if (!victim) continue;
        const float score = Score(*victim.Get());
        // The first victim is taken whatever its score, since scores are 0 or less. On a tie the
        // earlier one in the list stays.
        if (best && score <= bestScore) continue;
        best = victim.Get();
        bestScore = score;
    }
    // This comes before the victim is remembered, so a refused one does not count against later
    // choices.
    if (!best || !best->AsUnit() || !best->IsAttackable()) return nullptr;
    // Dropping the oldest keeps the list at five at most, and so keeps the factor in Score between
    // 6 and 2.
    if (m_targetsHit.size() == c_remembered) m_targetsHit.erase(m_targetsHit.begin());
    m_targetsHit.emplace_back(best);
    return best;
}

// Lower for those that the last beams went to, the latest most, and for whoever is near them.
float BeamTargets::Score(const LockstepEntity& victim) const {
    constexpr float c_nearby = 10;
    float score = 0;
    for (std::size_t age = 1; age <= m_targetsHit.size(); ++age) {
        const LockstepEntity* const earlier = m_targetsHit[m_targetsHit.size() - age].Get();
        if (earlier == &victim) {
            // The latest victim loses 600 and the fifth latest 200, and repeated entries add up.
            // Being near an earlier victim costs at most 10 for each entry, 50 in all, so a victim
            // not in the list always beats one that is.
            score -= static_cast<float>(7 - age) * 100;
        } else if (earlier) {
            const engine::Vec3 way = (victim.Position.Current() - earlier->Position.Current()).ToVector3();
            score -= std::max(0.0f, c_nearby - engine::Length(way));
        }
    }
    return score;
}

const engine::SceneObject* BeamTemplateFor(const LockstepEntity& source, const LockstepEntity& victim,
                                           const std::vector<engine::Ref<engine::SceneObject>>& templates,
                                           const std::vector<float>& lengthThresholds) {
    if (templates.empty()) return nullptr;
    const float length = engine::Length(victim.transform().LocalPosition() - source.transform().LocalPosition());
    std::size_t chosen = 0;
    // The smaller size keeps the index within the templates when there are more thresholds. With
    // thresholds of 10, 20 and 30, a length of 25 chooses the second template.
    for (std::size_t i = 0; i < std::min(lengthThresholds.size(), templates.size()); ++i) {
        if (lengthThresholds[i] < length) chosen = i;
    }
    return templates[chosen].Get();
}

void SpawnLifeDrainBeam(const engine::SceneObject* original, LockstepEntity& source, engine::Transform* start,
                        LockstepEntity& victim, float height) {
    if (!original) return;
    auto* const beam =
        QM::PoolManager::AllocFromPool(*original, QM::PoolManager::Group::FX).GetComponent<LifeDrainBeam>();
    // Without a start of its own the beam begins at the source entity's transform.
    if (beam) beam->Init(source, start ? *start : source.transform(), victim, height);
}
