#pragma once

#include <array>
#include <chrono>
#include <functional>
#include <optional>
#include <string>

#include "game/core/data/data_object.h"
#include "game/match/flow/match_configuration.h"
#include "game/match/offline/offline_application.h"
#include "game/match/surroundings/match_services.h"
#include "game/sim/commands/lockstep_manager.h"

class GameReplay;

// One whole match, as fast as the machine allows: two computer opponents, or a recorded match played again. The process
// begins anew with it, so that nothing of an earlier match can show; only what content and code call classes by name
// stays. The match is prepared once the object is made, so that others can begin to listen.
class OfflineMatch {
public:
    struct Setup {
        int seed = 1;  // of every generator
        std::array<DeckData, 2> decks;
        std::function<void()> startProcess = nullptr;  // none: only the content and the log's switches, no provider
        int viewerIdx = 0;    // the player from whose side it is seen, and who has the first deck
        bool byHand = false;  // the caller plays the first deck
        int playerLevel = 1;  // of the first side, and so of its tower
        std::string arena{};  // the name of its scenery: "frost"; empty: that of the match's tier
        // As a server hands them out. Without them: the standard opponent with the second deck, in tier 1.
        std::optional<BotInitData> opponent = std::nullopt;
        QM::QMDataObjectPtr gameSettings = nullptr;
    };
    static std::optional<DeckData> LoadDeck(const std::string& name);  // of resources/decks: "A", "B" ...

    explicit OfflineMatch(const Setup& setup);
    explicit OfflineMatch(std::shared_ptr<GameReplay> recording);  // a valid one
    ~OfflineMatch();

    void ShowHUD() { m_application->ShowHUD(); }
    void ShowArena();  // for whoever watches, with the cards' pictures; before the first frame

    struct Result {
        int winnerIdx = -1;  // -1: a draw
        std::array<int, 2> victoryPoints{};
        int frames = 0;              // simulated, until the end was decided
        std::int32_t stateHash = 0;  // of everything in the simulation after the last of them
        bool overtime = false;
        double realSeconds = 0;
        QM::QMDataObjectPtr recording;  // none of a match that was itself recorded
        std::string divergence;         // from the recording; empty: none
    };
    // To its end and out of it again. Raises an error when it never ends.
    const Result& Run();

    // The same by single frames, for who watches. False once there is none left.
    bool RunFrame(double seconds);
    const Result& GetResult();
    // A little more than one simulated frame in each rendered one: the computer opponents think in the latter.
    static constexpr double c_frameSeconds = LockstepManager::c_frameTime + 1e-6;

private:
    class Profile : public LocalProfile {
    public:
        const DeckData* EquippedDeck() const override { return &deck; }
        int Level() const override { return level; }
        DeckData deck;
        int level = 1;
    };

    void BeginProcess(int seed, const std::function<void()>& startProcess = nullptr);
    void Start(LockstepManager::Mode mode, const MatchConfiguration& config, int seed);
    void OnFrameSimulated();

    Profile m_profile;
    std::optional<OfflineApplication> m_application;
    std::chrono::steady_clock::time_point m_begin;
    Result m_result;
    bool m_ended = false;
};
