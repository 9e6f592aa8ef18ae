/*
 * Supplies the name table of the factions and unpacks a set by testing the three declared bits, so
 * the unused higher bits of Everything() yield no member.
 */
#include "game/sim/entities/entity_faction.h"

const engine::EnumTable& EnumTableOf(EntityFaction) {
    static constexpr engine::EnumMember members[] = {{"Team1", 1}, {"Team2", 2}, {"Neutral", 4}};
    static constexpr engine::EnumTable table{"EntityFaction", members, true};
    return table;
}

std::vector<EntityFaction> EntityFactionSet::MemberFactions() const {
    std::vector<EntityFaction> members;
    for (const EntityFaction faction : {EntityFaction::Team1, EntityFaction::Team2, EntityFaction::Neutral}) {
        if (Contains(faction)) members.push_back(faction);
    }
    return members;
}
