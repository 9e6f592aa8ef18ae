/*
 * Turns the state of one timed event into values that the bindings of a panel read by name.
 * Describe registers the names, and the getters compute their values afresh on each call from
 * m_activeEvent, so nothing derived is stored. Setting another event or hearing one of the two
 * messages refreshes the bindings, which then read the getters again. Each getter copes with
 * having no event, and the rules on entering, playing and claiming build on a few shared ones such
 * as PrimaryPlayerEventRecord, Wins and IsRunning.
 */
#include "game/meta/events/ui/list/timed_event_view.h"

#include <algorithm>

#include "game/core/text/text.h"
#include "game/meta/events/model/event_messages.h"
#include "game/meta/events/model/ladder/battle_ladder_claims.h"
#include "game/online/requests/server_time.h"
#include "game/widgets/currency/timers/front_end_timer.h"
#include "game/widgets/widget_surroundings.h"

namespace {

// The claim belongs to the provider and not to one event, so while it is pending it holds back
// matchmaking in the view of every event. Without a provider nothing is pending.
bool IsCometPending() {
    return BattleLadderClaimProvider::HasInstance() && BattleLadderClaimProvider::Instance()->PendingFinalGachaClaim();
}

}  // namespace

void TimedEventView::Describe(engine::TypeBuilder<TimedEventView>& type) {
    using View = TimedEventView;
    type.Class<DataBindingView>("TimedEventView");
    // Pairs of the name that bindings use and the slot of the theme that holds the text.
    constexpr const char* c_texts[][2] = {{"EventTitle", "title"},
                                          {"EventGroupTitle", "groupTitle"},
                                          {"EventDescription", "description"},
                                          {"PresetDeckDescription", "deckDescription"},
                                          {"DeckType", "deckType"}};
    // The lambda outlives this function, so it copies the pointer to the literal and doesn't refer
    // to the local table.
    for (const auto& [member, slot] : c_texts)
        type.Member(member, [slot = slot](const View& view) { return view.TextOfTheme(slot); });
    type.Member("EndTime", &View::EndTime);
    type.Member("HasNextRewardsThatAreNotFinal",
                [](const View& view) { return !view.NextRewardsExcludingFinal().empty(); });
    type.Member("PendingFinalGachaClaim", [](const View& /*view*/) { return IsCometPending(); });
    type.Member("HasNothingToClaim", &View::HasNothingToClaim);
    type.Member("RemainingFreeEntries", &View::RemainingFreeEntries);
    type.Member("NextEntryIsFree", &View::NextEntryIsFree);
    type.Member("NextEntryIsFreeAndUserIsNotEnrolled",
                [](const View& view) { return view.NextEntryIsFree() && !view.IsEntered(); });
    // Only exactly 1 takes the singular; 0 takes the plural, like 2.
    type.Member("RemainingEntriesStringId", [](const View& view) {
        return std::string(view.RemainingFreeEntries() == 1 ? "STR_EVENTS_ACTIVE_FREE_ENTRY"
                                                            : "STR_EVENTS_ACTIVE_FREE_ENTRIES");
    });
    type.Member("EnrollPermitted", &View::EnrollPermitted);
    type.Member("EnrollButtonVisualStyle",
                [](const View& view) { return std::string(view.IsRunning() ? "Secondary" : "Negative"); });
    type.Member("EnrollButtonText", &View::EnrollButtonText);
    type.Member("PurchaseLifeText", &View::PurchaseLifeText);
    type.Member("MatchmakingPermitted", &View::MatchmakingPermitted);
    type.Member("IsRunning", &View::IsRunning);
    type.Member("IsEntered", &View::IsEntered);
    type.Member("IsNotEntered", [](const View& view) { return !view.IsEntered(); });
    type.Member("CurrentWins", &View::Wins);
    type.Member("RemainingLives", &View::RemainingLives);
}

// OnDisabled stops both again, so the view listens only while it is enabled.
void TimedEventView::OnEnabled() {
    m_listening.To(Messages::OnTimedEventPlayerEntryUpdated, this, &TimedEventView::OnPlayerEntryUpdated);
    m_listening.To(Messages::OnTimedEventsRefreshed, this, &TimedEventView::OnTimedEventsRefreshed);
}

// The exchange stores the new event and compares the old one with it, so setting the same event
// again refreshes nothing. Changes within that event arrive through the messages.
void TimedEventView::SetActiveEvent(const TimedEventInstancePtr& event) {
    if (std::exchange(m_activeEvent, event) != event) RefreshBindings();
}

// --- Of the event

std::string TimedEventView::TextOfTheme(const char* slot) const {
    // Both the event and its theme may be absent; either way the text is empty.
    const GenericEventUIConfig* const theme = m_activeEvent ? m_activeEvent->GenericEventUIDescription() : nullptr;
    return theme ? theme->GetString(slot) : std::string();
}

std::int64_t TimedEventView::EndTime() const {
    // Without an event the end is the present moment, so a timer bound to it has no time left to
    // count.
    const QM::DateTime end = m_activeEvent ? m_activeEvent->CloseTimeUTC : ServerTime::UTCTimeNowOrOfDevice();
    return FrontEndTimer::AsBound(end);
}

PlayerEventRecordPtr TimedEventView::PrimaryPlayerEventRecord() const {
    return m_activeEvent ? m_activeEvent->GetPrimaryActiveEntry() : nullptr;
}

