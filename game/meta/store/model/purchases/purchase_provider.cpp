#include "game/meta/store/model/purchases/purchase_provider.h"

#include <algorithm>

#include "engine/base/guard.h"
#include "game/audio/reactions/audio_director.h"
#include "game/core/services/season_pass.h"
#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/meta/store/model/catalogue/store_manager.h"
#include "game/meta/store/model/dialogs.h"
#include "game/meta/store/model/offers/offers_provider.h"
#include "game/meta/store/model/purchases/virtual_currency_topup_checker.h"
#include "game/meta/store/model/store_messages.h"
#include "game/online/providers/claims/tracked_responses_provider.h"
#include "game/online/session/game_server_backend.h"
#include "game/player/model/cards/inventory_provider.h"
#include "game/player/model/for_asker.h"
#include "game/player/model/rewards/recovered_rewards.h"
#include "game/ui/standard_dialogs/ask.h"
#include "game/ui/ui_surroundings.h"

namespace {

struct Store_PurchaseItemRequest : BaseRequest {
    Store_PurchaseItemRequest(const StoreItem& item, const UICost& cost, const std::string& offerId)
        : BaseRequest("Store_PurchaseItemRequest") {
        const std::string& source = item.VirtualGood().type;
        SetEventAttribute("shortCode", item.StoreId());
        SetEventAttribute("virtualGoodSourceHint", source.empty() ? "?" : source);
        SetEventAttribute("quantity", 1);
        SetEventAttribute("currencyShortCode", CurrencyHelper::GetStringFromCurrencyType(cost.CurrencyType()));
        SetEventAttribute("currencyToSpend", *cost.CurrencyAmount());
        SetEventAttribute("offerId", offerId.empty() ? services::Json() : services::Json(offerId));
    }
};

constexpr const char* c_missedServer = "MISSED_SERVER";

std::vector<TrackedResponsesProvider::TrackedResponse> PendingPurchases() {
    if (!TrackedResponsesProvider::HasInstance()) return {};
    return TrackedResponsesProvider::Instance()->PendingResponses(StorePurchase::TrackedResponsePrefix);
}

FailureWords WordsOfRefusal(const std::string& errorCode) {
    static constexpr struct {
        const char *code, *title, *body;
    } c_dialogs[] = {
        {"OFFER_EXPIRED_OR_UNKNOWN", "STR_USER_ERROR_STORE_PURCHASE_OFFER_EXPIRED_SUBTITLE",
         "STR_USER_ERROR_STORE_PURCHASE_OFFER_EXPIRED_BODY"},
        {c_missedServer, "STR_GENERIC_CONNECTION_ERROR_TITLE", "STR_GENERIC_CONNECTION_ERROR_BODY"},
        {"", "STR_USER_ERROR_STORE_PURCHASE_FAILED_SUBTITLE", "STR_USER_ERROR_STORE_PURCHASE_FAILED_BODY"},
    };
    const auto* const found = std::ranges::find_if(
        c_dialogs, [&](const auto& dialog) { return *dialog.code == '\0' || errorCode == dialog.code; });
    return {found->title, found->body};
}

// Balances that hold the rewards already go down for a frame, so that the player sees them grow.
engine::Routine ShowGainAgain(PlayerDataPtr player, std::vector<RewardItem> rewards) {
    const ToldHoldings told(*player);
    std::vector<std::pair<CurrencyType, std::int64_t>> gains;  // some may be spent already
    for (const RewardItem& reward : rewards) {
        const std::optional<CurrencyType> currency = CurrencyHelper::Find(reward.CurrencyType());
        if (!currency) continue;
        const std::int64_t held = std::max<std::int64_t>(player->GetApparentCurrencyCount(*currency), 0);
        gains.emplace_back(*currency, std::min<std::int64_t>(held, reward.AmountToGive()));
        player->ApplyCurrencyDelta(*currency, -gains.back().second, PlayerData::CurrencyUpdateMode::Immediate);
    }
    co_await engine::NextFrame{};
    if (!told.AreBalancesLatest()) co_return;
    for (const auto& [currency, amount] : gains) player->ApplyCurrencyDelta(currency, amount);
}

}  // namespace

