#include "game/online/providers/claims/tracked_responses_provider.h"

#include <algorithm>
#include <sstream>

#include "engine/base/guard.h"
#include "engine/device/stored_settings.h"
#include "game/core/messages/application_messages.h"
#include "game/online/providers/claims/recovery_dialog_definition.h"
#include "game/online/providers/client_compatibility_provider.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/online/providers/online_surroundings.h"
#include "game/online/providers/property_provider.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/input/pointer_input_module.h"
#include "game/ui/screens/base_screen.h"
#include "game/ui/ui_surroundings.h"

namespace {

struct TrackedResponses_GetPendingResponsesRequest : BaseRequest {
    TrackedResponses_GetPendingResponsesRequest() : BaseRequest("TrackedResponses_GetPending") {}
};

struct TrackedResponses_MarkResolvedRequest : BaseRequest {
    explicit TrackedResponses_MarkResolvedRequest(const std::string& trackedResponseId)
        : BaseRequest("TrackedResponses_MarkResolved") {
        SetEventAttribute("trackedResponseId", trackedResponseId);
    }
};

bool Lists(const std::vector<std::string>& ids, const std::string& id) {
    return std::ranges::find(ids, id) != ids.end();
}

// Nothing for an unknown kind, and for what can't be read: it stays with the server.
std::any ReadPendingPayload(const std::string& prefix, const services::Json& json) {
    const TrackedResponseTypes::Kind* const kind = TrackedResponseTypes::GetKindByPrefix(prefix);
    if (!kind || json.IsNull()) return {};
    try {
        return kind->readPayload(json);
    } catch (const engine::Error& error) {
        LogUnreadable(error);
        return {};
    }
}

// A reload closes the dialog, too: what it announced is then shown after the reload.
void AnnounceDelayedChest(std::function<void()> open) {
    UIDialogManager::Instance()->EnqueueInfoDialog(false, "STR_GACHACLAIM_DELAYED_TITLE", "STR_GACHACLAIM_DELAYED_BODY",
                                                   "STR_CONTINUE", [open = std::move(open)](const DialogChoice&) {
                                                       if (!GameConfigurationProvider::GameIsReloading()) open();
                                                   });
}

}  // namespace

void TrackedResponsesProvider::Describe(engine::TypeBuilder<TrackedResponsesProvider>& type) {
    type.Class<AutoRefetchProvider>("TrackedResponsesProvider");
}

// The home screen comes and goes while the connection is lost, too.
void TrackedResponsesProvider::OnCreated() {
    AutoRefetchProvider::OnCreated();
    Messaging::AddListener(Messages::OnScrnShowCompl, this, &TrackedResponsesProvider::OnScreenShown);
    Messaging::AddListener(Messages::OnScrnHideStart, this, &TrackedResponsesProvider::OnScreenHiding);
    Messaging::AddListener(Messages::OnReloadGame, this, &TrackedResponsesProvider::OnReloadGame);
}

bool TrackedResponsesProvider::ShouldRun() const {
    return ClientCompatibilityProvider::IsAuthenticatedAndCompatible() && PropertyProvider::ArePropertiesLoaded();
}

void TrackedResponsesProvider::BeginPerformOperation() {
    const KillSwitches* const switches = PropertyProvider::KillSwitches();
    m_responseTrackingEnabled = switches && switches->trackedResponsesEnabled;
    AutoRefetchProvider::BeginPerformOperation();
    LoadResolvedIds();
    m_failedToResolveIds.clear();
}

void TrackedResponsesProvider::EndPerformOperation() {
    m_settledOnHomeScreenWithData = false;
    m_pendingByPrefix.reset();
    AutoRefetchProvider::EndPerformOperation();
}

void TrackedResponsesProvider::PerformOperation() {
    AutoRefetchProvider::PerformOperation();
    if (!m_responseTrackingEnabled) return;
    if (DEBUG_RunBootLogicNow && m_hasEverHadKnownState) {
        DEBUG_RunBootLogicNow = false;
        m_resolveOnHomeScreen = true;
        InvalidateStateAndRefetch();
    }
    const bool wasSettled = std::exchange(m_settledOnHomeScreenWithData, IsSettledOnHomeScreenWithData());
    if (m_settledOnHomeScreenWithData && !wasSettled) OnSettled();
}