// The pointer leads into the event's own data, so it must not be kept longer than the event. It is
// null for an event without a preset deck.
const TimedEventInstance_Server::PresetDeckData* TimedEventView::PresetDeckData() const {
    return m_activeEvent && m_activeEvent->PresetDeck ? &*m_activeEvent->PresetDeck : nullptr;
}

// An index past the end gives null, so an event with one linked good has a primary one and no
// secondary one.
StoreItemPtr TimedEventView::LinkedVirtualGood(std::size_t index) const {
    const std::vector<StoreItemPtr>* const goods = m_activeEvent ? m_activeEvent->LinkedVirtualGoods() : nullptr;
    return goods && index < goods->size() ? (*goods)[index] : nullptr;
}

std::optional<CurrencyType> TimedEventView::PrimaryEventEarnedCurrency() const {
    return m_activeEvent ? std::optional(m_activeEvent->PrimaryEventEarnedCurrency()) : std::nullopt;
}

std::optional<RewardItem> TimedEventView::FinalGachaReward() const {
    return m_activeEvent ? m_activeEvent->GetFinalGachaRewardInLadder() : std::nullopt;
}

std::vector<RewardItem> TimedEventView::FinalRewards() const {
    return m_activeEvent && m_activeEvent->BattleLadderProgression
               ? m_activeEvent->BattleLadderProgression->GetFinalRewards()
               : std::vector<RewardItem>();
}

std::vector<RewardItem> TimedEventView::NextRewardsExcludingFinal() const {
    if (!m_activeEvent || !m_activeEvent->BattleLadderProgression) return {};
    // The ladder is asked with the wins of the current entry, which are 0 for a player who has not
    // entered.
    const BattleLadderConfig::NextRewards next = m_activeEvent->BattleLadderProgression->GetNextRewards(Wins());
    // When the next reward is the last one the list is empty, which also turns
    // HasNextRewardsThatAreNotFinal off.
    return next.isLastReward ? std::vector<RewardItem>() : next.rewards;
}

int TimedEventView::Wins() const {
    const PlayerEventRecordPtr entry = PrimaryPlayerEventRecord();
    return entry && entry->BattleLadderProgression ? entry->BattleLadderProgression->CurrentWins() : 0;
}

int TimedEventView::RemainingLives() const {
    const PlayerEventRecordPtr entry = PrimaryPlayerEventRecord();
    if (!entry || !entry->BattleLadderProgression) return 0;
    const BattleLadderEventProgress& progress = *entry->BattleLadderProgression;
    // Losses are taken from the ladder's own lives, which stop at 0, before the purchased ones are
    // added: 3 lives, 1 loss and 1 purchased life give 3, while 3 losses would leave 1.
    return std::max(progress.Lives() - progress.CurrentLosses(), 0) + progress.PurchasedLives();
}

bool TimedEventView::IsRunning() const {
    return m_activeEvent && m_activeEvent->CurrentRunningState() == TimedEventInstance::RunningState::Running;
}

// --- What the player can do

int TimedEventView::RemainingFreeEntries() const {
    return m_activeEvent ? m_activeEvent->EntryConfig.RemainingFreeEntries() : 0;
}

bool TimedEventView::EnrollPermitted() const {
    if (!m_activeEvent) return false;
    const int mostCompletions = m_activeEvent->EntryConfig.MaxLadderCompletions;
    // A maximum below 1 means there is no limit. With a maximum of 3, a player with 2 successful
    // past entries may enroll again, and one with 3 may not.
    return mostCompletions < 1 || m_activeEvent->CountSuccessfulInactiveEntries() < mostCompletions;
}

std::string TimedEventView::EnrollButtonText() const {
    if (!m_activeEvent) return {};
    const UICostPtr cost = m_activeEvent->EntryConfig.NextEntryCostOrNull();
    // Without a cost the button shows the title alone.
    return QM::Text::Get("STR_TOURNAMENT_INFO_ENTER_TITLE") + (cost ? cost->IconAndNumberString() : std::string());
}

std::string TimedEventView::PurchaseLifeText() const {
    // IsEntered comes first because it is true only with an event, which makes the access to
    // IsAborted after it valid. The text is empty whenever no life can be bought.
    if (!IsEntered() || m_activeEvent->IsAborted || !IsRunning() || !m_activeEvent->BattleLadderProgression) return {};
    // The price depends on the wins so far; no price means no offer.
    const LadderPurchaseLifeItem* const price = m_activeEvent->BattleLadderProgression->GetLifePrice(Wins());
    if (!price) return {};
    const UICostPtr cost = UICost::FromKVP(price->currencyType, price->cost);
    return QM::Text::Get("STR_EVENTS_REBUYLIVES") + (cost ? cost->IconAndNumberString() : std::string());
}

bool TimedEventView::MatchmakingPermitted() const {
    const PlayerEventRecordPtr entry = PrimaryPlayerEventRecord();
    // An entry can only come from an event, so m_activeEvent needs no check of its own after this
    // one.
    if (!entry || m_activeEvent->IsAborted || !IsRunning()) return false;
    return HasNothingToClaim();
}

// Rewards waiting on the ladder count only for the current entry, but the comet counts without any
// entry too.
bool TimedEventView::HasNothingToClaim() const {
    const PlayerEventRecordPtr entry = PrimaryPlayerEventRecord();
    const bool hasRung = entry && entry->BattleLadderProgression && entry->BattleLadderProgression->HasPendingRewards();
    return !hasRung && !IsCometPending();
}
