/*
 * Hosts the client's singletons and boot sequence, by default with a server beside them, and
 * drives them frame by frame. Start sets up folder, clock and backend before the application; each
 * Frame then steps the boot or, once at the front end, refreshes matchmaking around one poll and
 * one turn of the loop. RunUntil, Ask and AwaitDialog wait by running such frames, so a boot,
 * reload or match goes on while a test waits. Stop keeps the date and the folder, so that a later
 * Start finds the same saved data.
 */
#pragma once

#include <chrono>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/log.h"
#include "engine/base/reset.h"
#include "engine/device/data_folder.h"
#include "engine/device/stored_settings.h"
#include "engine/time/clock.h"
#include "engine/time/loop.h"
#include "game/client/gallery/stage.h"
#include "game/client/start_up.h"
#include "game/match/offline/offline_application.h"
#include "game/online/matchmaking/matchmaking_manager.h"
#include "game/online/providers/client_compatibility_provider.h"
#include "game/online/providers/server_maintenance_provider.h"
#include "game/online/session/login/login_provider.h"
#include "game/online/session/requests_handler.h"
#include "game/platform/privacy/compliance.h"
#include "game/player/model/player_requests.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "server/host/own_server.h"
#include "server/levers.h"
#include "services/backend/backend_client.h"
#include "services/crypto.h"
#include "tests/game/first_date.h"

// The whole client with its dialogs and a real server, in a data folder of its own. In place of the application it
// signs in as the boot does, reloads when asked to, and leads the matches that matchmaking prepares.
//
//     class Quests : public testing::Test, public TestClient {};
//     TEST_F(Quests, ...) {
//         SignIn();                                  // a new player, at the front end
//         Levers().LoseNextAnswer("Quests_Reroll");
//         ASSERT_TRUE(RunUntil([] { return ...; }));
//         Restart();                                 // the same player, in a new process
//     }
class TestClient : public QM::MessageTarget {
public:
    enum class Phase { Booting, Login, FrontEnd };
    // A hair over a thirtieth, so that whole seconds don't come out one frame long through
    // rounding: 30 frames make 1.00003 s, and RunFor(1) runs exactly 30.
    static constexpr double c_frame = 1.0 / 30 + 1e-6;

    TestClient() {
        // The sink captures this object, so the one before it is kept and put back by the
        // destructor. An error line lands in both lists.
        m_sink = engine::SetLogSink([this](engine::LogLevel level, std::string_view line) {
            log.emplace_back(line);
            if (level == engine::LogLevel::Error) errors.emplace_back(line);
        });
    }
    ~TestClient() {
        // Shutting down may still log, and the sink writes into members, so it is taken away only
        // after this. The folder goes last, when the process that used it has been reset.
        Stop();
        engine::SetLogSink(m_sink);
        std::filesystem::remove_all(folder);
    }

    // --- The process
    // Up to its first scene; frames then boot it.
    void Start() {
        StartClientProcess();
        engine::DataFolder::Open(folder);
        // The first start uses the test date; later ones take up the date that Stop read, so the
        // client's time doesn't jump back at a restart.
        engine::Clock::SetUtcNow(m_date);
        installBackend();
        UIStage::Open(QM::Language::en_GB, 1920, 1080);
        if (consents) Compliance::SetGDPRAccepted(true);
        m_application.emplace();
        Messaging::AddListener(Messages::OnRequestReloadGame, this, &TestClient::OnRequestReloadGame);
        Messaging::AddListener(Messages::OnBackEndAuthenticated, this, &TestClient::OnAttemptAnswered);
        Messaging::AddListener(Messages::OnStartMatchmaking, this, &TestClient::OnMatchPrepared);
        BeginBoot();
    }
    void Stop() {
        if (m_application) {
            engine::StoredSettings::SaveChanges();
            m_date = engine::Clock::UtcNow();
        }
        m_application.reset();
        m_own = nullptr;
        engine::ResetProcess();
    }
    // As a new player where the login screen would be shown. Raises an error when the front end isn't reached.
    void SignIn() {
        if (!m_application) Start();
        // The boot either gets to the front end with saved credentials or an automatic login, or
        // rests at Login. Running out of time isn't an error yet: the wait after it decides, with
        // 30 s more.
        RunUntil([&] { return phase == Phase::FrontEnd || (phase == Phase::Login && Session().IsAvailable()); }, 60);
        if (phase == Phase::Login) Session().Login();
        if (!RunUntil([&] { return phase == Phase::FrontEnd; })) throw engine::Error("the client didn't sign in");
        RunFor(1);  // the providers' first answers
    }
    // The own server starts anew as well, from its database.
    void Restart() {
        Stop();
        SignIn();
    }

