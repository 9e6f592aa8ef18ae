#include "game/meta/store/model/offers/offers_provider.h"

#include "game/appflow/bundles/asset_bundle_manager.h"
#include "game/appflow/bundles/rules/bundle_contents.h"
#include "game/core/utilities/presentation_random.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_messages.h"
#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/meta/store/model/catalogue/store_manager.h"
#include "game/meta/store/model/offers/ladder_reward_claims.h"
#include "game/meta/store/model/store_messages.h"
#include "game/online/providers/claims/recovery_dialog_definition.h"
#include "game/online/providers/claims/tracked_responses_provider.h"
#include "game/online/session/server_message_provider.h"
#include "game/player/model/cards/inventory_provider.h"
#include "game/player/model/for_asker.h"
#include "services/crash_reporting.h"

using AssetBundles::AssetBundleManager;

namespace {

struct Offers_PlayerEnrollRequest : BaseRequest {
    explicit Offers_PlayerEnrollRequest(const std::string& offerInstanceId) : BaseRequest("Offers_EnrollPlayer") {
        SetEventAttribute("offerInstanceId", offerInstanceId);
    }
};
struct NewEnrollment {
    void Fields(RecordFields& field) { field("newEnrollment", newEnrollment); }
    std::optional<OffersProvider::PlayerOfferRecord> newEnrollment;
};

struct ReceivedOffers {
    void Fields(RecordFields& field) {
        field("globalOffers", globalOffers)("currentPlayerOfferEntries", currentPlayerOfferEntries);
    }
    std::vector<services::Json> globalOffers;  // each is read by itself, so that a broken one costs only itself
    std::vector<OffersProvider::PlayerOfferRecord> currentPlayerOfferEntries;
};

bool Lists(const std::vector<OfferPtr>& offers, const std::string& instanceId) {
    return std::ranges::find(offers, instanceId, &Offer::offerInstanceId) != offers.end();
}

template <class T>
bool Contains(const std::vector<T>& list, const T& value) {
    return std::ranges::find(list, value) != list.end();
}

}  // namespace

void OffersProvider::PlayerOfferRecord::State::Fields(RecordFields& field) {
    field("finalized", finalized)("progression", progression)("tierLock", tierLock);
    field("claimedRewards", claimedRewards);
}

void OffersProvider::PlayerOfferRecord::Fields(RecordFields& field) {
    field("offerInstanceId", offerInstanceId)("status", status)("timeEnrolled", timeEnrolled)("state", state);
}

void OffersProvider::Describe(engine::TypeBuilder<OffersProvider>& type) {
    type.Class<AutoRefetchProvider>("OffersProvider");
}

void OffersProvider::OnCreated() {
    AutoRefetchProvider::OnCreated();
    CurrentOffers::Set(this);
    Messaging::AddListener(Messages::OnMatchEnded, this, &OffersProvider::OnMatchEnded);
    Messaging::AddListener(Messages::OnQuitMatch, this, &OffersProvider::OnQuitMatch);
}

void OffersProvider::OnDestroyed() {
    if (&CurrentOffers::Get() == this) CurrentOffers::Set(nullptr);
    AutoRefetchProvider::OnDestroyed();
}

// --- While the player is signed in and the catalogue is there

bool OffersProvider::ShouldRun() const {
    return AutoRefetchProvider::ShouldRun() && StoreManager::Instance()->HasAllData();
}

void OffersProvider::BeginPerformOperation() {
    ServerMessageProvider::AddServerMessageListener({this, &OffersProvider::OnServerMessage});
    m_listening.To(Messages::OnBackEndResponseOrMessageReceived, this,
                   &OffersProvider::OnBackEndResponseOrMessageReceived);
    AutoRefetchProvider::BeginPerformOperation();
}

void OffersProvider::PerformOperation() {
    AutoRefetchProvider::PerformOperation();
    if (m_shouldCheckForUnclaimedRewards) CheckForUnclaimedRewards();
    if (!m_timeToRefreshOffers || !ServerTime::IsServerTimeValid()) return;
    if (ServerTime::UTCTimeNow() <= *m_timeToRefreshOffers) return;
    CheckForExpiredOffers();
    UpdateRefreshTimer();
}

void OffersProvider::EndPerformOperation() {
    ServerMessageProvider::RemoveServerMessageListener({this, &OffersProvider::OnServerMessage});
    m_listening.Stop();
    m_globalOffers.clear();
    m_shouldCheckForUnclaimedRewards = false;
    StopDelayedFetch();
    for (const std::string& bundle : std::exchange(m_loadedBundles, {}))
        AssetBundleManager::UnloadAssetBundle(bundle, true);
    AutoRefetchProvider::EndPerformOperation();
}

