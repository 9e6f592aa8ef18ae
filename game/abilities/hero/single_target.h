#pragma once

#include <concepts>

#include "game/sim/host/match_player.h"
#include "game/units/attacks/hero_ability_component_base.h"
#include "game/units/kinds/hero_unit.h"

// An ability that is aimed at one unit. Whoever places its card, player or computer, asks here which one it may be.
class IHeroAbilityCompTargetSingleUnitBase {
public:
    virtual ~IHeroAbilityCompTargetSingleUnitBase() = default;

    virtual bool FilterUnitTargetable(LockstepEntity& ent) const = 0;
    virtual EntityFactionSet GetTargetFactionSet() const = 0;
    virtual UnitSubTypes GetTargetSubTypes() const = 0;
};

// An ability whose card can only be placed on its own hero.
template <std::derived_from<HeroAbilityComponentBase> Ability>
class TargetingOwnHero : public Ability, public IHeroAbilityCompTargetSingleUnitBase {
public:
    // The card is placed before the first use.
    void OnCreated() override {
        Ability::OnCreated();
        if (!this->m_hero) this->m_hero = this->template GetComponent<HeroUnit>();
    }

    bool FilterUnitTargetable(LockstepEntity& ent) const override { return &ent == this->m_hero; }
    EntityFactionSet GetTargetFactionSet() const override { return this->m_hero->Player()->Factions(); }
    UnitSubTypes GetTargetSubTypes() const override { return this->m_hero->UnitSubtypes; }
};
