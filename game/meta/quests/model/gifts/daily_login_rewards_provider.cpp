#include "game/meta/quests/model/gifts/daily_login_rewards_provider.h"

#include <utility>

#include "engine/time/clock.h"
#include "game/core/text/text.h"
#include "game/meta/quests/model/messages.h"
#include "game/online/providers/claims/tracked_response_flow_manager.h"
#include "game/online/providers/claims/tracked_responses_provider.h"
#include "game/online/requests/auto_refetch_provider.h"
#include "game/online/requests/server_time.h"
#include "game/player/model/cards/inventory_provider.h"
#include "game/player/model/for_asker.h"
#include "game/player/model/rewards/recovered_rewards.h"

namespace {

constexpr std::string_view c_prefix = DailyLoginRewards_ClaimRewardResponse::TrackedResponsePrefix;
constexpr const char* c_errorTitle = "STR_DAILY_LOGIN_REWARDS_CLAIM_ERROR_GENERIC_TITLE";

FailureWords WordsOfFailedGift(const services::BackendAnswer& answer) {
    return FailureWords::Of(answer, {c_errorTitle, "STR_DAILY_LOGIN_REWARDS_CLAIM_ERROR_DIDNT_COMPLETE"});
}

struct ClaimedReward {
    void Fields(RecordFields& field) { field("Reward", Reward); }
    std::shared_ptr<RewardItem> Reward;
};
struct RestoredStreak {
    void Fields(RecordFields& field) { field("succeeded", succeeded); }
    bool succeeded = false;
};

}  // namespace

void DailyLoginRewardsProvider::Describe(engine::TypeBuilder<DailyLoginRewardsProvider>& type) {
    type.Class<Provider>("DailyLoginRewardsProvider");
}

// --- The week

const std::vector<RewardItem>* DailyLoginRewardsProvider::RewardsForWeek() const {
    return m_data && m_data->rewardsForWeek ? &*m_data->rewardsForWeek : nullptr;
}

const RewardItem* DailyLoginRewardsProvider::DailyLoginReward() const {
    return m_data && m_data->dailyLoginReward ? &*m_data->dailyLoginReward : nullptr;
}

QM::DateTime DailyLoginRewardsProvider::NextDailyLoginRewardsTimeUTC() const {
    if (!m_data) return {};
    constexpr double c_day = 24 * 60 * 60;
    return QM::DateTimeHelper::FromUnixTime_Seconds((m_data->daysSinceEpochToday + 1.0) * c_day) -
           ServerTime::LocalTimeOffsetFromServerPerspective();
}

std::chrono::milliseconds DailyLoginRewardsProvider::RemainingTime() const {
    if (!m_refreshTime) return {};
    return std::chrono::duration_cast<std::chrono::milliseconds>(*m_refreshTime - ServerTime::UTCTimeNow());
}

// --- Fetching it

bool DailyLoginRewardsProvider::ShouldRun() const {
    return FetchGate::Get().IsOpen() && ServerTime::IsServerTimeValid();
}

void DailyLoginRewardsProvider::BeginPerformOperation() {
    if (m_owner.HasChanged()) {
        m_data.reset();
        m_refreshTime.reset();
        m_seenThisSession = false;
    }
    FetchDailyLoginRewardsData();
}

void DailyLoginRewardsProvider::PerformOperation() {
    const bool isNextDay = m_refreshTime && RemainingTime() < std::chrono::milliseconds::zero();
    if (isNextDay) m_refreshTime.reset();
    if (isNextDay || m_retry.TakeIfDue()) FetchDailyLoginRewardsData();
}

void DailyLoginRewardsProvider::EndPerformOperation() {
    m_retry.Reset();
}

void DailyLoginRewardsProvider::FetchDailyLoginRewardsData() {
    GSRequestTracker::Send(DailyLoginRewards_GetRewardDataRequest(),
                           ForAsker(WhileAlive(this, &DailyLoginRewardsProvider::OnRequestDataComplete)));
}

void DailyLoginRewardsProvider::OnRequestDataComplete(const PlayerDataPtr& asker,
                                                      const services::BackendAnswer& answer) {
    ClearBlockingDialog();
    if (!asker) return;
    if (auto week = ScriptDataOf<DailyLoginRewardsWeek>(answer)) {
        m_data = std::move(week);
        m_refreshTime = NextDailyLoginRewardsTimeUTC();
        Messaging::Dispatch(Messages::OnDailyLoginRewardsUpdate);
        if (RemainingTime() >= std::chrono::milliseconds::zero()) return m_retry.Reset();
        m_refreshTime.reset();  // the server's clock is a little behind
    }
    m_retry.OnFailure();
}

// --- Claiming

void DailyLoginRewardsProvider::ClaimDailyLoginRewards() {
    GSRequestTracker::Send(DailyLoginRewards_ClaimRewardRequest(TrackedResponsesProvider::IsTracking()),
                           ForAsker(WhileAlive(this, &DailyLoginRewardsProvider::OnRequestRewardClaimComplete)));
    ShowBlockingDialog("STR_DAILY_LOGIN_REWARDS_CLAIMING_REWARD");
}

