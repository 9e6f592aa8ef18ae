// Two client processes and a server's on loopback play ranked matches, the computer in both seats:
// two_clients_soak [plain|bad-line|client-killed|server-killed]
// All three follow one clock in shared memory, which runs faster than the machine's and waits for the slowest.
#include <signal.h>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <thread>

#include "game/match/flow/match_messages.h"
#include "server/network/network_server.h"
#include "tests/game/client/online/computer_plays.h"
#include "tests/game/client/online/test_client.h"

namespace {

using QuitType = GameManager::QuitType;
using namespace std::chrono_literals;

constexpr int c_framesASecond = 30;

struct Seat {
    std::atomic<int> framesRun;
    std::atomic<bool> isReady, isFighting, isDone;
    std::atomic<QuitType> left;
    std::atomic<int> leftInFrame, winnerPeerId, rankPointsChange;
};

struct Table {
    std::atomic<int> frame, serverFrame, port, disconnectLogs;
    Seat seats[2];
};

void Require(bool holds, const char* what) {
    if (holds) return;
    std::fprintf(stderr, "broken: %s\n", what);
    std::_Exit(1);
}

pid_t StartProcess(const std::function<void()>& work) {
    const pid_t process = fork();
    if (process != 0) return process;
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    work();
    std::_Exit(0);
}

void Kill(pid_t process) {
    kill(process, SIGKILL);
    waitpid(process, nullptr, 0);
}

void Serve(Table& table, const std::filesystem::path& folder, bool badLine) {
    server::HostSettings settings = server::HostSettings::ForTests();
    settings.server.database = folder / "server.db";
    settings.steadyClock = [&] { return std::int64_t{table.frame} * 1000 / c_framesASecond; };
    settings.server.clock = [&, start = std::time(nullptr)] { return start * 1000 + settings.steadyClock(); };
    server::NetworkSettings network;
    network.port = static_cast<std::uint16_t>(table.port);
    server::NetworkServer listener(settings, network);
    table.port = listener.Port();
    listener.GetHost().relay.DelayPackets(badLine ? 150 : 0);
    listener.GetHost().relay.LoseUnreliablePackets(badLine);
    while (true) {
        const int frame = table.frame;
        listener.Poll(1ms);
        if (table.serverFrame.exchange(frame) == frame || frame % c_framesASecond != 0) continue;
        table.disconnectLogs = static_cast<int>(std::ranges::count(
            listener.GetHost().server.TestLevers().RequestsSeen(), "LogDisconnect", &server::Levers::SeenRequest::key));
    }
}

class SeatedClient : public TestClient {
public:
    SeatedClient(Table& table, Seat& seat) : m_table(table), m_seat(seat) {
        installBackend = [&] {
            services::BackendClient::Install(services::MakeSocketTransport("127.0.0.1:" + std::to_string(table.port)));
        };
        beforeFrame = [&] {
            while (seat.framesRun >= table.frame) std::this_thread::sleep_for(200us);
            ++seat.framesRun;
        };
    }

    void Play(const std::filesystem::path& recording) {
        SignIn();
        Ask("DEV_AwardRankPoints", R"({"rankPoints": 100})");  // to have some to lose
        Messaging::AddListener(Messages::OnQuitMatch, this, &SeatedClient::OnQuitMatch);
        LetTheComputerPlay();
        m_seat.isReady = true;
        RunUntil([&] { return m_table.seats[0].isReady && m_table.seats[1].isReady; });

        MatchmakingManager::Instance()->BeginMatch(LockstepManager::Mode::Multiplayer,
                                                   MatchmakingManager::MatchEntryPoint::RemotePvp);
        Expect(RunUntil([] { return GameManager::Instance()->IsInGameplayState(); }, 60), "the match begins");
        Expect(LockstepManager::Instance()->IsMultiplayer(), "it is against the other client");
        m_seat.isFighting = true;
        Expect(RunUntil([&] { return m_seat.left != QuitType::None; }, 600), "the match ends");
        RunFor(1);
        AnswerDialog("button0");
        Expect(
            RunUntil([&] { return !IsInMatch() && ClientCompatibilityProvider::IsAuthenticatedAndCompatible(); }, 60),
            "the player is back at the front end");
        RunFor(2);
        if (!m_sessionId.empty()) {
            const auto answer =
                Ask("Replay_RequestData", services::Json::Object({{"sessionId", m_sessionId}}).ToText());
            engine::WriteFileSafely(recording, answer.ScriptData()["replayData"].ToText());
        }
        m_seat.isDone = true;
    }

private:
    void Expect(bool holds, const char* what) const {
        for (std::size_t i = log.size() - std::min<std::size_t>(log.size(), 20); !holds && i < log.size(); ++i) {
            std::fprintf(stderr, "    %s\n", log[i].c_str());
        }
        Require(holds, what);
    }
    void OnQuitMatch(QuitType quitType) {
        const GameManager& match = *GameManager::Instance();
        m_seat.winnerPeerId = match.WinnerPeerId();
        m_seat.leftInFrame = m_table.frame.load();
        if (match.MatchResults()) {
            m_seat.rankPointsChange = match.MatchResults()->RankPointsChange();
            m_sessionId = match.MatchResults()->SessionId();
        }
        m_seat.left = quitType;
    }

