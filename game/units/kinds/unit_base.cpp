/*
 * Carries a unit through its life in the lockstep match: it finds the components, starts the
 * behaviour tree and then steps movement, targeting and attack as m_state demands. State changes
 * arrive through OnFinishSpawn and OnDeath, damage through OnAttacked. PreInit has to run before
 * Init, which relies on the component pointers found there. What is simulated uses Fixed and the
 * shared random generator so that clients agree; sound, effects and camera go out through Present.
 */
#include "game/units/kinds/unit_base.h"

#include <algorithm>

#include "game/sim/commands/lockstep_manager.h"
#include "game/sim/entities/entity_manager.h"
#include "game/sim/host/battle_presentation.h"
#include "game/sim/host/match_host.h"
#include "game/units/animation/unit_effects_manager.h"
#include "game/units/attacks/attack_component_base.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/health/status_effects.h"
#include "game/units/movement/base.h"
#include "game/units/movement/lockstep_collider.h"
#include "game/units/spawning/arena_spawn_zone.h"
#include "game/units/spawning/entity_placement.h"
#include "game/units/states/qm_base_state.h"
#include "game/units/targeting/unit_targeting_component.h"

void UnitBase::Describe(engine::TypeBuilder<UnitBase>& type) {
    type.Class<LockstepEntity>("UnitBase");
    ENGINE_FIELDS(m_sharedAnimationController, m_rootToUnflip, m_XFlipForRemotePlayer, m_animationMetaData,
                  m_assignNewAttackAnimEachAttack, m_supportsLocomotionStopAnim,
                  m_attackAnimDurationForMultuAttackPerAnim, m_keepAttackingTargetUntilDeath, m_deathDecalName,
                  m_hitResponseCooldown, m_faceInitialTargetOnSpawn, m_capturePointContribution,
                  m_timelineTriggerEvents);

    type.Member("IsDead", &UnitBase::IsDead);
    type.Member("IsKnockedBack", &UnitBase::IsKnockedBack);
    type.Member("IsSpawning", &UnitBase::IsSpawning);
    type.Member("IsTaunted", &UnitBase::IsTaunted);
    type.Member("BT_MatchEnded", &UnitBase::BT_MatchEnded);
    type.Member("BT_IsFrozen", &UnitBase::BT_IsFrozen);
}

// Defined here and not in the header, because the unique_ptr to UnitStatusEffects needs the
// complete type to delete it, and the header only declares that class.
UnitBase::UnitBase() = default;
UnitBase::~UnitBase() = default;

// --- Steps of its life

void UnitBase::PreInit() {
    LockstepEntity::PreInit();
    FindUnitComponents();
}

// The pointers are not owned. Where two components fit one role, the later one in EntityComponents
// wins.
void UnitBase::FindUnitComponents() {
    m_moveComp = nullptr;
    m_targetingComp = nullptr;
    m_attackComp = nullptr;
    for (ComponentBase* component : EntityComponents()) {
        if (auto* move = dynamic_cast<MoveComponentBase*>(component)) m_moveComp = move;
        if (auto* targeting = dynamic_cast<UnitTargetingComponent*>(component)) m_targetingComp = targeting;
        if (auto* attack = dynamic_cast<AttackComponentBase*>(component)) m_attackComp = attack;
    }
    m_unitEffects = GetComponent<UnitEffectsManager>();
    m_animator = sceneObject().GetComponentBelow<engine::Animator>();
}

// Starts a life on an object that may have lived before, so state added for one life needs its
// reset here too. The speed modifiers come first because multipliers are asked for further on.
void UnitBase::Init(LockstepEntity* parent, FixedVec3 target) {
    ReadSpeedModifiers();
    m_exitIdleAlternativeAnimVariant = -1;
    m_amountOfAttackCyclesDuringSingleAnim = -1;
    m_movementOverridden = false;  // a component may override it from the start
    LockstepEntity::Init(parent, target);
    StartBehaviourTree();
    if (m_unitEffects) {
        m_unitEffects->Init();
        m_unitEffects->SetSpeedMultiplier(GetAnimationServerSpeedMultiplier(Slot::Attack).FloatValue());
    }
    SetIsTargetable(false);
    SetState(State::Spawn);
    SnapToGround();

    InitAnimations();
    m_visitedCapturePoints.clear();
    m_triggerPortalCaptureAnim = false;
    m_freezeStyle = FreezeStyle::None;
    m_freezeCount = 0;
    m_isFrozen = false;
    SetFrozenAnimState(false);
    if (LockstepAttackable* attackable = LockstepAttackable::Of(*this)) {
        attackable->SetOnAttacked({this, &UnitBase::OnAttacked});
    }
    m_hitResponseCooldownTimer = Fixed::Zero;
    FlipModel();
    if (m_faceInitialTargetOnSpawn && m_targetingComp) FaceInitialTarget();
    OnUpdate();
}

