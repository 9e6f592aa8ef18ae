// How a unit chooses and plays its animations. The variants drawn and their order are part of the simulation.

#include "game/sim/commands/lockstep_manager.h"
#include "game/sim/entities/entity_manager.h"
#include "game/units/attacks/attack_component_base.h"
#include "game/units/kinds/unit_base.h"
#include "game/units/movement/base.h"
#include "game/units/movement/lockstep_collider.h"
#include "game/units/targeting/unit_targeting_component.h"

// --- Data

const AnimationSet* UnitBase::FindAnimationSet(std::string_view name) const {
    return m_animationMetaData ? m_animationMetaData->GetAnimationSet(name) : nullptr;
}

// Only the server factor shortens a duration: 3 at speed 1.5 gives 2. A factor of zero or less
// leaves the duration unscaled, which also avoids dividing by zero, and an unknown set lasts zero.
Fixed UnitBase::GetDurationOf(std::string_view name, Slot slot) const {
    const AnimationSet* set = FindAnimationSet(name);
    if (!set) return Fixed::Zero;
    const Fixed speed = GetAnimationServerSpeedMultiplier(slot);
    return speed > Fixed::Zero ? set->Duration / speed : set->Duration;
}

Fixed UnitBase::GetDeathDuration() const {
    return GetDurationOf("Death", Slot::Death);
}

Fixed UnitBase::GetSpawnDuration() const {
    return GetDurationOf("Spawn", Slot::Spawn);
}

static bool HasSpeed(UnitBase::Slot slot) {
    return slot > UnitBase::Slot::Invalid && slot < UnitBase::Slot::Count;
}

// Slots outside the valid range, Invalid and Count among them, have no entry in the array and
// count as unscaled.
Fixed UnitBase::GetAnimationServerSpeedMultiplier(Slot slot) const {
    return HasSpeed(slot) ? m_animServerSpeedModifier[static_cast<int>(slot)] : Fixed::One;
}

float UnitBase::GetAnimationMetaDataSpeedMultiplier(Slot slot) const {
    return HasSpeed(slot) ? m_animMetaDataSpeedModifier[static_cast<int>(slot)] : 1.0f;
}

// For the animator only. GetDurationOf leaves out the meta data factor, so that factor changes
// what is seen but not the simulated durations.
float UnitBase::GetAnimationPlaybackSpeedMultiplier(Slot slot) const {
    return GetAnimationServerSpeedMultiplier(slot).FloatValue() * GetAnimationMetaDataSpeedMultiplier(slot);
}

// The caller must know that the unit has meta data with turn data, as neither is checked here.
Fixed UnitBase::GetTurnOnSpotAngle() const {
    return m_animationMetaData->TurnOnSpotAnimationData->m_minAngleToAnimate;
}

// --- Choosing clips

void UnitBase::InitAnimations() {
    engine::Animator* animator = m_animator.Get();
    // Must come before the variants are assigned, because PutClip drops clips while there are no
    // overrides. An instance that already exists is kept.
    if (animator && m_sharedAnimationController && !m_animatorOverriderInst) {
        m_animatorOverriderInst = engine::ClipOverrides::New(*m_sharedAnimationController);
        animator->SetController(m_animatorOverriderInst);
    }
    // Does not depend on the animator: the variants are drawn without one too, so the sequence of
    // draws stays the same.
    if (m_animationMetaData) AssignInitialVariants();
    if (animator) {
        animator->SetBool("Dead", false);
        animator->SetBool("HasALocomotionStopAnim", m_supportsLocomotionStopAnim);
    }

    const bool comesOutOfSpawner =
        SpawnType() == EntitySpawnType::RiftdoorSpawner || SpawnType() == EntitySpawnType::UnitLoader;
    // Units from these two spawners skip the spawn animation, start in Idle and ignore collisions
    // with the arena edge for now.
    if (!comesOutOfSpawner) {
        TriggerSpawnAnim();
    } else {
        if (animator) animator->Play("Idle");
        if (LockstepCollider* collider = LockstepCollider::Of(*this)) collider->SetEnableArenaEdgeCollisions(false);
    }
    // IsNewAttackAnimDue multiplies this by the number of attacks, so a unit without an Attack set
    // still needs a value above zero.
    const AnimationSet* attack = FindAnimationSet("Attack");
    m_attackDuration = attack ? attack->Duration : Fixed::One;
}