    Table& m_table;
    Seat& m_seat;
    std::string m_sessionId;
};

class Round {
public:
    Round(std::string mishap, std::filesystem::path programs)
        : m_mishap(std::move(mishap)), m_programs(std::move(programs)) {
        std::filesystem::create_directories(m_folder);
        StartServer();
        for (int i = 0; i < 2; ++i) {
            m_clients[i] = StartProcess([&] {
                setenv("TMPDIR", m_folder.c_str(), 1);  // one that is killed leaves nothing behind
                SeatedClient(m_table, m_table.seats[i]).Play(m_folder / ("replay" + std::to_string(i)));
            });
        }
    }
    ~Round() {
        Kill(m_server);
        std::filesystem::remove_all(m_folder);
    }

    void Play() {
        const Seat &first = m_table.seats[0], &second = m_table.seats[1];
        while (!first.isFighting || !second.isFighting) Step(15ms);
        for (int frame = 0; frame < 20 * c_framesASecond; ++frame) Step(1ms);
        if (m_mishap == "server-killed") return LoseServer();
        if (m_mishap == "client-killed") Kill(std::exchange(m_clients[1], 0));
        while (m_clients[0] || m_clients[1]) Step(first.left == QuitType::None ? 1ms : 5ms);

        CheckResult(first);
        if (m_mishap != "client-killed") {
            CheckResult(second);
            Require(first.winnerPeerId == second.winnerPeerId, "both know the same winner");
            Require(first.left != second.left || first.left == QuitType::Tied, "one wins what the other loses");
        }
        const std::string replay =
            "'" + (m_programs / "corvane").string() + "' replay '" + (m_folder / "replay0").string() + "' >/dev/null";
        Require(std::system(replay.c_str()) == 0, "the server's recording plays");
        std::printf("%s: peer %d wins after %d frames\n", m_mishap.c_str(), first.winnerPeerId.load(),
                    first.leftInFrame.load());
    }

private:
    void StartServer() {
        m_table.serverFrame = -1;
        m_server = StartProcess([&] { Serve(m_table, m_folder, m_mishap == "bad-line"); });
        while (m_table.serverFrame < 0) AwaitProcesses();
    }

    void AwaitProcesses() {
        std::this_thread::sleep_for(200us);
        Require(!m_server || waitpid(m_server, nullptr, WNOHANG) == 0, "the server lives");
        for (int i = 0; i < 2; ++i) {
            int status = 0;
            if (!m_clients[i] || waitpid(m_clients[i], &status, WNOHANG) == 0) continue;
            Require(m_table.seats[i].isDone && status == 0, "a client plays to its end");
            m_clients[i] = 0;
        }
    }

    // The pause is for the sockets' threads.
    void Step(std::chrono::microseconds pause) {
        const int frame = ++m_table.frame;
        std::this_thread::sleep_for(pause);
        const auto lags = [&](int i) { return m_clients[i] && m_table.seats[i].framesRun < frame; };
        while (lags(0) || lags(1) || (m_server && m_table.serverFrame < frame)) AwaitProcesses();
    }

    // Sockets notice silence by the machine's clock.
    void LoseServer() {
        Kill(std::exchange(m_server, 0));
        const int killedIn = m_table.frame;
        for (const Seat& seat : m_table.seats) {
            while (seat.left == QuitType::None) Step(33ms);
            Require(seat.left == QuitType::Disconnected, "the match is left as disconnected");
            Require(seat.leftInFrame - killedIn <= 15 * c_framesASecond, "within 15 s");
        }
        const int frames = m_table.frame - killedIn;
        StartServer();
        while (m_clients[0] || m_clients[1]) Step(10ms);
        Require(m_table.disconnectLogs == 2, "both send their disconnect logs");
        std::printf("%s: both have left after %d frames\n", m_mishap.c_str(), frames);
    }

    static void CheckResult(const Seat& seat) {
        const QuitType left = seat.left;
        Require(left == QuitType::Won || left == QuitType::Lost || left == QuitType::Tied, "the match has a result");
        Require(seat.rankPointsChange == (left == QuitType::Won    ? 30
                                          : left == QuitType::Lost ? -20
                                                                   : 0),
                "rank points follow the server's rule");
    }

    const std::string m_mishap;
    const std::filesystem::path m_programs;
    const std::filesystem::path m_folder =
        std::filesystem::temp_directory_path() / ("corvane-" + services::RandomHex(8));
    Table& m_table =
        *new (mmap(nullptr, sizeof(Table), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0)) Table{};
    pid_t m_server = 0;
    pid_t m_clients[2]{};
};

}  // namespace

int main(int argc, char** argv) {
    const std::filesystem::path programs = std::filesystem::canonical("/proc/self/exe").parent_path();
    std::vector<std::string> mishaps{"plain", "bad-line", "client-killed", "server-killed"};
    if (argc > 1) mishaps.assign(argv + 1, argv + argc);
    std::vector<pid_t> rounds;
    for (const std::string& mishap : mishaps) {
        rounds.push_back(StartProcess([&] {
            Round(mishap, programs).Play();
            std::fflush(stdout);
        }));
    }
    int failed = 0;
    for (std::size_t i = 0; i < rounds.size(); ++i) {
        int status = 0;
        waitpid(rounds[i], &status, 0);
        if (status != 0) std::fprintf(stderr, "%s failed\n", mishaps[i].c_str());
        failed += status != 0;
    }
    return failed;
}
