#pragma once

#include <gtest/gtest.h>
#include <openssl/pem.h>
#include <openssl/x509.h>

#include <list>
#include <thread>

#include "engine/base/error.h"
#include "engine/base/reset.h"
#include "engine/device/data_folder.h"
#include "engine/time/loop.h"
#include "server/host/own_server.h"
#include "server/levers.h"
#include "server/network/network_server.h"
#include "services/backend/real_time_client.h"
#include "services/web_request.h"

namespace server {

enum class Way { InProcess, Loopback, LoopbackWithTls };

// A new key, and a certificate that it has signed itself.
inline void WriteCertificate(const std::filesystem::path& file, const std::filesystem::path& keyFile, const char* host,
                             long secondsLeft = 86400) {
    const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key(EVP_EC_gen("P-256"), EVP_PKEY_free);
    const std::unique_ptr<X509, decltype(&X509_free)> certificate(X509_new(), X509_free);
    X509_NAME* name = X509_get_subject_name(certificate.get());
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>(host), -1, -1, 0);
    X509_set_issuer_name(certificate.get(), name);
    X509_gmtime_adj(X509_getm_notBefore(certificate.get()), -3600);
    X509_gmtime_adj(X509_getm_notAfter(certificate.get()), secondsLeft);
    X509_set_pubkey(certificate.get(), key.get());
    X509_sign(certificate.get(), key.get(), EVP_sha256());
    using File = std::unique_ptr<BIO, decltype(&BIO_free)>;
    PEM_write_bio_X509(File(BIO_new_file(file.c_str(), "w"), BIO_free).get(), certificate.get());
    PEM_write_bio_PrivateKey(File(BIO_new_file(keyFile.c_str(), "w"), BIO_free).get(), key.get(), nullptr, nullptr, 0,
                             nullptr, nullptr);
}

// A server and its clients. Sockets take what real time they need: the game's time moves only in Pass.
class TestBackend : public testing::Test {
protected:
    using Answer = services::BackendAnswer;
    using Client = services::BackendClient;
    using Json = services::Json;
    using Request = services::BackendRequest;
    static constexpr std::chrono::minutes c_patience{2};

    TestBackend() {
        host.server.database = folder / "server.db";
        network.port = 0;
        network.handshakeTime = network.lostAfter = sockets.lostAfter = c_patience;
    }
    ~TestBackend() override {
        listener.reset();
        clients.clear();
        transport.reset();
        own.reset();
        engine::ResetProcess();
    }

    void StartServer(Way way) {
        if (way == Way::InProcess) {
            transport = own = OwnServer::Start(host);
            return;
        }
        if (way == Way::LoopbackWithTls) {
            network.certificate = sockets.trustedCertificate = folder / "certificate.pem";
            network.privateKey = folder / "key.pem";
            WriteCertificate(network.certificate, network.privateKey, "localhost");
            services::WebRequest::TrustAlso(network.certificate);
        }
        listener = std::make_unique<NetworkServer>(host, network);
        network.port = listener->Port();
        const std::string scheme = way == Way::Loopback ? "http" : "https";
        transport = services::MakeSocketTransport(scheme + "://localhost:" + std::to_string(network.port), sockets);
    }

    Levers& TheLevers() { return (own ? own->GetServer() : listener->GetHost().server).TestLevers(); }
    Relay& TheRelay() { return own ? own->GetRelay() : listener->GetHost().relay; }
    Files& TheFiles() { return own ? own->GetFiles() : listener->GetHost().files; }
    size_t Seen(std::string_view key) {
        return std::ranges::count(TheLevers().RequestsSeen(), key, &Levers::SeenRequest::key);
    }

    // A client of the same name finds the secrets of the one before.
    Client& NewClient(const std::string& name) { return clients.emplace_back(transport, folder / name); }
    Client& SignedIn(const std::string& name) {
        Client& client = NewClient(name);
        client.Initialise();
        const Answer answer = Ask(client, Registration(name));
        EXPECT_FALSE(answer.HasErrors()) << answer.WholeJson();
        return client;
    }
    static Request Registration(const std::string& name) {
        return Request::Registration(name, name + "-the-player", name + "'s long password");
    }

    void Frame(double seconds = 0) {
        if (listener) listener->Poll(std::chrono::milliseconds(0));
        engine::Loop::RunFrame(seconds);
    }
    void Pass(double seconds) {
        for (; seconds > 0; seconds -= 0.25) Frame(0.25);
    }
    void Until(const std::function<bool()>& done) {
        const auto end = std::chrono::steady_clock::now() + c_patience / 2;
        while (!done()) {
            if (std::chrono::steady_clock::now() > end) throw engine::Error("waited in vain");
            if (!own) std::this_thread::sleep_for(std::chrono::microseconds(300));
            Frame();
        }
    }

    // What a request completes with: a list, because it must not be more than one.
    std::vector<Answer>& Send(Client& client, Request request) {
        std::vector<Answer>& completions = m_completions.emplace_back();
        client.Send(std::move(request), [&completions](const Answer& answer) { completions.push_back(answer); });
        return completions;
    }
    Answer Ask(Client& client, Request request) {
        const std::vector<Answer>& completions = Send(client, std::move(request));
        Until([&] { return !completions.empty(); });
        return completions[0];
    }
    std::shared_ptr<services::WebRequest> Fetch(const std::string& url, services::WebLimits limits = {}) {
        const auto request = services::WebRequest::Get(url, {}, limits);
        EXPECT_FALSE(request->IsDone());
        Until([&] { return request->IsDone(); });
        return request;
    }

    const std::filesystem::path folder = engine::DataFolder::Path();
    HostSettings host = HostSettings::ForTests();
    NetworkSettings network;
    services::SocketSettings sockets;

    std::shared_ptr<OwnServer> own;
    std::unique_ptr<NetworkServer> listener;
    std::shared_ptr<services::Transport> transport;
    std::list<Client> clients;

private:
    std::list<std::vector<Answer>> m_completions;
};

// A test of this runs once for each way.
class EveryWay : public TestBackend, public testing::WithParamInterface<Way> {
public:
    static auto Ways() { return testing::Values(Way::InProcess, Way::Loopback, Way::LoopbackWithTls); }
    static std::string NameOf(const testing::TestParamInfo<Way>& way) {
        return std::array{"InProcess", "Loopback", "LoopbackWithTls"}[way.index];
    }
};

}  // namespace server