// Each call draws a variant, so adding, removing or moving one shifts the draws that follow it.
void UnitBase::AssignInitialVariants() {
    AssignRandomAnimationVariant("Idle", Slot::Idle);
    AssignRandomAnimationVariant("Locomotion", Slot::Locomotion);
    AssignRandomAnimationVariant("LocomotionStop", Slot::Locomotion);
    AssignRandomAnimationVariant("Attack", Slot::Attack);
    AssignRandomAnimationVariant("Death", Slot::Death);
    AssignRandomAnimationVariant("Spawn", Slot::Spawn);
    AssignRandomAnimationVariant("CriticalAttack", Slot::CriticalAttack);
    AssignRandomAnimationVariant("Idle Alternative", Slot::IdleAlternative);
    m_exitIdleAlternativeAnimVariant = AssignRandomAnimationVariant("Exit Idle Alternative", Slot::ExitIdleAlternative);
    // Has to follow the calls above, which store the meta data speed of each slot that is sent to
    // the animator here.
    ShowPlaybackSpeeds();

    AssignRandomAnimationVariant("WinCelebration");
    AssignRandomAnimationVariant("WeaponRaise_UpperBodyMasked");
    m_hasKnockbackAnim = AssignRandomAnimationVariant("Knockback") != -1;
    m_hasKnockbackRecoveryAnim = AssignRandomAnimationVariant("KnockbackRecovery") != -1;
    m_hasHitReactionAnim = AssignRandomAnimationVariant("HitReaction_UpperBodyMasked") != -1;
    // The injured idle takes its clip from the Idle set, by a further draw.
    if (const AnimationSet* idle = FindAnimationSet("Idle")) {
        PutClip("IdleInjured", idle->GetRandomAnim(true));
    }
    InitMountedUnitAnims();
}

// The animator holds copies of these products. After a speed modifier changes, it plays at the old
// speed until the value is sent again.
void UnitBase::ShowPlaybackSpeeds() {
    static constexpr std::pair<engine::NameHash, Slot> c_parameters[] = {
        {"LocomotionMult", Slot::Locomotion},
        {"AttackMult", Slot::Attack},
        {"DeathMult", Slot::Death},
        {"IdleMult", Slot::Idle},
        {"SpawnMult", Slot::Spawn},
        {"CriticalAttackMult", Slot::CriticalAttack},
        {"Idle Alternative", Slot::IdleAlternative},
        {"Exit Idle Alternative", Slot::ExitIdleAlternative},
    };
    engine::Animator* animator = m_animator.Get();
    if (!animator) return;
    for (const auto& [parameter, slot] : c_parameters) {
        animator->SetFloat(parameter, GetAnimationPlaybackSpeedMultiplier(slot));
    }
}

void UnitBase::InitMountedUnitAnims() {
    const auto& turns = m_animationMetaData->TurnOnSpotAnimationData;
    // Set before the check for overrides, because TriggerTurnOnTheSpot needs the large flag for
    // the values it returns, even when no clips can be placed. InitAnimations has made sure of the
    // meta data.
    m_hasMountedTurnAnimSmall = turns && turns->HasSmallTurn();
    m_hasMountedTurnAnimLarge = turns && turns->HasLargeTurn();
    engine::ClipOverrides* clips = m_animatorOverriderInst.Get();
    if (!clips) return;
    if (m_hasMountedTurnAnimSmall) {
        clips->Set("TurnOnTheSpot_CW_Small", turns->m_smallTurnCW);
        clips->Set("TurnOnTheSpot_CCW_Small", turns->m_smallTurnCCW);
    }
    if (m_hasMountedTurnAnimLarge) {
        clips->Set("TurnOnTheSpot_CW_Large", turns->m_largeTurnCW);
        clips->Set("TurnOnTheSpot_CCW_Large", turns->m_largeTurnCCW);
    }
}

void UnitBase::DropClipOverrides() {
    if (!m_animatorOverriderInst) return;
    // The animator lets go of the controller before it is destroyed. Clearing the reference
    // afterwards lets InitAnimations build a new one.
    if (engine::Animator* animator = m_animator.Get()) animator->SetController(nullptr);
    engine::Destroy(m_animatorOverriderInst.Get());
    m_animatorOverriderInst = nullptr;
}

// Returns the index of the drawn variant, which callers compare with -1 to learn whether there was
// one. A clip slot, if given, receives the clip in place of the set's own name, as when the
// Attack_Flying_Override set fills "Attack".
int UnitBase::AssignRandomAnimationVariant(std::string_view name, Slot slot, std::string_view clipSlot) {
    const AnimationSet* set = FindAnimationSet(name);
    const AnimationSet::Variant variant = set ? set->GetRandomAnim() : AnimationSet::Variant();
    PutClip(clipSlot.empty() ? name : clipSlot, variant, slot);
    return variant.index;
}

// Draws nothing, so it leaves the random sequence alone. An unknown set changes neither clip nor
// speed.
void UnitBase::AssignSpecificAnimationVariant(std::string_view name, int variant, Slot slot) {
    if (const AnimationSet* set = FindAnimationSet(name)) PutClip(name, set->GetAnimByTimelineIdx(variant), slot);
}

