#pragma once

#include <optional>
#include <string>

#include "game/match/flow/match_configuration.h"
#include "game/online/matchmaking/matchmaking_surroundings.h"
#include "game/online/requests/base_request.h"

// What content the player has, and what the deck needs.
struct BundleData {
    static BundleData OfThisDevice(const std::optional<BundleBits>& deckBundles = {});  // none: the equipped deck's
    services::Json ToJson() const;

    BundleBits playerBundles;
    BundleBits playerDeckBundles;
};

struct Matchmaking_SearchRequest : BaseRequest {
    Matchmaking_SearchRequest(const std::string& matchShortCode, const std::string& unitDefsIdString,
                              const std::string& matchGroup, int type, const std::string& optionalEventId);
};

struct Matchmaking_VerifiedSearchRequest : BaseRequest {
    Matchmaking_VerifiedSearchRequest()
        : Matchmaking_VerifiedSearchRequest("Test", "Test", 1, "", "", BundleData::OfThisDevice()) {}
    Matchmaking_VerifiedSearchRequest(const std::string& shortCode, const std::string& matchGroup, int type,
                                      const std::string& eventInstanceID, const std::string& unitDefIDStrings,
                                      const BundleData& bundleData);
};

struct CancelCustomMatchmakingRequest : BaseRequest {
    CancelCustomMatchmakingRequest(const std::string& shortCode, const std::string& matchGroup,
                                   const std::string& matchID);
};

struct Matchmaking_StartBotMatchRequest : BaseRequest {
    Matchmaking_StartBotMatchRequest(int type, const std::string& optionalEventInstanceId);
};

// Its answer.
struct BotMatch {
    void Fields(RecordFields& field);
    bool IsPlayable() const { return botData.botDeck && gameSettings; }

    BotInitData botData;
    QM::QMDataObjectPtr gameSettings;
};

// --- Private matches

enum class BundleCompatibility { Complete, InvitedLacksContent, InviterLacksContent };

struct Matchmaking_RequestPrivateUnrankedMatchRequest : BaseRequest {
    Matchmaking_RequestPrivateUnrankedMatchRequest(const std::string& invitedPlayerId, bool withinGuild);
};

struct Matchmaking_AcknowledgePrivateUnrankedMatchRequest : BaseRequest {
    // Without a set: the equipped deck's.
    Matchmaking_AcknowledgePrivateUnrankedMatchRequest(const std::string& eventId, bool accepted,
                                                       BundleCompatibility bundleCompatibility,
                                                       const std::optional<BundleBits>& bundlesRequired);
};

struct Matchmaking_AbortPrivateUnrankedMatchRequest : BaseRequest {
    Matchmaking_AbortPrivateUnrankedMatchRequest(const std::string& eventId, const std::string& invitedPlayerId);
};

// The push "privateMatchAcknowledgement".
struct MatchmakingPrivateUnrankedMatch {
    void Fields(RecordFields& field) {
        field("accepted", accepted)("matchGroup", matchGroup);
        field("bundleCompatibility", bundleCompatibility)("bundlesRequired", bundlesRequired);
    }

    bool accepted = false;
    std::string matchGroup;
    int bundleCompatibility = 0;
    BundleBits bundlesRequired;
};
using MatchmakingPrivateUnrankedMatchMessage = BaseMessage<MatchmakingPrivateUnrankedMatch>;
