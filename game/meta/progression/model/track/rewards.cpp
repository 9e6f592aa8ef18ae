#include "game/meta/progression/model/track/rewards.h"

#include <algorithm>
#include <ranges>
#include <utility>

#include "game/core/text/text.h"
#include "game/core/utilities/saturated.h"
#include "game/meta/progression/model/track/claims.h"
#include "game/meta/quests/match_rewards.h"
#include "game/online/providers/claims/tracked_responses_provider.h"
#include "game/online/providers/property_provider.h"
#include "game/online/requests/auto_refetch_provider.h"
#include "game/online/requests/request_tracker.h"
#include "game/player/model/for_asker.h"
#include "game/tutorial/model/tutorials_manager.h"
#include "game/ui/dialogs/dialog_manager.h"

namespace {

struct Player_GetRovorodRewardProgressRequest : BaseRequest {
    Player_GetRovorodRewardProgressRequest() : BaseRequest("Player_GetRovorodRewardProgress") {}
};

struct GetCombinedRovorodRewardDefinitionsRequest : BaseRequest {
    GetCombinedRovorodRewardDefinitionsRequest() : BaseRequest("GetCombinedRovorodRewardDefinitions") {}
};

struct ReceivedTrackProgress {
    struct Claims {
        void Fields(RecordFields& field) { field("rovorodRewardProgress", rewards); }
        RovorodRewardsProgressProvider::Progress rewards;
    };
    void Fields(RecordFields& field) { field("playerRovorodProgressData", claims); }
    Claims claims;
};

struct ReceivedTrackRewards {
    void Fields(RecordFields& field) { field("results", results)("seasonIndex", seasonIndex); }
    std::vector<RovorodRewardsDefinitions> results;
    int seasonIndex = -1;
};

void TellWhyNotClaimed(const std::string& body) {
    TellOfClaimError(QM::Text::Get("STR_ROVOROD_CLAIM_ERROR_GENERIC_TITLE"), body);
}

// Tells the player when it isn't.
bool IsTrackingReadyForAClaim() {
    const auto tracked = TrackedResponsesProvider::Instance();
    if (tracked && !tracked->ResponseTrackingEnabled()) return true;
    if (!tracked || !tracked->HasEverHadKnownState()) {
        TellWhyNotClaimed(QM::Text::Get("STR_ROVOROD_CLAIM_ERROR_FAILED") + " NOT_INIT");
        return false;
    }
    if (!tracked->AreTrackedResponsesPending(TrackRealmRewardClaimProvider::c_prefix)) return true;
    tracked->RequestResolutionOnHomescreen();
    TellWhyNotClaimed(QM::Text::Get("STR_ROVOROD_CLAIM_ERROR_PENDING_CLAIM"));
    return false;
}

}  // namespace

void RovorodRewardItem::Fields(RecordFields& field) {
    field("rewardId", rewardId)("rankPointsRequired", rankPointsRequired)("amountToGive", amountToGive);
    field("currencyType", currencyType)("unitId", unitId)("randomUnitRarity", randomUnitRarity);
}

RovorodRewardType RovorodRewardItem::GetRovorodRewardType() const {
    if (!currencyType.empty()) return RovorodRewardType::Currency;
    if (randomUnitRarity == -1 && !unitId.empty()) return RovorodRewardType::KnownUnit;
    if (randomUnitRarity >= 0) return RovorodRewardType::RandomUnit;
    throw engine::Error("Can't determine reward type - verify server response.");
}

RewardItem RovorodRewardItem::ToRewardItem() const {
    RewardItem item;
    if (GetRovorodRewardType() == RovorodRewardType::Currency) {
        item.SetCurrencyType(currencyType);
    } else {
        item.SetUnitId(unitId);
    }
    item.SetAmountToGive(amountToGive);
    return item;
}

void RovorodRewardsProgressProvider::Describe(engine::TypeBuilder<RovorodRewardsProgressProvider>& type) {
    type.Class<QM::Provider<RovorodRewardsProgressProvider>>("RovorodRewardsProgressProvider");
}

// --- Fetching

bool RovorodRewardsProgressProvider::ShouldRun() const {
    return FetchGate::Get().IsOpen() && TutorialsManager_QM::HasValidData();
}

void RovorodRewardsProgressProvider::BeginPerformOperation() {
    if (m_owner.HasChanged()) {
        m_playerProgressData.clear();
        m_progressRecieved = m_definitionsRecieved = false;
    }
    RequestDefinitions();
    RequestProgress();
}

void RovorodRewardsProgressProvider::PerformOperation() {
    if (m_progressRetry.TakeIfDue()) RequestProgress();
    if (m_definitionsRetry.TakeIfDue()) RequestDefinitions();
}

void RovorodRewardsProgressProvider::EndPerformOperation() {
    m_progressRetry.Reset();
    m_definitionsRetry.Reset();
}

