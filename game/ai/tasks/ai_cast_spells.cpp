/*
 * Scores spells by whom they would meet and picks card and place from that score. Both tasks go
 * through BestAim, which gathers targets with their expected places, tries points on and between
 * them and divides the worth met by the spell's cost. ChooseSpell compares the hand's spells and
 * writes the winner to the shared record; AimSpell later reads that card back and renews only the
 * position. Worth is thus a ratio: 1 means that the spell meets as much as it costs.
 */
#include "game/ai/tasks/ai_cast_spells.h"

#include <algorithm>
#include <cmath>

#include "engine/objects/scene_object.h"
#include "game/match/flow/game_manager.h"
#include "game/match/surroundings/match_units.h"
#include "game/sim/commands/lockstep_manager.h"
#include "game/sim/entities/entity_manager.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/unit_base.h"
#include "game/units/movement/base.h"
#include "game/units/targeting/targeting_component.h"

using engine::BehaviourStatus;
using HandSlot = PlayerDeck::CardSlot;

namespace {

// The field on which a spell works, around its middle and along the arena.
class SpellField {
public:
    // A zone with a positive radius makes the field a circle. Otherwise it is a rectangle from the
    // action's targeting, halved because distances are taken from the middle.
    explicit SpellField(const HandSlot& spell) {
        const ActionTargeting& targeting = spell.CurrentAction()->Targeting();
        const QM::QMDataObjectPtr& zone = spell.GetUnitDefinition()->TargetZoneDef();
        const Fixed radius = zone ? zone->GetFixed("areaRadius") : Fixed::Zero;
        m_isRound = radius > Fixed::Zero;
        m_across = m_isRound ? radius.FloatValue() : targeting.m_targetWidth.FloatValue() / 2;
        m_along = m_isRound ? m_across : targeting.m_targetHeight.FloatValue() / 2;
    }

    // Whoever stands near the edge may have left before the spell works.
    float ChanceToMeet(engine::Vec2 fromMiddle) const {
        constexpr float c_atTheEdge = 0.6f;
        // Both shapes are scaled so that 1 is the edge. In a rectangle reaching 2 across and 4
        // along, somebody 1 across and 3 along is at 0.5 and 0.75; the larger counts, and the
        // chance is 1 - 0.4 * 0.75 = 0.7. Beyond the edge it is 0.
        const float x = std::abs(fromMiddle.x) / m_across, y = std::abs(fromMiddle.y) / m_along;
        const float distance = m_isRound ? std::hypot(x, y) : std::max(x, y);
        return distance > 1 ? 0 : engine::Lerp(1, c_atTheEdge, distance);
    }

private:
    bool m_isRound;
    float m_across, m_along;
};

// Where it will be when the spell works.
engine::Vec2 PlaceSoon(const UnitBase& unit) {
    constexpr float c_secondsUntilItWorks = 0.8f;
    const MoveComponentBase* movement = unit.MoveComponent();
    const engine::Vec2 place = unit.Position.Current().xz().ToVector2();
    if (!movement || !movement->IsMoving()) return place;
    // The unit is taken to keep its heading and speed: at speed 2 it is expected 1.6 further on.
    const FixedVec3 velocity = FixedVec3::FromXZAngle(unit.Orientation.Current()) * movement->GetMovementSpeed();
    return place + engine::Vec2(velocity.xz().ToVector2()) * c_secondsUntilItWorks;
}

}  // namespace

void BT_Corvane_AI_AbstractSpellCaster::Describe(engine::TypeBuilder<BT_Corvane_AI_AbstractSpellCaster>& type) {
    type.Class<BT_Corvane_AI_BaseState>("BT_Corvane_AI_AbstractSpellCaster");
}

bool BT_Corvane_AI_AbstractSpellCaster::IsSpell(const HandSlot& card) {
    // TargetsOf reads the AI data without asking, so a spell that has none must be turned away
    // here.
    return card.CardUnitType() == UnitDefinition::UnitType::Spell && card.AIData();
}

bool BT_Corvane_AI_AbstractSpellCaster::HasOtherCards() const {
    // An empty hand also counts as having no other cards.
    return !std::ranges::all_of(CardsInHand(), [](const HandSlot* card) { return IsSpell(*card); });
}

// Heroes and troops whom the spell can meet, each worth what it can take from them or give back.
std::vector<BT_Corvane_AI_AbstractSpellCaster::Target> BT_Corvane_AI_AbstractSpellCaster::TargetsOf(
    const HandSlot& spell) const {
    constexpr float c_most = 2.2f, c_healthOfTheMost = 150;
    const bool heals = Contains(spell.AIData()->AbilityCategories(), AICategory::Heals);
    const EntityFactionSet factions = heals ? Bot().Factions() : EntityFactionSet::EverythingExcept(Bot().Faction());
    const engine::SceneObject* const original =
        GameManager::Instance()->GetUnitLoader()->GetUnitTemplate(spell.GetUnitDefinition()->UnitId());
    // Without a template or a targeting component there is no filter, and units of every subtype
    // count.
    const auto* const filter = original ? original->GetComponent<TargetingComponent>() : nullptr;
    std::vector<Target> targets;
    for (const LockstepEntity* entity : LockstepManager::Instance()->EntityManager()->GetAllAttackables(factions)) {
        const UnitBase* unit = entity->AsUnit();
        const UnitDefinition& kind = *entity->GetUnitDefinition();
        if (!unit || kind.IsGeneral() || kind.IsStructure()) continue;
        if (filter && !LockstepEntityManager::SubtypeMatchesMask(entity->UnitSubtypes, filter->GetTargetSubTypes()))
            continue;
        const LockstepAttackable& body = *LockstepAttackable::Of(*entity);
        const float health = body.CurrentHP().FloatValue();
        // A healing spell is worth the health that is missing, any other the health that is left.
        // Who has nothing to heal comes out at 0 and is no target.
        const float matters = heals ? static_cast<float>(body.InitialHP()) - health : health;
        // Worth grows with health up to a cap: 75 points give 75 / 150 * 2.2 = 1.1, and anything
        // from 150 up gives 2.2.
        if (matters > 0) targets.push_back({PlaceSoon(*unit), std::min(matters / c_healthOfTheMost, 1.0f) * c_most});
    }
    return targets;
}

