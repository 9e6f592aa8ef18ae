#pragma once

#include <array>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/shown/motion/animator.h"
#include "game/core/messages/bound_callback.h"
#include "game/core/messages/messaging.h"
#include "game/sim/entities/entity.h"
#include "game/units/animation/unit_animation_meta_data.h"
#include "game/units/health/freeze_style.h"

struct AttackInfo;
class ArenaCapturePoint;
class AttackComponentBase;
class BT_QMBaseState;
class GeneralUnit;
class HeroUnit;
class MoveComponentBase;
class UnitActivatable;
class UnitEffectsManager;
class UnitStatusEffects;
class UnitTargetingComponent;

namespace Messages {
inline constexpr QM::Message<LockstepEntityReference*> OnUnitBeginSpawning{"OnUnitBeginSpawning"};
}

// The simulated unit: every troop, hero, general, tower and summoned creature. Its behaviour tree decides; the unit
// carries it out with its movement, targeting and attack components while it is alive and not frozen.
//
// Life: Spawn (can't be targeted) -> Alive -> Dead -> back to its pool.
class UnitBase : public LockstepEntity {
public:
    static void Describe(engine::TypeBuilder<UnitBase>& type);
    UnitBase();
    ~UnitBase() override;

    enum class State { Spawn, Alive, Dead };
    // Things a unit does at a speed of its own.
    enum class AnimationSpeedModifier {
        Invalid = -1,
        Locomotion,
        Attack,
        Death,
        Idle,
        Spawn,
        CriticalAttack,
        HeroAbility,
        IdleAlternative,
        ExitIdleAlternative,
        Count,
    };
    using Slot = AnimationSpeedModifier;

    static constexpr float c_voBuffer = 0.5f;         // seconds of silence after a voice line
    static constexpr float c_voFadeOutLength = 0.2f;  // seconds

    // --- Steps of its life
    void PreInit() override;
    void InitComponents(LockstepEntity* parent, FixedVec3 target) override;
    void Init(LockstepEntity* parent, FixedVec3 target) override;
    void DeInit() override;
    void LockstepSimulate(Fixed timeStep) override;
    void LockstepSimulateComponents(Fixed timeStep) override;
    void CalcHashForSyncCheck(LockStepEntityHash& hash) override;
    void OnDestroyed() override;
    void OnUpdate() override;  // places the model between two simulated frames

    // --- What kind of unit it is
    using LockstepEntity::AsUnit;
    UnitBase* AsUnit() override { return this; }
    virtual HeroUnit* AsHero() { return nullptr; }
    virtual GeneralUnit* AsGeneral() { return nullptr; }
    virtual UnitActivatable* AsActivatable() { return nullptr; }
    bool ExcitesBattlefield() const override { return true; }
    bool TargetsOwnFaction() const override;

    // --- Decisions of the behaviour tree
    virtual void OnFinishSpawn();
    virtual int OnDeath();  // the death animation's variant, -1 without one
    virtual void OnStopBeingInactive() {}
    // Draws the next attack's clips where new ones are due. The callback runs when the attack's timeline has ended.
    void TriggerAttack(const QM::BoundCallback<>& onAttackTimelineEnded);
    struct TurnOnTheSpot {
        Fixed turnRate;
        Fixed animLength;  // seconds
    };
    TurnOnTheSpot TriggerTurnOnTheSpot(Fixed angleInDegrees);  // only if CanTurnOnTheSpot
    void TriggerEndTurnOnTheSpot();
    void TriggerKnockBackAnim(bool enabled);
    void TriggerKnockBackRecoveryAnim(bool enabled);
    void TriggerSpawnAnim();
    void TriggerIdle();
    void TriggerCelebration();
    // What the animator plays outlasts a time in which the model was inactive.
    void StoreAnimatorState();
    void RestoreAnimatorState();

    // --- What happens to it
    virtual void OnAttacked(const AttackInfo& attack, Fixed damageDone);
    void TriggerHitResponse();
    // Freezes add up: each one is ended by one None, and the latest gives the look.
    virtual void Freeze(FreezeStyle style);
    virtual void SetFrozenAnimState(bool frozen);
    virtual void OnTimelineTriggerEvent(const AnimationEventTimeLineData& event);
    using TriggerListener = AnimationEventTimeLine::TimelineTriggerEvent::Listener;
    using TriggerToken = AnimationEventTimeLine::TimelineTriggerEvent::Token;
    TriggerToken TimelineTriggerEvents_AddListener(TriggerListener listener);
    void TimelineTriggerEvents_RemoveListener(TriggerToken token);
    void AddVisitedCapturePoint(ArenaCapturePoint& capturePoint);  // it won't capture that one
    std::function<void(ArenaCapturePoint&)> OnCapturePointVisited;

