#pragma once

#include "game/battleview/effects/particles_vfx.h"

// The arc that a swung weapon leaves. It lies in its object's ground plane and begins at +z; it grows as far as the
// weapon has come, stays behind in the world once it is whole, and fades from half way on.
class WeaponTrail : public UnitAttachedVFX {
public:
    static void Describe(engine::TypeBuilder<WeaponTrail>& type);

    void Init() override;

    void OnCreated() override { Init(); }
    void OnUpdate() override;
    void OnLateUpdate() override;
    void OnDisabled() override;

protected:
    void Internal_Play() override;

private:
    void Refresh();
    void FollowWeapon();
    void Draw(engine::MeshRenderer& renderer, float alpha) const;

    engine::Ref<engine::Transform> m_weaponCentre;
    float m_radius = 1;
    float m_angleRange = 90;  // degrees; above 0 towards +x
    float m_impactAngle = 90;
    float m_width = 0.5f;
    float m_lifeTime = 0.25f;  // seconds of fading
    float m_leadingEdgeMaskAngle = 10;
    ParticleSystems m_impactParticles;

    bool m_initialised = false;
    engine::Vec3 m_initialLocalPosition;
    engine::Quat m_initialLocalRotation;

    // --- This swing
    bool m_cancelled = false;
    bool m_impacted = false;
    bool m_hasEnteredRange = false;
    float m_timeToLive = 0;
    float m_percentRevealed = 0;
    engine::Vec3 m_finalPosition;
    engine::Quat m_finalRotation;
};
