#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/fixed/fixed_animation_curve.h"
#include "engine/shown/motion/animator.h"
#include "engine/shown/motion/clip_player.h"
#include "game/sim/entities/entity.h"
#include "game/units/attacks/tick_manager.h"

class TargetingComponent;

// Orbs fly from the caster to the target and open a black hole there. It draws units in and spins them about itself,
// hurts everybody inside again and again, and ends in an implosion. Where several hold a unit, the last one frees it.
class ThaloqSkyweaverBlackHole : public LockstepEntity {
public:
    static void Describe(engine::TypeBuilder<ThaloqSkyweaverBlackHole>& type);
    ThaloqSkyweaverBlackHole();
    ~ThaloqSkyweaverBlackHole() override;

    enum class BlackHoleState { Starting, Active, PreImplosion, Imploding, Fading };
    class BlackHoleSpiningInfo;  // one caught unit

    // A part of the model that spins the faster the closer the next tick.
    struct BlackHoleSpinClass {
        static void Describe(engine::TypeBuilder<BlackHoleSpinClass>& type);
        enum class Space { World, Local };
        void UpdateRotation(Fixed alpha, Fixed timeStep) const;

        engine::Ref<engine::Transform> Transform;
        engine::Vec2 SpeedMinMax;
        FixedAnimationCurve SpeedCurve;
        engine::Vec3 RotatingAxis;
        Space RotationSpace = Space::World;
    };

    void Init(LockstepEntity* parent, FixedVec3 target) override;
    void DeInit() override;
    void LockstepSimulate(Fixed timeStep) override;
    void CalcHashForSyncCheck(LockStepEntityHash& hash) override;

    BlackHoleState GetState() const { return m_state; }
    bool Holds(const LockstepEntity& unit) const;

private:
    void GetStats();
    void FindTargets();

    // --- Starting
    void InitOrbs();
    bool MoveOrbs(Fixed timeStep);  // true: they have arrived
    void Open();

    // --- Active
    void SimulateActive(Fixed timeStep);
    void BlackHoleUpdateGravity(Fixed timeStep);
    void Pull(BlackHoleSpiningInfo& caught, Fixed timeStep) const;
    void BlackHoleTickDamage();
    bool IsHeldByAnother(const LockstepEntity& unit) const;

    // --- The end
    void PreImplosionUpdate();
    void Implode();

    // --- Shown and heard
    void ShowAtTarget();
    void ShowOrbsFlight();
    float OrbsFlightSeconds() const;
    void PlaceOrbs() const;
    void TakeOrbsBack();
    void BlackHoleUpdateVFXRotations(Fixed timeStep) const;
    void StartImplosionEffects();
    void UpdateAudio(const std::string& id, float fadeOutLength);  // in place of the sound before

    // Phase ends, in seconds since the hole opened.
    Fixed PreImplosionFinishTime() const { return m_blackHoleDuration + m_preImplosionTime; }
    Fixed FadingFinishTime() const { return PreImplosionFinishTime() + m_fadingTime; }
    Fixed GravityRing() const { return m_blackHoleGravRadius * m_blackHoleRadius; }

    static constexpr int c_speedScale = 10;

    // --- Content: the orbs
    engine::Ref<TargetingComponent> m_targetingComponent;
    engine::Ref<engine::SceneObject> m_startOrbs;
    FixedVec3 m_startOrbsOffset;  // from the caster
    engine::Ref<engine::AnimationClip> m_startOrbsAnim;
    engine::Ref<engine::Animator> m_startOrbsAnimator;
    Fixed m_startOrbsIntroSpeedStart;  // in tenths
    Fixed m_startOrbsIntroSpeedEnd;
    FixedAnimationCurve m_startOrbsSpeedCurve;
    FixedAnimationCurve m_startOrbsArcCurve;
    Fixed m_startOrbsCloseEnough;  // squared
    std::string m_startOrbsSFX;

    // --- Content: the black hole
    std::vector<engine::Ref<engine::Transform>> m_scaledTransforms;
    bool m_scaleYAxis = false;
    engine::Ref<engine::SceneObject> m_blackHoleSceneObject;
    Fixed m_blackHoleGravityStrengthMin;
    Fixed m_blackHoleGravityStrengthMax;
    FixedAnimationCurve m_blackHoleGravityStrengthCurve;
    Fixed m_blackHoleGravRadius;  // of the ring on which units circle, as a part of the radius
    bool m_blackHoleGravRotateClockwise = false;
    Fixed m_blackHoleGravRotateSpeedMin;  // turns a second
    Fixed m_blackHoleGravRotateSpeedMax;
    FixedAnimationCurve m_blackHoleGravRotateCurve;
    std::vector<BlackHoleSpinClass> m_blackHoleSpinSettings;
    std::string m_blackHoleSFX;
    float m_blackHoleSFXFadeOut = 0;  // seconds

    // --- Content: the end. Times in seconds.
    Fixed m_preImplosionWarmUpTime;  // before the end of the active phase
    Fixed m_preImplosionTime;
    std::string m_preImplosionSFX;
    engine::Ref<engine::SceneObject> m_implosionSceneObject;
    engine::Ref<engine::ClipPlayer> m_implosionAnim;
    Fixed m_fadingTime;

    // --- Stats
    Fixed m_blackHoleDuration;
    Fixed m_blackHoleRadius;
    Fixed m_blackHoleExplodeDamage;
    Fixed m_blackHoleTickDamage;

    // --- This life
    EntityHandle m_unitParent;  // the caster
    UnitSubTypes m_targetSubTypes = UnitSubTypes::None;
    BlackHoleState m_state = BlackHoleState::Starting;
    Fixed m_totalTimer;  // seconds since it opened
    FixedVec3 m_orbStartPos;
    FixedVec3 m_orbCurrentPos;
    Fixed m_orbCurrentDistance;  // squared, on the ground
    Fixed m_orbProgress;
    std::optional<TickManager::TickInstance> m_blackHoleTick;
    std::vector<LockstepEntity*> m_targetsInRange;       // of the present frame; later only their number counts
    std::vector<BlackHoleSpiningInfo> m_gravityTargets;  // in the order in which they were caught
    bool m_implosionEffectsRunning = false;
    float m_soundFadeOut = 0;  // seconds, of what is heard now
};
const engine::EnumTable& EnumTableOf(ThaloqSkyweaverBlackHole::BlackHoleSpinClass::Space);
