#include "game/ai/tasks/ai_play_cards.h"

#include <algorithm>
#include <set>

#include "game/abilities/hero/single_target.h"
#include "game/ai/opponent/ai_definition.h"
#include "game/ai/tasks/battle_time.h"
#include "game/match/arena/arena.h"
#include "game/match/flow/game_manager.h"
#include "game/match/territory/territory_grid.h"
#include "game/units/kinds/general_unit.h"

using engine::BehaviourStatus;
using HandSlot = PlayerDeck::CardSlot;

// --- Waiting

void BT_Corvane_AI_WaitForResources::Describe(engine::TypeBuilder<BT_Corvane_AI_WaitForResources>& type) {
    type.Class<BT_Corvane_AI_BaseState>("BT_Corvane_AI_WaitForResources");
}

void BT_Corvane_AI_WaitForResources::OnStarted() {
    BT_Corvane_AI_BaseState::OnStarted();
    m_requiredResource = Fixed::Zero;
    m_pendingHeroAbilityCards.clear();
    std::set<std::string> seen;  // a hero's card can stand for its ability, too, which will cost something later
    for (const BTAIData::CardWithPosition& entry : SharedData().m_chosenCards) {
        const LockstepAction* action = entry.card->CurrentAction();
        if (!action || !seen.insert(action->ActionId()).second) continue;
        m_requiredResource += action->Cost();
        if (entry.card->IsHeroAbility()) m_pendingHeroAbilityCards.push_back(entry.card);
    }
}

BehaviourStatus BT_Corvane_AI_WaitForResources::OnUpdated() {
    if (!std::ranges::all_of(m_pendingHeroAbilityCards, &HandSlot::IsHeroAbility)) return BehaviourStatus::Failure;
    const bool canPay = Bot().Deck()->ResourceBar()->Available() >= m_requiredResource;
    return canPay ? BehaviourStatus::Success : BehaviourStatus::Running;
}

// --- Playing

void BT_Corvane_AI_PlayCards::Describe(engine::TypeBuilder<BT_Corvane_AI_PlayCards>& type) {
    type.Class<BT_Corvane_AI_BaseState>("BT_Corvane_AI_PlayCards");
}

void BT_Corvane_AI_PlayCards::OnStarted() {
    BT_Corvane_AI_BaseState::OnStarted();
    m_cards = SharedData().m_chosenCards;
    m_unconstrainedSpawnPosition = SharedData().m_chosenPosition;
    m_chosenCardsIndex = -1;
    m_requestNextCardTimer = 0;
    m_finalCardPlayed = m_cards.empty();
}

BehaviourStatus BT_Corvane_AI_PlayCards::OnUpdated() {
    if (m_requestNextCardTimer > 0 && !m_finalCardPlayed) {
        m_requestNextCardTimer -= BattleDeltaTime();
        return BehaviourStatus::Running;
    }
    const auto current = static_cast<std::size_t>(m_chosenCardsIndex);
    if (m_chosenCardsIndex >= 0 && m_cards[current].card->ActionPending()) return BehaviourStatus::Running;
    if (m_finalCardPlayed) return BehaviourStatus::Success;

    const auto next = static_cast<std::size_t>(++m_chosenCardsIndex);
    if (m_cards[next].card->IsEmpty()) return BehaviourStatus::Success;  // what was to follow is dropped
    m_finalCardPlayed = RequestCard(next);
    m_requestNextCardTimer = m_ai->AIDef().GetRandomDeployCardInterval();
    return BehaviourStatus::Running;
}

bool BT_Corvane_AI_PlayCards::RequestCard(std::size_t index) {
    HandSlot& card = *m_cards[index].card;
    const std::optional<FixedVec3> position = PositionFor(card, DesiredPosition(m_cards[index].positionOffset));
    if (position && Bot().Deck()->RequestPlayCard(card, *position)) {
        m_ai->WriteModuleLogMessage((card.IsHeroAbility() ? "uses the ability of " : "plays ") +
                                    card.SpawnAction()->UnitId() + " at " + position->x.ToString() + ", " +
                                    position->z.ToString());
    }
    return index + 1 >= m_cards.size();
}

// --- Where

FixedVec3 BT_Corvane_AI_PlayCards::DesiredPosition(FixedVec2 offset) const {
    const FixedVec2 flow =
        MatchHost::Get().GetEnvGrid()->SampleFlowField(m_unconstrainedSpawnPosition, Bot().PlayDirection());
    const Fixed heading = Fixed::WrapAngle(flow.ToXZAngle() + offset.ToXZAngle());
    return m_unconstrainedSpawnPosition + FixedVec3::FromXZAngle(heading) * offset.Magnitude();
}

