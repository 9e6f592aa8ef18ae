#pragma once

#include <array>
#include <vector>

#include "game/ai/opponent/artificial_intelligence_behaviour_tree.h"
#include "game/ai/opponent/player_ai_controlled.h"
#include "game/units/states/qm_base_state.h"

// Base of what a computer opponent does in its tree. Its numbers are drawn from the presentation's generator: nothing
// of them belongs to the simulation, yet a match whose generators are seeded alike plays alike.
class BT_Corvane_AI_BaseState : public BT_QMBaseState {
public:
    using BTAIData = ArtificialIntelligence_BehaviourTree::BTAIData;
    static void Describe(engine::TypeBuilder<BT_Corvane_AI_BaseState>& type);
    void OnStarted() override;

protected:
    BTAIData& SharedData() const { return m_ai->SharedBTData(); }
    Player_AIControlled& Bot() const { return m_ai->AIPlayer(); }
    bool HasHand() const;                                    // the deck has dealt
    std::vector<PlayerDeck::CardSlot*> CardsInHand() const;  // without empty slots

    bool TakePerformActionLock();     // false: another part of the tree has it
    bool ReleasePerformActionLock();  // whether it was taken

    ArtificialIntelligence_BehaviourTree* m_ai = nullptr;
};
