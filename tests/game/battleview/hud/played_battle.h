/*
 * Plays a whole offline match inside a test, frame by frame, with injected touches in place of a
 * person. The constructor sets up the content, the device, the log sink and the application; Begin
 * then prepares a match and runs to its intro, and RunPastIntro goes on until units can be played.
 * After that a test spawns, taps or drags, and all of these advance time through RunFrame. The
 * free functions need no PlayedBattle, so other fixtures can use them with a frame function of
 * their own.
 */
#pragma once

#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/error.h"
#include "engine/base/log.h"
#include "engine/base/math.h"
#include "engine/base/reset.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/text_label.h"
#include "engine/content/content.h"
#include "engine/device/device.h"
#include "engine/device/input.h"
#include "engine/objects/scene.h"
#include "engine/objects/scene_object.h"
#include "engine/time/loop.h"
#include "engine/window/window.h"
#include "game/appflow/offline/offline_match.h"
#include "game/battleview/hand/action_bar.h"
#include "game/battleview/hand/action_button.h"
#include "game/battleview/hud_parts.h"
#include "game/client/game_types.h"
#include "game/core/data/data_object.h"
#include "game/core/utilities/presentation_random.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_configuration.h"
#include "game/match/offline/offline_application.h"
#include "game/match/players/player_deck.h"
#include "game/match/surroundings/match_surroundings.h"
#include "game/match/surroundings/match_units.h"
#include "game/player/catalogue/deck_data.h"
#include "game/player/catalogue/local_profile.h"
#include "game/sim/commands/lockstep_manager.h"
#include "game/sim/entities/entity.h"
#include "game/sim/entities/resource_bar.h"
#include "game/ui/cameras/ui_camera.h"
#include "game/units/kinds/general_unit.h"

// With CORVANE_PICTURES set to a folder, the HUD's tests leave pictures there; CORVANE_SIZE=1440x1080 chooses the
// screen.
inline engine::WindowOptions TestScreen() {
    // sscanf writes only the numbers it could read: "1440x1080" sets both, "1440" sets the width
    // and leaves the default height, and text without a number changes nothing.
    engine::WindowOptions screen{.offscreen = true};
    if (const char* size = std::getenv("CORVANE_SIZE")) std::sscanf(size, "%dx%d", &screen.width, &screen.height);
    return screen;
}

inline void LeavePicture(const std::string& name) {
    const char* const folder = std::getenv("CORVANE_PICTURES");
    if (!folder) return;
    // The window takes the size the device has now, not that of TestScreen, because a test may
    // have changed the screen since.
    engine::Window::Open({.width = engine::Device::Current().screenWidth,
                          .height = engine::Device::Current().screenHeight,
                          .offscreen = true});
    engine::Window::TakePicture().SavePng(std::string(folder) + "/" + name + ".png");
    engine::Window::Close();
    engine::InputSource::SetTouchSupported(true);  // the window has said what this machine has
}

inline engine::Vec2 PixelOf(const engine::SceneObject& onCanvas) {
    const engine::Vec2 middle = engine::RectTransform::Of(onCanvas)->WorldRect().Center();
    const engine::Vec3 pixel = UICamera::GetMainUICamera()->WorldToScreen({middle.x, middle.y, 0});
    return {pixel.x, pixel.y};
}

inline void TapOn(const engine::SceneObject& onCanvas, const std::function<void()>& runFrame) {
    const engine::Vec2 pixel = PixelOf(onCanvas);
    // Each phase gets a frame of its own, so the game sees the finger down before it sees it
    // lifted. The pixel is taken once, before the first frame: an object that moves in between is
    // still tapped at its old place.
    for (const auto phase : {engine::TouchPhase::Began, engine::TouchPhase::Ended}) {
        engine::InputSource::Finger({.phase = phase, .position = pixel});
        runFrame();
    }
}

// The name of an object in sight whose place or size is not a number; empty when there is none.
inline std::string FirstObjectNowhere() {
    for (const engine::Transform* transform : engine::Scenes::FindAll<engine::Transform>()) {
        // A corner away from the origin mixes place, turn and size, so one point tests them all.
        // The sum is finite only if its three parts are: infinity and minus infinity add up to
        // NaN, which is caught too.
        const engine::Vec3 corner = transform->TransformPoint({1, 1, 1});
        if (!std::isfinite(corner.x + corner.y + corner.z)) return transform->Name();
    }
    return {};
}

// The name of a label in sight that shows what a player is called before anybody has named them.
inline std::string FirstLabelOfNobody() {
    for (const engine::TextLabel* label : engine::Scenes::FindAll<engine::TextLabel>()) {
        if (label->Text() == "UNINITIALISED!" || label->Text() == "MISSING!") return label->Name();
    }
    return {};
}

// A person against the computer, through the real scenes and with injected fingers.
class PlayedBattle : public LocalProfile {
public:
    using EntryPoint = MatchConfigurationLibrary::MatchEntryPoint;

    // The sink comes before the application, so that errors from loading the arena and the HUD are
    // gathered as well. The fixed seed makes the random choices of the presentation the same in
    // each run.
    PlayedBattle() {
        RegisterGameTypes();
        engine::Content::Open();
        engine::SetLogSink([this](engine::LogLevel level, std::string_view message) {
            if (level == engine::LogLevel::Error) errors.emplace_back(message);
        });
        engine::Device::Current().screenWidth = TestScreen().width;
        engine::Device::Current().screenHeight = TestScreen().height;
        engine::InputSource::SetTouchSupported(true);
        QM::PresentationRandom().Seed(1);
        LocalProfile::Set(this);
        application.emplace().ShowArena();
        application->ShowHUD();
    }
    // The application ends first, while the rest of the process still stands. The sink holds
    // `this` and goes last, yet before `errors` is destroyed, so a late message still has a place
    // to go.
    ~PlayedBattle() override {
        application.reset();
        engine::ResetProcess();
        engine::SetLogSink(nullptr);
    }

