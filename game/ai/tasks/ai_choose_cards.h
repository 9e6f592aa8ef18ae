#pragma once

#include <map>

#include "game/ai/tasks/ai_base_state.h"

// The tasks that decide what a computer opponent plays next and where. They leave it in the shared data; a choice that
// fails leaves the one before.

// Base of those that look at the hand.
class BT_Corvane_AI_AbstractCardSelector : public BT_Corvane_AI_BaseState {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_AI_AbstractCardSelector>& type);
    void OnStarted() override;

protected:
    static bool CardIsSuitableCandidate(const PlayerDeck::CardSlot& card, FixedVec3 deployPosition);
    static bool IsTimeSensitive(const PlayerDeck::CardSlot& card);
    bool AnyEnemyUnitsInPlay() const;  // heroes, minions and summoned troops

    EntityFactionSet m_enemyFactions;
};

// One card, at the best place for it.
class BT_Corvane_AI_ChooseCardSingle : public BT_Corvane_AI_AbstractCardSelector {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_AI_ChooseCardSingle>& type);
    engine::BehaviourStatus OnUpdated() override;

private:
    struct CardPlacementData {
        PlayerDeck::CardSlot* card;
        float appeal;
        FixedVec3 position;
    };
    std::vector<PlayerDeck::CardSlot*> Candidates() const;
    std::vector<CardPlacementData> Placements() const;
};

// The known combos with the best place for each, the most appealing first.
class BT_Corvane_AI_SortCombos : public BT_Corvane_AI_BaseState {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_AI_SortCombos>& type);
    engine::BehaviourStatus OnUpdated() override;
};

// Passes over the best of them: nobody plays perfectly.
class BT_Corvane_AI_TrimCombos : public BT_Corvane_AI_BaseState {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_AI_TrimCombos>& type);
    engine::BehaviourStatus OnUpdated() override;
};

// The first of them that the hand can play.
class BT_Corvane_AI_ChooseCardsAndPositionForCombo : public BT_Corvane_AI_AbstractCardSelector {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_AI_ChooseCardsAndPositionForCombo>& type);
    engine::BehaviourStatus OnUpdated() override;

private:
    bool TrySelectCardsForCombo(const AICombo& combo, FixedVec3 anchor);
    void MapCategories(const AICombo& combo);
    PlayerDeck::CardSlot* SelectCard(AICategory category, FixedVec3 anchor, Fixed& remainingResource,
                                     const std::vector<BTAIData::CardWithPosition>& chosen);

    std::map<AICategory, std::vector<PlayerDeck::CardSlot*>> m_categoryMappings;
};

// For simple trees: names a slot of the hand in the tree's variable "NextCardToPlay".
class BT_Corvane_AI_PickACard : public BT_Corvane_AI_BaseState {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_AI_PickACard>& type);
    engine::BehaviourStatus OnUpdated() override;

private:
    engine::Shared<int> m_index = -1;  // any slot when there is none with that index
};

// Its position is the tree's variable "PositionToPlayCard".
class BT_Corvane_AI_SetPositionToPlayCard : public BT_QMBaseState {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_AI_SetPositionToPlayCard>& type);
    void OnStarted() override { m_position.variable = "PositionToPlayCard"; }
    engine::BehaviourStatus OnUpdated() override { return engine::BehaviourStatus::Success; }

private:
    engine::Shared<engine::Vec3> m_position;
};
