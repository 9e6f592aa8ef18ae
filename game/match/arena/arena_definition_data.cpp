#include "game/match/arena/arena_definition_data.h"

#include <algorithm>

#include "engine/base/error.h"
#include "game/core/settings/settings_asset.h"
#include "game/core/utilities/presentation_random.h"

namespace {

template <class Definition>
const ArenaDefinition* FindEnvironment(const std::vector<Definition>& arenas, const std::string& environment) {
    const auto found = std::ranges::find(arenas, environment, &ArenaDefinition::m_arenaEnvironment);
    return found == arenas.end() ? nullptr : &*found;
}

}  // namespace

void ArenaDefinition::Describe(engine::TypeBuilder<ArenaDefinition>& type) {
    type.Record("ArenaDefinition");
    type.Field("m_arenaEnvironment", &ArenaDefinition::m_arenaEnvironment);
    type.Field("m_arenaEnvironmentGroup", &ArenaDefinition::m_arenaEnvironmentGroup);
    type.Field("m_playable", &ArenaDefinition::m_playable);
}

void TieredArenaDefinition::Describe(engine::TypeBuilder<TieredArenaDefinition>& type) {
    type.Record<ArenaDefinition>("TieredArenaDefinition");
    type.Field("m_tierNumber", &TieredArenaDefinition::m_tierNumber);
}

void ArenaDefinitionData::Describe(engine::TypeBuilder<ArenaDefinitionData>& type) {
    type.Class<engine::Asset>("ArenaDefinitionData");
    type.Field("m_tieredArenas", &ArenaDefinitionData::m_tieredArenas);
    type.Field("m_specialArenas", &ArenaDefinitionData::m_specialArenas);
}

ArenaDefinitionData& ArenaDefinitionData::Instance() {
    static QM::SharedAsset<ArenaDefinitionData> shared("ArenaDefinitions");
    ArenaDefinitionData* asset = shared.Get();
    if (!asset) throw engine::Error("the arena definitions are missing");
    return *asset;
}

const TieredArenaDefinition& ArenaDefinitionData::GetTieredArena(int tierNumber) const {
    const auto found = std::ranges::find(m_tieredArenas, tierNumber, &TieredArenaDefinition::m_tierNumber);
    if (found == m_tieredArenas.end()) {
        throw engine::Error("No tiered arena exists for tier " + std::to_string(tierNumber) + ".");
    }
    return *found;
}

const ArenaDefinition* ArenaDefinitionData::GetSpecialArena(const std::string& arenaEnvironment) const {
    const ArenaDefinition* special = FindEnvironment(m_specialArenas, arenaEnvironment);
    return special ? special : FindEnvironment(m_tieredArenas, arenaEnvironment);
}

const ArenaDefinition* ArenaDefinitionData::GetArenaDefByName(const std::string& arenaEnvironment) const {
    const ArenaDefinition* tiered = FindEnvironment(m_tieredArenas, arenaEnvironment);
    return tiered ? tiered : FindEnvironment(m_specialArenas, arenaEnvironment);
}

const ArenaDefinition* ArenaDefinitionData::Dev_CycleArenas() {
    std::vector<const ArenaDefinition*> playable;
    for (const ArenaDefinition& arena : m_tieredArenas) playable.push_back(&arena);
    for (const ArenaDefinition& arena : m_specialArenas) playable.push_back(&arena);
    std::erase_if(playable, [](const ArenaDefinition* arena) { return !arena->IsPlayable(); });
    if (++m_devCycleIndex < static_cast<int>(playable.size())) {
        return playable[static_cast<std::size_t>(m_devCycleIndex)];
    }
    m_devCycleIndex = -1;
    return nullptr;
}

const ArenaDefinition* ArenaDefinitionData::Dev_GetRandomArena() const {
    if (m_tieredArenas.empty()) return nullptr;
    const int count = static_cast<int>(m_tieredArenas.size());
    return &m_tieredArenas[static_cast<std::size_t>(QM::PresentationRandom().Range(0, count))];
}
