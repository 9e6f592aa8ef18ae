#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/content/content.h"

// What a computer opponent reacts to with an emote.
enum class AIEmoteTrigger {
    GameStart,
    BotTowerDestroyed,
    HumanTowerDestroyed,
    BotCapturedGate,
    HumanCapturedGate,
    BotUsedGateCard,
    HumanUsedGateCard,
    BotWins,
    BotLosesOrTies,
    BotUsedEmote,
    HumanUsedEmote,
};
const engine::EnumTable& EnumTableOf(AIEmoteTrigger);

// The temper of a computer opponent: which emotes it answers events with, and how often.
class AIEmotePersonalityConfig : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<AIEmotePersonalityConfig>& type);

    struct EmoteTriggerMapping {
        static void Describe(engine::TypeBuilder<EmoteTriggerMapping>& type);

        struct EmoteChance {
            static void Describe(engine::TypeBuilder<EmoteChance>& type);
            std::string emoteId;
            float usageChance = 0;  // those of one event add up to at most 1
        };
        AIEmoteTrigger trigger = AIEmoteTrigger::GameStart;
        std::vector<EmoteChance> emotes;
    };

    std::optional<std::string> SelectEmoteIdForTrigger(AIEmoteTrigger trigger) const;  // by chance; often none

private:
    std::vector<EmoteTriggerMapping> m_emoteConfig;  // the first of a trigger counts
};
