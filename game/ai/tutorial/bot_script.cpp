#include "game/ai/tutorial/bot_script.h"

#include <algorithm>

#include "game/core/text/text.h"

void BotScript::Stage::Describe(engine::TypeBuilder<Stage>& type) {
    type.Record("BotScript.Stage");
    ENGINE_FIELDS(stageName, spawnableUnitIds, deployAllUnits, waypointTag, interruptAdvanceEnabled, loopStage,
                  nextStageInterval, advanceToNextStageTrigger, triggerGeneralAbility);
}

void BotScript::Describe(engine::TypeBuilder<BotScript>& type) {
    type.Class<engine::Asset>("BotScript");
    ENGINE_FIELDS(m_botName, m_generalUnitId, m_stages);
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
