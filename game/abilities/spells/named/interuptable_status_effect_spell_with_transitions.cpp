/*
 * Holds a single unit with a status effect and follows it over the ground. The target comes from
 * AssignTarget, called from outside or by Init when the spell looks for one itself; that applies
 * the effect, starts the repeated one and fits the visuals to the unit. From then on
 * LockstepSimulate ticks and follows, while the state handlers watch for a hero who breaks free.
 * Every way of letting go ends in ReleaseTarget, and an empty m_targetUnit means that nothing is
 * held.
 */
#include "game/abilities/spells/named/interuptable_status_effect_spell_with_transitions.h"

#include <algorithm>

#include "game/abilities/zones/target_zone.h"
#include "game/sim/host/battle_presentation.h"
#include "game/units/attacks/hero_ability_component_base.h"
#include "game/units/kinds/hero_unit.h"
#include "game/units/movement/lockstep_collider.h"

using HoldingSpell = InteruptableStatusEffect_SpellWithTransitions;

void HoldingSpell::ScalingData::Describe(engine::TypeBuilder<ScalingData>& type) {
    type.Record("ScalingData");
    ENGINE_FIELDS(MinUnitSize, MinMass, ScaleOfSceneObject);
}

void HoldingSpell::Describe(engine::TypeBuilder<HoldingSpell>& type) {
    type.Class<SpellWithTransitions>("InteruptableStatusEffect_SpellWithTransitions");
    ENGINE_FIELDS(m_moveWithTarget, m_statusEffectToApply, m_useMultiApplyStatusEffect, m_statusEffectToMultiApply,
                  m_assignTargetAutomatically, m_targetZoneForAutoAssign, m_scaleWithTarget, m_objectsToScale,
                  m_scaleData);
}

// --- Taking hold

void HoldingSpell::Init(LockstepEntity* parent, FixedVec3 target) {
    // What an earlier cast left is dropped before the base Init runs, and before a new target can
    // be assigned below.
    m_targetUnit.Clear();
    m_tickInstance.reset();
    m_spellInterrupted = false;
    m_moveWithTarget = true;
    SpellWithTransitions::Init(parent, target);
    if (!m_assignTargetAutomatically) return;
    if (UnitBase* const nearest = FindNearestTarget()) AssignTarget(nearest);
}

UnitBase* HoldingSpell::FindNearestTarget() {
    m_targetZoneForAutoAssign->Init(GetUnitDefinition(), Ref());
    UnitBase* nearest = nullptr;
    Fixed nearestSquared;
    for (LockstepEntity* entity : m_targetZoneForAutoAssign->GetTargetEntities()) {
        UnitBase* const unit = entity->AsUnit();
        if (!unit) continue;
        const Fixed squared = (unit->Position.Current() - Position.Current()).MagnitudeSquaredXZ();
        // Squared distances are enough for comparing. On a tie the earlier unit stays: of the
        // squares 9, 4 and 4 the second one wins.
        if (nearest && squared >= nearestSquared) continue;
        nearest = unit;
        nearestSquared = squared;
    }
    return nearest;
}

void HoldingSpell::AssignTarget(UnitBase* target) {
    m_targetUnit = target;
    if (!target) return;
    if (StatusEffectData* const data = StatusEffectCollection::DataForType(m_statusEffectToApply)) {
        // The effect lasts as long as the hold can: a transition in of 0.5 and an active time of 3
        // give 3.5. The spell passes itself as the source, by which ReleaseTarget later picks out
        // its own effect.
        target->GetStatusEffectManager()->AddStatusEffect(*data, Fixed::Zero, ActiveDuration() + TransitionInDuration(),
                                                          GetStatValueAsFixed(data->m_valueData.TickRateStatType), true,
                                                          this);
    }
    if (m_useMultiApplyStatusEffect) StartMultiApply();
    if (m_scaleWithTarget) Present([&] { ScaleWithTarget(*target); });
}

void HoldingSpell::StartMultiApply() {
    StatusEffectData* const data = StatusEffectCollection::DataForType(m_statusEffectToMultiApply);
    if (!data) return;
    const StatusEffectStrength strength = StatusEffectStrength::Of(*this, *data);
    // Data and strength are fixed when the hold starts, but the unit is looked up at each tick.
    // The instance may therefore be stepped only while there is a target, which LockstepSimulate
    // checks first.
    m_tickInstance.emplace(strength.tickRate, [this, data, strength] {
        m_targetUnit->AsUnit()->GetStatusEffectManager()->AddStatusEffect(*data, strength, this);
    });
}