    // --- Time
    void Frame(double seconds = c_frame) {
        if (beforeFrame) beforeFrame();
        // Cleared before the reload runs, so a request made during it is served in the next frame.
        // Reloading here rather than in the listener keeps it out of the code that asked.
        if (std::exchange(m_reloadRequested, false)) Reload();
        if (phase != Phase::FrontEnd) Boot();
        m_application->Poll();
        engine::Loop::RunFrame(seconds);
        if (phase == Phase::FrontEnd && !IsInMatch()) MatchmakingManager::Instance()->Refresh();
    }
    void RunFor(double seconds) {
        RunUntil([] { return false; }, seconds);
    }
    bool RunUntil(const std::function<bool()>& done, double mostSeconds = 30) {
        // The condition is asked before each frame and once more at the end, so one that already
        // holds costs no frame, and it must bear being asked twice. The seconds are simulated: the
        // default 30 is at most 900 frames.
        for (double passed = 0; passed < mostSeconds && !done(); passed += c_frame) Frame();
        return done();
    }
    // For everybody; the client is told by the next answer.
    void PassTime(std::int64_t milliseconds) {
        Levers().MoveClock(milliseconds);
        GSRequestTracker::Send(Player_ValidateLevelRequest());
        RunFor(0.5);
    }

    // --- The server
    server::OwnServer& Own() { return *m_own; }
    server::Levers& Levers() { return m_own->GetServer().TestLevers(); }
    std::vector<services::Json> RequestsSeen(const std::string& key) {  // their attributes, from anybody
        std::vector<services::Json> seen;
        for (const auto& request : Levers().RequestsSeen()) {
            if (request.key == key) seen.push_back(request.attributes);
        }
        return seen;
    }
    services::BackendAnswer Ask(services::BackendClient& client, services::BackendRequest request) {
        // Shared with the callback, so an answer that comes after the wait has given up still has
        // somewhere to go. Without an answer in 30 s, value() throws std::bad_optional_access.
        const auto answer = std::make_shared<std::optional<services::BackendAnswer>>();
        client.Send(std::move(request), [answer](const services::BackendAnswer& given) { *answer = given; });
        RunUntil([&] { return answer->has_value(); });
        return answer->value();
    }
    services::BackendAnswer Ask(const std::string& eventKey, std::string_view attributes = "{}") {
        return Ask(services::BackendClient::Current(), services::BackendRequest::Event(eventKey, attributes));
    }
    // Somebody else's line to the server, connected. It must go before the process is reset.
    std::unique_ptr<services::BackendClient> AnotherDevice() {
        auto other =
            std::make_unique<services::BackendClient>(m_own->shared_from_this(), folder / services::RandomHex(4));
        other->Initialise();
        return other;
    }
    std::unique_ptr<services::BackendClient> AnotherPlayer() {
        auto other = AnotherDevice();
        Ask(*other, services::BackendRequest::Registration("Other", services::RandomHex(16), services::RandomHex(16)));
        return other;
    }

    // --- What the player sees
    static GameServerBackend& Session() { return *GameServerBackend::Instance(); }
    OfflineApplication& Application() { return *m_application; }
    bool IsInMatch() const { return m_application->CurrentState() != GameStates::FrontEnd; }
    template <class Definition>
    static const Definition* ShownDialog() {
        // Null stands for no dialog as well as for one of another type, so AwaitDialog waits past
        // others but doesn't answer them.
        const DialogInstancePtr& dialog = UIDialogManager::Instance()->CurrentDialog();
        return dialog ? dynamic_cast<const Definition*>(dialog->BaseDefinition()) : nullptr;
    }
    template <class Definition>
    const Definition* AwaitDialog() {
        RunUntil([] { return ShownDialog<Definition>() != nullptr; });
        return ShownDialog<Definition>();
    }
    static void AnswerDialog(const DialogChoice& choice) { UIDialogManager::Instance()->CompleteCurrentDialog(choice); }
    static bool HasDialog() { return UIDialogManager::Instance()->IsDialogActiveOrQueued(); }

