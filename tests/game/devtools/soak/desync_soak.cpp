// Three clients without windows play match after match by themselves, on one server: desync_soak HOURS [plant]
// Whenever they search at the same time two of them meet, and the third fights the computer. All follow one clock,
// which runs as fast as the slowest of them: an hour passes in minutes.
// In the end it tells matches and results, and each distinct fault once. It ends with 1 if there was any. With "plant"
// the clients are given some faults to tell of.
#include <sys/mman.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <functional>
#include <limits>
#include <map>
#include <thread>
#include <utility>

#include "engine/base/guard.h"
#include "engine/base/log_listeners.h"
#include "game/core/services/module_log.h"
#include "game/devtools/soak/dsync_test_manager.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_controller.h"
#include "game/match/flow/match_messages.h"
#include "game/online/requests/request_tracker.h"
#include "game/sim/sync/sync_check.h"
#include "server/network/network_server.h"
#include "services/backend/backend_client.h"
#include "services/backend/traffic.h"
#include "services/crypto.h"
#include "services/network/socket_transport.h"
#include "tests/game/client/online/child_process.h"
#include "tests/game/devtools/developers_client.h"

namespace {

using namespace std::chrono_literals;

constexpr int c_clients = 3;
constexpr int c_framesASecond = 30;
constexpr int c_longestWithoutMatch = 20 * 60;  // seconds
// Compared with the table's seconds by >=, so a recording with this date doesn't come due.
constexpr int c_never = std::numeric_limits<int>::max();

// What one client tells of itself, except isDead, which the parent process sets. It lies in memory
// shared between processes, so it holds plain atomics and no pointers.
struct Seat {
    std::atomic<int> framesRun;
    std::atomic<int> matches, won, lost, tied, online;
    std::atomic<bool> isDead;
};
// The clock that all processes share. The parent alone advances frame and sets isOver. The server
// answers with serverFrame and the clients with framesRun, and the next frame comes after they
// have caught up. The port is 0 until the server listens.
struct Table {
    std::atomic<int> frame, serverFrame, port;
    std::atomic<bool> isOver;
    std::array<Seat, c_clients> seats;
    // Whole seconds of the common clock, not of real time: frame 95 is second 3.
    int Seconds() const { return frame / c_framesASecond; }
};

void Serve(Table& table, const std::filesystem::path& folder) {
    server::HostSettings settings = server::HostSettings::ForTests();
    settings.server.database = folder / "server.db";
    // The server's time follows the frames: frame 45 is 1500 ms. The product is made in 64 bits,
    // because in an int it would overflow after 2147483 frames, which is less than 20 hours.
    settings.steadyClock = [&] { return std::int64_t{table.frame} * 1000 / c_framesASecond; };
    const std::int64_t begin = std::time(nullptr);
    // The date starts at the real one and then moves with the table. Both clocks refer to the
    // local settings, which therefore must outlive the listener: they are declared before it.
    settings.server.clock = [&, begin] { return begin * 1000 + settings.steadyClock(); };
    server::NetworkSettings network;
    network.port = 0;  // any that is free
    server::NetworkServer listener(settings, network);
    // Set once the listener exists, because the parent starts the clients as soon as this isn't 0.
    table.port = listener.Port();
    while (!table.isOver) {
        // Read before polling: if the clock moves on during the poll, the server doesn't claim a
        // frame that it hasn't served from its start.
        const int frame = table.frame;
        listener.Poll(1ms);
        table.serverFrame = frame;
    }
}

// --- A client

class SoakingClient : public RealClient, public QM::MessageTarget {
public:
    // The faults are appended, because the parent writes to the same place when this client has
    // died.
    SoakingClient(Table& table, int number, const std::filesystem::path& faults)
        : m_table(table), m_seat(table.seats[static_cast<std::size_t>(number)]), m_faults(faults, std::ios::app) {
        Tolerate("");  // errors are what it looks for
        // Runs later, when the client is started, and reads the port then.
        installBackend = [&] {
            services::BackendClient::Install(
                services::MakeSocketTransport("127.0.0.1:" + std::to_string(table.port.load())));
        };
        beforeApplication = DevTools::Register;
        beforeFirstFrame = [] { DevTools::Start(); };
        // Waits until the clock is ahead of the frames run. When all is over it waits no more, so
        // that a client can't hang here.
        runFrame = [&](double seconds) {
            while (m_seat.framesRun >= table.frame && !table.isOver) std::this_thread::sleep_for(200us);
            // Counted as the frame begins. The clock may go one step further while this frame
            // still runs, but not two, as the parent then waits for the next count.
            ++m_seat.framesRun;
            engine::Loop::RunFrame(seconds);
        };
    }

