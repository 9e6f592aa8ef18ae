/*
 * Spawns one unit per offset when the timeline event fires, all facing as the spawning unit does
 * and sharing one group index.
 */
#include "game/match/arena/spawn_units_from_timeline.h"

#include "game/sim/entities/entity.h"
#include "game/sim/host/match_host.h"

void SpawnUnitsFromTimeline::Describe(engine::TypeBuilder<SpawnUnitsFromTimeline>& type) {
    type.Class<BaseEventFromTimeline>("SpawnUnitsFromTimeline");
    ENGINE_FIELDS(m_spawnUnitId, m_spawnOffsets);
}

void SpawnUnitsFromTimeline::EventTriggered() {
    // Taken once, before the loop, so that the units share it.
    const int group = MatchHost::Get().AllocateUnitGroupIdx();
    const Fixed heading = m_entity->Orientation.Current();
    for (const FixedVec2 offset : m_spawnOffsets) {
        // Turned by the heading, so the formation follows the unit. The offset's y becomes world
        // z.
        const FixedVec2 turned = FixedVec2::Rotate(offset, heading);
        const FixedVec3 place = m_entity->Position.Current() + FixedVec3(turned.x, Fixed::Zero, turned.y);
        LockstepEntity* spawned = UnitSource::Get().SpawnUnit(m_spawnUnitId, m_entity, place,
                                                              EntitySpawnType::SpawnOnDeath, -1, nullptr, nullptr);
        // A failed spawn leaves a gap; the others keep their places.
        if (!spawned) continue;
        spawned->Orientation.Init(heading);
        spawned->SetGroupIdx(group);
    }
}