// --- What the server keeps

void TrackedResponsesProvider::SendFetchRequest(GSRequestTracker::Callback handler) {
    GSRequestTracker::Send(TrackedResponses_GetPendingResponsesRequest(), std::move(handler));
}

// A list that can't be read must not pass for an empty one: a flow would send its claim again.
void TrackedResponsesProvider::OnGotFetchData(const std::string& responseJSON) {
    if (!m_responseTrackingEnabled) return;
    const services::Json answer = ParseJson(responseJSON);
    const services::Json& listed = answer["scriptData"]["trackedResponses"];
    if (!listed.IsObject() && !listed.IsNull()) throw RecordError("/scriptData/trackedResponses: expected an object");

    Pending pending;
    for (const auto& [id, json] : listed.Members()) {
        if (Lists(m_previouslyResolvedResponseIds, id)) continue;
        const std::string prefix = TrackedResponseTypes::PrefixOf(id);
        std::any payload = ReadPendingPayload(prefix, json);
        if (payload.has_value()) pending[prefix].push_back({id, std::move(payload)});
    }
    m_pendingByPrefix = std::move(pending);
    for (const std::string& id : m_previouslyResolvedResponseIds) ResolveOnServer(id);
    m_hasEverHadKnownState = true;
    m_retryForWaiting.Reset();
}

// A list that was asked for before may lack it.
bool TrackedResponsesProvider::FreshState::FetchUntilKnown() {
    TrackedResponsesProvider& provider = *Instance();
    if (!provider.ShouldRun() || provider.IsFetching()) return false;
    if (m_isRequested && provider.IsServerStateKnown()) return true;
    if (!m_isRequested || provider.m_retryForWaiting.TakeIfDue()) {
        provider.FetchNow(true, true);
        m_isRequested = provider.IsFetching();  // or the limit has refused it
    }
    return false;
}

void TrackedResponsesProvider::InvalidateStateAndRefetch() {
    if (!m_responseTrackingEnabled) return;
    m_prefixesBeingProcessed.clear();
    m_pendingByPrefix.reset();
    FetchNow(true, true);
}

std::vector<TrackedResponsesProvider::TrackedResponse> TrackedResponsesProvider::PendingResponses(
    std::string_view prefix) const {
    if (!m_pendingByPrefix) return {};
    const auto found = m_pendingByPrefix->find(prefix);
    return found != m_pendingByPrefix->end() ? found->second : std::vector<TrackedResponse>();
}

bool TrackedResponsesProvider::AreTrackedResponsesPending(std::string_view prefix) const {
    if (!m_pendingByPrefix) return false;
    const auto found = m_pendingByPrefix->find(prefix);
    return found != m_pendingByPrefix->end() && !found->second.empty();
}

bool TrackedResponsesProvider::AreTrackedResponsesOfAnyTypePending() const {
    return std::ranges::any_of(TrackedResponseTypes::c_builtInPrefixes,
                               [this](std::string_view prefix) { return AreTrackedResponsesPending(prefix); });
}

std::optional<TrackedResponsesProvider::TrackedResponse> TrackedResponsesProvider::PeekNextPendingResponse(
    std::string_view prefix) const {
    if (m_prefixesBeingProcessed.contains(prefix) || !AreTrackedResponsesPending(prefix)) return std::nullopt;
    return m_pendingByPrefix->find(prefix)->second.front();
}

bool TrackedResponsesProvider::PopTrackedResponseForImmediateOpening(const std::optional<TrackedResponse>& peeked) {
    if (!peeked || !m_pendingByPrefix) return false;
    const std::string prefix = TrackedResponseTypes::PrefixOf(peeked->ResponseId);
    if (!m_pendingByPrefix->contains(prefix)) return false;
    m_prefixesBeingProcessed.insert(prefix);
    RemovePending(peeked->ResponseId);
    return true;
}

void TrackedResponsesProvider::RemovePending(const std::string& id) {
    const auto found = m_pendingByPrefix->find(TrackedResponseTypes::PrefixOf(id));
    if (found == m_pendingByPrefix->end()) return;
    std::erase_if(found->second, [&](const TrackedResponse& response) { return response.ResponseId == id; });
}

