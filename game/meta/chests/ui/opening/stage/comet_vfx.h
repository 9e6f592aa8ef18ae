#pragma once

#include <vector>

#include "engine/objects/scene_object.h"
#include "engine/shown/models/particle_system.h"
#include "engine/types/type_info.h"

// What a comet is doing while an effect of it shows.
enum class CometState { Stored, Extracting, Extracted, Dragging, InCrucible, TapSequence, Exploding };
const engine::EnumTable& EnumTableOf(CometState);

// The effects of a comet's model that belong together. Its clips switch them by name.
class CometVFX : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<CometVFX>& type);

    class VFX {
    public:
        static void Describe(engine::TypeBuilder<VFX>& type);

        void SetEmissionFraction(float fraction) const;  // from the least to the most particles
        void SetVFXActive(bool enabled) const;
        engine::ParticleSystem* ParticleSystem() const { return m_particleSystem.Get(); }

    private:
        engine::Ref<engine::ParticleSystem> m_particleSystem;
        float m_minEmission = 50;  // particles a second
        float m_maxEmission = 130;
        engine::Ref<engine::SceneObject> m_sceneObjectVFX;
    };

    ::CometState CometState() const { return m_cometState; }
    void SetEmissionFraction(float fraction);
    void SetVFXActive(bool enabled);        // the objects, and all emission
    void SetEmissionEnabled(bool enabled);  // of every particle system on and below it

private:
    ::CometState m_cometState = ::CometState::Stored;
    std::vector<VFX> m_vfx;
    std::vector<engine::Ref<engine::ParticleSystem>> m_particleSystems;
};

// Where a comet melts.
class CometCrucible : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<CometCrucible>& type);

    CometVFX* VFX() const { return m_vfx.Get(); }

private:
    engine::Ref<CometVFX> m_vfx;
};
