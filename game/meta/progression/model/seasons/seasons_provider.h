#pragma once

#include <optional>
#include <string>

#include "game/core/messages/listening.h"
#include "game/core/services/season_pass.h"
#include "game/meta/progression/model/seasons/season.h"
#include "game/online/requests/auto_refetch_provider.h"

namespace Messages {
inline constexpr QM::Message<const Season*> OnGotNewActiveSeason{"OnGotNewActiveSeason"};
inline constexpr QM::Message<> OnPlayerEnrolledInSeason{"OnPlayerEnrolledInSeason"};  // also when that failed
}  // namespace Messages

// Knows the running season and the one before, enrols a player who reaches a league, and waits for the next season when
// this one ends. What it hands out lasts until the next fetch.
class SeasonsProvider : public AutoRefetchProvider<SeasonsProvider>, public SeasonPass {
public:
    static void Describe(engine::TypeBuilder<SeasonsProvider>& type);
    static constexpr int c_legacyWayfarerThreshold = 7000;
    static constexpr const char* c_seenWayfarerEndKey = "HasSeenWayfarerEndDialog";

    bool IsReady() const;
    bool IsSeasonsRefreshDue() const;

    const Season* GetActiveSeason() const { return m_currentSeason ? &*m_currentSeason : nullptr; }
    bool HasActiveSeason() const { return m_currentSeason.has_value(); }
    int ActiveSeasonId() const { return m_currentSeason ? m_currentSeason->seasonIndex : -1; }
    const Season* PreviousSeason() const { return m_previousSeason ? &*m_previousSeason : nullptr; }
    SeasonEntryRecord* CurrentSeasonEntry() { return m_currentEntry ? &*m_currentEntry : nullptr; }
    const SeasonEntryRecord* PreviousSeasonEntry() const { return m_previousEntry ? &*m_previousEntry : nullptr; }
    const ::SeasonsPointDecaySettings* SeasonsPointDecaySettings() const { return m_decay ? &*m_decay : nullptr; }

    int GetLeaguesCount() const;
    const League* GetLeague(int league, bool zeroIndex) const;
    const League* GetLeagueFromPlayerTier(int playerTier) const;
    bool IsLeagueRewardAlreadyClaimed(const std::string& rewardId) const;
    int GetNextSeasonPredictedRankPoints() const;  // -1 without a rule

    // --- SeasonPass
    int CurrentSeasonIndex() const override { return ActiveSeasonId(); }
    bool IsLocalPlayerVipOfCurrentSeason() const override;
    bool IsLeagueTier(int tier) const override;
    std::optional<int> GachaLeagueTier(int tier) const override;

    // --- Which dialog the tier screen is to show. It clears the flag of the one that it showed.
    bool ShouldShowSeasonTransition() const { return m_showSeasonTransition; }
    bool ShouldShowWelcomeToSeasonsTransition() const { return m_showWelcomeToSeasonsTransition; }
    bool ShouldShowWayfarerEndTransition() const { return m_showWayfarerEndTransition; }
    bool ShouldShowAnySeasonTransition() const {
        return m_showSeasonTransition || m_showWelcomeToSeasonsTransition || m_showWayfarerEndTransition;
    }
    void SetShouldShowSeasonTransition(bool show) { m_showSeasonTransition = show; }
    void SetShouldShowWelcomeToSeasonsTransition(bool show) { m_showWelcomeToSeasonsTransition = show; }
    void SetShouldShowWayfarerEndTransition(bool show);

    bool ShouldRun() const override;
    void BeginPerformOperation() override;
    void PerformOperation() override;
    void EndPerformOperation() override;
    void OnCreated() override;
    void OnDestroyed() override;

protected:
    bool FetchOnFirstBegin() const override { return true; }
    bool FetchOnEveryBegin() const override { return true; }
    bool FetchIsDue() const override { return m_wantToFetchNow; }
    void OnAboutToFetch(AutoRefetchProviderFetchReason fetchReason) override;
    void OnGotFetchError() override {}
    void OnGotFetchData(const std::string& responseJSON) override;
    void SendFetchRequest(GSRequestTracker::Callback handler) override;

private:
    static constexpr float c_dueCheckInterval = 1;  // real seconds

    void CheckIfDue();
    void FetchAgain() { FetchNow(true, true); }
    void OnFEStart(bool /*firstStart*/) { CheckIfDue(); }
    void OnPlayerDataRefreshed();
    void ForgetPlayer();
    void SetCurrentSeason(std::optional<Season> season);
    void EnrollIfInLeague();
    void EnrollPlayerInCurrentSeason();
    void OnEnrollAnswered(const services::BackendAnswer& answer);
    void ChooseTransition();

    float m_dueCheckTimer = 0;
    bool m_wantToFetchNow = false;
    bool m_waitingForEnrollResponse = false;
    int m_run = 0;                     // tells the answers of an earlier run from this one's
    std::optional<int> m_endedSeason;  // while the next one is waited for

    std::optional<Season> m_currentSeason, m_previousSeason;
    std::optional<SeasonEntryRecord> m_currentEntry, m_previousEntry;
    std::optional<::SeasonsPointDecaySettings> m_decay;

    bool m_showSeasonTransition = false;
    bool m_showWelcomeToSeasonsTransition = false;
    bool m_showWayfarerEndTransition = false;
    QM::Listening m_listening;  // only while it runs
};