void RovorodRewardsProgressProvider::InvalidateAndRefresh() {
    m_progressRecieved = m_definitionsRecieved = false;
    RequestProgress();
    RequestDefinitions();
}

void RovorodRewardsProgressProvider::RequestProgress() {
    GSRequestTracker::Send(Player_GetRovorodRewardProgressRequest(),
                           ForAsker(WhileAlive(this, &RovorodRewardsProgressProvider::OnProgressAnswered)), true);
}

void RovorodRewardsProgressProvider::RequestDefinitions() {
    GSRequestTracker::Send(GetCombinedRovorodRewardDefinitionsRequest(),
                           ForAsker(WhileAlive(this, &RovorodRewardsProgressProvider::OnDefinitionsAnswered)));
}

void RovorodRewardsProgressProvider::OnProgressAnswered(const PlayerDataPtr& asker,
                                                        const services::BackendAnswer& answer) {
    if (!asker) return;
    std::optional<ReceivedTrackProgress> received = ScriptDataOf<ReceivedTrackProgress>(answer);
    if (!received) return m_progressRetry.OnFailure();
    m_progressRetry.Reset();
    SetPlayerRovorodRewardsProgressData(std::move(received->claims.rewards));
    m_progressRecieved = true;
    if (IsReady()) Messaging::Dispatch(Messages::OnRovorodRewardsDataReceived);
}

void RovorodRewardsProgressProvider::OnDefinitionsAnswered(const PlayerDataPtr& asker,
                                                           const services::BackendAnswer& answer) {
    if (!asker) return;
    std::optional<ReceivedTrackRewards> received = ScriptDataOf<ReceivedTrackRewards>(answer);
    if (!received) return m_definitionsRetry.OnFailure();
    m_definitionsRetry.Reset();
    m_definitions = std::move(received->results);
    m_definitionSeasonIndex = received->seasonIndex;
    m_definitionsRecieved = true;
    if (IsReady()) Messaging::Dispatch(Messages::OnRovorodRewardsDataReceived);
}

void RovorodRewardsProgressProvider::SetPlayerRovorodRewardsProgressData(Progress progress) {
    m_playerProgressData = std::move(progress);
    std::ranges::stable_sort(m_playerProgressData, {}, &::PlayerRovorodRewardsProgressData::rankPointsRequired);
}

// --- Questions

int RovorodRewardsProgressProvider::HighestRankPoints(bool ofLeague) const {
    if (!ofLeague) return PlayerManager::Player().HighestRankPoints();
    SeasonsProvider& seasons = *SeasonsProvider::Instance();
    const SeasonEntryRecord* const entry = seasons.IsSeasonsRefreshDue() ? nullptr : seasons.CurrentSeasonEntry();
    return entry ? entry->HighestRankPoints() : -1;
}

std::optional<bool> RovorodRewardsProgressProvider::IsRewardAlreadyClaimed(const std::string& rewardId) const {
    const auto found = std::ranges::find(m_playerProgressData, rewardId, &::PlayerRovorodRewardsProgressData::rewardId);
    return found == m_playerProgressData.end() ? std::nullopt : std::optional(found->claimed);
}

bool RovorodRewardsProgressProvider::IsUnclaimed(const ::RovorodRewardsDefinitions& set,
                                                 const RovorodRewardItem& reward) const {
    if (set.rewardSetId) return !SeasonsProvider::Instance()->IsLeagueRewardAlreadyClaimed(reward.rewardId);
    return !IsRewardAlreadyClaimed(reward.rewardId).value_or(true);
}

const RovorodRewardsDefinitions* RovorodRewardsProgressProvider::GetRovorodRewardsDefinition(int tier) const {
    const ProgressionSettings* const ladder = PropertyProvider::ProgressionSettings();
    const bool isLeague = ladder && ladder->IsLeagueTier(tier);
    const League* const league = isLeague ? SeasonsProvider::Instance()->GetLeagueFromPlayerTier(tier) : nullptr;
    for (const ::RovorodRewardsDefinitions& set : m_definitions) {
        if (isLeague ? league && set.rewardSetId == league->rewardSetId : set.tierIndex == tier) return &set;
    }
    return nullptr;
}

const RovorodRewardItem* RovorodRewardsProgressProvider::GetNextRewardItem() const {
    if (!IsReady()) return nullptr;
    for (const ::RovorodRewardsDefinitions& set : m_definitions) {
        for (const RovorodRewardItem& reward : set.rewards) {
            if (reward.rankPointsRequired >= PlayerManager::Player().RankPoints() && IsUnclaimed(set, reward))
                return &reward;
        }
    }
    return nullptr;
}

int RovorodRewardsProgressProvider::GetPointsUntilNextReward() const {
    const RovorodRewardItem* const next = GetNextRewardItem();
    return next ? next->rankPointsRequired : -1;
}

