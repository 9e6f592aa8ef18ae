#include "tests/game/client/application/real_client.h"

#include <cstdio>
#include <cstdlib>
#include <memory>
#include <utility>

#include "engine/canvas/canvas_group.h"
#include "engine/canvas/tap_series.h"
#include "engine/canvas/text_label.h"
#include "engine/device/data_folder.h"
#include "engine/device/render_settings.h"
#include "engine/time/clock.h"
#include "game/core/services/tutorial_progress.h"
#include "game/core/utilities/presentation_random.h"
#include "game/devtools/bots/ways.h"
#include "game/frontend/shell/carousel_listener.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_controller.h"
#include "game/online/requests/request_tracker.h"
#include "game/sim/replay/replay_recorder.h"
#include "game/tutorial/ui/looks/button_highlight.h"
#include "game/ui/screens/screen_manager.h"
#include "services/crypto.h"

namespace {

constexpr double c_timeToAim = 0.3;

RealClient* s_current = nullptr;

// Downloads, and the sounds of units.
bool WaitsForAThread() {
    if (engine::Loop::QuitRequested()) return false;
    const bool loadsUnits = RealClient::State() == GameStates::ArenaLoader &&
                            GameManager::Instance()->GetLocalPlayer()->LoadingProgress() == 0;
    return loadsUnits || !AssetBundles::AssetBundleManager::DownloadingBundles().empty();
}

bool IsAt(const engine::SceneObject& object, std::string_view path) {
    const std::size_t slash = path.rfind('/');
    if (object.Name() != path.substr(slash + 1)) return false;
    if (slash == std::string_view::npos) return true;
    for (const engine::SceneObject* above = object.Parent(); above; above = above->Parent()) {
        if (IsAt(*above, path.substr(0, slash))) return true;
    }
    return false;
}

// The active ones, in the order of every search. The journeys look for something in nearly every frame.
void AddAllNamed(std::string_view name, engine::SceneObject& object, std::vector<engine::SceneObject*>& found) {
    if (object.Name() == name) found.push_back(&object);
    for (int child = 0; child < object.ChildCount(); ++child) {
        if (object.Child(child).IsActive()) AddAllNamed(name, object.Child(child), found);
    }
}

bool IsFadedAway(const engine::SceneObject& object) {
    return engine::CanvasGroup::Over(object).alpha == 0;
}

engine::Vec2 ScreenSize() {
    const engine::Device& device = engine::Device::Current();
    return {static_cast<float>(device.screenWidth), static_cast<float>(device.screenHeight)};
}

bool IsOnScreen(engine::Vec2 point) {
    return point.x >= 0 && point.y >= 0 && point.x < ScreenSize().x && point.y < ScreenSize().y;
}

}  // namespace

RealClient::RealClient() : folder(std::filesystem::temp_directory_path() / ("corvane-" + services::RandomHex(8))) {
    if (s_current) throw engine::Error("a process holds one client at a time");
    s_current = this;
    if (const char* const pictures = std::getenv("CORVANE_PICTURES")) pictureFolder = pictures;
    m_sink = engine::SetLogSink(std::bind_front(&RealClient::OnLogged, this));
}

RealClient::~RealClient() {
    Stop();
    engine::SetLogSink(m_sink);
    std::filesystem::remove_all(folder);
    s_current = nullptr;
    if (errors.empty() || m_hasRaisedErrors) return;

    const std::string message = "an error in the log: " + errors.front();
    if (onLastErrors) {
        onLastErrors(message);
    } else {
        std::fprintf(stderr, "%s\n", message.c_str());
        std::abort();
    }
}

RealClient& RealClient::Current() {
    if (!s_current) throw engine::Error("there is no client");
    return *s_current;
}

// --- The process

void RealClient::Seed(std::uint32_t seed) {
    using namespace std::chrono;
    std::mt19937& random = m_random.emplace(seed);
    m_date = sys_days(2027y / January / 1) + minutes(random() % (365 * 24 * 60));
}

