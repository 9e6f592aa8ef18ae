#pragma once

#include <string>
#include <vector>

#include "engine/objects/scene_object.h"
#include "game/ai/opponent/ai_emote_personality_config.h"
#include "game/core/messages/listening.h"
#include "game/core/utilities/ranges.h"

class LockstepEntityReference;
class Player;
class Player_AIControlled;

// Lets a computer opponent react to the match with emotes, like a person: a moment after the event, and then not again
// for a while.
class AIEmoteStateMachine : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<AIEmoteStateMachine>& type);

    struct AIEmotePersonalityConfigMapping {
        static void Describe(engine::TypeBuilder<AIEmotePersonalityConfigMapping>& type);
        engine::Ref<AIEmotePersonalityConfig> Config;
        float SelectionChance = 0;                  // what all together lack to 1 is the chance of a silent opponent
        QM::MinMaxRange CooldownIntervalRange;      // seconds
        QM::MinMaxRange EmoteRequestIntervalRange;  // seconds
    };

    void Init(Player_AIControlled& aiPlayer);  // without it the opponent stays silent
    AIEmotePersonalityConfig* ActiveEmotePersonality() const;

    void OnUpdate() override;
    void OnDestroyed() override;

private:
    void ListenForTriggers(bool listen);
    void OnEmoteTriggerReceived(AIEmoteTrigger trigger);
    void OnEventOf(const Player* player, AIEmoteTrigger ofBot, AIEmoteTrigger ofHuman);  // none: nothing

    void OnGameplayStart() { OnEmoteTriggerReceived(AIEmoteTrigger::GameStart); }
    void OnTowerDestroyed(int playerIdx, LockstepEntityReference* tower);
    void OnPointOwnershipChange(Player* owner);
    void OnAfterBonusCardPlayed(std::string unitId, Player* deployingPlayer);
    void OnMatchEnded(Player* winner);
    void OnPlayerTriggeredEmote(Player* player);

    std::vector<AIEmotePersonalityConfigMapping> m_personalityConfigMappings;
    const AIEmotePersonalityConfigMapping* m_active = nullptr;
    Player_AIControlled* m_aiPlayer = nullptr;
    std::string m_pendingEmoteId;  // empty: none
    float m_cooldownTimer = 0;     // seconds
    float m_requestTimer = 0;      // seconds
    bool m_listeningForTriggers = false;
    QM::Listening m_listening;
};
