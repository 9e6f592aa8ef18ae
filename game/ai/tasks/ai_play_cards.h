#pragma once

#include <optional>

#include "game/ai/tasks/ai_base_state.h"

class EnvGrid;
class HeroUnit;

// Until the player can pay for the whole choice. Fails when a hero is gone whose ability was part of it.
class BT_Corvane_AI_WaitForResources : public BT_Corvane_AI_BaseState {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_AI_WaitForResources>& type);
    void OnStarted() override;
    engine::BehaviourStatus OnUpdated() override;

private:
    Fixed m_requiredResource;
    std::vector<PlayerDeck::CardSlot*> m_pendingHeroAbilityCards;
};

// Plays the chosen cards one after another, each where it may be placed nearest to its wish. A card without such a
// place is passed over.
class BT_Corvane_AI_PlayCards : public BT_Corvane_AI_BaseState {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_AI_PlayCards>& type);
    void OnStarted() override;
    engine::BehaviourStatus OnUpdated() override;

private:
    static constexpr int c_walkbackStepDistance = 2;
    static constexpr int c_maxWalkbackIterations = 120;

    bool RequestCard(std::size_t index);  // whether it was the last
    FixedVec3 DesiredPosition(FixedVec2 offset) const;
    std::optional<FixedVec3> PositionFor(const PlayerDeck::CardSlot& card, FixedVec3 desired) const;
    FixedVec3 WalkBackIntoTerritory(FixedVec3 desired) const;
    std::optional<FixedVec3> PositionOfUnit(const PlayerDeck::CardSlot& card, HeroUnit& hero, FixedVec3 desired) const;
    std::optional<FixedVec3> PositionNearFriend(HeroUnit& hero, FixedVec3 desired) const;

    std::vector<BTAIData::CardWithPosition> m_cards;
    int m_chosenCardsIndex = -1;
    float m_requestNextCardTimer = 0;  // seconds
    FixedVec3 m_unconstrainedSpawnPosition;
    bool m_finalCardPlayed = false;
};
