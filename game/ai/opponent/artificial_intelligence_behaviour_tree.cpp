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

// It begins with the clock, whether or not somebody watches the intro: a seed is one match.
void ArtificialIntelligence_BehaviourTree::Tick(float /*timeStep*/) {
    const GameManager& match = *GameManager::Instance();
    const bool isFoughtOut = match.IsInGameIntroState() || match.IsInGameplayState();  // cameras may rest a frame later
    if (IsEnabled() && isFoughtOut && match.HasIntroFinished()) m_gameplayBehaviourTree->Tick();
}
