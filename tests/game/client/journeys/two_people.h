#pragma once

#include <sys/mman.h>
#include <unistd.h>

#include <array>
#include <atomic>
#include <cstdio>
#include <cstring>
#include <fstream>
#include <functional>
#include <string>
#include <thread>
#include <vector>

#include "game/battleview/hud_parts.h"
#include "game/widgets/navigation/locked_carousel_screens.h"
#include "server/data/game_data.h"
#include "services/backend/backend_client.h"
#include "services/crypto.h"
#include "services/network/socket_transport.h"
#include "tests/game/client/journeys/card_player.h"
#include "tests/game/client/journeys/first_hour.h"
#include "tests/game/client/online/child_process.h"
#include "tests/server/network/server_process.h"

// Two clients, each a process with a finger of its own, on a real corvane-server. That one follows the machine's clock,
// so this takes real time; its game speed is raised. A program derives the two from Person, and its main is
// `return SpendAnEvening<...>();`

// The relay drops a client that can't keep up.
#ifdef __SANITIZE_ADDRESS__
constexpr int c_gameSpeed = 3;
#else
constexpr int c_gameSpeed = 6;
#endif
constexpr double c_patience = 600;      // seconds
constexpr double c_longestFrame = 0.1;  // what a busy machine takes beyond it uses up none of the client's time-outs

// What the two tell each other, in shared memory.
struct Seat {
    std::atomic<int> meetings;
    std::atomic<std::int64_t> told;
    std::atomic<bool> hasFailed;
    std::atomic<std::chrono::steady_clock::rep> lastDeed;  // when
};
using Table = std::array<Seat, 2>;

inline void Require(bool holds, const std::string& what) {
    if (!holds) throw engine::Error("it isn't so that " + what);
}

class Person : protected RealClient {
public:
    static constexpr const char* c_names[] = {"Ada", "Bram"};

    Person(Table& table, int seat, const std::string& address)
        : m_seat(seat), m_otherSeat(1 - seat), m_mine(table[seat]), m_others(table[1 - seat]) {
        installBackend = [=] { services::BackendClient::Install(services::MakeSocketTransport(address)); };
        if (!pictureFolder.empty()) pictureFolder /= c_names[seat];
        beforeFirstFrame = [] { LockedCarouselScreens::Instance()->m_entries.clear(); };  // of new players
        frameSeconds = 1.0 / 60;
        runFrame = [this, last = SteadyClock::now()](double seconds) mutable {
            if (m_others.hasFailed) throw engine::Error("meanwhile " + Whereabouts());
            std::this_thread::sleep_until(last + std::chrono::duration<double>(seconds));
            const auto before = std::exchange(last, SteadyClock::now());
            engine::Loop::RunFrame(std::min(std::chrono::duration<double>(last - before).count(), c_longestFrame));
        };
    }

    void Arrive() {
        GoHome();
        FirstHour(*this).TakeTheName(c_names[m_seat]);
    }

protected:
    using SteadyClock = std::chrono::steady_clock;

    static GameManager& Match() { return *GameManager::Instance(); }

    void AwaitTheOther() {
        const int meeting = ++m_mine.meetings;
        const auto isThere = [&] { return m_others.meetings >= meeting; };
        Await("the other", isThere, c_patience);
    }
    // What the other tells at the same moment.
    std::int64_t Exchange(std::int64_t own) {
        m_mine.told = own;
        AwaitTheOther();
        const std::int64_t others = m_others.told;
        AwaitTheOther();  // before either tells something else
        return others;
    }