    // --- To be changed before Start
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / ("corvane-" + services::RandomHex(8));
    bool consents = true;
    std::function<void()> beforeFrame;
    std::function<void(server::HostSettings&)> changeServerSettings;
    std::function<void()> installBackend = [this] {
        server::HostSettings settings = server::HostSettings::ForTests();
        std::filesystem::create_directories(folder);
        settings.server.database = folder / "server.db";
        // Comes after the defaults, so a test may override them, and runs again at every Start.
        // The default database path stays the same between starts, which is what keeps the player.
        if (changeServerSettings) changeServerSettings(settings);
        m_own = &server::OwnServer::Install(settings);
    };

    // --- What has happened
    Phase phase = Phase::Booting;
    std::vector<std::string> reloads;  // their reasons
    std::vector<std::string> log;
    std::vector<std::string> errors;

private:
    // None lets saved credentials be tried, Waiting holds Boot back, and Received keeps a failed
    // saved name from being tried again and again.
    enum class Attempt { None, Waiting, Received };

    void BeginBoot() {
        phase = Phase::Booting;
        m_permitted = false;
        m_attempt = Attempt::None;
        Messaging::Dispatch(Messages::OnBootStart);
    }

    void Boot() {
        // Called in each frame until the front end is reached; a bare return means to look again
        // in the next.
        if (!Compliance::GDPRAccepted() || !ServerMaintenanceProvider::CanPlayGame()) return;
        if (!std::exchange(m_permitted, true)) {
            Session().SetPermissionToConnect(true);
            Session().Init();
        }
        if (m_attempt == Attempt::Waiting) return;
        if (GSRequestsHandler::HasGameServerAuthToken()) {
            if (!Session().IsAuthenticated() || !ClientCompatibilityProvider::CanPlayGame()) return;
            phase = Phase::FrontEnd;
            return Messaging::Dispatch(Messages::OnFEStart, true);
        }
        if (phase == Phase::Login) return;
        const bool bySavedName = m_attempt == Attempt::None && GameServerBackend::HasLoginCredentials();
        if (bySavedName || LoginProvider::Instance()->CanAutoLogin()) {
            if (!Session().IsAvailable()) return;
            m_attempt = Attempt::Waiting;
            if (bySavedName) return Session().LoginWithSavedCredentials();
            // The answer puts the attempt back to None, so credentials saved in the meantime can
            // be used in the next frame.
            return LoginProvider::Instance()->TryToAutoLoginToNativeSocialPlatform(
                [this](bool) { m_attempt = Attempt::None; });
        }
        if (!Session().IsAuthenticating()) phase = Phase::Login;
    }

    void Reload() {
        if (IsInMatch()) m_application->UpdateState(GameStates::ExitingGame);
        Messaging::Dispatch(Messages::OnReloadGame);
        // The loop runs directly, since Frame would also poll the application and could start to
        // boot in the middle of the reload.
        for (int frame = 0; frame < 3; ++frame) engine::Loop::RunFrame(c_frame);  // scenes go and come
        Session().Init();
        BeginBoot();
    }

    void OnRequestReloadGame(const std::string& reason) {
        reloads.push_back(reason);
        m_reloadRequested = true;
    }
    void OnAttemptAnswered(bool /*success*/) { m_attempt = Attempt::Received; }
    void OnMatchPrepared(const std::string& /*step*/) { m_application->StartMatch(); }

    engine::LogSink m_sink;
    server::OwnServer* m_own = nullptr;
    std::chrono::system_clock::time_point m_date = FirstTestDate();  // of the next start
    std::optional<OfflineApplication> m_application;
    bool m_permitted = false;
    Attempt m_attempt = Attempt::None;
    bool m_reloadRequested = false;
};
