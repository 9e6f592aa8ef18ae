#include "game/meta/chests/model/claims/gacha_manager.h"

#include "game/core/services/tutorial_progress.h"
#include "game/meta/chests/opening/chest_messages.h"
#include "game/online/providers/claims/tracked_responses_provider.h"
#include "game/player/model/player_manager.h"
#include "game/player/model/rewards/for_claimant.h"
#include "game/ui/ui_surroundings.h"

void GachaManager::Describe(engine::TypeBuilder<GachaManager>& type) {
    type.Class<TrackedResponseFlowManager>("GachaManager");
}

std::string GachaManager::TrackedResponsePrefix() const {
    return std::string(Gacha_ClaimBoxContentsResponse::TrackedResponsePrefix);
}

void GachaManager::OnFailedForGood() {
    Messaging::Dispatch(Messages::OnCometUnlockFailed);
}

bool GachaManager::StartGachaBoxClaim(GachaClaimType claimType, const GachaClaimPayload& payload,
                                      int hardCurrencyProvided, GachaClaimResponse callback,
                                      bool messageErrorsToPlayer) {
    const auto tellTutorial = [] { Messaging::Dispatch(Messages::OnRequestTriggerTutorial, "OnGachaClaimed"); };
    const auto onOutcome = [=, this](bool success, const ClaimedGacha* claimed, const std::string& rawError,
                                     const std::string& /*trackingId*/, const ToldHoldings& told) {
        if (!told.IsPlayerThere()) return;
        const bool wasRecovered = !rawError.empty();
        m_toldBeforeLastChest = told;
        if (success && !wasRecovered) tellTutorial();
        if (callback) callback(success, claimed, rawError);
        if (success && wasRecovered) tellTutorial();
    };
    const SpinnerAppearance spinner =
        claimType == GachaClaimType::Periodic ? SpinnerAppearance::Imposing : SpinnerAppearance::SlowAndSubtle;
    return StartPurchaseOrClaim(
        spinner, s_defaultStrings,
        Gacha_ClaimBoxContentsRequest(claimType, payload, hardCurrencyProvided, TrackedResponsesProvider::IsTracking()),
        ForClaimant(onOutcome), messageErrorsToPlayer, true, false, false);
}

bool GachaManager::ClaimAndOpen(GachaClaimType claimType, const GachaClaimPayload& payload,
                                std::function<void(bool gotData)> onAnswer) {
    const auto open = [onAnswer = std::move(onAnswer)](bool gotData, const ClaimedGacha* claimed,
                                                       const std::string& /*rawError*/) {
        if (onAnswer) onAnswer(gotData);
        if (gotData) OpenClaimedGacha(*claimed);
    };
    return StartGachaBoxClaim(claimType, payload, 0, open, true);
}

void OpenClaimedGacha(const ClaimedGacha& claimed) {
    if (!FrontEndPresence::Get().IsActive()) return LeaveToRecovery();
    PlayerData& player = PlayerManager::Player();
    player.UpdateInventoryWithMatchWinBoxes(claimed.matchWinGachaBoxList);
    player.UpdateInventoryWithPeriodicBoxes(claimed.periodicGachaBoxList, claimed.lastPeriodicGachaAward);
    const ToldHoldings told = GachaManager::Instance()->ToldBeforeLastChest().value_or(ToldHoldings());
    told.Give([&] {
        if (claimed.currencyConsumed > 0)
            player.ApplyCurrencyDelta(claimed.currencyShortCode, -claimed.currencyConsumed);
    });
    CometScreenPayload payload(claimed, false);
    payload.ToldBefore = told;
    CometScreenPayload::ShowWithScreenManager(payload);
}
