#pragma once

#include <algorithm>
#include <chrono>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <optional>
#include <random>
#include <string>
#include <vector>

#include "engine/base/log.h"
#include "engine/base/reset.h"
#include "engine/canvas/raycaster.h"
#include "engine/canvas/rect_transform.h"
#include "engine/content/content.h"
#include "engine/device/device.h"
#include "engine/device/input.h"
#include "engine/device/stored_settings.h"
#include "engine/objects/scene.h"
#include "engine/shown/views/camera.h"
#include "engine/time/loop.h"
#include "engine/window/window.h"
#include "game/appflow/bundles/asset_bundle_manager.h"
#include "game/appflow/states/corvane_fsm.h"
#include "game/client/start_up.h"
#include "game/ui/cameras/ui_camera.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/input/pointer_input_module.h"
#include "game/ui/overlays/screen_fade.h"
#include "game/ui/text/tag.h"
#include "game/ui/ui_surroundings.h"
#include "server/host/own_server.h"
#include "server/levers.h"
#include "tests/game/first_date.h"

// The client as `corvane` starts it, with a server of its own and an empty data folder, and a finger that taps objects
// by their names. An error in the log, and whatever doesn't come, raise an error that says where the client stands.
// There is one at a time. See docs/journeys.md.
//
//     class Options : public testing::Test, public RealClient {};
//     TEST_F(Options, ...) {
//         EnterFrontEnd();            // starts it, consents, and logs in as a new player
//         Tap("Menu");
//         Tap("Options/Music");       // the object "Music" somewhere below one named "Options"
//         SavePicture("/tmp/a.png");  // to look at it
//         Restart();                  // the same device, a new process
//     }
class RealClient {
public:
    static constexpr double c_frame = 1.0 / 30 + 1e-6;

    class WaitedInVain : public engine::Error {
        using Error::Error;
    };

    RealClient();
    RealClient(const RealClient&) = delete;
    ~RealClient();

    // --- The process
    // Before Start: the random numbers of engine, opponent and server,
    void SeedNumbers(std::uint32_t seed) { m_random.emplace(seed); }
    void Seed(std::uint32_t seed);  // and the date, too
    void Start();
    void Stop();
    void Kill();  // what isn't on the disk yet is lost
    void Restart();
    bool IsRunning() const { return m_isRunning; }
    server::OwnServer& Own() { return *m_own; }
    server::Levers& Levers() { return m_own->GetServer().TestLevers(); }
    std::filesystem::path ServerDatabase() const { return folder / "server.db"; }

    // --- The log
    void Tolerate(std::string words);  // errors that hold them are expected from here on
    // Hears of errors that came after the last frame. Without it, they end the program.
    static inline void (*onLastErrors)(const std::string& message) = nullptr;

    // --- Time. No frame follows the one in which the client quits.
    static void Frame();
    static void Wait(double seconds);
    // Frames in which the client waits for the machine don't count.
    static void Await(const std::string& what, const std::function<bool()>& hasCome, double mostSeconds = 60);
    static void Await(GameStates state, double mostSeconds = 60);

    // --- What the player sees
    static GameStates State();
    static std::string ScreenName();  // of the current screen and dialog; empty for none
    static std::string DialogName();
    static std::string DialogText();
    static bool IsUncovered();
    static bool IsAtHome();  // and nothing keeps the player from a battle
    static std::string Whereabouts();

    // The active objects of that name, or of the last name of a path.
    static std::vector<engine::SceneObject*> FindAll(std::string_view path);
    static engine::SceneObject* Find(std::string_view path);
    static engine::Vec2 MiddleOf(const engine::SceneObject& object);  // in pixels
    // A finger would reach it now: it is seen, on the screen, and nothing lies over it.
    static bool IsInReach(const engine::SceneObject& object);
    static engine::SceneObject* FindInReach(std::string_view path);  // none while somebody blocks input
    static engine::SceneObject& AwaitInReach(const std::string& path);

    // --- What the player does
    static void Finger(engine::TouchPhase phase, engine::Vec2 position, int finger = 0);  // and a frame
    static void Drag(engine::Vec2 from, engine::Vec2 to);
    static void Carry(const std::string& path, const std::string& onto);  // holds it until it lifts
    static void Tap(const std::string& path);  // waits until it is in reach, and for what moves to come to rest
    static bool TapIfInReach(const std::string& path);
    static void TapQuickly(engine::Vec2 spot, int times, double seconds);  // from one to the next, whatever comes
    static void Press(engine::Key key);
    static void Type(const std::string& text);

    // --- Lessons
    static const UITag* Shown();  // what one wants to be tapped now
    static void FollowTheHand(const UITag& shown);
    static void GiveAName();  // in the dialog that asks for it

    // --- The usual ways
    static void GoOn();  // taps whatever stands between the player and the front end
    void EnterFrontEnd();
    void GoHome();  // from anywhere: by the ways on, the ways back, as a lesson wants it, and by sitting out a battle
    static void EnterBattle();
    static void WinBattle();  // at once, and without asking the server
    // A battle is fought for so many seconds, and won. Then its recording runs.
    void WatchOwnBattle(double seconds);

    // --- Pictures
    void Step(const std::string& name);  // a journey has come to something worth seeing
    static void SavePicture(const std::filesystem::path& file);

    // --- To be changed before Start
    const std::filesystem::path folder;
    std::filesystem::path contentFolder;               // of the client, in the place of the project's
    std::vector<std::filesystem::path> servedFolders;  // beside the server's own files
    std::function<void(server::HostSettings&)> changeServerSettings;
    std::function<void()> installBackend;         // in the place of the own server
    std::optional<engine::WindowOptions> window;  // in which every frame is drawn
    std::filesystem::path pictureFolder;          // gets one for each step, 1280 x 720; at first $CORVANE_PICTURES
    std::function<void()> beforeApplication;      // of each start, when classes can still be named
    std::function<void()> beforeFirstFrame;       // of each start
    std::function<void(const std::string& name)> onStep;
    bool hasMouse = false;  // what the finger did, the mouse does; a touch screen is still listed
    double frameSeconds = c_frame;
    std::function<void(double seconds)> runFrame = engine::Loop::RunFrame;  // for whoever times, paces or disturbs them

    std::vector<std::string> errors;  // of the log, but for the tolerated

private:
    static RealClient& Current();
    void InstallOwnServer();
    void OnLogged(engine::LogLevel level, std::string_view line);

    engine::LogSink m_sink;
    std::vector<std::string> m_tolerated;
    bool m_hasRaisedErrors = false;
    bool m_isRunning = false;
    server::OwnServer* m_own = nullptr;
    std::optional<std::mt19937> m_random;
    std::chrono::system_clock::time_point m_date = FirstTestDate();  // of the next start
    std::string m_lastStep;
    int m_steps = 0;
};
