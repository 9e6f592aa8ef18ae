// crowd_soak [seconds] [accounts]: 90 clients of one account, or of as many as are named, ask a corvane-server with
// 2,000 guilds for their board as fast as they can, and connect again whenever they are closed. Tells how long another
// player waits for an answer at most, and for how long the clock of a match between two others stands. Run it with the
// release, on a machine that has nothing else to do. Ends with 1 beyond 0.5 s and 0.1 s, unless there are several
// accounts.

#include <atomic>
#include <cstdio>
#include <thread>

#include "engine/base/reset.h"
#include "engine/device/data_folder.h"
#include "engine/time/loop.h"
#include "server/relay/match_codes.h"
#include "server/store/database.h"
#include "services/backend/real_time_client.h"
#include "services/crypto.h"
#include "services/network/socket_transport.h"
#include "tests/server/network/server_process.h"

namespace {

using namespace std::chrono_literals;
using services::BackendAnswer;
using services::BackendRequest;
using services::Json;
using Steady = std::chrono::steady_clock;
namespace fs = std::filesystem;

constexpr int c_clients = 90;
constexpr int c_guilds = 2000;
constexpr int c_players = 20'000;

double SecondsSince(Steady::time_point begin) {
    return std::chrono::duration<double>(Steady::now() - begin).count();
}

void FoundGuilds(const fs::path& file) {
    server::Database database(file);
    server::Database::Transaction transaction(database);
    database.Run(R"(WITH RECURSIVE count(n) AS (SELECT 0 UNION ALL SELECT n + 1 FROM count WHERE n + 1 < ?)
                     INSERT INTO guilds SELECT 'g' || n, 'Owls ' || n, 'owls ' || n, '', 'V1:020A00101F00', 0, 0, n
                     FROM count)",
                 {c_guilds});
    database.Run(R"(WITH RECURSIVE count(n) AS (SELECT 0 UNION ALL SELECT n + 1 FROM count WHERE n + 1 < ?)
                     INSERT INTO players (id, display_name, rank_points) SELECT 'p' || n, 'P', 200 + n * 7919 % 4000
                     FROM count)",
                 {c_players});
    database.Run(R"(INSERT INTO guild_members SELECT id, 'g' || substr(id, 2) % ?, 0,
                     CASE WHEN substr(id, 2) < ? THEN 3 ELSE 0 END, 0 FROM players WHERE display_name = 'P')",
                 {c_guilds, c_guilds});
    transaction.Commit();
}

// --- The crowd

struct Tally {
    std::atomic<bool> stop = false;
    std::atomic<long> answers = 0, refusals = 0, connections = 0;
};

class Asker {
public:
    Asker(services::Transport& transport, std::string token) : m_transport(transport), m_token(std::move(token)) {}

    void Ask(Tally& tally) {
        if (!m_channel || m_channel->IsLost()) {
            m_channel = m_transport.OpenSession();
            m_channel->Send(Json::Object({{"type", "connect"}, {"token", m_token}}).ToText(), {});
            m_unanswered = 0;
            ++tally.connections;
        }
        while (const std::optional<std::string> message = m_channel->Receive()) {
            if (message->find("sessionTerminated") != std::string::npos) return m_channel.reset();
            if (message->find("\"answer\"") == std::string::npos) continue;
            --m_unanswered;
            ++(message->find("\"error\"") == std::string::npos ? tally.answers : tally.refusals);
        }
        for (; m_unanswered < 5; ++m_unanswered) m_channel->Send(c_request, {});
    }

private:
    static constexpr const char* c_request =
        R"({"type":"request","id":1,"key":"Leaderboard_Get",)"
        R"("attributes":{"leaderboardType":"guild","aroundMe":0,"entryListSize":25}})";

    services::Transport& m_transport;
    std::string m_token;
    std::unique_ptr<services::Channel> m_channel;
    int m_unanswered = 0;
};

void Crowd(const std::string& address, const std::vector<std::string>& tokens, Tally& tally) {
    const auto transport = services::MakeSocketTransport(address);
    std::vector<Asker> askers;
    for (const std::string& token : tokens) askers.emplace_back(*transport, token);
    while (!tally.stop) {
        for (Asker& asker : askers) asker.Ask(tally);
        std::this_thread::sleep_for(50us);
    }
}

// --- The others

class Bystander {
public:
    Bystander(std::shared_ptr<services::Transport> transport, const fs::path& folder, const std::string& name)
        : client(std::move(transport), folder / name) {
        client.Initialise();
        Ask(BackendRequest::Registration(name, name, "secret"));
    }

    static void Frame() {
        std::this_thread::sleep_for(500us);
        const auto now = Steady::now();
        engine::Loop::RunFrame(std::chrono::duration<double>(now - std::exchange(s_lastFrame, now)).count());
    }
    BackendAnswer Ask(BackendRequest request) {
        std::optional<BackendAnswer> answer;
        client.Send(std::move(request), [&](const BackendAnswer& given) { answer = given; });
        while (!answer) Frame();
        if (answer->HasErrors()) throw std::runtime_error("a bystander was answered " + answer->WholeJson());
        return *answer;
    }

    services::BackendClient client;

private:
    static inline Steady::time_point s_lastFrame = Steady::now();
};

