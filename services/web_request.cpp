#include "services/web_request.h"

#include <curl/curl.h>

#include <algorithm>
#include <atomic>
#include <cctype>
#include <map>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

#include "engine/base/process_state.h"
#include "engine/time/loop.h"
#include "services/web_address.h"

namespace services {
namespace {

constexpr const char* c_unknownHost = "Cannot resolve destination host";
constexpr const char* c_tooLarge = "Response too large";

struct WebSettings {
    std::filesystem::path trusted;
    std::function<WebResponse(std::string_view)> localServer;
};

WebResponse LocalResponse(const std::string& url, const WebLimits& limits, bool wantsBody) {
    const auto& server = engine::ProcessState<WebSettings>().localServer;
    if (!server) return {0, {}, c_unknownHost};
    WebResponse response = server(std::string_view(url).substr(c_localFileAddress.size() - 1));
    if (!wantsBody) response.body.clear();
    if (response.body.size() > limits.maxBytes) response.networkError = c_tooLarge;
    return response;
}

std::string TransferError(CURLcode result) {
    switch (result) {
        case CURLE_OK:
            return {};
        case CURLE_COULDNT_RESOLVE_HOST:
            return c_unknownHost;
        case CURLE_COULDNT_CONNECT:
            return "Cannot connect to destination host";
        case CURLE_OPERATION_TIMEDOUT:
            return "Request timeout";
        case CURLE_PEER_FAILED_VERIFICATION:
            return WebRequest::c_untrusted;
        case CURLE_WRITE_ERROR:
            return c_tooLarge;
        default:
            return curl_easy_strerror(result);
    }
}

// As a page's form writes it: all but letters, digits and a few signs as "%2F".
std::string FormText(std::string_view text) {
    constexpr std::string_view c_digits = "0123456789ABCDEF", c_plain = "-_.~";
    std::string written;
    for (const char character : text) {
        const auto byte = static_cast<unsigned char>(character);
        if (byte < 0x80 && (std::isalnum(byte) || c_plain.find(character) != c_plain.npos)) {
            written += character;
        } else {
            written += {'%', c_digits[byte >> 4], c_digits[byte & 15]};
        }
    }
    return written;
}

}  // namespace

struct WebRequest::Transfer {
    std::string url;
    WebLimits limits;
    bool wantsBody = true;
    std::optional<std::string> form;  // it is posted
    std::string trusted;
    std::weak_ptr<WebRequest> request;
    std::string body;  // the worker's alone
    std::atomic<std::uint64_t> received = 0;
    std::atomic<std::uint64_t> expected = 0;
    std::atomic<bool> cancelled = false;
};

// The one thread that moves all transfers, started by the first.
class WebRequest::Worker {
public:
    static void Add(std::shared_ptr<Transfer> transfer) {
        static Worker worker;
        const std::lock_guard lock(worker.m_mutex);
        worker.m_new.push_back(std::move(transfer));
        curl_multi_wakeup(worker.m_all);
    }

private:
    Worker() {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        m_all = curl_multi_init();
        m_thread = std::thread([this] { Run(); });
    }
    ~Worker() {
        m_stop = true;
        curl_multi_wakeup(m_all);
        m_thread.join();
        while (!m_running.empty()) Remove(m_running.begin()->first);
        curl_multi_cleanup(m_all);
    }

    void Run() {
        while (!m_stop) {
            for (auto& transfer : TakeNew()) Begin(std::move(transfer));
            int count = 0;
            curl_multi_perform(m_all, &count);
            while (const CURLMsg* done = curl_multi_info_read(m_all, &count)) End(done->easy_handle, done->data.result);
            curl_multi_poll(m_all, nullptr, 0, m_running.empty() ? 60'000 : 200, nullptr);
        }
    }

    std::vector<std::shared_ptr<Transfer>> TakeNew() {
        const std::lock_guard lock(m_mutex);
        return std::exchange(m_new, {});
    }

    void Begin(std::shared_ptr<Transfer> transfer) {
        CURL* handle = curl_easy_init();
        const long idleSeconds = transfer->limits.idleSeconds;
        curl_easy_setopt(handle, CURLOPT_URL, transfer->url.c_str());
        curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https,file");
        curl_easy_setopt(handle, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
        curl_easy_setopt(handle, CURLOPT_NOBODY, transfer->wantsBody ? 0L : 1L);
        if (transfer->form) curl_easy_setopt(handle, CURLOPT_COPYPOSTFIELDS, transfer->form->c_str());
        curl_easy_setopt(handle, CURLOPT_FOLLOWLOCATION, 1L);
        curl_easy_setopt(handle, CURLOPT_MAXREDIRS, 8L);
        curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
        curl_easy_setopt(handle, CURLOPT_QUICK_EXIT, 1L);  // no waiting for a name server that doesn't answer
        curl_easy_setopt(handle, CURLOPT_CONNECTTIMEOUT, idleSeconds);
        curl_easy_setopt(handle, CURLOPT_LOW_SPEED_LIMIT, 1L);
        curl_easy_setopt(handle, CURLOPT_LOW_SPEED_TIME, idleSeconds);
        curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, &OnBytes);
        curl_easy_setopt(handle, CURLOPT_WRITEDATA, transfer.get());
        curl_easy_setopt(handle, CURLOPT_XFERINFOFUNCTION, &OnProgress);
        curl_easy_setopt(handle, CURLOPT_XFERINFODATA, transfer.get());
        curl_easy_setopt(handle, CURLOPT_NOPROGRESS, 0L);
        // This replaces the machine's bundle file only: its folder of certificates still counts.
        if (!transfer->trusted.empty()) curl_easy_setopt(handle, CURLOPT_CAINFO, transfer->trusted.c_str());
        const std::optional<WebAddress> address = WebAddress::Parse(transfer->url);
        if (address && address->IsLoopback()) curl_easy_setopt(handle, CURLOPT_PROXY, "");
        m_running[handle] = std::move(transfer);
        curl_multi_add_handle(m_all, handle);
    }

    static size_t OnBytes(char* bytes, size_t, size_t count, void* user) {
        Transfer& transfer = *static_cast<Transfer*>(user);
        if (transfer.body.size() + count > transfer.limits.maxBytes) return 0;
        transfer.received = transfer.body.append(bytes, count).size();
        return count;
    }

    static int OnProgress(void* user, curl_off_t expected, curl_off_t, curl_off_t, curl_off_t) {
        Transfer& transfer = *static_cast<Transfer*>(user);
        transfer.expected = static_cast<std::uint64_t>(expected);
        return transfer.cancelled;
    }

    void End(CURL* handle, CURLcode result) {
        long code = 0;
        curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &code);
        engine::Loop::Deliver([transfer = m_running[handle], code, result] {
            const auto request = transfer->request.lock();
            if (request) request->Finish({static_cast<int>(code), std::move(transfer->body), TransferError(result)});
        });
        Remove(handle);
    }

