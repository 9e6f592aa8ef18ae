#include "game/meta/chests/model/claims/gacha_manager.h"

#include "game/core/services/tutorial_progress.h"
#include "game/meta/chests/opening/chest_messages.h"
#include "game/online/providers/claims/tracked_responses_provider.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/player/model/cards/inventory_provider.h"
#include "game/player/model/player_manager.h"
#include "game/ui/screens/screen_manager.h"

void GachaManager::Describe(engine::TypeBuilder<GachaManager>& type) {
    type.Class<TrackedResponseFlowManager>("GachaManager");
}

// It registers no kind of tracked answer: chests that were left over are announced before they open.
void GachaManager::OnCreated() {
    Provider::OnCreated();
    Messaging::AddListener(Messages::OnEntireInventoryChanged, this, &GachaManager::OnEntireInventoryChanged);
}

ToldHoldings GachaManager::HoldingsToldSoFar() const {
    return {PlayerManager::Player().TimesBalancesWereRead(), m_inventoriesTold};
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
    const std::weak_ptr asker = PlayerManager::Instance()->PlayerData();
    const ToldHoldings toldAtFirst = HoldingsToldSoFar();
    const auto onOutcome = [=, this](bool success, const ClaimedGacha* claimed, const std::string& rawError,
                                     const std::string& /*trackingId*/) {
        const bool wasRecovered = !rawError.empty();
        if (!PlayerManager::IsCurrent(asker)) {
            if (success && wasRecovered) LeaveToRecovery();  // it was found among those of the next player
            return;
        }
        // After a lost answer nobody knows when the chest was opened: whatever came since the claim may hold it.
        m_toldBeforeLastChest = wasRecovered ? toldAtFirst : HoldingsToldSoFar();
        if (success && !wasRecovered) tellTutorial();
        if (callback) callback(success, claimed, rawError);
        if (success && wasRecovered) tellTutorial();
    };
    const bool isTracked =
        TrackedResponsesProvider::HasInstance() && TrackedResponsesProvider::Instance()->ResponseTrackingEnabled();
    const SpinnerAppearance spinner =
        claimType == GachaClaimType::Periodic ? SpinnerAppearance::Imposing : SpinnerAppearance::SlowAndSubtle;
    return StartPurchaseOrClaim(spinner, s_defaultStrings,
                                Gacha_ClaimBoxContentsRequest(claimType, payload, hardCurrencyProvided, isTracked),
                                onOutcome, messageErrorsToPlayer, true, false, false);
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

void LeaveToRecovery() {
    PlayerInventoryProvider::FetchAgain();  // with what was in it
    TrackedResponsesProvider::Instance()->RequestResolutionOnHomescreen();
    TrackedResponsesProvider::Instance()->InvalidateStateAndRefetch();
}

bool CanShowChests() {
    return !GameConfigurationProvider::GameIsReloading() && ScreenManager::IsInstanceCreated();
}

void OpenClaimedGacha(const ClaimedGacha& claimed) {
    if (!CanShowChests()) return LeaveToRecovery();
    PlayerData& player = PlayerManager::Player();
    player.UpdateInventoryWithMatchWinBoxes(claimed.matchWinGachaBoxList);
    player.UpdateInventoryWithPeriodicBoxes(claimed.periodicGachaBoxList, claimed.lastPeriodicGachaAward);
    if (claimed.currencyConsumed > 0) player.ApplyCurrencyDelta(claimed.currencyShortCode, -claimed.currencyConsumed);
    CometScreenPayload payload(claimed, false);
    payload.ToldBefore = GachaManager::Instance()->ToldBeforeLastChest();
    CometScreenPayload::ShowWithScreenManager(payload);
}