    void AwaitBattle() {
        const auto hasBegun = [] { return Match().IsInGameplayState() && Match().IntroFinished(); };
        Await("the battle", hasBegun, c_patience);
        Require(
            LockstepManager::Instance()->IsMultiplayer() && SidePlayer(false)->DisplayName() == c_names[m_otherSeat],
            "the opponent is the other person");
    }
    void Fight(int mostCards = 1000) {
        CardPlayer player;
        while (State() == GameStates::InGame && Match().IsInGameplayState()) {
            player.CardsPlayed() < mostCards ? player.TakeATurn() : Frame();
        }
        Require(Match().IsInGameFinishedState(), "the match is played to its end: " + Whereabouts());
        Require(player.CardsPlayed() > 0, "a finger plays cards");
        AwaitInReach("Results/Continue");
        Step("results");
    }

    const int m_seat, m_otherSeat;
    Seat& m_mine;
    const Seat& m_others;
};

// The rules' data as they are, but for the speed, for gifts, whose dialog comes at any moment, and for what new players
// would have to wait for in guilds.
inline std::filesystem::path HurriedContent(const std::filesystem::path& folder) {
    namespace fs = std::filesystem;
    const fs::path source = engine::Content::DefaultFolder(), content = folder / "content";
    fs::create_directories(content);
    fs::create_directory_symlink(fs::absolute(source / "resources"), content / "resources");
    fs::copy(source / "server", content / "server");
    const auto change = [&](const char* name, const std::function<void(services::Json&)>& hurry) {
        services::Json data = server::ReadDataFile(source, name);
        hurry(data);
        std::ofstream(content / server::DataFilePath(name)) << services::Json::Object({{"data", data}}).ToText();
    };
    using services::Json;
    change("matches", [](Json& data) { data["gameSpeedMultiplier"] = c_gameSpeed; });
    change("gifts", [](Json& data) { data["gifts"] = Json::Array(); });
    change("feeds", [](Json& data) { data["fromResidents"] = Json::Array({0, 0, 0}); });
    change("properties", [](Json& data) {
        data["CardDonationSettings"]["minGuildMembershipTimeBeforeDonatingInHours"] = 0;
        data["GuildConfigInfo"]["minCreationLevel"] = 1;
        data["PresenceTimeout"]["timeoutSeconds"] = c_patience;  // a client on a busy machine is late with its news
        data["GuildConfigInfo"]["creationCost"]["amount"] = 100;
    });
    return content;
}

inline bool BothEnjoyTheEvening(const std::filesystem::path& folder,
                                const std::function<void(Table& table, int seat, const std::string& address)>& play) {
    ServerProcess server({"--content", HurriedContent(folder), "--database", folder / "server.db", "--skip-training"});
    const std::string address = server.WaitForAddress();
    Table& table =
        *new (mmap(nullptr, sizeof(Table), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0)) Table{};
    std::vector<pid_t> people;
    for (const int seat : {0, 1}) {
        people.push_back(StartProcess([&] {
            setenv("TMPDIR", folder.c_str(), 1);  // one that is killed leaves nothing behind
            try {
                play(table, seat, address);
            } catch (const std::exception&) {
                table[seat].hasFailed = true;  // then the other one tells where he stands
                throw;
            }
        }));
    }
    for (int status = 0; !people.empty();) {
        const bool isPerson = std::erase(people, wait(&status)) == 1;
        if (isPerson && status == 0) continue;
        std::fprintf(stderr, "%s has ended: %s\n", isPerson ? "a client" : "the server",
                     WIFSIGNALED(status) ? strsignal(WTERMSIG(status)) : "by itself");
        std::this_thread::sleep_for(std::chrono::seconds(3));
        for (const pid_t person : people) {
            kill(person, SIGKILL);
            waitpid(person, nullptr, 0);
        }
        return false;
    }
    return true;
}

// The program's exit code.
template <class Guest>
int SpendAnEvening() {
    const auto folder = std::filesystem::temp_directory_path() / ("corvane-" + services::RandomHex(8));
    const bool enjoyed = BothEnjoyTheEvening(folder, [](Table& table, int seat, const std::string& address) {
        Guest guest(table, seat, address);
        guest.Arrive();
        guest.Play();
    });
    std::filesystem::remove_all(folder);
    return enjoyed ? 0 : 1;
}