// Follows the clock of a match, and plays nothing.
class Fighter : public Bystander {
public:
    using Bystander::Bystander;

    void Search() {
        const BackendRequest version =
            BackendRequest::Event("SetClientVersion", R"({"clientVersion":"1.0.0","localTime_ms":0})");
        m_versions = Ask(version).ScriptData()["matchMakingVersion"].AsString() + "_UD" +
                     Ask(BackendRequest::Event("GetUnitDefinitions")).ScriptData()["versionRevision"].ToText();
        client.matchFound.Add([this](const services::MatchFound& found) {
            m_line.Configure(found,
                             {[](bool) {}, [](int) {}, [](int) {}, [this](const auto& packet) { Hear(packet); }});
            m_line.Connect();
        });
        Ask(BackendRequest::Matchmaking("MULTI_1VS1", ""));
    }
    bool IsFighting() const { return m_lastTick.has_value(); }
    void ForgetStops() { m_longestStop = 0; }
    // The clock's steps are 0.1 s apart.
    double LongestStop() const { return std::max(m_longestStop, SecondsSince(*m_lastTick) - 0.1); }

private:
    void Hear(const services::Packet& packet) {
        namespace Code = server::MatchCode;
        services::NetData data;
        if (packet.opCode == Code::AllPlayersConnected) Say(Code::ClientGameInit, data);
        if (packet.opCode == Code::ServerGameInit) {
            data.SetText(1, m_versions);
            Say(Code::ReadyToStart, data);
        }
        if (packet.opCode != Code::ServerTick) return;
        if (m_lastTick) m_longestStop = std::max(m_longestStop, SecondsSince(*m_lastTick) - 0.1);
        m_lastTick = Steady::now();
        data.SetInt(1, packet.data.GetInt(1));
        Say(Code::ClientState, data);
    }
    void Say(int code, const services::NetData& data) {
        m_line.SendData(code, services::Delivery::Reliable, data, {services::c_relayPeer});
    }

    services::RealTimeClient m_line{client};
    std::string m_versions;
    std::optional<Steady::time_point> m_lastTick;
    double m_longestStop = 0;
};

// --- The trial

struct Waits {
    double answer = 0;
    double clock = 0;
};

Waits Measure(Bystander& player, Fighter& fighter, double seconds) {
    Waits longest;
    fighter.ForgetStops();
    for (const auto begin = Steady::now(); SecondsSince(begin) < seconds;) {
        const auto asked = Steady::now();
        player.Ask(BackendRequest::AccountDetails());
        longest.answer = std::max(longest.answer, SecondsSince(asked));
        for (int frames = 0; frames < 50; ++frames) Bystander::Frame();
    }
    longest.clock = fighter.LongestStop();
    return longest;
}

int Try(const fs::path& folder, double seconds, int accounts) {
    const std::vector<std::string> options{"--database", folder / "crowd.db", "--skip-training"};
    ServerProcess(options).WaitForAddress();  // makes the tables
    FoundGuilds(folder / "crowd.db");
    ServerProcess server(options);
    const std::string address = server.WaitForAddress();
    const auto transport = services::MakeSocketTransport(address);

    std::vector<std::string> tokens;
    for (int count = 0; count < accounts; ++count) {
        Bystander one(transport, folder, "crowd" + std::to_string(count));
        tokens.push_back(one.client.SavedToken());
    }
    Bystander player(transport, folder, "player");
    Fighter ann(transport, folder, "ann"), bob(transport, folder, "bob");
    ann.Search();
    bob.Search();
    while (!ann.IsFighting() || !bob.IsFighting()) Bystander::Frame();

    const Waits alone = Measure(player, ann, 2);
    Tally tally;
    std::vector<std::jthread> crowd;
    constexpr int c_threads = 3;
    for (int thread = 0; thread < c_threads; ++thread) {
        std::vector<std::string> theirs;
        for (int i = thread; i < c_clients; i += c_threads) theirs.push_back(tokens[i % tokens.size()]);
        crowd.emplace_back([=, &address, &tally] { Crowd(address, theirs, tally); });
    }
    const Waits among = Measure(player, ann, seconds);
    tally.stop = true;
    crowd.clear();
    std::printf("%ld boards, %ld refusals and %ld connections for %d clients of %d accounts\n", tally.answers.load(),
                tally.refusals.load(), tally.connections.load(), c_clients, accounts);
    for (const auto& [when, waits] : {std::pair("before", alone), std::pair("meanwhile", among)}) {
        std::printf("%s: another player waited for %.3f s at most, and the clock of a match stood for %.3f s\n", when,
                    waits.answer, waits.clock);
    }
    return accounts > 1 || (among.answer <= 0.5 && among.clock <= 0.1) ? 0 : 1;
}

}  // namespace

int main(int argc, char** argv) {
    const fs::path folder = fs::temp_directory_path() / ("corvane-crowd-" + services::RandomHex(8));
    fs::create_directories(folder);
    int result = 1;
    try {
        result = Try(folder, argc > 1 ? std::atof(argv[1]) : 20, argc > 2 ? std::atoi(argv[2]) : 1);
    } catch (const std::exception& error) {
        std::printf("fault: %s\n", error.what());
    }
    engine::ResetProcess();
    fs::remove_all(folder);
    return result;
}
