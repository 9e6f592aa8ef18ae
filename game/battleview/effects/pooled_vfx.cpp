/*
 * Lets pooled effects play, sound and go back to their pool without help from whoever took them. A
 * SpawnedPoolableVFX starts its Live routine when allocated; that plays it if nobody has, waits
 * for particles and clip, and returns it. A SpawnedPoolableMultiPartVFX instead checks on each
 * update whether the MultiPartVFX beside it still runs. Both attach to the parent before they
 * play, and both stop their sound on return through PooledVFX::OnReturnToPool.
 */
#include "game/battleview/effects/pooled_vfx.h"

#include <algorithm>

#include "engine/objects/scene_object.h"
#include "game/battleview/effects/animation_vfx.h"
#include "game/battleview/effects/effect_carrier.h"
#include "game/battleview/effects/multi_part_vfx.h"

namespace {

// Takes the first part of that name, inactive ones included. The shape keeps its present emitter
// if there is no such part, or if the part lacks the renderer that the shape's kind asks for.
void EmitFromPartOf(engine::ParticleShape& shape, const engine::SceneObject& parent, const std::string& name) {
    const auto parts = parent.GetComponentsBelow<engine::Transform>(engine::Inactive::Include);
    const auto part = std::ranges::find(parts, name, &engine::Transform::Name);
    if (part == parts.end()) return;
    auto* const skinned = (*part)->GetComponent<engine::SkinnedMeshRenderer>();
    auto* const rigid = (*part)->GetComponent<engine::MeshRenderer>();
    if (shape.kind == engine::EmitterShape::SkinnedMeshRenderer && skinned) shape.skinnedMeshRenderer = skinned;
    if (shape.kind == engine::EmitterShape::MeshRenderer && rigid) shape.meshRenderer = rigid;
}

}  // namespace

void PooledVFX::Describe(engine::TypeBuilder<PooledVFX>& type) {
    type.Class<QM::Poolable>("PooledVFX");
    ENGINE_FIELDS(m_attachToParent, m_audio, m_fadeOutLength);
}

void PooledVFX::AttachIfWanted(engine::Transform* parent, engine::Vec3 offset) {
    if (m_attachToParent && parent) EffectCarrier::Attach(sceneObject(), *parent, offset);
}

void PooledVFX::PlayAudio() {
    m_audioReference.FadeOutLength = m_fadeOutLength;
    m_audioReference.Play(m_audio, transform());
}

// An override has to call this, or the sound goes on and holders such as EffectSet take the next
// use for their own: one taken at count 2 is theirs only until the count is 3.
void PooledVFX::OnReturnToPool() {
    StopAudio();
    ++m_timesReturned;
}

// --- One shot

void SpawnedPoolableVFX::Describe(engine::TypeBuilder<SpawnedPoolableVFX>& type) {
    type.Class<PooledVFX>("SpawnedPoolableVFX");
    ENGINE_FIELDS(m_animation, m_timeToLive, m_looping, m_particleSystemsToResetOnAllocation,
                  m_particleEmitterMeshNames);
}

void SpawnedPoolableVFX::Init() {
    FindParticlesIfNone(m_particleSystemsToResetOnAllocation, *this);
    // Read once, when the instance is new, before any parent can have changed the scale.
    m_authoredScale = transform().LocalScale();
}

void SpawnedPoolableVFX::OnAllocFromPool() {
    // Cleared before Live starts, which tells by it whether somebody has played this use within
    // the first frame.
    m_playing = false;
    transform().SetLocalScale(m_authoredScale);  // Detach leaves it that of its last parent
    StartRoutine(Live());
}

void SpawnedPoolableVFX::OnReturnToPool() {
    PooledVFX::OnReturnToPool();
    m_playing = false;
}

