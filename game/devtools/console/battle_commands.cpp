/*
 * Offers console commands for a battle, from the start of a match until it is quit. Follow puts
 * one BattleFollower, kept in process state, onto the two match messages: at the start it hands
 * the local player's actions to its command set and registers the commands, at the quit it removes
 * them. Commands that change the battle pass through Queue, which makes them actions of the
 * simulation, while camera, arena view, HUD and freezing are reached directly through their
 * managers. Follow has to run before a match starts, or that match gets no commands.
 */
#include "game/devtools/console/battle_commands.h"

#include "engine/base/process_state.h"
#include "game/battleview/hud/hud.h"
#include "game/core/services/time_manager.h"
#include "game/devtools/console/debug_console.h"
#include "game/match/arena/arena.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_messages.h"
#include "game/match/players/battle_cheat.h"
#include "game/match/players/player_deck.h"
#include "game/match/players/player_input_handler.h"
#include "game/match/surroundings/match_units.h"
#include "game/sim/entities/entity_faction.h"

namespace {

using Cheat = LockstepAction_BattleCheat;

// Has the commands while a battle runs.
class BattleFollower : public QM::MessageTarget {
public:
    void Begin() {
        Messaging::AddListener(Messages::OnMatchStart, this, &BattleFollower::OnMatchStart);
        Messaging::AddListener(Messages::OnQuitMatch, this, &BattleFollower::OnQuitMatch);
    }

private:
    void OnMatchStart() {
        // A player without a deck gets the commands all the same: the null actions make Queue
        // refuse, while commands that don't use Queue go on working.
        const PlayerDeck* const deck = GameManager::Instance()->GetLocalPlayer()->Deck();
        m_commands.Initialise(deck ? deck->Actions() : nullptr);
        m_commands.RegisterCommands();
    }
    void OnQuitMatch(GameManager::QuitType) { m_commands.UnregisterCommands(); }

    OnDeviceConsoleCommands_InGame m_commands;
};

// A switch travels as the x of the action's target: true becomes (1, 0), false (0, 0).
FixedVec2 Target(bool on) {
    return {on ? Fixed::One : Fixed::Zero, Fixed::Zero};
}

// Suggestions only. The commands take a text, so a word that isn't listed here is passed on as
// well.
std::vector<std::string> WinType() {
    return {"0", "1", "1b", "2", "2b", "3"};
}

// The brute where the match has loaded it, else a card of the gate.
std::string BonusCard() {
    const GameManager& match = *GameManager::Instance();
    const std::string brute = "hBrute";
    const auto isLoaded = [&](const std::string& unitId) { return match.GetUnitLoader()->GetUnitTemplate(unitId); };
    if (isLoaded(brute)) return brute;
    // The first loaded card wins, in the order of the match. An empty answer means that there is
    // none.
    for (const GameManager::RiftdoorBonusCard& card : match.RiftdoorBonusCards()) {
        if (isLoaded(card.m_unitId)) return card.m_unitId;
    }
    return "";
}

}  // namespace

void OnDeviceConsoleCommands_InGame::Follow() {
    engine::ProcessState<BattleFollower>().Begin();
}

std::string OnDeviceConsoleCommands_InGame::Queue(const char* cheat, FixedVec2 target, const std::string& unitId,
                                                  const std::string& extraArg) const {
    // Null in two cases: Initialise got no actions, or these don't have the cheat.
    const LockstepAction* const action =
        m_commandLockstepActions ? m_commandLockstepActions->FindAction(Cheat::ActionIdOf(cheat)) : nullptr;
    // Both reasons share one answer, so it can also appear against the computer, when the player
    // has no such action.
    if (!action || !LockstepManager::Instance()->IsSingleplayer()) return "Works against the computer only.";
    m_commandLockstepActions->QueueCommand(*action, target, unitId, extraArg);
    // Queued; the console prints no line for an empty answer.
    return "";
}

