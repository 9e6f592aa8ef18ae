/*
 * Turns the point under the pointer into the spot where a card lands, with a verdict on whether it
 * may be played there. PlaceBox and PlaceCone pick the steps by the card's targeting settings: the
 * Constrain steps move a point, the ground checks only judge one. PlaceAnywhere, for one, moves
 * first and judges afterwards, so its verdict is about the final position. Nothing is remembered
 * between calls; the earlier position comes in with the aim.
 */
#include "game/match/placement/rules.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <numbers>

#include "game/match/territory/territory_grid.h"
#include "game/sim/commands/action.h"
#include "game/sim/grid/env_grid.h"

using engine::Vec2;
using engine::Vec3;

namespace {

// The upper bound wins where both can't be kept.
float Clamp(float value, float low, float high) {
    // The bounds cross when a box is larger than its arena, and std::clamp is undefined then.
    // Clamp(5, 8, 6) raises 5 to 8, then cuts it to 6.
    return std::min(std::max(value, low), high);
}

Vec3 ClampOnGround(Vec3 pos, Vec2 low, Vec2 high) {
    return {Clamp(pos.x, low.x, high.x), pos.y, Clamp(pos.z, low.y, high.y)};
}

Vec2 OriginOf(const EnvGrid& ground) {
    return {ground.Origin().x.FloatValue(), ground.Origin().y.FloatValue()};
}

Vec2 HalfSize(const PlacementBox& box) {
    return {box.width * 0.5f, box.height * 0.5f};
}

// In degrees.
float AngleBetween(Vec3 a, Vec3 b) {
    const float lengths = engine::Length(a) * engine::Length(b);
    // A vector of no length has no direction; an angle of 0 lets aiming right at the hero count as
    // aimed at the constraint.
    if (lengths < 1e-15f) return 0;
    return std::acos(std::clamp(engine::Dot(a, b) / lengths, -1.0f, 1.0f)) * 180 / std::numbers::pi_v<float>;
}

FixedVec2 OnGround(Vec3 pos) {
    return FixedVec3::CreateFromFloat(pos).xz();
}

}  // namespace

// --- The rules

Placement PlacementRules::PlaceBox(const ActionTargeting& card, const PlacementBox& box,
                                   const PlacementAim& aim) const {
    if (aim.constraint) {
        // The constraint overrides the card's own area. A snap returns it unchanged, so the exact
        // comparison works: with a range of 2, a pointer 1.5 away lands on it and is valid, one
        // 2.5 away stays put and is not.
        const Vec3 snapped = ConstrainPointToPoint(aim.ground, *aim.constraint, aim.snapRange);
        return {snapped, snapped == *aim.constraint};
    }
    const float scale = card.m_targetConstrainToGroundPercent.FloatValue();
    const float range = card.m_targetAreaRadius.FloatValue();
    switch (card.m_targetArea) {
        case LockstepActionArea::AroundHero: {
            if (!aim.hero) return {aim.ground};  // the deck refuses the card
            if (!card.m_targetConstrainToGround) {
                return {ConstrainToHeroRange(ConstrainPointToArena(aim.ground), box, *aim.hero, range)};
            }
            const Vec3 inside = ConstrainBoxToArena(aim.ground, box, scale);
            const Vec3 pos = ConstrainToHeroRange(inside, box, *aim.hero, range);
            // The pull towards the hero came after the arena bounds, so the ground has to be
            // checked at the final position.
            return {pos, IsBoxOnValidGround(pos, box, scale)};
        }
        case LockstepActionArea::NearFriendlyUnit: {
            const Vec3 inside = ConstrainBoxToArena(aim.ground, box, scale);
            const Vec3 pos = ConstrainToHeroRange(inside, box, aim.nearest.value_or(Vec3{}), range);
            return {pos, IsBoxOnValidGround(pos, box, scale)};
        }
        case LockstepActionArea::OnUnit:
            return PlaceOnUnit(card, box, aim);
        case LockstepActionArea::Territory: {
            const Vec3 inside = ConstrainToArena(aim.ground, box);
            if (!m_territories || !m_player) return {inside};
            return {m_territories->ConstrainToTerritory(inside, *m_player, box.width, box.height)};
        }
        default:
            return PlaceAnywhere(card, box, aim.ground);
    }
}

