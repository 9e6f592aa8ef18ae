#pragma once

#include <vector>

#include "engine/shown/models/particle_system.h"
#include "engine/shown/motion/animator.h"
#include "game/battleview/views/spells/view.h"

// A flock that leads the opening edge of the spell's box, and the swarm and smoke that fill it.
class BatSwarm_View : public SpellPhaseView {
public:
    static void Describe(engine::TypeBuilder<BatSwarm_View>& type);

private:
    void Rewind() override;
    void Begin() override;
    void OnPhase(Phase phase) override;
    void ShowSpell() override;
    void OpenEmitter(float part) const;
    void EnableTrails(bool enabled) const;

    engine::Ref<engine::Transform> m_groundEffectScaleTransform;
    engine::Ref<engine::Transform> m_groundEffectOrigin;
    engine::Ref<engine::Renderer> m_groundEffectRenderer;
    engine::Ref<engine::Transform> m_animatedBatsRoot;
    engine::Ref<engine::ParticleSystem> m_batParticleSystem;
    engine::Ref<engine::ParticleSystem> m_smokeParticleSystem;
    engine::Ref<engine::Animator> m_batsAnimator;
    std::vector<engine::Ref<engine::TrailRenderer>> m_batTrails;

    float m_width = 0;
    float m_height = 0;
    float m_batSpeed = 0;
    int m_trailInitDelay = 0;  // frames: none is drawn from where the last cast ended
};

// Two waves on each axis move one bat about its place in the flock.
class BatSwarm_BatFlutter : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<BatSwarm_BatFlutter>& type);

    void OnEnabled() override;
    void OnUpdate() override;

private:
    engine::Vec3 m_Freq0, m_Freq1;  // radians a second
    engine::Vec3 m_Amp0, m_Amp1;

    float m_timer = 0;
};

// Ghosts that circle the rim of the spell's circle, over a pool that grows with it.
class PhantomHordes_View : public SpellPhaseView {
public:
    static void Describe(engine::TypeBuilder<PhantomHordes_View>& type);

private:
    void Rewind() override;
    void OnPhase(Phase phase) override;
    void ShowSpell() override;

    float m_extendRadiusForGhosts = 1;
    engine::Ref<engine::Transform> m_poolScaleTransform;
    engine::Ref<engine::Transform> m_ghostRotatorTransform;
    engine::Curve m_ghostRotatorSpeed;  // degrees a second: they arrive from 0 to 0.5, and leave from there to 1
    std::vector<engine::Ref<engine::Animator>> m_ghostAnimators;
    engine::Ref<engine::Renderer> m_poolRenderer;

    float m_rotation = 0;  // degrees
};