void OnDeviceConsoleCommands_InGame::RegisterCommands() {
    const auto end = [this](const char* cheat, const std::string& winType) {
        // Nobody would take the result of a battle that is over before its generals are introduced.
        if (!GameManager::Instance()->IsInGameplayState()) return std::string("Wait until the battle has begun.");
        // Queued before the console closes. The answer still joins the printed lines and is seen
        // when the console opens next.
        std::string answer = Queue(cheat, {}, {}, winType);
        DebugConsole::Hide();
        return answer;
    };

    Add("cycleCamera", "Cycle through player cameras", {}, [] {
        if (PlayerInputHandler* const input = GameManager::Instance()->GetPlayerInputHandler())
            input->CyclePlayerCamera();
    });
    Add("infiniteResources", "Whether units and summons consume no resources", {"ignoreResourceCost"},
        [this](bool ignores) { return Queue(Cheat::c_infiniteResource, Target(ignores)); });
    Add("killAllUnits", "Instantly kills all deployed units except generals and structures", {},
        [this] { return Queue(Cheat::c_killAll); });
    Add("aiEnabled", "Sets whether the AI is switched on", {"enabled"},
        [this](bool enabled) { return Queue(Cheat::c_aiEnabled, Target(enabled)); });
    Add("defeatFaction", "Forces all players in the given faction to lose", {"faction"}, [this](EntityFaction faction) {
        // The faction goes through CreateRaw, so whoever reads the target must take the raw value
        // back, not a Fixed number.
        return Queue(Cheat::c_defeatFaction, {Fixed::CreateRaw(static_cast<std::int32_t>(faction)), Fixed::Zero});
    });
    Add("win", "Win the game - only if offline", {{"winType", WinType}},
        [=](const std::string& winType) { return end(Cheat::c_win, winType); });
    Add("lose", "Lose the game - only if offline", {{"winType", WinType}},
        [=](const std::string& winType) { return end(Cheat::c_lose, winType); });
    Add("flipArena", "Show other player's view of the arena", {}, [] {
        GameManager& match = *GameManager::Instance();
        if (!match.GetArena()) return;
        // The flag changes first, then the transform is set anew to go with it. Nothing is queued,
        // so this stays a matter of the view.
        match.GetArena()->ToggleFlipped();
        match.SetGameplayTransform();
    });
    Add("flipHud", "Show the other player's view of the HUD during local multiplayer matches (e.g. AR)", {}, [] {
        if (HUD* const hud = HUD::Instance()) hud->ToggleFlipped();
    });
    // The console's own freeze ends first.
    Add("freeze", "FTUE FreezeGame test", {"freeze"}, [](bool freeze) {
        DebugConsole::Hide();
        GameManager::Instance()->FreezeGame(freeze);
    });
    Add("blockPlayerInteraction", "FTUE HUD/camera interaction blocking test", {"block"}, [](bool block) {
        GameManager::Instance()->BlockPlayerInteraction(block);
        DebugConsole::Hide();
    });
    Add("giveFreeBonusCard", "Give yourself a crimsonbrute as a bonus card", {}, [this] {
        const std::string card = BonusCard();
        // Refuses before the console hides, so that the reason stays in view.
        if (card.empty()) return std::string("This match has loaded no card to give.");
        DebugConsole::Hide();
        return Queue(Cheat::c_bonusCard, {}, card);
    });
    Add("enemyGeneralAbility", "Forces the enemy general to immediately use their general ability. Ignores game rules!",
        {}, [this] { return Queue(Cheat::c_opponentsAbility); });
    Add("killTower", "Destroy the other player's tower", {}, [this] {
        DebugConsole::Hide();
        return Queue(Cheat::c_killTower);
    });
    Add("quit", "Immediately quit. Ignores quit restrictions when in debug mode.", {}, [] {
        DebugConsole::Hide();
        if (HUD* const hud = HUD::Instance()) hud->OnQuitGameButton();
    });
    Add("toggleSlowMo", "Toggles the slow motion debug option.", {},
        [] { QM::TimeManager::Instance()->ToggleDebugSlowMotion(); });
}
