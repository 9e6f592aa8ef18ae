/*
 * Runs a general through its life: setup, ability charge, wounds and the looks that go with them.
 * A request for the ability takes three steps. OnAbilityTriggerAttempted queues a command and
 * spends the cost locally, SetGeneralAbilityPending spends it in the simulation when the command
 * arrives, and OnHeroAbilityStart empties the charge and lets the player ask again. The charge
 * stands still until OnAbilityExecutionFinished. Wounds come from comparing the health share with
 * that of the previous step, while OnUpdate only blends the animation.
 */
#include "game/units/kinds/general_unit.h"

#include <algorithm>

#include "engine/device/stored_settings.h"
#include "engine/fixed/lock_step_entity_hash.h"
#include "engine/time/clock.h"
#include "game/sim/commands/lockstep_manager.h"
#include "game/sim/entities/resource_bar.h"
#include "game/sim/host/battle_presentation.h"
#include "game/sim/host/match_host.h"
#include "game/sim/sync/lockstep_messages.h"
#include "game/units/attacks/hero_ability_component_base.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/spawning/arena_spawn_zone.h"
#include "game/units/spawning/general_troop_spawner.h"
#include "game/units/stats/unit_stats.h"
#include "game/units/targeting/ai_trigger.h"

void GeneralUnit::Describe(engine::TypeBuilder<GeneralUnit>& type) {
    type.Class<HeroUnit>("GeneralUnit");
    ENGINE_FIELDS(m_aiGeneralAbilityTriggerTemplate, m_generalTroopSpawner, m_emoteAttachTransform);
    type.Member("BT_GeneralAbilityPending", &GeneralUnit::BT_GeneralAbilityPending);
}

GeneralUnit::GeneralUnit() {
    m_pathfindingDestMode = PathFinderMode::FlowField;
}

// --- Steps of its life

void GeneralUnit::ApplyUnitDefinition(const UnitDefinition* definition) {
    // The definition must not be null, but its data may be: the ability then costs 1 and charges
    // in 5 seconds.
    HeroUnit::ApplyUnitDefinition(definition);
    const Fixed five = Fixed::CreateFromInt(5);
    const QM::QMDataObjectPtr data = definition->UnitData();
    m_abilityCost = data ? data->GetFixed("GeneralAbilityCost", Fixed::One) : Fixed::One;
    m_abilityTotalChargeTime = data ? data->GetFixed("GeneralAbilityChargeTime", five) : five;
    m_abilityDamage = GetStatValueAsFixed(UnitStatType::AbilityDamage, Fixed::One);
    m_cardSprite = UnitSource::Get().CardSprite(definition->UnitId());
}

// The order matters: the ability is set up and the damage override placed before the base Init,
// the health override after it, and the health share is read last of these.
void GeneralUnit::Init(LockstepEntity* parent, FixedVec3 target) {
    InitHeroAbility(HeroAbilityDef());
    const Fixed damage = MatchHost::Get().GeneralDamagePerHitOverride(Player()->IsLocalPlayer());
    if (damage > Fixed::Zero) OverrideGeneralDamagePerHit(damage);  // before its attack reads it, once a life
    HeroUnit::Init(parent, target);
    Player()->SetGeneralUnit(this);
    ApplyMatchOverrides();

    // A unit may be initialised again, so whatever the last life left in these fields is cleared.
    m_abilityPending = false;
    m_abilityBlockTriggerAttempts = false;
    m_abilityActive = false;
    m_abilityTimer = Fixed::Zero;
    m_abilityChargeTimer.Init(Fixed::Zero);
    m_abilityChargeEnabled = MatchHost::Get().GeneralAbilityTimersEnabled();
    m_currentWounds = 0;
    m_woundPointsAvailable = 1;
    // Read after the health override, so that the override itself is not taken for a wound or a
    // recovery in the first step.
    m_prevHealthPercent = LockstepAttackable::Of(*this)->GetHealthBarPercentageFixed();

    if (m_generalTroopSpawner) m_generalTroopSpawner->Init(*this);
    if (m_aiGeneralAbilityTriggerTemplate) {
        // The instance belongs to this unit, so one from an earlier Init is destroyed before it is
        // replaced.
        engine::Destroy(m_aiGeneralAbilityTriggerInstance.Get());
        m_aiGeneralAbilityTriggerInstance = engine::Instantiate(*m_aiGeneralAbilityTriggerTemplate);
        m_aiGeneralAbilityTriggerInstance->Init(*this);
        // The trigger looks at each faction but the general's own.
        m_aiGeneralAbilityTriggerInstance->SetInspectedFactionSet(
            EntityFactionSet::EverythingExcept(Player()->Faction()));
    }
    if (GetHeroAbilityComp()) GetHeroAbilityComp()->PreInit(*this);
}

