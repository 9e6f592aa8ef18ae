#include "game/ai/tutorial/waypoint_container.h"

#include <algorithm>

#include "game/core/utilities/common_extension_methods.h"

namespace {

template <class Matches>
std::optional<engine::Vec2> AnyPosition(const std::vector<WaypointContainer::Waypoint>& waypoints, Matches matches) {
    std::vector<engine::Vec2> positions;
    for (const WaypointContainer::Waypoint& waypoint : waypoints) {
        if (matches(waypoint)) positions.push_back(waypoint.groundPlanePosition);
    }
    if (positions.empty()) return std::nullopt;
    return QM::CommonExtensionMethods::Random(positions);
}

}  // namespace

const engine::EnumTable& EnumTableOf(WaypointContainer::WaypointType) {
    static constexpr engine::EnumMember members[] = {
        {"BotPlacementTarget", 0}, {"PlayerSummonConstraint", 1}, {"PlayerHeroAbilityConstraint", 2}};
    static constexpr engine::EnumTable table{"WaypointContainer.WaypointType", members};
    return table;
}

void WaypointContainer::Waypoint::Describe(engine::TypeBuilder<Waypoint>& type) {
    type.Record("WaypointContainer.Waypoint");
    ENGINE_FIELDS(tags, groundPlanePosition, classification);
}

void WaypointContainer::Describe(engine::TypeBuilder<WaypointContainer>& type) {
    type.Class<engine::Component>("WaypointContainer");
    ENGINE_FIELDS(m_waypoints);
}

std::optional<engine::Vec2> WaypointContainer::GetRandomWaypointPosition(std::string_view waypointTag) const {
    return AnyPosition(m_waypoints, [&](const Waypoint& waypoint) {
        return std::ranges::find(waypoint.tags, waypointTag) != waypoint.tags.end();
    });
}

std::optional<engine::Vec2> WaypointContainer::GetRandomWaypointPosition(WaypointType type) const {
    return AnyPosition(m_waypoints, [&](const Waypoint& waypoint) { return waypoint.classification == type; });
}
