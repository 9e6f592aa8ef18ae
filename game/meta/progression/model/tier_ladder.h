#pragma once

#include "game/core/services/installed.h"
#include "game/player/model/player_manager.h"
#include "game/ui/screens/show_request.h"

// The ladder of tiers with its rewards, for those who lie below its screen. Until that is handed in, nothing is shown.
class TierLadder : public QM::Installed<TierLadder> {
public:
    virtual ~TierLadder() = default;

    virtual bool IsActive() const { return false; }
    virtual void HighlightTier(int /*tier*/, StackInteraction /*interaction*/) {}
    // A promotion counts from here on: the player sees the new tier, and its cards are unlocked.
    virtual void ShowTierChange(int /*previousTier*/, int /*currentTier*/, bool /*isNewTier*/,
                                StackInteraction /*interaction*/) {
        PlayerManager::Player().SetPendingTierChange(0);
    }
};