void SpawnedPoolableVFX::Play(engine::Transform* parentEntity) {
    AttachIfWanted(parentEntity, {});
    if (!sceneObject().IsActive()) return;
    for (std::size_t i = 0; i < m_particleSystemsToResetOnAllocation.size(); ++i) {
        engine::ParticleSystem* const system = m_particleSystemsToResetOnAllocation[i].Get();
        // Skipped but not removed, because the names are matched by index and would shift. A list
        // of names shorter than that of the systems is fine; the rest keep their own shape.
        if (!system) continue;
        if (parentEntity && i < m_particleEmitterMeshNames.size() && !m_particleEmitterMeshNames[i].empty()) {
            EmitFromPartOf(system->shape, parentEntity->sceneObject(), m_particleEmitterMeshNames[i]);
        }
        system->Restart();
    }
    if (m_animation) m_animation->Play();
    PlayAudio();
    m_playing = true;
}

engine::Routine SpawnedPoolableVFX::Live() {
    co_await engine::NextFrame{};
    // The frame's wait gives the taker time to call Play with a parent; this one plays without.
    if (!m_playing) Play(nullptr);
    if (m_timeToLive > 0) co_await engine::Seconds{m_timeToLive};

    // Only what the time to live has not covered: a duration of 3 s with a start delay of 0.5 s
    // and a time to live of 2 s leaves 1.5 s. Looping systems give 0 here and are waited for by
    // HasLiveParticles.
    const float emissionLeft = LongestEmission() - std::max(m_timeToLive, 0.0f);
    if (emissionLeft > 0) co_await engine::Seconds{emissionLeft};
    // Without particles the sound may last as long as the clip; the return to the pool ends it.
    if (!m_particleSystemsToResetOnAllocation.empty()) StopAudio();
    while (HasLiveParticles()) co_await engine::NextFrame{};
    while (m_animation && IsInFirstPass(*m_animation)) co_await engine::NextFrame{};
    ForceStop();
}

float SpawnedPoolableVFX::LongestEmission() const {
    float longest = 0;
    for (const auto& system : m_particleSystemsToResetOnAllocation) {
        if (system && !m_looping) longest = std::max(longest, system->duration + system->startDelay);
    }
    return longest;
}

// A looping one also counts between two particles.
bool SpawnedPoolableVFX::HasLiveParticles() const {
    return std::ranges::any_of(m_particleSystemsToResetOnAllocation, [this](const auto& system) {
        return system && (system->ParticleCount() > 0 || (m_looping && system->IsEmitting()));
    });
}

// Does not return the object. With emission ended, HasLiveParticles turns false after the last
// particle, and Live goes on to ForceStop.
void SpawnedPoolableVFX::Stop() {
    StopAudio();
    for (const auto& system : m_particleSystemsToResetOnAllocation) {
        if (system) system->Stop();
    }
}

void SpawnedPoolableVFX::ForceStop() {
    QM::PoolManager::ReturnToPool(&sceneObject());
}

void SpawnedPoolableVFX::Detach() {
    if (!QM::PoolManager::IsInstanceCreated()) return;
    engine::Transform* const root = QM::PoolManager::Instance()->GetActiveRootTransform(QM::PoolManager::Group::FX);
    // Moved under the pool's root for effects, it outlives its parent and stays where it was in
    // the world. Without a pool manager or a root it remains attached.
    if (root) sceneObject().SetParent(&root->sceneObject(), engine::Keep::WorldPlacement);
}

// --- In stages

void SpawnedPoolableMultiPartVFX::Describe(engine::TypeBuilder<SpawnedPoolableMultiPartVFX>& type) {
    type.Class<PooledVFX>("SpawnedPoolableMultiPartVFX");
}

void SpawnedPoolableMultiPartVFX::Play(engine::Transform* parentEntity, engine::Vec3 offset, float duration) {
    AttachIfWanted(parentEntity, offset);
    if (!sceneObject().IsActive()) return;
    PlayAudio();
    // Without a MultiPartVFX beside it nothing plays, IsPlaying is false, and the next update
    // returns the object.
    if (auto* const stages = GetComponent<MultiPartVFX>()) stages->Play(duration);
}

bool SpawnedPoolableMultiPartVFX::IsPlaying() const {
    const auto* const stages = GetComponent<MultiPartVFX>();
    return stages && stages->IsPlaying();
}

void SpawnedPoolableMultiPartVFX::OnUpdate() {
    // This also returns an instance that was taken but not played by its first update.
    if (!IsPlaying()) Stop();
}
