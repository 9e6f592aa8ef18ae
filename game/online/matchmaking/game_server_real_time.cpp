/*
 * Starts and cancels searches for an opponent, in one of two forms chosen by a switch from the
 * server. With the switch on, a verified request goes out through StartSearch; with it off, the
 * work is left to GameServerRealTime_QM. The answers pass through the base class first and then
 * reach the matchmaking manager, the dialogs and the player's presence. From its creation to its
 * destruction the object is also registered as the RealTimeSession.
 */
#include "game/online/matchmaking/game_server_real_time.h"

#include "game/core/text/text.h"
#include "game/online/matchmaking/matchmaking_manager.h"
#include "game/online/matchmaking/matchmaking_requests.h"
#include "game/online/providers/property_provider.h"
#include "game/social/presence/presence.h"
#include "game/ui/dialogs/dialog_manager.h"

namespace {

// Missing switches count as off, so a search begun before they are there takes the plain form.
bool SearchesAreVerified() {
    const KillSwitches* const switches = PropertyProvider::KillSwitches();
    return switches && switches->MatchmakingForProgressiveBundlesEnabled();
}

// A bit that isn't required may have any value: required 1,0,1 is met by owned 1,1,1 but not by
// 1,1,0, which fails at the third bit.
bool HasRequirement(const BundleBits& owned, const BundleBits& required) {
    for (std::size_t i = 0; i < owned.size() && i < required.size(); ++i) {
        if (required[i] == 1 && owned[i] != 1) return false;
    }
    return true;
}

}  // namespace

void GameServerRealTime::Describe(engine::TypeBuilder<GameServerRealTime>& type) {
    type.Class<Singleton>("QM.GameServerRealTime");
}

void GameServerRealTime::OnCreated() {
    OnAwake(this);
    RealTimeSession::Set(this);
}

// Also in a reset of the process, which tells nobody: a match that goes after it still takes its handlers back.
GameServerRealTime::~GameServerRealTime() {
    // Clears the registration only while it still names this object, so a session registered since
    // then stays.
    if (&RealTimeSession::Get() == this) RealTimeSession::Set(nullptr);
}

void GameServerRealTime::BeginMatchmaking(const std::string& matchShortCode, const std::string& matchGroup) {
    if (!SearchesAreVerified()) return GameServerRealTime_QM::BeginMatchmaking(matchShortCode, matchGroup);
    if (!CheckBundlesForOwnDeck()) return;
    StartSearch(Matchmaking_VerifiedSearchRequest().Request(), {matchShortCode, matchGroup}, State::SearchingForMatch,
                {});
}

// Unlike the shorter overload this one doesn't check the deck's bundles itself; MatchmakingManager
// does so before it calls. With the switch off, the type, the event and the deck's bundles are not
// passed on, and the caller's ready request is used.
void GameServerRealTime::BeginMatchmaking(const BaseRequest& matchmakingRequest, const std::string& matchShortCode,
                                          const std::string& matchGroup, int type, const std::string& eventInstanceID,
                                          ResponseConsumer customResponseCallback,
                                          const std::optional<BundleBits>& customDeckInfo) {
    if (!SearchesAreVerified()) {
        return GameServerRealTime_QM::BeginMatchmaking(matchmakingRequest, matchShortCode, matchGroup,
                                                       std::move(customResponseCallback));
    }
    // "MULTI_1VS1" becomes "MULTI_1VS1_MANUAL". The search must be recorded under the same name as
    // it was sent with, because CancelRequest takes the name from that record.
    const std::string shortCode = matchShortCode + "_MANUAL";
    const Matchmaking_VerifiedSearchRequest request(shortCode, matchGroup, type, eventInstanceID, "",
                                                    BundleData::OfThisDevice(customDeckInfo));
    StartSearch(request.Request(), {shortCode, matchGroup}, State::SearchingForMatch,
                std::move(customResponseCallback));
}

// True doesn't mean that the content is here: it also comes back when the download has just been
// asked for, and the search goes on meanwhile.
bool GameServerRealTime::CheckBundlesForOwnDeck() {
    MatchContent& content = MatchContent::Get();
    const BundleBits required = content.OfEquippedDeck();
    if (HasRequirement(content.OnDevice(), required)) return true;
    if (content.HasRoomFor(c_approxDownloadSize)) {
        content.RequestToDownloadBundleSet(required, false);
        return true;
    }
    UIDialogManager::Instance()->EnqueueInfoDialog(true, QM::Text::Get("STR_USER_ERROR_MISSING_CONTENT_TITLE"),
                                                   QM::Text::Get("STR_USER_ERROR_MISSING_CONTENT_BODY_DECK"));
    return false;
}

void GameServerRealTime::OnBeginMatchmakingResponse(const services::BackendAnswer& response) {
    // The base class goes first, so that Refresh below finds the session as this answer has left
    // it.
    GameServerRealTime_QM::OnBeginMatchmakingResponse(response);
    if (!response.HasErrors()) return;
    MatchmakingManager::Instance()->Refresh();
    UIDialogManager::Instance()->EnqueueGeneralDialog(false, "STR_ERROR", "STR_MATCHMAKING_ERROR", "", "STR_OK", false);
}

services::BackendRequest GameServerRealTime::CancelRequest(const Search& search) const {
    // Without loaded properties the switch reads as off whatever the server wants, so the plain
    // form is used only once they are loaded.
    if (PropertyProvider::ArePropertiesLoaded() && !SearchesAreVerified()) {
        return GameServerRealTime_QM::CancelRequest(search);
    }
    return CancelCustomMatchmakingRequest(search.shortCode, search.matchGroup, search.id).Request();
}

void GameServerRealTime::OnCancelMatchmakingResponse(const services::BackendAnswer& response) {
    GameServerRealTime_QM::OnCancelMatchmakingResponse(response);
    // Set whether or not the answer has errors.
    OwnPresence::Set("FE");
}