void OffersProvider::OnApplicationPaused(bool paused) {
    AutoRefetchProvider::OnApplicationPaused(paused);
    paused ? StopDelayedFetch() : FetchNow(true, true);
}

// --- Which offer applies

std::vector<OfferPtr> OffersProvider::GetAllActiveGlobalOffers() const {
    std::vector<OfferPtr> running;
    std::ranges::copy_if(m_globalOffers, std::back_inserter(running),
                         [](const OfferPtr& offer) { return offer->GetOfferStatus() == OfferState::Running; });
    return running;
}

std::vector<OfferPtr> OffersProvider::GetActiveGlobalOffersOfType(OfferType type) const {
    std::vector<OfferPtr> offers = GetAllActiveGlobalOffers();
    std::erase_if(offers, [type](const OfferPtr& offer) { return offer->GetOfferType() != type; });
    return offers;
}

OfferPtr OffersProvider::GetActiveOfferByProductId(const std::string& productId) const {
    for (const OfferPtr& offer : m_globalOffers) {
        if (offer->GetOfferStatus() == OfferState::Running && Contains(offer->config.targetItems, productId))
            return offer;
    }
    return nullptr;
}

OfferPtr OffersProvider::GetActiveOfferByStoreSectionId(const std::string& storeSectionId, OfferType offerType) const {
    for (const OfferPtr& offer : GetActiveGlobalOffersOfType(offerType)) {
        if (Contains(offer->config.UI.storeSectionIds, storeSectionId)) return offer;
    }
    return nullptr;
}

OfferPtr OffersProvider::GetRecentOrActiveOfferFromInstanceId(const std::string& offerInstanceId) const {
    const auto found = std::ranges::find(m_globalOffers, offerInstanceId, &Offer::offerInstanceId);
    return found != m_globalOffers.end() ? *found : nullptr;
}

std::vector<RewardItem> OffersProvider::GetOfferRewardsbyProductId(const std::string& productId) const {
    const OfferPtr offer = GetActiveOfferByProductId(productId);
    const std::vector<RewardItem>* const rewards = offer ? offer->modifiedRewards.Find(productId) : nullptr;
    return rewards ? *rewards : std::vector<RewardItem>();
}

// --- Fetching

void OffersProvider::OnAboutToFetch(AutoRefetchProviderFetchReason /*fetchReason*/) {
    StopDelayedFetch();
}

void OffersProvider::SendFetchRequest(GSRequestTracker::Callback handler) {
    GSRequestTracker::Send(BaseRequest("Offers_GetOffers"), std::move(handler));
}

void OffersProvider::OnGotFetchData(const std::string& responseJSON) {
    auto answer = BaseRequest::ParseResponseOrMessage<ResponseOf<ReceivedOffers>>(responseJSON);
    if (!answer.scriptData) return;
    std::vector<OfferPtr> received;
    for (const services::Json& json : answer.scriptData->globalOffers) {
        if (auto offer = TryReadRecord<Offer>(json)) received.push_back(std::make_shared<Offer>(std::move(*offer)));
    }
    const bool hasAdded = UpdateOfferList(received);
    const bool hasRemoved = PruneOfferList(received);
    m_currentPlayerOfferEntries = std::move(answer.scriptData->currentPlayerOfferEntries);
    m_shouldCheckForUnclaimedRewards = true;
    if (hasAdded || hasRemoved) UpdateRefreshTimer();
    Messaging::Dispatch(Messages::OnOffersRefreshed);
}

// A held offer keeps its old data while its status is the same.
bool OffersProvider::UpdateOfferList(const std::vector<OfferPtr>& received) {
    if (!ProcessVirtualGoods(received)) return false;
    bool hasChanged = false;
    for (const OfferPtr& offer : received) {
        const auto held = std::ranges::find(m_globalOffers, offer->offerInstanceId, &Offer::offerInstanceId);
        if (held == m_globalOffers.end()) {
            m_globalOffers.push_back(offer);
        } else if ((*held)->GetOfferStatus() != offer->GetOfferStatus()) {
            *held = offer;
        } else {
            continue;
        }
        hasChanged = true;
    }
    return hasChanged;
}

bool OffersProvider::PruneOfferList(const std::vector<OfferPtr>& received) {
    return std::erase_if(m_globalOffers,
                         [&](const OfferPtr& offer) { return !Lists(received, offer->offerInstanceId); }) > 0;
}

