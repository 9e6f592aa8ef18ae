/*
 * Turns match events into delayed emotes. Init draws one personality or none and subscribes only
 * if there is one. A message handler names the trigger from the bot's point of view;
 * OnEmoteTriggerReceived draws an emote for it, stores it as pending, stops listening and sets two
 * timers. OnUpdate counts both down: when the request timer runs out the pending emote goes to the
 * deck, and when the cooldown runs out the subscriptions return.
 */
#include "game/ai/opponent/ai_emote_state_machine.h"

#include <algorithm>

#include "game/ai/opponent/player_ai_controlled.h"
#include "game/ai/tasks/battle_time.h"
#include "game/core/services/module_log.h"
#include "game/match/arena/capture_point.h"
#include "game/match/flow/match_messages.h"
#include "game/units/kinds/general_unit.h"
#include "game/units/kinds/unit_tower.h"

namespace {

// The first item at which the chances so far reach a random share of 1; none when they don't.
template <class Items, class Chance>
auto ChooseByChance(const Items& items, Chance chanceOf) -> decltype(items.data()) {
    // Chances of 0.3 and 0.2 make sums of 0.3 and 0.5: a share of 0.4 picks the second item, a
    // share of 0.8 picks none. The result points into the caller's container, which must not
    // change while the pointer is in use.
    const float share = QM::PresentationRandom().Range(0.0f, 1.0f);
    float sum = 0;
    for (const auto& item : items) {
        sum += item.*chanceOf;
        if (share <= sum) return &item;
    }
    return nullptr;
}

}  // namespace

// --- Personality

const engine::EnumTable& EnumTableOf(AIEmoteTrigger) {
    // These numbers repeat the values that the enum gets from its declaration order, so a trigger
    // inserted in the middle shifts them here too.
    static constexpr engine::EnumMember members[] = {
        {"GameStart", 0},         {"BotTowerDestroyed", 1}, {"HumanTowerDestroyed", 2}, {"BotCapturedGate", 3},
        {"HumanCapturedGate", 4}, {"BotUsedGateCard", 5},   {"HumanUsedGateCard", 6},   {"BotWins", 7},
        {"BotLosesOrTies", 8},    {"BotUsedEmote", 9},      {"HumanUsedEmote", 10}};
    static constexpr engine::EnumTable table{"AIEmoteTrigger", members};
    return table;
}

void AIEmotePersonalityConfig::EmoteTriggerMapping::EmoteChance::Describe(engine::TypeBuilder<EmoteChance>& type) {
    type.Record("EmoteChance");
    ENGINE_FIELDS(emoteId, usageChance);
}

void AIEmotePersonalityConfig::EmoteTriggerMapping::Describe(engine::TypeBuilder<EmoteTriggerMapping>& type) {
    type.Record("EmoteTriggerMapping");
    ENGINE_FIELDS(trigger, emotes);
}

void AIEmotePersonalityConfig::Describe(engine::TypeBuilder<AIEmotePersonalityConfig>& type) {
    type.Class<engine::Asset>("AIEmotePersonalityConfig");
    ENGINE_FIELDS(m_emoteConfig);
}

std::optional<std::string> AIEmotePersonalityConfig::SelectEmoteIdForTrigger(AIEmoteTrigger trigger) const {
    const auto mapping = std::ranges::find(m_emoteConfig, trigger, &EmoteTriggerMapping::trigger);
    if (mapping == m_emoteConfig.end()) return std::nullopt;
    const auto* chosen = ChooseByChance(mapping->emotes, &EmoteTriggerMapping::EmoteChance::usageChance);
    if (!chosen) return std::nullopt;
    return chosen->emoteId;
}

// --- Reactions

void AIEmoteStateMachine::AIEmotePersonalityConfigMapping::Describe(
    engine::TypeBuilder<AIEmotePersonalityConfigMapping>& type) {
    type.Record("AIEmotePersonalityConfigMapping");
    ENGINE_FIELDS(Config, SelectionChance, CooldownIntervalRange, EmoteRequestIntervalRange);
}

void AIEmoteStateMachine::Describe(engine::TypeBuilder<AIEmoteStateMachine>& type) {
    type.Class<engine::Component>("AIEmoteStateMachine");
    ENGINE_FIELDS(m_personalityConfigMappings);
}

void AIEmoteStateMachine::Init(Player_AIControlled& aiPlayer) {
    m_aiPlayer = &aiPlayer;
    m_pendingEmoteId.clear();
    m_cooldownTimer = m_requestTimer = 0;
    // Points into m_personalityConfigMappings, so that vector has to stay as it is for as long as
    // the choice stands.
    m_active = ChooseByChance(m_personalityConfigMappings, &AIEmotePersonalityConfigMapping::SelectionChance);
    // A mapping without a Config counts as silent too. This is what lets OnEmoteTriggerReceived
    // use m_active and its Config unchecked.
    ListenForTriggers(ActiveEmotePersonality() != nullptr);
}

AIEmotePersonalityConfig* AIEmoteStateMachine::ActiveEmotePersonality() const {
    return m_active ? m_active->Config.Get() : nullptr;
}

