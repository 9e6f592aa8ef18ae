#pragma once

#include <string>
#include <vector>

#include "engine/content/content.h"

// The look of one arena: which scenes and music a match in it loads.
struct ArenaDefinition {
    static void Describe(engine::TypeBuilder<ArenaDefinition>& type);

    const std::string& ArenaEnvironment() const { return m_arenaEnvironment; }
    const std::string& ArenaEnvironmentGroup() const { return m_arenaEnvironmentGroup; }
    bool IsPlayable() const { return m_playable; }

    std::string m_arenaEnvironment;
    std::string m_arenaEnvironmentGroup;
    bool m_playable = true;
};

struct TieredArenaDefinition : ArenaDefinition {
    static void Describe(engine::TypeBuilder<TieredArenaDefinition>& type);
    int m_tierNumber = 0;
};

// All arenas: one for each tier, and special ones that are asked for by the name of their environment.
class ArenaDefinitionData : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<ArenaDefinitionData>& type);
    static ArenaDefinitionData& Instance();

    const std::vector<TieredArenaDefinition>& TieredArenas() const { return m_tieredArenas; }
    const std::vector<ArenaDefinition>& SpecialArenas() const { return m_specialArenas; }

    const TieredArenaDefinition& GetTieredArena(int tierNumber) const;  // raises an error for a tier without one
    // None when no arena has the environment. The first looks among the special ones first, the second last.
    const ArenaDefinition* GetSpecialArena(const std::string& arenaEnvironment) const;
    const ArenaDefinition* GetArenaDefByName(const std::string& arenaEnvironment) const;

    // For the developer menu and soak tests.
    const ArenaDefinition* Dev_CycleArenas();  // none after the last, then the first again
    const ArenaDefinition* Dev_GetRandomArena() const;

private:
    std::vector<TieredArenaDefinition> m_tieredArenas;
    std::vector<ArenaDefinition> m_specialArenas;
    int m_devCycleIndex = -1;
};
