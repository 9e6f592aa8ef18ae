#pragma once

#include <cstdint>
#include <string>

#include "engine/canvas/image.h"
#include "game/player/model/player_data.h"
#include "game/ui/text/number_ticker.h"
#include "game/ui/tweens/paths/stitched_marker.h"
#include "game/widgets/currency/currency_display.h"

// Shows what the player holds of one currency. It counts down at once, and up when the first coin has flown to it.
class UIPlayerCurrency : public engine::Component, public CurrencyDisplay {
public:
    static void Describe(engine::TypeBuilder<UIPlayerCurrency>& type);

    // Without a player: the signed-in one.
    void RefreshUI(bool instant, const std::string& overrideTimelineID, const PlayerData* playerData) override;
    void SetCurrencyType(CurrencyType currencyType);
    void SetTargetAmount(std::int64_t targetAmount);
    std::int64_t CompareAgainstCurrentValue(std::int64_t value) const {
        return m_tickerText->CompareAgainstCurrentValue(value);
    }
    void TickToValue(std::int64_t value, bool instant) { m_tickerText->TickToValue(value, instant); }

    void OnCreated() override;
    void OnEnabled() override { RefreshUI(true, {}, nullptr); }
    void OnUpdate() override;
    void OnDestroyed() override { Unregister(); }

private:
    void Register();
    void Unregister();
    void ShowCurrency();
    void CountUpAfterConvey(std::int64_t balance, const std::string& timelineID);
    void CountToBalance();

    CurrencyType m_currencyType = CurrencyType::softCurrency;
    engine::Ref<engine::Image> m_currencyImage;
    engine::Ref<UITextNumberTicker> m_tickerText;
    engine::Ref<UIText> m_targetAmountText;
    engine::Ref<StitchedMarker> m_spewTarget;
    int m_spewTargetPriority = 0;

    std::string m_awaitedConvey;  // when it has ended the balance is read again, whoever started it
};
