#pragma once

#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/time/routine.h"
#include "game/core/messages/listening.h"
#include "game/match/flow/quit_type.h"
#include "game/meta/store/model/offers/offer.h"
#include "game/online/requests/auto_refetch_provider.h"
#include "game/platform/offers.h"
#include "services/backend/messages.h"

class Player;

// Keeps the running offers and the player's part in them. An offer that has ended stays known for a while.
class OffersProvider : public AutoRefetchProvider<OffersProvider>, public CurrentOffers {
public:
    static void Describe(engine::TypeBuilder<OffersProvider>& type);

    struct PlayerOfferRecord {
        struct State {
            void Fields(RecordFields& field);

            bool finalized = false;
            int progression = 0;              // steps on the ladder
            int tierLock = 0;                 // whose ladder it is; below 1: that of the player's tier
            std::vector<int> claimedRewards;  // by their places on the ladder
        };
        void Fields(RecordFields& field);

        std::string offerInstanceId;
        std::string status;
        std::string timeEnrolled;
        State state;
    };

    bool HasOffers() const { return !m_globalOffers.empty(); }
    const std::vector<OfferPtr>& GetAllGlobalOffers() const { return m_globalOffers; }  // also paused and ended ones
    std::vector<OfferPtr> GetAllActiveGlobalOffers() const;
    virtual std::vector<OfferPtr> GetActiveGlobalOffersOfType(OfferType type) const;
    bool HasOffersOfType(OfferType type) const { return !GetActiveGlobalOffersOfType(type).empty(); }
    bool HasPrimeTimeOffer() const override { return HasOffersOfType(OfferType::PrimeTime); }

    // None where no offer applies.
    OfferPtr GetActiveOfferByProductId(const std::string& productId) const;
    OfferPtr GetActiveOfferByStoreSectionId(const std::string& storeSectionId, OfferType offerType) const;
    OfferPtr GetRecentOrActiveOfferFromInstanceId(const std::string& offerInstanceId) const;
    // What the product gives instead. Empty where no offer changes that.
    std::vector<RewardItem> GetOfferRewardsbyProductId(const std::string& productId) const;

    // The player's part in an offer; none without one. It lasts until the next answer.
    const PlayerOfferRecord* CurrentOfferRecord() const;  // the first
    const PlayerOfferRecord* GetOfferRecord(const std::string& offerInstanceId) const;
    void EnrollInOffer(const std::string& offerInstanceId);

    std::optional<QM::DateTime> TimeToRefreshOffers() const { return m_timeToRefreshOffers; }
    bool OffersHaveExpired() const { return m_offersHaveExpired; }  // in this run

    bool ShouldRun() const override;
    void BeginPerformOperation() override;
    void PerformOperation() override;
    void EndPerformOperation() override;
    void OnCreated() override;
    void OnDestroyed() override;
    void OnApplicationPaused(bool paused) override;

protected:
    bool FetchOnFirstBegin() const override { return true; }
    bool FetchOnEveryBegin() const override { return true; }
    bool FetchIsDue() const override { return false; }
    void OnAboutToFetch(AutoRefetchProviderFetchReason fetchReason) override;
    void OnGotFetchError() override {}
    void OnGotFetchData(const std::string& responseJSON) override;
    void SendFetchRequest(GSRequestTracker::Callback handler) override;

private:
    static constexpr const char* c_forceRefetchServerMessage = "Offers_ForceRefetch";
    static constexpr float c_forcedFetchMaxRandomDelay = 8;  // seconds

    // --- What a fetch brings. Each tells whether anything has changed.
    bool UpdateOfferList(const std::vector<OfferPtr>& received);
    bool ProcessVirtualGoods(const std::vector<OfferPtr>& received);
    bool PruneOfferList(const std::vector<OfferPtr>& received);
    void LoadCardsOf(const StoreItem& chest);

    void UpdateRefreshTimer();
    void CheckForExpiredOffers();

    // --- A fetch for which the server asks
    void OnServerMessage(const services::ScriptMessage& message);
    engine::Routine FetchAfterRandomDelay();
    void StopDelayedFetch();
    void OnMatchEnded(Player* /*winner*/) { FetchIfAwaited(); }
    void OnQuitMatch(QuitType /*type*/) { FetchIfAwaited(); }
    void FetchIfAwaited();

    // --- The player's part
    void OnBackEndResponseOrMessageReceived(const std::string& json);
    std::optional<PlayerOfferRecord> ReplaceRecord(const PlayerOfferRecord& record);  // the one that was held
    void CheckForUnclaimedRewards();
    static std::optional<int> RewardToClaim(const Offer& offer, const PlayerOfferRecord& record);

    std::vector<OfferPtr> m_globalOffers;
    std::vector<PlayerOfferRecord> m_currentPlayerOfferEntries;
    std::optional<QM::DateTime> m_timeToRefreshOffers;
    bool m_offersHaveExpired = false;
    bool m_fetchWhenMatchEnds = false;
    bool m_shouldCheckForUnclaimedRewards = false;  // as soon as claims are possible
    engine::RoutineHandle m_delayedFetchRoutine;
    std::set<std::string> m_loadedBundles;
    QM::Listening m_listening;
};
