#pragma once

#include "game/core/services/singleton.h"
#include "game/match/surroundings/match_surroundings.h"
#include "game/meta/quests/model/battle/quest_tracker_config.h"

// Counts what quests care about while a match runs, and reports it once the match has a result.
class InGameQuestManager : public QM::Singleton<InGameQuestManager>, public BattleQuests {
public:
    static void Describe(engine::TypeBuilder<InGameQuestManager>& type);

    bool IsRunning() const override { return m_isRunning; }
    void StartRunning(Player& localPlayer, Player& remotePlayer) override;  // with all counts at 0
    void StopRunning(bool reportProgressToBackend) override;
    void ReportProgressToBackend() const;

    void OnCreated() override;
    void OnDestroyed() override;

private:
    QuestTrackers m_trackers;
    bool m_isRunning = false;
};
