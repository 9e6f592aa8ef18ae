/*
 * Sends donations and the shortening of the wait through the shared flow for tracked responses.
 * Each provider's Send wraps the caller's callback with Applying, which marks a success as
 * resolved, then applies the answer or fetches anew after an error, and calls back last.
 * ThankGiver and ShortenWait are what gets applied. Responses resolved on the home screen bypass
 * both and lead to a fetch instead.
 */
#include "game/social/model/donations/donation_requests.h"

#include "game/online/providers/claims/tracked_responses_provider.h"
#include "game/online/providers/property_provider.h"
#include "game/online/session/game_server_backend.h"
#include "game/player/model/cards/inventory_provider.h"
#include "game/player/model/player_manager.h"
#include "game/player/model/rewards/for_claimant.h"
#include "game/ui/standard_dialogs/ask.h"
#include "game/widgets/display/timelines/flight.h"
#include "game/widgets/display/timelines/timeline_manager.h"

namespace {

// After an error nobody knows what was carried out, nor what is counted already when an answer comes late.
void FetchCardsAndWait() {
    PlayerInventoryProvider::FetchAgain();
    GameServerBackend::Instance()->RefreshPlayerDetails();
}

// The word in the middle picks a family of texts: "DONATE" gives "STR_DONATION_DONATE_CLAIMING". A
// new word needs four of them, ending in _CLAIMING, _RESOLVING, _ERROR_GENERIC_TITLE and
// _ERROR_GENERIC_BODY.
TrackedResponsesFlowStringIds TextsOf(const std::string& what) {
    const std::string title = "STR_DONATION_" + what + "_ERROR_GENERIC_TITLE";
    const std::string body = "STR_DONATION_" + what + "_ERROR_GENERIC_BODY";
    return {.Spinner = "STR_DONATION_" + what + "_CLAIMING",
            .Spinner_Resolving = "STR_DONATION_" + what + "_RESOLVING",
            .FriendlyError_Generic_Title = title,
            .FriendlyError_Generic_Body = body,
            .FriendlyError_RequestPending_Body = body,
            .FriendlyError_FailedWithCode_Body = title,  // a code follows it
            .FriendlyError_MissedServer_Body = body};
}

// What has changed hands belongs to the request, not to whoever sent it, and to the player who did.
template <class Data, class Callback>
auto Applying(void (*apply)(const Data& answer), Callback callback) {
    return ForClaimant(
        [apply, callback = std::move(callback)](bool success, const Data* answer, const std::string& rawError,
                                                const std::string& trackingId, const ToldHoldings& told) {
            if (success) TrackedResponsesProvider::Instance()->MarkTrackedResponseAsResolved(trackingId);
            // An error outweighs any data that came with it: nothing is applied then, as the fetch
            // brings the true state. With neither error nor data nothing changes, but the callback
            // still runs and gets a null answer.
            if (!rawError.empty()) {
                if (told.IsPlayerThere()) FetchCardsAndWait();
            } else if (answer) {
                apply(*answer);
            }
            if (callback) callback(success, answer, rawError);
        });
}

// A refusal arrives as data, not as an error, so it comes through here too. Its code is told
// first, and without XP the rest ends early, with no level-up either.
void ThankGiver(const DonationMade& donation) {
    TellWhyNoCards(donation.userErrorLocCode);
    RewardHelper::ProcessRewardItems(donation.rewardItems, false);
    if (donation.xpReceived <= 0) return;
    const ToldHoldings told;
    // The flight may run this after the answer is gone, hence the copies. XP is added only while
    // the balances are still those known at this point, because newer ones may include it already.
    const auto gain = [told, xp = donation.xpReceived] {
        if (told.AreBalancesLatest()) PlayerManager::Player().GainXP(xp);
    };
    if (donation.levelUpPayload) donation.levelUpPayload->OweTo(PlayerManager::Player());
    // Unlike the XP, the new level doesn't depend on the balances being the latest, only on the
    // player still being there.
    const auto levelUp = [told, newLevel = donation.levelUpPayload] {
        if (newLevel && told.IsPlayerThere()) PlayerManager::Player().OnPlayerLevelUp(newLevel);
    };
    LetFly(MetaAnimTimelineManager::c_playerGainXpFromDonation, gain, levelUp);
}

void ShortenWait(const RushedRequestWait& rush) {
    // The cost is positive and the change negative: a price of 50 is applied as -50. Nothing is
    // deducted when the answer names no payment.
    if (rush.paid) PlayerManager::Player().ApplyCurrencyDelta(rush.paid->CurrencyName(), -rush.paid->Amount());
    if (rush.newBlockData.IsNull()) return;
    // GetCardRequestBlockData reads this same key. It has to be stored before the message goes
    // out, or listeners would read the old wait.
    GameServerBackend::Instance()->SetPlayerScriptData("cardRequestBlockData", rush.newBlockData);
    Messaging::Dispatch(Messages::OnPlayerDataRefreshed);
}

}  // namespace

