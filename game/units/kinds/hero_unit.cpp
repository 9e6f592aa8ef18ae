/*
 * Carries what heroes add to a unit: one ability, optional passive and healing components, and the
 * animation that goes with them. InitHeroAbility creates the record of a use, TriggerHeroAbility
 * stores the command's parameters in it, OnHeroAbilityStart begins the animation and
 * OnAbilityExecutionFinished marks the use as expired. While it is in progress, UpdateState_Alive
 * holds back the ordinary behaviour. The components are looked up in FindUnitComponents and may be
 * absent, so each use checks for them.
 */
#include "game/units/kinds/hero_unit.h"

#include "game/sim/entities/entity_manager.h"
#include "game/sim/host/battle_presentation.h"
#include "game/sim/host/match_player.h"
#include "game/units/attacks/hero_ability_component_base.h"

void HeroUnit::Describe(engine::TypeBuilder<HeroUnit>& type) {
    type.Class<UnitBase>("HeroUnit");
    type.Member("IsHeroAbilityTriggered", &HeroUnit::IsHeroAbilityTriggered);
}

// --- One use of the ability

HeroUnit::HeroAbility::HeroAbility(HeroUnit& hero, QM::QMDataObjectPtr definition, LockstepResourceBar* resourceBar)
    : m_heroAbilityDef(std::move(definition)), m_triggerAbilityAction(nullptr) {
    // A hero without actions keeps a null trigger action, which GetHeroAbilityAction then hands to
    // its callers.
    if (!hero.HasActions()) return;
    m_triggerAbilityAction = hero.Actions()->FindAction<LockstepAction_TriggerHeroAbility>();
    // The action is prepared only if the hero has both the action and a definition of the ability.
    if (m_triggerAbilityAction && m_heroAbilityDef) {
        m_triggerAbilityAction->Init(&hero, m_heroAbilityDef);
        m_triggerAbilityAction->InitHeroAbility(resourceBar, m_heroAbilityDef, hero.UnitId());
    }
    if (auto* burn = hero.Actions()->FindAction<LockstepAction_BurnHeroAbility>()) burn->Init(&hero);
}

void HeroUnit::HeroAbility::TriggerAbility(const LockstepActionParams& params) {
    // Only records the request; the animation waits for OnHeroAbilityStart.
    m_abilityState = AbilityState::Triggered;
    m_actionParms = params;
}

void HeroUnit::HeroAbility::OnAbilityExecutionFinished() {
    m_heroAbilityInProgress = false;
    m_abilityState = AbilityState::Expired;
}

// --- Steps of its life

void HeroUnit::PreInit() {
    UnitBase::PreInit();
    m_heroAbility.reset();  // one left in progress would hold the next hero still
}

void HeroUnit::FindUnitComponents() {
    UnitBase::FindUnitComponents();
    m_heroAbilityComp = GetComponent<HeroAbilityComponentBase>();
    m_heroPassiveAbilityComp = GetComponent<HeroPassiveAbilityComponentBase>();
    m_healComponent = GetComponent<HealPassiveBase>();
}

void HeroUnit::Init(LockstepEntity* parent, FixedVec3 target) {
    const QM::QMDataObjectPtr data = GetUnitDefinition() ? GetUnitDefinition()->UnitData() : nullptr;
    // Without a definition or its data the modifier is 1, which leaves the duration as it is.
    m_heroAbilityServerSpeedModifier = data ? data->GetFixed("heroAbilityStateSpeedModifier", Fixed::One) : Fixed::One;
    UnitBase::Init(parent, target);
    if (m_healComponent) {
        m_healComponent->Init(this, parent ? parent->Ref() : nullptr, target, EntityManager(), Player(), Fixed::One);
    }
    if (m_heroAbilityComp) m_heroAbilityComp->PassiveInit();
    // Remembered because SpawnVFX shows effects where the hero was placed, even after it has
    // moved.
    m_spawnPos = target;
}

void HeroUnit::ApplyUnitDefinition(const UnitDefinition* definition) {
    UnitBase::ApplyUnitDefinition(definition);
    if (m_healComponent) m_healComponent->ApplyUnitDefinition(definition);
}

void HeroUnit::LockstepSimulate(Fixed timeStep) {
    UnitBase::LockstepSimulate(timeStep);
    if (m_heroAbilityComp) m_heroAbilityComp->LockstepPassiveSimulate(timeStep);
    // A second time in this frame: the rates of healing heroes are tuned for it.
    if (m_healComponent) m_healComponent->LockstepSimulate(timeStep);
}

