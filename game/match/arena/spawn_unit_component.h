#pragma once

#include <string>
#include <vector>

#include "game/sim/entities/entity_component.h"

// Spawns further units around its own when an animation or a timeline asks for them.
class SpawnUnitComponent : public ComponentBase {
public:
    static void Describe(engine::TypeBuilder<SpawnUnitComponent>& type);

    void SpawnUnit();  // the one that the content names
    void SpawnUnit(const std::string& unitId);

private:
    void OnSpawnEvent(const engine::Value& unitId);  // an event may name another one

    template <class Spawn>
    void SpawnAtEachPosition(Spawn&& spawn);

    std::string m_unitIdToSpawn;
    int m_amountToSpawn = 0;
    bool m_useParentsStats = false;
    std::vector<FixedVec3> m_relativeSpawnPos;
};