void AIEmoteStateMachine::OnDestroyed() {
    ListenForTriggers(false);
}

void AIEmoteStateMachine::OnUpdate() {
    // One time step serves both timers, so they keep the distance they were set with.
    const float passed = BattleDeltaTime();
    if (m_cooldownTimer > 0) {
        m_cooldownTimer -= passed;
        if (m_cooldownTimer <= 0) ListenForTriggers(true);
    }
    if (m_requestTimer <= 0) return;
    m_requestTimer -= passed;
    if (m_requestTimer > 0 || m_pendingEmoteId.empty()) return;
    // The exchange empties the pending id before RequestEmote runs, so the same emote is not
    // requested again.
    m_aiPlayer->Deck()->RequestEmote(std::exchange(m_pendingEmoteId, {}));
}

void AIEmoteStateMachine::OnEmoteTriggerReceived(AIEmoteTrigger trigger) {
    const GeneralUnit* general = m_aiPlayer->GetGeneralUnit();
    // A trigger during the hero ability is dropped, not kept for later.
    if (general && general->IsHeroAbilityInProgress()) return;
    const std::optional<std::string> emoteId = m_active->Config->SelectEmoteIdForTrigger(trigger);
    // An event for which chance yields no emote starts no cooldown; the next event gets its own
    // draw.
    if (!emoteId || emoteId->empty() || !m_aiPlayer->Deck()) return;
    QM::ModuleLog::Get("AIEmotes").Write(std::string(engine::EnumName(trigger)) + ": " + *emoteId);
    m_pendingEmoteId = *emoteId;
    // This runs inside the handler of the very message that set off the emote, so the
    // subscriptions are stopped while that message is being delivered.
    ListenForTriggers(false);
    m_requestTimer = m_active->EmoteRequestIntervalRange.GetRandomValue();
    // Never shorter than the wait before the request, or a new trigger could overwrite the pending
    // emote. A drawn cooldown of 2 s with a wait of 3 s becomes 3 s.
    m_cooldownTimer = std::max(m_active->CooldownIntervalRange.GetRandomValue(), m_requestTimer);
}

// --- Events

void AIEmoteStateMachine::ListenForTriggers(bool listen) {
    // Keeps a repeated call from subscribing the handlers twice.
    if (m_listeningForTriggers == listen) return;
    m_listeningForTriggers = listen;
    if (!listen) return m_listening.Stop();
    m_listening.To(Messages::OnGameplayStart, this, &AIEmoteStateMachine::OnGameplayStart);
    m_listening.To(Messages::OnTowerDestroyed, this, &AIEmoteStateMachine::OnTowerDestroyed);
    m_listening.To(Messages::OnPointOwnershipChange, this, &AIEmoteStateMachine::OnPointOwnershipChange);
    m_listening.To(Messages::OnAfterBonusCardPlayed, this, &AIEmoteStateMachine::OnAfterBonusCardPlayed);
    m_listening.To(Messages::OnMatchEnded, this, &AIEmoteStateMachine::OnMatchEnded);
    m_listening.To(Messages::OnPlayerTriggeredEmote, this, &AIEmoteStateMachine::OnPlayerTriggeredEmote);
}

void AIEmoteStateMachine::OnEventOf(const Player* player, AIEmoteTrigger ofBot, AIEmoteTrigger ofHuman) {
    // Whoever isn't this bot counts as the human, by player index.
    if (player) OnEmoteTriggerReceived(player->PlayerIdx() == m_aiPlayer->PlayerIdx() ? ofBot : ofHuman);
}

void AIEmoteStateMachine::OnTowerDestroyed(int playerIdx, LockstepEntityReference* /*tower*/) {
    OnEmoteTriggerReceived(playerIdx == m_aiPlayer->PlayerIdx() ? AIEmoteTrigger::BotTowerDestroyed
                                                                : AIEmoteTrigger::HumanTowerDestroyed);
}

void AIEmoteStateMachine::OnPointOwnershipChange(Player* owner) {
    OnEventOf(owner, AIEmoteTrigger::BotCapturedGate, AIEmoteTrigger::HumanCapturedGate);
}

void AIEmoteStateMachine::OnAfterBonusCardPlayed(std::string /*unitId*/, Player* deployingPlayer) {
    OnEventOf(deployingPlayer, AIEmoteTrigger::BotUsedGateCard, AIEmoteTrigger::HumanUsedGateCard);
}

void AIEmoteStateMachine::OnMatchEnded(Player* winner) {
    // A null winner, like a win of the other side, leads to BotLosesOrTies.
    const bool botWins = winner && winner->PlayerIdx() == m_aiPlayer->PlayerIdx();
    OnEmoteTriggerReceived(botWins ? AIEmoteTrigger::BotWins : AIEmoteTrigger::BotLosesOrTies);
}

void AIEmoteStateMachine::OnPlayerTriggeredEmote(Player* player) {
    OnEventOf(player, AIEmoteTrigger::BotUsedEmote, AIEmoteTrigger::HumanUsedEmote);
}
