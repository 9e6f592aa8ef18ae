/*
 * Runs a unit's attack as a cycle of Idle, PreAttack and Attack, timed by its attack animation. A
 * caller sets a target and requests an attack; each simulation step advances the timer, refreshes
 * the range flags and then runs the states. The strike falls once per cycle, as a bullet, a
 * projectile unit, a single hit, a triangular sweep or an area attack. The range flags decide
 * whether an attack may start, whether a shot leaves and whether a continuous attack goes on. In
 * melee, a spring also holds the attacker at its reach.
 */
#include "game/units/attacks/attack_over_time_component.h"

#include "engine/fixed/lock_step_entity_hash.h"
#include "game/sim/entities/entity_manager.h"
#include "game/sim/host/battle_presentation.h"
#include "game/sim/host/match_host.h"
#include "game/units/animation/animation_event_timeline_progression.h"
#include "game/units/animation/unit_effects_manager.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/hero_unit.h"
#include "game/units/movement/charge.h"
#include "game/units/movement/lockstep_collider.h"
#include "game/units/projectiles/beam_projectile_unit.h"
#include "game/units/projectiles/bullet_manager.h"
#include "game/units/projectiles/projectile_unit.h"
#include "game/units/spawning/gameplay_space.h"
#include "game/units/targeting/unit_targeting_component.h"

namespace {

constexpr engine::NameHash c_attack("Attack");
constexpr engine::NameHash c_loopAttackAnimation("LoopAttackAnimation");

// An entity that cannot be attacked counts as alive.
bool IsDead(const LockstepEntity& entity) {
    return entity.IsAttackable() && entity.Attackable()->IsDead;
}

// Squared, so it must be compared with a squared range. Height is left out.
Fixed SquaredGroundDistance(const LockstepEntity& a, const LockstepEntity& b) {
    return (a.Position.Current() - b.Position.Current()).MagnitudeSquaredXZ();
}

}  // namespace

void AttackOverTimeComponent::Describe(engine::TypeBuilder<AttackOverTimeComponent>& type) {
    type.Class<AttackComponentBase>("AttackOverTimeComponent");
    ENGINE_FIELDS(m_chargingAttackRangeAddition, m_faceTargetBeforeAttacking, m_maxAngleDiffForAttack, m_shootPos,
                  m_shootDirectional, m_shootLeftPos, m_shootRightPos, m_bulletDef, m_projectileUnitID,
                  m_beamSourceTransform, m_useContinuousAttack, m_cancelAttackBufferRange,
                  m_closeEnoughAttackBuffferRange, m_threshold, m_force, m_maxExtension, m_type, m_attackDistType);
    type.Member("BT_CanAttack", &AttackOverTimeComponent::BT_CanAttack);
}

const engine::EnumTable& EnumTableOf(AttackOverTimeComponent::AttackType) {
    static constexpr engine::EnumMember members[] = {{"Attackable", 0}, {"AOE", 1}};
    static constexpr engine::EnumTable table{"AttackOverTimeComponent.AttackType", members};
    return table;
}

const engine::EnumTable& EnumTableOf(AttackOverTimeComponent::AttackDistanceType) {
    static constexpr engine::EnumMember members[] = {{"Auto", 0}, {"Melee", 1}, {"Ranged", 2}};
    static constexpr engine::EnumTable table{"AttackOverTimeComponent.AttackDistanceType", members};
    return table;
}

AttackOverTimeComponent::AttackOverTimeComponent() {
    m_animEventsTriggeredThisUpdate.reserve(4);
    m_onAttackTimelineEnded.reserve(2);
    // Gets the same room as m_onAttackTimelineEnded, because the two lists trade their storage
    // whenever the callbacks run.
    m_spareCallbacks.reserve(2);
}
AttackOverTimeComponent::~AttackOverTimeComponent() = default;

