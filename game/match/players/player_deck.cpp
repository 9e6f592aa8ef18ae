#include "game/match/players/player_deck.h"

#include <algorithm>

#include "engine/fixed/lock_step_entity_hash.h"
#include "engine/objects/scene_object.h"
#include "engine/time/clock.h"
#include "game/core/services/module_log.h"
#include "game/core/text/text_format.h"
#include "game/match/arena/arena.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_controller.h"
#include "game/match/flow/match_messages.h"
#include "game/match/surroundings/match_units.h"
#include "game/match/territory/territory_grid.h"
#include "game/sim/commands/command_manager.h"
#include "game/sim/host/battle_presentation.h"
#include "game/sim/replay/replay.h"
#include "game/units/kinds/hero_unit.h"

namespace {

constexpr Fixed c_CardSpawnAnimSpeed = Fixed::CreateFromInt(2);
constexpr Fixed c_bonusCardTimerSparkleDuration = Fixed::One;
constexpr Fixed c_bonusCardTimerSequenceDuration = Fixed::CreateRaw(2457);
constexpr Fixed c_bonusCardActivationRate = Fixed::CreateRaw(1638);
// In the 2 s that a command may be on its way: the fastest walks 11 metres with his general's help, and may be thrown.
constexpr Fixed c_heroMovesMeanwhile = Fixed::CreateFromInt(16);
constexpr const char* c_unusedBonusAction = "bonus_uninitialised";

void RunDown(LockstepScalar& timer, Fixed by) {
    timer.Current = Fixed::Max(timer.Current - by, Fixed::Zero);
}

// The same on every client: what a card is called decides it.
std::int32_t HashOf(const std::string& text) {
    std::uint32_t hash = 2166136261u;
    for (const char c : text) hash = (hash ^ static_cast<std::uint8_t>(c)) * 16777619u;
    return static_cast<std::int32_t>(hash);
}

bool IsInHerosReach(const LockstepAction& ability, FixedVec3 target) {
    using Area = LockstepActionArea;
    const ActionTargeting& targeting = ability.Targeting();
    const bool isBound = targeting.m_targetArea == Area::AroundHero || targeting.m_targetArea == Area::OnUnit;
    if (!isBound || targeting.m_targetType == LockstepActionTarget::Direction) return true;
    const float speed = std::max(LockstepManager::Instance()->ServerGameSpeedMultiplier(), 1.0f);  // faster in events
    const Fixed reach = targeting.m_targetAreaRadius + c_heroMovesMeanwhile * Fixed::CreateFromFloat(speed);
    return (ability.GetEntity()->Position.Current() - target).MagnitudeSquaredXZ() <= reach * reach;
}

}  // namespace

void PlayerDeck::Describe(engine::TypeBuilder<PlayerDeck>& type) {
    type.Class<LockstepEntity>("PlayerDeck");
}

class Player& PlayerDeck::Owner() const {
    return static_cast<class Player&>(*Player());
}

// --- Set up

void PlayerDeck::Init(LockstepEntity* parent, FixedVec3 target) {
    LockstepEntity::Init(parent, target);
    m_playDirection = Orientation.Forwards2D().z < Fixed::CreateRaw(2) ? -1 : 1;
    m_playerSpecificResourceGainRateMultiplier = Fixed::One;
    m_cardActions.clear();
    m_bonusCardActions.clear();
    m_emotePending = false;
    m_nextCardActionIndex = c_nextCardInvalidIndex;
    m_bonusCardSparkleTimer.Reset();
    m_bonusCardActivationTimer.Reset();
    m_bonusCardToAward = nullptr;
    m_activePlayRequests.clear();
    m_totalPlacementLatency = 0;
    m_numberOfConfirmedRequests = 0;
}

LockstepAction& PlayerDeck::NewAction(const engine::TypeInfo& type, const std::string& name) {
    engine::SceneObject& place = engine::SceneObject::New(name, &Actions()->ActionsParent());
    auto& action = static_cast<LockstepAction&>(place.AddComponent(type));
    Actions()->ActionList().push_back(&action);
    return action;
}

void PlayerDeck::AddUnit(const std::string& unitId, QM::QMDataObjectPtr heroAbilityDef) {
    const std::string actionId = "c" + std::to_string(Actions()->ActionList().size());
    auto& action =
        static_cast<LockstepAction_Spawn&>(NewAction(engine::TypeInfo::Of<LockstepAction_Spawn>(), actionId));
    action.InitFromUnitId(this, actionId, unitId, std::move(heroAbilityDef), nullptr);
    if (const UnitDefinition* definition = UnitSource::Get().GetUnitDefinition(unitId)) {
        action.SetSpawnUnitType(definition->Type());
    }
    action.SetResourceBar(ResourceBar());
    m_cardActions.push_back(&action);
}

