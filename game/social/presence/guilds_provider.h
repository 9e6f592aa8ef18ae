#pragma once

#include "game/core/services/installed.h"

// The player's guild. Until one is handed in there is none, and nothing to refresh.
class GuildsProvider : public QM::Installed<GuildsProvider> {
public:
    virtual ~GuildsProvider() = default;

    virtual void RefreshMembers() {}
};
