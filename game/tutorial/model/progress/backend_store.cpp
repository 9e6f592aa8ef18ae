/*
 * Keeps completed sets in step with the backend through two routines, one that loads and one that
 * saves. Load asks again until an answer can be read, then fills m_recorded and tells the handler.
 * OnSetComplete puts a set that isn't in m_recorded at the end of m_toSave, and Save sends the
 * front one until it is done with. OnSaveAnswered settles each answer: it moves a finished set to
 * m_recorded, gives the rewards and calls the handlers.
 */
#include "game/tutorial/model/progress/backend_store.h"

#include <algorithm>
#include <utility>

#include "game/core/messages/application_messages.h"
#include "game/core/services/match_dialogs.h"
#include "game/core/services/tutorial_progress.h"
#include "game/online/requests/failure_words.h"
#include "game/online/requests/retry_timer.h"
#include "game/online/session/game_server_backend.h"
#include "game/player/model/cards/inventory_provider.h"
#include "game/player/model/player_manager.h"

namespace {

// Currency is added to the balance, while rank points replace the old ones. Of the reward items
// the first one counts, and only if its type is a currency.
void Give(PlayerData& player, const TutorialSetRewards& rewards) {
    if (rewards.matchWinGachaBoxList) player.UpdateInventoryWithMatchWinBoxes(rewards.matchWinGachaBoxList);
    if (!rewards.rewardItems.empty()) {
        const RewardItem& reward = rewards.rewardItems.front();
        if (CurrencyHelper::IsValidCurrencyTypeString(reward.CurrencyType()))
            player.ApplyCurrencyDelta(reward.CurrencyType(), reward.AmountToGive());
    }
    if (!rewards.victoryRewardsSlots.empty()) player.UpdateVictoryRewardsSlots(rewards.victoryRewardsSlots);
    if (rewards.rankPoints != 0) player.SetRankPoints_FTUE(rewards.rankPoints);
}

// Goes by the words of the error. If the server worded it differently, this would be an ordinary
// failure and the set would be sent again and again.
bool IsRecordedAlready(const services::BackendAnswer& answer) {
    return answer.HasErrors() && answer.body["error"].ToText().find("has already been recorded") != std::string::npos;
}

// As by one that is older than this client. The next sets must not wait for what will never be saved.
bool IsUnknownToServer(const services::BackendAnswer& answer) {
    return answer.Error() == "UNKNOWN_STAGE";
}

}  // namespace

void TutorialProgressRecord::Fields(RecordFields& field) {
    std::vector<services::Json> stages;
    field("stageArray", stages)("isComplete", isComplete);
    for (const services::Json& stage : stages) {
        // An id beyond int is dropped, since a plain cast would make another number of it: with 32
        // bits 4294967298 would become 2 and mark the wrong set as done.
        if (stage.IsInt() && std::in_range<int>(stage.AsInt())) stageArray.push_back(static_cast<int>(stage.AsInt()));
    }
}

TutorialDataStore_Corvane::TutorialDataStore_Corvane() {
    m_listening.To(Messages::OnBackEndReqTimeout, this, &TutorialDataStore_Corvane::OnRequestTimedOut);
}
TutorialDataStore_Corvane::~TutorialDataStore_Corvane() {
    engine::Routines::Stop(m_load);
    engine::Routines::Stop(m_save);
}

TutorialDataStore_Corvane::Answer TutorialDataStore_Corvane::Ask(const BaseRequest& request) {
    // The callback shares this slot, not the store, so an answer that comes after the routine was
    // stopped still has somewhere to go.
    const auto answer = std::make_shared<std::optional<services::BackendAnswer>>();
    const auto keep = [answer](const services::BackendAnswer& given) { *answer = given; };
    GSRequestTracker::Send(request, keep, true);
    return answer;
}

void TutorialDataStore_Corvane::LoadProgress(LoadDataResponse responseHandler, const std::vector<int>& /*uidsToLoad*/) {
    m_loadResponseHandler = std::move(responseHandler);
    // While a load is under way, a second call just swaps the handler: the running routine answers
    // to the new one, and the former hears no more.
    if (m_load.IsDone()) m_load = engine::Routines::Start(Load());
}
engine::Routine TutorialDataStore_Corvane::Load() {
    for (RetryTimer retry;; retry.OnFailure()) {
        co_await engine::Until([&retry] { return !retry.IsWaiting() || retry.TakeIfDue(); });
        co_await engine::Until([] { return GameServerBackend::IsSignedIn(); });
        const Answer answer = Ask(FTUE_GetProgressRequest());
        co_await engine::Until([&answer] { return answer->has_value(); });
        if (Apply(answer->value())) co_return;
    }
}
bool TutorialDataStore_Corvane::Apply(const services::BackendAnswer& progress) {
    // A copy, because the handler may call LoadProgress, which replaces the member while the old
    // function is still running.
    const LoadDataResponse responseHandler = m_loadResponseHandler;
    const auto loaded = ScriptDataOf<RecordedTutorialProgress>(progress);
    if (!loaded) {
        if (responseHandler) responseHandler(false, {}, false);
        return false;
    }
    m_isLoaded = true;
    const TutorialProgressRecord& record = loaded->progressRecord;
    m_recorded.insert(record.stageArray.begin(), record.stageArray.end());
    if (responseHandler) responseHandler(true, record.stageArray, record.isComplete);
    return true;
}