void DailyLoginRewardsProvider::OnRequestRewardClaimComplete(const PlayerDataPtr& asker,
                                                             const services::BackendAnswer& answer) {
    if (!asker) return ClearBlockingDialog();
    if (answer.Error() == "ALREADY_CLAIMED_TODAY") {
        ClearBlockingDialog();
        return FetchDailyLoginRewardsData();
    }
    // Balances that are read from now on hold the gift already. Those of a lost answer may do so since earlier.
    m_toldBeforeClaim.emplace();
    if (answer.HasErrors()) PlayerInventoryProvider::FetchAgain();
    if (!TrackedResponsesProvider::IsTracking()) return TakeFromAnswer(answer);
    StartRoutine(ResolveClaim(asker, WordsOfFailedGift(answer)));
}

// Without tracking there is nothing else to go by.
void DailyLoginRewardsProvider::TakeFromAnswer(const services::BackendAnswer& answer) {
    const auto claimed = ScriptDataOf<ClaimedReward>(answer);
    if (!claimed || !claimed->Reward) TellThatNothingWasClaimed(WordsOfFailedGift(answer));
    if (claimed && claimed->Reward) KeepForHome(claimed->Reward);
    FetchDailyLoginRewardsData();
}

engine::Routine DailyLoginRewardsProvider::ResolveClaim(std::weak_ptr<PlayerData> asker, FailureWords wordsForNothing) {
    constexpr double c_longestWait = 20;  // seconds: the session may have ended, and home shows the gift then
    const double end = engine::Clock::SinceStartUnscaled() + c_longestWait;
    const auto tracked = TrackedResponsesProvider::Instance();
    TrackedResponsesProvider::FreshState state;
    bool isKnown = false;
    co_await engine::Until([&] {
        isKnown = state.FetchUntilKnown();
        return isKnown || engine::Clock::SinceStartUnscaled() > end;
    });
    if (!PlayerManager::IsCurrent(asker) || !isKnown) {
        ClearBlockingDialog();
        if (PlayerManager::IsCurrent(asker)) LeaveToRecovery();
        m_retry.OnFailure();
        co_return;
    }
    if (!tracked->AreTrackedResponsesPending(c_prefix)) {
        TellThatNothingWasClaimed(wordsForNothing);
        FetchDailyLoginRewardsData();
        co_return;
    }
    const auto pending = tracked->PeekNextPendingResponse(c_prefix);
    if (!tracked->PopTrackedResponseForImmediateOpening(pending)) {  // it is offered again at home
        ClearBlockingDialog();
        FetchDailyLoginRewardsData();
        PlayerInventoryProvider::FetchAgain();  // as the dialog there only shows it
        co_return;
    }
    const auto* const reward = std::any_cast<std::shared_ptr<RewardItem>>(&pending->ResponsePayload);
    KeepForHome(reward ? *reward : nullptr);
    FetchDailyLoginRewardsData();
    tracked->MarkTrackedResponseAsResolved(pending->ResponseId);
}

void DailyLoginRewardsProvider::KeepForHome(std::shared_ptr<RewardItem> reward) {
    PlayerManager::Player().CachedDailyLoginRewards_ActiveReward = std::move(reward);
    PlayerManager::Player().ToldBeforeDailyLoginReward = m_toldBeforeClaim;
}

void DailyLoginRewardsProvider::TellThatNothingWasClaimed(const FailureWords& words) {
    ClearBlockingDialog();
    ShowFriendlyErrorMessageToPlayer(words.title, words.body);
}

// --- Restoring

void DailyLoginRewardsProvider::PayForStreak() {
    GSRequestTracker::Send(DailyLoginRewards_PayForRestoreRequest(),
                           ForAsker(WhileAlive(this, &DailyLoginRewardsProvider::OnRequestPayStreakComplete)));
    ShowBlockingDialog("STR_DAILY_LOGIN_REWARDS_RESTORING_STREAK");
}

void DailyLoginRewardsProvider::OnRequestPayStreakComplete(const PlayerDataPtr& asker,
                                                           const services::BackendAnswer& answer) {
    if (!asker) return ClearBlockingDialog();
    const auto restored = ScriptDataOf<RestoredStreak>(answer);
    if (restored && restored->succeeded) return ClaimDailyLoginRewards();
    ClearBlockingDialog();
    FetchDailyLoginRewardsData();
    PlayerInventoryProvider::FetchAgain();  // the price was taken from the balance already, and may have been paid
}

// --- What the player sees of it

void DailyLoginRewardsProvider::ShowBlockingDialog(const std::string& bodyStringId) {
    m_spinner.Show(bodyStringId, {.delay = 3, .backgroundMaxAlpha = 0.67f, .backgroundFadeIn = 2});
}

void DailyLoginRewardsProvider::ClearBlockingDialog() {
    m_spinner.Clear();
}

void DailyLoginRewardsProvider::ShowFriendlyErrorMessageToPlayer(const std::string& titleStrId,
                                                                 const std::string& bodyStrId) const {
    TellOfClaimError(QM::Text::Get(titleStrId), QM::Text::Get(bodyStrId));
}

void DailyLoginRewardsProvider::ShowFailureCodeMsgToPlayer(const std::string& failCode) const {
    TellOfClaimError(QM::Text::Get(c_errorTitle),
                     QM::Text::Get("STR_DAILY_LOGIN_REWARDS_CLAIM_ERROR_FAILED") + " " + failCode);
}
