#pragma once

#include <vector>

#include "game/core/messages/listening.h"
#include "game/meta/quests/ui/gifts/daily_login_rewards_entries.h"
#include "game/ui/screens/base_screen.h"

// The week of gifts: yesterday's, today's and those to come. After a day that was missed it offers today's without the
// streak, and for a price with it. It leaves by itself once today's was claimed.
class DailyLoginRewardsScreen : public BaseScreen {
public:
    static void Describe(engine::TypeBuilder<DailyLoginRewardsScreen>& type);

    void RebuildUI();
    void PressedClaimed();
    void PayForStreak();
    void Close();

    void Process(float timeStep) override;
    void OnShowStarted(const ScreenPayload& payload, StackInteraction stackInteraction) override;
    void OnHideStarted(const ScreenPayload& payload, StackInteraction stackInteraction) override;

private:
    bool HasWeek() const;
    bool ShowCloseButton() const { return m_streakBreak || m_claimedToday || m_claimFailed || !HasWeek(); }
    void FindState();
    void RememberStreakBreak(bool broken) const;
    void ShowBrokenStreak() const;
    void ShowWeek() const;
    void OnDailyLoginRewardsUpdate();
    void OnClaimFailed();
    engine::Routine TriggerClaimed();

    engine::Ref<DailyLoginRewardsPastEntry> m_yesterdayCard;
    engine::Ref<DailyLoginRewardsActiveEntry> m_activeRewardCard;
    std::vector<engine::Ref<DailyLoginRewardsFutureEntry>> m_futureRewardCards;  // tomorrow's first
    engine::Ref<UIText> m_streakText;
    engine::Ref<DailyLoginRewardsActiveEntry> m_standardRewardCard, m_continueStreakRewardCard;

    bool m_neverClaimed = false;  // or today for the first time
    bool m_claimedPressed = false;
    bool m_payPressed = false;
    bool m_claimFailed = false;
    bool m_streakBreak = false;
    bool m_claimedToday = false;
    QM::Listening m_listening;
};
