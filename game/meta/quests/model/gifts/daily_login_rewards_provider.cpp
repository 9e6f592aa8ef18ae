#include "game/meta/quests/model/gifts/daily_login_rewards_provider.h"

void DailyLoginRewardsProvider::Describe(engine::TypeBuilder<DailyLoginRewardsProvider>& type) {
    type.Class<Provider>("DailyLoginRewardsProvider");
}

const std::vector<RewardItem>* DailyLoginRewardsProvider::RewardsForWeek() const {
    return m_data && m_data->rewardsForWeek ? &*m_data->rewardsForWeek : nullptr;
}

const RewardItem* DailyLoginRewardsProvider::DailyLoginReward() const {
    return m_data && m_data->dailyLoginReward ? &*m_data->dailyLoginReward : nullptr;
}

QM::DateTime DailyLoginRewardsProvider::NextDailyLoginRewardsTimeUTC() const {
    return {};
}
std::chrono::milliseconds DailyLoginRewardsProvider::RemainingTime() const {
    return {};
}

void DailyLoginRewardsProvider::FetchDailyLoginRewardsData() {}
void DailyLoginRewardsProvider::ClaimDailyLoginRewards() {}
void DailyLoginRewardsProvider::PayForStreak() {}

void DailyLoginRewardsProvider::ShowBlockingDialog(const std::string& /*bodyStringId*/) {}
void DailyLoginRewardsProvider::ClearBlockingDialog() {}
void DailyLoginRewardsProvider::ShowFriendlyErrorMessageToPlayer(const std::string& /*titleStrId*/,
                                                                 const std::string& /*bodyStrId*/) const {}
void DailyLoginRewardsProvider::ShowFailureCodeMsgToPlayer(const std::string& /*failCode*/) const {}

bool DailyLoginRewardsProvider::ShouldRun() const {
    return false;
}
void DailyLoginRewardsProvider::BeginPerformOperation() {}
void DailyLoginRewardsProvider::PerformOperation() {}
void DailyLoginRewardsProvider::EndPerformOperation() {}
