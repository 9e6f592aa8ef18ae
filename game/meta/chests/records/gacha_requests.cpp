/*
 * Builds the request that opens a chest and reads what comes back, along with the list of chest
 * definitions. The claim's payload decides which attribute goes out beside the claim type. In the
 * answer, the look is taken from its own id or else from the chest's kind, and then parsed into a
 * GachaVisualType.
 */
#include "game/meta/chests/records/gacha_requests.h"

std::vector<GachaDefinition> ReceivedGachaDefinitions::Definitions() const {
    std::vector<GachaDefinition> definitions;
    for (const services::Json& result : results) {
        // Entries are read one by one, so one that can't be read costs only itself and not the
        // whole list. The result may be shorter than the answer, or empty.
        if (const auto definition = TryReadRecord<GachaDefinition>(result)) definitions.push_back(*definition);
    }
    return definitions;
}

Gacha_ClaimBoxContentsRequest::Gacha_ClaimBoxContentsRequest(GachaClaimType claimType, const GachaClaimPayload& payload,
                                                             int hardCurrencyProvided, bool useResponseTracking)
    : BaseRequest("Gacha_ClaimBoxContents") {
    // Sent as the member's name, such as "MatchWin", and not as its number, so renaming a member
    // in the enum table changes the request.
    SetEventAttribute("claimType", engine::EnumName(claimType));
    SetEventAttribute("hardCurrencyProvided", hardCurrencyProvided);
    SetEventAttribute("useGachaTracking", false);
    SetEventAttribute("useResponseTracking", useResponseTracking);
    // The test is on the pointer and not on the value, so slot 0 is sent, too. A variant holds one
    // alternative at a time: a request has a slot index, a promo code or neither.
    if (const int* const slotIndex = std::get_if<int>(&payload)) SetEventAttribute("slotIndex", *slotIndex);
    if (const std::string* const code = std::get_if<std::string>(&payload)) SetEventAttribute("promoCode", *code);
}

void ClaimedGacha::Fields(RecordFields& field) {
    TrackableScriptData::Fields(field);
    field("gachaDefId", gachaDefId)("visualDisplayId", visualDisplayId);
    field("matchWinGachaBoxList", matchWinGachaBoxList)("periodicGachaBoxList", periodicGachaBoxList);
    field("lastPeriodicGachaAward", lastPeriodicGachaAward)("awarded", awarded);
    field("currencyConsumed", currencyConsumed)("currencyShortCode", currencyShortCode);
    field("promoFailureCode", promoFailureCode);
}

void Gacha_ClaimBoxContentsResponse::Fields(RecordFields& field) {
    TrackableResponse::Fields(field);
    // The check comes after the base has read its fields, because only then is it known whether
    // there is script data.
    if (!scriptData) throw RecordError("/scriptData: expected an object");
}

GachaVisualType ClaimedGacha::GetGachaVisualType() const {
    // With "undefined" as the display id and "MatchWin2" as the kind, the kind is parsed and gives
    // MatchWin2.
    return GachaVisualTypeParser::TryParseGachaVisualTypeString(VisualDisplayIdOf(visualDisplayId, gachaDefId),
                                                                GachaVisualType::Unknown);
}
