#include <algorithm>
#include <cmath>

#include "server/data/day.h"
#include "server/play/feature.h"
#include "server/rules/donations/requests.h"
#include "server/rules/feeds.h"

// For those who play alone: the residents of their guild give them cards, and ask for some.
namespace server {
namespace {

std::vector<std::string> ResidentsOfGuild(const Turn& turn, std::string_view guildId) {
    std::vector<std::string> residents;
    for (const GuildMember& member : MembersOf(turn, guildId)) {
        if (member.isResident && ProfileOf(turn, member.id)) residents.push_back(member.id);
    }
    return residents;
}

// Common and rare cards that a person in the guild could give at this moment.
std::vector<const CardDefinition*> CardsToAskFor(Turn& turn, const std::vector<std::string>& people) {
    std::vector<const CardDefinition*> cards;
    for (const std::string& person : people) {
        for (const OwnedCard& owned : Player(turn, person).Cards()) {
            const CardDefinition* const card = turn.data.FindCard(owned.unitId);
            if (owned.copies > 0 && !card->IsGeneral() && card->rarity <= 1) cards.push_back(card);
        }
    }
    return cards;
}

// The one that asks, or has asked within the last hour.
std::optional<CardRequest> RequestOfResident(const Turn& turn, const std::vector<std::string>& residents) {
    for (const std::string& resident : residents) {
        const auto row = turn.database.First("SELECT id FROM card_requests WHERE player = ?", {resident});
        if (row) return FindCardRequest(turn, row->Text(0));
    }
    return std::nullopt;
}

bool CanGiveMore(Turn& turn, const CardRequest& request, const std::string& person) {
    const std::optional<OwnedCard> card = Player(turn, person).FindCard(request.unitId);
    return card && card->copies > 0 && request.Missing() > 0 &&
           GivenBy(turn, request, person) < ShareOfOneGiver(turn.data, request);
}

// Once nobody who is there can give more. It is kept for an hour, so that no other resident asks at once.
void EndIfAllHaveGiven(Turn& turn, const CardRequest& request, const std::vector<std::string>& people) {
    const bool hasEnded = request.eventId.empty();
    if (hasEnded || std::ranges::any_of(people, [&](const auto& one) { return CanGiveMore(turn, request, one); }))
        return;
    RemoveFeedEvent(turn, request.eventId);
    turn.database.Run("UPDATE card_requests SET requested = received, event = '', ends_at = ? WHERE id = ?",
                      {turn.now + kMillisecondsAnHour, request.id});
}

// One resident of a guild at a time, so that there is always something to give.
void LetOneAsk(Turn& turn, const std::string& guildId, const std::vector<std::string>& people) {
    const std::vector<std::string> residents = ResidentsOfGuild(turn, guildId);
    if (residents.empty()) return;
    if (const auto request = RequestOfResident(turn, residents)) return EndIfAllHaveGiven(turn, *request, people);
    const std::vector<const CardDefinition*> cards = CardsToAskFor(turn, people);
    if (cards.empty()) return;
    const std::string& resident = turn.world.AnyOf(residents);
    const CardDefinition& card = *turn.world.AnyOf(cards);
    const int count = RequestLimit(turn.data, ProfileOf(turn, resident)->tier, card.rarity);
    if (count > 0) OpenCardRequest(turn, resident, guildId, card, count);
}

// One by one: among all requests there would be the last ones of every player who has gone for good.
void ForgetFinishedRequestsOfResidents(Turn& turn) {
    for (const Json& resident : turn.data.File("residents")["players"].Items()) {
        for (const Row& row : turn.database.All("SELECT id FROM card_requests WHERE player = ? AND ends_at <= ?",
                                                {resident["id"].AsString(), turn.now})) {
            ForgetCardRequest(turn, *FindCardRequest(turn, row.Text(0)));
        }
    }
}

}  // namespace

void PlanGiftsOfResidents(Turn& turn, const CardRequest& request, int rarity) {
    constexpr int64_t kFirst = 10'000, kFirstAtLatest = 50'000;
    const double part = turn.data.File("feeds")["fromResidents"].At(static_cast<size_t>(rarity)).AsDouble();
    const double expected = part * request.requested;
    const bool isOneMore = std::bernoulli_distribution(expected - std::floor(expected))(turn.world.random);
    const int gifts = static_cast<int>(expected) + isOneMore;
    std::vector<std::string> residents = ResidentsOfGuild(turn, request.guildId);
    std::map<std::string, int> given;
    for (int gift = 0; gift < gifts && !residents.empty(); ++gift) {
        const std::string giver = turn.world.AnyOf(residents);
        const int64_t dueAt = gift == 0 && rarity < 2 ? turn.now + turn.world.Random(kFirst, kFirstAtLatest)
                                                      : turn.world.Random(turn.now + kFirstAtLatest, request.endsAt);
        turn.database.Run("INSERT INTO planned_gifts VALUES (?, ?, ?)", {request.id, giver, dueAt});
        if (++given[giver] >= ShareOfOneGiver(turn.data, request)) std::erase(residents, giver);
    }
}

// Also what fell due while nobody's server ran: only the request's own end counts.
void GiveWhatIsDue(Turn& turn) {
    for (const Row& gift : turn.database.All(
             "SELECT rowid, request, giver, due_at FROM planned_gifts WHERE due_at <= ? ORDER BY due_at, rowid",
             {turn.now})) {
        turn.database.Run("DELETE FROM planned_gifts WHERE rowid = ?", {gift.Int(0)});
        std::optional<CardRequest> request = FindCardRequest(turn, gift.Text(1));
        if (request && request->Missing() > 0 && gift.Int(3) <= request->endsAt) {
            ReceiveCards(turn, *request, gift.Text(2), 1);
        }
    }
}

void LetResidentsGiveAndAsk(World& world) {
    if (!world.HasChanged("seconds of the cards for others", std::to_string(world.Now() / 5000))) return;
    if (world.database.First("SELECT 1 FROM planned_gifts WHERE due_at <= ?", {world.Now()})) {
        Turn gifts(world);
        GiveWhatIsDue(gifts);
        gifts.Commit();
    }
    if (!world.HasChanged("minute of the cards for residents", std::to_string(world.Now() / 60'000))) return;
    Turn turn(world);
    ForgetFinishedRequestsOfResidents(turn);
    std::map<std::string, std::vector<std::string>> peopleByGuild;
    for (const auto& [id, caller] : world.callers.All()) {
        if (const auto membership = GuildOf(turn, caller.userId)) {
            peopleByGuild[membership->guild.id].push_back(caller.userId);
        }
    }
    for (const auto& [guild, people] : peopleByGuild) LetOneAsk(turn, guild, people);
    turn.Commit();
}

// Else the hour would begin only when he returns.
void EndWhatTheLastHasFilled(World& world, const std::string& playerId) {
    Turn turn(world);
    const std::optional<GuildMembership> membership = GuildOf(turn, playerId);
    if (!membership) return;
    std::vector<std::string> people = {playerId};
    for (const GuildMember& member : MembersOf(turn, membership->guild.id)) {
        if (world.callers.IsConnected(member.id)) people.push_back(member.id);
    }
    const auto request = RequestOfResident(turn, ResidentsOfGuild(turn, membership->guild.id));
    if (request) EndIfAllHaveGiven(turn, *request, people);
    turn.Commit();
}

}  // namespace server
