/*
 * Runs the screen of daily gifts: it works out the state of the streak from the day of the last
 * claim, shows either the week or the two cards of a broken streak, and takes the claim or the
 * payment. Both only start a request; the provider's update message then either closes the screen
 * or rebuilds it. Process watches for requests that ended without a claim and makes the cards
 * usable again. The pressed flags allow one request at a time, and showing the screen clears them.
 */
#include "game/meta/quests/ui/gifts/daily_login_rewards_screen.h"

#include <utility>

#include "engine/device/stored_settings.h"
#include "game/meta/quests/model/messages.h"
#include "game/meta/quests/ui/gifts/login_week.h"
#include "game/meta/store/model/purchases/virtual_currency_topup_checker.h"
#include "game/player/model/player_manager.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/layout/configurable_layout_groups.h"
#include "game/ui/standard_dialogs/server.h"
#include "game/widgets/parts.h"

namespace {

DailyLoginRewardsProvider& Gifts() {
    return *DailyLoginRewardsProvider::Instance();
}

int WeekdayOfToday() {
    return LoginWeek::GetISOWeekdayFromDaysSinceEpoch(Gifts().DaysSinceEpochToday());
}

}  // namespace

void DailyLoginRewardsScreen::Describe(engine::TypeBuilder<DailyLoginRewardsScreen>& type) {
    type.Class<BaseScreen>("DailyLoginRewardsScreen");
    ENGINE_FIELDS(m_yesterdayCard, m_activeRewardCard, m_futureRewardCards, m_streakText, m_standardRewardCard,
                  m_continueStreakRewardCard);
    type.Member("HasWeek", &DailyLoginRewardsScreen::HasWeek);
    type.Member("ShowCloseButton", &DailyLoginRewardsScreen::ShowCloseButton);
    type.Member("StreakBreak", &DailyLoginRewardsScreen::m_streakBreak);
    type.Member("NeverClaimed", &DailyLoginRewardsScreen::m_neverClaimed);
    type.Operation("PressedClaimed", &DailyLoginRewardsScreen::PressedClaimed);
    type.Operation("PayForStreak", &DailyLoginRewardsScreen::PayForStreak);
    type.Operation("Close", &DailyLoginRewardsScreen::Close);
}

// --- Coming and going

void DailyLoginRewardsScreen::OnShowStarted(const ScreenPayload& payload, StackInteraction stackInteraction) {
    BaseScreen::OnShowStarted(payload, stackInteraction);
    m_claimedPressed = m_payPressed = m_claimFailed = false;
    for (const auto& card : {m_activeRewardCard, m_standardRewardCard, m_continueStreakRewardCard})
        card->ResetClaimAnim();
    RebuildUI();
    // Listening starts before the fetch below, so its answer can't be missed.
    m_listening.To(Messages::OnDailyLoginRewardsUpdate, this, &DailyLoginRewardsScreen::OnDailyLoginRewardsUpdate);
    Gifts().MarkSeen();
    if (!HasWeek()) Gifts().FetchDailyLoginRewardsData();  // a link has led here before there was one
}

void DailyLoginRewardsScreen::OnHideStarted(const ScreenPayload& payload, StackInteraction stackInteraction) {
    BaseScreen::OnHideStarted(payload, stackInteraction);
    m_listening.Stop();
}

void DailyLoginRewardsScreen::Close() {
    // Leaving with a gift still waiting takes it first, and the update that follows closes the
    // screen. A broken streak is left alone, since the player has to choose between two cards, and
    // after a failed claim the way out is open.
    if (!m_streakBreak && !m_claimFailed && Gifts().IsRewardAvailable()) {
        PressedClaimed();
        return;
    }
    GoBack();
}

// --- What it shows

bool DailyLoginRewardsScreen::HasWeek() const {
    return Gifts().HasValidData();
}

void DailyLoginRewardsScreen::RebuildUI() {
    // Has to come first: the label and the choice of cards read its flags, and yesterday's card
    // reads the setting it stores.
    FindState();
    const int streak = Gifts().RewardsStreak();
    WriteLabel(m_streakText, std::to_string(m_streakBreak ? 1 : m_claimedToday ? streak : streak + 1));
    // Both methods dereference the provider's week and reward, so they may run only when there is
    // valid data.
    if (HasWeek()) m_streakBreak ? ShowBrokenStreak() : ShowWeek();
    Messaging::Dispatch(Messages::OnDirtyConfigurableLayouts);
    DataBinding::MarkChanged(*this);
}

void DailyLoginRewardsScreen::FindState() {
    const int lastClaim = Gifts().LastClaimDay(), today = Gifts().DaysSinceEpochToday();
    m_claimedToday = HasWeek() && lastClaim > 0 && lastClaim >= today;
    // One day's gap is normal. If today is day 100, a last claim on 99 keeps the streak and one on
    // 98 breaks it; 0 means no claim yet, so nothing can be broken.
    m_streakBreak = lastClaim > 0 && lastClaim < today - 1;
    // Stays true for the rest of the day of the very first claim, when the total is 1.
    m_neverClaimed = lastClaim == 0 || (m_claimedToday && Gifts().TotalRewardsClaimed() == 1);
    // Skipped once today is claimed, because the last claim then no longer tells about yesterday;
    // the value stored earlier stays in use.
    if (lastClaim > 0 && lastClaim < today) RememberStreakBreak(m_streakBreak);
}

