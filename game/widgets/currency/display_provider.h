#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/types/type_info.h"
#include "game/core/messages/listening.h"
#include "game/core/services/provider.h"
#include "game/player/catalogue/currency_type.h"
#include "game/player/model/player_data.h"
#include "game/player/model/surroundings.h"
#include "game/widgets/currency/currency_display.h"

// Knows every counter, and keeps them in step with the player's balances while the player is signed in.
class CurrencyDisplayProvider : public QM::Provider<CurrencyDisplayProvider>, public CurrencyDisplays {
public:
    static void Describe(engine::TypeBuilder<CurrencyDisplayProvider>& type);

    // They are asked in this order; the priority has no meaning yet.
    void RegisterCurrencyDisplay(CurrencyType currencyType, int priority, CurrencyDisplay& displayer);
    void UnregisterCurrencyDisplay(const CurrencyDisplay& displayer);

    void RefreshCurrencyDisplay(CurrencyType currencyType, const std::string& timelineId, bool instant);
    // So that the next refresh counts up by that much. For soft currency only.
    void SetCurrencyDisplayToPrevious(CurrencyType currencyType, int amountGained);
    void SetUpdatesAreImmediate(bool immediate) override { m_nextUpdateIsImmediate = immediate; }

    bool ShouldRun() const override;
    void BeginPerformOperation() override;
    void PerformOperation() override {}
    void EndPerformOperation() override;
    void OnCreated() override;
    void OnDestroyed() override;

private:
    struct TickerMapping {
        engine::Ref<CurrencyDisplay> displayer;
        CurrencyType currencyType;
    };

    void Refresh(std::optional<CurrencyType> only, bool instant, const std::string& timelineId,
                 const PlayerData& data) const;
    void RefreshUI(bool instant) const;
    void RefreshUISpecific(bool instant, CurrencyType currencyType) const;
    void OnPlayerDataRefreshed() { RefreshUI(m_nextUpdateIsImmediate); }
    void OnCurrencyDeltaApplied(CurrencyType currencyType, std::int64_t delta);

    std::vector<TickerMapping> m_registeredCurrencyDisplays;
    bool m_nextUpdateIsImmediate = false;
    QM::Listening m_listening;
};