void HeroUnit::UpdateState_Alive(Fixed timeStep) {
    // During the ability the ordinary alive update is skipped, but the occupied tile is still kept
    // up to date.
    if (!IsHeroAbilityInProgress()) UnitBase::UpdateState_Alive(timeStep);
    UpdateCurrentlyOccupiedTile();
}

void HeroUnit::OnTimelineTriggerEvent(const AnimationEventTimeLineData& event) {
    UnitBase::OnTimelineTriggerEvent(event);
    if (m_heroPassiveAbilityComp) m_heroPassiveAbilityComp->OnTimelineTriggerEvent(event);
}

void HeroUnit::Freeze(FreezeStyle style) {
    UnitBase::Freeze(style);
    // Comes after the base call so that it sees the new state. The same call locks or unlocks the
    // card, which stays locked while the hero is frozen or confused.
    if (Player()) Player()->LockHeroAbilityCard(*this, BT_IsFrozen() || IsConfused);
}

// --- The ability

void HeroUnit::InitHeroAbility(QM::QMDataObjectPtr heroAbilityDef) {
    const LockstepEntity* deck = Player() ? Player()->DeckEntity() : nullptr;
    // Replaces any earlier record together with its state. Without a player or deck the resource
    // bar is null.
    m_heroAbility.emplace(*this, std::move(heroAbilityDef), deck ? deck->ResourceBar() : nullptr);
}

void HeroUnit::TriggerHeroAbility(const LockstepActionParams& params) {
    if (m_heroAbility) m_heroAbility->TriggerAbility(params);
}

int HeroUnit::OnHeroAbilityStart(Fixed /*animSpeedScale*/) {
    const int variant = SelectHeroAbilityAnimationVariant();
    if (engine::Animator* animator = GetAnimator()) {
        // The last use left this flag true, so it is cleared before the trigger; otherwise the
        // animator could leave the new ability at once.
        animator->SetBool("HeroAbilityExit", false);
        animator->SetTrigger("HeroAbility");
        animator->SetFloat("HeroAbilityMult", GetAnimationPlaybackSpeedMultiplier(Slot::HeroAbility));
    }
    if (m_heroAbility) m_heroAbility->OnHeroAbilityStart();
    QM::Messaging::Dispatch(Messages::OnAbilityStart, GetUnitDefinition());
    return variant;
}

int HeroUnit::SelectHeroAbilityAnimationVariant() {
    // Returns -1 if there is nothing to animate.
    if (!GetAnimator() || !GetAnimationMetaData()) return -1;
    const int variant = AssignRandomAnimationVariant("HeroAbility", Slot::HeroAbility);
    // The impact variant is chosen at the start as well, ready for OnHeroAbilityImpact, but only
    // the main variant is returned.
    AssignRandomAnimationVariant("HeroAbilityImpact");
    return variant;
}

void HeroUnit::OnHeroAbilityImpact() {
    if (engine::Animator* animator = GetAnimator()) animator->SetTrigger("HeroAbilityImpact");
}

void HeroUnit::OnAbilityExecutionFinished() {
    if (engine::Animator* animator = GetAnimator()) animator->SetBool("HeroAbilityExit", true);
    if (m_heroAbility) m_heroAbility->OnAbilityExecutionFinished();
}

Fixed HeroUnit::GetAbilityDuration() const {
    // Multiplied: abilities run on a time step that is multiplied, too.
    const AnimationSet* set = FindAnimationSet("HeroAbility");
    // A set of 2 seconds with a modifier of 1.5 lasts 3. Without an animation set the duration is
    // zero.
    return set ? set->Duration * m_heroAbilityServerSpeedModifier : Fixed::Zero;
}

LockstepAction_TriggerHeroAbility* HeroUnit::GetHeroAbilityAction() const {
    return m_heroAbility ? m_heroAbility->HeroAbilityLockstepAction() : nullptr;
}

LockstepEntity* HeroUnit::SpawnUnit(const std::string& unitId) {
    // The new unit appears where the hero stands now, not at its spawn position, and has the hero
    // as its parent.
    return EntityManager()->SpawnUnit(unitId, this, Position.Current());
}

void HeroUnit::SpawnVFX(const engine::SceneObject& effect) {
    Present([&](BattleLooks& looks) { looks.ShowEffect(effect, m_spawnPos.ToVector3()); });
}
