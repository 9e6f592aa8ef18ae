/*
 * Chooses cards and the place to play them by asking the appeal map where their categories fit
 * best. A single card is picked by its rank in appeal. Combos take three tasks in a fixed order:
 * SortCombos fills the shared list, TrimCombos cuts it from the front, and
 * ChooseCardsAndPositionForCombo takes the first one left that the hand can fill. Both ways end in
 * the same shared cards and position. PickACard stands apart and only sets a variable of the tree.
 */
#include "game/ai/tasks/ai_choose_cards.h"

#include <algorithm>
#include <cmath>

#include "game/ai/opponent/ai_definition.h"
#include "game/ai/opponent/appeal_map.h"
#include "game/core/utilities/common_extension_methods.h"
#include "game/sim/commands/lockstep_manager.h"
#include "game/sim/entities/entity_manager.h"

using engine::BehaviourStatus;
using HandSlot = PlayerDeck::CardSlot;

namespace {

// Halves to the even neighbour.
std::size_t RoundToIndex(float number) {
    // Negative numbers are raised to 0 before the cast, which would otherwise turn them into huge
    // indices.
    return static_cast<std::size_t>(std::max(std::lrint(number), 0L));
}

}  // namespace

// --- What all choices ask

void BT_Corvane_AI_AbstractCardSelector::Describe(engine::TypeBuilder<BT_Corvane_AI_AbstractCardSelector>& type) {
    type.Class<BT_Corvane_AI_BaseState>("BT_Corvane_AI_AbstractCardSelector");
}

void BT_Corvane_AI_AbstractCardSelector::OnStarted() {
    // The base has to go first: Bot() works only once it has found the controller.
    BT_Corvane_AI_BaseState::OnStarted();
    m_enemyFactions = EntityFactionSet::EverythingExcept(Bot().Faction());
    // Neutral entities alone must not make the field count as occupied.
    m_enemyFactions.Remove(EntityFaction::Neutral);
}

bool BT_Corvane_AI_AbstractCardSelector::CardIsSuitableCandidate(const HandSlot& card, FixedVec3 deployPosition) {
    // Lock and range bind only a hero's ability; any other card suits every position.
    return !card.IsHeroAbility() || (!card.IsLockedByStatusEffect && card.AbilityIsInRange(deployPosition));
}

bool BT_Corvane_AI_AbstractCardSelector::IsTimeSensitive(const HandSlot& card) {
    return card.AIData() && card.AIData()->IsTimeSensitive(card.IsHeroAbility());
}

// The count is of heroes and minions; troops that a card summons are neither.
bool BT_Corvane_AI_AbstractCardSelector::AnyEnemyUnitsInPlay() const {
    const LockstepEntityManager& entities = *LockstepManager::Instance()->EntityManager();
    // The entities are walked only when the count finds nobody.
    if (entities.GetStandardEntitiesInFactionSet(m_enemyFactions) > 0) return true;
    return std::ranges::any_of(entities.GetAllAttackables(m_enemyFactions), [](const LockstepEntity* entity) {
        const UnitDefinition* const kind = entity->GetUnitDefinition();
        return kind && kind->IsSummon();
    });
}

// --- One card

void BT_Corvane_AI_ChooseCardSingle::Describe(engine::TypeBuilder<BT_Corvane_AI_ChooseCardSingle>& type) {
    type.Class<BT_Corvane_AI_AbstractCardSelector>("BT_Corvane_AI_ChooseCardSingle");
}

// On an empty field, what needs somebody to fight waits in the hand, unless there is nothing else.
std::vector<HandSlot*> BT_Corvane_AI_ChooseCardSingle::Candidates() const {
    std::vector<HandSlot*> cards = CardsInHand();
    const auto isTimeSensitive = [](const HandSlot* card) { return IsTimeSensitive(*card); };
    if (!AnyEnemyUnitsInPlay() && !std::ranges::all_of(cards, isTimeSensitive)) std::erase_if(cards, isTimeSensitive);
    return cards;
}

std::vector<BT_Corvane_AI_ChooseCardSingle::CardPlacementData> BT_Corvane_AI_ChooseCardSingle::Placements() const {
    const AppealMap& map = AppealMap::OfCurrentArena();
    std::vector<CardPlacementData> placements;
    for (HandSlot* card : Candidates()) {
        const std::vector<AICategory> categories = UnitAIData::CategoryFlagsToList(card->GetCurrentAICategories(false));
        // Without a category there is nothing to ask the map for.
        if (categories.empty()) continue;
        const std::optional<AppealMap::BestTile> best = map.FindBestTileForCategories(categories);
        if (!best) continue;
        // Hero abilities are spared the test of appeal, as are cards whose data allows a place
        // without any. Abilities are held to their range below instead.
        const bool needsAppeal = !card->IsHeroAbility() && !card->AIData()->PlaceUnitWithZeroAppeal();
        if (needsAppeal && best->appeal <= 0) continue;
        if (CardIsSuitableCandidate(*card, best->position)) placements.push_back({card, best->appeal, best->position});
    }
    return placements;
}

