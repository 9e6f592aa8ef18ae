#pragma once

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <functional>
#include <string>
#include <vector>

#include "engine/base/log.h"
#include "engine/base/reset.h"
#include "engine/canvas/raycaster.h"
#include "engine/canvas/rect_transform.h"
#include "engine/content/content.h"
#include "engine/device/data_folder.h"
#include "engine/device/device.h"
#include "engine/device/input.h"
#include "engine/device/stored_settings.h"
#include "engine/objects/scene.h"
#include "engine/shown/camera.h"
#include "engine/time/loop.h"
#include "engine/window/window.h"
#include "game/appflow/bundles/asset_bundle_manager.h"
#include "game/appflow/states/corvane_fsm.h"
#include "game/client/start_up.h"
#include "game/match/flow/game_manager.h"
#include "game/ui/cameras/ui_camera.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/input/pointer_input_module.h"
#include "game/ui/overlays/screen_fade.h"
#include "game/ui/ui_surroundings.h"
#include "server/host/own_server.h"
#include "server/levers.h"
#include "services/crypto.h"

// The client as `corvane` starts it, with a server of its own and an empty data folder, and a finger that taps objects
// by their names. Whatever doesn't come raises an error that says where the client stands.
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

    RealClient() {
        m_sink = engine::SetLogSink([this](engine::LogLevel level, std::string_view line) {
            if (level == engine::LogLevel::Error) errors.emplace_back(line);
        });
    }
    ~RealClient() {
        Stop();
        engine::SetLogSink(m_sink);
        std::filesystem::remove_all(folder);
    }

    // --- The process
    void Start() {
        std::filesystem::create_directories(folder);
        engine::DataFolder::Open(folder);
        server::HostSettings settings = server::HostSettings::ForTests();
        settings.server.database = folder / "server.db";
        settings.fileFolders.insert(settings.fileFolders.end(), servedFolders.begin(), servedFolders.end());
        if (changeServerSettings) changeServerSettings(settings);
        m_own = &server::OwnServer::Install(settings);
        StartApplication();
        if (!contentFolder.empty()) engine::Content::Open(contentFolder);
        engine::InputSource::SetTouchSupported(true);
        if (beforeFirstFrame) beforeFirstFrame();
    }
    void Stop() {
        if (std::exchange(m_own, nullptr)) engine::StoredSettings::SaveChanges();
        engine::ResetProcess();
    }
    void Restart() {
        Stop();
        Start();
    }
    server::OwnServer& Own() { return *m_own; }
    server::Levers& Levers() { return m_own->GetServer().TestLevers(); }

    // --- Time
    static void Wait(double seconds) {
        for (double passed = 0; passed < seconds; passed += c_frame) engine::Loop::RunFrame(c_frame);
    }
    // Frames in which the client waits for the machine don't count.
    void Await(const std::string& what, const std::function<bool()>& hasCome, double mostSeconds = 60) {
        const auto giveUp = std::chrono::steady_clock::now() + std::chrono::minutes(5);
        for (double passed = 0; !hasCome();) {
            if (passed > mostSeconds || std::chrono::steady_clock::now() > giveUp) {
                throw engine::Error("waited in vain for " + what + ": " + Whereabouts());
            }
            engine::Loop::RunFrame(c_frame);
            if (!WaitsForAThread()) passed += c_frame;
        }
    }
    void Await(GameStates state, double mostSeconds = 60) {
        Await(
            std::string(engine::EnumName(state)), [=] { return State() == state; }, mostSeconds);
    }

    // --- What the player sees and does
    static GameStates State() {
        return CorvaneFSM::IsInstanceValid() ? CorvaneFSM::Instance()->CurrentState() : GameStates::None;
    }
    static bool IsUncovered() { return UILoadingScreens::Get().AreFinished() && ScreenFade::FadeAmount() == 0; }

    // The active objects of that name, or of the last name of a path.
    static std::vector<engine::SceneObject*> FindAll(std::string_view path) {
        std::vector<engine::SceneObject*> found;
        for (engine::Transform* place : engine::Scenes::FindAll<engine::Transform>()) {
            if (IsAt(place->sceneObject(), path)) found.push_back(&place->sceneObject());
        }
        return found;
    }
    static engine::SceneObject* Find(std::string_view path) {
        const std::vector<engine::SceneObject*> found = FindAll(path);
        return found.empty() ? nullptr : found.front();
    }
    static engine::Vec2 MiddleOf(const engine::SceneObject& object) {  // in pixels
        const auto corners = engine::RectTransform::Of(object)->WorldCorners();
        const engine::Vec3 point = UICamera::GetMainUICamera()->WorldToScreen((corners[0] + corners[2]) / 2);
        return {point.x, point.y};
    }
    // One of those that a finger would reach now: nothing lies over it, and nobody blocks input.
    static engine::SceneObject* FindInReach(std::string_view path) {
        if (!PointerInputModule_QM::BlockedBy().empty()) return nullptr;
        for (engine::SceneObject* object : FindAll(path)) {
            if (!engine::RectTransform::Of(*object)) continue;
            const std::vector<engine::RaycastHit> hits = engine::RaycastAll(MiddleOf(*object));
            if (!hits.empty() && hits.front().object->IsBelow(*object)) return object;
        }
        return nullptr;
    }

    static void Drag(engine::Vec2 from, engine::Vec2 to) {
        Finger(engine::TouchPhase::Began, from);
        for (int step = 1; step <= 10 && from != to; ++step) {
            Finger(engine::TouchPhase::Moved, from + (to - from) * (static_cast<float>(step) / 10));
        }
        Finger(engine::TouchPhase::Ended, to);
    }
    // Waits until it is in reach, and for what moves to come to rest.
    void Tap(const std::string& path) {
        Await("\"" + path + "\"", [&] { return FindInReach(path) != nullptr; });
        TapIfInReach(path);
    }
    static void TapIfInReach(const std::string& path) {
        if (FindInReach(path)) Wait(0.3);
        if (const engine::SceneObject* const object = FindInReach(path)) Drag(MiddleOf(*object), MiddleOf(*object));
    }

    static void SavePicture(const std::string& file) {
        engine::Window::Open({.width = 1920, .height = 1080, .offscreen = true});
        engine::Window::TakePicture().SavePng(file);
        engine::Window::Close();
    }

    // --- The usual ways
    static void GoOn() {  // taps whatever stands between the player and the front end
        for (const char* way : c_waysOn) TapIfInReach(way);
    }
    void EnterFrontEnd() {
        if (!m_own) Start();
        Await("the front end", [] {
            GoOn();
            return State() == GameStates::FrontEnd && IsUncovered() &&
                   !UIDialogManager::Instance()->IsDialogActiveOrQueued();
        });
    }
    void EnterBattle() {
        Tap("Battle");
        Await(
            "the battle", [] { return GameManager::Instance()->IsInGameplayState(); }, 120);
    }
    static void WinBattle() {  // at once, and without asking the server
        GameManager& match = *GameManager::Instance();
        match.FinishGame(match.GetLocalPlayer()->PeerId());
    }

    const std::filesystem::path folder = std::filesystem::temp_directory_path() / ("corvane-" + services::RandomHex(8));
    std::filesystem::path contentFolder;               // of the client, in the place of the project's
    std::vector<std::filesystem::path> servedFolders;  // beside the server's own files
    std::function<void(server::HostSettings&)> changeServerSettings;
    std::function<void()> beforeFirstFrame;  // of each start
    std::vector<std::string> errors;         // of the log

