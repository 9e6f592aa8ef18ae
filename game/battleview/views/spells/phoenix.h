#pragma once

#include <optional>

#include "engine/shown/motion/animator.h"
#include "game/battleview/effects/particles_vfx.h"
#include "game/battleview/views/spells/view.h"
#include "game/match/placement/toggle_object_for_valid_position.h"

// A bird that flies in, over the spell's box and off, on a clock of its own. It is at its authored place as the intro
// ends.
class RimecrestPhoenix_View : public SpellPhaseView {
public:
    static void Describe(engine::TypeBuilder<RimecrestPhoenix_View>& type);
    enum class RimecrestPhoenixMoveMode { Spawn, FlyIn, FlyOver, FlyOff, Stop };

private:
    void Rewind() override;
    void Begin() override;
    void ShowSpell() override;
    void Fly(float distance) const;
    void BeginNextMode();
    void Breathe(bool on) const;

    engine::Ref<engine::Transform> m_groundEffectScaleTransform;
    engine::Ref<engine::Transform> m_groundEffectOrigin;
    engine::Ref<engine::Renderer> m_groundEffectRenderer;
    engine::Vec2 m_groundEffectRendererScaleModifier{1, 1};
    engine::Ref<engine::Animator> m_phoenixAnimator;
    engine::Ref<engine::Transform> m_phoenixMoveTransform;
    ParticleSystems m_frostParticles;
    float m_phoenixMoveSpeed = 15;
    float m_phoenixFlyInTime = 0;  // seconds
    float m_flyOverTime = 0;
    float m_phoenixFlyOffTime = 0;
    engine::Ref<ToggleObjectForValidPosition> m_toggleObjForValidPos;

    RimecrestPhoenixMoveMode m_phoenixMoveMode = RimecrestPhoenixMoveMode::Stop;
    float m_phoenixMoveModeTimer = 0;
    std::optional<engine::Vec3> m_phoenixMoveTransformOriginalLocalPos;
};
