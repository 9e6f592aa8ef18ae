/*
 * Runs a real offline match inside a test, one lockstep frame at a time. The constructor installs
 * the object as the process-wide profile and match view, starts the application and returns at the
 * intro. From there a test moves time with RunFrame, Run or RunUntil, touches the screen with
 * Finger, and reads the logged errors and intro phases from public vectors. The static shortcuts
 * go through singletons of the running match, so they need a living battle.
 */
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/log.h"
#include "engine/base/reset.h"
#include "engine/device/device.h"
#include "engine/device/input.h"
#include "engine/time/loop.h"
#include "game/camera/battle/camera_manager.h"
#include "game/client/game_types.h"
#include "game/match/flow/game_manager.h"
#include "game/match/offline/offline_application.h"
#include "game/units/kinds/general_unit.h"
#include "tests/game/client/match/local_match.h"

// A person who plays one card again and again in the real arena, seen through its real cameras. The card's button is
// the bottom edge of the screen; the other side does nothing.
class WatchedBattle : public LocalProfile, public MatchView {
public:
    struct Setup {
        int playerIdx = 0;
        int width = 1280;
        int height = 720;
        std::string general = "generalBrugnarr";
        std::string card = "uFootman";
        int tier = 1;
        std::vector<std::string> otherCards{};

        std::vector<std::string> Cards() const {
            std::vector<std::string> cards = otherCards;
            cards.insert(cards.begin(), card);
            return cards;
        }
    };
    // Near the lower edge, because y counts upwards from the bottom of the screen.
    static constexpr engine::Vec2 c_card{500, 20};

    // Up to the first frame of the intro.
    explicit WatchedBattle(const Setup& setup) : m_deck(setup.general, setup.Cards()) {
        RegisterGameTypes();
        engine::Content::Open();
        // Installed before the application starts, so errors of the start-up are collected as
        // well.
        engine::SetLogSink([this](engine::LogLevel level, std::string_view message) {
            if (level == engine::LogLevel::Error) errors.emplace_back(message);
        });
        engine::Device::Current().screenWidth = setup.width;
        engine::Device::Current().screenHeight = setup.height;
        engine::InputSource::SetTouchSupported(true);
        LocalProfile::Set(this);
        MatchView::Set(this);
        m_application.emplace().ShowArena();
        LocalMatch::ShowFirstCard();
        LocalMatch::Prepare(m_deck, setup.tier, setup.playerIdx);
        m_application->StartMatch();
        RunUntil([] { return Match().GetState() == GameManager::State::Intro; });
        Deck().ResourceBar()->SetNoResourceCost(true);
    }
    ~WatchedBattle() override {
        // The application ends while the rest of the process still stands. The sink goes last, so
        // errors logged during both steps still reach the vector, which outlives this body.
        m_application.reset();
        engine::ResetProcess();
        engine::SetLogSink(nullptr);
    }

    static GameManager& Match() { return *GameManager::Instance(); }
    static CameraManager& Cameras() { return *CameraManager::Instance(); }
    static engine::Camera& Eye() { return *Cameras().GetMainCamera(); }
    static PlayerDeck& Deck() { return *Match().GetLocalPlayer()->Deck(); }
    static GeneralUnit& OwnGeneral() { return *Match().GetLocalPlayer()->GetGeneralUnit(); }
    static GeneralUnit& EnemyGeneral() { return *Match().GetRemotePlayer()->GetGeneralUnit(); }
    static engine::Vec2 PixelOf(engine::Vec3 world) {
        return {Eye().WorldToScreen(world).x, Eye().WorldToScreen(world).y};
    }

    void RunFrame() {
        m_application->Poll();
        // A hair more than one lockstep frame, so that rounding can't leave the step just short of
        // a full one.
        engine::Loop::RunFrame(LockstepManager::c_frameTime + 1e-6);
    }
    void Run(float seconds) {
        // Rounded to the nearest whole frame, so less than half a frame runs nothing.
        for (long i = std::lround(seconds * LockstepManager::c_fps); i > 0; --i) RunFrame();
    }
    // Answers the seconds that it took.
    template <class Condition>
    float RunUntil(Condition reached) {
        // Checked before each frame, so a condition that already holds answers 0 and costs no
        // time. The limit turns an endless wait into a failure.
        for (int frames = 0; frames < 3000; ++frames) {
            if (reached()) return static_cast<float>(frames) / LockstepManager::c_fps;
            RunFrame();
        }
        throw engine::Error("the battle never gets there");
    }
    void RunPastIntro() {
        RunUntil([] { return Match().IsInGameplayState(); });
        Run(2);
    }
    void Finger(engine::TouchPhase phase, engine::Vec2 pixel) {
        engine::InputSource::Finger({.phase = phase, .position = pixel});
        RunFrame();
    }

    std::vector<HUDIntroPhase> phases;
    std::vector<std::string> errors;

private:
    const DeckData* EquippedDeck() const override { return &m_deck; }
    void TriggerIntroPhase(HUDIntroPhase phase) override { phases.push_back(phase); }

    // Declared before the application and so destroyed after it, since EquippedDeck hands out its
    // address.
    DeckData m_deck;
    std::optional<OfflineApplication> m_application;
};
