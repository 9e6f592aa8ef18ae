#pragma once

#include <optional>

#include "game/core/services/installed.h"

// The running season, for those who lie below the one that fetches it.
class SeasonPass : public QM::Installed<SeasonPass> {
public:
    virtual ~SeasonPass() = default;

    virtual int CurrentSeasonIndex() const { return -1; }  // -1 while none is known
    virtual bool IsLocalPlayerVipOfCurrentSeason() const { return false; }
    static bool IsVip() { return Get().IsLocalPlayerVipOfCurrentSeason(); }

    virtual bool IsLeagueTier(int /*tier*/) const { return false; }
    // Where a chest's contents for that league stand in its `dropByLeague`. Nothing for a tier without a known league.
    virtual std::optional<int> GachaLeagueTier(int /*tier*/) const { return std::nullopt; }
};
