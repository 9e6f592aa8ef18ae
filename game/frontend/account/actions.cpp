/*
 * Carries out what menu buttons ask for: opens outside addresses, shows legal pages and help in
 * dialogs, and starts a mail to support. Describe publishes the methods as named operations and
 * the outside addresses as fields, so both can be used from content. The longest path is help:
 * Trigger_FAQ shows the page, closing it runs OfferSupport, and the right choice there leads to
 * WriteToSupport. Nothing is remembered between two calls.
 */
#include "game/frontend/account/actions.h"

#include "engine/device/device.h"
#include "game/appflow/bundles/rules/bundle_contents.h"
#include "game/core/data/version_number.h"
#include "game/core/settings/settings.h"
#include "game/frontend/account/news.h"
#include "game/online/providers/client_compatibility_provider.h"
#include "game/online/providers/property_provider.h"
#include "game/online/session/game_server_backend.h"
#include "game/platform/model/rating.h"
#include "game/ui/screens/screen_manager.h"
#include "game/ui/standard_dialogs/general.h"
#include "game/widgets/dialogs/feed_dialogs.h"
#include "game/widgets/dialogs/page_dialogs.h"
#include "services/address_opener.h"
#include "services/signed_address.h"

namespace {

// Takes a path such as legal/privacy-policy.html, not a full address; the download method passed
// along tells the dialog where to get it.
void ShowLegalPage(const std::string& title, const std::string& page) {
    DialogDefinition_GDPRWebView(false, title, "STR_OK", "", page, GDPRDownloadMethod::S3).EnqueueNow();
}

// Gives plain text with real line breaks; WriteToSupport escapes it as a whole. The line breaks at
// the start leave room for the player's own words above the details.
std::string SupportMailBody() {
    const BundleContents* const bundles = BundleContents::Instance();
    // Without bundle contents this stays empty, and so does a missing time stamp; both read
    // "Unknown" in the mail.
    const std::string bundlesBuilt = bundles ? bundles->TimeStamp() : "";
    const std::string subVersions = ClientCompatibilityProvider::Instance()->GetMatchmakingVersionString(true) +
                                    "\nBuilt: " + QM::Settings::Instance().BundleVersion +
                                    ", Bundles Built: " + (bundlesBuilt.empty() ? "Unknown" : bundlesBuilt);
    const engine::Device& device = engine::Device::Current();
    return "\n\n\nVersion:" + QM::VersionNumber::GetCurrentVersionNumberStr() + " - SubVersions: " + subVersions +
           "\nPID:" + GameServerBackend::Instance()->UserId() + "\nDevice ID:" + device.model +
           "\nOS:" + device.operatingSystem;
}

void WriteToSupport() {
    // Each part is escaped by itself before joining, since "?", "&" and "=" separate the parts of
    // a mailto address. An unescaped "&" in the game's name, say, would cut the subject short
    // there and begin another field.
    const auto escaped = [](const std::string& text) { return services::EscapeForAddress(text, "-._~"); };
    const QM::Settings& settings = QM::Settings::Instance();
    services::AddressOpener::Open("mailto:" + escaped(settings.CustomerSupportEmail) +
                                  "?subject=" + escaped(settings.GameName) + "&body=" + escaped(SupportMailBody()));
}

// The way the help page was closed is ignored, so the question follows however that dialog ended.
void OfferSupport(const DialogChoice& /*howHelpWasClosed*/) {
    DialogDefinition_General(false, "STR_FAQ_QUESTIONS_ANSWERED_TITLE", "", "STR_FAQ_QUESTIONS_ANSWERED_BODY", "STR_NO",
                             "STR_YES", false)
        .EnqueueNow([](const DialogChoice& choice) {
            // Only button0 starts the mail; another choice ends the matter here.
            if (choice == "button0") WriteToSupport();
        });
}

}  // namespace

