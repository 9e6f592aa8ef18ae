#pragma once

#include <cstdint>
#include <string>

#include "game/meta/store/model/offers/offer.h"

// What the store's bindings tell of an offer and of a price.

inline constexpr int c_noOfferPercentage = -1000;

std::int64_t OfferEndOrNow(const OfferPtr& offer);    // Unix milliseconds, for a FrontEndTimer's EndTime
std::string PriceBeforeOffer(const UICostPtr& cost);  // "1,300"; empty for one that isn't on offer
std::string PriceOf(const UICostPtr& cost);           // empty without one
std::string PlayersRealm();                           // "REALM 3": also while home still has to show that
