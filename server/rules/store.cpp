#include "server/rules/store.h"

namespace server {

std::vector<Price> PricesOfGood(Turn&, const Player&, std::string_view, std::string_view) {
    return {};
}

Json BuyGood(Turn&, Player&, std::string_view, const Price&, std::string_view) {
    throw Refusal("NOT_ON_SALE");
}

bool HasSeasonPass(Turn&, const Player&) {
    return false;
}
void GiveSeasonPass(Turn&, Player&) {}

}  // namespace server
