#include "game/frontend/account/news.h"

#include <set>
#include <sstream>

#include "engine/base/letter_case.h"
#include "engine/device/stored_settings.h"
#include "game/core/text/languages.h"
#include "game/frontend/account/news_feed.h"
#include "game/online/providers/property_provider.h"
#include "game/widgets/dialogs/page_dialogs.h"
#include "services/web_address.h"

namespace {

constexpr std::size_t c_mostCounted = 9;

std::set<std::string> SeenNews() {
    std::set<std::string> seen;
    std::istringstream lines(engine::StoredSettings::GetText(NewsFeedParent::c_playerPrefKey));
    for (std::string line; std::getline(lines, line);) seen.insert(line);
    return seen;
}

}  // namespace

void NewsFeedParent::Describe(engine::TypeBuilder<NewsFeedParent>& type) {
    type.Class<engine::Component>("NewsFeedParent");
    ENGINE_FIELDS(m_newsFeedButton, m_notificationRoot, m_notificationLabel);
    type.Operation("OnNewsFeedButtonClicked", &NewsFeedParent::OnNewsFeedButtonClicked);
}

std::string NewsFeedParent::WithLanguage(const std::string& address) {
    const char* const separator = address.find('?') == std::string::npos ? "?" : "&";
    return address + separator + "lang=" + engine::LowerCase(QM::Languages::GetCurrentLanguageID());
}

void NewsFeedParent::OnStarted() {
    m_hasStarted = true;
    Fetch();
}

void NewsFeedParent::OnEnabled() {
    if (m_hasStarted && !m_newsFeedButton->IsActive()) Fetch();
}

void NewsFeedParent::Fetch() {
    m_newsFeedButton->SetActive(false);
    const WebData* const web = PropertyProvider::WebData();
    if (!web || !services::IsWebAddress(web->newsFeedRssUrl)) return;
    m_request = services::WebRequest::Get(WithLanguage(web->newsFeedRssUrl),
                                          [this](const services::WebRequest& request) { OnFetched(request); },
                                          {.maxBytes = NewsFeed::c_mostBytes});
}

void NewsFeedParent::OnFetched(const services::WebRequest& request) {
    if (!request.Error().empty()) return;
    m_newNewsIDs = NewsFeed::ReadIdentities(request.Body());
    std::erase_if(m_newNewsIDs, [seen = SeenNews()](const std::string& id) { return seen.contains(id); });
    UpdateNotificationCount();
    m_newsFeedButton->SetActive(true);
}

void NewsFeedParent::UpdateNotificationCount() {
    m_notificationRoot->SetActive(!m_newNewsIDs.empty());
    m_notificationLabel->SetText(m_newNewsIDs.size() > c_mostCounted ? "9+" : std::to_string(m_newNewsIDs.size()));
}

void NewsFeedParent::OnNewsFeedButtonClicked() {
    const WebData* const web = PropertyProvider::WebData();
    if (!web) return;
    DialogDefinition_EmbeddedWebView(false, "STR_NEWS_FEED_HEADER", "STR_OK", "", WithLanguage(web->newsFeedUrl))
        .EnqueueNow();
    MarkAllSeen();
}

void NewsFeedParent::MarkAllSeen() {
    if (m_newNewsIDs.empty()) return;
    std::string seen = engine::StoredSettings::GetText(c_playerPrefKey);
    for (const std::string& id : m_newNewsIDs) seen += (seen.empty() ? "" : "\n") + id;
    engine::StoredSettings::SetText(c_playerPrefKey, seen);
    engine::StoredSettings::Save();
    m_newNewsIDs.clear();
    UpdateNotificationCount();
}

// --- The page

void UIDialog_EmbeddedWebView::Describe(engine::TypeBuilder<UIDialog_EmbeddedWebView>& type) {
    type.Class<UIDialog>("UIDialog_EmbeddedWebView");
    ENGINE_FIELDS(m_titleText, m_sampleWebView);
}

void UIDialog_EmbeddedWebView::Setup(const DialogDefinition_Base<>& definition) {
    UIDialog::Setup(definition);
    const auto* const page = dynamic_cast<const DialogDefinition_EmbeddedWebView*>(&definition);
    if (!page) return;
    PopulateText(m_titleText, Localize(page->PageTitle));
    m_url = page->Url;
}

void UIDialog_EmbeddedWebView::OnShow() {
    UIDialog::OnShow();
    if (services::IsWebAddress(m_url)) m_sampleWebView->Load(m_url);
}

void UIDialog_EmbeddedWebView::OnDismiss() {
    UIDialog::OnDismiss();
    m_sampleWebView->Unload();
}