void AttackOverTimeComponent::Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
                                   LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) {
    AttackComponentBase::Init(entity, parentEntityRef, target, entityMgr, player, speedModifier);
    m_groundMovement = m_unit ? dynamic_cast<MoveComponentGround*>(m_unit->MoveComponent()) : nullptr;
    // Null for any other kind of movement, and also when there is no ground movement at all.
    m_chargeMovement = dynamic_cast<MoveComponentCharge*>(m_groundMovement);

    // Until the unit names its attack animation.
    m_attackAnimLength = Fixed::One;
    m_attackAnimDamageTime = Fixed::Half;

    // Settled on the first Init and written back to the field, so a later Init finds the choice
    // already made. Area attacks and units with a bullet or projectile count as ranged, the rest
    // as melee.
    if (m_attackDistType == AttackDistanceType::Auto) {
        const bool shoots = m_bulletDef || !m_projectileUnitID.empty();
        m_attackDistType = m_type == AttackType::AOE || shoots ? AttackDistanceType::Ranged : AttackDistanceType::Melee;
    }
    m_State = State::Idle;
    m_target.Clear();
    // An area attack may only start once this timer has reached the animation length, so its first
    // one waits that long after Init.
    m_attackingStateTimer = Fixed();
    m_damageDealt = m_needToTriggerAttack = false;
    m_isTargetInsideAttackRadius = m_isTargetCloseEnoughToAttack = m_isTargetInsideCancelRadius = false;
    m_onAttackTimelineEnded.clear();
    SetAttackRangeSpringTarget({}, Fixed());
}

void AttackOverTimeComponent::CalcHashForSyncCheck(LockStepEntityHash& hash) {
    hash.Add(static_cast<std::int32_t>(m_State) ^ static_cast<std::int32_t>(m_type) ^ m_attackingStateTimer.RawValue,
             EntitySyncHashID::ComponentAttack);
}

// --- The cycle

void AttackOverTimeComponent::LockstepSimulate(Fixed timeStep) {
    AttackComponentBase::LockstepSimulate(timeStep);
    // Runs on in Idle too, since the pause between area attacks is measured with it.
    m_attackingStateTimer += timeStep;
    // Must precede the states: the strike and the end of a cycle read the flags set here.
    RecalulateRange();
    // A start goes through all three in one frame.
    if (m_State == State::Idle) LockstepSimulate_Idle(timeStep);
    if (m_State == State::PreAttack) LockstepSimulate_PreAttack(timeStep);
    if (m_State == State::Attack) LockstepSimulate_Attack(timeStep);
}

void AttackOverTimeComponent::LockstepSimulate_Idle(Fixed /*timeStep*/) {
    if (!m_needToTriggerAttack) return;
    m_State = State::PreAttack;
    // Taking back the request makes it good for one start only.
    m_damageDealt = m_needToTriggerAttack = false;
    m_attackingStateTimer = Fixed();
    // Counts starts, not strikes: the further cycles of a continuous attack do not pass through
    // Idle and add nothing.
    if (m_unit && m_unit->Targeter()) m_unit->Targeter()->IncrementCurrentTargetAttackedCounter();
}

void AttackOverTimeComponent::LockstepSimulate_PreAttack(Fixed /*timeStep*/) {
    m_State = State::Attack;
    if (m_resetAnim || AnimatesEachAttack()) SetAnimatorBool(c_attack, true);
    if (m_useContinuousAttack) SetAnimatorBool(c_loopAttackAnimation, true);
}

void AttackOverTimeComponent::LockstepSimulate_Attack(Fixed timeStep) {
    PlayTimelineEvents(timeStep);
    // Strikes in the first step at or after the impact time: with 0.4 and steps of 0.15, at 0.45.
    // The flag prevents a second strike in the cycle. As this comes before the end of the cycle, a
    // step long enough to pass both times still strikes.
    if (!m_damageDealt && m_attackingStateTimer >= m_attackAnimDamageTime) {
        Attack();
        m_damageDealt = true;
    }
    if (m_attackingStateTimer >= m_attackAnimLength) EndCycle();
    if (m_attackRangeSpringTarget.EntityId() != -1) ApplyAttackRangeSpringForce();
}

// Callbacks run first, and a request made by one of them is not cleared here, so it stays pending
// until Idle is next run.
void AttackOverTimeComponent::EndCycle() {
    TriggerOnAttackTimelineEndedCallback();
    ResetAttackEventTimings();
    // Carries the surplus into the next cycle: a length of 1 and a timer of 1.05 leave 0.05, so a
    // continuous attack loses no time. The test avoids dividing by a length of zero.
    m_attackingStateTimer = m_attackAnimLength > 0 ? m_attackingStateTimer % m_attackAnimLength : Fixed();
    // A continuous attack stays in Attack and only arms its next strike. For area attacks the flag
    // is always set, so they go on until StopAttack. Otherwise a new request is needed.
    if (m_isTargetInsideAttackRadius && m_useContinuousAttack) {
        m_damageDealt = false;
    } else {
        m_State = State::Idle;
    }
}

