#include "game/meta/chests/model/claims/gacha_manager.h"

void GachaManager::Describe(engine::TypeBuilder<GachaManager>& type) {
    type.Class<QM::Provider<GachaManager>>("GachaManager");
}

bool GachaManager::StartGachaBoxClaim(GachaClaimType /*claimType*/, GachaClaimPayload /*payload*/,
                                      int /*hardCurrencyProvided*/, GachaClaimResponse /*callback*/,
                                      bool /*messageErrorsToPlayer*/) {
    return false;
}

bool GachaManager::ClaimAndOpen(GachaClaimType claimType, GachaClaimPayload payload,
                                std::function<void(bool gotData)> /*onAnswer*/) {
    return StartGachaBoxClaim(claimType, std::move(payload), 0, {}, true);
}

void GachaManager::Dev_AwardCurrency(CurrencyType /*currencyType*/, int /*amount*/) {}
void GachaManager::Dev_AwardNextMatchWinBox() {}
void GachaManager::Dev_AwardUnits(const QM::DataMap& /*unitFilter*/, int /*unitCount*/) {}
void GachaManager::Dev_SpeedUpComets() {}

bool GachaManager::Dev_CheckForDevRequestRefreshGacha() {
    return false;
}