Placement PlacementRules::PlaceOnUnit(const ActionTargeting& card, const PlacementBox& box,
                                      const PlacementAim& aim) const {
    if (!aim.hero) return {aim.previous, false};
    const float scale = card.m_targetConstrainToGroundPercent.FloatValue();
    // The nearest unit wins however far the pointer is from it, provided the ground holds the box
    // there. Otherwise the box follows the pointer within the hero's range, but can't be played.
    if (aim.nearest && IsBoxOnValidGround(*aim.nearest, box, scale)) return {*aim.nearest};
    return {ConstrainToHeroRange(aim.ground, box, *aim.hero, card.m_targetAreaRadius.FloatValue()), false};
}

Placement PlacementRules::PlaceAnywhere(const ActionTargeting& card, const PlacementBox& box, Vec3 pos) const {
    if (!card.m_targetConstrainToGround) return {ConstrainPointToArena(pos)};
    const float scale = card.m_targetConstrainToGroundPercent.FloatValue();
    pos = ConstrainBoxToArena(pos, box, scale);
    const bool isPassable = !card.m_targetConstrainToGroundPassable || IsPointOnPassableGround(pos);
    return {pos, isPassable && IsBoxOnValidGround(pos, box, scale)};
}

Placement PlacementRules::PlaceCone(const ActionTargeting& card, float innerDistance, const PlacementAim& aim) const {
    if (!aim.hero) return {aim.ground};  // the deck refuses the card
    Placement placement{aim.constraint.value_or(aim.ground), !aim.constraint || IsAimedAtConstraint(aim)};
    // The ground only changes the verdict here: unlike a box, a cone is not moved to make it fit.
    if (placement.isValid && card.m_targetConstrainToGround) {
        placement.isValid =
            RaycastConeAgainstGround(*aim.hero, placement.position, innerDistance, card.m_targetAreaRadius.FloatValue(),
                                     card.m_targetConstrainToGroundPercent.FloatValue());
    }
    return placement;
}

// Needs both the hero and the constraint to be set; PlaceCone makes sure of that before it calls.
bool PlacementRules::IsAimedAtConstraint(const PlacementAim& aim) {
    constexpr float c_halfAngle = 45;
    const Vec3 hero{aim.hero->x, 0, aim.hero->z};
    return AngleBetween(*aim.constraint - hero, aim.ground - hero) <= c_halfAngle;
}

// --- Into the arena

Vec3 PlacementRules::ConstrainPointToArena(Vec3 pos) const {
    // Scale 0 makes the margin vanish, so the default box's size has no effect.
    return ConstrainBoxToArena(pos, {}, 0);
}

Vec3 PlacementRules::ConstrainBoxToArena(Vec3 pos, const PlacementBox& box, float scale) const {
    if (!m_ground) return pos;
    // The scale sets how much must stay inside: a box 3 wide at scale 0.5 keeps its middle 0.75
    // from the edge, so up to 0.75 of it may hang over.
    const Vec2 margin = HalfSize(box) * scale;
    const Vec2 origin = OriginOf(*m_ground);
    return ClampOnGround(pos, origin + m_ground->GetPlayableExtentsMin() + margin,
                         origin + m_ground->GetPlayableExtentsMax() - margin);
}

Vec3 PlacementRules::ConstrainToArena(Vec3 pos, const PlacementBox& box) const {
    if (!m_ground) return pos;
    const Vec2 margin = HalfSize(box);
    const Vec2 origin = OriginOf(*m_ground);
    // The bounds are the whole grid, not its playable part, and the full half size is kept off the
    // edge whatever the card's scale.
    return ClampOnGround(pos, origin + margin, origin + m_ground->GetExtentsMax() - margin);
}

// --- To a place or unit

Vec3 PlacementRules::ConstrainPointToPoint(Vec3 dragPos, Vec3 targetPos, float range) {
    const Vec3 offset = targetPos - dragPos;
    return engine::Dot(offset, offset) <= range * range ? targetPos : dragPos;
}