void AttackOverTimeComponent::PlayTimelineEvents(Fixed timeStep) {
    // There is no timeline until SetAttackEventTimings has been called.
    if (!m_attackAnimEventTimelineProgression) return;
    if (!m_attackAnimEventTimelineProgression->ProgressTimings(timeStep, m_animEventsTriggeredThisUpdate)) return;
    using Type = AnimationEventTimeLine::AnimationEventType;
    for (const AnimationEventTimeLineData* const event : m_animEventsTriggeredThisUpdate) {
        // Local events belong to the attacker, the others to the unit under attack. If that one is
        // missing, sounds and effects are skipped, while triggers still reach the attacker's own
        // unit.
        LockstepEntity* const place = event->Local ? m_entity : GetUnitUnderAttack();
        if (event->EventType == Type::Trigger && m_unit) {
            m_unit->OnTimelineTriggerEvent(*event);
        } else if (event->EventType == Type::SFX && place) {
            Present([&](BattleSound& sound) { sound.PlaySoundOn(event->EventParamS, *place); });
        } else if (event->EventType == Type::VFX && place) {
            Present([&] { PlayEffectOn(*place, event->EventParamS); });
        }
    }
}

// The struck or acting unit plays the effect through its own effects manager, at the point of its
// body nearest to this attacker. Entities that are not units, or have no such manager, show
// nothing.
void AttackOverTimeComponent::PlayEffectOn(const LockstepEntity& entity, const std::string& effectGroup) const {
    const UnitBase* const unit = entity.AsUnit();
    if (!unit || !unit->UnitFX()) return;
    const LockstepAttackable* const health = LockstepAttackable::Of(entity);
    const engine::Vec3 place =
        health ? health->GetImpactWorldPositionClosestTo(transform().Position()) : engine::Vec3();
    unit->UnitFX()->PlayEffectGroup(effectGroup, WorldSpaceToGameplaySpace(place), unit->transform().LocalRotation());
}

// --- Starting and stopping

void AttackOverTimeComponent::SetOnAttackTimelineEndedCallback(const QM::BoundCallback<>& callback) {
    if (!callback) return;
    std::vector<QM::BoundCallback<>>& callbacks = m_onAttackTimelineEnded;
    // A start that was dropped before it began has left its own here.
    if (std::find(callbacks.begin(), callbacks.end(), callback) == callbacks.end()) callbacks.push_back(callback);
}

void AttackOverTimeComponent::TriggerOnAttackTimelineEndedCallback() {
    // They may start the next attack, whose callbacks are not for now.
    std::vector<QM::BoundCallback<>> ended = std::move(m_onAttackTimelineEnded);
    // The spare list provides its storage, so that collecting new callbacks need not allocate. It
    // must be empty at this point, which is why the finished list is cleared before it becomes the
    // spare.
    m_onAttackTimelineEnded = std::move(m_spareCallbacks);
    for (const QM::BoundCallback<>& callback : ended) {
        if (callback) callback();
    }
    ended.clear();
    m_spareCallbacks = std::move(ended);
}

void AttackOverTimeComponent::SetAttackEventTimings(const AnimationSet& animSet, int animSequenceIdx) {
    // Times are divided by the speed: a duration of 1.2 at speed 2 lasts 0.6. A speed of zero or
    // less counts as 1 here, which also keeps the divisor valid.
    const Fixed speed = m_stateSpeedModifier > 0 ? m_stateSpeedModifier : Fixed::One;
    m_attackAnimLength = animSet.Duration / speed;
    m_attackAnimDamageTime = animSet.ImpactTiming / speed;
    AnimationEventTimeLineProgression progression(animSet, animSequenceIdx, m_stateSpeedModifier, false);
    if (m_attackAnimEventTimelineProgression) {
        *m_attackAnimEventTimelineProgression = std::move(progression);
    } else {
        m_attackAnimEventTimelineProgression =
            std::make_unique<AnimationEventTimeLineProgression>(std::move(progression));
    }
}

