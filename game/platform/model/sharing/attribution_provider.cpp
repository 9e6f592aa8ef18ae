/*
 * Links the game to the install attribution service: it starts the service, collects what that
 * tells about the installation, reports milestones and purchases, and creates invitation links.
 * Start passes the keys and the player's id; PerformOperation then picks up the conversion data
 * and the opening link, which stay in process-wide state that the static getters read. Milestones
 * go through SendEvent, which drops them on test devices. An invitation link is awaited by the
 * service's callback and a timer together, and whichever comes first answers.
 */
#include "game/platform/model/sharing/attribution_provider.h"

#include <algorithm>
#include <array>
#include <utility>

#include "engine/base/letter_case.h"
#include "engine/base/process_state.h"
#include "engine/device/device.h"
#include "game/core/services/global_routine_host.h"
#include "game/core/settings/settings.h"
#include "game/online/session/game_server_backend.h"
#include "game/platform/privacy/compliance.h"
#include "services/install_attribution.h"

namespace {

using services::InstallAttribution;

// An empty optional means not known yet. For isQADevice this sets "not checked" apart from a
// checked false.
struct Attribution {
    std::optional<AppConversionData> conversion;
    std::optional<DeepLinkInfo> deepLink;
    std::optional<bool> isQADevice;
};

Attribution& ThisRun() {
    return engine::ProcessState<Attribution>();
}

// The first record that can be read stays for good. Empty or unparsable text leaves the optional
// empty, so a later call tries again.
template <class Record>
void KeepOnce(std::optional<Record>& kept, const std::string& json) {
    if (kept || json.empty()) return;
    if (const std::optional<services::Json> received = services::Json::Parse(json))
        kept = TryReadRecord<Record>(*received);
}

// --- Invitations

using Answer = std::shared_ptr<AttributionProvider::UserInviteLinkReadyCallBack>;

// The callback is emptied before it is called, so a second caller, even one from inside the
// callback, finds nothing and does nothing.
void GiveOnce(const Answer& answer, const std::string& link) {
    if (const auto callback = std::exchange(*answer, nullptr)) callback(link);
}

// The answer is taken by value because the routine outlives the call that starts it, and a
// reference would dangle after the first wait. Even with 0 seconds it waits one frame, so the
// caller has returned before this route answers.
engine::Routine GiveStoreAddressAfter(Answer answer, float seconds) {
    co_await engine::NextFrame{};
    if (seconds > 0) co_await engine::RealSeconds{seconds};
    GiveOnce(answer, QM::Settings::Instance().StoreURL());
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

// --- The service

bool AttributionProvider::ShouldRun() const {
    return Compliance::GDPRAccepted() && GameServerBackend::IsSignedIn();
}

// Needs a living backend instance for the player's id, which is why ShouldRun also asks for the
// sign-in.
void AttributionProvider::BeginPerformOperation() {
    const QM::Settings& settings = QM::Settings::Instance();
    InstallAttribution::Get().Start({.developerKey = settings.AttributionKey,
                                     .applicationId = settings.AttributionAndroidAppID,
                                     .inviteTemplateId = settings.AttributionOneLinkID,
                                     .playerId = GameServerBackend::Instance()->UserId()});
}

// May run repeatedly: each part is kept on its own as soon as it arrives, and later texts are
// ignored.
void AttributionProvider::PerformOperation() {
    KeepOnce(ThisRun().conversion, InstallAttribution::Get().ConversionData());
    KeepOnce(ThisRun().deepLink, InstallAttribution::Get().OpenAttribution());
}

std::optional<AppConversionData> AttributionProvider::GetAppConversionData() {
    return ThisRun().conversion;
}
std::optional<DeepLinkInfo> AttributionProvider::GetDeepLinkInfo() {
    return ThisRun().deepLink;
}

// The device name is examined at the first call only; later calls return the stored answer.
bool AttributionProvider::IsQADevice() {
    std::optional<bool>& known = ThisRun().isQADevice;
    if (!known) {
        const std::string name = engine::LowerCase(engine::Device::Current().name);
        // The name is in lower case by now, so these markers must be too. A device named "My
        // Test-Phone 2" matches "test-phone".
        known = std::ranges::any_of(std::array{"qm-mob", "test-phone", "test-tablet"},
                                    [&](const char* marker) { return name.find(marker) != name.npos; });
    }
    return *known;
}

// --- Milestones

void AttributionProvider::SendEvent(const std::string& attributionEventName) {
    if (!IsQADevice()) InstallAttribution::Get().SendEvent(attributionEventName, {});
}

// Below 150 only the listed counts are sent, from 150 on every multiple of 50. So 20, 100, 150 and
// 200 are sent, while 0, 30 and 120 are not.
void AttributionProvider::BattleCountCompleted(int numBattlesPlayed) {
    constexpr std::array c_milestones = {1, 2, 3, 5, 10, 15, 20, 50, 100};
    constexpr int c_everyFrom = 150, c_every = 50;
    const bool counts = numBattlesPlayed >= c_everyFrom ? numBattlesPlayed % c_every == 0
                                                        : std::ranges::count(c_milestones, numBattlesPlayed) > 0;
    if (counts) SendEvent("completed_battle_" + std::to_string(numBattlesPlayed));
}

void AttributionProvider::CardsCollected(int numCardsInInventory, int numNewCards, int maxCardsAvailable) {
    // A full collection sends its own event and returns, so the smaller milestones passed by the
    // same gain are not sent.
    if (numCardsInInventory >= maxCardsAvailable)
        return SendEvent("cards_collected_all_" + std::to_string(numCardsInInventory));
    // A milestone is sent when it lies above the count before the gain and not above the present
    // one. With 17 cards of which 6 are new, the count went from 11 to 17, so both 12 and 16 are
    // sent and 20 is not. Without new cards nothing is sent.
    for (const int milestone : {12, 16, 20, 24}) {
        if (numCardsInInventory - numNewCards < milestone && milestone <= numCardsInInventory)
            SendEvent("cards_collected_" + std::to_string(milestone));
    }
}

void AttributionProvider::PlayerLevelUp(int newPlayerLevel) {
    SendEvent("player_level_" + std::to_string(newPlayerLevel));
}
void AttributionProvider::PlayerTierUp(int newPlayerTier) {
    SendEvent("player_tier_" + std::to_string(newPlayerTier));
}

void AttributionProvider::ReportNumIAPsToAttribution(int numIAPs) {
    // Counts up to 5 and exactly 10 are sent; 6 to 9 and all above 10 are not.
    if (numIAPs <= 5 || numIAPs == 10) SendEvent("iap_count_" + std::to_string(numIAPs));
}

void AttributionProvider::ReportIAPPurchaseToAttribution(const std::string& /*transactionId*/,
                                                         const std::string& receipt, const std::string& productID,
                                                         const std::string& priceStr, const std::string& currency) {
    // Checked here because this method calls the service directly and so misses the check in
    // SendEvent.
    if (IsQADevice()) return;
    // An empty text becomes "?", so each parameter reaches the service with some content. The
    // event name takes the product id unchanged.
    const auto known = [](const std::string& text) { return text.empty() ? std::string("?") : text; };
    InstallAttribution::Get().SendEvent("af_purchase_" + productID, {{"af_revenue", known(priceStr)},
                                                                     {"af_currency", known(currency)},
                                                                     {"af_quantity", "1"},
                                                                     {"af_content_id", known(productID)},
                                                                     {"af_receipt_id", known(receipt)}});
}

// --- Invitations

bool AttributionProvider::HasInviteLinks() {
    return InstallAttribution::Get().HasInviteLinks();
}

void AttributionProvider::GenerateUserInviteLink(const std::string& inviteCampaign,
                                                 UserInviteLinkReadyCallBack callback) {
    constexpr float c_patience = 10;
    // Shared by the timer and the service's callback, so that either can see that the other has
    // already answered.
    const auto answer = std::make_shared<UserInviteLinkReadyCallBack>(std::move(callback));
    // Started before the check below, so the caller gets the store's address even where links are
    // not supported: after one frame then, otherwise after one frame and 10 seconds.
    QM::GlobalRoutineHost::Instance()->StartRoutine(GiveStoreAddressAfter(answer, HasInviteLinks() ? c_patience : 0));
    if (!HasInviteLinks()) return;

    InstallAttribution::Values parameters = {{"channel", "CinderfallApp"}, {"campaign", inviteCampaign}};
    // The player's id is optional: without a backend instance or an id, the link is requested
    // without customerID.
    const std::string userId = GameServerBackend::IsInstanceValid() ? GameServerBackend::Instance()->UserId() : "";
    if (!userId.empty()) parameters["customerID"] = userId;
    // A link that comes after the timer has answered is dropped by GiveOnce; a missing one turns
    // into the store's address.
    InstallAttribution::Get().GenerateInviteLink(parameters, [answer](const std::optional<std::string>& link) {
        GiveOnce(answer, link.value_or(QM::Settings::Instance().StoreURL()));
    });
}
