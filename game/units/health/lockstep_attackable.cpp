/*
 * Keeps an entity's health and turns attacks into damage, death, knockback, display and callbacks.
 * Init must come first, as it stores the entity and drops earlier listeners. Hits, heals and Kill
 * share one path through ApplyAttack, while the two forced kills set the dead state directly. A
 * hit can only arm the knockback here; the throw itself is stepped by LockstepAttackableKnockBack.
 * The melee ranges and aim points rest on sizes that Init completes.
 */
#include "game/units/health/lockstep_attackable.h"

#include "game/sim/commands/lockstep_manager.h"
#include "game/units/attacks/attack_info.h"
#include "game/units/kinds/hero_unit.h"
#include "game/units/movement/charge.h"
#include "game/units/targeting/unit_activatable.h"

void LockstepAttackable::Describe(engine::TypeBuilder<LockstepAttackable>& type) {
    type.Class<EntityHealth>("LockstepAttackable");
    ENGINE_FIELDS(CollisionYOfs, MeleeRangeRadius, EllipseAspectRatio, RangedTargetHeight, RangedTargetRadius,
                  RangedTargetYOfs, RangedTargetZOfs, AllowHealthBar, HealthBarHeight, HealthBarType,
                  m_blobShadowsAttach, m_blobShadowWidth, m_blobShadowLength, m_knockbackConfig, m_impactPositions);
}

void LockstepAttackable::Init(LockstepEntity& entity) {
    m_entity = &entity;
    SetInitialHealth(entity.IsAttackable() ? entity.GetStatValueAsFixed(UnitStatType::Health) : Fixed::Zero, true);
    m_onApplyAttack.clear();
    IsDead = false;
    m_isInvincible = false;
    m_forcedKnockback = false;
    m_knockBack = LockstepAttackableKnockBack(entity);
    DeriveMissingSizes();

    Present([&](BattlePresentation& view) {
        if (AllowHealthBar && LockstepEntity::ShouldShowHealthBar(&entity)) view.ShowBar(entity, HealthBarType);
        for (std::size_t i = 0; i < m_blobShadowsAttach.size(); ++i) {
            BattleLooks::Get().AddBlobShadow(entity, static_cast<int>(i), m_blobShadowWidth, m_blobShadowLength);
        }
    });
}

void LockstepAttackable::DeriveMissingSizes() {
    constexpr Fixed c_threeQuarters = Fixed::CreateFromHundredths(75);
    // One missing value replaces all three, so that they fit together: a collision radius of 2
    // gives 1.5, 3.5 and a circle.
    if (AttackableRadius <= 0 || EllipseAspectRatio <= 0) {
        AttackableRadius = CollisionRadius * c_threeQuarters;
        MeleeRangeRadius = CollisionRadius * Fixed::CreateFromHundredths(175);
        EllipseAspectRatio = Fixed::One;
    }
    // Both must be missing here, so a target with only a height or only a radius is kept. A
    // collision height of 2 gives a band from 0.7 to 1.7 above the entity's position.
    if (RangedTargetHeight <= 0 && RangedTargetRadius <= 0) {
        RangedTargetRadius = CollisionRadius * c_threeQuarters;
        RangedTargetHeight = CollisionHeight * Fixed::Half;
        RangedTargetYOfs = CollisionHeight * Fixed::CreateFromHundredths(35);
    }
}

void LockstepAttackable::Deinit() {
    Present([&](BattlePresentation& view) { view.ReleaseBar(*m_entity); });
}

// --- Hits and heals

void LockstepAttackable::ApplyAttack(const AttackInfo& attack) {
    const Fixed damage = attack.m_damageAmount;
    if (IsDead || LockstepManager::MatchHasEnded()) return;
    // Heals have negative damage and still reach the invincible; a hit of 0 is turned away, along
    // with its knockback and callbacks.
    if (m_isInvincible && damage >= 0) return;

    m_currentHP = m_currentHP - damage;
    if (m_currentHP <= 0) Die();
    ApplyKnockback(attack);  // the dead fly, too
    // Caps a heal: 90 of 100 healed by 30 goes to 120, then back to 100. The callbacks still get
    // -30.
    m_currentHP = Fixed::Min(m_currentHP, m_initialHP);
    PresentAttack(attack);

    // By index and copy: a callback may bring the next attack, or other callbacks.
    for (std::size_t i = 0; i < m_onApplyAttack.size(); ++i) {
        const OnApplyAttackDelegate callback = m_onApplyAttack[i];
        if (callback) callback(attack, damage);
    }
}