// Clip and speed are stored independently: a variant without a clip keeps the old clip in place
// but still replaces the speed of its slot.
void UnitBase::PutClip(std::string_view name, const AnimationSet::Variant& variant, Slot slot) {
    if (variant.clip && m_animatorOverriderInst) m_animatorOverriderInst->Set(name, variant.clip);
    if (HasSpeed(slot)) m_animMetaDataSpeedModifier[static_cast<int>(slot)] = variant.speedMultiplier;
}

// --- Attacks

void UnitBase::TriggerAttack(const QM::BoundCallback<>& onAttackTimelineEnded) {
    if (!m_attackComp) return;
    // The callback is in place before the attack is requested. The last call tells the component
    // whether a new animation has to start or the running one also covers this attack.
    m_attackComp->SetOnAttackTimelineEndedCallback(onAttackTimelineEnded);
    if (m_moveComp) m_moveComp->SetAllowedToMove(false);
    m_attackComp->SetNeedToTriggerAttack(ChooseAttackAnim());
}

bool UnitBase::ChooseAttackAnim() {
    if (!m_animator) return false;
    // Asked before the check for overrides, so that the attack cycles are counted for units
    // without them too.
    const bool isDue = IsNewAttackAnimDue();
    if (!m_animatorOverriderInst) return isDue;
    if (isDue) {
        AssignAttackVariants();
    } else {
        // The running animation goes on with the variant it has, so only its event timings start
        // over.
        m_attackComp->ResetAttackEventTimings();
    }
    return isDue;
}

// One long animation can cover several attacks. With an attack duration of 1 and an animation of
// 2.5, the next two attacks give 1 and 2 and reuse it; the third gives 3, resets the count and
// asks for a new one. A count of -1 forces a new animation, as does the flag for one at each
// attack.
bool UnitBase::IsNewAttackAnimDue() {
    int& cycles = m_amountOfAttackCyclesDuringSingleAnim;
    if (!m_assignNewAttackAnimEachAttack && cycles != -1) {
        ++cycles;
        if (m_attackDuration * cycles <= m_attackAnimDurationForMultuAttackPerAnim) return false;
    }
    cycles = 0;
    return true;
}

void UnitBase::AssignAttackVariants() {
    // Left and right come first because all three draws write the speed of the same slot: the
    // plain attack, drawn last, decides it.
    const int left = AssignRandomAnimationVariant("Attack_Left", Slot::Attack);
    const int right = AssignRandomAnimationVariant("Attack_Right", Slot::Attack);
    const bool hasDirections = left != -1 && right != -1;

    const LockstepEntity* target = m_targetingComp ? m_targetingComp->Target() : nullptr;
    const AnimationSet* set = FindAnimationSet("Attack");
    if (target && LockstepEntityManager::SubtypeContainsMask(target->UnitSubtypes, UnitSubTypes::Air)) {
        // Against air targets the override replaces the plain set only if it has clips; otherwise
        // the unit attacks with its usual ones.
        const AnimationSet* upwards = FindAnimationSet("Attack_Flying_Override");
        if (upwards && upwards->HasClips()) set = upwards;
    }
    const int attack = set ? AssignRandomAnimationVariant(set->Name, Slot::Attack, "Attack") : -1;
    if (!hasDirections) AssignDirAttacksAsNormal();

    // The timings must come from the same set and variant as the clip, or hits would not match
    // what is seen. Without a variant, speed and timings stay as they were.
    if (attack != -1) {
        m_animator->SetFloat("AttackMult", GetAnimationPlaybackSpeedMultiplier(Slot::Attack));
        m_attackComp->SetAttackEventTimings(*set, attack);
    }
    if (hasDirections && target) m_animator->SetFloat("AttackTurn", DirectionTo(*target));
}

void UnitBase::AssignDirAttacksAsNormal() {
    const AnimationSet* set = FindAnimationSet("Attack");
    if (!set) return;
    // A single draw serves both sides, so left and right show the same clip.
    const AnimationSet::Variant variant = set->GetRandomAnim();
    PutClip("Attack_Left", variant);
    PutClip("Attack_Right", variant);
}

// Projects the way to the target on the unit's side axis. With up (0,1,0) and forward (0,0,1), a
// target towards (1,0,0) gives 1, the opposite side -1, and one straight ahead or behind 0.
// Mirrored units swap the sign.
float UnitBase::DirectionTo(const LockstepEntity& target) const {
    const engine::Vec3 way = (target.Position.Current() - Position.Current()).Normalized().ToVector3();
    const float turn = engine::Dot(engine::Cross(transform().Up(), transform().Forward()), way);
    return m_isMirrored ? -turn : turn;
}