// Slots without a key here, such as HeroAbility, keep a multiplier of 1, as does every slot when
// the definition or its data is missing.
void UnitBase::ReadSpeedModifiers() {
    static constexpr std::pair<std::string_view, Slot> c_keys[] = {
        {"locomotionStateSpeedModifier", Slot::Locomotion}, {"attackStateSpeedModifier", Slot::Attack},
        {"deathStateSpeedModifier", Slot::Death},           {"idleStateSpeedModifier", Slot::Idle},
        {"spawnStateSpeedModifier", Slot::Spawn},           {"critStateSpeedModifier", Slot::CriticalAttack}};
    m_animServerSpeedModifier.fill(Fixed::One);
    m_animMetaDataSpeedModifier.fill(0);
    const UnitDefinition* definition = GetUnitDefinition();
    if (!definition || !definition->UnitData()) return;
    for (const auto& [key, slot] : c_keys) {
        m_animServerSpeedModifier[static_cast<int>(slot)] = definition->UnitData()->GetFixed(key, Fixed::One);
    }
}

// Needs the pointers from FindUnitComponents. The status effects are created before the loop, so a
// component can already reach them in its own Init. Only movement and attack have a speed slot;
// the others get the multiplier for Invalid.
void UnitBase::InitComponents(LockstepEntity* parent, FixedVec3 target) {
    m_statusEffectManager = UnitStatusEffects::Create(*this, LockstepAttackable::Of(*this), m_attackComp, m_moveComp);
    for (ComponentBase* component : EntityComponents()) {
        const Slot slot = component == m_moveComp     ? Slot::Locomotion
                          : component == m_attackComp ? Slot::Attack
                                                      : Slot::Invalid;
        component->Init(this, parent ? parent->Ref() : nullptr, target, EntityManager(), Player(),
                        GetAnimationServerSpeedMultiplier(slot));
    }
}

void UnitBase::StartBehaviourTree() {
    m_treeStates.clear();
    engine::BehaviourTree* tree = m_behaviourTree.Get();
    if (!tree) return;
    tree->Start();
    m_treeStates = tree->FindTasks<BT_QMBaseState>();
    for (BT_QMBaseState* state : m_treeStates) state->Init();
}

void UnitBase::SnapToGround() {
    if (!HasCollider() || !LockstepEntityManager::SubtypeContainsMask(UnitSubtypes, UnitSubTypes::Ground)) return;
    const FixedVec3 place = Position.Current();
    Position.SetCurrent({place.x, Collider()->GroundHeight(), place.z});
}

void UnitBase::FlipModel() {
    const auto scaleX = [](engine::Transform& node, float x) {
        const engine::Vec3 scale = node.LocalScale();
        node.SetLocalScale({x, scale.y, scale.z});
    };
    const MatchHost& match = MatchHost::Get();
    m_isMirrored = match.GameplaySpaceMirrored();
    m_unflipped = m_rootToUnflip && m_isMirrored;
    if (engine::Transform* root = m_rootToUnflip.Get()) {
        // The sign is taken off first, so repeated lives do not flip back and forth: a root left
        // at -1.5 gives a width of 1.5, then -1.5 again in a mirrored match or 1.5 otherwise.
        const float width = std::abs(root->LocalScale().x);
        scaleX(*root, m_unflipped ? -width : width);
    }
    if (engine::Transform* side = m_XFlipForRemotePlayer.Get()) {
        // Around a table, the two devices look from opposite sides.
        const bool isLocal = Player() && Player()->IsLocalPlayer();
        // In a table match the host's units stay unturned and the guest's are turned, on both
        // devices: for the guest's own unit there, isLocal is true and IsArHost false, so they
        // differ. Otherwise each device turns whatever is not its local player's, units without a
        // player included.
        const bool isTurned = match.IsBluetoothArMatch() ? isLocal != match.IsArHost() : !isLocal;
        scaleX(*side, isTurned ? -1.0f : 1.0f);
    }
}

// Expects a targeting component, which Init checks. Lengths are compared squared to spare a root:
// with a range of 5, a target 3 across and 4 ahead gives 25 <= 25 and is still faced. One farther
// away leaves the orientation as it was.
void UnitBase::FaceInitialTarget() {
    const LockstepEntity* target = m_targetingComp->FindTarget(true);
    if (!target) return;
    const FixedVec3 way = target->Position.Current() - Position.Current();
    const Fixed reach = m_targetingComp->AggroRange();
    if (way.MagnitudeSquared() <= reach * reach) Orientation.Init(way.ToXZAngle());
}

