/*
 * Moves a unit through a throw. Init only arms it, ConsumeKnockBack draws the speeds and sets it
 * in motion, and LockstepSimulate then steps it along the air or the ground path until ComeToRest.
 * Being armed and being in motion exclude each other. The random draws come from the match's
 * generator, so they are part of what must agree in lock step.
 */
#include "game/units/health/lockstep_attackable_knock_back.h"

#include "game/sim/commands/lockstep_manager.h"
#include "game/sim/entities/entity_manager.h"
#include "game/units/movement/lockstep_collider.h"

namespace {

constexpr Fixed c_gravity = Fixed::CreateFromInt(35);
constexpr Fixed c_bounceScale = Fixed::CreateFromHundredths(35);
constexpr Fixed c_turnRate = Fixed::CreateFromHundredths(150);  // of the angle that is left, per second

Fixed DrawScale(Fixed lowest) {
    return Fixed::Lerp(lowest, Fixed::One, LockstepManager::Instance()->GameRNG().Range01());
}

}  // namespace

void LockstepAttackableKnockBack::Init(const KnockbackConfig::KnockbackResponse& response, FixedVec2 knockBackDir) {
    if (m_isInMotion) return;
    m_isKnockedBack = true;
    m_knockBackDir = knockBackDir;
    m_knockBackResponse = response;
    m_useRecoveryAnim = false;
    m_airKnockback = LockstepEntityManager::SubtypeContainsMask(m_entity->UnitSubtypes, UnitSubTypes::Air);
}

bool LockstepAttackableKnockBack::ConsumeKnockBack() {
    if (!m_isKnockedBack) return false;
    m_isKnockedBack = false;
    m_isInMotion = true;

    // Two draws, horizontal first; swapping them would change the throw. With a lowest of 0.75, a
    // draw of 0.5 scales by 0.875.
    const Fixed horizontalScale = DrawScale(m_knockBackResponse.m_minVelocityMultiplier);
    const Fixed verticalScale = DrawScale(m_knockBackResponse.m_minVelocityMultiplier);
    const FixedVec2 push = m_knockBackDir * (m_knockBackResponse.m_maxHorizVelocity * horizontalScale);
    m_velocity = FixedVec3(push.x, m_knockBackResponse.m_maxVerticalVelocity * verticalScale, push.y);
    m_initialVelocity = m_velocity;
    m_initialPos = m_entity->Position.Current();
    m_targetDir = Fixed::Atan2(-push.y, -push.x);  // it turns to face where the push came from

    m_useRecoveryAnim = m_knockBackResponse.m_useRecoveryAnim;
    m_bouncesLeft = m_knockBackResponse.m_maxBounces;
    m_knockBackDir = FixedVec2::Zero;
    return true;
}

void LockstepAttackableKnockBack::LockstepSimulate(Fixed timeStep) {
    if (!m_isInMotion) return;
    FixedVec3 place = m_entity->Position.Current();
    const Fixed dt = LockstepManager::Instance()->TimeStep();
    m_airKnockback ? StepInAir(place, dt) : StepOverGround(place, dt);
    m_entity->Orientation.SetCurrent(
        Fixed::LerpAngle(m_entity->Orientation.Current(), m_targetDir, c_turnRate * timeStep));
    m_entity->Position.SetCurrent(place);
}

// The vertical speed is only a clock here: the push fades with it, from four times the horizontal speed to nothing.
void LockstepAttackableKnockBack::StepInAir(FixedVec3& place, Fixed dt) {
    // At half gravity a vertical speed of 7 runs out after 7 / 17.5 = 0.4 seconds, as long as a
    // ground unit's first flight takes on level ground.
    m_velocity.y = m_velocity.y - (c_gravity * dt) * Fixed::Half;
    // Returning here also keeps the division below from an initial speed of zero.
    if (m_velocity.y <= 0) return ComeToRest();
    const Fixed push = (m_velocity.y / m_initialVelocity.y) * 4;
    StopIfImmoveable();
    place.x = place.x + (m_velocity.x * dt) * push;
    place.z = place.z + (m_velocity.z * dt) * push;
    place.y = m_initialPos.y;
}

void LockstepAttackableKnockBack::StepOverGround(FixedVec3& place, Fixed dt) {
    StopIfImmoveable();
    place = place + m_velocity * dt;
    m_velocity.y = m_velocity.y - c_gravity * dt;
    const Fixed ground = m_entity->HasCollider() ? m_entity->Collider()->GroundHeight() : Fixed::Zero;
    if (place.y >= ground) return;
    place.y = ground;
    // Still rising means the ground came up under it: it is lifted and flies on without using a
    // bounce.
    if (m_velocity.y < 0) Land();
}

void LockstepAttackableKnockBack::Land() {
    if (m_bouncesLeft < 1) return ComeToRest();
    --m_bouncesLeft;
    m_velocity.y = -m_velocity.y;
    // The horizontal speed shrinks too: a landing at 7 down and 4 along goes on at 2.45 up and 1.4
    // along.
    m_velocity = m_velocity * c_bounceScale;
}

void LockstepAttackableKnockBack::ComeToRest() {
    m_isInMotion = false;
    m_velocity = FixedVec3::Zero;
}

void LockstepAttackableKnockBack::StopIfImmoveable() {
    if (!m_entity->HasCollider() || !LockstepCollider::Of(*m_entity)->Immoveable) return;
    // The vertical speed stays, so a ground unit still hops in place and a flyer's clock still
    // runs out.
    m_velocity.x = m_velocity.z = Fixed::Zero;
}

void LockstepAttackableKnockBack::CalcHashForSyncCheck(LockStepEntityHash& hash) const {
    // At most one flag is set, so this is 0 or 1. The addition below wraps, as signed overflow
    // would be undefined.
    const std::int32_t state = (m_isInMotion ? 1 : 0) + (m_isKnockedBack ? 1 : 0);
    hash.Add(wrapping::Add(m_velocity.CalcHashForSyncCheck(), state), EntitySyncHashID::EntityKnockBack);
}