// An override of zero or less means there is none, and the value from the unit's definition
// stands. The cooldown override is for the local player's general only.
void GeneralUnit::ApplyMatchOverrides() {
    const MatchHost& match = MatchHost::Get();
    const bool isLocal = Player()->IsLocalPlayer();
    const Fixed health = match.GeneralHealthOverride(isLocal);
    if (health > Fixed::Zero) OverrideGeneralInitialHealth(health, true);
    const Fixed cooldown = match.LocalGeneralAbilityCooldownOverride();
    if (isLocal && cooldown > Fixed::Zero) OverrideGeneralAbilityCooldown(cooldown);
}

void GeneralUnit::UpdateState_Spawn(Fixed /*timeStep*/) {
    // A general has no spawn phase to wait for: the first update in that state ends it.
    OnFinishSpawn();
}

void GeneralUnit::LockstepSimulate(Fixed timeStep) {
    // Comes before anything in this step changes the charge, because ChargeAbility compares Prev
    // with Current to find the step in which it fills.
    m_abilityChargeTimer.BeforeSimulate();
    HeroUnit::LockstepSimulate(timeStep);
    m_abilityChargeEnabled = MatchHost::Get().GeneralAbilityTimersEnabled();
    // A running ability counts its own time and does not charge. Before the intro has finished,
    // neither timer moves.
    if (m_abilityActive) {
        m_abilityTimer += timeStep;
    } else if (MatchHost::Get().HasIntroFinished()) {
        ChargeAbility(timeStep);
    }
    CountWounds();
    // Follows the base simulation, so a general that died in this step stops being a target in the
    // same step.
    if (IsDead() && IsTargetable()) SetIsTargetable(false);
    if (m_generalTroopSpawner) m_generalTroopSpawner->LockstepSimulate(timeStep);
}

void GeneralUnit::CalcHashForSyncCheck(LockStepEntityHash& hash) {
    HeroUnit::CalcHashForSyncCheck(hash);
    // Wounds, raw charge and wound points are folded into one number with XOR. They belong to the
    // simulation, so peers must agree on them; the blend time is left out because it follows each
    // device's own clock.
    hash.Add(m_currentWounds ^ m_abilityChargeTimer.Current.RawValue ^ m_woundPointsAvailable,
             EntitySyncHashID::GeneralUnit);
}

void GeneralUnit::OnDestroyed() {
    // Only the instance is destroyed; the template is content and stays.
    engine::Destroy(m_aiGeneralAbilityTriggerInstance.Get());
    HeroUnit::OnDestroyed();
}

// --- Wounds

