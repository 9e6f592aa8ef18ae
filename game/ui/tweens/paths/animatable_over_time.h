#pragma once

#include <cstddef>
#include <functional>

#include "engine/objects/scene_object.h"
#include "engine/shown/models/particle_system.h"

// Moves one object along a path by a progress that a timeline or code sets, or each particle of a system by its age.
class BaseAnimatableOverTime : public engine::Component {
public:
    enum class Mode { SingleObject, ParticleSystem };
    static constexpr std::size_t c_particleBufferSize = 256;  // more particles are not kept

    static void Describe(engine::TypeBuilder<BaseAnimatableOverTime>& type);

    float SingleObjectProgress() const { return m_progress; }
    void SetSingleObjectProgress(float progress) { m_progress = progress; }
    bool MovesParticles() const { return m_mode == Mode::ParticleSystem && m_particleSystem; }
    bool IsAnimating() const { return m_isAnimating; }

    void SetEnabledState(bool isAnimating);  // particles that are on their way fly on
    void HaltParticles();
    void PrematureHalt();  // ends at once, with both callbacks

    // When the first and when the last has arrived. Each is called once at most.
    void SetActionAfter(std::function<void()> actionAfterFirstExpired, std::function<void()> actionAfterAllExpired);

    void OnEnabled() override;
    void OnLateUpdate() override;
    void OnDisabled() override;

protected:
    // In the world. False when the path lacks a point.
    virtual bool TryGetPositionForProgress(float progress, engine::Vec3& position) = 0;

private:
    void StartParticles();
    void EndFlight();
    void MoveObject();
    void MoveParticles();

    Mode m_mode = Mode::SingleObject;
    bool m_updateEveryFrame = false;  // for paths whose ends move
    engine::Ref<engine::Transform> m_objectToTranslate;
    float m_progress = 0;
    engine::Ref<engine::ParticleSystem> m_particleSystem;

    bool m_isAnimating = false;
    bool m_animationBlocked = false;
    float m_singleObjectProgressLastFrame = -1;
    float m_firstParticleLifetime = 0;
    float m_firstParticleLifetimeTimer = 0;
    std::size_t m_previousFrameParticleCount = 0;
    std::function<void()> m_actionAfterFirstExpired;
    std::function<void()> m_actionAfterAllExpired;
};
const engine::EnumTable& EnumTableOf(BaseAnimatableOverTime::Mode);
