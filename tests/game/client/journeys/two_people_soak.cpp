// Two clients, each a process with a finger of its own, run a guild and meet twice in battle on a real corvane-server.
// That one follows the machine's clock, so this takes real time; its game speed is raised.
#include <signal.h>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <cstdio>
#include <cstring>
#include <fstream>
#include <regex>
#include <sstream>
#include <thread>

#include "game/battleview/emotes/emote.h"
#include "game/battleview/hud_parts.h"
#include "game/player/model/player_manager.h"
#include "game/social/ui/page/social_screen.h"
#include "game/widgets/navigation/locked_carousel_screens.h"
#include "services/backend/backend_client.h"
#include "services/crypto.h"
#include "services/network/socket_transport.h"
#include "tests/game/client/journeys/card_player.h"
#include "tests/game/client/journeys/first_hour.h"
#include "tests/server/network/server_process.h"

namespace {

namespace fs = std::filesystem;
using SteadyClock = std::chrono::steady_clock;

// The relay drops a client that can't keep up.
#ifdef __SANITIZE_ADDRESS__
constexpr int c_gameSpeed = 3;
#else
constexpr int c_gameSpeed = 6;
#endif
constexpr int c_matches = 2;
constexpr double c_patience = 600;      // seconds
constexpr double c_longestFrame = 0.1;  // what a busy machine takes beyond it uses up none of the client's time-outs
constexpr const char* c_names[] = {"Ada", "Bram"};

// What the two tell each other, in shared memory.
struct Seat {
    std::atomic<int> meetings;
    std::atomic<int> winner;  // a seat, or -1
    std::atomic<int> points[2];
    std::atomic<SteadyClock::rep> lastDeed;  // in the guild: when
};
using Table = std::array<Seat, 2>;

void Require(bool holds, const std::string& what) {
    if (!holds) throw engine::Error("it isn't so that " + what);
}

class Person : RealClient {
public:
    Person(Table& table, int seat, const std::string& address)
        : m_seat(seat), m_otherSeat(1 - seat), m_mine(table[seat]), m_others(table[1 - seat]) {
        installBackend = [=] { services::BackendClient::Install(services::MakeSocketTransport(address)); };
        if (!pictureFolder.empty()) pictureFolder /= c_names[seat];
        beforeFirstFrame = [] { LockedCarouselScreens::Instance()->m_entries.clear(); };  // of new players
        frameSeconds = 1.0 / 60;
        runFrame = [last = SteadyClock::now()](double seconds) mutable {
            std::this_thread::sleep_until(last + std::chrono::duration<double>(seconds));
            const auto before = std::exchange(last, SteadyClock::now());
            engine::Loop::RunFrame(std::min(std::chrono::duration<double>(last - before).count(), c_longestFrame));
        };
    }

    void Play() {
        GoHome();
        FirstHour(*this).TakeTheName(c_names[m_seat]);
        m_seat == 0 ? LeadAGuild() : FollowALeader();
        for (int match = 0; match < c_matches; ++match) {
            const int wonBefore = Me().Won(), lostBefore = Me().Lost();
            Meet();
            ExchangeEmotes();
            Fight(match > 0 && m_seat == 0 ? 1 : 1000);
            CompareResults();
            GoHome();
            const int winner = m_mine.winner;
            Require(Me().Won() == wonBefore + (winner == m_seat) && Me().Lost() == lostBefore + (winner == m_otherSeat),
                    "the server has the same winner");
            Step("home");
        }
    }

private:
    static GameManager& Match() { return *GameManager::Instance(); }
    static PlayerData& Me() { return PlayerManager::Player(); }

    void AwaitTheOther() {
        const int meeting = ++m_mine.meetings;
        const auto isThere = [&] { return m_others.meetings >= meeting; };
        Await("the other", isThere, c_patience);
    }

    // --- One founds a guild, and the other finds it

