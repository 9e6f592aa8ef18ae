#include "server/rules/donations/requests.h"

#include <algorithm>
#include <cmath>

#include "server/data/day.h"
#include "server/rules/feeds.h"

namespace server {
namespace {

CardRequest ReadCardRequest(const Row& row) {
    const auto at = [&](size_t column) { return static_cast<int>(row.Int(column)); };
    return {row.Text(0), row.Text(1), row.Text(2), row.Text(3), at(4), at(5), row.Int(6), row.Text(7)};
}

std::string NameOf(const Turn& turn, std::string_view memberId) {
    const std::optional<Profile> profile = ProfileOf(turn, memberId);
    return profile ? profile->displayName : std::string();
}

Json DescribeCardRequest(const Turn& turn, const CardRequest& request) {
    Json givers = Json::Object();
    for (const Row& row : turn.database.All(
             "SELECT giver, name, cards FROM card_gifts WHERE request = ? ORDER BY rowid", {request.id})) {
        givers[row.Text(0)] = Json::Object({{"displayName", row.Text(1)}, {"countDonated", row.Int(2)}});
    }
    return Json::Object({{"unitId", request.unitId},
                         {"endTime", request.endsAt},
                         {"requestedCount", request.requested},
                         {"receivedCount", request.received},
                         {"donators", givers}});
}

}  // namespace

std::optional<CardRequest> FindCardRequest(const Turn& turn, std::string_view id) {
    const std::optional<Row> row = turn.database.First(
        "SELECT id, player, guild, unit, requested, received, ends_at, event FROM card_requests WHERE id = ?", {id});
    return row ? std::optional(ReadCardRequest(*row)) : std::nullopt;
}

std::optional<CardRequest> FindOpenCardRequest(const Turn& turn, std::string_view playerId, std::string_view unitId) {
    const std::optional<Row> row = turn.database.First(
        R"(SELECT id, player, guild, unit, requested, received, ends_at, event FROM card_requests
            WHERE player = ? AND unit = ? AND ends_at > ? AND received < requested)",
        {playerId, unitId, turn.now});
    return row ? std::optional(ReadCardRequest(*row)) : std::nullopt;
}

int RequestLimit(const GameData& data, int tier, int rarity) {
    const Json& limits = data.Property("CardDonationSettings")["requestLimits"];
    if (tier < 1 || rarity < 0) return 0;
    return static_cast<int>(limits.At(static_cast<size_t>(tier - 1)).At(static_cast<size_t>(rarity)).AsInt());
}

int ShareOfOneGiver(const GameData& data, const CardRequest& request) {
    const double part = data.Property("CardDonationSettings")["maxContributionPerDonator"].AsDouble();
    // Halves to even, by the mode that every process starts with.
    return std::max(1,
                    static_cast<int>(std::nearbyint(static_cast<float>(part) * static_cast<float>(request.requested))));
}

int GivenBy(const Turn& turn, const CardRequest& request, std::string_view giverId) {
    const std::optional<Row> row =
        turn.database.First("SELECT cards FROM card_gifts WHERE request = ? AND giver = ?", {request.id, giverId});
    return row ? static_cast<int>(row->Int(0)) : 0;
}

CardRequest OpenCardRequest(Turn& turn, std::string_view playerId, std::string_view guildId, const CardDefinition& card,
                            int count) {
    const int64_t hours = turn.data.Property("CardDonationSettings")["requestDurationInHours"].AsInt();
    CardRequest request{.id = NewId(),
                        .playerId = std::string(playerId),
                        .guildId = std::string(guildId),
                        .unitId = card.unitId,
                        .requested = count,
                        .received = 0,
                        .endsAt = turn.now + hours * kMillisecondsAnHour,
                        .eventId = {}};
    request.eventId = PostToFeed(turn, {Feed::Type::Guild, request.guildId},
                                 {.type = "cardDonationRequest",
                                  .playerId = request.playerId,
                                  .playerName = NameOf(turn, playerId),
                                  .payload = DescribeCardRequest(turn, request),
                                  .expiresAt = request.endsAt});
    turn.database.Run("INSERT INTO card_requests VALUES (?, ?, ?, ?, ?, ?, ?, ?)",
                      {request.id, playerId, guildId, card.unitId, count, 0, request.endsAt, request.eventId});
    return request;
}

void ReceiveCards(Turn& turn, CardRequest& request, std::string_view giverId, int cards) {
    request.received += cards;
    turn.database.Run("UPDATE card_requests SET received = ? WHERE id = ?", {request.received, request.id});
    turn.database.Run("INSERT INTO card_gifts VALUES (?, ?, ?, ?) ON CONFLICT DO UPDATE SET cards = cards + ?4",
                      {request.id, giverId, NameOf(turn, giverId), cards});
    CountDonatedCards(turn, giverId, cards);
    ChangeFeedEvent(turn, request.eventId, DescribeCardRequest(turn, request));
    const CardDefinition* const card = turn.data.FindCard(request.unitId);
    if (!card || !Player::Exists(turn, request.playerId)) return;  // a resident has no collection
    Player receiver(turn, request.playerId);
    receiver.GrantCards(*card, cards);
    TellOfCard(turn, receiver, request.unitId);
}

void ForgetCardRequest(Turn& turn, const CardRequest& request) {
    for (const Sql statement :
         {Sql("DELETE FROM card_requests WHERE id = ?"), Sql("DELETE FROM card_gifts WHERE request = ?"),
          Sql("DELETE FROM planned_gifts WHERE request = ?")}) {
        turn.database.Run(statement, {request.id});
    }
    RemoveFeedEvent(turn, request.eventId);
}

void TellOfCard(Turn& turn, const Player& player, std::string_view unitId) {
    if (const std::optional<OwnedCard> card = player.FindCard(unitId)) {
        turn.Push(player.Id(), "specificInventoryUnitUpdate", Json::Object({{"inventoryItem", card->ToJson()}}));
    }
}

}  // namespace server