void HoldingSpell::ScaleWithTarget(const UnitBase& target) {
    const LockstepCollider* const body = LockstepCollider::Of(target);
    if (!body || m_scaleData.empty()) return;
    const Fixed height = body->CollisionHeight;
    const Fixed radius = body->CollisionRadius;
    // A body wider than it is high counts by the geometric mean: height 1 and radius 4 give a size
    // of 2, not 1.
    const Fixed size = height < radius ? Fixed::Sqrt(height * radius) : height;
    // The first entry that fits by size or by mass wins, so the content has to list the largest
    // first. With minimum sizes 3, 2 and 1 and masses out of reach, a unit of 2.5 gets the second;
    // one that fits none gets the last.
    const auto fitting = std::find_if(m_scaleData.begin(), m_scaleData.end(), [&](const ScalingData& scale) {
        return scale.MinUnitSize <= size || scale.MinMass <= body->Mass;
    });
    const ScalingData& scale = fitting == m_scaleData.end() ? m_scaleData.back() : *fitting;
    for (const engine::Ref<engine::Transform>& object : m_objectsToScale) {
        if (object) object->SetLocalScale(scale.ScaleOfSceneObject);
    }
}

// --- Holding

void HoldingSpell::LockstepSimulate(Fixed timeStep) {
    SpellWithTransitions::LockstepSimulate(timeStep);
    // Looked up after the base step, so that a unit let go of during it is neither ticked nor
    // followed.
    const UnitBase* const target = m_targetUnit ? m_targetUnit->AsUnit() : nullptr;
    if (!target) return;
    if (target->IsDead()) {
        StopAbilityEarly();
    } else if (m_tickInstance) {
        m_tickInstance->LockstepSimulate(timeStep);
    }
    if (!m_moveWithTarget) return;
    const FixedVec3 place = target->Position.Current();
    // Height is dropped, so the spell stays on the ground even if its target is lifted.
    Position.SetCurrent(FixedVec3(place.x, Fixed::Zero, place.z));
}

void HoldingSpell::State_TransitionIn() {
    CheckForInterruption();
}

void HoldingSpell::State_Active() {
    CheckForInterruption();
}

void HoldingSpell::CheckForInterruption() {
    // Units that aren't heroes give null here and so can't break free.
    HeroUnit* const hero = m_targetUnit ? m_targetUnit->AsUnit()->AsHero() : nullptr;
    if (m_spellInterrupted || !hero || !hero->IsHeroAbilityTriggered() || !hero->GetHeroAbilityComp()) return;
    using Categories = HeroAbilityComponentBase::AbilityCategories;
    const auto categories = static_cast<std::int32_t>(hero->GetHeroAbilityComp()->GetAbilityCategories());
    // The categories are bit flags, so an ability that moves its hero and does other things as
    // well still counts.
    if (categories & static_cast<std::int32_t>(Categories::MovesSelf)) StopAbilityEarly();
}

// --- Letting go

void HoldingSpell::StopAbilityEarly() {
    const bool isEnding = GetSpellState() == SpellState::TransitionOut || GetSpellState() == SpellState::Outro;
    // A spell that is already ending has no hold left to cut short, and the early end is shown
    // through the effect's outro.
    if (isEnding || !VFX()) return;
    // The spell stays where it let go. Its state isn't changed here, so the transition out still
    // comes and calls ReleaseTarget again, which then finds no unit.
    m_moveWithTarget = false;
    m_spellInterrupted = true;
    Present([&] { VFX()->SkipToOutro(); });
    ReleaseTarget();
}

void HoldingSpell::OnSpellStateChange_TransitionOut() {
    SpellWithTransitions::OnSpellStateChange_TransitionOut();
    ReleaseTarget();
}

// What is applied again and again runs out by itself.
void HoldingSpell::ReleaseTarget() {
    if (m_targetUnit) {
        m_targetUnit->AsUnit()->GetStatusEffectManager()->RemoveStatusEffect(StatusEffectType::Rooted, *this);
    }
    m_targetUnit.Clear();
}
