#include "game/meta/quests/ui/gifts/daily_reward_button.h"

#include "game/core/services/tutorial_progress.h"
#include "game/meta/quests/model/gifts/daily_login_rewards_provider.h"
#include "game/meta/quests/ui/gifts/daily_login_rewards_screen.h"
#include "game/ui/screens/screen_manager.h"
#include "game/widgets/parts.h"

void DailyRewardButton::Describe(engine::TypeBuilder<DailyRewardButton>& type) {
    type.Class<engine::Component>("DailyRewardButton");
    ENGINE_FIELDS(m_root, m_callToAction);
    type.Operation("OnClicked", &DailyRewardButton::OnClicked);
}

void DailyRewardButton::OnClicked() const {
    if (const auto screens = ScreenManager::Instance()) screens->Show<DailyLoginRewardsScreen>();
}

void DailyRewardButton::OnUpdate() {
    const DailyLoginRewardsProvider& gifts = *DailyLoginRewardsProvider::Instance();
    ShowPart(m_root, gifts.HasValidData());
    ShowPart(m_callToAction, gifts.IsRewardAvailable());
}

void DailyLoginRewardsStreakBinding::Describe(engine::TypeBuilder<DailyLoginRewardsStreakBinding>& type) {
    type.Class<DataBindingView>("DailyLoginRewardsStreakBinding");
    type.Member("Streak", &DailyLoginRewardsStreakBinding::Streak);
}

int DailyLoginRewardsStreakBinding::Streak() const {
    if (!TutorialProgress::Get().IsLastSetComplete()) return 1;
    const DailyLoginRewardsProvider& gifts = *DailyLoginRewardsProvider::Instance();
    return gifts.RewardsStreak() + (gifts.LastClaimDay() < gifts.DaysSinceEpochToday() ? 1 : 0);
}
