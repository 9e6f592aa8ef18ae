/*
 * Keeps the player's quest set current by fetching it, by sending what the player did and by
 * taking in updates that come with other answers or pushes. Fetches and progress reports share
 * m_waitingForServerResponse, so one request is in flight at a time. PerformOperation picks the
 * next one while the provider runs, and the answer handlers free the flag and set the retry
 * timers. New sets go through SetUpdatedQuests, which stores them, works out the next expiry and
 * announces them.
 */
#include "game/meta/quests/model/quests/quests_provider.h"

#include <algorithm>

#include "engine/time/clock.h"
#include "game/core/messages/application_messages.h"
#include "game/meta/quests/model/badge.h"
#include "game/meta/quests/model/messages.h"
#include "game/meta/quests/model/quests/progress_reveals.h"
#include "game/meta/quests/model/quests/quest_requests.h"
#include "game/online/matchmaking/matchmaking_manager.h"
#include "game/online/requests/auto_refetch_provider.h"
#include "game/online/requests/failure_words.h"
#include "game/online/requests/server_time.h"
#include "game/online/session/game_server_backend.h"
#include "game/online/session/server_message_provider.h"
#include "game/player/model/for_asker.h"
#include "game/player/model/player_messages.h"

namespace {

constexpr float c_minimumDurationBetweenForcedUpdates = 5;  // seconds
constexpr float c_revealDelay = 1.5f;                       // after what an answer brought
constexpr const char* c_updatedQuestsState = "updatedQuestsState";

}  // namespace

void QuestsProvider::Describe(engine::TypeBuilder<QuestsProvider>& type) {
    type.Class<Provider>("QuestsProvider");
}

// --- Running

void QuestsProvider::OnCreated() {
    Provider::OnCreated();
    m_listening.To(Messages::OnEnterQuestsScreen, this, &QuestsProvider::OnEnterQuestsScreen);
    // These handlers just raise m_forcingRequest, so several such messages before the next request
    // lead to a single fetch.
    m_listening.To(Messages::OnPlayerLeveledUp, this, &QuestsProvider::ForceRequestDailyQuests);
    m_listening.To(Messages::OnServerMayKnowMore, this, &QuestsProvider::ForceRequestDailyQuests);
    // The reload that follows a log-out waits until the screen has faded.
    m_listening.To(Messages::OnLogout, this, &QuestsProvider::ForgetPlayer);
    m_listening.To(Messages::OnAccountSwapped, this, &QuestsProvider::ForgetPlayer);
    m_listening.To(Messages::OnReloadGame, this, &QuestsProvider::ForgetPlayer);
}

void QuestsProvider::OnDestroyed() {
    m_listening.Stop();
    m_listeningWhileRunning.Stop();
    Provider::OnDestroyed();
}

// SignalQuestProgress asks this too: a report made while it is false stays queued until
// PerformOperation gets to it.
bool QuestsProvider::ShouldRun() const {
    return FetchGate::Get().IsOpen() && ServerTime::IsServerTimeValid();
}

void QuestsProvider::BeginPerformOperation() {
    // If an older request is still awaited this does nothing, and PerformOperation takes care of
    // the empty set later.
    if (m_quests.empty()) RequestDailyQuests();
    m_listeningWhileRunning.To(Messages::OnBackEndResponseOrMessageReceived, this,
                               &QuestsProvider::OnBackEndResponseOrMessageReceived);
    ServerMessageProvider::AddServerMessageListener({this, &QuestsProvider::BackEndServerMessageListener});
}

void QuestsProvider::PerformOperation() {
    if (m_waitingForServerResponse) return;
    // A report goes before a fetch. While its retry isn't due yet, the pass falls through to the
    // fetch, so a failing report doesn't hold up new quests.
    if (!m_unconfirmedReports.empty() && (!m_progressRetry.IsWaiting() || m_progressRetry.TakeIfDue())) {
        SendProgress();
    } else if (m_forcingRequest || IsFetchDue()) {
        // The flag is tested before IsFetchDue, which changes state when asked: a forced fetch
        // leaves the retry and the one request for new quests unused.
        RequestDailyQuests();
    }
}

void QuestsProvider::EndPerformOperation() {
    m_listeningWhileRunning.Stop();
    ServerMessageProvider::RemoveServerMessageListener({this, &QuestsProvider::BackEndServerMessageListener});
}

// m_waitingForServerResponse stays as it is, since a request may still be on its way and its
// answer clears the flag. m_lastReportId stays too, so that ids go on rising for the next player.
void QuestsProvider::ForgetPlayer() {
    m_quests.clear();
    m_cycledCometDetail = {};
    m_rerolls = 0;
    m_rerollTime = 0;
    m_nextJourneyQuestLevel = -1;
    m_nextQuestExpiryTimeUtc.reset();
    m_forcingRequest = false;
    m_askedForNextQuests = false;
    m_retry.Reset();
    m_unconfirmedReports.clear();
    m_progressRetry.Reset();
}

