#pragma once

#include <string>

#include "game/core/services/installed.h"

// Asking one's guild for cards. Until it is handed in, nobody may.
class CardDonationHelper : public QM::Installed<CardDonationHelper> {
public:
    virtual ~CardDonationHelper() = default;

    virtual bool MeetsCardDonationRequestRequirements() const { return false; }
    virtual bool IsLocalWeekend() const { return false; }
    virtual void TryOpenNewCardDonationRequest(const std::string& /*unitId*/) {}
    virtual void TryCleanupDonationAndDisplayCompletionDialog() {}
};