    static SocialDataStore& Guilds() { return *SocialDataStore::Instance(); }
    static const GuildPtr& Guild() { return Guilds().CurrentGuild(); }
    void OpenGuildsPage() {
        Tap("SocialNavButton");
        Await("the guilds", [] { return Guilds().PlayerGuildState() == PlayerGuildState::NotInGuild; });
    }
    static SteadyClock::rep Now() { return SteadyClock::now().time_since_epoch().count(); }
    void Do(const std::string& button) {
        Tap(button);
        m_mine.lastDeed = Now();
    }
    void AwaitDeed(const std::string& what, const std::function<bool()>& isDone) {
        Await(what, isDone, c_patience);
        const std::chrono::duration<double> passed = SteadyClock::duration(Now() - m_others.lastDeed);
        std::printf("%s sees %s after %.2f s\n", c_names[m_seat], what.c_str(), passed.count());
    }

    void LeadAGuild() {
        OpenGuildsPage();
        Tap("Guildless/Found");
        Tap("DLG_ConfigureGuild/Name/Field");
        Type("Night Owls");
        Tap("DLG_ConfigureGuild/Info/Field");
        Type("We hoot.");
        Tap("DLG_ConfigureGuild/Found");
        Await("the guild", [] { return Guild() != nullptr; });
        AwaitTheOther();
        AwaitDeed("a new member", [] { return Guild()->MemberCount() == 2; });
        Step("guild");

        const SocialPlayerPtr member = Guild()->GetMember(1);
        SocialScreen::ShowGuildMemberProfile(member->PlayerId());
        Tap("DLG_RemotePlayerProfile/ChangeRole");
        Tap("DLG_PlayerRank/Officer");
        Do("DLG_PlayerRank/Save");
        AwaitTheOther();
        Tap("Actions/Edit");
        Tap("DLG_ConfigureGuild/Private");
        Do("DLG_ConfigureGuild/Save");
        AwaitTheOther();
        SocialScreen::ShowGuildMemberProfile(member->PlayerId());
        AwaitInReach("DLG_RemotePlayerProfile/Kick");
        Step("officer");
        Tap("DLG_RemotePlayerProfile/Kick");
        Do("DLG_General/Second");
        AwaitTheOther();
        Await("an empty place", [] { return Guild()->MemberCount() == 1; });
        GoHome();
    }

    void FollowALeader() {
        OpenGuildsPage();
        AwaitTheOther();
        Tap("Guildless/Search");
        Type("owl");
        Press(engine::Key::Enter);
        const auto isFound = [] {
            const auto found = Guilds().GetSortedListOfKnownGuilds(GuildSource::SearchResults);
            return found.size() == 1 && found[0]->GuildDisplayName() == "Night Owls";
        };
        Await("the other's guild", isFound, c_patience);
        Tap("Guilds/Guild");
        Do("DLG_JoinGuild/Join");
        Await("the guild", [] { return Guild() != nullptr; });
        AwaitDeed("a promotion", [] { return Guilds().GetLocalPlayerGuildRole() == GuildRole::Officer; });
        AwaitTheOther();
        AwaitDeed("an edit", [] { return Guild()->IsPrivate(); });
        AwaitTheOther();
        AwaitDeed("the end", [] { return !Guild(); });
        AwaitTheOther();
        GoHome();
    }

    // --- A battle

    void Meet() {
        AwaitTheOther();
        Tap("HomeScreen/Battle");
        const auto hasBegun = [] { return Match().IsInGameplayState() && Match().IntroFinished(); };
        Await("the battle", hasBegun, c_patience);
        Require(
            LockstepManager::Instance()->IsMultiplayer() && SidePlayer(false)->DisplayName() == c_names[m_otherSeat],
            "the opponent is the other person");
    }

    // Each watches for the other's while it sends its own.
    void ExchangeEmotes() {
        const std::string expected = SidePlayer(false)->Emotes().at(m_otherSeat).emoteId;
        bool hasSeenIt = false;
        const auto frame = runFrame;
        runFrame = [&](double seconds) {
            frame(seconds);
            const engine::SceneObject* const bubble = Find("BubbleRemote");
            hasSeenIt |= bubble && bubble->GetComponent<HUDEmoteActive>()->EmoteId() == expected;
        };
        AwaitTheOther();
        Tap("Picker/Toggle");
        const engine::Ref<engine::SceneObject> entries = &AwaitInReach("Picker/Entries");
        Drag(MiddleOf(entries->Child(m_seat)), MiddleOf(entries->Child(m_seat)));
        Await("the other's emote", [&] { return hasSeenIt; });
        runFrame = frame;
    }

