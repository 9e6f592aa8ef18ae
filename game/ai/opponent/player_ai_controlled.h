#pragma once

#include "game/match/players/player.h"

class AIDefinition;
class AIEmoteStateMachine;
class ArtificialIntelligenceBase;

// A participant whom the computer plays. Like a person it only asks its deck to play cards and taps its general, so
// the match and its replay see nothing but commands.
class Player_AIControlled : public Player {
public:
    static void Describe(engine::TypeBuilder<Player_AIControlled>& type);

    void OnCreated() override;
    void OnUpdate() override;
    void SetupConfig() override;     // from the match's BotInitData
    void InitController() override;  // the arena is there
    void SetControllerEnabled(bool enabled) override;
    std::optional<DeckData> OwnDeck() const override;

private:
    engine::Ref<AIDefinition> m_aiDefinition;
    ArtificialIntelligenceBase* m_aiController = nullptr;
    AIEmoteStateMachine* m_emoteMachine = nullptr;
};
