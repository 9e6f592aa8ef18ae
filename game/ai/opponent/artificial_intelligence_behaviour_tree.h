#pragma once

#include <vector>

#include "engine/behaviour/behaviour_tree.h"
#include "game/ai/opponent/ai_combo.h"
#include "game/ai/opponent/artificial_intelligence_base.h"
#include "game/match/players/player_deck.h"

// Decides by a behaviour tree. Its tasks hand each other what they decided through one shared record.
class ArtificialIntelligence_BehaviourTree : public ArtificialIntelligenceBase {
public:
    static void Describe(engine::TypeBuilder<ArtificialIntelligence_BehaviourTree>& type);

    struct BTAIData {
        // A card to play, and how far from the play's position; z along the direction in which units advance there.
        struct CardWithPosition {
            PlayerDeck::CardSlot* card;
            FixedVec2 positionOffset;
        };
        struct PlacedCombo {
            AICombo combo;
            FixedVec3 position;
        };

        std::vector<PlacedCombo> m_sortedCombos;      // the most appealing first
        std::vector<CardWithPosition> m_chosenCards;  // in the order in which they are played
        FixedVec3 m_chosenPosition;
        bool m_taskActionLock = false;  // one part of the tree prepares and plays at a time
    };

    void Init(Player_AIControlled& aiPlayer, AIDefinition& aiDef) override;
    void Tick(float timeStep) override;
    BTAIData& SharedBTData() { return m_sharedData; }

private:
    engine::Ref<engine::BehaviourTree> m_gameplayBehaviourTree;
    BTAIData m_sharedData;
};
