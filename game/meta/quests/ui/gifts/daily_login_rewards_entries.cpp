/*
 * Fills the cards of the week of gifts: today's, those to come and yesterday's. The screen hands
 * each card its reward and streak; the card remembers the currency for its tooltip, writes its
 * labels and then refreshes its bindings, so the flags they read must be set before that. Today's
 * card also runs the claim animation and, once claimed, a countdown that fetches the next day's
 * data. The streak passed in goes up with a claim, which is why several methods shift it by one
 * depending on whether today has been claimed.
 */
#include "game/meta/quests/ui/gifts/daily_login_rewards_entries.h"

#include <cmath>
#include <utility>

#include "engine/base/letter_case.h"
#include "engine/device/stored_settings.h"
#include "game/audio/playback/audio_controller.h"
#include "game/core/text/text.h"
#include "game/meta/quests/ui/gifts/bonus_dialog.h"
#include "game/meta/quests/ui/gifts/login_week.h"
#include "game/online/requests/server_time.h"
#include "game/player/model/currencies.h"
#include "game/widgets/currency/currency_assets.h"
#include "game/widgets/display/tooltips/corvane_tooltip.h"
#include "game/widgets/parts.h"

namespace {

constexpr float c_baseScale = 0.7f, c_scaleModifier = 0.06f;  // of a factor, and for each step of the streak

// The longer the streak, the larger its factor.
void ShowFactor(const engine::Ref<UIText>& label, int index, const std::string& multiplier) {
    // A factor that can't be parsed shows as x1. The label's parent is scaled, not the label:
    // index 0 gives 0.7 and index 5 gives 0.7 + 0.06 * 5 = 1.0.
    if (!label) return;
    label->SetText(QM::Format("x{0:0.##}", QM::ParseNumber(multiplier).value_or(1)));
    const float scale = c_baseScale + c_scaleModifier * static_cast<float>(index);
    label->sceneObject().Parent()->transform().SetLocalScale({scale, scale, scale});
}

std::string ShortStreak(int streak) {
    // The longest streak itself is still written as a number; only those above it become the text
    // for the maximum.
    return streak > LoginWeek::c_longestStreakShown ? QM::Text::Get("STR_DAILY_LOGIN_REWARDS_MAX")
                                                    : std::to_string(streak);
}

}  // namespace

// --- What they share

void DailyLoginRewardsEntry::Describe(engine::TypeBuilder<DailyLoginRewardsEntry>& type) {
    type.Class<DataBindingView>("DailyLoginRewardsEntry");
    type.Operation("ShowTooltip", &DailyLoginRewardsEntry::ShowTooltip);
}

void DailyLoginRewardsEntry::ShowCurrencyOf(const RewardItem& reward,
                                            const std::vector<engine::Ref<engine::Image>>& images) {
    m_currencyType = CurrencyHelper::Find(reward.CurrencyType()).value_or(CurrencyType::UNKNOWN);
    // Kept even when the currency turns out to be unknown, and it may be null; ShowTooltip tests
    // for both.
    m_explainedImage = images.empty() ? nullptr : images.front();
    if (m_currencyType == CurrencyType::UNKNOWN) return;
    const CurrencyAssetSet& assets = CurrencyAssets::GetAssets(m_currencyType);
    const bool isShard = CurrencyHelper::IsShardTypeCurrency(m_currencyType);
    for (const auto& image : images) {
        if (image) image->SetSprite(isShard ? assets.LargeUISprite : assets.PileOfSprite);
    }
}

void DailyLoginRewardsEntry::ShowTooltip() const {
    if (!CorvaneTooltip::Instance() || !m_explainedImage || m_currencyType == CurrencyType::UNKNOWN) return;
    // The text's key is built from the enum's name, so renaming a currency's enumerator changes
    // the key that is looked up. A value named Gem would give STR_GEM_NODIGIT.
    const std::string name = "STR_" + engine::UpperCase(engine::EnumName(m_currencyType)) + "_NODIGIT";
    CorvaneTooltip::Instance()->ShowStandardMode(
        QM::Text::Get(name), CurrencyHelper::GetTooltipDescription(m_currencyType), m_explainedImage->GetSprite(),
        engine::RectTransform::Of(m_explainedImage->sceneObject()), {}, true);
}

// --- Today's