    void Fight(int mostCards) {
        CardPlayer player;
        while (State() == GameStates::InGame && Match().IsInGameplayState()) {
            player.CardsPlayed() < mostCards ? player.TakeATurn() : Frame();
        }
        Require(Match().IsInGameFinishedState(), "the match is played to its end: " + Whereabouts());
        Require(player.CardsPlayed() > 0, "a finger plays cards");
    }

    void CompareResults() {
        AwaitInReach("Results/Continue");
        Step("results");
        const bool crownsMe = Find("Results/LocalWinner"), crownsTheOther = Find("Results/RemoteWinner");
        m_mine.winner = crownsMe == crownsTheOther ? -1 : crownsMe ? m_seat : m_otherSeat;
        m_mine.points[m_seat] = Match().GetVictoryPointsForPlayer(*SidePlayer(true));
        m_mine.points[m_otherSeat] = Match().GetVictoryPointsForPlayer(*SidePlayer(false));
        AwaitTheOther();
        Require(m_mine.winner == m_others.winner, "both see the same winner");
        Require(std::ranges::equal(m_mine.points, m_others.points), "both see the same score");
        std::printf("%s sees %d : %d\n", c_names[m_seat], m_mine.points[0].load(), m_mine.points[1].load());
    }

    const int m_seat, m_otherSeat;
    Seat& m_mine;
    const Seat& m_others;
};

pid_t StartProcess(const std::function<void()>& work) {
    const pid_t process = fork();
    if (process != 0) return process;
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    int status = 0;
    try {
        work();
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        status = 1;
    }
    std::fflush(stdout);
    std::_Exit(status);
}

void Change(const fs::path& file, const char* setting, const std::string& value) {
    std::stringstream text;
    text << std::ifstream(file).rdbuf();
    std::ofstream(file) << std::regex_replace(text.str(), std::regex("(" + std::string(setting) + ") *[\\d.]+"),
                                              "$1 " + value);
}

// The rules' data as they are, but for the speed, for what a new player needs to found a guild, and for gifts, whose
// dialog comes at any moment.
fs::path FasterContent(const fs::path& folder) {
    const fs::path source = engine::Content::DefaultFolder(), content = folder / "content";
    fs::create_directories(content);
    fs::create_directory_symlink(fs::absolute(source / "resources"), content / "resources");
    fs::copy(source / "server", content / "server");
    Change(content / "server/matches.json", R"("gameSpeedMultiplier":)", std::to_string(c_gameSpeed));
    Change(content / "server/properties.json", R"("minCreationLevel":)", "1");
    Change(content / "server/properties.json", R"("creationCost": \{ "currencyType": "softCurrency", "amount":)",
           "100");
    std::ofstream(content / "server/gifts.json") << R"({ "asset": "DataFile", "data": { "gifts": [] } })";
    return content;
}

bool BothEnjoyTheEvening(const fs::path& folder) {
    ServerProcess server({"--content", FasterContent(folder), "--database", folder / "server.db", "--skip-training"});
    const std::string address = server.WaitForAddress();
    Table& table =
        *new (mmap(nullptr, sizeof(Table), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0)) Table{};
    std::vector<pid_t> people;
    for (const int seat : {0, 1}) {
        people.push_back(StartProcess([&] {
            setenv("TMPDIR", folder.c_str(), 1);  // one that is killed leaves nothing behind
            Person(table, seat, address).Play();
        }));
    }
    for (int status = 0; !people.empty();) {
        const bool isPerson = std::erase(people, wait(&status)) == 1;
        if (isPerson && status == 0) continue;
        std::fprintf(stderr, "%s has ended: %s\n", isPerson ? "a client" : "the server",
                     WIFSIGNALED(status) ? strsignal(WTERMSIG(status)) : "by itself");
        for (const pid_t person : people) {
            kill(person, SIGKILL);
            waitpid(person, nullptr, 0);
        }
        return false;
    }
    return true;
}

}  // namespace

int main() {
    const fs::path folder = fs::temp_directory_path() / ("corvane-" + services::RandomHex(8));
    const bool enjoyed = BothEnjoyTheEvening(folder);
    fs::remove_all(folder);
    return enjoyed ? 0 : 1;
}
