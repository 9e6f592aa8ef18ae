#pragma once

#include <vector>

#include "game/core/services/provider.h"
#include "game/meta/events/model/data/player_event_record.h"

// Claims the next rung of the entry that is looked at, and remembers what it gave.
class BattleLadderClaimProvider : public QM::Provider<BattleLadderClaimProvider> {
public:
    static void Describe(engine::TypeBuilder<BattleLadderClaimProvider>& type);

    void SetVisibleRecord(PlayerEventRecordPtr record) {
        m_playerEventRecord = std::move(record);
    }  // none: claim nothing

    bool PendingFinalGachaClaim() const { return m_isPendingFinalGachaClaim; }  // a chest was granted and not opened
    void OnFinalGachaClaimed() { m_isPendingFinalGachaClaim = false; }
    // What a rung gave in this run. Empty for one that gave nothing, or was claimed in an earlier run.
    std::vector<RewardItem> GetMostRecentRewardsForPip(int pipIndex, bool removeIfFound);

    bool ShouldRun() const override { return m_playerEventRecord != nullptr; }
    void BeginPerformOperation() override {}
    void PerformOperation() override {}
    void EndPerformOperation() override {}

private:
    PlayerEventRecordPtr m_playerEventRecord;
    bool m_isPendingFinalGachaClaim = false;
};