BehaviourStatus BT_Corvane_AI_ChooseCardSingle::OnUpdated() {
    std::vector<CardPlacementData> placements = Placements();
    if (placements.empty()) return BehaviourStatus::Failure;
    // Ascending, so the most appealing placement comes last; equal ones keep the order of the
    // hand.
    std::ranges::stable_sort(placements, {}, &CardPlacementData::appeal);
    const float last = static_cast<float>(placements.size() - 1);
    // The bias picks a rank from 0, the least appealing, to 1, the most. With four placements and
    // a bias of 0.8 this is 0.8 * 3 = 2.4, so rank 2, the second best.
    const std::size_t rank = RoundToIndex(m_ai->AIDef().GetRandomSingleCardAppealBias() * last);
    // A bias above 1 still ends at the best placement.
    const CardPlacementData& chosen = placements[std::min(rank, placements.size() - 1)];
    SharedData().m_chosenCards = {{chosen.card, FixedVec2()}};
    SharedData().m_chosenPosition = chosen.position;
    return BehaviourStatus::Success;
}

// --- Combos in order

void BT_Corvane_AI_SortCombos::Describe(engine::TypeBuilder<BT_Corvane_AI_SortCombos>& type) {
    type.Class<BT_Corvane_AI_BaseState>("BT_Corvane_AI_SortCombos");
}

BehaviourStatus BT_Corvane_AI_SortCombos::OnUpdated() {
    const AppealMap& map = AppealMap::OfCurrentArena();
    // Shuffled first: equally good combos get their turn.
    std::vector<std::pair<std::uint32_t, const AICombo*>> shuffled;
    for (const AICombo& combo : m_ai->AIDef().KnownCombos()) {
        shuffled.emplace_back(QM::PresentationRandom().Next(), &combo);
    }
    std::ranges::sort(shuffled);

    std::vector<BTAIData::PlacedCombo>& sorted = SharedData().m_sortedCombos;
    sorted.clear();
    for (const auto& [key, known] : shuffled) {
        const std::optional<AppealMap::BestTile> best = map.FindBestTileForCombo(*known);
        if (!best) continue;
        // The appeal is written into a copy; the definition's own combo stays as it is.
        AICombo combo = *known;
        combo.m_latestAppeal = best->appeal;
        // Going in before the first that is strictly worse keeps the list descending and puts
        // equals behind those already there, so the shuffle decides between them. A new 3 in the
        // list 5, 3, 1 lands just before the 1.
        const auto firstWorse = std::ranges::find_if(
            sorted, [&](const BTAIData::PlacedCombo& other) { return other.combo.m_latestAppeal < best->appeal; });
        sorted.insert(firstWorse, {std::move(combo), best->position});
    }
    return BehaviourStatus::Success;
}

void BT_Corvane_AI_TrimCombos::Describe(engine::TypeBuilder<BT_Corvane_AI_TrimCombos>& type) {
    type.Class<BT_Corvane_AI_BaseState>("BT_Corvane_AI_TrimCombos");
}

BehaviourStatus BT_Corvane_AI_TrimCombos::OnUpdated() {
    std::vector<BTAIData::PlacedCombo>& sorted = SharedData().m_sortedCombos;
    const float share = m_ai->AIDef().GetRandomComboListTrimProportion();
    // A share of 0.5 of five combos is 2.5, which rounds to 2.
    const std::size_t count = RoundToIndex(share * static_cast<float>(sorted.size()));
    // The list starts with the most appealing, so these are what is dropped. A share of 1 empties
    // it, and the choice of a combo then fails.
    sorted.erase(sorted.begin(), sorted.begin() + static_cast<std::ptrdiff_t>(std::min(count, sorted.size())));
    return BehaviourStatus::Success;
}

// --- A combo

void BT_Corvane_AI_ChooseCardsAndPositionForCombo::Describe(
    engine::TypeBuilder<BT_Corvane_AI_ChooseCardsAndPositionForCombo>& type) {
    type.Class<BT_Corvane_AI_AbstractCardSelector>("BT_Corvane_AI_ChooseCardsAndPositionForCombo");
}

BehaviourStatus BT_Corvane_AI_ChooseCardsAndPositionForCombo::OnUpdated() {
    // The task waits for the deal instead of failing.
    if (!HasHand()) return BehaviourStatus::Running;
    if (!AnyEnemyUnitsInPlay()) return BehaviourStatus::Failure;
    for (const BTAIData::PlacedCombo& placed : SharedData().m_sortedCombos) {
        // The order of the list decides: a less appealing combo gets its turn only when those
        // before it can't be filled from the hand.
        if (!TrySelectCardsForCombo(placed.combo, placed.position)) continue;
        SharedData().m_chosenPosition = placed.position;
        return BehaviourStatus::Success;
    }
    return BehaviourStatus::Failure;
}

