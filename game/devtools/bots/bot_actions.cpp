/*
 * Describes the assets of the bot scenarios to the type system and finds a sequence by its
 * scenario number. A configuration pairs numbers with references to sequences, and a sequence
 * holds the steps that BotActionRunner follows in order. The lookup goes by the number in the
 * pair, not by the one stored in the sequence.
 */
#include "game/devtools/bots/bot_actions.h"

#include <algorithm>

const engine::EnumTable& EnumTableOf(BotLogRequestType) {
    // The numbers follow the enumerators in the header, which count from 0. BotLogger sends these
    // names as the type of a record, so whoever receives the records depends on their spelling.
    static constexpr engine::EnumMember members[] = {{"EngineConsoleError", 0},
                                                     {"SceneLoaded", 1},
                                                     {"FSMStateChange", 2},
                                                     {"SetTimeout", 3},
                                                     {"FinishedFinalBotAction", 4}};
    static constexpr engine::EnumTable table{"BotLogger.LogRequestType", members};
    return table;
}

void BotActionSequence::BotAction::Describe(engine::TypeBuilder<BotAction>& type) {
    type.Record("BotActionSequence.BotAction");
    ENGINE_FIELDS(m_requestType, m_param);
}

void BotActionSequence::Describe(engine::TypeBuilder<BotActionSequence>& type) {
    type.Class<engine::Asset>("BotActionSequence");
    ENGINE_FIELDS(scenario, m_botActions);
}

void BotActionSequenceConfiguration::ScenarioBotActionSequencePair::Describe(
    engine::TypeBuilder<ScenarioBotActionSequencePair>& type) {
    type.Record("BotActionSequenceConfiguration.ScenarioBotActionSequencePair");
    ENGINE_FIELDS(scenario, botActionSequence);
}

void BotActionSequenceConfiguration::Describe(engine::TypeBuilder<BotActionSequenceConfiguration>& type) {
    type.Class<engine::Asset>("BotActionSequenceConfiguration");
    ENGINE_FIELDS(m_configuration);
}

const BotActionSequence* BotActionSequenceConfiguration::GetBotActionSequence(int scenario) const {
    // The first pair with the number wins; a later duplicate is not reached.
    const auto found = std::ranges::find(m_configuration, scenario, &ScenarioBotActionSequencePair::scenario);
    return found == m_configuration.end() ? nullptr : found->botActionSequence.Get();
}

std::vector<int> BotActionSequenceConfiguration::GetConfigScenarioIDs() const {
    // Keeps the configured order and any duplicates.
    std::vector<int> ids;
    for (const ScenarioBotActionSequencePair& pair : m_configuration) ids.push_back(pair.scenario);
    return ids;
}
