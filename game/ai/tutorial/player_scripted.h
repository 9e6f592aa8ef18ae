#pragma once

#include "engine/behaviour/behaviour_tree.h"
#include "game/match/players/player.h"
#include "game/match/players/player_deck.h"

class BotScript;

// The opponent of the tutorial's battles: it follows a script, and its cards cost nothing.
class Player_Scripted : public Player {
public:
    static void Describe(engine::TypeBuilder<Player_Scripted>& type);

    // What the tasks of its tree tell each other. It begins anew with each match.
    struct NextPlacement {
        PlayerDeck::CardSlot* card = nullptr;
        FixedVec3 position;
        int unitIdIndex = -1;  // in the stage's list; the last one that was chosen
    };

    void SetupConfig() override;     // by the script that the match manager names
    void InitController() override;  // the arena is there
    void OnUpdate() override;
    bool IsScripted() const override { return true; }
    std::optional<DeckData> OwnDeck() const override;

    BotScript& Script() const { return *m_script; }
    NextPlacement& Next() { return m_next; }

private:
    engine::Ref<engine::BehaviourTree> m_scriptedBotBehaviourTree;
    engine::Ref<BotScript> m_script;
    NextPlacement m_next;
};
