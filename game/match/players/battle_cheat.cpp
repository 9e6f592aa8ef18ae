/*
 * Runs debugging shortcuts for a match as lockstep actions on a player's deck. One table pairs
 * each cheat's name with a function: AddAll registers an action per row, and Execute runs the row
 * whose id matches its own. Both read the same table, so a new row is enough to register and
 * dispatch another cheat. Arguments travel in the general action params, where the target
 * position's x serves as a switch or a faction.
 */
#include "game/match/players/battle_cheat.h"

#include "engine/objects/scene_object.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_controller.h"
#include "game/match/players/player_deck.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/general_unit.h"

namespace {

using Cheat = LockstepAction_BattleCheat;
using Params = LockstepActionParams;

Player& OwnerOf(const PlayerDeck& deck) {
    return static_cast<Player&>(*deck.Player());
}

bool IsOn(const Params& params) {
    // Any x other than zero means on, negative ones included.
    return params.m_targetPos.x != Fixed::Zero;
}

void SetFreeCards(PlayerDeck& deck, const Params& params) {
    deck.ResourceBar()->SetNoResourceCost(IsOn(params));
}

void KillAll(PlayerDeck& deck, const Params&) {
    for (LockstepEntity* const entity : deck.EntityManager()->GetAllAttackables(EntityFactionSet::Everything())) {
        // Generals and structures are spared, and so is whatever is not a unit or has no
        // definition.
        const UnitDefinition* const kind = entity->AsUnit() ? entity->GetUnitDefinition() : nullptr;
        if (kind && !kind->IsGeneral() && !kind->IsStructure()) LockstepAttackable::Of(*entity)->Kill();
    }
}

// A replay has no computer opponent, and the switch holds for the next match, too.
void SwitchAI(PlayerDeck&, const Params& params) {
    if (LockstepManager::Instance()->IsSingleplayer()) GameManager::Instance()->SetAiEnabled(IsOn(params));
}

void DefeatFaction(PlayerDeck&, const Params& params) {
    for (Player* const player : GameManager::Instance()->GetPlayers()) {
        // The faction travels as the raw bits of x: faction 2 is sent as raw value 2, not as the
        // number 2.0.
        if (static_cast<std::int32_t>(player->Faction()) != params.m_targetPos.x.RawValue) continue;
        GameManager::Instance()->GetMatchController()->Debug_ForceGameEnd(*player, Fixed::Zero, Fixed::Zero);
    }
}

void End(const PlayerDeck& deck, bool ownerWins, const std::string& winType) {
    const GameManager& match = *GameManager::Instance();
    const bool isLocal = &OwnerOf(deck) == match.GetLocalPlayer();
    // Turns the owner's result into the local player's: if the owner wins and is not local, true
    // == false gives a loss here; if that owner loses, false == false gives a win.
    match.GetMatchController()->EndMatch(ownerWins == isLocal, winType);
}

void KillTower(PlayerDeck& deck, const Params&) {
    for (const Player* const opponent : OwnerOf(deck).GetOpponentPlayers()) {
        GameManager::Instance()->GetMatchController()->Debug_KillTower(*opponent);
    }
}

void GiveBonusCard(PlayerDeck& deck, const Params& params) {
    constexpr int c_level = 5;
    deck.BeginAwardBonusCard(params.m_unitId, c_level);
}

void ReadyOpponentsAbility(PlayerDeck& deck, const Params&) {
    for (const Player* const opponent : OwnerOf(deck).GetOpponentPlayers()) {
        // An opponent whose general is not set yet is passed over.
        if (opponent->IsGeneralUnitSet()) opponent->GetGeneralUnit()->SetGeneralAbilityPending();
    }
}

// The lambdas capture nothing, which lets them convert to plain function pointers.
constexpr struct {
    const char* name;
    void (*run)(PlayerDeck& deck, const Params& params);
} c_cheats[] = {
    {Cheat::c_infiniteResource, SetFreeCards},
    {Cheat::c_killAll, KillAll},
    {Cheat::c_aiEnabled, SwitchAI},
    {Cheat::c_defeatFaction, DefeatFaction},
    {Cheat::c_win, [](PlayerDeck& deck, const Params& params) { End(deck, true, params.m_extraArg); }},
    {Cheat::c_lose, [](PlayerDeck& deck, const Params& params) { End(deck, false, params.m_extraArg); }},
    {Cheat::c_killTower, KillTower},
    {Cheat::c_bonusCard, GiveBonusCard},
    {Cheat::c_opponentsAbility, ReadyOpponentsAbility},
};

}  // namespace

void LockstepAction_BattleCheat::Describe(engine::TypeBuilder<LockstepAction_BattleCheat>& type) {
    type.Class<LockstepAction>("LockstepAction_BattleCheat");
}

void LockstepAction_BattleCheat::AddAll(PlayerDeck& deck) {
    for (const auto& cheat : c_cheats) deck.AddAction<LockstepAction_BattleCheat>("cmd", cheat.name, "0");
}

void LockstepAction_BattleCheat::Execute(const LockstepActionParams& params) {
    for (const auto& cheat : c_cheats) {
        // The cast relies on the action sitting on a PlayerDeck, which is where AddAll puts it.
        if (ActionIdOf(cheat.name) == ActionId()) cheat.run(static_cast<PlayerDeck&>(*GetEntity()), params);
    }
}
