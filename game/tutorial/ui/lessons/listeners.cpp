/*
 * Turns messages about the match, the comets and the saving of decks into flags that a waiting
 * routine can poll. Each listener subscribes in its constructor and its handler sets the flags, so
 * it must be made before the event it waits for can happen. Nothing here sets hasEnded, wasKilled,
 * isPlaced or areSaved back to false, so a second wait needs a new listener. LocalPower stands
 * apart and reads the resource bar at the moment of the call.
 */
#include "game/tutorial/ui/lessons/listeners.h"

#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_messages.h"
#include "game/match/players/player_deck.h"
#include "game/meta/chests/opening/chest_messages.h"
#include "game/player/catalogue/unit_definition.h"
#include "game/player/model/player_messages.h"
#include "game/sim/entities/resource_bar.h"
#include "game/tutorial/ui/engine/tutorials_manager.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/units/health/lockstep_attackable.h"

std::optional<float> LocalPower() {
    const Player* const player = GameManager::Instance()->GetLocalPlayer();
    if (!player || !player->Deck()) return std::nullopt;
    return player->Deck()->ResourceBar()->GetResourceBarValue();
}

BattleCompletionListener::BattleCompletionListener() {
    m_listening.To(Messages::OnMatchEnded, this, &BattleCompletionListener::OnMatchEnded);
}
void BattleCompletionListener::OnMatchEnded(Player* winner) {
    hasEnded = true;
    localPlayerWon = winner && winner->IsLocalPlayer();
}

TowerKilledListener::TowerKilledListener(bool ofLocalPlayer) : m_ofLocalPlayer(ofLocalPlayer) {
    m_listening.To(Messages::OnUnitKilledByOpponent, this, &TowerKilledListener::OnUnitKilled);
}
void TowerKilledListener::OnUnitKilled(LockstepEntityReference* unit) {
    if (!unit->IsValid()) return;
    const GameManager& match = *GameManager::Instance();
    const Player* const watched = m_ofLocalPlayer ? match.GetLocalPlayer() : match.GetRemotePlayer();
    const UnitDefinition* const definition = unit->Entity()->GetUnitDefinition();
    // Or-ed in, so later kills can't undo it: after a watched structure falls, the death of some
    // other unit leaves the flag true. A unit without a definition doesn't count.
    wasKilled |= unit->Entity()->Player() == watched && definition && definition->IsStructure();
}

CometPlacedListener::CometPlacedListener() {
    m_listening.To(Messages::OnCometUnlockSucceeded, this, &CometPlacedListener::OnUnlocked);
}

DecksSavedListener::DecksSavedListener() {
    m_listening.To(Messages::OnSetDecksRequestComplete, this, &DecksSavedListener::OnSetDecksRequestComplete);
}
void DecksSavedListener::OnSetDecksRequestComplete(bool withError) {
    if (!withError) {
        areSaved = true;
        return;
    }
    // The answer may come after the listener is gone. The choice is passed on in either case, but
    // members are touched only while m_life, which dies with the listener, hasn't expired.
    const auto onAnswered = [this, life = std::weak_ptr(m_life)](const DialogChoice& choice) {
        TutorialsManager::OnNeedReloadGameDialogAction(choice);
        if (!life.expired()) isGivenUp = choice != "button1";
    };
    UIDialogManager::Instance()->EnqueueGeneralDialog(
        false, "STR_GAME_NEEDS_REBOOT_TITLE", "", "STR_GAME_NEEDS_REBOOT_BODY", "STR_NO", "STR_YES", onAnswered, false);
}
