/*
 * Moves a projectile by the share of its way that is done, from 0 at the muzzle to 1 at the aim,
 * and strikes on arrival. Init clears the last flight and must come before SetTarget, which fixes
 * aim, rate and arc. Each lockstep step then runs the alive part until the way is done, and
 * afterwards the impact part, which counts down to the removal. Models, trails and sounds are
 * handled in Present and OnUpdate and only follow that state.
 */
#include "game/units/projectiles/projectile_unit.h"

#include "game/sim/entities/entity_manager.h"
#include "game/sim/host/battle_presentation.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/spawning/entity_placement.h"
#include "game/units/spawning/gameplay_space.h"

const engine::EnumTable& EnumTableOf(ProjectileUnit::MoveMode) {
    static constexpr engine::EnumMember members[] = {{"LerpToTarget", 0}, {"StraightLine", 1}};
    static constexpr engine::EnumTable table{"MoveMode", members};
    return table;
}

void ProjectileUnit::Describe(engine::TypeBuilder<ProjectileUnit>& type) {
    type.Class<LockstepEntity>("ProjectileUnit");
    ENGINE_FIELDS(m_moveMode, m_speed, m_maxRange, m_maxArcHeight, m_collisionRadius, m_knockbackStrength,
                  m_impactTemplate, m_spawnUnitOnImpact, m_despawnDelay, m_alignToVelocity, m_disableOnImpact,
                  m_trailRenderers, m_particleEffects, m_sound);
}

// --- Launch

void ProjectileUnit::Init(LockstepEntity* parent, FixedVec3 position) {
    m_attackComponent = GetComponent<AttackComponentBase>();
    m_state = State::Alive;
    m_destinationReached = false;
    m_targetEntity.Clear();
    SetTargetAnyFaction(parent && parent->TargetAnyFaction());
    m_sourcePos = position;
    Position.Init(position);

    // A key that the definition lacks leaves the value as it is.
    if (m_unitDefinition && m_unitDefinition->ProjectileDef()) {
        const QM::QMDataObject& definition = *m_unitDefinition->ProjectileDef();
        m_speed = definition.GetFixed("speed", m_speed);
        m_maxRange = definition.GetFixed("range", m_maxRange);
        m_maxArcHeight = definition.GetFixed("arcHeight", m_maxArcHeight);
    }
    m_despawnTimer = m_despawnDelay;
    m_lerpToTarget = Fixed::Zero;
    m_lerpRate = Fixed::One;
    m_velocityDir.Reset();

    LockstepEntity::Init(parent, position);

    Present([&](BattleSound& sound) {
        if (!m_sound.empty()) sound.PlaySoundOn(m_sound, *this);
        ResetEffects();
    });
    m_firstSimFrame = true;
}

void ProjectileUnit::SetTarget(LockstepEntity& target) {
    m_targetEntity = target;
    m_targetPos = LockstepAttackable::Of(target)->GetTargetPosition(m_sourcePos);
    // Kept so that a flight that follows its target goes on aiming at the same spot of it.
    m_targetPosOfs = m_targetPos - target.Position.Current();
    CalculateLerpRateAndArcHeight();
}

void ProjectileUnit::SetTarget(FixedVec3 direction) {
    m_targetEntity.Clear();
    // The direction has to be of length 1 for the flight to be as long as the range.
    m_targetPos = m_sourcePos + direction * m_maxRange;
    m_targetPos.y = Fixed::Zero;
    CalculateLerpRateAndArcHeight();
}

// Height is left out of the distance, so the speed is that over the ground. Speed 10 over a
// distance of 5 gives a rate of 2, an arrival after 0.5. With a range of 20 and a full arc of 2,
// that quarter of the range rises 0.5. With no distance the flight is over at once, which also
// avoids the division by zero.
void ProjectileUnit::CalculateLerpRateAndArcHeight() {
    const FixedVec3 way = m_targetPos - m_sourcePos;
    const Fixed distance = way.MagnitudeXZ();
    m_destinationReached = distance <= 0;
    if (!m_destinationReached) {
        m_lerpRate = m_speed / distance;
        m_arcHeight = m_maxRange > 0 ? m_maxArcHeight * Fixed::Clamp01(distance / m_maxRange) : m_maxArcHeight;
    }
    FaceAlong(way);
}