    void Remove(CURL* handle) {
        curl_multi_remove_handle(m_all, handle);
        curl_easy_cleanup(handle);
        m_running.erase(handle);
    }

    CURLM* m_all = nullptr;
    std::map<CURL*, std::shared_ptr<Transfer>> m_running;
    std::mutex m_mutex;
    std::vector<std::shared_ptr<Transfer>> m_new;
    std::atomic<bool> m_stop = false;
    std::thread m_thread;
};

WebRequest::WebRequest(std::string url, Callback onDone)
    : m_url(std::move(url)), m_onDone(std::move(onDone)), m_transfer(std::make_shared<Transfer>()) {}

WebRequest::~WebRequest() {
    m_transfer->cancelled = true;
}

std::shared_ptr<WebRequest> WebRequest::Get(std::string url, Callback onDone, WebLimits limits) {
    return Begin(std::move(url), std::move(onDone), limits, true);
}

std::shared_ptr<WebRequest> WebRequest::Head(std::string url, Callback onDone, WebLimits limits) {
    return Begin(std::move(url), std::move(onDone), limits, false);
}

std::shared_ptr<WebRequest> WebRequest::Post(std::string url, const Form& form, Callback onDone, WebLimits limits) {
    std::string text;
    for (const auto& [name, value] : form) {
        text += (text.empty() ? "" : "&") + FormText(name) + "=" + FormText(value);
    }
    if (url.starts_with(c_localFileAddress)) return Begin(url + "?" + text, std::move(onDone), limits, true);
    return Begin(std::move(url), std::move(onDone), limits, true, std::move(text));
}

std::shared_ptr<WebRequest> WebRequest::Begin(std::string url, Callback onDone, WebLimits limits, bool wantsBody,
                                              std::optional<std::string> form) {
    std::shared_ptr<WebRequest> request(new WebRequest(std::move(url), std::move(onDone)));
    if (request->m_url.starts_with(c_localFileAddress)) {
        engine::Loop::Deliver([weak = std::weak_ptr(request), limits, wantsBody] {
            if (const auto held = weak.lock()) held->Finish(LocalResponse(held->m_url, limits, wantsBody));
        });
        return request;
    }
    Transfer& transfer = *request->m_transfer;
    transfer.url = request->m_url;
    transfer.limits = limits;
    transfer.wantsBody = wantsBody;
    transfer.form = std::move(form);
    transfer.trusted = engine::ProcessState<WebSettings>().trusted;
    transfer.request = request;
    Worker::Add(request->m_transfer);
    return request;
}

void WebRequest::Cancel() {
    m_transfer->cancelled = true;
    m_onDone = {};
    Finish({0, {}, "Request aborted"});
}

void WebRequest::Finish(WebResponse response) {
    if (std::exchange(m_done, true)) return;
    m_response = std::move(response);
    if (IsNetworkError()) m_response.body.clear();
    if (const Callback onDone = std::exchange(m_onDone, {})) onDone(*this);
}

float WebRequest::Progress() const {
    if (m_done) return 1;
    const std::uint64_t expected = m_transfer->expected;
    return expected == 0 ? 0 : std::min(1.0f, float(m_transfer->received) / float(expected));
}

std::uint64_t WebRequest::DownloadedBytes() const {
    return m_done ? m_response.body.size() : m_transfer->received.load();
}

std::string WebRequest::Error() const {
    return IsHttpError() ? "HTTP/1.1 " + std::to_string(m_response.code) : m_response.networkError;
}

void WebRequest::TrustAlso(std::filesystem::path certificate) {
    engine::ProcessState<WebSettings>().trusted = std::move(certificate);
}

WebRequest::LocalServer WebRequest::ServeLocally(LocalServer server) {
    return std::exchange(engine::ProcessState<WebSettings>().localServer, std::move(server));
}

}  // namespace services