    void ApplyAttackBoost(Fixed multiplier, Fixed seconds) override;
    void ApplyMoveBoost(Fixed multiplier, Fixed seconds) override;

    // --- How it is
    State GetState() const { return m_state; }
    bool IsDead() const;
    bool IsSpawning() const { return m_state == State::Spawn; }
    bool IsKnockedBack() const;
    bool IsTaunted() const;
    bool IsCapturable() const { return Faction() == EntityFaction::Neutral; }
    bool BT_MatchEnded() const;
    bool BT_IsFrozen() const { return m_isFrozen; }
    void SetBT_IsFrozen(bool frozen) { m_isFrozen = frozen; }
    FreezeStyle GetFreezeStyle() const { return m_freezeStyle; }
    bool IsActivated() const { return m_isActivated; }
    void SetIsActivated(bool activated) { m_isActivated = activated; }
    void SetActivated(bool activated) override { m_isActivated = activated; }
    bool IsConfused = false;  // by a status effect
    bool MovementOverridden() const { return m_movementOverridden; }
    // While set, only whoever set it moves the unit. Clearing it leaves the unit standing until its tree lets it move.
    void SetMovementOverridden(bool overridden);
    void SnapToGround();                        // units that walk
    std::int32_t DistanceToMoveTarget() const;  // raw and squared, on the ground
    // A unit without health dies by being marked.
    virtual bool IsMarkedForDeath() const { return false; }
    virtual void SetMarkedForDeath() {}

    // --- What it has; none where the model lacks it
    MoveComponentBase* MoveComponent() const { return m_moveComp; }
    AttackComponentBase* AttackComponent() const { return m_attackComp; }
    UnitTargetingComponent* Targeter() const { return m_targetingComp; }
    bool HasMoveComponent() const { return m_moveComp != nullptr; }
    bool HasAttackComponent() const { return m_attackComp != nullptr; }
    UnitStatusEffects* GetStatusEffectManager() const { return m_statusEffectManager.get(); }
    UnitEffectsManager* UnitFX() const { return m_unitEffects; }
    engine::Animator* GetAnimator() const { return m_animator.Get(); }

    // --- Animation data
    const UnitAnimationMetaData* GetAnimationMetaData() const { return m_animationMetaData.Get(); }
    const AnimationValues* AnimationMetaData() const override { return m_animationMetaData.Get(); }
    const std::string& DeathDecalName() const { return m_deathDecalName; }
    const AnimationSet* FindAnimationSet(std::string_view name) const;  // none without it
    Fixed GetDeathDuration() const;                                     // seconds
    Fixed GetSpawnDuration() const;                                     // seconds
    Fixed GetAnimationServerSpeedMultiplier(Slot slot) const;           // of what is simulated
    float GetAnimationMetaDataSpeedMultiplier(Slot slot) const;         // of the clip
    float GetAnimationPlaybackSpeedMultiplier(Slot slot) const;         // of both
    bool HasKnockbackAnim() const { return m_hasKnockbackAnim; }
    bool HasKnockbackRecoveryAnim() const { return m_hasKnockbackRecoveryAnim; }
    bool HasHitReactionAnim() const { return m_hasHitReactionAnim; }
    bool HasMountedTurnAnimSmall() const { return m_hasMountedTurnAnimSmall; }
    bool HasMountedTurnAnimLarge() const { return m_hasMountedTurnAnimLarge; }
    bool CanTurnOnTheSpot() const { return m_hasMountedTurnAnimSmall; }
    Fixed GetTurnOnSpotAngle() const;  // degrees; smaller turns are not animated
    bool NewAttackAnimEachAttack() const { return m_assignNewAttackAnimEachAttack; }
    bool KeepAttackingTargetUntilDeath() const { return m_keepAttackingTargetUntilDeath; }
    int GetIdleAlternativeAnimVariantAnimVariantIndex() const { return m_exitIdleAlternativeAnimVariant; }

    // Draws one of the set's clips and puts it into the animator, under the set's name or `clipSlot`. Answers the
    // variant, -1 without clips: then nothing was drawn.
    int AssignRandomAnimationVariant(std::string_view name, Slot slot = Slot::Invalid, std::string_view clipSlot = {});
    void AssignSpecificAnimationVariant(std::string_view name, int variant, Slot slot);

