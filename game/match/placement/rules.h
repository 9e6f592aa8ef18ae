#pragma once

#include <array>
#include <optional>

#include "engine/base/math.h"

class EnvGrid;
class Player;
class TerritoryGrid;
struct ActionTargeting;

// The rounded rectangle that a card covers.
struct PlacementBox {
    float width = 3;
    float height = 8;
    float radius = 1;  // of its corners
};

// Where a card lands, and whether it may be played there.
struct Placement {
    engine::Vec3 position;
    bool isValid = true;
};

// What a placement depends on, besides the card and the arena.
struct PlacementAim {
    engine::Vec3 ground;                     // below the raised pointer
    engine::Vec3 previous;                   // where the card was placed until now
    std::optional<engine::Vec3> hero;        // whose ability the card is; none when it is gone
    std::optional<engine::Vec3> nearest;     // of the units that the card can be played on
    std::optional<engine::Vec3> constraint;  // the only place that the tutorial allows
    float snapRange = 0;                     // of that place
};

// Decides where a dragged card lands, and so the position of its command. Positions are in the arena's gameplay frame,
// at height 0; everything here runs outside the simulation and needs nothing that is shown.
class PlacementRules {
public:
    // Without ground nothing holds a card back.
    PlacementRules(const EnvGrid* ground, const TerritoryGrid* territories, const Player* player)
        : m_ground(ground), m_territories(territories), m_player(player) {}

    Placement PlaceBox(const ActionTargeting& card, const PlacementBox& box, const PlacementAim& aim) const;
    // A direction from the hero. `innerDistance` is where the cone begins.
    Placement PlaceCone(const ActionTargeting& card, float innerDistance, const PlacementAim& aim) const;

    static bool IsAimedAtConstraint(const PlacementAim& aim);  // within 45 degrees, as the hero sees it

    // --- The steps of the above
    engine::Vec3 ConstrainPointToArena(engine::Vec3 pos) const;
    engine::Vec3 ConstrainBoxToArena(engine::Vec3 pos, const PlacementBox& box, float scale) const;
    engine::Vec3 ConstrainToArena(engine::Vec3 pos, const PlacementBox& box) const;  // also where nobody can walk
    static engine::Vec3 ConstrainPointToPoint(engine::Vec3 dragPos, engine::Vec3 targetPos, float range);
    static engine::Vec3 ConstrainToHeroRange(engine::Vec3 pos, const PlacementBox& box, engine::Vec3 heroPos,
                                             float heroRange);
    bool IsBoxOnValidGround(engine::Vec3 pos, const PlacementBox& box, float scaleFactor) const;
    bool IsPointOnValidGround(engine::Vec2 pos) const;
    bool IsPointOnPassableGround(engine::Vec3 pos) const;
    bool RaycastConeAgainstGround(engine::Vec3 pos, engine::Vec3 target, float inner, float outer, float scale) const;

private:
    Placement PlaceOnUnit(const ActionTargeting& card, const PlacementBox& box, const PlacementAim& aim) const;
    Placement PlaceAnywhere(const ActionTargeting& card, const PlacementBox& box, engine::Vec3 pos) const;

    const EnvGrid* m_ground;
    const TerritoryGrid* m_territories;
    const Player* m_player;
};
