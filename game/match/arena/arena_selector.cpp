/*
 * Picks the environment, environment group and layout of the current match. Both environment
 * getters go through DefinitionForMatch, where null stands for the tutorial's values kept in this
 * asset, so they need a GameManager instance. The layout is independent of that and comes from a
 * table keyed by game mode.
 */
#include "game/match/arena/arena_selector.h"

#include <algorithm>

#include "game/match/flow/game_manager.h"

void ArenaSelector::ArenaLayoutMapping::Describe(engine::TypeBuilder<ArenaLayoutMapping>& type) {
    type.Record("ArenaSelector.ArenaLayoutMapping");
    ENGINE_FIELDS(gameMode, layoutId);
}

void ArenaSelector::Describe(engine::TypeBuilder<ArenaSelector>& type) {
    type.Class<engine::Asset>("ArenaSelector");
    ENGINE_FIELDS(m_arenaLayouts, m_arenaEnvironmentFtue, m_arenaEnvironmentGroupFtue);
}

// The order of the checks sets the priority: a tutorial match ignores a chosen arena, and a chosen
// arena beats the tier. With nothing chosen, tier -1 gives null, while tier 3 asks for the tiered
// arena of 3.
const ArenaDefinition* ArenaSelector::DefinitionForMatch() {
    const GameManager& match = *GameManager::Instance();
    if (match.MatchConfig().m_isFtueMatch) return nullptr;
    const ArenaDefinition* chosen = match.GetArenaDefinitionForCurrentMatch();
    if (chosen || match.MatchTier() == c_trainingTier) return chosen;
    return &ArenaDefinitionData::Instance().GetTieredArena(match.MatchTier());
}

std::string ArenaSelector::GetArenaEnvironmentId() const {
    const ArenaDefinition* definition = DefinitionForMatch();
    return definition ? definition->ArenaEnvironment() : m_arenaEnvironmentFtue;
}

std::string ArenaSelector::GetArenaEnvironmentGroupId() const {
    const ArenaDefinition* definition = DefinitionForMatch();
    return definition ? definition->ArenaEnvironmentGroup() : m_arenaEnvironmentGroupFtue;
}

std::string ArenaSelector::GetArenaLayoutId(MatchConfiguration::MatchGameMode gameMode) const {
    // If a mode is listed twice, the first entry wins.
    const auto found = std::ranges::find(m_arenaLayouts, gameMode, &ArenaLayoutMapping::gameMode);
    return found == m_arenaLayouts.end() ? std::string() : found->layoutId;
}

int ArenaSelector::NumTierArenas() {
    // Tiers of 0 and below don't count: -1, 0, 1 and 2 give 2.
    return static_cast<int>(std::ranges::count_if(ArenaDefinitionData::Instance().TieredArenas(),
                                                  [](const auto& arena) { return arena.TierNumber() > 0; }));
}
