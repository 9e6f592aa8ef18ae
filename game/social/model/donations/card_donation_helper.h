#pragma once

#include <functional>
#include <optional>
#include <string>

#include "game/core/text/date_time_helper.h"
#include "game/player/catalogue/currency_type.h"
#include "game/player/catalogue/unit_definition.h"
#include "game/ui/screens/screen_manager.h"

// Asking one's guild for copies of a card: who may, when, and for how many.
class CardDonationHelper {
public:
    // The wait until the next request.
    struct RequestBlockData {
        std::optional<QM::DateTime> endTime;  // none: the player may ask now
        bool rushedWithAdvert = false;
        bool rushedWithCurrency = false;
    };
    static RequestBlockData GetCardRequestBlockData();

    struct Price {
        CurrencyType currency;
        int amount;
    };
    // What ending such a wait now costs. None in a currency that this client doesn't know.
    static std::optional<Price> GetRushPrice(QM::DateTime endOfWait);

    // Has been in the guild for long enough.
    static bool MeetsCardDonationRequestRequirements();

    // Epic cards are asked for at the weekend only, by the player's own clock.
    static bool IsLocalWeekend();
    static QM::DateTime EndOfWeekOrWeekend();  // when that changes, in universal time

    static int GetRequestLimit(CardEnums::Rarity rarity);  // copies, at the player's tier
    static int GetRequestLimit(const UnitDefinition* unitDef);

    // Leads from one dialog to the next. Without a card the player chooses one.
    static void TryOpenNewCardDonationRequest(const std::string& requestedUnitId = {});

    // Tells of an own request that has ended, while such a screen is the current one.
    template <class Screen = BaseScreen>
    static void TryCleanupDonationAndDisplayCompletionDialog() {
        TryCleanupDonationWhile([] {
            const engine::Ref<ScreenManager> screens = ScreenManager::Instance();
            return screens && dynamic_cast<Screen*>(screens->CurrentScreen()) != nullptr;
        });
    }

private:
    static void TryCleanupDonationWhile(const std::function<bool()>& isScreenCurrent);
};
