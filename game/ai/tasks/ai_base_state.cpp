/*
 * Gives the opponent's tree tasks their way to the controller, the hand and the shared record.
 * OnStarted has to run before any other helper, since all of them go through the component found
 * there.
 */
#include "game/ai/tasks/ai_base_state.h"

void BT_Corvane_AI_BaseState::Describe(engine::TypeBuilder<BT_Corvane_AI_BaseState>& type) {
    type.Class<BT_QMBaseState>("BT_Corvane_AI_BaseState");
}

void BT_Corvane_AI_BaseState::OnStarted() {
    m_ai = GetComponent<ArtificialIntelligence_BehaviourTree>();
    if (!m_ai) throw engine::Error("the tree's object needs an ArtificialIntelligence_BehaviourTree");
}

bool BT_Corvane_AI_BaseState::HasHand() const {
    // A first slot that exists is the sign that the deck has dealt; it may still be empty.
    return m_ai->IsInitialised() && Bot().Deck() && Bot().Deck()->Hand().front();
}

std::vector<PlayerDeck::CardSlot*> BT_Corvane_AI_BaseState::CardsInHand() const {
    std::vector<PlayerDeck::CardSlot*> cards;
    if (!HasHand()) return cards;
    for (const auto& slot : Bot().Deck()->Hand()) {
        if (!slot->IsEmpty()) cards.push_back(slot.get());
    }
    return cards;
}

bool BT_Corvane_AI_BaseState::TakePerformActionLock() {
    // The exchange returns the old value, so only the caller that finds the lock open gets true.
    return !std::exchange(SharedData().m_taskActionLock, true);
}

bool BT_Corvane_AI_BaseState::ReleasePerformActionLock() {
    return std::exchange(SharedData().m_taskActionLock, false);
}