void PurchaseProvider::Describe(engine::TypeBuilder<PurchaseProvider>& type) {
    type.Class<Provider>("PurchaseProvider");
}

void PurchaseProvider::OnCreated() {
    Provider::OnCreated();
    Purchases::Set(this);
}

void PurchaseProvider::OnDestroyed() {
    if (&Purchases::Get() == this) Purchases::Set(nullptr);
    Provider::OnDestroyed();
}

// --- Buying

bool PurchaseProvider::StartPurchase(const std::string& storeId, const UICostPtr& cost, const std::string& offerId,
                                     PurchaseCallback onPurchaseComplete, bool& topupShown) {
    topupShown = false;
    const StoreItemPtr item = StoreManager::Instance()->GetStoreItem(storeId);
    if (IsPurchaseInProgress() || !item) return false;
    const UICostPtr price = cost ? cost : item->GetAffordableShardCostOrFallbackOnPrimary();
    if (!price || !price->CurrencyAmount()) return false;
    topupShown =
        VirtualCurrencyTopupChecker::DisplayTopupIfNeeded(price->CurrencyType(), *price->CurrencyAmount(), false);
    if (topupShown) return false;

    m_storeIdBeingPurchased = storeId;
    m_purchasedBefore = item->PurchasedCount();
    m_purchaseCompleteCallback = std::move(onPurchaseComplete);
    m_buyer = PlayerManager::Instance()->PlayerData();
    for (const auto& leftover : PendingPurchases()) m_knownTrackingIds.insert(leftover.ResponseId);
    m_waitDialog.Show("STR_STORE_PURCHASE_INPROGRESS_TITLE");
    GSRequestTracker::Send(Store_PurchaseItemRequest(*item, *price, offerId),
                           ForAsker(WhileAlive(this, &PurchaseProvider::OnAnswer)));
    return true;
}

// Whoever logs out finds at the next start what was bought.
void PurchaseProvider::PerformOperation() {
    if (!IsPurchaseInProgress() || PlayerManager::IsCurrent(m_buyer)) return;
    StopAllRoutines();
    End(false);
}

void PurchaseProvider::OnAnswer(const PlayerDataPtr& asker, const services::BackendAnswer& answer) {
    if (!asker || !IsPurchaseInProgress()) return;
    if (answer.HasErrors()) {
        if (GSRequestTracker::IsTimeout(answer) && TrackedResponsesProvider::IsTracking())
            return StartResolutionProcess();
        const auto& errors = answer.body["error"].Members();
        return Fail(FailureWords::Of(answer, WordsOfRefusal(errors.empty() ? std::string() : errors.front().first)));
    }
    const auto response = TryReadRecord<BuyVirtualGoodResponseIntercepted>(answer.body);
    if (!response && TrackedResponsesProvider::IsTracking())
        return StartResolutionProcess();  // the server keeps what can be read
    const Bought bought = response && response->scriptData ? *response->scriptData : Bought();
    if (bought.result) {
        asker->ApplyCurrencyDelta(bought.result->currencyShortCode, -bought.result->currencyConsumed);
        RewardHelper::ProcessRewardItems(bought.result->rewardItems, false);
    }
    Complete(bought, Source::Answer);
}

void PurchaseProvider::Complete(const Bought& bought, Source source) {
    m_waitDialog.Clear();
    m_knownTrackingIds.insert(bought.trackedResponseId);
    if (!bought.result || bought.result->rewardItems.empty()) {
        OnClosePurchaseSuccessDialog(bought.trackedResponseId);  // there is nothing to show, now or at home
        return Fail(WordsOfRefusal({}));
    }
    const StoreItemPtr item = StoreManager::Instance()->GetStoreItem(m_storeIdBeingPurchased);
    // The server may have counted it since, or after a restart not told its count yet.
    if (item && item->PurchasedCount() <= m_purchasedBefore) item->IncrementPreviouslyPurchased();
    engine::Guarded(this, "showing what was bought", [&] { Show(bought, source); });
    source == Source::Replay ? m_storeIdBeingPurchased.clear() : End(true);
}

