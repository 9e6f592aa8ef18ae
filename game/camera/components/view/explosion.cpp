/*
 * Runs a pooled explosion from the moment it leaves its pool until it goes back. OnAllocFromPool
 * starts the particles, throws the debris, shakes the camera and plays the sound; OnUpdate then
 * waits until no particles are left and every piece has switched itself off. A piece steps its own
 * body, dissolves as its time runs out, returns to its place and deactivates, which is the sign
 * the explosion waits for. The same objects serve again and again, so each start has to wipe what
 * the last flight left.
 */
#include "game/camera/components/view/explosion.h"

#include <algorithm>

#include "engine/objects/layers.h"
#include "engine/shown/bodies/rigid_body.h"
#include "engine/shown/views/camera.h"
#include "engine/time/clock.h"
#include "game/battleview/effects/effect_random.h"
#include "game/camera/battle/camera_shake.h"
#include "game/core/pools/pool_manager.h"

void ExplosionVfxDebris::Describe(engine::TypeBuilder<ExplosionVfxDebris>& type) {
    type.Class<QM::CachedComponent>("ExplosionVfxDebris");
    ENGINE_FIELDS(m_forceScale, m_spinScale, m_extraLift, m_lifeTime);
}

// Called on creation and by each Init, whichever comes first. Only the first call may record the
// place: a later one could take a piece in mid-flight for its home.
void ExplosionVfxDebris::FirstTimeInit() {
    if (std::exchange(m_firstTimeInitDone, true)) return;
    sceneObject().SetLayer(engine::LayerByName("debris_col"));
    m_initialPos = transform().LocalPosition();
    m_initialRot = transform().LocalRotation();
    m_initialScale = transform().LocalScale();
    // Inactive ones count too, because UpdateTrail may have switched the trail's object off.
    m_particles = sceneObject().GetComponentBelow<engine::ParticleSystem>(engine::Inactive::Include);
}

void ExplosionVfxDebris::Init() {
    FirstTimeInit();
    ReturnToPlace();  // its last flight may have been cut short
    sceneObject().SetActive(true);
    if (m_particles) {
        m_particles->Clear();
        m_particles->Stop();
    }
    // Comes after the return to its place, since the direction of the throw is read from the
    // position.
    if (engine::RigidBody* const body = cachedRigidbody()) Throw(*body);
    // A life of 3 seconds becomes 2.25 to 3.75, so the pieces don't all vanish together.
    m_timeToLive = DrawForEffect({0.75f * m_lifeTime, 1.25f * m_lifeTime});
    if (engine::Renderer* const renderer = cachedRenderer()) {
        renderer->SetSharedMaterials(renderer->SharedMaterials());
        // Removes the _DissolvePercent that the last flight set.
        renderer->Values().Clear();
    }
    m_frameCount = 0;
}

void ExplosionVfxDebris::Throw(engine::RigidBody& body) const {
    const engine::Transform* const parent = transform().Parent();
    // Away from the parent, or along its own starting position if there is none.
    engine::Vec3 direction = parent ? transform().Position() - parent->Position() : m_initialPos;
    // A piece almost at the centre has no clear direction and is left unscaled, so the lift
    // decides where it goes.
    if (Length(direction) >= 0.01f) direction = Normalized(direction);
    // Added after the scaling, so lift also strengthens the throw: (1, 0, 0) with a lift of 0.5
    // becomes (1, 0.5, 0). At a force scale of 1 the factor on it is between 6 and 10.
    direction.y += m_extraLift;

    // OnUpdate steps the body only while this is false, and sets it again when the time is up.
    body.isKinematic = false;
    body.velocity = body.angularVelocity = {};
    body.AddImpulse(direction * (8 * m_forceScale * DrawForEffect({0.75f, 1.25f})));
    const engine::Vec3 spin{DrawForEffect({-1, 1}), DrawForEffect({-1, 1}), DrawForEffect({-1, 1})};
    body.AddAngularImpulse(spin * (10 * m_spinScale));
}

void ExplosionVfxDebris::OnUpdate() {
    ++m_frameCount;
    m_timeToLive = std::max(m_timeToLive - engine::Clock::DeltaTime(), 0.0f);
    UpdateTrail();

    bool alive = m_timeToLive > 0 || (m_particles && m_particles->ParticleCount() > 0);
    // A body still in motion keeps the piece alive for this frame, even the one in which its time
    // ends, so it hides on the next update at the earliest.
    if (engine::RigidBody* const body = cachedRigidbody(); body && !body->isKinematic) {
        body->Step(engine::Clock::DeltaTime());
        body->isKinematic = m_timeToLive <= 0;
        alive = true;
    }
    if (m_timeToLive < k_fDissolveDuration) {
        // Lets the trail run dry, as its remaining particles would keep the piece alive.
        if (m_particles) m_particles->emissionEnabled = false;
        // With 0.5 seconds left the value is 0.6; it stays at 1 while the last particles fade.
        SetDissolveValue(1 - m_timeToLive / k_fDissolveDuration);
    }
    if (alive) return;
    ReturnToPlace();
    sceneObject().SetActive(false);
}

