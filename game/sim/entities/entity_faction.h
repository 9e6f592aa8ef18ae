/*
 * Keeps the sides of a match as bits of one integer, so that a set of factions is built, tested
 * and compared with plain integer operations.
 */
#pragma once

#include <cstdint>
#include <vector>

#include "engine/types/enum_table.h"

// The side an entity belongs to; each is one bit of a set.
enum class EntityFaction : std::int32_t { Team1 = 1, Team2 = 2, Neutral = 4 };

const engine::EnumTable& EnumTableOf(EntityFaction);

// Factions that may be targeted, healed or scored against.
class EntityFactionSet {
public:
    constexpr EntityFactionSet() = default;
    // Implicit on purpose of use: FromPlayerIndex returns a single faction as a set through it.
    constexpr EntityFactionSet(EntityFaction faction) : m_factions(static_cast<std::int32_t>(faction)) {}
    constexpr explicit EntityFactionSet(std::int32_t bits) : m_factions(bits) {}

    // Sets sixteen bits, not just the three in use, so it does not compare equal to a set of the
    // three factions, which is 7.
    static constexpr EntityFactionSet Everything() { return EntityFactionSet(0xFFFF); }
    static constexpr EntityFactionSet EverythingExcept(EntityFaction faction) {
        return EntityFactionSet(0xFFFF - static_cast<std::int32_t>(faction));
    }
    // Flips the low sixteen bits: Team1 and Team2 (3) give 0xFFFC, which still contains Neutral.
    static constexpr EntityFactionSet EverythingExcept(EntityFactionSet set) {
        return EntityFactionSet(set.m_factions ^ 0xFFFF);
    }
    static constexpr EntityFaction FactionFromPlayerIndex(int playerIdx) {
        return playerIdx == 0 ? EntityFaction::Team1 : playerIdx == 1 ? EntityFaction::Team2 : EntityFaction::Neutral;
    }
    static constexpr EntityFactionSet FromPlayerIndex(int playerIdx) { return FactionFromPlayerIndex(playerIdx); }

    constexpr std::int32_t Factions() const { return m_factions; }
    constexpr void Add(EntityFaction faction) { m_factions |= static_cast<std::int32_t>(faction); }
    constexpr void Remove(EntityFaction faction) {
        // Subtracting an absent bit would borrow from others: 4 - 1 = 3 would turn Neutral into
        // both teams.
        if (Contains(faction)) m_factions -= static_cast<std::int32_t>(faction);
    }
    constexpr bool Contains(EntityFaction faction) const {
        return (static_cast<std::int32_t>(faction) & m_factions) > 0;
    }
    std::vector<EntityFaction> MemberFactions() const;  // in declaration order

    constexpr bool operator==(const EntityFactionSet&) const = default;

private:
    std::int32_t m_factions = 0;
};