// Of goods that two offers bring the first counts.
bool OffersProvider::ProcessVirtualGoods(const std::vector<OfferPtr>& received) try {
    OrderedMap<std::string, VirtualGood> goods;
    std::vector<RewardDefinition> rewards;
    StoreTimersList timers;
    for (const OfferPtr& offer : received) {
        for (const auto& [storeId, good] : offer->customVirtualGoods) {
            if (!good.virtualGood || goods.Contains(storeId)) continue;
            if (good.gachaDef) GachaManager::AddOrUpdateGachaDefinition(*good.gachaDef);
            goods[storeId] = *good.virtualGood;
            if (good.rewardDef) rewards.push_back(*good.rewardDef);
            for (const auto& [id, timer] : good.storeTimer) timers.expiry[id] = timer;
        }
    }
    if (goods.IsEmpty()) return true;
    StoreManager::Instance()->AddOrUpdateVirtualGoods(goods, rewards, {}, timers);
    for (const auto& [storeId, good] : goods) {
        const StoreItemPtr item = StoreManager::Instance()->GetStoreItem(storeId);
        if (item && item->IsInstantGacha()) LoadCardsOf(*item);
    }
    return true;
} catch (const std::exception& error) {
    services::CrashReporting::ReportCaught(
        {error.what(), {{"Note", "Exception caught processing virtual goods in offers."}}});
    return false;
}

void OffersProvider::LoadCardsOf(const StoreItem& chest) {
    for (const std::string& unitId : chest.RewardItems().front().GetGachaGuaranteedContents().NamedUnits()) {
        const BundleContents::BundledUnit* const unit =
            BundleContents::Instance() ? BundleContents::Instance()->FindBundleForUnitFrontEnd(unitId) : nullptr;
        if (unit && m_loadedBundles.insert(unit->m_bundleName).second)
            AssetBundleManager::LoadAssetBundle(unit->m_bundleName);
    }
}

// --- Ends

void OffersProvider::UpdateRefreshTimer() {
    m_timeToRefreshOffers.reset();
    if (!ServerTime::IsServerTimeValid()) return;
    const QM::DateTime now = ServerTime::UTCTimeNow();
    for (const OfferPtr& offer : m_globalOffers) {
        const std::optional<QM::DateTime> end = offer->GetExpiryTime();
        if (end && *end > now && (!m_timeToRefreshOffers || *end < *m_timeToRefreshOffers)) m_timeToRefreshOffers = end;
    }
}

void OffersProvider::CheckForExpiredOffers() {
    const std::vector<OfferPtr> offers = m_globalOffers;  // whoever hears of it may fetch
    for (const OfferPtr& offer : offers) {
        const std::optional<QM::DateTime> end = offer->GetExpiryTime();
        if (!end || *end >= ServerTime::UTCTimeNow()) continue;
        offer->SetOfferStatus(OfferState::Ended);
        m_offersHaveExpired = true;
        Messaging::Dispatch(Messages::OnOfferExpired, offer->offerInstanceId);
    }
}

// --- A fetch for which the server asks. All players would do so at once.

void OffersProvider::OnServerMessage(const services::ScriptMessage& message) {
    if (message.ExtCode() != c_forceRefetchServerMessage) return;
    if (GameManager::IsInstanceValid() && GameManager::Instance()->IsGameStatePreparingOrActive()) {
        m_fetchWhenMatchEnds = true;
        return;
    }
    StopDelayedFetch();
    m_delayedFetchRoutine = StartRoutine(FetchAfterRandomDelay());
}

engine::Routine OffersProvider::FetchAfterRandomDelay() {
    const float delay = QM::PresentationRandom().Range(0.0f, c_forcedFetchMaxRandomDelay);
    co_await engine::RealSeconds{delay};
    m_delayedFetchRoutine = {};
    m_globalOffers.clear();
    FetchNow(true, true);
}

void OffersProvider::StopDelayedFetch() {
    engine::Routines::Stop(std::exchange(m_delayedFetchRoutine, {}));
}

void OffersProvider::FetchIfAwaited() {
    if (std::exchange(m_fetchWhenMatchEnds, false)) FetchNow(true, true);
}

// --- The player's part

const OffersProvider::PlayerOfferRecord* OffersProvider::CurrentOfferRecord() const {
    return m_currentPlayerOfferEntries.empty() ? nullptr : &m_currentPlayerOfferEntries.front();
}

const OffersProvider::PlayerOfferRecord* OffersProvider::GetOfferRecord(const std::string& offerInstanceId) const {
    const auto found =
        std::ranges::find(m_currentPlayerOfferEntries, offerInstanceId, &PlayerOfferRecord::offerInstanceId);
    return found != m_currentPlayerOfferEntries.end() ? &*found : nullptr;
}

