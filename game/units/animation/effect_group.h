#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/shown/particle_system.h"

namespace engine {
class Transform;
}

// The effects of a group.
class EffectSet {
public:
    static void Describe(engine::TypeBuilder<EffectSet>& type);

    void Play();
    void Stop();
    bool IsPlaying() const;

private:
    std::vector<engine::Ref<engine::ParticleSystem>> m_fxParticles;  // placed in the owner's model
};

// Effects that the simulation starts by a name: a hit, a charge, a status effect. The owner's groups are never played
// themselves, only copies of them.
class EffectGroup {
public:
    static void Describe(engine::TypeBuilder<EffectGroup>& type);

    std::string ID;

    std::shared_ptr<EffectGroup> Clone() const { return std::make_shared<EffectGroup>(*this); }

    // `parent` is the unit that plays it, none for the match. A duration of -1 is the effects' own.
    void Play(engine::Transform* /*parent*/, float /*speedModifier*/, engine::Vec3 /*position*/,
              engine::Quat /*rotation*/, float /*duration*/) {
        m_effect.Play();
    }
    // At `offset` from a transform, which it follows when attached. What stands in the owner's model stays there.
    void Play(engine::Transform* /*parent*/, float /*speedModifier*/, bool /*attachToTransform*/,
              engine::Transform* /*attachTransform*/, engine::Vec3 /*offset*/, float /*duration*/) {}
    void Stop(bool /*detach*/) { m_effect.Stop(); }
    bool IsPlaying() const { return m_effect.IsPlaying(); }

private:
    EffectSet m_effect;
};
