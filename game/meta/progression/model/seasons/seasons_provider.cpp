#include "game/meta/progression/model/seasons/seasons_provider.h"

#include <algorithm>
#include <utility>

#include "engine/device/stored_settings.h"
#include "engine/time/clock.h"
#include "game/core/messages/screen_messages.h"
#include "game/core/utilities/saturated.h"
#include "game/meta/progression/model/track/rewards.h"
#include "game/online/providers/property_provider.h"
#include "game/online/requests/server_time.h"
#include "game/online/session/game_server_backend.h"
#include "game/player/model/player_manager.h"
#include "game/ui/ui_surroundings.h"

namespace {

// Without the section, no tier is a league.
const ProgressionSettings& Ladder() {
    static const ProgressionSettings none = [] {
        ProgressionSettings ladder;
        ladder.leaguesTierThreshold = ladder.finalRankPointsMax = std::numeric_limits<int>::max();
        return ladder;
    }();
    return PropertyProvider::ProgressionSettings() ? *PropertyProvider::ProgressionSettings() : none;
}

}  // namespace

void SeasonsProvider::Describe(engine::TypeBuilder<SeasonsProvider>& type) {
    type.Class<AutoRefetchProvider<SeasonsProvider>>("SeasonsProvider");
}

void SeasonsProvider::OnCreated() {
    AutoRefetchProvider::OnCreated();
    SeasonPass::Set(this);
    Messaging::AddListener(Messages::OnLogout, this, &SeasonsProvider::ForgetPlayer);
    Messaging::AddListener(Messages::OnAccountSwapped, this, &SeasonsProvider::ForgetPlayer);
}

void SeasonsProvider::OnDestroyed() {
    if (&SeasonPass::Get() == this) SeasonPass::Set(nullptr);
    AutoRefetchProvider::OnDestroyed();
}

void SeasonsProvider::ForgetPlayer() {
    m_showSeasonTransition = m_showWelcomeToSeasonsTransition = m_showWayfarerEndTransition = false;
}

// --- Queries

bool SeasonsProvider::IsReady() const {
    return ShouldRun() && HasFetchedOrFailed() && !m_wantToFetchNow && !m_waitingForEnrollResponse;
}

bool SeasonsProvider::IsSeasonsRefreshDue() const {
    if (!ServerTime::IsServerTimeValid() || !FrontEndPresence::Get().IsActive()) return false;
    if (m_endedSeason || !m_currentSeason) return false;
    const std::optional<QM::DateTime> end = m_currentSeason->EndDate();
    return end && ServerTime::UTCTimeNow() >= *end;
}

int SeasonsProvider::GetLeaguesCount() const {
    return m_currentSeason ? static_cast<int>(m_currentSeason->config.leagues.size()) : 0;
}

const League* SeasonsProvider::GetLeague(int league, bool zeroIndex) const {
    const int index = QM::SaturatedDifference(league, zeroIndex ? 0 : 1);
    if (index < 0 || index >= GetLeaguesCount()) return nullptr;
    return &m_currentSeason->config.leagues[static_cast<std::size_t>(index)];
}

const League* SeasonsProvider::GetLeagueFromPlayerTier(int playerTier) const {
    return GetLeague(Ladder().TierToLeague(playerTier, true), true);
}

bool SeasonsProvider::IsLeagueRewardAlreadyClaimed(const std::string& rewardId) const {
    if (!m_currentEntry) return false;
    const auto& rewards = m_currentEntry->state.claimedRewards;
    const auto found = std::ranges::find(rewards, rewardId, &PlayerRovorodRewardsProgressData::rewardId);
    return found != rewards.end() && found->claimed;
}

int SeasonsProvider::GetNextSeasonPredictedRankPoints() const {
    if (!m_decay) return -1;
    return m_decay->Decayed(std::min(PlayerManager::Player().RankPoints(), Ladder().FinalRankPointsMax()));
}

bool SeasonsProvider::IsLocalPlayerVipOfCurrentSeason() const {
    if (!m_currentSeason || !GameServerBackend::IsInstanceValid()) return false;
    const services::Json& season = GameServerBackend::Instance()->ScriptData()["vipSeasonIndex"];
    return season.IsInt() && season.AsInt() == m_currentSeason->seasonIndex;
}

bool SeasonsProvider::IsLeagueTier(int tier) const {
    return Ladder().IsLeagueTier(tier);
}

std::optional<int> SeasonsProvider::GachaLeagueTier(int tier) const {
    const League* const league = GetLeagueFromPlayerTier(tier);
    return league ? std::optional(league->gachaLeagueTier) : std::nullopt;
}

void SeasonsProvider::SetShouldShowWayfarerEndTransition(bool show) {
    if (std::exchange(m_showWayfarerEndTransition, show) && !show) {
        engine::StoredSettings::SetInt(c_seenWayfarerEndKey, 1);
    }
}

// --- Running

bool SeasonsProvider::ShouldRun() const {
    return AutoRefetchProvider::ShouldRun() && PlayerManager::Player().HasReceivedInventory();
}

void SeasonsProvider::BeginPerformOperation() {
    AutoRefetchProvider::BeginPerformOperation();
    m_listening.To(Messages::OnPlayerDataRefreshed, this, &SeasonsProvider::OnPlayerDataRefreshed);
    m_listening.To(Messages::OnFEStart, this, &SeasonsProvider::OnFEStart);
    m_listening.To(Messages::OnShowHomeScreen, this, &SeasonsProvider::CheckIfDue);
    m_listening.To(Messages::OnServerMayKnowMore, this, &SeasonsProvider::FetchAgain);
}