// Pulls the box towards the hero until its middle and its four round corners lie within the range.
Vec3 PlacementRules::ConstrainToHeroRange(Vec3 pos, const PlacementBox& box, Vec3 heroPos, float heroRange) {
    struct Circle {
        float x, z, radius;
    };
    const float hx = box.width * 0.5f - box.radius;
    const float hz = box.height * 0.5f - box.radius;
    const Circle circles[] = {{0, 0, std::min(box.width, box.height) * 0.5f},
                              {-hx, -hz, box.radius},
                              {hx, -hz, box.radius},
                              {-hx, hz, box.radius},
                              {hx, hz, box.radius}};
    // Each circle is measured from where the earlier ones left the box. With a range of 10 and a 3
    // by 8 box 12 to the right of the hero, the middle circle has radius 1.5 and a reach of 8.5,
    // so the box first moves 3.5; the corners then pull from there.
    for (const Circle& circle : circles) {
        const Vec3 fromHero{pos.x + circle.x - heroPos.x, 0, pos.z + circle.z - heroPos.z};
        const float reach = heroRange - circle.radius;
        const float distance = engine::Length(fromHero);
        // A circle centred on the hero has no direction to be pulled in.
        if (distance * distance <= reach * reach || distance <= 0) continue;
        pos -= engine::Normalized(fromHero) * (distance - reach);
    }
    return pos;
}

// --- The ground below

bool PlacementRules::IsBoxOnValidGround(Vec3 pos, const PlacementBox& box, float scaleFactor) const {
    // 0.49 instead of a half keeps the samples just inside the outline. A 3 by 8 box at scale 1 is
    // sampled 1.47 and 3.92 from its middle along the axes; with radius 1 the diagonal samples
    // move in to about 1.27 and 3.72.
    const float k = 0.49f * scaleFactor;
    const float cutByCorner = box.radius * (std::numbers::sqrt2_v<float> - 1);
    const float dx = k * (box.width - cutByCorner);
    const float dz = k * (box.height - cutByCorner);
    const Vec2 offsets[] = {{k * box.width, 0}, {-k * box.width, 0}, {0, k * box.height}, {0, -k * box.height},
                            {dx, dz},           {-dx, dz},           {dx, -dz},           {-dx, -dz}};
    return std::all_of(std::begin(offsets), std::end(offsets), [&](Vec2 offset) {
        return IsPointOnValidGround(Vec2{pos.x, pos.z} + offset);
    });
}

bool PlacementRules::IsPointOnValidGround(Vec2 pos) const {
    EnvGrid::Sampler sampler(m_ground);
    sampler.Update(FixedVec3::CreateFromFloat(Vec3{pos.x, 0, pos.y}));
    return sampler.m_sdfDistance > Fixed::Zero;
}

bool PlacementRules::IsPointOnPassableGround(Vec3 pos) const {
    return !m_ground || m_ground->IsCoordInsideGridValidArea(FixedVec3::CreateFromFloat(pos));
}

bool PlacementRules::RaycastConeAgainstGround(Vec3 pos, Vec3 target, float inner, float outer, float scale) const {
    if (!m_ground) return true;
    const Vec3 direction = engine::Normalized(target - pos);
    const Vec3 far = pos + direction * (outer * scale);
    // Perpendicular to the aim. The scale shrinks both the length and the widths: aiming along z
    // at scale 1 with inner 2 and outer 10, the near corners lie at x = 1 and -1, the far ones at
    // x = 5 and -5, z = 10.
    const Vec3 side = Vec3{direction.z, 0, -direction.x} * scale;
    const Vec3 nearLeft = pos + side * (inner * 0.5f);
    const Vec3 nearRight = pos - side * (inner * 0.5f);
    const Vec3 farLeft = far + side * (outer * 0.5f);
    const Vec3 farRight = far - side * (outer * 0.5f);
    const auto isFree = [&](Vec3 from, Vec3 to) { return m_ground->Raycast(OnGround(from), OnGround(to)); };
    // The far edge and both sides must be free; the near edge is not tested.
    return isFree(farLeft, farRight) && isFree(nearLeft, farLeft) && isFree(nearRight, farRight);
}