// --- What the player has seen

void TrackedResponsesProvider::MarkTrackedResponseAsResolved(const std::string& trackedResponseId) {
    const std::string prefix = TrackedResponseTypes::PrefixOf(trackedResponseId);
    if (TrackedResponseTypes::GetKindByPrefix(prefix)) MarkTrackedResponseAsResolved(prefix, trackedResponseId);
}

void TrackedResponsesProvider::MarkTrackedResponseAsResolved(std::string_view prefix,
                                                             const std::string& trackedResponseId) {
    if (!m_responseTrackingEnabled) return;
    m_prefixesBeingProcessed.erase(std::string(prefix));
    if (m_pendingByPrefix) RemovePending(trackedResponseId);  // a list that came after the claim has it, too
    if (trackedResponseId.empty() || m_earlyResolvedTrackedResponses.contains(trackedResponseId)) return;
    if (!Lists(m_previouslyResolvedResponseIds, trackedResponseId)) {
        m_previouslyResolvedResponseIds.push_back(trackedResponseId);
        StoreResolvedIds();
    }
    ResolveOnServer(trackedResponseId);
}

void TrackedResponsesProvider::ResolveOnServer(const std::string& id) {
    if (TrackedResponseTypes::PrefixOf(id).empty()) return;
    GSRequestTracker::Send(TrackedResponses_MarkResolvedRequest(id),
                           [id, self = engine::Ref(this)](const auto& answer) {
                               if (self) self->OnResolveAnswered(id, !answer.HasErrors());
                           });
}

void TrackedResponsesProvider::OnResolveAnswered(const std::string& id, bool confirmed) {
    if (!confirmed || !IsServerStateKnown()) {
        if (!Lists(m_failedToResolveIds, id)) m_failedToResolveIds.push_back(id);
        return;
    }
    RemovePending(id);
    if (std::erase(m_previouslyResolvedResponseIds, id) > 0) StoreResolvedIds();
    std::erase(m_failedToResolveIds, id);
}

// Any server that the player has been to may have left them, and this one is told of each. For a long one, or for
// thousands, it would hang up on him every time.
void TrackedResponsesProvider::LoadResolvedIds() {
    constexpr std::size_t c_longest = 128, c_most = 50;
    m_previouslyResolvedResponseIds.clear();
    std::istringstream stored(engine::StoredSettings::GetText(c_storedSettingsKey));
    for (std::string id; m_previouslyResolvedResponseIds.size() < c_most && std::getline(stored, id, ',');) {
        const bool canBeTold = !TrackedResponseTypes::PrefixOf(id).empty();  // else it would keep its place for good
        if (canBeTold && id.size() <= c_longest) m_previouslyResolvedResponseIds.push_back(id);
    }
}

void TrackedResponsesProvider::StoreResolvedIds() const {
    std::string joined;
    for (const std::string& id : m_previouslyResolvedResponseIds) joined += (joined.empty() ? "" : ",") + id;
    engine::StoredSettings::SetText(c_storedSettingsKey, joined);
    engine::StoredSettings::Save();
}

// --- Leftovers, at home

void TrackedResponsesProvider::OnScreenShown(BaseScreen* screen) {
    if (screen && RecoveredRewards::Get().IsHomeScreen(*screen)) m_shownHomeScreen = screen;
}

void TrackedResponsesProvider::OnScreenHiding(BaseScreen* screen) {
    if (screen && RecoveredRewards::Get().IsHomeScreen(*screen)) m_shownHomeScreen = nullptr;
}

// Whoever was showing a result is gone, and it comes back with the next list.
void TrackedResponsesProvider::OnReloadGame() {
    m_shownHomeScreen = nullptr;
    m_resolveOnHomeScreen = true;
    InvalidateStateAndRefetch();
}

bool TrackedResponsesProvider::IsSettledOnHomeScreenWithData() const {
    return m_shownHomeScreen && IsServerStateKnown() && !UIDialogManager::Instance()->IsDialogActiveOrQueued() &&
           UILoadingScreens::Get().AreFinished() && !PointerInputModule_QM::IsInputRestricted() &&
           !Purchases::Get().IsPurchaseInProgress() &&
           (!AreTrackedResponsesPending(StorePurchase::TrackedResponsePrefix) || Purchases::Get().KnowsItsGoods());
}

