#include "game/ai/opponent/artificial_intelligence_behaviour_tree.h"

#include "game/match/flow/game_manager.h"

void ArtificialIntelligence_BehaviourTree::Describe(engine::TypeBuilder<ArtificialIntelligence_BehaviourTree>& type) {
    type.Class<ArtificialIntelligenceBase>("ArtificialIntelligence_BehaviourTree");
    ENGINE_FIELDS(m_gameplayBehaviourTree);
}

void ArtificialIntelligence_BehaviourTree::Init(Player_AIControlled& aiPlayer, AIDefinition& aiDef) {
    ArtificialIntelligenceBase::Init(aiPlayer, aiDef);
    m_sharedData = {};
    m_gameplayBehaviourTree->Enable();
}

void ArtificialIntelligence_BehaviourTree::Tick(float /*timeStep*/) {
    if (IsEnabled() && GameManager::Instance()->IsInGameplayState()) m_gameplayBehaviourTree->Tick();
}
