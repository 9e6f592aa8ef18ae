#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/battleview/effects/multi_part_vfx.h"
#include "game/battleview/effects/pooled_vfx.h"

// Effects that start and stop together: some from pools, some in the owner's model.
class EffectSet {
public:
    static void Describe(engine::TypeBuilder<EffectSet>& type);

    void Init();
    void Copy(const EffectSet& setToCopy);  // but for what that one is playing

    // `parentEntity` is the unit that plays it, none for the match. The place is in gameplay space.
    void Play(engine::Transform* parentEntity, engine::Vec3 position, engine::Quat rotation);
    void Play(engine::Transform* parentEntity, bool attachToTransform, engine::Transform* attachTransform,
              engine::Vec3 offset, float duration);
    void Stop(bool detach);  // detached, what is left of them no longer follows the unit
    bool IsPlaying() const;

private:
    // An instance, until it has gone back to its pool.
    struct Taken {
        engine::Ref<PooledVFX> effect;
        int timesReturned;
        PooledVFX* Get() const { return effect && effect->TimesReturned() == timesReturned ? effect.Get() : nullptr; }
    };

    template <class Effect>
    Effect& Take(const Effect& original, engine::Vec3 position, engine::Quat rotation);

    std::vector<engine::Ref<SpawnedPoolableMultiPartVFX>> m_fxPoolableMultiPart;  // templates; only played attached
    std::vector<engine::Ref<SpawnedPoolableVFX>> m_fxObj;                         // templates
    ParticleSystems m_fxParticles;                                                // only played at a place
    std::vector<engine::Ref<UnitAttachedVFX>> m_fxAttached;
    std::vector<engine::Ref<MultiPartVFX>> m_fxMultiPart;  // only stopped

    std::vector<Taken> m_spawnedVFXList;
};

// Effects that the simulation starts by a name: a hit, a charge, a status effect. The owner's groups are never played
// themselves, only copies of them. No effect heeds the speed.
class EffectGroup {
public:
    static void Describe(engine::TypeBuilder<EffectGroup>& type);

    std::string ID;

    void Init() { m_effect.Init(); }
    std::shared_ptr<EffectGroup> Clone() const;
    EffectSet& Effects() { return m_effect; }

    void Play(engine::Transform* parentEntity, float /*speedModifier*/, engine::Vec3 position, engine::Quat rotation,
              float /*duration*/) {
        m_effect.Play(parentEntity, position, rotation);
    }
    // At `offset` from a transform, which it follows when attached. A duration of -1 is the effects' own.
    void Play(engine::Transform* parentEntity, float /*speedModifier*/, bool attachToTransform,
              engine::Transform* attachTransform, engine::Vec3 offset, float duration) {
        m_effect.Play(parentEntity, attachToTransform, attachTransform, offset, duration);
    }
    void Stop(bool detach) { m_effect.Stop(detach); }
    bool IsPlaying() const { return m_effect.IsPlaying(); }

private:
    EffectSet m_effect;
};