void TellWhyNoCards(const std::string& userErrorLocCode) {
    const LogEventError error{userErrorLocCode};
    // An empty code ends here, so callers needn't test for a refusal first.
    if (!error.HasUserFacingError()) return;
    // Some of these texts name the hours that one must have been in the guild.
    const CardDonationSettings* const settings = PropertyProvider::CardDonationSettings();
    // Without settings the text is still shown, with 0 hours.
    const int hours = settings ? settings->minGuildMembershipTimeBeforeDonatingInHours : 0;
    Ask({.title = "STR_ERROR", .body = Wording(error.GetUserErrorStringId(), hours), .buttons = {Yes("STR_OK")}});
}

// --- Giving

void CardDonationsMakeDonationProvider::Describe(engine::TypeBuilder<CardDonationsMakeDonationProvider>& type) {
    type.Class<TrackedResponseFlowManager>("CardDonationsMakeDonationProvider");
}

// The callback may be empty, as Applying tests it before the call.
bool CardDonationsMakeDonationProvider::Send(const std::string& targetPlayerId, const std::string& unitId,
                                             std::uint16_t numberToDonate, MakeDonationCallback callback) {
    return StartPurchaseOrClaim(SpinnerAppearance::VerySlowAndSubtle, TextsOf("DONATE"),
                                CardDonation_MakeDonationRequest(targetPlayerId, unitId, numberToDonate),
                                Applying(&ThankGiver, std::move(callback)), true, true, false, false);
}

bool CardDonationsMakeDonationProvider::HandleHomescreenTrackedResponseResolution(const DonationMade& /*donation*/) {
    // ThankGiver isn't run here. Fetching brings the state as a whole, and adding the donation's
    // rewards to that could count them twice.
    FetchCardsAndWait();
    return true;
}

// --- Shortening the wait

void CardDonationsRushRequestBlockTimerProvider::Describe(
    engine::TypeBuilder<CardDonationsRushRequestBlockTimerProvider>& type) {
    type.Class<TrackedResponseFlowManager>("CardDonationsRushRequestBlockTimerProvider");
}

bool CardDonationsRushRequestBlockTimerProvider::Send(bool viaAdvert, RushRequestBlockTimerCallback callback) {
    return StartPurchaseOrClaim(SpinnerAppearance::VerySlowAndSubtle, TextsOf("RUSH"),
                                CardDonation_RushRequestBlockTimerRequest(viaAdvert),
                                Applying(&ShortenWait, std::move(callback)), true, false, false, true);
}

bool CardDonationsRushRequestBlockTimerProvider::HandleHomescreenTrackedResponseResolution(
    const RushedRequestWait& /*rush*/) {
    // As with a donation, the answer itself isn't applied: the fetch brings the wait, and the
    // price isn't deducted here.
    FetchCardsAndWait();
    return true;
}
