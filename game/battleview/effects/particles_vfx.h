#pragma once

#include <vector>

#include "engine/shown/models/particle_system.h"
#include "game/battleview/effects/unit_attached_vfx.h"

using ParticleSystems = std::vector<engine::Ref<engine::ParticleSystem>>;

// An effect that lists no systems means all those below it.
void FindParticlesIfNone(ParticleSystems& systems, const engine::Component& effect);

// An effect of particles. Hidden, it emits no more; what is in the air ends by itself.
class ParticlesVFX : public UnitAttachedVFX {
public:
    static void Describe(engine::TypeBuilder<ParticlesVFX>& type);

    const ParticleSystems& Particles();
    void SetAutoRandomSeed(bool automatic);
    void ToggleEmission(bool enabled);
    void Simulate(float timeStep);  // in place of the clock, until it is played or hidden
    bool IsPlaying() const override { return UnitAttachedVFX::IsPlaying() && m_emissionEnabled; }

    void OnCreated() override;

protected:
    void Internal_Play() override;
    void Internal_Hide() override;

private:
    engine::Routine DisableObjectWhenDone();

    engine::Ref<engine::SceneObject> m_objectToEnable;  // seen while it plays
    ParticleSystems m_particlesToPlay;
    bool m_emissionEnabled = false;
    bool m_skipAwake = false;

    engine::RoutineHandle m_ending;
};
