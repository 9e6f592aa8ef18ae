#pragma once

#include <chrono>
#include <optional>
#include <string>
#include <vector>

#include "engine/time/routine.h"
#include "game/core/services/provider.h"
#include "game/core/text/date_time_helper.h"
#include "game/online/requests/base_request.h"
#include "game/online/requests/failure_words.h"
#include "game/online/requests/retry_timer.h"
#include "game/online/session/blocking_spinner.h"
#include "game/player/model/data_owner.h"
#include "game/player/model/rewards/reward_item.h"

// Where the player stands in the week of gifts. Days are counted from 1970-01-01, as the server counts them.
struct DailyLoginRewardsWeek {
    void Fields(RecordFields& field) {
        field("totalRewardsClaimed", totalRewardsClaimed)("rewardsStreak", rewardsStreak)("lastClaimDay", lastClaimDay);
        field("rewardsForWeek", rewardsForWeek)("dailyLoginReward", dailyLoginReward);
        field("daysSinceEpochToday", daysSinceEpochToday)("unbrokenStreakReward", unbrokenStreakReward);
    }

    int totalRewardsClaimed = 0;
    int rewardsStreak = 0;                                  // keeps its length while it is broken
    int lastClaimDay = 0;                                   // 0: never
    std::optional<std::vector<RewardItem>> rewardsForWeek;  // Monday first
    std::optional<RewardItem> dailyLoginReward;             // today's
    int daysSinceEpochToday = 0;
    int unbrokenStreakReward = 0;  // today's amount once a broken streak is restored
};
using DailyLoginRewards_GetRewardDataResponse = ResponseOf<DailyLoginRewardsWeek>;

struct DailyLoginRewards_GetRewardDataRequest : BaseRequest {
    DailyLoginRewards_GetRewardDataRequest() : BaseRequest("DailyLoginRewards_GetRewardData") {}
};
struct DailyLoginRewards_ClaimRewardRequest : BaseRequest {
    explicit DailyLoginRewards_ClaimRewardRequest(bool useResponseTracking)
        : BaseRequest("DailyLoginRewards_ClaimReward") {
        SetEventAttribute("useResponseTracking", useResponseTracking);
    }
};
struct DailyLoginRewards_PayForRestoreRequest : BaseRequest {
    DailyLoginRewards_PayForRestoreRequest() : BaseRequest("DailyLoginRewards_PayForRestore") {}
};

// Knows whether today's gift waits, claims it, and restores a broken streak.
class DailyLoginRewardsProvider : public QM::Provider<DailyLoginRewardsProvider> {
public:
    static void Describe(engine::TypeBuilder<DailyLoginRewardsProvider>& type);

    // None, or 0, before the first answer.
    const DailyLoginRewardsWeek* DailyLoginRewardsData() const { return m_data ? &*m_data : nullptr; }
    void SetDailyLoginRewardsData(std::optional<DailyLoginRewardsWeek> data) { m_data = std::move(data); }
    int TotalRewardsClaimed() const { return m_data ? m_data->totalRewardsClaimed : 0; }
    int RewardsStreak() const { return m_data ? m_data->rewardsStreak : 0; }
    int LastClaimDay() const { return m_data ? m_data->lastClaimDay : 0; }
    int DaysSinceEpochToday() const { return m_data ? m_data->daysSinceEpochToday : 0; }
    int UnbrokenStreakReward() const { return m_data ? m_data->unbrokenStreakReward : 0; }
    const std::vector<RewardItem>* RewardsForWeek() const;
    const RewardItem* DailyLoginReward() const;

    bool HasValidData() const { return RewardsForWeek() && DailyLoginReward(); }
    bool IsRewardAvailable() const { return HasValidData() && LastClaimDay() < DaysSinceEpochToday(); }
    // When the player's next day begins; 1970-01-01 without data. Ask only while the server's time is known.
    QM::DateTime NextDailyLoginRewardsTimeUTC() const;
    std::chrono::milliseconds RemainingTime() const;
    bool SeenThisSession() const { return m_seenThisSession; }
    void MarkSeen() { m_seenThisSession = true; }

    // --- The backend. The last two wait behind a dialog, and tell the player what fails.
    void FetchDailyLoginRewardsData();
    void ClaimDailyLoginRewards();
    void PayForStreak();  // claims then, too

    void ShowBlockingDialog(const std::string& bodyStringId);  // unless one stands
    void ClearBlockingDialog();
    void ShowFriendlyErrorMessageToPlayer(const std::string& titleStrId, const std::string& bodyStrId) const;
    void ShowFailureCodeMsgToPlayer(const std::string& failCode) const;

    bool ShouldRun() const override;
    void BeginPerformOperation() override;
    void PerformOperation() override;
    void EndPerformOperation() override;

private:
    DataOwner m_owner;
    std::optional<DailyLoginRewardsWeek> m_data;
    void OnRequestDataComplete(const PlayerDataPtr& asker, const services::BackendAnswer& answer);
    void OnRequestRewardClaimComplete(const PlayerDataPtr& asker, const services::BackendAnswer& answer);
    void OnRequestPayStreakComplete(const PlayerDataPtr& asker, const services::BackendAnswer& answer);
    void TakeFromAnswer(const services::BackendAnswer& answer);
    engine::Routine ResolveClaim(std::weak_ptr<PlayerData> asker, FailureWords wordsForNothing);
    void KeepForHome(std::shared_ptr<RewardItem> reward);
    void TellThatNothingWasClaimed(const FailureWords& words);

    bool m_seenThisSession = false;
    std::optional<QM::DateTime> m_refreshTime;  // when the next day begins
    RetryTimer m_retry;
    std::optional<ToldHoldings> m_toldBeforeClaim;
    BlockingSpinner m_spinner;
};