// --- Flight

void ProjectileUnit::LockstepSimulate(Fixed timeStep) {
    // It is seen at the muzzle before it moves.
    const Fixed step = m_firstSimFrame ? Fixed::Zero : timeStep;
    m_firstSimFrame = false;

    LockstepEntity::LockstepSimulate(step);
    m_velocityDir.BeforeSimulate();
    // A second time: the boosts it was given run out twice as fast. The balance of shots rests on that.
    m_attackComponent->LockstepSimulate(step);

    if (m_state == State::Impact) {
        LockstepSimulate_Impact(step);
    } else {
        LockstepSimulate_Alive(step);
    }
}

// Arriving without a target entity, as after a miss, ends the flight with no effect, no spawned
// unit and no damage.
void ProjectileUnit::LockstepSimulate_Alive(Fixed timeStep) {
    if (!LockstepSimulateMovement(timeStep)) return;
    const bool hit = static_cast<bool>(m_targetEntity);
    BeginImpact();
    if (!hit) return;
    ShowImpact(Position.Current().ToVector3());
    SpawnUnitOnImpact();
    m_attackComponent->ApplyRangedDamage(m_targetEntity.Get(), m_knockbackStrength, m_sourcePos);
}

// Starts with the step after the arrival. A delay of 1 lasts ten steps of 0.1, and a delay of zero
// is over in the first.
void ProjectileUnit::LockstepSimulate_Impact(Fixed timeStep) {
    m_despawnTimer = m_despawnTimer - timeStep;
    if (m_despawnTimer <= 0) Destroy();
}

// The aim is renewed before the move, so the step already heads for it, and touching is tested
// after the move, at the new place. A flight that its launch found to have no length ends here
// without moving.
bool ProjectileUnit::LockstepSimulateMovement(Fixed timeStep) {
    if (m_destinationReached) return true;
    if (m_moveMode == MoveMode::LerpToTarget) FollowTarget();
    MoveAlongArc(timeStep);
    if (m_moveMode == MoveMode::StraightLine) FindWhatItTouches();
    m_destinationReached = m_lerpToTarget >= Fixed::One;
    return m_destinationReached;
}

void ProjectileUnit::FollowTarget() {
    const LockstepEntity* target = m_targetEntity.Get();
    // With its target gone, the shot flies on to the last known aim.
    if (!target) return;
    const FixedVec3 newAim = target->Position.Current() + m_targetPosOfs;
    // Nobody runs that far in one frame: it was moved away, and the shot misses.
    if ((newAim - m_targetPos).MagnitudeSquaredXZ() > Fixed::One) m_targetEntity.Clear();
    // Set even when the target was just let go: the shot still comes down at this place, but
    // follows no further, as the cleared handle ends this method from the next step on.
    m_targetPos = newAim;
}

void ProjectileUnit::MoveAlongArc(Fixed timeStep) {
    // Capped at 1, so a long last step lands on the aim and not behind it.
    m_lerpToTarget = Fixed::Min(Fixed::One, m_lerpToTarget + timeStep * m_lerpRate);
    FixedVec3 place = FixedVec3::Lerp(m_sourcePos, m_targetPos, m_lerpToTarget);
    // Half a turn of the sine over the whole way adds nothing at either end. With an arc of 2 it
    // adds about 1.41 at a quarter of the way and 2 in the middle.
    place.y = place.y + m_arcHeight * Fixed::Sin(m_lerpToTarget * Fixed::Pi_BRads);

    // Has to be taken before the position is overwritten. In the first step, which takes no time,
    // it is zero, and the heading from the launch stays.
    const FixedVec3 movement = place - Position.Current();
    FaceAlong(movement);
    Position.SetCurrent(place);
    m_velocityDir.SetCurrent(movement);
}