void GeneralUnit::CountWounds() {
    // Each threshold crossed since the last call counts once. A fall from 0.6 to 0.5 is one wound,
    // since exactly half is no longer above half; a fall from 0.6 to 0 crosses both and makes two.
    // Healing from 0.4 to 0.7 takes one back.
    const Fixed health = LockstepAttackable::Of(*this)->GetHealthBarPercentageFixed();
    if (health == m_prevHealthPercent) return;
    for (const Fixed threshold : {Fixed::Zero, Fixed::Half}) {
        const bool wasAbove = m_prevHealthPercent > threshold;
        const bool isAbove = health > threshold;
        if (wasAbove == isAbove) continue;
        if (wasAbove) {
            TakeWound();
        } else {
            --m_currentWounds;
        }
        // The other way from where the blend has got to.
        const float now = engine::Clock::SinceStart();
        // Backdates the change so that a reversal needs only the time already blended. Wounded at
        // 10.0 and healed at 10.25, 0.5 of the 0.75 seconds were left, so the time becomes 9.75
        // and the way back takes 0.25 seconds.
        m_latestWoundChangeTime = now - std::max(0.0f, c_injuryBlendTime - (now - m_latestWoundChangeTime));
    }
    m_prevHealthPercent = health;
}

void GeneralUnit::TakeWound() {
    ++m_currentWounds;
    // The point is used up by the first wound and not returned by healing. Falling below half
    // again is therefore not announced a second time, while reaching the maximum of 2 is announced
    // whatever the points say.
    const bool isNew = m_woundPointsAvailable-- > 0 || m_currentWounds >= c_maxWounds;
    if (isNew) QM::Messaging::Dispatch(Messages::OnGeneralWounded, Player()->PlayerIdx(), m_currentWounds);
    // With these limits a wound at half shows the injury each time, and the announced final one
    // does not.
    if (!isNew || m_currentWounds <= c_woundInjureThreshold) ShowInjury();
}

void GeneralUnit::ShowInjury() {
    if (engine::Animator* animator = GetAnimator()) animator->SetTrigger("CriticalHit");
    TriggerCameraShakeBig();
}

void GeneralUnit::OnUpdate() {
    HeroUnit::OnUpdate();
    engine::Animator* animator = GetAnimator();
    const float elapsed = engine::Clock::SinceStart() - m_latestWoundChangeTime;
    // Once the blend time is over, the animator keeps the last value it was given.
    if (!animator || elapsed >= c_injuryBlendTime) return;
    const float injured = m_currentWounds == 0 ? 0.0f : 1.0f;
    // The value runs from 0 to 1 after a wound and from -1 to 0 after recovery. A reversal at one
    // third thus continues at minus one third, equally far from 0.
    animator->SetFloat("IdleInjureBlend", injured - 1 + std::clamp(elapsed / c_injuryBlendTime, 0.0f, 1.0f));
}

// --- The ability

void GeneralUnit::ChargeAbility(Fixed timeStep) {
    const Fixed total = m_abilityTotalChargeTime;
    Fixed& charge = m_abilityChargeTimer.Current;
    // With charging switched off the ability is full at once. Otherwise the charge stays between 0
    // and the total.
    charge = m_abilityChargeEnabled ? Fixed::Min(Fixed::Max(charge + timeStep, Fixed::Zero), total) : total;
    // Announces only the step that fills it: with a total of 5, going from 4.9 by 0.2 is capped at
    // 5 and dispatched, and the next step finds Prev at 5 and stays silent.
    if (charge >= total && m_abilityChargeTimer.Prev < total) {
        QM::Messaging::Dispatch(Messages::OnGeneralAbilityReady, Player()->IsLocalPlayer());
    }
}

LockstepResourceBar* GeneralUnit::OwnersResources() const {
    // Null if the player has no deck entity, so callers must check unless they already know that
    // the ability is ready.
    const LockstepEntity* deck = Player()->DeckEntity();
    return deck ? deck->ResourceBar() : nullptr;
}

bool GeneralUnit::OnAbilityTriggerAttempted() {
    // Readiness is judged by the local balance, so resources already promised to another command
    // cannot be spent twice.
    if (BT_IsFrozen() || m_abilityBlockTriggerAttempts || !GetHeroAbilityComp() || !IsAbilityReady(true)) return false;
    LockstepAction* action =
        HasActions() ? Actions()->FindAction(NetMessageLockstepCommand::HeroAbilityActionId) : nullptr;
    if (!action) return false;
    action->SetUnitId(UnitId());
    action->QueueCommand(FixedVec2::Zero);
    // The bar cannot be null here, as IsAbilityReady returns false without one.
    OwnersResources()->LocallyConsumeResources(m_abilityCost);
    // Stays set until OnHeroAbilityStart. The charge is still full until then, so a second tap
    // could otherwise queue the command again.
    m_abilityBlockTriggerAttempts = true;
    return true;
}

