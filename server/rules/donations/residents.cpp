#include <algorithm>
#include <cmath>

#include "server/play/feature.h"
#include "server/rules/donations/requests.h"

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

// One resident of a guild at a time, so that there is always something to give.
void AskIfNobodyDoes(Turn& turn, const std::string& guildId, const std::vector<std::string>& people) {
    const std::vector<std::string> residents = ResidentsOfGuild(turn, guildId);
    const std::vector<const CardDefinition*> cards = CardsToAskFor(turn, people);
    const bool somebodyAsks = std::ranges::any_of(residents, [&](const std::string& resident) {
        return turn.database.First("SELECT 1 FROM card_requests WHERE player = ?", {resident}).has_value();
    });
    if (somebodyAsks || residents.empty() || cards.empty()) return;
    const std::string& resident = turn.world.AnyOf(residents);
    const CardDefinition& card = *turn.world.AnyOf(cards);
    const int count = RequestLimit(turn.data, ProfileOf(turn, resident)->tier, card.rarity);
    if (count > 0) OpenCardRequest(turn, resident, guildId, card, count);
}

void ForgetFinishedRequestsOfResidents(Turn& turn) {
    for (const Row& row : turn.database.All(
             R"(SELECT id FROM card_requests WHERE (ends_at <= ? OR received >= requested)
                 AND NOT EXISTS (SELECT 1 FROM players WHERE id = player))",
             {turn.now})) {
        ForgetCardRequest(turn, *FindCardRequest(turn, row.Text(0)));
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
    for (const auto& [guild, people] : peopleByGuild) AskIfNobodyDoes(turn, guild, people);
    turn.Commit();
}

}  // namespace server
