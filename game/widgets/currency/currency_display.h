#pragma once

#include <string>

#include "engine/types/enum_table.h"
#include "game/core/messages/messaging.h"
#include "game/player/catalogue/currency_type.h"

class PlayerData;

namespace Messages {
// The last icon of a gain has arrived.
inline constexpr QM::Message<CurrencyType> OnCurrencySpewAnimationComplete{"OnCurrencySpewAnimationComplete"};
}  // namespace Messages

// A label that shows the player's balance of one currency: a component, beside its other base class.
class CurrencyDisplay {
public:
    // No timeline: the currency's own convey. No data: that of the signed-in player.
    virtual void RefreshUI(bool instant, const std::string& timelineId, const PlayerData* playerData) = 0;

protected:
    virtual ~CurrencyDisplay() = default;
};

inline std::string ConveyTimelineOf(CurrencyType type) {
    return "CurrencyConvey_" + std::string(engine::EnumName(type));
}
