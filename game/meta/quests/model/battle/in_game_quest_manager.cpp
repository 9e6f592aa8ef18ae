#include "game/meta/quests/model/battle/in_game_quest_manager.h"

#include "game/meta/quests/model/quests/quests_provider.h"

void InGameQuestManager::Describe(engine::TypeBuilder<InGameQuestManager>& type) {
    type.Class<Singleton>("InGameQuestManager");
}

void InGameQuestManager::OnCreated() {
    OnAwake(this);
    BattleQuests::Set(this);
}

void InGameQuestManager::OnDestroyed() {
    BattleQuests::Set(nullptr);
    Singleton::OnDestroyed();
}

// The trackers find the players through the match.
void InGameQuestManager::StartRunning(Player& /*localPlayer*/, Player& /*remotePlayer*/) {
    m_trackers = QuestTrackerConfig::Instance()->BuildQuestTrackerList();
    m_isRunning = true;
}

void InGameQuestManager::StopRunning(bool reportProgressToBackend) {
    for (const auto& [key, tracker] : m_trackers) tracker->Shutdown();
    if (reportProgressToBackend) ReportProgressToBackend();
    m_isRunning = false;
}

void InGameQuestManager::ReportProgressToBackend() const {
    QuestsProvider::ProgressMappings progress;
    for (const auto& [key, tracker] : m_trackers) progress[key] = tracker->TrackerData();
    QuestsProvider::Instance()->SignalQuestProgress(progress);
}
