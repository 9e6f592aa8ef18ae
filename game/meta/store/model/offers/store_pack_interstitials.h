#pragma once

#include "game/core/services/provider.h"
#include "game/match/flow/match_result.h"

// Shows packs over the whole screen, now and then: starter packs at home and after defeats, others with their tier.
class StorePackInterstitialManager : public QM::Provider<StorePackInterstitialManager> {
public:
    static void Describe(engine::TypeBuilder<StorePackInterstitialManager>& type);

    virtual bool ShouldShowInterstitial() const;
    bool IsStarterPackAvailable() const;
    virtual void AttemptShowInterstital_StarterPacks();
    void AttemptShowInterstital_TierPacks(int tier);  // from 1
    void UpdateMatchResults(MatchResult::Outcome outcome);

    bool InterstitialSeenThisSession() const { return m_interstitialSeenThisSession; }
    void SetInterstitialSeenThisSession(bool seen) { m_interstitialSeenThisSession = seen; }

    bool ShouldRun() const override;
    void BeginPerformOperation() override {}
    void PerformOperation() override {}
    void EndPerformOperation() override {}

private:
    bool m_interstitialSeenThisSession = false;
};