    // --- Shown and heard
    void PlayVO(const std::string& audioID, bool force);  // unforced lines keep silent until one was forced
    void StopAudio();
    void FadeOut();
    void FadeIn();
    void TriggerCameraShake(bool big);
    void TriggerCameraShakeBig();
    void TriggerCameraShakeMedium();
    void TriggerCameraShakeSmall();

protected:
    virtual void FindUnitComponents();
    virtual void InitAnimations();
    virtual void UpdateState_Spawn(Fixed timeStep);
    virtual void UpdateState_Alive(Fixed timeStep);
    virtual void UpdateState_Dead(Fixed timeStep);
    virtual void SpawnDeathDecal();

private:
    void ReadSpeedModifiers();
    void StartBehaviourTree();
    void SetState(State state);
    void FlipModel();
    void FaceInitialTarget();
    void ShowMovement();
    void CheckAndAdvanceCapturePoints();
    void AssignInitialVariants();
    void ShowPlaybackSpeeds();
    void InitMountedUnitAnims();
    void DropClipOverrides();
    bool ChooseAttackAnim();  // whether it begins anew
    bool IsNewAttackAnimDue();
    void AssignAttackVariants();
    void AssignDirAttacksAsNormal();
    float DirectionTo(const LockstepEntity& target) const;  // -1: left, 1: right
    void PutClip(std::string_view name, const AnimationSet::Variant& variant, Slot slot = Slot::Invalid);
    Fixed GetDurationOf(std::string_view name, Slot slot) const;

    // --- Content
    engine::Ref<engine::AnimatorController> m_sharedAnimationController;
    engine::Ref<engine::Transform> m_rootToUnflip;
    engine::Ref<engine::Transform> m_XFlipForRemotePlayer;
    engine::Ref<UnitAnimationMetaData> m_animationMetaData;
    bool m_assignNewAttackAnimEachAttack = true;
    bool m_supportsLocomotionStopAnim = false;
    Fixed m_attackAnimDurationForMultuAttackPerAnim = Fixed::One;  // seconds over which attacks share a clip
    bool m_keepAttackingTargetUntilDeath = true;
    std::string m_deathDecalName;
    Fixed m_hitResponseCooldown;  // seconds; below 0: it never flinches
    bool m_faceInitialTargetOnSpawn = false;
    int m_capturePointContribution = 0;
    AnimationEventTimeLine::TimelineTriggerEvent m_timelineTriggerEvents;

    // --- What it found on its object
    MoveComponentBase* m_moveComp = nullptr;
    UnitTargetingComponent* m_targetingComp = nullptr;
    AttackComponentBase* m_attackComp = nullptr;
    UnitEffectsManager* m_unitEffects = nullptr;
    engine::Ref<engine::Animator> m_animator;
    engine::Ref<engine::ClipOverrides> m_animatorOverriderInst;
    std::vector<engine::AnimatorStateInfo> m_animatorLayerInfo;  // as stored
    std::unique_ptr<UnitStatusEffects> m_statusEffectManager;
    std::vector<BT_QMBaseState*> m_treeStates;  // the tree's tasks that belong to the hash

    // --- This life
    State m_state = State::Spawn;
    bool m_isActivated = true;
    bool m_isFrozen = false;
    FreezeStyle m_freezeStyle = FreezeStyle::None;
    int m_freezeCount = 0;
    bool m_movementOverridden = false;
    Fixed m_hitResponseCooldownTimer;
    std::vector<ArenaCapturePoint*> m_visitedCapturePoints;
    bool m_triggerPortalCaptureAnim = false;
    float m_voCooldown = 0;  // seconds
    bool m_unflipped = false;
    bool m_isMirrored = false;

    // --- Animation
    std::array<Fixed, static_cast<int>(Slot::Count)> m_animServerSpeedModifier;
    std::array<float, static_cast<int>(Slot::Count)> m_animMetaDataSpeedModifier{};
    bool m_hasKnockbackAnim = false;
    bool m_hasKnockbackRecoveryAnim = false;
    bool m_hasHitReactionAnim = false;
    bool m_hasMountedTurnAnimSmall = false;
    bool m_hasMountedTurnAnimLarge = false;
    int m_exitIdleAlternativeAnimVariant = -1;
    int m_amountOfAttackCyclesDuringSingleAnim = -1;
    Fixed m_attackDuration = Fixed::One;  // seconds
};
