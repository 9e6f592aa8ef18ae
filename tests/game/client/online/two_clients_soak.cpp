// Two client processes and a server's on loopback play matches, the computer in both seats:
// two_clients_soak [plain|bad-line|client-killed|server-killed|event-mirror]
// All are ranked, but for those of an event. Any other can be named, too: event-doubleTime.
// All three follow one clock in shared memory, which runs faster than the machine's and waits for the slowest.
// These give the second client a line that really delays, loses and breaks. They take real time, so ask for them:
// two_clients_soak line-150 line-300 break-5 break-10 lost no-udp
#include <sys/mman.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <thread>

#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_messages.h"
#include "server/network/network_server.h"
#include "tests/game/client/online/child_process.h"
#include "tests/game/client/online/computer_plays.h"
#include "tests/game/client/online/test_client.h"
#include "tests/server/network/bad_line.h"

namespace {

using QuitType = GameManager::QuitType;
using namespace std::chrono_literals;

constexpr int c_framesASecond = 30;

// What befalls the second client's line, and how long each battle may stand at most.
struct LineMishap {
    const char* name;
    server::BadLine::Quality quality;  // both ways together
    int breaksFor = 0;                 // seconds
    double longestStops[2]{};
    bool blocksUdp = false;
};
// A cut of this length counts as final: the first client must have won before it ends, and the
// second's result isn't compared.
constexpr int c_forGood = 60;
// On line-150 one command in a thousand is lost twice, and the battle waits for it: the relay repeats it after 0.2 s,
// then after 0.4 s. The last tick may be 0.1 s older, and clients play 0.25 s behind it.
constexpr double c_lostTwice = 0.2 + 0.4 + 0.1 - 0.25;
// The pair of stops is for the first and the second client in turn, in seconds. c_lostTwice comes
// to 0.45 s, so on line-150 the second client may stand for 13 frames (0.43 s) but not for 14
// (0.47 s). no-udp has no limits, since its round ends before stops are looked at.
const LineMishap c_lineMishaps[] = {
    {"line-150", {75ms, 10ms, 0.03}, 0, {0.2, c_lostTwice}}, {"line-300", {150ms, 20ms, 0.1}, 0, {2, 2}},
    {"break-5", {40ms, 5ms, 0.01}, 5, {5.5, 5.5}},           {"break-10", {40ms, 5ms, 0.01}, 10, {10.7, 10.7}},
    {"lost", {40ms, 5ms, 0.01}, c_forGood, {20, 20}},        {"no-udp", {40ms, 5ms, 0}, 0, {}, true},
};

constexpr std::string_view c_eventPrefix = "event-";

// The event whose rules hold in a round of that name; empty for others.
std::string EventOf(const std::string& mishap) {
    return mishap.starts_with(c_eventPrefix) ? mishap.substr(c_eventPrefix.size()) : std::string();
}

const LineMishap* FindLineMishap(const std::string& name) {
    const auto found = std::ranges::find(c_lineMishaps, name, &LineMishap::name);
    return found == std::end(c_lineMishaps) ? nullptr : &*found;
}

// Written by the client's process and read by the parent and by the other client, hence atomics
// and nothing that points elsewhere.
struct Seat {
    std::atomic<int> framesRun;
    std::atomic<bool> isReady, isFighting, isDone;
    std::atomic<QuitType> left;
    std::atomic<int> leftInFrame, winnerPeerId, rankPointsChange;
    std::atomic<int> longestStop;  // frames for which the battle stood
};

struct Table {
    // Only Step raises frame; serverFrame and each seat's framesRun say how far the others have
    // followed. A port is 0 until its process has opened it.
    std::atomic<int> frame, serverFrame, port, linePort, disconnectLogs;
    std::atomic<bool> lineIsCut, isAgainstComputer;
    Seat seats[2];
};

// Leaves without unwinding. In a child process the status of 1 is what makes AwaitProcesses or
// main count it as failed.
void Require(bool holds, const char* what) {
    if (holds) return;
    std::fprintf(stderr, "broken: %s\n", what);
    std::_Exit(1);
}

void Kill(pid_t process) {
    kill(process, SIGKILL);
    // Without the wait the process might still hold its files and port when the folder is removed
    // or a new server starts.
    waitpid(process, nullptr, 0);
}

void Serve(Table& table, const std::filesystem::path& folder, const std::string& mishap) {
    const bool badLine = mishap == "bad-line";
    server::HostSettings settings = server::HostSettings::ForTests();
    settings.server.database = folder / "server.db";
    // Time comes from the shared frame count, 45 frames being 1500 ms, so a server that is started
    // again goes on from the current frame instead of from zero.
    settings.steadyClock = [&] { return std::int64_t{table.frame} * 1000 / c_framesASecond; };
    constexpr std::int64_t c_day = 24 * 3600;
    // Whole days since 1970 plus half a day: 100000 s gives 86400 + 43200 = 129600. The hour at
    // which the rounds are run thus makes no difference.
    const std::int64_t noon = std::time(nullptr) / c_day * c_day + c_day / 2;  // far from what begins at midnight
    settings.server.clock = [&, noon] { return noon * 1000 + settings.steadyClock(); };
    server::NetworkSettings network;
    // Port 0 at first lets the system choose. The choice stays in the table, so a second server
    // takes the same port and the clients find it again.
    network.port = static_cast<std::uint16_t>(table.port);
    server::NetworkServer listener(settings, network);
    table.port = listener.Port();
    listener.GetHost().relay.DelayPackets(badLine ? 150 : 0);
    listener.GetHost().relay.LoseUnreliablePackets(badLine);
    // The event of this round begins anew every other day.
    listener.GetHost().server.TestLevers().ChangeData("events", [&](services::Json& events) {
        services::Json runs = services::Json::Array();
        for (int day = 0; day < 28; day += 2) runs.Add(services::Json::Array({day, day + 2}));
        services::Json list = services::Json::Array();
        for (services::Json event : events["events"].Items()) {
            if (event["eventId"] == EventOf(mishap)) event["runs"] = runs;
            list.Add(std::move(event));
        }
        events["events"] = std::move(list);
    });
    while (true) {
        // Read before the poll, so that serverFrame never reports a frame for which nothing was
        // polled yet.
        const int frame = table.frame;
        listener.Poll(1ms);
        // The exchange reports progress in every pass; the rest is done once for every thirtieth
        // frame, as counting the requests goes through all that were seen.
        if (table.serverFrame.exchange(frame) == frame || frame % c_framesASecond != 0) continue;
        table.disconnectLogs = static_cast<int>(std::ranges::count(
            listener.GetHost().server.TestLevers().RequestsSeen(), "LogDisconnect", &server::Levers::SeenRequest::key));
    }
}

void CarryLine(Table& table, const LineMishap& mishap) {
    server::BadLine line(static_cast<std::uint16_t>(table.port), mishap.quality);
    line.blocksUdp = mishap.blocksUdp;
    // Published after the line is set up, because Round starts the clients as soon as this isn't
    // 0.
    table.linePort = line.Port();
    // Run keeps this thread busy, so another one carries the parent's wish to cut the line over to
    // it, looking every millisecond or so.
    const std::jthread cutter([&] {
        for (; true; std::this_thread::sleep_for(1ms)) line.isCut = table.lineIsCut.load();
    });
    line.Run();
}

class SeatedClient : public TestClient {
public:
    SeatedClient(Table& table, Seat& seat, std::string event)
        : m_table(table), m_seat(seat), m_event(std::move(event)) {
        // No own server is installed here, so Own, Levers and PassTime of the base can't be used.
        // Seat 1 goes through the bad line when there is one; its port is known by now, since
        // clients start after it.
        installBackend = [&] {
            const bool hasBadLine = &seat == &table.seats[1] && table.linePort != 0;
            services::BackendClient::Install(
                services::MakeSocketTransport("127.0.0.1:" + std::to_string(hasBadLine ? table.linePort : table.port)));
        };
        // Waits until the common clock is ahead of this client, then counts the frame before
        // running it. With 4 frames run and the clock at 5 it goes on and reports 5; Step may then
        // move to 6 while frame 5 is still at work.
        beforeFrame = [&] {
            if (m_seat.isFighting) MeasureStop();
            while (seat.framesRun >= table.frame) std::this_thread::sleep_for(200us);
            ++seat.framesRun;
        };
    }