// --- Fetching

bool QuestsProvider::AreQuestsOver() const {
    // An empty set counts as over, so that one gets fetched. Both limits are inclusive: a reroll
    // time of 5000 is over at 5000, while 0 stands for no reroll time at all.
    if (m_quests.empty()) return true;
    const QM::DateTime now = ServerTime::UTCTimeNow();
    return (m_nextQuestExpiryTimeUtc && now >= *m_nextQuestExpiryTimeUtc) ||
           (m_rerollTime > 0 && ServerTime::UnixMillisecondsNow() >= m_rerollTime);
}

// Once when quests run out, and again after a fetch that didn't help.
bool QuestsProvider::IsFetchDue() {
    // std::exchange raises the flag and gives its old value: the first pass after quests ran out
    // gets true, the next ones false. An answer with quests that still run lowers it again; until
    // then only m_retry brings on another fetch here.
    return m_retry.TakeIfDue() || (AreQuestsOver() && !std::exchange(m_askedForNextQuests, true));
}

void QuestsProvider::RequestDailyQuests() {
    if (m_waitingForServerResponse) return;
    m_waitingForServerResponse = true;
    // Lowered on sending, not on the answer, so a fetch forced in the meantime still follows this
    // one.
    m_forcingRequest = false;
    GSRequestTracker::Send(Quests_GetDailyQuestsRequest(),
                           ForAsker(WhileAlive(this, &QuestsProvider::OnDailyQuestsResponseReceived)));
}

void QuestsProvider::ForceRequestDailyQuests() {
    m_forcingRequest = true;
}

void QuestsProvider::OnEnterQuestsScreen() {
    const float now = engine::Clock::SinceStart();
    // With the last forced update at 100, entering at 105 is ignored and at 106 it counts. As the
    // timestamp starts at 0, entering within the clock's first five seconds is ignored as well.
    if (now - m_lastForcedUpdateFromUITimestamp <= c_minimumDurationBetweenForcedUpdates) return;
    m_lastForcedUpdateFromUITimestamp = now;
    m_forcingRequest = true;
}

void QuestsProvider::OnDailyQuestsResponseReceived(const PlayerDataPtr& asker, const services::BackendAnswer& answer) {
    // Cleared before any return, also for an answer without an asker; left set, it would block all
    // later requests.
    m_waitingForServerResponse = false;
    if (!asker) return;
    const auto received = ScriptDataOf<ReceivedQuests>(answer);
    if (received) {
        m_nextJourneyQuestLevel = received->nextJourneyQuestLevel;
        // Stored ahead of the quests because SetUpdatedQuests announces m_rerollTime along with
        // them. SetRerollTimer below also covers an answer without quests, which leaves the old
        // set in place.
        m_rerollTime = received->lastRerollEndTime;
        if (!received->quests.empty()) SetUpdatedQuests(received->quests, true);
        SetCycledCometDetail(received->cycledCometDetail);
        SetRerolls(received->rerolls);
        SetRerollTimer(received->lastRerollEndTime);
    }
    // If the quests are still over after the answer, the raised flag keeps the next pass from
    // asking at once and leaves it to m_retry. An unreadable answer goes to m_retry too, even if
    // the quests at hand still run.
    m_askedForNextQuests = ServerTime::IsServerTimeValid() && AreQuestsOver();  // its clock may be a little behind
    if (received && !m_askedForNextQuests) return m_retry.Reset();
    m_retry.OnFailure();
}

// --- What the player did

void QuestsProvider::SignalQuestProgress(const ProgressMappings& progressMappings) {
    const auto matchmaking = MatchmakingManager::Instance();
    const double now = QM::DateTimeHelper::ToUnixTime_Milliseconds(ServerTime::UTCTimeNowOrOfDevice());
    // Ids rise strictly even if the clock stands still or goes back: after 1000, a time of 990
    // gives 1001 and a time of 1500 gives 1500.
    m_lastReportId = std::max(m_lastReportId + 1, static_cast<std::int64_t>(now));  // no other run has used it
    // The event is noted now, not on sending, since another one may be the latest by then.
    m_unconfirmedReports.push_back(
        {m_lastReportId, matchmaking ? matchmaking->LatestAppliedEventInstanceId() : "", progressMappings});
    // Sent at once if no other report comes before it. m_progressRetry isn't asked here, so a new
    // report needn't wait for the retry of one whose turn is Last.
    const bool isNext = &NextReport() == &m_unconfirmedReports.back();
    if (isNext && !m_waitingForServerResponse && ShouldRun()) SendProgress();
}