void PlayerDeck::RemoveUnit(const std::string& unitId) {
    const auto found = std::find_if(m_cardActions.begin(), m_cardActions.end(),
                                    [&](const LockstepAction* action) { return action->UnitId() == unitId; });
    if (found != m_cardActions.end()) m_cardActions.erase(found);
}

void PlayerDeck::InitHand() {
    for (int i = 0; i < c_numCardSlots; ++i) {
        m_currentHand[static_cast<std::size_t>(i)] = std::make_unique<CardSlot>(*this, i == c_firstBonusCardSlot);
    }
    SelectNextCard(true);
    for (int i = 0; i < c_firstBonusCardSlot; ++i) {
        AttemptToPopulateSlot(*m_currentHand[static_cast<std::size_t>(i)], true, true);
    }
    constexpr int c_spareBonusActions = 2;
    for (int i = 0; i < c_spareBonusActions; ++i) {
        auto& action = NewAction(engine::TypeInfo::Of<LockstepAction_Spawn>(), c_unusedBonusAction);
        action.SetActionId(c_unusedBonusAction);
        action.SetResourceBar(ResourceBar());
        m_bonusCardActions.push_back(static_cast<LockstepAction_Spawn*>(&action));
    }
    m_bonusCardIdCount = 0;
    Owner().SetDeck(this);
    if (GameManager::Instance()->StartWithFullResources()) ResourceBar()->AddResources(ResourceBar()->MaxValue);
    if (Owner().IsScripted()) ResourceBar()->SetNoResourceCost(true);
    TellView([this](MatchView& view) { view.InitDeck(*this); });
}

// --- The draw pile

void PlayerDeck::SelectNextCard(bool drawRandomly) {
    const int count = static_cast<int>(m_cardActions.size());
    const bool random = drawRandomly && count >= 2 && !GameManager::Instance()->MatchConfig().m_isFtueMatch;
    m_nextCardActionIndex = random ? LockstepManager::Instance()->GameRNG().Range(0, count) : 0;
}

LockstepAction* PlayerDeck::GetNextCardInDeck() const {
    const auto next = static_cast<std::size_t>(m_nextCardActionIndex);
    return next < m_cardActions.size() ? m_cardActions[next] : nullptr;
}

void PlayerDeck::AttemptToPopulateSlot(CardSlot& slot, bool skipActivationDelay, bool drawCardRandomly) {
    LockstepAction* card = GetNextCardInDeck();
    if (!card) return;
    slot.AssignAction(card, skipActivationDelay, nullptr);
    m_cardActions.erase(m_cardActions.begin() + m_nextCardActionIndex);
    QM::Messaging::Dispatch(Messages::OnCardSlotPopulated, &slot);
    SelectNextCard(drawCardRandomly);
}

void PlayerDeck::ReturnCard(CardSlot& slot) {
    if (auto* card = dynamic_cast<LockstepAction_Spawn*>(slot.m_spawnAction)) {
        if (slot.IsBonusCardSlot()) {
            m_bonusCardActions.push_back(card);
        } else {
            m_cardActions.push_back(card);
        }
    }
    LockstepAction* shown = slot.m_currentAction;
    slot.AssignAction(nullptr, true, nullptr);
    slot.IsLockedByStatusEffect = false;
    slot.Select(false);
    // A hero that is gone may already serve another slot: its object is used again.
    if (shown && shown->CurrentCardSlot() == &slot) shown->SetCardSlot(nullptr);
}

// --- What this client asks for

bool PlayerDeck::RequestPlayCard(CardSlot& slot, FixedVec3 targetPos) {
    if (!slot.CanPlayCard() || !slot.LocallyConsumeResources()) return false;
    slot.MarkPending();
    slot.CurrentAction()->QueueCommand(targetPos);

    class Player& player = Owner();
    if (player.IsLocalPlayer()) {
        const std::string kind = slot.IsHeroAbility() ? "Ability" : std::string(engine::EnumName(slot.CardUnitType()));
        QM::Messaging::Dispatch(Messages::OnPlayerUsedCard, kind);
        QM::Messaging::Dispatch(Messages::OnFTUE_CardUsed);
        if (slot.IsHeroAbility()) QM::Messaging::Dispatch(Messages::OnPlayerUsedHeroAbility, &player);
        m_activePlayRequests.try_emplace(slot.SpawnAction()->UnitId(), engine::Clock::SinceStartUnscaled());
    }
    QM::Messaging::Dispatch(Messages::OnAttemptPlayCard, &slot);
    return true;
}