void TutorialDataStore_Corvane::OnSetComplete(int setID, SuccessResponse responseHandler) {
    // Once a reload is asked for, nothing more is queued and the handler isn't called.
    if (m_awaitsReload) return;
    if (m_recorded.contains(setID)) {
        if (responseHandler) responseHandler(true);
        return;
    }
    // A set that waits already isn't queued twice: two calls for set 7 leave one entry with two
    // handlers, and one answer serves both.
    auto waiting = std::ranges::find(m_toSave, setID, &SetToSave::id);
    if (waiting == m_toSave.end()) waiting = m_toSave.insert(m_toSave.end(), {setID, {}});
    if (responseHandler) waiting->responseHandlers.push_back(std::move(responseHandler));
    if (m_save.IsDone()) m_save = engine::Routines::Start(Save());
}
engine::Routine TutorialDataStore_Corvane::Save() {
    RetryTimer retry;
    while (!m_toSave.empty()) {
        // Noted before the request goes out, so that the rewards go to whoever played then, not to
        // someone who signed in during the wait.
        const std::weak_ptr<PlayerData> asker = PlayerManager::Instance()->PlayerData();
        const Answer answer = Ask(FTUE_SetProgressRequest(m_toSave.front().id));
        co_await engine::Until([&answer] { return answer->has_value(); });
        // Those who hear of it may drop this store: it is looked at again only after a wait.
        OnSaveAnswered(asker, answer->value()) ? retry.Reset() : retry.OnFailure();
        co_await engine::NextFrame{};
        // After a failure the front set is still there and is sent again once the timer is due.
        // Later sets wait behind it, which keeps the order.
        co_await engine::Until([&retry] { return !retry.IsWaiting() || retry.TakeIfDue(); });
    }
}

// Answers whether the set is done with.
bool TutorialDataStore_Corvane::OnSaveAnswered(const std::weak_ptr<PlayerData>& asker,
                                               const services::BackendAnswer& answer) {
    // Has to come before the handlers are taken out below, since it looks for sets that still have
    // one.
    if (FailureWords::WasNotSaved(answer)) TellWhoeverWaits();
    SetToSave& set = m_toSave.front();
    // Each handler hears of one answer. If the save failed, the next attempt calls just those that
    // were added since.
    const std::vector<SuccessResponse> responseHandlers = std::exchange(set.responseHandlers, {});
    const bool wasRecorded = IsRecordedAlready(answer);
    // Say set 7 is answered with "has already been recorded". If an attempt of ours timed out
    // before, that one may have done it, and the save counts as a success. If none did, the set is
    // done with all the same, but the handlers get false and the game reloads.
    const bool succeeded = !answer.HasErrors() || IsUnknownToServer(answer) || (wasRecorded && set.mayBeRecorded);
    const bool isDone = wasRecorded || succeeded;
    if (isDone) {
        m_recorded.insert(set.id);
        m_toSave.erase(m_toSave.begin());
    }

    const auto rewards = ScriptDataOf<TutorialSetRewards>(answer);
    if (rewards && PlayerManager::IsCurrent(asker)) Give(*asker.lock(), *rewards);
    if (wasRecorded) FetchWhatSetsGave();
    // The last set may be learnt before an earlier one is answered, whose rank points then no longer count.
    if (isDone && m_toSave.empty() && TutorialProgress::Get().IsLastSetComplete())
        GameServerBackend::Instance()->RefreshPlayerDetails();
    if (wasRecorded && !succeeded) {  // not by us
        m_awaitsReload = true;        // which may drop this store at once
        Messaging::Dispatch(Messages::OnRequestReloadGame, "ftue_lost_sync");
    }
    // The reload or a handler may have dropped the store, so from here on only locals are used.
    for (const SuccessResponse& respond : responseHandlers) respond(succeeded);
    return isDone;
}

// Whoever has won a lesson's battle does, also for what is saved before it, and may be able to make room on the disk.
void TutorialDataStore_Corvane::TellWhoeverWaits() {
    const auto awaited =
        std::ranges::find_if(m_toSave, [](const SetToSave& set) { return !set.responseHandlers.empty(); });
    // A set is told of once, however many attempts fail. The test for the end comes first, as
    // there is no entry to mark then.
    if (awaited == m_toSave.end() || std::exchange(awaited->isToldOf, true)) return;
    const FailureWords words = FailureWords::OfNotSaved();
    MatchDialogs::Get().EnqueueGeneralDialog(words.title, "", words.body, "STR_OK", {});
}

// The tracker sends a save again without a word, and the server may have carried out the first one.
void TutorialDataStore_Corvane::OnRequestTimedOut(const GSTrackedRequestSummary& request) {
    // Save has one request out at a time, so the one that timed out belongs to the front set.
    if (request.m_eventKey == FTUE_SetProgressRequest::c_key && !m_toSave.empty())
        m_toSave.front().mayBeRecorded = true;
}

void TutorialDataStore_Corvane::FetchWhatSetsGave() {
    PlayerInventoryProvider::FetchAgain();
    GameServerBackend::Instance()->RefreshPlayerDetails();
}

void TutorialDataStore_Corvane::Debug_ResetAllProgress(const std::vector<int>& /*allSetIDs*/,
                                                       SuccessResponse responseHandler) {
    // Nothing is reset, neither on the server nor here, and the answer says so.
    if (responseHandler) responseHandler(false);
}
