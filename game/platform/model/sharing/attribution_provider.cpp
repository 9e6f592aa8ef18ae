#include "game/platform/model/sharing/attribution_provider.h"

#include "game/core/services/global_routine_host.h"
#include "game/core/services/module_log.h"
#include "game/core/settings/settings.h"

namespace {

engine::Routine AnswerWithStoreAddress(AttributionProvider::UserInviteLinkReadyCallBack callback) {
    co_await engine::NextFrame{};
    callback(QM::Settings::Instance().StoreURL());
}

}  // namespace

void AppConversionData::Fields(RecordFields& field) {
    field("media_source", media_source)("af_web_dp", af_web_dp)("click_time", click_time)("shortlink", shortlink);
    field("af_click_lookback", af_click_lookback)("orig_cost", orig_cost)("install_time", install_time);
    field("cost_cents_USD", cost_cents_USD)("af_dp", af_dp)("campaign", campaign)("af_message", af_message);
    field("is_first_launch", is_first_launch)("af_status", af_status);
}

void DeepLinkInfo::Fields(RecordFields& field) {
    field("af_web_dp", af_web_dp)("af_dp", af_dp)("pid", pid)("link", link)("campaign", campaign);
    field("media_source", media_source)("shortlink", shortlink)("install_time", install_time);
    field("af_status", af_status)("path", path)("scheme", scheme)("host", host);
}

void AttributionProvider::Describe(engine::TypeBuilder<AttributionProvider>& type) {
    type.Class<Provider>("AttributionProvider");
}

void AttributionProvider::SendEvent(const std::string& attributionEventName) {
    QM::ModuleLog::Get("AttributionProvider").Write(attributionEventName);
}
void AttributionProvider::PlayerLevelUp(int newPlayerLevel) {
    SendEvent("player_level_" + std::to_string(newPlayerLevel));
}
void AttributionProvider::PlayerTierUp(int newPlayerTier) {
    SendEvent("player_tier_" + std::to_string(newPlayerTier));
}
void AttributionProvider::BattleCountCompleted(int /*numBattlesPlayed*/) {}
void AttributionProvider::CardsCollected(int /*numCardsInInventory*/, int /*numNewCards*/, int /*maxCardsAvailable*/) {}
void AttributionProvider::ReportNumIAPsToAttribution(int /*numIAPs*/) {}
void AttributionProvider::ReportIAPPurchaseToAttribution(const std::string& /*transactionId*/,
                                                         const std::string& /*receipt*/,
                                                         const std::string& /*productID*/,
                                                         const std::string& /*priceStr*/,
                                                         const std::string& /*currency*/) {}

bool AttributionProvider::HasInviteLinks() {
    return false;
}
void AttributionProvider::GenerateUserInviteLink(const std::string& /*inviteCampaign*/,
                                                 UserInviteLinkReadyCallBack callback) {
    QM::GlobalRoutineHost::Instance()->StartRoutine(AnswerWithStoreAddress(std::move(callback)));
}
