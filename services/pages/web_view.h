#pragma once

#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "services/pages/web_page.h"
#include "services/web_request.h"

namespace services {

// A small browser for simple pages: it fetches and reads them, and whoever owns it shows their blocks. Scripts, styles
// and pictures are left out.
class WebView {
public:
    using Callback = std::function<void(const std::string&)>;

    // Each is told the page's address, but for messages and errors.
    struct Options {
        Callback onMessage{}, onError{}, onHttpError{}, onLoaded{}, onStarted{};
        bool transparent = false;
        std::string userAgent{};  // empty: the browser's own
    };

    struct Margins {
        int left = 0, top = 0, right = 0, bottom = 0;  // pixels of the device
    };

    // How a page asks the game to open an address outside.
    static constexpr const char* c_openExternal = "openExternal:";

    explicit WebView(Options options) : m_options(std::move(options)) {}

    void SetMargins(Margins margins) { m_margins = margins; }
    Margins GetMargins() const { return m_margins; }
    void SetVisibility(bool visible) { m_visible = visible; }
    bool IsVisible() const { return m_visible; }

    void LoadURL(const std::string& url);  // "http:" and "https:" only
    void EvaluateScript(const std::string& /*script*/) {}
    bool CanGoBack() const { return m_history.size() > 1; }
    void GoBack();
    int Progress() const;  // 0 to 100

    const std::vector<PageBlock>& Page() const { return m_page; }          // of the loaded page
    const std::vector<std::string>& History() const { return m_history; }  // the page that is shown last
    void Follow(const PageBlock& link);                                    // within the site here, else by a message

private:
    static void Tell(Callback callback, std::string text);
    void Fetch();
    void OnFetched(const WebRequest& request);

    Options m_options;
    Margins m_margins;
    bool m_visible = true;
    std::vector<std::string> m_history;
    std::shared_ptr<WebRequest> m_request;
    std::vector<PageBlock> m_page;
};

}  // namespace services
