#include "game/online/matchmaking/matchmaking_requests.h"

namespace {

services::Json BitsAsJson(const BundleBits& bits) {
    services::Json list = services::Json::Array();
    for (const int bit : bits) list.Add(bit);
    return list;
}

struct BotDataRecord : BotInitData {
    void Fields(RecordFields& field) {
        field("aiDef", aiDef)("botDisplayName", botDisplayName)("botMatchSessionId", botMatchSessionId);
        field("botGuildName", botGuildName)("botGuildEmblem", botGuildEmblem);
        field("botRank", botRank)("botLevel", botLevel)("botTier", botTier)("difficultyIndex", difficultyIndex);
        QM::QMDataObjectPtr deck;
        field("botDeck", deck);
        if (deck) botDeck.emplace().OnDeckUpdateReceived(*deck);
    }
};

}  // namespace

BundleData BundleData::OfThisDevice(const std::optional<BundleBits>& deckBundles) {
    const MatchContent& content = MatchContent::Get();
    return {content.OnDevice(), deckBundles ? *deckBundles : content.OfEquippedDeck()};
}

services::Json BundleData::ToJson() const {
    return services::Json::Object(
        {{"playerBundles", BitsAsJson(playerBundles)}, {"playerDeckBundles", BitsAsJson(playerDeckBundles)}});
}

Matchmaking_SearchRequest::Matchmaking_SearchRequest(const std::string& matchShortCode,
                                                     const std::string& unitDefsIdString, const std::string& matchGroup,
                                                     int type, const std::string& optionalEventId)
    : BaseRequest("Matchmaking_Search") {
    SetEventAttribute("matchShortCode", matchShortCode);
    SetEventAttribute("unitDefsIdString", unitDefsIdString);
    SetEventAttribute("matchGroup", matchGroup);
    SetEventAttribute("type", type);
    if (!optionalEventId.empty()) SetEventAttribute("eventInstanceId", optionalEventId);
}

Matchmaking_VerifiedSearchRequest::Matchmaking_VerifiedSearchRequest(const std::string& shortCode,
                                                                     const std::string& matchGroup, int type,
                                                                     const std::string& eventInstanceID,
                                                                     const std::string& unitDefIDStrings,
                                                                     const BundleData& bundleData)
    : BaseRequest("Matchmaking_VerifiedSearch") {
    SetEventAttribute("shortCode", shortCode);
    SetEventAttribute("matchGroup", matchGroup);
    SetEventAttribute("type", type);
    SetEventAttribute("eventInstanceId", eventInstanceID);
    SetEventAttribute("unitDefIDStrings", unitDefIDStrings);
    SetEventAttribute("bundleData", bundleData.ToJson());
}

CancelCustomMatchmakingRequest::CancelCustomMatchmakingRequest(const std::string& shortCode,
                                                               const std::string& matchGroup,
                                                               const std::string& matchID)
    : BaseRequest("CancelCustomMatchmakingRequest") {
    SetEventAttribute("shortCode", shortCode);
    SetEventAttribute("matchGroup", matchGroup);
    SetEventAttribute("matchID", matchID);
}

Matchmaking_StartBotMatchRequest::Matchmaking_StartBotMatchRequest(int type, const std::string& optionalEventInstanceId)
    : BaseRequest("Matchmaking_StartBotMatch") {
    SetEventAttribute("type", type);
    if (!optionalEventInstanceId.empty()) SetEventAttribute("eventInstanceId", optionalEventInstanceId);
}

void BotMatch::Fields(RecordFields& field) {
    BotDataRecord bot;
    field("botData", bot)("gameSettings", gameSettings);
    botData = bot;
}

Matchmaking_RequestPrivateUnrankedMatchRequest::Matchmaking_RequestPrivateUnrankedMatchRequest(
    const std::string& invitedPlayerId, bool withinGuild)
    : BaseRequest("Matchmaking_RequestPrivateUnrankedMatch") {
    SetEventAttribute("invitedPlayerId", invitedPlayerId);
    SetEventAttribute("withinGuild", withinGuild);
    SetEventAttribute("bundleData", BundleData::OfThisDevice().ToJson());
}

Matchmaking_AcknowledgePrivateUnrankedMatchRequest::Matchmaking_AcknowledgePrivateUnrankedMatchRequest(
    const std::string& eventId, bool accepted, BundleCompatibility bundleCompatibility,
    const std::optional<BundleBits>& bundlesRequired)
    : BaseRequest("Matchmaking_AcknowledgePrivateUnrankedMatch") {
    const BundleBits required = bundlesRequired ? *bundlesRequired : MatchContent::Get().OfEquippedDeck();
    SetEventAttribute("eventId", eventId);
    SetEventAttribute("accepted", accepted);
    SetEventAttribute("bundleCompatibility", static_cast<int>(bundleCompatibility));
    SetEventAttribute("bundlesRequired", services::Json::Object({{"data", BitsAsJson(required)}}));
}

Matchmaking_AbortPrivateUnrankedMatchRequest::Matchmaking_AbortPrivateUnrankedMatchRequest(
    const std::string& eventId, const std::string& invitedPlayerId)
    : BaseRequest("Matchmaking_AbortPrivateUnrankedMatch") {
    SetEventAttribute("eventId", eventId);
    SetEventAttribute("invitedPlayerId", invitedPlayerId);
}