void UnitBase::DeInit() {
    // While the collider and the components that they act on are still there.
    if (m_statusEffectManager) m_statusEffectManager->Cleanup();
    LockstepEntity::DeInit();
    StopAudio();
    DropClipOverrides();
    // A pooled unit would otherwise call the listener of its last life.
    OnCapturePointVisited = nullptr;
}

void UnitBase::OnDestroyed() {
    DropClipOverrides();
    LockstepEntity::OnDestroyed();
}

// --- A simulated frame

void UnitBase::LockstepSimulate(Fixed timeStep) {
    LockstepEntity::LockstepSimulate(timeStep);  // the tree decides first: a new state counts from this frame on
    switch (m_state) {
        case State::Spawn:
            UpdateState_Spawn(timeStep);
            break;
        case State::Alive:
            UpdateState_Alive(timeStep);
            break;
        case State::Dead:
            UpdateState_Dead(timeStep);
            break;
    }
    if (m_voCooldown > 0) m_voCooldown -= timeStep.FloatValue();
    CheckAndAdvanceCapturePoints();
}

// Movement, targeting and attack are left out because the UpdateState methods step them by state.
// The status effects have no frozen check here, so they go on while a freeze holds up
// UpdateState_Alive.
void UnitBase::LockstepSimulateComponents(Fixed timeStep) {
    for (ComponentBase* component : EntityComponents()) {
        if (component == m_moveComp || component == m_targetingComp || component == m_attackComp) continue;
        component->LockstepSimulate(timeStep);
    }
    m_statusEffectManager->LockstepSimulate(timeStep);
}

void UnitBase::UpdateState_Spawn(Fixed timeStep) {
    if (m_moveComp) m_moveComp->LockstepSimulate_Spawn(timeStep);
}

// Movement comes first, so targeting measures from the new position, and attack last, so it works
// with this frame's target. A freeze stops all of it, including the countdown to the next hit
// response.
void UnitBase::UpdateState_Alive(Fixed timeStep) {
    if (m_isFrozen) return;
    if (m_moveComp) {
        m_moveComp->LockstepSimulate(timeStep);
        ShowMovement();
        UpdateCurrentlyOccupiedTile();
    }
    if (m_targetingComp) m_targetingComp->LockstepSimulate(timeStep);
    if (m_attackComp) m_attackComp->LockstepSimulate(timeStep);
    if (m_hitResponseCooldownTimer > Fixed::Zero) {
        m_hitResponseCooldownTimer = Fixed::Max(Fixed::Zero, m_hitResponseCooldownTimer - timeStep);
    }
}

void UnitBase::UpdateState_Dead(Fixed timeStep) {
    if (m_targetingComp) m_targetingComp->LockstepSimulate(timeStep);
    if (m_moveComp) m_moveComp->LockstepSimulate_Dead(timeStep);
}

// Adds to a capture point once per life, as Init clears the visited list. Neutral units leave at
// the top, before Player() is dereferenced below.
void UnitBase::CheckAndAdvanceCapturePoints() {
    if (m_capturePointContribution < 1 || IsCapturable() || SpawnType() == EntitySpawnType::RiftdoorSpawner) return;
    for (ArenaSpawnZone* zone : MatchHost::Get().SpawnZones()) {
        ArenaCapturePoint* capturePoint = zone->IsInUse() ? zone->GetCapturePoint() : nullptr;
        if (!capturePoint) continue;
        const auto& visited = m_visitedCapturePoints;
        if (std::find(visited.begin(), visited.end(), capturePoint) != visited.end()) continue;
        // Tests the stretch between two frames and not just the end point, so a fast unit cannot
        // step over the line: going from 1.8 to 2.3 crosses a line at 2 though neither end lies on
        // it.
        if (!zone->LineIntersects(Position.Previous(), Position.Current())) continue;
        if (!capturePoint->CanCapture(*this)) continue;
        if (!zone->IsOwned()) {
            capturePoint->AdvanceCaptureProgress(Player()->PlayerIdx(), *this, m_capturePointContribution);
            AddVisitedCapturePoint(*capturePoint);
        }
        m_triggerPortalCaptureAnim = true;
    }
}

void UnitBase::AddVisitedCapturePoint(ArenaCapturePoint& capturePoint) {
    m_visitedCapturePoints.push_back(&capturePoint);
    if (OnCapturePointVisited) OnCapturePointVisited(capturePoint);
}

