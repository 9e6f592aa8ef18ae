#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/core/services/provider.h"
#include "game/meta/chests/records/gacha_requests.h"

// The only way to open a chest: one claim at a time. It also answers for the kinds of chests.
class GachaManager : public QM::Provider<GachaManager> {
public:
    static void Describe(engine::TypeBuilder<GachaManager>& type);

    // --- Kinds of chests
    static const std::vector<GachaDefinition>& GachaDefinitions() { return ::GachaDefinitions::Instance().All(); }
    static bool HasValidDefinitions() { return ::GachaDefinitions::Instance().HasValidDefinitions(); }
    static const GachaDefinition* GetDefinitionByType(const std::string& gachaType) {
        return ::GachaDefinitions::Instance().GetDefinitionByType(gachaType);
    }
    static void AddOrUpdateGachaDefinition(GachaDefinition gachaDefinition) {
        ::GachaDefinitions::Instance().AddOrUpdateGachaDefinition(std::move(gachaDefinition));
    }

    // --- Claims
    // `claimedData` is none unless `gotData`. The error may be there in both cases.
    using GachaClaimResponse =
        std::function<void(bool gotData, const ClaimedGacha* claimedData, const std::string& rawError)>;

    // The payload is the slot (of an achievement: the tier), the promo code, or nothing. True: sent, and the callback
    // runs exactly once, unless the player logs out. False: refused, and it never runs.
    bool StartGachaBoxClaim(GachaClaimType claimType, GachaClaimPayload payload, int hardCurrencyProvided,
                            GachaClaimResponse callback, bool messageErrorsToPlayer);
    // Claims a chest and opens it on the chest screen, whatever becomes of the view that asked. `onAnswer` tells that
    // view whether there was a chest.
    bool ClaimAndOpen(GachaClaimType claimType, GachaClaimPayload payload = {},
                      std::function<void(bool gotData)> onAnswer = {});
    bool IsBusy() const { return false; }

    // --- For developers
    static void Dev_AwardCurrency(CurrencyType currencyType, int amount);
    static void Dev_AwardNextMatchWinBox();
    static void Dev_AwardUnits(const QM::DataMap& unitFilter, int unitCount);
    static void Dev_SpeedUpComets();
    bool Dev_CheckForDevRequestRefreshGacha();  // true once after a chest was awarded: the slots show it at once

    bool ShouldRun() const override { return true; }
    void BeginPerformOperation() override {}
    void PerformOperation() override {}
    void EndPerformOperation() override {}
};
