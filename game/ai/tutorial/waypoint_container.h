#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "engine/objects/scene_object.h"

// Named places on the arena's ground, for the tutorial: where its opponent plays cards, and where the player may.
class WaypointContainer : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<WaypointContainer>& type);

    enum class WaypointType { BotPlacementTarget, PlayerSummonConstraint, PlayerHeroAbilityConstraint };
    struct Waypoint {
        static void Describe(engine::TypeBuilder<Waypoint>& type);
        std::vector<std::string> tags;
        engine::Vec2 groundPlanePosition;  // x and z
        WaypointType classification = WaypointType::BotPlacementTarget;
    };

    int WaypointCount() const { return static_cast<int>(m_waypoints.size()); }
    // Any one of them; none when no waypoint has the tag, or is of the type.
    std::optional<engine::Vec2> GetRandomWaypointPosition(std::string_view waypointTag) const;
    std::optional<engine::Vec2> GetRandomWaypointPosition(WaypointType type) const;

private:
    std::vector<Waypoint> m_waypoints;
};
const engine::EnumTable& EnumTableOf(WaypointContainer::WaypointType);
