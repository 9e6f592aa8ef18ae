/*
 * Turns the kinds a candidate belongs to into one factor for its score. A single table ties each
 * kind to its name and its multiplier field, and registration, scoring and the printed list all
 * walk that table. The four multipliers outside it are registered here too but take no part in the
 * product.
 */
#include "game/units/targeting/unit_targeting_priority.h"

namespace {

// The pointer to member lets one constant row serve every instance; the name is what the field is
// registered under.
struct SubTypeMultiplier {
    UnitSubTypes subType;
    const char* name;
    Fixed UnitTargetingPriority::*multiplier;
};

// In the order in which a candidate's multipliers are multiplied.
constexpr SubTypeMultiplier c_subTypeMultipliers[] = {
    {UnitSubTypes::Hero, "Multiplier_Hero", &UnitTargetingPriority::Multiplier_Hero},
    {UnitSubTypes::Ground, "Multiplier_Ground", &UnitTargetingPriority::Multiplier_Ground},
    {UnitSubTypes::Troop, "Multiplier_Troop", &UnitTargetingPriority::Multiplier_Troop},
    {UnitSubTypes::Air, "Multiplier_Air", &UnitTargetingPriority::Multiplier_Air},
    {UnitSubTypes::Building, "Multiplier_Building", &UnitTargetingPriority::Multiplier_Building},
    {UnitSubTypes::Vehicle, "Multiplier_Vehicle", &UnitTargetingPriority::Multiplier_Vehicle},
    {UnitSubTypes::Objective, "Multiplier_Objective", &UnitTargetingPriority::Multiplier_Objective},
    {UnitSubTypes::Resource, "Multiplier_Resource", &UnitTargetingPriority::Multiplier_Resource},
    {UnitSubTypes::Short, "Multiplier_Short", &UnitTargetingPriority::Multiplier_Short},
    {UnitSubTypes::Tall, "Multiplier_Tall", &UnitTargetingPriority::Multiplier_Tall},
};

// True when the two share a bit, as a candidate can be of several kinds at once.
bool Includes(UnitSubTypes subTypes, UnitSubTypes one) {
    return (static_cast<int>(subTypes) & static_cast<int>(one)) != 0;
}

}  // namespace

void UnitTargetingPriority::Describe(engine::TypeBuilder<UnitTargetingPriority>& type) {
    type.Class<::BaseTargetingPriority>("UnitTargetingPriority");
    for (const SubTypeMultiplier& entry : c_subTypeMultipliers) type.Field(entry.name, entry.multiplier);
    ENGINE_FIELDS(Multiplier_CurrentTarget, Multiplier_AttackingUs, Multiplier_IsTargetSlower, Multiplier_RangeWeight);
}

// With Multiplier_Hero at 2 and Multiplier_Ground at 1.5, a candidate that is both gets 1 * 2 *
// 1.5 = 3. Kinds it lacks change nothing, no kind at all gives One, and a single zero multiplier
// makes the whole product zero.
Fixed UnitTargetingPriority::GetTargetScoreMultiplierForSubTypes(UnitSubTypes subTypes) const {
    Fixed product = Fixed::One;
    for (const SubTypeMultiplier& entry : c_subTypeMultipliers) {
        if (Includes(subTypes, entry.subType)) product = product * this->*entry.multiplier;
    }
    return product;
}

// The comma goes in only before a second or later name, so an empty result means that no kind in
// the table is targeted.
std::string UnitTargetingPriority::ToString() const {
    std::string names;
    for (const SubTypeMultiplier& entry : c_subTypeMultipliers) {
        if (!Targets(entry.subType)) continue;
        if (!names.empty()) names += ", ";
        names += engine::EnumName(entry.subType);
    }
    return names;
}