void RealClient::Start() {
    std::filesystem::create_directories(folder);
    engine::DataFolder::Open(folder);
    engine::Clock::SetUtcNow(m_date);
    engine::Clock::SetLocalOffset(std::chrono::minutes(0));  // whatever zone the machine is in
    m_isRunning = true;
    installBackend ? installBackend() : InstallOwnServer();
    if (beforeApplication) beforeApplication();
    StartApplication();
    if (!contentFolder.empty()) engine::Content::Open(contentFolder);
    if (window) {
        engine::Window::Open(*window);
    } else if (!pictureFolder.empty()) {
        engine::RenderSettings::Current().WindowResized(1280, 720);
    }
    engine::InputSource::SetTouchSupported(true);
    if (m_random) {
        QM::PresentationRandom().Seed(static_cast<std::uint32_t>((*m_random)()));
        if (m_own) Levers().Seed((*m_random)());
    }
    if (beforeFirstFrame) beforeFirstFrame();
}

void RealClient::InstallOwnServer() {
    server::HostSettings settings = server::HostSettings::ForTests();
    settings.server.database = ServerDatabase();
    settings.fileFolders.insert(settings.fileFolders.end(), servedFolders.begin(), servedFolders.end());
    if (changeServerSettings) changeServerSettings(settings);
    m_own = &server::OwnServer::Install(settings);
}

void RealClient::Stop() {
    if (m_isRunning) engine::StoredSettings::SaveChanges();
    Kill();
}

void RealClient::Kill() {
    if (std::exchange(m_isRunning, false)) m_date = engine::Clock::UtcNow();
    m_own = nullptr;
    engine::ResetProcess();
}

void RealClient::Restart() {
    Stop();
    Start();
}

// --- The log

void RealClient::Tolerate(std::string words) {
    m_tolerated.push_back(std::move(words));
}

void RealClient::OnLogged(engine::LogLevel level, std::string_view line) {
    static const bool isWanted = std::getenv("CORVANE_LOG") != nullptr;
    if (isWanted) std::printf("%.*s\n", static_cast<int>(line.size()), line.data());
    const auto isSaid = [&](const std::string& words) { return line.find(words) != std::string_view::npos; };
    if (level == engine::LogLevel::Error && std::ranges::none_of(m_tolerated, isSaid)) errors.emplace_back(line);
}

// --- Time

void RealClient::Frame() {
    RealClient& client = Current();
    if (!engine::Loop::QuitRequested()) client.runFrame(client.frameSeconds);
    if (client.errors.empty()) return;
    client.m_hasRaisedErrors = true;
    throw engine::Error("an error in the log: " + client.errors.front() + "\n" + Whereabouts());
}

void RealClient::Wait(double seconds) {
    for (double passed = 0; passed < seconds; passed += Current().frameSeconds) Frame();
}

void RealClient::Await(const std::string& what, const std::function<bool()>& hasCome, double mostSeconds) {
    auto lastCounted = std::chrono::steady_clock::now();
    for (double passed = 0; !hasCome();) {
        const bool isThreadStuck = std::chrono::steady_clock::now() - lastCounted > std::chrono::minutes(5);
        if (passed > mostSeconds || isThreadStuck || engine::Loop::QuitRequested()) {
            throw WaitedInVain("waited in vain for " + what + ": " + Whereabouts());
        }
        Frame();
        if (WaitsForAThread()) continue;
        passed += Current().frameSeconds;
        lastCounted = std::chrono::steady_clock::now();
    }
}

void RealClient::Await(GameStates state, double mostSeconds) {
    const auto isThere = [=] { return State() == state; };
    Await(std::string(engine::EnumName(state)), isThere, mostSeconds);
}

// --- What the player sees

GameStates RealClient::State() {
    return CorvaneFSM::IsInstanceValid() ? CorvaneFSM::Instance()->CurrentState() : GameStates::None;
}

std::string RealClient::ScreenName() {
    const auto* const screens = engine::Scenes::FindFirst<ScreenManager>();
    return screens && screens->CurrentScreen() ? screens->CurrentScreen()->Name() : "";
}

std::string RealClient::DialogName() {
    if (!UIDialogManager::IsInstanceValid() || !UIDialogManager::Instance()->IsDialogActive()) return "";
    return UIDialogManager::Instance()->CurrentDialog()->DialogObjectName();
}

