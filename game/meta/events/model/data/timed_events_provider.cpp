/*
 * Keeps TimedEventsDataStore up to date with the server and carries the player's entries, life
 * purchases, claims and finished entries there. PerformOperation notices that a start or close has
 * come, waits a random while and then asks the base class for a fetch; OnGotFetchData checks the
 * answer, hands it to the store and works out the next due time. Fetches, enrolments and life
 * purchases share one waiting flag: a fetch that meets it is kept for later, while the other two
 * are dropped. Claims and finalizing go past that flag. A request that timed out leads to a new
 * fetch, since the server may have acted on it.
 */
#include "game/meta/events/model/data/timed_events_provider.h"

#include <chrono>
#include <utility>

#include "game/core/services/tutorial_progress.h"
#include "game/core/settings/debug_values.h"
#include "game/core/utilities/presentation_random.h"
#include "game/match/surroundings/match_monitor.h"
#include "game/meta/events/model/event_messages.h"
#include "game/meta/store/model/catalogue/store_manager.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/online/requests/server_time.h"
#include "game/online/session/server_message_provider.h"
#include "game/platform/model/notifications/notification.h"
#include "game/player/model/cards/inventory_provider.h"
#include "game/player/model/for_asker.h"
#include "game/ui/screens/screen_manager.h"
#include "game/widgets/widget_surroundings.h"

namespace {

using Declined = TimedEventsDataStore::ServerDeclinedMsgType;

// Lower and upper bound of a random delay. Clients with the same due time thus ask at different
// moments.
constexpr float c_keenFetchDeferTime[] = {1, 3};  // seconds, while the player looks at events
constexpr float c_lazyFetchDeferTime[] = {20, 80};
constexpr std::int64_t c_hour = 3'600'000;  // milliseconds

// A name that the enum doesn't know counts as None, so new reasons from the server do no more than
// wipe the data.
Declined ReasonOf(const std::string& name) {
    return engine::EnumFromName<Declined>(name).value_or(Declined::None);
}

bool IsLookingAtEvents() {
    const BaseScreen* const screen = ScreenManager::Instance()->CurrentScreen();
    return screen &&
           (screen->Type().ShortName() == c_eventsScreenName || screen->Type().ShortName() == "EventDetailsScreen");
}

// None for what can't be read.
template <class T>
T Payload(const std::string& json, std::string_view key) {
    try {
        return ContextAgnosticPayloadHelper::Get<T>(json, key);
    } catch (const engine::Error& error) {
        LogUnreadable(error);
        // The empty value is false for a flag and an empty map for states, so callers carry on as
        // if the key had said nothing.
        return {};
    }
}

}  // namespace

void TimedEventsProvider::Describe(engine::TypeBuilder<TimedEventsProvider>& type) {
    type.Class<AutoRefetchProvider>("TimedEventsProvider");
}

// --- While the player is signed in, knows the game and no match is open

bool TimedEventsProvider::ShouldRun() const {
    // The order matters for the match monitor: its instance may be asked only after HasInstance.
    // Server time is needed because due times are compared with that clock.
    return AutoRefetchProvider::ShouldRun() && ServerTime::IsServerTimeValid() && MatchMonitorProvider::HasInstance() &&
           MatchMonitorProvider::Instance()->HasEverHadReliableState() && TutorialProgress::Get().IsLastSetComplete();
}

void TimedEventsProvider::BeginPerformOperation() {
    // Another player must not see the entries of the one before, so the wipe comes before the base
    // class starts its work.
    if (m_owner.HasChanged()) DataStore()->InvalidateAndWipeClientData(true, Declined::BackSoon);
    AutoRefetchProvider::BeginPerformOperation();
    // What fell due, or was pushed, while nobody was signed in, such as a battle's result.
    if (!IsFetching()) m_wantToFetchNow = true;

    m_listening.To(Messages::OnBackEndResponseOrMessageReceived, this,
                   &TimedEventsProvider::OnBackEndResponseOrMessageReceived);
    m_listening.To(Messages::OnMatchStateBecomeUnreliable, this, &TimedEventsProvider::OnMatchStateBecomeUnreliable);
    m_listening.To(Messages::OnMatchStateBecomeReliable, this, &TimedEventsProvider::OnMatchStateBecomeReliable);
    m_listening.To(Messages::OnVirtualGoodsRecievedFromServer, this, &TimedEventsProvider::OnCatalogueReceived);
    // The same pair of object and method has to be given to RemoveServerMessageListener in
    // EndPerformOperation.
    ServerMessageProvider::AddServerMessageListener({this, &TimedEventsProvider::OnBackEndServerMessageReceived});
}

