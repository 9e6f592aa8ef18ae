/*
 * Connects a computer-played participant to the component that decides for it. SetupConfig picks
 * the definition and fills in name, guild, rank and level; InitController then hands that
 * definition to the controller, so it has to come second. From then on each update runs the
 * player's own work first and ticks the controller after it.
 */
#include "game/ai/opponent/player_ai_controlled.h"

#include <algorithm>

#include "engine/time/clock.h"
#include "game/ai/opponent/ai_definition.h"
#include "game/ai/opponent/ai_emote_state_machine.h"
#include "game/ai/opponent/artificial_intelligence_base.h"
#include "game/core/text/text.h"
#include "game/match/flow/game_manager.h"

void Player_AIControlled::Describe(engine::TypeBuilder<Player_AIControlled>& type) {
    type.Class<Player>("Player_AIControlled");
}

void Player_AIControlled::OnCreated() {
    Player::OnCreated();
    m_aiController = GetComponent<ArtificialIntelligenceBase>();
    m_emoteMachine = GetComponent<AIEmoteStateMachine>();
}

void Player_AIControlled::OnUpdate() {
    Player::OnUpdate();
    m_aiController->Tick(engine::Clock::DeltaTime());
}

void Player_AIControlled::SetupConfig() {
    const GameManager& match = *GameManager::Instance();
    const MatchConfiguration& config = match.MatchConfig();
    const BotInitData& bot = config.m_botInitData;
    const std::string& forced = match.ForcedAiDefinition();
    // A definition forced on the match wins over the one in the bot's data.
    m_aiDefinition = AIDefinition::Named(forced.empty() ? bot.aiDef : forced);

    const std::string& nameId = m_aiDefinition->ForcedPlayerNameStringId();
    // A level of 0 or less is shown as 1.
    InitMetaData(nameId.empty() ? bot.botDisplayName : QM::Text::Get(nameId), bot.botGuildName, bot.botGuildEmblem,
                 bot.botRank, std::max(bot.botLevel, 1), bot.botTier);
    if (config.m_type != MatchConfiguration::MatchType::Unranked) m_emoteMachine->Init(*this);
}

void Player_AIControlled::InitController() {
    m_aiController->Init(*this, *m_aiDefinition);
}

void Player_AIControlled::SetControllerEnabled(bool enabled) {
    m_aiController->SetEnabled(enabled);
}

std::optional<DeckData> Player_AIControlled::OwnDeck() const {
    // Until SetupConfig has set the definition there is no deck to force.
    return m_aiDefinition ? m_aiDefinition->GetForcedDeck() : std::nullopt;
}