private:
    static constexpr const char* c_waysOn[] = {"DLG_GDPRConfirmation/Accept", "LoginScreen/NewPlayer",
                                               "DLG_General/First",           "DLG_Info/Button",
                                               "DLG_WhatsNew/Continue",       "Results/Continue"};

    // Downloads, and the sounds of units.
    static bool WaitsForAThread() {
        const bool loadsUnits =
            State() == GameStates::ArenaLoader && GameManager::Instance()->GetLocalPlayer()->LoadingProgress() == 0;
        return loadsUnits || !AssetBundles::AssetBundleManager::DownloadingBundles().empty();
    }

    static bool IsAt(const engine::SceneObject& object, std::string_view path) {
        const std::size_t slash = path.rfind('/');
        if (object.Name() != path.substr(slash + 1)) return false;
        if (slash == std::string_view::npos) return true;
        for (const engine::SceneObject* above = object.Parent(); above; above = above->Parent()) {
            if (IsAt(*above, path.substr(0, slash))) return true;
        }
        return false;
    }

    static void Finger(engine::TouchPhase phase, engine::Vec2 position) {
        engine::InputSource::Finger({.phase = phase, .position = position});
        engine::Loop::RunFrame(c_frame);
    }

    std::string Whereabouts() const {
        std::string text = "in " + std::string(engine::EnumName(State())) + "; scenes:";
        for (const std::string& scene : engine::Scenes::LoadedNames()) text += " " + scene;
        if (State() == GameStates::ArenaLoader) {
            text += "; milestone " + std::to_string(GameManager::Instance()->GetLocalPlayer()->LoadingProgress());
        }
        if (!IsUncovered()) text += "; covered";
        if (UIDialogManager::Instance()->IsDialogActive()) {
            text += "; dialog " + UIDialogManager::Instance()->CurrentDialog()->DialogObjectName();
        }
        if (const std::string holder = PointerInputModule_QM::BlockedBy(); !holder.empty())
            text += "; blocked by " + holder;
        return errors.empty() ? text : text + "; first error: " + errors.front();
    }

    engine::LogSink m_sink;
    server::OwnServer* m_own = nullptr;
};