void UIActions::Describe(engine::TypeBuilder<UIActions>& type) {
    type.Class<engine::Asset>("UIActions");
    ENGINE_FIELDS(m_quillmossURL, m_partnerURL, m_cinderfallURL, m_cinderfallDiscordURL, m_retailStoreURL,
                  m_retailPromoItemURL);
    // The string is the name by which content finds the method, so it has to stay as it is even
    // when the C++ method is renamed.
    type.Operation("Trigger_OpenQMwebsite", &UIActions::Trigger_OpenQMwebsite);
    type.Operation("Trigger_OpenPartnerWebsite", &UIActions::Trigger_OpenPartnerWebsite);
    type.Operation("Trigger_OpenCFwebsite", &UIActions::Trigger_OpenCFwebsite);
    type.Operation("Trigger_OpenCFDiscord", &UIActions::Trigger_OpenCFDiscord);
    type.Operation("Trigger_OpenRetailWebsite", &UIActions::Trigger_OpenRetailWebsite);
    type.Operation("Trigger_OpenRetailPromoItemWebsite", &UIActions::Trigger_OpenRetailPromoItemWebsite);
    type.Operation("Trigger_RateUs", &UIActions::Trigger_RateUs);
    type.Operation("Trigger_PrivacyPolicy", &UIActions::Trigger_PrivacyPolicy);
    type.Operation("Trigger_TermsOfUse", &UIActions::Trigger_TermsOfUse);
    type.Operation("Trigger_FAQ", &UIActions::Trigger_FAQ);
    type.Operation("ShowPlayerFeed", &UIActions::ShowPlayerFeed);
    type.Operation("ShowGlobalLeaderboard", &UIActions::ShowGlobalLeaderboard);
    type.Operation("ShowEventsDebugDialog", &UIActions::ShowEventsDebugDialog);
}

void UIActions::Trigger_OpenQMwebsite() {
    services::AddressOpener::Open(m_quillmossURL);
}

void UIActions::Trigger_OpenPartnerWebsite() {
    services::AddressOpener::Open(m_partnerURL);
}

void UIActions::Trigger_OpenCFwebsite() {
    services::AddressOpener::Open(m_cinderfallURL);
}

void UIActions::Trigger_OpenCFDiscord() {
    services::AddressOpener::Open(m_cinderfallDiscordURL);
}

void UIActions::Trigger_OpenRetailWebsite() {
    services::AddressOpener::Open(m_retailStoreURL);
}

void UIActions::Trigger_OpenRetailPromoItemWebsite() {
    services::AddressOpener::Open(m_retailPromoItemURL);
}

void UIActions::Trigger_RateUs() {
    Rating::GoToReviewPage();
}

void UIActions::Trigger_PrivacyPolicy() {
    ShowLegalPage("STR_GDPR_PRIVACY_POLICY_TITLE", "legal/privacy-policy.html");
}

void UIActions::Trigger_TermsOfUse() {
    ShowLegalPage("STR_GDPR_TERMS_OF_USE_TITLE", "legal/terms-of-service.html");
}

void UIActions::Trigger_FAQ() {
    const WebData* const web = PropertyProvider::WebData();
    // Web data can be absent, or present with an empty address. In both cases the address from the
    // settings is used instead, and that one is opened as it stands, without WithLanguage.
    const bool isServed = web && !web->helpUrl.empty();
    const std::string page = isServed ? NewsFeedParent::WithLanguage(web->helpUrl) : QM::Settings::Instance().FAQURL;
    // OfferSupport goes along as the callback, so the question about support comes after this
    // dialog and not on top of it.
    DialogDefinition_EmbeddedWebView(false, "STR_FAQ_BUTTON_LABEL", "STR_OK", "", page).EnqueueNow(&OfferSupport);
}

void UIActions::ShowPlayerFeed() {
    // Returns without a word to the player. The feed is asked for by user id, which is read only
    // after this check.
    if (!ClientCompatibilityProvider::IsAuthenticatedAndCompatible()) return;
    DialogDefinition_PlayerFeed(GameServerBackend::Instance()->UserId()).EnqueueNow();
}

void UIActions::ShowGlobalLeaderboard() {
    // Does nothing while there is no screen manager.
    if (ScreenManager::Instance()) ScreenManager::Instance()->Show("GlobalLeaderboardScreen");
}

void UIActions::ShowEventsDebugDialog() {
    DialogDefinition_EventsDebug().EnqueueNow();
}
