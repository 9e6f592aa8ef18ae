#include "services/web_view.h"

namespace services {

// With copies: a callback may end the view.
void WebView::Tell(Callback callback, std::string text) {
    if (callback) callback(text);
}

void WebView::LoadURL(const std::string& url) {
    m_history.push_back(url);
    m_progress = 0;
}

void WebView::GoBack() {
    if (CanGoBack()) m_history.pop_back();
}

void WebView::PlayLoadStarted(int progress) {
    m_progress = progress;
    if (!m_history.empty()) Tell(m_options.onStarted, m_history.back());
}

void WebView::PlayLoaded() {
    m_progress = 100;
    if (!m_history.empty()) Tell(m_options.onLoaded, m_history.back());
}

}  // namespace services