bool BT_Corvane_AI_ChooseCardsAndPositionForCombo::TrySelectCardsForCombo(const AICombo& combo, FixedVec3 anchor) {
    MapCategories(combo);
    std::vector<BTAIData::CardWithPosition> chosen;
    // The budget is a full bar, not what is available now, so a combo may be chosen that has yet
    // to be saved up for.
    Fixed remainingResource = Bot().Deck()->ResourceBar()->MaxValue;
    for (const AICombo::CategoryWithPlacement& member : combo.m_comboMembers) {
        HandSlot* card = SelectCard(member.m_category, anchor, remainingResource, chosen);
        // One place without a card gives up the whole combo. The cards are gathered locally until
        // then, so the shared record never holds half of one.
        if (!card) return false;
        chosen.push_back({card, FixedVec2(member.m_relativePositionX, member.m_relativePositionZ)});
    }
    SharedData().m_chosenCards = std::move(chosen);
    return true;
}

// Members of the same category share one list.
void BT_Corvane_AI_ChooseCardsAndPositionForCombo::MapCategories(const AICombo& combo) {
    m_categoryMappings.clear();
    const std::vector<HandSlot*> cards = CardsInHand();
    for (const AICombo::CategoryWithPlacement& member : combo.m_comboMembers) {
        const auto [mapping, isNew] = m_categoryMappings.try_emplace(member.m_category);
        // A second member of a category finds the list already there and later picks from what the
        // first has left of it.
        if (!isNew) continue;
        std::ranges::copy_if(cards, std::back_inserter(mapping->second), [&](const HandSlot* card) {
            // Time-sensitive cards are kept out of combos altogether.
            return Contains(card->GetCurrentAICategories(false), member.m_category) && !IsTimeSensitive(*card);
        });
    }
}

HandSlot* BT_Corvane_AI_ChooseCardsAndPositionForCombo::SelectCard(
    AICategory category, FixedVec3 anchor, Fixed& remainingResource,
    const std::vector<BTAIData::CardWithPosition>& chosen) {
    // The list is pruned in place, so a card dropped here is also gone for later members of this
    // category.
    std::vector<HandSlot*>& cards = m_categoryMappings[category];
    // Every card that stays lowers the budget, picked or not: the opponent is meant to prefer cheap combos.
    std::erase_if(cards, [&](const HandSlot* card) {
        // A card already in the combo leaves the list without being charged again.
        if (std::ranges::find(chosen, card, &BTAIData::CardWithPosition::card) != chosen.end()) return true;
        const Fixed cost = card->CurrentAction()->Cost();
        if (remainingResource < cost || !CardIsSuitableCandidate(*card, anchor)) return true;
        // With a budget of 10 and cards costing 4, 5 and 3, the first two stay and leave 1, so the
        // third is dropped. The draw is between the first two, and the next member starts with 1.
        remainingResource -= cost;
        return false;
    });
    if (!cards.empty()) return QM::CommonExtensionMethods::Random(cards);

    // A hero that is part of the combo can fill a later place with the ability that its card turns into.
    const auto later = std::ranges::find_if(chosen, [&](const BTAIData::CardWithPosition& entry) {
        return Contains(entry.card->GetCurrentAICategories(true), category);
    });
    // The hero's card then stands in the combo twice, once for itself and once for its ability.
    // Null means that this place can't be filled.
    return later == chosen.end() ? nullptr : later->card;
}

// --- For simple trees

void BT_Corvane_AI_PickACard::Describe(engine::TypeBuilder<BT_Corvane_AI_PickACard>& type) {
    type.Class<BT_Corvane_AI_BaseState>("BT_Corvane_AI_PickACard");
    ENGINE_FIELDS(m_index);
}

BehaviourStatus BT_Corvane_AI_PickACard::OnUpdated() {
    if (!HasHand()) return BehaviourStatus::Running;
    const int handSize = static_cast<int>(Bot().Deck()->Hand().size());
    const int index = m_index.In(Tree());
    const bool exists = index >= 0 && index < handSize;
    // An index outside the hand, such as -1, asks for a random slot. Slots are counted with the
    // empty ones among them.
    Tree().SetVariable("NextCardToPlay", exists ? index : QM::PresentationRandom().Range(0, handSize));
    return BehaviourStatus::Success;
}

void BT_Corvane_AI_SetPositionToPlayCard::Describe(engine::TypeBuilder<BT_Corvane_AI_SetPositionToPlayCard>& type) {
    type.Class<BT_QMBaseState>("BT_Corvane_AI_SetPositionToPlayCard");
    ENGINE_FIELDS(m_position);
}