void DailyLoginRewardsScreen::RememberStreakBreak(bool broken) const {
    engine::StoredSettings::SetInt("PreviousStreakBreak", broken ? 1 : 0);
    engine::StoredSettings::Save();
}

void DailyLoginRewardsScreen::ShowBrokenStreak() const {
    const int weekday = WeekdayOfToday(), streak = Gifts().RewardsStreak();
    const RewardItem& today = *Gifts().DailyLoginReward();
    const int baseAmount = LoginWeek::RewardOfWeekday(*Gifts().RewardsForWeek(), weekday).AmountToGive();
    RewardItem withStreak;
    withStreak.SetCurrencyType(today.CurrencyType());
    withStreak.SetAmountToGive(Gifts().UnbrokenStreakReward());
    // Both cards get the same streak and base amount. The last argument makes the second one show
    // the price and the reward with the streak kept.
    m_standardRewardCard->Populate(today, baseAmount, weekday, streak, true, false, false);
    m_continueStreakRewardCard->Populate(withStreak, baseAmount, weekday, streak, true, false, true);
}

void DailyLoginRewardsScreen::ShowWeek() const {
    const std::vector<RewardItem>& week = *Gifts().RewardsForWeek();
    const int weekday = WeekdayOfToday(), streak = Gifts().RewardsStreak();
    m_activeRewardCard->Populate(*Gifts().DailyLoginReward(), LoginWeek::RewardOfWeekday(week, weekday).AmountToGive(),
                                 weekday, streak, false, m_claimedToday, false);
    // Weekdays run from 1 to c_days, so the day before 1 wraps round to c_days.
    m_yesterdayCard->Populate(LoginWeek::RewardOfWeekday(week, weekday == 1 ? LoginWeek::c_days : weekday - 1));
    for (int i = 0; i < static_cast<int>(m_futureRewardCards.size()); ++i) {
        // The remainder is taken before adding 1, which keeps the result between 1 and c_days. In
        // a week of 7 with today at 6, the first card gets 6 % 7 + 1 = 7 and the second 7 % 7 + 1
        // = 1.
        const int later = (weekday + i) % LoginWeek::c_days + 1;
        m_futureRewardCards[static_cast<std::size_t>(i)]->Populate(LoginWeek::RewardOfWeekday(week, later), later,
                                                                   streak + i + 1, m_claimedToday);
    }
}

// --- Taking today's

void DailyLoginRewardsScreen::PressedClaimed() {
    // The exchange marks the press and tests the earlier one in a single step, so a second tap
    // sends nothing. If a payment is under way, it isn't reached and the flag stays false.
    if (m_payPressed || std::exchange(m_claimedPressed, true)) return;
    m_claimFailed = false;
    (m_streakBreak ? m_standardRewardCard : m_activeRewardCard)->Claim();
}

void DailyLoginRewardsScreen::PayForStreak() {
    if (m_claimedPressed || m_payPressed) return;
    const int price = LoginWeek::RestorePrice(std::min(Gifts().RewardsStreak(), LoginWeek::c_longestStreakShown));
    const std::optional<CurrencyType> currency = CurrencyHelper::Find(LoginWeek::RestoreCurrency());
    // Leaves before any flag is set, so the button can be pressed again after a top-up.
    if (!currency || VirtualCurrencyTopupChecker::DisplayTopupIfNeeded(*currency, price, false)) return;
    m_payPressed = true;
    m_claimFailed = false;
    m_continueStreakRewardCard->PlayClaimAnim();
    Gifts().PayForStreak();
    PlayerManager::Player().ApplyCurrencyDelta(LoginWeek::RestoreCurrency(), -price);
}

void DailyLoginRewardsScreen::OnDailyLoginRewardsUpdate() {
    const int lastClaim = Gifts().LastClaimDay();
    // A claim reported for today closes the screen only if it was asked for here. Any other
    // update, such as the answer to the first fetch, just redraws.
    const bool wasAsked = m_claimedPressed || m_payPressed || m_claimFailed;  // it may have been claimed all the same
    if (wasAsked && lastClaim != 0 && lastClaim == Gifts().DaysSinceEpochToday()) {
        StartRoutine(TriggerClaimed());
    } else {
        RebuildUI();
    }
}

engine::Routine DailyLoginRewardsScreen::TriggerClaimed() {
    while (m_activeRewardCard->IsAnim() || m_standardRewardCard->IsAnim()) co_await engine::NextFrame{};
    GoBack();
}

// A claim waits behind the dialog that its provider shows, up to the week's next answer.
void DailyLoginRewardsScreen::Process(float timeStep) {
    BaseScreen::Process(timeStep);
    if (!m_claimedPressed && !m_payPressed) return;
    const bool isWaiting = UIDialogManager::Instance()->IsDialogActiveOrQueued<DialogInstance_Server>();
    // Failure is inferred: no server dialog is active or queued, yet the gift can still be taken.
    if (!isWaiting && Gifts().IsRewardAvailable()) OnClaimFailed();
}

void DailyLoginRewardsScreen::OnClaimFailed() {
    m_claimedPressed = m_payPressed = false;
    // Close reads this to go back instead of claiming again, and the next press on a card clears
    // it.
    m_claimFailed = true;  // whoever can't take it may leave
    for (const auto& card : {m_activeRewardCard, m_standardRewardCard, m_continueStreakRewardCard})
        card->ResetClaimAnim();
    RebuildUI();
}
