/*
 * Runs a whole match inside a test, on a small content folder and without real cards. The fixture
 * registers the types, opens the content and installs a factory for its own unit loader before it
 * makes the application. A test then starts the match and drives it frame by frame until a
 * condition holds. Other tests read the players, the referee and the arena through the game
 * manager, and listeners collect what the bus says.
 */
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/reset.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/time/loop.h"
#include "game/match/arena/spawn_point.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_controller.h"
#include "game/match/flow/match_messages.h"
#include "game/match/match_types.h"
#include "game/match/offline/offline_application.h"
#include "game/match/players/player_deck.h"
#include "game/match/surroundings/match_units.h"

// A participant whose general lives until the test says otherwise.
class SturdyPlayer : public Player {
public:
    static void Describe(engine::TypeBuilder<SturdyPlayer>& type) { type.Class<Player>("SturdyPlayer"); }
    // Health plays no part here: the general falls only when a test sets the flag.
    bool IsGeneralAlive() const override { return !hasFallen; }
    bool hasFallen = false;
};

// Two decks without cards, and the match's clock.
class SmallUnitLoader : public MatchUnits {
public:
    SmallUnitLoader() { UnitSource::Set(this); }
    ~SmallUnitLoader() override { UnitSource::Set(nullptr); }

    bool InitOfflineGame(int) override { return s_playable; }
    bool InitOnlineGame(QM::QMDataObject&) override { return s_playable; }
    void BeginLoadingUnits() override {}
    bool AreUnitsLoaded() override { return true; }
    const DeckData* GetDeckData(int) const override { return &m_deck; }
    const UnitAIData* GetAIData(const std::string&) const override { return nullptr; }

    // Puts one unit on each spawn point and hands the special ones on: the clock goes to the game
    // manager, from which tests fetch it as the match controller, and a deck draws its hand once
    // it has its player.
    void SpawnStartingUnits(const std::vector<SpawnPoint*>& points) override {
        GameManager& match = *GameManager::Instance();
        for (const SpawnPoint* point : points) {
            // A reference cast, so content that isn't a scene object throws here.
            auto& original =
                dynamic_cast<engine::SceneObject&>(*engine::Content::Load("units/" + point->GetUnitIdToSpawn()));
            LockstepEntity& entity = LockstepManager::Instance()->EntityManager()->SpawnInternal(
                original, nullptr, FixedVec3::CreateFromFloat(point->transform().Position()),
                EntitySpawnType::UnitLoader,
                [&](LockstepEntity& made) { made.SetPlayer(match.GetPlayer(point->PlayerIndex())); });
            if (auto* clock = dynamic_cast<MatchController*>(&entity)) match.SetMatchController(clock);
            if (auto* deck = dynamic_cast<PlayerDeck*>(&entity)) deck->InitHand();
        }
    }

    // Static, because the factory makes the loader out of a test's reach. Setting it to false
    // makes both ways to begin a game report failure; the next fixture sets it back to true.
    static inline bool s_playable = true;

private:
    DeckData m_deck;
};

// The content of tests/game/match/small_match, and an application that leads matches through it.
class SmallMatch {
public:
    SmallMatch() {
        RegisterMatchTypes();
        engine::TypeRegistry::Add<SturdyPlayer>();
        engine::Content::Open(engine::Content::DefaultFolder().parent_path() / "tests/game/match/small_match");
        SmallUnitLoader::s_playable = true;
        // Has to be in place before the application, so that its matches get this loader.
        MatchUnits::SetFactory([]() -> std::unique_ptr<MatchUnits> { return std::make_unique<SmallUnitLoader>(); });
        application.emplace();
        config.m_mode = MatchConfiguration::MatchGameMode::PvP;
        config.m_capturePointsEnabled = true;
        config.m_localPlayerType = config.m_remotePlayerType = MatchConfiguration::MatchPlayer::Human;
    }
    ~SmallMatch() {
        // Done by hand, because members are destroyed only after this body and the application
        // would otherwise outlive the reset.
        application.reset();
        engine::ResetProcess();
    }

    static GameManager& Match() { return *GameManager::Instance(); }
    // The cast is unchecked: it relies on the match's players being made as SturdyPlayer.
    static SturdyPlayer& PlayerAt(int idx) { return static_cast<SturdyPlayer&>(*Match().GetPlayer(idx)); }

    // As matchmaking does it.
    void Start(LockstepManager::Mode mode = LockstepManager::Mode::Singleplayer) {
        QM::QMDataObject settings;
        // Empty settings will do for a single player; in other modes the test has to see to the
        // settings itself.
        if (mode == LockstepManager::Mode::Singleplayer) Match().ApplyGameSettingsFromServer(settings, false);
        Match().PrepareGame(mode, config);
        application->StartMatch();
    }
    void StartAndReach(GameManager::State state) {
        Start();
        RunUntil([=] { return Match().GetState() == state; });
        // The wait gives up silently, so a match that got stuck is reported here and not by some
        // later check.
        if (Match().GetState() != state) throw engine::Error("the match never gets there");
    }
    // The default is slightly longer than a thirtieth of a second.
    void RunFrame(double seconds = 0.034) {
        application->Poll();
        engine::Loop::RunFrame(seconds);
    }
    template <class Condition>
    void RunUntil(Condition reached) {
        // Asks before the first frame, so a condition that already holds costs none. After 1000
        // frames, 34 seconds of game time, it returns without a word; callers that depend on the
        // condition must check it.
        for (int frame = 0; frame < 1000 && !reached(); ++frame) RunFrame();
    }
    void RunToFrontEnd() {
        RunUntil([&] { return application->CurrentState() == GameStates::FrontEnd; });
    }

    std::optional<OfflineApplication> application;
    MatchConfiguration config;
};

// What the bus said about matches that were left.
class QuitMatches : public QM::MessageTarget {
public:
    QuitMatches() { QM::Messaging::AddListener(Messages::OnQuitMatch, this, &QuitMatches::Hear); }
    // One entry for each message, so a match that is left twice shows up as two.
    std::vector<GameManager::QuitType> heard;

private:
    void Hear(GameManager::QuitType type) { heard.push_back(type); }
};
