#pragma once

#include <string>

#include "engine/objects/component.h"

class LockstepEntity;

// Where one of a match's first units appears: decks, generals, towers, the match's own logic. Read once, in the arena's
// order, so whoever is a parent comes first.
class SpawnPoint : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<SpawnPoint>& type);

    enum class Parent { None, PlayerDeck, General };

    virtual std::string GetUnitIdToSpawn() const { return m_unitId; }
    LockstepEntity* FindParentEntity() const;
    int PlayerIndex() const { return m_playerIndex; }

protected:
    std::string m_unitId;
    int m_playerIndex = 1;
    Parent m_parentType = Parent::None;
};
const engine::EnumTable& EnumTableOf(SpawnPoint::Parent);

// The unit of the arena's environment: "tower" becomes "towerForest".
class SpawnPointEnvUnit : public SpawnPoint {
public:
    static void Describe(engine::TypeBuilder<SpawnPointEnvUnit>& type);
    static std::string UnitOfGroup(const std::string& unitId, std::string environmentGroup);
    std::string GetUnitIdToSpawn() const override;
};

// The general of the player's deck.
class SpawnPointGeneral : public SpawnPoint {
public:
    static void Describe(engine::TypeBuilder<SpawnPointGeneral>& type);
    std::string GetUnitIdToSpawn() const override;
};