void LockstepAttackable::Die() {
    // Set before the message goes out, so that an attack made by a handler finds the entity dead
    // and returns.
    IsDead = true;
    m_currentHP = Fixed::Zero;
    Present([&](BattleLooks& looks) { looks.ReleaseBlobShadows(*m_entity); });
    Messaging::Dispatch(Messages::OnUnitKilledByOpponent, m_entity->Ref());
}

void LockstepAttackable::ApplyKnockback(const AttackInfo& attack) {
    if (attack.m_knockBackStrength == KnockbackStrength::None || !m_knockbackConfig) return;
    const KnockbackConfig::KnockbackResponse* response = m_knockbackConfig->GetResponse(attack.m_knockBackStrength);
    if (!response || !CanBeKnockedBack()) return;
    const FixedVec2 vector = attack.m_knockBackVector.xz();
    const bool isPoint = attack.m_knockbackVectorType == KnockbackVectorType::Source;
    // With Source the vector is a point to be pushed away from: from (2, 0) to a unit at (5, 4) is
    // (3, 4), normalized (0.6, 0.8). Otherwise it is the push itself, and its length scales the
    // speed.
    m_knockBack.Init(*response, isPoint ? (m_entity->Position.Current().xz() - vector).Normalized() : vector);
}

// Entities that aren't units pass at once. A unit must be able to move and must not be spawning,
// charging, using a hero ability or still waking up.
bool LockstepAttackable::CanBeKnockedBack() const {
    UnitBase* unit = m_entity->AsUnit();
    if (!unit) return true;
    if (!unit->HasMoveComponent() || unit->IsSpawning()) return false;
    const auto* charge = dynamic_cast<const MoveComponentCharge*>(unit->MoveComponent());
    if (charge && charge->BT_IsCharging()) return false;
    const HeroUnit* hero = unit->AsHero();
    if (hero && (hero->IsHeroAbilityTriggered() || hero->IsHeroAbilityInProgress())) return false;
    const UnitActivatable* sleeper = unit->AsActivatable();
    return !sleeper || (sleeper->IsActivated() && sleeper->FinishedActivating());
}

void LockstepAttackable::PresentAttack(const AttackInfo& attack) const {
    const Fixed damage = attack.m_damageAmount;
    if (damage == 0 || !m_entity->Player()) return;
    Present([&](BattlePresentation& view) {
        constexpr float c_textAboveBar = 0.8f;
        const engine::Vec3 body = transform().Position();
        const engine::Vec3 above = body + engine::Vec3{0, HealthBarHeight + c_textAboveBar, 0};
        if (damage < 0) {
            if (!AllowHealthBar) return;
            const std::string text = "+" + std::to_string(-damage.IntValue());
            return view.SpawnCombatText(*m_entity, above, text, HUDCombatTextStyle::Heal, false);
        }
        const std::string text = std::to_string(damage.IntValue());
        view.SpawnCombatText(*m_entity, above, text, HUDCombatTextStyle::Default, true);
        if (!m_entity->AsUnit()) return;
        BattleLooks::Get().FlashHit(*m_entity, attack.m_hitFXStyle);
        BattleSound::Get().PlayBaseImpactAudio(*m_entity);
    });
}

void LockstepAttackable::ApplyHeal(LockstepEntity* source, Fixed healAmount) {
    ApplyAttack(AttackInfo(source, -healAmount, HitFXStyle::None));
}

void LockstepAttackable::Kill() {
    // Damage equal to the health left brings it to exactly zero, which ApplyAttack counts as
    // death.
    ApplyAttack(AttackInfo(nullptr, m_currentHP, HitFXStyle::Normal));
}

void LockstepAttackable::ForceKill(bool showHealthBar) {
    if (!showHealthBar) Present([&](BattlePresentation& view) { view.ReleaseBar(*m_entity); });
    IsDead = true;
    m_currentHP = Fixed::Zero;
}