void SeasonsProvider::PerformOperation() {
    AutoRefetchProvider::PerformOperation();
    m_dueCheckTimer += engine::Clock::UnscaledDeltaTime();
    if (m_dueCheckTimer < c_dueCheckInterval) return;
    m_dueCheckTimer = 0;
    CheckIfDue();
}

void SeasonsProvider::EndPerformOperation() {
    ++m_run;
    m_waitingForEnrollResponse = false;
    m_currentEntry.reset();
    m_previousEntry.reset();
    m_listening.Stop();
    AutoRefetchProvider::EndPerformOperation();
}

void SeasonsProvider::CheckIfDue() {
    if (!IsFetching() && IsSeasonsRefreshDue()) m_wantToFetchNow = true;
}

// --- Fetching

void SeasonsProvider::OnAboutToFetch(AutoRefetchProviderFetchReason fetchReason) {
    if (fetchReason == AutoRefetchProviderFetchReason::FetchWasDue && m_currentSeason) m_endedSeason = ActiveSeasonId();
}

void SeasonsProvider::SendFetchRequest(GSRequestTracker::Callback handler) {
    m_wantToFetchNow = false;
    const auto onAnswer = [self = engine::Ref(this), run = m_run, handler](const services::BackendAnswer& answer) {
        if (self && self->m_run == run) handler(answer);
    };
    GSRequestTracker::Send(BaseRequest("Seasons_GetCurrentSeason"), onAnswer);
}

void SeasonsProvider::OnGotFetchData(const std::string& responseJSON) {
    auto response = TryReadRecord<ResponseOf<ReceivedSeasons>>(ParseJson(responseJSON));
    if (!response || !response->scriptData) {
        return QueueLengtheningRetryAfterFailure("Unable to deserialise Seasons response, or failed to get scriptData.",
                                                 2);
    }
    ReceivedSeasons& received = *response->scriptData;
    PlayerManager::Player().UpdateVictoryRewardsSlots(std::move(received.victoryRewardsSlots));
    if (received.currentSeason && received.currentSeason->seasonIndex == m_endedSeason) {
        QueueLengtheningRetryAfterFailure("Season response was not up-to-date enough.", 2);
    } else {
        m_endedSeason.reset();
        SetCurrentSeason(std::move(received.currentSeason));
    }
    m_previousSeason = std::move(received.previousSeason);
    if (m_previousSeason) m_previousSeason->BuildLeagueArenas(Ladder().LeaguesTierThreshold());
    m_previousEntry = std::move(received.previousSeasonEntryRecord);
    m_currentEntry = std::move(received.currentSeasonEntryRecord);
    m_decay = received.seasonsPointDecaySettings;
    EnrollIfInLeague();
}

void SeasonsProvider::SetCurrentSeason(std::optional<Season> season) {
    const bool isTheSame = season && m_currentSeason && season->seasonIndex == m_currentSeason->seasonIndex;
    m_currentSeason = std::move(season);
    if (!m_currentSeason) return;
    m_currentSeason->BuildLeagueArenas(Ladder().LeaguesTierThreshold());
    if (isTheSame) return;
    const auto rewards = RovorodRewardsProgressProvider::Instance();
    if (rewards && rewards->DefinitionSeasonIndex() != ActiveSeasonId()) rewards->InvalidateAndRefresh();
    Messaging::Dispatch(Messages::OnGotNewActiveSeason, GetActiveSeason());
}

// --- Enrolment

void SeasonsProvider::OnPlayerDataRefreshed() {
    if (IsFetching() || !m_currentSeason) return;
    if (!m_currentEntry) return EnrollIfInLeague();
    m_currentEntry->SetHighestRankPoints(
        std::max(m_currentEntry->HighestRankPoints(), PlayerManager::Player().RankPoints()));
}

void SeasonsProvider::EnrollIfInLeague() {
    if (m_currentEntry || !m_currentSeason) return;
    if (Ladder().IsLeagueTier(PlayerManager::Player().ActualTier())) EnrollPlayerInCurrentSeason();
}

void SeasonsProvider::EnrollPlayerInCurrentSeason() {
    if (IsFetching() || m_waitingForEnrollResponse) return;
    m_waitingForEnrollResponse = true;
    const auto onAnswer = [self = engine::Ref(this), run = m_run](const services::BackendAnswer& answer) {
        if (self && self->m_run == run) self->OnEnrollAnswered(answer);
    };
    GSRequestTracker::Send(Seasons_EnrollPlayerRequest(ActiveSeasonId()), onAnswer, true);
}

void SeasonsProvider::OnEnrollAnswered(const services::BackendAnswer& answer) {
    m_waitingForEnrollResponse = false;
    const std::optional<ReceivedEnrollment> received = ScriptDataOf<ReceivedEnrollment>(answer);
    if (received && received->newEnrollment && received->newEnrollment->seasonIndex == ActiveSeasonId()) {
        m_currentEntry = received->newEnrollment;
    }
    ChooseTransition();
    Messaging::Dispatch(Messages::OnPlayerEnrolledInSeason);
}

void SeasonsProvider::ChooseTransition() {
    m_showWayfarerEndTransition = engine::StoredSettings::GetInt(c_seenWayfarerEndKey) != 1 && !m_previousEntry &&
                                  PlayerManager::Player().HighestRankPoints() >= c_legacyWayfarerThreshold;
    m_showWelcomeToSeasonsTransition = !m_showWayfarerEndTransition && !m_previousEntry && m_currentEntry;
    m_showSeasonTransition = !m_showWayfarerEndTransition && !m_showWelcomeToSeasonsTransition && m_previousSeason;
}
