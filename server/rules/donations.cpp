/*
 * Lets members of a guild ask for cards and give them to each other. AskForCards opens a request,
 * plans gifts of residents for it and starts a wait; GiveCards moves cards from the giver to it
 * and pays him in gold and experience. A request that is full or over stays in the database until
 * TellOfFinishedRequest has reported it to its player and forgotten it. EndCardRequestsOf ends
 * requests early by moving their end to now, which sends them the same way.
 */
#include "server/rules/donations.h"

#include <algorithm>
#include <cmath>

#include "server/data/day.h"
#include "server/play/feature.h"
#include "server/rules/donations/requests.h"
#include "server/rules/donations/waits.h"
#include "server/rules/feeds.h"
#include "server/rules/guilds/membership.h"

namespace server {
namespace {

constexpr int kEpic = 2;

bool IsWeekendFor(const Call& call) {
    constexpr int kSaturday = 5;
    // Weekdays count from Monday as 0, so 5 and 6 are the weekend. The day is that of the caller's
    // own clock, which may differ from the server's.
    return WeekdayOf(call.caller.DayAt(call.now)) >= kSaturday;
}

bool IsOldEnoughMember(const Turn& turn, const GuildMembership& membership) {
    const int64_t hours =
        turn.data.Property("CardDonationSettings")["minGuildMembershipTimeBeforeDonatingInHours"].AsInt();
    // Strictly more than the hours: with 24, a member who joined exactly 24 hours ago still has to
    // wait.
    return membership.joinedAt < turn.now - hours * kMillisecondsAnHour;
}

// --- Asking

const CardDefinition& CardToAskFor(Call& call, const Profile& profile) {
    const CardDefinition* const card = call.data.FindCard(call.Text("unitId"));
    // A limit of 0 says that cards of this rarity can't be asked for at this tier. Once this has
    // passed, AskForCards gets at least one card from the same limit.
    if (!card || card->IsGeneral() || RequestLimit(call.data, profile.tier, card->rarity) == 0) {
        throw GuildRefusal("DONATION_REQUEST_CARD");
    }
    const std::optional<OwnedCard> owned = call.player.FindCard(card->unitId);
    const bool isUnlocked = card->drops && card->unlockedAtTier <= profile.tier;
    // A card that the player owns may be asked for even if his tier hasn't unlocked it. At its
    // highest level he has no more use for copies.
    if ((!owned && !isUnlocked) || call.player.HasAtHighestLevel(*card)) throw GuildRefusal("DONATION_REQUEST_CARD");
    // Comes last, so that nobody is told to wait for the weekend for a card that he couldn't get
    // then either.
    if (card->rarity == kEpic && !IsWeekendFor(call)) {
        throw GuildRefusal("DONATION_REQUEST_WEEKEND");
    }
    return *card;
}

Json AskForCards(Call& call) {
    const std::optional<GuildMembership> own = GuildOf(call, call.player.Id());
    if (!own) throw GuildRefusal("GUILD_NOT_IN_ONE");
    if (!IsOldEnoughMember(call, *own)) throw GuildRefusal("DONATION_REQUEST_GUILD_MEMBER_DURATION_TOO_SHORT");
    const Profile profile = call.player.Load();
    const CardDefinition& card = CardToAskFor(call, profile);
    // The wait holds for all cards of the player, the test after it only for this one. All
    // refusals come before the first write.
    if (WaitsToAskAgain(call, call.player.Id())) throw GuildRefusal("DONATION_REQUEST_WAIT");
    if (FindOpenCardRequest(call, call.player.Id(), card.unitId)) throw GuildRefusal("DONATION_REQUEST_TWICE");
    const int count = RequestLimit(call.data, profile.tier, card.rarity);
    // The request has to exist before gifts can be planned for it.
    PlanGiftsOfResidents(call, OpenCardRequest(call, call.player.Id(), own->guild.id, card, count), card.rarity);
    BeginWait(call, call.player.Id());
    return {};
}

// Tells of one that is complete or over, once. Those that brought nothing go without a word.
Json TellOfFinishedRequest(Call& call) {
    GiveWhatIsDue(call);  // a device that wakes after hours asks before the server's next tick
    // Oldest first, and either full or past its end. A full one is reported at once, without
    // waiting for its time to run out.
    for (const Row& row : call.database.All(
             "SELECT id FROM card_requests WHERE player = ? AND (ends_at <= ? OR received >= requested) ORDER BY rowid",
             {call.player.Id(), call.now})) {
        const CardRequest request = *FindCardRequest(call, row.Text(0));
        // The givers are collected before the request is forgotten.
        Json givers = Json::Array();
        for (const Row& gift :
             call.database.All("SELECT giver, name FROM card_gifts WHERE request = ? ORDER BY rowid", {request.id})) {
            givers.Add(Json::Object({{"playerId", gift.Text(0)}, {"playerDisplayName", gift.Text(1)}}));
        }
        // Forgotten before the answer is built, so the next call can't tell of it again.
        ForgetCardRequest(call, request);
        if (givers.Size() == 0) continue;
        // One request per call; others that are finished wait for the next one.
        return Json::Object({{"receivedCount", request.received},
                             {"requestedCount", request.requested},
                             {"endTime", request.endsAt},
                             {"unitId", request.unitId},
                             {"finalDonators", givers}});
    }
    return {};
}

// --- Giving

// Why not, in words that clients show; empty when it may be.
std::string_view ReasonNotToGive(Call& call, const std::optional<GuildMembership>& own,
                                 const std::optional<CardRequest>& request) {
    const int64_t cards = call.Int("numberToDonate");
    // A missing request, one of another guild and the player's own all get the same words, since
    // from the giver's view there is nothing to give to.
    if (!own || !request || request->guildId != own->guild.id || request->playerId == call.player.Id()) {
        return "DONATION_REQUEST_OVER";
    }
    if (!IsOldEnoughMember(call, *own)) return "DONATION_GUILD_MEMBER_DURATION_TOO_SHORT";
    const std::optional<OwnedCard> owned = call.player.FindCard(request->unitId);
    if (!owned || owned->copies < cards) return "DONATION_TOO_FEW_CARDS";
    // Counts what he gave to this request before. With a share of 10 and 8 given, 2 more are
    // allowed and 3 are refused as a whole.
    if (GivenBy(call, *request, call.player.Id()) + cards > ShareOfOneGiver(call.data, *request)) {
        return "DONATION_SHARE_REACHED";
    }
    return {};
}

Json GiveCards(Call& call) {
    const std::optional<GuildMembership> own = GuildOf(call, call.player.Id());
    std::optional<CardRequest> request = FindOpenCardRequest(call, call.Text("targetPlayerId"), call.Text("unitId"));
    // A reason goes out as an ordinary answer, which the client shows, and nothing has been taken
    // yet.
    if (const std::string_view reason = ReasonNotToGive(call, own, request); !reason.empty()) {
        return Json::Object({{"userErrorLocCode", reason}});
    }
    // Somebody else may have given the last ones meanwhile.
    const int cards = std::min(static_cast<int>(call.Int("numberToDonate")), request->Missing());
    call.player.TakeCards(request->unitId, cards);
    TellOfCard(call, call.player, request->unitId);
    ReceiveCards(call, *request, call.player.Id(), cards);

    // The rows of thanks are in the order of rarity; CheckThanks demands three of them, for 0 to
    // 2.
    const Json& thanks =
        call.data.File("feeds")["thanks"].At(static_cast<size_t>(call.data.FindCard(request->unitId)->rarity));
    const int64_t gold = cards * thanks["softCurrency"].AsInt(), xp = cards * thanks["xp"].AsInt();
    call.player.Grant(kSoftCurrency, gold);
    Json answer = Json::Object(
        {{"receivedCount", request->received},
         {"rewardItems", Json::Array({Json::Object({{"currencyType", kSoftCurrency}, {"amountToGive", gold}})})},
         {"xpReceived", xp}});
    // Null says that the experience didn't lead to a new level, and the answer then has no such
    // member.
    if (const Json levelUp = call.player.GrantXp(xp); !levelUp.IsNull()) answer["levelUpPayload"] = levelUp;
    if (call.data.AnswersAreTracked()) call.player.Track("cardDonations_makeDonation", answer);
    return answer;
}

void CheckThanks(const DataCheck& file, const GameData& /*data*/) {
    for (const DataCheck& thanks : file["thanks"].Items(3, 3)) {
        thanks["softCurrency"].Int(0, 10'000);
        thanks["xp"].Int(0, 10'000);
    }
    // Shares between none and all, one for each rarity.
    for (const DataCheck& part : file["fromResidents"].Items(3, 3)) part.Number(0, 1);
}

}  // namespace

// Ends the open requests of a player without deleting them, so that cards already received are
// still reported to him.
void EndCardRequestsOf(Turn& turn, std::string_view playerId) {
    // The events have to be found before the update, after which no request would have its end
    // ahead.
    for (const Row& row :
         turn.database.All("SELECT event FROM card_requests WHERE player = ? AND ends_at > ?", {playerId, turn.now})) {
        RemoveFeedEvent(turn, row.Text(0));
    }
    // An end at this very moment counts as over for TellOfFinishedRequest, which takes all that
    // end now or earlier.
    turn.database.Run("UPDATE card_requests SET ends_at = ?2 WHERE player = ?1 AND ends_at > ?2", {playerId, turn.now});
}

// Residents' gifts come due on the server's tick, besides the call in TellOfFinishedRequest.
Feature DonationsFeature() {
    return {
        .name = "donations",
        .rules = {{"CardDonation_OpenNewRequest", {Attribute::Text("unitId")}, AskForCards},
                  {"CardDonation_TryCleanupDonationRequest", {}, TellOfFinishedRequest},
                  {"CardDonation_MakeDonation",
                   {Attribute::Text("targetPlayerId"), Attribute::Text("unitId"),
                    Attribute::Int("numberToDonate", 1, UINT16_MAX)},
                   GiveCards}},
        .tables = {R"(CREATE TABLE card_requests (id TEXT PRIMARY KEY, player TEXT, guild TEXT, unit TEXT,
                       requested INTEGER, received INTEGER, ends_at INTEGER, event TEXT))",
                   "CREATE INDEX card_requests_by_player ON card_requests (player)",
                   R"(CREATE TABLE card_gifts (request TEXT, giver TEXT, name TEXT, cards INTEGER,
                       PRIMARY KEY (request, giver)))",
                   "CREATE TABLE planned_gifts (request TEXT, giver TEXT, due_at INTEGER)",
                   "CREATE INDEX planned_gifts_by_time ON planned_gifts (due_at)"},
        .dataFile = "feeds",
        .checkData = CheckThanks,
        .onPlayerGone = EndWhatTheLastHasFilled,
        .onTick = LetResidentsGiveAndAsk,
    };
}

}  // namespace server
