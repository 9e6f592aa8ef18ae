#pragma once

#include <optional>

#include "game/core/messages/listening.h"
#include "game/core/messages/screen_messages.h"
#include "game/sim/entities/entity_reference.h"

class Player;

// What the player can spend in this battle; none before his deck is there.
std::optional<float> LocalPower();

// What a lesson's routine watches while it waits: each notes what has happened since it was made.

struct BattleCompletionListener : QM::MessageTarget {
    BattleCompletionListener();
    void OnMatchEnded(Player* winner);

    bool hasEnded = false;
    bool localPlayerWon = false;  // false for a draw

private:
    QM::Listening m_listening;
};

struct TowerKilledListener : QM::MessageTarget {
    explicit TowerKilledListener(bool ofLocalPlayer);
    void OnUnitKilled(LockstepEntityReference* unit);

    bool wasKilled = false;

private:
    const bool m_ofLocalPlayer;
    QM::Listening m_listening;
};

struct CometPlacedListener : QM::MessageTarget {
    CometPlacedListener();
    void OnUnlocked() { isPlaced = true; }

    bool isPlaced = false;

private:
    QM::Listening m_listening;
};

// After an edit that the server has to know. A failure asks the player whether to start the game anew.
struct DecksSavedListener : QM::MessageTarget {
    DecksSavedListener();
    void OnSetDecksRequestComplete(bool withError);

    bool areSaved = false;
    bool isGivenUp = false;  // the player goes on without

private:
    std::shared_ptr<int> m_life = std::make_shared<int>();  // a dialog may be answered later
    QM::Listening m_listening;
};
