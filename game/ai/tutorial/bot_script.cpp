#include "game/ai/tutorial/bot_script.h"

#include <algorithm>

#include "game/core/text/text.h"

void BotScript::Stage::Describe(engine::TypeBuilder<Stage>& type) {
    type.Record("BotScript.Stage");
    type.Field("stageName", &Stage::stageName);
    type.Field("spawnableUnitIds", &Stage::spawnableUnitIds);
    type.Field("deployAllUnits", &Stage::deployAllUnits);
    type.Field("waypointTag", &Stage::waypointTag);
    type.Field("interruptAdvanceEnabled", &Stage::interruptAdvanceEnabled);
    type.Field("loopStage", &Stage::loopStage);
    type.Field("nextStageInterval", &Stage::nextStageInterval);
    type.Field("advanceToNextStageTrigger", &Stage::advanceToNextStageTrigger);
    type.Field("triggerGeneralAbility", &Stage::triggerGeneralAbility);
}

void BotScript::Describe(engine::TypeBuilder<BotScript>& type) {
    type.Class<engine::Asset>("BotScript");
    type.Field("m_botName", &BotScript::m_botName);
    type.Field("m_generalUnitId", &BotScript::m_generalUnitId);
    type.Field("m_stages", &BotScript::m_stages);
}

std::string BotScript::BotName() const {
    return QM::Text::GetIfNotNullOrEmpty(m_botName);
}

std::vector<std::string> BotScript::GetRequiredUnits() const {
    std::vector<std::string> units;
    for (const Stage& stage : m_stages) {
        for (const std::string& unitId : stage.spawnableUnitIds) {
            if (std::ranges::find(units, unitId) == units.end()) units.push_back(unitId);
        }
    }
    return units;
}

bool BotScript::TryAdvanceToNextStage() {
    if (!HasNextStage()) return false;
    ++m_currentStageIndex;
    return true;
}
