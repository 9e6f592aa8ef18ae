#include "game/meta/quests/model/battle/quest_tracker_config.h"

#include "game/match/flow/game_manager.h"

const engine::EnumTable& EnumTableOf(QuestTrackerType) {
    static constexpr engine::EnumMember members[] = {{"UnitCount", 0}, {"PlayerEvent", 1}};
    static constexpr engine::EnumTable table{"QuestTrackerType", members};
    return table;
}

const engine::EnumTable& EnumTableOf(QuestPlayerFilter) {
    static constexpr engine::EnumMember members[] = {{"None", 0}, {"Local", 1}, {"Remote", 2}};
    static constexpr engine::EnumTable table{"QuestPlayerFilter", members};
    return table;
}

void QuestTrackerConfig::Describe(engine::TypeBuilder<QuestTrackerConfig>& type) {
    type.Class<SingletonSettingsAsset>("QuestTrackerConfig");
    ENGINE_FIELDS(m_questTrackerData);
}

void QuestTrackerConfig::QuestTrackerData::Describe(engine::TypeBuilder<QuestTrackerData>& type) {
    type.Record("QuestTrackerConfig.QuestTrackerData");
    ENGINE_FIELDS(m_trackerType, m_questTrackerType, m_messageName, m_questPlayerFilter);
}

QuestTrackers QuestTrackerConfig::BuildQuestTrackerList() const {
    const GameManager& match = *GameManager::Instance();
    QuestTrackers trackers;
    for (const QuestTrackerData& data : m_questTrackerData) {
        Player* const owner = data.m_questPlayerFilter == QuestPlayerFilter::Local    ? match.GetLocalPlayer()
                              : data.m_questPlayerFilter == QuestPlayerFilter::Remote ? match.GetRemotePlayer()
                                                                                      : nullptr;
        std::unique_ptr<IQuestTracker>& tracker = trackers[data.m_trackerType];
        if (data.m_questTrackerType == QuestTrackerType::UnitCount) {
            tracker = std::make_unique<UnitCountQuestTracker>(data.m_messageName, owner);
        } else {
            tracker = std::make_unique<PlayerEventCounterQuestTracker>(data.m_messageName, owner);
        }
    }
    return trackers;
}