// The best place lies on somebody or between two.
BT_Corvane_AI_AbstractSpellCaster::Aim BT_Corvane_AI_AbstractSpellCaster::BestAim(const HandSlot& spell) const {
    const SpellField field(spell);
    const std::vector<Target> targets = TargetsOf(spell);
    // The floor also keeps the division by the price defined for free cards.
    const float price = std::max(spell.CurrentAction()->Cost().FloatValue(), 1.0f);  // the gate's cards cost nothing
    Aim best;
    for (std::size_t one = 0; one < targets.size(); ++one) {
        // Running up to and including `one` pairs each target with itself, which tries its own
        // place, and takes every pair once. Three targets give six places, and each place is
        // scored against all targets, so the work grows with the cube of their number.
        for (std::size_t other = 0; other <= one; ++other) {
            const engine::Vec2 middle = (targets[one].place + targets[other].place) * 0.5f;
            float worth = 0;
            // Two targets worth 2.2 each, both halfway to the edge, add up to 2 * 2.2 * 0.8 =
            // 3.52; at a price of 3 that is about 1.17.
            for (const Target& target : targets) worth += target.worth * field.ChanceToMeet(target.place - middle);
            // Only a strictly better place replaces the best, so the first among equals stays.
            // Without targets the worth remains 0, which both callers take as no aim at all.
            if (worth / price <= best.worth) continue;
            best = {FixedVec3::CreateFromFloat(engine::Vec3{middle.x, 0, middle.y}), worth / price};
        }
    }
    return best;
}

// --- Choosing

void BT_Corvane_AI_ChooseSpell::Describe(engine::TypeBuilder<BT_Corvane_AI_ChooseSpell>& type) {
    type.Class<BT_Corvane_AI_AbstractSpellCaster>("BT_Corvane_AI_ChooseSpell");
}

BehaviourStatus BT_Corvane_AI_ChooseSpell::OnUpdated() {
    constexpr int c_mostToSaveUp = 2;
    // Who has plenty casts sooner: a full bar grows no more.
    constexpr int c_plenty = 8;
    constexpr float c_leastWorth = 1, c_leastWorthWithPlenty = 0.6f;
    const Fixed available = Bot().Deck()->ResourceBar()->Available();
    Aim best;
    HandSlot* chosen = nullptr;
    for (HandSlot* card : CardsInHand()) {
        // With 3 resources available, spells costing up to 5 are considered; dearer ones would
        // block the opponent for too long.
        if (!IsSpell(*card) || card->CurrentAction()->Cost() > available + Fixed(c_mostToSaveUp)) continue;
        const Aim aim = BestAim(*card);
        // The best worth begins at 0, so a spell that meets nobody is never chosen.
        if (aim.worth <= best.worth) continue;
        best = aim;
        chosen = card;
    }
    const float least = available >= Fixed(c_plenty) ? c_leastWorthWithPlenty : c_leastWorth;
    // With 8 resources 0.6 is enough, with 7 it takes 1. A hand of nothing but spells skips this
    // bar and casts at any worth above 0.
    if (!chosen || (HasOtherCards() && best.worth < least)) return BehaviourStatus::Failure;
    SharedData().m_chosenCards = {{chosen, FixedVec2()}};
    SharedData().m_chosenPosition = best.position;
    return BehaviourStatus::Success;
}

void BT_Corvane_AI_AimSpell::Describe(engine::TypeBuilder<BT_Corvane_AI_AimSpell>& type) {
    type.Class<BT_Corvane_AI_AbstractSpellCaster>("BT_Corvane_AI_AimSpell");
}

BehaviourStatus BT_Corvane_AI_AimSpell::OnUpdated() {
    constexpr float c_leastWorth = 0.5f;  // for who has saved up for it
    const std::vector<BTAIData::CardWithPosition>& chosen = SharedData().m_chosenCards;
    // Success leaves the chosen position as it is, so troops, abilities and combos go through
    // untouched.
    if (chosen.size() != 1 || !IsSpell(*chosen.front().card)) return BehaviourStatus::Success;
    const Aim aim = BestAim(*chosen.front().card);
    // The bar is lower than at the choice: a spell picked at 1 is still cast at 0.5 after its
    // targets have scattered. On failure the shared record keeps the old card and position.
    if (aim.worth <= 0 || (HasOtherCards() && aim.worth < c_leastWorth)) return BehaviourStatus::Failure;
    SharedData().m_chosenPosition = aim.position;
    return BehaviourStatus::Success;
}
