#pragma once

#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "game/meta/chests/model/opening/comet_screen_payload.h"
#include "game/meta/chests/records/gacha_requests.h"
#include "game/online/providers/claims/tracked_response_flow_manager.h"

// The only way to open a chest: one claim at a time, with a spinner over the screen. When the answer goes wrong it asks
// the server whether the chest was opened. It also answers for the kinds of chests.
class GachaManager : public TrackedResponseFlowManager<GachaManager, Gacha_ClaimBoxContentsResponse, ClaimedGacha> {
public:
    static void Describe(engine::TypeBuilder<GachaManager>& type);

    // --- Kinds of chests
    static const std::vector<GachaDefinition>& GachaDefinitions() { return ::GachaDefinitions::Instance().All(); }
    static bool HasValidDefinitions() { return ::GachaDefinitions::Instance().HasValidDefinitions(); }
    static const GachaDefinition* GetDefinitionByType(const std::string& gachaType) {
        return ::GachaDefinitions::Instance().GetDefinitionByType(gachaType);
    }
    static void AddOrUpdateGachaDefinition(const GachaDefinition& gachaDefinition) {
        ::GachaDefinitions::Instance().AddOrUpdateGachaDefinition(gachaDefinition);
    }

    // --- Claims
    // `claimedData` is none unless `gotData`. The error may be there in both cases.
    using GachaClaimResponse =
        std::function<void(bool gotData, const ClaimedGacha* claimedData, const std::string& rawError)>;

    // The payload is the slot (of an achievement: the tier), the promo code, or nothing. True: sent, and the callback
    // runs exactly once, unless the player logs out. False: refused, and it never runs.
    bool StartGachaBoxClaim(GachaClaimType claimType, const GachaClaimPayload& payload, int hardCurrencyProvided,
                            GachaClaimResponse callback, bool messageErrorsToPlayer);
    // Claims a chest and opens it on the chest screen, whatever becomes of the view that asked. `onAnswer` tells that
    // view whether there was a chest.
    bool ClaimAndOpen(GachaClaimType claimType, const GachaClaimPayload& payload = {},
                      std::function<void(bool gotData)> onAnswer = {});

    const std::optional<ToldHoldings>& ToldBeforeLastChest() const { return m_toldBeforeLastChest; }

    // --- For developers
    static void Dev_AwardCurrency(CurrencyType currencyType, int amount);
    static void Dev_AwardNextMatchWinBox();
    static void Dev_AwardUnits(const QM::DataMap& unitFilter, int unitCount);  // an empty filter takes every card
    static void Dev_SpeedUpComets();
    static bool Dev_CheckForDevRequestRefreshGacha();  // true once after a chest was awarded: the slots show it at once

    // It registers no kind of tracked answer: chests that were left over are announced before they open.
    void OnCreated() override { Provider::OnCreated(); }
    bool ShouldRun() const override { return false; }

protected:
    std::string TrackedResponsePrefix() const override;
    bool ResolvesRefusals() const override { return true; }
    std::string NothingPendingError() const override { return "No opened gachas found on the server. raw="; }
    void OnFailedForGood() override;
    bool HandleHomescreenTrackedResponseResolution(const ClaimedGacha& /*leftover*/) override { return false; }

private:
    std::optional<ToldHoldings> m_toldBeforeLastChest;
};

// Gives the player what an opened chest changed beside its contents, and shows the chest screen.
void OpenClaimedGacha(const ClaimedGacha& claimed);
