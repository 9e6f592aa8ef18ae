#pragma once

#include <string>

#include "game/sim/commands/action.h"

class PlayerDeck;

// What a developer does to a battle. It is a command like a card, so that a recording plays the same. Matches between
// people have none.
class LockstepAction_BattleCheat : public LockstepAction {
public:
    static void Describe(engine::TypeBuilder<LockstepAction_BattleCheat>& type);

    static constexpr const char* c_infiniteResource = "infiniteResource";  // target x: on
    static constexpr const char* c_killAll = "killAll";
    static constexpr const char* c_aiEnabled = "aiEnabled";          // target x: on
    static constexpr const char* c_defeatFaction = "defeatFaction";  // target x: the faction, as a raw value
    static constexpr const char* c_win = "win";                      // extra argument: by how much
    static constexpr const char* c_lose = "lose";                    // the same
    static constexpr const char* c_killTower = "killTower";          // the opponent's
    static constexpr const char* c_bonusCard = "bonusCard";          // unit id: one that is loaded
    static constexpr const char* c_opponentsAbility = "opponentsAbility";
    static std::string ActionIdOf(const std::string& cheat) { return "cmd:" + cheat + "0"; }

    // Behind all cards, whose names count the deck's actions.
    static void AddAll(PlayerDeck& deck);

    void Execute(const LockstepActionParams& params) override;
};