void TimedEventsProvider::PerformOperation() {
    // The steps below ask the screen manager for the current and the loaded screens.
    if (!ScreenManager::IsInstanceCreated()) return;
    const bool isKeen = IsLookingAtEvents();
    // Draws a delay once for each due time; without the first two conditions a new one would be
    // drawn at each pass and the fetch would keep moving away.
    if (!m_deferredFetchTime && !m_wantToFetchNow && IsEventRefreshDue()) DeferDueFetch(isKeen);
    const bool isOver = m_deferredFetchTime && ServerTime::UTCTimeNow() >= *m_deferredFetchTime;
    // A long delay is cut short when the player turns to the events. If 60 seconds were drawn and
    // the screen opens after 10, the fetch is wanted at once; a short delay just runs out.
    if (isOver || (m_deferredFetchTime && isKeen && m_lastDeferralWasLazy)) {
        m_wantToFetchNow = true;
        m_deferredFetchTime.reset();
    }
    // Comes after the wish is set, so the base class can see it in the same pass.
    AutoRefetchProvider::PerformOperation();
    // This time is either the next stop of an event's store changes or the short retry while the
    // store lacks data.
    const std::optional<QM::DateTime> storeChange = DataStore()->TimeToRefreshStoreItems();
    if (storeChange && ServerTime::UTCTimeNow() > *storeChange) DataStore()->UpdateEventControlledStoreItems();
}

// The state of its fetches goes over into the next run.
void TimedEventsProvider::EndPerformOperation() {
    // A reload of the game makes the data void, while an ordinary stop leaves it for the next run.
    if (GameConfigurationProvider::GameIsReloading()) DataStore()->InvalidateTimedDeals();
    m_listening.Stop();
    ServerMessageProvider::RemoveServerMessageListener({this, &TimedEventsProvider::OnBackEndServerMessageReceived});
}

// --- The next fetch

bool TimedEventsProvider::HasExpectedRefreshTimeCome() const {
    // Without an expected time, as before the first good answer or when nothing is to start or
    // close, this is false.
    return m_nextExpectedServerRefresh && ServerTime::UTCTimeNow() >= *m_nextExpectedServerRefresh;
}

bool TimedEventsProvider::IsEventRefreshDue() const {
    const ScreenType page = engine::TypeRegistry::Find(c_eventsScreenName);
    // Due only if the events screen is loaded. While an attempt for a certain hour is still open,
    // no second one is started from here.
    return page && ScreenManager::Instance()->GetLoadedScreenByType(page) &&
           !m_attemptingToRefreshToSpecificHourstamp && HasExpectedRefreshTimeCome();
}

void TimedEventsProvider::DeferDueFetch(bool isKeen) {
    const auto& [least, most] = isKeen ? c_keenFetchDeferTime : c_lazyFetchDeferTime;
    // The bounds are seconds and the delay is in whole milliseconds: a draw of 1.7 becomes 1700.
    const auto delay = static_cast<int>(1000 * QM::PresentationRandom().Range(least, most));
    m_deferredFetchTime = ServerTime::UTCTimeNow() + std::chrono::milliseconds(delay);
    m_lastDeferralWasLazy = !isKeen;
}

