#pragma once

#include "game/core/messages/messaging.h"
#include "game/core/services/installed.h"

namespace Messages {
inline constexpr QM::Message<> OnOffersRefreshed{"OnOffersRefreshed"};
}

// What those below the store know of its offers. Without a store there are none.
class CurrentOffers : public QM::Installed<CurrentOffers> {
public:
    virtual ~CurrentOffers() = default;

    virtual bool HasPrimeTimeOffer() const { return false; }
};
