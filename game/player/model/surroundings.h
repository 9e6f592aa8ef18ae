#pragma once

#include <optional>
#include <string>

#include "game/core/services/installed.h"

// What the player's model needs of the features above it. Each class is handed in by whoever implements it.

// The counters that show balances.
class CurrencyDisplays : public QM::Installed<CurrencyDisplays> {
public:
    virtual ~CurrencyDisplays() = default;

    virtual void SetUpdatesAreImmediate(bool /*immediate*/) {}  // they jump to a new value
};

struct GuildSummary {
    std::string id;
    std::string name;
    std::string emblem;
};

class GuildMembership : public QM::Installed<GuildMembership> {
public:
    virtual ~GuildMembership() = default;

    virtual std::optional<GuildSummary> CurrentGuild() const { return std::nullopt; }
};