// A match that ended makes a fetch due, too. That one waits for no hour.
void TimedEventsProvider::OnAboutToFetch(AutoRefetchProviderFetchReason fetchReason) {
    // The mark makes CheckHourStamp compare the answer's hour with the expected one, and keeps
    // IsEventRefreshDue quiet meanwhile.
    if (fetchReason == AutoRefetchProviderFetchReason::FetchWasDue && HasExpectedRefreshTimeCome())
        m_attemptingToRefreshToSpecificHourstamp = true;
}

void TimedEventsProvider::SendFetchRequest(GSRequestTracker::Callback handler) {
    // The wish counts as served even if the request has to wait below; otherwise the next pass
    // would ask for another fetch.
    m_wantToFetchNow = false;
    m_deferredFetchTime.reset();
    if (m_waitingForServerResponse) {
        // The handler is kept until EndWaiting sends the request. A later fetch replaces it, so
        // one request goes out for both.
        m_fetchToSend = std::move(handler);
        return;
    }
    m_waitingForServerResponse = true;
    GSRequestTracker::Send(TimedEvents_GetTimedEventsRequest(), std::move(handler));
}

void TimedEventsProvider::OnGotFetchError() {
    m_waitingForServerResponse = false;
    // The lists stay as they were, but questions about entries find none until a fetch succeeds.
    DataStore()->InvalidateButPreserveClientData();
    Messaging::Dispatch(Messages::OnFENotificationCountChange, c_eventsScreenName);
}

void TimedEventsProvider::OnGotFetchData(const std::string& responseJSON) {
    m_waitingForServerResponse = false;
    // Data counts as not good from here on; the last branch alone turns that round through
    // UpdateEntireTimedEventsData, so the failing ones needn't do it themselves.
    DataStore()->InvalidateButPreserveClientData();
    auto answer = TryReadRecord<TimedEvents_GetTimedEventsResponse>(ParseJson(responseJSON));
    if (!answer) return QueueLengtheningRetryAfterFailure("(see logged error)", 2);

    if (!answer->scriptData) {
        QueueLengtheningRetryAfterFailure("Unable to deserialise Time Events response.", 2);
    } else if (ReceivedTimedEvents& received = *answer->scriptData; received.declined) {
        // A refusal is a valid answer: the lists are wiped, the reason is kept, and no retry is
        // queued here.
        DataStore()->InvalidateAndWipeClientData(true, ReasonOf(received.declinedMsg));
    } else if (!received.eventInstances || !received.playerEntries) {
        QueueLengtheningRetryAfterFailure(
            "eventInstances was null or playerEntries was null after deserialising "
            "TimedEvents_GetTimedEventsResponse.",
            2);
    } else {
        // Has to run before the update, because it strikes events from the answer, and before the
        // expected time is replaced, because it compares with the old one.
        CheckHourStamp(received);
        // Remembered so that OnCatalogueReceived can fetch again once the goods are known.
        m_lacksCatalogue = !StoreManager::Instance()->HasStoreDefinitions();
        DataStore()->UpdateEntireTimedEventsData(*received.eventInstances, *received.playerEntries,
                                                 received.futureEvents);
        // Worked out from the lists just filled, so it must follow the update.
        m_nextExpectedServerRefresh = DataStore()->GetNextDueRefreshTime();
        TellOfEntriesInDoubt();
    }
    Messaging::Dispatch(Messages::OnFENotificationCountChange, c_eventsScreenName);
}