// Judged without pending spending: the client that asked has already taken the cost off its local
// balance and would otherwise refuse its own command.
void GeneralUnit::SetGeneralAbilityPending() {
    // The command comes from a peer, who may ask for anything.
    if (!GetHeroAbilityComp() || (LockstepManager::Instance()->MistrustsCommands() && !IsAbilityReady(false))) return;
    m_abilityPending = true;
    m_abilityTimer = Fixed::Zero;
    if (LockstepResourceBar* resources = OwnersResources()) resources->ConsumeResources(m_abilityCost);
}

int GeneralUnit::OnHeroAbilityStart(Fixed animSpeedScale) {
    const int variant = HeroUnit::OnHeroAbilityStart(animSpeedScale);
    QM::Messaging::Dispatch(Messages::OnRequestTriggerTutorial, "OnGeneralAbilityTriggered");
    ShowAbilityStart();
    m_abilityPending = false;
    m_abilityBlockTriggerAttempts = false;
    m_abilityActive = true;
    m_abilityTimer = Fixed::Zero;
    // Charging starts again from nothing, but only after the ability has finished, since
    // LockstepSimulate does not charge while it is active.
    m_abilityChargeTimer.Current = Fixed::Zero;
    return variant;
}

void GeneralUnit::ShowAbilityStart() {
    Present([&](BattlePresentation& view) {
        // The full sequence also needs a player who triggers the cameras; otherwise the plain
        // ability camera plays, though the emotes picker is still hidden.
        const bool showsSequence = ShouldShowGeneralAbilityRigSequence();
        if (showsSequence) view.HideEmotesPicker();
        if (showsSequence && Player()->TriggersGeneralAbilityCameras()) {
            BattleShots::Get().TriggerGeneralAbilitySequence();
        } else {
            BattleShots::Get().PlayGeneralAbilityCamera(*this);
        }
        if (Player()->IsLocalPlayer()) view.WarnOfGeneralAbility(*this);
    });
}

void GeneralUnit::OnAbilityExecutionFinished() {
    m_abilityActive = false;
    m_abilityTimer = Fixed::Zero;
    HeroUnit::OnAbilityExecutionFinished();
    LockstepAttackable::Of(*this)->SetInvincible(false);
    // Only the local player's use counts as having seen it, and only once it has run to its end.
    if (Player()->IsLocalPlayer()) engine::StoredSettings::SetInt(SeenKey(), 1);
}

std::string GeneralUnit::SeenKey() const {
    // Keyed by unit id, so each general has its own first time.
    return "GeneralAbilitySeen." + UnitId();
}

bool GeneralUnit::ShouldShowGeneralAbilityRigSequence() const {
    // A setting of 1 shows the sequence every time; otherwise it shows until this general's
    // ability is stored as seen.
    return engine::StoredSettings::GetInt("GeneralAbilityCamerasEnabled") == 1 ||
           engine::StoredSettings::GetInt(SeenKey()) == 0;
}

bool GeneralUnit::PlayerHasEnoughResourcesForAbility(bool useLocalResourceValue) const {
    const LockstepResourceBar* resources = OwnersResources();
    if (!resources) return false;
    const Fixed available =
        useLocalResourceValue ? resources->Available() : resources->AvailableIgnoringPendingSpending();
    return available >= m_abilityCost;
}

bool GeneralUnit::IsAbilityReady(bool useLocalResourceValue) const {
    return PlayerHasEnoughResourcesForAbility(useLocalResourceValue) && AbilityIsCharged();
}