void PlayerDeck::RequestBurnCard(CardSlot& slot) {
    HeroUnit* hero = slot.IsHeroAbility() && !slot.ActionPending() ? slot.Hero() : nullptr;
    LockstepAction* burn =
        hero && hero->HasActions() ? hero->Actions()->FindAction(NetMessageLockstepCommand::BurnCardActionId) : nullptr;
    if (!burn) return;
    slot.MarkPending();
    const auto index = std::find_if(m_currentHand.begin(), m_currentHand.end(),
                                    [&](const auto& held) { return held.get() == &slot; }) -
                       m_currentHand.begin();
    hero->Actions()->QueueCommand(*burn, {}, "", std::to_string(index));
}

void PlayerDeck::RequestEmote(const std::string& emoteId) {
    const std::optional<EmoteData> emote = Owner().LookupEmoteData(emoteId);
    if (!emote || m_emotePending) return;
    m_emotePending = true;
    // The type travels as a raw number in the target.
    LockstepManager::Instance()->CommandManager()->QueueCommand(
        EntityId(), NetMessageLockstepCommand::EmoteActionId, "", emoteId,
        FixedVec2::CreateRaw(static_cast<std::int32_t>(emote->emoteType), 0));
}

// An emote comes from a peer: what isn't one of the player's own is not shown.
void PlayerDeck::ExecuteCommand(const NetMessageLockstepCommand& command) {
    if (!command.IsEmote()) return;
    m_emotePending = false;
    const std::optional<EmoteData> emote = Owner().LookupEmoteData(command.m_extraArg);
    if (!emote || static_cast<std::int32_t>(emote->emoteType) != command.m_targetPos.x.RawValue) return;
    TellView([&](MatchView& view) { view.ShowEmote(emote->emoteId, emote->emoteType, Owner()); });
}

void PlayerDeck::DeselectAll() {
    for (const auto& slot : m_currentHand) slot->Select(false);
}

PlayerDeck::CardSlot* PlayerDeck::GetSelectedCard() {
    for (const auto& slot : m_currentHand) {
        if (slot && slot->IsSelected()) return slot.get();
    }
    return nullptr;
}

PlayerDeck::CardSlot* PlayerDeck::GetCardSlotHeroAbilityForHero(const LockstepEntity& hero) {
    for (const auto& slot : m_currentHand) {
        if (slot && slot->Hero() == &hero) return slot.get();
    }
    return nullptr;
}

float PlayerDeck::GetAverageCardPlacementLatency() const {
    return m_numberOfConfirmedRequests == 0 ? 0
                                            : static_cast<float>(m_totalPlacementLatency / m_numberOfConfirmedRequests);
}

void PlayerDeck::OnApplicationPaused(bool) {
    m_activePlayRequests.clear();
}

// --- In the simulation

void PlayerDeck::AfterCardPlayed(CardSlot& slot) {
    QM::Messaging::Dispatch(Messages::OnPlayCard, &slot);
    const std::string& unitId = slot.SpawnAction()->UnitId();
    if (const auto request = m_activePlayRequests.find(unitId); request != m_activePlayRequests.end()) {
        m_totalPlacementLatency += engine::Clock::SinceStartUnscaled() - request->second;
        ++m_numberOfConfirmedRequests;
        m_activePlayRequests.erase(request);
    }
    if (slot.IsBonusCardSlot()) QM::Messaging::Dispatch(Messages::OnAfterBonusCardPlayed, unitId, &Owner());
    slot.Select(false);

    auto* spawnAction = dynamic_cast<LockstepAction_Spawn*>(slot.SpawnAction());
    auto* hero = slot.IsHeroCard() && !slot.IsHeroAbility() && spawnAction
                     ? dynamic_cast<HeroUnit*>(spawnAction->SpawnedUnit().Get())
                     : nullptr;
    const bool abilityIsSpell = hero && hero->HeroAbilityDef() && hero->HeroAbilityDef()->GetBool("IsSpell", false);
    if (hero && hero->GetHeroAbilityAction() && !abilityIsSpell) {
        slot.AssignHeroAbilityAction(*hero);
    } else {
        slot.OnCardConsumed(true);
    }
}

