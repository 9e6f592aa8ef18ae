#pragma once

#include <functional>
#include <optional>
#include <string>

#include "game/meta/chests/records/awardable_gacha_box.h"
#include "game/meta/chests/records/gacha_requests.h"
#include "game/player/model/rewards/told_holdings.h"
#include "game/ui/screens/show_request.h"
#include "game/widgets/display/effects/generic_event_ui.h"

// What the chest screen is handed: a chest whose contents the server has decided. Whoever has one to open builds it and
// shows the screen with it.
struct CometScreenPayload {
    CometScreenPayload() = default;
    CometScreenPayload(const ClaimedGacha& claimed, bool alreadyInClientInventory);
    CometScreenPayload(const std::string& boxType, GachaVisualType visualType, GachaAwarded awarded,
                       std::string trackedResponseId, bool alreadyInClientInventory, std::string storeId = {},
                       GenericEventUIPtr eventUI = {}, std::function<void()> actionOnShowCompleted = {},
                       bool skipSummary = false);
    CometScreenPayload(const std::string& boxType, const std::string& visualTypeName, GachaAwarded awarded,
                       std::string trackedResponseId, bool alreadyInClientInventory, std::string storeId = {},
                       std::function<void()> actionOnShowCompleted = {});

    // Back leads to a page, to an event or to the victory rewards; any other screen, also another chest, is replaced.
    static void ShowWithScreenManager(const CometScreenPayload& payload);
    static void ShowWithScreenManager(const CometScreenPayload& payload, StackInteraction stackInteraction);

    std::string StoreID;  // of a chest that was bought: the summary sells another one
    AwardableGachaBox GachaDetails;
    std::string TrackedResponseId;  // the server need not show it again once it was opened; may be empty
    std::function<void()> ActionOnShowCompleted;
    GenericEventUIPtr EventUI;               // a theme; may be none
    bool SkipSummary = false;                // of a chest with a single reward
    std::optional<ToldHoldings> ToldBefore;  // the server opened it, just now; none: the client knows what holds it
};