// It begins two frames after the throw, clear of the blast.
void ExplosionVfxDebris::UpdateTrail() {
    // The first frame silences the trail, the third starts it.
    if (!m_particles || (m_frameCount != 1 && m_frameCount != 3)) return;
    const bool begins = m_frameCount == 3;
    // A trail on the piece's own object must not be switched off, or the whole piece would go with
    // it.
    if (&m_particles->sceneObject() != &sceneObject()) m_particles->sceneObject().SetActive(begins);
    m_particles->emissionEnabled = begins;
    m_particles->Play();
}

void ExplosionVfxDebris::ReturnToPlace() {
    transform().SetLocalPosition(m_initialPos);
    transform().SetLocalRotation(m_initialRot);
    transform().SetLocalScale(m_initialScale);
}

void ExplosionVfxDebris::SetDissolveValue(float percent) {
    engine::Renderer* const renderer = cachedRenderer();
    if (!renderer) return;
    if (engine::Material* const material = renderer->OwnMaterial()) material->SetKeyword("DISSOLVE", true);
    renderer->Values().SetFloat("_DissolvePercent", std::clamp(percent, 0.0f, 1.0f));
}

namespace QM {

void ExplosionVfx::Describe(engine::TypeBuilder<ExplosionVfx>& type) {
    type.Class<Poolable>("QM.ExplosionVfx");
    ENGINE_FIELDS(m_particles, m_debris, m_cameraShake, m_shakeDistanceCurve, m_maxShakeDistance, m_audio,
                  m_fadeOutLength);
}

// Adds to the list without looking for duplicates, so a second call with the same root lists each
// piece twice. Pieces that have finished are inactive and are found as well.
void ExplosionVfx::FindDebris(engine::Transform& root) {
    for (auto* const piece : root.sceneObject().GetComponentsBelow<ExplosionVfxDebris>(engine::Inactive::Include)) {
        m_debris.emplace_back(piece);
    }
}

void ExplosionVfx::OnAllocFromPool() {
    if (m_debris.empty()) FindDebris(transform());
    if (m_particles.empty()) {
        for (auto* const system : sceneObject().GetComponentsBelow<engine::ParticleSystem>()) {
            // Systems under a debris piece are trails, which the piece starts and stops itself.
            if (!system->sceneObject().GetComponentAbove<ExplosionVfxDebris>()) m_particles.emplace_back(system);
        }
    }
    // The loops below use each entry unchecked, so lost ones have to go first.
    std::erase(m_debris, nullptr);
    std::erase(m_particles, nullptr);

    m_frameCount = 0;
    for (const auto& system : m_particles) system->Play();
    for (const auto& piece : m_debris) piece->Init();
    ShakeCamera();
    m_audioReference.FadeOutLength = m_fadeOutLength;
    m_audioReference.Play(m_audio, transform());
}

void ExplosionVfx::ShakeCamera() const {
    const engine::Camera* const camera = engine::Camera::Main();
    // The curve needs two keys to count. At 25 of 50 units it is read at 0.5, and beyond 50 at its
    // end. Without a camera, a curve or a range, the fixed strength is used.
    if (camera && m_shakeDistanceCurve.Keys().size() > 1 && m_maxShakeDistance > 0) {
        const float distance = Length(camera->transform().Position() - transform().Position());
        CameraShake_New::ShakeNormalized(m_shakeDistanceCurve.Evaluate(std::min(distance / m_maxShakeDistance, 1.0f)));
    } else if (m_cameraShake > 0) {
        CameraShake_New::ShakeNormalized(m_cameraShake);
    }
}

void ExplosionVfx::OnUpdate() {
    // Particles may not have appeared yet, and a count of zero would end the effect at once. The
    // first check comes on the fifth update.
    if (++m_frameCount <= c_startupFrames) return;
    if (std::ranges::any_of(m_particles, [](const auto& system) { return system->ParticleCount() > 0; })) return;
    if (std::ranges::any_of(m_debris, [](const auto& piece) { return piece->IsActive(); })) return;
    StopAudio();
    PoolManager::ReturnToPool(&sceneObject());
}

void ExplosionVfx::OnReturnToPool() {
    for (const auto& system : m_particles) {
        system->Clear();
        system->Stop();
    }
}

}  // namespace QM
