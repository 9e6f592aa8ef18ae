/*
 * Holds the shared base of hero abilities, active and passive. An active ability is set up afresh
 * by Init at each use, and ends when a derived kind sets the completed flag that the simulate
 * methods return. Animation events reach it by name and switch invincibility or shake the camera.
 * A passive one is an entity component that finds its hero once, in Init.
 */
#include "game/units/attacks/hero_ability_component_base.h"

#include "game/sim/host/battle_presentation.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/hero_unit.h"

const engine::EnumTable& EnumTableOf(HeroAbilityComponentBase::AbilityCategories) {
    // The names and numbers repeat the enum in the header, so a new category has to be added in
    // both places.
    static constexpr engine::EnumMember members[] = {{"None", 0}, {"MovesSelf", 1}, {"TEMPCATEGORY", 2}};
    static constexpr engine::EnumTable table{"AbilityCategories", members, true};
    return table;
}

void HeroAbilityComponentBase::Describe(engine::TypeBuilder<HeroAbilityComponentBase>& type) {
    type.Class<engine::Component>("HeroAbilityComponentBase");
    ENGINE_FIELDS(m_faceTarget, m_persistsAfterDeath, m_abilityCategories, m_hudTargetIsOwner);
}

void HeroAbilityComponentBase::Init(HeroUnit& hero) {
    m_hero = &hero;
    m_abilityDef = hero.HeroAbilityDef();
    // Both flags still hold the outcome of the previous use; left set, the ability would count as
    // finished on its first step.
    m_completed = false;
    m_abilityEffectStarted = false;
    m_stateSpeedModifier = hero.GetHeroAbilitySpeedModifier();
}

// An id that matches none of these does nothing here. Invincibility lasts beyond this call:
// nothing in this class ends it except the "invincible_off" event.
void HeroAbilityComponentBase::OnTriggerEvent(std::string_view id) {
    LockstepAttackable* attackable = LockstepAttackable::Of(*m_hero);
    if (id == "invincible_on" && attackable) attackable->SetInvincible(true);
    if (id == "invincible_off" && attackable) attackable->SetInvincible(false);
    // The size is captured by value, so the callback doesn't depend on this call's locals.
    const auto shake = [](CameraShake size) { Present([=](BattleShots& shots) { shots.ShakeActiveCamera(size); }); };
    if (id == "CameraShake_Big") shake(CameraShake::Big);
    if (id == "CameraShake_Medium") shake(CameraShake::Medium);
    if (id == "CameraShake_Small") shake(CameraShake::Small);
}

void HeroPassiveAbilityComponentBase::Describe(engine::TypeBuilder<HeroPassiveAbilityComponentBase>& type) {
    type.Class<ComponentBase>("HeroPassiveAbilityComponentBase");
}

void HeroPassiveAbilityComponentBase::Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef,
                                           FixedVec3 target, LockstepEntityManager* entityMgr, MatchPlayer* player,
                                           Fixed speedModifier) {
    ComponentBase::Init(entity, parentEntityRef, target, entityMgr, player, speedModifier);
    m_hero = m_unit ? m_unit->AsHero() : nullptr;
    // Failing here lets derived kinds use the hero without a null check; the message names the
    // component type and the object that carries it.
    if (!m_hero) throw engine::Error(std::string(Type().ShortName()) + " on \"" + sceneObject().Name() + "\": no hero");
}

void HealPassiveBase::Describe(engine::TypeBuilder<HealPassiveBase>& type) {
    type.Class<ComponentBase>("HealPassiveBase");
}