void TrackedResponsesProvider::OnSettled() {
    if (std::exchange(m_resolveOnHomeScreen, false)) {
        const bool wentWell = engine::Guarded(this, "showing what was left over", [this] { RecoverLeftovers(); });
        if (wentWell && AreTrackedResponsesOfAnyTypePending()) m_resolveOnHomeScreen = true;
    }
    const std::vector<std::string> failed = std::exchange(m_failedToResolveIds, {});
    for (auto id = failed.rbegin(); id != failed.rend(); ++id) ResolveOnServer(*id);
}

// One group at a time: its dialog unsettles the home screen, and the next follows when that has closed.
void TrackedResponsesProvider::RecoverLeftovers() {
    const auto purchase = PeekNextPendingResponse(StorePurchase::TrackedResponsePrefix);
    const auto chest = PeekNextPendingResponse(Gacha_ClaimBoxContentsResponse::TrackedResponsePrefix);
    const auto reward = PeekNextPendingResponse(DailyLoginRewards_ClaimRewardResponse::TrackedResponsePrefix);
    if (purchase) return RecoverPurchase(*purchase);
    if (chest) return RecoverChest(*chest);
    if (reward) return RecoverDailyLoginReward(*reward);
    RecoverClaims();
}

// What can't be shown counts as seen, since the player has it; or the kind would stay in use.
void TrackedResponsesProvider::RecoverPurchase(const TrackedResponse& purchase) {
    if (!PopTrackedResponseForImmediateOpening(purchase)) return;
    m_resolveOnHomeScreen = true;
    const auto response = std::any_cast<services::Json>(purchase.ResponsePayload);
    const auto replay = [response, id = purchase.ResponseId, self = engine::Ref(this)] {
        if (!self) return;
        if (Purchases::Get().IsPurchaseInProgress()) return self->InvalidateStateAndRefetch();  // it waits its turn
        const bool isShown = Purchases::Get().ReplayPurchaseResultAfterReboot(response);
        self->ResolveEarly(id);
        if (!isShown) self->m_settledOnHomeScreenWithData = false;  // so that the next one gets its turn
    };
    Purchases::Get().IsAGachaTypeResult(response["scriptData"]["result"]) ? AnnounceDelayedChest(replay) : replay();
}

void TrackedResponsesProvider::RecoverChest(const TrackedResponse& chest) {
    AnnounceDelayedChest([chest, self = engine::Ref(this)] {
        if (!self) return;
        self->m_resolveOnHomeScreen = true;
        if (!self->PopTrackedResponseForImmediateOpening(chest)) return;
        RecoveredRewards::Get().OpenChest(std::any_cast<ClaimedGacha>(chest.ResponsePayload));
        self->ResolveEarly(chest.ResponseId);
    });
}

void TrackedResponsesProvider::RecoverDailyLoginReward(const TrackedResponse& reward) {
    m_resolveOnHomeScreen = true;
    if (!PopTrackedResponseForImmediateOpening(reward)) return;
    MarkTrackedResponseAsResolved(reward.ResponseId);
    DialogDefinition_TrackedResponseRecovery(std::any_cast<std::shared_ptr<RewardItem>>(reward.ResponsePayload),
                                             "STR_RECOVERED_REWARD_DAILYLOGIN_TITLE")
        .EnqueueNow();
}

void TrackedResponsesProvider::RecoverClaims() {
    constexpr int c_mostOfOneKind = 10;
    for (const auto& [prefix, kind] : TrackedResponseTypes::GetHomeScreenResolutionHandlers()) {
        for (int round = 0; round < c_mostOfOneKind; ++round) {
            const auto claim = PeekNextPendingResponse(prefix);
            if (!PopTrackedResponseForImmediateOpening(claim)) break;
            MarkTrackedResponseAsResolved(claim->ResponseId);
            if (!kind.homeScreenResolutionHandler(claim->ResponsePayload)) break;
        }
    }
}

// The chest screen or the purchase's dialog will say so again, and nothing is sent then.
void TrackedResponsesProvider::ResolveEarly(const std::string& id) {
    MarkTrackedResponseAsResolved(id);
    m_earlyResolvedTrackedResponses.insert(id);
}
