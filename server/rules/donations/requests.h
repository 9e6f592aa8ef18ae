#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "server/rules/guilds.h"

// The requests for cards that members of a guild have open.
namespace server {

struct CardRequest {
    std::string id;
    std::string playerId;  // or a resident's
    std::string guildId;
    std::string unitId;
    int requested = 0;
    int received = 0;
    int64_t endsAt = 0;
    std::string eventId;  // in the guild's feed

    int Missing() const { return std::max(0, requested - received); }
};

std::optional<CardRequest> FindCardRequest(const Turn& turn, std::string_view id);
std::optional<CardRequest> FindOpenCardRequest(const Turn& turn, std::string_view playerId, std::string_view unitId);

int RequestLimit(const GameData& data, int tier, int rarity);  // 0: nobody can ask for such a card
// How many one member may give to a request. Rounded as clients do.
int ShareOfOneGiver(const GameData& data, const CardRequest& request);
int GivenBy(const Turn& turn, const CardRequest& request, std::string_view giverId);

CardRequest OpenCardRequest(Turn& turn, std::string_view playerId, std::string_view guildId, const CardDefinition& card,
                            int count);
void ReceiveCards(Turn& turn, CardRequest& request, std::string_view giverId, int cards);
void ForgetCardRequest(Turn& turn, const CardRequest& request);  // with its event

void TellOfCard(Turn& turn, const Player& player, std::string_view unitId);  // of which he has more or fewer now

// --- Residents, in residents.cpp
void PlanGiftsOfResidents(Turn& turn, const CardRequest& request, int rarity);
void GiveWhatIsDue(Turn& turn);
void LetResidentsGiveAndAsk(World& world);
void EndWhatTheLastHasFilled(World& world, const std::string& playerId);  // as he goes

}  // namespace server