    void Play(const std::filesystem::path& recording) {
        SignIn();
        Ask("DEV_AwardRankPoints", R"({"rankPoints": 100})");  // to have some to lose
        Messaging::AddListener(Messages::OnQuitMatch, this, &SeatedClient::OnQuitMatch);
        LetTheComputerPlay();
        const std::string event = m_event.empty() ? std::string() : EnterEvent();
        m_seat.isReady = true;
        // Both begin to search together; one that is slow to sign in would otherwise leave the
        // other searching alone.
        RunUntil([&] { return m_table.seats[0].isReady && m_table.seats[1].isReady; });

        using EntryPoint = MatchmakingManager::MatchEntryPoint;
        MatchmakingManager::Instance()->BeginMatch(LockstepManager::Mode::Multiplayer,
                                                   event.empty() ? EntryPoint::RemotePvp : EntryPoint::RemotePvpEvent,
                                                   event, event);
        Expect(RunUntil([] { return GameManager::Instance()->IsInGameplayState(); }, 60), "the match begins");
        Expect(LockstepManager::Instance()->IsMultiplayer() != m_table.isAgainstComputer,
               "it is against the other client");
        if (m_table.isAgainstComputer) {
            m_seat.isFighting = m_seat.isDone = true;
            return;
        }
        m_seat.isFighting = true;
        Expect(RunUntil([&] { return m_seat.left != QuitType::None; }, 600), "the match ends");
        RunFor(1);
        AnswerDialog("button0");
        Expect(
            RunUntil([&] { return !IsInMatch() && ClientCompatibilityProvider::IsAuthenticatedAndCompatible(); }, 60),
            "the player is back at the front end");
        RunFor(2);
        // A match left without results has no session id, and then no recording is written.
        if (!m_sessionId.empty()) {
            const auto answer =
                Ask("Replay_RequestData", services::Json::Object({{"sessionId", m_sessionId}}).ToText());
            engine::WriteFileSafely(recording, answer.ScriptData()["replayData"].ToText());
        }
        // Set last: AwaitProcesses takes an exit before this for a failure.
        m_seat.isDone = true;
    }

private:
    void Expect(bool holds, const char* what) const {
        // Starts at the last 20 lines, or at 0 when there are fewer; taking off the minimum keeps
        // the unsigned size from wrapping. With 50 lines it begins at 30.
        for (std::size_t i = log.size() - std::min<std::size_t>(log.size(), 20); !holds && i < log.size(); ++i) {
            std::fprintf(stderr, "    %s\n", log[i].c_str());
        }
        Require(holds, what);
    }
    std::string EnterEvent() {
        const services::Json events = Ask("Events_GetEventsData").ScriptData();
        for (const services::Json& running : events["eventInstances"].Items()) {
            const std::string& id = running["eventInstanceId"].AsString();
            // The @ belongs to the comparison, so that an event whose name merely begins the same
            // isn't taken.
            if (!id.starts_with(m_event + "@")) continue;
            Ask("Events_EnrollPlayer", services::Json::Object({{"eventInstanceId", id}}).ToText());
            return id;
        }
        Expect(false, "the event runs");
        return {};
    }
    void MeasureStop() {
        const LockstepManager& session = *LockstepManager::Instance();
        // A frame counts as a stop when the lockstep frame is the same as at the last look, while
        // the battle runs. Any progress puts the count back to 0, so longestStop holds the longest
        // unbroken run.
        const bool stands = GameManager::Instance()->IsInGameplayState() && !session.HasMatchEnded() &&
                            session.CurrentFrame() == m_lastSimulatedFrame;
        m_stop = stands ? m_stop + 1 : 0;
        m_lastSimulatedFrame = session.CurrentFrame();
        if (m_stop > m_seat.longestStop) m_seat.longestStop = m_stop;
    }
    void OnQuitMatch(QuitType quitType) {
        const GameManager& match = *GameManager::Instance();
        m_seat.winnerPeerId = match.WinnerPeerId();
        m_seat.leftInFrame = m_table.frame.load();
        if (match.MatchResults()) {
            m_seat.rankPointsChange = match.MatchResults()->RankPointsChange();
            m_sessionId = match.MatchResults()->SessionId();
        }
        // Stored last, since Play and the parent wait for it and then read the other fields.
        m_seat.left = quitType;
    }