std::optional<OffersProvider::PlayerOfferRecord> OffersProvider::ReplaceRecord(const PlayerOfferRecord& record) {
    std::optional<PlayerOfferRecord> held;
    if (const PlayerOfferRecord* const found = GetOfferRecord(record.offerInstanceId)) held = *found;
    std::erase_if(m_currentPlayerOfferEntries,
                  [&](const PlayerOfferRecord& entry) { return entry.offerInstanceId == record.offerInstanceId; });
    m_currentPlayerOfferEntries.push_back(record);
    return held;
}

void OffersProvider::OnBackEndResponseOrMessageReceived(const std::string& json) {
    if (json.find("playerOfferEntryRecord") == std::string::npos) return;
    std::optional<PlayerOfferRecord> record;
    try {
        record = ContextAgnosticPayloadHelper::Get<std::optional<PlayerOfferRecord>>(json, "playerOfferEntryRecord");
    } catch (const engine::Error& error) {
        return LogUnreadable(error);
    }
    if (!record) return;
    const auto held = ReplaceRecord(*record);
    if (!held || held->state.progression != record->state.progression)
        Messaging::Dispatch(Messages::OnPlayerOfferRecordRefreshed);
}

void OffersProvider::EnrollInOffer(const std::string& offerInstanceId) {
    const auto onAnswer = [self = engine::Ref(this)](const PlayerDataPtr& asker,
                                                     const services::BackendAnswer& answer) {
        const auto enrolled = ScriptDataOf<NewEnrollment>(answer);
        if (!self || !asker || !enrolled || !enrolled->newEnrollment) return;
        self->ReplaceRecord(*enrolled->newEnrollment);
        Messaging::Dispatch(Messages::OnPlayerOfferRecordRefreshed);
    };
    GSRequestTracker::Send(Offers_PlayerEnrollRequest(offerInstanceId), ForAsker(onAnswer));
}

// --- Rewards of a ladder that were earned, but never received

// The highest. The last one of a running offer is claimed where its ladder is shown.
std::optional<int> OffersProvider::RewardToClaim(const Offer& offer, const PlayerOfferRecord& record) {
    const Offer::OfferConfig& config = offer.config;
    if (config.ladderRewards.empty() || config.ladderStepsBetweenRewards < 1) return std::nullopt;
    const int rewards = static_cast<int>(config.ladderRewards.front().size());
    const bool isOver = offer.GetOfferStatus() == OfferState::Ended;
    const int earned = record.state.progression / config.ladderStepsBetweenRewards;
    for (int index = std::min(earned, isOver ? rewards : rewards - 1) - 1; index >= 0; --index) {
        if (!Contains(record.state.claimedRewards, index)) return index;
    }
    return std::nullopt;
}

// Nothing is claimed while the flow would refuse it, since it tells the player so.
void OffersProvider::CheckForUnclaimedRewards() {
    const auto claims = OffersLadderRewardClaimProvider::Instance();
    const auto tracked = TrackedResponsesProvider::Instance();
    if (!claims || !tracked || (tracked->ResponseTrackingEnabled() && !tracked->IsServerStateKnown())) return;
    m_shouldCheckForUnclaimedRewards = false;
    if (!claims->WouldStart()) return;

    for (PlayerOfferRecord& record : m_currentPlayerOfferEntries) {
        const OfferPtr offer = GetRecentOrActiveOfferFromInstanceId(record.offerInstanceId);
        const std::optional<int> reward = offer ? RewardToClaim(*offer, record) : std::nullopt;
        if (!reward) continue;
        // After the end no ladder claims the others, and the server doesn't keep them for long.
        const bool isOver = offer->GetOfferStatus() == OfferState::Ended;
        if (isOver) record.state.claimedRewards.push_back(*reward);  // a lost answer brings no record that says so
        const auto give = [self = engine::Ref(this), isOver](const RewardItem& item, const std::string& trackingId,
                                                             const ToldHoldings& told) {
            told.Give([&] { RewardHelper::ProcessRewardItem(item, false); });
            DialogDefinition_TrackedResponseRecovery(std::make_shared<RewardItem>(item),
                                                     "STR_RECOVERED_REWARD_STEP_UP_COMET_TITLE")
                .EnqueueNow();
            TrackedResponsesProvider::Instance()->MarkTrackedResponseAsResolved(trackingId);
            if (self && isOver) self->m_shouldCheckForUnclaimedRewards = true;
        };
        return void(claims->StartRewardClaim(record.offerInstanceId, *reward, give));
    }
}