const QuestsProvider::ProgressReport& QuestsProvider::NextReport() const {
    // Turns compare in the order of their enumerators, and of equal ones the first in the list
    // wins: InOrder, Last, First gives the third report. The list must not be empty, as the result
    // is dereferenced.
    return *std::ranges::min_element(m_unconfirmedReports, {}, &ProgressReport::turn);
}

void QuestsProvider::SendProgress() {
    m_waitingForServerResponse = true;
    const ProgressReport& report = NextReport();
    // The callback keeps the id, not the reference: until the answer comes the list may grow,
    // which moves its elements, or be cleared by ForgetPlayer.
    const auto onAnswer = [self = engine::Ref(this), id = report.id](const PlayerDataPtr& asker,
                                                                     const services::BackendAnswer& answer) {
        if (self) self->OnProgressAnswered(id, asker, answer);
    };
    GSRequestTracker::Send(Quests_SignalProgressRequest(report.progress, report.eventInstanceId, report.id),
                           ForAsker(onAnswer));
}

void QuestsProvider::OnProgressAnswered(std::int64_t reportId, const PlayerDataPtr& asker,
                                        const services::BackendAnswer& answer) {
    using enum ProgressReport::Turn;
    m_waitingForServerResponse = false;
    if (!asker) return;
    // May find nothing, if ForgetPlayer emptied the list in the meantime; hence the checks against
    // end() below.
    const auto report = std::ranges::find(m_unconfirmedReports, reportId, &ProgressReport::id);
    const bool isTimeout = GSRequestTracker::IsTimeout(answer),
               mayComeAgain = isTimeout || FailureWords::WasNotSaved(answer);
    if (mayComeAgain && report != m_unconfirmedReports.end()) {
        // The server knows the last report alone by its id: one that it may have counted comes again before any other.
        // One that it can't count makes room.
        if (isTimeout) report->turn = First;
        // A report that once timed out stays First, even if a later answer says that it wasn't
        // saved.
        if (report->turn != First) {
            report->turn = Last;
            // Moves the report behind all others: A, B, C becomes B, C, A. If all of them are
            // Last, B is next, so they take turns.
            std::rotate(report, report + 1, m_unconfirmedReports.end());
        }
        return m_progressRetry.OnFailure();
    }
    // Any other answer ends the report, a refusal included, so that one the server won't take
    // can't block the rest.
    m_progressRetry.Reset();
    if (report != m_unconfirmedReports.end()) m_unconfirmedReports.erase(report);
    const auto received = ScriptDataOf<ReceivedQuests>(answer);
    if (received && !received->quests.empty()) SetUpdatedQuests(received->quests, true);
}

// --- What other answers and pushes bring

void QuestsProvider::OnBackEndResponseOrMessageReceived(const std::string& messageOrResponseJSON) {
    if (messageOrResponseJSON.find(c_updatedQuestsState) == std::string::npos) return;  // spares most of them a reading
    try {
        const auto quests =
            ContextAgnosticPayloadHelper::Get<std::vector<Quest>>(messageOrResponseJSON, c_updatedQuestsState);
        if (quests.empty()) return;
        // Set before the quests are announced, so that listeners find the delay in place.
        QuestProgressReveals::Delay(c_revealDelay);
        SetUpdatedQuests(quests, true);
    } catch (const engine::Error& error) {
        LogUnreadable(error);
    }
}

void QuestsProvider::BackEndServerMessageListener(const services::ScriptMessage& message) {
    if (message.ExtCode() != c_questsUpdatedMessage) return;
    struct PartialQuestUpdate {
        void Fields(RecordFields& field) { field("quests", quests); }
        std::vector<UpdateQuestData> quests;
    };
    if (const auto update = TryReadRecord<PartialQuestUpdate>(message.Data())) UpdateSetOfQuests(update->quests);
}

void QuestsProvider::UpdateSetOfQuests(const std::vector<UpdateQuestData>& updatedQuests) {
    // Works on a copy and hands it on, so that expiry, messages and badge follow as for a fetched
    // set. Unknown slots are ignored, and of two updates for one slot the later wins: 3, then 5,
    // leaves 5.
    std::vector<Quest> quests = m_quests;
    for (Quest& quest : quests) {
        for (const UpdateQuestData& update : updatedQuests) {
            if (quest.slot == update.slot) quest.currentScore = update.score;
        }
    }
    SetUpdatedQuests(std::move(quests), true);
}

// --- The set