// Rewinds the events only; the length and the impact time stay as they were set.
void AttackOverTimeComponent::ResetAttackEventTimings() {
    if (m_attackAnimEventTimelineProgression) m_attackAnimEventTimelineProgression->ResetProgression();
}

// Merely leaves a request for the next Idle step. Range, life and facing are not checked here but
// in BT_CanAttack.
void AttackOverTimeComponent::SetNeedToTriggerAttack(bool resetAnim) {
    m_resetAnim = resetAnim;
    m_needToTriggerAttack = true;
}

void AttackOverTimeComponent::StopAttack() {
    // Callbacks run only if an attack was under way. They come before the request is cleared, so
    // an attack that one of them asks for is dropped again, unlike at the normal end of a cycle.
    if (m_State != State::Idle) TriggerOnAttackTimelineEndedCallback();
    ResetAttackEventTimings();
    m_needToTriggerAttack = false;
    m_State = State::Idle;
    if (AnimatesEachAttack()) SetAnimatorBool(c_attack, false);
}

bool AttackOverTimeComponent::AnimatesEachAttack() const {
    return m_useContinuousAttack || (m_unit && m_unit->NewAttackAnimEachAttack());
}

void AttackOverTimeComponent::SetAnimatorBool(engine::NameHash name, bool value) {
    if (engine::Animator* const animator = m_unit ? m_unit->GetAnimator() : nullptr) animator->SetBool(name, value);
}

// --- The target

void AttackOverTimeComponent::BT_SetTarget(const EntityHandle& target) {
    // Another target, or none, breaks off the running attack, while setting the same one again
    // leaves it alone. The old target is cleared first, so callbacks run by StopAttack no longer
    // find it.
    if (m_State != State::Idle && target.EntityId() != m_target.EntityId()) {
        m_target.Clear();
        StopAttack();
    }
    m_target = target;
}

std::string AttackOverTimeComponent::TargetName() const {
    const LockstepEntity* const target = m_target.Get();
    return target ? target->Name() : std::string();
}

bool AttackOverTimeComponent::IsTargetAlive() const {
    const LockstepEntity* const target = m_target.Get();
    return target && !IsDead(*target);
}

// Sorts the target's distance into three nested zones. With a desired range of 5, a close-enough
// buffer of 1 and a cancel buffer of 2, all three flags hold at 3.5, the close-enough one is gone
// at 4.5, only the cancel flag is left at 6, and none at 7.5.
void AttackOverTimeComponent::RecalulateRange() {
    // An area attack needs no target and always counts as in range. Its other two flags stay
    // false.
    m_isTargetInsideAttackRadius = m_type == AttackType::AOE;
    m_isTargetCloseEnoughToAttack = m_isTargetInsideCancelRadius = false;
    if (m_type == AttackType::AOE) return;
    const LockstepEntity* const target = m_target.Get();
    if (!target || IsDead(*target) || target->MarkedForDestroy()) return;

    const auto isCloserThan = [distance = SquaredGroundDistance(*target, *m_entity)](Fixed range) {
        return distance < range * range;
    };
    const Fixed desired = DesiredAttackRange(*target);
    if (IsRangedAttack()) SetAttackRangeSpringTarget({}, Fixed());
    if (isCloserThan(desired)) {
        m_isTargetCloseEnoughToAttack = isCloserThan(desired - m_closeEnoughAttackBuffferRange);
        // The spring is set only within reach but is not removed when the target slips out, so
        // that it can pull the attacker after it. DoesSpringHold decides when it ends.
        if (!IsRangedAttack()) SetAttackRangeSpringTarget(m_target, desired);
        m_isTargetInsideCancelRadius = m_isTargetInsideAttackRadius = true;
    } else {
        m_isTargetInsideCancelRadius = isCloserThan(desired + m_cancelAttackBufferRange);
    }
}

