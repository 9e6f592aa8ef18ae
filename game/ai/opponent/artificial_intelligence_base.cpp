/*
 * Ties a deciding component to the player it plays for and the definition it follows, and logs
 * under that player's name. Init must come before any message that gets past the filter, since the
 * log line reads the player.
 */
#include "game/ai/opponent/artificial_intelligence_base.h"

#include "game/ai/opponent/ai_definition.h"
#include "game/ai/opponent/player_ai_controlled.h"
#include "game/core/services/soak_test.h"

void ArtificialIntelligenceBase::Describe(engine::TypeBuilder<ArtificialIntelligenceBase>& type) {
    type.Class<engine::Component>("ArtificialIntelligenceBase");
}

void ArtificialIntelligenceBase::Init(Player_AIControlled& aiPlayer, AIDefinition& aiDef) {
    m_player = &aiPlayer;
    m_aiDef = aiDef;
    m_initialised = true;
}

void ArtificialIntelligenceBase::WriteModuleLogMessage(std::string_view message, QM::LogLevel logLevel) const {
    // An error gets past the soak test's silence.
    if (message.empty() || (logLevel != QM::LogLevel::Error && SoakTest::Get().OpponentsTellErrorsOnly())) return;
    QM::ModuleLog::Get("ArtificialIntelligenceBase")
        .Write(m_player->DisplayName() + " (" + Name() + "): " + std::string(message), logLevel);
}
