#include "server/rules/victory_rewards.h"

namespace server {

Json VictoryRewardsSlots(Turn&, const Player&) {
    return Json::Array();
}
void AddVictoryPoints(Turn&, const Player&, int) {}

}  // namespace server