Fixed AttackOverTimeComponent::DesiredAttackRange(const LockstepEntity& target) const {
    // Measured from edge to edge: a range of 6 with radii of 1 and 0.5 allows 7.5 between the
    // centres.
    if (IsRangedAttack()) return m_rangedAttackRange + target.GetRadius() + m_entity->GetRadius();
    Fixed range;
    if (m_entity->IsAttackable() && target.IsAttackable()) {
        Fixed opponentRange;
        LockstepAttackable::Of(*m_entity)->CalcMeleeAttackRanges(*LockstepAttackable::Of(target), range, opponentRange);
        // Two who fight hand to hand meet at the shorter reach, so that both can strike.
        const UnitBase* const opponent = target.AsUnit();
        const bool isMeleeOpponent =
            opponent && opponent->AttackComponent() && !opponent->AttackComponent()->IsRangedAttack();
        // With a reach of 3 against an opponent's 2, both use 2. Against a ranged opponent, or one
        // without an attack, the unit keeps its own reach.
        if (isMeleeOpponent) range = Fixed::Min(range, opponentRange);
    } else {
        range = m_entity->GetStatValueAsFixed(UnitStatType::AbilityRange, Fixed::CreateFromInt(3));
    }
    // Only melee gets the extra range of a charge; ranged attacks have returned above.
    const bool isCharging = m_chargeMovement && m_chargeMovement->BT_IsCharging();
    return isCharging ? range + m_chargingAttackRangeAddition : range;
}

// Uses the tightest of the three zones, so that a target edging away is still in reach when the
// attack begins. Always false for area attacks, which never set that flag.
bool AttackOverTimeComponent::BT_CloseEnoughToBeginAttack() const {
    return !IsDead(*m_entity) && !IsAttacking() && IsTargetAlive() && m_isTargetCloseEnoughToAttack;
}

bool AttackOverTimeComponent::BT_CanAttack() const {
    if (IsDead(*m_entity) || IsAttacking()) return false;
    if (m_type == AttackType::AOE) {
        if (m_attackingStateTimer < m_attackAnimLength) return false;  // one cycle apart
    } else if (!IsTargetAlive() || !m_isTargetInsideAttackRadius) {
        return false;
    }
    // Facing matters only to a unit that can move; without a move component it may attack in any
    // direction.
    if (!m_faceTargetBeforeAttacking || !m_unit || !m_unit->HasMoveComponent()) return true;
    if (m_groundMovement && m_groundMovement->IsTurningOnTheSpot()) return false;
    const LockstepEntity* const target = m_target.Get();
    return !target || IsFacing(*target);  // an area attack needs none
}

bool AttackOverTimeComponent::IsFacing(const LockstepEntity& target) const {
    const FixedVec3 direction = (target.Position.Current() - m_entity->Position.Current()).Normalized();
    const Fixed ahead = FixedVec3::Dot(direction, m_entity->Orientation.Forwards2D());
    // The angle in degrees, taken as linear.
    const Fixed sideways = Fixed::CreateFromInt(90);
    // Turns the dot product into 0 ahead, 90 sideways and 180 behind. In between it differs from
    // the true angle: 0.5 gives 45 rather than 60, and -0.5 gives 135 rather than 120.
    // m_maxAngleDiffForAttack has to be chosen on this scale.
    const Fixed angle = Fixed::Lerp(sideways, ahead < 0 ? Fixed::CreateFromInt(180) : Fixed(), Fixed::Abs(ahead));
    return angle <= m_maxAngleDiffForAttack;
}

// --- The strike

void AttackOverTimeComponent::Attack() {
    if (m_type == AttackType::Attackable) return AttackTargetAttackable();
    TriggerAOEAttack(m_entity->Position.Current(), m_entity->Orientation.Forwards2D(), m_rangedAttackRange,
                     m_attackShapeType, m_aoeTargets->GetTargetFactionSet(), m_aoeTargets->GetTargetSubTypes());
}

// A bullet or projectile takes precedence over the attack shape. Without either, shapes other than
// the two handled here do nothing.
void AttackOverTimeComponent::AttackTargetAttackable() {
    LockstepEntity* const target = GetUnitUnderAttack();
    if (m_bulletDef || !m_projectileUnitID.empty()) {
        // Checks the widest zone, so a target that steps back a little during the wind-up is still
        // shot at. Beyond it nothing is fired, and the attack animation is switched off unless the
        // unit restarts it for each attack.
        if (target && m_isTargetInsideCancelRadius) {
            Shoot(*target);
        } else if (!m_unit || !m_unit->NewAttackAnimEachAttack()) {
            SetAnimatorBool(c_attack, false);
        }
    } else if (m_attackShapeType == AttackShapetype::SingleTarget) {
        ApplyDamageTo(target);
    } else if (m_attackShapeType == AttackShapetype::Triangle) {
        Sweep();
    }
}

