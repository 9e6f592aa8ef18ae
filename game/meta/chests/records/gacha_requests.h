#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "game/meta/chests/records/chest_slots.h"
#include "game/online/requests/trackable.h"

// What the client asks the backend about chests, and the records of its answers. Those that carry the match-win slots
// carry all of them; "Player_GetInventory" brings them, too.

// --- Which there are

struct GetGachaDefinitionsRequest : BaseRequest {
    GetGachaDefinitionsRequest() : BaseRequest("GetGachaDefinitions") {}
};
struct ReceivedGachaDefinitions {
    void Fields(RecordFields& field) { field("results", results); }
    std::vector<GachaDefinition> Definitions() const;  // without those that can't be read

    std::vector<services::Json> results;
};
using GetGachaDefinitionsResponse = ResponseOf<ReceivedGachaDefinitions>;

// --- Opening one

// The slot or tier, the promo code, or nothing: what the claim type asks for.
using GachaClaimPayload = std::variant<std::monostate, int, std::string>;

struct Gacha_ClaimBoxContentsRequest : BaseRequest {
    Gacha_ClaimBoxContentsRequest(GachaClaimType claimType, const GachaClaimPayload& payload, int hardCurrencyProvided,
                                  bool useResponseTracking);
};

struct ClaimedGacha : TrackableScriptData {
    void Fields(RecordFields& field);
    GachaVisualType GetGachaVisualType() const;

    std::string gachaDefId;  // the kind of the chest that was opened
    std::string visualDisplayId;
    std::optional<MatchWinGachaSlots> matchWinGachaBoxList;
    std::optional<std::vector<PeriodicGachaBox>> periodicGachaBoxList;
    std::int64_t lastPeriodicGachaAward = 0;  // Unix milliseconds
    std::optional<GachaAwarded> awarded;
    std::int64_t currencyConsumed = 0;
    std::string currencyShortCode;
    std::string promoFailureCode;
};
struct Gacha_ClaimBoxContentsResponse : TrackableResponse<ClaimedGacha> {
    static constexpr std::string_view TrackedResponsePrefix = "gacha";
    void Fields(RecordFields& field);  // one without script data can't be read: the chest may still have been opened
};

struct Gacha_GetGuaranteedContentsRequest : BaseRequest {
    explicit Gacha_GetGuaranteedContentsRequest(const std::string& gachaBoxType)
        : BaseRequest("Gacha_GetGuaranteedContents") {
        SetEventAttribute("gachaBoxType", gachaBoxType);
    }
};
struct GuaranteedGachaContents {
    void Fields(RecordFields& field) {
        field("gachaBoxType", gachaBoxType)("gachaGuaranteedContents", gachaGuaranteedContents);
    }

    std::string gachaBoxType;
    std::optional<GachaPotentialRewards> gachaGuaranteedContents;
};
using Gacha_GetGuaranteedContentsResponse = ResponseOf<GuaranteedGachaContents>;

// --- Match-win slots

// The script data of an answer whose only news are the slots.
struct ReceivedGachaSlots {
    void Fields(RecordFields& field) { field("matchWinGachaBoxList", matchWinGachaBoxList); }

    std::optional<MatchWinGachaSlots> matchWinGachaBoxList;
};

struct Gacha_MarkNewMatchWinBoxSeenRequest : BaseRequest {
    explicit Gacha_MarkNewMatchWinBoxSeenRequest(int slotIndex) : BaseRequest("Gacha_MarkNewMatchWinBoxSeen") {
        SetEventAttribute("slotIndex", slotIndex);
    }
};

struct Gacha_StartMatchWinBoxUnlockRequest : BaseRequest {
    explicit Gacha_StartMatchWinBoxUnlockRequest(int slotIndex) : BaseRequest("Gacha_StartMatchWinBoxUnlock") {
        SetEventAttribute("slotIndex", slotIndex);
    }
};
using Gacha_StartMatchWinBoxUnlockResponse = ResponseOf<ReceivedGachaSlots>;

struct Gacha_ProcessQueuedMatchWinBoxRequest : BaseRequest {
    Gacha_ProcessQueuedMatchWinBoxRequest() : BaseRequest("Gacha_ProcessQueuedMatchWinBox") {}
};
using Gacha_ProcessQueuedMatchWinBoxResponse = ResponseOf<ReceivedGachaSlots>;

struct Gacha_RushMatchWinBoxRequest : BaseRequest {
    Gacha_RushMatchWinBoxRequest(int slotIndex, int hardCurrencyProvided, bool isAdvert)
        : BaseRequest("Gacha_RushMatchWinBox") {
        SetEventAttribute("slotIndex", slotIndex);
        SetEventAttribute("hardCurrencyProvided", hardCurrencyProvided);
        SetEventAttribute("isAdvert", isAdvert);
    }
};
struct RushedGacha : ReceivedGachaSlots {
    void Fields(RecordFields& field) {
        ReceivedGachaSlots::Fields(field);
        field("currencyConsumed", currencyConsumed)("currencyShortCode", currencyShortCode);
    }

    std::int64_t currencyConsumed = 0;
    std::string currencyShortCode;
};
using Gacha_RushMatchWinBoxResponse = ResponseOf<RushedGacha>;

// The advert was offered for the chest of this slot.
struct Advert_MatchWinBoxHasAskedRequest : BaseRequest {
    explicit Advert_MatchWinBoxHasAskedRequest(int slotIndex) : BaseRequest("Advert_MatchWinBoxHasAsked") {
        SetEventAttribute("slotIndex", slotIndex);
    }
};
