#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/types/enum_table.h"
#include "game/core/settings/settings_asset.h"
#include "game/meta/quests/model/battle/quest_trackers.h"

enum class QuestTrackerType { UnitCount, PlayerEvent };
const engine::EnumTable& EnumTableOf(QuestTrackerType);

enum class QuestPlayerFilter { None, Local, Remote };  // whose events count
const engine::EnumTable& EnumTableOf(QuestPlayerFilter);

using QuestTrackers = std::map<std::string, std::unique_ptr<IQuestTracker>>;  // by the key of their report

// What is counted during a battle. Each key is a deed that the server's quests can ask for.
class QuestTrackerConfig : public QM::SingletonSettingsAsset<QuestTrackerConfig> {
public:
    static void Describe(engine::TypeBuilder<QuestTrackerConfig>& type);

    struct QuestTrackerData {
        static void Describe(engine::TypeBuilder<QuestTrackerData>& type);

        std::string m_trackerType;
        QuestTrackerType m_questTrackerType = QuestTrackerType::UnitCount;
        std::string m_messageName;
        QuestPlayerFilter m_questPlayerFilter = QuestPlayerFilter::None;
    };

    QuestTrackers BuildQuestTrackerList() const;  // they count from now on
    const std::vector<QuestTrackerData>& Trackers() const { return m_questTrackerData; }

private:
    std::vector<QuestTrackerData> m_questTrackerData;
};