// XOR makes the result independent of the order in which active tasks are met. Without a tree 0 is
// still added, so the entry is there for every unit.
void UnitBase::CalcHashForSyncCheck(LockStepEntityHash& hash) {
    LockstepEntity::CalcHashForSyncCheck(hash);
    std::int32_t activeTasks = 0;
    if (engine::BehaviourTree* tree = m_behaviourTree.Get()) {
        for (const auto& task : tree->Tasks()) {
            if (task->IsActive()) activeTasks ^= engine::NameHash(task->Type().ShortName()).Value();
        }
    }
    hash.Add(activeTasks, EntitySyncHashID::BehaviorTreeTasks);
    for (BT_QMBaseState* state : m_treeStates) state->CalcHashForSyncCheck(hash);
}

// --- Decisions of the behaviour tree

void UnitBase::SetState(State state) {
    // Listeners run before m_state changes, so GetState still answers the earlier state to them.
    if (state == State::Spawn) QM::Messaging::Dispatch(Messages::OnUnitBeginSpawning, Ref());
    m_state = state;
}

void UnitBase::OnFinishSpawn() {
    m_state = State::Alive;
    SetIsTargetable(true);
}

int UnitBase::OnDeath() {
    m_state = State::Dead;
    SetIsTargetable(false);
    SetMovementOverridden(false);
    int variant = -1;
    if (engine::Animator* animator = m_animator.Get()) {
        // The clip is put in before Dead is set, so the animator enters its death state with the
        // drawn variant. Without an animator or clip overrides nothing is drawn and the answer
        // stays -1.
        if (m_animatorOverriderInst) variant = AssignRandomAnimationVariant("Death", Slot::Death);
        animator->SetBool("Moving", false);
        animator->SetBool("Dead", true);
    }
    StopAudio();
    SpawnDeathDecal();
    return variant;
}

void UnitBase::SetMovementOverridden(bool overridden) {
    if (m_moveComp) m_moveComp->SetAllowedToMove(!overridden);
    m_movementOverridden = overridden;
}

// --- What happens to it

void UnitBase::OnAttacked(const AttackInfo& /*attack*/, Fixed damageDone) {
    if (damageDone > Fixed::Zero) TriggerHitResponse();
}

// IsDead is asked beside the state because health can be gone before OnDeath has moved the state
// on. The checks before the draw look at simulated state, so all clients draw or none does; an
// animator check moved up there could make their random sequences part.
void UnitBase::TriggerHitResponse() {
    if (IsDead() || m_state != State::Alive) return;
    if (m_hitResponseCooldownTimer > Fixed::Zero || m_hitResponseCooldown < Fixed::Zero) return;
    for (const StatusEffectType effect : m_statusEffectManager->GetCurrentStatusEffects()) {
        if (effect == StatusEffectType::Freeze || effect == StatusEffectType::Slow) return;
    }

    // Drawn whatever the animator does: that may differ between clients.
    const Fixed random = LockstepManager::Instance()->GameRNG().Range01();
    // From one up to two cooldowns: 2 seconds and a draw of 0.25 give 2.5. It is set even when the
    // animator below plays nothing.
    m_hitResponseCooldownTimer = m_hitResponseCooldown * (Fixed::One + random);

    engine::Animator* animator = m_animator.Get();
    if (!animator || animator->IsInTransition()) return;
    const engine::NameHash state = animator->CurrentState().hash;
    if (state == "Locomotion" || state == "Idle") animator->SetTrigger("HitResponse");
}

// Two freezes bring the count to 2; the first None lowers it to 1 and keeps the style, the second
// reaches 0 and clears it. m_isFrozen is derived anew at each call, which overwrites what
// SetBT_IsFrozen set. The look is left to SetFrozenAnimState.
void UnitBase::Freeze(FreezeStyle style) {
    if (style != FreezeStyle::None) {
        m_freezeStyle = style;
        ++m_freezeCount;
    } else if (m_freezeCount > 0 && --m_freezeCount == 0) {
        m_freezeStyle = FreezeStyle::None;
    }
    m_isFrozen = m_freezeStyle != FreezeStyle::None;
}

void UnitBase::OnTimelineTriggerEvent(const AnimationEventTimeLineData& event) {
    m_timelineTriggerEvents.Raise(event);
    if (event.EventParamS == "camera_shake_big") TriggerCameraShakeBig();
    if (event.EventParamS == "camera_shake_medium") TriggerCameraShakeMedium();
    if (event.EventParamS == "camera_shake_small") TriggerCameraShakeSmall();
}

