#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/online/providers/claims/tracked_response_flow_manager.h"
#include "game/online/requests/base_request.h"
#include "game/player/model/rewards/level_up_info.h"
#include "game/player/model/rewards/reward_item.h"

// What the client asks the backend about card requests, and what that answers.

struct CardDonation_OpenNewRequestRequest : BaseRequest {
    explicit CardDonation_OpenNewRequestRequest(const std::string& unitId)
        : BaseRequest("CardDonation_OpenNewRequest") {
        SetEventAttribute("unitId", unitId);
    }
};

// Tells by the code of a refusal why somebody can't ask for cards or give some. Nothing for an empty one.
void TellWhyNoCards(const std::string& userErrorLocCode);

// --- The end of an own request

struct MinimalDonator {
    void Fields(RecordFields& field) { field("playerId", playerId)("playerDisplayName", playerDisplayName); }
    std::string playerId, playerDisplayName;
};
struct CardDonation_TryCleanupDonationRequestRequest : BaseRequest {
    CardDonation_TryCleanupDonationRequestRequest() : BaseRequest("CardDonation_TryCleanupDonationRequest") {}
};
struct FinishedCardRequest {
    void Fields(RecordFields& field) {
        field("receivedCount", receivedCount)("requestedCount", requestedCount)("endTime", endTime);
        field("unitId", unitId)("finalDonators", finalDonators);
    }

    int receivedCount = 0, requestedCount = 0;
    std::int64_t endTime = 0;  // in Unix milliseconds
    std::string unitId;        // empty: none has ended
    std::vector<MinimalDonator> finalDonators;
};
using CardDonation_TryCleanupDonationRequestResponse = ResponseOf<FinishedCardRequest>;

// --- Giving

struct CardDonation_MakeDonationRequest : BaseRequest {
    CardDonation_MakeDonationRequest(const std::string& targetPlayerId, const std::string& unitId,
                                     std::uint16_t numberToDonate)
        : BaseRequest("CardDonation_MakeDonation") {
        SetEventAttribute("targetPlayerId", targetPlayerId);
        SetEventAttribute("unitId", unitId);
        SetEventAttribute("numberToDonate", numberToDonate);
    }
};
struct DonationMade : TrackableScriptData {
    void Fields(RecordFields& field) {
        TrackableScriptData::Fields(field);
        field("receivedCount", receivedCount)("rewardItems", rewardItems)("xpReceived", xpReceived);
        field("levelUpPayload", levelUpPayload)("userErrorLocCode", userErrorLocCode);
    }

    int receivedCount = 0;  // by the request, of all donors
    std::vector<RewardItem> rewardItems;
    int xpReceived = 0;
    std::shared_ptr<LevelUpInfo> levelUpPayload;  // may be none
    std::string userErrorLocCode;                 // of a refusal
};
using CardDonation_MakeDonationResponse = TrackableResponse<DonationMade>;

class CardDonationsMakeDonationProvider
    : public TrackedResponseFlowManager<CardDonationsMakeDonationProvider, CardDonation_MakeDonationResponse,
                                        DonationMade> {
public:
    static void Describe(engine::TypeBuilder<CardDonationsMakeDonationProvider>& type);

    // Gold, XP and a new level are given before this is called, and the player has been told of an error or a refusal.
    // It is called without success and script data after an error, and for one who has logged out.
    using MakeDonationCallback =
        std::function<void(bool success, const DonationMade* scriptData, const std::string& rawError)>;
    // False: it isn't sent, and never calls back.
    bool Send(const std::string& targetPlayerId, const std::string& unitId, std::uint16_t numberToDonate,
              MakeDonationCallback callback);

private:
    std::string TrackedResponsePrefix() const override { return "cardDonations_makeDonation"; }
    bool HandleHomescreenTrackedResponseResolution(const DonationMade& donation) override;
};

// --- Shortening the wait for the next request

struct CardDonation_RushRequestBlockTimerRequest : BaseRequest {
    explicit CardDonation_RushRequestBlockTimerRequest(bool viaAdvert)
        : BaseRequest("CardDonation_RushRequestBlockTimer") {
        SetEventAttribute("viaAdvert", viaAdvert);
    }
};
struct RushedRequestWait : TrackableScriptData {
    void Fields(RecordFields& field) {
        TrackableScriptData::Fields(field);
        field("paid", paid)("newBlockData", newBlockData);
    }

    std::optional<ServerCost> paid;
    services::Json newBlockData;  // for the player's "cardRequestBlockData"
};
using CardDonation_RushRequestBlockTimerResponse = TrackableResponse<RushedRequestWait>;

class CardDonationsRushRequestBlockTimerProvider
    : public TrackedResponseFlowManager<CardDonationsRushRequestBlockTimerProvider,
                                        CardDonation_RushRequestBlockTimerResponse, RushedRequestWait> {
public:
    static void Describe(engine::TypeBuilder<CardDonationsRushRequestBlockTimerProvider>& type);

    // The price is paid and the new wait is known before this is called.
    using RushRequestBlockTimerCallback =
        std::function<void(bool success, const RushedRequestWait* scriptData, const std::string& rawError)>;
    bool Send(bool viaAdvert, RushRequestBlockTimerCallback callback);  // false: it never calls back

private:
    std::string TrackedResponsePrefix() const override { return "cardDonations_rushRequestBlockTimer"; }
    bool HandleHomescreenTrackedResponseResolution(const RushedRequestWait& rush) override;
};