void AttackOverTimeComponent::Shoot(LockstepEntity& target) {
    const FixedVec3 muzzle = CalculateMuzzlePosition(target);
    // The muzzle is an offset from the shooter. A projectile unit needs a place in the arena, so
    // the position is added for it, while a bullet is given the shooter and the bare offset. If
    // both kinds are set, the bullet wins.
    if (!m_bulletDef) return SpawnProjectile(m_entity->Position.Current() + muzzle, target);

    // Drawn on every client, with or without bullets in the arena.
    const FixedVec3 offset = target.GetShootPosLocal();
    BulletManager* const bullets = BulletManager::OfMatch();
    if (!bullets) return;
    // The damage is worked out at launch, so later changes to the shooter do not alter a bullet
    // already in flight.
    const AttackInfo hit(m_entity, GetDamageAmount(target), m_hitFXStyle);
    // A tracking bullet is given the target itself, any other just the point where the target
    // stands now.
    if (m_bulletDef->TrackTarget) {
        bullets->Launch(*m_bulletDef, m_entity->Faction(), *m_entity, muzzle, target, offset, hit);
    } else {
        bullets->Launch(*m_bulletDef, m_entity->Faction(), *m_entity, muzzle, target.Position.Current() + offset, hit);
    }
}

void AttackOverTimeComponent::SpawnProjectile(FixedVec3 muzzle, LockstepEntity& target) {
    LockstepEntity* const shot = UnitSource::Get().SpawnUnit(m_projectileUnitID, m_entity, muzzle,
                                                             EntitySpawnType::Default, -1, nullptr, nullptr);
    if (!shot) return;
    // The two kinds take their target differently, as a beam also needs the transform it starts
    // from. Any other unit gets no target but still receives the strength below.
    if (auto* const projectile = dynamic_cast<ProjectileUnit*>(shot)) {
        projectile->SetTarget(target);
        projectile->SetTargetAnyFaction(m_entity->TargetAnyFaction());
    } else if (auto* const beam = dynamic_cast<BeamProjectileUnit*>(shot)) {
        beam->SetTarget(m_beamSourceTransform.Get(), target);
        beam->SetTargetAnyFaction(m_entity->TargetAnyFaction());
    }
    // The shot keeps the strength that its shooter had.
    AttackComponentBase* const attack = shot->GetComponent<AttackComponentBase>();
    // All of the shooter's modifiers are merged into one, which lasts as long as the longest of
    // them had left.
    if (attack && m_statModifier.GetModifier() > 0) {
        UnitStatModifier strength;
        strength.AddModifier(m_statModifier.GetModifier(), m_statModifier.GetLongestTimeRemaining());
        attack->OverrideModifier(std::move(strength));
    }
}

// The triangle has its tip at the attacker and widens ahead: a length of 4 and a width of 2 put
// the far corners 4 ahead and 1 to each side.
void AttackOverTimeComponent::Sweep() {
    const FixedVec3 apex = m_entity->Position.Current();
    const FixedVec3 far = apex + m_entity->Orientation.Forwards2D() * m_triangleAttackLength;
    const FixedVec3 right = m_entity->Orientation.Right2D();
    const EntityFactionSet factions =
        m_entity->TargetAnyFaction() ? EntityFactionSet::Everything() : m_aoeTargets->GetTargetFactionSet();
    // The list is taken out of the member while damage is dealt, so that a sweep set off by that
    // damage cannot change it under the loop. Handing it back afterwards keeps its storage for the
    // next sweep.
    std::vector<LockstepEntity*> victims = std::move(m_sweptVictims);
    victims.clear();
    m_entityMgr->GetAllAttackablesInsideTriangle(
        apex, far + right * (m_triangleAttackWidth / 2), far + right * (-m_triangleAttackWidth / 2),
        {.factions = factions, .affectedSubtypes = m_aoeTargets->GetTargetSubTypes()}, victims);
    ApplyDamageToList(victims);
    m_sweptVictims = std::move(victims);
}

