#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace services {

// The files of the client's own server lie here; no socket is opened for them.
inline constexpr std::string_view c_localFileAddress = "http://local.invalid/";

struct WebLimits {
    std::uint64_t maxBytes = 16 * 1024 * 1024;
    int idleSeconds = 30;  // for which nothing may move
};

// What a transfer came to.
struct WebResponse {
    int code = 0;  // 0 when no web server answered, and for `file:`
    std::string body;
    std::string networkError;  // empty when the whole answer came
};

// One GET, HEAD or POST of an `http:`, `https:` or `file:` address. It is done in the Callbacks step of a later frame,
// and stops when its last holder lets go of it.
class WebRequest {
public:
    using Callback = std::function<void(const WebRequest&)>;
    static constexpr const char* c_untrusted = "The server's certificate is not trusted";  // an Error()
    [[nodiscard]] static std::shared_ptr<WebRequest> Get(std::string url, Callback onDone = {}, WebLimits limits = {});
    // Whether that address answers, without its body.
    [[nodiscard]] static std::shared_ptr<WebRequest> Head(std::string url, Callback onDone = {}, WebLimits limits = {});
    // What a page's form sends: names and values.
    using Form = std::vector<std::pair<std::string, std::string>>;
    [[nodiscard]] static std::shared_ptr<WebRequest> Post(std::string url, const Form& form, Callback onDone = {},
                                                          WebLimits limits = {});
    ~WebRequest();

    // Done at once, with a network error; the callback is not called.
    void Cancel();

    const std::string& Url() const { return m_url; }
    bool IsDone() const { return m_done; }
    float Progress() const;  // 0 to 1
    std::uint64_t DownloadedBytes() const;
    int ResponseCode() const { return m_response.code; }
    const std::string& Body() const { return m_response.body; }
    bool IsNetworkError() const { return !m_response.networkError.empty(); }
    bool IsHttpError() const { return !IsNetworkError() && m_response.code >= 400; }
    std::string Error() const;  // empty for none

    // Beside the machine's certificates, those of this file are trusted. Until a process reset.
    static void TrustAlso(std::filesystem::path certificate);
    // Who answers below c_localFileAddress, given the path from its "/" on; a form stands behind a "?". Until a process
    // reset. Tells who did so before.
    using LocalServer = std::function<WebResponse(std::string_view target)>;
    static LocalServer ServeLocally(LocalServer server);

private:
    struct Transfer;
    class Worker;
    WebRequest(std::string url, Callback onDone);
    static std::shared_ptr<WebRequest> Begin(std::string url, Callback onDone, WebLimits limits, bool wantsBody,
                                             std::optional<std::string> form = {});
    void Finish(WebResponse response);

    std::string m_url;
    Callback m_onDone;
    std::shared_ptr<Transfer> m_transfer;  // shared with the thread that does the work
    WebResponse m_response;
    bool m_done = false;
};

}  // namespace services