// None: this card can't be played for what was intended.
std::optional<FixedVec3> BT_Corvane_AI_PlayCards::PositionFor(const HandSlot& card, FixedVec3 desired) const {
    HeroUnit* hero = card.Hero();
    switch (card.CurrentAction()->Targeting().m_targetArea) {
        case LockstepActionArea::Territory:
            return WalkBackIntoTerritory(desired);
        case LockstepActionArea::AroundHero:
            if (card.IsHeroAbility() && !card.AbilityIsInRange(desired)) return std::nullopt;
            return desired;
        case LockstepActionArea::OnUnit:
            return hero ? PositionOfUnit(card, *hero, desired) : desired;
        case LockstepActionArea::NearFriendlyUnit:
            return hero ? PositionNearFriend(*hero, desired) : desired;
        default:
            return desired;
    }
}

FixedVec3 BT_Corvane_AI_PlayCards::WalkBackIntoTerritory(FixedVec3 desired) const {
    const TerritoryGrid& grid = *GameManager::Instance()->GetArena()->GetTerritoryGrid();
    const TerritoryGrid::TerritoryInfo& territory = grid.GetTerritoryInfo(Bot());
    const GeneralUnit* general = Bot().GetGeneralUnit();
    FixedVec3 point = desired;
    for (int test = 0; test < c_maxWalkbackIterations; ++test) {
        if (grid.IsPointInTerritory({point.x.FloatValue(), point.z.FloatValue()}, territory)) return point;
        const FixedVec3 home = general ? (general->Position.Current() - point).Normalized() : FixedVec3();
        point = MatchHost::Get().GetEnvGrid()->WalkAlongFlowField(point, Fixed(c_walkbackStepDistance), home,
                                                                  -Bot().PlayDirection(), 1);
    }
    return desired;  // the deck decides
}

std::optional<FixedVec3> BT_Corvane_AI_PlayCards::PositionOfUnit(const HandSlot& card, HeroUnit& hero,
                                                                 FixedVec3 desired) const {
    LockstepEntityManager::ClosestQuery query;
    query.pos = desired;
    query.maxRange = Fixed(250);
    query.maxRangeFromOrigin = card.CurrentAction()->Targeting().m_targetAreaRadius;
    query.origin = hero.Position.Current();
    const HeroAbilityComponentBase* ability = hero.GetHeroAbilityComp();
    if (!ability || !ability->HudTargetIsOwner()) query.exclude = {&hero};
    if (const auto* aimed = dynamic_cast<const IHeroAbilityCompTargetSingleUnitBase*>(ability)) {
        query.factions = aimed->GetTargetFactionSet();
        query.targetSubTypes = aimed->GetTargetSubTypes();
        query.filter = [=](LockstepEntity& unit) { return aimed->FilterUnitTargetable(unit); };
    }
    const LockstepEntity* target = hero.EntityManager()->GetClosestAttackable(query);
    if (!target) return std::nullopt;
    return target->Position.Current();
}

// The ability works along the line from the friend to the position, which has to lead past the hero.
std::optional<FixedVec3> BT_Corvane_AI_PlayCards::PositionNearFriend(HeroUnit& hero, FixedVec3 desired) const {
    using UnitType = UnitDefinition::UnitType;
    LockstepEntityManager::ClosestQuery query;
    query.pos = desired;
    query.maxRange = Fixed(250);
    query.factions = Bot().Factions();
    query.exclude = {&hero};
    query.typeFilterMask = static_cast<std::int32_t>(UnitType::Hero) | static_cast<std::int32_t>(UnitType::Structure);
    const LockstepEntity* found = hero.EntityManager()->GetClosestAttackable(query);
    if (!found) return std::nullopt;

    const Fixed size = hero.GetHeroAbility()->GetAbilityDef()->GetFixed("targetSize", Fixed::Zero);
    const FixedVec3 friendPosition = found->Position.Current();
    const FixedVec2 toHero = (hero.Position.Current() - friendPosition).xz();
    const FixedVec2 toDesired = (desired - friendPosition).xz();
    if (toHero.Magnitude() <= size || toDesired == FixedVec2()) return std::nullopt;
    const FixedVec2 direction = toDesired.Normalized();
    const Fixed heroFromLine = Fixed::Abs(toHero.x * direction.y - toHero.y * direction.x);
    if (heroFromLine > size) return std::nullopt;
    if (toDesired.Magnitude() <= size) return desired;
    return friendPosition + FixedVec3(direction.x, Fixed::Zero, direction.y) * size;
}
