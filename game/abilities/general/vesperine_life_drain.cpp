/*
 * Drains all targetable enemies for a fixed time and turns the health they lose into healing.
 * Nothing happens until OnImpactEvent starts the attack timer; from then on each LockstepSimulate
 * refreshes the victims, applies the ticks that are due, checks the tower and informs the view.
 * DrainVictim measures the loss and passes it to ApplyHeal, which splits it between tower and
 * general. The tower handle is shared state: once it is cleared, the general receives the whole
 * amount and the view gets no tower.
 */
#include "game/abilities/general/vesperine_life_drain.h"

#include <algorithm>

#include "engine/shown/motion/clip_player.h"
#include "game/abilities/zones/ability_hits.h"
#include "game/sim/commands/lockstep_manager.h"
#include "game/sim/entities/entity_manager.h"
#include "game/units/attacks/attack_info.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/general_unit.h"
#include "game/units/kinds/unit_tower.h"

namespace {

void ApplyHit(LockstepEntity& victim, LockstepEntity& source, Fixed amount) {
    LockstepAttackable::Of(victim)->ApplyAttack(AttackInfo(&source, amount, HitFXStyle::Normal));
}

}  // namespace

void GeneralAbilityComp_VesperineLifeDrain::Describe(engine::TypeBuilder<GeneralAbilityComp_VesperineLifeDrain>& type) {
    type.Class<GeneralAbilityComp_Base>("GeneralAbilityComp_VesperineLifeDrain");
    ENGINE_FIELDS(m_attackDuration, m_ticksPerSecond, m_damageToTowerHealRatio, m_towerVFXTransform,
                  m_towerParticleSystems);
}

void GeneralAbilityComp_VesperineLifeDrain::Init(HeroUnit& general) {
    GeneralAbilityComp_Base::Init(general);
    m_hasAttackStarted = false;
    m_attackTimer = Fixed::Zero;
    m_victims.clear();
    m_damageToTowerHealRatio = m_general->GetStatValueAsFixed(UnitStatType::HealAmount, m_damageToTowerHealRatio);
    // 300 damage over 3 seconds at 2 ticks a second makes 50 per tick, which 5 victims split into
    // 10 each. DrainsAnything keeps both divisors above 0.
    m_damagePerTick = DrainsAnything() ? m_general->AbilityDamage() / m_attackDuration / m_ticksPerSecond : Fixed();
    PresentDrain([](VesperineLifeDrain_View& view) { view.Init(); });
    FindTower();
}

void GeneralAbilityComp_VesperineLifeDrain::FindTower() {
    for (LockstepEntity* tower : m_general->EntityManager()->GetEntitiesOfType(engine::TypeInfo::Of<UnitTower>())) {
        if (tower->Player() != m_general->Player()) continue;
        m_tower = tower;
        break;
    }
    // A tower that is dead or inactive from the start counts as handled, so HandleTowerDeath does
    // not play its effects later.
    if (IsTowerStanding() && m_tower->sceneObject().IsActiveInHierarchy()) return;
    if (m_towerVFXTransform) m_towerVFXTransform->sceneObject().SetActive(false);
    m_tower.Clear();
    m_handledTowerDeath = true;
}

bool GeneralAbilityComp_VesperineLifeDrain::IsTowerStanding() const {
    return m_tower && !m_tower->AsUnit()->IsDead();
}

void GeneralAbilityComp_VesperineLifeDrain::OnImpactEvent() {
    UpdateVictimSet();
    m_general->TriggerCameraShakeBig();
    m_hasAttackStarted = true;
    m_attackTimer = m_attackDuration;
}

bool GeneralAbilityComp_VesperineLifeDrain::LockstepSimulate(Fixed timeStep) {
    GeneralAbilityComp_Base::LockstepSimulate(timeStep);  // for its timer: the drain decides when the use is over
    if (!m_hasAttackStarted) return false;
    // Refreshed before the ticks, because the number of victims divides the damage.
    UpdateVictimSet();
    if (DrainsAnything()) ApplyDamageTicks(timeStep);
    m_attackTimer -= timeStep;
    if (!m_handledTowerDeath && !IsTowerStanding()) HandleTowerDeath();
    PresentDrain([&](VesperineLifeDrain_View& view) {
        view.ProcessVictims(*m_general, static_cast<UnitTower*>(m_tower.Get()), m_victims);
    });
    return m_attackTimer <= 0;
}

