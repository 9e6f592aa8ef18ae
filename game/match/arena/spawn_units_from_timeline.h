#pragma once

#include <string>
#include <vector>

#include "game/abilities/status/base_event_from_timeline.h"

// Spawns a group of units in formation when its unit's animation says so.
class SpawnUnitsFromTimeline : public BaseEventFromTimeline {
public:
    static void Describe(engine::TypeBuilder<SpawnUnitsFromTimeline>& type);

protected:
    void EventTriggered() override;

private:
    std::string m_spawnUnitId;
    std::vector<FixedVec2> m_spawnOffsets;  // as seen by the unit
};