void PurchaseProvider::Fail(const FailureWords& words) {
    Ask({.title = words.title, .body = words.body, .buttons = {Yes("STR_OK")}});
    End(false);
}

// The callback may begin the next purchase.
void PurchaseProvider::End(bool success) {
    m_waitDialog.Clear();
    const std::string storeId = m_storeIdBeingPurchased;
    Messaging::Dispatch(Messages::OnVirtualGoodPurchaseComplete, success, storeId);
    if (PlayerManager::IsCurrent(m_buyer)) AudioDirector::Instance()->PlayPurchaseCompleteAudio(storeId, success);
    m_storeIdBeingPurchased.clear();
    const PurchaseCallback callback = std::exchange(m_purchaseCompleteCallback, nullptr);
    if (callback) callback(success);
}

// --- Showing what was bought

void PurchaseProvider::Show(const Bought& bought, Source source) {
    bool isPass = false;
    for (const RewardItem& reward : bought.result->rewardItems) {
        if (OpenChest(reward, bought, source)) return;
        if (!reward.IsVip()) continue;
        isPass = true;
        ShowSeasonPass(bought.trackedResponseId, source);
    }
    if (isPass) return;
    DialogDefinition_PurchaseSuccess(StoreManager::Instance()->GetStoreItem(m_storeIdBeingPurchased),
                                     bought.result->rewardItems, bought.trackedResponseId,
                                     bought.result->offerInstanceId)
        .EnqueueNow();
}

bool PurchaseProvider::OpenChest(const RewardItem& reward, const Bought& bought, Source source) {
    const GachaDefinition* const chest = GachaManager::GetDefinitionByType(reward.InstantGachaBoxId());
    if (!chest || !reward.GachaAwarded()) return false;
    if (!FrontEndPresence::Get().IsActive()) {
        LeaveToRecovery();
        return true;
    }
    CometScreenPayload payload(chest->gachaBoxType, chest->GetVisualDisplayId(), *reward.GachaAwarded(),
                               bought.trackedResponseId, source != Source::Answer, m_storeIdBeingPurchased);
    if (source == Source::Answer) payload.ToldBefore.emplace();
    CometScreenPayload::ShowWithScreenManager(payload);
    return true;
}

// One that is shown later may be the pass of a season that is over: the account's details know of which.
void PurchaseProvider::ShowSeasonPass(const std::string& trackingId, Source source) {
    DialogDefinition_PurchaseSuccess_VipPass(trackingId).EnqueueNow();
    if (source != Source::Answer) {
        m_awaitedDetails.To(Messages::OnBackEndAccountDetailsUpdated, this, &PurchaseProvider::OnDetailsOfPass);
        return GameServerBackend::Instance()->RefreshPlayerDetails();
    }
    const int season = SeasonPass::Get().CurrentSeasonIndex();
    if (season != -1) GameServerBackend::Instance()->SetPlayerScriptData("vipSeasonIndex", season);
    Messaging::Dispatch(Messages::OnRequestStoreRefresh);
}

void PurchaseProvider::OnDetailsOfPass(const QM::QMDataObjectPtr& /*details*/) {
    m_awaitedDetails.Stop();
    Messaging::Dispatch(Messages::OnRequestStoreRefresh);
}

// --- After a lost answer

void PurchaseProvider::StartResolutionProcess() {
    StartRoutine(ResolveServerPurchaseWhenPossible());
}