// Returns an offset from the unit, already turned by its heading. A directional shooter blends
// between its left, middle and right points by where the target lies; straight ahead gives 0.5,
// the middle one.
FixedVec3 AttackOverTimeComponent::CalculateMuzzlePosition(LockstepEntity& entityUnderAttack) {
    const Fixed heading = m_entity->Orientation.Current();
    if (!m_shootDirectional) return m_shootPos.RotateAroundY(heading);
    const FixedVec3 direction = (entityUnderAttack.Position.Current() - m_entity->Position.Current()).Normalized();
    const Fixed side = FixedVec3::SignedDotProduct(m_entity->Orientation.Forwards2D(), direction, FixedVec3::Up);
    const FixedVec3 curve[] = {m_shootLeftPos, m_shootPos, m_shootRightPos};
    return FindAttackPosOnCurve(curve, (side + Fixed::One) / 2).RotateAroundY(heading);
}

FixedVec3 AttackOverTimeComponent::FindAttackPosOnCurve(std::span<const FixedVec3> curve, Fixed alpha) {
    if (curve.empty()) return FixedVec3();
    if (alpha <= 0) return curve.front();
    const int segments = static_cast<int>(curve.size()) - 1;
    for (int i = 0; i < segments; ++i) {
        const Fixed length = Fixed::One / segments;
        if (alpha <= length * (i + 1)) return FixedVec3::Lerp(curve[i], curve[i + 1], (alpha - length * i) / length);
    }
    // Reached by an alpha above 1, and by 1 itself where the segment length was rounded down, as
    // with thirds.
    return curve.back();
}

// --- The spring between a melee attacker and its target

void AttackOverTimeComponent::SetAttackRangeSpringTarget(const EntityHandle& target, Fixed length) {
    m_attackRangeSpringTarget = target;
    m_attackRangeSpringLength = length;
}

void AttackOverTimeComponent::ApplyAttackRangeSpringForce() {
    if (!DoesSpringHold()) return SetAttackRangeSpringTarget({}, Fixed());
    const LockstepCollider* const collider = LockstepCollider::Of(*m_entity);
    if (!collider || collider->Immoveable) return;
    // DoesSpringHold has just found the target alive and present, so the handle can be
    // dereferenced.
    const FixedVec2 toTarget = m_target->Position.Current().xz() - m_entity->Position.Current().xz();
    // Positive when the target is too far and negative when it is too near, so the attacker is
    // pulled in or pushed back. The clamp limits the force from a large gap.
    const Fixed stretch =
        Fixed::Clamp(toTarget.Magnitude() - m_attackRangeSpringLength, -m_maxExtension, m_maxExtension);
    // Small deviations are tolerated, or the unit would keep shuffling around the exact distance.
    if (Fixed::Abs(stretch) <= m_threshold) return;
    // The direction is not normalized, so the push also grows with the distance. At 4 apart with a
    // spring length of 3, a force of 1 and a mass of 5, the move is 4 * 1 * 0.2 = 0.8 towards the
    // target, provided that the clamp and threshold let a stretch of 1 through.
    const FixedVec2 move = toTarget * stretch * (m_force / collider->Mass);
    if (m_unit && m_unit->HasMoveComponent()) {
        m_unit->MoveComponent()->ApplyDirectMovement(FixedVec3(move.x, Fixed(), move.y));
    }
}

// The spring breaks when the attacker has turned to another target, when either side cannot be
// targeted, or when the target is dead, knocked back or a hero using an ability. Otherwise it
// would drag the attacker along with movements that are not part of the melee.
bool AttackOverTimeComponent::DoesSpringHold() const {
    LockstepEntity* const target = m_target.Get();
    if (!target || m_attackRangeSpringTarget != target || IsDead(*target)) return false;
    if (!target->IsTargetable() || !m_entity->IsTargetable()) return false;
    UnitBase* const unit = target->AsUnit();
    // Knockback and hero abilities are asked of units only, so for any other entity the checks
    // above suffice.
    if (!unit) return true;
    const HeroUnit* const hero = unit->AsHero();
    return !unit->IsKnockedBack() && !(hero && hero->IsHeroAbilityInProgress());
}
