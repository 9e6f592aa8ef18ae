#pragma once

#include <functional>
#include <set>
#include <string>
#include <vector>

#include "engine/time/routine.h"
#include "game/core/messages/listening.h"
#include "game/core/services/provider.h"
#include "game/meta/chests/model/opening/comet_screen_payload.h"
#include "game/meta/store/model/purchases/bought_good.h"
#include "game/online/providers/online_surroundings.h"
#include "game/online/requests/failure_words.h"
#include "game/online/session/blocking_spinner.h"
#include "game/player/model/player_manager.h"
#include "game/widgets/currency/cost.h"

// Buys what the store sells, one thing at a time, and shows what came of it. It also shows that the player has to wait,
// and plays how it ended: whoever asks does neither, and may go meanwhile.
class PurchaseProvider : public QM::Provider<PurchaseProvider>, public Purchases {
public:
    static void Describe(engine::TypeBuilder<PurchaseProvider>& type);
    using PurchaseCallback = std::function<void(bool success)>;

    // True: the request was sent, and the callback runs once, later. False: refused, and it never runs; `topupShown`
    // tells that the player was short, and was shown where to get more. Without a cost it is the item's own.
    bool StartPurchase(const std::string& storeId, const UICostPtr& cost, const std::string& offerId,
                       PurchaseCallback onPurchaseComplete, bool& topupShown);
    bool StartPurchase(const std::string& storeId, const UICostPtr& cost, const std::string& offerId,
                       PurchaseCallback onPurchaseComplete) {
        bool topupShown = false;
        return StartPurchase(storeId, cost, offerId, std::move(onPurchaseComplete), topupShown);
    }
    bool StartPurchase(const std::string& storeId, PurchaseCallback onPurchaseComplete) {
        return StartPurchase(storeId, nullptr, {}, std::move(onPurchaseComplete));
    }

    bool IsPurchaseInProgress() const override { return !m_storeIdBeingPurchased.empty(); }
    bool ReplayPurchaseResultAfterReboot(const BuyVirtualGoodResponseIntercepted& response);
    void StartResolutionProcess();  // asks the server what became of a purchase whose answer was lost

    // --- For those below the store, who keep its records as they came
    void AddOrUpdateVirtualGoods(const Catalogue& catalogue) override;
    bool KnowsItsGoods() const override;
    bool IsAGachaTypeResult(const services::Json& result) const override;
    bool ReplayPurchaseResultAfterReboot(const services::Json& response) override;

    bool ShouldRun() const override { return true; }
    void BeginPerformOperation() override {}
    void PerformOperation() override;
    void EndPerformOperation() override {}
    void OnCreated() override;
    void OnDestroyed() override;

private:
    enum class Source {
        Answer,
        Recovery,  // the answer was lost; balances and cards hold the result by now
        Replay     // bought before a restart
    };
    using Bought = BuyVirtualGoodResponseIntercepted::ScriptDataClass;

    void OnAnswer(const PlayerDataPtr& asker, const services::BackendAnswer& answer);
    engine::Routine ResolveServerPurchaseWhenPossible();
    void TakeRecovered(const Bought& bought);
    void Complete(const Bought& bought, Source source);
    void Fail(const FailureWords& words);
    void End(bool success);

    void Show(const Bought& bought, Source source);
    bool OpenChest(const RewardItem& reward, const Bought& bought, Source source);
    void ShowSeasonPass(const std::string& trackingId, Source source);
    void OnDetailsOfPass(const QM::QMDataObjectPtr& details);

    std::string m_storeIdBeingPurchased;
    int m_purchasedBefore = 0;  // as far as is known
    PurchaseCallback m_purchaseCompleteCallback;
    std::weak_ptr<PlayerData> m_buyer;
    BlockingSpinner m_waitDialog;
    QM::Listening m_awaitedDetails;
    std::set<std::string> m_knownTrackingIds;  // of purchases that were applied, or pending before the running one
};