void PlayerDeck::BurnCard(int slot) {
    CardSlot& burnt = *m_currentHand.at(static_cast<std::size_t>(slot));
    // The ability may be gone by now. And a peer would draw cards for nothing: only lessons burn any.
    if (!burnt.IsHeroAbility() || LockstepManager::Instance()->MistrustsCommands()) return;
    const bool wasAskedForHere = burnt.ActionPending();
    Present([&](BattlePresentation& view) { view.PlayBurnCard(*this, slot); });
    burnt.OnCardConsumed(true);
    if (wasAskedForHere) QM::Messaging::Dispatch(Messages::OnPlayCard, &burnt);
}

bool PlayerDeck::CanReach(const LockstepAction& action, FixedVec3 target) const {
    const bool isHeroAbility = action.GetEntity() != this;
    if (isHeroAbility) return IsInHerosReach(action, target);
    return action.Targeting().m_targetArea != LockstepActionArea::Territory || IsOnOwnGround(target);
}

// That his own tower has fallen takes no ground from him here: it may have stood when he played the card.
bool PlayerDeck::IsOnOwnGround(FixedVec3 target) const {
    const GameManager& match = *GameManager::Instance();
    const TerritoryGrid* const ground = match.GetArena() ? match.GetArena()->GetTerritoryGrid() : nullptr;
    if (!ground) return true;
    const int side = Owner().PlayerIdx();
    const PlayerTerritory* const others = match.GetPlayer(1 - side)->Territory();
    return ground->IsHeldInSimulation(target, side, others && !others->IsTowerStillAlive() ? 1 : 0);
}

void PlayerDeck::LockstepSimulate(Fixed timeStep) {
    if (const MatchController* clock = GameManager::Instance()->GetMatchController()) {
        ResourceBar()->SetGainRateMultiplier(clock->GetResourceGenMultiplier() *
                                             m_playerSpecificResourceGainRateMultiplier);
    }
    LockstepEntity::LockstepSimulate(timeStep);
    UpdateBonusCard(timeStep);
    for (const auto& slot : m_currentHand) {
        ReturnLostAbility(*slot);
        slot->m_activationDelay.BeforeSimulate();
        RunDown(slot->m_activationDelay, timeStep * c_CardSpawnAnimSpeed);
    }
    ProcessReplayCardSelection();
    for (const auto& slot : m_currentHand) {
        if (!slot->IsBonusCardSlot() && slot->IsEmpty()) AttemptToPopulateSlot(*slot, false, false);
    }
}

void PlayerDeck::ReturnLostAbility(CardSlot& slot) {
    if (!slot.IsHeroAbility()) return;
    const HeroUnit* hero = slot.Hero();
    if (hero && !hero->Attackable()->IsDead) return;
    QM::Messaging::Dispatch(Messages::OnHeroAbilityLost, &slot);
    slot.Select(false);
    slot.ClearPending();
    ReturnCard(slot);
}

// Shows which card the recorded player is about to play.
void PlayerDeck::ProcessReplayCardSelection() {
    const GameReplay* replay = LockstepManager::Instance()->ActiveReplay();
    if (!replay || GetSelectedCard()) return;
    for (const auto& slot : m_currentHand) {
        if (slot->IsEmpty() || slot->ActionPending()) continue;
        const HeroUnit* hero = slot->Hero();
        const bool upcoming = replay->IsActionUpcoming(EntityId(), slot->CurrentAction()->ActionId()) ||
                              (hero && replay->IsActionUpcoming(hero->EntityId(), ""));
        if (upcoming) slot->Select(true);
    }
}

void PlayerDeck::CalcHashForSyncCheck(LockStepEntityHash& hash) {
    LockstepEntity::CalcHashForSyncCheck(hash);
    std::int32_t hand = 0;
    for (const auto& slot : m_currentHand) {
        if (slot && !slot->IsEmpty()) hand ^= HashOf(slot->CurrentAction()->ActionId());
    }
    hash.Add(hand, EntitySyncHashID::CurrentHand);
}

void PlayerDeck::OnHashCheckCapture() {
    std::string line = "Player Deck Hash Sync, frame #" + std::to_string(LockstepManager::Instance()->CurrentFrame()) +
                       " OnCapture, list of current Actions: ";
    for (const auto& slot : m_currentHand) {
        if (slot && !slot->IsEmpty()) line += slot->CurrentAction()->ActionId() + ", ";
    }
    QM::ModuleLog::Get("PlayerDeck").Write(line);
}

