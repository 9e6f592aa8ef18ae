#pragma once

#include <string>
#include <vector>

#include "engine/content/content.h"

// How the tutorial's opponent plays: in stages, each with its units, the place for them, and what leads to the next.
class BotScript : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<BotScript>& type);

    struct Stage {
        static void Describe(engine::TypeBuilder<Stage>& type);

        std::string stageName;  // for authors
        std::vector<std::string> spawnableUnitIds;
        bool deployAllUnits = false;  // in the order of the list, one a pass; else any of them
        std::string waypointTag;
        bool interruptAdvanceEnabled = false;
        bool loopStage = false;                 // when a pass is over
        float nextStageInterval = 0;            // seconds; 0 or less: none
        std::string advanceToNextStageTrigger;  // a bus message with one text; empty: none
        bool triggerGeneralAbility = false;
    };

    void Init() { m_currentStageIndex = 0; }  // for each match
    std::string BotName() const;
    const std::string& GeneralUnitId() const { return m_generalUnitId; }
    std::vector<std::string> GetRequiredUnits() const;  // of all stages, each once
    bool StagesEmpty() const { return m_stages.empty(); }
    const Stage& CurrentStage() const { return m_stages.at(m_currentStageIndex); }
    bool HasNextStage() const { return m_currentStageIndex + 1 < m_stages.size(); }
    bool TryAdvanceToNextStage();

private:
    std::string m_botName;  // a text's id
    std::string m_generalUnitId;
    std::vector<Stage> m_stages;
    std::size_t m_currentStageIndex = 0;
};
