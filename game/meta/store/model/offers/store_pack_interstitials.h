#pragma once

#include <vector>

#include "game/core/messages/listening.h"
#include "game/core/services/provider.h"
#include "game/match/flow/match_result.h"
#include "game/meta/store/model/catalogue/store_item.h"
#include "game/meta/store/model/dialogs.h"
#include "game/online/session/blocking_spinner.h"
#include "game/player/model/data_owner.h"

// Shows packs over the whole screen, now and then: starter packs at home and after defeats, others with their tier.
class StorePackInterstitialManager : public QM::Provider<StorePackInterstitialManager> {
public:
    static void Describe(engine::TypeBuilder<StorePackInterstitialManager>& type);

    virtual bool ShouldShowInterstitial() const;
    bool IsStarterPackAvailable() const;
    virtual void AttemptShowInterstital_StarterPacks();
    void AttemptShowInterstital_TierPacks(int tier);        // from 1
    void UpdateMatchResults(MatchResult::Outcome outcome);  // only of matches while a starter pack was available

    bool InterstitialSeenThisSession() const { return m_interstitialSeenThisSession; }
    void SetInterstitialSeenThisSession(bool seen);  // by the dialog, when it is shown

    bool ShouldRun() const override;
    void BeginPerformOperation() override;
    void PerformOperation() override {}
    void EndPerformOperation() override {}
    void OnCreated() override;

private:
    static constexpr int c_matchLossDisplayCount = 2;

    void OnCatalogueReceived();
    void Enqueue(std::vector<StoreItemPtr> packs, const std::string& title);

    bool m_interstitialSeenThisSession = false;
    std::vector<StoreItemPtr> m_cachedStarterPacks;
    int m_matchLosses = 0;                                      // one after the other
    OpenDialog<DialogInstance_FullScreenStorePack> m_enqueued;  // until it is shown
    DataOwner m_owner;
    QM::Listening m_listening;
};