// --- Bonus cards: sparks fly to the counter, then the card appears in its slot

Fixed PlayerDeck::BonusCardSparkleTime() const {
    return c_bonusCardTimerSparkleDuration;
}
Fixed PlayerDeck::BonusCardSequenceTime() const {
    return c_bonusCardTimerSequenceDuration;
}

void PlayerDeck::BeginAwardBonusCard(const std::string& unitId, int level) {
    m_bonusCardSparkleTimer.Current = c_bonusCardTimerSparkleDuration;
    m_bonusCardActivationTimer.Current = c_bonusCardTimerSequenceDuration;
    m_bonusCardToAward = std::make_shared<UnitStatsInfo>(UnitStatsInfo{unitId, level});
    TellView([&](MatchView& view) { view.PlayBonusCardSequence(*this, unitId); });
}

void PlayerDeck::UpdateBonusCard(Fixed timeStep) {
    m_bonusCardSparkleTimer.BeforeSimulate();
    m_bonusCardActivationTimer.BeforeSimulate();
    const Fixed step = timeStep * c_bonusCardActivationRate;
    if (m_bonusCardSparkleTimer.Current > Fixed::Zero) return RunDown(m_bonusCardSparkleTimer, step);
    if (m_bonusCardActivationTimer.Current <= Fixed::Zero) return;
    RunDown(m_bonusCardActivationTimer, step);
    if (m_bonusCardActivationTimer.Current > Fixed::Zero) return;
    AwardBonusCard();
    m_bonusCardActivationTimer.BeforeSimulate();
}

void PlayerDeck::AwardBonusCard() {
    if (!m_bonusCardToAward) return;
    const UnitStatsInfoPtr card = std::exchange(m_bonusCardToAward, nullptr);
    CardSlot& slot = *m_currentHand[c_firstBonusCardSlot];
    LockstepAction* const replaced = slot.CurrentAction();
    ReturnCard(slot);
    // Who has just played the card before is on his way still.
    constexpr int c_longestWay = 30;  // frames
    if (replaced) replaced->TakeLateOrder(LockstepManager::Instance()->CurrentFrame() + c_longestWay);

    LockstepAction_Spawn& action = *m_bonusCardActions.front();
    m_bonusCardActions.erase(m_bonusCardActions.begin());
    const UnitDefinition* definition = UnitSource::Get().GetUnitDefinition(card->unitId);
    const std::string actionId = "b" + std::to_string(m_bonusCardIdCount++);
    action.InitFromUnitId(this, actionId, card->unitId, definition ? definition->HeroAbilityDef() : nullptr, card);
    action.sceneObject().SetName(actionId);
    if (definition) action.SetSpawnUnitType(definition->Type());
    action.SetCost(Fixed::Zero);
    slot.AssignAction(&action, true, card);
    QM::Messaging::Dispatch(Messages::OnCardSlotPopulated, &slot);
}

// --- One slot

HeroUnit* PlayerDeck::CardSlot::Hero() const {
    return static_cast<HeroUnit*>(m_hero.Get());
}

void PlayerDeck::CardSlot::AssignAction(LockstepAction* action, bool skipActivationDelay,
                                        UnitStatsInfoPtr overrideStats) {
    ClearPending();
    m_spawnAction = m_currentAction = action;
    m_abilityAction = nullptr;
    m_isHeroAbility = false;
    m_hero.Clear();
    m_activationDelay.Init(skipActivationDelay ? Fixed::Zero : Fixed::One);
    m_unitDefinition = nullptr;
    m_aiData = nullptr;
    if (!action) return;

    const std::string& unitId = action->UnitId();
    const UnitStatsInfoPtr stats =
        overrideStats ? overrideStats : UnitSource::Get().GetStatsForUnit(m_deck->Owner().PeerId(), unitId, -1);
    m_level = stats->unitLevel;
    m_unitDefinition = UnitSource::Get().GetUnitDefinition(unitId);
    m_unitType = m_unitDefinition ? m_unitDefinition->Type() : UnitDefinition::UnitType::None;
    m_spawnSprite = action->CardSprite();
    m_abilitySprite = UnitSource::Get().HeroAbilityCardSprite(unitId);
    if (const MatchUnits* loader = GameManager::Instance()->GetUnitLoader()) m_aiData = loader->GetAIData(unitId);
    action->SetCardSlot(this);
}