// --- Turning on the spot

UnitBase::TurnOnTheSpot UnitBase::TriggerTurnOnTheSpot(Fixed angleInDegrees) {
    const TurnOnSpotAnimationData& turns = *m_animationMetaData->TurnOnSpotAnimationData;
    const Fixed angle = Fixed::Abs(angleInDegrees);
    Fixed amount;  // 0: the small turn, 1: the large one, more beyond it
    // With small and large angles of 90 and 180, a turn of 135 gives 0.5. Smaller turns stay at 0,
    // and requiring the large angle to exceed the small one keeps the divisor above zero.
    if (m_hasMountedTurnAnimLarge && turns.m_largeTurnAngle > turns.m_smallTurnAngle &&
        angle >= turns.m_smallTurnAngle) {
        amount = (angle - turns.m_smallTurnAngle) / (turns.m_largeTurnAngle - turns.m_smallTurnAngle);
    }
    const Fixed duration = Fixed::Lerp(turns.m_smallTurnDuration, turns.m_largeTurnDuration, amount);
    const Fixed animLength = Fixed::Lerp(turns.m_smallTurnAnimLength, turns.m_largeTurnAnimLength, amount);
    // The playback rate that fits the clip into the turn: a length of 1.5 in a duration of 1 plays
    // at 1.5.
    const Fixed turnRate = duration > Fixed::Zero ? animLength / duration : Fixed::One;

    if (engine::Animator* animator = m_animator.Get()) {
        // The sign carries the direction and the size the kind of turn: 0.5 is the small turn and
        // 1 the large one. For an unflipped unit a positive angle gives a negative value.
        const float direction = (angleInDegrees > Fixed::Zero) != m_unflipped ? 1.0f : -1.0f;
        animator->SetFloat("TurnDirAndRate", direction * (amount.FloatValue() * 0.5f + 0.5f));
        animator->SetFloat("TurnSpeedMult", turnRate.FloatValue());
        animator->SetBool("TurnOnTheSpot", true);
    }
    // Worked out in fixed point and returned without an animator as well, so the result does not
    // depend on the display.
    return {turnRate, animLength};
}

// The flag set by TriggerTurnOnTheSpot stays on until this is called.
void UnitBase::TriggerEndTurnOnTheSpot() {
    if (m_animator) m_animator->SetBool("TurnOnTheSpot", false);
}

// --- Other things that a unit does

void UnitBase::ShowMovement() {
    static constexpr engine::NameHash c_moving = "Moving";
    engine::Animator* animator = m_animator.Get();
    if (!animator) return;
    const bool isMoving = m_moveComp->IsMoving();
    animator->SetBool(c_moving, isMoving);
    // A requested portal animation waits until the unit moves, and clearing the flag makes it play
    // once.
    if (!m_triggerPortalCaptureAnim || !isMoving) return;
    m_triggerPortalCaptureAnim = false;
    animator->SetTrigger("RaiseWeaponAtPortal");
}

void UnitBase::TriggerKnockBackAnim(bool enabled) {
    // Only switching on has conditions. Switching off always goes through, so a unit that died
    // during a knockback can still leave that state.
    if (enabled) {
        const AnimationSet* knockback = FindAnimationSet("Knockback");
        if (!knockback || !knockback->HasClips() || IsDead()) return;
    }
    if (m_animator) m_animator->SetBool("Knockback", enabled);
}

void UnitBase::TriggerKnockBackRecoveryAnim(bool enabled) {
    if (m_animator) m_animator->SetBool("KnockbackRecovery", enabled);
}

void UnitBase::TriggerSpawnAnim() {
    if (m_animator) m_animator->Play("Spawn");
}

// Plays nothing itself; it only withdraws the permission to move.
void UnitBase::TriggerIdle() {
    if (m_moveComp) m_moveComp->SetAllowedToMove(false);
}

void UnitBase::TriggerCelebration() {
    if (m_animator) m_animator->SetTrigger("WinCelebration");
}

void UnitBase::StoreAnimatorState() {
    // Cleared even without an animator, so that a later restore cannot replay an older state.
    m_animatorLayerInfo.clear();
    if (!m_animator) return;
    for (int layer = 0; layer < m_animator->LayerCount(); ++layer) {
        m_animatorLayerInfo.push_back(m_animator->CurrentState(layer));
    }
}

void UnitBase::RestoreAnimatorState() {
    if (!m_animator) return;
    int layer = 0;
    // The states were stored in layer order, so the position in the list is the layer. Each
    // resumes at its stored time.
    for (const engine::AnimatorStateInfo& state : m_animatorLayerInfo) {
        m_animator->Play(state.fullHash, layer++, state.normalizedTime);
    }
}