// The last one touched takes the hit when the flight ends.
void ProjectileUnit::FindWhatItTouches() {
    for (LockstepEntity* entity : EntityManager()->GetAttackables()) {
        const EntityHealth& body = *entity->Attackable();
        if (body.IsDead || !m_targetFactions.Contains(entity->Faction())) continue;
        const Fixed reach = body.CollisionRadius + m_collisionRadius;
        // Squares are compared to spare the root: radii of 0.5 and 0.25 reach 0.75, so the square
        // must be under 0.5625. Height does not count.
        if ((entity->Position.Current() - Position.Current()).MagnitudeSquaredXZ() >= reach * reach) continue;
        // Replaces what an earlier step found. A step that touches nobody leaves that as it was.
        m_targetEntity = entity;
        return;
    }
}

// Without a way along the ground there is no heading to take: it keeps its own.
void ProjectileUnit::FaceAlong(FixedVec3 direction) {
    if (direction.x == Fixed::Zero && direction.z == Fixed::Zero) return;
    Orientation.SetCurrent(direction.ToXZAngle());
}

// --- Impact

void ProjectileUnit::BeginImpact() {
    // Set outside Present, because the simulation branches on it.
    m_state = State::Impact;
    Present([&] {
        for (const auto& object : m_disableOnImpact) object->SetActive(false);
        for (const auto& particles : m_particleEffects) particles->Stop();
    });
}

void ProjectileUnit::ShowImpact(engine::Vec3 place) {
    if (!m_impactTemplate) return;
    Present([&](BattleLooks& looks) { looks.ShowEffect(*m_impactTemplate, place); });
}

void ProjectileUnit::SpawnUnitOnImpact() {
    if (m_spawnUnitOnImpact.empty()) return;
    EntityManager()->SpawnUnit(m_spawnUnitOnImpact, this, Position.Current());
}

// --- What is seen of it

void ProjectileUnit::OnUpdate() {
    constexpr int c_framesBeforeTrails = 2;  // until it has left the place of its last flight
    // The third update starts the effects, and just once, since the counter runs on past the
    // value. It counts only while the shot is alive, so a flight that ends sooner never shows
    // them.
    if (m_state == State::Alive && m_frameCounter++ == c_framesBeforeTrails) StartEffects();
    PlaceModel();
}

void ProjectileUnit::PlaceModel() {
    ::PlaceModel(*this);

    const engine::Vec3 way = m_velocityDir.Interpolated();
    // Without a step there is no direction to look along, so the last rotation stays.
    if (!m_alignToVelocity || way == engine::Vec3()) return;
    // Seen from its parent: where the arena is mirrored, no rotation in the world would do.
    const engine::Matrix4 toParent = m_alignToVelocity->Parent()->LocalToWorld().Inverse() * GameplayToWorldMatrix();
    m_alignToVelocity->SetLocalRotation(engine::Quat::LookRotation(toParent.Direction(way)));
}

// Brings back what BeginImpact switched off. Trails and particles are emptied and held back until
// StartEffects, or they would be drawn from the end of the last flight to the new muzzle.
void ProjectileUnit::ResetEffects() {
    m_frameCounter = 0;
    for (const auto& object : m_disableOnImpact) object->SetActive(true);
    for (const auto& trail : m_trailRenderers) {
        trail->Clear();
        trail->SetEnabled(false);
    }
    for (const auto& particles : m_particleEffects) {
        particles->Clear();
        particles->Stop();
    }
}

void ProjectileUnit::StartEffects() {
    for (const auto& trail : m_trailRenderers) trail->SetEnabled(true);
    for (const auto& particles : m_particleEffects) particles->Play();
}
