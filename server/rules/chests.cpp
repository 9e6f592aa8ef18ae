#include "server/rules/chests.h"

namespace server {

Json OpenChest(Turn& /*turn*/, Player& /*player*/, std::string_view /*boxType*/) {
    return Json::Object({{"units", Json::Array()}, {"currencies", Json::Object()}});
}

std::optional<int> PutChestIntoFreeSlot(Turn& /*turn*/, Player& /*player*/, std::string_view /*boxType*/) {
    return std::nullopt;
}

void PutChestIntoFirstSlot(Turn& /*turn*/, Player& /*player*/, std::string_view /*boxType*/, ChestState /*state*/) {}

Json MatchWinSlots(Turn& /*turn*/, Player& /*player*/) {
    return Json::Array({{}, {}, {}, {}});
}

void AnswerChestClaims(std::string_view /*claimType*/, ChestClaimRule /*rule*/) {}

}  // namespace server