// A server that hasn't turned the hour yet is asked again. What has begun by its hour is no longer to come.
void TimedEventsProvider::CheckHourStamp(ReceivedTimedEvents& received) {
    if (!m_attemptingToRefreshToSpecificHourstamp) return;
    // The attempt is closed first and opened again below if the answer is still too old.
    m_attemptingToRefreshToSpecificHourstamp = false;
    if (!m_nextExpectedServerRefresh) return;
    // The stamp counts whole hours of Unix time: 24 gives 86,400,000 milliseconds, the start of
    // its second day.
    const QM::DateTime dataHour = QM::DateTimeHelper::FromUnixTime_Milliseconds(
        static_cast<double>(received.hourStamp) * static_cast<double>(c_hour));
    if (dataHour < *m_nextExpectedServerRefresh) {
        m_attemptingToRefreshToSpecificHourstamp = true;
        // With 12:00 expected, data of 11:00 is one hour short and leads to a retry; data of 10:00
        // doesn't. The attempt stays open in both cases, and the caller still takes the data in.
        if (*m_nextExpectedServerRefresh - dataHour <= std::chrono::hours(1))
            QueueLengtheningRetryAfterFailure("Server Events response was not *quite* up-to-date enough.", 2);
        return;
    }
    // Left in, such an event would make GetNextDueRefreshTime return a time already past, and the
    // next fetch would be due at once. An event whose start can't be read stays in the list.
    std::erase_if(received.futureEvents, [dataHour](const FutureEventSummary_Server& event) {
        const auto start = QM::DateTimeHelper::ParseISOString(event.startDate);
        return start && *start <= dataHour;
    });
}

void TimedEventsProvider::SoftRefreshTimedEventsData() {
    if (!m_waitingForServerResponse) FetchNow(true, true);
}

void TimedEventsProvider::OnEventsScreenRequestFetch() {
    // ShouldRun also makes sure that the match monitor exists before its instance is used.
    if (ShouldRun() && MatchMonitorProvider::Instance()->IsMatchStateReliable()) FetchNow(FetchRetryIsPending(), true);
}

// --- Entries and lives

void TimedEventsProvider::SendAndWait(const BaseRequest& request, const std::string& eventInstanceId,
                                      std::function<void(const Answer&)> onAnswer) {
    // The request is dropped without a word while another answer is awaited, and onAnswer isn't
    // called.
    if (m_waitingForServerResponse) return;
    m_waitingForServerResponse = true;
    // Captures copies, since the caller's references are gone by the time the answer comes. The
    // reference to the provider shows whether it still exists.
    const auto onEnded = [=, self = engine::Ref(this)](const PlayerDataPtr& asker, const Answer& answer) {
        if (!self) return;
        // Cleared before the steps below, because a fetch that they start would otherwise be put
        // aside.
        self->m_waitingForServerResponse = false;
        // Without an asker the answer is not applied, but the waiting still ends.
        if (asker && !answer.HasErrors()) onAnswer(answer);
        if (asker && GSRequestTracker::IsTimeout(answer)) self->FetchWhatMayHaveChanged(eventInstanceId);
        self->EndWaiting();
    };
    GSRequestTracker::Send(request, ForAsker(onEnded));
}

void TimedEventsProvider::EndWaiting() {
    // If a fetch has begun since the flag was cleared, the one put aside stays where it is.
    if (!m_fetchToSend || m_waitingForServerResponse) return;
    m_waitingForServerResponse = true;
    GSRequestTracker::Send(TimedEvents_GetTimedEventsRequest(), std::exchange(m_fetchToSend, nullptr));
}

void TimedEventsProvider::RequestEnrollmentInEventInstance(const std::string& eventInstanceId,
                                                           std::optional<CurrencyType> currencyToSpend) {
    // May use the provider directly, because SendAndWait calls it only after checking that the
    // provider still exists.
    const auto onEntered = [this](const Answer& answer) {
        const auto entered = ScriptDataOf<ReceivedEventEnrollment>(answer);
        if (!entered) return;
        if (entered->newEnrollment) RenewIndividualPlayerEventRecord(*entered->newEnrollment);
        // The amount comes from the answer, not from the price shown before: a paid cost of 100 is
        // applied as -100, and a free entry has none.
        if (entered->costPaid)
            PlayerManager::Player().ApplyCurrencyDelta(entered->costPaid->CurrencyName(), -entered->costPaid->Amount());
        QM::Notification::Instance()->RequestNotificationPermission(
            true, false, QM::Notification::NotificationsRequestSource::Events);
    };
    SendAndWait(TimedEvents_PlayerEnrollRequest(eventInstanceId, currencyToSpend), eventInstanceId, onEntered);
}

