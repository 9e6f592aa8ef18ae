#pragma once

#include <string>
#include <vector>

#include "engine/canvas/image.h"
#include "engine/shown/models/particle_system.h"
#include "game/audio/playback/audio_id.h"
#include "game/player/model/rewards/reward_item.h"
#include "game/ui/text/data_binding.h"
#include "game/ui/text/ui_text.h"
#include "game/ui/tweens/tweener.h"
#include "game/widgets/currency/timers/front_end_timer.h"

// Base of the cards of the week of gifts: each shows an amount of one currency, which a tap explains.
class DailyLoginRewardsEntry : public DataBindingView {
public:
    static void Describe(engine::TypeBuilder<DailyLoginRewardsEntry>& type);

    void ShowTooltip() const;

protected:
    // Remembers the currency, and shows its picture on all of them.
    void ShowCurrencyOf(const RewardItem& reward, const std::vector<engine::Ref<engine::Image>>& images);

private:
    CurrencyType m_currencyType = CurrencyType::UNKNOWN;
    engine::Ref<engine::Image> m_explainedImage;
};

// Today's gift. After a day that was missed there are two of them: without the streak, and with it for a price.
class DailyLoginRewardsActiveEntry : public DailyLoginRewardsEntry {
public:
    static void Describe(engine::TypeBuilder<DailyLoginRewardsActiveEntry>& type);

    void Populate(const RewardItem& reward, int baseAmount, int isoWeekday, int streak, bool streakBroken,
                  bool claimedToday, bool repayCard);
    void Claim();
    void PlayClaimAnim();
    void ResetClaimAnim();
    void ShowInfo() const;
    bool IsAnim() const;

    void OnDestroyed() override;

private:
    void ShowRestorePrice(int amount, int multiplierIndex, int streak);
    void ShowWithoutStreak(int baseAmount);
    void ShowWithStreak(int amount, int multiplierIndex, int streak);
    void CountDownToNextDay();
    void OnTimerFinished();

    engine::Ref<UIText> m_streakText, m_rewardText, m_multiplierText, m_weekdayText, m_restoreButtonText;
    engine::Ref<engine::Image> m_rewardItemImage;
    engine::Ref<FrontEndTimer> m_timer;
    engine::Ref<Tweener> m_tween;
    engine::Ref<engine::ParticleSystem> m_particles;
    AudioID m_audioOnClaim;

    bool m_claimedToday = false;
    bool m_repayCard = false;
    engine::Event<>::Token m_onTimerFinished = 0;
};

// What waits on one of the days to come, if none is missed.
class DailyLoginRewardsFutureEntry : public DailyLoginRewardsEntry {
public:
    static void Describe(engine::TypeBuilder<DailyLoginRewardsFutureEntry>& type);

    void Populate(const RewardItem& reward, int isoWeekday, int streak, bool claimedToday);

private:
    std::vector<engine::Ref<engine::Image>> m_rewardItemImages;
    engine::Ref<UIText> m_weekdayText, m_streakText, m_multiplierText, m_streakRewardText, m_standardRewardText;
};

// Yesterday's.
class DailyLoginRewardsPastEntry : public DailyLoginRewardsEntry {
public:
    static void Describe(engine::TypeBuilder<DailyLoginRewardsPastEntry>& type);

    void Populate(const RewardItem& reward);

private:
    engine::Ref<engine::Image> m_rewardItemImage;
    bool m_claimed = false;
};