void GeneralAbilityComp_VesperineLifeDrain::UpdateVictimSet() {
    std::erase_if(m_victims,
                  [](const Victim& victim) { return !victim.m_entityRef || !victim.m_entityRef->IsAlive(); });
    for (LockstepEntity* entity : m_general->EntityManager()->GetAllAttackables(m_general->TargetFactions())) {
        if (IsGeneralOrTower(*entity) || IsVictim(*entity)) continue;
        // The first tick comes 1 to 2 tick periods after joining, which at 2 ticks a second is 0.5
        // to 1 second. The random part keeps victims who join together from ticking in the same
        // frame. Those already listed keep their timers.
        m_victims.push_back({entity, Fixed::One + LockstepManager::Instance()->GameRNG().Range01()});
    }
}

bool GeneralAbilityComp_VesperineLifeDrain::IsVictim(const LockstepEntity& entity) const {
    return std::any_of(m_victims.begin(), m_victims.end(),
                       [&](const Victim& victim) { return victim.m_entityRef == &entity; });
}

void GeneralAbilityComp_VesperineLifeDrain::ApplyDamageTicks(Fixed dT) {
    for (Victim& victim : m_victims) {
        victim.m_tickTimer -= dT * m_ticksPerSecond;
        if (victim.m_tickTimer > 0) continue;
        // Adding a period instead of resetting keeps the overshoot: -0.2 becomes 0.8, so the
        // average rate holds.
        victim.m_tickTimer += Fixed::One;
        LockstepEntity* entity = victim.m_entityRef.Get();
        // Victims who died since the refresh stay in the list until the next one, so the shares do
        // not change within a frame.
        if (entity && entity->IsAlive()) DrainVictim(*entity);
    }
}

void GeneralAbilityComp_VesperineLifeDrain::DrainVictim(LockstepEntity& victim) {
    const LockstepAttackable& health = *LockstepAttackable::Of(victim);
    // Copied before the hit, since health refers to the live component. Healing follows the health
    // really lost, so a hit that takes nothing heals nobody.
    const Fixed healthBefore = health.CurrentHP();
    ApplyHit(victim, victim, m_damagePerTick / static_cast<int>(m_victims.size()));
    PresentDrain([&](VesperineLifeDrain_View& view) {
        const engine::Vec3 feet = victim.Position.Interpolated();
        view.SpawnImpactEffect(feet + engine::Vec3{0, health.CollisionHeight.FloatValue() / 2, 0});
    });
    const Fixed drained = healthBefore - health.CurrentHP();
    if (drained > 0) ApplyHeal(drained);
}

void GeneralAbilityComp_VesperineLifeDrain::ApplyHeal(Fixed damageDone) {
    const Fixed limit = HealLimit();
    if (m_tower && m_tower->IsAttackable()) {
        // With 10 drained and a ratio of 0.3, the tower gets 3 and the general at most 7. Negative
        // damage is what heals.
        const Fixed towerShare = damageDone * m_damageToTowerHealRatio;
        ApplyHit(*m_tower.Get(), *m_general, -towerShare);
        damageDone -= towerShare;
    }
    const Fixed room = limit - LockstepAttackable::Of(*m_general)->CurrentHP();
    // Without this test a general already above the limit would have negative room, and the
    // negated amount would hurt it.
    if (room > 0) ApplyHit(*m_general, *m_general, -Fixed::Min(damageDone, room));
}

Fixed GeneralAbilityComp_VesperineLifeDrain::HealLimit() const {
    const LockstepAttackable& health = *LockstepAttackable::Of(*m_general);
    const Fixed half(health.InitialHP() / 2);
    // The drain cannot lift the general across the middle of its health: with 1000 initially, 400
    // can rise to 499, while 500 can rise to 1000.
    return health.CurrentHP() < half ? half - 1 : half * 2;
}

void GeneralAbilityComp_VesperineLifeDrain::HandleTowerDeath() {
    m_handledTowerDeath = true;
    m_tower.Clear();
    Present([&] {
        if (m_towerVFXTransform) {
            if (auto* clips = m_towerVFXTransform->GetComponent<engine::ClipPlayer>()) clips->Play();
        }
        for (const engine::Ref<engine::ParticleSystem>& particles : m_towerParticleSystems) {
            if (particles) particles->Stop();
        }
    });
}

template <class Tell>
void GeneralAbilityComp_VesperineLifeDrain::PresentDrain(const Tell& tell) const {
    VesperineLifeDrain_View* view = GetComponent<VesperineLifeDrain_View>();
    if (view) Present([&] { tell(*view); });
}