void TimedEventsProvider::RenewIndividualPlayerEventRecord(const PlayerEventRecord_Server& record) {
    const TimedEventInstancePtr event = DataStore()->GetEventInstanceFromId(record.eventInstanceId);
    if (!event) return;
    // The entry is recognised by its event and number, while the update below finds it by the
    // server's own id.
    const std::string id = PlayerEventRecord::GetUniqueEntryId(record.eventInstanceId, record.entryNumber);
    const bool isKnown = std::ranges::any_of(
        DataStore()->PlayerEntries(), [&](const PlayerEventRecordPtr& entry) { return entry->UniqueEntryId() == id; });
    if (isKnown) {
        DataStore()->UpdateIndividualPlayerEventRecordState(record.OID().value_or(""), record);
    } else if (const PlayerEventRecordPtr entry = PlayerEventRecord::FromServerClass(record, event)) {
        DataStore()->AddPlayerEventRecord(entry);
    }
}

void TimedEventsProvider::RequestLifePurchase(const std::string& eventInstanceId, int entryNumber,
                                              std::optional<CurrencyType> currencyToSpend) {
    const auto onBought = [](const Answer& answer) {
        const auto bought = ScriptDataOf<ReceivedLifePurchase>(answer);
        if (!bought) return;
        // Widened before the sign is turned, so the negation takes place in 64 bits. The price is
        // taken off even if the answer brings no new state.
        PlayerManager::Player().ApplyCurrencyDelta(bought->currencyType, -std::int64_t{bought->costPaid});
        if (!bought->newState) return;
        // This message carries the count itself and goes out before the entry has its new state.
        if (const auto& ladder = bought->newState->progression.battleLadder)
            Messaging::Dispatch(Messages::OnTimedEventPlayerLivesPurchased, ladder->purchasedLives);
        DataStore()->UpdateIndividualPlayerEventRecordState(bought->oid, *bought->newState);
    };
    SendAndWait(TimedEvents_PlayerLifePurchaseRequest(eventInstanceId, entryNumber, currencyToSpend), eventInstanceId,
                onBought);
}

// --- Claims and ends, which wait for nothing

void TimedEventsProvider::ClaimEventRewards(const PlayerEventRecordPtr& playerEventEntry,
                                            const TimedEventsClaimData& claimData, ClaimCallback callback) {
    // Without an entry nothing is sent and the callback isn't called.
    if (!playerEventEntry) return;
    const std::string& eventId = playerEventEntry->EventInstanceId;
    // It is sent again without an answer, and so may have paid at any time since.
    const auto onAnswer = [=, self = engine::Ref(this), told = ToldHoldings()](const PlayerDataPtr& asker,
                                                                               const Answer& answer) {
        const auto claimed = ScriptDataOf<ReceivedEventRewards>(answer);
        const bool success = asker && claimed && claimed->result;
        if (success) {
            told.Give([&] { RewardHelper::ProcessRewardItems(claimed->result->awarded, false); });
            // The rewards are given first; the new state, if there is one, then reaches the
            // screens by the store's message.
            if (claimed->result->newState)
                DataStore()->UpdateIndividualPlayerEventRecordState(claimed->result->oid, *claimed->result->newState);
        } else if (self && asker && GSRequestTracker::IsTimeout(answer)) {
            // Only a time-out leaves it open whether the server paid. Other failures lead to no
            // fetch.
            self->FetchWhatMayHaveChanged(eventId);
        }
        // Runs after success and failure alike, even if the provider is gone, so a waiting screen
        // is released. After a failure the list is empty.
        if (callback) callback(success, success ? claimed->result->awarded : std::vector<RewardItem>());
    };
    GSRequestTracker::Send(TimedEvents_ClaimRewardsRequest(eventId, playerEventEntry->EntryNumber, claimData),
                           ForAsker(onAnswer), true);
}

