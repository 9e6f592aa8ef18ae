/*
 * Tests web requests against a small server that runs on a thread of its own and sends fixed
 * texts. The requests are driven from the test's thread: a helper runs frames of the engine's loop
 * until a condition holds. Because the server sends its texts in order, one for each connection, a
 * test must list them in the order in which its requests and their redirects will connect.
 */
#include "services/web_request.h"

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <algorithm>
#include <thread>

#include "engine/base/reset.h"
#include "engine/device/data_folder.h"
#include "engine/time/loop.h"

namespace services {
namespace {

// Answers each connection with the next text, and then says nothing more.
class CannedServer {
public:
    explicit CannedServer(std::vector<std::string> responses) {
        // Port 0 lets the system choose a free one, which is then read back for the url.
        sockaddr_in address{AF_INET, 0, {htonl(INADDR_LOOPBACK)}, {}};
        socklen_t size = sizeof address;
        EXPECT_EQ(::bind(m_socket, reinterpret_cast<sockaddr*>(&address), size) + ::listen(m_socket, 4), 0);
        ::getsockname(m_socket, reinterpret_cast<sockaddr*>(&address), &size);
        url = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port)) + "/";
        // The texts are copied into the thread, which goes on after the constructor's parameter is
        // gone.
        m_thread = std::thread([this, responses] {
            for (const std::string& response : responses) {
                char request[4096];
                // The connection stays open until the destructor. A client that got too little
                // therefore waits for more instead of seeing the end.
                m_clients.push_back(::accept(m_socket, nullptr, nullptr));
                const ssize_t size = ::recv(m_clients.back(), request, sizeof request, 0);
                // A failed recv returns -1, which would become a huge length; it is taken as an
                // empty request.
                lastRequest.assign(request, static_cast<std::size_t>(std::max<ssize_t>(size, 0)));
                ::send(m_clients.back(), response.data(), response.size(), MSG_NOSIGNAL);
            }
        });
    }
    ~CannedServer() {
        ::shutdown(m_socket, SHUT_RDWR);
        // The sockets are closed only after the thread has ended, because it uses them and adds to
        // the list of clients.
        m_thread.join();
        for (const int client : m_clients) ::close(client);
        ::close(m_socket);
    }

    std::string url;
    std::string lastRequest;  // to be read once it is answered

private:
    int m_socket = ::socket(AF_INET, SOCK_STREAM, 0);
    std::vector<int> m_clients;
    std::thread m_thread;
};

class WebRequests : public testing::Test {
protected:
    ~WebRequests() override { engine::ResetProcess(); }

    static void Until(const std::function<bool()>& done) {
        // With a millisecond of sleep per try this gives up after a minute or somewhat more, so a
        // request that never ends fails the test instead of hanging it.
        for (int tries = 0; tries < 60'000 && !done(); ++tries) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            engine::Loop::RunFrame(0);
        }
        EXPECT_TRUE(done());
    }
    static std::shared_ptr<WebRequest> Fetch(const std::string& url, WebLimits limits = {}) {
        bool told = false;
        const auto request = WebRequest::Get(
            url, [&](const WebRequest& done) { told = done.IsDone(); }, limits);
        Until([&] { return told; });
        return request;
    }
    static std::string RedirectTo(const std::string& url) {
        return "HTTP/1.1 302 Found\r\nConnection: close\r\nContent-Length: 0\r\nLocation: " + url + "\r\n\r\n";
    }

    // Promises 8 bytes and brings 4. Adding "more" completes it, and on its own it leaves the
    // request half done.
    const std::string half = "HTTP/1.1 200 OK\r\nConnection: close\r\nContent-Length: 8\r\n\r\nhalf";
};

TEST_F(WebRequests, ReadFilesButAreNotRedirectedToThem) {
    const std::filesystem::path file = engine::DataFolder::Path() / "a.txt";
    engine::WriteFileSafely(file, "mine");
    EXPECT_EQ(Fetch("file://" + file.string())->Body(), "mine");
    EXPECT_TRUE(Fetch("file://" + file.string() + "x")->IsNetworkError());

    // The first fetch takes two connections, one for the redirect and one for the moved page. The
    // second gets the redirect to a file, which must be refused although the same file could be
    // read directly above.
    const CannedServer server({RedirectTo("/moved"), half + "more", RedirectTo("file://" + file.string())});
    EXPECT_EQ(Fetch(server.url)->Body(), "halfmore");
    EXPECT_EQ(Fetch(server.url)->Error(), "Unsupported protocol");
}

// Turning proxies off matters because a proxy would be handed the name instead of it being looked
// up here.
TEST_F(WebRequests, NameAnUnknownHostInTheWordsThatDownloadsLookFor) {
    ::setenv("no_proxy", "*", 1);
    // A name that is too long is refused without asking anybody.
    EXPECT_EQ(Fetch("http://" + std::string(70, 'x') + ".invalid/")->Error(), "Cannot resolve destination host");
}

TEST_F(WebRequests, PostWhatAPagesFormSends) {
    const CannedServer server({half + "more"});
    const auto request = WebRequest::Post(server.url, {{"type", "Scene Loaded"}, {"text", "a&b=ä"}});
    Until([&] { return request->IsDone(); });
    EXPECT_EQ(request->Body(), "halfmore");
    EXPECT_TRUE(server.lastRequest.starts_with("POST / HTTP/1.1")) << server.lastRequest;
    // A space is sent as %20 and not as a plus sign, and "ä" as its two UTF-8 bytes.
    EXPECT_TRUE(server.lastRequest.ends_with("\r\ntype=Scene%20Loaded&text=a%26b%3D%C3%A4")) << server.lastRequest;
}

TEST_F(WebRequests, GiveUpWhenNothingMoves) {
    // The empty text sends no byte, so the connection is open but silent and the limit of one idle
    // second has to end it.
    const CannedServer server({""});
    EXPECT_EQ(Fetch(server.url, {.idleSeconds = 1})->Error(), "Request timeout");
}

TEST_F(WebRequests, TellTheirProgressAndCanBeCancelled) {
    const CannedServer server({half});
    // Fails if it is ever called: a cancelled request must not report back.
    const auto request = WebRequest::Get(server.url, [](const WebRequest&) { ADD_FAILURE(); });
    // 4 of 8 bytes is exactly 0.5, and it stays there since the server sends nothing more.
    Until([&] { return request->Progress() == 0.5f; });
    request->Cancel();
    EXPECT_TRUE(request->IsDone() && request->IsNetworkError());
}

}  // namespace
}  // namespace services
