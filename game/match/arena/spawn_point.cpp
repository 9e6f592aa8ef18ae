/*
 * Settles which unit a spawn point yields and which entity becomes its parent. The base class
 * returns the authored id; one subclass appends the match's environment group to it, and the other
 * ignores it and reads the general from the player's deck data. Parents and both of these ids are
 * looked up through GameManager, so its instance must exist first.
 */
#include "game/match/arena/spawn_point.h"

#include "engine/base/letter_case.h"
#include "game/match/flow/game_manager.h"
#include "game/match/players/player_deck.h"
#include "game/match/surroundings/match_units.h"
#include "game/units/kinds/general_unit.h"

const engine::EnumTable& EnumTableOf(SpawnPoint::Parent) {
    static constexpr engine::EnumMember members[] = {{"None", 0}, {"PlayerDeck", 1}, {"General", 2}};
    static constexpr engine::EnumTable table{"SpawnPoint.Parent", members};
    return table;
}

void SpawnPoint::Describe(engine::TypeBuilder<SpawnPoint>& type) {
    type.Class<engine::Component>("SpawnPoint");
    ENGINE_FIELDS(m_unitId, m_playerIndex, m_parentType);
}

LockstepEntity* SpawnPoint::FindParentEntity() const {
    const Player* player = GameManager::Instance()->GetPlayer(m_playerIndex);
    // A missing player and a type of None both end in null, so the caller can't tell them apart.
    if (!player || m_parentType == Parent::None) return nullptr;
    if (m_parentType == Parent::PlayerDeck) return player->Deck();
    return player->GetGeneralUnit();
}

void SpawnPointEnvUnit::Describe(engine::TypeBuilder<SpawnPointEnvUnit>& type) {
    type.Class<SpawnPoint>("SpawnPointEnvUnit");
}

std::string SpawnPointEnvUnit::UnitOfGroup(const std::string& unitId, std::string environmentGroup) {
    environmentGroup = engine::LowerCase(environmentGroup);
    // The rest is already in lower case, so "FOREST" and "forest" both turn "tower" into
    // "towerForest". An empty group has no front to change and leaves the id as it is.
    if (!environmentGroup.empty()) environmentGroup.front() = engine::UpperCase(environmentGroup.front());
    return unitId + environmentGroup;
}

std::string SpawnPointEnvUnit::GetUnitIdToSpawn() const {
    return UnitOfGroup(m_unitId, GameManager::Instance()->GetArenaEnvironmentGroupId());
}

void SpawnPointGeneral::Describe(engine::TypeBuilder<SpawnPointGeneral>& type) {
    type.Class<SpawnPoint>("SpawnPointGeneral");
}

std::string SpawnPointGeneral::GetUnitIdToSpawn() const {
    const GameManager& match = *GameManager::Instance();
    const Player* player = match.GetPlayer(m_playerIndex);
    const DeckData* deck = player ? match.GetUnitLoader()->GetDeckData(player->PeerId()) : nullptr;
    // Without a player or deck data the id is empty; the authored m_unitId isn't used instead.
    return deck ? deck->GeneralUnitId() : std::string();
}