void TimedEventsProvider::RequestMarkPlayerEntryFinalized(const PlayerEventRecordPtr& playerEventEntry,
                                                          FinalizeCallback callback) {
    if (!playerEventEntry) return;
    const auto onAnswer = [=, self = engine::Ref(this)](const PlayerDataPtr& asker, const Answer& answer) {
        const auto ended = ScriptDataOf<ReceivedEntryUpdate>(answer);
        const bool success = asker && ended && ended->success;
        if (success) {
            // Set on the entry before the two messages, so that listeners to either one find it
            // finalized.
            playerEventEntry->SetFinalized(true);
            Messaging::Dispatch(Messages::OnTimedEventPlayerEntryFinalized, playerEventEntry->EventInstanceId,
                                playerEventEntry->EntryNumber);
            Messaging::Dispatch(Messages::OnTimedEventPlayerEntryUpdated, playerEventEntry);
        } else if (self && asker) {  // also after a refusal: the screen shows it as given up
            self->FetchWhatMayHaveChanged(playerEventEntry->EventInstanceId);
        }
        if (callback) callback(success);
    };
    GSRequestTracker::Send(
        TimedEvents_UpdateEntryStateRequest(playerEventEntry->EventInstanceId, playerEventEntry->EntryNumber, true),
        ForAsker(onAnswer));
}

// --- After a request without an answer: it may have been carried out

void TimedEventsProvider::FetchWhatMayHaveChanged(const std::string& eventInstanceId) {
    // The id is noted before the fetch and stays until an answer has been taken in, so a failed
    // fetch doesn't lose it.
    m_eventsInDoubt.insert(eventInstanceId);
    PlayerInventoryProvider::FetchAgain();
    FetchNow(true, true);
}

// The details screen waits for it.
void TimedEventsProvider::TellOfEntriesInDoubt() {
    // The ids are taken out before any message is sent, so one that a listener adds waits for the
    // next fetch. The message goes out whether or not the entry changed; without an event or entry
    // there is none.
    for (const std::string& id : std::exchange(m_eventsInDoubt, {})) {
        const TimedEventInstancePtr event = DataStore()->GetEventInstanceFromId(id);
        const PlayerEventRecordPtr entry = event ? event->GetMostRecentEntry() : nullptr;
        if (entry) Messaging::Dispatch(Messages::OnTimedEventPlayerEntryUpdated, entry);
    }
}

// --- What is heard

void TimedEventsProvider::OnBackEndResponseOrMessageReceived(const std::string& json) {
    // A plain text search spares the parsing of answers that don't contain the key at all.
    if (json.find(ContextAgnosticPayloadHelper::c_contextAgnosticPayloadsKey) == std::string::npos) return;
    using States = OrderedMap<std::string, PlayerEventRecord_Server::State>;
    DataStore()->UpdatePlayerEventStats(Payload<States>(json, "playerEventStateUpdate"));
    if (!Payload<bool>(json, "invalidateTimedEvents")) return;
    // Wiping comes first, so that nobody goes on showing the outdated events while the new fetch
    // is under way.
    DataStore()->InvalidateTimedDeals();
    FetchNow(true, true);
}

void TimedEventsProvider::OnBackEndServerMessageReceived(const services::ScriptMessage& message) {
    if (message.ExtCode() == "TimedEvents_ForceRefresh") {
        FetchNow(true, true);
    } else if (message.ExtCode() == "TimedEventsKS_Activated" && !DebugValues::Get().IgnoreEventsKillSwitches) {
        // Takes the events away at once with the reason sent along, and asks for no fetch.
        DataStore()->InvalidateAndWipeClientData(true, ReasonOf(message.Data()["killSwitchMsg"].AsString()));
    } else if (message.ExtCode() == "TimedEventsKS_Deactivated" && !DataStore()->HasGoodData()) {
        // Reached only without good data; a client whose data is still good ignores the message.
        FetchNow(true, true);
    }
}

// Events whose goods were not known yet have been left out.
void TimedEventsProvider::OnCatalogueReceived() {
    // The mark is cleared as it is read, so later catalogues cause no further fetch unless an
    // answer again meets a store without definitions.
    if (std::exchange(m_lacksCatalogue, false)) FetchNow(true, true);
}
