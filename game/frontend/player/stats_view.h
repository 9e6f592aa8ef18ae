#pragma once

#include <string>

#include "game/core/messages/listening.h"
#include "game/player/ui/levels/level_displays.h"

// Cards found, and matches won and lost.
class PlayerStatsView : public PlayerView {
public:
    static void Describe(engine::TypeBuilder<PlayerStatsView>& type);

    int UnitsDiscovered() const;
    int TotalUnitsAvailable() const;
    std::string DisplayName() const { return Data() ? Data()->DisplayName() : std::string(); }
    int Won() const { return Data() ? Data()->Won() : 0; }
    int Lost() const { return Data() ? Data()->Lost() : 0; }
    int Tied() const { return Data() ? Data()->Tied() : 0; }
    int Played() const { return Data() ? Data()->Played() : 0; }
    int WinStreak() const { return Data() ? Data()->WinStreak() : 0; }
    int LoseStreak() const { return Data() ? Data()->LoseStreak() : 0; }
    float WinRate() const { return Played() > 0 ? static_cast<float>(Won()) / static_cast<float>(Played()) : 0; }
    int HighestTier() const { return Data() ? Data()->HighestTier() : 1; }

    void OnEnabled() override;
    void OnDisabled() override;

private:
    void OnInventoryChanged() { RefreshBindings(); }

    QM::Listening m_listening;
};
