#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "game/core/services/provider.h"
#include "game/meta/chests/model/opening/comet_screen_payload.h"
#include "game/meta/events/model/data/player_event_record.h"
#include "game/online/session/blocking_spinner.h"

// Claims what the entry that is looked at has reached, one rung after the other, and remembers what they gave. A claim
// that fails waits until the entry is looked at again.
class BattleLadderClaimProvider : public QM::Provider<BattleLadderClaimProvider> {
public:
    static void Describe(engine::TypeBuilder<BattleLadderClaimProvider>& type);
    static constexpr const char* c_finalGachaButtonTag = "FinalLadderGachaClaimButton";

    void SetVisibleRecord(PlayerEventRecordPtr record);  // none: no entry is looked at
    // Ends it, once all that it has reached is claimed and its chest was opened.
    void FinalizeWhenClaimed(const PlayerEventRecordPtr& record);

    // A chest that was granted waits to be opened. Until then nobody fights in events.
    bool PendingFinalGachaClaim() const { return m_chest.has_value(); }
    int PendingGachaRung() const { return m_chest ? m_chest->rung : -1; }
    const std::optional<ToldHoldings>& ToldBeforeGacha() const { return m_toldBeforeClaim; }
    void OnFinalGachaClaimed();  // it was opened
    // What a rung gave in this run. Empty for one that gave nothing, or was claimed in an earlier run.
    std::vector<RewardItem> GetMostRecentRewardsForPip(int pipIndex, bool removeIfFound);

    bool ShouldRun() const override;  // not behind a loading screen: the player is to see what is won
    void BeginPerformOperation() override {}
    void PerformOperation() override;
    void EndPerformOperation() override { m_rewardsResponseDialog.Clear(); }

private:
    struct GrantedChest {
        PlayerEventRecordPtr record;
        int rung;
    };

    void ClaimNext();
    void OnAnswer(const PlayerEventRecordPtr& record, int rung, bool success, const std::vector<RewardItem>& awarded);
    void TakeChest(const PlayerEventRecordPtr& record, int rung, const std::vector<RewardItem>& awarded);
    void ForgetUnreachableChest();
    void RestrictInput();

    PlayerEventRecordPtr m_playerEventRecord;  // whose rungs are to be claimed
    PlayerEventRecordPtr m_recordToFinalize;
    bool m_isInView = false;

    bool m_waitingForRewardsFromServer = false;
    float m_rewardsResponseTimer = 0;
    BlockingSpinner m_rewardsResponseDialog;
    std::map<int, std::vector<RewardItem>> m_rewardItemsClaimedDuringSession;  // by rung
    std::optional<GrantedChest> m_chest;
    std::optional<ToldHoldings> m_toldBeforeClaim;
    bool m_isRestrictingInput = false;
};
