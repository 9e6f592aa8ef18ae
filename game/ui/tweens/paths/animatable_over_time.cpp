/*
 * This moves one object, or each particle of a system, to the point that TryGetPositionForProgress
 * gives for its progress. SetEnabledState begins and stops a flight, and OnLateUpdate does the
 * moving. Two callbacks report the first and the last arrival; they are taken out of their fields
 * before they are called, so they may start another flight. Disabling the object also ends the
 * flight and calls whatever is still waiting.
 */
#include "game/ui/tweens/paths/animatable_over_time.h"

#include <algorithm>
#include <utility>

#include "engine/time/clock.h"

namespace {

void CallAndClear(std::function<void()>& action) {
    // The field is emptied before the call. Otherwise an action that disables the object would be
    // called again from OnDisabled, and one that sets a successor would have it wiped.
    if (const auto taken = std::exchange(action, nullptr)) taken();
}

}  // namespace

// Only the argument's type matters, to pick this overload. The table is static, so the reference
// stays valid.
const engine::EnumTable& EnumTableOf(BaseAnimatableOverTime::Mode) {
    static constexpr engine::EnumMember members[] = {{"SingleObject", 0}, {"ParticleSystem", 1}};
    static constexpr engine::EnumTable table{"BaseAnimatableOverTime.Mode", members};
    return table;
}

void BaseAnimatableOverTime::Describe(engine::TypeBuilder<BaseAnimatableOverTime>& type) {
    type.Class<engine::Component>("BaseAnimatableOverTime");
    ENGINE_FIELDS(m_mode, m_updateEveryFrame, m_objectToTranslate, m_progress, m_particleSystem);
    type.Member("SingleObjectProgress", &BaseAnimatableOverTime::m_progress, &BaseAnimatableOverTime::m_progress);
    type.Operation("SetEnabledState", &BaseAnimatableOverTime::SetEnabledState);
    type.Operation("HaltParticles", &BaseAnimatableOverTime::HaltParticles);
}

void BaseAnimatableOverTime::SetEnabledState(bool isAnimating) {
    if (isAnimating == m_isAnimating) return;
    if (m_mode == Mode::SingleObject) {
        sceneObject().SetActive(isAnimating);
    } else if (isAnimating) {
        StartParticles();
    } else if (m_particleSystem) {
        // This ends only the emission; the object stays active, and MoveParticles finishes the
        // flight once the last particle is gone.
        m_particleSystem->Stop();
    }
    m_isAnimating = isAnimating;
    m_animationBlocked = false;
}

void BaseAnimatableOverTime::StartParticles() {
    sceneObject().SetActive(true);
    if (!m_particleSystem) return;
    m_firstParticleLifetime = m_particleSystem->startLifetime.to;
    m_firstParticleLifetimeTimer = 0;
    // A count left over from the last flight would make an empty first frame look like the last
    // arrival.
    m_previousFrameParticleCount = 0;
    m_particleSystem->Play();
}

void BaseAnimatableOverTime::HaltParticles() {
    if (m_particleSystem && m_particleSystem->IsPlaying()) m_particleSystem->Stop();
}

void BaseAnimatableOverTime::PrematureHalt() {
    // Set before EndFlight, because a callback there may start a new flight, and SetEnabledState
    // then lifts the block. Set afterwards, it would freeze that new flight.
    m_animationBlocked = true;
    EndFlight();
}

void BaseAnimatableOverTime::EndFlight() {
    // Also where the disabled notice doesn't do it: else the next start would be taken for the same flight.
    m_isAnimating = false;
    // Hidden first: a callback may begin the next flight.
    auto first = std::exchange(m_actionAfterFirstExpired, nullptr);
    auto all = std::exchange(m_actionAfterAllExpired, nullptr);
    // Both fields are empty by now, so an OnDisabled set off here finds nothing to call, and the
    // actions run once the object is hidden.
    sceneObject().SetActive(false);
    CallAndClear(first);
    CallAndClear(all);
}

void BaseAnimatableOverTime::SetActionAfter(std::function<void()> actionAfterFirstExpired,
                                            std::function<void()> actionAfterAllExpired) {
    m_actionAfterFirstExpired = std::move(actionAfterFirstExpired);
    m_actionAfterAllExpired = std::move(actionAfterAllExpired);
}

void BaseAnimatableOverTime::OnEnabled() {
    // No progress between 0 and 1 equals -1, so the object is placed in the first late update even
    // if its progress hasn't changed.
    m_singleObjectProgressLastFrame = -1;
    // The path gives world positions, which are written straight into the particles.
    if (m_mode == Mode::ParticleSystem && m_particleSystem) m_particleSystem->inWorldSpace = true;
}

void BaseAnimatableOverTime::OnDisabled() {
    m_isAnimating = false;
    CallAndClear(m_actionAfterFirstExpired);
    CallAndClear(m_actionAfterAllExpired);
}

void BaseAnimatableOverTime::OnLateUpdate() {
    if (m_animationBlocked) return;
    if (m_mode == Mode::SingleObject && m_objectToTranslate) return MoveObject();
    if (m_mode == Mode::ParticleSystem && m_particleSystem) MoveParticles();
}

void BaseAnimatableOverTime::MoveObject() {
    if (m_progress != m_singleObjectProgressLastFrame || m_updateEveryFrame) {
        m_progress = std::clamp(m_progress, 0.0f, 1.0f);
        if (engine::Vec3 position; TryGetPositionForProgress(m_progress, position)) {
            m_objectToTranslate->SetPosition(position);
            // Noted only on success, so a failed position is tried again if the object stays
            // active.
            m_singleObjectProgressLastFrame = m_progress;
        } else {
            SetEnabledState(false);
        }
    }
    // The second callback isn't called here: for a single object it waits until the object is
    // disabled or halted.
    if (m_progress >= 1) CallAndClear(m_actionAfterFirstExpired);
}

void BaseAnimatableOverTime::MoveParticles() {
    std::vector<engine::Particle>& particles = m_particleSystem->Particles();
    // This shortens the system's own list: of 300 particles, the last 44 are dropped.
    if (particles.size() > c_particleBufferSize) particles.resize(c_particleBufferSize);
    const std::size_t count = particles.size();
    for (engine::Particle& particle : particles) {
        // An age of 0.5 in a lifetime of 2 gives 0.25. A lifetime of zero counts as arrived, which
        // also avoids dividing by it.
        const float progress = particle.lifetime > 0 ? particle.age / particle.lifetime : 1;
        if (!TryGetPositionForProgress(progress, particle.position)) return PrematureHalt();
    }

    if (m_actionAfterFirstExpired) {
        m_firstParticleLifetimeTimer += engine::Clock::DeltaTime();
        // The first arrival is judged by time since the start, not by watching a particle. The
        // timer runs only while the callback is waiting.
        if (m_firstParticleLifetimeTimer > m_firstParticleLifetime) CallAndClear(m_actionAfterFirstExpired);
    }
    // Stores the new count and yields the old: 3 before and 0 now means that the last one has
    // arrived.
    const bool hadParticles = std::exchange(m_previousFrameParticleCount, count) > 0;
    // No frame may have seen any: one long frame held the whole flight, or it was stopped before the first.
    const bool endedUnseen = (m_isAnimating || m_actionAfterAllExpired) && !m_particleSystem->IsEmitting();
    // An empty list alone isn't enough, since it is also empty before the first particle appears.
    if (count == 0 && (hadParticles || endedUnseen)) EndFlight();
}