void DailyLoginRewardsActiveEntry::Describe(engine::TypeBuilder<DailyLoginRewardsActiveEntry>& type) {
    type.Class<DailyLoginRewardsEntry>("DailyLoginRewardsActiveEntry");
    ENGINE_FIELDS(m_streakText, m_rewardText, m_multiplierText, m_weekdayText, m_restoreButtonText, m_rewardItemImage,
                  m_timer, m_tween, m_particles, m_audioOnClaim);
    // Bindings read these by name. IsAnim is a method, so its answer is worked out when asked for
    // rather than stored.
    type.Member("ClaimedToday", &DailyLoginRewardsActiveEntry::m_claimedToday);
    type.Member("RepayCard", &DailyLoginRewardsActiveEntry::m_repayCard);
    type.Member("IsAnim", &DailyLoginRewardsActiveEntry::IsAnim);
    type.Operation("ShowInfo", &DailyLoginRewardsActiveEntry::ShowInfo);
}

void DailyLoginRewardsActiveEntry::Populate(const RewardItem& reward, int baseAmount, int isoWeekday, int streak,
                                            bool streakBroken, bool claimedToday, bool repayCard) {
    // The factor must not change when today's gift is taken. With a streak of 3 before the claim
    // the index comes from 3; after it the streak is 4, and 4 - 1 gives 3 again.
    const int multiplierIndex = LoginWeek::GetStreakMultiplierIndex(streak - (claimedToday ? 1 : 0));
    ShowCurrencyOf(reward, {m_rewardItemImage});
    m_repayCard = repayCard;
    m_claimedToday = claimedToday;
    WriteLabel(m_weekdayText, LoginWeek::TextOfWeekday(isoWeekday));
    // A broken streak has two cards: the one to repay shows the reward's own amount with a price,
    // the other the base amount without a factor. repayCard counts only when the streak is broken.
    if (streakBroken && repayCard) {
        ShowRestorePrice(reward.AmountToGive(), multiplierIndex, streak);
    } else if (streakBroken) {
        ShowWithoutStreak(baseAmount);
    } else {
        ShowWithStreak(reward.AmountToGive(), multiplierIndex, streak);
    }
    RefreshBindings();
}

void DailyLoginRewardsActiveEntry::ShowRestorePrice(int amount, int multiplierIndex, int streak) {
    const std::string price = std::to_string(LoginWeek::RestorePrice(multiplierIndex));
    const std::optional<CurrencyType> currency = CurrencyHelper::Find(LoginWeek::RestoreCurrency());
    // If the currency can't be found, the button still shows the bare price.
    WriteLabel(m_restoreButtonText, currency ? CurrencyAssets::GetInlineSprite(*currency) + " " + price : price);
    WriteLabel(m_rewardText, QM::Format("x{0}", amount));
    ShowFactor(m_multiplierText, multiplierIndex, LoginWeek::GetStreakMultiplier(multiplierIndex));
    WriteLabel(m_streakText, QM::Text::GetFormatted("STR_DAILY_LOGIN_CONTINUE_STREAK", streak + 1));
}

void DailyLoginRewardsActiveEntry::ShowWithoutStreak(int baseAmount) {
    WriteLabel(m_rewardText, QM::Format("x{0}", baseAmount));
    // Index 0 also gives the factor its smallest size, 0.7.
    ShowFactor(m_multiplierText, 0, "1");
    WriteLabel(m_streakText, QM::Text::Get("STR_DAILY_LOGIN_REWARDS_STANDARD_SINGULAR"));
}

void DailyLoginRewardsActiveEntry::ShowWithStreak(int amount, int multiplierIndex, int streak) {
    WriteLabel(m_rewardText, QM::Format("x{0}", amount));
    ShowFactor(m_multiplierText, multiplierIndex, LoginWeek::GetStreakMultiplier(multiplierIndex));
    if (m_claimedToday && m_timer) CountDownToNextDay();
    // Counts today in: a streak of 3 not yet claimed shows as 4, and after the claim the streak of
    // 4 also shows as 4.
    const int shownStreak = m_claimedToday ? streak : streak + 1;
    WriteLabel(m_streakText, shownStreak > LoginWeek::c_longestStreakShown
                                 ? QM::Text::Get("STR_DAILY_LOGIN_REWARDS_MAX")
                                 : QM::Text::GetFormatted("STR_DAILY_LOGIN_REWARDS_STREAK", shownStreak));
}

void DailyLoginRewardsActiveEntry::CountDownToNextDay() {
    // Populate can run many times while the card lives, and the token keeps the handler from being
    // added twice. A token of 0 means that none is registered.
    if (!m_onTimerFinished) m_onTimerFinished = m_timer->OnTimerFinished.Add([this] { OnTimerFinished(); });
    if (ServerTime::IsServerTimeValid())
        m_timer->Start(DailyLoginRewardsProvider::Instance()->NextDailyLoginRewardsTimeUTC());
}

