#pragma once

#include <string>
#include <vector>

#include "game/match/arena/arena_definition_data.h"
#include "game/match/flow/match_configuration.h"

// Which environment and layout a match is played in.
class ArenaSelector : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<ArenaSelector>& type);

    struct ArenaLayoutMapping {
        static void Describe(engine::TypeBuilder<ArenaLayoutMapping>& type);
        MatchConfiguration::MatchGameMode gameMode = MatchConfiguration::MatchGameMode::Invalid;
        std::string layoutId;
    };

    static constexpr int c_trainingTier = -1;  // played in the tutorial's arena

    // The tutorial's own, also for the training tier.
    std::string GetArenaEnvironmentId() const;
    std::string GetArenaEnvironmentGroupId() const;
    std::string GetArenaLayoutId(MatchConfiguration::MatchGameMode gameMode) const;  // "" for a mode without one

    const std::string& ArenaEnvironmentFtue() const { return m_arenaEnvironmentFtue; }
    static int NumTierArenas();  // without the tutorial's tier
    static const ArenaDefinition* Dev_GetRandomArena() { return ArenaDefinitionData::Instance().Dev_GetRandomArena(); }

private:
    static const ArenaDefinition* DefinitionForMatch();  // none: the tutorial's

    std::vector<ArenaLayoutMapping> m_arenaLayouts;
    std::string m_arenaEnvironmentFtue;
    std::string m_arenaEnvironmentGroupFtue;
};