    // Plays until the table is over. The listeners come before BeginTest, so that nothing from the
    // first match is missed.
    void Play(bool isPlanted) {
        GoHome();
        engine::AddLogListener([this](const engine::LogLine& line) {
            if (line.level == engine::LogLevel::Error) Tell(line.text);
        });
        // The server names the session with the result. It is kept for KeepRecording, which needs
        // it to ask for the match.
        services::Traffic::Instance().pushReceived.Add([this](const services::Json& push) {
            if (push["extCode"] == "matchResult") m_lastSession = push["data"]["sessionId"].AsString();
        });
        QM::Messaging::AddListener(Messages::OnQuitMatch, this, &SoakingClient::OnQuitMatch);
        DsyncTestManager& test = *DsyncTestManager::Instance();
        test.BeginTest();
        for (int lastMatch = m_table.Seconds(); !m_table.isOver;) {
            Frame();
            if (isPlanted) Plant();
            if (m_table.Seconds() >= m_recordingIsDue) KeepRecording();
            // The exchange stores the new count and returns the old one: if they differ, a match
            // was counted in this frame and the waiting starts anew.
            if (m_seat.matches.exchange(test.NumMatchesPlayed()) != test.NumMatchesPlayed())
                lastMatch = m_table.Seconds();
            if (m_table.Seconds() - lastMatch < c_longestWithoutMatch) continue;
            Tell("no match for 20 minutes");
            // Starts the wait again, so a client that is stuck tells of it every 20 minutes and
            // not in each frame.
            lastMatch = m_table.Seconds();
        }
    }

private:
    // When, what, where: a line each.
    void Tell(const std::string& what) {
        // ReadFaults takes this apart at the tabs and the end of the line, so line breaks within a
        // message become spaces.
        std::string line = std::to_string(m_table.Seconds()) + "\t" + what + "\t" + Whereabouts();
        std::ranges::replace(line, '\n', ' ');
        // The flush matters: the clients are ended by SIGKILL, and what was still in a buffer
        // would be lost.
        m_faults << line << std::endl;
    }

    // Called in each frame. The first online match gets an exception, an assertion and a desync.
    // Once this client is back in the front end its test is ended, so that it plays no more and
    // the complaint about 20 minutes without a match follows.
    void Plant() {
        if (m_hasPlanted && State() == GameStates::FrontEnd)
            DsyncTestManager::Instance()->EndTest();  // it stands still
        if (!GameManager::Instance()->IsInGameplayState() || !LockstepManager::Instance()->IsMultiplayer()) return;
        // Marks the planting as done and leaves if it was already, so the steps below run once.
        if (std::exchange(m_hasPlanted, true)) return;
        engine::Guarded(nullptr, "a planted step", [] { throw engine::Error("planted exception"); });
        QM::Debug::Assert(false, "planted assertion");
        GameManager& match = *GameManager::Instance();
        // The opponent's simulation still has the tower, so the two no longer agree.
        match.GetMatchController()->Debug_KillTower(*match.GetLocalPlayer());  // on this side only
    }

    // Each comparison adds 0 or 1. A match that ends in another way, such as a desync, is in none
    // of the three, so they can add up to less than the matches.
    void OnQuitMatch(GameManager::QuitType type) {
        using QuitType = GameManager::QuitType;
        m_seat.won += type == QuitType::Won;
        m_seat.lost += type == QuitType::Lost;
        m_seat.tied += type == QuitType::Tied;
        const LockstepManager& session = *LockstepManager::Instance();
        m_seat.online += session.IsMultiplayer();
        if (type != QuitType::Desynced) return;
        Tell("a desync");
        m_recordingIsDue = m_table.Seconds() + 10;  // by then the server has told which match it was
    }

    void KeepRecording() {
        // Cleared first, or Play would ask again in the next frame.
        m_recordingIsDue = c_never;
        // The session is copied, because another match may have replaced m_lastSession before the
        // answer comes.
        const auto keep = [sessionId = m_lastSession](const services::BackendAnswer& answer) {
            if (answer.HasErrors()) return;
            // Written to the working directory and not to the run's folder, which main removes at
            // the end.
            std::ofstream("desync_" + sessionId + ".replay") << answer.ScriptData()["replayData"].ToText();
        };
        const std::string match = services::Json::Object({{"sessionId", m_lastSession}}).ToText();
        GSRequestTracker::Send(services::BackendRequest::Event("Replay_RequestData", match), keep);
    }

