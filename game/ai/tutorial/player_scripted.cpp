#include "game/ai/tutorial/player_scripted.h"

#include "game/ai/tutorial/bot_script.h"
#include "game/match/flow/game_manager.h"

void Player_Scripted::Describe(engine::TypeBuilder<Player_Scripted>& type) {
    type.Class<Player>("Player_Scripted");
    ENGINE_FIELDS(m_scriptedBotBehaviourTree);
}

void Player_Scripted::SetupConfig() {
    const std::string& name = GameManager::Instance()->ForcedBotScript();
    m_script = engine::Resources::Load<BotScript>("botscripts/" + name);
    if (!m_script) throw engine::Error("no BotScript \"" + name + "\" in resources/botscripts");
    const std::string botName = m_script->BotName();
    InitMetaData(botName.empty() ? "FTUE BOT" : botName, "", "", 0, 1, 1);
}

void Player_Scripted::InitController() {
    m_script->Init();
    m_next = {};
    m_scriptedBotBehaviourTree->Enable();
}

void Player_Scripted::OnUpdate() {
    Player::OnUpdate();
    if (GameManager::Instance()->IsInGameplayState()) m_scriptedBotBehaviourTree->Tick();
}

std::optional<DeckData> Player_Scripted::OwnDeck() const {
    if (!m_script) return std::nullopt;
    return DeckData(m_script->GeneralUnitId(), m_script->GetRequiredUnits());
}