const RovorodRewardItem* RovorodRewardsProgressProvider::GetPreviousRewardItem() const {
    if (!IsReady()) return nullptr;
    for (const ::RovorodRewardsDefinitions& set : m_definitions | std::views::reverse) {
        for (const RovorodRewardItem& reward : set.rewards | std::views::reverse) {
            if (reward.rankPointsRequired < PlayerManager::Player().RankPoints()) return &reward;
        }
    }
    return nullptr;
}

int RovorodRewardsProgressProvider::GetPointsForLastClaimableReward() const {
    const RovorodRewardItem* const previous = GetPreviousRewardItem();
    return previous ? previous->rankPointsRequired : 0;
}

const RovorodRewardItem* RovorodRewardsProgressProvider::RewardReadyToClaim() const {
    if (!IsReady()) return nullptr;
    for (const ::RovorodRewardsDefinitions& set : m_definitions | std::views::reverse) {
        for (const RovorodRewardItem& reward : set.rewards) {
            const bool isReached = reward.rankPointsRequired <= HighestRankPoints(set.rewardSetId.has_value());
            if (isReached && IsUnclaimed(set, reward)) return &reward;
        }
    }
    return nullptr;
}

const RovorodRewardItem* RovorodRewardsProgressProvider::HasRewardBecomeAvailable() const {
    const PlayerData& player = PlayerManager::Player();
    const int earned = player.LastMatchRewards ? player.LastMatchRewards->RankPointsEarned : 0;
    if (earned <= 0) return nullptr;
    // Who has exactly its points can claim it already, though the bar still calls it the next one.
    const RovorodRewardItem* const next = GetNextRewardItem();
    const bool isJustMet = next && next->rankPointsRequired == player.RankPoints();
    const RovorodRewardItem* const passed = isJustMet ? next : GetPreviousRewardItem();
    if (!passed || IsRewardAlreadyClaimed(passed->rewardId).value_or(true)) return nullptr;
    return QM::SaturatedDifference(player.RankPoints(), earned) < passed->rankPointsRequired ? passed : nullptr;
}

// --- Claims

void RovorodRewardsProgressProvider::ClaimRovorodReward(const std::string& rewardId, int rankPointsRequired,
                                                        ClaimCallback claimCallback, int tier, bool isLeagueReward) {
    if (isLeagueReward && SeasonsProvider::Instance()->IsSeasonsRefreshDue()) {
        UIDialogManager::Instance()->EnqueueInfoDialog(false, "STR_ERROR", "STR_SEASONS_TRANSITION_ERROR");
        return;
    }
    if (HighestRankPoints(isLeagueReward) < rankPointsRequired) return;
    const bool isClaimed = isLeagueReward ? SeasonsProvider::Instance()->IsLeagueRewardAlreadyClaimed(rewardId)
                                          : IsRewardAlreadyClaimed(rewardId).value_or(true);
    if (isClaimed || !IsTrackingReadyForAClaim()) return;
    // Only now: a second tap, which the flow refuses, must not take the place of the first one's callback.
    if (!(isLeagueReward ? StartLeagueClaim(rewardId, tier) : StartRealmClaim(rewardId))) return;
    m_uiClaimCallbackMap[rewardId] = std::move(claimCallback);
    m_claimingReward = true;
}

bool RovorodRewardsProgressProvider::StartRealmClaim(const std::string& rewardId) {
    const auto onEnded = [self = engine::Ref(this), rewardId](bool success, const RealmRewardClaim* claim) {
        if (!self) return;
        if (success && claim && claim->playerRovorodProgress.rovorodRewardProgress)
            self->SetPlayerRovorodRewardsProgressData(*claim->playerRovorodProgress.rovorodRewardProgress);
        self->OnClaimEnded(rewardId, success);
    };
    return TrackRealmRewardClaimProvider::Instance()->StartClaim(rewardId, onEnded);
}

bool RovorodRewardsProgressProvider::StartLeagueClaim(const std::string& rewardId, int tier) {
    const SeasonsProvider& seasons = *SeasonsProvider::Instance();
    const League* const league = seasons.GetLeagueFromPlayerTier(tier);
    if (!league) return false;
    const auto onEnded = [self = engine::Ref(this), rewardId](bool success, const LeagueRewardClaim* /*claim*/) {
        if (self) self->OnClaimEnded(rewardId, success);
    };
    return TrackLeagueRewardClaimProvider::Instance()->StartClaim(rewardId, league->rewardSetId,
                                                                  seasons.ActiveSeasonId(), onEnded);
}

void RovorodRewardsProgressProvider::OnClaimEnded(const std::string& rewardId, bool success) {
    m_claimingReward = false;
    const auto waiting = m_uiClaimCallbackMap.extract(rewardId);
    if (waiting && waiting.mapped()) waiting.mapped()(success);
}
