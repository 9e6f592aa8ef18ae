#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

namespace services {

// A browser's view over the game's picture. No browser is built in: this one records what it is asked, and tells of
// the loads and messages that it is given to play. By itself it loads nothing.
class WebView {
public:
    using Callback = std::function<void(const std::string&)>;

    struct Options {
        Callback onMessage{}, onError{}, onHttpError{}, onLoaded{}, onStarted{};
        bool transparent = false;
        std::string userAgent{};  // empty: the browser's own
    };

    struct Margins {
        int left = 0, top = 0, right = 0, bottom = 0;  // pixels of the device
    };

    explicit WebView(Options options) : m_options(std::move(options)) {}

    void SetMargins(Margins margins) { m_margins = margins; }
    void SetVisibility(bool visible) { m_visible = visible; }
    void LoadURL(const std::string& url);
    void EvaluateScript(std::string script) { m_scripts.push_back(std::move(script)); }
    bool CanGoBack() const { return m_history.size() > 1; }
    void GoBack();
    int Progress() const { return m_progress; }  // 0 to 100

    // --- What it was asked
    Margins GetMargins() const { return m_margins; }
    bool IsVisible() const { return m_visible; }
    const std::vector<std::string>& History() const { return m_history; }  // the page that is shown last
    const std::vector<std::string>& Scripts() const { return m_scripts; }

    // --- What a browser would report
    void PlayLoadStarted(int progress = 0);
    void PlayLoaded();
    void PlayError(const std::string& error) const { Tell(m_options.onError, error); }
    void PlayMessage(const std::string& message) const { Tell(m_options.onMessage, message); }

private:
    static void Tell(Callback callback, std::string text);

    Options m_options;
    Margins m_margins;
    bool m_visible = true;
    int m_progress = 0;
    std::vector<std::string> m_history, m_scripts;
};

}  // namespace services