void DailyLoginRewardsActiveEntry::OnTimerFinished() {
    // Setting the token back to 0 lets the next day's countdown register again; the fetch then
    // brings in the new day.
    m_timer->OnTimerFinished.Remove(std::exchange(m_onTimerFinished, 0));
    DailyLoginRewardsProvider::Instance()->FetchDailyLoginRewardsData();
}

void DailyLoginRewardsActiveEntry::OnDestroyed() {
    // The handler captures this, so it must not outlive the card on the timer's event.
    if (m_timer && m_onTimerFinished) m_timer->OnTimerFinished.Remove(m_onTimerFinished);
}

void DailyLoginRewardsActiveEntry::Claim() {
    DailyLoginRewardsProvider::Instance()->ClaimDailyLoginRewards();
    PlayClaimAnim();
}

void DailyLoginRewardsActiveEntry::PlayClaimAnim() {
    AudioController::Play(m_audioOnClaim);
    if (!m_tween) return;
    // Set before Play, so that even a tween that ends at once finds it. It clears itself after
    // showing the particles, so a later run doesn't trigger them unless PlayClaimAnim sets it
    // again.
    m_tween->OnTweenFinish = [this] {
        ShowPart(m_particles, true);
        m_tween->OnTweenFinish = nullptr;
    };
    m_tween->Play(ITweenable::Direction::Forward);
}

void DailyLoginRewardsActiveEntry::ResetClaimAnim() {
    // Brings the card back to its state before the claim, both when the screen opens and after a
    // claim has failed.
    if (m_tween) m_tween->Reset();
    ShowPart(m_particles, false);
}

bool DailyLoginRewardsActiveEntry::IsAnim() const {
    // Particles start as the tween finishes, so both are checked to cover the whole animation.
    return (m_tween && m_tween->IsTweening()) || (m_particles && m_particles->IsPlaying());
}

void DailyLoginRewardsActiveEntry::ShowInfo() const {
    DialogDefinition_DailyLoginRewardsBonus(true).EnqueueNow();
}

// --- The days to come

void DailyLoginRewardsFutureEntry::Describe(engine::TypeBuilder<DailyLoginRewardsFutureEntry>& type) {
    type.Class<DailyLoginRewardsEntry>("DailyLoginRewardsFutureEntry");
    ENGINE_FIELDS(m_rewardItemImages, m_weekdayText, m_streakText, m_multiplierText, m_streakRewardText,
                  m_standardRewardText);
}

void DailyLoginRewardsFutureEntry::Populate(const RewardItem& reward, int isoWeekday, int streak, bool claimedToday) {
    // The caller has already added the days ahead to the streak. With a streak of 3 claimed today,
    // tomorrow's card gets 4: it shows 4 and takes the factor for 3.
    const int multiplierIndex = LoginWeek::GetStreakMultiplierIndex(streak - (claimedToday ? 1 : 0));
    const std::string multiplier = LoginWeek::GetStreakMultiplier(multiplierIndex);
    ShowCurrencyOf(reward, m_rewardItemImages);
    WriteLabel(m_weekdayText, LoginWeek::TextOfWeekday(isoWeekday));
    WriteLabel(m_streakText, ShortStreak(claimedToday ? streak : streak + 1));
    ShowFactor(m_multiplierText, multiplierIndex, multiplier);
    WriteLabel(m_standardRewardText, QM::Format("x{0}", reward.AmountToGive()));
    // The reward's amount is the standard one here, and the factor is applied on top. An amount of
    // 10 with a factor of 1.333 gives 13.33 after rounding to two decimals.
    const double withStreak = QM::ParseNumber(multiplier).value_or(1) * reward.AmountToGive();
    WriteLabel(m_streakRewardText, QM::Format("x{0}", std::round(withStreak * 100) / 100));
    RefreshBindings();
}

// --- Yesterday's

void DailyLoginRewardsPastEntry::Describe(engine::TypeBuilder<DailyLoginRewardsPastEntry>& type) {
    type.Class<DailyLoginRewardsEntry>("DailyLoginRewardsPastEntry");
    ENGINE_FIELDS(m_rewardItemImage);
    type.Member("Claimed", &DailyLoginRewardsPastEntry::m_claimed);
}

void DailyLoginRewardsPastEntry::Populate(const RewardItem& reward) {
    ShowCurrencyOf(reward, {m_rewardItemImage});
    // The screen stores this flag before it fills the card. With nothing stored it reads as 1, so
    // yesterday counts as not claimed.
    m_claimed = engine::StoredSettings::GetInt("PreviousStreakBreak", 1) != 1;
    RefreshBindings();
}
