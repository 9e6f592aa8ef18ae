/*
 * Keeps a history of addresses and the blocks of the page at its end. LoadURL and GoBack change
 * the history and call Fetch, which starts a request; OnFetched reads the answer into m_page. Tell
 * comes last on each path, as the view may be gone after it.
 */
#include "services/pages/web_view.h"

#include "services/pages/html.h"
#include "services/web_address.h"

namespace services {
namespace {

// A request would read files as well.
bool IsOfTheWeb(const std::string& url) {
    const std::optional<WebAddress> address = WebAddress::Parse(url);
    return address && (address->scheme == "http" || address->scheme == "https");
}

}  // namespace

// With copies: a callback may end the view.
void WebView::Tell(Callback callback, std::string text) {
    if (callback) callback(text);
}

void WebView::LoadURL(const std::string& url) {
    // Copied before Fetch clears m_page, which may own the link that url belongs to. The address
    // stays in the history even if it fails to load.
    m_history.push_back(url);
    Fetch();
}

void WebView::GoBack() {
    if (!CanGoBack()) return;
    m_history.pop_back();
    Fetch();
}

void WebView::Follow(const PageBlock& link) {
    if (link.isSameSite) return LoadURL(link.address);
    Tell(m_options.onMessage, c_openExternal + link.address);
}

int WebView::Progress() const {
    return m_request ? static_cast<int>(m_request->Progress() * 100) : 0;
}

void WebView::Fetch() {
    m_page.clear();
    // Brings Progress back to 0 if the address is refused below.
    m_request = nullptr;
    if (!IsOfTheWeb(m_history.back())) return Tell(m_options.onError, "no web page");
    m_request = WebRequest::Get(m_history.back(), [this](const WebRequest& request) { OnFetched(request); },
                                {.maxBytes = c_largestPage});
    Tell(m_options.onStarted, m_history.back());
}

void WebView::OnFetched(const WebRequest& request) {
    // Asked first, or an HTTP error with a text would go to onError.
    if (request.IsHttpError()) return Tell(m_options.onHttpError, request.Error());
    if (!request.Error().empty()) return Tell(m_options.onError, request.Error());
    std::optional<std::vector<PageBlock>> page = ReadWebPage(request.Body(), m_history.back());
    if (!page) return Tell(m_options.onError, "the page can't be read");
    m_page = std::move(*page);
    Tell(m_options.onLoaded, m_history.back());
}

}  // namespace services