engine::Routine PurchaseProvider::ResolveServerPurchaseWhenPossible() {
    const auto provider = TrackedResponsesProvider::Instance();
    TrackedResponsesProvider::FreshState state;
    co_await engine::Until([&] { return state.FetchUntilKnown(); });

    // Others, also of this good, were shown already or are left to the home screen.
    bool isPending = false;
    for (const auto& pending : PendingPurchases()) {
        if (m_knownTrackingIds.contains(pending.ResponseId)) continue;
        isPending = true;
        const auto response =
            TryReadRecord<BuyVirtualGoodResponseIntercepted>(std::any_cast<services::Json>(pending.ResponsePayload));
        if (!response || !response->scriptData || !response->scriptData->result) continue;
        Bought bought = *response->scriptData;
        if (bought.result->virtualGoodCode != m_storeIdBeingPurchased) continue;
        bought.trackedResponseId = pending.ResponseId;
        provider->PopTrackedResponseForImmediateOpening(pending);
        TakeRecovered(bought);
        co_return;
    }
    Fail(WordsOfRefusal(isPending ? "" : c_missedServer));
}

// Nobody can tell which balances that came since the request hold its result. So they are asked for anew.
void PurchaseProvider::TakeRecovered(const Bought& bought) {
    PlayerInventoryProvider::FetchAgain([this, life = engine::Ref(this), bought] {
        if (!life || !IsPurchaseInProgress()) return;
        if (!bought.result->IsAGachaTypeResult())
            StartRoutine(ShowGainAgain(PlayerManager::Instance()->PlayerData(), bought.result->rewardItems));
        Complete(bought, Source::Recovery);
    });
}

// --- After a restart

bool PurchaseProvider::ReplayPurchaseResultAfterReboot(const BuyVirtualGoodResponseIntercepted& response) {
    if (IsPurchaseInProgress() || !response.scriptData || !response.scriptData->result) return false;
    const Bought& bought = *response.scriptData;
    if (bought.result->rewardItems.empty() || !StoreManager::Instance()->GetStoreItem(bought.result->virtualGoodCode))
        return false;
    m_storeIdBeingPurchased = bought.result->virtualGoodCode;
    m_purchasedBefore = 0;
    m_buyer = PlayerManager::Instance()->PlayerData();
    if (!bought.result->IsAGachaTypeResult())
        StartRoutine(ShowGainAgain(PlayerManager::Instance()->PlayerData(), bought.result->rewardItems));
    Complete(bought, Source::Replay);
    return true;
}

// --- For those below the store

bool PurchaseProvider::ReplayPurchaseResultAfterReboot(const services::Json& response) {
    const auto bought = TryReadRecord<BuyVirtualGoodResponseIntercepted>(response);
    return bought && ReplayPurchaseResultAfterReboot(*bought);
}

bool PurchaseProvider::IsAGachaTypeResult(const services::Json& result) const {
    const auto bought = TryReadRecord<BuyVirtualGoodResponseIntercepted::BuyResult>(result);
    return bought && bought->IsAGachaTypeResult();
}

// Those that come with offers, too.
bool PurchaseProvider::KnowsItsGoods() const {
    return StoreManager::Instance()->HasAllData() && OffersProvider::HasInstance() &&
           OffersProvider::Instance()->HasFetchedOrFailed();
}

// A good or reward that can't be read costs only itself.
void PurchaseProvider::AddOrUpdateVirtualGoods(const Catalogue& catalogue) {
    OrderedMap<std::string, VirtualGood> goods;
    for (const auto& [id, json] : catalogue.virtualGoods) {
        if (auto good = TryReadRecord<VirtualGood>(json)) goods[id] = std::move(*good);
    }
    std::vector<RewardDefinition> rewards;
    for (const services::Json& json : catalogue.rewards.Items()) {
        if (auto reward = TryReadRecord<RewardDefinition>(json)) rewards.push_back(std::move(*reward));
    }
    const auto timers = TryReadRecord<std::optional<StoreTimersList>>(catalogue.timers);
    StoreManager::Instance()->AddOrUpdateVirtualGoods(goods, rewards, catalogue.previousPurchaseCounts,
                                                      timers.value_or(std::nullopt));
}