std::string RealClient::DialogText() {
    const engine::SceneObject* const dialog = DialogName().empty() ? nullptr : Find(DialogName());
    if (!dialog) return "";
    std::string text;
    for (const auto* const label : dialog->GetComponentsBelow<engine::TextLabel>())
        text += "\"" + label->Text() + "\" ";
    return text;
}

bool RealClient::IsUncovered() {
    return UILoadingScreens::Get().AreFinished() && ScreenFade::FadeAmount() == 0;
}

bool RealClient::IsAtHome() {
    return State() == GameStates::FrontEnd && IsUncovered() && !UIDialogManager::Instance()->IsDialogActiveOrQueued() &&
           FindInReach("HomeScreen/Battle");
}

std::string RealClient::Whereabouts() {
    if (engine::Loop::QuitRequested()) return "the client has quit";
    std::string text = "in " + std::string(engine::EnumName(State()));
    const auto add = [&](const char* what, const std::string& name) {
        if (!name.empty()) text += std::string("; ") + what + " " + name;
    };
    add("after the step", Current().m_lastStep);
    add("screen", ScreenName());
    add("dialog", DialogName());
    add("that says", DialogText());
    add("blocked by", PointerInputModule_QM::BlockedBy());
    add("input only for", PointerInputModule_QM::RestrictedTags());
    if (!IsUncovered()) text += "; covered";
    if (UIConnectionLostPopup::Get().IsShown()) text += "; the connection is lost";
    if (State() == GameStates::ArenaLoader) {
        add("milestone", std::to_string(GameManager::Instance()->GetLocalPlayer()->LoadingProgress()));
    }
    text += "; scenes:";
    for (const std::string& scene : engine::Scenes::LoadedNames()) text += " " + scene;
    return text;
}

std::vector<engine::SceneObject*> RealClient::FindAll(std::string_view path) {
    std::vector<engine::SceneObject*> found;
    for (const std::unique_ptr<engine::Scene>& scene : engine::Scenes::All()) {
        for (const engine::Ref<engine::SceneObject>& root : scene->Roots()) {
            if (root->IsActiveInHierarchy()) AddAllNamed(path.substr(path.rfind('/') + 1), *root, found);
        }
    }
    std::erase_if(found, [=](const engine::SceneObject* object) { return !IsAt(*object, path); });
    return found;
}

engine::SceneObject* RealClient::Find(std::string_view path) {
    const std::vector<engine::SceneObject*> found = FindAll(path);
    return found.empty() ? nullptr : found.front();
}

engine::Vec2 RealClient::MiddleOf(const engine::SceneObject& object) {
    const auto corners = engine::RectTransform::Of(object)->WorldCorners();
    const engine::Vec3 middle = (corners[0] + corners[2]) / 2;
    const engine::Canvas* const canvas = engine::Canvas::Above(object);
    const bool isOverScreen = canvas && !canvas->EventCamera();
    const engine::Vec3 point = isOverScreen ? middle : UICamera::GetMainUICamera()->WorldToScreen(middle);
    return {point.x, point.y};
}

bool RealClient::IsInReach(const engine::SceneObject& object) {
    if (!engine::RectTransform::Of(object) || !UICamera::GetMainUICamera()) return false;
    if (IsFadedAway(object) || !IsOnScreen(MiddleOf(object))) return false;
    const std::vector<engine::RaycastHit> hits = engine::RaycastAll(MiddleOf(object));
    return !hits.empty() && hits.front().object->IsBelow(object) &&
           engine::TapSeries::Latest().IsMeantFor(hits.front().object.Get(), MiddleOf(object));
}

engine::SceneObject* RealClient::FindInReach(std::string_view path) {
    if (!PointerInputModule_QM::BlockedBy().empty()) return nullptr;
    for (engine::SceneObject* object : FindAll(path)) {
        if (IsInReach(*object)) return object;
    }
    return nullptr;
}

engine::SceneObject& RealClient::AwaitInReach(const std::string& path) {
    engine::SceneObject* object = nullptr;
    Await("\"" + path + "\"", [&] {
        if (!FindInReach(path)) return false;
        Wait(c_timeToAim);
        return (object = FindInReach(path)) != nullptr;
    });
    return *object;
}

// --- What the player does