void QuestsProvider::SetUpdatedQuests(std::vector<Quest> updatedQuests, bool informOfUpdatedQuests) {
    m_quests = std::move(updatedQuests);
    m_nextQuestExpiryTimeUtc.reset();
    for (const Quest& quest : m_quests) {
        // An unclaimed daily quest sets no expiry and so never brings on a fetch by running out.
        // Without a valid server time none is set at all.
        if (!ServerTime::IsServerTimeValid() || !quest.claimed || !quest.IsDaily()) continue;
        // The maximum stands in until there is a first expiry: 18:00 and then 12:00 leaves 12:00.
        m_nextQuestExpiryTimeUtc = std::min(m_nextQuestExpiryTimeUtc.value_or(QM::DateTime::max()), quest.ExpiryTime());
    }
    if (informOfUpdatedQuests) Messaging::Dispatch(Messages::OnDailyQuestsReceived, m_quests);
    Messaging::Dispatch(Messages::OnDailyQuestsRerollTimeReceived, m_rerollTime);
    RefreshQuestsBadge();
}

void QuestsProvider::SetCycledCometDetail(const CycledCometDetail& detail) {
    m_cycledCometDetail = detail;
    Messaging::Dispatch(Messages::OnDailyQuestsCometCycleReceived, m_cycledCometDetail);
}

void QuestsProvider::SetRerolls(int rerolls) {
    m_rerolls = rerolls;
    Messaging::Dispatch(Messages::OnDailyQuestsRerollCountReceived, m_rerolls);
}

void QuestsProvider::SetRerollTimer(std::int64_t rerollTime) {
    m_rerollTime = rerollTime;
    Messaging::Dispatch(Messages::OnDailyQuestsRerollTimeReceived, m_rerollTime);
}

// Changes the quest in place, without a message or a new expiry; those come with the next
// SetUpdatedQuests.
bool QuestsProvider::MarkQuestAsClaimed(const std::string& questId, const std::string& slotId) {
    const auto isIt = [&](const Quest& quest) { return quest.questId == questId && quest.slot == slotId; };
    const auto found = std::ranges::find_if(m_quests, isIt);
    if (found == m_quests.end() || !found->IsComplete()) return false;
    found->claimed = true;
    return true;
}

// --- Questions

std::vector<Quest> QuestsProvider::CurrentDailyQuests() const {
    std::vector<Quest> quests;
    std::ranges::copy_if(m_quests, std::back_inserter(quests), &Quest::IsDaily);
    return quests;
}

Quest QuestsProvider::GetQuest(const std::string& /*questId*/, const std::string& questSlot) const {
    // There is no first quest to fall back on here, so the caller gets a default one.
    if (m_quests.empty()) return {};
    const auto found = std::ranges::find(m_quests, questSlot, &Quest::slot);
    return found == m_quests.end() ? m_quests.front() : *found;
}

std::optional<Quest> QuestsProvider::GetQuest(const std::string& questId) const {
    const auto found = std::ranges::find(m_quests, questId, &Quest::questId);
    return found == m_quests.end() ? std::nullopt : std::optional(*found);
}

QuestsProvider::ClaimableCount QuestsProvider::GetClaimableQuestCount() const {
    ClaimableCount count;
    for (const Quest& quest : m_quests) {
        // Whatever is neither overall nor journey counts as daily; IsDaily isn't asked.
        if (!quest.IsOverall() && quest.IsReadyToClaim()) ++(quest.IsJourney() ? count.journey : count.daily);
    }
    return count;
}

// Counts incomplete quests and the overall one too, unlike GetClaimableQuestCount.
int QuestsProvider::GetUnclaimedQuestCount() const {
    return static_cast<int>(std::ranges::count(m_quests, false, &Quest::claimed));
}

int QuestsProvider::GetClaimedDailyQuestCount() const {
    return static_cast<int>(
        std::ranges::count_if(m_quests, [](const Quest& quest) { return quest.claimed && quest.IsDaily(); }));
}

std::optional<Quest> QuestsProvider::GetClosestToCompletionDailyQuest() const {
    std::optional<Quest> closest;
    float best = 0;
    for (const Quest& quest : m_quests) {
        // On a tie the later quest wins: 40, 70, 70 gives the third. As best starts at 0, a quest
        // without progress can be chosen as well.
        if (!quest.IsDaily() || quest.IsComplete() || quest.ProgressPercentage() < best) continue;
        best = quest.ProgressPercentage();
        closest = quest;
    }
    return closest;
}

bool QuestsProvider::HasCompletedOneFTUEQuest() const {
    return std::ranges::any_of(m_quests, [](const Quest& quest) {
        // A quest of any other type is enough, claimed or not: its presence is taken to mean that
        // the fixed first ones are behind the player. An empty set gives false.
        return !quest.IsOverall() && (quest.claimed || quest.type != Quest::c_fixedFtueQuestType);
    });
}