Fixed GeneralUnit::AbilityChargePercent() const {
    // A total of zero counts as full, which also keeps the division below from dividing by zero. A
    // charge of 2.5 out of 5 gives 0.5.
    if (!m_abilityChargeEnabled || m_abilityTotalChargeTime <= Fixed::Zero) return Fixed::One;
    return m_abilityChargeTimer.Current / m_abilityTotalChargeTime;
}

Fixed GeneralUnit::AbilityChargeTimeRemaining() const {
    return m_abilityChargeEnabled ? m_abilityTotalChargeTime - m_abilityChargeTimer.Current : Fixed::Zero;
}

float GeneralUnit::AbilityChargeTimeRemainingInterpolated() const {
    // Uses the interpolated charge, so that a countdown on screen moves smoothly between
    // simulation steps.
    return m_abilityChargeEnabled ? m_abilityTotalChargeTime.FloatValue() - m_abilityChargeTimer.Interpolated() : 0;
}

bool GeneralUnit::IsAIAbilityTriggerSatisfied() const {
    return m_aiGeneralAbilityTriggerInstance && m_aiGeneralAbilityTriggerInstance->IsTriggerSatisfied();
}

// --- What a match or developer changes

void GeneralUnit::OverrideGeneralCurrentHealth(Fixed health) {
    LockstepAttackable::Of(*this)->SetCurrentHealth(health);
}

void GeneralUnit::OverrideGeneralInitialHealth(Fixed health, bool setCurrent) {
    LockstepAttackable::Of(*this)->SetInitialHealth(health, setCurrent);
}

void GeneralUnit::OverrideGeneralDamagePerHit(Fixed damage) {
    // Takes effect only if the stats are UnitStats; with another kind the damage stays as it was.
    if (auto* stats = dynamic_cast<UnitStats*>(Stats())) stats->SetStatOverride("behaviourAttack.damagePerHit", damage);
}

void GeneralUnit::ApplyRiftdoorSpawnParams(ArenaSpawnZone& spawnZone) const {
    if (!m_generalTroopSpawner) return;
    spawnZone.SetSpawnParams(m_generalTroopSpawner->RiftdoorSpawnUnit(), m_generalTroopSpawner->RiftdoorSpawnCount(),
                             m_generalTroopSpawner->RiftdoorSpawnInterval());
}

FixedVec3 GeneralUnit::GetWeaponPositionOnGeneral(int /*weaponSlot*/) const {
    // The slot makes no difference: each weapon gets the same point, 6 above the simulated
    // position.
    return Position.Current() + FixedVec3::Up * 6;
}

engine::Vec3 GeneralUnit::EmotePosition() const {
    if (m_emoteAttachTransform) return m_emoteAttachTransform->Position();
    // Without an attach transform, the emote sits at the height of the health bar.
    return transform().Position() + engine::Vec3{0, LockstepAttackable::Of(*this)->GetHUDBarHeight(), 0};
}

// --- Tapping it

void ArenaObjectSelector::Describe(engine::TypeBuilder<ArenaObjectSelector>& type) {
    type.Class<engine::Component>("ArenaObjectSelector");
}

void GeneralArenaObjectSelector::Describe(engine::TypeBuilder<GeneralArenaObjectSelector>& type) {
    type.Class<ArenaObjectSelector>("GeneralArenaObjectSelector");
}

bool GeneralArenaObjectSelector::OnSelected() {
    GeneralUnit* general = GetComponent<GeneralUnit>();
    const bool isOwn = general && general->Player() && general->Player()->IsLocalPlayer();
    // The attempt comes last because it queues the command and spends the cost; the other
    // conditions must hold before it is made.
    if (!isOwn || !MatchHost::Get().GeneralAbilityEnabled() || !general->OnAbilityTriggerAttempted()) return false;
    QM::Messaging::Dispatch(Messages::OnRequestTriggerTutorial, "GeneralAbilityTriggered");  // as the button does
    return true;
}

void AITrigger::Describe(engine::TypeBuilder<AITrigger>& type) {
    type.Class<engine::Asset>("AITrigger");
}