void RealClient::Finger(engine::TouchPhase phase, engine::Vec2 position, int finger) {
    if (Current().hasMouse) {
        engine::InputSource::MoveMouse(position);
        if (phase == engine::TouchPhase::Began) engine::InputSource::Press(engine::MouseButton::Left);
        if (phase == engine::TouchPhase::Ended) engine::InputSource::Release(engine::MouseButton::Left);
    } else {
        engine::InputSource::Finger({.fingerId = finger, .phase = phase, .position = position});
    }
    Frame();
}

void RealClient::Drag(engine::Vec2 from, engine::Vec2 to) {
    Finger(engine::TouchPhase::Began, from);
    for (int step = 1; step <= 10 && from != to; ++step) {
        Finger(engine::TouchPhase::Moved, from + (to - from) * (static_cast<float>(step) / 10));
    }
    Finger(engine::TouchPhase::Ended, to);
}

void RealClient::Carry(const std::string& path, const std::string& onto) {
    constexpr double c_timeToLift = 0.7;
    engine::Vec2 finger = MiddleOf(AwaitInReach(path));
    Finger(engine::TouchPhase::Began, finger);
    Wait(c_timeToLift);
    if (const engine::SceneObject* const target = Find(onto)) finger = MiddleOf(*target);
    Finger(engine::TouchPhase::Moved, finger);
    Wait(c_timeToAim);
    Finger(engine::TouchPhase::Ended, finger);
}

void RealClient::Tap(const std::string& path) {
    const engine::Vec2 middle = MiddleOf(AwaitInReach(path));
    Drag(middle, middle);
}

bool RealClient::TapIfInReach(const std::string& path) {
    if (!FindInReach(path)) return false;
    Wait(c_timeToAim);
    const engine::SceneObject* const object = FindInReach(path);
    if (object) Drag(MiddleOf(*object), MiddleOf(*object));
    return object != nullptr;
}

void RealClient::TapQuickly(engine::Vec2 spot, int times, double seconds) {
    for (; times > 0; --times) {
        Drag(spot, spot);
        Wait(seconds - 2 * Current().frameSeconds);
    }
}

void RealClient::Press(engine::Key key) {
    engine::InputSource::Press(key);
    Frame();
    engine::InputSource::Release(key);
    Frame();
}

void RealClient::Type(const std::string& text) {
    engine::InputSource::Type(text);
    Frame();
}

// --- Lessons

const UITag* RealClient::Shown() {
    for (const auto& highlight : FTUE_ButtonHighlightManager::Instance()->ActiveButtonHighligts()) {
        if (highlight.type != HighlightType::Tap) continue;
        for (const auto& place : highlight.definitions) {
            const UITag* const tag = place.instance ? UITag::Find(place.uiTagName) : nullptr;
            if (tag && IsInReach(tag->sceneObject())) return tag;
        }
    }
    return nullptr;
}

void RealClient::FollowTheHand(const UITag& shown) {
    const engine::Vec2 place = MiddleOf(shown.sceneObject());
    if (!shown.TagName().starts_with("InventoryCard_")) return Drag(place, place);
    // "Press and hold the card. Drag it into your deck."
    Finger(engine::TouchPhase::Began, place);
    Wait(1);
    Current().Step("held");
    const UITag* const socket = UITag::Find("DeckCard_sWave");
    const engine::Vec2 target = socket ? MiddleOf(socket->sceneObject()) : place;
    for (float way = 0; way <= 1; way += 0.05f) Finger(engine::TouchPhase::Moved, place + (target - place) * way);
    Wait(0.5);
    Finger(engine::TouchPhase::Ended, target);
}

void RealClient::GiveAName() {
    Type("Robin");
    Press(engine::Key::Enter);
}

// --- The usual ways

void RealClient::GoOn() {
    for (const char* way : Ways::c_on) TapIfInReach(way);
}

void RealClient::EnterFrontEnd() {
    if (!m_isRunning) Start();
    Await("the front end", [] {
        GoOn();
        return State() == GameStates::FrontEnd && IsUncovered() &&
               !UIDialogManager::Instance()->IsDialogActiveOrQueued();
    });
}