UnitBase::TriggerToken UnitBase::TimelineTriggerEvents_AddListener(TriggerListener listener) {
    return m_timelineTriggerEvents.Add(std::move(listener));
}

void UnitBase::TimelineTriggerEvents_RemoveListener(TriggerToken token) {
    m_timelineTriggerEvents.Remove(token);
}

void UnitBase::ApplyAttackBoost(Fixed multiplier, Fixed seconds) {
    if (m_attackComp) m_attackComp->ApplyStatBoost(multiplier, seconds);
}

void UnitBase::ApplyMoveBoost(Fixed multiplier, Fixed seconds) {
    if (m_moveComp) m_moveComp->ApplyStatBoost(multiplier, seconds);
}

// --- How it is

bool UnitBase::TargetsOwnFaction() const {
    // Asked before the unit knows its components.
    const auto* targeting = GetComponent<UnitTargetingComponent>();
    const UnitTargetingPriority* priority = targeting ? targeting->UnitTargetingPriority() : nullptr;
    return priority && priority->Targets(BaseTargetingPriority::TargetFactionsEnum::Friendly);
}

// Health decides where there is any, not m_state: a unit can be dead here before OnDeath sets
// State::Dead.
bool UnitBase::IsDead() const {
    return IsAttackable() ? Attackable()->IsDead : IsMarkedForDeath();
}

bool UnitBase::IsKnockedBack() const {
    return IsAttackable() && LockstepAttackable::Of(*this)->IsKnockedBack();
}

bool UnitBase::IsTaunted() const {
    return m_targetingComp && m_targetingComp->IsTargetOverridden();
}

bool UnitBase::BT_MatchEnded() const {
    return LockstepManager::MatchHasEnded();
}

// 0 stands both for no target and for one at the same spot, so a caller that must tell them apart
// has to ask the targeter.
std::int32_t UnitBase::DistanceToMoveTarget() const {
    const LockstepEntity* target = m_targetingComp ? m_targetingComp->Target() : nullptr;
    if (!target) return 0;
    return (target->Position.Current() - Position.Current()).MagnitudeSquaredXZ().RawValue;
}

// --- Shown and heard

void UnitBase::OnUpdate() {
    PlaceModel(*this);
}

// Follows the flag given, not m_isFrozen, so calling Freeze alone changes nothing that is seen or
// heard. The style shown is read from m_freezeStyle, which Freeze must therefore have set before.
void UnitBase::SetFrozenAnimState(bool frozen) {
    if (frozen) {
        FadeOut();
    } else {
        FadeIn();
    }
    if (engine::Animator* animator = m_animator.Get()) animator->SetSpeed(frozen ? 0 : 1);
    Present([&](BattleLooks& looks) { looks.SetFrozenLook(*this, frozen ? m_freezeStyle : FreezeStyle::None); });
}

void UnitBase::SpawnDeathDecal() {
    if (m_deathDecalName.empty()) return;
    Present([&](BattleLooks& looks) { looks.SpawnDecal(m_deathDecalName, Position.Interpolated()); });
}

void UnitBase::PlayVO(const std::string& audioID, bool force) {
    if (m_voCooldown >= 0 && !force) return;
    // Stays 0 when no line was played, and then the cooldown is left alone. A line of 1.5 seconds
    // sets it to 2 with c_voBuffer, and LockstepSimulate counts it down.
    float length = 0;
    Present([&](BattleSound& sound) { length = sound.PlayVoiceLine(*this, audioID); });
    if (length > 0) m_voCooldown = length + c_voBuffer;
}

void UnitBase::StopAudio() {
    Present([&](BattleSound& sound) { sound.StopSoundsOn(*this); });
}

void UnitBase::FadeOut() {
    Present([&](BattleSound& sound) { sound.MuteSoundsOn(*this, c_voFadeOutLength); });
}

void UnitBase::FadeIn() {
    Present([&](BattleSound& sound) { sound.UnmuteSoundsOn(*this, c_voFadeOutLength); });
}

// Knows two sizes only; a medium shake has its own method.
void UnitBase::TriggerCameraShake(bool big) {
    Present([&](BattleShots& shots) { shots.ShakeCamera(big ? CameraShake::Big : CameraShake::Small); });
}

void UnitBase::TriggerCameraShakeBig() {
    Present([&](BattleShots& shots) { shots.ShakeCamera(CameraShake::Big); });
}

void UnitBase::TriggerCameraShakeMedium() {
    Present([&](BattleShots& shots) { shots.ShakeCamera(CameraShake::Medium); });
}

void UnitBase::TriggerCameraShakeSmall() {
    Present([&](BattleShots& shots) { shots.ShakeCamera(CameraShake::Small); });
}
