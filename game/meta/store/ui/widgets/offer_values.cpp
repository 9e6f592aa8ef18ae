/*
 * Turns an offer, a cost and the player's tier into plain values for display, with a fallback
 * where the offer or the cost is missing.
 */
#include "game/meta/store/ui/widgets/offer_values.h"

#include "game/core/text/capitals.h"
#include "game/core/text/text.h"
#include "game/online/requests/server_time.h"
#include "game/player/model/player_manager.h"
#include "game/ui/text/label_format.h"

std::int64_t OfferEndOrNow(const OfferPtr& offer) {
    // Without an offer or a known end it answers now, which leaves a countdown nothing to count.
    const std::optional<QM::DateTime> end = offer ? offer->GetExpiryTime() : std::nullopt;
    return static_cast<std::int64_t>(
        QM::DateTimeHelper::ToUnixTime_Milliseconds(end ? *end : ServerTime::UTCTimeNowOrOfDevice()));
}

std::string PriceBeforeOffer(const UICostPtr& cost) {
    // IsOnOffer is asked before the earlier amount is dereferenced.
    return cost && cost->IsOnOffer() ? FormatLabel("{0:N0}", *cost->PreOfferCurrencyAmount()) : std::string();
}

std::string PriceOf(const UICostPtr& cost) {
    return cost ? cost->PreferredPrice() : std::string();
}

std::string PlayersRealm() {
    return QM::InCapitals(FormatLabel(QM::Text::Get("STR_PERSISTENT_TIER"), PlayerManager::Player().ActualTier()));
}