void PlayerDeck::CardSlot::AssignHeroAbilityAction(HeroUnit& hero) {
    m_abilityAction = m_currentAction = hero.GetHeroAbilityAction();
    ClearPending();
    m_activationDelay.Init(Fixed::One);
    m_isHeroAbility = true;
    m_hero = &hero;
    m_currentAction->SetCardSlot(this);
}

bool PlayerDeck::CardSlot::CanPlayCard() const {
    if (IsEmpty() || m_actionPending || m_deck->ResourceBar()->Available() < m_currentAction->Cost()) return false;
    if (!m_isHeroAbility) return true;
    const HeroUnit* hero = Hero();
    return hero && !hero->Attackable()->IsDead && !hero->BT_IsFrozen() && !hero->IsConfused;
}

float PlayerDeck::CardSlot::GetResourcePercent() const {
    if (IsEmpty() || m_currentAction->Cost() == Fixed::Zero) return 1;
    const float available = m_deck->ResourceBar()->Available().FloatValue();
    return std::clamp(available / m_currentAction->Cost().FloatValue(), 0.0f, 1.0f);
}

AICategory PlayerDeck::CardSlot::GetCurrentAICategories(bool afterUse) const {
    if (!m_aiData) return AICategory::None;
    if (m_isHeroAbility) return afterUse ? AICategory::None : m_aiData->AbilityCategories();
    return afterUse ? m_aiData->AbilityCategories() : m_aiData->UnitCategories();
}

bool PlayerDeck::CardSlot::AbilityIsInRange(FixedVec3 desiredDeployPosition) const {
    const HeroUnit* hero = Hero();
    if (!hero) return false;
    const ActionTargeting& targeting = m_currentAction->Targeting();
    const Fixed range = targeting.m_targetSize > Fixed::Zero ? targeting.m_targetAreaRadius - targeting.m_targetSize
                                                             : targeting.m_targetAreaRadius * Fixed::CreateRaw(3072);
    return (hero->Position.Current() - desiredDeployPosition).MagnitudeSquared() <= range * range;
}

LockstepActionInteractionType PlayerDeck::CardSlot::InteractionType() const {
    return m_currentAction ? m_currentAction->Targeting().m_interactionType : LockstepActionInteractionType::Drag;
}

void PlayerDeck::CardSlot::Select(bool selected) {
    if (selected && IsLockedByStatusEffect) return;
    if (m_selected != selected) Present([=](BattleSound& sound) { sound.OnCardSelected(selected); });
    m_selected = selected;
    if (m_selected) QM::Messaging::Dispatch(Messages::OnFTUE_CardSelected);
}

bool PlayerDeck::CardSlot::LocallyConsumeResources() {
    const Fixed cost = m_currentAction->Cost();
    if (m_deck->ResourceBar()->Available() < cost) return false;
    m_deck->ResourceBar()->LocallyConsumeResources(cost);
    m_reservedCost = cost;
    return true;
}

void PlayerDeck::CardSlot::LocallyRefundResources() {
    m_deck->ResourceBar()->LocallyRefundResources(std::exchange(m_reservedCost, Fixed::Zero));
}

// Whatever ends a request other than its execution gives back what it reserved.
void PlayerDeck::CardSlot::ClearPending() {
    m_actionPending = false;
    LocallyRefundResources();
}

// A card that left the slot meanwhile got its cost back then; what is pending now is another one's.
bool PlayerDeck::CardSlot::ConfirmPlayCard(LockstepAction& action, FixedVec3 target) {
    if (&action != m_currentAction) return false;
    // Nor may a peer play what he can't pay for, while the other one has no hand yet, or farther off than by hand.
    const MatchController* const clock = GameManager::Instance()->GetMatchController();
    const bool isTooEarly = clock && !clock->CardsMayBePlayed();
    const bool canPay = m_deck->ResourceBar()->AvailableIgnoringPendingSpending() >= action.Cost();
    const bool isRefused = isTooEarly || !canPay || !m_deck->CanReach(action, target);
    if (isRefused && LockstepManager::Instance()->MistrustsCommands()) {
        ClearPending();
        return false;
    }
    m_reservedCost = Fixed::Zero;  // the bar takes the cost now
    return true;
}

void PlayerDeck::CardSlot::OnCardConsumed(bool returnToPlayerDeck) {
    m_actionPending = false;
    if (returnToPlayerDeck) m_deck->ReturnCard(*this);
}