// No other way leads home then.
static bool DoesAsTheLessonSays() {
    if (TutorialProgress::Get().IsLastSetComplete() || !GameManager::IsInstanceCreated()) return false;
    const GameManager& match = *GameManager::Instance();
    if (match.IsInGameplayState() && match.IntroFinished()) {
        RealClient::WinBattle();
    } else if (RealClient::State() != GameStates::FrontEnd) {
        return false;
    } else if (RealClient::DialogName() == "DLG_RenamePlayer") {
        RealClient::GiveAName();
    } else if (const UITag* const shown = RealClient::Shown()) {
        RealClient::FollowTheHand(*shown);
    } else {
        return false;
    }
    return true;
}

static bool IsInReplay() {
    return RealClient::State() == GameStates::InGame && GameManager::Instance()->IsReplayMode();
}

void RealClient::GoHome() {
    constexpr int c_mostTries = 400;  // a second each: longer than the longest battle
    if (!m_isRunning) Start();
    for (int tries = 1; !IsAtHome(); ++tries) {
        if (tries > c_mostTries) {
            Step("no_way_home");
            throw WaitedInVain("found no way home: " + Whereabouts());
        }
        Await("the machine", std::not_fn(WaitsForAThread));
        Wait(1);
        if (FindInReach("Picker/Entries")) TapIfInReach("Picker/Toggle");  // it covers the results' button
        GoOn();
        if (IsAtHome()) return;
        if (DoesAsTheLessonSays()) continue;
        if (std::ranges::any_of(Ways::c_back, TapIfInReach)) Wait(1);
        if (IsInReplay()) {
            // Nobody can leave during the intro, and a paused one never ends.
            if (GameManager::Instance()->ReplaySpeed() == 0) TapIfInReach("Toolbar/Play");
            std::ranges::any_of(Ways::c_outOfReplay, TapIfInReach);
        }
        if (State() == GameStates::FrontEnd && !IsAtHome() && tries % 3 == 0) Press(engine::Key::Escape);
        if (State() == GameStates::ArenaLoader) Drag(ScreenSize() / 2, ScreenSize() / 2);
    }
}

void RealClient::EnterBattle() {
    Tap("Battle");
    const auto hasBegun = [] { return GameManager::Instance()->IsInGameplayState(); };
    Await("the battle", hasBegun, 120);
}

void RealClient::WinBattle() {
    GameManager& match = *GameManager::Instance();
    // A lesson hears of the general's death.
    if (match.MatchConfig().m_isFtueMatch) return match.GetMatchController()->EndMatch(true, "3");
    match.FinishGame(match.GetLocalPlayer()->PeerId());
}

void RealClient::WatchOwnBattle(double seconds) {
    EnterBattle();
    Wait(seconds);
    const QM::QMDataObjectPtr recording = GameManager::Instance()->GetReplayRecorder()->Document();
    WinBattle();
    GoHome();
    GSRequestTracker::Send(Replay_PostClientReplayRequest(recording, ""), [](const services::BackendAnswer& answer) {
        FrontEndCarouselListener::LaunchDebugReplay(answer.ScriptData().Get("sessionId").AsString());
    });
    Await(GameStates::InGame, 120);
}

// --- Pictures

void RealClient::Step(const std::string& name) {
    m_lastStep = name;
    if (onStep) onStep(name);
    if (pictureFolder.empty()) return;
    std::filesystem::create_directories(pictureFolder);
    SavePicture(pictureFolder / (std::to_string(1000 + ++m_steps).substr(1) + "_" + name + ".png"));
}

void RealClient::SavePicture(const std::filesystem::path& file) {
    if (engine::Window::IsOpen()) return engine::Window::TakePicture().SavePng(file);

    // The game goes on as if there had been no window.
    const engine::Device device = engine::Device::Current();
    const bool hasTouch = engine::Input::TouchSupported();
    auto onResized = std::exchange(engine::RenderSettings::Current().onWindowResized, nullptr);
    engine::Window::Open({.width = device.screenWidth, .height = device.screenHeight, .offscreen = true});
    engine::Window::TakePicture().SavePng(file);
    engine::Window::Close();
    engine::RenderSettings::Current().onWindowResized = std::move(onResized);
    engine::InputSource::SetTouchSupported(hasTouch);
    engine::Device::Current() = device;
}
