#pragma once

#include <string>
#include <vector>

#include "game/battleview/effects/particles_vfx.h"
#include "game/units/kinds/unit_base.h"

// Switches particles on and off by two trigger words of a unit's timelines.
class AnimVFXTriggerListener : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<AnimVFXTriggerListener>& type);

    void OnStarted() override;

private:
    void OnTrigger(const std::string& word) const;

    engine::Ref<UnitBase> m_unit;
    engine::Ref<ParticlesVFX> m_particles;
    std::string m_triggerID_On;
    std::string m_triggerID_Off;
    bool m_useEmission = false;  // they run all the time, and only their emission is switched
};

// Shows one object in place of another at a trigger word of the unit above it, for the rest of that life.
class LockstepTimelineMeshSwapper : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<LockstepTimelineMeshSwapper>& type);

    void TriggerMeshSwap(const AnimationEventTimeLineData& eventData);

    void OnCreated() override;
    void OnEnabled() override;

private:
    engine::Ref<engine::SceneObject> m_objToDisable;
    engine::Ref<engine::SceneObject> m_objToEnable;
    std::string m_triggerIdToRespondTo = "meshswap";

    bool m_isSwapped = false;
};

// What the events of a model's clips may call.
class VFXAnimEventHandler : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<VFXAnimEventHandler>& type);

    void VFXTriggerParticles(int idx);  // all of them for an index that none has
    void VFXTriggerCameraShakeBig();
    void VFXTriggerCameraShakeMedium();
    void VFXTriggerCameraShakeSmall();

private:
    ParticleSystems m_particleSystems;
};

namespace QM {

// The same by name, for handlers on other objects.
class VFXAnimArray : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<VFXAnimArray>& type);

    struct VFXArray {
        static void Describe(engine::TypeBuilder<VFXArray>& type);

        std::string EntryID;
        engine::Ref<VFXAnimEventHandler> AnimsToPlay;
    };

    void PlayAnimVFX(const std::string& entryID);

    std::vector<VFXArray> Array;
};

}  // namespace QM
