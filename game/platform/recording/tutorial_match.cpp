#include "game/platform/recording/tutorial_match.h"

#include "game/match/flow/game_manager.h"

bool IsTutorialMatch() {
    if (!GameManager::IsInstanceCreated() || !GameManager::Instance()->IsInGame()) return false;
    const MatchConfiguration& config = GameManager::Instance()->MatchConfig();
    return config.IsValid() && config.m_isFtueMatch;
}