    Table& m_table;
    Seat& m_seat;
    std::ofstream m_faults;
    std::string m_lastSession;  // of an online match
    int m_recordingIsDue = c_never;
    bool m_hasPlanted = false;
};

// --- What it came to

struct Fault {
    // How often it was told by all clients together. The other fields belong to the earliest time.
    int count = 0;
    int firstSecond = 0;
    int client = 0;
    std::string where;
};

// Joins the clients' lists into one, with the message as the key: the same words from two clients
// are one fault. A list that doesn't exist adds nothing.
std::map<std::string, Fault> ReadFaults(const std::filesystem::path& folder) {
    std::map<std::string, Fault> faults;
    for (int client = 0; client < c_clients; ++client) {
        std::ifstream file(folder / ("faults" + std::to_string(client)));
        for (std::string second, what, where;
             std::getline(file, second, '\t') && std::getline(file, what, '\t') && std::getline(file, where);) {
            Fault& fault = faults[what];
            // The count rises in any case, and the rest is replaced by an earlier sighting. If
            // client 0 tells of a fault at second 500 and client 1 at 300, the result is count 2,
            // second 300, client 1.
            if (fault.count++ == 0 || std::stoi(second) < fault.firstSecond)
                fault = {fault.count, std::stoi(second), client, where};
        }
    }
    return faults;
}

// Prints the sums and returns the exit code. It is 0 if there were no faults and some client
// played online: had no two met, a desync could not have shown itself.
int Report(const Table& table, const std::filesystem::path& folder) {
    for (int client = 0; client < c_clients; ++client) {
        const Seat& seat = table.seats[static_cast<std::size_t>(client)];
        std::printf("client %d: %d matches, %d of them online; %d won, %d lost, %d tied\n", client, seat.matches.load(),
                    seat.online.load(), seat.won.load(), seat.lost.load(), seat.tied.load());
    }
    const auto isOnline = [](const Seat& seat) { return seat.online > 0; };
    const bool haveMet = std::ranges::any_of(table.seats, isOnline);
    if (!haveMet) std::printf("no two clients have met\n");
    const auto faults = ReadFaults(folder);
    for (const auto& [what, fault] : faults) {
        // Second 3725 is printed as 1:02:05.
        std::printf("%d times, first after %d:%02d:%02d, client %d: %s\n    %s\n", fault.count,
                    fault.firstSecond / 3600, fault.firstSecond / 60 % 60, fault.firstSecond % 60, fault.client,
                    what.c_str(), fault.where.c_str());
    }
    std::printf("%zu distinct faults\n", faults.size());
    return faults.empty() && haveMet ? 0 : 1;
}

}  // namespace

int main(int argc, char** argv) {
    const double hours = argc > 1 ? std::atof(argv[1]) : 1;
    const bool isPlanted = argc > 2 && std::string_view(argv[2]) == "plant";
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / ("corvane-" + services::RandomHex(8));
    std::filesystem::create_directories(folder);
    // Mapped before any process is started, so that they all inherit the same memory. The
    // value-initialisation sets every counter and flag to zero.
    Table& table =
        *new (mmap(nullptr, sizeof(Table), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0)) Table{};
    const pid_t server = StartProcess([&] { Serve(table, folder); });
    while (table.port == 0) std::this_thread::sleep_for(1ms);

    std::array<pid_t, c_clients> clients{};
    for (int i = 0; i < c_clients; ++i) {
        clients[static_cast<std::size_t>(i)] = StartProcess([&, i] {
            // Set in the client's process alone: what it puts into the temporary directory goes to
            // the run's folder and is removed with it.
            setenv("TMPDIR", folder.c_str(), 1);
            SoakingClient(table, i, folder / ("faults" + std::to_string(i))).Play(isPlanted && i == 0);
        });
    }
    // Looks whether a client has ended, without waiting for it: waitpid returns 0 while it runs. A
    // death is marked, so that the clock stops waiting for it, and told in the format of Tell,
    // since the client can't do so itself.
    const auto notice = [&](std::size_t i) {
        if (table.seats[i].isDead || waitpid(clients[i], nullptr, WNOHANG) == 0) return;
        table.seats[i].isDead = true;
        std::ofstream(folder / ("faults" + std::to_string(i)), std::ios::app)
            << table.Seconds() << "\tthe client died\tat an unknown place\n";
    };
    while (table.Seconds() < hours * 3600) {
        // One step of the clock: the frame is announced, then the server and each living client
        // have to reach it. So the slowest sets the pace.
        const int frame = ++table.frame;
        // The death that is planted: client 1 at frame 2700, after 90 seconds of the common clock.
        if (isPlanted && frame == 90 * c_framesASecond) kill(clients[1], SIGKILL);
        while (table.serverFrame < frame) std::this_thread::sleep_for(100us);
        for (std::size_t i = 0; i < c_clients; ++i) {
            while (!table.seats[i].isDead && table.seats[i].framesRun < frame) {
                std::this_thread::sleep_for(100us);
                notice(i);
            }
        }
    }
    // The server leaves its loop by this and is only waited for. The clients may be anywhere in a
    // match and are killed.
    table.isOver = true;
    for (const pid_t process : clients) kill(process, SIGKILL);
    for (const pid_t process : clients) waitpid(process, nullptr, 0);
    waitpid(server, nullptr, 0);
    // Reads the lists of faults, so it comes before the folder is removed.
    const int code = Report(table, folder);
    std::filesystem::remove_all(folder);
    return code;
}