// Sets the state itself, because ApplyAttack does nothing once the match has ended.
void LockstepAttackable::ForceKillAfterMatch() {
    IsDead = true;
    m_currentHP = Fixed::Zero;
    Present([&](BattleLooks& looks) { looks.ReleaseBlobShadows(*m_entity); });
}

void LockstepAttackable::SetOnAttacked(OnApplyAttackDelegate callback) {
    // From inside a callback this ends the round: the new one stands at index 0, already passed,
    // and first hears of the next attack.
    m_onApplyAttack.clear();
    AddOnAttacked(std::move(callback));
}

// --- Health

void LockstepAttackable::SetInitialHealth(Fixed health, bool setCurrent) {
    m_initialHP = health;
    if (setCurrent) m_currentHP = health;
}

float LockstepAttackable::GetHealthBarPercentage() const {
    return m_initialHP == 0 ? 0 : Fixed::Clamp01(m_currentHP / m_initialHP).FloatValue();
}

Fixed LockstepAttackable::GetHealthBarPercentageFixed() const {
    if (m_initialHP == 0) return Fixed::Zero;
    const Fixed share = m_currentHP / m_initialHP;
    // The quotient can round down to 0 for a sliver of health. The smallest positive number stands
    // in, so callers can take 0 as no health left.
    if (share == 0 && m_currentHP > 0) return Fixed::CreateRaw(1);
    return Fixed::Clamp01(share);
}

// --- Sizes

FixedVec3 LockstepAttackable::GetExactTargetPosition() const {
    return m_entity->Position.Current() + m_entity->Orientation.Forwards2D() * RangedTargetZOfs;
}

FixedVec3 LockstepAttackable::GetTargetPosition(FixedVec3 srcPos) const {
    QM::Random& random = LockstepManager::Instance()->GameRNG();
    // Both draws come from the match's shared generator, so their number and order must be the
    // same on every machine in lock step. Half pi to either side keeps the point on the half that
    // faces the shooter.
    const Fixed aside = random.Range(-Fixed::HalfPi_BRads, Fixed::HalfPi_BRads);
    const Fixed upwards = random.Range(Fixed::Zero, RangedTargetHeight);

    const FixedVec3 centre = GetExactTargetPosition();
    const Fixed towardsShooter = (srcPos - centre).ToXZAngle();
    const FixedVec2 outwards = FixedVec2::FromXZAngle(towardsShooter + aside) * RangedTargetRadius;
    return centre + FixedVec3(outwards.x, RangedTargetYOfs + upwards, outwards.y);
}

void LockstepAttackable::CalcMeleeAttackRanges(const LockstepAttackable& target, Fixed& meleeRange,
                                               Fixed& opponentMeleeRange) const {
    const FixedVec3 between = target.m_entity->Position.CurrentClamped() - m_entity->Position.CurrentClamped();
    const FixedVec2 direction = between.xz().Normalized();
    const Fixed ownScale = EllipseScale(direction);
    const Fixed targetScale = target.EllipseScale(direction);
    meleeRange = MeleeRangeRadius * ownScale + target.AttackableRadius * targetScale;
    opponentMeleeRange = AttackableRadius * ownScale + target.MeleeRangeRadius * targetScale;
}

Fixed LockstepAttackable::EllipseScale(FixedVec2 direction) const {
    const FixedVec2 forward = m_entity->Orientation.Forwards2D().xz();
    // The absolute value makes front and back alike, so one direction serves both entities. With a
    // ratio of 2 the scale is 2 along the facing, 1 at the side and 1.5 at 60 degrees.
    return Fixed::Lerp(Fixed::One, EllipseAspectRatio, Fixed::Abs(FixedVec2::Dot(direction, forward)));
}

// --- What is shown on it

float LockstepAttackable::GetHUDBarHeight() const {
    return HealthBarHeight != 0 ? HealthBarHeight : CollisionHeight.FloatValue();
}

engine::Vec3 LockstepAttackable::GetImpactWorldPositionClosestTo(engine::Vec3 position) const {
    return m_impactPositions.GetImpactWorldPositionClosestTo(position);
}

engine::Vec3 LockstepAttackable::BlobShadowWorldPos(int id) const {
    // The id is the index passed to AddBlobShadow in Init; at() throws for one outside the list.
    return m_blobShadowsAttach.at(id)->Position();
}
