#pragma once

#include "game/core/services/installed.h"
#include "game/core/settings/settings.h"
#include "services/address_opener.h"

// The game's rating in the store that it came from. Without a platform that can ask for one, nobody is asked.
class Rating : public QM::Installed<Rating> {
public:
    virtual ~Rating() = default;

    virtual void RequestUserRating() {}
    virtual void GoToReviewPage() { services::AddressOpener::Open(QM::Settings::Instance().StoreURL()); }
};
