#include "game/meta/chests/model/claims/promo_codes.h"

#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/player/model/player_manager.h"
#include "game/ui/dialogs/dialog_manager.h"

const engine::EnumTable& EnumTableOf(PromoCodeFailureCodes) {
    static constexpr engine::EnumMember members[] = {
        {"CODE_NOT_RECOGNIZED", 0}, {"CODE_EXPIRED", 1}, {"CODE_NOT_VALID_YET", 2}, {"CODE_ALREADY_CLAIMED", 3}};
    static constexpr engine::EnumTable table{"PromoCodeFailureCodes", members};
    return table;
}

namespace {

void AnnouncePromoChest(const ClaimedGacha& chest) {
    const auto open = [chest, owner = std::weak_ptr(PlayerManager::Instance()->PlayerData())](const DialogChoice&) {
        if (PlayerManager::IsCurrent(owner)) OpenClaimedGacha(chest);
    };
    UIDialogManager::Instance()->EnqueueInfoDialog(false, "STR_PROMO_CODE_SUCCESS_TITLE", "STR_PROMO_CODE_SUCCESS_BODY",
                                                   "STR_OK", open);
}

}  // namespace

bool ClaimPromoCode(const std::string& code, std::function<void(const PromoCodeFeedback&)> onAnswer) {
    const auto onClaimed = [onAnswer = std::move(onAnswer)](bool gotData, const ClaimedGacha* claimed,
                                                            const std::string& /*rawError*/) {
        if (!gotData) return onAnswer({"SERVER_ERROR"});
        if (!claimed->promoFailureCode.empty()) {
            const bool isKnown = engine::EnumFromName<PromoCodeFailureCodes>(claimed->promoFailureCode).has_value();
            return isKnown ? onAnswer({claimed->promoFailureCode}) : void();
        }
        if (!claimed->awarded) return;
        onAnswer({"SUCCESS", true});
        AnnouncePromoChest(*claimed);
    };
    return GachaManager::Instance()->StartGachaBoxClaim(GachaClaimType::Promo, code, 0, onClaimed, true);
}