    // Up to the first frame of the intro. Unless `change` says otherwise, the other side does nothing.
    void Begin(DeckData deck, const std::function<void(MatchConfiguration&)>& change = nullptr) {
        // EquippedDeck hands out a pointer to this member, so it has to be filled before the match
        // is prepared.
        m_deck = std::move(deck);
        QM::QMDataObject settings{std::string_view(
            R"({"matchTier": 1, "riftdoorUnits": {"units": [{"unitId": "uLancer", "level": 1}, {"unitId": "uDrake", "level": 1}]}})")};
        Match().ApplyGameSettingsFromServer(settings, false);
        MatchConfiguration config = MatchConfigurationLibrary::Instance()->Lookup(EntryPoint::LocalPvp);
        config.m_remotePlayerType = MatchConfiguration::MatchPlayer::Human;
        config.m_botInitData.aiDef = "standard";
        config.m_botInitData.botDeck = OfflineMatch::LoadDeck("B");
        config.m_botInitData.botDisplayName = "Opponent";
        config.m_botInitData.botLevel = 1;
        // Runs after all defaults are set and before they are used, so a test can override any of
        // them; the check of the remote player's type below already sees its choice.
        if (change) change(config);
        Match().PrepareGame(LockstepManager::Mode::Singleplayer, config, {}, 7);
        // Only a server names another person.
        if (config.m_remotePlayerType == MatchConfiguration::MatchPlayer::Human)
            Match().GetRemotePlayer()->InitMetaData("Opponent", "Comet Chasers", "", 1200, 1, 1);
        Lead();
    }
    void Lead() {
        application->StartMatch();
        RunUntil([] { return Match().IsInGameIntroState(); });
    }
    void RunPastIntro() {
        RunUntil([] { return Match().IsInGameplayState(); });
        RunFor(2);
    }
    bool IsOver() const { return application->CurrentState() == GameStates::FrontEnd; }

    static GameManager& Match() { return *GameManager::Instance(); }
    static PlayerDeck& Deck() { return *Match().GetLocalPlayer()->Deck(); }
    // The first object of this type in the scenes. It throws where there is none, so that a test
    // ends with a message instead of following a null pointer.
    template <class T>
    static T& The() {
        T* const found = engine::Scenes::FindFirst<T>();
        if (!found) throw engine::Error("it isn't on the screen");
        return *found;
    }
    static engine::SceneObject& Named(std::string_view name) {
        return *engine::Ref<engine::SceneObject>(engine::Scenes::FindObject(name));
    }
    static HUDActionButton& CardAt(int slot) { return *The<HUDActionBar>().Buttons().at(slot); }

    // The application is polled before the engine's frame. The tiny surplus over the lockstep's
    // frame time keeps rounding from leaving the sum of the frames just short of a step.
    void RunFrame() {
        application->Poll();
        engine::Loop::RunFrame(LockstepManager::c_frameTime + 1e-6);
    }
    void RunFor(float seconds) {
        // Rounds to whole frames, since a product such as 0.3f times the frame rate may lie just
        // beside the whole number. Less than half a frame runs nothing.
        for (long i = std::lround(seconds * LockstepManager::c_fps); i > 0; --i) RunFrame();
    }
    void RunUntil(const std::function<bool()>& reached) {
        // The condition is tested before each frame, so nothing runs if it already holds. The
        // limit is about 400 seconds of game time, not of the clock on the wall, and turns a
        // battle that hangs into an error.
        for (int frames = 0; !reached(); ++frames) {
            if (frames > 400 * LockstepManager::c_fps) throw engine::Error("the battle never gets there");
            RunFrame();
        }
    }

    void Finger(engine::TouchPhase phase, engine::Vec2 pixel) {
        engine::InputSource::Finger({.phase = phase, .position = pixel});
        RunFrame();
    }
    void Tap(const engine::SceneObject& object) {
        TapOn(object, [this] { RunFrame(); });
    }
    // To a place of the arena; `whileHeld` runs before the finger lets go.
    void Drag(int slot, engine::Vec3 place, const std::function<void()>& whileHeld = nullptr) {
        // The pixel of the target is worked out before the card is touched and is not followed
        // afterwards. The finger then stays there for three frames, and `whileHeld` may look at
        // what the game shows before the release.
        const engine::Vec3 to = BattleCamera()->WorldToScreen(place);
        Finger(engine::TouchPhase::Began, PixelOf(CardAt(slot).sceneObject()));
        for (int i = 0; i < 3; ++i) Finger(engine::TouchPhase::Moved, {to.x, to.y});
        if (whileHeld) whileHeld();
        Finger(engine::TouchPhase::Ended, {to.x, to.y});
    }
    // Puts a unit straight into the arena with the deck of the chosen side, without a card being
    // played. The coordinates are whole units of the arena, and the height is zero.
    static LockstepEntity& Spawn(const std::string& unitId, bool own, int x, int z) {
        return *Match().GetUnitLoader()->SpawnUnit(unitId, SidePlayer(own)->Deck(),
                                                   {Fixed::CreateFromInt(x), Fixed(), Fixed::CreateFromInt(z)},
                                                   EntitySpawnType::Default, -1, nullptr, nullptr);
    }

    // Optional, so that the destructor can end it ahead of the other members, and so that a caller
    // can emplace a fresh one before Begin, as for a battle without the HUD.
    std::optional<OfflineApplication> application;
    std::vector<std::string> errors;

private:
    const DeckData* EquippedDeck() const override { return &m_deck; }

    DeckData m_deck;
};