    Table& m_table;
    Seat& m_seat;
    const std::string m_event;
    int m_lastSimulatedFrame = 0;
    int m_stop = 0;
    std::string m_sessionId;
};

class Round {
public:
    Round(std::string mishap, std::filesystem::path programs)
        : m_mishap(std::move(mishap)), m_programs(std::move(programs)) {
        std::filesystem::create_directories(m_folder);
        // Order matters: the line needs the server's port, and the clients need that of the server
        // or the line.
        StartServer();
        if (m_line) {
            m_table.isAgainstComputer = m_line->blocksUdp;
            m_lineProcess = StartProcess([&] { CarryLine(m_table, *m_line); });
            while (m_table.linePort == 0) AwaitProcesses();
        }
        for (int i = 0; i < 2; ++i) {
            m_clients[i] = StartProcess([&] {
                setenv("TMPDIR", m_folder.c_str(), 1);  // one that is killed leaves nothing behind
                SeatedClient(m_table, m_table.seats[i], EventOf(m_mishap))
                    .Play(m_folder / ("replay" + std::to_string(i)));
            });
        }
    }
    ~Round() {
        if (m_lineProcess) Kill(m_lineProcess);
        Kill(m_server);
        std::filesystem::remove_all(m_folder);
    }

    void Play() {
        const Seat &first = m_table.seats[0], &second = m_table.seats[1];
        if (m_line) return PlayOnBadLine();
        while (!first.isFighting || !second.isFighting) Step(15ms);
        for (int frame = 0; frame < 20 * c_framesASecond; ++frame) Step(1ms);
        if (m_mishap == "server-killed") return LoseServer();
        // Set to 0 so that its death isn't taken for a failure and the clock no longer waits for
        // it.
        if (m_mishap == "client-killed") Kill(std::exchange(m_clients[1], 0));
        const int killedIn = m_table.frame;
        while (m_clients[0] || m_clients[1]) Step(first.left == QuitType::None ? 1ms : 5ms);

        CheckResult(first);
        if (m_mishap == "client-killed") {
            Require(first.left == QuitType::Won, "who is left alone wins");
            Require(first.leftInFrame - killedIn <= 25 * c_framesASecond,
                    "within 20 s, and those of the end's cameras");
        } else {
            CheckResult(second);
            Require(first.winnerPeerId == second.winnerPeerId, "both know the same winner");
            // Equal outcomes are allowed for a tie alone; won twice or lost twice breaks this.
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
        // Put back before every start, or the number left by a killed server would end the wait
        // below at once.
        m_table.serverFrame = -1;
        m_server = StartProcess([&] { Serve(m_table, m_folder, m_mishap); });
        while (m_table.serverFrame < 0) AwaitProcesses();
    }

    void AwaitProcesses() {
        std::this_thread::sleep_for(200us);
        // With WNOHANG waitpid gives 0 while the process runs; anything else means that it has
        // ended. A client's place is set to 0 once it has ended well, and is skipped from then on.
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
        // One step of the common clock. Nobody gets a second frame before all that are still
        // running have taken this one, so the slowest sets the pace.
        const int frame = ++m_table.frame;
        std::this_thread::sleep_for(pause);
        const auto lags = [&](int i) { return m_clients[i] && m_table.seats[i].framesRun < frame; };
        while (lags(0) || lags(1) || (m_server && m_table.serverFrame < frame)) AwaitProcesses();
    }

    void PlayOnBadLine() {
        const Seat &first = m_table.seats[0], &second = m_table.seats[1];
        const auto run = [&](int seconds) {
            for (int frame = 0; frame < seconds * c_framesASecond; ++frame) StepInRealTime();
        };
        while (!first.isReady || !second.isReady) StepInRealTime();
        const int readyIn = m_table.frame;
        while (!first.isFighting || !second.isFighting) StepInRealTime();
        const double secondsToBattle = (m_table.frame - readyIn) / double{c_framesASecond};
        if (m_line->blocksUdp) {
            std::printf("%s: both fight the computer after %.1f s\n", m_line->name, secondsToBattle);
            // The search, and the computer's loading and intro.
            return Require(secondsToBattle <= 20 + 15, "nobody waits for who can't come");
        }
        run(15);
        const int cutIn = m_table.frame;
        // Without a break the line isn't cut and run(0) does nothing, so line-150 and line-300
        // play straight on.
        m_table.lineIsCut = m_line->breaksFor > 0;
        run(m_line->breaksFor);
        if (m_line->breaksFor == c_forGood) Require(first.left == QuitType::Won, "who stays wins");
        m_table.lineIsCut = false;
        while (m_clients[0] || m_clients[1]) StepInRealTime();
        if (m_line->breaksFor != c_forGood) {
            CheckResult(first);
            CheckResult(second);
            Require(first.winnerPeerId == second.winnerPeerId, "both know the same winner");
        } else {
            std::printf("%s: the result comes after %.1f s\n", m_line->name,
                        (first.leftInFrame - cutIn) / double{c_framesASecond});
        }
        for (int i = 0; i < 2; ++i) {
            const double longest = m_table.seats[i].longestStop / double{c_framesASecond};
            std::printf("%s: client %d stood for %.2f s at most\n", m_line->name, i, longest);
            std::fflush(stdout);
            // Only noted here, so that both clients' figures are printed before the round fails.
            if (m_line->longestStops[i] < longest) m_isTooSlow = true;
        }
        Require(!m_isTooSlow, "no battle stands for longer than it must");
    }

    void StepInRealTime() {
        const auto now = std::chrono::steady_clock::now();
        // As one without memory does. After 15 s all sockets are lost, and no match has a result.
        Require(now - m_nextStep < 10s, "the machine itself doesn't stand still");
        // Normally one thirtieth of a second after the last step. After a stall of 1 s the
        // schedule goes on from 100 ms ago, so about three steps are hurried through instead of
        // thirty.
        m_nextStep = std::max(m_nextStep + 33333us, now - 100ms);
        std::this_thread::sleep_until(m_nextStep);
        Step(0us);
    }

    // Sockets notice silence by the machine's clock.
    void LoseServer() {
        Kill(std::exchange(m_server, 0));
        const int killedIn = m_table.frame;
        for (const Seat& seat : m_table.seats) {
            while (seat.left == QuitType::None) Step(33ms);
            Require(seat.left == QuitType::Disconnected, "the match is left as disconnected");
            Require(seat.leftInFrame - killedIn <= 17 * c_framesASecond, "within 17 s");
        }
        const int frames = m_table.frame - killedIn;
        // The clients still run and have logs to send, so the server comes back with the same
        // database and port before they are waited for.
        StartServer();
        while (m_clients[0] || m_clients[1]) Step(10ms);
        Require(m_table.disconnectLogs == 2, "both send their disconnect logs");
        std::printf("%s: both have left after %d frames\n", m_mishap.c_str(), frames);
    }

    void CheckResult(const Seat& seat) const {
        const QuitType left = seat.left;
        Require(left == QuitType::Won || left == QuitType::Lost || left == QuitType::Tied, "the match has a result");
        Require(seat.rankPointsChange == (!EventOf(m_mishap).empty() ? 0
                                          : left == QuitType::Won    ? 30
                                          : left == QuitType::Lost   ? -20
                                                                     : 0),
                "rank points follow the server's rule");
    }

    const std::string m_mishap;
    const LineMishap* const m_line = FindLineMishap(m_mishap);
    const std::filesystem::path m_programs;
    std::chrono::steady_clock::time_point m_nextStep = std::chrono::steady_clock::now();
    bool m_isTooSlow = false;
    const std::filesystem::path m_folder =
        std::filesystem::temp_directory_path() / ("corvane-" + services::RandomHex(8));
    // Shared anonymous memory, mapped before any child is started, so every process of the round
    // sees the same table at the same address.
    Table& m_table =
        *new (mmap(nullptr, sizeof(Table), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0)) Table{};
    // 0 stands for no such process, here and in m_clients, and the checks in AwaitProcesses and
    // Step skip it.
    pid_t m_server = 0;
    pid_t m_lineProcess = 0;
    pid_t m_clients[2]{};
};

}  // namespace

int main(int argc, char** argv) {
    // Play runs corvane from the directory of this program, wherever the caller stands.
    const std::filesystem::path programs = std::filesystem::canonical("/proc/self/exe").parent_path();
    std::vector<std::string> mishaps{"plain", "bad-line", "client-killed", "server-killed", "event-mirror"};
    if (argc > 1) mishaps.assign(argv + 1, argv + argc);
    std::vector<pid_t> rounds;
    for (const std::string& mishap : mishaps) {
        // All rounds run at once, each in a process of its own, so Require ends one without
        // stopping the others.
        rounds.push_back(StartProcess([&] { Round(mishap, programs).Play(); }));
    }
    int failed = 0;
    for (std::size_t i = 0; i < rounds.size(); ++i) {
        int status = 0;
        // Waiting in the order of starting loses nothing: a round that ended earlier keeps its
        // status until asked.
        waitpid(rounds[i], &status, 0);
        if (status != 0) std::fprintf(stderr, "%s failed\n", mishaps[i].c_str());
        failed += status != 0;
    }
    return failed;
}
