#pragma once

#include <string>
#include <vector>

#include "engine/content/content.h"
#include "engine/types/enum_table.h"

// What a bot reports, and what a step of its scenario waits for.
enum class BotLogRequestType { EngineConsoleError, SceneLoaded, FSMStateChange, SetTimeout, FinishedFinalBotAction };
const engine::EnumTable& EnumTableOf(BotLogRequestType);

// The steps of one scenario.
class BotActionSequence : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<BotActionSequence>& type);

    struct BotAction {
        static void Describe(engine::TypeBuilder<BotAction>& type);
        BotLogRequestType m_requestType = BotLogRequestType::SceneLoaded;
        std::string m_param;  // a scene, a state of the game, or seconds
    };
    const std::vector<BotAction>& BotActions() const { return m_botActions; }

private:
    int scenario = 0;
    std::vector<BotAction> m_botActions;
};

// All scenarios, by their numbers.
class BotActionSequenceConfiguration : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<BotActionSequenceConfiguration>& type);

    struct ScenarioBotActionSequencePair {
        static void Describe(engine::TypeBuilder<ScenarioBotActionSequencePair>& type);
        int scenario = 0;
        engine::Ref<BotActionSequence> botActionSequence;
    };

    const BotActionSequence* GetBotActionSequence(int scenario) const;  // or none
    std::vector<int> GetConfigScenarioIDs() const;

private:
    std::vector<ScenarioBotActionSequencePair> m_configuration;
};
